// The creatures of a world without a server: what they are like, what they leave behind, and where they live.

import type { ItemRow } from "../data/belongings";
import { entryOf } from "../shell/entry-of";

/**
 * Holds the fixed data of the offline creatures: what a kind is like, and where creatures live on
 * a map. homesOn turns the name of a map into a list of homes, and the kind in a home is the key
 * to its definition in MOB_DEFS. It is data and one lookup, with no state of a living creature.
 */
export type MonsterKind = "poring" | "lunatic" | "fabre";

/**
 * The icon, type and description come from ItemRow, so a drop can be passed on as an item row as
 * it stands.
 */
interface Drop extends ItemRow {
	id: number;
	name: string;
	/** From 0 to 1, for every kill anew. */
	chance: number;
}

/**
 * Describes a kind, not a single creature: remaining HP or a running attack must not be written
 * here, or all of that kind would share it.
 */
export interface MonsterDefinition {
	name: string;
	hp: number;
	exp: number;
	minAtk: number;
	maxAtk: number;
	/** Ms from the start of one attack to the earliest start of the next. */
	attackDelay: number;
	/** World units. */
	attackRange: number;
	/**
	 * The chances are not shares of one roll: those of the Poring add up to 0.85 + 0.25 + 0.08 =
	 * 1.18.
	 */
	drops: readonly Drop[];
}

/**
 * Shared by the three kinds, so a change here moves the attack distance of them all.
 */
const REACH = 1.8;

/**
 * Record over MonsterKind makes the compiler ask for an entry here as soon as a kind is added to
 * the union.
 */
export const MOB_DEFS: Record<MonsterKind, MonsterDefinition> = {
	poring: {
		name: "Poring",
		hp: 50,
		exp: 12,
		minAtk: 7,
		maxAtk: 10,
		attackDelay: 1600,
		attackRange: REACH,
		drops: [
			{
				id: 909,
				name: "Jellopy",
				icon: "jellopy.png",
				chance: 0.85,
				type: "etc",
				desc: "A small, translucent gem from a Poring.",
			},
			{
				id: 501,
				name: "Red Potion",
				icon: "red_potion.png",
				chance: 0.25,
				type: "usable",
				desc: "Restores 50 HP.",
			},
			{
				id: 4001,
				name: "Poring Card",
				icon: "poring_card.png",
				chance: 0.08,
				type: "card",
				desc: "LUK +2, Perfect Dodge +1.",
			},
		],
	},
	lunatic: {
		name: "Lunatic",
		hp: 60,
		exp: 16,
		minAtk: 9,
		maxAtk: 13,
		attackDelay: 1400,
		attackRange: REACH,
		drops: [
			{ id: 701, name: "Clover", icon: "clover.png", chance: 0.8, type: "etc", desc: "A lucky three-leaf clover." },
			{ id: 914, name: "Feather", icon: "feather.png", chance: 0.35, type: "etc", desc: "A soft white bird feather." },
		],
	},
	fabre: {
		name: "Fabre",
		hp: 65,
		exp: 15,
		minAtk: 8,
		maxAtk: 12,
		attackDelay: 1700,
		attackRange: REACH,
		drops: [
			{ id: 915, name: "Fluff", icon: "fluff.png", chance: 0.8, type: "etc", desc: "A fluffy ball of green wool." },
			{
				id: 506,
				name: "Green Potion",
				icon: "green_potion.png",
				chance: 0.2,
				type: "usable",
				desc: "Cures Poison and Blind.",
			},
		],
	},
};

/** A kind, and the world point (x, z) it lives around. */
export type Home = readonly [kind: MonsterKind, x: number, z: number];

const WILDERNESS: readonly Home[] = [
	["poring", -15, -15],
	["poring", 20, 20],
	["poring", -25, 30],
	["poring", 35, -25],
	["lunatic", -30, -30],
	["lunatic", 15, -40],
	["lunatic", 40, 15],
	["fabre", -40, 10],
	["fabre", 25, -50],
];

/**
 * Keyed by map name. A kind may stand in a list many times, as each row is a home of its own. The
 * type promises a list for any string, so the compiler won't warn of a map that has none.
 */
const HOMES: Record<string, readonly Home[]> = {
	dovezave: [
		["poring", -10, 14],
		["poring", 10, 10],
		["poring", 12, -8],
		["poring", -12, -8],
		["lunatic", 0, -25],
		["poring", -10, -45],
		["poring", 10, -45],
		["lunatic", -14, -75],
		["lunatic", 14, -75],
		["poring", -14, -95],
		["poring", 13, -91],
		["poring", 0, -115],
	],
	prt_fild08: [
		["poring", -35, 160],
		["poring", -22, 158],
		["poring", -38, 150],
		["poring", -18, 148],
		["lunatic", -30, 152],
		["lunatic", -25, 142],
		["fabre", -35, 138],
		["poring", -15, 135],
		["poring", -40, 130],
		["lunatic", -22, 128],
		["fabre", -32, 122],
		["poring", -10, 120],
		["poring", -50, 110],
		["poring", 0, 105],
		["lunatic", -30, 100],
		["poring", 20, 95],
		["fabre", -18, 87],
		["poring", -45, 85],
		["lunatic", 10, 80],
		["poring", -11, 79],
		["fabre", 30, 75],
		["poring", -25, 70],
		["poring", 30, 50],
		["lunatic", 15, 60],
		["fabre", -15, 40],
		["poring", -20, 30],
		["lunatic", -35, 20],
		["poring", -20, 10],
		["fabre", 40, 15],
		["poring", 25, -30],
		["lunatic", 45, -20],
		["fabre", -50, -30],
		["poring", -40, -60],
		["fabre", 5, -66],
		["poring", 50, -80],
		["lunatic", -28, -88],
	],
};

/**
 * ?? steps in for null or undefined, not for an empty list. prt_fild08 gets its own homes, an
 * unlisted map the nine of WILDERNESS.
 */
export const homesOn = (map: string): readonly Home[] => entryOf(HOMES, map) ?? WILDERNESS;
