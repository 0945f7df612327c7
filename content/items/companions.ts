// What belongs to pets: the eggs they hatch from, what they wear, and what some of them like best.

import type { ItemDefinition } from "../../src/data/items";

const EGGS = [
	..."Poring, Fabre, Lunatic, Pipkin, Honeybuzz, Reedhopper, Grass Snake, Stumpling, Tide Crab, Mossback Snail".split(
		", ",
	),
	..."Thornroll, Ember Fox, Bramble Boar, Snapbloom, Capling, Grey Wolf, Duskwing, Marsh Wisp, Cairn Golem".split(", "),
];

/**
 * By their views, which are their numbers, too; one of them nobody ever made. Each is cut for one kind of creature, and
 * drawn on that alone.
 */
const ACCESSORIES: readonly (readonly [from: number, names: string])[] = [
	[
		10001,
		`Little Backpack for Poring, Bow Tie for Lunatic, Silk Ribbon Collar for Fabre, Acorn Cap for Pipkin,
		Bell Collar for Lunatic, Straw Bonnet for Bramble Boar, Honey Pot Hat for Honeybuzz, Reed Flute for Reedhopper,
		Snake Scarf for Grass Snake, Twig Crown for Stumpling, Shell Pendant for Tide Crab, Moss Cloak for Mossback Snail,
		Thimble Helm for Thornroll, Ember Scarf for Ember Fox, Apple Basket for Bramble Boar, Petal Ruff for Snapbloom,
		Spotted Parasol for Capling, Wolf Bandana for Grey Wolf, Night Goggles for Duskwing, Wisp Lantern for Marsh Wisp`,
	],
	[
		10022,
		`Stone Necklace for Cairn Golem, Wool Mittens for Thornroll, Rain Cape for Mossback Snail, Tiny Crown for Poring,
		Postman's Bag for Pipkin, Star Brooch for Snapbloom, Paper Wings for Fabre, Copper Bell for Bramble Boar,
		Lucky Coin for Cairn Golem, Red Boots for Stumpling, Sailor Collar for Tide Crab, Leaf Umbrella for Reedhopper,
		Cook's Hat for Capling, Winter Muffler for Grey Wolf, Sunglasses for Grass Snake, Feather Plume for Honeybuzz,
		Golden Bell for Ember Fox`,
	],
];

const accessories = ACCESSORIES.flatMap(([from, names]) =>
	names.split(/,\s+/).map((words, place) => {
		const [name, wearer] = words.split(" for ") as [string, string];
		return { id: from + place, name, wearer };
	}),
);

/** Which kind of creature an accessory is for, by the number of the item. */
export const WEARERS: ReadonlyMap<number, string> = new Map(accessories.map(({ id, wearer }) => [id, wearer]));

const one = (creature: string): string => `${/^[AEIOU]/.test(creature) ? "an" : "a"} ${creature}`;

const thing = (id: number, name: string, buy: number, desc: string): [number, Partial<ItemDefinition>] => [
	id,
	{ id, name, type: "etc", weight: 1, buy, sell: buy / 2, icon: `companion_${id}.png`, desc },
];

export const COMPANION_ITEMS: ReadonlyMap<number, Partial<ItemDefinition>> = new Map([
	...EGGS.map((creature, place) =>
		thing(9001 + place, `${creature} Egg`, 20, `In it sleeps ${one(creature)}. Hatches in an incubator.`),
	),
	...accessories.map(({ id, name, wearer }) =>
		thing(id, name, 500, `${name}. For ${one(wearer)} that likes to dress up.`),
	),
]);
