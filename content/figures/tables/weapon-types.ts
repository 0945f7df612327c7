// Which kind of weapon a view or an item is, and with which of its three attack motions each job swings it.

const span = (from: number, to: number): number[] => Array.from({ length: to - from + 1 }, (_, i) => from + i);

export const Weapon = {
	none: 0,
	dagger: 1,
	sword: 2,
	greatsword: 3,
	spear: 4,
	lance: 5,
	axe: 6,
	greataxe: 7,
	mace: 8,
	greatmace: 9,
	staff: 10,
	bow: 11,
	knuckle: 12,
	instrument: 13,
	whip: 14,
	book: 15,
	katar: 16,
	pistol: 17,
	rifle: 18,
	gatling: 19,
	shotgun: 20,
	launcher: 21,
	shuriken: 22,
	greatstaff: 23,
} as const;

/** First and last view or item id, and their weapon type; a later row wins. */
const RANGES: readonly (readonly [number, number, number])[] = [
	[31, 38, Weapon.dagger],
	[39, 47, Weapon.sword],
	[48, 51, Weapon.greatsword],
	[52, 57, Weapon.spear],
	[58, 61, Weapon.axe],
	[62, 68, Weapon.mace],
	[98, 98, Weapon.mace],
	[69, 72, Weapon.staff],
	[99, 102, Weapon.staff],
	[73, 77, Weapon.bow],
	[78, 85, Weapon.knuckle],
	[86, 88, Weapon.whip],
	[89, 95, Weapon.book],
	[96, 97, Weapon.greatstaff],
	[1101, 1149, Weapon.sword],
	// Katanas lie among the swords.
	[1116, 1120, Weapon.greatsword],
	[1151, 1185, Weapon.greatsword],
	[1201, 1249, Weapon.dagger],
	[1250, 1286, Weapon.katar],
	[1301, 1311, Weapon.axe],
	[1351, 1387, Weapon.greataxe],
	[1401, 1427, Weapon.spear],
	[1451, 1486, Weapon.lance],
	[1501, 1549, Weapon.mace],
	[1550, 1577, Weapon.book],
	[1601, 1648, Weapon.staff],
	[1701, 1748, Weapon.bow],
	[1801, 1823, Weapon.knuckle],
	[1901, 1933, Weapon.instrument],
	[1950, 1984, Weapon.whip],
	[2000, 2009, Weapon.greatstaff],
	[13000, 13048, Weapon.dagger],
	[13100, 13112, Weapon.pistol],
	[13150, 13153, Weapon.rifle],
	[13154, 13156, Weapon.shotgun],
	[13157, 13159, Weapon.gatling],
	[13160, 13162, Weapon.launcher],
	[13300, 13306, Weapon.shuriken],
	[13400, 13447, Weapon.sword],
	[16000, 16019, Weapon.mace],
	[18101, 18102, Weapon.bow],
];

/** The ranges that are items and not views. */
export const weaponItems = RANGES.filter(([from]) => from > 1100);

export const weaponTypesByView = (): Record<string, number> =>
	Object.fromEntries([
		...span(0, 30).map((type) => [type, type]),
		...RANGES.flatMap(([from, to, type]) => span(from, to).map((view) => [view, type])),
	]);

/** Motion number by weapon type; a type that is missing is swung with motion 0. */
export type Motions = Record<string, number>;

const motions = (...byMotion: (readonly number[])[]): Motions =>
	Object.fromEntries(byMotion.flatMap((types, motion) => types.map((type) => [type, motion])));

const W = Weapon;
const blunt = [W.axe, W.greataxe, W.mace, W.greatmace];
const staves = [W.staff, W.greatstaff];
const pairs = span(25, 30);

const soldier = motions([W.none], [W.dagger, W.sword, W.greatsword, ...blunt], [W.spear, W.lance]);
const marksman = motions([W.none], [W.dagger], [W.bow]);
const smith = motions([W.none], [W.dagger, W.sword, ...blunt]);
const scoundrel = motions([W.none], [W.dagger, W.sword, W.axe], [W.bow]);
const cleric = motions([W.none, W.knuckle], [W.mace, W.greatmace, W.book, ...staves]);
const beginners = [W.sword, W.greatsword, ...blunt, ...staves];
const beginner = [
	motions([W.none], beginners, [W.dagger]),
	motions([W.none], [W.dagger], beginners),
] satisfies readonly Motions[];

/** Rows of the jobs that players start with and grow into; a pair is for women and for men. */
const BASE = new Map<number, Motions | readonly Motions[]>([
	[0, beginner],
	[1, soldier],
	[2, motions([W.none], [W.dagger, ...staves])],
	[3, marksman],
	[4, cleric],
	[5, smith],
	[6, scoundrel],
	[7, soldier],
	[8, cleric],
	[9, [motions([W.none], staves, [W.dagger]), motions([W.none], [W.dagger], staves)]],
	[10, smith],
	[11, marksman],
	[12, motions([W.none], [W.dagger, W.sword, ...pairs], [W.katar])],
	[13, soldier],
	[14, soldier],
	[15, cleric],
	[16, motions([W.none], [W.dagger, W.book, ...staves])],
	[17, scoundrel],
	[18, smith],
	[19, motions([W.none, W.dagger], [W.instrument], [W.bow])],
	[20, motions([W.none, W.dagger], [W.whip], [W.bow])],
	[21, soldier],
	[23, beginner],
	[24, motions([W.none], [W.pistol], [W.rifle, W.gatling, W.shotgun, W.launcher])],
	[25, motions([W.none], [W.dagger], [W.shuriken])],
]);

/** Later jobs fight like the one they grew out of: first id, then the base job of each id from there on. */
const GROWN: readonly (readonly [number, readonly number[]])[] = [
	[4001, span(0, 21)],
	[4023, span(0, 21)],
	[4049, [2]],
	[4054, [7, 9, 11, 8, 10, 12, 7, 9, 11, 8, 10, 12]],
	[4066, [14, 16, 19, 20, 15, 18, 17, 14, 16, 19, 20, 15, 18, 17]],
	[4080, [13, 13, 21, 21]],
	[4096, [7, 9, 11, 8, 10, 12, 14, 16, 19, 20, 15, 18, 17, 13, 21]],
];

export const weaponActions = (): Record<string, Motions | readonly Motions[]> =>
	Object.fromEntries([
		...BASE,
		...GROWN.flatMap(([first, bases]) => bases.map((base, i) => [first + i, BASE.get(base)])),
	]);
