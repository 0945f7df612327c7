// What people wear on their heads and before their faces.

import { material } from "../../drawing/materials";
import { polygon, round, type Spot, star } from "../drawing/bench";
import { p } from "../drawing/point";
import { cloth, dark, glass, gold, leaf, linen, metal, satin } from "../drawing/stuffs";
import { flower, JEWELS, jewel, PLATES } from "./shapes";
import type { Design } from "./whim";

const pointedHat: Design = (b, w) => {
	const felt = cloth(w.colour());
	const band = satin(w.trim(["#e0ad45", "#d8453f", "#58cfc0", "#efe3c8"]));
	const s = b.place({ nod: 24, y: -1 });
	s.turned(felt, [p(-6.4, 0.1), p(-6.2, 10.6), p(-5.4, 10.4), p(-4.8, 5)]);
	// How far the tip leans to the right. The middle of the cone moves by 0.3 of it, so a lean of
	// 4 gives 1.2 there and 4 at the tip, a bend and not a plain slant.
	const lean = w.between(1, 5);
	s.line(felt, [p(0, -4.6, 5.4), p(0.2, -0.5, 4.2), p(lean * 0.3, 4, 2.6), p(lean, 9.4, 0.4)]);
	// Covers the joint where the cone, starting at -4.6, rises out of the brim.
	s.turned(band, [p(-4.8, 5.9), p(-2.6, 5.4)]);
	if (w.chance() < 0.6)
		s.plate(
			gold,
			star(5, 2.6, 1.2).map(([x, y]) => [x, y - 3.6]),
			{ cut: true, bevel: 1, z: 5.6, middle: [0, -3.6] },
		);
};

const brimHat: Design = (b, w) => {
	const felt = cloth(w.colour(["#8a5636", "#b8473f", "#54617a", "#6f9a48", "#d6a53c", "#7a5a84", "#e6dcc4"]));
	const s = b.place({ nod: 26, y: -1.5, turn: w.between(-8, 8) });
	s.turned(felt, [p(-4, 0.1), p(-3.8, 10.8), p(-2.8, 10.6), p(-2.4, 5.6)]);
	// The first crown closes at the top in a dome. The second peaks at 5 and falls back to 3.4 in
	// the middle, which leaves a dent.
	s.turned(
		felt,
		w.chance() < 0.5 ? [p(-3, 6), p(3, 5.4), p(5.4, 3.6), p(5.6, 0)] : [p(-3, 6), p(4.4, 5.6), p(5, 4.6), p(3.4, 0)],
	);
	s.turned(satin(w.trim()), [p(-2.6, 6.3), p(-0.4, 6.2)]);
	const plume = w.form(["feather", "flower", "none"]);
	if (plume === "feather")
		s.line(
			cloth(w.trim(["#f2eee2", "#d8453f", "#58cfc0", "#efb03e"])),
			[p(5, -1, 0.6, 3), p(8, 3, 1.7, 3), p(7, 8.4, 0.4, 3)],
			{ flat: 0.5 },
		);
	if (plume === "flower") flower(s.place({ x: 4.4, y: -1, z: 5, size: 0.36 }), cloth(w.trim()));
};

const cap: Design = (b, w) => {
	const felt = cloth(w.colour());
	const s = b.place({ nod: 14, y: -2 });
	const trim = cloth(w.trim());
	const form = w.form(["knit", "peak", "beret", "slouch"]);
	// The beret is finished here and returns, so neither the common dome nor the bobble below is
	// added to it.
	if (form === "beret") {
		s.place({ x: 1.4, y: 2.4, turn: 14 }).ball(felt, 0, 0, 10, { ry: 5 });
		s.turned(trim, [p(-4, 7.2), p(-1.6, 7.4)]);
		s.line(felt, [p(3, 7, 0.8), p(3.6, 9, 0.7)]);
		return;
	}
	s.turned(felt, [p(-4, 8.4), p(0, 8.6), p(4.4, 7), p(7, 4), p(8, 0)]);
	// A peak replaces the turned-up edge, which knit and slouch both get.
	if (form === "peak") s.line(trim, [p(-4.4, -4, 1.6, 7), p(0, -4.6, 2, 10), p(4.4, -4, 1.6, 7)], { flat: 0.5 });
	else s.turned(trim, [p(-5, 9.2), p(-1.4, 9.4)]);
	if (form === "slouch") s.line(felt, [p(0, 6, 3), p(5, 8, 2.4), p(9, 4, 1.2)]);
	// The bobble sits on the crown at (0, 9), except on a slouch cap, where it hangs at (9.4, 2.4)
	// by the end of the fold. A peaked cap gets a small one of 1.2.
	s.ball(trim, form === "slouch" ? 9.4 : 0, form === "slouch" ? 2.4 : 9, form === "peak" ? 1.2 : 2.4);
};

const helmet: Design = (b, w) => {
	const plate = metal(w.colour(PLATES));
	const trim = w.hilt();
	const s = b.place({ nod: 10, y: -1.5 });
	s.turned(plate, [p(-7.4, 7.6), p(-1, 8.2), p(4, 7), p(7.4, 4), p(8.6, 0)]);
	s.turned(trim, [p(-2, 8.7), p(0.4, 8.7)]);
	const face = w.form(["slit", "open", "nose"]);
	if (face === "slit") {
		s.line(dark, [p(-4.4, -3.4, 0.9, 8), p(4.4, -3.4, 0.9, 8)]);
		for (const x of [-2, 0, 2]) s.line(dark, [p(x, -5.6, 0.45, 8.6), p(x, -6.6, 0.45, 8.6)]);
	} else {
		s.ball(dark, 0, -6, 4.6, { ry: 4.2, rz: 3, z: 6.4 });
		if (face === "nose") s.line(trim, [p(0, 0, 1, 9), p(0, -5, 0.8, 9.6)]);
	}
	const crest = w.form(["horns", "wings", "plume", "ridge", "spike"]);
	if (crest === "horns")
		for (const k of [-1, 1]) s.line(cloth("#efe6cd"), [p(k * 7.4, 1, 1.8), p(k * 10, 4, 1.5), p(k * 9.4, 8.6, 0.3)]);
	// Three feathers a side. From i 0 to 2 the tips move in from 10.6 to 8.6 and up from 4 to 8.8.
	// The group depends on k alone, 19 or 21, so the feathers of one side share it.
	if (crest === "wings")
		for (const k of [-1, 1])
			for (const i of [0, 1, 2])
				s.line(linen, [p(k * 7.4, i * 1.6 - 1, 1), p(k * (10.6 - i), 4 + i * 2.4, 0.4)], { group: 20 + k });
	if (crest === "plume") s.line(cloth(w.trim()), [p(0, 8, 1.2), p(-3, 11, 1.8), p(-7.4, 8.6, 1.6), p(-9, 4, 0.5)]);
	if (crest === "ridge") s.line(trim, [p(0, -0.4, 1, 8.4), p(0, 6, 1, 6), p(0, 9.6, 1, 0)]);
	if (crest === "spike") s.line(trim, [p(0, 7.6, 1.9), p(0, 11.4, 0.3)]);
};

const crown: Design = (b, w) => {
	const rim = metal(w.colour(["#e0ad45", "#d3dde6", "#d9a07a"]));
	const high = w.between(6, 9);
	const peaks = w.chance() < 0.5;
	b.turned(rim, [p(-4, 8), p(2, 9.4)], { deep: 0.4 });
	// Either three tips or four. The height chosen above goes to the middle tip or the middle
	// pair, while the outer tips stay fixed.
	const points: Spot[] = peaks
		? [p(-9, -6), p(-10.4, 4.4), p(-5.4, 0.4), p(0, high), p(5.4, 0.4), p(10.4, 4.4), p(9, -6)]
		: [p(-8.4, -6), p(-10, 6), p(-6, 1), p(-3.2, high), p(0, 1.4), p(3.2, high), p(6, 1), p(10, 6), p(8.4, -6)];
	b.plate(rim, points, { bevel: 0.3, high: 1.4, z: 4, middle: [0, -2.6] });
	// Asked for once, so the three stones match.
	const stone = jewel(w);
	b.ball(stone, 0, -2.4, 2, { z: 5.4 });
	for (const k of [-1, 1]) b.ball(stone, k * 5.4, -2.8, 1.2, { z: 5 });
	// Pearls go on the tips, found by height: the valleys reach 1.4 at most, the lowest tip is
	// 4.4. A changed outline must keep its valleys at 3 or below and its tips above it.
	for (const [x, y] of points.filter(([, y]) => y > 3)) b.ball(satin("#f7f0e0"), x, y + 0.6, 1.2, { z: 5 });
};

const tiara: Design = (b, w) => {
	const band = metal(w.colour(["#e0ad45", "#d3dde6"]));
	b.line(band, [p(-10, -4, 0.9), p(-7.4, 0.4, 1.1), p(0, 2.4, 1.2), p(7.4, 0.4, 1.1), p(10, -4, 0.9)]);
	// The second number is the height of the spike. Side spikes lean outwards, from x 4 at the
	// foot to 4.8 at the tip.
	for (const [x, up] of [p(0, 8.4), p(-4, 5.4), p(4, 5.4)] as const)
		b.line(band, [p(x, 1.6, 1.4), p(x * 1.2, up, 0.3)]);
	b.ball(jewel(w), 0, 3.4, 2.1, { ry: 2.6, z: 2 });
	// Here jewel is called for each stone, so the side stones may differ from each other and from
	// the middle one.
	for (const x of [-5.4, 5.4]) b.ball(jewel(w), x, 1.6, 1.2, { z: 2 });
};

const ribbon: Design = (b, w) => {
	const silk = satin(w.colour());
	const s = b.place({ turn: w.between(-14, 14) });
	// Each side gets a hanging tail and then a loop with a larger z, so the loop lies over the
	// tail. The knot comes last and hides where they meet.
	for (const k of [-1, 1]) {
		s.line(silk, [p(k * 1.4, -1, 1.2), p(k * 4.4, -6, 1.8), p(k * 6.4, -9.4, 1.6)], { flat: 0.3 });
		s.line(silk, [p(k * 2, 1.6, 1.6, 1), p(k * 6.6, 3.4, 4, 1), p(k * 8.4, 3, 3.2, 1)], { flat: 0.5 });
	}
	s.ball(silk, 0, 1.6, 2.4, { z: 3 });
	if (w.chance() < 0.4) s.ball(glass(w.trim(JEWELS)), 0, 1.6, 1.3, { z: 5 });
};

const headband: Design = (b, w) => {
	const band = cloth(w.colour());
	const s = b.place({ nod: 22 });
	s.turned(band, [p(-1.8, 9.4), p(2, 9.4)]);
	// Two loose ends from one point at the side. For y -3 the end lies at (8, -4.5), for y -6 at
	// (7.4, -9), so they spread apart.
	for (const y of [-3, -6])
		s.line(band, [p(8.4, 0, 1.2, 4), p(10, y, 1.4, 4), p(8.6 + y * 0.2, y * 1.5, 0.9, 4)], { flat: 0.5 });
	s.plate(w.hilt(), w.chance() < 0.5 ? round(3.2) : star(5, 3.8, 1.9), { z: 10.6, high: 1 });
};

const wreath: Design = (b, w) => {
	// Asks twice for a colour, so the two kinds of flower may happen to match.
	const petals = [0, 1].map(() => cloth(w.colour(["#f2eee2", "#ee92a8", "#d8453f", "#efb03e", "#8d9ade", "#c48ad8"])));
	// Sixteen steps of 0.3927 make a full turn, so the last point closes the ring. The z runs from
	// -4 at the top to 4 at the bottom, which tilts the wreath towards the viewer.
	b.line(
		leaf,
		Array.from(
			{ length: 17 },
			(_, i) => [Math.sin(i * 0.3927) * 8.4, Math.cos(i * 0.3927) * 6.2, 1.7, -Math.cos(i * 0.3927) * 4] as const,
		),
	);
	// Flowers come in three rows of two. The petal index is 0, 1 in the first row, 1, 0 in the
	// second and 0, 1 in the third, so the colours alternate both across and down. Subtracting y
	// brings lower flowers forward: the first has z 2.4, the last 16.
	for (const [i, [x, y]] of [p(-4.6, 5.6), p(4.6, 5.6), p(-8, 0), p(8, 0), p(-4.8, -5), p(4.8, -5)].entries())
		flower(b.place({ x, y, z: 8 + (i % 2) * 3 - y, size: 0.38 }), petals[(i % 2) ^ ((i >> 1) % 2)]);
};

const ears: Design = (b, w) => {
	const fur = cloth(w.colour(["#f2eee2", "#4a4456", "#b07a48", "#e6a04e", "#c9c2cc", "#ee92a8"]));
	const inner = cloth("#ee9d90");
	b.line(w.hilt(), [p(-9, -8, 0.9), p(-8, -2, 1), p(0, 1.4, 1), p(8, -2, 1), p(9, -8, 0.9)]);
	const form = w.form(["cat", "rabbit", "bear", "fox"]);
	for (const k of [-1, 1]) {
		if (form === "bear") {
			b.ball(fur, k * 6.4, 3, 4, { rz: 2 });
			b.ball(inner, k * 6.4, 2.6, 2.1, { rz: 1, z: 2 });
		} else {
			// Cat and fox differ only in height, 7 against 9. A rabbit's ear is taller, narrower
			// and blunt, ending at 1.4 where the others come to a point of 0.4.
			const high = form === "rabbit" ? 11 : form === "fox" ? 9 : 7;
			const wide = form === "rabbit" ? 2.4 : 3.4;
			b.line(
				fur,
				[
					p(k * 5, 0, wide),
					p(k * 6, high * 0.5, wide),
					p(k * (form === "rabbit" ? 6.4 : 8), high, form === "rabbit" ? 1.4 : 0.4),
				],
				{ flat: 0.5 },
			);
			// The lining is scaled from the ear, so it stays within it: 1.53 wide at the foot for
			// a cat, 1.08 for a rabbit.
			b.line(inner, [p(k * 5.4, 1, wide * 0.45, 2), p(k * 6.2, high * 0.6, wide * 0.4, 2)], { flat: 0.5 });
		}
	}
};

const glasses: Design = (b, w) => {
	const frame = metal(w.colour(["#e0ad45", "#8d97aa", "#b8473f", "#4a4456"]));
	const pane = glass(w.trim(["#bfe3ee", "#8fb6d8", "#4a4456", "#d8a0b0", "#b6d89a"]));
	// One outline serves both eyes, and also frame and pane. For round(4) the frame reaches 4.72
	// and the pane 3.12, and the difference is the visible rim.
	const shape = w.pick([round(4), polygon(4, 4.6, 45), star(5, 5, 4.2)]);
	for (const k of [-1, 1]) {
		const s = b.place({ x: k * 5.4 });
		s.plate(
			frame,
			shape.map(([x, y]) => [x * 1.18, y * 1.18]),
			{ high: 0.4 },
		);
		s.plate(
			pane,
			shape.map(([x, y]) => [x * 0.78, y * 0.78]),
			{ z: 1, high: 0.6 },
		);
		// Drawn on b, so these x values count from the middle of the face and not from the lens.
		b.line(frame, [p(k * 10, 1.4, 0.7, -1), p(k * 10.6, 4.4, 0.6, -2)]);
	}
	// The frames stop short of the middle, at x 0.68 for round lenses, and the bridge from -1.4 to
	// 1.4 overlaps both.
	b.line(frame, [p(-1.4, 0.6, 0.8), p(0, 1.4, 0.8), p(1.4, 0.6, 0.8)]);
};

const mask: Design = (b, w) => {
	const face = satin(w.colour(["#f2eee2", "#d8453f", "#e0ad45", "#8d97aa", "#7f9a5c", "#8a5a9c"]));
	const form = w.form(["full", "half", "beak"]);
	// "full" and "beak" share the whole face, and the half mask has a shape of its own. Both run
	// around once and mirror left to right.
	const outline: Spot[] =
		form === "half"
			? [
					p(0, 3),
					p(5, 5),
					p(10.4, 4.4),
					p(9, -2.6),
					p(4, -4.4),
					p(0, -1.6),
					p(-4, -4.4),
					p(-9, -2.6),
					p(-10.4, 4.4),
					p(-5, 5),
				]
			: [p(0, 9.6), p(6.4, 8), p(8.4, 2), p(6.8, -4.6), p(0, -10), p(-6.8, -4.6), p(-8.4, 2), p(-6.4, 8)];
	b.plate(face, outline, { bevel: 0.5, high: 2 });
	for (const k of [-1, 1]) b.line(dark, [p(k * 2.4, 1, 0.9, 3), p(k * 5.4, 2, 1, 3)]);
	if (form === "beak") b.line(face, [p(0, 0, 2, 3), p(1, -3.4, 1.5, 6), p(2.4, -6.6, 0.3, 7)]);
	if (form === "full") b.line(dark, [p(-2.4, -4, 0.6, 3), p(0, -5, 0.6, 3), p(2.4, -4, 0.6, 3)]);
	// The half mask is only 3 high at its middle, so the gem drops there from 6.
	b.ball(glass(w.trim(JEWELS)), 0, form === "half" ? 3 : 6, 1.3, { z: 3 });
};

const hood: Design = (b, w) => {
	const wool = cloth(w.colour());
	b.turned(wool, [p(-9.6, 8.8), p(-5, 7.4), p(1, 7.8), p(6, 5.8), p(9, 2), p(9.6, 0)]);
	b.ball(dark, 0, 0, 4.7, { ry: 5.6, rz: 2, z: 6.8 });
	// Dividing by 14 makes the last of the 15 points meet the first. The ring measures 5 by 6,
	// just outside the dark opening of 4.7 by 5.6, and so trims its edge.
	b.line(
		satin(w.trim()),
		Array.from(
			{ length: 15 },
			(_, i) => [Math.sin((i / 14) * 2 * Math.PI) * 5, Math.cos((i / 14) * 2 * Math.PI) * 6, 0.75, 7.4] as const,
		),
	);
	b.ball(w.hilt(), 0, -6.8, 1.7, { z: 8 });
};

/** Half an eggshell, worn with pride. */
export const eggCap: Design = (b, w) => {
	const shell = material("shell", w.colour(["#f4ead2", "#cfe4e2", "#f2d9a8"]), 0.4);
	b.turned(shell, [p(-3.6, 8.8), p(0, 9), p(4.6, 7), p(8, 3.4), p(9, 0)], { group: 4 });
	// Five teeth along the broken edge. They are 4.8 wide but 3.8 apart, so neighbours overlap by
	// 1 at the top and leave no gap. The outer ones step back from z 8 to 6, and group 4 is that
	// of the dome.
	for (let i = -2; i <= 2; i++)
		b.plate(
			shell,
			[p(-2.4, 1), p(2.4, 1), p(0, -3.8)].map(([x, y]) => [x + i * 3.8, y - 3.8] as const),
			{ z: 8 - Math.abs(i), middle: [i * 3.8, -4], group: 4 },
		);
	b.line(cloth("#b9a27a"), [p(1, 6.4, 0.5, 8), p(3, 4, 0.5, 8), p(1.4, 2.4, 0.5, 9), p(3.4, 0, 0.5, 9)]);
};

export const HATS = {
	pointedHat,
	brimHat,
	cap,
	helmet,
	crown,
	tiara,
	ribbon,
	headband,
	wreath,
	ears,
	glasses,
	mask,
	hood,
	eggCap,
} satisfies Record<string, Design>;
