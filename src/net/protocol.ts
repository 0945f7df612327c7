// What a feature adds to the map protocol, and how the packets, commands and events of all of them are handed round.

import type { ClientCommand, ClientCommands } from "./commands";
import type { NewEvent } from "./events";
import type { MapCharacter, MapSession } from "./map-session";
import { HV_TCP_DATA, type Layout } from "./tables";

/**
 * Reads a packet whose length fits. It gives the packet's event, or nothing, and the packet is done; `false` lets the
 * next reader of the same packet see it too. An error ends the link.
 */
export type PacketReader = (session: MapSession, bytes: Uint8Array) => NewEvent | false | undefined;

/** By packet number, "0x80", or by the name that the packet tables know. */
type PacketReaders = Readonly<Record<number | string, PacketReader | undefined>>;

/**
 * Gives the packet's bytes; null when the command is its own and nothing shall be sent; undefined when it belongs to
 * somebody else. An error refuses the command with its message for the player.
 */
type CommandWriter<Kind extends keyof ClientCommands> = (
	command: ClientCommand<Kind>,
	session: MapSession,
) => Uint8Array | null | undefined;

type CommandWriters = { readonly [Kind in keyof ClientCommands]?: CommandWriter<Kind> };

/** Hands an event on towards the link. */
export type Emit = (session: MapSession, event: NewEvent) => void;

/** Sees every event on its way out, and must pass it on. `next` also takes events that the levels above shall not see. */
type EventLevel = (next: Emit) => Emit;

export interface ProtocolFeature {
	/** A connection begins: gives the session what this feature keeps on it, declared in its own file. */
	begins?(session: MapSession, character: MapCharacter): void;
	/** The map is left: what belonged to it alone ends. The session already counts the next one. */
	leaves?(session: MapSession): void;
	/** A whole packet has come, whoever will read it. */
	hears?(session: MapSession): void;
	reads?: PacketReaders;
	writes?: CommandWriters;
	watches?: EventLevel;
}

/**
 * A reader that needs these structures. Where the server's definitions lack one there is no reader: its packet passes
 * unread, and everything else goes on.
 */
export function reading<const Names extends readonly string[]>(
	structures: Names,
	reader: (...layouts: { [At in keyof Names]: Layout }) => PacketReader,
): PacketReader | undefined {
	const layouts = structures.map((name) => HV_TCP_DATA.layouts[name]);
	return layouts.every(Boolean) ? reader(...(layouts as { [At in keyof Names]: Layout })) : undefined;
}

type AnyWriter = (command: ClientCommand, session: MapSession) => Uint8Array | null | undefined;

export interface Protocol {
	/** By packet number. */
	readonly packets: ReadonlyMap<number, { readonly length: number; readonly readers: readonly PacketReader[] }>;
	readonly writers: ReadonlyMap<string, readonly AnyWriter[]>;
	/** The outermost level first. */
	readonly levels: readonly EventLevel[];
	begin(session: MapSession, character: MapCharacter): void;
	leave(session: MapSession): void;
	hear(session: MapSession): void;
}

/** The features in the order in which they are asked. */
export function protocolOf(features: readonly ProtocolFeature[]): Protocol {
	const packets = new Map(
		Object.entries(HV_TCP_DATA.lengths).map(([id, length]) => [
			Number(id),
			{ length: length!, readers: [] as PacketReader[] },
		]),
	);
	for (const { reads = {} } of features)
		for (const [name, reader] of Object.entries(reads))
			if (reader) packets.get(Number(HV_TCP_DATA.ids[name] ?? name))?.readers.push(reader);
	const hearers = features.flatMap(({ hears }) => hears ?? []);
	const asked = new Map<string, AnyWriter[]>();
	for (const { writes = {} } of features)
		for (const [type, writer] of Object.entries(writes))
			asked.set(type, [...(asked.get(type) ?? []), writer as AnyWriter]);
	return {
		packets,
		writers: asked,
		levels: features.flatMap(({ watches }) => watches ?? []),
		begin: (session, character) => {
			for (const { begins } of features) begins?.(session, character);
		},
		leave: (session) => {
			for (const { leaves } of features) leaves?.(session);
		},
		hear: (session) => {
			for (const hears of hearers) hears(session);
		},
	};
}
