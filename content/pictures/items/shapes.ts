// Shapes and colours that several kinds of things share.

import type { Material } from "../../drawing/materials";
import type { Bench, Spot } from "../drawing/bench";
import { p } from "../drawing/point";
import { glass, satin } from "../drawing/stuffs";
import type { Whim } from "./whim";

/**
 * Holds palettes, outlines and small helpers that the item drawings reuse, so that gems, petals
 * and hearts look alike wherever they appear.
 */
export const JEWELS = ["#d8453f", "#4384d6", "#5fae4e", "#8d5cc0", "#efb03e", "#58cfc0", "#ee92a8"];

export const jewel = (w: Whim): Material => glass(w.colour(JEWELS));

export const PLATES = ["#c3cfdc", "#a9b7c6", "#c9a26a", "#8d97aa", "#b4a8c8", "#9cc0cc", "#b0604e"];

/**
 * The half step turns the petals so that a gap, not a petal, points straight up: with five, the
 * first lies at 36 degrees.
 */
export function flower(b: Bench, petals: Material, heart: Material = satin("#efb03e"), count = 5): void {
	for (let i = 0; i < count; i++) {
		const a = ((i + 0.5) / count) * 2 * Math.PI;
		b.line(petals, [p(Math.sin(a) * 2.5, Math.cos(a) * 2.5, 1.6), p(Math.sin(a) * 6, Math.cos(a) * 6, 2.7)], {
			flat: 0.5,
		});
	}
	b.ball(heart, 0, 0, 2.6, { z: 1.5, rz: 1.6 });
}

/**
 * Nineteen points over eighteen steps make the last repeat the first, which closes the ring. `k`
 * below 1 squashes its height.
 */
export const hoop = (r: number, thick: number, k = 1): [number, number, number][] =>
	Array.from({ length: 19 }, (_, i) => [
		Math.sin((i / 18) * 2 * Math.PI) * r,
		Math.cos((i / 18) * 2 * Math.PI) * r * k,
		thick,
	]);

/**
 * Mirrored about x = 0 and 18 wide; users scale a copy, as `letter` does with 0.36.
 */
export const HEART: Spot[] = [
	p(0, -9),
	p(-5, -4.5),
	p(-9, 1),
	p(-9, 5),
	p(-6.5, 8),
	p(-3, 8),
	p(0, 5),
	p(3, 8),
	p(6.5, 8),
	p(9, 5),
	p(9, 1),
	p(5, -4.5),
];
