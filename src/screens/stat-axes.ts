// The six stats of a new character. They are paired, and a point given to one is taken from its partner.

export type StatKey = "str" | "int" | "agi" | "luk" | "vit" | "dex";
/** The order is also that in which the gateway is told. */
export type StatRecord = Record<StatKey, number>;

export const STAT_ROWS: readonly { key: StatKey; name: string; partner: StatKey }[] = [
	{ key: "str", name: "STR (Strength)", partner: "int" },
	{ key: "agi", name: "AGI (Agility)", partner: "luk" },
	{ key: "vit", name: "VIT (Vitality)", partner: "dex" },
	{ key: "int", name: "INT (Intelligence)", partner: "str" },
	{ key: "dex", name: "DEX (Dexterity)", partner: "vit" },
	{ key: "luk", name: "LUK (Luck)", partner: "agi" },
];

const LOWEST = 1;
const HIGHEST = 9;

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
export function shiftStat(stats: StatRecord, key: StatKey, points: number): StatRecord {
	const partner = STAT_ROWS.find((row) => row.key === key)?.partner;
	if (!partner || !points) return stats;
	const step = Math.sign(points);
	const [value, other] = [stats[key] + step, stats[partner] - step];
	if (Math.min(value, other) < LOWEST || Math.max(value, other) > HIGHEST) return stats;
	return { ...stats, [key]: value, [partner]: other };
}
