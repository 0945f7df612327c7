// Places where things lie, in a bag, a cart, a storage or a letter. Each keeps its number for as long as something is there.

import { STACK } from "../../src/net/wire";
import type { Item } from "../people";
import { goodsNumbered, isGear } from "./items";

export type Places = (Item | null)[];

const COMMON = new Set(["id", "amount", "worn"]);
/** What bears a mark of its own, whatever it is, lies apart from others of its kind. */
const isPlain = (item: Item): boolean =>
	Object.entries(item).every(([mark, value]) => COMMON.has(mark) || value === undefined);

/** Where all of it would fit, or -1. */
export function roomFor(places: Places, item: Item, most: number): number {
	const goods = goodsNumbered.get(item.id);
	const isStacked = goods && !isGear(goods) && isPlain(item);
	const stack = isStacked ? places.findIndex((held) => held?.id === item.id && isPlain(held)) : -1;
	if (stack >= 0) return places[stack]!.amount + item.amount <= STACK ? stack : -1;
	const free = places.indexOf(null);
	const at = free >= 0 ? free : places.length;
	return goods && at < most && item.amount <= STACK ? at : -1;
}

export function put(places: Places, at: number, item: Item): void {
	const held = places[at];
	if (held) held.amount += item.amount;
	else places[at] = { ...item };
}

/** Takes some away and gives them, or nothing where there are not so many. */
export function take(places: Places, at: number, amount: number): Item | undefined {
	const item = places[at];
	if (!item || !Number.isInteger(amount) || amount < 1 || amount > item.amount) return undefined;
	item.amount -= amount;
	if (!item.amount) places[at] = null;
	return { ...item, amount, worn: 0 };
}

/** As it lies in its places: gear piece by piece. Of more than anybody has room for, the last piece is all the rest. */
export function piecesOf(item: Item, most: number): Item[] {
	const goods = goodsNumbered.get(item.id);
	if (!goods || !isGear(goods)) return [item];
	const amount = (at: number): number => (at < most - 1 ? 1 : item.amount - at);
	return Array.from({ length: Math.min(item.amount, most) }, (_, at) => ({ ...item, amount: amount(at) }));
}

export const weightOf = (places: Places): number =>
	places.reduce((sum, item) => sum + (item ? (goodsNumbered.get(item.id)?.weight ?? 0) * item.amount : 0), 0);
