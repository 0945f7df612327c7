// Spheres of light that circle a monk, and what they are spent on.

import { valueAt } from "../../src/data/skill-timing";
import type { Skill } from "../rules/skills";
import { powers } from "../rules/spells";
import { type Deed, NEEDS_ANOTHER, type Use, WRONG_STATE } from "./deeds";
import type { Feature } from "./features";
import type { Foe } from "./fighting";
import type { World } from "./living-world";
import { strikeBySkill } from "./skill-hits";
import { endState, giveState } from "./states";
import { STAT } from "./stats";
import { Player } from "./units";

/**
 * This only tells the compiler of the field. Its value is first set in begins, which has to run
 * before anything here reads it.
 */
declare module "./units" {
	interface Player {
		spheres: number;
	}
}

const MOST = 5;
/** Spell points that one gives back. */
const BREATH = 7;
const FURY = 86;
/**
 * The action sent along with a strike: SEVERAL as soon as there is more than one hit.
 */
const [SINGLE, SEVERAL] = [6, 8];

const ballsOf = ({ id, spheres: amount }: Player) => ({ id, amount });

/**
 * Apart from the start in begins, the number of spheres is changed only through here, so that what
 * is shown follows it.
 */
function hold(world: World, player: Player, spheres: number): void {
	player.spheres = spheres;
	world.show(player, "spiritBalls", ballsOf(player));
}

/**
 * Makes a check for at least so many spheres. It takes none away; each skill spends its own in
 * does.
 */
const needs =
	(least: number): Deed["whyNot"] =>
	(_, { spheres }) =>
		spheres < least ? NEEDS_ANOTHER : undefined;

/**
 * Strikes with the skill's own power, its blow multiplied by more. The power is spread into a new
 * object because the one in powers serves every later use too. The skill needs an entry there with
 * a blow.
 */
function strike(world: World, player: Player, { skill, level, target }: Use, hits = 1, more = 1): false {
	const power = powers.get(skill.key)!;
	const blow = (at: number): number => power.blow!(at) * more;
	const action = hits > 1 ? SEVERAL : SINGLE;
	strikeBySkill(world, player, target as Foe, skill, { ...power, blow }, level, hits, action);
	return false;
}

/** All five burst, and leave a state behind. */
const burst: Deed = {
	whyNot: needs(MOST),
	// Needs a state in the skill's entry in powers. Level decides how long it lasts and how much
	// it changes.
	does(world, player, { skill, level }: { skill: Skill; level: number }) {
		hold(world, player, 0);
		const [status, change] = powers.get(skill.key)!.state!;
		giveState(world, player, status, valueAt(skill.timing.duration, level), change(level), [level]);
		return true;
	},
};

export const monks: Feature = {
	skills: {
		mo_callspirits: {
			does(world, player, { level }) {
				// One more at a time, up to the level of the skill: at level 3, two become three,
				// and three stay three.
				hold(world, player, Math.min(MOST, level, player.spheres + 1));
				return true;
			},
		},
		mo_absorbspirits: {
			whyNot: needs(1),
			does(world, player) {
				const { character, spheres } = player;
				// Five spheres give 5 * 7 = 35 points, cut off at the player's maximum.
				character.sp = Math.min(player.maxSp, character.sp + spheres * BREATH);
				player.tell("stat", { stat: STAT.sp, value: character.sp });
				hold(world, player, 0);
				return true;
			},
		},
		mo_fingeroffensive: {
			whyNot: needs(1),
			does(world, player, use) {
				// Counted before hold lowers the number. With five spheres at level 3, three are
				// thrown as three hits and two remain.
				const thrown = Math.min(player.spheres, use.level);
				hold(world, player, player.spheres - thrown);
				return strike(world, player, use, thrown);
			},
		},
		mo_investigate: {
			whyNot: needs(1),
			does(world, player, use) {
				hold(world, player, player.spheres - 1);
				return strike(world, player, use);
			},
		},
		mo_explosionspirits: burst,
		mo_steelbody: burst,
		mo_extremityfist: {
			// The state is looked at first, so without FURY the answer is WRONG_STATE however many
			// spheres there are.
			whyNot: (world, player) => (player.states.has(FURY) ? needs(MOST)!(world, player) : WRONG_STATE),
			does(world, player, use) {
				const { character } = player;
				hold(world, player, 0);
				endState(world, player, FURY);
				// It takes all that is left, and is worth it.
				const more = 1 + character.sp / 100;
				// Emptied only after more was worked out from it: 250 points make the blow 3.5
				// times as strong, none leave it as it is.
				character.sp = 0;
				player.tell("stat", { stat: STAT.sp, value: 0 });
				return strike(world, player, use, 1, more);
			},
		},
	},
	begins(_, player) {
		player.spheres = 0;
	},
	arrives(_, player) {
		if (player.spheres) player.tell("spiritBalls", ballsOf(player));
	},
	// Whoever comes to see a monk later has missed the earlier messages, so the present number is
	// told again.
	seen(watcher, unit) {
		if (unit instanceof Player && unit.spheres) watcher.tell("spiritBalls", ballsOf(unit));
	},
	falls(world, unit) {
		if (unit instanceof Player && unit.spheres) hold(world, unit, 0);
	},
};
