// Signs that only feelings use; they fill a square from -13 to 13.

import { p } from "../drawing/point";
import { cloth, glass, linen, metal, satin, skin, spark } from "../drawing/stuffs";
import { line } from "./moon-face";
import type { Sign } from "./signs";
import * as s from "./signs";

export const red = satin("#e0525a");

export const sky = glass("#6fc0f0");

export const exclaim =
	(m = red): Sign =>
	(b) => {
		b.line(m, [p(0, 10, 3), p(0, -1, 1.8)], { flat: 0.6 });
		b.ball(m, 0, -8.4, 2.7);
	};

export const question =
	(m = satin("#4384d6")): Sign =>
	(b) => {
		b.line(m, [
			p(-5.4, 6, 2),
			p(-3, 9.6, 2),
			p(2, 10, 2.1),
			p(5, 6.6, 2.1),
			p(3, 2.6, 2.1),
			p(0, 0, 2),
			p(0, -2.6, 1.9),
		]);
		b.ball(m, 0, -8.4, 2.5);
	};

export const tear =
	(m = sky): Sign =>
	(b) =>
		b.line(m, [p(0, -1.6, 2.4), p(0, 3, 0.3)]);

export const hand =
	(shape: "scissors" | "rock" | "paper" | "best"): Sign =>
	(b) => {
		// Zero is a case of its own, not a very short finger: the test on top below turns it into
		// a folded knuckle. Scissors therefore raises only the two middle entries.
		const reach = { scissors: [0, 11, 11, 0], rock: [0, 0, 0, 0], paper: [8, 11, 11, 8], best: [0, 0, 0, 0] }[shape];
		reach.forEach((top, i) => {
			const x = -5.1 + i * 3.4;
			// Only raised fingers use the result. Scissors moves finger 1 by -2.4 and finger 2 by
			// 2.4, while paper fans evenly: -1.35, -0.45, 0.45 and 1.35.
			const spread = shape === "scissors" ? (i === 1 ? -2.4 : 2.4) : shape === "paper" ? (i - 1.5) * 0.9 : 0;
			b.line(skin, top ? [p(x, 0, 2, 2), p(x + spread, top, 1.8, 2)] : [p(x, 2.4, 2, 5), p(x, -1, 1.9, 6)], {
				group: 20 + i,
			});
		});
		b.line(skin, [p(-3, -5, 4.4, 1), p(3, -5, 4.4, 1)], { flat: 0.6 });
		// For best the thumb stands up at the left edge. Otherwise it starts at the right: paper
		// stretches it to x 11, while scissors and rock fold it in to x 3 at depth 7, in front of
		// the folded fingers at 5 and 6.
		if (shape === "best") b.line(skin, [p(-6.4, 0, 2.2, 4), p(-5.4, 5, 2.2, 4), p(-5, 10, 2, 4)]);
		else b.line(skin, [p(6, -5, 2, 4), p(shape === "paper" ? 11 : 3, shape === "paper" ? -1 : -3, 1.8, 7)]);
		b.line(satin("#4a78b4"), [p(-4, -11, 2.6, 3), p(4, -11, 2.6, 3)]);
	};

export const bulb: Sign = (b) => {
	b.ball(glass("#ffe07a"), 0, 3, 8);
	b.turned(metal("#98a3b0"), [p(-10, 2.4), p(-9.6, 3.4), p(-4.4, 3.6)]);
	b.line(spark, [p(-2.4, 2, 0.7, 8.4), p(-1, 0, 0.7, 8.6), p(1, 2, 0.7, 8.6), p(2.4, 0, 0.7, 8.4)]);
};

export const rays: Sign = (b) => {
	for (const turn of [-60, -30, 0, 30, 60]) b.place({ turn, y: 3 }).line(spark, [p(0, 10.4, 0.9), p(0, 12.6, 0.9)]);
};

export const lips: Sign = (b) => {
	b.line(red, [p(-9, 0, 0.6), p(-3.4, 3.4, 2.3), p(0, 2, 2), p(3.4, 3.4, 2.3), p(9, 0, 0.6)], { group: 4 });
	b.line(red, [p(-8.4, -1, 0.6), p(0, -4, 3), p(8.4, -1, 0.6)], { group: 4 });
	b.line(cloth("#8a2f48"), [p(-7, -0.2, 0.7, 4), p(0, -0.8, 0.8, 4), p(7, -0.2, 0.7, 4)]);
};

export const lifeRing: Sign = (b) => {
	for (let i = 0; i < 8; i++) {
		// Neighbouring arcs share an end point, so the ring has no gaps: arc 0 takes sixteenths 0,
		// 1 and 2, arc 1 takes 2, 3 and 4, and arc 7 ends on 16, back at the start.
		const arc = [0, 1, 2].map((k) => ((i * 2 + k) / 16) * 2 * Math.PI);
		b.line(
			i % 2 ? linen : red,
			arc.map((a) => [Math.sin(a) * 8, Math.cos(a) * 8, 3.4] as const),
			{ group: 30 },
		);
	}
};

export const die =
	(turn: number): Sign =>
	(b) => {
		const d = b.place({ nod: 26, swing: 30 + turn, turn: turn / 2, size: 1.2 });
		d.box(satin("#fbf4e6"), 13, 13, 13);
		// The box is 13 across, so its faces lie at 6.5, and pips centred at 6.6 and thinned to
		// 0.6 show just above them.
		for (const k of [-1, 1]) {
			for (const [x, y] of [p(-3.6, 3.6), p(3.6, -3.6), p(3.6, 3.6), p(-3.6, -3.6), p(0, 0)])
				d.ball(line, x, y, 1.25, { z: k * 6.6, rz: 0.6 });
			for (const [z, y] of [p(-3, -3), p(3, 3)]) d.ball(line, k * 6.6, y, 0.6, { ry: 1.25, rz: 1.25, z });
		}
		d.ball(red, 0, 6.6, 2, { ry: 0.6 });
	};

export const scribble: Sign = s.swirl(cloth("#4a4456"), 1.7, 12);

export const check: Sign = (b) => b.line(satin("#5fae4e"), [p(-9, 0, 2.4), p(-3, -6.6, 2.7), p(9.4, 8, 2.2)]);

export const steam: Sign = (b) => {
	for (const [x, y, r] of [p(0, 0, 2.6), p(3, 1.4, 2.2), p(2.4, -1.6, 1.8)])
		b.ball(linen, x, y, r, { group: 5, z: 12 });
};

export const waiting =
	(dots: number): Sign =>
	(b) => {
		// Places are fixed from the left at -7.4, 0 and 7.4, so a higher count adds a dot without
		// moving the others. A fourth would land at 14.8, outside the square; zero draws nothing.
		for (let i = 0; i < dots; i++) b.ball(line, -7.4 + i * 7.4, 0, 2.3);
	};
