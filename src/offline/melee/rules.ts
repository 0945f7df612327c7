// What a blow comes to, and when it lands.

/** Of a swing, in ms. */
export const attackDelay = (attackSpeed: number): number => Math.max(140, (200 - attackSpeed) * 20);

/** The frames of a swing at which it hits. */
export const FIRST_HIT = 2;
export const SECOND_HIT = 3;

interface Blow {
	damage: number;
	isCrit: boolean;
}

/** What a hit does; chance is drawn from 0 to 1. */
export function blow(attack: number, hit: 1 | 2, chance: () => number): Blow {
	const base = Math.max(1, attack + Math.floor(chance() * 5) - 2);
	if (hit === 2) return { damage: Math.max(1, Math.round(base * 0.85)), isCrit: false };
	const isCrit = chance() < 0.15;
	return { damage: isCrit ? Math.round(base * 1.5) : base, isCrit };
}
