// The map server's binary protocol as the client knows it: made from the definitions in content/packets.

import made from "../data/made/packets";

/** Where a member stands in its structure; a packet's number counts, so its fields begin at 2. */
export type Place = readonly [offset: number, width: number];

/** A member that the server does not send at this version is absent. */
export type Fields = { readonly [member: string]: Place | undefined };

export interface Layout {
	/** One row, or the fixed part of a packet: the offset at which its rows begin. */
	readonly size: number;
	readonly fields: Fields;
}

interface CommandRow {
	readonly id: number;
	/** Whole length in bytes; -1 when bytes 2 and 3 carry it. */
	readonly length: number;
	readonly offsets: readonly number[];
}

type Limit =
	| "inventory"
	| "friends"
	| "ignored"
	| "questObjectives"
	| "questMarkerNone"
	| "questMarkerKinds"
	| "questMarkerColors"
	| "mailMaxZeny"
	| "mailTitleBytes"
	| "mailBodyBytes"
	| "mailItems"
	| "mailPage"
	| "mailDailyStatus"
	| "homunculusSkills"
	| "buyingStoreSlots"
	| "buyingStoreMaxAmount"
	| "buyingStoreMaxPrice"
	| "buyingStoreSkill";

interface PacketTables {
	readonly version: number;
	/** By "parse_" and the handler's name. */
	readonly commandPackets: Readonly<Record<string, CommandRow | undefined>>;
	/** The same, each with every packet id that the server takes for it. */
	readonly commandVariants: Readonly<Record<string, Readonly<Record<number, CommandRow | undefined>> | undefined>>;
	readonly ids: Readonly<Record<string, number | undefined>>;
	/** Of every packet that the server may send; -1 when bytes 2 and 3 carry it. */
	readonly lengths: Readonly<Record<number, number | undefined>>;
	readonly layouts: Readonly<Record<string, Layout | undefined>>;
	/** By skill number: the key in the client's skill tables, and the name that players read. */
	readonly labels: Readonly<Record<number, readonly [key: string, name: string] | undefined>>;
	readonly limits: Readonly<Record<Limit, number>>;
}

export const HV_TCP_DATA: PacketTables = made;

export function layoutOf(structure: string): Layout {
	const layout = HV_TCP_DATA.layouts[structure];
	if (!layout) throw new Error(`Struktur ${structure} tiada dalam jadual paket.`);
	return layout;
}
