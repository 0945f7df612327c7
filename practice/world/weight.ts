// How much a character carries, and what too much of it brings.

import { weightOf } from "../rules/places";
import { levelOf } from "../rules/skills";
import type { Player } from "./units";

/** Shares of what one can carry: above the first nothing comes back by itself, above the second one can't fight. */
export const LADEN = 0.5;
export const HEAVY = 0.9;

/** The client reckons with the same. */
export const capacity = ({ character }: Player): number =>
	2000 + 30 * character.stats.str + 200 * levelOf(character, "mc_inccarry");

export const burden = (player: Player): number => weightOf(player.character.bag) / capacity(player);
