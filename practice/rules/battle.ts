// Who hits whom how hard. Chance is an argument, a number from 0 up to 1 each time it is asked.

import type { Stat } from "../../src/data/character-record";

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

/** One swing of a weapon. A damage of 0 is a miss. */
export function swing(attacker: Fighter, defender: Fighter, chance: Chance, power = 1): Blow {
	const critical = chance() * 1000 < attacker.crit;
	const hits = Math.min(95, Math.max(5, 80 + attacker.hit - defender.flee));
	if (!critical && chance() * 100 >= hits) return { damage: 0, critical: false };
	const weapon = critical ? attacker.gearAtk : between([Math.ceil(attacker.gearAtk * 0.8), attacker.gearAtk], chance);
	const raw = (attacker.atk + weapon) * power * (critical ? 1.4 : 1);
	const kept = critical ? raw : raw * (1 - Math.min(0.9, defender.gearDef / 100)) - defender.def;
	return { damage: Math.max(1, Math.floor(kept)), critical };
}

/** One hit of a spell; spells don't miss. */
export const strikeWithMagic = (attacker: Fighter, defender: Fighter, chance: Chance, power = 1): number =>
	Math.max(1, Math.floor(between(attacker.matk, chance) * power - defender.mdef));
