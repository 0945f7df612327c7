// What units wear and how they are: clothes, states, effects and health.

import type { NewEvent } from "../events";
import type { MapSession } from "../map-session";
import type { PacketReader, ProtocolFeature } from "../protocol";
import { i32, u16, u32 } from "../wire";

declare module "../events" {
	interface ServerEvents {
		/** `look`: 0 class, 1 hair, 2 weapon, 3 to 5 lower, upper, middle headgear, 6 hair colour, 7 clothes, 8 shield. */
		appearance: {
			/**
			 * Unit id as the packet gives it. Only when it equals `session.account` and `look` is
			 * 0 can the three optional catalog fields follow.
			 */
			id: number;
			look: number;
			value: number;
			/**
			 * Only a weapon change (`look` 2) from 0x1d7 can bring it; absent means that the
			 * packet said nothing about a shield.
			 */
			shield?: number;
			catalog?: unknown;
			progression?: unknown;
			skillAllocation?: unknown;
		};
		/**
		 * A field that is absent was not in the packet, which is not the same as zero: 0x28a
		 * brings no body or health state, while 0x119 and 0x229 bring no virtue.
		 */
		entityState: { id: number; bodyState?: number; healthState?: number; effectState: number; virtue?: number };
		entityHp: { id: number; hp: number; maxHp: number };
		spiritBalls: { id: number; amount: number };
		statusEffect: { id: number; status: number; active: boolean; duration?: number; values?: number[] };
		visualEffect: { id: number; effect: number; value?: number };
		levelEffect: { id: number; effect: number };
	}
}

interface CatalogMeta {
	progression?: unknown;
	skillAllocation?: unknown;
}

declare module "../map-session" {
	interface MapSession {
		/**
		 * The class as it was told, riding forms included, so it can be 13 while the catalog in
		 * use is that of 7.
		 */
		ownClass: number;
		/** What each class can learn. */
		catalogs: Map<number, unknown>;
		/**
		 * Keyed like `catalogs`, by the result of `catalogClassOf`.
		 */
		catalogMeta: Map<number, CatalogMeta>;
	}
}

const CLASS = 0;
const WEAPON = 2;

/** Riding forms share the skill catalog of the class on foot. */
export const catalogClassOf = (job: number): number => (job === 13 ? 7 : job === 21 ? 14 : job);

function look(session: MapSession, id: number, kind: number, value: number): NewEvent<"appearance"> {
	const event: NewEvent<"appearance"> = { type: "appearance", id, look: kind, value };
	// Other units, and the player's own hair or clothes, need nothing beyond the plain event.
	if (id !== session.account || kind !== CLASS) return event;
	session.ownClass = value;
	const catalogClass = catalogClassOf(value);
	// `has` is asked rather than the value, so a catalog that is known counts even when it is
	// empty. For an unknown class the event goes out without a catalog and `session.control` is
	// asked for one.
	if (session.catalogs.has(catalogClass)) {
		event.catalog = session.catalogs.get(catalogClass);
		Object.assign(event, session.catalogMeta.get(catalogClass));
	} else session.control.catalog(value, catalogClass);
	return event;
}

const spirits: PacketReader = (_session, b) => ({ type: "spiritBalls", id: u32(b, 2), amount: u16(b, 6) });

/** Where a status packet has its unit, its status, its duration and the three values; some only say that it is on. */
const status =
	(id: number, kind: number, active: number, duration = 0, values = 0): PacketReader =>
	(_session, b) => {
		// An offset of 0 means that the packet has no such field. `status(2, 6, 0, 8, 12)` reads
		// the unit at 2, the status at 6 and the duration at 8, takes the status as on, and finds
		// the values at 12, 16 and 20.
		const event: NewEvent<"statusEffect"> = {
			type: "statusEffect",
			id: u32(b, id),
			status: u16(b, kind),
			active: !active || b[active] !== 0,
		};
		if (duration) {
			event.duration = u32(b, duration);
			// The three values are signed, unlike the duration.
			event.values = [i32(b, values), i32(b, values + 4), i32(b, values + 8)];
		}
		return event;
	};

export const looks: ProtocolFeature = {
	/** The gateway may leave out a novice's class. */
	begins(session, { class: job = 0, skills, progression, skillAllocation }) {
		// `catalogClassOf` and the map keys compare strictly, so the class has to be a number
		// before it is used.
		session.ownClass = Number(job);
		const catalogClass = catalogClassOf(session.ownClass);
		// Both maps are replaced, so nothing learnt earlier remains. Missing skills become an
		// empty list, which makes `look` treat this class as known and not ask for it.
		session.catalogs = new Map([[catalogClass, skills ?? []]]);
		session.catalogMeta = new Map([[catalogClass, { progression, skillAllocation }]]);
	},
	reads: {
		"0xc3": (session, b) => look(session, u32(b, 2), b[6]!, b[7]!),
		"0x1d7": (session, b) => {
			const event = look(session, u32(b, 2), b[6]!, u16(b, 7));
			// The shield fills bytes 9 and 10, so a packet shorter than 11 bytes can't hold one.
			if (event.look === WEAPON && b.length >= 11) event.shield = u16(b, 9);
			return event;
		},
		"0x1d0": spirits,
		"0x1e1": spirits,
		"0x119": (_session, b) => ({
			type: "entityState",
			id: u32(b, 2),
			bodyState: u16(b, 6),
			healthState: u16(b, 8),
			effectState: u16(b, 10),
		}),
		"0x229": (_session, b) => ({
			type: "entityState",
			id: u32(b, 2),
			bodyState: u16(b, 6),
			healthState: u16(b, 8),
			effectState: u32(b, 10),
		}),
		"0x28a": (_session, b) => ({ type: "entityState", id: u32(b, 2), effectState: u32(b, 6), virtue: u32(b, 14) }),
		"0x196": status(4, 2, 8),
		"0x43f": status(4, 2, 8, 9, 13),
		"0x983": status(4, 2, 8, 13, 17),
		"0x8ff": status(2, 6, 0, 8, 12),
		"0x984": status(2, 6, 0, 12, 16),
		"0x1f3": (_session, b) => ({ type: "visualEffect", id: u32(b, 2), effect: u32(b, 6) }),
		"0x284": (_session, b) => ({ type: "visualEffect", id: u32(b, 2), effect: u32(b, 6), value: u32(b, 10) }),
		"0x19b": (_session, b) => ({ type: "levelEffect", id: u32(b, 2), effect: u32(b, 6) }),
		"0x977": (_session, b) => ({ type: "entityHp", id: u32(b, 2), hp: u32(b, 6), maxHp: u32(b, 10) }),
	},
};
