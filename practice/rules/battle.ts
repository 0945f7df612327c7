// Who hits whom how hard. Chance is an argument, a number from 0 up to 1 each time it is asked.

import { STATS, type Stat } from "../../src/data/character-record";

export type Chance = () => number;

export interface Fighter {
	/** What the body gives, and what the gear adds. */
	atk: number;
	gearAtk: number;
	def: number;
	gearDef: number;
	matk: [least: number, most: number];
	mdef: number;
	hit: number;
	flee: number;
	/** Chance of a critical blow, in thousandths. */
	crit: number;
	/** Milliseconds from blow to blow. */
	rhythm: number;
}

/** Half of the time from blow to blow, in ms; then one stands ready again. */
export const swingTime = ({ rhythm }: Pick<Fighter, "rhythm">): number => Math.round(rhythm / 2);

/** What gear, knowledge or a state changes. Shares add up: 0.3 is 30 % more. */
export type Change = Partial<
	Record<Stat | "gearAtk" | "gearDef" | "mdef" | "hit" | "flee" | "crit" | "hp" | "sp", number> & {
		atkShare: number;
		defShare: number;
		matkShare: number;
		/** So much sooner comes the next blow. */
		haste: number;
		/** So much faster one walks. */
		swift: number;
	}
>;

export function sumOf(changes: Iterable<Change>): Change {
	const sum: Change = {};
	for (const change of changes)
		for (const [what, amount] of Object.entries(change) as [keyof Change, number][])
			sum[what] = (sum[what] ?? 0) + amount;
	return sum;
}

export const statsWith = (stats: Record<Stat, number>, change: Change): Record<Stat, number> =>
	Object.fromEntries(STATS.map((stat) => [stat, Math.max(1, stats[stat] + (change[stat] ?? 0))])) as Record<
		Stat,
		number
	>;

/** The fighter with everything that is no stat. */
export function changed(fighter: Fighter, change: Change): Fighter {
	const { atkShare = 0, defShare = 0, matkShare = 0, haste = 0 } = change;
	const share = (value: number, more: number): number => Math.max(0, Math.round(value * (1 + more)));
	return {
		atk: share(fighter.atk, atkShare),
		gearAtk: share(fighter.gearAtk + (change.gearAtk ?? 0), atkShare),
		def: share(fighter.def, defShare),
		gearDef: share(fighter.gearDef + (change.gearDef ?? 0), defShare),
		matk: [share(fighter.matk[0], matkShare), share(fighter.matk[1], matkShare)],
		mdef: fighter.mdef + (change.mdef ?? 0),
		hit: fighter.hit + (change.hit ?? 0),
		flee: fighter.flee + (change.flee ?? 0),
		crit: fighter.crit + (change.crit ?? 0),
		rhythm: Math.max(200, Math.round(fighter.rhythm / (1 + haste))),
	};
}

export function playerFighter(stats: Record<Stat, number>, level: number, gearAtk: number, gearDef: number): Fighter {
	const { str, agi, vit, int, dex, luk } = stats;
	return {
		atk: str + Math.floor(str / 10) ** 2 + Math.floor(dex / 5) + Math.floor(luk / 5),
		gearAtk,
		def: Math.floor(vit * 0.8),
		gearDef,
		matk: [int + Math.floor(int / 7) ** 2, int + Math.floor(int / 5) ** 2],
		mdef: int,
		hit: level + dex,
		flee: level + agi + Math.floor(luk / 5),
		crit: Math.floor(luk * 3) + 10,
		rhythm: Math.max(300, 1500 - agi * 10 - Math.floor(dex * 2.5)),
	};
}

export const between = ([least, most]: readonly [number, number], chance: Chance): number =>
	least + Math.floor(chance() * (most - least + 1));

export interface Blow {
	damage: number;
	critical: boolean;
}

/** How many of a hundred blows land. */
const landing = (attacker: Fighter, defender: Fighter): number =>
	Math.min(95, Math.max(5, 80 + attacker.hit - defender.flee));

const LEAST_OF_WEAPON = 0.8;

/** One swing of a weapon. A damage of 0 is a miss. */
export function swing(attacker: Fighter, defender: Fighter, chance: Chance, power = 1): Blow {
	const critical = chance() * 1000 < attacker.crit;
	if (!critical && chance() * 100 >= landing(attacker, defender)) return { damage: 0, critical: false };
	const { gearAtk } = attacker;
	const weapon = critical ? gearAtk : between([Math.ceil(gearAtk * LEAST_OF_WEAPON), gearAtk], chance);
	const raw = (attacker.atk + weapon) * power * (critical ? 1.4 : 1);
	const kept = critical ? raw : raw * (1 - Math.min(0.9, defender.gearDef / 100)) - defender.def;
	return { damage: Math.max(1, Math.floor(kept)), critical };
}

/** What a swing does on the average, critical ones aside. */
export function usualBlow(attacker: Fighter, defender: Fighter, power = 1): number {
	const raw = (attacker.atk + (attacker.gearAtk * (1 + LEAST_OF_WEAPON)) / 2) * power;
	const kept = raw * (1 - Math.min(0.9, defender.gearDef / 100)) - defender.def;
	return (landing(attacker, defender) / 100) * Math.max(1, kept);
}

/** One hit of a spell; spells don't miss. */
export const strikeWithMagic = (attacker: Fighter, defender: Fighter, chance: Chance, power = 1): number =>
	Math.max(1, Math.floor(between(attacker.matk, chance) * power - defender.mdef));
