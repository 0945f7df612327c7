// What the server knows of goods beyond the table that the client shows.

import { type ItemDefinition, itemDatabase } from "../../src/data/items";

export type Goods = ItemDefinition & Required<Pick<ItemDefinition, "buy" | "sell" | "weight">>;

export const goodsNumbered = itemDatabase.items as ReadonlyMap<number, Goods>;

const byName = new Map([...goodsNumbered.values()].reverse().map((goods) => [goods.name, goods]));

/** Where two share a name, the one with the lower number is meant. */
export function goodsNamed(name: string): Goods {
	const goods = byName.get(name);
	if (!goods) throw new Error(`Nothing is called ${name}.`);
	return goods;
}

const TYPE_NUMBERS: Record<string, number> = { usable: 0, etc: 3, weapon: 4, card: 6, ammo: 10 };
const ARMOR_TYPE = 5;

/** The map protocol's number for a kind of goods. */
export const typeNumber = (goods: Goods): number => TYPE_NUMBERS[goods.type] ?? ARMOR_TYPE;

/** Gear lies alone in its place of the bag; everything else is stacked. */
export const isGear = (goods: Goods): boolean => [4, ARMOR_TYPE].includes(typeNumber(goods));

export const HAND = 2;
export const BODY = 16;
export const SHIELD = 32;
export const AMMUNITION = 32768;

export interface Relief {
	hp: [least: number, most: number];
	sp: [least: number, most: number];
}

const nothing: [number, number] = [0, 0];

export const FLY_WING = 601;
export const BUTTERFLY_WING = 602;

/** What using an item gives back. The wings carry their user off instead. */
export const usable = new Map<number, Relief>([
	[501, { hp: [45, 65], sp: nothing }],
	[502, { hp: [105, 145], sp: nothing }],
	[503, { hp: [175, 235], sp: nothing }],
	[504, { hp: [325, 405], sp: nothing }],
	[505, { hp: nothing, sp: [40, 60] }],
	[506, { hp: nothing, sp: nothing }],
	[FLY_WING, { hp: nothing, sp: nothing }],
	[BUTTERFLY_WING, { hp: nothing, sp: nothing }],
]);
