// The own character's parameters, and what it earns for the last blow on a great creature.

import { packet } from "../client-packet";
import type { NewEvent } from "../events";
import type { MapSession } from "../map-session";
import type { PacketReader, ProtocolFeature } from "../protocol";
import { i32, number, u16, u32 } from "../wire";

type Stats = Record<"str" | "agi" | "vit" | "int" | "dex" | "luk", number>;
type Combat = Record<
	| "atk"
	| "atk2"
	| "matkMax"
	| "matkMin"
	| "def"
	| "def2"
	| "mdef"
	| "mdef2"
	| "hit"
	| "flee"
	| "flee2"
	| "crit"
	| "aspd"
	| "aspd2",
	number
>;

declare module "../events" {
	interface ServerEvents {
		stat: { stat: number; value: number; bonus?: number };
		status: { points: number; stats: Stats; combat: Combat };
		mvp: { id: number };
		mvpItem: { itemId: number };
		mvpExp: { exp: number };
		mvpOverweight: object;
	}
}
declare module "../commands" {
	interface ClientCommands {
		/** 13 to 18: strength, agility, vitality, intelligence, dexterity, luck. */
		stat: { stat: number };
	}
}

declare module "../map-session" {
	interface MapSession {
		/** The character's money; null as long as nobody has told it. */
		zeny: number | null;
		/** As the gateway knew it when the character came. */
		initialBaseLevel: number | undefined;
	}
}

/** The number under which a "stat" event tells money. */
export const ZENY = 20;

/** Whichever packet tells of money, trades and letters reckon with it. */
function told(session: MapSession, event: NewEvent<"stat">): NewEvent<"stat"> {
	if (event.stat === ZENY) session.zeny = event.value;
	return event;
}

const stat: PacketReader = (session, b) => told(session, { type: "stat", stat: u16(b, 2), value: u32(b, 4) });

export const character: ProtocolFeature = {
	begins(session, { zeny = -1, baseLv = 0 }) {
		session.zeny = Number.isInteger(zeny) && zeny >= 0 ? zeny : null;
		session.initialBaseLevel = Number.isInteger(baseLv) && baseLv > 0 ? baseLv : undefined;
	},
	reads: {
		"0xb0": stat,
		"0xb1": stat,
		"0x141": (session, b) => told(session, { type: "stat", stat: u32(b, 2), value: u32(b, 6), bonus: i32(b, 10) }),
		"0xbc": (_session, b) => (b[4] ? { type: "stat", stat: u16(b, 2), value: b[5]! } : undefined),
		"0xbd": (_session, b) => ({
			type: "status",
			points: u16(b, 2),
			stats: { str: b[4]!, agi: b[6]!, vit: b[8]!, int: b[10]!, dex: b[12]!, luk: b[14]! },
			combat: {
				atk: u16(b, 16),
				atk2: u16(b, 18),
				matkMax: u16(b, 20),
				matkMin: u16(b, 22),
				def: u16(b, 24),
				def2: u16(b, 26),
				mdef: u16(b, 28),
				mdef2: u16(b, 30),
				hit: u16(b, 32),
				flee: u16(b, 34),
				flee2: u16(b, 36),
				crit: u16(b, 38),
				aspd: u16(b, 40),
				aspd2: u16(b, 42),
			},
		}),
		"0x10c": (_session, b) => ({ type: "mvp", id: u32(b, 2) }),
		"0x10a": (_session, b) => ({ type: "mvpItem", itemId: u16(b, 2) }),
		"0x10b": (_session, b) => ({ type: "mvpExp", exp: u32(b, 2) }),
		"0x10d": () => ({ type: "mvpOverweight" }),
	},
	writes: {
		stat: ({ stat }) => packet("StatusUp", "HB", [number(stat, 13, 18), 1]),
	},
};
