// What the server knows of goods beyond the table that the client shows.

import { EGG } from "../../src/data/crafted-items";
import { companionItems, type ItemDefinition, itemDatabase, type Shelf } from "../../src/data/items";
import { characterData } from "../../src/data/jobs";
import made from "../../src/data/made/items";
import { ARMOR, CARD, PET_ACCESSORY, PET_EGG, WEAPON } from "../../src/net/item-types";
import type { Character, Item } from "../people";

export type Goods = ItemDefinition & Required<Pick<ItemDefinition, "buy" | "sell" | "weight">>;

export const goodsNumbered = itemDatabase.items as ReadonlyMap<number, Goods>;

const byName = new Map([...goodsNumbered.values()].reverse().map((goods) => [goods.name, goods]));

/** Where two share a name, the one with the lower number is meant. */
export function goodsNamed(name: string): Goods {
	const goods = byName.get(name);
	if (!goods) throw new Error(`Nothing is called ${name}.`);
	return goods;
}

const TYPE_NUMBERS: Record<string, number> = { usable: 0, etc: 3, weapon: WEAPON, card: CARD, ammo: 10 };

/** What belongs to pets is "etc" for everybody else. */
const isForPets = ({ id, type }: Goods): boolean => type === "etc" && Object.hasOwn(companionItems, id);

/** The map protocol's number for a kind of goods. */
export const typeNumber = (goods: Goods): number =>
	isForPets(goods) ? (goods.name.endsWith(" Egg") ? PET_EGG : PET_ACCESSORY) : (TYPE_NUMBERS[goods.type] ?? ARMOR);

/** What is told of a thing's card slots. Whatever hatches has a mark there. */
export const slotOf = ({ id, cards = [] }: Pick<Item, "id" | "cards">): number[] =>
	typeNumber(goodsNumbered.get(id)!) === PET_EGG ? [EGG] : cards;

/** Gear lies alone in its place of the bag; everything else is stacked. */
export const isGear = (goods: Goods): boolean => [WEAPON, ARMOR].includes(typeNumber(goods));

/** The names of the jobs that may wear a piece, written as one word each; a piece that isn't listed fits all. */
const wearers = new Map(
	(made.shelves as Shelf[]).flatMap(({ jobs, rows }) => {
		const names = new Set(jobs?.split(", "));
		return jobs ? rows.map(([id]) => [id, names] as const) : [];
	}),
);

export function mayWear({ job, sex, baseLv }: Character, { id, gender = "Both", equipLevelMin = 0 }: Goods): boolean {
	const isTheirs = wearers.get(id)?.has(characterData.jobName(job).replaceAll(" ", "")) ?? true;
	return isTheirs && baseLv >= equipLevelMin && ["Both", sex === "F" ? "Female" : "Male"].includes(gender);
}

export const HAND = 2;
export const BODY = 16;
export const SHIELD = 32;
export const AMMUNITION = 32768;

const ASSASSIN = 12;
const LIGHT = new Set(["dagger", "sword", "axe"]);

/** Where it can be worn, as the client's bits: assassins hold a light weapon in either hand. */
export const placesFor = ({ job }: Pick<Character, "job">, { location = 0, weaponType = "" }: Goods): number =>
	job === ASSASSIN && location === HAND && LIGHT.has(weaponType) ? HAND | SHIELD : location;
