// The creatures of the practice world: how strong they are, how they behave and what they leave behind.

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
	/** Items it may leave, each with its chance. */
	drops: [item: number, chance: number][];
}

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
	fierce?: true,
];

const ROWS: Record<number, Row> = {
	1002: ["Poring", 1, 50, 5, 8, 0, 400, "704 .7, 501 .15, 4001 .005"],
	1063: ["Lunatic", 3, 60, 6, 9, 0, 250, "922 .3, 710 .4, 4014 .005"],
	1007: ["Fabre", 2, 63, 6, 9, 1, 450, "910 .5, 911 .3, 4005 .005"],
	1113: ["Drops", 3, 55, 8, 12, 0, 400, "704 .7, 502 .1"],
	1031: ["Poporing", 14, 344, 30, 42, 5, 300, "704 .7, 506 .3"],
	1049: ["Pipkin", 3, 80, 7, 10, 0, 250, "707 .6, 501 .1, 4020 .005"],
	1004: ["Honeybuzz", 5, 90, 12, 16, 2, 200, "904 .2, 502 .1, 4021 .005"],
	1012: ["Reedhopper", 7, 133, 15, 20, 2, 200, "933 .5, 934 .3, 4022 .005"],
	1025: ["Grass Snake", 10, 200, 20, 28, 3, 250, "924 .5, 903 .1, 4023 .005", true],
	1010: ["Stumpling", 8, 180, 14, 22, 8, 600, "905 .5, 1030 .3, 4024 .005"],
	1073: ["Tide Crab", 12, 260, 25, 32, 15, 400, "926 .5, 927 .2, 4025 .005"],
	1094: ["Mossback Snail", 9, 210, 15, 22, 20, 800, "925 .6, 502 .1, 4026 .005"],
	1103: ["Thornroll", 8, 170, 16, 24, 10, 350, "702 .2, 703 .5, 4027 .005"],
	1180: ["Ember Fox", 18, 520, 42, 56, 6, 180, "939 .3, 503 .08, 4028 .005", true],
	1166: ["Bramble Boar", 20, 680, 48, 66, 12, 250, "928 .3, 929 .4, 4029 .005", true],
	1020: ["Snapbloom", 13, 300, 30, 44, 0, 1500, "708 .5, 706 .2, 4030 .005", true],
	1014: ["Capling", 16, 410, 34, 46, 5, 350, "908 .6, 921 .2, 4031 .005"],
	1013: ["Grey Wolf", 25, 920, 60, 78, 10, 200, "912 .4, 919 .3, 4032 .005", true],
	1005: ["Duskwing", 11, 190, 22, 30, 2, 170, "918 .5, 913 .4, 4033 .005", true],
	1179: ["Marsh Wisp", 27, 780, 66, 88, 5, 220, "1001 .1, 505 .05, 4034 .005", true],
	1076: ["Bone Squire", 22, 740, 55, 74, 14, 350, "945 .6, 946 .2, 4035 .005", true],
	1040: ["Cairn Golem", 36, 2400, 95, 130, 40, 500, "950 .6, 949 .05, 4036 .005", true],
};

const dropsOf = (text: string): Breed["drops"] =>
	text.split(", ").map((drop) => drop.split(" ").map(Number) as [item: number, chance: number]);

const breeds = new Map<number, Breed>(
	Object.entries(ROWS).map(([number, [name, level, hp, least, most, def, speed, drops, fierce = false]]) => [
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
			fierce,
			drops: dropsOf(drops),
		},
	]),
);

export const breedNamed = new Map([...breeds.values()].map((breed) => [breed.name, breed]));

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
