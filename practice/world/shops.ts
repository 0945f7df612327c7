// Trading with merchants.

import { type Goods, goodsNamed, goodsNumbered, isGear, typeNumber } from "../rules/items";
import { FIRST_INDEX, receive, roomFor, spend } from "./bag";
import { tellMoney } from "./figures";
import type { Person, Player } from "./units";
import type { World } from "./world";

/** What a merchant of whom nothing is told has: all that a beginner needs. */
const PLAIN_WARES = [501, 502, 503, 506, 601, 602, 1201, 1101, 1601, 1701, 1750, 2101, 2301, 2401, 2501];

const waresOf = ({ setting }: World, { about: { name } }: Person): Goods[] =>
	setting.words.wares[name]?.map(goodsNamed) ?? PLAIN_WARES.map((id) => goodsNumbered.get(id)!);

const DONE = 0;
const TOO_DEAR = 1;
const NO_ROOM = 3;
const REFUSED = 1;

export function openShop(player: Player, keeper: Person): undefined {
	player.shop = keeper;
	player.tell("shopChoice", { npc: keeper.id });
}

const BUYING = 0;

export function chooseDeal(world: World, player: Player, npc: number, choice: number): void {
	if (player.shop?.id !== npc) return;
	if (choice === BUYING) {
		const items = waresOf(world, player.shop).map((goods) => ({
			discountPrice: goods.buy,
			itemType: typeNumber(goods),
			itemId: goods.id,
		}));
		player.tell("shopBuyList", { items });
		return;
	}
	const items = player.character.bag.flatMap((item, at) => {
		const goods = item && !item.worn && goodsNumbered.get(item.id);
		return goods ? [{ index: at + FIRST_INDEX, overcharge: goods.sell }] : [];
	});
	player.tell("shopSellList", { items });
}

export function buy(world: World, player: Player, wanted: { itemId: number; amount: number }[]): void {
	const { character, shop } = player;
	player.shop = undefined;
	const goods = wanted.map(({ itemId }) => goodsNumbered.get(itemId));
	const wares = shop ? waresOf(world, shop).map(({ id }) => id) : [];
	const offered = wanted.every(({ itemId, amount }) => amount > 0 && wares.includes(itemId));
	const price = wanted.reduce((sum, { amount }, at) => sum + amount * (goods[at]?.buy ?? 0), 0);
	if (!shop || !offered || price > character.zeny) {
		player.tell("shopBought", { result: TOO_DEAR });
		return;
	}
	for (const [at, { itemId: id, amount }] of wanted.entries()) {
		const [pieces, each] = isGear(goods[at]!) ? [amount, 1] : [1, amount];
		for (let piece = 0; piece < pieces; piece++) {
			if (roomFor(character.bag, goods[at]!, each) < 0) {
				tellMoney(player);
				player.tell("shopBought", { result: NO_ROOM });
				return;
			}
			character.zeny -= goods[at]!.buy * each;
			receive(player, { id, amount: each, worn: 0 });
		}
	}
	tellMoney(player);
	player.tell("shopBought", { result: DONE });
	world.setting.keep();
}

export function sell(world: World, player: Player, offered: { index: number; amount: number }[]): void {
	const { character, shop } = player;
	player.shop = undefined;
	let result = shop ? DONE : REFUSED;
	for (const { index, amount } of shop ? offered : []) {
		const at = index - FIRST_INDEX;
		const sold = character.bag[at]?.worn ? undefined : spend(player, at, amount);
		if (sold) character.zeny = Math.min(MOST_ZENY, character.zeny + goodsNumbered.get(sold.id)!.sell * amount);
		else result = REFUSED;
	}
	tellMoney(player);
	player.tell("shopSold", { result });
	world.setting.keep();
}

/** The most that the protocol can tell. */
const MOST_ZENY = 2 ** 31 - 1;
