// Every item of our world as the client and the practice server know it.

import type { ItemDefinition, Shelf, ShelfRow } from "../../src/data/items";
import { headgearViews } from "../figures/people/headgear/index";
import { Weapon, weaponTypesByView } from "../figures/tables/weapon-types";
import { CLOTHING, type Place, WEAPONS } from "./gear";
import { ARROWS, CARDS, FINDS, type Thing, USABLES } from "./things";

const LOCATION: Record<Place | "weapon", number> = {
	headLow: 1,
	weapon: 2,
	garment: 4,
	armor: 16,
	shield: 32,
	shoes: 64,
	accessory: 8 | 128,
	headTop: 256,
	headMid: 512,
};
const BOTH_HANDS = 2 | 32;
const QUIVER = 32768;

const TWO_HANDED: ReadonlySet<number> = new Set([
	Weapon.greatsword,
	Weapon.lance,
	Weapon.greataxe,
	Weapon.bow,
	Weapon.katar,
	Weapon.greatstaff,
]);

const EVERYONE =
	"Acolyte, Archer, Assassin, Bard, Blacksmith, Crusader, Dancer, Hunter, Knight, Mage, Merchant, Monk, Novice, Priest, Rogue, Sage, SuperNovice, Swordman, Thief, Wizard";
const CARRIERS: Record<string, string> = {
	dagger:
		"Archer, Assassin, Bard, Blacksmith, Crusader, Dancer, Hunter, Knight, Mage, Merchant, Novice, Rogue, Sage, SuperNovice, Swordman, Thief, Wizard",
	sword: "Assassin, Blacksmith, Crusader, Knight, Merchant, Novice, Rogue, SuperNovice, Swordman, Thief",
	twohand_sword: "Crusader, Knight, Swordman",
	spear: "Crusader, Knight, Swordman",
	twohand_spear: "Crusader, Knight, Swordman",
	axe: "Assassin, Blacksmith, Merchant, Novice, SuperNovice, Swordman",
	twohand_axe: "Blacksmith, Crusader, Knight, Merchant, Swordman",
	mace: "Acolyte, Blacksmith, Crusader, Knight, Merchant, Monk, Novice, Priest, SuperNovice, Swordman",
	book: "Priest, Sage",
	staff: "Acolyte, Mage, Monk, Novice, Priest, Sage, SuperNovice, Wizard",
	twohand_staff: "Mage, Priest, Sage, Wizard",
	bow: "Archer, Bard, Dancer, Hunter, Rogue, Thief",
	katar: "Assassin",
	knuckle: "Monk, Priest",
	instrument: "Bard",
	whip: "Dancer",
};

/** The slot of the character's record that a piece fills; the outer places have none without the map server. */
const SLOT: Partial<Record<Place, string>> = {
	shield: "shield",
	armor: "armor",
	garment: "garment",
	shoes: "shoes",
	headTop: "headTop",
	headMid: "headMid",
	headLow: "headBottom",
	accessory: "accessory1",
};

/** What one sees of an item. */
export interface Item extends Pick<ItemDefinition, "id" | "name" | "type" | "slot" | "location" | "weaponType"> {}

const numbered = (from: number, things: readonly Thing[]): ShelfRow[] =>
	things.map(([name, weight, buy], place) => [from + place, name, weight, buy]);

const plain = (type: ItemDefinition["type"], lists: readonly (readonly [number, readonly Thing[]])[]): Shelf => ({
	shared: { type },
	rows: lists.flatMap(([from, things]) => numbered(from, things)),
});

function weapons(): Shelf[] {
	const types = weaponTypesByView();
	return WEAPONS.map(([from, kind, blades]) => {
		const weaponTypeId = types[from];
		return {
			shared: {
				type: "weapon",
				slot: "weapon",
				location: TWO_HANDED.has(weaponTypeId) ? BOTH_HANDS : LOCATION.weapon,
				gender: kind === "instrument" ? "Male" : kind === "whip" ? "Female" : "Both",
				weaponType: kind,
				weaponTypeId,
			},
			jobs: CARRIERS[kind],
			rows: blades.map(([name, atk, slots, level, buy, weight], place) => [
				...([from + place, name, weight, buy] as const),
				...([atk, 0, slots, level, 0] as const),
			]),
		};
	});
}

function clothing(): Shelf[] {
	const views = headgearViews();
	return CLOTHING.map(([from, place, pieces]) => ({
		shared: {
			type: place === "headMid" || place === "headLow" ? "headTop" : place,
			slot: SLOT[place],
			location: LOCATION[place],
			gender: "Both",
		},
		jobs: EVERYONE,
		rows: pieces.map(([name, def, slots, level, buy, weight], number) => [
			...([from + number, name, weight, buy] as const),
			...([0, def, slots, level, views[from + number] ?? 0] as const),
		]),
	}));
}

const cards = (): Shelf[] =>
	CARDS.map(([id, creature, on]) => ({
		shared: { type: "card", cardLocation: on === "weapon" ? BOTH_HANDS : LOCATION[on] },
		rows: [[id, `${creature} Card`, 1, 10_000]],
	}));

const arrows = (): Shelf => ({
	shared: { type: "ammo", location: QUIVER },
	rows: numbered(1750, ARROWS),
});

export const shelves = (): Shelf[] => [
	plain("usable", USABLES),
	plain("etc", FINDS),
	arrows(),
	...weapons(),
	...clothing(),
	...cards(),
];

export function allItems(): Item[] {
	const items = shelves()
		.flatMap(({ shared, rows }) => rows.map(([id, name]): Item => ({ ...shared, id, name })))
		.sort((a, b) => a.id - b.id);
	for (const [place, { id, name }] of items.entries())
		if (items[place + 1]?.id === id)
			throw new Error(`Two items have the number ${id}: ${name}, ${items[place + 1].name}`);
	return items;
}
