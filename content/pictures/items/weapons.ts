// Weapons lie across the picture, their points to the upper right.

import { type Material, material } from "../../drawing/materials";
import { type Bench, polygon, round, type Spot, star } from "../drawing/bench";
import { p } from "../drawing/point";
import { bone, cloth, dark, glass, gold, iron, leather, linen, metal, parchment, satin, wood } from "../drawing/stuffs";
import type { Design, Whim } from "./whim";

/**
 * Draws weapons and what they shoot from lines, plates, balls and boxes. Long weapons are laid out
 * upright, grip at negative y and point at positive y, and a bench turned by 45 leans them over.
 * `BLADES`, `hilt` and `shaft` are shared parts: a design takes a blade and calls `hilt` with the
 * guard's height, or lays a `shaft` and mounts a head near its top. Where several parts must
 * match, the design asks the whim once and keeps the material in a constant; parts that ask
 * separately may differ.
 */
const GEMS = ["#d8453f", "#4384d6", "#5fae4e", "#8d5cc0", "#efb03e", "#58cfc0"];
const gem = (w: Whim): Material => glass(w.trim(GEMS));

/**
 * One point of a line: x, y and thickness. The lists run from the guard to the tip, where the
 * thickness drops close to 0.
 */
type Steps = (readonly [number, number, number])[];

/** Blades from the guard at y = `from` to their point. */
const BLADES: Record<string, (from: number, to: number, wide: number) => Steps> = {
	// Nearly even in width, then a short taper: from -3 to 14 at width 2 it still measures 1.9 at
	// y = 9.2 before it closes to 0.15.
	straight: (a, b, r) => [p(0, a, r), p(0, b - r * 2.4, r * 0.95), p(0, b, 0.15)],
	// Narrow at the root and widest 55% of the way up. The spear's call (5.5, 15, 2.2) gives 1.54
	// at the root and 2.53 at about y = 10.7.
	leaf: (a, b, r) => [p(0, a, r * 0.7), p(0, a + (b - a) * 0.55, r * 1.15), p(0, b, 0.15)],
	// Bows to the left by up to 1.1, then swings its tip right to 1.8.
	sabre: (a, b, r) => [
		p(0, a, r * 0.8),
		p(-1.1, a + (b - a) * 0.4, r),
		p(-0.8, a + (b - a) * 0.75, r),
		p(1.8, b, 0.15),
	],
	// Odd points lie at x = 0.9 and even ones at -0.7, so the blade snakes. The seventh is the
	// tip, which therefore ends left of centre.
	wavy: (a, b, r) =>
		[0, 1, 2, 3, 4, 5, 6].map((i) => [i % 2 ? 0.9 : -0.7, a + ((b - a) * i) / 6, i === 6 ? 0.15 : r * 0.85] as const),
	// Widens towards the tip: a width of 3 grows to 3.9, and the taper begins only 4.8 before the
	// end.
	broad: (a, b, r) => [p(0, a, r * 0.9), p(0, b - r * 1.6, r * 1.3), p(0, b, 0.3)],
};

/**
 * Hangs the whole handle from the guard's height `at`. With `at` = -4.4 and `long` = 5.6 the grip
 * runs from -5.4 to -10 and the pommel sits at -11.2. `wide` is half the guard's width, so the bar
 * reaches that far to each side.
 */
function hilt(b: Bench, w: Whim, at: number, wide: number, long: number): void {
	const guard = w.hilt();
	b.line(w.grip(), [p(0, at - 1, 1.15), p(0, at - long, 1.05)]);
	const form = w.form(["bar", "horns", "wings", "disc"]);
	if (form === "bar") b.line(guard, [p(-wide, at, 1.1), p(wide, at, 1.1)]);
	else if (form === "horns")
		b.line(guard, [p(-wide, at + 2.2, 0.7), p(-wide * 0.6, at, 1.2), p(wide * 0.6, at, 1.2), p(wide, at + 2.2, 0.7)]);
	else if (form === "wings")
		b.line(guard, [p(-wide, at - 1.8, 0.7), p(-wide * 0.5, at, 1.3), p(wide * 0.5, at, 1.3), p(wide, at - 1.8, 0.7)]);
	else b.ball(guard, 0, at, wide * 0.75, { ry: 1.3 });
	if (w.chance() < 0.4) b.ball(gem(w), 0, at, 1.5, { z: 1.5 });
	// The pommel is either a gem or the guard's own material. It asks for its gem apart from the
	// one on the guard, so the two can differ in colour.
	b.ball(w.chance() < 0.35 ? gem(w) : guard, 0, at - long - 1.2, 1.6);
}

const sword: Design = (b, w) => {
	const s = b.place({ turn: 45 });
	// Reads the names from `BLADES`, so a new blade shape reaches swords by itself; great swords,
	// daggers and katars list theirs by name.
	const shape = w.form(Object.keys(BLADES));
	s.line(w.blade(), BLADES[shape](-3, 14, w.between(1.7, 2.2)), { flat: 0.5 });
	hilt(s, w, -4.4, w.between(3.6, 4.8), 5.6);
};

const greatSword: Design = (b, w) => {
	const s = b.place({ turn: 45 });
	const shape = w.form(["straight", "leaf", "broad", "wavy"]);
	const blade = w.blade();
	s.line(blade, BLADES[shape](-3, 15, w.between(2.7, 3.2)), { flat: 0.45 });
	// A thin dark line at depth 1.5 marks a groove along the blade. It stops at 7, well below the
	// point at 15.
	s.line(metal("#7d879a"), [p(0, -2, 0.5, 1.5), p(0, 7, 0.5, 1.5)]);
	hilt(s, w, -4, w.between(4.8, 5.8), 6.6);
};

const dagger: Design = (b, w) => {
	// The dagger is laid out shorter and then enlarged by 1.15: its blade of 11 comes out about
	// 12.65 long.
	const s = b.place({ turn: 45, size: 1.15, y: -0.5, x: -0.5 });
	const shape = w.form(["straight", "leaf", "sabre", "wavy"]);
	s.line(w.blade(), BLADES[shape](-1, 10, w.between(1.7, 2.1)), { flat: 0.5 });
	hilt(s, w, -1.8, w.between(2.6, 3.4), 5);
};

const katar: Design = (b, w) => {
	const s = b.place({ turn: 45 });
	const frame = w.hilt();
	for (const side of [-1, 1]) s.line(frame, [p(side * 2.9, -11, 0.8), p(side * 2.9, -2, 0.95)]);
	s.line(w.grip(), [p(-2.6, -8, 1.05), p(2.6, -8, 1.05)]);
	s.line(w.grip(), [p(-2.6, -5, 1.05), p(2.6, -5, 1.05)]);
	const blade = w.blade();
	const three = w.chance() < 0.45;
	if (three)
		for (const side of [-1, 1])
			s.line(blade, [p(side * 2.6, -1, 1.3), p(side * 4.6, 5, 1.2), p(side * 5.6, 9, 0.15)], { flat: 0.5 });
	// With side blades present the middle one narrows from 3 to 1.9 to leave them room. The
	// frame's crossbar comes next and covers the roots of all of them.
	s.line(blade, BLADES[w.form(["straight", "leaf"])](-1.5, 14.5, three ? 1.9 : 3), { flat: 0.45 });
	s.line(frame, [p(-3.8, -1.6, 1.1), p(3.8, -1.6, 1.1)]);
};

/**
 * `from` is the butt end and `to` the top, where the caller mounts a head. The optional collar
 * sits on the butt and is 0.45 thicker than the shaft, or it would vanish inside the wood.
 */
function shaft(s: Bench, w: Whim, from: number, to: number, r = 1.05): void {
	s.line(w.pick([wood, cloth("#7a4a34"), cloth("#b98a54"), leather]), [p(0, from, r), p(0, to, r)]);
	if (w.chance() < 0.5) s.line(w.hilt(), [p(0, from + 0.4, r + 0.45), p(0, from + 1.6, r + 0.45)]);
}

/**
 * One axe head for a shaft at x = 0, with its root at 0.4 and its edge to the right. Users scale
 * it first and then move it up to the mounting height.
 */
const AXE: Spot[] = [p(0.4, 2.2), p(3.4, 3.4), p(6.6, 6.6), p(8, 1.4), p(7.4, -3), p(4.4, -6), p(3, -3), p(0.4, -2)];
const axe: Design = (b, w) => {
	const s = b.place({ turn: 45 });
	shaft(s, w, -14, 11);
	const head = w.blade();
	const k = w.between(0.88, 1);
	// With `k` = 0.9 the edge point (8, 1.4) lands at (7.2, 7.26). `middle` is given in the moved
	// coordinates, so it changes along with the 6.
	s.plate(
		head,
		AXE.map(([x, y]) => [x * k, y * k + 6]),
		{ bevel: 0.35, high: 1.6, middle: [3.6, 6], z: 0.3 },
	);
	if (w.chance() < 0.4) s.line(head, [p(-1, 6, 1.4), p(-4.6, 6, 0.3)]);
	s.line(w.hilt(), [p(0, 3.8, 1.5), p(0, 8.2, 1.5)], { group: 1 });
};

const greatAxe: Design = (b, w) => {
	const s = b.place({ turn: 45 });
	shaft(s, w, -14, 13, 1.2);
	const head = w.blade();
	// Multiplying x by `side` mirrors the head, and `middle` has to be mirrored with it.
	for (const side of [-1, 1])
		s.plate(
			head,
			AXE.map(([x, y]) => [x * side * 0.95, y * 0.95 + 6.4]),
			{ bevel: 0.35, high: 1.6, middle: [side * 3.6, 6.4], z: 0.3 },
		);
	s.ball(gem(w), 0, 6.4, 1.8, { z: 2 });
};

const mace: Design = (b, w) => {
	const s = b.place({ turn: 45 });
	shaft(s, w, -13, 6);
	const head = w.blade();
	const form = w.form(["ball", "flanged", "hammer", "star"]);
	if (form === "ball") {
		s.ball(head, 0, 8.4, 4.4);
		const studs = w.hilt();
		// `x || y > 9` picks out the studs on the rim, which stay at depth 0. Only the one at (0,
		// 8.4) is raised to 4; at 0 it would be buried in the ball of radius 4.4.
		for (const [x, y] of [p(-4.6, 8.4), p(4.6, 8.4), p(0, 13), p(0, 8.4)])
			s.ball(studs, x, y, 1.25, { z: x || y > 9 ? 0 : 4 });
	} else if (form === "flanged") {
		// The middle rib has x = 0, which the tests use to lift it to depth 2 and 3, in front of
		// the two side ribs.
		for (const x of [-3.2, 3.2, 0])
			s.line(head, [p(x * 0.4, 3.6, 0.8, x ? 0 : 2), p(x, 8, 1.7, x ? 0 : 3), p(x * 0.3, 13, 0.6, x ? 0 : 2)]);
	} else if (form === "hammer") {
		s.place({ y: 8, nod: 14 }).box(head, 11.5, 6.2, 6.2);
		// Uses the same placement as the hammer head but measures 7 against its 6.2, so the band
		// stands out all round.
		s.place({ y: 8, nod: 14 }).box(w.hilt(), 3, 7, 7);
	} else {
		s.plate(
			head,
			star(6, 6.2, 3.4).map(([x, y]) => [x, y + 8]),
			{ cut: true, bevel: 0.8, high: 3, middle: [0, 8] },
		);
		s.ball(gem(w), 0, 8, 1.6, { z: 3 });
	}
};

const staff: Design = (b, w) => {
	const s = b.place({ turn: 45 });
	const rod = w.pick([wood, cloth("#7a4a34"), cloth("#b98a54"), cloth("#e4d8bc"), cloth("#5a5478")]);
	s.line(rod, [p(0, -14, 0.95), p(0, 5, 1.15)]);
	const trim = w.hilt();
	const jewel = glass(w.colour(GEMS));
	const form = w.form(["crook", "claw", "ring", "moon", "star", "leaf"]);
	if (form === "crook") {
		s.line(rod, [p(0, 4, 1.2), p(-2.8, 8, 1.3), p(-1.4, 12.4, 1.3), p(2.8, 12, 1.2), p(3.4, 8.6, 0.9)]);
		s.ball(jewel, 0.6, 8.4, 2.2);
	} else if (form === "claw") {
		for (const x of [-1, 1]) s.line(trim, [p(0, 4, 1.3), p(x * 3.6, 6.6, 1.1), p(x * 3.4, 11, 0.5)]);
		s.ball(jewel, 0, 9, 3.2, { z: 1 });
	} else if (form === "ring") {
		// Thirteen points, 30 degrees apart, so the last meets the first and closes the ring. It
		// starts at (0, 5), the rod's very end.
		s.line(
			trim,
			Array.from(
				{ length: 13 },
				(_, i) => [Math.sin((i * Math.PI) / 6) * 4, 9 - Math.cos((i * Math.PI) / 6) * 4, 1] as const,
			),
		);
		s.ball(jewel, 0, 9, 2);
	} else if (form === "moon") {
		s.line(trim, [p(4.2, 12, 0.3), p(1, 12.4, 1.2), p(-2.4, 9.4, 1.9), p(-0.6, 5.4, 1.5), p(3.4, 5.2, 0.3)], {
			flat: 0.6,
		});
		s.ball(jewel, 1.8, 8.8, 1.7, { z: 1 });
	} else if (form === "star") {
		s.plate(
			trim,
			star(5, 5.4, 2.5).map(([x, y]) => [x, y + 8.6]),
			{ cut: true, bevel: 1, high: 2, middle: [0, 8.6] },
		);
	} else {
		s.ball(jewel, 0, 10.4, 2.4, { ry: 3.2 });
		for (const x of [-1, 1])
			s.line(cloth("#6aa84a"), [p(0, 4.6, 0.6, 2), p(x * 3.4, 6.4, 1.7, 2), p(x * 5, 10, 0.2, 2)], { flat: 0.5 });
	}
};

const bow: Design = (b, w) => {
	const s = b.place({ turn: 45, x: -1.6, y: -1.6 });
	const limb = w.pick([wood, cloth("#7a4a34"), cloth("#b98a54"), w.blade(), cloth("#5f7a48")]);
	const bend = w.between(5.5, 7.5);
	const curve = w.chance() < 0.5;
	// Builds one limb, with `k` as its side. For `k` = 1 and `bend` = 6 it runs level from 0 to
	// 0.5, so both halves join smoothly under the grip, then drops through (6, -1.68) and (10,
	// -4.5) to (12, -6.6). A curved bow adds a point that flicks back up to -4.8.
	const half = (k: number): Steps => [
		p(0, 0, 1.5),
		p(0.5 * k, 0, 1.5),
		p(k * 6, -bend * 0.28, 1.35),
		p(k * 10, -bend * 0.75, 1.1),
		p(k * 12, -bend - 0.6, 0.8),
		...(curve ? [[k * 13, -bend + 1.2, 0.6] as const] : []),
	];
	const up = s.place({ y: 5.5 });
	// The string hangs from the same `bend` as the limbs, so it meets their ends at x = 12 and -12
	// however deep the bow is. Depth -1 puts it behind them.
	up.line(linen, [p(-12, -bend - 0.4, 0.55, -1), p(12, -bend - 0.4, 0.55, -1)]);
	for (const k of [-1, 1]) up.line(limb, half(k), { group: 2 });
	up.line(w.grip(), [p(-1.6, 0, 1.8), p(1.6, 0, 1.8)]);
	if (w.chance() < 0.4) for (const k of [-1, 1]) up.ball(gem(w), k * 5.6, -1.2, 1.3, { z: 1.4 });
};

const spear: Design = (b, w) => {
	const s = b.place({ turn: 45 });
	shaft(s, w, -15, 9, 0.95);
	const head = w.blade();
	const form = w.form(["leaf", "trident", "halberd", "lance", "hook"]);
	if (form === "trident") {
		s.line(head, [p(0, 5, 1.2), p(0, 14.5, 0.2)], { flat: 0.5 });
		for (const x of [-1, 1]) s.line(head, [p(0, 6.4, 0.9), p(x * 3.4, 7.6, 1), p(x * 3.8, 13, 0.2)]);
	} else if (form === "lance") s.line(head, [p(0, -3, 3.1), p(0, 4, 2.2), p(0, 14.6, 0.2)]);
	else {
		// Leaf, halberd and hook all start from this leaf point; the latter two add an axe head or
		// a pair of hooks beneath it.
		s.line(head, BLADES.leaf(5.5, 15, 2.2), { flat: 0.5 });
		if (form === "halberd")
			s.plate(
				head,
				AXE.map(([x, y]) => [x * 0.62, y * 0.62 + 4.4]),
				{ bevel: 0.4, high: 1.2, middle: [2.4, 4.4] },
			);
		if (form === "hook")
			for (const x of [-1, 1]) s.line(head, [p(0, 4.6, 1), p(x * 3.4, 5.4, 0.9), p(x * 4.4, 8, 0.2)]);
	}
	if (w.chance() < 0.5) s.line(cloth(w.colour()), [p(0, 4, 1.5), p(1.4, 2, 1.2), p(3, 0, 0.6)], { flat: 0.6 });
	else s.line(w.hilt(), [p(0, 4, 1.5), p(0, 5.4, 1.5)]);
};

const book: Design = (b, w) => {
	const s = b.place({ turn: 12, nod: 18, swing: 24 });
	const cover = satin(w.colour());
	s.box(cover, 13, 16.4, 1.4, { z: 2.6, lift: 0.12, group: 1 });
	s.box(cover, 13, 16.4, 1.4, { z: -2.6, group: 1 });
	s.box(parchment, 12, 16, 4, { x: 0.6, group: 1 });
	s.box(cover, 1.4, 16.4, 5.6, { x: -6.2, group: 1 });
	const clasp = w.hilt();
	// The front cover is 1.4 thick around depth 2.6, so its face lies at 3.3. Signs start at 3.4,
	// just clear of it; a thicker cover would need this raised.
	const sign = s.place({ z: 3.4 });
	const form = w.form(["star", "round", "cross", "gem", "band"]);
	if (form === "star") sign.plate(clasp, star(5, 4.2, 1.9), { cut: true, bevel: 1, high: 1 });
	else if (form === "round") sign.plate(clasp, round(3.4), { high: 1 });
	else if (form === "cross") {
		sign.line(clasp, [p(0, -4.4, 0.9), p(0, 4.4, 0.9)], { group: 3 });
		sign.line(clasp, [p(-2.8, 1.4, 0.9), p(2.8, 1.4, 0.9)], { group: 3 });
	} else if (form === "gem") sign.plate(gem(w), polygon(4, 4), { cut: true, high: 1.4 });
	else for (const y of [-4.6, 4.6]) sign.box(clasp, 13.2, 1.8, 0.8, { y });
};

const lute: Design = (b, w) => {
	const s = b.place({ turn: 45 });
	const body = satin(w.colour(["#c9843f", "#a8562f", "#d6a050", "#8a4a34", "#5f7a8c"]));
	s.line(w.grip(), [p(0, 0, 1.3, 1), p(0, 11, 1.2, 1)]);
	s.place({ y: 12.4 }).box(leather, 3.6, 3.4, 2);
	const form = w.form(["pear", "waist", "round"]);
	// The waisted body is spelled out point by point, mirrored about x = 0. The other two are
	// plain rounds that differ in half their width, 5 or 6.
	const outline: Spot[] =
		form === "waist"
			? [
					p(2, 1.6),
					p(4, 0.6),
					p(3.4, -2),
					p(5.6, -4.4),
					p(5.4, -9),
					p(2.6, -11.4),
					p(-2.6, -11.4),
					p(-5.4, -9),
					p(-5.6, -4.4),
					p(-3.4, -2),
					p(-4, 0.6),
					p(-2, 1.6),
				]
			: round(form === "pear" ? 5 : 6, 6, 0, -5.4);
	s.plate(body, outline, { bevel: 0.35, high: 2, middle: [0, -5] });
	s.ball(dark, 0, -3.6, 1.7, { z: 2 });
	// Depth 3.4 keeps the strings above the sound hole at 2 and the bridge at 3.
	s.line(linen, [p(0, -8.4, 0.5, 3.4), p(0, 10, 0.5, 3.4)]);
	s.line(leather, [p(-2, -8.6, 0.7, 3), p(2, -8.6, 0.7, 3)]);
};

const harp: Design = (b, w) => {
	const frame = w.hilt();
	// The strings shorten to the right, following the rising sound board: at x = -3 they span -6
	// to 6, at x = 6 only -2.85 to 5.1.
	for (const x of [-3, 0, 3, 6]) b.line(linen, [p(x, -6 + (x + 3) * 0.35, 0.5), p(x, 6 - (x + 3) * 0.1, 0.5)]);
	b.line(frame, [p(-6, -8.6, 1.5), p(-6.6, 2, 1.4), p(-5, 8.6, 1.6), p(-1, 7.2, 1.3), p(4, 5.4, 1.2), p(8.6, 7, 1.5)]);
	b.line(wood, [p(-6, -8.8, 1.7), p(1.6, -4.6, 1.5), p(8.4, 6, 1.2)]);
	b.ball(gem(w), -5.2, 9, 1.6, { z: 1 });
};

const flute: Design = (b, w) => {
	const s = b.place({ turn: 45 });
	const tube = w.chance() < 0.5 ? w.blade() : wood;
	s.line(tube, [p(0, -13, 1.6), p(0, 14, 1.6)]);
	for (const y of [-7, -3.6, -0.2, 3.2]) s.ball(dark, 0.2, y, 0.9, { z: 1.4 });
	for (const y of [-11, 9]) s.line(w.hilt(), [p(0, y, 2.1), p(0, y + 0.8, 2.1)]);
	s.line(cloth(w.colour()), [p(0, 11, 0.8, 2), p(3.4, 8, 1, 2), p(3, 4, 0.8, 2)]);
};

const whip: Design = (b, w) => {
	const cord = cloth(w.colour(["#8a5636", "#b8473f", "#5d4038", "#6a7a44", "#54617a"]));
	// A spiral of about two turns: the radius shrinks from 8.6 to 4.82 and the cord thins with it.
	// Depth grows by 0.25 per point, so inner coils pass over outer ones instead of cutting
	// through them. The grip at depth 6 lies on top of it all.
	b.line(
		cord,
		Array.from({ length: 22 }, (_, i) => {
			const a = i * 0.62;
			const r = 8.6 - i * 0.18;
			return [Math.cos(a) * r + 0.6, Math.sin(a) * r * 0.8 + 1, 1.1 - i * 0.02, i * 0.25] as const;
		}),
	);
	b.line(w.grip(), [p(8, -9.6, 1.6, 6), p(3.4, -4.4, 1.6, 6)]);
	b.ball(w.hilt(), 8.6, -10, 1.8, { z: 6 });
};

const claws: Design = (b, w) => {
	const s = b.place({ turn: 30, y: -1 });
	const blade = w.blade();
	const long = w.between(8.4, 10.4);
	// The claws spread slightly from their roots, and the added 1 makes all tips lean the same
	// way: roots at -4.2 and 4.2 end at -3.62 and 5.62.
	for (const x of [-4.2, 0, 4.2])
		s.line(blade, [p(x, 0, 1.3), p(x * 1.15, long * 0.6, 1.1), p(x * 1.1 + 1, long, 0.2)], { flat: 0.6 });
	s.place({ y: -3.6 }).box(cloth(w.colour()), 12, 6.4, 5);
	s.line(w.hilt(), [p(-6, -0.6, 1.4, 2.4), p(6, -0.6, 1.4, 2.4)]);
	s.line(w.grip(), [p(-3.6, -8.2, 1.4), p(3.6, -8.2, 1.4)]);
};

const pistol: Design = (b, w) => {
	const s = b.place({ turn: -12 });
	const barrel = w.blade();
	s.line(w.pick([wood, leather, bone]), [p(-5.6, 1, 2.1), p(-7.4, -7.4, 2.4)]);
	s.line(barrel, [p(-7, 3, 1.9), p(9.6, 3, 1.6)]);
	s.ball(w.hilt(), -3, 2.6, 3, { ry: 2.6, z: 1 });
	s.line(iron, [p(-2.6, -0.6, 0.6), p(-0.6, -3, 0.6), p(-4.4, -3.6, 0.6)]);
	s.line(barrel, [p(9.4, 4.6, 0.7), p(9.6, 5.8, 0.6)]);
};

const rifle: Design = (b, w) => {
	const s = b.place({ turn: 45 });
	const barrel = w.blade();
	s.line(w.pick([wood, leather]), [p(0.4, 0, 1.7), p(0.6, -7, 2), p(1.4, -13, 2.7)], { flat: 0.7 });
	s.line(barrel, [p(0, -3, 1.4, 1), p(0, 15, 1.1, 1)]);
	if (w.chance() < 0.5) s.line(barrel, [p(-2.1, 0, 1.2, 1), p(-2.1, 13, 1, 1)]);
	s.line(w.hilt(), [p(0, 2, 1.8, 1.2), p(0, 4, 1.8, 1.2)]);
};

const throwingStar: Design = (b, w) => {
	const s = b.place({ turn: w.between(0, 40) });
	// Four points fill two of the four places in the list, next to three and six.
	s.plate(w.blade(), star(w.pick([4, 4, 3, 6]), 11, 3.6), { cut: true, bevel: 1, high: 2 });
	s.plate(w.hilt(), round(2.8), { z: 2, high: 0.5 });
	s.ball(dark, 0, 0, 1.3, { z: 2.6 });
};

const HEADS = ["#c3cfdc", "#e8632c", "#8ad2ee", "#7fcfa2", "#f3e3a4", "#8aa83c", "#b4a8c8", "#4f4662"];
/**
 * `y` shifts the whole arrow along its length, `middle` included. The head's back is notched at
 * 9.2, above its barbs at 8, and the shaft ends just below that notch.
 */
export const arrow = (b: Bench, head: Material, feathers: Material, y = 0): void => {
	b.line(wood, [p(0, -11 + y, 0.75), p(0, 9 + y, 0.75)]);
	b.plate(head, [p(0, 14 + y), p(2.9, 8 + y), p(0, 9.2 + y), p(-2.9, 8 + y)], {
		cut: true,
		bevel: 1,
		high: 1.4,
		middle: [0, 10 + y],
	});
	for (const x of [-1, 1])
		b.line(feathers, [p(x * 0.9, -6 + y, 0.3), p(x * 2, -9 + y, 1.1), p(x * 2.2, -12.6 + y, 0.8)], { flat: 0.5 });
};

const arrows: Design = (b, w) => {
	const head = metal(w.colour(HEADS));
	const plume = cloth(w.trim());
	const s = b.place({ turn: 45 });
	if (w.chance() < 0.4) {
		arrow(s.place({ x: -3.2, size: 0.92 }), head, plume);
		// The second arrow lies 3 nearer in depth, which keeps the pair apart where they come
		// close; both share one head and one plume material.
		arrow(s.place({ x: 3.2, size: 0.92, z: 3 }), head, plume);
	} else arrow(s, head, plume);
};

const bullets: Design = (b, w) => {
	const m = metal(w.colour(["#a9b7c6"]));
	// The third number here is depth, not size: all three balls have radius 4.6, and the upper one
	// sits 2 further back.
	for (const [x, y, z] of [p(-4.8, -3.4, 0), p(4.8, -3.4, 0), p(0, 3.6, -2)]) b.ball(m, x, y, 4.6, { z });
};

const quiver: Design = (b, w) => {
	const s = b.place({ turn: 24 });
	const head = cloth(w.trim());
	// The factors 1.1 and 1.3 fan the arrows out as they rise, so 2.8 becomes 3.64 at the
	// feathers. Their shafts start at y = 2, below the quiver's mouth at 3.6, which hides the
	// ends.
	for (const x of [-2.8, 0, 2.8]) {
		s.line(wood, [p(x, 2, 0.7), p(x * 1.1, 6, 0.7)]);
		s.line(head, [p(x * 1.1, 5.4, 0.8), p(x * 1.3, 8, 1.7), p(x * 1.3, 10.6, 0.8)], { flat: 0.5 });
	}
	s.turned(satin(w.colour()), [p(-10.4, 0), p(-10.2, 3.2), p(3.6, 4.6)]);
	s.turned(gold, [p(1.6, 4.8), p(3.6, 5)]);
	s.turned(gold, [p(-8.4, 3.6), p(-7, 3.8)]);
};

const grenade: Design = (b, w) => {
	b.ball(w.blade(), -0.6, -2, 7.4);
	b.line(w.hilt(), [p(3.6, 3.6, 2), p(4.6, 4.8, 2)]);
	b.line(linen, [p(5, 5.4, 0.7), p(6.4, 8.4, 0.7), p(8.6, 8.8, 0.6)]);
	// Moved to (9, 9), next to the fuse's end at (8.6, 8.8); move the fuse and the spark has to go
	// along.
	b.plate(
		material("spark", "#ffcf4a"),
		star(4, 2.6, 1.1).map(([x, y]) => [x + 9, y + 9]),
		{ middle: [9, 9] },
	);
};

/**
 * The keys stay exact in the type while each value is checked to be a `Design`.
 */
export const WEAPONS = {
	sword,
	greatSword,
	dagger,
	katar,
	axe,
	greatAxe,
	mace,
	staff,
	bow,
	spear,
	book,
	lute,
	harp,
	flute,
	whip,
	claws,
	pistol,
	rifle,
	throwingStar,
	arrows,
	bullets,
	quiver,
	grenade,
} satisfies Record<string, Design>;
