// From the workshop, the wood and the nursery.

import { polygon, round, star } from "../drawing/bench";
import { p } from "../drawing/point";
import { cloth, copper, dark, fire, gold, ink, leaf, metal, satin, wood } from "../drawing/stuffs";
import { lens as lensSign, trap as trapSign } from "../signs/things";
import { anvil as anvilSign } from "../signs/tools";
import { FURS } from "./remains";
import { flower } from "./shapes";
import type { Design } from "./whim";

const thread: Design = (b, w) => {
	const yarn = satin(w.colour());
	const s = b.place({ turn: 16 });
	// Each wooden end nods on a nested bench of its own, while the yarn takes only the turn of s.
	for (const y of [-7.4, 7.4]) s.place({ y, nod: 20 }).turned(wood, [p(-1.4, 6.4), p(1.4, 6.4), p(1.5, 0)]);
	// Six windings, at y -5 to 5 in steps of 2. Each climbs by 1 from left to right, which makes
	// the yarn look wound, and stays between the ends at -7.4 and 7.4.
	for (let y = -5; y <= 5; y += 2) s.line(yarn, [p(-4.4, y - 0.5, 1.3, 2), p(0, y, 1.4, 4), p(4.4, y + 0.5, 1.3, 2)]);
};

const fabric: Design = (b, w) => {
	const m = cloth(w.colour());
	const trim = cloth(w.trim());
	const s = b.place({ nod: 34, swing: -26, y: -0.6 });
	// The index makes the pile taper: 14, 13 and 12 wide, 10, 9 and 8 deep. Steps of 4 with a
	// height of 3.4 leave gaps of 0.6, and the middle bolt takes the trim colour.
	for (const [i, y] of [-4.4, -0.4, 3.6].entries()) s.box(i === 1 ? trim : m, 14 - i, 3.4, 10 - i, { y });
};

const string: Design = (b, w) => {
	const m = cloth(w.colour(["#f2eee2", "#c9c2dc", "#d8c09a", "#b8473f", "#8ab84a"]));
	// A coil that tightens as it comes forward. Between the first and last of the 20 points the
	// half width shrinks from 7 to 4.72 and z climbs from 0 to 5.7, so later loops lie over
	// earlier ones.
	b.line(
		m,
		Array.from(
			{ length: 20 },
			(_, i) => [Math.sin(i * 0.95) * (7 - i * 0.12), Math.cos(i * 0.95) * (5.4 - i * 0.1) + 1, 1.1, i * 0.3] as const,
		),
	);
	b.line(m, [p(3, -3.6, 1, 5), p(6, -7.6, 1, 5), p(2, -9.8, 0.8, 5)]);
};

const log: Design = (b, w) => {
	const bark = cloth(w.colour(["#8a5a3a", "#6a5048", "#a8785a", "#c9b8a0", "#7a8a6a"]));
	const s = b.place({ turn: 56 });
	s.line(bark, [p(0, -7, 4.4), p(0, 6.6, 4.4)]);
	// The pale cut face needs a nested bench, because it nods towards the viewer while the trunk
	// only turns.
	s.place({ y: 9.4, nod: 62 }).turned(cloth("#e6c48e"), [p(-0.6, 4.3), p(0.4, 4.3), p(0.5, 0)]);
	s.line(bark, [p(3, 0, 1.7, 2), p(6.4, 3, 1.2, 2)]);
	// Starts at (6.4, 3), the tip of the twig drawn just before, so move both together.
	if (w.chance() < 0.6) s.line(leaf, [p(6.4, 3, 0.6, 3), p(9, 4.4, 1.7, 3), p(11, 7, 0.2, 3)], { flat: 0.5 });
};

const leafOne: Design = (b, w) => {
	const m = cloth(w.colour(["#6aa84a", "#c9743a", "#d6a53c", "#4f9a64", "#b8473f"]));
	const s = b.place({ turn: 40 });
	// Half width of the blade, which the side veins also use. At 5 a vein reaches 3 to the side
	// and so ends within the blade.
	const wide = w.between(3.6, 5.4);
	s.line(m, [p(0, -7, 0.6), p(0, -2, wide), p(0, 4, wide * 0.8), p(0, 11.4, 0.2)], { flat: 0.35 });
	s.line(wood, [p(0, -12, 0.8), p(0, -7, 0.7)]);
	s.line(ink("#e2e8b0"), [p(0, -6, 0.6, 2), p(0, 7, 0.5, 2.4)]);
	for (const y of [-1, 3])
		for (const k of [-1, 1]) s.line(ink("#e2e8b0"), [p(0, y - 1, 0.4, 2.4), p(k * wide * 0.6, y + 1.4, 0.4, 2)]);
};

const blossom: Design = (b, w) => {
	// The stalk has z -2 and so lies behind the flower head, which is drawn after it.
	b.line(leaf, [p(0, -1, 0.8, -2), p(-1, -10.4, 0.8, -2)]);
	b.line(leaf, [p(-0.8, -7, 0.4), p(4, -6, 1.9), p(7.4, -3.4, 0.2)], { flat: 0.4 });
	flower(
		b.place({ y: 2.6, size: 0.92 }),
		satin(w.colour(["#f2eee2", "#ee92a8", "#d8453f", "#efb03e", "#8d9ade", "#c48ad8", "#e8732c"])),
		satin(w.trim(["#efb03e", "#b8473f", "#fbf4e6"])),
		w.pick([5, 6, 7]),
	);
};

const seed: Design = (b, w) => {
	const m = satin(w.colour(["#b07a48", "#d8a05a", "#7a8a4a", "#8a5a48"]));
	// Either one large seed with a cap and stalk, or three small ones. The small ones share one
	// shape, and a bench for each supplies its place and turn.
	if (w.chance() < 0.5) {
		b.line(m, [p(0, -1, 5.6), p(0, -6, 3), p(0, -9.6, 0.4)]);
		b.turned(cloth("#7a5a3c"), [p(1, 7), p(4, 6), p(6, 2), p(6.4, 0)]);
		b.line(wood, [p(0, 6, 0.8), p(1.4, 9.4, 0.8)]);
	} else
		for (const [x, y, t] of [p(-5, 2.4, -20), p(4.4, 4, 30), p(0, -5, 8)])
			b.place({ x, y, turn: t }).line(m, [p(0, -2, 2.8), p(0, 4.4, 0.3)], { flat: 0.7 });
};

const doll: Design = (b, w) => {
	const m = cloth(w.colour(FURS));
	const dress = cloth(w.trim());
	// One pass for each side draws ear, arm, foot and eye. The eyes have z 6 because the head is
	// drawn later at z 1 and must not hide them.
	for (const k of [-1, 1]) {
		b.ball(m, k * 4.4, 8, 2.4);
		b.line(m, [p(k * 3.6, -1.6, 1.9), p(k * 7, -3.4, 1.8)]);
		b.ball(m, k * 3, -8.6, 2.4, { z: 2 });
		b.ball(dark, k * 2.2, 4, 1, { z: 6 });
	}
	b.ball(dress, 0, -4.4, 4.6, { ry: 4.8 });
	b.ball(m, 0, 3.8, 5.8, { ry: 5.2, z: 1 });
	b.ball(cloth("#f6e6cc"), 0, 2, 2.4, { ry: 1.7, z: 5 });
	b.ball(dark, 0, 2.6, 0.7, { z: 8 });
};

const bell: Design = (b, w) => {
	const m = metal(w.colour(["#e0ad45", "#c3cfdc", "#c97b4a"]));
	b.ball(copper, 0, -7.4, 2.2, { z: 2 });
	b.turned(m, [p(-6.6, 8.4), p(-5, 7.2), p(0, 5.4), p(4, 4.6), p(6.4, 2.4), p(6.8, 0)]);
	b.line(satin(w.trim()), [p(-3.4, 8.6, 1.5, 2), p(0, 7.4, 1.3, 3), p(3.4, 8.6, 1.5, 2)]);
	// The bell narrows from 7.2 at y -5 to 5.4 at y 0, which is about 6.98 and 6.48 at the band's
	// edges. The band's 7.3 and 6.7 keep it just outside.
	b.turned(gold, [p(-4.4, 7.3), p(-3, 6.7)]);
};

const medal: Design = (b, w) => {
	const band = satin(w.colour());
	// Passing k as z as well puts one ribbon at -1 and the other at 1, so they cross without lying
	// in the same plane.
	for (const k of [-1, 1]) b.line(band, [p(k * 4.4, 9, 2.2, k), p(0, 0, 2.2, k)], { flat: 0.3 });
	const m = metal(w.trim(["#e0ad45", "#c3cfdc", "#c97b4a"]));
	// The three outlines are centred on the origin, so the shift of -3.6 has to be made in both
	// the points and the middle. The star below repeats it.
	b.plate(
		m,
		w.pick([round(6), star(8, 7, 5.4), polygon(6, 6.6)]).map(([x, y]) => [x, y - 3.6]),
		{ bevel: 0.3, high: 1.5, z: 4, middle: [0, -3.6] },
	);
	b.plate(
		m,
		star(5, 3.4, 1.6).map(([x, y]) => [x, y - 3.6]),
		{ cut: true, bevel: 1, z: 6.4, middle: [0, -3.6] },
	);
};

const lantern: Design = (b, w) => {
	const m = metal(w.colour(["#98a3b0", "#c97b4a", "#e0ad45"]));
	b.turned(m, [p(-9.4, 5.4), p(-7, 5.8), p(-6.8, 0)]);
	b.turned(m, [p(4, 5.8), p(7, 3), p(7.2, 0)]);
	b.line(fire, [p(0, -4, 3.4, 4), p(0, 2.6, 1.4, 4)]);
	// The posts run from -7 to 4 and so bridge the gap between the base, which closes at -6.8, and
	// the lid, which starts at 4.
	for (const x of [-4.6, 4.6]) b.line(m, [p(x, -7, 0.8, 3), p(x, 4, 0.8, 3)]);
	b.line(m, [p(-2.6, 7.6, 0.7), p(0, 10.4, 0.7), p(2.6, 7.6, 0.7)]);
};

const hammer: Design = (b, w) => {
	const s = b.place({ turn: 40 });
	s.line(wood, [p(0, -12, 1.3), p(0, 6, 1.3)]);
	// The head sits at y 6.6, just past the end of the handle at 6, and its height of 6 lets it
	// cover that end.
	s.place({ y: 6.6, nod: 12 }).box(metal(w.colour(["#98a3b0", "#e0ad45", "#c97b4a"])), 12, 6, 6);
};

/**
 * The shared sign draws the anvil itself, and the coloured line goes on afterwards.
 */
const anvil: Design = (b, w) => {
	anvilSign(b);
	b.line(metal(w.trim(["#e0ad45", "#c97b4a", "#c3cfdc", "#d8453f"])), [p(-7.4, 3, 0.8, 3), p(6.4, 3, 0.8, 3)]);
};

/**
 * trapSign takes a material and returns the function that draws, hence the second call with the
 * bench. lensSign below takes the bench directly.
 */
const trap: Design = (b, w) => trapSign(satin(w.colour(["#8a5636", "#6f7a44"])))(b);

const lens: Design = (b) => lensSign(b);

const rocket: Design = (b, w) => {
	const s = b.place({ turn: 28 });
	s.line(wood, [p(2.6, -12, 0.7, -1), p(2.6, 2, 0.7, -1)]);
	s.turned(satin(w.colour(["#d8453f", "#4384d6", "#8d5cc0"])), [p(-4.4, 3.2), p(4.6, 3.2)]);
	// Starts at 4.4, slightly below the top of the body at 4.6, so no gap opens between body and
	// nose.
	s.turned(gold, [p(4.4, 4), p(5, 4), p(10, 0.2)]);
	s.turned(gold, [p(-5, 3.4), p(-3.8, 3.5)]);
	s.line(fire, [p(0, -5, 1.6), p(0.4, -9, 0.2)]);
};

const starPiece: Design = (b, w) =>
	b.plate(satin(w.colour(["#f6c84a"])), star(5, 10.4, 4.8), { cut: true, bevel: 1, high: 3 });

/** An egg in a warm brass nest. */
const incubator: Design = (b) => {
	// The egg's lower end is at y -4, below the nest's rim at about -1.5, so it looks seated and
	// not balanced on top.
	b.ball(cloth("#f2e6d0"), 0, 2.4, 5, { ry: 6.4, z: 0 });
	for (const [x, y] of [p(-1.8, 4.6), p(2.2, 2.4)]) b.ball(satin("#ee92a8"), x, y, 1.2, { z: 4.6, rz: 0.8 });
	b.turned(copper, [p(-9, 5), p(-7, 7.4), p(-3, 9), p(-1.6, 9.2), p(-1.5, 7)]);
	// The outer studs have z 5.6 against 7.6 for the middle one, following the round wall of the
	// nest.
	for (const x of [-5, 0, 5]) b.ball(gold, x, -4.6, 1.2, { z: 7.6 - Math.abs(x) * 0.4 });
};

/**
 * The keys are the names by which these designs are looked up, and satisfies keeps them exact
 * while checking the values.
 */
export const GOODS = {
	anvil,
	trap,
	lens,
	rocket,
	starPiece,
	incubator,
	thread,
	fabric,
	string,
	log,
	leafOne,
	blossom,
	seed,
	doll,
	bell,
	medal,
	lantern,
	hammer,
} satisfies Record<string, Design>;
