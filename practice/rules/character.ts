// A character's beginning, and how the gateway tells of it.

import { type CharacterRecord, STATS, type Stat } from "../../src/data/character-record";
import { characterData } from "../../src/data/jobs";
import type { Account, Character, Item, Spot } from "../people";
import { CART_OPTIONS, OPTION } from "./ailments";
import { BODY, HAND } from "./items";
import { maxHp, maxSp, progressionOf } from "./levels";
import { allocationOf, catalogOf, levelOf } from "./skills";

/** Before the gate of the capital. */
export const START: Spot = { map: "prt_fild08", x: 170, y: 366 };

export const topHp = (character: Character): number => maxHp(character.job, character.baseLv, character.stats.vit);
export const topSp = (character: Character): number => maxSp(character.job, character.baseLv, character.stats.int);

const HUNTER = 11;
/** It comes to whoever has learned to call it. */
const hasFalcon = (character: Character): boolean => character.job === HUNTER && levelOf(character, "ht_blitzbeat") > 0;

/** The mount, the cart and the falcon, as the client's bits. */
export const companyOf = (character: Character): number =>
	(character.mount ? OPTION.riding : 0) |
	(character.cart ? CART_OPTIONS[character.cart.type - 1]! : 0) |
	(hasFalcon(character) ? OPTION.falcon : 0);

/** The job as others see it: whoever was adopted stays small in it. */
export const classOf = ({ job, baby }: Character): number => (baby ? characterData.babyId(job) : job);

/** The most that the protocol can tell. */
export const MOST_ZENY = 2 ** 31 - 1;

export function earn(character: Character, zeny: number): void {
	character.zeny = Math.min(MOST_ZENY, character.zeny + zeny);
}

const KNIFE = 1201;
const COTTON_SHIRT = 2301;
const RED_POTION = 501;
const WHITE_POTION = 504;
const FLY_WING = 601;
const BUTTERFLY_WING = 602;

/** What the client's fast slots are laid out for from the start, lies in them. */
const firstBag = (): Item[] => [
	{ id: KNIFE, amount: 1, worn: HAND },
	{ id: COTTON_SHIRT, amount: 1, worn: BODY },
	{ id: RED_POTION, amount: 20, worn: 0 },
	{ id: WHITE_POTION, amount: 1, worn: 0 },
	{ id: FLY_WING, amount: 5, worn: 0 },
	{ id: BUTTERFLY_WING, amount: 1, worn: 0 },
];

/** Two stats of a pair share ten points between them. */
const PAIRS: [Stat, Stat][] = [
	["str", "int"],
	["agi", "luk"],
	["vit", "dex"],
];

export function isFairStart(stats: unknown): stats is Record<Stat, number> {
	if (typeof stats !== "object" || !stats) return false;
	const given = stats as Record<Stat, unknown>;
	const good = (value: unknown): value is number => Number.isInteger(value) && Number(value) >= 1 && Number(value) <= 9;
	return PAIRS.every(([one, other]) => {
		const [first, second] = [given[one], given[other]];
		return good(first) && good(second) && first + second === 10;
	});
}

interface Wish {
	name: string;
	sex: "M" | "F";
	hairStyle: number;
	hairColor: number;
	stats: Record<Stat, number>;
}

export function newCharacter(id: number, wish: Wish): Character {
	const stats = Object.fromEntries(STATS.map((stat) => [stat, wish.stats[stat]])) as Record<Stat, number>;
	const character: Character = {
		...wish,
		...START,
		id,
		stats,
		job: 0,
		baseLv: 1,
		jobLv: 1,
		baseExp: 0,
		jobExp: 0,
		statusPoints: 0,
		skillPoints: 0,
		hp: 0,
		sp: 0,
		zeny: 500,
		home: START,
		bag: firstBag(),
		skills: [["nv_firstaid", 1]],
	};
	character.hp = topHp(character);
	character.sp = topSp(character);
	return character;
}

export function recordOf(character: Character, account: Account): CharacterRecord {
	const { id, job, sex, map, x, y, name, hairStyle, hairColor, stats, baseLv, jobLv, baseExp, jobExp } = character;
	const { statusPoints, skillPoints, hp, sp, zeny } = character;
	return {
		name,
		hairStyle,
		hairColor,
		stats,
		baseLv,
		jobLv,
		baseExp,
		jobExp,
		statusPoints,
		skillPoints,
		hp,
		sp,
		zeny,
		...stats,
		char_id: id,
		account_id: account.id,
		sex,
		gender: sex === "F" ? "Female" : "Male",
		class: classOf(character),
		job: characterData.jobName(classOf(character)),
		clothColor: 0,
		effectState: companyOf(character),
		location: map,
		lastX: x,
		lastY: y,
		maxHp: topHp(character),
		maxSp: topSp(character),
		skills: catalogOf(character),
		skillAllocation: allocationOf(job),
		progression: progressionOf(job),
		family: null,
	};
}
