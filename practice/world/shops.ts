// Trading with merchants.

import type { Item } from "../people";
import { type Goods, goodsNamed, goodsNumbered, typeNumber } from "../rules/items";
import { bargain } from "../rules/knowledge";
import { bagOf, FIRST_INDEX } from "./bag";
import { exchange } from "./exchange";
import type { Feature } from "./features";
import type { World } from "./living-world";
import type { Person, Player } from "./units";

/**
 * Both fields are optional, so a player who has met no merchant simply lacks them, and every use
 * below copes with that.
 */
declare module "./units" {
	interface Player {
		/** The merchant whose shop is open. */
		shop?: Person | undefined;
		/** What the merchant has offered to buy: another thing may lie in its place by now. */
		valued?: ReadonlySet<Item | null>;
	}
}

/** What a merchant of whom nothing is told has: all that a beginner needs. */
const PLAIN_WARES = [501, 502, 503, 506, 601, 602, 1201, 1101, 1601, 1701, 1750, 2101, 2301, 2401, 2501];

/**
 * A merchant's own list wins even when it is empty, since ?? gives way to the plain wares just for
 * a name that is not listed.
 */
const waresOf = ({ setting }: World, { about: { name } }: Person): Goods[] =>
	setting.words.wares[name]?.map(goodsNamed) ?? PLAIN_WARES.map((id) => goodsNumbered.get(id)!);

const DONE = 0;
/**
 * Turns the reason that exchange gives into the number told after buying; three reasons share 1,
 * so the client can't tell them apart.
 */
const WHY_NOT = { poor: 1, missing: 1, rich: 1, heavy: 2, full: 3 };
const REFUSED = 1;

/** What the player pays and gets; merchants know how to talk. */
const priceFor = ({ character }: Player, { buy }: Goods): number => Math.ceil(buy * bargain(character).buying);
/**
 * Prices round up and worths round down, so fractions stay with the merchant: at a factor of 1.05,
 * a thing that sells for 25 brings 26, not 26.25.
 */
const worthTo = ({ character }: Player, { sell }: Goods): number => Math.floor(sell * bargain(character).selling);

export function openShop(player: Player, keeper: Person): undefined {
	player.shop = keeper;
	player.tell("shopChoice", { npc: keeper.id });
}

const BUYING = 0;

function chooseDeal(world: World, player: Player, npc: number, choice: number): void {
	// The answer must name the merchant whose shop is open, or nothing happens at all.
	if (player.shop?.id !== npc) return;
	if (choice === BUYING) {
		const items = waresOf(world, player.shop).map((goods) => ({
			discountPrice: priceFor(player, goods),
			itemType: typeNumber(goods),
			itemId: goods.id,
		}));
		player.tell("shopBuyList", { items });
		return;
	}
	const { bag } = player.character;
	// Keeps the very item objects, not their ids or places, so that sell can notice when another
	// one has moved in.
	player.valued = new Set(bag);
	// Empty places, worn things and unknown ids drop out, but the rest keep their true place: with
	// place 0 empty, the thing in place 1 is still told as 1 + FIRST_INDEX.
	const items = bag.flatMap((item, at) => {
		const goods = item && !item.worn && goodsNumbered.get(item.id);
		return goods ? [{ index: at + FIRST_INDEX, overcharge: worthTo(player, goods) }] : [];
	});
	player.tell("shopSellList", { items });
}

function buy(world: World, player: Player, wanted: { itemId: number; amount: number }[]): void {
	const { shop } = player;
	// Closed before anything is weighed, so each opening is good for one deal.
	player.shop = undefined;
	const wares = shop ? waresOf(world, shop).map(({ id }) => id) : [];
	// This must come before the price, which looks up goods without a check and would shrink with
	// a negative amount.
	const offered = wanted.every(({ itemId, amount }) => amount > 0 && wares.includes(itemId));
	const price = offered
		? wanted.reduce((sum, { itemId, amount }) => sum + amount * priceFor(player, goodsNumbered.get(itemId)!), 0)
		: 0;
	const made = wanted.map(({ itemId: id, amount }) => ({ id, amount, worn: 0 }));
	const bag = bagOf(player);
	const trouble = offered ? exchange(world, { from: bag, zeny: price }, { to: bag, made })?.why : "poor";
	player.tell("shopBought", { result: trouble ? WHY_NOT[trouble] : DONE });
}

function sell(world: World, player: Player, offered: { index: number; amount: number }[]): void {
	const { bag } = player.character;
	const { shop, valued } = player;
	player.shop = undefined;
	const things = offered.map(({ index, amount }) => ({ at: index - FIRST_INDEX, amount }));
	const worth = things.reduce((sum, { at, amount }) => {
		const goods = goodsNumbered.get(bag[at]?.id ?? 0);
		return sum + (goods ? worthTo(player, goods) * amount : 0);
	}, 0);
	const from = bagOf(player);
	const isValued = things.every(({ at }) => valued?.has(bag[at] ?? null));
	// The order counts: exchange changes hands as it runs, so it comes last, and it returns
	// nothing when all went well.
	const sold = shop && isValued && !exchange(world, { from, things }, { to: from, zeny: worth });
	player.tell("shopSold", { result: sold ? DONE : REFUSED });
}

export const shops: Feature = {
	answers: {
		NpcBuySellSelected: (world, player, { npc, choice }) => chooseDeal(world, player, npc, choice),
		NpcBuyListSend: (world, player, { items }) => buy(world, player, items),
		NpcSellListSend: (world, player, { items }) => sell(world, player, items),
	},
	leaves(_, player) {
		player.shop = undefined;
	},
};
