// Cards are put into gear, and taken out again.

import { takesCard } from "../../src/data/card-slots";
import type { Item } from "../people";
import { type Goods, goodsNumbered, isGear } from "../rules/items";
import { take } from "../rules/places";
import { FIRST_INDEX, receive, tellBag } from "./bag";
import type { Feature } from "./features";
import type { World } from "./living-world";
import type { Player } from "./units";

/** A forged thing bears its maker's mark there instead. */
export const hasCards = (item: Item | null): item is Item =>
	Boolean(item?.cards?.some((card) => goodsNumbered.get(card)?.type === "card"));

/** Puts the cards back into the bag, or none where they don't all fit. */
export function takeOutCards(world: World, player: Player, gear: readonly Item[]): boolean {
	// An empty slot holds 0, so only the filled ones become things for the bag.
	const cards = gear.flatMap((item) => item.cards?.filter(Boolean) ?? []);
	// All cards are handed over in one call, and the slots are emptied only once that has worked.
	// The other way round, a full bag would cost the player the cards.
	const fit = receive(world, player, ...cards.map((id) => ({ id, amount: 1, worn: 0 })));
	if (fit) for (const item of gear) item.cards = [0, 0, 0, 0];
	tellBag(player);
	return fit;
}

const fitsCard = (item: Item | null, card: Goods): boolean => {
	const goods = item && goodsNumbered.get(item.id);
	if (!goods || !isGear(goods) || item.worn || item.unidentified) return false;
	return takesCard({ ...goods, cards: item.cards ?? [] }, goods.type === "weapon", card.cardLocation);
};

function offerCard(player: Player, at: number): void {
	const { bag } = player.character;
	const card = goodsNumbered.get(bag[at]?.id ?? 0);
	if (card?.type !== "card") return;
	// Empty places in the bag fail fitsCard, yet flatMap still counts them, so the numbers sent
	// match the bag.
	const items = bag.flatMap((item, place) => (fitsCard(item, card) ? [{ index: place + FIRST_INDEX }] : []));
	player.tell("cardCandidates", { items });
}

function insertCard(world: World, player: Player, cardAt: number, gearAt: number): void {
	const { bag } = player.character;
	const card = goodsNumbered.get(bag[cardAt]?.id ?? 0);
	const gear = bag[gearAt] ?? null;
	const fits = card && gear && fitsCard(gear, card);
	if (fits) {
		// Gear without a full list is padded with 0 to four slots, and the card takes the first 0:
		// [a] becomes [a, 0, 0, 0], then [a, b, 0, 0]. This needs a free slot, which is for
		// takesCard to have settled before.
		const cards = [0, 1, 2, 3].map((slot) => gear.cards?.[slot] ?? 0);
		cards[cards.indexOf(0)] = card.id;
		gear.cards = cards;
		take(bag, cardAt, 1);
		world.setting.keep();
	}
	const [equipmentIndex, cardIndex] = [gearAt + FIRST_INDEX, cardAt + FIRST_INDEX];
	// The answer goes out either way, 0 for done and 1 for refused.
	player.tell("cardInserted", { equipmentIndex, cardIndex, result: fits ? 0 : 1 });
}

export const cards: Feature = {
	answers: {
		UseCard: (_, player, { index }) => offerCard(player, index - FIRST_INDEX),
		InsertCard: (world, player, { cardIndex, equipmentIndex }) =>
			insertCard(world, player, cardIndex - FIRST_INDEX, equipmentIndex - FIRST_INDEX),
	},
};
