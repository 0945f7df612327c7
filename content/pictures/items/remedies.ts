// What people drink, open and read.

import type { Material } from "../../drawing/materials";
import { type Bench, round, star } from "../drawing/bench";
import { p } from "../drawing/point";
import { cloth, dark, fire, glass, gold, ink, leather, metal, pale, parchment, satin, wood } from "../drawing/stuffs";
import { flower, HEART } from "./shapes";
import type { Design } from "./whim";

/**
 * Builds pictures of bottles, plants, papers and containers from simple solids on a bench `b`,
 * while a whim `w` settles colours and variants. Turned bodies are given as heights and radii,
 * lines as x, y, thickness and sometimes depth. `flask` takes finished materials instead of a
 * whim, so it serves both `potion` here and bottles whose look is fixed. Parts that tilt together
 * go on a nested bench from `place`; whatever is drawn straight on `b` keeps its own angle.
 */
const DRINKS = [
	"#d8453f",
	"#ee8b34",
	"#f0c53c",
	"#5fae4e",
	"#4384d6",
	"#8d5cc0",
	"#ee92a8",
	"#58cfc0",
	"#f2eee2",
	"#8aa83c",
];

const clear = glass("#dbeaec");

/**
 * Half outlines from the bottom up, each point a height and a radius. A first radius of 0 closes
 * the base. The last point is the shoulder that `flask` sets the neck on, so its radius stays
 * close to the neck's.
 */
const FLASKS: Record<string, (readonly [number, number])[]> = {
	round: [p(-9.4, 0), p(-9.3, 4.5), p(-7.5, 6.6), p(-4, 7.5), p(-1, 6.6), p(1.4, 4), p(2.4, 2.6)],
	tall: [p(-9.6, 0), p(-9.5, 4.6), p(-8.6, 5.2), p(0.6, 5.2), p(2.2, 4), p(3, 2.6)],
	cone: [p(-9.4, 0), p(-9.3, 7), p(-8, 7.8), p(-3, 5), p(2, 2.6)],
	vial: [p(-9.8, 0), p(-9.2, 3), p(-7.4, 4), p(2, 4), p(3, 3.2)],
	drop: [p(-9.6, 0), p(-9.4, 3.4), p(-6.6, 7), p(-3.4, 7.2), p(0, 4.8), p(2.8, 2.4)],
};

/**
 * Stacks drink, neck, lip and stopper so that each overlaps the one below. For `round` the drink
 * ends at height 2.4, so the neck starts at 2.1 and runs to 5.4, the lip covers 4.6 to 6.3 and the
 * stopper starts at 6. `shape` must be a key of `FLASKS`, or there is no last point to measure
 * from.
 */
export function flask(b: Bench, shape: string, drink: Material, stopper: Material = wood): void {
	const body = FLASKS[shape];
	const neck = shape === "vial" ? 3 : 2.4;
	b.turned(drink, body);
	b.turned(clear, [p(body[body.length - 1][0] - 0.3, neck), p(5.4, neck)]);
	b.turned(clear, [p(4.6, neck + 1), p(6.2, neck + 1), p(6.3, 0)]);
	b.turned(stopper, [p(6, neck - 0.4), p(9, neck - 0.1), p(9.2, 0)]);
}

const potion: Design = (b, w) => {
	const drink = glass(w.colour(DRINKS));
	flask(b, w.pick(Object.keys(FLASKS)), drink, w.pick([wood, gold, leather]));
	// "none" fills two of the five places and matches no branch below, which leaves the flask
	// bare.
	const extra = w.form(["none", "none", "label", "cord", "star"]);
	if (extra === "label")
		b.plate(parchment, [p(-3, -2.4), p(3, -2.4), p(3, -6.4), p(-3, -6.4)], { z: 7, high: 0.2, middle: [0, -4.4] });
	if (extra === "cord") b.line(cloth(w.trim()), [p(-2.6, 3.6, 0.8, 2), p(2.6, 3.6, 0.8, 2.6), p(4.4, 1, 0.8, 3)]);
	// The star is made around the origin, so its points and `middle` both move down by 4.6; change
	// one and the other must follow.
	if (extra === "star")
		b.plate(
			gold,
			star(5, 2.8, 1.3).map(([x, y]) => [x, y - 4.6]),
			{ z: 7.4, cut: true, bevel: 1, middle: [0, -4.6] },
		);
};

const herb: Design = (b, w) => {
	const green = cloth(w.colour(["#6aa84a", "#8ab84a", "#4f9a64", "#a8b048", "#5a9a8a"]));
	const form = w.form(["sprig", "tuft", "bloom", "sprout", "bundle"]);
	// Five blades share the root at (0, -9) and bend through a point worked out from the tip: (-8,
	// 2) gives (-4.8, -2). The early return keeps the stem and paired leaves out of a tuft.
	if (form === "tuft") {
		for (const [x, y] of [p(-8, 2), p(8, 2), p(-5, 7), p(5, 7), p(0, 9.6)])
			b.line(green, [p(0, -9, 0.8), p(x * 0.6, (y - 6) / 2, 2.2), p(x, y, 0.2)], { flat: 0.4 });
		b.line(cloth(w.trim()), [p(-2, -5.6, 1.2, 2), p(2, -5.6, 1.2, 2)]);
		return;
	}
	b.line(green, [p(-2, -10, 0.8, -1), p(-0.6, 0, 0.9, -1), p(1.4, form === "bloom" ? 4 : 8, 0.7, -1)]);
	const pairs = form === "sprig" ? [-5, -0.6, 3.8] : form === "bundle" ? [-4, 1] : [-5.4, -1];
	// Pairs shorten up the stem: the first reaches 8.4 to each side, a sprig's third 6.4. Adding
	// `k` to the tip's height sets the right leaf 2 higher than the left.
	for (const [i, y] of pairs.entries())
		for (const k of [-1, 1])
			b.line(green, [p(-0.6, y, 0.5), p(k * (4.4 - i * 0.5), y + 1.6, 2.2), p(k * (8.4 - i), y + 4 + k, 0.2)], {
				flat: 0.4,
			});
	if (form === "sprig" || form === "sprout")
		b.line(green, [p(0.6, 4, 0.8), p(1, 7.4, 2), p(2, 10.6, 0.2)], { flat: 0.4 });
	if (form === "bloom")
		flower(
			b.place({ x: 1.4, y: 5.4, z: 2, size: 0.62 }),
			cloth(w.trim(["#f2eee2", "#ee92a8", "#d8453f", "#efb03e", "#8d9ade"])),
		);
	// `w.trim` is asked once per berry, so one bundle can mix colours.
	if (form === "bundle")
		for (const [x, y] of [p(-1.4, 6), p(2.4, 8.4), p(4, 5)])
			b.ball(satin(w.trim(["#d8453f", "#8d5cc0", "#efb03e"])), x, y, 1.9, { z: 1 });
};

const mushroom: Design = (b, w) => {
	b.turned(cloth("#f0e2c6"), [p(-9, 0), p(-8.6, 3), p(-2, 2.4), p(0, 3)]);
	const hat = satin(w.colour(["#b8473f", "#a4506a", "#c9743a", "#8a5a9c", "#d9c7a0", "#6f8fa0"]));
	b.turned(hat, [p(-2.4, 0), p(-1.8, 8.4), p(1.4, 8.6), p(5.4, 6), p(8, 2.4), p(8.6, 0)]);
	for (const [x, y, r] of [p(-3.4, 3.6, 1.5), p(2.4, 5, 1.3), p(4.6, 1, 1.3), p(-0.6, 0.6, 1.1)])
		b.ball(pale, x, y, r, { z: 7 });
};

const scroll: Design = (b, w) => {
	const seal = satin(w.colour());
	const s = b.place({ turn: 45 });
	// Only the rolled scroll uses the turned bench `s`; the open sheet goes on `b` and gets its
	// slant from its corner points.
	if (w.chance() < 0.5) {
		s.line(parchment, [p(0, -9, 3.7), p(0, 9, 3.7)]);
		for (const y of [-1, 1]) s.ball(cloth("#c9a86a"), 0, y * 11.6, 2.2, { ry: 1.4, z: 1 });
		s.line(seal, [p(-2.6, 0, 1.3, 2.6), p(2.6, 0, 1.3, 2.6)]);
		s.ball(seal, 0, 0, 2.2, { z: 4 });
	} else {
		b.plate(parchment, [p(-6, 7), p(7.4, 7), p(6, -7), p(-7.4, -7)], { bevel: 0.2, high: 0.6 });
		b.line(cloth("#dcc088"), [p(-7.4, 7.8, 1.9, 1), p(8, 7.8, 1.9, 1)]);
		b.line(cloth("#dcc088"), [p(-8.6, -7.8, 1.9, 1), p(6.8, -7.8, 1.9, 1)]);
		for (const y of [3.4, 1]) b.line(ink("#b08a5c"), [p(-3.4, y, 0.55, 2), p(3.6, y, 0.55, 2)]);
		b.plate(
			seal,
			star(6, 3, 1.8).map(([x, y]) => [x, y - 3]),
			{ z: 2, middle: [0, -3] },
		);
	}
};

const letter: Design = (b, w) => {
	const s = b.place({ turn: w.pick([0, 0, 27, -27]) });
	const paper = cloth(w.colour(["#fbf4e6", "#f2dcb4", "#f0c9c4", "#cfe0e6"]));
	s.plate(paper, [p(-9.6, 6.4), p(9.6, 6.4), p(9.6, -6.4), p(-9.6, -6.4)], { bevel: 0.15, high: 0.6 });
	s.line(ink("#c9a86a"), [p(-8.4, 5.6, 0.6, 2), p(0, -1.4, 0.6, 2), p(8.4, 5.6, 0.6, 2)]);
	const seal = satin(w.trim(["#b8473f", "#4a78b4", "#6f9a48", "#8a5a9c"]));
	// Either seal sits at depth 3, above the fold at 2. The heart is scaled before it is moved:
	// its lowest point goes from -9 to -3.24, then to -4.04.
	if (w.chance() < 0.6) s.plate(seal, round(2.9, 2.9, 0, -0.6), { z: 3, middle: [0, -0.6] });
	else
		s.plate(
			seal,
			HEART.map(([x, y]) => [x * 0.36, y * 0.36 - 0.8]),
			{ z: 3, middle: [0, -0.8] },
		);
};

const ticket: Design = (b, w) => {
	const s = b.place({ turn: -18 });
	const paper = cloth(w.colour(["#efc07a", "#f0a8a0", "#a8d0b4", "#b8c8e8", "#e6dcc4"]));
	s.plate(paper, [p(-10, 5), p(10, 5), p(9, 0), p(10, -5), p(-10, -5), p(-9, 0)], { bevel: 0.12, high: 0.5 });
	s.line(ink("#a07a52"), [p(4.4, 3.8, 0.55, 2), p(4.4, -3.8, 0.55, 2)]);
	s.plate(satin(w.trim()), w.chance() < 0.5 ? star(5, 3.8, 1.8).map(([x, y]) => [x - 3, y]) : round(3, 3, -3, 0), {
		z: 1.6,
		middle: [-3, 0],
	});
};

const box: Design = (b, w) => {
	const form = w.form(["gift", "chest", "crate", "gift"]);
	const s = b.place({ nod: 28, swing: 32, y: -0.6 });
	if (form === "gift") {
		const paper = satin(w.colour());
		const band = satin(w.trim(["#f2eee2", "#e0ad45", "#d8453f", "#58cfc0"]));
		s.box(paper, 11.4, 8.6, 11.4, { y: -1.6 });
		s.box(paper, 12.6, 2.6, 12.6, { y: 3.4 });
		// The bands are slightly larger than the lid, 12.8 against 12.6, so they lie on the paper
		// instead of sinking into it.
		s.box(band, 2.6, 11.4, 12.8, { y: -0.6 });
		s.box(band, 12.8, 11.4, 2.6, { y: -0.6 });
		// The bow is drawn on `b`, not `s`, so it doesn't tilt with the box.
		for (const k of [-1, 1])
			b.line(band, [p(0, 5.4, 1, 12), p(k * 3.4, 8.6, 1.9, 12), p(k * 5.4, 6.6, 1, 12)], { flat: 0.6 });
	} else if (form === "chest") {
		const plank = cloth(w.colour(["#a8703f", "#8a5636", "#b8473f", "#54617a"]));
		s.box(plank, 14, 7, 9, { y: -3 });
		s.line(plank, [p(-6.4, 1.4, 4.5), p(6.4, 1.4, 4.5)]);
		for (const x of [-5.4, 5.4]) s.box(gold, 1.8, 7.4, 9.6, { x, y: -3 });
		s.box(gold, 3.4, 4, 1, { z: 5, y: 0 });
	} else {
		s.box(cloth("#b98a54"), 12, 11, 12);
		for (const k of [-1, 1]) {
			s.box(wood, 12.6, 2, 12.6, { y: k * 4.6 });
			// Posts are 12.5 deep and rails 12.6, so their faces don't share a plane where they
			// cross.
			s.box(wood, 2, 11, 12.5, { x: k * 5.2 });
		}
	}
};

const pouch: Design = (b, w) => {
	const hide = cloth(w.colour(["#a8703f", "#8a5636", "#b8473f", "#6f9a48", "#5a5aa2", "#d6a53c"]));
	b.turned(hide, [p(-9.4, 0), p(-9, 5.4), p(-5.4, 8), p(-1, 7), p(3, 3.4), p(4, 2.8)]);
	// Starts at the bag's last point, (4, 2.8), so the pinched neck has no gap; the cord then
	// wraps it at radius 3.7.
	b.turned(hide, [p(4, 2.8), p(6, 3.8), p(8.4, 5), p(8.2, 0)]);
	b.turned(satin(w.trim(["#e0ad45", "#efe3c8", "#d8453f"])), [p(3, 3.7), p(4.8, 3.7)]);
	const sign = w.form(["coin", "patch", "none"]);
	if (sign === "coin") b.plate(gold, round(2.9, 2.9, 0, -4), { z: 7.4, middle: [0, -4], high: 0.8 });
	if (sign === "patch") b.place({ x: 1.6, y: -4.4, z: 8 }).box(cloth(w.trim()), 4.4, 4, 0.6);
};

const candle: Design = (b, w) => {
	b.turned(cloth(w.colour(["#f2eee2", "#d8453f", "#8d5cc0", "#5fae4e", "#efb03e"])), [
		p(-8, 3.4),
		p(2.6, 3.2),
		p(2.8, 0),
	]);
	b.place({ nod: 24, y: -8 }).turned(metal("#d0a54a"), [p(-1, 4), p(0.6, 8), p(1.2, 7)]);
	b.line(dark, [p(0, 2.6, 0.5, 1), p(0, 4.4, 0.5, 1)]);
	b.line(fire, [p(0, 5.4, 1.9, 2), p(-0.4, 7.4, 1.5, 2), p(0.4, 10.6, 0.2, 2)]);
};

const jar: Design = (b, w) => {
	const filling = glass(w.colour(["#efb03e", "#d8453f", "#f2eee2", "#8aa83c", "#8d5cc0", "#b5653a"]));
	b.turned(filling, [p(-9.4, 0), p(-9.2, 6.4), p(-7.4, 7.6), p(0.6, 7.6), p(3, 5.8)]);
	b.turned(clear, [p(2.8, 5.8), p(4.6, 5.8)]);
	b.turned(cloth(w.trim()), [p(3.6, 6.9), p(7.6, 6.4), p(8.4, 0)]);
	b.plate(parchment, [p(-3, -1), p(3, -1), p(3, -6), p(-3, -6)], { z: 7.2, high: 0.2, middle: [0, -3.5] });
};

/**
 * `satisfies` checks that each value is a `Design` but keeps the exact keys in the type, which a
 * `Record<string, Design>` annotation would lose.
 */
export const REMEDIES = { potion, herb, mushroom, scroll, letter, ticket, box, pouch, candle, jar } satisfies Record<
	string,
	Design
>;
