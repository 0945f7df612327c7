// The own character's parameters, blows, casts and skills, and the choices the server opens for a skill.

import { packet } from "../client-packet";
import type { ItemSkillOffer, NewEvent, SkillMenuKind, SkillMenuOption, SkillRecord } from "../events";
import type { MapSession, PacketReader, PacketReaders } from "../map-session";
import { HV_TCP_DATA, layoutOf } from "../tables";
import { i16, i32, numberAt, signedAt, textAt, textBetween, u16, u32 } from "../wire";

const WRONG_LIST = "Senarai skill tidak sah.";
const TELEPORT = 26;
const IDENTIFY = 40;
const REPAIR = 108;
const MAKE_ARROWS = 147;
const HINDSIGHT = 279;

/**
 * These layouts are looked up once, when the module loads. Each field holds an offset and a width,
 * which the readers below hand to numberAt, signedAt or textAt.
 */
const act = layoutOf("PACKET_ZC_NOTIFY_ACT").fields;
const hit = layoutOf("PACKET_ZC_NOTIFY_SKILL").fields;
const cast = layoutOf("PACKET_ZC_USESKILL_ACK").fields;
const scale = layoutOf("PACKET_ZC_SKILL_SCALE").fields;
const used = layoutOf("PACKET_ZC_USE_SKILL").fields;
const area = layoutOf("packet_skill_entry").fields;
const offered = layoutOf("PACKET_ZC_AUTORUN_SKILL").fields;
/**
 * Kept whole, unlike the layouts above, because the list reader also needs the size of a row.
 */
const skillRow = layoutOf("SKILLDATA");

const stat: PacketReader = (_session, b) => ({ type: "stat", stat: u16(b, 2), value: u32(b, 4) });

/**
 * The six stats stand two bytes apart from 4 to 14, and one byte of each pair is read.
 */
const status: PacketReader = (_session, b) => ({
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
});

/**
 * `from` is where the row begins: 4 plus whole rows in the full list, 2 in the packet about a
 * single skill.
 */
const skillAt = (b: Uint8Array, from: number): SkillRecord => ({
	id: numberAt(b, skillRow.fields.id, from),
	inf: numberAt(b, skillRow.fields.inf, from),
	level: numberAt(b, skillRow.fields.level, from),
	sp: numberAt(b, skillRow.fields.sp, from),
	range2: numberAt(b, skillRow.fields.range2, from),
	upFlag: numberAt(b, skillRow.fields.upFlag, from),
});

/**
 * Every change sends the whole list, sorted by id. The spread makes a new array, so the sort
 * leaves the session's map as it is.
 */
const skillsEvent = ({ skills }: MapSession): NewEvent => ({
	type: "skills",
	skills: [...skills.values()].sort((one, other) => one.id - other.id),
});

function skillList(session: MapSession, b: Uint8Array): NewEvent {
	// Checked before the clear, so a list with a broken row leaves the known skills untouched. A
	// bare 4-byte head passes and empties them.
	if ((b.length - 4) % skillRow.size) throw new Error(WRONG_LIST);
	session.skills.clear();
	for (let at = 4; at < b.length; at += skillRow.size) {
		const skill = skillAt(b, at);
		session.skills.set(skill.id, skill);
	}
	return skillsEvent(session);
}

/** A packet about one skill; what it does not carry stays as it was. */
const skillChange =
	(read: (b: Uint8Array) => SkillRecord): PacketReader =>
	(session, b) => {
		const skill = read(b);
		// The fields just read win over the known ones. A skill known with inf 16 and level 3
		// keeps its 16 when "0x10e" brings level 4, since that packet has no inf. A skill not
		// known before gets only the fields the packet carries.
		session.skills.set(skill.id, { ...session.skills.get(skill.id), ...skill });
		return skillsEvent(session);
	};

/**
 * The server's reason is the index here, so the order must stay. A reason of 4 or more gets the
 * general sentence at the reader.
 */
const RESTRICTIONS = [
	"Teleport tidak dibenarkan di map ini.",
	"Lokasi ini tidak boleh disimpan dengan /memo.",
	"Skill tidak dibenarkan di kawasan ini.",
	"Item tidak dibenarkan di kawasan ini.",
];
/**
 * Indexed by the server's answer byte in the same way.
 */
const MEMO_ANSWERS = [
	"Lokasi /memo disimpan.",
	"Tahap Warp Portal belum cukup untuk /memo.",
	"Belajar Warp Portal dahulu sebelum /memo.",
];

function warpMenu(session: MapSession, b: Uint8Array): undefined {
	// Four names of up to 16 bytes each. Empty ones are dropped, so a choice counts the names that
	// are left: with only the first and third given, choice 1 is the third.
	const maps = [4, 20, 36, 52].map((at) => textBetween(b, at, at + 16)).filter(Boolean);
	session.openMenu(
		"warp",
		maps.map((value) => ({ value })),
		u16(b, 2),
	);
}

function hindsightMenu(session: MapSession, b: Uint8Array): undefined {
	// Seven numbers of 4 bytes, where zero marks an unused place. A skill without a label in the
	// tables is shown by its number, such as "Skill 14".
	const skills = [2, 6, 10, 14, 18, 22, 26].map((at) => u32(b, at)).filter(Boolean);
	const label = (skill: number) => HV_TCP_DATA.labels[skill]?.[1] ?? `Skill ${skill}`;
	session.openMenu(
		"autoSpell",
		skills.map((value) => ({ value, label: label(value) })),
		HINDSIGHT,
	);
}

/**
 * Reads one row of a menu, starting at `at`.
 */
type Option = (session: MapSession, b: Uint8Array, at: number) => SkillMenuOption;

const item: Option = (_session, b, at) => ({ value: u16(b, at), itemId: u16(b, at) });
/**
 * The packet carries only the bag index, so the item id comes from the session's inventory. An
 * index the inventory lacks still becomes an option, with item id 0.
 */
const bagItem: Option = ({ inventory }, b, at) => {
	const index = u16(b, at);
	return { value: index, index, itemId: inventory.get(index)?.itemId ?? 0 };
};
/**
 * A row takes 13 bytes: 2 for the index, 2 for the item, 1 for the refine and 8 for four cards.
 * The row size given with "0x1fc" has to agree.
 */
const damaged: Option = (_session, b, at) => ({
	value: u16(b, at),
	index: u16(b, at),
	itemId: u16(b, at + 2),
	refine: b[at + 4]!,
	cards: [u16(b, at + 5), u16(b, at + 7), u16(b, at + 9), u16(b, at + 11)],
});

/**
 * Makes a reader for a menu with rows of equal size. `first` is where the rows begin, and
 * `listType` is the offset of a number that only some menus carry. Rows may be longer than what
 * the option reads: "produce" steps 8 bytes and uses 2.
 */
const itemMenu =
	(
		kind: SkillMenuKind,
		skill: number,
		first: number,
		rowBytes: number,
		option: Option,
		listType?: number,
	): PacketReader =>
	(session, b) => {
		// The remainder alone would let a packet that is too short through: with 2 bytes, rows
		// from 4 and rows of 2, -2 % 2 is zero. A packet without rows is accepted and opens a menu
		// with no options.
		if (b.length < first || (b.length - first) % rowBytes) throw new Error(WRONG_LIST);
		const options: SkillMenuOption[] = [];
		for (let at = first; at < b.length; at += rowBytes) options.push(option(session, b, at));
		session.openMenu(kind, options, skill, listType ? u16(b, listType) : 0);
		return undefined;
	};

/**
 * The order decides when several bits are set, because the first match wins. An inf of 17 has bits
 * 16 and 1 and gives "Attack"; one with none of these bits gives "Self".
 */
const AIMS: [bit: number, target: ItemSkillOffer["target"]][] = [
	[2, "Ground"],
	[32, "Trap"],
	[1, "Attack"],
	[16, "Support"],
];

/** An item that was used gives a skill to aim. A Fly Wing's needs no aim: it answers at once. */
function itemSkill(session: MapSession, b: Uint8Array): NewEvent | undefined {
	const skill = numberAt(b, offered.skill_id);
	const level = numberAt(b, offered.skill_lv);
	const inf = numberAt(b, offered.skill_type);
	// Thrown before the open offer is closed, so a wrong packet does not cost the player that
	// offer.
	if (!skill || !level) throw new Error("Skill item daripada server tidak sah.");
	session.closeItemSkill("replaced");
	// Only levels 1 and 3 are answered at once, and only when the session is ready. Otherwise the
	// skill becomes an ordinary offer below.
	if (skill === TELEPORT && (level === 1 || level === 3) && session.ready) {
		// The skill is aimed at the player's own account. The format fixes the order: level, then
		// skill, then target.
		session.write(packet("UseSkillToId", "HHI", [level, skill, session.account]));
		return undefined;
	}
	// Raised before use, so the new offer has another id than the one it replaces.
	session.itemSkillSerial += 1;
	session.itemSkill = {
		offerId: session.itemSkillSerial,
		skill,
		level,
		inf,
		sp: numberAt(b, offered.skill_sp),
		range: numberAt(b, offered.skill_range),
		name: textAt(b, offered.skill_name),
		target: AIMS.find(([bit]) => inf & bit)?.[1] ?? "Self",
	};
	return { type: "itemSkillOffer", ownerCharId: session.charId, ...session.itemSkill };
}

/**
 * Keys are packet numbers in hex or names. A reader returns the event to pass on, or undefined
 * when there is none: the menus work through the session instead, and "0xbc" stays silent when its
 * byte 4 is zero.
 */
export const battlePackets: PacketReaders = {
	"0xb0": stat,
	"0xb1": stat,
	"0x141": (_session, b) => ({ type: "stat", stat: u32(b, 2), value: u32(b, 6), bonus: i32(b, 10) }),
	"0xbc": (_session, b) => (b[4] ? { type: "stat", stat: u16(b, 2), value: b[5]! } : undefined),
	"0xbd": status,
	"0x10c": (_session, b) => ({ type: "mvp", id: u32(b, 2) }),
	"0x10a": (_session, b) => ({ type: "mvpItem", itemId: u16(b, 2) }),
	"0x10b": (_session, b) => ({ type: "mvpExp", exp: u32(b, 2) }),
	"0x10d": () => ({ type: "mvpOverweight" }),
	// Both damages are read as signed, so a negative one arrives as such and not as a huge number.
	ZC_NOTIFY_ACT: (_session, b) => ({
		type: "action",
		source: numberAt(b, act.srcID),
		target: numberAt(b, act.targetID),
		damage: signedAt(b, act.damage),
		damage2: signedAt(b, act.damage2),
		count: numberAt(b, act.div),
		action: numberAt(b, act.type),
		delay: numberAt(b, act.srcSpeed),
		hurtDelay: numberAt(b, act.dmgSpeed),
	}),
	// "0x115" below makes the same kind of event from fixed offsets and adds a position, so
	// whoever handles "skillHit" must cope with x and y being absent.
	ZC_NOTIFY_SKILL: (_session, b) => ({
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
	}),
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
	ZC_USESKILL_ACK: (_session, b) => ({
		type: "cast",
		source: numberAt(b, cast.srcId),
		target: numberAt(b, cast.dstId),
		skill: numberAt(b, cast.skillId),
		x: numberAt(b, cast.x),
		y: numberAt(b, cast.y),
		castMs: numberAt(b, cast.delayTime),
		element: numberAt(b, cast.element),
	}),
	skillScale: (_session, b) => ({
		type: "skillScale",
		source: numberAt(b, scale.AID),
		skill: numberAt(b, scale.skill_id),
		level: numberAt(b, scale.skill_lv),
		x: numberAt(b, scale.x),
		y: numberAt(b, scale.y),
		castMs: numberAt(b, scale.casttime),
	}),
	"0x1b9": (_session, b) => ({ type: "castCancel", source: u32(b, 2) }),
	"0x13b": (_session, b) => ({ type: "attackFail", reason: u16(b, 2) }),
	"0x139": (_session, b) => ({
		type: "attackRange",
		target: u32(b, 2),
		targetX: u16(b, 6),
		targetY: u16(b, 8),
		x: u16(b, 10),
		y: u16(b, 12),
		range: u16(b, 14),
	}),
	"0x13a": (_session, b) => ({ type: "weaponRange", range: u16(b, 2) }),
	"0x117": (_session, b) => ({
		type: "skillGround",
		skill: u16(b, 2),
		source: u32(b, 4),
		level: u16(b, 8),
		x: u16(b, 10),
		y: u16(b, 12),
	}),
	// Any result other than zero counts as success.
	ZC_USE_SKILL: (_session, b) => ({
		type: "skillSuccess",
		skill: numberAt(b, used.SKID),
		level: numberAt(b, used.level),
		target: numberAt(b, used.targetAID),
		source: numberAt(b, used.srcAID),
		success: numberAt(b, used.result) !== 0,
	}),
	"0x110": (_session, b) => ({ type: "skillFail", skill: u16(b, 2), reason: b[9]! }),
	skill_entryType: (_session, b) => ({
		type: "skillUnit",
		id: numberAt(b, area.AID),
		source: numberAt(b, area.creatorAID),
		x: numberAt(b, area.xPos),
		y: numberAt(b, area.yPos),
		class: numberAt(b, area.job),
		level: numberAt(b, area.level),
		visible: numberAt(b, area.isVisible),
	}),
	"0x120": (_session, b) => ({ type: "skillUnitGone", id: u32(b, 2) }),
	"0x43d": (_session, b) => ({ type: "skillDelay", skill: u16(b, 2), milliseconds: u32(b, 4) }),
	"0x10f": skillList,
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
	"0x111": skillChange((b) => skillAt(b, 2)),
	"0x441": (session, b) => {
		// Deleting a skill that is not known changes nothing, but the list is sent all the same.
		session.skills.delete(u16(b, 2));
		return skillsEvent(session);
	},
	"0x189": (_session, b) => {
		const reason = u16(b, 2);
		// The number goes out beside the text, so an unknown reason can still be told apart.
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
	"0x11c": warpMenu,
	"0x1cd": hindsightMenu,
	"0x18d": itemMenu("produce", 0, 4, 8, item),
	"0x25a": itemMenu("cooking", 0, 6, 2, item, 4),
	"0x1ad": itemMenu("arrow", MAKE_ARROWS, 4, 2, item),
	"0x177": itemMenu("identify", IDENTIFY, 4, 2, bagItem),
	"0x1fc": itemMenu("repair", REPAIR, 4, 13, damaged),
	ZC_AUTORUN_SKILL: itemSkill,
};
