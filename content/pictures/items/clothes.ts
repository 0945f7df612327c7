// Coats, shields, cloaks, shoes and gloves.

import type { Material } from "../../drawing/materials";
import { type Bench, polygon, round, type Spot, star } from "../drawing/bench";
import { p } from "../drawing/point";
import { cloth, gold, leather, metal, satin } from "../drawing/stuffs";
import { jewel, PLATES } from "./shapes";
import type { Design } from "./whim";

interface Cut {
	/**
	 * Half width of the body at its lower edge, y -10.
	 */
	hem: number;
	/**
	 * How far the sleeve end drops below y 5: 4 ends it at y 1, 9 at y -4. A longer sleeve also
	 * reaches further out.
	 */
	sleeves: number;
	/**
	 * Thickness at the sleeve end. The two points before it stay at 2.3, so a larger value flares
	 * the sleeve and 2.3 keeps it even.
	 */
	cuffs: number;
}

/**
 * Draws sleeves first, then the body. With sleeves at 7 the right one bends at (8.1, 1.15) and
 * ends at (9.46, -2), and k mirrors it to the left.
 */
function coat(b: Bench, m: Material, { hem, sleeves, cuffs }: Cut): void {
	for (const k of [-1, 1])
		b.line(
			m,
			[
				p(k * 4.6, 5.2, 2.3),
				p(k * (6 + sleeves * 0.3), 5 - sleeves * 0.55, 2.3),
				p(k * (6.8 + sleeves * 0.38), 5 - sleeves, cuffs),
			],
			{ flat: 0.8 },
		);
	// The first number of these points is a height, the second a half width. The waist lies midway
	// between the hem and 5, so a hem of 6 gives 5.5.
	b.turned(m, [p(-10, hem), p(-2, (hem + 5) / 2), p(1, 4.9), p(5, 6), p(7.6, 4.2), p(8.4, 2.4)], { deep: 0.6 });
}

const shirt: Design = (b, w) => {
	const fabric = cloth(w.colour());
	// Coat and trimmings share this raised bench, so they keep their places on each other if the
	// shift changes.
	const s = b.place({ y: 0.8 });
	coat(s, fabric, { hem: 6, sleeves: w.pick([4, 7, 9]), cuffs: 2.3 });
	const trim = cloth(w.trim());
	s.line(trim, [p(-2.4, 8, 0.9, 2.4), p(0, 5.4, 0.9, 3.6), p(2.4, 8, 0.9, 2.4)]);
	// One detail per shirt. Each name needs a matching test below, because a name without one
	// would leave the shirt bare.
	const detail = w.form(["laces", "belt", "pocket", "stripes"]);
	if (detail === "laces") for (const y of [3.4, 1.2, -1]) s.line(trim, [p(-0.9, y, 0.55, 3.8), p(0.9, y, 0.55, 3.8)]);
	if (detail === "belt") s.turned(leather, [p(-3.4, 5.4), p(-1.2, 5.2)], { deep: 0.65 });
	if (detail === "pocket") s.place({ x: 2.6, y: -4.6, z: 4 }).box(trim, 3, 3, 0.6);
	// Each stripe is 1.3 high, the lowest from -7.4 to -6.1. Its deep of 0.65 exceeds the coat's
	// 0.6, as the belt's does.
	if (detail === "stripes")
		for (const y of [-7.4, -4, -0.6]) s.turned(trim, [p(y, 5.5), p(y + 1.3, 5.4)], { deep: 0.65 });
};

/**
 * Has its own profile instead of using coat, because its sleeves widen towards the hand, from 2.2
 * to 2.7.
 */
const robe: Design = (b, w) => {
	const silk = satin(w.colour());
	// The whim is asked for a trim colour only when the robe does not get gold.
	const trim = w.chance() < 0.5 ? gold : satin(w.trim());
	for (const k of [-1, 1])
		b.line(silk, [p(k * 4.4, 5.4, 2.2), p(k * 6.6, 0.4, 2.4), p(k * 7.7, -3.6, 2.7)], { flat: 0.8 });
	b.turned(silk, [p(-10.4, 7.6), p(-2, 5.4), p(1, 4.8), p(5, 5.8), p(7.6, 4.2), p(8.6, 2.4)], { deep: 0.6 });
	b.line(trim, [p(0, 6, 1, 4), p(0, -2, 1.1, 4), p(0, -10, 1.5, 5.4)], { flat: 0.4 });
	b.turned(trim, [p(-1.4, 5.4), p(0.6, 5.2)], { deep: 0.65 });
	for (const k of [-1, 1]) b.line(trim, [p(k * 6.4, -5, 1, 3), p(k * 9.6, -4.2, 1, 3)], { flat: 0.6 });
	b.line(trim, [p(-2.8, 8, 1, 2), p(0, 6, 1, 4), p(2.8, 8, 1, 2)]);
	if (w.chance() < 0.5) b.ball(jewel(w), 0, 5.6, 1.5, { z: 5 });
};

const mail: Design = (b, w) => {
	const plate = metal(w.colour(PLATES));
	const trim = w.hilt();
	const under = cloth(w.trim(["#7a5a44", "#54617a", "#8a5636", "#7a4a5a", "#5f7a5c"]));
	for (const k of [-1, 1]) b.line(under, [p(k * 6.6, 3, 2), p(k * 8, -3.4, 1.9)]);
	// The skirt is either more plate or the cloth beneath. It ends at y -4 while the breastplate
	// starts at -4.4, so the two overlap, and the belt from -4.6 to -2.6 covers the joint.
	b.turned(w.chance() < 0.5 ? plate : under, [p(-9.8, 7.2), p(-4, 5)], { deep: 0.6 });
	b.turned(plate, [p(-4.4, 4.8), p(-1, 5), p(3, 6.8), p(6, 6.2), p(8, 3)], { deep: 0.6 });
	for (const k of [-1, 1]) b.ball(plate, k * 7.4, 4.4, 3.5, { ry: 3, z: 2 });
	b.turned(trim, [p(-4.6, 5.5), p(-2.6, 5.3)], { deep: 0.7 });
	b.line(trim, [p(-2.6, 8, 0.9, 2), p(0, 7, 0.9, 3), p(2.6, 8, 0.9, 2)]);
	// "plain" has no branch on purpose of the list: it leaves the breastplate without a sign.
	const sign = w.form(["gem", "line", "cross", "plain"]);
	if (sign === "gem") b.ball(jewel(w), 0, 2.6, 1.9, { z: 4 });
	// A cross is the upright of "line" plus the bar below. Both carry group 9, so keep the numbers
	// equal if one changes.
	if (sign === "line" || sign === "cross") b.line(trim, [p(0, 5.4, 0.7, 4.4), p(0, -1.4, 0.7, 4.4)], { group: 9 });
	if (sign === "cross") b.line(trim, [p(-2.4, 3, 0.7, 4.4), p(2.4, 3, 0.7, 4.4)], { group: 9 });
};

const vest: Design = (b, w) => {
	const hide = satin(w.colour(["#8a5636", "#a8703f", "#5d4038", "#6f7a48", "#7a3f42"]));
	const under = cloth(w.trim(["#efe3c8", "#b8473f", "#4a78b4", "#d6a53c"]));
	for (const k of [-1, 1]) b.line(under, [p(k * 5, 5, 2.2), p(k * 8, 0.6, 2.2)], { flat: 0.8 });
	b.turned(hide, [p(-9.6, 6.8), p(-2, 5.4), p(3, 6), p(6, 6), p(8.4, 3.6)], { deep: 0.6 });
	b.plate(under, [p(-3, 8.6), p(3, 8.6), p(0, 0)], { z: 3.4, high: 0.4, middle: [0, 6] });
	b.line(under, [p(0, -4, 0.6, 4), p(0, -9.4, 0.6, 4)]);
	b.turned(leather, [p(-3.6, 6.2), p(-1.4, 6)], { deep: 0.7 });
	b.ball(w.hilt(), 0, -2.5, 1.6, { z: 4.4 });
};

/**
 * Outlines run once around the origin and mirror left to right. They must stay centred there,
 * because shield makes the inner face by scaling them. A new entry is picked up through the keys.
 */
const SHIELDS: Record<string, Spot[]> = {
	round: round(9.8),
	heater: [p(0, 10), p(8.4, 8.6), p(8.6, 1), p(5.6, -5.4), p(0, -10.4), p(-5.6, -5.4), p(-8.6, 1), p(-8.4, 8.6)],
	kite: [p(0, 10.4), p(6, 8.6), p(7.8, 4), p(5, -4), p(0, -10.8), p(-5, -4), p(-7.8, 4), p(-6, 8.6)],
	tower: [p(-6.6, 10), p(6.6, 10), p(7.4, 0), p(6.6, -10), p(-6.6, -10), p(-7.4, 0)],
	wing: [p(0, 7), p(8, 10.4), p(9.4, 2), p(6, -5), p(0, -10.4), p(-6, -5), p(-9.4, 2), p(-8, 10.4)],
};

const shield: Design = (b, w) => {
	const outline = SHIELDS[w.pick(Object.keys(SHIELDS))];
	const rim = w.hilt();
	const face = w.chance() < 0.4 ? metal(w.colour(PLATES)) : satin(w.colour());
	// Scales about the origin, so at 0.78 the heater's corner (8.4, 8.6) moves to about (6.55,
	// 6.71) and the rim shows around the face.
	const shrink = (k: number): Spot[] => outline.map(([x, y]) => [x * k, y * k]);
	b.plate(rim, outline, { bevel: 0.15, high: 1 });
	b.plate(face, shrink(0.78), { bevel: 0.45, high: 1.8, z: 1.2, slope: 0.5 });
	const sign = w.form(["boss", "cross", "star", "stripe", "gem", "chevron"]);
	const s = b.place({ z: 3.4 });
	if (sign === "boss") s.ball(rim, 0, 0, 2.7);
	if (sign === "star") s.plate(rim, star(5, 4.6, 2.1), { cut: true, bevel: 1, high: 1 });
	if (sign === "gem") s.plate(jewel(w), polygon(4, 4), { cut: true, bevel: 0.6, high: 1.5 });
	// The upright serves both signs, and the next line adds the bar for the cross.
	if (sign === "cross" || sign === "stripe") s.line(rim, [p(0, 6.4, 0.9), p(0, -7, 0.9)], { group: 9 });
	if (sign === "cross") s.line(rim, [p(-5.6, 1.6, 0.9), p(5.6, 1.6, 0.9)], { group: 9 });
	if (sign === "chevron") s.line(rim, [p(-5, -2.4, 1), p(0, 2.4, 1), p(5, -2.4, 1)]);
};

const cloak: Design = (b, w) => {
	const wool = cloth(w.colour());
	const lining = satin(w.trim());
	b.turned(lining, [p(-9, 6), p(4, 3)], { deep: 0.3 });
	for (const k of [-1, 1]) {
		// The groups come out as 29 and 31 here and 39 and 41 on the next line, so the four folds
		// have a number each.
		b.line(wool, [p(k * 2.4, 6.4, 2.2, 2), p(k * 5, 0, 3, 2), p(k * 6.8, -8, 3.2, 2)], { flat: 0.6, group: 30 + k });
		b.line(wool, [p(k * 4.4, 5.4, 1.6, 1), p(k * 8, -1, 2, 1), p(k * 9, -8, 1.9, 1)], { flat: 0.6, group: 40 + k });
	}
	b.line(wool, [p(-4.6, 7, 2, 3), p(0, 6, 2, 4), p(4.6, 7, 2, 3)]);
	b.ball(w.chance() < 0.5 ? jewel(w) : w.hilt(), 0, 5.4, 2, { z: 6 });
};

const scarf: Design = (b, w) => {
	const wool = cloth(w.colour());
	const band = cloth(w.trim());
	b.line(wool, [p(2, 2, 2.6, 2), p(4.4, -4, 2.8, 2), p(3.4, -9.4, 2.6, 2)], { flat: 0.5 });
	b.line(band, [p(2, -7, 0.8, 4), p(6, -7, 0.8, 4)]);
	// The loop behind the neck has z from -2 to -3, while the one drawn next comes forward to 5.
	// Together they close the scarf at x -8 and 8.
	b.line(wool, [p(-8, 4, 2.4, -2), p(0, 7, 2.4, -3), p(8, 4, 2.4, -2)]);
	b.line(wool, [p(-8, 4, 2.6, 1), p(-4, 0.4, 2.9, 4), p(2, 0, 3, 5), p(8, 3.6, 2.6, 1)]);
};

const boots: Design = (b, w) => {
	const hide =
		w.chance() < 0.3
			? metal(w.colour(PLATES))
			: satin(w.colour(["#8a5636", "#5d4038", "#a8703f", "#b8473f", "#4a78b4", "#6f9a48", "#e6dcc4", "#7a5a84"]));
	const cuff = cloth(w.trim());
	const high = w.pick([3, 6, 8]);
	// Draws one boot around the origin of the bench it is given. Materials and height are chosen
	// outside, so both boots of a pair match.
	const boot = (s: Bench): void => {
		s.line(hide, [p(0, high, 2.8), p(0, -5, 2.6)]);
		s.line(hide, [p(0, -5.6, 2.6), p(4.6, -6.6, 2.3)]);
		s.line(leather, [p(-1.6, -8.6, 0.9), p(5.6, -8.6, 0.9)]);
		// The cuff follows the shaft: with high at 6 it lies at y 6.6.
		s.line(cuff, [p(-1.8, high + 0.6, 1.3, 0.6), p(1.8, high + 0.6, 1.3, 0.6)]);
	};
	boot(b.place({ x: -6, y: 1.6, z: -4 }));
	boot(b.place({ x: 2.6, y: -0.6, z: 3 }));
};

const sandals: Design = (b, w) => {
	const strap = satin(w.colour(["#b8473f", "#8a5636", "#d6a53c", "#4a78b4", "#6f9a48"]));
	// The third number of each triple is the z of that sandal here, which sets the right one lower
	// and further forward.
	for (const [x, y, z] of [p(-5.4, 1, 0), p(5.4, -1, 3)]) {
		const s = b.place({ x, y, z, turn: 6 });
		s.line(cloth("#dcb27a"), [p(0, -6.6, 3.5), p(0, -1, 3.2), p(0, 5, 4.7)], { flat: 0.4 });
		// Nothing but a thong: with more straps a pair looks like two wasps.
		s.line(strap, [p(-3.6, -1.4, 0.9, 2.4), p(0, 5.4, 1.1, 3.4), p(3.6, -1.4, 0.9, 2.4)]);
	}
};

const gloves: Design = (b, w) => {
	const hide = satin(w.colour(["#8a5636", "#5d4038", "#efe3c8", "#b8473f", "#54617a"]));
	const s = b.place({ turn: -14 });
	// Rounding x gives the fingers the groups 56, 59, 61 and 64. A finger whose x rounded to the
	// same number would share a neighbour's group. The factor 1.15 fans the tips out, from -3.6 to
	// -4.14 for the first.
	for (const [x, top] of [p(-3.6, 6.4), p(-1.2, 8.6), p(1.4, 8.4), p(3.8, 6.6)])
		s.line(hide, [p(x, 0, 1.5), p(x * 1.15, top, 1.35)], { group: 60 + Math.round(x) });
	s.line(hide, [p(-4, -2, 1.5), p(-7.4, 2, 1.5)]);
	s.line(hide, [p(-1.6, -1, 3.4), p(1.6, -1, 3.4)], { flat: 0.6 });
	s.line(w.hilt(), [p(-3.4, -5.4, 1.8, 1), p(3.4, -5.4, 1.8, 1)]);
	s.line(hide, [p(-3.4, -8.4, 1.9), p(3.4, -8.4, 1.9)]);
};

/**
 * With satisfies, the compiler checks that each entry is a Design and still knows the exact names
 * as keys.
 */
export const CLOTHES = { shirt, robe, mail, vest, shield, cloak, scarf, boots, sandals, gloves } satisfies Record<
	string,
	Design
>;
