// Every item of our world as the client and the practice server know it.

import { headgearViews } from "../figures/people/headgear/index";
import { Weapon, weaponTypesByView } from "../figures/tables/weapon-types";
import { CLOTHING, type Place, WEAPONS } from "./gear";
import { ARROWS, CARDS, FINDS, type Thing, USABLES } from "./things";

export interface Item {
	id: number;
	name: string;
	type: string;
	weight: number;
	buy: number;
	sell: number;
	icon: string;
	desc: string;
	slot?: string;
	location?: number;
	atk?: number;
	def?: number;
	slots?: number;
	equipLevelMin?: number;
	equipLevelMax?: number;
	gender?: string;
	weaponType?: string;
	weaponTypeId?: number;
	viewId?: number;
	cardLocation?: number;
}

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

const heaviness = (weight: number): number => Math.round(weight * 10) / 10;
const priced = (buy: number): { buy: number; sell: number } => ({ buy, sell: Math.floor(buy / 2) });

function listed(lists: readonly (readonly [number, readonly Thing[]])[], type: string, use: string): Item[] {
	return lists.flatMap(([from, things]) =>
		things.map(([name, weight, buy], place) => ({
			id: from + place,
			name,
			type,
			weight: heaviness(weight),
			...priced(buy),
			icon: "",
			desc: `${name}. ${use}`,
		})),
	);
}

function worn(atk: number, slots: number, level: number, jobs: string): string {
	return `ATK ${atk}. ${slots ? `Slots ${slots}. ` : ""}Base Lv.${level}+. Job: ${jobs}`;
}

function weapons(): Item[] {
	const types = weaponTypesByView();
	return WEAPONS.flatMap(([from, kind, blades]) =>
		blades.map(([name, atk, slots, level, buy, weight], place) => {
			const id = from + place;
			const weaponTypeId = types[id];
			return {
				id,
				name,
				type: "weapon",
				weight: heaviness(weight),
				...priced(buy),
				icon: "",
				desc: `${name}. ${worn(atk, slots, level, CARRIERS[kind])}`,
				slot: "weapon",
				location: TWO_HANDED.has(weaponTypeId) ? BOTH_HANDS : LOCATION.weapon,
				atk,
				def: 0,
				slots,
				equipLevelMin: level,
				equipLevelMax: 0,
				gender: kind === "instrument" ? "Male" : kind === "whip" ? "Female" : "Both",
				weaponType: kind,
				weaponTypeId,
				viewId: 0,
			};
		}),
	);
}

function clothing(): Item[] {
	const views = headgearViews();
	return CLOTHING.flatMap(([from, place, pieces]) =>
		pieces.map(([name, def, slots, level, buy, weight], number) => ({
			id: from + number,
			name,
			type: place.startsWith("head") ? "headTop" : place,
			weight: heaviness(weight),
			...priced(buy),
			icon: "",
			desc: `${name}. ${worn(0, slots, level, EVERYONE)}`,
			slot: SLOT[place],
			location: LOCATION[place],
			atk: 0,
			def,
			slots,
			equipLevelMin: level,
			equipLevelMax: 0,
			gender: "Both",
			viewId: views[from + number] ?? 0,
		})),
	);
}

const cards = (): Item[] =>
	CARDS.map(([id, creature, on]) => ({
		id,
		name: `${creature} Card`,
		type: "card",
		weight: 1,
		...priced(10000),
		icon: "",
		desc: `${creature} Card. Skill material / crafting item.`,
		cardLocation: on === "weapon" ? BOTH_HANDS : LOCATION[on],
	}));

const arrows = (): Item[] =>
	listed([[1750, ARROWS]], "ammo", worn(0, 0, 1, CARRIERS.bow)).map((arrow) => ({ ...arrow, location: QUIVER }));

export function allItems(): Item[] {
	const items = [
		...listed(USABLES, "usable", "Use and effects are handled by the server."),
		...listed(FINDS, "etc", "Skill material / crafting item."),
		...arrows(),
		...weapons(),
		...clothing(),
		...cards(),
	].sort((a, b) => a.id - b.id);
	for (const [place, { id, name }] of items.entries())
		if (items[place + 1]?.id === id)
			throw new Error(`Two items have the number ${id}: ${name}, ${items[place + 1].name}`);
	return items;
}
