// The things that play without a map server knows by heart: what they do there when used, and what they are like.

import type { ItemDefinition, UseEffect } from "./items";

/**
 * Both ends can come up. Math.random stays below 1, so the span needs the added 1: for 45 and 65
 * it is 21, the floor gives 0 to 20, and the result runs from 45 to 65. Both bounds have to be
 * whole numbers, with the lesser first.
 */
const between = (least: number, most: number): number => least + Math.floor(Math.random() * (most - least + 1));

/**
 * Gives the common fields only. What the potion says and does is spread in after it, or added by
 * hand, in the list below. The selling price is half of the buying price and is not rounded, so an
 * odd price would leave a fraction.
 */
const potion = (id: number, name: string, weight: number, buy: number, icon: string): ItemDefinition => ({
	id,
	name,
	type: "usable",
	subType: "potion",
	weight,
	buy,
	sell: buy / 2,
	icon,
});

/**
 * Text and effect come from the same two bounds, so the description cannot promise another range
 * than the one rolled. It holds no id or name and is meant to be spread over a potion.
 */
const strength = (least: number, most: number): Pick<ItemDefinition, "desc" | "script"> => ({
	desc: `Restores ${least} ~ ${most} HP.`,
	// The roll is made at each use and not when the list is built, so two potions of a kind can
	// restore different amounts. The message repeats the rolled number, which therefore has to be
	// kept in a variable and not rolled twice.
	script: () => {
		const hp = between(least, most);
		return { hp, sp: 0, msg: `+${hp} HP Restored!` };
	},
});

/**
 * Borrows the potion's fields with a fixed weight of 5. The subType has to stand after the spread,
 * or the thing would remain a "potion".
 */
const wing = (id: number, name: string, buy: number, icon: string, effect: UseEffect): ItemDefinition => ({
	...potion(id, name, 5, buy, icon),
	subType: "wing",
	// Hands out a fresh copy at each use, so a caller that changes the result does not change what
	// the next wing does.
	script: () => ({ ...effect }),
});

/**
 * Has no script and no description; a weight of 1 and half the price when sold are the same for
 * everything made here. Cards build on it too.
 */
const find = (id: number, name: string, buy: number, icon: string): ItemDefinition => ({
	id,
	name,
	type: "etc",
	weight: 1,
	buy,
	sell: buy / 2,
	icon,
});

/**
 * Every card costs 10,000, sells for 5,000 and shares one picture. The type must follow the spread
 * to replace "etc". The bonuses stand in the description alone, as words and not as fields.
 */
const card = (id: number, creature: string, compoundSlot: string, desc: string): ItemDefinition => ({
	...find(id, `${creature} Card`, 10_000, "poring_card.png"),
	type: "card",
	compoundSlot,
	desc,
});

/**
 * Leaves out what gear() takes as its own arguments or works out itself, so a piece cannot state a
 * price or text that disagrees.
 */
type Worn = Omit<ItemDefinition, "id" | "name" | "sell" | "desc">;

/** What a piece gives whoever wears it, in the words of its description. */
const GIFTS: readonly (readonly [keyof Worn, (amount: unknown) => string])[] = [
	["atk", (amount) => `ATK ${amount}`],
	["def", (amount) => `DEF ${amount}`],
	["mdef", (amount) => `MDEF ${amount}`],
	["matkPercent", (amount) => `MATK +${amount}%`],
	["intBonus", (amount) => `INT +${amount}`],
	["agiBonus", (amount) => `AGI +${amount}`],
	["hpBonus", (amount) => `MaxHP +${amount}`],
	["spBonus", (amount) => `MaxSP +${amount}`],
];

/**
 * The description follows the order of GIFTS, not that of the piece's fields: the Rod reads "ATK
 * 15, MATK +15%, INT +1." Only undefined is passed over, so a gift of 0 would still be told. A
 * field without a line in GIFTS, such as aspd, stays out of the text. The slot is always the type,
 * and a piece without a price sells for 0.
 */
const gear = (id: number, name: string, piece: Worn): ItemDefinition => ({
	id,
	name,
	...piece,
	slot: piece.type,
	sell: (piece.buy ?? 0) / 2,
	desc: `${GIFTS.flatMap(([gift, told]) => (piece[gift] === undefined ? [] : [told(piece[gift])])).join(", ")}.`,
});

/**
 * Spread first in each staff, so that a piece can override it: the Piercing Staff gives 20 instead
 * of 15. The const assertion keeps "weapon" and "staff" as literal types instead of widening them
 * to string.
 */
const staff = { type: "weapon", weaponType: "staff", matkPercent: 15 } as const;

/**
 * Built once when the module loads. Each id occurs once and must stay unique, though the list is
 * not sorted by it. Icons are shared between items, so a picture does not tell which item it is.
 */
export const baseItems: readonly ItemDefinition[] = [
	{ ...potion(501, "Red Potion", 7, 50, "red_potion.png"), ...strength(45, 65) },
	{ ...potion(502, "Orange Potion", 10, 200, "red_potion.png"), ...strength(105, 145) },
	{ ...potion(503, "Yellow Potion", 13, 550, "yellow_potion.png"), ...strength(175, 235) },
	{ ...potion(504, "White Potion", 15, 1200, "white_potion.png"), ...strength(325, 405) },
	{
		...potion(505, "Blue Potion", 15, 5000, "blue_potion.png"),
		desc: "Restores 40 ~ 60 SP.",
		// Written out because strength() restores HP alone. The bounds here and those in the
		// description are separate and have to be changed together.
		script: () => {
			const sp = between(40, 60);
			return { hp: 0, sp, msg: `+${sp} SP Restored!` };
		},
	},
	{
		...potion(506, "Green Potion", 7, 40, "green_potion.png"),
		script: () => ({ hp: 0, sp: 0, msg: "Cured Status Ailments!" }),
	},
	wing(601, "Fly Wing", 60, "fly_wing.png", {
		action: "teleport_random",
		msg: "Teleported to random coordinates!",
	}),
	wing(602, "Butterfly Wing", 300, "butterfly_wing.png", {
		action: "warp_dovezave",
		msg: "Returning to Dovezave...",
	}),
	gear(1101, "Novice Cutter", {
		type: "weapon",
		weaponType: "dagger",
		atk: 15,
		slots: 0,
		weight: 40,
		buy: 50,
		icon: "cutter.png",
	}),
	gear(1201, "Knife", {
		type: "weapon",
		weaponType: "dagger",
		atk: 17,
		slots: 3,
		weight: 40,
		buy: 50,
		icon: "knife.png",
	}),
	gear(1102, "Sword", {
		type: "weapon",
		weaponType: "sword",
		atk: 25,
		slots: 4,
		weight: 50,
		buy: 100,
		icon: "cutter.png",
	}),
	gear(1250, "Jur of Swiftness", {
		type: "weapon",
		weaponType: "katar",
		atk: 125,
		agiBonus: 90,
		aspd: 193,
		slots: 3,
		weight: 80,
		buy: 50_000,
		icon: "cutter.png",
	}),
	gear(1601, "Rod", { ...staff, atk: 15, intBonus: 1, slots: 4, weight: 40, buy: 50, icon: "knife.png" }),
	gear(1604, "Wand", { ...staff, atk: 25, intBonus: 2, slots: 3, weight: 45, buy: 2500, icon: "knife.png" }),
	gear(1607, "Staff", { ...staff, atk: 40, intBonus: 2, slots: 3, weight: 50, buy: 9500, icon: "knife.png" }),
	gear(1610, "Arc Wand", { ...staff, atk: 60, intBonus: 3, slots: 2, weight: 60, buy: 45_000, icon: "knife.png" }),
	gear(1618, "Survivor's Rod", {
		...staff,
		atk: 50,
		intBonus: 3,
		hpBonus: 400,
		slots: 1,
		weight: 100,
		buy: 120_000,
		icon: "knife.png",
	}),
	gear(1629, "Piercing Staff", {
		...staff,
		atk: 145,
		matkPercent: 20,
		intBonus: 4,
		slots: 0,
		weight: 50,
		buy: 280_000,
		icon: "knife.png",
	}),
	gear(2101, "Novice Guard", { type: "shield", def: 2, slots: 0, weight: 20, buy: 100, icon: "guard.png" }),
	gear(2102, "Guard", { type: "shield", def: 3, slots: 1, weight: 30, buy: 500, icon: "guard.png" }),
	gear(2301, "Cotton Shirt", { type: "armor", def: 3, slots: 0, weight: 10, buy: 10, icon: "cotton_shirt.png" }),
	gear(2303, "Silk Robe", { type: "armor", def: 4, mdef: 10, slots: 1, weight: 40, buy: 8000, icon: "silk_robe.png" }),
	gear(2321, "Mage Coat", {
		type: "armor",
		def: 6,
		mdef: 5,
		intBonus: 1,
		slots: 1,
		weight: 60,
		buy: 40_000,
		icon: "cotton_shirt.png",
	}),
	gear(2501, "Hood", { type: "garment", def: 1, slots: 0, weight: 20, buy: 1000, icon: "hood.png" }),
	gear(2503, "Muffler", { type: "garment", def: 2, slots: 1, weight: 40, buy: 5000, icon: "hood.png" }),
	gear(2401, "Sandals", { type: "shoes", def: 1, slots: 0, weight: 20, buy: 400, icon: "sandals.png" }),
	gear(2403, "Shoes", { type: "shoes", def: 2, slots: 1, weight: 40, buy: 3500, icon: "sandals.png" }),
	gear(5010, "Novice Egg Cap", { type: "headTop", def: 2, slots: 0, weight: 10, buy: 100, icon: "egg_cap.png" }),
	gear(5016, "Wizard Hat", {
		type: "headTop",
		def: 2,
		intBonus: 2,
		spBonus: 100,
		slots: 0,
		weight: 30,
		buy: 30_000,
		icon: "wizard_hat.png",
	}),
	find(701, "Clover", 24, "clover.png"),
	find(909, "Jellopy", 12, "jellopy.png"),
	find(914, "Feather", 30, "feather.png"),
	find(915, "Fluff", 20, "fluff.png"),
	find(1061, "Witch Starsand", 200, "jellopy.png"),
	card(4001, "Poring", "armor", "LUK +2, for armour."),
	card(4005, "Fabre", "weapon", "VIT +1, MaxHP +100, for a weapon."),
	card(4014, "Lunatic", "weapon", "LUK +1, critical hits +1, for a weapon."),
];
