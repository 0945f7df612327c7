// Small models that stand on the map of the world: trees, mountains, ships and a landmark for every town.

import { type Bench, round } from "../drawing/bench";
import { p } from "../drawing/point";
import { cloth, dark, gold, leaf, linen, satin, spark, stone, wood } from "../drawing/stuffs";

export type Model = (b: Bench) => void;

const wall = cloth("#f0e2c4");
const roofOf = (hex: string) => cloth(hex);

/**
 * The walls stand on y 0: a box 5 high around y 2.5. Both roof faces fall from the ridge at 9 to
 * 4.4, below the wall's top at 5, and reach past the walls, so no gap shows under the eaves.
 */
function house(b: Bench, x: number, z: number, roof: string, size = 1, walls = wall): void {
	const s = b.place({ x, z, size });
	s.box(walls, 7, 5, 6, { y: 2.5 });
	for (const k of [-1, 1])
		s.face(roofOf(roof), [
			[-4.4, 9, 0],
			[4.4, 9, 0],
			[4.4, 4.4, k * 4.2],
			[-4.4, 4.4, k * 4.2],
		]);
	// The door lies at z 3.1, just before the front wall at z 3, so the two don't share a plane.
	s.face(dark, [
		[-0.9, 3, 3.1],
		[0.9, 3, 3.1],
		[0.9, 0, 3.1],
		[-0.9, 0, 3.1],
	]);
}

/**
 * With a height of 11 and a radius of 2.6 the wall ends at 13, the roof starts inside it at 12.8
 * and its tip lies at 19.32. The tip stays above the roof's edge only while r * 3.2 is more than
 * 1.8.
 */
function tower(b: Bench, x: number, z: number, high: number, r: number, roof: string, walls = stone): void {
	const s = b.place({ x, z });
	s.turned(walls, [p(0, r), p(high, r * 0.92), p(high + 0.6, r * 1.2), p(high + 2, r * 1.2)]);
	s.turned(roofOf(roof), [p(high + 1.8, r * 1.5), p(high + r * 3.2, 0)]);
	s.line(dark, [p(0, high * 0.6, r * 0.16, r), p(0, high * 0.6 + 1.6, r * 0.16, r)]);
}

function ship(b: Bench, x: number, z: number, sail: string, size = 1): void {
	const s = b.place({ x, z, size });
	s.line(wood, [p(-6, 3, 0.4), p(-3, 1, 2), p(3, 1, 2), p(6.4, 3.4, 0.4)], { flat: 0.7 });
	s.line(wood, [p(0, 1, 0.5), p(0, 13, 0.4)]);
	// The sail needs a middle of its own: a plate is built around that point, and the default 0, 0
	// lies below this outline, which begins at y 4.
	s.plate(cloth(sail), [p(-4.6, 11.4), p(4.6, 11.4), p(3.8, 4), p(-3.8, 4)], {
		z: 1,
		middle: [0, 7],
		high: 2,
		bevel: 0.9,
	});
}

/**
 * The world map looks these up by the names in TOWNS, so the keys must match. Any string passes as
 * a key here, so the compiler won't report a town without a model.
 */
export const TOWN_MODELS: Record<string, Model> = {
	dovezave(b) {
		house(b, -15, 3, "#c9603f");
		house(b, 15, 2, "#4f7fb4");
		tower(b, -7, -6, 11, 2.6, "#c9483a");
		tower(b, 7, -6, 11, 2.6, "#c9483a");
		b.place({ z: -6 }).box(stone, 13, 8, 6, { y: 4 });
		tower(b, 0, -9, 18, 3.2, "#3f6aa8");
		house(b, -7, 8, "#c9743a", 0.9);
		house(b, 6, 9, "#c9603f", 0.9);
	},
	izlude(b) {
		house(b, -8, 0, "#4f7fb4", 0.9);
		house(b, 0, -3, "#5a9aa8", 0.9);
		tower(b, 8, -2, 11, 2, "#d8453f", linen);
		b.ball(spark, 8, 13, 1.2, { z: 1 });
	},
	geffen(b) {
		house(b, -11, 4, "#6a5aa8", 0.9);
		house(b, 11, 4, "#6a5aa8", 0.9);
		b.turned(stone, [p(0, 6.4), p(4, 5), p(16, 4), p(20, 4.4), p(21, 5.4), p(23, 5.4)]);
		b.turned(cloth("#5a4a9c"), [p(22.6, 6.4), p(33, 0)]);
		// At these heights the wall's radius stays below 4.6, so z 5 puts the lights before it.
		for (const [x, y] of [p(-1.6, 9), p(1.4, 14), p(-0.4, 19)]) b.ball(spark, x, y, 0.8, { z: 5 });
		b.ball(gold, 0, 33.4, 1.2);
	},
	morocc(b) {
		const sand = cloth("#e4bd78");
		house(b, -12, 3, "#c98f4c", 0.9, sand);
		b.box(sand, 14, 8, 8, { y: 4 });
		// The dome starts at 7.6, inside the box that ends at 8, so no gap opens between them.
		b.turned(satin("#4fa6a0"), [p(7.6, 5), p(10, 5.6), p(13, 3.6), p(15.4, 0.3)]);
		b.ball(gold, 0, 16, 0.9);
		for (const x of [-9, 9]) {
			b.place({ x }).turned(sand, [p(0, 1.6), p(13, 1.4)]);
			b.place({ x }).turned(satin("#4fa6a0"), [p(12.6, 2), p(14, 2), p(16.4, 0)]);
		}
		palm(b.place({ x: 15, z: 5 }));
	},
	payon(b) {
		const timber = cloth("#c98a5a");
		for (const [x, z, size] of [p(-10, 3, 0.8), p(11, 3, 0.8), p(0, -3, 1.2)]) {
			const s = b.place({ x, z, size });
			s.box(timber, 9, 5, 7, { y: 2.5 });
			// The upper storey begins at 7.5, hidden in this roof, which ends at 8.4. `deep`
			// flattens the round roof to suit walls 9 wide and 7 deep.
			s.turned(cloth("#8a4a44"), [p(4.6, 8.4), p(5.6, 7.6), p(8.4, 3.4)], { deep: 0.8 });
			s.box(timber, 5, 3, 4, { y: 9 });
			s.turned(cloth("#8a4a44"), [p(10, 5.6), p(11, 5), p(14.4, 0.2)], { deep: 0.8 });
		}
	},
	alberta(b) {
		house(b, -10, 2, "#c9743a");
		house(b, 0, -2, "#b8473f", 1.15);
		house(b, 9, 2, "#5a9a6a");
	},
	aldebaran(b) {
		house(b, -11, 4, "#5f8f6a");
		house(b, 11, 4, "#5f8f6a");
		b.box(linen, 8, 20, 7, { y: 10 });
		b.turned(cloth("#4f8f8a"), [p(20, 6.6), p(28, 0.2)]);
		// The clock is layered towards us: wall at z 3.5, gold disc up to 4.3, pale disc up to
		// 4.9, hands at 6.
		b.place({ y: 15, z: 3.8 }).plate(gold, round(3.4), { high: 0.5 });
		b.place({ y: 15, z: 4.6 }).plate(linen, round(2.5), { high: 0.3 });
		b.line(dark, [p(0, 17, 0.4, 6), p(0, 15, 0.4, 6), p(1.4, 15, 0.4, 6)]);
	},
	yuno(b) {
		// The rock hangs down to y -9 and closes at 1.2, which gives the columns a flat floor.
		b.turned(cloth("#b09a8a"), [p(-9, 0.4), p(-5, 5), p(0, 13), p(1, 13.4), p(1.2, 0)], { deep: 0.7 });
		for (const x of [-7.6, -2.6, 2.6, 7.6]) b.line(linen, [p(x, 1, 1, 4), p(x, 9, 1, 4)]);
		b.place({ y: 10, z: 2 }).box(linen, 19, 1.6, 7);
		b.plate(cloth("#d8b25a"), [p(-9.6, 11), p(9.6, 11), p(0, 16)], { z: 5, middle: [0, 12.4] });
	},
	xmas(b) {
		house(b, -9, 2, "#f6fbff", 1, cloth("#b8473f"));
		house(b, 9, 2, "#f6fbff", 1, cloth("#8a5a44"));
		fir(b.place({ size: 1.5, z: -1 }), "#3f7a5a");
		// These sit on the unscaled bench, while the fir has size 1.5: its tip at 13.6 comes to
		// 20.4, just under the spark.
		for (const [x, y] of [p(-2, 6), p(2.4, 9), p(0, 13), p(3.4, 5)]) b.ball(satin("#d8453f"), x, y, 0.9, { z: 5 });
		b.ball(spark, 0, 22.6, 1.6);
	},
};

export function tree(b: Bench, hex = "#6fae4a"): void {
	b.line(wood, [p(0, 0, 0.9), p(0, 4, 0.8)]);
	for (const [x, y, r] of [p(-2.2, 5, 2.6), p(2.2, 5, 2.6), p(0, 7.4, 3.2)]) b.ball(cloth(hex), x, y, r, { group: 1 });
}

export function fir(b: Bench, hex = "#4f8a5a"): void {
	b.line(wood, [p(0, 0, 0.7), p(0, 3, 0.7)]);
	// Each cone is 5 high and the next starts below its tip, at 5.4 under 7 and 8.6 under 10.4, so
	// the trunk stays hidden between them.
	for (const [y, r] of [p(2, 4), p(5.4, 3.2), p(8.6, 2.3)])
		b.turned(cloth(hex), [p(y, r), p(y + 5, 0.2)], { group: 1 });
}

export function palm(b: Bench): void {
	b.line(wood, [p(0, 0, 0.8), p(0.8, 4, 0.7), p(0.4, 8, 0.6)]);
	// The fronds fan out from 0.4, 8, where the trunk ends; move one and the other must follow.
	for (const turn of [-100, -55, -10, 40, 90])
		b.place({ x: 0.4, y: 8, turn }).line(leaf, [p(0, 0, 0.6), p(0.6, 3, 1.2), p(2, 5.4, 0.2)], { flat: 0.4 });
}

/**
 * `lean` shifts the peak and its cap sideways while the feet stay at -10 and 10. The cap lies at z
 * 4, before the slope, and reaches 15.2 to cover the peak at 15.
 */
export function mountain(b: Bench, hex: string, cap: string, lean = 0): void {
	b.plate(cloth(hex), [p(-10, 0), p(-6.4, 5), p(-4, 7), p(lean, 15), p(3.4, 8.4), p(6, 6), p(10, 0)], {
		middle: [lean + 0.8, 4],
		high: 5,
		bevel: 1,
		cut: true,
	});
	b.plate(
		cloth(cap),
		[p(lean - 2.5, 10.6), p(lean, 15.2), p(lean + 2.2, 10.8), p(lean + 0.8, 9.6), p(lean - 0.6, 11)],
		{
			middle: [lean + 0.2, 12],
			high: 1.6,
			z: 4,
			cut: true,
		},
	);
}

export const dune: Model = (b) => {
	b.plate(cloth("#ecc987"), [p(-8, 0), p(-3, 3.4), p(1, 3.8), p(8, 0)], { middle: [1, 1], high: 2, bevel: 1 });
};

export const brig: Model = (b) => ship(b, 0, 0, "#fbf2dc", 1.1);
export const cog: Model = (b) => ship(b, 0, 0, "#e8a08a", 0.9);

/** A compass rose. */
export const rose: Model = (b) => {
	b.plate(gold, round(9.4), { bevel: 0.12, high: 0.6 });
	b.plate(cloth("#f6e8c8"), round(8.2), { bevel: 0.1, high: 0.4, z: 0.6 });
	// The four long points get the higher z below, so they lie over the short ones between them.
	for (const [turn, long] of [
		p(45, 7.4),
		p(135, 7.4),
		p(225, 7.4),
		p(315, 7.4),
		p(0, 12.6),
		p(90, 12.6),
		p(180, 12.6),
		p(270, 12.6),
	]) {
		const s = b.place({ turn, z: long > 8 ? 3 : 1.4 });
		// Each half is a triangle, but a face takes four corners, so the centre is given twice. It
		// must not double the first corner: the face takes its normal from the first, second and
		// fourth, which may not lie on one line.
		s.face(cloth("#b8473f"), [p(0, long, 1), p(0, 0, 1), p(0, 0, 1), p(-2.2, 2.2, 0)]);
		s.face(cloth("#5a3a4a"), [p(0, long, 1), p(2.2, 2.2, 0), p(0, 0, 1), p(0, 0, 1)]);
	}
};
