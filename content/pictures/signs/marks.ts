// Arrows, hearts, crosses and other marks.

import type { Material } from "../../drawing/materials";
import type { Spot } from "../drawing/bench";
import { p } from "../drawing/point";
import { cloth, glass, gold, holy, satin } from "../drawing/stuffs";
import { HEART } from "../items/shapes";
import { put, type Sign } from "./sign";

export const up =
	(m: Material = gold): Sign =>
	(b) =>
		b.plate(m, [p(0, 8.6), p(8.4, 0), p(3.4, 0), p(3.4, -8), p(-3.4, -8), p(-3.4, 0), p(-8.4, 0)], {
			bevel: 0.4,
			high: 1.4,
			middle: [0, 1],
		});

/**
 * Turns the other arrow instead of listing points again, so any change to that outline shows up
 * here too.
 */
export const down = (m: Material = satin("#b8473f")): Sign => put(up(m), { turn: 180 });

export const plus =
	(m: Material): Sign =>
	(b) =>
		b.plate(
			m,
			[
				p(-2.4, 8),
				p(2.4, 8),
				p(2.4, 2.4),
				p(8, 2.4),
				p(8, -2.4),
				p(2.4, -2.4),
				p(2.4, -8),
				p(-2.4, -8),
				p(-2.4, -2.4),
				p(-8, -2.4),
				p(-8, 2.4),
				p(-2.4, 2.4),
			],
			{ bevel: 0.4, high: 1.4 },
		);

/**
 * The bar runs from y 1 to 4.4, and middle sits at its centre, (1 + 4.4) / 2 = 2.7. Move both
 * together, or the raised point leaves the crossing.
 */
export const cross =
	(m: Material = holy): Sign =>
	(b) =>
		b.plate(
			m,
			[
				p(-1.8, 9),
				p(1.8, 9),
				p(1.8, 4.4),
				p(6, 4.4),
				p(6, 1),
				p(1.8, 1),
				p(1.8, -9),
				p(-1.8, -9),
				p(-1.8, 1),
				p(-6, 1),
				p(-6, 4.4),
				p(-1.8, 4.4),
			],
			{ bevel: 0.5, high: 1.4, middle: [0, 2.7] },
		);

export const heart =
	(m: Material = satin("#e0525a")): Sign =>
	(b) =>
		b.plate(
			m,
			HEART.map(([x, y]) => [x * 0.94, y * 0.94]),
			{ bevel: 0.5, high: 2.6 },
		);

/** Short strokes of one colour: features of a face. */
export const strokes =
	(m: Material, ...lines: readonly (readonly Spot[])[]): Sign =>
	(b) => {
		// Only x and y of a spot are kept; a width given by the caller is replaced by 0.85.
		for (const spots of lines)
			b.line(
				m,
				spots.map(([x, y]) => [x, y, 0.85] as const),
				{ group: 9 },
			);
	};

/**
 * Seventeen points make sixteen steps: the last repeats the first at (0, 9.9) and closes the loop.
 * With sixteen points a gap would remain.
 */
export const halo: Sign = (b) =>
	b.line(
		holy,
		Array.from(
			{ length: 17 },
			(_, i) => [Math.sin((i / 16) * 2 * Math.PI) * 5.4, 8 + Math.cos((i / 16) * 2 * Math.PI) * 1.9, 0.8] as const,
		),
	);

/**
 * Profile points are height, then radius. The sand stays inside the glass, 4.4 against 5 at the
 * bottom, and the gold bars at 7.6 cover the ends at 7.
 */
export const hourglass: Sign = (b) => {
	b.turned(glass("#cfe6ea"), [p(-7, 5), p(-3, 4.4), p(0, 1), p(3, 4.4), p(7, 5)]);
	b.turned(cloth("#e8b85a"), [p(-7, 4.4), p(-4.4, 3), p(-3, 0.4)], { lift: 0.1 });
	for (const y of [-7.6, 7.6]) b.line(gold, [p(-5, y, 1.3), p(5, y, 1.3)]);
};
