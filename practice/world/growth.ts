// How a character grows in the world: experience, levels, points spent, and strength that comes back.

import { STATS, type Stat } from "../../src/data/character-record";
import { restOf } from "../rules/knowledge";
import { raiseStat } from "../rules/levels";
import { learn, skillNumbered } from "../rules/skills";
import type { Feature } from "./features";
import type { World } from "./living-world";
import { endState, FOR_GOOD, giveState, tellCondition } from "./states";
import { STAT, tellBody, tellExperience, tellSkills, tellStrength } from "./stats";
import type { Player } from "./units";
import { burden, HEAVY, LADEN } from "./weight";

declare module "./units" {
	interface Player {
		/** When the next bit of rest is due. */
		nextRest: number;
	}
}

const BASE_LEVEL_EFFECT = 0;
const JOB_LEVEL_EFFECT = 1;

/**
 * The levels are how many were gained, so 0 skips that half. Health and spirit are filled up
 * before the body is told, for the client to see the new values. Experience is told in either
 * case.
 */
export function tellGrowth(world: World, player: Player, levels: { base: number; job: number }): void {
	const { character } = player;
	if (levels.base) {
		character.hp = player.maxHp;
		character.sp = player.maxSp;
		player.tell("stat", { stat: STAT.baseLv, value: character.baseLv });
		world.show(player, "levelEffect", { id: player.id, effect: BASE_LEVEL_EFFECT });
		tellBody(player);
		tellStrength(player);
	}
	if (levels.job) {
		player.tell("stat", { stat: STAT.jobLv, value: character.jobLv });
		player.tell("stat", { stat: STAT.skillPoints, value: character.skillPoints });
		world.show(player, "levelEffect", { id: player.id, effect: JOB_LEVEL_EFFECT });
		tellSkills(player);
	}
	tellExperience(player);
	world.setting.keep();
}

function raise(world: World, player: Player, number: number): void {
	// A number outside the range of the stats finds nothing in the array and is dropped without an
	// answer.
	const stat: Stat | undefined = STATS[number - STAT.firstStat];
	if (!stat) return;
	const raised = raiseStat(player.character, stat);
	// This goes out after a failed raise, too, with result 0 and the value unchanged. Only a real
	// raise goes on to the derived figures and to keeping.
	player.tell("statRaised", { stat: number, result: Number(raised), value: player.character.stats[stat] });
	if (!raised) return;
	tellStrength(player);
	tellBody(player);
	world.setting.keep();
}

function learnSkill(world: World, player: Player, number: number): void {
	const skill = skillNumbered.get(number);
	// Points and skills are told even when nothing was learned, so the client's window agrees with
	// the character again.
	if (skill && learn(player.character, skill)) world.setting.keep();
	player.tell("stat", { stat: STAT.skillPoints, value: player.character.skillPoints });
	tellSkills(player);
	// A falcon may have come.
	tellCondition(world, player);
}

const REST = 6000;

/** The states that say how much one carries. */
const [HALF_LADEN, OVERLADEN, MAGNIFICAT] = [35, 36, 20];

function feelWeight(world: World, player: Player): void {
	// At most one of the two states holds. The heavier limit is tested first, and whichever state
	// doesn't fit is ended before the right one is given; a light load gives 0 and ends both.
	const carried = burden(player);
	const state = carried >= HEAVY ? OVERLADEN : carried >= LADEN ? HALF_LADEN : 0;
	for (const other of [HALF_LADEN, OVERLADEN]) if (other !== state) endState(world, player, other);
	if (state && !player.states.has(state)) giveState(world, player, state, FOR_GOOD, {});
}

/** A little strength comes back by itself, more of it to those who sit, and none to those who carry too much. */
function rest(world: World, player: Player, now: number): void {
	if (player.nextRest > now || player.fallen) return;
	// Sitting halves the wait from 6000 to 3000. The time is set before the checks below, so the
	// weight is felt at this same pace even by those who recover nothing.
	player.nextRest = now + (player.sitting ? REST / 2 : REST);
	feelWeight(world, player);
	if (player.health.has("poison") || player.states.has(HALF_LADEN) || player.states.has(OVERLADEN)) return;
	const { character, maxHp, maxSp, stats } = player;
	const more = restOf(character);
	const spirited = player.states.has(MAGNIFICAT) ? 2 : 1;
	// With maxHp 1250, vit 23, nothing from skills and 100 hp, this is 100 + 1 + 12 + 4 = 117.
	// Each part is rounded down by itself, and the maximum caps the sum.
	const hp = Math.min(maxHp, character.hp + 1 + Math.floor(maxHp / 100) + Math.floor(stats.vit / 5) + more.hp);
	const sp = Math.min(
		maxSp,
		character.sp + spirited * (1 + Math.floor(maxSp / 100) + Math.floor(stats.int / 6) + more.sp),
	);
	// The old values are still needed for these comparisons, so the character is changed last.
	if (hp !== character.hp) player.tell("stat", { stat: STAT.hp, value: hp });
	if (sp !== character.sp) player.tell("stat", { stat: STAT.sp, value: sp });
	Object.assign(character, { hp, sp });
}

export const growth: Feature = {
	answers: {
		StatusUp: (world, player, { stat }) => raise(world, player, stat),
		SkillUp: (world, player, { skill }) => learnSkill(world, player, skill),
	},
	begins(_, player) {
		// Zero is already past, so the first beat counts as due.
		player.nextRest = 0;
	},
	arrives(_, player) {
		const { character, tell } = player;
		tell("stat", { stat: STAT.baseLv, value: character.baseLv });
		tell("stat", { stat: STAT.jobLv, value: character.jobLv });
		tell("stat", { stat: STAT.skillPoints, value: character.skillPoints });
		tellExperience(player);
		tellBody(player);
		tellStrength(player);
		tellSkills(player);
	},
	beat: rest,
};
