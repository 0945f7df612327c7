// How the fields of a recipe's row are read: numbers with what stands for them when absent, ranges from which one is
// drawn, and the laws by which a value changes while the effect runs.

import type { EffectRecipeRow } from "../data/effect-recipes";

/** A number from 0 up to 1. */
type Chance = () => number;

/** Recipes tell places and lengths in half world units. */
export const HALF = 0.5;
/** Sizes of pictures are told in effect pixels. */
export const PIXELS_A_UNIT = 35;
/** Some changes are told in frames of a sixtieth of a second. */
export const FRAMES_A_MS = 0.06;

export const radians = (degrees: number): number => (degrees * Math.PI) / 180;
export const clamp = (value: number, low = 0, high = 1): number => Math.min(high, Math.max(low, value));

const isSet = (value: unknown): boolean => value !== undefined && value !== null;

export function numberOf(value: unknown, usual = 0): number {
	const number = isSet(value) ? Number(value) : Number.NaN;
	return Number.isFinite(number) ? number : usual;
}

/** A number as it stands, or one between the two of a pair. */
export function drawn(value: unknown, usual = 0, chance: Chance = Math.random): number {
	if (!Array.isArray(value)) return numberOf(value, usual);
	const low = numberOf(value[0]);
	return low + (numberOf(value[1], low) - low) * chance();
}

export const pick = <T>(values: readonly T[], chance: Chance = Math.random): T | undefined =>
	values[Math.floor(chance() * values.length)];

const spread = (reach: unknown, chance: Chance): number => (chance() * 2 - 1) * numberOf(reach);

export type Change = [from: number, to: number];

/** Where along one axis it begins and ends. */
export function axisOf(row: EffectRecipeRow, name: string, chance: Chance = Math.random): Change {
	const whole = numberOf(row[name]);
	let from = numberOf(row[`${name}Start`], whole);
	let to = numberOf(row[`${name}End`], whole);
	if (isSet(row[`${name}Rand`])) from = to = spread(row[`${name}Rand`], chance);
	if (isSet(row[`${name}RandDiff`])) {
		from = spread(row[`${name}RandDiff`], chance);
		to = spread(row[`${name}RandDiff`], chance);
	}
	const end = (which: string): number =>
		spread(row[`${name}${which}Rand`], chance) + numberOf(row[`${name}${which}RandMiddle`]);
	if (isSet(row[`${name}StartRand`])) from = end("Start");
	if (isSet(row[`${name}EndRand`])) to = end("End");
	return [from, to];
}

const USUAL_SIZE = 100;

/** How wide (X) or high (Y) it is in the beginning and at the end. */
export function sizeOf(row: EffectRecipeRow, side: "X" | "Y", index: number, chance: Chance = Math.random): Change {
	const size = numberOf(row.size, USUAL_SIZE);
	const own = row[`size${side}`];
	let from = numberOf(row[`sizeStart${side}`], numberOf(own, numberOf(row.sizeStart, size)));
	let to = numberOf(row[`sizeEnd${side}`], numberOf(own, numberOf(row.sizeEnd, size)));
	if (isSet(row.sizeRand)) from = to = size + spread(row.sizeRand, chance);
	if (isSet(row[`sizeRand${side}`]))
		from = to = spread(row[`sizeRand${side}`], chance) + numberOf(row[`sizeRand${side}Middle`], USUAL_SIZE);
	if (isSet(row[`sizeRandStart${side}`])) from = drawn(row[`sizeRandStart${side}`], 0, chance);
	if (isSet(row[`sizeRandEnd${side}`])) to = drawn(row[`sizeRandEnd${side}`], 0, chance);
	const more = numberOf(row.sizeDelta) * index;
	return [Math.max(0.1, from + more), Math.max(0.1, to + more)];
}

/** Steady, or quick at first. */
export const eased = ([from, to]: Change, passed: number, smooth: boolean): number =>
	from + (to - from) * (smooth ? Math.log10(1 + 9 * passed) : passed);

/** How much of it one sees when a share of its time has passed. */
export function opacityOf(row: EffectRecipeRow, index: number): (passed: number) => number {
	const most = clamp(numberOf(row.alphaMax, 1) + numberOf(row.alphaMaxDelta) * index);
	const flickers = numberOf(row.sparkNumber, 2) * 4 * Math.PI;
	const { fade, fadeIn, fadeOut, sparkling } = row;
	return (passed) => {
		let seen = most;
		if (fade) seen *= Math.min(1, 4 * passed, 4 * (1 - passed));
		else {
			if (fadeIn) seen *= Math.min(1, 5 * passed);
			if (fadeOut) seen *= Math.min(1, 5 * (1 - passed));
		}
		if (sparkling) seen *= 0.65 + 0.35 * Math.sin(flickers * passed);
		return clamp(seen);
	};
}
