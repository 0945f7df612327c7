// How signs live from frame to frame.

import type { Bench } from "../drawing/bench";
import * as s from "./signs";
import { put, type Sign } from "./signs";

/** A feeling at a frame; its signs fill a square from -13 to 13. */
export type Feeling = (frame: number) => Sign;

export const still =
	(sign: Sign): Feeling =>
	() =>
		sign;

export const both =
	(...feelings: readonly Feeling[]): Feeling =>
	(f) =>
		s.all(...feelings.map((feeling) => feeling(f)));

/** Moves a sign as the frames go by, once the bubble stands open. */
export const moving =
	(sign: Sign, place: (f: number) => Parameters<Bench["place"]>[0]): Feeling =>
	(f) =>
		put(sign, place(Math.max(0, f - 2)));

export const from =
	(frame: number, feeling: Feeling): Feeling =>
	(f) =>
		f >= frame ? feeling(f) : () => {};

export const hop =
	(height: number) =>
	(f: number): { y: number } => ({ y: Math.abs(Math.sin((f / 3) * Math.PI)) * height * (f < 9 ? 1 : 0) });

export const shake =
	(width: number) =>
	(f: number): { x: number } => ({ x: f < 9 ? (f % 2 ? width : -width) : 0 });

export const beat =
	(more: number) =>
	(f: number): { size: number } => ({ size: 1 + (f % 4 === 1 ? more : 0) });
