// How much a character carries, and what too much of it brings.

import { goodsNumbered } from "../rules/items";
import { levelOf } from "../rules/skills";
import type { Player } from "./units";

/** Shares of what one can carry: above the first nothing comes back by itself, above the second one can't fight. */
export const LADEN = 0.5;
export const HEAVY = 0.9;

/** The client reckons with the same. */
const capacity = ({ character }: Player): number =>
	2000 + 30 * character.stats.str + 200 * levelOf(character, "mc_inccarry");

export function burden(player: Player, more = 0): number {
	const weight = player.character.bag.reduce(
		(sum, item) => sum + (item ? (goodsNumbered.get(item.id)?.weight ?? 0) * item.amount : 0),
		more,
	);
	return weight / capacity(player);
}
