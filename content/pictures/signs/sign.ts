// Small signs that skills, statuses and actions are put together from. They fill a square from -9 to 9.

import type { Bench } from "../drawing/bench";

export type Sign = (b: Bench) => void;

/** Several signs, or one that is moved, turned or scaled. */
export const all =
	(...signs: readonly Sign[]): Sign =>
	(b) => {
		for (const sign of signs) sign(b);
	};

export const put =
	(sign: Sign, place: Parameters<Bench["place"]>[0]): Sign =>
	(b) =>
		sign(b.place(place));

export const times =
	(sign: Sign, places: readonly (readonly [x: number, y: number, size?: number, turn?: number])[]): Sign =>
	(b) => {
		places.forEach(([x, y, size = 1, turn = 0], i) => {
			sign(b.place({ x, y, size, turn, z: i * 2 }));
		});
	};
