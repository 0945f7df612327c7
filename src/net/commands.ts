// What the player does, as the in-game modules hand it to the network. A feature adds its own kinds where it writes
// them:
//
//   declare module "../commands" {
//     interface ClientCommands { tradeRequest: { target: number; name: string } }
//   }

export interface ClientCommands {
	/** The map is loaded. Nothing else is sent before it. */
	ready: object;
}

type Kinds = keyof ClientCommands;

/** As a module gives it; the queue stamps the map generation unless the command brings its own. */
export type NewCommand<Kind extends Kinds = Kinds> = {
	[K in Kind]: { type: K; generation?: number } & ClientCommands[K];
}[Kind];

export type ClientCommand<Kind extends Kinds = Kinds> = NewCommand<Kind> & { generation: number };
