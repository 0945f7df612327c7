// Fire, frost, light and the other powers.

import type { Material } from "../../drawing/materials";
import { star } from "../drawing/bench";
import { p } from "../drawing/point";
import { cloth, dark, fire, frost, glass, holy, soul, spark, wind } from "../drawing/stuffs";
import type { Sign } from "./sign";

export const flame =
	(m: Material = fire): Sign =>
	(b) => {
		b.line(m, [p(0, -5, 4.2), p(-1, 0, 3.4), p(0.8, 4, 1.8), p(-0.6, 9, 0.2)], { flat: 0.6, group: 1 });
		b.line(m, [p(3, -4, 2.4), p(4.4, 0, 1.5), p(4, 4, 0.2)], { flat: 0.6, group: 1 });
		b.line(m, [p(-3, -4, 2.2), p(-4.6, -1, 1.3), p(-4.4, 2.4, 0.2)], { flat: 0.6, group: 1 });
	};

export const comet =
	(m: Material): Sign =>
	(b) => {
		// The body lies on the line x = y, fat at (-3.4, -3.4) and worn down to 0.2 at (9, 9). The
		// two strokes after it mirror each other across that line, (-5, -0.4) against (-0.4, -5),
		// so change them as a pair.
		b.line(m, [p(-3.4, -3.4, 4), p(1, 1, 2.9), p(5, 5, 1.5), p(9, 9, 0.2)], { flat: 0.6, group: 1 });
		b.line(m, [p(-5, -0.4, 1.8), p(-1, 4.4, 1.2), p(2, 8.4, 0.2)], { flat: 0.6, group: 1 });
		b.line(m, [p(-0.4, -5, 1.8), p(4.4, -1, 1.2), p(8.4, 2, 0.2)], { flat: 0.6, group: 1 });
	};

export const lightning: Sign = (b) =>
	b.plate(spark, [p(2, 10), p(-5, 0), p(-1, -0.6), p(-3.4, -10), p(5, 1.8), p(1, 2.2), p(5.4, 10)], {
		bevel: 0.7,
		high: 1.5,
		middle: [0, 0.8],
	});

export const icicle: Sign = (b) =>
	b.plate(glass("#9adcf2"), [p(0, -10), p(3.4, 2), p(1.6, 8), p(-1.6, 8), p(-3.4, 2)], {
		cut: true,
		bevel: 0.9,
		high: 3,
		middle: [-0.6, 1],
	});

export const iceBlock: Sign = (b) =>
	b.plate(glass("#8ad2ee"), [p(-3, -8), p(-3.4, 4), p(-1, 9), p(3, 6), p(3.4, -8)], {
		cut: true,
		bevel: 0.6,
		high: 2.4,
		middle: [-0.6, 0],
	});

export const snowflake: Sign = (b) => {
	// Each bar runs through the middle, so three turns of 60 give six arms; a turn of 180 would
	// draw the first bar again.
	for (const turn of [0, 60, 120]) {
		const s = b.place({ turn });
		s.line(frost, [p(0, -9, 1), p(0, 9, 1)], { group: 1 });
		// The signs of k and y give four twigs to a bar. They are drawn on the turned bench, so
		// they follow their bar round.
		for (const k of [-1, 1])
			for (const y of [-1, 1]) s.line(frost, [p(0, y * 4.4, 0.8), p(k * 2.8, y * 7.2, 0.7)], { group: 1 });
	}
};

export const orb =
	(m: Material, r = 6): Sign =>
	(b) =>
		b.ball(m, 0, 0, r);

/**
 * Sits 8 back in depth, so that a sign drawn with it at plain depth stands in front. With the
 * usual radius of 10.5 the inner corners lie at 5.88.
 */
export const burst =
	(m: Material, points = 8, r = 10.5): Sign =>
	(b) =>
		b.plate(m, star(points, r, r * 0.56, 11), { bevel: 0.8, high: 1, z: -8 });

export const glint =
	(m: Material = holy, r = 9): Sign =>
	(b) =>
		b.plate(m, star(4, r, r * 0.26), { bevel: 0.9, high: 1.2 });

export const swirl =
	(m: Material, turns = 1.6, r = 8.6): Sign =>
	(b) => {
		// Fourteen points make one turn: 1.6 turns give 22 points, and the last, number 21 counted
		// from 0, stops at one and a half turns and 0.18 of the radius.
		const n = Math.round(turns * 14);
		b.line(
			m,
			Array.from({ length: n }, (_, i) => {
				const a = (i / 14) * 2 * Math.PI;
				const k = r * (1 - (i / n) * 0.86);
				return [Math.sin(a) * k, Math.cos(a) * k, 0.4 + 1.2 * Math.sin((i / n) * Math.PI)] as const;
			}),
			{ group: 1 },
		);
	};

/**
 * Point 20 falls on point 0 again and so closes the ring. Left out, ry equals r and makes a
 * circle; a smaller ry makes an ellipse, which looks like a ring lying flat.
 */
export const ringOf =
	(m: Material, r = 8, thick = 1.2, ry = r): Sign =>
	(b) =>
		b.line(
			m,
			Array.from(
				{ length: 21 },
				(_, i) => [Math.sin((i / 20) * 2 * Math.PI) * r, Math.cos((i / 20) * 2 * Math.PI) * ry, thick] as const,
			),
		);

export const drop =
	(m: Material): Sign =>
	(b) =>
		b.line(m, [p(0, -3.4, 5), p(0, 1.4, 3.2), p(0, 8.6, 0.2)]);

export const cloud: Sign = (b) => {
	const m = cloth("#c6cbe0");
	for (const [x, y, r] of [p(-5, 0, 3.6), p(5, 0, 3.6), p(0, 2, 5)]) b.ball(m, x, y, r, { group: 1 });
};

export const spike: Sign = (b) =>
	b.plate(cloth("#b98a54"), [p(0, 9), p(3.6, -8), p(-3.6, -8)], { cut: true, bevel: 0.9, high: 3, middle: [-0.4, -2] });

export const gust: Sign = (b) => {
	// Each pair is a height and a reach, not a point: (0, 8) blows from x = -9 to 8 and curls back
	// to 5.6 at y = 4.
	for (const [y, long] of [p(5, 6), p(0, 8), p(-5, 5)])
		b.line(wind, [p(-9, y, 0.4), p(long - 4, y, 1.2), p(long, y + 2.4, 1.1), p(long - 2.4, y + 4, 0.4)]);
};

export const ghost: Sign = (b) => {
	b.line(soul, [p(0, 2, 4.6), p(0.6, -2, 3.6), p(3.4, -6, 1.8), p(7, -7, 0.2)]);
	for (const x of [-1.8, 1.6]) b.ball(dark, x, 2.4, 0.9, { z: 6 });
};
