// The little moon that shows what people feel.

import { p } from "../drawing/point";
import { cloth, ink, pale, satin } from "../drawing/stuffs";
import type { Sign } from "./signs";

export const line = ink("#2b1d2c");

export const blush = ink("#f2a08a");

export type Line = readonly (readonly [number, number])[];

/**
 * Every point gets depth 12, because the head is 8 deep and features at a lesser depth could sink
 * into it. The caller chooses only the width r.
 */
export const draw =
	(m: typeof line, r: number, ...lines: readonly Line[]): Sign =>
	(b) => {
		for (const spots of lines)
			b.line(
				m,
				spots.map(([x, y]) => [x, y, r, 12] as const),
				{ group: 9 },
			);
	};

/**
 * Describe the feature for positive x only; the copy negates x. A point at (4.4, 3.4) also gives
 * (-4.4, 3.4). The result is two lines, so it has to be spread into draw.
 */
export const pair = (one: Line): Line[] => [one, one.map(([x, y]) => [-x, y] as const)];

export const EYES = {
	open: draw(line, 1.35, ...pair([p(4.4, 3.4), p(4.4, 0.6)])),
	happy: draw(line, 0.95, ...pair([p(2.4, 0.6), p(4.6, 3), p(6.8, 0.6)])),
	shut: draw(line, 0.95, ...pair([p(2.4, 2), p(4.6, 0.4), p(6.8, 2)])),
	tight: draw(line, 0.95, ...pair([p(6.6, 4), p(3, 1.8), p(6.6, -0.4)])),
	cross: draw(line, 0.95, ...pair([p(2.2, 3.6), p(6.8, 6.2)]), ...pair([p(4.4, 2), p(4.4, 0.4)])),
	flat: draw(line, 0.95, ...pair([p(2.6, 1.6), p(6.4, 1.6)])),
	wide: ((b) => {
		// The pupil's centre is at depth 13, in front of the white, which is centred at 11 and
		// only 1 deep.
		for (const k of [-1, 1]) {
			b.ball(pale, k * 4.6, 2, 3.1, { z: 11, rz: 1 });
			b.ball(line, k * 4.6, 2, 1.1, { z: 13 });
		}
	}) as Sign,
};

export const MOUTHS = {
	smile: draw(line, 0.95, [p(-3.4, -3.6), p(0, -5.6), p(3.4, -3.6)]),
	laugh: ((b) => {
		b.plate(satin("#8a3040"), [p(-5, -2.4), p(5, -2.4), p(3.6, -6.4), p(0, -8), p(-3.6, -6.4)], {
			z: 12,
			high: 0.3,
			middle: [0, -4.6],
		});
		// Depth 12.4 lifts the tongue above the mouth plate at 12.
		b.line(satin("#f08a8a"), [p(-1.6, -6.4, 1.1, 12.4), p(1.6, -6.4, 1.1, 12.4)]);
	}) as Sign,
	small: draw(line, 1.1, [p(-0.8, -4.4), p(0.8, -4.4)]),
	sad: draw(line, 0.95, [p(-3, -5.8), p(0, -4), p(3, -5.8)]),
	wavy: draw(line, 0.95, [p(-4.4, -5.2), p(-2.2, -4), p(0, -5.2), p(2.2, -4), p(4.4, -5.2)]),
	gasp: ((b) => b.ball(satin("#8a3040"), 0, -5, 2.6, { ry: 3, z: 11, rz: 1 })) as Sign,
	pout: draw(line, 0.95, [p(-2.4, -4.6), p(2.4, -4.6)]),
};

/**
 * Eyes and mouth draw on the same bench as the head, so any sign already placed at face depth will
 * do, such as the small hearts or lips of the emotes. Strongly tinted faces turn the cheeks off.
 */
export const moonFace =
	(eyes: Sign, mouth: Sign, tint = "#f8e3a0", cheeks = true): Sign =>
	(b) => {
		b.ball(cloth(tint), 0, 0, 12, { ry: 11.4, rz: 8, lift: 0.08 });
		if (cheeks) for (const k of [-1, 1]) b.line(blush, [p(k * 7.4, -1.8, 1.1, 9), p(k * 8.4, -1.8, 1.1, 9)]);
		eyes(b);
		mouth(b);
	};
