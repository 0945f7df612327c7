// What a blow comes to, and when it lands.

/** Of a swing, in ms. */
export const attackDelay = (attackSpeed: number): number => Math.max(140, (200 - attackSpeed) * 20);

const FIRST_HIT = 2;
const SECOND_HIT = 3;

/** The frames of a swing at which it hits. A short swing hits at its end. */
export const hitFrames = (frames: number): [first: number, second: number] => [
	Math.min(FIRST_HIT, frames - 1),
	Math.min(SECOND_HIT, frames - 1),
];

export interface Blow {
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
