// What hunters have besides their bow: a falcon, and the taking up of traps, which lie on the ground like any field.

import { levelOf, skillKeyed } from "../rules/skills";
import { powers } from "../rules/spells";
import type { Feature } from "./features";
import { clear, trapAt } from "./fields";
import { distance } from "./place";
import { strikeBySkill } from "./skill-hits";
import { comeOut } from "./states";
import { hasBow } from "./stats";

const BLITZ = skillKeyed.get("ht_blitzbeat")!;
/** How often the falcon dives by itself: one time in twenty, and more with luck. */
const EAGER = 0.05;
const BY_LUCK = 1 / 300;
/** How far about a place it sees what hides. */
const KEEN = 3;

export const hunters: Feature = {
	skills: {
		ht_detecting: {
			does(world, { place }, { cell }) {
				for (const other of world.players.values())
					if (other.hiding && other.place === place && distance(other, cell) <= KEEN) comeOut(world, other);
				return false;
			},
		},
		ht_removetrap: {
			does(world, player, { cell }) {
				const trap = trapAt(player, cell);
				if (trap) clear(world, player.place, trap);
				return Boolean(trap);
			},
		},
	},
	strikes(world, player, target) {
		const level = levelOf(player.character, BLITZ.key);
		if (!level || !hasBow(player) || world.setting.chance() >= EAGER + player.stats.luk * BY_LUCK) return;
		strikeBySkill(world, player, target, BLITZ, powers.get(BLITZ.key)!, level, level);
	},
};
