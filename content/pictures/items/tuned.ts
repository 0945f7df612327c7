// Things drawn one by one: what new players own, and what the first creatures leave behind.

import type { Bench } from "../drawing/bench";
import { star } from "../drawing/bench";
import { p } from "../drawing/point";
import { cloth, glass, gold, iron, leather, metal, satin, steel, wood } from "../drawing/stuffs";
import { card } from "./cards";
import { CLOTHES } from "./clothes";
import { HATS } from "./hats";
import { cloverOf, featherOf, fluffOf, flyWing, jellyOf, returnWing } from "./remains";
import { flask } from "./remedies";
import { Whim } from "./whim";

/**
 * Gives a set of items fixed pictures, looked up by file name, where other designs leave the look
 * to a whim. `blade`, `wand` and `potion` are makers: they take materials and sizes and return the
 * `Draw` that later paints on a bench. The other pictures are written out in full or borrowed from
 * the clothes, hats, remains and cards. `SHOWS` leads from an item number to a name and `NAMED`
 * from that name to its picture, and several numbers may share one. `NAMED` has plain strings for
 * keys, so the compiler doesn't compare the two tables; rename in both.
 */
type Draw = (b: Bench) => void;

const blade =
	(m = steel, to = 13.6, wide = 1.9): Draw =>
	(b) => {
		const s = b.place({ turn: 45 });
		// The blade keeps its full width up to `wide` * 2.4 short of the point, then narrows to
		// 0.15. With the defaults that is from 9.04 to 13.6, so a wider blade also gets a longer
		// taper.
		s.line(m, [p(0, -3, wide), p(0, to - wide * 2.4, wide), p(0, to, 0.15)], { flat: 0.5 });
		s.line(gold, [p(-4, -4.4, 1.1), p(4, -4.4, 1.1)]);
		s.line(leather, [p(0, -5.4, 1.15), p(0, -9.6, 1.1)]);
		s.ball(gold, 0, -11.2, 1.6);
	};

const knife: Draw = (b) => {
	const s = b.place({ turn: 45, size: 1.12, x: -0.6, y: -0.6 });
	s.line(steel, [p(0, -1, 1.8), p(-0.5, 5, 2), p(1.2, 10.6, 0.15)], { flat: 0.5 });
	s.line(iron, [p(-2.4, -1.8, 1), p(2.4, -1.8, 1)]);
	s.line(wood, [p(0, -2.6, 1.3), p(0, -8.4, 1.5)]);
};

/**
 * `head` draws on the same turned bench as the rod, so it uses the rod's own coordinates: the rod
 * ends at y = 5 and heads start at about that height to look attached.
 */
const wand =
	(head: (s: Bench) => void, rod = wood): Draw =>
	(b) => {
		const s = b.place({ turn: 45 });
		s.line(rod, [p(0, -14, 0.95), p(0, 5, 1.2)]);
		s.line(gold, [p(0, 3.4, 1.6), p(0, 4.6, 1.6)]);
		head(s);
	};

const curved = wand((s) => {
	// Begins exactly at the rod's end, (0, 5), and curls round the glass ball.
	s.line(wood, [p(0, 5, 1.3), p(-3.4, 8, 1.4), p(-1.6, 12.6, 1.4), p(3, 12, 1.2), p(3.4, 8.8, 0.7)]);
	s.ball(glass("#58cfc0"), 0.4, 8.6, 2);
});

const potion =
	(hex: string, shape = "round"): Draw =>
	(b) => {
		// No stopper is passed, so these bottles get the wooden default. `shape` must be one that
		// `flask` knows.
		flask(b, shape, glass(hex));
	};

const jur: Draw = (b) => {
	const s = b.place({ turn: 45 });
	// `k` mirrors one handle bar and one side blade to the left and right; the longer middle blade
	// follows, on the centre line.
	for (const k of [-1, 1]) {
		s.line(gold, [p(k * 3.2, -11.6, 0.9), p(k * 3.4, -2, 1)]);
		s.line(steel, [p(k * 3, -1, 1.5), p(k * 5, 4, 1.4), p(k * 5.6, 9, 0.15)], { flat: 0.5 });
	}
	for (const y of [-9, -5.4]) s.line(leather, [p(-3, y, 1.1), p(3, y, 1.1)]);
	s.line(steel, [p(0, -1, 2.5), p(0, 7, 2), p(0, 14.8, 0.15)], { flat: 0.45 });
	s.line(gold, [p(-4.2, -1.6, 1.2), p(4.2, -1.6, 1.2)]);
	s.ball(glass("#58cfc0"), 0, -1.4, 1.6, { z: 2 });
};

const guard: Draw = (b) => {
	// Twenty points, 18 degrees apart, without repeating the first: this is the outline of a
	// filled plate, not a line that has to be led back to its start.
	const ring = (r: number): [number, number][] =>
		Array.from({ length: 20 }, (_, i) => [Math.sin((i * Math.PI) / 10) * r, Math.cos((i * Math.PI) / 10) * r]);
	b.plate(iron, ring(10), { bevel: 0.14, high: 1 });
	// Radius 8 inside the iron's 10 leaves a rim 2 wide.
	b.plate(wood, ring(8), { bevel: 0.4, high: 1.2, z: 1, slope: 0.5 });
	for (const x of [-3.6, 3.6]) b.line(cloth("#6f4a2c"), [p(x, 6, 0.5, 1.8), p(x, -6, 0.5, 1.8)]);
	b.ball(iron, 0, 0, 3, { z: 2 });
};

const cottonShirt: Draw = (b) => {
	const cotton = cloth("#f0e4ca");
	for (const k of [-1, 1]) b.line(cotton, [p(k * 5, 5.4, 2.6), p(k * 8, 0.4, 2.5)], { flat: 0.8 });
	b.turned(cotton, [p(-9.6, 6.4), p(-2, 5.6), p(3, 6), p(6, 6), p(8.4, 3)], { deep: 0.6 });
	b.line(satin("#b8473f"), [p(-2.8, 8, 0.9, 2.6), p(0, 4.8, 0.9, 3.8), p(2.8, 8, 0.9, 2.6)]);
	for (const y of [2.4, 0]) b.line(cloth("#c9a86a"), [p(-0.8, y, 0.5, 4), p(0.8, y, 0.5, 4)]);
};

const silkRobe: Draw = (b) => {
	const silk = satin("#7f8fd6");
	// Sleeve and gold cuff are mirrored together; the cuff crosses the sleeve's end at x = 9 on
	// each side.
	for (const k of [-1, 1]) {
		b.line(silk, [p(k * 4.6, 5.4, 2.3), p(k * 7.4, 0, 2.6), p(k * 9, -4.4, 3.1)], { flat: 0.8 });
		b.line(gold, [p(k * 7, -5.4, 1, 2), p(k * 11.4, -4.4, 1, 2)]);
	}
	b.turned(silk, [p(-10, 8.6), p(-2, 6), p(1, 5), p(5, 6), p(7.6, 4.2), p(8.6, 2.4)], { deep: 0.6 });
	b.line(satin("#f7f0e0"), [p(0, 6, 1, 4), p(0, -2, 1.2, 4), p(0, -10, 1.7, 5.4)], { flat: 0.4 });
	b.turned(gold, [p(-1.4, 5.5), p(0.6, 5.3)], { deep: 0.7 });
	b.line(gold, [p(-2.8, 8, 0.9, 2.4), p(0, 5.6, 0.9, 4.4), p(2.8, 8, 0.9, 2.4)]);
};

const wizardHat: Draw = (b) => {
	const felt = cloth("#54509c");
	const s = b.place({ nod: 24, y: -1 });
	s.turned(felt, [p(-6.4, 0.1), p(-6.2, 10.8), p(-5.4, 10.6), p(-4.8, 5)]);
	// The crown is a line that thins from 5.5 to 0.4 while it bends right, because a turned body,
	// like the brim, can't lean.
	s.line(felt, [p(0, -4.6, 5.5), p(0, -0.5, 4.3), p(1.2, 4, 2.7), p(5, 8.6, 1.2), p(7.4, 8, 0.4)]);
	s.turned(gold, [p(-4.8, 6), p(-2.8, 5.6)]);
	s.plate(
		gold,
		star(5, 3.2, 1.5).map(([x, y]) => [x, y + 1.4]),
		{ cut: true, bevel: 1, z: 4.6, middle: [0, 1.4] },
	);
};

const starSand: Draw = (b) => {
	const sand = cloth("#e8d08a");
	b.turned(sand, [p(-8.4, 0), p(-8, 9.6), p(-5.4, 6.4), p(-1, 2.4), p(0.4, 0)]);
	// Here the four numbers are x, y, outer radius and turn. The inner radius is kept at 0.46 of
	// the outer, about 2.02 for the 4.4 star, so all three have the same shape.
	for (const [x, y, r, turn] of [p(-4.4, -2, 3.2, 10), p(4, -4, 2.8, 40), p(0.6, 5, 4.4, 0)])
		b.place({ x, y, z: 7, turn }).plate(satin("#f6b84a"), star(5, r, r * 0.46), { cut: true, bevel: 1 });
};

/**
 * Made once when the module loads and reused each time the sandals are drawn; the other clothes
 * and hats in `NAMED` build a new `Whim` per drawing.
 */
const plain = new Whim(1, "");

/** Files that have a name of their own. */
export const NAMED: Record<string, Draw> = {
	red_potion: potion("#d8453f"),
	orange_potion: potion("#ee8b34"),
	yellow_potion: potion("#f0c53c"),
	white_potion: potion("#f2eee2"),
	blue_potion: potion("#4384d6", "drop"),
	green_potion: potion("#5fae4e", "tall"),
	fly_wing: flyWing,
	butterfly_wing: returnWing,
	cutter: blade(metal("#b9c4cf"), 12, 1.8),
	sword: blade(steel, 14.4, 2.1),
	knife,
	jur,
	rod: wand((s) => s.ball(satin("#d8453f"), 0, 7, 2.7)),
	wand: wand(
		(s) =>
			s.plate(
				gold,
				star(5, 5, 2.3).map(([x, y]) => [x, y + 8.4]),
				{ cut: true, bevel: 1, high: 2, middle: [0, 8.4] },
			),
		cloth("#7a4a34"),
	),
	staff: wand((s) => {
		// The prongs start at 4.6, inside the rod's end, and close around the ball at 9.
		for (const x of [-1, 1]) s.line(gold, [p(0, 4.6, 1.3), p(x * 3.6, 6.8, 1.1), p(x * 3.4, 11, 0.5)]);
		s.ball(glass("#4384d6"), 0, 9, 3.1, { z: 1 });
	}),
	arc_wand: curved,
	survivors_rod: wand((s) => {
		s.line(cloth("#6aa84a"), [p(0, 5, 0.6, 2), p(3.4, 7, 1.8, 2), p(5.4, 10.4, 0.2, 2)], { flat: 0.5 });
		s.ball(glass("#5fae4e"), 0, 9, 2.8);
	}, cloth("#e4d8bc")),
	piercing_staff: wand((s) => {
		for (const x of [-1, 1]) s.line(iron, [p(0, 4.4, 1.2), p(x * 3.8, 7, 1), p(x * 2.6, 11, 0.3)]);
		s.line(glass("#8d5cc0"), [p(0, 6, 1.9), p(0, 9, 2.1), p(0, 15, 0.2)]);
	}, cloth("#5a5478")),
	guard,
	cotton_shirt: cottonShirt,
	// The `Whim` is built inside the function, so each drawing starts from the same two arguments,
	// whatever was drawn before.
	mage_coat: (b) => CLOTHES.robe(b, new Whim(7, "violet coat")),
	silk_robe: silkRobe,
	hood: (b) => HATS.hood(b, new Whim(11, "brown hood")),
	muffler: (b) => CLOTHES.scarf(b, new Whim(4, "red muffler")),
	sandals: (b) => CLOTHES.sandals(b, plain),
	shoes: (b) => CLOTHES.boots(b, new Whim(15, "brown shoes")),
	egg_cap: (b) => HATS.eggCap(b, new Whim(3, "white")),
	wizard_hat: wizardHat,
	clover: cloverOf(cloth("#5fae4e")),
	jellopy: jellyOf(glass("#62c8d8")),
	feather: featherOf(cloth("#f6f2e8")),
	fluff: fluffOf(cloth("#cfe0a0")),
	star_sand: starSand,
	poring_card: (b) => card(b, cloth("#3f8a7c"), "jelly", glass("#7fd8e4")),
	fabre_card: (b) => card(b, cloth("#8a5a9c"), "grub", satin("#f0c98a")),
	lunatic_card: (b) => card(b, cloth("#3a4d86"), "rabbit", cloth("#f2eef6")),
};

/** Items that show one of them. */
export const SHOWS: Record<number, keyof typeof NAMED> = {
	501: "red_potion",
	502: "orange_potion",
	503: "yellow_potion",
	504: "white_potion",
	505: "blue_potion",
	506: "green_potion",
	601: "fly_wing",
	602: "butterfly_wing",
	701: "clover",
	909: "jellopy",
	914: "feather",
	915: "fluff",
	1061: "star_sand",
	1101: "cutter",
	1102: "sword",
	1201: "knife",
	1250: "jur",
	1601: "rod",
	1604: "wand",
	1607: "staff",
	1610: "arc_wand",
	1612: "arc_wand",
	1617: "piercing_staff",
	1618: "survivors_rod",
	1629: "piercing_staff",
	2101: "guard",
	2102: "guard",
	2301: "cotton_shirt",
	2303: "silk_robe",
	2321: "mage_coat",
	2401: "sandals",
	2403: "shoes",
	2501: "hood",
	2503: "muffler",
	4001: "poring_card",
	4005: "fabre_card",
	4014: "lunatic_card",
	5010: "egg_cap",
	5016: "wizard_hat",
};
