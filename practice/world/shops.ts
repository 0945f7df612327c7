// Trading with merchants.

import { earn } from "../rules/character";
import { type Goods, goodsNamed, goodsNumbered, typeNumber } from "../rules/items";
import { bargain } from "../rules/knowledge";
import { FIRST_INDEX, piecesOf, putAll, receive, spend } from "./bag";
import { tellMoney } from "./figures";
import type { World } from "./living-world";
import type { Person, Player } from "./units";
import { burden } from "./weight";

/** What a merchant of whom nothing is told has: all that a beginner needs. */
const PLAIN_WARES = [501, 502, 503, 506, 601, 602, 1201, 1101, 1601, 1701, 1750, 2101, 2301, 2401, 2501];

const waresOf = ({ setting }: World, { about: { name } }: Person): Goods[] =>
	setting.words.wares[name]?.map(goodsNamed) ?? PLAIN_WARES.map((id) => goodsNumbered.get(id)!);

const DONE = 0;
const TOO_DEAR = 1;
const TOO_HEAVY = 2;
const NO_ROOM = 3;
const REFUSED = 1;

/** What the player pays and gets; merchants know how to talk. */
const priceFor = ({ character }: Player, { buy }: Goods): number => Math.ceil(buy * bargain(character).buying);
const worthTo = ({ character }: Player, { sell }: Goods): number => Math.floor(sell * bargain(character).selling);

export function openShop(player: Player, keeper: Person): undefined {
	player.shop = keeper;
	player.tell("shopChoice", { npc: keeper.id });
}

const BUYING = 0;

export function chooseDeal(world: World, player: Player, npc: number, choice: number): void {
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
	const items = player.character.bag.flatMap((item, at) => {
		const goods = item && !item.worn && goodsNumbered.get(item.id);
		return goods ? [{ index: at + FIRST_INDEX, overcharge: worthTo(player, goods) }] : [];
	});
	player.tell("shopSellList", { items });
}

export function buy(world: World, player: Player, wanted: { itemId: number; amount: number }[]): void {
	const { character, shop } = player;
	player.shop = undefined;
	const wares = shop ? waresOf(world, shop).map(({ id }) => id) : [];
	const offered = wanted.every(({ itemId, amount }) => amount > 0 && wares.includes(itemId));
	const bought = offered ? wanted.map(({ itemId, amount }) => ({ goods: goodsNumbered.get(itemId)!, amount })) : [];
	const price = bought.reduce((sum, { goods, amount }) => sum + amount * priceFor(player, goods), 0);
	const weight = bought.reduce((sum, { goods, amount }) => sum + amount * goods.weight, 0);
	const affords = shop && offered && price <= character.zeny;
	const isLight = burden(player, weight) <= 1;
	const things = affords && isLight ? bought.flatMap(({ goods, amount }) => piecesOf(goods, amount)) : [];
	const fits = putAll(structuredClone(character.bag), things);
	const result = !affords ? TOO_DEAR : !isLight ? TOO_HEAVY : fits ? DONE : NO_ROOM;
	if (result === DONE) {
		character.zeny -= price;
		for (const [{ id }, amount] of things) receive(player, { id, amount, worn: 0 });
		tellMoney(player);
		world.setting.keep();
	}
	player.tell("shopBought", { result });
}

export function sell(world: World, player: Player, offered: { index: number; amount: number }[]): void {
	const { character, shop } = player;
	player.shop = undefined;
	let result = shop ? DONE : REFUSED;
	for (const { index, amount } of shop ? offered : []) {
		const at = index - FIRST_INDEX;
		const sold = character.bag[at]?.worn ? undefined : spend(player, at, amount);
		if (sold) earn(character, worthTo(player, goodsNumbered.get(sold.id)!) * amount);
		else result = REFUSED;
	}
	tellMoney(player);
	player.tell("shopSold", { result });
	world.setting.keep();
}
