// What can be made of what: at the stove, at the anvil, and for the quiver.

import { type Goods, goodsNamed } from "./items";

/**
 * One way to make one thing. The goods are already looked up, so whoever uses a recipe deals with
 * numbers and gear, not with names.
 */
export interface Recipe {
	makes: Goods;
	/** How many come of it. */
	amount: number;
	of: readonly (readonly [goods: Goods, count: number])[];
}

/**
 * Keyed by what is made, so one book holds a single recipe for each product. That is why the
 * arrows below, which can come from several materials, take a separate book for each.
 */
type Book = Record<string, Readonly<Record<string, number>>>;

/**
 * Names are looked up while the module loads, and the amount holds for every recipe in the book:
 * 40 with one Pine Log gives a recipe that turns one log into 40 arrows.
 */
const recipes = (book: Book, amount = 1): Recipe[] =>
	Object.entries(book).map(([name, of]) => ({
		makes: goodsNamed(name),
		amount,
		of: Object.entries(of).map(([part, count]) => [goodsNamed(part), count] as const),
	}));

export const DISHES = recipes({
	"Mushroom Soup": { "Mushroom Spore": 5 },
	"Smoked Fish": { "River Trout": 1, "Pine Log": 1 },
	"Fisherman's Soup": { "River Trout": 1, "Crab Claw": 1 },
	"Shepherd's Stew": { "Goat Milk": 1, Carrot: 2, "White Radish": 1 },
	"Honey Toast": { "Barley Bread": 1, "Wild Honey": 1 },
	"Acorn Jelly": { Acorn: 5 },
});

export const SMITHING = recipes({
	"Iron Ingot": { "Iron Ore": 1 },
	"Steel Ingot": { "Iron Ingot": 3, Coal: 1 },
	Knife: { "Iron Ingot": 1, "Pine Log": 1 },
	Sword: { "Iron Ingot": 2, "Leather Strap": 1 },
	Spear: { "Iron Ingot": 2, "Pine Log": 2 },
	Dirk: { "Steel Ingot": 2, "Leather Strap": 1 },
});

/** Each material by itself turns into arrows. */
export const ARROWS: readonly Recipe[] = [
	...recipes({ Arrow: { "Pine Log": 1 } }, 40),
	...recipes({ Arrow: { "Stout Stem": 1 } }, 20),
	...recipes({ "Steel Arrow": { "Wolf Fang": 1 } }, 30),
	...recipes({ "Steel Arrow": { "Iron Ingot": 1 } }, 50),
	...recipes({ "Venom Arrow": { "Hornet Sting": 1 } }, 10),
	...recipes({ "Stone Arrow": { "Golem Pebble": 1 } }, 50),
];
