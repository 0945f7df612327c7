// The creatures of the practice world: how strong they are, how they behave and what they leave behind.

import type { Ailment } from "./ailments";
import type { Fighter } from "./battle";

export interface Breed {
	class: number;
	name: string;
	level: number;
	hp: number;
	atk: [least: number, most: number];
	def: number;
	exp: number;
	jobExp: number;
	/** Milliseconds from cell to cell, and from blow to blow. */
	speed: number;
	rhythm: number;
	/** Goes for players who come near; the others only fight back. */
	fierce: boolean;
	undead: boolean;
	/** It takes several to bring it down; whoever did most of it is rewarded. */
	chief: boolean;
	/** What its blows sometimes bring. */
	sting: Ailment | undefined;
	/** Items it may leave, each with its chance. */
	drops: [item: number, chance: number][];
}

/** What creatures are besides what their numbers say. */
type Trait = "fierce" | "undead" | "chief" | Ailment;

type Row = [
	name: string,
	level: number,
	hp: number,
	least: number,
	most: number,
	def: number,
	speed: number,
	/** Item and chance, item and chance. */
	drops: string,
	...traits: Trait[],
];

/** Beside a fighter of the same level with what the shops sell, a fair fight costs about a third of one's strength. */
const ROWS: Record<number, Row> = {
	1002: ["Poring", 1, 50, 5, 8, 0, 400, "704 .7, 501 .15, 4001 .005"],
	1063: ["Lunatic", 3, 60, 8, 11, 0, 250, "922 .3, 710 .4, 4014 .005"],
	1007: ["Fabre", 2, 63, 6, 9, 1, 450, "910 .5, 911 .3, 4005 .005"],
	1113: ["Drops", 3, 55, 8, 12, 0, 400, "704 .7, 502 .1"],
	1031: ["Poporing", 14, 310, 26, 37, 5, 300, "704 .7, 506 .3", "poison"],
	1049: ["Pipkin", 3, 80, 7, 10, 0, 250, "707 .6, 501 .1, 4020 .005"],
	1004: ["Honeybuzz", 5, 85, 11, 15, 2, 200, "904 .2, 502 .1, 4021 .005"],
	1012: ["Reedhopper", 7, 130, 15, 20, 2, 200, "933 .5, 934 .3, 4022 .005"],
	1025: ["Grass Snake", 10, 225, 22, 31, 3, 250, "924 .5, 903 .1, 4023 .005", "fierce", "poison"],
	1010: ["Stumpling", 8, 150, 12, 18, 8, 600, "905 .5, 1030 .3, 4024 .005"],
	1073: ["Tide Crab", 12, 265, 26, 33, 15, 400, "926 .5, 927 .2, 4025 .005"],
	1094: ["Mossback Snail", 9, 165, 12, 17, 20, 800, "925 .6, 502 .1, 4026 .005"],
	1103: ["Thornroll", 8, 135, 13, 19, 10, 350, "702 .2, 703 .5, 4027 .005"],
	1180: ["Ember Fox", 18, 425, 34, 46, 6, 180, "939 .3, 503 .08, 4028 .005", "fierce"],
	1166: ["Bramble Boar", 20, 470, 33, 46, 12, 250, "928 .3, 929 .4, 4029 .005", "fierce", "stun"],
	1020: ["Snapbloom", 13, 295, 30, 43, 0, 1500, "708 .5, 706 .2, 4030 .005", "fierce"],
	1014: ["Capling", 16, 355, 29, 40, 5, 350, "908 .6, 921 .2, 4031 .005", "sleep"],
	1013: ["Grey Wolf", 25, 600, 39, 51, 10, 200, "912 .4, 919 .3, 4032 .005", "fierce"],
	1005: ["Duskwing", 11, 220, 26, 35, 2, 170, "918 .5, 913 .4, 4033 .005", "fierce"],
	1179: ["Marsh Wisp", 27, 570, 48, 64, 5, 220, "1001 .1, 505 .05, 4034 .005", "fierce", "undead", "curse"],
	1076: ["Bone Squire", 22, 490, 36, 49, 14, 350, "945 .6, 946 .2, 4035 .005", "fierce", "undead"],
	1040: ["Cairn Golem", 36, 2400, 62, 84, 30, 500, "950 .6, 949 .05, 4036 .005", "fierce", "chief", "stun"],
};

const dropsOf = (text: string): Breed["drops"] =>
	text.split(", ").map((drop) => drop.split(" ").map(Number) as [item: number, chance: number]);

const isAilment = (trait: Trait): trait is Ailment => !["fierce", "undead", "chief"].includes(trait);

export const breedNumbered: ReadonlyMap<number, Breed> = new Map(
	Object.entries(ROWS).map(([number, [name, level, hp, least, most, def, speed, drops, ...traits]]) => [
		Number(number),
		{
			class: Number(number),
			name,
			level,
			hp,
			atk: [least, most],
			def,
			exp: Math.round(4 + level ** 1.7),
			jobExp: Math.round(3 + level ** 1.5),
			speed,
			rhythm: 1600,
			fierce: traits.includes("fierce"),
			undead: traits.includes("undead"),
			chief: traits.includes("chief"),
			sting: traits.find(isAilment),
			drops: dropsOf(drops),
		},
	]),
);

export const breedNamed = new Map([...breedNumbered.values()].map((breed) => [breed.name, breed]));

export const breedFighter = ({ level, atk, def, rhythm }: Breed): Fighter => ({
	atk: 0,
	gearAtk: atk[1],
	def: Math.floor(level / 3),
	gearDef: def,
	matk: atk,
	mdef: Math.floor(level / 4),
	hit: level * 2 + 10,
	flee: level + 5,
	crit: 0,
	rhythm,
});
