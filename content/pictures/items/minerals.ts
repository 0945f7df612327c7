// What the ground gives, and what smiths make of it.

import { type Bench, polygon, round, type Spot, star } from "../drawing/bench";
import { p } from "../drawing/point";
import { cloth, dark, glass, metal, pale, satin, stone } from "../drawing/stuffs";
import { HEART } from "./shapes";
import type { Design } from "./whim";

/**
 * Shared by gem, crystal and the stone in the key, so a change of colour here reaches all three.
 */
const GEMS = [
	"#d8453f",
	"#4384d6",
	"#3fa872",
	"#8d5cc0",
	"#efb03e",
	"#58cfc0",
	"#ee92a8",
	"#dfe6ea",
	"#6a6478",
	"#e8732c",
];

const ore: Design = (b, w) => {
	const rock = w.chance() < 0.5 ? stone : cloth("#8a7468");
	const vein = metal(w.colour(["#c97b4a", "#e0ad45", "#98a3b0", "#8fc6d8", "#b4a8c8", "#d8453f"]));
	b.plate(rock, [p(-4, 7), p(3, 8.4), p(8.4, 4), p(9.4, -3), p(5, -7.6), p(-4, -7.6), p(-9.4, -3), p(-8, 3)], {
		cut: true,
		bevel: 0.5,
		high: 3,
	});
	// Each lump of vein asks for its own turn, so the four do not look stamped. They start at
	// depth 3, the height of the rock, and middle is moved along with the outline.
	for (const [x, y, r] of [p(-3.4, 2.4, 2.4), p(3.4, -1, 2.8), p(-3, -4.4, 1.7), p(3.8, 4.6, 1.4)])
		b.plate(
			vein,
			polygon(5, r, w.between(0, 60)).map(([px, py]) => [px + x, py + y]),
			{ z: 3, high: 1.2, cut: true, middle: [x, y] },
		);
};

const ingot: Design = (b, w) => {
	const m = metal(w.colour(["#98a3b0", "#c3cfdc", "#e0ad45", "#c97b4a", "#8fc6d8", "#b4a8c8"]));
	const one = (s: Bench): void => {
		const bar = s.place({ nod: 34, swing: -32 });
		// The bar is built from four faces: top, front and both ends. Its top measures 12 by 4.8
		// and its base 14.8 by 8, which gives the sloping sides. Back and underside have no face,
		// so a very different nod or swing would show the gap.
		bar.face(m, [p(-6, 2.4, -2.4), p(6, 2.4, -2.4), p(6, 2.4, 2.4), p(-6, 2.4, 2.4)], { group: 5, lift: 0.1 });
		bar.face(m, [p(-6, 2.4, 2.4), p(6, 2.4, 2.4), p(7.4, -2.4, 4), p(-7.4, -2.4, 4)], { group: 5 });
		bar.face(m, [p(-6, 2.4, 2.4), p(-6, 2.4, -2.4), p(-7.4, -2.4, -4), p(-7.4, -2.4, 4)], { group: 5 });
		bar.face(m, [p(6, 2.4, 2.4), p(6, 2.4, -2.4), p(7.4, -2.4, -4), p(7.4, -2.4, 4)], { group: 5 });
	};
	one(b.place({ size: 1.2, y: w.chance() < 0.5 ? 0 : -0.4 }));
};

const CUTS: Record<string, Spot[]> = {
	round: polygon(8, 9, 22.5),
	oval: polygon(8, 9, 22.5).map(([x, y]) => [x * 0.78, y * 1.08]),
	square: [p(-5, 8), p(5, 8), p(8, 5), p(8, -5), p(5, -8), p(-5, -8), p(-8, -5), p(-8, 5)],
	drop: [p(0, 10), p(4.4, 4), p(7, -2), p(4.4, -7.6), p(0, -9.4), p(-4.4, -7.6), p(-7, -2), p(-4.4, 4)],
	brilliant: [p(-6, 7), p(6, 7), p(10, 2.6), p(0, -9.6), p(-10, 2.6)],
	hexagon: polygon(6, 9.6),
};

const gem: Design = (b, w) => {
	const m = satin(w.colour(GEMS));
	// Picks the name of the cut rather than its outline, because middle depends on it. The
	// brilliant is widest at 2.6, well above its centre, so its facets meet at 1.6 instead of 0.
	const cut = w.pick(Object.keys(CUTS));
	b.plate(m, CUTS[cut], {
		cut: true,
		bevel: 0.45,
		high: 3,
		slope: 1.3,
		middle: cut === "brilliant" ? [0, 1.6] : [0, 0],
	});
	// The fourth number is depth: 3.1 lies just over the stone's height of 3, so the glint is not
	// buried.
	b.line(pale, [p(-3.6, 3, 0.55, 3.1), p(-2, 4.6, 0.55, 3.1)]);
};

const crystal: Design = (b, w) => {
	const m = glass(w.colour(GEMS));
	// Each shard is drawn upwards from its own foot, so x and y place the foot and turn leans the
	// shard about it. Its shoulders are at 0.62 of the height: a shard of 18 narrows from 11.16
	// upwards.
	const shard = (x: number, y: number, high: number, wide: number, turn: number, z: number): void => {
		const s = b.place({ x, y, turn, z });
		s.plate(m, [p(0, high), p(wide, high * 0.62), p(wide, 0), p(-wide, 0), p(-wide, high * 0.62)], {
			cut: true,
			bevel: 0.9,
			high: wide,
			middle: [-wide * 0.25, high * 0.45],
		});
	};
	shard(-3, -7, 12, 2.6, -24, 0);
	shard(3.4, -7, 11, 2.6, 26, 0);
	shard(0, -8, 18, 3.6, w.between(-4, 4), 4);
	// A bar across the feet joins the three shards into one cluster.
	b.line(w.chance() < 0.5 ? stone : m, [p(-6, -8, 1.9, 3), p(6, -8, 1.9, 3)]);
};

const powder: Design = (b, w) => {
	const dust = cloth(w.colour(["#f0dc9a", "#c8b8dc", "#9ad2e0", "#e9a0a0", "#8f8c98", "#b8d88a"]));
	// The pairs are height and radius: the heap spreads to 9.6 near its foot and closes to a point
	// at 2.4.
	b.turned(dust, [p(-8, 0), p(-7.6, 9.6), p(-5, 6.6), p(0, 2.8), p(2.4, 0)]);
	for (const [x, y, r] of [p(-5, 2, 3), p(5.4, 3.4, 2.6), p(0.4, 7.6, 3.4)])
		b.plate(
			pale,
			star(4, r, r * 0.3).map(([px, py]) => [px + x, py + y]),
			{ middle: [x, y], z: 3 },
		);
};

const pebble: Design = (b, w) => {
	const m = satin(w.colour(["#a39b94", "#8fa0b0", "#b08a6a", "#7a8a6a", "#a08ab0", "#d8c8a8"]));
	b.ball(m, 0, -0.6, 9, { ry: 6.8 });
	const rune = cloth(w.trim(["#fbf4e6", "#58cfc0", "#efb03e", "#4a4456"]));
	const r = w.pick([
		[p(-2, -2), p(0, 3), p(2, -2)],
		[p(-2, 3), p(2, 0), p(-2, -3)],
		[p(0, 3), p(0, -3), p(2.6, 0)],
		[p(-2.6, 0), p(2.6, 0), p(0, 3)],
	]);
	// A depth of 9.4 exceeds the pebble's radius of 9, so the strokes lie on its surface rather
	// than inside it.
	b.line(
		rune,
		r.map(([x, y]) => [x * 1.2, y - 0.4, 0.75, 9.4] as const),
	);
};

const coin: Design = (b, w) => {
	const m = metal(w.colour(["#e0ad45", "#c3cfdc", "#c97b4a"]));
	const stack = w.chance() < 0.35;
	if (stack)
		for (const [x, high, z] of [p(4.4, 2, 0), p(-4, 4, 4)])
			for (let i = 0; i < high; i++)
				b.place({ x: x + (i % 2) * 0.8, y: -6.6 + i * 2.9 - z * 0.3, z: z + i * 1.5, nod: 32 }).turned(m, [
					p(-1.1, 5.2),
					p(1, 5.2),
					p(1.1, 0),
				]);
	else {
		b.plate(m, round(9), { bevel: 0.2, high: 1.4 });
		b.plate(m, round(6.8), { bevel: 0.1, high: 0.4, z: 1.8, lift: -0.14 });
		b.plate(m, w.pick([star(5, 5, 2.3), polygon(4, 4.4), HEART.map(([x, y]) => [x * 0.45, y * 0.45])]), {
			cut: true,
			bevel: 0.9,
			z: 3,
		});
	}
};

const key: Design = (b, w) => {
	const m = metal(w.colour(["#e0ad45", "#98a3b0", "#c97b4a", "#8fc6d8", "#b8473f"]));
	// The key is drawn upright in this frame and leaned as a whole, so its parts can keep plain
	// coordinates.
	const s = b.place({ turn: 45 });
	s.line(m, [p(0, 2, 1.2), p(0, -12, 1.2)], { group: 1 });
	for (const y of [-11, -7.6]) s.line(m, [p(0, y, 1.2), p(3.8, y, 1.2)], { group: 1 });
	// Twelve steps of 0.5236 radians make a full turn, and the thirteenth point repeats the first
	// to close the ring. Centred at 7 with radius 4, the ring comes down to 3, where its thickness
	// meets the top of the shaft.
	s.line(
		m,
		Array.from({ length: 13 }, (_, i) => [Math.sin(i * 0.5236) * 4, 7 + Math.cos(i * 0.5236) * 4, 1.4] as const),
		{ group: 1 },
	);
	// Sits at the centre of the ring, so it has to move if the ring does.
	s.ball(glass(w.trim(GEMS)), 0, 7, 1.9);
};

const gear: Design = (b, w) => {
	const m = metal(w.colour(["#98a3b0", "#e0ad45", "#c97b4a"]));
	b.plate(
		m,
		Array.from({ length: 32 }, (_, i) => {
			const a = (i / 32) * 2 * Math.PI;
			// Of every four points two lie at 10 and two at 7.4, so 32 points give eight teeth.
			// The number of points has to stay a multiple of four, or one tooth would come out
			// uneven.
			const r = i % 4 < 2 ? 10 : 7.4;
			return [Math.sin(a) * r, Math.cos(a) * r];
		}),
		{ bevel: 0.25, high: 1.4 },
	);
	// The hole is a dark disc laid on the front, not an opening.
	b.plate(dark, round(2.9), { z: 3 });
};

const chain: Design = (b, w) => {
	const m = metal(w.colour(["#98a3b0", "#e0ad45", "#c97b4a"]));
	// The third number is used as a turn here, not as a thickness. The middle link, whose x is 0,
	// leans the other way and lies 2 nearer, so it crosses over both neighbours.
	for (const [x, y, t] of [p(-5.4, 5, 45), p(0, 0, -45), p(5.4, -5, 45)])
		b.place({ x, y, turn: t, z: x ? 0 : 2 }).line(
			m,
			Array.from({ length: 13 }, (_, i) => [Math.sin(i * 0.5236) * 2.3, Math.cos(i * 0.5236) * 4, 1.15] as const),
		);
};

export const MINERALS = { ore, ingot, gem, crystal, powder, pebble, coin, key, gear, chain } satisfies Record<
	string,
	Design
>;
