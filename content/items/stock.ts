// Every item of our world as the client and the practice server know it.

import type { ItemDefinition, Shelf, ShelfRow } from "../../src/data/items";
import { headgearViews } from "../figures/people/headgear/index";
import { Weapon, weaponTypesByView } from "../figures/tables/weapon-types";
import {
	BULLETS,
	KINDS,
	type Listed,
	MADE_ARROWS,
	MADE_FINDS,
	MADE_USABLES,
	madeClothes,
	madeHats,
	madeWeapons,
} from "./families";
import { type Blade, CLOTHING, type Garment, type Place, WEAPONS } from "./gear";
import { ARROWS, CARDS, FINDS, type Thing, USABLES } from "./things";

/**
 * Each place is a bit of its own, so places can be joined in one number. An accessory has two of
 * them, 8 | 128 = 136.
 */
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
/**
 * The weapon's bit and the shield's, 34 together: a two-handed weapon also claims the place where
 * a shield would go.
 */
const BOTH_HANDS = 2 | 32;
/**
 * A bit that no place in LOCATION uses, so ammunition never competes with a weapon or with
 * clothes.
 */
const QUIVER = 32768;
/**
 * The made hats are numbered from here. gear() subtracts the same number from a hat's own to find
 * its place in the row, so both uses must change together.
 */
const FIRST_HAT = 5100;
/**
 * Each card in CARDS takes a block of KINDS.length numbers from here on. Were there 5 kinds, the
 * third kind (at 2) of the second creature (place 1) would get 4101 + 5 * 1 + 2 = 4108. A new
 * kind, or a card put in the middle, therefore moves the numbers of those behind it.
 */
const FIRST_KIN = 4101;

/**
 * Holds weapon type numbers, not the class names that CARRIERS has for keys: rack() looks here
 * with weaponTypeId and there with kind.
 */
const TWO_HANDED: ReadonlySet<number> = new Set([
	Weapon.greatsword,
	Weapon.lance,
	Weapon.greataxe,
	Weapon.bow,
	Weapon.katar,
	Weapon.greatstaff,
]);

const EVERYONE =
	"Acolyte, Alchemist, Archer, Assassin, Bard, Blacksmith, Crusader, Dancer, Hunter, Knight, Mage, Merchant, Monk, Novice, Priest, Rogue, Sage, SuperNovice, Swordman, Thief, Wizard";
/**
 * The keys must match the kinds given to rack(). A kind without a line here gets a shelf whose
 * jobs are undefined.
 */
const CARRIERS: Record<string, string> = {
	dagger:
		"Alchemist, Archer, Assassin, Bard, Blacksmith, Crusader, Dancer, Hunter, Knight, Mage, Merchant, Novice, Rogue, Sage, SuperNovice, Swordman, Thief, Wizard",
	sword: "Alchemist, Assassin, Blacksmith, Crusader, Knight, Merchant, Novice, Rogue, SuperNovice, Swordman, Thief",
	twohand_sword: "Crusader, Knight, Swordman",
	spear: "Crusader, Knight, Swordman",
	twohand_spear: "Crusader, Knight, Swordman",
	axe: "Alchemist, Assassin, Blacksmith, Merchant, Novice, SuperNovice, Swordman",
	twohand_axe: "Alchemist, Blacksmith, Crusader, Knight, Merchant, Swordman",
	mace: "Acolyte, Alchemist, Blacksmith, Crusader, Knight, Merchant, Monk, Novice, Priest, SuperNovice, Swordman",
	book: "Priest, Sage",
	staff: "Acolyte, Mage, Monk, Novice, Priest, Sage, SuperNovice, Wizard",
	twohand_staff: "Mage, Priest, Sage, Wizard",
	bow: "Archer, Bard, Dancer, Hunter, Rogue, Thief",
	katar: "Assassin",
	knuckle: "Monk, Priest",
	instrument: "Bard",
	whip: "Dancer",
	revolver: "Gunslinger",
	rifle: "Gunslinger",
	shotgun: "Gunslinger",
	gatling: "Gunslinger",
	grenade: "Gunslinger",
	huuma: "Ninja",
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

/**
 * A thing's number is its place in the list, counted from the first: the third thing of a list
 * from 1750 is 1752. Add new things at the end, or those behind them change their numbers.
 */
const numbered = (from: number, things: readonly Thing[]): ShelfRow[] =>
	things.map(([name, weight, buy], place) => [from + place, name, weight, buy]);

/**
 * Several runs of numbers end up on one shelf because they share a type. Nothing here keeps a long
 * list from growing into the next one's numbers; allItems() throws when that happens.
 */
const plain = (type: ItemDefinition["type"], lists: readonly (readonly [number, readonly Thing[]])[]): Shelf => ({
	shared: { type },
	rows: lists.flatMap(([from, things]) => numbered(from, things)),
});

/** Weapons of one class. */
const rack = (kind: string, weaponTypeId: number, weapons: readonly Listed<Blade>[]): Shelf => ({
	shared: {
		type: "weapon",
		slot: "weapon",
		location: TWO_HANDED.has(weaponTypeId) ? BOTH_HANDS : LOCATION.weapon,
		gender: kind === "instrument" ? "Male" : kind === "whip" ? "Female" : "Both",
		weaponType: kind,
		weaponTypeId,
	},
	jobs: CARRIERS[kind],
	rows: weapons.map(([id, [name, atk, slots, level, buy, weight]]) => [
		...([id, name, weight, buy] as const),
		...([atk, 0, slots, level, 0] as const),
	]),
});

/** Clothes for one place on the body. */
const rail = (place: Place, pieces: readonly Listed<Garment>[], viewOf = (_id: number) => 0): Shelf => ({
	shared: {
		type: place === "headMid" || place === "headLow" ? "headTop" : place,
		slot: SLOT[place],
		location: LOCATION[place],
		gender: "Both",
	},
	jobs: EVERYONE,
	gifted: place === "accessory",
	rows: pieces.map(([id, [name, def, slots, level, buy, weight]]) => [
		...([id, name, weight, buy] as const),
		...([0, def, slots, level, viewOf(id)] as const),
	]),
});

/**
 * Counts as numbered() does, but leaves the row whole, for rack() and rail() put the columns in
 * order themselves.
 */
const listed = <T>(from: number, rows: readonly T[]): Listed<T>[] => rows.map((row, place) => [from + place, row]);

function gear(): Shelf[] {
	// Looked up below by the first number of a block in WEAPONS, so all blades of a block share
	// one weapon type.
	const types = weaponTypesByView();
	const views = headgearViews();
	// The numbers that the lists in WEAPONS already take; madeWeapons can ask about each through
	// the function it is given.
	const written = new Set(WEAPONS.flatMap(([from, , blades]) => blades.map((_, place) => from + place)));
	// Names from both tables, weapons and clothes, go to the makers of weapons and of clothes
	// alike.
	const names = new Set([...WEAPONS, ...CLOTHING].flatMap(([, , rows]) => rows.map(([name]) => name)));
	// Hats without a view, or with view 0, are left out, since the made hats below borrow their
	// looks from this list.
	const hats = CLOTHING.filter(([, place]) => place === "headTop").flatMap(([from, , pieces]) =>
		listed(from, pieces).filter(([id]) => views[id]),
	);
	// Made hats take the views of the listed ones in turn: with 3 hats, 5100 and 5103 both look
	// like the first. The names go to madeHats in the same order. The list must not be empty, for
	// a remainder by 0 finds no hat. Listed clothes without a view get 0; made clothes other than
	// hats always do.
	return [
		...WEAPONS.map(([from, kind, blades]) => rack(kind, types[from], listed(from, blades))),
		...madeWeapons((id) => written.has(id), names).map(({ kind, type, weapons }) => rack(kind, type, weapons)),
		...CLOTHING.map(([from, place, pieces]) => rail(place, listed(from, pieces), (id) => views[id] ?? 0)),
		...madeClothes(names).map(({ place, pieces }) => rail(place, pieces)),
		rail(
			"headTop",
			madeHats(
				FIRST_HAT,
				hats.map(([, [name]]) => name),
			),
			(id) => views[hats[(id - FIRST_HAT) % hats.length][0]],
		),
	];
}

/** Cards of a creature's kin fit where its own does. */
const cards = (): Shelf[] =>
	CARDS.map(([id, creature, on], place) => ({
		shared: { type: "card", cardLocation: LOCATION[on] },
		rows: [
			[id, `${creature} Card`, 1, 10_000],
			...KINDS.map(
				(kind, at): ShelfRow => [FIRST_KIN + KINDS.length * place + at, `${kind} ${creature} Card`, 1, 10_000],
			),
		],
	}));

/**
 * For ammunition the later `shared` replaces the one from plain() as a whole, which is why the
 * type is named again. The shelves are built anew at each call, and nothing here looks for numbers
 * used twice.
 */
export const shelves = (): Shelf[] => [
	plain("usable", [...USABLES, [12030, MADE_USABLES]]),
	plain("etc", [...FINDS, [7001, MADE_FINDS]]),
	{
		...plain("ammo", [
			[1750, [...ARROWS, ...MADE_ARROWS]],
			[13_200, BULLETS],
		]),
		shared: { type: "ammo", slot: "ammo", location: QUIVER },
	},
	...gear(),
	...cards(),
];

/** In the order of their numbers. */
export function allItems(): Item[] {
	// Id and name come from the row, everything else from what its shelf shares; weight, price and
	// the further columns are dropped.
	const items = shelves()
		.flatMap(({ shared, rows }) => rows.map(([id, name]): Item => ({ ...shared, id, name })))
		.sort((a, b) => a.id - b.id);
	// After sorting, equal numbers are neighbours, so comparing each item with the next one finds
	// every clash. The last item has no next one, hence the `?.`.
	for (const [place, { id, name }] of items.entries())
		if (items[place + 1]?.id === id)
			throw new Error(`Two items have the number ${id}: ${name}, ${items[place + 1].name}`);
	return items;
}
