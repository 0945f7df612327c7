// Coins, carts, traps and other things.

import type { Material } from "../../drawing/materials";
import { polygon, round, star } from "../drawing/bench";
import { p } from "../drawing/point";
import {
	cloth,
	copper,
	dark,
	glass,
	gold,
	holy,
	ink,
	iron,
	leaf,
	leather,
	linen,
	pale,
	parchment,
	satin,
	wood,
} from "../drawing/stuffs";
import { HEART } from "../items/shapes";
import { boot } from "./bodies";
import { ringOf } from "./powers";
import type { Sign } from "./sign";

export const coin: Sign = (b) => {
	// Three layers of the same gold are told apart by size and depth: 8, 5.6 and 4 across the
	// outlines, with z rising from the default to 1.4 and 2. A smaller layer needs the higher z,
	// or the larger one would cover it.
	b.plate(gold, round(8), { bevel: 0.2, high: 1.2 });
	b.plate(gold, round(5.6), { bevel: 0.1, high: 0.3, z: 1.4, lift: -0.14 });
	b.plate(gold, polygon(4, 4), { cut: true, bevel: 0.9, z: 2 });
};

export const bag: Sign = (b) => {
	b.turned(cloth("#a8703f"), [p(-8.4, 0), p(-8, 5.4), p(-4.4, 7.8), p(0, 6.4), p(3, 3.2)]);
	b.turned(cloth("#a8703f"), [p(3, 3), p(5.4, 4.4), p(8, 5), p(7.8, 0)]);
	// The sack and its neck are two separate profiles that meet at 3. This band runs from 2 to 4
	// and, at 3.8, is wider than both are there, so it hides the join.
	b.turned(satin("#b8473f"), [p(2, 3.8), p(4, 3.8)]);
};

export const cart: Sign = (b) => {
	// Body and load are both drawn on this tilted bench, so they stay square to each other. The
	// wheels below are placed from b itself and don't take on the tilt.
	const s = b.place({ nod: 16, swing: 18, y: 1 });
	s.box(wood, 13, 6.4, 8);
	s.box(cloth("#c08a55"), 14, 1.4, 9, { y: 3.4 });
	b.line(wood, [p(6, 1, 0.8), p(10, 4, 0.8)]);
	// Wheel and hub get their centre in two ways: the wheel through a bench placed at x and -5,
	// the hub through its own coordinates. Moving a wheel means changing both.
	for (const x of [-4, 4]) {
		b.place({ x, y: -5, z: 6 }).plate(leather, round(3.7), { bevel: 0.25, high: 0.8 });
		b.ball(gold, x, -5, 1.2, { z: 7.4 });
	}
};

export const lens: Sign = (b) => {
	// The handle starts inside the rim: (2.6, -2.6) lies about 6.5 from the lens centre at (-2,
	// 2), and the rim reaches 6.8. A later start would leave a gap.
	b.line(wood, [p(2.6, -2.6, 1.3), p(8.4, -8.4, 1.7)]);
	// The centre (-2, 2) is written twice for each plate, in the outline and in `middle`, and the
	// two have to move together.
	b.plate(gold, round(6.8, 6.8, -2, 2), { bevel: 0.2, high: 0.8, middle: [-2, 2] });
	b.plate(glass("#bfe3ee"), round(5, 5, -2, 2), { bevel: 0.5, high: 1, z: 1, middle: [-2, 2] });
};

export const stall: Sign = (b) => {
	for (const x of [-7, 7]) b.line(wood, [p(x, -9, 0.9), p(x, 3, 0.9)]);
	b.place({ y: -5.4 }).box(wood, 15, 4, 4);
	// Five strips fan out downwards, since their tops are 3.4 apart and their lower ends 3.9: the
	// outermost runs from x 6.8 to 7.8. For i = -1 the remainder is -1, which also counts as true,
	// so the colours alternate on both sides of the middle.
	for (let i = -2; i <= 2; i++)
		b.line(i % 2 ? pale : satin("#d8453f"), [p(i * 3.4, 8, 1.8, 4), p(i * 3.9, 1.4, 1.9, 6)], { flat: 0.5 });
};

export const horseshoe: Sign = (b) => {
	b.line(
		iron,
		[p(-5, -8.4, 1.9), p(-7, -1, 2.1), p(-4.6, 5, 2.2), p(0, 7.4, 2.3), p(4.6, 5, 2.2), p(7, -1, 2.1), p(5, -8.4, 1.9)],
		{ flat: 0.6 },
	);
	for (const [x, y] of [p(-6.6, -3), p(-5.8, 2.4), p(5.8, 2.4), p(6.6, -3)]) b.ball(dark, x, y, 0.7, { z: 2 });
};

export const bell: Sign = (b) => {
	b.ball(copper, 0, -6.4, 2, { z: 2 });
	// The first number of each pair runs along the axis and the second is the distance from it, so
	// the wide mouth is at -5.6 and the final 0 closes the top.
	b.turned(gold, [p(-5.6, 7.4), p(-4, 6.2), p(0, 4.8), p(4, 4), p(6.4, 2), p(6.8, 0)]);
	b.turned(satin("#b8473f"), [p(-3.4, 6.4), p(-2, 5.9)]);
};

export const bottle =
	(m: Material): Sign =>
	(b) => {
		b.turned(m, [p(-9, 0), p(-8.8, 4.4), p(-6.6, 6.4), p(-3, 6.8), p(0, 5), p(2.4, 2.2)]);
		// Each profile begins a little before the last one ends, 2 against 2.4 and 5.4 against
		// 5.7, so that no gap opens between the materials.
		b.turned(linen, [p(2, 2.4), p(5, 2.4), p(5.6, 3), p(5.7, 0)]);
		b.turned(wood, [p(5.4, 1.9), p(8.4, 2), p(8.5, 0)]);
	};

export const book =
	(m: Material): Sign =>
	(b) => {
		// One half is described and k mirrors it. The cover reaches 9.6 from the spine and the
		// page 8.4, which leaves a border of 1.2 at the outer edge.
		for (const k of [-1, 1]) {
			b.plate(m, [p(0, 6), p(k * 9.6, 7.4), p(k * 9.6, -6), p(0, -7.6)], {
				bevel: 0.1,
				high: 0.3,
				middle: [k * 4.8, 0],
			});
			b.plate(parchment, [p(0, 6), p(k * 8.4, 7.6), p(k * 8.4, -4.6), p(0, -6)], {
				bevel: 0.4,
				high: 1.2,
				z: 0.6,
				middle: [k * 4.4, 1],
			});
			for (const y of [3, 0.4]) b.line(cloth("#b08a5c"), [p(k * 2.4, y, 0.45, 2), p(k * 6.4, y + 0.8, 0.45, 2)]);
		}
	};

export const trap =
	(lid: Material): Sign =>
	(b) => {
		b.plate(iron, star(10, 10.4, 7.6), { cut: true, bevel: 0.4, high: 1.2 });
		// At 6.6 the lid stays inside the 7.6 of the star's inner corners, so iron shows all round
		// it.
		b.plate(lid, round(6.6), { bevel: 0.25, high: 1, z: 1.6 });
	};

export const target: Sign = (b) => {
	// The index sets both colour and depth: red 9 at z 0, pale 6.4 at 0.8, red 3.8 at 1.6. The
	// radii must keep shrinking, or a nearer disc would cover the one behind it.
	for (const [i, r] of [9, 6.4, 3.8].entries())
		b.plate(i % 2 ? pale : satin("#d8453f"), round(r), { bevel: 0.1, high: 0.3, z: i * 0.8 });
	b.ball(gold, 0, 0, 1.6, { z: 2 });
};

/** Somebody's boot sinks into it. */
export const mire: Sign = (b) => {
	// `boot()` gives a sign, which is then drawn on a smaller, tilted bench. Its z of -9 puts it
	// behind the mud plates, so they can cover its lower part.
	boot()(b.place({ x: -0.6, y: 3.8, z: -9, size: 0.84, turn: -10 }));
	b.plate(satin("#6f5038"), round(10, 5, 0, -4.4), { bevel: 0.12, high: 0.4, middle: [0, -4.4] });
	b.plate(satin("#a07a4c"), round(8.6, 3.8, 0, -4.4), { bevel: 0.2, high: 0.4, z: 0.5, middle: [0, -4.4] });
	b.line(ink("#d8b47c"), [p(-5, -4.4, 0.4, 1.4), p(-1, -6.4, 0.6, 1.4), p(4, -6, 0.4, 1.4)]);
	b.ball(glass("#c9a468"), 5.4, -0.6, 1.7, { z: 3 });
};

export const web: Sign = (b) => {
	// Each thread runs right through the centre from -10 to 10, so three turns give six spokes.
	for (const turn of [0, 60, 120]) b.place({ turn }).line(linen, [p(0, -10, 0.75), p(0, 10, 0.75)], { group: 1 });
	// Seven points make a hexagon, because the last one, at a full turn, repeats the first and
	// closes it. The angles start straight up and step by 60 degrees, which puts the corners on
	// the spokes.
	for (const r of [4.4, 8.6])
		b.line(
			linen,
			Array.from(
				{ length: 7 },
				(_, i) => [Math.sin((i * Math.PI) / 3) * r, Math.cos((i * Math.PI) / 3) * r, 0.75] as const,
			),
			{ group: 1 },
		);
};

export const weight: Sign = (b) => {
	b.line(iron, [p(-2.6, 4.4, 1), p(-2.6, 7.4, 1), p(2.6, 7.4, 1), p(2.6, 4.4, 1)]);
	b.plate(iron, [p(-5, 5), p(5, 5), p(8.6, -8), p(-8.6, -8)], { bevel: 0.3, high: 2, middle: [0, -2.6] });
};

export const moon =
	(m: Material = holy): Sign =>
	(b) =>
		b.line(m, [p(3.6, 8.4, 0.3), p(-1.4, 7, 2), p(-4.6, 1.4, 3.2), p(-2.6, -4.4, 2.7), p(4.6, -7.4, 0.3)], {
			flat: 0.7,
		});

export const clover: Sign = (b) => {
	b.line(leaf, [p(0, 0, 0.8, -2), p(2, -9, 0.8, -2)]);
	// The heart is shrunk to 0.46 and moved up by 4.6 before the turn, so all four leaves swing
	// round the top of the stem. `middle` carries the same 4.6.
	for (const turn of [45, 135, 225, 315])
		b.place({ turn, y: 1 }).plate(
			leaf,
			HEART.map(([x, y]) => [x * 0.46, y * 0.46 + 4.6]),
			{ bevel: 0.5, high: 1.2, middle: [0, 4.6] },
		);
};

export const leafSign: Sign = (b) =>
	b.line(leaf, [p(-7, -7, 0.5), p(-2, -2, 4), p(3, 3, 3.6), p(8, 8, 0.2)], { flat: 0.4 });

export const mark =
	(m: Material = satin("#e0525a")): Sign =>
	(b) => {
		// The stroke stays in one quarter, bending towards the centre on its way from (2, 9) to
		// (9, 2). Four quarter turns therefore leave the middle open, with neighbouring tips 4
		// apart.
		for (const turn of [0, 90, 180, 270])
			b.place({ turn }).line(m, [p(2, 9, 1.2), p(2.4, 4.4, 1.5), p(4.4, 2.4, 1.5), p(9, 2, 1.2)]);
	};

export const weddingRing =
	(stoneOf: Material): Sign =>
	(b) => {
		// The ring is drawn 3 lower to make room for the heart, whose outline and `middle` are
		// both raised by 5.
		ringOf(gold, 5.6, 1.5)(b.place({ y: -3 }));
		b.plate(
			stoneOf,
			HEART.map(([x, y]) => [x * 0.5, y * 0.5 + 5]),
			{ bevel: 0.5, high: 2, z: 2, middle: [0, 5] },
		);
	};
