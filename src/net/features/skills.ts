// The skills one has, using them, and what is seen of everybody's.

import { clock } from "../../shell/clock";
import { packet } from "../client-packet";
import type { ClientCommand } from "../commands";
import type { NewEvent } from "../events";
import type { MapSession } from "../map-session";
import { type PacketReader, type ProtocolFeature, reading } from "../protocol";
import type { Layout } from "../tables";
import { cellNumber, i16, number, numberAt, signedAt, u16, u32, unitNumber } from "../wire";
import { endsItemSkill } from "./item-skills";

/**
 * Just the id is sure to be there. Packet 0x10e carries no inf, for one, so a record first made
 * from it lacks that field until another packet brings it.
 */
export interface SkillRecord {
	id: number;
	/** The server's bits for what it may be aimed at. */
	inf?: number;
	level?: number;
	sp?: number;
	range2?: number;
	/** Not 0 when a skill point can raise it. */
	upFlag?: number;
}

/**
 * Filled from two packets. Just 0x115 carries x and y, so a listener must cope with a hit that has
 * no cell.
 */
interface SkillHit {
	skill: number;
	source: number;
	target: number;
	damage: number;
	level: number;
	count: number;
	delay: number;
	hurtDelay: number;
	action: number;
	tick: number;
	x?: number;
	y?: number;
}

declare module "../events" {
	interface ServerEvents {
		cast: { source: number; target: number; skill: number; x: number; y: number; castMs: number; element: number };
		skillScale: { source: number; skill: number; level: number; x: number; y: number; castMs: number };
		/**
		 * Names the caster but not the skill, so a listener has to remember which cast it began
		 * for that source.
		 */
		castCancel: { source: number };
		skillHit: SkillHit;
		skillGround: { skill: number; source: number; level: number; x: number; y: number };
		/**
		 * Comes for failures too: success is false when the packet's result is 0.
		 */
		skillSuccess: { skill: number; level: number; target: number; source: number; success: boolean };
		/**
		 * The stalls feature also watches for this one, to give back a vending offer that still
		 * stands.
		 */
		skillFail: { skill: number; reason: number };
		/**
		 * The id is what skillUnitGone names later, so whoever draws the unit must keep it.
		 */
		skillUnit: { id: number; source: number; x: number; y: number; class: number; level: number; visible: number };
		skillUnitGone: { id: number };
		/** `until` is on the steady clock of whoever reads the packet. */
		skillDelay: { skill: number; milliseconds?: number; until?: number };
		/**
		 * The whole list each time, not the change, so a listener can replace what it had.
		 */
		skills: { skills: SkillRecord[] };
		skillMapRestriction: { reason: number; message: string };
		monsterInfo: {
			class: number;
			level: number;
			size: number;
			hp: number;
			def: number;
			race: number;
			mdef: number;
			element: number;
			resistances: number[];
		};
	}
}
declare module "../commands" {
	interface ClientCommands {
		skill: { skill: number; level: number; target: number };
		skillGround: { skill: number; level: number; x: number; y: number };
		memo: object;
		learn: { skill: number };
	}
}

declare module "../map-session" {
	interface MapSession {
		/**
		 * Keyed by skill id. Each skills event is built from this map, so a reader that changes it
		 * has to return skillsEvent as well.
		 */
		skills: Map<number, SkillRecord>;
		/** Until when a skill cools down, on the steady clock. */
		skillCooldowns: Map<number, number>;
	}
}

/**
 * The upper limit is the largest number that fits the two-byte H field it is written to.
 */
const skillNumber = (value: unknown): number => number(value, 1, 65535);
const skillLevel = (value: unknown): number => number(value, 1, 100);

/**
 * Reads one SKILLDATA row that starts at byte `from`. The full list calls it once per row from
 * byte 4 on, and 0x111 calls it once at byte 2.
 */
const skillAt = ({ fields }: Layout, b: Uint8Array, from: number): SkillRecord => ({
	id: numberAt(b, fields.id, from),
	inf: numberAt(b, fields.inf, from),
	level: numberAt(b, fields.level, from),
	sp: numberAt(b, fields.sp, from),
	range2: numberAt(b, fields.range2, from),
	upFlag: numberAt(b, fields.upFlag, from),
});

/**
 * Sorting by id keeps the order steady, since a Map lists its entries in order of insertion. The
 * array is new but the records are those of the map, so they must be replaced and not altered in
 * place, or lists already handed out would change too.
 */
const skillsEvent = ({ skills }: MapSession): NewEvent => ({
	type: "skills",
	skills: [...skills.values()].sort((one, other) => one.id - other.id),
});

/** A packet about one skill; what it does not carry stays as it was. */
const skillChange =
	(read: (b: Uint8Array) => SkillRecord): PacketReader =>
	(session, b) => {
		const skill = read(b);
		// Later keys win, so fields in the packet replace the old ones. A reader must leave out
		// what its packet lacks: 0x10e gives no inf key and the old inf survives, whereas an inf
		// of undefined would wipe it. For an unknown skill the old part spreads to nothing and a
		// new record begins.
		session.skills.set(skill.id, { ...session.skills.get(skill.id), ...skill });
		return skillsEvent(session);
	};

/**
 * The position is the reason number in packet 0x189, so the order must not change: reason 2 gives
 * the third sentence.
 */
const RESTRICTIONS = [
	"Teleport tidak dibenarkan di map ini.",
	"Lokasi ini tidak boleh disimpan dengan /memo.",
	"Skill tidak dibenarkan di kawasan ini.",
	"Item tidak dibenarkan di kawasan ini.",
];
/**
 * Looked up by byte 2 of packet 0x11e, so the order matters here too. An answer beyond the last
 * entry gets the general refusal.
 */
const MEMO_ANSWERS = [
	"Lokasi /memo disimpan.",
	"Tahap Warp Portal belum cukup untuk /memo.",
	"Belajar Warp Portal dahulu sebelum /memo.",
];

export const skills: ProtocolFeature = {
	begins(session) {
		session.skills = new Map();
		session.skillCooldowns = new Map();
	},
	/** The server says how long a skill rests; until when, is counted from here. */
	watches: (next) => (session, event) => {
		if (event.type !== "skillDelay") {
			next(session, event);
			return;
		}
		// A missing or negative delay counts as none. With the clock at 10000 and a delay of 1500,
		// until becomes 11500.
		const until = clock() + Math.max(0, event.milliseconds ?? 0);
		// Stored before the event goes on, so whoever hears it finds the cooldown already in
		// force. A newer delay for the same skill replaces the older one, even if it ends sooner.
		session.skillCooldowns.set(event.skill, until);
		// Passes on a copy with until added; the event that came in stays as it was.
		next(session, { ...event, until });
	},
	reads: {
		ZC_NOTIFY_SKILL: reading(["PACKET_ZC_NOTIFY_SKILL"], ({ fields: hit }) => (_session, b) => ({
			type: "skillHit",
			skill: numberAt(b, hit.SKID),
			source: numberAt(b, hit.AID),
			target: numberAt(b, hit.targetID),
			damage: signedAt(b, hit.damage),
			level: signedAt(b, hit.level),
			count: signedAt(b, hit.count),
			delay: numberAt(b, hit.attackMT),
			hurtDelay: numberAt(b, hit.attackedMT),
			action: numberAt(b, hit.action),
			tick: numberAt(b, hit.startTime),
		})),
		"0x115": (_session, b) => ({
			type: "skillHit",
			skill: u16(b, 2),
			source: u32(b, 4),
			target: u32(b, 8),
			damage: i16(b, 28),
			level: i16(b, 30),
			count: i16(b, 32),
			delay: u32(b, 16),
			hurtDelay: u32(b, 20),
			action: b[34]!,
			tick: u32(b, 12),
			x: u16(b, 24),
			y: u16(b, 26),
		}),
		ZC_USESKILL_ACK: reading(["PACKET_ZC_USESKILL_ACK"], ({ fields: cast }) => (_session, b) => ({
			type: "cast",
			source: numberAt(b, cast.srcId),
			target: numberAt(b, cast.dstId),
			skill: numberAt(b, cast.skillId),
			x: numberAt(b, cast.x),
			y: numberAt(b, cast.y),
			castMs: numberAt(b, cast.delayTime),
			element: numberAt(b, cast.element),
		})),
		skillScale: reading(["PACKET_ZC_SKILL_SCALE"], ({ fields: scale }) => (_session, b) => ({
			type: "skillScale",
			source: numberAt(b, scale.AID),
			skill: numberAt(b, scale.skill_id),
			level: numberAt(b, scale.skill_lv),
			x: numberAt(b, scale.x),
			y: numberAt(b, scale.y),
			castMs: numberAt(b, scale.casttime),
		})),
		"0x1b9": (_session, b) => ({ type: "castCancel", source: u32(b, 2) }),
		"0x117": (_session, b) => ({
			type: "skillGround",
			skill: u16(b, 2),
			source: u32(b, 4),
			level: u16(b, 8),
			x: u16(b, 10),
			y: u16(b, 12),
		}),
		ZC_USE_SKILL: reading(["PACKET_ZC_USE_SKILL"], ({ fields: used }) => (_session, b) => ({
			type: "skillSuccess",
			skill: numberAt(b, used.SKID),
			level: numberAt(b, used.level),
			target: numberAt(b, used.targetAID),
			source: numberAt(b, used.srcAID),
			success: numberAt(b, used.result) !== 0,
		})),
		"0x110": (_session, b) => ({ type: "skillFail", skill: u16(b, 2), reason: b[9]! }),
		skill_entryType: reading(["packet_skill_entry"], ({ fields: area }) => (_session, b) => ({
			type: "skillUnit",
			id: numberAt(b, area.AID),
			source: numberAt(b, area.creatorAID),
			x: numberAt(b, area.xPos),
			y: numberAt(b, area.yPos),
			class: numberAt(b, area.job),
			level: numberAt(b, area.level),
			visible: numberAt(b, area.isVisible),
		})),
		"0x120": (_session, b) => ({ type: "skillUnitGone", id: u32(b, 2) }),
		"0x43d": (_session, b) => ({ type: "skillDelay", skill: u16(b, 2), milliseconds: u32(b, 4) }),
		"0x10f": reading(["SKILLDATA"], (row) => (session, b) => {
			// The rows begin after 4 bytes and must fill the rest exactly. Were a row 15 bytes
			// long, 34 bytes would pass and 35 would not. The check stands before the clearing, so
			// a bad packet leaves the known skills alone.
			if ((b.length - 4) % row.size) throw new Error("Senarai skill tidak sah.");
			// This packet is the full list, so a skill it does not name is gone. A packet of just
			// the 4 leading bytes leaves no skills.
			session.skills.clear();
			for (let at = 4; at < b.length; at += row.size) {
				const skill = skillAt(row, b, at);
				session.skills.set(skill.id, skill);
			}
			return skillsEvent(session);
		}),
		"0x10e": skillChange((b) => ({
			id: u16(b, 2),
			level: u16(b, 4),
			sp: u16(b, 6),
			range2: u16(b, 8),
			upFlag: b[10]!,
		})),
		"0x7e1": skillChange((b) => ({
			id: u16(b, 2),
			inf: u32(b, 4),
			level: u16(b, 8),
			sp: u16(b, 10),
			range2: u16(b, 12),
			upFlag: b[14]!,
		})),
		"0x111": reading(["SKILLDATA"], (row) => skillChange((b) => skillAt(row, b, 2))),
		"0x441": (session, b) => {
			// Removing a skill that is not known changes nothing, but the list is still sent out.
			session.skills.delete(u16(b, 2));
			return skillsEvent(session);
		},
		"0x189": (_session, b) => {
			const reason = u16(b, 2);
			// A reason outside the table finds undefined and falls back to the general sentence;
			// the event still carries the number itself.
			const message = RESTRICTIONS[reason] ?? "Map ini mempunyai sekatan skill/item.";
			return { type: "skillMapRestriction", reason, message };
		},
		"0x11e": (_session, b) => ({ type: "message", message: MEMO_ANSWERS[b[2]!] ?? "Memo ditolak server." }),
		"0x18c": (_session, b) => ({
			type: "monsterInfo",
			class: u16(b, 2),
			level: u16(b, 4),
			size: u16(b, 6),
			hp: u32(b, 8),
			def: i16(b, 12),
			race: u16(b, 14),
			mdef: i16(b, 16),
			element: u16(b, 18),
			resistances: Array.from(b.subarray(20, 29)),
		}),
	},
	writes: {
		skill: endsItemSkill(({ skill, level, target }) =>
			packet("UseSkillToId", "HHI", [skillLevel(level), skillNumber(skill), unitNumber(target)]),
		),
		skillGround: endsItemSkill(({ skill, level, x, y }) =>
			packet("UseSkillToPos", "HHHH", [skillLevel(level), skillNumber(skill), cellNumber(x), cellNumber(y)]),
		),
		memo: () => packet("RequestMemo"),
		// Merely asks. The skill's level here changes when a packet about it arrives, not on
		// sending.
		learn: ({ skill }) => packet("SkillUp", "H", [skillNumber(skill)]),
	},
};

function refuseDuringCooldown(command: ClientCommand<"skill" | "skillGround">, session: MapSession): undefined {
	// A skill without an entry counts as 0 and passes. Entries need no removal, as a time gone by
	// no longer blocks: with until at 11500 the skill is refused at 11499 and allowed at 11500.
	if ((session.skillCooldowns.get(command.skill) ?? 0) > clock()) throw new Error("Tunggu cooldown skill ini selesai.");
}

/** Asked after the skills of items, companions and guilds: those have clocks of their own. */
export const cooldowns: ProtocolFeature = {
	writes: { skill: refuseDuringCooldown, skillGround: refuseDuringCooldown },
};
