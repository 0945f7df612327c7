// The goods of the practice world: what they cost, where they are worn, what they do.

export type Kind = "usable" | "etc" | "card" | "weapon" | "armor";

export interface Goods {
	id: number;
	kind: Kind;
	buy: number;
	weight: number;
	/** Places on the body, as the map protocol's bits; 0 for what can't be worn. */
	location: number;
	atk: number;
	def: number;
}

/** The map protocol's numbers for kinds of items. */
export const TYPE_NUMBERS: Record<Kind, number> = { usable: 0, etc: 3, armor: 4, weapon: 5, card: 6 };

export const HAND = 2;
const BOTH_HANDS = 34;
const GARMENT = 4;
const BODY = 16;
const SHIELD = 32;
const SHOES = 64;
const HEAD = 256;

const usables: [id: number, buy: number, weight: number][] = [
	[501, 50, 7],
	[502, 200, 10],
	[503, 550, 13],
	[504, 1200, 15],
	[505, 5000, 15],
	[506, 40, 7],
	[601, 60, 5],
	[602, 300, 5],
];
const loot: [id: number, buy: number][] = [
	[701, 24],
	[909, 12],
	[914, 30],
	[915, 20],
	[1061, 200],
];
const cards = [4001, 4005, 4014];
const gear: [id: number, kind: "weapon" | "armor", location: number, strength: number, buy: number, weight: number][] =
	[
		[1201, "weapon", HAND, 17, 50, 40],
		[1101, "weapon", HAND, 25, 100, 50],
		[1116, "weapon", BOTH_HANDS, 60, 2000, 100],
		[1601, "weapon", HAND, 15, 50, 40],
		[1604, "weapon", HAND, 25, 2500, 45],
		[1607, "weapon", HAND, 40, 9500, 50],
		[2101, "armor", SHIELD, 2, 100, 20],
		[2102, "armor", SHIELD, 3, 500, 30],
		[2301, "armor", BODY, 3, 10, 10],
		[2303, "armor", BODY, 4, 8000, 40],
		[2321, "armor", BODY, 6, 40000, 60],
		[2401, "armor", SHOES, 1, 400, 20],
		[2403, "armor", SHOES, 2, 3500, 40],
		[2501, "armor", GARMENT, 1, 1000, 20],
		[2503, "armor", GARMENT, 2, 5000, 40],
		[5010, "armor", HEAD, 2, 100, 10],
		[5016, "armor", HEAD, 2, 30000, 30],
	];

const plain = { location: 0, atk: 0, def: 0 };
const goods: Goods[] = [
	...usables.map(([id, buy, weight]) => ({ ...plain, id, kind: "usable" as const, buy, weight })),
	...loot.map(([id, buy]) => ({ ...plain, id, kind: "etc" as const, buy, weight: 1 })),
	...cards.map((id) => ({ ...plain, id, kind: "card" as const, buy: 10_000, weight: 1 })),
	...gear.map(([id, kind, location, strength, buy, weight]) => ({
		id,
		kind,
		location,
		atk: kind === "weapon" ? strength : 0,
		def: kind === "armor" ? strength : 0,
		buy,
		weight,
	})),
];

export const goodsNumbered = new Map(goods.map((item) => [item.id, item]));

export interface Relief {
	hp: [least: number, most: number];
	sp: [least: number, most: number];
}

const nothing: [number, number] = [0, 0];

/** What using an item gives back. The wings carry their user off instead. */
export const usable = new Map<number, Relief>([
	[501, { hp: [45, 65], sp: nothing }],
	[502, { hp: [105, 145], sp: nothing }],
	[503, { hp: [175, 235], sp: nothing }],
	[504, { hp: [325, 405], sp: nothing }],
	[505, { hp: nothing, sp: [40, 60] }],
	[506, { hp: nothing, sp: nothing }],
	[601, { hp: nothing, sp: nothing }],
	[602, { hp: nothing, sp: nothing }],
]);
export const FLY_WING = 601;
export const BUTTERFLY_WING = 602;

/** Shops buy for half of what they ask. */
export const sellPrice = ({ buy }: Goods): number => Math.floor(buy / 2);
