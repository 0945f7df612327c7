// The cart that merchants pull: a second bag, which the Kafra ladies hire out.

import { goodsNumbered } from "../rules/items";
import { FIRST_INDEX, itemRow, listings, put, receive, roomFor, spend, take } from "./bag";
import type { World } from "./living-world";
import { tellCondition } from "./states";
import type { Player } from "./units";

const PLACES = 100;
const MAX_WEIGHT = 8000;
/** Why something doesn't go into the cart. */
const [TOO_HEAVY, FULL] = [0, 1];

const weightOf = (player: Player): number =>
	(player.character.cart?.holds ?? []).reduce(
		(sum, item) => sum + (item ? (goodsNumbered.get(item.id)?.weight ?? 0) * item.amount : 0),
		0,
	);

function tellCounts(player: Player): void {
	const { cart } = player.character;
	const count = cart?.holds.filter(Boolean).length ?? 0;
	// Weights travel in tenths.
	const [weight, maxWeight] = [Math.round(weightOf(player) * 10), MAX_WEIGHT * 10];
	player.tell("cartCount", { count, maximum: PLACES, weight, maxWeight });
}

export function tellCart(player: Player): void {
	const { cart } = player.character;
	if (!cart) return;
	const { gear, others } = listings(cart.holds, FIRST_INDEX);
	player.tell("cartlistnormalType", { items: others as never });
	player.tell("cartlistequipType", { items: gear as never });
	tellCounts(player);
}

/** Its looks are from 1 to 5; without a number the cart is given back, empty or not. */
export function pullCart(world: World, player: Player, type?: number): undefined {
	const { character } = player;
	if (type) character.cart = { type, holds: character.cart?.holds ?? [] };
	else {
		delete character.cart;
		player.tell("cartOff");
	}
	tellCondition(world, player);
	tellCart(player);
	world.setting.keep();
}

export function load(world: World, player: Player, index: number, amount: number): void {
	const { bag, cart } = player.character;
	const held = bag[index - FIRST_INDEX];
	const goods = held && !held.worn && goodsNumbered.get(held.id);
	if (!cart || !goods || player.stall) return;
	const at = roomFor(cart.holds, goods, amount, PLACES);
	const fits = weightOf(player) + goods.weight * amount <= MAX_WEIGHT;
	const item = at >= 0 && fits ? spend(player, index - FIRST_INDEX, amount) : undefined;
	if (!item) {
		player.tell("cartRefused", { result: fits ? FULL : TOO_HEAVY });
		return;
	}
	put(cart.holds, at, item);
	player.tell("ZC_ADD_ITEM_TO_CART", { index: at + FIRST_INDEX, amount, itemId: item.id, ...itemRow(item, goods) });
	tellCounts(player);
	world.setting.keep();
}

export function unload(world: World, player: Player, index: number, amount: number): void {
	const { bag, cart } = player.character;
	const at = index - FIRST_INDEX;
	const goods = goodsNumbered.get(cart?.holds[at]?.id ?? 0);
	if (!cart || !goods || player.stall || roomFor(bag, goods, amount) < 0) return;
	const item = take(cart.holds, at, amount);
	if (!item) return;
	player.tell("cartTaken", { index, amount });
	receive(player, item);
	tellCounts(player);
	world.setting.keep();
}
