// What sages know of spells: how to stop one, how to end what others left behind, and how one breaks out by itself between
// blows.

import { valueAt } from "../../src/data/skill-timing";
import { skillNumbered } from "../rules/skills";
import { powers } from "../rules/spells";
import { offerSpells } from "./choices";
import { REFUSED } from "./deeds";
import type { Feature } from "./features";
import type { World } from "./living-world";
import { strikeBySkill } from "./skill-hits";
import { endState, giveState } from "./states";
import type { Player } from "./units";

declare module "./units" {
	interface Player {
		hindsight?: { skill: number; until: number };
	}
}

const CHANCE = 0.3;
const LEVEL = 3;
const SINGLE = 6;
const HINDSIGHT = 65;

/** The player chooses a spell, which then breaks out by itself for so long. */
export function foresee(world: World, player: Player, lasts: number): void {
	offerSpells(player, (skill) => {
		player.hindsight = { skill, until: world.now + lasts };
		giveState(world, player, HINDSIGHT, lasts, {});
	});
}

export const sages: Feature = {
	skills: {
		// Whoever asks for it has stopped casting by then.
		sa_castcancel: { whyNot: (_, { casting }) => (casting ? undefined : REFUSED), does: () => true },
		sa_autospell: {
			does(world, player, { skill, level }) {
				foresee(world, player, valueAt(skill.timing.duration, level));
				return false;
			},
		},
		sa_dispell: {
			does(world, _, { target }) {
				for (const status of [...target!.states.keys()]) endState(world, target!, status);
				return true;
			},
		},
	},
	strikes(world, player, target) {
		const { hindsight } = player;
		if (!hindsight || hindsight.until < world.now || world.setting.chance() > CHANCE) return;
		const skill = skillNumbered.get(hindsight.skill)!;
		const hits = valueAt(skill.timing.hits, LEVEL, 1);
		strikeBySkill(world, player, target, skill, powers.get(skill.key)!, LEVEL, hits, SINGLE);
	},
};
