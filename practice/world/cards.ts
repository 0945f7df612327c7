// Taking cards out of gear again.

import type { Item } from "../people";
import { goodsNumbered } from "../rules/items";
import { receive, tellBag } from "./bag";
import type { World } from "./living-world";
import type { Player } from "./units";

/** A forged thing bears its maker's mark there instead. */
export const hasCards = (item: Item | null): item is Item =>
	Boolean(item?.cards?.some((card) => goodsNumbered.get(card)?.type === "card"));

/** Puts the cards back into the bag; false where they don't all fit. */
export function takeOutCards(world: World, player: Player, gear: readonly Item[]): boolean {
	let fit = true;
	for (const { cards = [] } of gear)
		for (const [slot, card] of cards.entries()) {
			if (!card) continue;
			fit &&= receive(player, { id: card, amount: 1, worn: 0 });
			if (fit) cards[slot] = 0;
		}
	tellBag(player);
	world.setting.keep();
	return fit;
}
