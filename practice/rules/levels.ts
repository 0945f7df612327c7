// How a character grows: experience, levels, points, and what the stats make of the body.

import { type ProgressionRecord, STATS, type Stat } from "../../src/data/character-record";
import type { Character } from "../people";

export const TOP_BASE_LEVEL = 99;
const TOP_NOVICE_LEVEL = 10;
const TOP_JOB_LEVEL = 50;
const TOP_STAT = 99;

export const topJobLevel = (job: number): number => (job === 0 ? TOP_NOVICE_LEVEL : TOP_JOB_LEVEL);

/** The practice world is for trying things out, so the first levels come with a handful of creatures. */
export const baseExpAt = (level: number): number => Math.round(9 * level ** 2.3);
export const jobExpAt = (level: number): number => Math.round(8 * level ** 2.1);

/** Hit points and spell points a level: fighters are sturdy, casters are wise. */
const BODY: Record<number, [hp: number, sp: number]> = {
	0: [8, 2],
	1: [19, 3],
	2: [9, 9],
	3: [12, 4],
	4: [12, 7],
	5: [15, 4],
	6: [13, 4],
};

const bodyOf = (job: number) => BODY[job] ?? [16, 6];
const baseHp = (job: number, level: number): number => 40 + level * bodyOf(job)[0];
const baseSp = (job: number, level: number): number => 10 + level * bodyOf(job)[1];

export const maxHp = (job: number, level: number, vit: number): number =>
	Math.floor(baseHp(job, level) * (1 + vit * 0.01));
export const maxSp = (job: number, level: number, int: number): number =>
	Math.floor(baseSp(job, level) * (1 + int * 0.01));

/** The same tables for the client, which shows how far the next level is. */
export function progressionOf(job: number): ProgressionRecord {
	const table = (top: number, at: (level: number) => number): Record<string, number> =>
		Object.fromEntries(Array.from({ length: top }, (_, index) => [index + 1, at(index + 1)]));
	return {
		maxBaseLevel: TOP_BASE_LEVEL,
		maxJobLevel: topJobLevel(job),
		baseExp: table(TOP_BASE_LEVEL - 1, baseExpAt),
		jobExp: table(topJobLevel(job) - 1, jobExpAt),
		baseHp: table(TOP_BASE_LEVEL, (level) => baseHp(job, level)),
		baseSp: table(TOP_BASE_LEVEL, (level) => baseSp(job, level)),
	};
}

/** What reaching a base level brings. */
const pointsAt = (level: number): number => Math.floor(level / 5) + 3;

export const statCost = (value: number): number => Math.floor((value - 1) / 10) + 2;

/** What of a character grows. */
export type Growing = Pick<
	Character,
	"job" | "baseLv" | "jobLv" | "baseExp" | "jobExp" | "statusPoints" | "skillPoints" | "stats"
>;

/** Adds experience and tells how many levels of each kind it brought. */
export function grow(character: Growing, base: number, job: number): { base: number; job: number } {
	const before = { base: character.baseLv, job: character.jobLv };
	character.baseExp += base;
	character.jobExp += job;
	while (character.baseLv < TOP_BASE_LEVEL && character.baseExp >= baseExpAt(character.baseLv)) {
		character.baseExp -= baseExpAt(character.baseLv);
		character.baseLv += 1;
		character.statusPoints += pointsAt(character.baseLv);
	}
	while (character.jobLv < topJobLevel(character.job) && character.jobExp >= jobExpAt(character.jobLv)) {
		character.jobExp -= jobExpAt(character.jobLv);
		character.jobLv += 1;
		character.skillPoints += 1;
	}
	if (character.baseLv >= TOP_BASE_LEVEL) character.baseExp = 0;
	if (character.jobLv >= topJobLevel(character.job)) character.jobExp = 0;
	return { base: character.baseLv - before.base, job: character.jobLv - before.job };
}

/** Raises a stat by one where the points suffice. */
export function raiseStat(character: Growing, stat: Stat): boolean {
	const value = character.stats[stat];
	const cost = statCost(value);
	if (value >= TOP_STAT || character.statusPoints < cost) return false;
	character.statusPoints -= cost;
	character.stats[stat] = value + 1;
	return true;
}

/**
 * Takes over what a character became elsewhere. Levels and stats only rise, and no stat is raised without its points;
 * anything else is refused and changes nothing.
 */
export function catchUp(character: Growing, now: Pick<Growing, "baseLv" | "jobLv" | "stats">): boolean {
	const levelsRise = now.baseLv >= character.baseLv && now.jobLv >= character.jobLv;
	if (!levelsRise || now.baseLv > TOP_BASE_LEVEL || now.jobLv > topJobLevel(character.job)) return false;
	let points = character.statusPoints;
	for (let level = character.baseLv + 1; level <= now.baseLv; level++) points += pointsAt(level);
	for (const stat of STATS) {
		if (!(now.stats[stat] >= character.stats[stat] && now.stats[stat] <= TOP_STAT)) return false;
		for (let value = character.stats[stat]; value < now.stats[stat]; value++) points -= statCost(value);
	}
	if (points < 0) return false;
	character.skillPoints += now.jobLv - character.jobLv;
	character.statusPoints = points;
	character.baseLv = now.baseLv;
	character.jobLv = now.jobLv;
	for (const stat of STATS) character.stats[stat] = now.stats[stat];
	return true;
}
