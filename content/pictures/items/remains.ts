// What creatures leave behind, and what grows in their meadows.

import type { Material } from "../../drawing/materials";
import type { Bench, Spot } from "../drawing/bench";
import { p } from "../drawing/point";
import { cloth, dark, glass, linen, pale, satin } from "../drawing/stuffs";
import { HEART } from "./shapes";
import type { Design } from "./whim";

/**
 * Used by claw, tail and hide, for the main colour as well as for the trim.
 */
export const FURS = ["#b07a48", "#f2eee2", "#8f8c98", "#e0a85c", "#5d4a48", "#c9a0a0", "#7fa06a", "#8a7ab0"];

/**
 * The same shape as the callback of drawIcon, so whatever returns a Draw can be made into an icon
 * without a whim.
 */
type Draw = (b: Bench) => void;

/**
 * Takes the material first and the bench later. That lets the same body be drawn in a fixed
 * material as well as in the one that jelly chooses by whim; fluff, feather and clover are split
 * in the same way.
 */
export const jellyOf =
	(body: Material): Draw =>
	(b) => {
		// Height and radius again: the widest point, 8.8, is low down at -5.4, so the lump looks
		// as if it sagged.
		b.turned(body, [p(-7.8, 0), p(-7.6, 7), p(-5.4, 8.8), p(-1, 7.8), p(3.4, 4.4), p(6.6, 1.4), p(7.4, 0)]);
		for (const [x, y, r] of [p(3.4, -4.4, 1.3), p(0.6, -1.4, 0.8)]) b.ball(pale, x, y, r, { z: 7.4, rz: 0.8 });
	};
const jelly: Design = (b, w) => jellyOf(glass(w.colour(["#62c8d8", "#ee92a8", "#8ad06a", "#f0b04a", "#a08ae0"])))(b);

export const fluffOf =
	(wool: Material): Draw =>
	(b) => {
		// Eight puffs, 45 degrees apart, form the bumpy rim. They reach about 9.7 from the centre,
		// while the large ball drawn next covers just 7.6, so around 2 of each puff shows.
		for (let i = 0; i < 8; i++) {
			const a = (i / 8) * 2 * Math.PI + 0.2;
			b.ball(wool, Math.sin(a) * 6.6, Math.cos(a) * 6.2, 3.1, { group: 3, lift: 0.08 });
		}
		b.ball(wool, 0, 0, 7.6, { z: 2, group: 3, lift: 0.08 });
		// The curls lie at depth 9 to 9.4, close to the front of the large ball, which reaches 2 +
		// 7.6 = 9.6; much less would sink them into the wool.
		for (const [x, y] of [p(-3, 2.4), p(3, 0), p(-1.6, -3.6)])
			b.line(wool, [p(x - 1.8, y - 0.6, 0.6, 9), p(x, y + 0.8, 0.6, 9.4), p(x + 1.6, y - 0.6, 0.6, 9)], {
				group: 3,
				lift: -0.42,
			});
	};
const fluff: Design = (b, w) => fluffOf(cloth(w.colour(["#cfe0a0", "#f2eee2", "#f0c9d0", "#c9c2dc", "#e8d49a"])))(b);

export const featherOf =
	(vane: Material): Draw =>
	(b) => {
		const s = b.place({ turn: 40 });
		s.line(vane, [p(-0.6, -7, 1), p(-0.8, -3, 3), p(-0.4, 4, 3.6), p(1, 12.4, 0.2)], { flat: 0.4 });
		// The quill begins at -13.4 and the vane only at -7, which leaves the lower end bare. Its
		// depth of about 1.2 keeps it in front of the vane.
		s.line(cloth("#cdbfa8"), [p(0, -13.4, 0.6, 1.2), p(0, 0, 0.6, 1.3), p(0.6, 8, 0.5, 1.2)]);
	};
const feather: Design = (b, w) => {
	featherOf(cloth(w.colour(["#f6f2e8", "#d8453f", "#4384d6", "#5fae4e", "#b07a48", "#4a4456", "#efb03e"])))(b);
	// The band is drawn in a frame of its own, so its turn of 40 must equal the one in featherOf,
	// or the band would lie askew on the vane.
	if (w.chance() < 0.3)
		b.place({ turn: 40 }).line(cloth(w.trim()), [p(-2.6, 5, 1.1, 2), p(2.8, 5, 1.1, 2)], { flat: 0.4 });
};

export const cloverOf =
	(green: Material, leaves = 3): Draw =>
	(b) => {
		b.line(green, [p(0, 0, 0.8, -2), p(1, -5, 0.8, -2), p(3.4, -10, 0.8, -2)]);
		// Each leaf is moved 5.6 outwards in its own frame, and the turn then swings it round the
		// centre. Three leaves stand at 0, 120 and 240 degrees; four get 45 more and stand at 45,
		// 135, 225 and 315, like a cross on its side.
		for (let i = 0; i < leaves; i++)
			b.place({ turn: (i * 360) / leaves + (leaves === 4 ? 45 : 0), y: 1 }).plate(
				green,
				HEART.map(([x, y]) => [x * 0.53, y * 0.53 + 5.6]),
				{ bevel: 0.5, high: 1.4, middle: [0, 5.6] },
			);
	};
const clover: Design = (b, w) =>
	cloverOf(cloth(w.colour(["#5fae4e", "#8ab84a", "#4f9a64"])), w.chance() < 0.3 ? 4 : 3)(b);

const horn: Design = (b, w) => {
	const shell = satin(w.colour(["#efe6cd", "#b07a48", "#5d4a48", "#d8a05a", "#b8473f", "#8f9cb0"]));
	// The bend moves the tip to the right and the belly to the left: at 4 the belly is at -3.2, at
	// 8 it is at -4.4. The upper band below uses the same number, so it stays on the horn however
	// strongly that curves.
	const bend = w.between(4, 8);
	b.line(shell, [p(-6, -7.4, 4), p(-2 - bend * 0.3, -1, 3.3), p(-1, 5, 2.1), p(bend, 10, 0.2)]);
	for (const [x, y, r] of [p(-6.4, -4.6, 3.9), p(-4.4 - bend * 0.2, -1.4, 3.3)])
		b.line(cloth("#a98a64"), [p(x - r, y - 1, 0.6, 3), p(x + r, y + 0.6, 0.6, 3)]);
};

const fang: Design = (b, w) => {
	const tooth = satin(w.colour(["#f4ecd6", "#e6d2a4", "#cfd6da"]));
	const s = b.place({ turn: w.between(-30, 20) });
	if (w.chance() < 0.5) s.line(tooth, [p(0, 6, 4.4), p(1, 0, 3.6), p(-1.4, -9.6, 0.2)], { flat: 0.7 });
	else for (const x of [-4.6, 4.6]) s.line(tooth, [p(x, 5, 3.2), p(x, -1, 2.4), p(x * 0.7, -8.6, 0.2)], { flat: 0.7 });
	// The gum is laid over the roots at depth 2 and hides where the teeth begin.
	s.line(cloth("#c98a72"), [p(-3.4, 7.4, 1.7, 2), p(3.4, 7.4, 1.7, 2)]);
};

const claw: Design = (b, w) => {
	const nail = satin(w.colour(["#4a4456", "#efe6cd", "#b07a48", "#b8473f", "#6f8fa0"]));
	const paw = cloth(w.trim(FURS));
	for (const [x, y] of [p(-6, 0), p(0, 2.4), p(6, 0)])
		b.line(nail, [p(x * 0.8, y, 2), p(x, y + 5, 1.6), p(x + 2.4, y + 8.4, 0.2)]);
	b.line(paw, [p(-4.4, -3, 4.4, 1), p(4.4, -3, 4.4, 1)], { group: 2 });
	// Adding x gives each toe a group of its own (15.2, 20 and 24.8), apart from the paw's group
	// 2.
	for (const x of [-4.8, 0, 4.8]) b.ball(paw, x, -0.4, 2.8, { z: 4, group: 20 + x });
};

const bones: Design = (b, w) => {
	const m = cloth(w.colour(["#f0e8d0", "#dccfae", "#c9c2cc"]));
	// Draws one bone in whatever frame it is given, so the second can be the same bone leaned the
	// other way and set 6 further back.
	const one = (s: Bench): void => {
		s.line(m, [p(0, -7, 1.7), p(0, 7, 1.7)], { group: 1 });
		for (const y of [-8.4, 8.4]) for (const x of [-1.8, 1.8]) s.ball(m, x, y, 2.3, { group: 1 });
	};
	one(b.place({ turn: 45 }));
	if (w.chance() < 0.4) one(b.place({ turn: -45, z: -6 }));
};

const skull: Design = (b, w) => {
	const m = cloth(w.colour(["#f0e8d0", "#dccfae", "#c9d2c0", "#8f8c98"]));
	b.ball(m, 0, 2, 8.2, { ry: 7.6, group: 1 });
	// The jaw shares group 1 with the dome, so both count as one piece of bone.
	b.line(m, [p(-2.6, -6, 2.7, 2), p(2.6, -6, 2.7, 2)], { group: 1 });
	for (const k of [-1, 1]) b.ball(dark, k * 3.4, 0.6, 2.2, { ry: 2.5, z: 7 });
	b.line(dark, [p(0, -2.6, 0.6, 8), p(0, -3.4, 0.7, 8)]);
	b.line(dark, [p(-2.4, -6.4, 0.4, 6), p(2.4, -6.4, 0.4, 6)]);
	if (w.chance() < 0.3) for (const k of [-1, 1]) b.line(m, [p(k * 6, 6.4, 2), p(k * 9, 9.4, 0.3)]);
};

const shell: Design = (b, w) => {
	const m = satin(w.colour(["#f0c9a0", "#e9a0a0", "#c8b8dc", "#a8c4c8", "#d8a05a"]));
	// The fan fills two of the three entries on purpose of weight; the snail has one. The snail is
	// a single line of 16 points that winds inwards for a little over one and a half turns, while
	// it thins from 3.6 to 1.5 and rises to depth 7.5.
	const form = w.form(["fan", "snail", "fan"]);
	if (form === "fan") {
		// Seven ribs spread from one foot. The middle one ends at (0, 7), the outermost at about
		// (8.2, 0). Depth falls from 2 to 0.8 towards the sides, so the middle rib is foremost,
		// and each rib has its own group, 7 to 13.
		for (let i = -3; i <= 3; i++) {
			const a = i * 0.38;
			b.line(
				m,
				[
					p(Math.sin(a) * 1, -6.6, 0.9, 2 - Math.abs(i) * 0.4),
					p(Math.sin(a) * 9, Math.cos(a) * 12 - 5, 2.4, 2 - Math.abs(i) * 0.4),
				],
				{ group: 10 + i },
			);
		}
		b.ball(m, 0, -7.4, 2.4, { z: 3 });
	} else
		b.line(
			m,
			Array.from(
				{ length: 16 },
				(_, i) =>
					[Math.sin(i * 0.68) * (8 - i * 0.5), Math.cos(i * 0.68) * (7 - i * 0.42), 3.6 - i * 0.14, i * 0.5] as const,
			),
		);
};

const eye: Design = (b, w) => {
	const iris = glass(w.colour(["#d8453f", "#5fae4e", "#4384d6", "#efb03e", "#8d5cc0"]));
	// Each ball has to stand out in front of the one before it. Centre depth plus radius gives 8.4
	// for the white, 10.2 for the iris, 11 for the pupil and 12.9 for the glint.
	b.ball(satin("#f6efe2"), 0, 0.6, 8.4);
	b.ball(iris, 1.4, 0, 4.2, { z: 6 });
	b.ball(dark, 1.8, 0, 2, { z: 9 });
	b.ball(pale, 0.4, 1.8, 0.9, { z: 12 });
	for (const [x, y] of [p(-6, -6), p(-2, -8.6)])
		b.line(cloth("#c9626a"), [p(x * 0.8, y * 0.8, 1), p(x * 1.3, y * 1.25, 0.5)]);
};

const tail: Design = (b, w) => {
	const fur = cloth(w.colour(FURS));
	const tip = cloth(w.trim(["#f2eee2", "#4a4456", "#e0a85c"]));
	// Fur and tip both take their thickness from this one number, so they meet without a step: at
	// 4 the fur ends 4 thick and the tip starts at 3.8.
	const wide = w.between(2.4, 4);
	b.line(fur, [p(-8, -8, 1.4), p(-4, -6, wide * 0.7), p(2, -1.4, wide), p(4, 3, wide)], { group: 1 });
	b.line(tip, [p(4, 4, wide * 0.95), p(2, 8.4, wide * 0.6), p(-1.4, 10.4, 0.2)], { group: 1 });
};

const hide: Design = (b, w) => {
	const fur = cloth(w.colour(FURS));
	const skin: Spot[] = [
		p(-3, 8),
		p(0, 10),
		p(3, 8),
		p(8.6, 9),
		p(7, 3),
		p(6.4, -3),
		p(9, -8.4),
		p(3, -7),
		p(0, -10),
		p(-3, -7),
		p(-9, -8.4),
		p(-6.4, -3),
		p(-7, 3),
		p(-8.6, 9),
	];
	b.plate(fur, skin, { bevel: 0.3, high: 1 });
	const mark = cloth(w.trim(FURS));
	// Spots or stripes, both raised to about the hide's height of 1 so that they show on top.
	if (w.chance() < 0.6)
		for (const [x, y, r] of [p(-2.4, 3, 1.6), p(2.8, 0, 1.9), p(-1.4, -4, 1.5)])
			b.ball(mark, x, y, r, { z: 1, rz: 0.6 });
	else for (const y of [4, 0, -4]) b.line(mark, [p(-3.4, y, 0.8, 1.4), p(3.4, y, 0.8, 1.4)]);
};

const batWing: Design = (b, w) => {
	const skin = satin(w.colour(["#7a5a98", "#5a5468", "#a8503a", "#5a7a5a", "#4a5a8c"]));
	b.plate(
		skin,
		[
			p(-9, 1),
			p(-8, 7),
			p(-4, 9.6),
			p(3, 8.4),
			p(10, 3),
			p(9.4, -6),
			p(6, -1.4),
			p(3, -8),
			p(0.2, -1.8),
			p(-4, -8),
			p(-5.4, -1.4),
		],
		{ bevel: 0.3, high: 1, middle: [0, 3], group: 6 },
	);
	// The ribs run from one joint to just short of three corners of the outline, such as (3, -7)
	// for the corner (3, -8). If the outline changes, these ends have to follow.
	for (const [x, y] of [p(9.2, -5), p(3, -7), p(-4, -7)])
		b.line(skin, [p(-4, 8.4, 0.7, 1.4), p(x, y, 0.5, 1.4)], { group: 6, lift: 0.22 });
	b.line(skin, [p(-8.4, 1, 0.9, 2), p(-6.6, 7, 1.2, 2), p(-4, 9.6, 1, 2), p(-4.4, 11.4, 0.3, 2)], {
		group: 6,
		lift: 0.14,
	});
};

/**
 * Draws either a butterfly's pair of wings, mirrored by k, or a single bird's wing. The first case
 * returns early, so nothing of the second is added to it.
 */
const wing = (b: Bench, m: Material, edge: Material, butterfly: boolean): void => {
	if (butterfly) {
		for (const k of [-1, 1]) {
			b.line(m, [p(k * 1, 0.6, 1), p(k * 5.4, 4.6, 4.4), p(k * 7.4, 6.4, 3.6)], { flat: 0.4 });
			// A depth of -1 puts the lower wings behind the upper ones.
			b.line(m, [p(k * 1, -1, 1, -1), p(k * 4.6, -5.4, 3.4, -1), p(k * 5.4, -7, 2.4, -1)], { flat: 0.4 });
			b.ball(edge, k * 6.8, 5.6, 2, { z: 2, rz: 0.6 });
			b.ball(edge, k * 4.8, -5.8, 1.3, { z: 2, rz: 0.6 });
		}
		b.line(cloth("#5d4038"), [p(0, 4.6, 1.2, 3), p(0, -6, 0.9, 3)]);
		return;
	}
	// Four long feathers fan out from almost one root. Depth is 4 - i, so the topmost lies in
	// front and each next one is tucked behind it. For the first, the midpoint is (2.2, 3.8) on
	// the way to its tip at (9.6, 8.6).
	for (const [i, [x, y]] of [p(9.6, 8.6), p(10, 3.4), p(8.4, -1.8), p(5.4, -5.8)].entries()) {
		b.line(
			m,
			[p(-6.4, -4.6 + i * 0.4, 1.3, 4 - i), p((x - 6) / 2 + 0.4, (y - 3) / 2 + 1, 2.5, 4 - i), p(x, y, 0.4, 4 - i)],
			{ flat: 0.45 },
		);
	}
	// At depth 5 the leading edge lies in front of all four feathers and covers their roots.
	b.line(edge, [p(-8, -7, 1.5, 5), p(-5.4, -2, 2, 5), p(0, 3, 1.7, 5), p(6, 7.4, 0.9, 5)]);
};

const birdWing: Design = (b, w) =>
	wing(
		b,
		cloth(w.colour(["#f2eee2", "#9cc8e0", "#b07a48", "#4a4456", "#f0c9a0"])),
		cloth(w.trim(["#cfdbe6", "#e0ad45", "#8a7a94"])),
		false,
	);

const butterflyWing: Design = (b, w) =>
	wing(
		b,
		satin(w.colour(["#4a9fd6", "#ee8b34", "#ee92a8", "#8d5cc0", "#8ab84a"])),
		satin(w.trim(["#f2eee2", "#f0c53c", "#4a4456"])),
		true,
	);

/**
 * Fixed colours and no whim, so this wing and the next come out the same on each call.
 */
export const flyWing = (b: Bench): void => wing(b, cloth("#bfe3ea"), cloth("#f2eee2"), false);

export const returnWing = (b: Bench): void => wing(b, satin("#ee8b34"), satin("#fbe6a0"), true);

const leg: Design = (b, w) => {
	const chitin = satin(w.colour(["#7a4a34", "#4a4456", "#b8473f", "#6f7a48", "#c9843f"]));
	b.line(chitin, [p(-8.4, -8, 0.4), p(-6, -1, 1.3), p(-4, 5.4, 1.8)]);
	// Starts a little beside the end of the first segment, which makes the joint visible.
	b.line(chitin, [p(-3.4, 6, 2), p(3, 5, 1.6), p(8.6, -1, 1.3)]);
	for (const [x, y] of [p(-6.4, -3), p(-1, 6.4), p(4.4, 4.4)]) b.line(chitin, [p(x, y, 0.7), p(x - 2, y + 2.4, 0.2)]);
};

const scale: Design = (b, w) => {
	const m = satin(w.colour(["#5fae8e", "#d8453f", "#4384d6", "#8f8c98", "#efb03e", "#8d5cc0"]));
	const one: Spot[] = [p(-3.4, 5), p(3.4, 5), p(5.6, 1), p(4.4, -3.4), p(0, -6.4), p(-4.4, -3.4), p(-5.6, 1)];
	// Here the third and fourth numbers are depth and turn, not thickness and depth. Depths of 0,
	// 2 and 4 make each scale overlap the ones before it.
	for (const [x, y, z, turn] of [p(-4.4, 3.4, 0, -24), p(4.4, 3, 2, 20), p(-0.6, -3, 4, -4)])
		b.place({ x, y, z, turn, size: 0.88 }).plate(m, one, { high: 1.6, bevel: 0.6 });
};

const heart: Design = (b, w) => {
	b.plate(satin(w.colour(["#d8453f", "#b62f45", "#8d5cc0", "#6a6478", "#e0ad45"])), HEART, { bevel: 0.5, high: 3 });
	// The seam zigzags at depth 4, in front of the heart's height of 3.
	if (w.chance() < 0.4) b.line(linen, [p(-4, 2, 0.6, 4), p(-1, -1, 0.6, 4), p(1, 1, 0.6, 4), p(4, -2, 0.6, 4)]);
};

/**
 * The keys are the kinds that NOUNS, SLOTS and CLASSES refer to. A new design here is found by
 * name only once NOUNS lists words for it, and renaming one means renaming it there too.
 */
export const REMAINS = {
	jelly,
	fluff,
	feather,
	clover,
	horn,
	fang,
	claw,
	bones,
	skull,
	shell,
	eye,
	tail,
	hide,
	batWing,
	birdWing,
	butterflyWing,
	leg,
	scale,
	heart,
} satisfies Record<string, Design>;
