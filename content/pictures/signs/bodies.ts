// Creatures, faces and limbs.

import type { Material } from "../../drawing/materials";
import { p } from "../drawing/point";
import { bone, cloth, dark, glass, gold, linen, pale, satin, skin } from "../drawing/stuffs";
import type { Sign } from "./sign";

export const skull: Sign = (b) => {
	b.ball(bone, 0, 2, 7.4, { ry: 6.8, group: 1 });
	b.line(bone, [p(-2.4, -5.4, 2.4, 2), p(2.4, -5.4, 2.4, 2)], { group: 1 });
	// The sockets are set far forward, or they would sink into the round head, whose radius is
	// 7.4.
	for (const k of [-1, 1]) b.ball(dark, k * 3, 0.8, 2, { ry: 2.3, z: 7 });
	b.line(dark, [p(-2, -5.6, 0.5, 6), p(2, -5.6, 0.5, 6)]);
};

/**
 * Takes a material and gives back a sign, so it has to be called even when the default will do.
 * Skull, owl and bird are signs themselves.
 */
export const eye =
	(m: Material = glass("#4384d6")): Sign =>
	(b) => {
		b.plate(
			satin("#fbf4e6"),
			[p(-9.4, 0), p(-5, 4.6), p(0, 6), p(5, 4.6), p(9.4, 0), p(5, -4.6), p(0, -6), p(-5, -4.6)],
			{ bevel: 0.3, high: 1 },
		);
		b.ball(m, 0, 0, 3.9, { z: 0.6, rz: 2 });
		// The pupil is set further forward than the iris, which bulges and would otherwise swallow
		// it.
		b.ball(dark, 0, 0, 1.8, { z: 2 });
	};

export const hand =
	(m: Material = skin): Sign =>
	(b) => {
		// The pairs are the finger's place and the height of its tip. Tips spread a tenth wider
		// than the roots, and adding x gives every finger a group number of its own, from 5.4 to
		// 14.6.
		for (const [x, top] of [p(-4.6, 4), p(-1.6, 7.4), p(1.6, 7.6), p(4.6, 5)])
			b.line(m, [p(x, -1, 1.6), p(x * 1.1, top, 1.4)], { group: 10 + x });
		b.line(m, [p(5, -4, 1.6, 1), p(8.4, -0.6, 1.4, 1)]);
		// The palm reaches up to y = 0 and so covers the roots of the fingers at -1.
		b.line(m, [p(-2.4, -4, 4, 1), p(2.4, -4, 4, 1)], { flat: 0.5 });
	};

export const wings =
	(m: Material = linen): Sign =>
	(b) => {
		// Four feathers a side, from the top down, each one step further back than the one above.
		// The middle point lies 0.6 above the straight line to the tip, which gives the feather
		// its bend.
		for (const k of [-1, 1])
			for (const [i, [x, y]] of [p(9.6, 6.4), p(9.8, 2.4), p(8, -1.6), p(5.4, -4.4)].entries())
				b.line(
					m,
					[p(k * 1.6, -1 + i * 0.3, 1.2, 3 - i), p(k * (x * 0.6), y * 0.6 + 0.6, 1.8, 3 - i), p(k * x, y, 0.4, 3 - i)],
					{ flat: 0.5 },
				);
	};

export const boot =
	(m: Material = satin("#b9763f")): Sign =>
	(b) => {
		b.line(m, [p(-2, 6.4, 3), p(-2, -2.4, 2.9)], { group: 1 });
		b.line(m, [p(-1.6, -4, 2.9), p(4.4, -5, 2.6)], { group: 1 });
		b.line(dark, [p(-4, -8, 0.9), p(6.4, -8, 0.9)]);
		b.line(gold, [p(-4, 6.4, 1.2, 1.6), p(0.4, 6.4, 1.2, 1.6)]);
	};

export const footwing: Sign = (b) => {
	// Three feathers on the left only, to be combined with a foot. They start at a depth of 8 and
	// go back by 1.6 each.
	for (const [i, [x, y]] of [p(-10, 9), p(-10.4, 4.4), p(-8.4, 0)].entries())
		b.line(
			linen,
			[p(-1.4, 1.4 - i, 1.2, 8 - i * 1.6), p(x * 0.6, y * 0.8, 1.9, 8 - i * 1.6), p(x, y, 0.4, 8 - i * 1.6)],
			{ flat: 0.4 },
		);
};

export const face =
	(m: Material, ...features: Sign[]): Sign =>
	(b) => {
		b.ball(m, 0, 0, 8.4);
		// Features are drawn on a bench 9 in front, beyond the head's radius of 8.4, so they can
		// be designed as if the face were flat.
		for (const feature of features) feature(b.place({ z: 9 }));
	};

export const owl: Sign = (b) => {
	const m = cloth("#a8703f");
	b.ball(m, 0, -1, 8, { ry: 7.6, group: 1 });
	for (const k of [-1, 1]) {
		b.line(m, [p(k * 4, 4, 2.4), p(k * 7.4, 9, 0.3)], { group: 1 });
		b.ball(pale, k * 3.4, 1, 3.2, { z: 6.4, rz: 1 });
		// The pupils sit a little closer together than the pale discs, 3 against 3.4, so the owl
		// looks straight ahead.
		b.ball(dark, k * 3, 1, 1.4, { z: 8 });
	}
	b.line(gold, [p(0, -1, 1.2, 8), p(0, -4, 0.3, 8)]);
};

export const bird: Sign = (b) => {
	const m = cloth("#8a5a3c");
	// One line runs from wing tip to wing tip through the body; its points must stay mirrored
	// around x = 0.
	b.line(m, [p(-9.6, 5, 0.4), p(-5, 6.4, 1.9), p(0, 0.6, 2.4), p(5, 6.4, 1.9), p(9.6, 5, 0.4)], {
		flat: 0.6,
		group: 1,
	});
	b.line(m, [p(0, 2, 2.4, 1), p(0, -4, 1.6, 1), p(0, -8.6, 0.8, 1)], { group: 2 });
	b.ball(linen, 0, 3.4, 1.7, { z: 3 });
};
