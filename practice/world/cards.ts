// Taking cards out of gear again.

import type { Item } from "../people";
import { goodsNumbered } from "../rules/items";
import { receive, tellBag } from "./bag";
import type { World } from "./living-world";
import type { Player } from "./units";

/** A forged thing bears its maker's mark there instead. */
export const hasCards = (item: Item | null): item is Item =>
	Boolean(item?.cards?.some((card) => goodsNumbered.get(card)?.type === "card"));

/** Puts the cards back into the bag, or none where they don't all fit. */
export function takeOutCards(world: World, player: Player, gear: readonly Item[]): boolean {
	const cards = gear.flatMap((item) => item.cards?.filter(Boolean) ?? []);
	const fit = receive(world, player, ...cards.map((id) => ({ id, amount: 1, worn: 0 })));
	if (fit) for (const item of gear) item.cards?.fill(0);
	tellBag(player);
	return fit;
}
