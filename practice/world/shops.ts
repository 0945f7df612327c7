// Trading with merchants, and the storage that the Kafra ladies keep.

import { goodsNumbered, isGear, typeNumber } from "../rules/items";
import { FIRST_INDEX, itemRow, listings, type Places, put, receive, roomFor, spend, take } from "./bag";
import { tellMoney } from "./figures";
import type { Person, Player } from "./units";
import type { World } from "./world";

/** Every merchant has what a beginner needs. */
const WARES = [501, 502, 503, 506, 601, 602, 1201, 1101, 1601, 1701, 1750, 2101, 2301, 2401, 2501];

const DONE = 0;
const TOO_DEAR = 1;
const NO_ROOM = 3;
const REFUSED = 1;

export function openShop(player: Player, keeper: Person): void {
	player.shop = keeper;
	player.tell("shopChoice", { npc: keeper.id });
}

const BUYING = 0;

export function chooseDeal(player: Player, npc: number, choice: number): void {
	if (player.shop?.id !== npc) return;
	if (choice === BUYING) {
		const items = WARES.flatMap((id) => {
			const goods = goodsNumbered.get(id);
			return goods ? [{ discountPrice: goods.buy, itemType: typeNumber(goods), itemId: id }] : [];
		});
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
	const offered = wanted.every(({ itemId, amount }) => amount > 0 && WARES.includes(itemId));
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

const SHELVES = 300;
/** The first place of the storage has this number on the wire. */
const FIRST_SHELF = 1;

const used = (places: Places): number => places.filter(Boolean).length;

const tellShelves = (player: Player): void =>
	player.tell("storageCount", { count: used(player.account.storage), maximum: SHELVES });

export function openStorage(player: Player): void {
	player.storage = true;
	const { gear, others } = listings(player.account.storage, FIRST_SHELF);
	player.tell("storageListNormalType", { list: others as never });
	player.tell("storageListEquipType", { list: gear as never });
	tellShelves(player);
}

export function closeStorage(world: World, player: Player): void {
	player.storage = false;
	player.tell("storageClosed");
	world.setting.keep();
}

export function store(world: World, player: Player, index: number, amount: number): void {
	const { account, character } = player;
	const held = character.bag[index - FIRST_INDEX];
	const goods = held && !held.worn && goodsNumbered.get(held.id);
	const shelf = goods ? roomFor(account.storage, goods, amount, SHELVES) : -1;
	const item = player.storage && goods && shelf >= 0 ? spend(player, index - FIRST_INDEX, amount) : undefined;
	if (item && goods) {
		put(account.storage, shelf, item);
		const row = { ...itemRow(item, goods), itemId: item.id, amount };
		player.tell("ZC_ADD_ITEM_TO_STORE", { index: shelf + FIRST_SHELF, ...row });
		world.setting.keep();
	}
	// The client waits for an answer, whatever it is.
	if (player.storage) tellShelves(player);
}

export function fetch(world: World, player: Player, index: number, amount: number): void {
	const { account, character } = player;
	const at = index - FIRST_SHELF;
	const held = account.storage[at];
	const goods = held && goodsNumbered.get(held.id);
	const fits = player.storage && goods && roomFor(character.bag, goods, amount) >= 0;
	const item = fits ? take(account.storage, at, amount) : undefined;
	if (item) {
		player.tell("storageTaken", { index, amount });
		receive(player, item);
		world.setting.keep();
	}
	if (player.storage) tellShelves(player);
}
