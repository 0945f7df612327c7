// What belongs to pets: the eggs they hatch from, what they wear, and what some of them like best.

import type { ItemDefinition } from "../../src/data/items";

const EGGS = [
	..."Poring, Fabre, Lunatic, Pipkin, Honeybuzz, Reedhopper, Grass Snake, Stumpling, Tide Crab, Mossback Snail".split(
		", ",
	),
	..."Thornroll, Ember Fox, Bramble Boar, Snapbloom, Capling, Grey Wolf, Duskwing, Marsh Wisp, Cairn Golem".split(", "),
];

/** By their views, which are their numbers, too; one of them nobody ever made. */
const ACCESSORIES: readonly (readonly [from: number, names: string])[] = [
	[
		10001,
		"Little Backpack, Bow Tie, Silk Ribbon Collar, Acorn Cap, Bell Collar, Straw Bonnet, Honey Pot Hat, Reed Flute, Snake Scarf, Twig Crown, " +
			"Shell Pendant, Moss Cloak, Thimble Helm, Ember Scarf, Apple Basket, Petal Ruff, Spotted Parasol, Wolf Bandana, Night Goggles, Wisp Lantern",
	],
	[
		10022,
		"Stone Necklace, Wool Mittens, Rain Cape, Tiny Crown, Postman's Bag, Star Brooch, Paper Wings, Copper Bell, Lucky Coin, Red Boots, " +
			"Sailor Collar, Leaf Umbrella, Cook's Hat, Winter Muffler, Sunglasses, Feather Plume, Golden Bell",
	],
];

const thing = (id: number, name: string, buy: number, desc: string): [number, Partial<ItemDefinition>] => [
	id,
	{ id, name, type: "etc", weight: 1, buy, sell: buy / 2, icon: `companion_${id}.png`, desc },
];

export const COMPANION_ITEMS: ReadonlyMap<number, Partial<ItemDefinition>> = new Map([
	...EGGS.map((creature, place) =>
		thing(9001 + place, `${creature} Egg`, 20, `A ${creature} sleeps in it. Hatches in an incubator.`),
	),
	...ACCESSORIES.flatMap(([from, names]) =>
		names
			.split(", ")
			.map((name, place) => thing(from + place, name, 500, `${name}. For a pet that likes to dress up.`)),
	),
]);
