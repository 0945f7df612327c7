// The six stats of a new character. They are paired, and a point given to one is taken from its partner.

import { STAT_NAMES, STATS, type Stat } from "../data/character-record";

export type StatRecord = Record<Stat, number>;

const PARTNERS: Readonly<Record<Stat, Stat>> = {
	str: "int",
	int: "str",
	agi: "luk",
	luk: "agi",
	vit: "dex",
	dex: "vit",
};
export const STAT_ROWS = STATS.map((key) => ({ key, name: STAT_NAMES[key], partner: PARTNERS[key] }));

const LOWEST = 1;
const HIGHEST = 9;

/** The order is also that in which the gateway is told. */
const preset = (str: number, agi: number, vit: number): StatRecord => ({
	str,
	int: 10 - str,
	agi,
	luk: 10 - agi,
	vit,
	dex: 10 - vit,
});

/** One of them stands in the list twice: it comes up twice as often. */
const STAT_PRESETS: readonly StatRecord[] = [
	preset(9, 9, 9),
	preset(9, 9, 1),
	preset(1, 9, 1),
	preset(9, 9, 1),
	preset(1, 1, 9),
	preset(9, 1, 9),
	preset(5, 5, 5),
];

export const drawPreset = (chance: number): StatRecord => ({
	...STAT_PRESETS[Math.floor(chance * STAT_PRESETS.length)]!,
});

/** Moves one point between a stat and its partner, or gives the same record back when a bound forbids it. */
export function shiftStat(stats: StatRecord, key: Stat, points: number): StatRecord {
	const partner = PARTNERS[key];
	if (!partner || !points) return stats;
	const step = Math.sign(points);
	const [value, other] = [stats[key] + step, stats[partner] - step];
	if (Math.min(value, other) < LOWEST || Math.max(value, other) > HIGHEST) return stats;
	return { ...stats, [key]: value, [partner]: other };
}
