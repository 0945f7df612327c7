// What the server tells of the own companions, and what happens to them as to any unit on the map.

import type { NewEvent } from "../../events";
import type { MapSession } from "../../map-session";
import { type PacketReader, type ProtocolFeature, reading } from "../../protocol";
import { type Fields, HV_TCP_DATA, type Layout } from "../../tables";
import { FELL, HOMUNCULUS, PET } from "../../unit-kinds";
import { numberAt, signedAt, textAt, u16, unitNumber } from "../../wire";
import {
	type Companion,
	companionEvent,
	type Homunculus,
	type HomunculusSkill,
	type Kind,
	type Pet,
	type Reason,
	STATS,
} from "./state";

declare module "../../events" {
	interface ServerEvents {
		companionFeedResult: { ownerCharId: number; kind: Kind; success: boolean; itemId: number };
		/** Only when the server refuses; otherwise the pet is seen wearing it. */
		companionEquipResult: { ownerCharId: number; id: number; index: number; success: false };
		petCaptureResult: { ownerCharId: number; success: boolean };
		/** Of any pet in sight: 3 it wears something else, 4 it performs. */
		petAppearance: { ownerCharId: number; id: number; change: number; value: number };
		petEmotion: { ownerCharId: number; id: number; value: number };
	}
}

/**
 * Keeps companionClasses from growing without end, as it also notes other players' pets and
 * homunculi.
 */
const MOST_IN_SIGHT = 256;
/** Why a unit is seen no more. */
const OUT_OF_SIGHT = 0;
/**
 * Bits of the homunculus's flags: 6 is resting and alive, 4 only alive.
 */
const [RENAMED, RESTING, ALIVE] = [1, 2, 4];

/**
 * Gives the stored objects themselves, so callers change the session's state through them.
 */
const own = ({ companions }: MapSession): Companion[] =>
	[companions.pet, companions.homunculus].filter((one) => one !== null);

/** The own companion that this unit is. */
const ownWith = (session: MapSession, id: number): Companion | undefined =>
	id ? own(session).find((one) => one.id === id) : undefined;

/** Both are somewhere until the server names them again; the questions of the old map have no answer any more. */
function leaveMap(session: MapSession): void {
	const { companions } = session;
	// Name, level and the rest are kept. The 0 means that no unit matches, and lets introduced()
	// recognise the companion under its new number.
	for (const one of own(session)) Object.assign(one, { id: 0, present: false, visible: false });
	companions.eggs = null;
	companions.capture = null;
	companions.serial += 1;
	session.companionClasses.clear();
	session.petDressing = null;
}

/**
 * Notes the class of every pet and homunculus that appears, because the word that one is the
 * player's may come later. True only when it is already known as the own.
 */
function cameInSight(session: MapSession, { id, kind, class: job }: NewEvent<"entity">): boolean {
	if (kind !== PET && kind !== HOMUNCULUS) return false;
	const { companionClasses: classes, companions } = session;
	// At 256 a newcomer pushes out the lowest unit number; one already noted needs no room.
	if (classes.size >= MOST_IN_SIGHT && !classes.has(id)) classes.delete(Math.min(...classes.keys()));
	classes.set(id, job);
	const one = kind === PET ? companions.pet : companions.homunculus;
	if (!one || one.id !== id) return false;
	Object.assign(one, { class: job, present: true, visible: true });
	return true;
}

function lookedDifferent(session: MapSession, id: number, value: number): boolean {
	// Only units already noted are updated, since this is called for any unit whose class changes.
	if (session.companionClasses.has(id)) session.companionClasses.set(id, value);
	const one = ownWith(session, id);
	if (one) one.class = value;
	return one !== undefined;
}

/** A living homunculus that has merely fallen behind can still be called. */
function wentAway(session: MapSession, { id, reason }: NewEvent<"vanish">): boolean {
	session.companionClasses.delete(id);
	const one = ownWith(session, id);
	if (!one) return false;
	one.visible = false;
	const { homunculus } = session.companions;
	// A pet that vanishes is gone whatever the reason. The homunculus stays present only if it
	// went out of sight alive and not resting; a fall also takes its hp.
	if (one !== homunculus) one.present = false;
	else if (reason === FELL) Object.assign(homunculus, { present: false, alive: false, hp: 0 });
	else if (reason !== OUT_OF_SIGHT || !homunculus.alive || homunculus.resting) one.present = false;
	return true;
}

function named(session: MapSession, { id, name }: NewEvent<"actorName">): boolean {
	const one = ownWith(session, id);
	if (one) one.name = name;
	return one !== undefined;
}

/** What happens to units on the map also happens to the own companions among them. */
export function concerns(session: MapSession, event: NewEvent): Reason | undefined {
	// A reason is returned only when the own companions changed, and the caller then tells their
	// state. A warp counts even without companions, as it closes the open questions.
	switch (event.type) {
		case "warp":
			leaveMap(session);
			return event.type;
		case "entity":
			return cameInSight(session, event) ? event.type : undefined;
		case "actorName":
			return named(session, event) ? event.type : undefined;
		case "appearance":
			// Look 0 is the unit's class; its other looks do not matter here.
			return event.look === 0 && lookedDifferent(session, event.id, event.value) ? event.type : undefined;
		case "vanish":
			return wentAway(session, event) ? event.type : undefined;
		default:
			return undefined;
	}
}

/**
 * The packet's fields read here hold no unit number, so number, presence and visibility are
 * carried over. A pet not yet introduced gets 0, which introduced() fills in.
 */
function petInfo(session: MapSession, b: Uint8Array, told: Fields): undefined {
	session.companions.pet = {
		...(session.companions.pet ?? { id: 0, present: false }),
		name: textAt(b, told.szName),
		renamed: numberAt(b, told.bModified) !== 0,
		level: numberAt(b, told.nLevel),
		hunger: numberAt(b, told.nFullness),
		intimacy: numberAt(b, told.nRelationship),
		accessoryItem: numberAt(b, told.ITID),
		class: numberAt(b, told.job),
	};
	companionEvent(session, "petInfo");
}

function homunculusInfo(session: MapSession, b: Uint8Array, told: Fields): undefined {
	const { companions } = session;
	const one: Homunculus = companions.homunculus ?? { id: 0, present: false };
	// Flags and hp must be among STATS: the lines below read them from here.
	for (const stat of STATS) one[stat] = numberAt(b, told[stat]);
	one.name = textAt(b, told.name);
	const flags = one.flags!;
	one.renamed = (flags & RENAMED) !== 0;
	one.resting = (flags & RESTING) !== 0;
	// The flag alone is not enough: with flags 4 and hp 0 it counts as fallen.
	one.alive = (flags & ALIVE) !== 0 && one.hp! > 0;
	// Presence is only taken away here; coming into sight or being introduced gives it back.
	if (one.resting || !one.alive) one.present = false;
	// One that is neither alive nor loved has left for good.
	companions.homunculus = flags & ALIVE || one.intimacy ? one : null;
	// Told even when the homunculus has just become null, so that its leaving is noticed.
	companionEvent(session, "homInfo");
}

/** The server says that this unit is the player's. One with another number is another companion. */
function introduced(session: MapSession, kind: Kind, id: number): void {
	const { companions, companionClasses: classes } = session;
	const before = companions[kind];
	// The same number, or one still at 0 after a warp or a bare description, keeps what is known.
	// With 900001 stored and 900002 named, a fresh companion starts with nothing but its number.
	const one: Companion = before && (before.id === id || !before.id) ? before : { id, present: true };
	Object.assign(one, { id: unitNumber(id), present: true });
	// The unit may have come into sight before the word that it is one's own.
	if (classes.has(id)) Object.assign(one, { class: classes.get(id), visible: true });
	companions[kind] = one;
	companionEvent(session, `${kind}Init`);
}

/**
 * Kinds of change in the server's packet. From WEARS to LAST_LOOK, 3 to 5, they concern what
 * others can see of a pet.
 */
const [IS_OWN, INTIMACY, HUNGER, WEARS, LAST_LOOK] = [0, 1, 2, 3, 5];

function changed(session: MapSession, kind: Kind, change: number, id: number, value: number): undefined {
	if (change === IS_OWN) {
		introduced(session, kind, id);
		return;
	}
	const one = session.companions[kind];
	// The packet also comes for other players' pets, whose intimacy or hunger must not land on the
	// own one.
	if (one && one.id === id) {
		if (change === INTIMACY) one.intimacy = value;
		if (change === HUNGER) one.hunger = value;
		if (change === WEARS && kind === "pet") {
			const pet: Pet = one;
			pet.accessoryView = value;
			// A view of 0 is a bare pet, so the item told by petInfo no longer holds.
			if (!value) pet.accessoryItem = 0;
			// Stands in for the yes that dressed leaves to the bag; without it the request would
			// stay open after a success.
			if (session.petDressing?.id === id) session.petDressing = null;
		}
		companionEvent(session, `${kind}Update`);
	}
	// Runs for the own pet too, after its state was told: performing, 4, thus gives two events.
	if (kind === "pet" && change >= WEARS && change <= LAST_LOOK)
		session.emit({ type: "petAppearance", ownerCharId: session.charId, id, change, value });
}

const [EXP, HP, SP] = [1, 5, 7];

function homunculusStat(session: MapSession, stat: number, value: number): undefined {
	const one = session.companions.homunculus;
	// Other stats are ignored without an event.
	if (!one || ![EXP, HP, SP].includes(stat)) return;
	if (stat === EXP) one.exp = value;
	if (stat === SP) one.sp = value;
	// Hp decides about life here, with no flags at hand: 12 is alive, 0 is not.
	if (stat === HP) Object.assign(one, { hp: value, alive: value > 0 });
	companionEvent(session, "homStat");
}

/**
 * The packet is a head followed by rows of equal size. All rows are checked before any is stored,
 * so a bad list leaves the old skills as they were.
 */
const skillList =
	(head: Layout, { size, fields }: Layout): PacketReader =>
	(session, b) => {
		// A remainder that is not a whole number of rows gives a fraction and is refused: two and
		// a half rows make 2.5.
		const count = (b.length - head.size) / size;
		if (!Number.isInteger(count) || count < 0 || count > HV_TCP_DATA.limits.homunculusSkills)
			throw new Error("Senarai skill homunculus tidak sah.");
		const skills: HomunculusSkill[] = [];
		for (let at = head.size; at < b.length; at += size) {
			const [id, inf, level] = [fields.id, fields.inf, fields.level].map((place) => numberAt(b, place, at));
			const [sp, range, upgradable] = [fields.sp, fields.range, fields.upgradable].map((place) =>
				numberAt(b, place, at),
			);
			// Skills are later looked up by number, so 0 and duplicates cannot be allowed.
			if (!id || skills.some((skill) => skill.id === id)) throw new Error("Identiti skill homunculus tidak sah.");
			const name = textAt(b, fields.name, at);
			skills.push({ id, inf: inf!, level: level!, sp: sp!, range: range!, upgradable: upgradable!, name });
		}
		const { homunculus } = session.companions;
		// The list is checked even without a homunculus, but then neither kept nor told.
		if (!homunculus) return undefined;
		homunculus.skills = skills;
		return companionEvent(session, "homSkills");
	};

function skillGrew(session: MapSession, b: Uint8Array, told: Fields): undefined {
	// Matches nothing when there is no homunculus, no list yet or no such skill; the packet is
	// then ignored. Name and inf stay as the list gave them.
	const skill = session.companions.homunculus?.skills?.find(({ id }) => id === numberAt(b, told.skill_id));
	if (!skill) return;
	skill.level = numberAt(b, told.Level);
	skill.sp = numberAt(b, told.SP);
	skill.range = numberAt(b, told.AttackRange);
	skill.upgradable = numberAt(b, told.upgradable);
	companionEvent(session, "homSkillUp");
}

/**
 * Egg menus and captures draw from one counter, so an answer to a question since replaced carries
 * a number that no longer fits.
 */
const nextSerial = ({ companions }: MapSession): number => {
	companions.serial += 1;
	return companions.serial;
};

const eggMenu: PacketReader = (session, b) => {
	const indices: number[] = [];
	// After a head of 4 bytes each egg takes 2, so 8 bytes are two eggs and an odd length cannot
	// be whole.
	if (b.length % 2 || (b.length - 4) / 2 > HV_TCP_DATA.limits.inventory)
		throw new Error("Senarai telur pet tidak sah.");
	for (let at = 4; at < b.length; at += 2) indices.push(u16(b, at));
	// A set drops repeats: places 5 and 5 leave one entry for two indices, which is refused.
	if (indices.some((index) => index < 2) || new Set(indices).size < indices.length)
		throw new Error("Indeks telur pet tidak sah.");
	session.companions.eggs = { menuId: nextSerial(session), indices };
	return companionEvent(session, "eggs");
};

/** Answers to any other piece of gear belong to the bag, and so does a yes: the pet is then seen wearing it. */
const dressed: PacketReader = (session, b) => {
	const { petDressing: dressing, charId: ownerCharId } = session;
	// With no request open the left side is undefined and never equals a number. False hands the
	// packet on to the bag.
	if (dressing?.index !== u16(b, 2)) return false;
	// Cleared for a yes as well as a no, so that a second answer for the same place is the bag's.
	session.petDressing = null;
	// The result is the last byte, and anything but 0 is a refusal.
	return b.at(-1) ? { type: "companionEquipResult", ownerCharId, ...dressing, success: false } : false;
};

const fed =
	(kind: Kind) =>
	({ fields }: Layout): PacketReader =>
	({ charId: ownerCharId }, b) => {
		const [success, itemId] = [numberAt(b, fields.result) !== 0, numberAt(b, fields.itemId)];
		return { type: "companionFeedResult", ownerCharId, kind, success, itemId };
	};

export const companionReaders: ProtocolFeature["reads"] = {
	ZC_REQ_WEAR_EQUIP_ACK: dressed,
	ZC_PROPERTY_PET: reading(
		["PACKET_ZC_PROPERTY_PET"],
		({ fields }) =>
			(session, b) =>
				petInfo(session, b, fields),
	),
	ZC_PROPERTY_HOMUN: reading(
		["PACKET_ZC_PROPERTY_HOMUN"],
		({ fields }) =>
			(session, b) =>
				homunculusInfo(session, b, fields),
	),
	ZC_CHANGESTATE_PET: reading(
		["PACKET_ZC_CHANGESTATE_PET"],
		({ fields: { type, GID, data } }) =>
			(session, b) =>
				changed(session, "pet", numberAt(b, type), numberAt(b, GID), numberAt(b, data)),
	),
	ZC_CHANGESTATE_MER: reading(
		["PACKET_ZC_CHANGESTATE_MER"],
		({ fields: { state, gid, data } }) =>
			(session, b) =>
				changed(session, "homunculus", numberAt(b, state), numberAt(b, gid), numberAt(b, data)),
	),
	ZC_HO_PAR_CHANGE: reading(
		["PACKET_ZC_HO_PAR_CHANGE"],
		({ fields: { type, value } }) =>
			(session, b) =>
				homunculusStat(session, numberAt(b, type), signedAt(b, value)),
	),
	ZC_HOSKILLINFO_LIST: reading(["PACKET_ZC_HOSKILLINFO_LIST", "PACKET_ZC_HOSKILLINFO_LIST_sub"], skillList),
	ZC_HOSKILLINFO_UPDATE: reading(
		["PACKET_ZC_HOSKILLINFO_UPDATE"],
		({ fields }) =>
			(session, b) =>
				skillGrew(session, b, fields),
	),
	ZC_FEED_PET: reading(["PACKET_ZC_FEED_PET"], fed("pet")),
	ZC_FEED_MER: reading(["PACKET_ZC_FEED_MER"], fed("homunculus")),
	ZC_PET_ACT: reading(["PACKET_ZC_PET_ACT"], ({ fields }) => ({ charId: ownerCharId }, b) => ({
		type: "petEmotion",
		ownerCharId,
		id: numberAt(b, fields.GID),
		value: numberAt(b, fields.data),
	})),
	ZC_START_CAPTURE: (session) => {
		// A new question overwrites one still open, whose number then no longer counts.
		session.companions.capture = { captureId: nextSerial(session) };
		return companionEvent(session, "capture");
	},
	ZC_TRYCAPTURE_MONSTER: reading(["PACKET_ZC_TRYCAPTURE_MONSTER"], ({ fields }) => ({ charId: ownerCharId }, b) => ({
		type: "petCaptureResult",
		ownerCharId,
		success: numberAt(b, fields.result) !== 0,
	})),
	"0x1a6": eggMenu,
};
