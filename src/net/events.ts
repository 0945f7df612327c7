// What the map server tells: one record a kind, the same over the native link and from the gateway's stream. A feature
// adds its own kinds where it reads them:
//
//   declare module "../events" {
//     interface ServerEvents { tradeClosed: { result: number; reason: "request" | "cancel" | "complete" } }
//   }

export interface ServerEvents {
	/** Only the gateway's stream has it. */
	disconnect: { message: string };
}

type Kinds = keyof ServerEvents;

/** An event on its way out, before it is numbered. */
export type NewEvent<Kind extends Kinds = Kinds> = { [K in Kind]: { type: K } & ServerEvents[K] }[Kind];

interface Stamped {
	/** Counts the session's events from 1. */
	seq: number;
	/** The map generation it belongs to. */
	generation: number;
	/** The skill's key in the client's tables and its name, on events that name a skill the tables know. */
	skillKey?: string;
	skillName?: string;
}

export type ServerEvent<Kind extends Kinds = Kinds> = NewEvent<Kind> & Stamped;
