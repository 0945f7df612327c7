// The storage that the Kafra ladies keep for an account.

import { goodsNumbered } from "../rules/items";
import { canCarry, FIRST_INDEX, itemRow, listings, type Places, put, receive, roomFor, spend, take } from "./bag";
import type { World } from "./living-world";
import type { Player } from "./units";

const SHELVES = 300;
/** The first place of the storage has this number on the wire. */
const FIRST_SHELF = 1;

const used = (places: Places): number => places.filter(Boolean).length;

const tellShelves = (player: Player): void =>
	player.tell("storageCount", { count: used(player.account.storage), maximum: SHELVES });

export function openStorage(player: Player): undefined {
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
	const { account } = player;
	const at = index - FIRST_SHELF;
	const held = account.storage[at];
	const goods = held && goodsNumbered.get(held.id);
	const item =
		player.storage && goods && canCarry(player, goods, amount) ? take(account.storage, at, amount) : undefined;
	if (item) {
		player.tell("storageTaken", { index, amount });
		receive(player, item);
		world.setting.keep();
	}
	if (player.storage) tellShelves(player);
}
