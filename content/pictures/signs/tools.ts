// Weapons and tools, standing upright.

import type { Material } from "../../drawing/materials";
import { polygon, type Spot } from "../drawing/bench";
import { p } from "../drawing/point";
import { dark, glass, gold, iron, leather, linen, satin, steel, stone, wood } from "../drawing/stuffs";
import { arrow as flyingArrow } from "../items/weapons";
import type { Sign } from "./sign";

export const sword =
	(m: Material = steel, wide = 1.9): Sign =>
	(b) => {
		// `wide` holds from the guard up to y 5.4, and only then does the blade narrow to its
		// point. The guard below keeps its own size whatever `wide` is.
		b.line(m, [p(0, -2, wide), p(0, 5.4, wide), p(0, 10, 0.2)], { flat: 0.5 });
		b.line(gold, [p(-3.8, -3, 1.1), p(3.8, -3, 1.1)]);
		b.line(leather, [p(0, -4, 1.1), p(0, -7.4, 1.1)]);
		b.ball(gold, 0, -9, 1.5);
	};

export const dagger =
	(m: Material = steel): Sign =>
	(b) => {
		b.line(m, [p(0, 0, 1.9), p(0, 4, 1.8), p(0, 8.6, 0.2)], { flat: 0.5 });
		b.line(iron, [p(-2.8, -1, 1.1), p(2.8, -1, 1.1)]);
		b.line(leather, [p(0, -2, 1.3), p(0, -6.4, 1.3)]);
	};

export const spear =
	(m: Material = steel): Sign =>
	(b) => {
		b.line(wood, [p(0, -12, 0.9), p(0, 4, 0.9)]);
		// The head starts at 3 while the shaft runs on to 4, so the two overlap, and the ribbon at
		// 2.4 sits just under the joint.
		b.line(m, [p(0, 3, 1), p(0, 6, 2.2), p(0, 12, 0.2)], { flat: 0.5 });
		b.line(satin("#b8473f"), [p(-1.4, 2.4, 1.1, 1), p(1.4, 2.4, 1.1, 1)]);
	};

export const mace: Sign = (b) => {
	b.line(wood, [p(0, -10, 1.2), p(0, 2, 1.2)]);
	// The two side ribs curve out and back in: for x = 3 they pass 1.2, 3 and 0.9. The middle rib
	// has x = 0, which counts as false and so picks the depths 2, 3, 2 that bring it in front of
	// the others.
	for (const x of [-3, 3, 0])
		b.line(gold, [p(x * 0.4, 0.4, 0.8, x ? 0 : 2), p(x, 4.6, 1.7, x ? 0 : 3), p(x * 0.3, 9.4, 0.6, x ? 0 : 2)]);
};

export const axe: Sign = (b) => {
	b.line(wood, [p(-2, -10, 1.2), p(-2, 9, 1.2)]);
	// The blade's back edge at x -1 lies within the handle, which is centred on -2 with a
	// thickness of 1.2, so head and handle join.
	b.plate(steel, [p(-1, 6), p(3, 8.4), p(7.4, 9), p(8, 3), p(7, -2), p(3, -1), p(-1, 1)], {
		bevel: 0.4,
		high: 1.6,
		middle: [2, 3.6],
		z: 0.4,
	});
};

export const hammer =
	(m: Material = iron): Sign =>
	(b) => {
		b.line(wood, [p(0, -10, 1.3), p(0, 3, 1.3)]);
		// The head is 6.4 tall around y 5, so before the nod it spans 1.8 to 8.2 and swallows the
		// end of the handle at 3.
		b.place({ y: 5, nod: 12 }).box(m, 12, 6.4, 6);
	};

export const shield =
	(m: Material = satin("#4a78b4"), rim: Material = gold): Sign =>
	(b) => {
		// Both plates use this outline, the field at 0.76 of its size: (8, 7.4) becomes (6.08,
		// 5.624). Shrinking towards (0, 0) leaves a rim on every side because the outline
		// surrounds that point.
		const outline: Spot[] = [
			p(0, 9.4),
			p(8, 7.4),
			p(7.8, 0),
			p(4.6, -6),
			p(0, -9.6),
			p(-4.6, -6),
			p(-7.8, 0),
			p(-8, 7.4),
		];
		b.plate(rim, outline, { bevel: 0.15, high: 0.8 });
		b.plate(
			m,
			outline.map(([x, y]) => [x * 0.76, y * 0.76]),
			{ bevel: 0.4, high: 1.6, z: 0.9, slope: 0.6 },
		);
	};

export const arrow =
	(head: Material = steel, plume: Material = linen): Sign =>
	(b) =>
		flyingArrow(b.place({ size: 0.84 }), head, plume);

export const anvil: Sign = (b) => {
	b.plate(iron, [p(-9, 4), p(8, 4), p(8, 1), p(3, -1), p(3, -4), p(6, -7), p(-6, -7), p(-3, -4), p(-3, -1), p(-6, 1)], {
		bevel: 0.3,
		high: 2,
		middle: [0, 0],
	});
};

export const ingot =
	(m: Material): Sign =>
	(b) => {
		// Nod and swing turn the bar so that more than its front face shows.
		const s = b.place({ nod: 34, swing: -32 });
		s.box(m, 15, 5, 6.4);
	};

export const gem =
	(m: Material): Sign =>
	(b) =>
		b.plate(m, [p(-4.6, 6), p(4.6, 6), p(8.6, 1.6), p(0, -8.6), p(-8.6, 1.6)], {
			cut: true,
			bevel: 0.5,
			high: 3,
			middle: [0, 1],
		});

export const ore =
	(m: Material): Sign =>
	(b) => {
		b.plate(stone, polygon(7, 9), { cut: true, bevel: 0.5, high: 3 });
		// The third number of each point serves as the nugget's radius. `x * 20` gives -52, 60 and
		// -48, so the three five-sided shapes are turned differently. Each is built round (0, 0)
		// and then moved, and `middle` has to follow it.
		for (const [x, y, r] of [p(-2.6, 2.4, 2.4), p(3, -1, 2.8), p(-2.4, -4, 1.7)])
			b.plate(
				m,
				polygon(5, r, x * 20).map(([px, py]) => [px + x, py + y]),
				{ z: 3, high: 1, cut: true, middle: [x, y] },
			);
	};

export const wand: Sign = (b) => {
	b.line(wood, [p(0, -11, 1), p(0, 4, 1.1)]);
	b.ball(glass("#58cfc0"), 0, 6.6, 3.2);
	b.line(gold, [p(-1, 3.4, 1.2), p(1, 3.4, 1.2)]);
};

export const armour: Sign = (b) => {
	b.turned(steel, [p(-8, 6.4), p(-2, 5), p(4, 6.8), p(7, 3)], { deep: 0.6 });
	for (const k of [-1, 1]) b.ball(steel, k * 6.6, 4, 3.4, { ry: 3, z: 2 });
};
export const helm: Sign = (b) => {
	b.turned(steel, [p(-7, 7), p(0, 7.6), p(5, 5.6), p(8, 0)]);
	// z 6.4 brings the dark opening to the front of the helm; nearer the axis the steel would hide
	// it.
	b.ball(dark, 0, -5, 4.4, { ry: 3.6, rz: 2, z: 6.4 });
};
