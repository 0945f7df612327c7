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
	drops: Breed["drops"],
	fierce?: true,
];

const ROWS: Record<number, Row> = {
	1002: [
		"Poring",
		1,
		50,
		5,
		8,
		0,
		400,
		[
			[909, 0.7],
			[501, 0.15],
			[4001, 0.005],
		],
	],
	1063: [
		"Lunatic",
		3,
		60,
		6,
		9,
		0,
		250,
		[
			[701, 0.5],
			[915, 0.3],
			[4014, 0.005],
		],
	],
	1007: [
		"Fabre",
		2,
		63,
		6,
		9,
		1,
		450,
		[
			[914, 0.5],
			[909, 0.3],
			[4005, 0.005],
		],
	],
	1113: [
		"Drops",
		3,
		55,
		8,
		12,
		0,
		400,
		[
			[909, 0.7],
			[502, 0.1],
		],
	],
	1031: [
		"Poporing",
		14,
		344,
		30,
		42,
		5,
		300,
		[
			[909, 0.7],
			[506, 0.3],
		],
	],
	1049: [
		"Pipkin",
		3,
		80,
		7,
		10,
		0,
		250,
		[
			[914, 0.6],
			[501, 0.1],
		],
	],
	1004: [
		"Honeybuzz",
		5,
		90,
		12,
		16,
		2,
		200,
		[
			[914, 0.4],
			[502, 0.1],
		],
	],
	1012: [
		"Reedhopper",
		7,
		133,
		15,
		20,
		2,
		200,
		[
			[909, 0.5],
			[506, 0.2],
		],
	],
	1025: [
		"Grass Snake",
		10,
		200,
		20,
		28,
		3,
		250,
		[
			[1061, 0.1],
			[501, 0.3],
		],
		true,
	],
	1010: [
		"Stumpling",
		8,
		180,
		14,
		22,
		8,
		600,
		[
			[909, 0.5],
			[502, 0.1],
		],
	],
	1073: [
		"Tide Crab",
		12,
		260,
		25,
		32,
		15,
		400,
		[
			[1061, 0.2],
			[502, 0.15],
		],
	],
	1094: [
		"Mossback Snail",
		9,
		210,
		15,
		22,
		20,
		800,
		[
			[909, 0.6],
			[502, 0.1],
		],
	],
	1103: [
		"Thornroll",
		8,
		170,
		16,
		24,
		10,
		350,
		[
			[915, 0.4],
			[501, 0.2],
		],
	],
	1180: [
		"Ember Fox",
		18,
		520,
		42,
		56,
		6,
		180,
		[
			[915, 0.6],
			[1061, 0.15],
			[503, 0.08],
		],
		true,
	],
	1166: [
		"Bramble Boar",
		20,
		680,
		48,
		66,
		12,
		250,
		[
			[915, 0.5],
			[503, 0.1],
		],
		true,
	],
	1020: [
		"Snapbloom",
		13,
		300,
		30,
		44,
		0,
		1500,
		[
			[701, 0.6],
			[506, 0.2],
		],
		true,
	],
	1014: [
		"Capling",
		16,
		410,
		34,
		46,
		5,
		350,
		[
			[909, 0.5],
			[502, 0.2],
		],
	],
	1013: [
		"Grey Wolf",
		25,
		920,
		60,
		78,
		10,
		200,
		[
			[915, 0.6],
			[503, 0.15],
		],
		true,
	],
	1005: [
		"Duskwing",
		11,
		190,
		22,
		30,
		2,
		170,
		[
			[914, 0.4],
			[501, 0.2],
		],
		true,
	],
	1179: [
		"Marsh Wisp",
		27,
		780,
		66,
		88,
		5,
		220,
		[
			[1061, 0.4],
			[505, 0.05],
		],
		true,
	],
	1076: [
		"Bone Squire",
		22,
		740,
		55,
		74,
		14,
		350,
		[
			[1061, 0.3],
			[1201, 0.05],
		],
		true,
	],
	1040: [
		"Cairn Golem",
		36,
		2400,
		95,
		130,
		40,
		500,
		[
			[1061, 0.6],
			[504, 0.15],
		],
		true,
	],
};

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
			drops,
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
