// Who is in sight, and their ways.

import { packet } from "../client-packet";
import { type PacketReader, type ProtocolFeature, reading } from "../protocol";
import type { Layout } from "../tables";
import { cellNumber, type Movement, movement, numberAt, packedCell, pos, signedAt, textAt, u16, u32 } from "../wire";

/** A unit in sight: standing with `dir`, or walking with `toX` and `toY`. */
interface EntityRecord {
	id: number;
	charId: number;
	/** 0 player, 1 and 6 NPC, 5 monster, 7 pet, 8 homunculus. */
	kind: number;
	class: number;
	speed: number;
	name: string;
	/**
	 * This and `maxHp` are read as signed numbers, so either can be negative.
	 */
	hp: number;
	maxHp: number;
	sex: number;
	hair: number;
	hairColor: number;
	bodyState: number;
	healthState: number;
	effectState: number;
	/**
	 * Is 0 where the layout has no such field, unlike the optional ones below, which are then left
	 * out.
	 */
	virtue: number;
	guildId: number;
	emblemVersion: number;
	/**
	 * From here to `robe`, a missing property means that the packet's layout doesn't carry the
	 * field, which is not the same as a value of 0.
	 */
	weapon?: number;
	shield?: number;
	headBottom?: number;
	headTop?: number;
	headMid?: number;
	clothColor?: number;
	robe?: number;
	x: number;
	y: number;
	dir?: number;
	toX?: number;
	toY?: number;
	/** 1 is dead. */
	state?: number;
}

declare module "../events" {
	interface ServerEvents {
		/**
		 * The 0x88 reader here sets neither `map` nor `dir`, so listeners have to cope without
		 * them.
		 */
		position: { id: number; x: number; y: number; map?: string; dir?: number };
		entity: EntityRecord;
		actorName: { id: number; name: string };
		/** Reason 0: out of sight, 1: died. */
		vanish: { id: number; reason: number };
		revive: { id: number };
		/**
		 * Comes from 0x87, which names no unit: the id is the session's own account.
		 */
		move: { id: number } & Movement;
	}
}
declare module "../commands" {
	interface ClientCommands {
		move: { x: number; y: number };
	}
}

/** Standing units carry a position, walking ones their way. */
function unit({ fields }: Layout): PacketReader {
	// Runs once for a layout, and the reader it returns runs for each packet. Which optional
	// fields exist is therefore settled here, by the layout and not by the bytes.
	const { PosDir, MoveData, virtue, weapon, shield, accessory, accessory2, accessory3, bodypalette, robe, state } =
		fields;
	// Takes the offset where the position or the way begins. A layout needs one of the two fields;
	// with neither, this throws before any packet is read.
	const place = (PosDir ?? MoveData)![0];
	return (_session, b) => {
		// The zeros for `x` and `y` only complete the record; both branches below overwrite them.
		const event: { type: "entity" } & EntityRecord = {
			type: "entity",
			id: numberAt(b, fields.AID),
			charId: numberAt(b, fields.GID),
			kind: numberAt(b, fields.objecttype),
			class: numberAt(b, fields.job),
			speed: numberAt(b, fields.speed),
			name: textAt(b, fields.name),
			hp: signedAt(b, fields.HP),
			maxHp: signedAt(b, fields.maxHP),
			sex: numberAt(b, fields.sex),
			hair: numberAt(b, fields.head),
			hairColor: numberAt(b, fields.headpalette),
			bodyState: numberAt(b, fields.bodyState),
			healthState: numberAt(b, fields.healthState),
			effectState: numberAt(b, fields.effectState),
			virtue: virtue ? numberAt(b, virtue) : 0,
			guildId: numberAt(b, fields.GUID),
			emblemVersion: numberAt(b, fields.GEmblemVer),
			x: 0,
			y: 0,
		};
		if (weapon) event.weapon = numberAt(b, weapon);
		if (shield) event.shield = numberAt(b, shield);
		// The numbering doesn't run from top to bottom: the plain field is the lower headgear, 2
		// the top and 3 the middle.
		if (accessory) event.headBottom = numberAt(b, accessory);
		if (accessory2) event.headTop = numberAt(b, accessory2);
		if (accessory3) event.headMid = numberAt(b, accessory3);
		if (bodypalette) event.clothColor = numberAt(b, bodypalette);
		if (robe) event.robe = numberAt(b, robe);
		// A walking unit gets its start as `x` and `y` plus a goal, and no `dir`. A standing one
		// gets `dir` and no goal, so listeners can tell them apart by `toX`.
		if (MoveData) {
			const way = movement(b, place);
			event.x = way.x;
			event.y = way.y;
			event.toX = way.toX;
			event.toY = way.toY;
		} else {
			const at = pos(b, place);
			event.x = at.x;
			event.y = at.y;
			event.dir = at.dir;
		}
		// Set only where the layout has it, so without it nothing is known about the unit being
		// dead.
		if (state) event.state = numberAt(b, state);
		return event;
	};
}

/**
 * Three kinds of packet go through the same reader and come out as "entity", so a listener can't
 * tell a spawn from a unit that already stood there. Nothing is kept in the session; whoever needs
 * a list of units builds it from the events.
 */
export const units: ProtocolFeature = {
	reads: {
		idle_unitType: reading(["packet_idle_unit"], unit),
		spawn_unitType: reading(["packet_spawn_unit"], unit),
		unit_walkingType: reading(["packet_unit_walking"], unit),
		ZC_ACK_REQNAMEALL_NPC: reading(["PACKET_ZC_ACK_REQNAMEALL_NPC"], ({ fields }) => (_session, b) => ({
			type: "actorName",
			id: numberAt(b, fields.gid),
			name: textAt(b, fields.name),
		})),
		"0x80": (_session, b) => ({ type: "vanish", id: u32(b, 2), reason: b[6]! }),
		"0x148": (_session, b) => ({ type: "revive", id: u32(b, 2) }),
		"0x87": (session, b) => ({ type: "move", id: session.account, ...movement(b, 6) }),
		"0x88": (_session, b) => ({ type: "position", id: u32(b, 2), x: u16(b, 6), y: u16(b, 8) }),
	},
	writes: {
		// The format is empty because the cell isn't made of whole numbers: both coordinates are
		// packed together and handed over as finished bytes.
		move: ({ x, y }) => packet("WalkToXY", "", [], packedCell(cellNumber(x), cellNumber(y))),
	},
};
