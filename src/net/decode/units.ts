// Entering the map, the units in sight, their way, looks and state, and what ends or refuses a stay.

import type { EntityRecord, NewEvent } from "../events";
import { catalogClassOf, type MapSession, type PacketReader, type PacketReaders, withoutGat } from "../map-session";
import { type Layout, layoutOf } from "../tables";
import { i32, movement, numberAt, pos, signedAt, textAt, textBetween, u16, u32 } from "../wire";

/**
 * This and WEAPON are values of the kind in a look packet, the two that need more than being
 * passed on.
 */
const CLASS = 0;
const WEAPON = 2;

/** Standing units carry a position, walking ones their way. */
function unit({ fields }: Layout): PacketReader {
	// These fields aren't in every layout. They are looked up once for each layout, and the reader
	// then tests for them packet by packet.
	const { PosDir, MoveData, virtue, weapon, shield, accessory, accessory2, accessory3, bodypalette, robe, state } =
		fields;
	// The byte offset of whichever of the two the layout has. A layout with neither fails here,
	// when the module loads, and not at the first packet.
	const place = (PosDir ?? MoveData)![0];
	return (_session, b) => {
		// Holds what all three layouts share. x and y are only placeholders until the position is
		// unpacked below.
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
		// A look that the layout lacks stays out of the event, so it can be told from one that was
		// sent as 0. virtue is different: it falls back to 0.
		if (weapon) event.weapon = numberAt(b, weapon);
		if (shield) event.shield = numberAt(b, shield);
		if (accessory) event.headBottom = numberAt(b, accessory);
		if (accessory2) event.headTop = numberAt(b, accessory2);
		if (accessory3) event.headMid = numberAt(b, accessory3);
		if (bodypalette) event.clothColor = numberAt(b, bodypalette);
		if (robe) event.robe = numberAt(b, robe);
		// A walking unit gets its start as x and y and its goal as toX and toY, but no dir; a
		// standing one gets dir and no goal.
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
		if (state) event.state = numberAt(b, state);
		return event;
	};
}

const entry = layoutOf("PACKET_ZC_ACCEPT_ENTER").fields;
const npcName = layoutOf("PACKET_ZC_ACK_REQNAMEALL_NPC").fields;

function entered(session: MapSession, b: Uint8Array): NewEvent {
	const position = pos(b, entry.posDir![0]);
	// Set before control is told, so whatever accept sets off already finds the session accepted.
	session.accepted = true;
	session.control.accept(position, numberAt(b, entry.sex));
	return { type: "position", id: session.account, map: session.map, ...position };
}

/**
 * Looks of other units, and the player's own looks other than the class, go out as plain events. A
 * change of the player's own class also needs the catalog for that class.
 */
function look(session: MapSession, id: number, kind: number, value: number): NewEvent<"appearance"> {
	const event: NewEvent<"appearance"> = { type: "appearance", id, look: kind, value };
	if (id !== session.account || kind !== CLASS) return event;
	session.ownClass = value;
	const catalogClass = catalogClassOf(value);
	// A catalog already held travels with the event, along with its details. Otherwise it is asked
	// for through control, and this event goes out without one.
	if (session.catalogs.has(catalogClass)) {
		event.catalog = session.catalogs.get(catalogClass);
		Object.assign(event, session.catalogMeta.get(catalogClass));
	} else session.control.catalog(value, catalogClass);
	return event;
}

/** Everything that belongs to one map ends with it. */
function warped(session: MapSession, b: Uint8Array): NewEvent {
	// Work begun on the earlier map carries the old number and can be recognised as stale;
	// takeMaterials compares it before it touches the bag.
	session.generation += 1;
	session.ready = false;
	session.cardSelection = null;
	session.cardPending = null;
	session.menu = null;
	session.producePending = null;
	// The server closes its storage without a word, and an open one would keep other features waiting for ever.
	session.storageActive = false;
	session.storage.clear();
	// The name fills the 16 bytes from 2 up to 18, which is why the coordinates follow at 18 and
	// 20.
	session.map = withoutGat(textBetween(b, 2, 18));
	return { type: "warp", map: session.map, x: u16(b, 18), y: u16(b, 20) };
}

const spirits: PacketReader = (_session, b) => ({ type: "spiritBalls", id: u32(b, 2), amount: u16(b, 6) });

/**
 * Throws instead of returning an event, with the server's reason byte in the text; two packets
 * share it.
 */
const refused: PacketReader = (_session, b) => {
	throw new Error(`Sambungan map ditolak map-server (${b[2]}).`);
};

/** Where a status packet has its unit, its status, its duration and the three values; some only say that it is on. */
const status =
	(id: number, kind: number, active: number, duration = 0, values = 0): PacketReader =>
	(_session, b) => {
		// An offset of 0 stands for a field the packet lacks, which works because the fields read
		// here start at byte 2 or later. With no active offset the status counts as on.
		const event: NewEvent<"statusEffect"> = {
			type: "statusEffect",
			id: u32(b, id),
			status: u16(b, kind),
			active: !active || b[active] !== 0,
		};
		if (duration) {
			// The values are three signed numbers of four bytes in a row. For 0x43f the duration
			// is at 9 and the values are at 13, 17 and 21.
			event.duration = u32(b, duration);
			event.values = [i32(b, values), i32(b, values + 4), i32(b, values + 8)];
		}
		return event;
	};

/**
 * Several packets tell the same thing in different widths and end in the same event: effectState
 * has 16 bits in 0x119 and 32 in 0x229. The status entries give offsets in the order unit, status,
 * active, duration, values.
 */
export const unitPackets: PacketReaders = {
	ZC_ACCEPT_ENTER: entered,
	idle_unitType: unit(layoutOf("packet_idle_unit")),
	spawn_unitType: unit(layoutOf("packet_spawn_unit")),
	unit_walkingType: unit(layoutOf("packet_unit_walking")),
	ZC_ACK_REQNAMEALL_NPC: (_session, b) => ({
		type: "actorName",
		id: numberAt(b, npcName.gid),
		name: textAt(b, npcName.name),
	}),
	"0x80": (_session, b) => ({ type: "vanish", id: u32(b, 2), reason: b[6]! }),
	"0x148": (_session, b) => ({ type: "revive", id: u32(b, 2) }),
	"0x87": (session, b) => ({ type: "move", id: session.account, ...movement(b, 6) }),
	"0x88": (_session, b) => ({ type: "position", id: u32(b, 2), x: u16(b, 6), y: u16(b, 8) }),
	"0xc3": (session, b) => look(session, u32(b, 2), b[6]!, b[7]!),
	"0x1d7": (session, b) => {
		// The wider form of 0xc3, with 16 bits for the value instead of 8. For a weapon it can
		// bring the shield too, which is read only if the packet is long enough to hold it.
		const event = look(session, u32(b, 2), b[6]!, u16(b, 7));
		if (event.look === WEAPON && b.length >= 11) event.shield = u16(b, 9);
		return event;
	},
	"0x91": warped,
	"0x92": () => {
		// Moving to another map server isn't supported, so this ends in an error and not in a warp
		// event.
		throw new Error("Warp antara map-server belum dikonfigurasi.");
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
	"0xb3": (session, b) => {
		// Only a 1 in byte 2 gives true; 0x18b further down has no such choice and passes false.
		session.control.restart(b[2] === 1);
		return undefined;
	},
	"0x18b": (session) => {
		session.control.restart(false);
		return undefined;
	},
	"0x74": refused,
	"0x81": refused,
};
