// A character's stats, and whatever comes from them, as its client is told of them.

import { STATS } from "../../src/data/character-record";
import { goodsNumbered, HAND } from "../rules/items";
import { baseExpAt, jobExpAt, statCost } from "../rules/levels";
import { costOf, isLearnable, levelOf, RING_SKILLS, rangeOf, type Skill, skillsOf } from "../rules/skills";
import type { Player } from "./units";

const BOW_RANGE = 7;

/**
 * Bare hands, and a weapon whose id the goods table doesn't know, both count as no bow.
 */
export function hasBow(player: Player): boolean {
	const weapon = player.worn(HAND);
	return Boolean(weapon && goodsNumbered.get(weapon.id)?.weaponType === "bow");
}

/**
 * One more cell comes with every three full levels of ac_vulture: level 2 still gives 7, level 10
 * gives 7 + 3 = 10. Without a bow the skill adds nothing.
 */
export const reachOf = (player: Player): number =>
	hasBow(player) ? BOW_RANGE + Math.floor(levelOf(player.character, "ac_vulture") / 3) : 1;

/** The map protocol's numbers for what it tells of a character. */
export const STAT = {
	speed: 0,
	baseExp: 1,
	jobExp: 2,
	hp: 5,
	maxHp: 6,
	sp: 7,
	maxSp: 8,
	statusPoints: 9,
	baseLv: 11,
	skillPoints: 12,
	firstStat: 13,
	zeny: 20,
	nextBaseExp: 22,
	nextJobExp: 23,
	jobLv: 55,
};

export const tellMoney = (player: Player): void =>
	player.tell("statLong", { stat: STAT.zeny, value: player.character.zeny });

/**
 * Each maximum goes out before the value that it bounds, so a client that reads in order needn't
 * hold a value above its maximum when both have grown.
 */
export function tellBody(player: Player): void {
	const { character } = player;
	player.tell("stat", { stat: STAT.maxHp, value: player.maxHp });
	player.tell("stat", { stat: STAT.hp, value: character.hp });
	player.tell("stat", { stat: STAT.maxSp, value: player.maxSp });
	player.tell("stat", { stat: STAT.sp, value: character.sp });
}

/**
 * tell is taken off the player here and called on its own, so it must not depend on this.
 */
export function tellExperience({ character, tell }: Player): void {
	tell("statLong", { stat: STAT.baseExp, value: character.baseExp });
	tell("statLong", { stat: STAT.jobExp, value: character.jobExp });
	// Both thresholds hang on the present level, so they are to be told again when a level
	// changes.
	tell("statLong", { stat: STAT.nextBaseExp, value: baseExpAt(character.baseLv) });
	tell("statLong", { stat: STAT.nextJobExp, value: jobExpAt(character.jobLv) });
}

/** Everything that comes from stats and gear. */
export function tellStrength(player: Player): void {
	const { character, fighter } = player;
	// Gives one entry for each stat, its key being the stat's own with Cost behind it, so that it
	// can be spread beside the stats below without a clash.
	const costs = Object.fromEntries(STATS.map((stat) => [`${stat}Cost`, statCost(character.stats[stat])]));
	player.tell("status", {
		points: character.statusPoints,
		...character.stats,
		...costs,
		atk: fighter.atk,
		atk2: fighter.gearAtk,
		matkMin: fighter.matk[0],
		matkMax: fighter.matk[1],
		def: fighter.gearDef,
		def2: fighter.def,
		mdef2: fighter.mdef,
		hit: fighter.hit,
		flee: fighter.flee,
		crit: fighter.crit,
		// The client shows 200 less a tenth of this.
		aspd: fighter.rhythm / 2,
	});
	player.tell("weaponRange", { range: reachOf(player) });
	const { change } = player;
	// The place in STATS makes the number on the wire: the first stat is 13, the third 15.
	// Reordering STATS would mislabel them all.
	for (const [at, stat] of STATS.entries()) {
		const value = character.stats[stat];
		// A loss is told only as far as it leaves 1 of the stat: with a value of 5, a change of -9
		// is told as -4. A stat without a change gets 0.
		player.tell("statBonus", { stat: STAT.firstStat + at, value, bonus: Math.max(1 - value, change[stat] ?? 0) });
	}
}

/** What a skill is aimed at, as the map protocol's bit. */
export const aimNumber = ({ aim }: Skill): number =>
	({ Passive: 0, Attack: 1, Ground: 2, Self: 4, Support: 16, Trap: 32 })[aim];

/**
 * A skill not yet learned has level 0, yet its row shows the cost of level 1.
 */
const skillRow = (player: Player, skill: Skill) => {
	const level = levelOf(player.character, skill.key);
	return {
		id: skill.number,
		inf: aimNumber(skill),
		level,
		sp: costOf(skill, Math.max(1, level)),
		range2: rangeOf(skill, level),
		upFlag: Number(isLearnable(player.character, skill)),
	};
};

/**
 * The job's skills are listed even at level 0, but a ring skill only while its level is above
 * that.
 */
export function tellSkills(player: Player): void {
	const { character } = player;
	const ring = RING_SKILLS.filter(({ key }) => levelOf(character, key));
	player.tell("skillList", { skills: [...skillsOf(character.job), ...ring].map((skill) => skillRow(player, skill)) });
}
