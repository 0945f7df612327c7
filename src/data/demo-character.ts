// What a character has that comes with nothing of its own.

import type { ItemRow } from "./belongings";

/**
 * The id of the Jur of Swiftness, here and in the base items. It lies in the bag and is not worn:
 * the weapon slot below starts with another piece.
 */
export const STARTING_WEAPON = 1250;

/**
 * Narrows the row's id to a required number. A plain ItemRow may lack it or hold text, and then it
 * could not serve as the item's number below.
 */
const bag: (ItemRow & { id: number })[] = [
	{
		id: 504,
		name: "White Potion",
		type: "usable",
		icon: "white_potion.png",
		amount: 50,
		desc: "Restores approx 325 HP.",
	},
	{ id: 505, name: "Blue Potion", type: "usable", icon: "blue_potion.png", amount: 50, desc: "Restores approx 60 SP." },
	{ id: 501, name: "Red Potion", type: "usable", icon: "red_potion.png", amount: 30, desc: "Restores approx 50 HP." },
	{
		id: 506,
		name: "Green Potion",
		type: "usable",
		icon: "green_potion.png",
		amount: 15,
		desc: "Cures status ailments like Poison and Silence.",
	},
	{
		id: 601,
		name: "Fly Wing",
		type: "usable",
		icon: "fly_wing.png",
		amount: 20,
		desc: "Instantly teleports to random location.",
	},
	{
		id: 602,
		name: "Butterfly Wing",
		type: "usable",
		icon: "butterfly_wing.png",
		amount: 5,
		desc: "Returns to Dovezave save point.",
	},
	{
		id: 1612,
		name: "Arc Wand",
		type: "weapon",
		weaponType: "staff",
		atk: 95,
		icon: "arc_wand.png",
		amount: 1,
		desc: "Curved magic wand favored by Mages and Wizards. MATK +15%, INT +3.",
	},
	{
		id: STARTING_WEAPON,
		name: "Jur of Swiftness",
		type: "weapon",
		weaponType: "katar",
		atk: 125,
		icon: "cutter.png",
		amount: 1,
		desc: "Special 3-slotted Katar. Grants +90 AGI (ASPD 193 / 7 atk/sec, 14 hits/sec)!",
	},
];
/**
 * Here the row's id and the item's are the same, so 504 gives both id 504 and itemId 504. Each row
 * is a new object, which leaves the ones above unchanged. That holds only while no item lies in
 * two rows, as their ids would clash.
 */
export const demoBag: readonly ItemRow[] = bag.map((row) => ({ ...row, itemId: row.id }));

/**
 * Keyed by slot, and for each filled slot the key equals the type of the piece. An empty slot is
 * null and not left out, so going through the keys finds the accessories too. Unlike the bag's
 * rows, these carry no itemId and no amount, so a reader has to take the number from id.
 */
export const demoEquipment: Record<string, ItemRow | null> = {
	headTop: {
		id: 5016,
		name: "Wizard Hat",
		type: "headTop",
		def: 2,
		icon: "wizard_hat.png",
		desc: "The proud pointed hat of an ordained Wizard. DEF +2, INT +2, MaxSP +100.",
	},
	armor: {
		id: 2303,
		name: "Silk Robe",
		type: "armor",
		def: 4,
		mdef: 10,
		icon: "silk_robe.png",
		desc: "A flowing robe woven from lustrous silk. DEF +4, MDEF +10.",
	},
	weapon: {
		id: 1617,
		name: "Piercing Staff",
		type: "weapon",
		weaponType: "staff",
		atk: 145,
		matk: 120,
		icon: "arc_wand.png",
		desc: "A mystical staff that pierces magic defense. MATK +15%, INT +4.",
	},
	shield: {
		id: 2102,
		name: "Guard",
		type: "shield",
		def: 3,
		icon: "guard.png",
		desc: "A sturdy iron-rimmed circular guard shield. DEF +3.",
	},
	garment: { id: 2501, name: "Hood", type: "garment", def: 1, icon: "hood.png", desc: "Simple hooded cloak. DEF +1." },
	shoes: {
		id: 2401,
		name: "Sandals",
		type: "shoes",
		def: 1,
		icon: "sandals.png",
		desc: "Comfortable leather sandals. DEF +1.",
	},
	accessory1: null,
	accessory2: null,
};
