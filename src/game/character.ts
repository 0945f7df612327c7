// Who is in the world: the character's values, taken from the gateway's record or fixed for a demo character.

import type { CatalogSkill, CharacterRecord, ProgressionRecord, Stat } from "../data/character-record";
import { characterData } from "../data/jobs";

/** No further level. */
export const NO_NEXT_LEVEL = 999999999;

/**
 * What `demoCharacter` and `recordedCharacter` both return in full. As no field is optional, the
 * compiler reports a new one that either of them forgets.
 */
interface CharacterValues {
	/** 0 for the demo character. */
	charId: number;
	charAccountId: number;
	charName: string;
	charGender: "m" | "f";
	charHair: number;
	charHairColor: number;
	charClothColor: number;
	/** The job's number, and its name. */
	charClass: number;
	charJob: string;
	charLevel: number;
	charJobLevel: number;
	charHp: number;
	charMaxHp: number;
	charSp: number;
	charMaxSp: number;
	charZeny: number;
	charStr: number;
	charAgi: number;
	charVit: number;
	charInt: number;
	charDex: number;
	charLuk: number;
	charStatusPoints: number;
	charSkillPoints: number;
	charBaseExp: number;
	charJobExp: number;
	/**
	 * Both builders begin with `NO_NEXT_LEVEL`; the record isn't asked for these two.
	 */
	charBaseNextExp: number;
	charJobNextExp: number;
	skillCatalog: CatalogSkill[];
	/**
	 * Handed on from the record unread, hence `unknown`; null when there is none.
	 */
	skillAllocation: unknown;
	charProgression: ProgressionRecord | null;
	/**
	 * True just when the record gave an id above 0, so a record without one counts like the demo
	 * character.
	 */
	serverCharacter: boolean;
}

/**
 * Tells the type checker that the session carries these fields itself. It assigns nothing: the
 * values still have to be put on `game`.
 */
declare module "./gameplay" {
	interface Gameplay extends CharacterValues {}
}

const NAMELESS = "Wizard Archmage";

export function demoCharacter(name = NAMELESS): CharacterValues {
	return {
		charId: 0,
		charAccountId: 0,
		charName: name,
		charGender: "m",
		charHair: 1,
		charHairColor: 0,
		charClothColor: 0,
		charClass: 9,
		charJob: "Wizard",
		charLevel: 99,
		charJobLevel: 50,
		charHp: 4500,
		charMaxHp: 4500,
		charSp: 1800,
		charMaxSp: 1800,
		charZeny: 500000,
		charStr: 20,
		charAgi: 40,
		charVit: 50,
		charInt: 99,
		charDex: 90,
		charLuk: 20,
		charStatusPoints: 48,
		charSkillPoints: 25,
		charBaseExp: 0,
		charJobExp: 0,
		charBaseNextExp: NO_NEXT_LEVEL,
		charJobNextExp: NO_NEXT_LEVEL,
		skillCatalog: [],
		skillAllocation: null,
		charProgression: null,
		serverCharacter: false,
	};
}

/**
 * The choice between `||` and `??` matters here. With `||` a missing, unreadable or 0 value
 * becomes the default, so a `maxHp` of 0 turns into 40; with `??` only null and undefined do, so
 * an `hp` of 0 stays 0. Gender is "m" unless one of the two fields says otherwise in exactly the
 * spelling compared.
 */
export function recordedCharacter(record: CharacterRecord, loggedInAccount: number): CharacterValues {
	// Looks in `stats` first, then on the record, and ends at 1. A 0 in `stats` falls through to
	// the flat value.
	const stat = (name: Stat): number => Number(record.stats?.[name] || record[name]) || 1;
	const charId = Number(record.char_id) || 0;
	return {
		charId,
		charAccountId: Number(record.account_id) || loggedInAccount,
		charName: record.name || NAMELESS,
		charGender: record.gender === "Female" || record.sex === "F" ? "f" : "m",
		charHair: Number(record.hairStyle) || 1,
		charHairColor: Number(record.hairColor ?? 0),
		charClothColor: Number(record.clothColor) || 0,
		charClass: Number(record.class) || 0,
		charJob: characterData.jobName(record),
		charLevel: Number(record.baseLv) || 1,
		charJobLevel: Number(record.jobLv) || 1,
		charHp: Number(record.hp ?? 40),
		charMaxHp: Number(record.maxHp) || 40,
		charSp: Number(record.sp ?? 11),
		charMaxSp: Number(record.maxSp) || 11,
		charZeny: Number(record.zeny) || 0,
		charStr: stat("str"),
		charAgi: stat("agi"),
		charVit: stat("vit"),
		charInt: stat("int"),
		charDex: stat("dex"),
		charLuk: stat("luk"),
		charStatusPoints: Number(record.statusPoints) || 0,
		charSkillPoints: Number(record.skillPoints) || 0,
		charBaseExp: Number(record.baseExp) || 0,
		charJobExp: Number(record.jobExp) || 0,
		charBaseNextExp: NO_NEXT_LEVEL,
		charJobNextExp: NO_NEXT_LEVEL,
		skillCatalog: record.skills ?? [],
		skillAllocation: record.skillAllocation ?? null,
		charProgression: record.progression ?? null,
		serverCharacter: charId > 0,
	};
}
