// Rings and other small things that people wear.

import { polygon, round, star } from "../drawing/bench";
import { p } from "../drawing/point";
import { cloth, satin } from "../drawing/stuffs";
import { HEART, hoop, jewel } from "./shapes";
import type { Design } from "./whim";

const ring: Design = (b, w) => {
	const band = w.hilt();
	const s = b.place({ y: -2.6 });
	s.line(band, hoop(6, w.between(1.3, 1.7), 0.95));
	const form = w.form(["round", "square", "three", "star"]);
	const top = s.place({ y: 7, z: 2 });
	if (form === "round") top.ball(jewel(w), 0, 1, 3.2);
	// Eight corners stand 45 degrees apart, so a turn of 22.5 puts flat sides at the top and
	// bottom. The outline is raised by 1 and middle has to rise with it, or the facets would meet
	// off centre.
	if (form === "square")
		top.plate(
			jewel(w),
			polygon(8, 3.9, 22.5).map(([x, y]) => [x, y + 1]),
			{ cut: true, bevel: 0.5, high: 2, middle: [0, 1] },
		);
	if (form === "star")
		top.plate(
			jewel(w),
			star(4, 5, 2.4).map(([x, y]) => [x, y + 1]),
			{ cut: true, bevel: 1, high: 2, middle: [0, 1] },
		);
	// An x of 0 is falsy, which singles out the middle stone: radius 2.2, raised and brought
	// forward by 1, against 1.6 for its neighbours. Each stone asks for its own jewel.
	if (form === "three") for (const x of [-3, 0, 3]) top.ball(jewel(w), x, x ? 0 : 1, x ? 1.6 : 2.2, { z: x ? 0 : 1 });
};

const necklace: Design = (b, w) => {
	const chain = w.hilt();
	const beads = w.chance() < 0.35;
	// Thirteen beads at steps of 0.4 radians, open at the top: the lowest is at (0, -3.4), the
	// last at about (5.7, 7.7).
	if (beads) for (let i = -6; i <= 6; i++) b.ball(jewel(w), Math.sin(i * 0.4) * 8.4, 3 - Math.cos(i * 0.4) * 6.4, 1.5);
	else
		b.line(chain, [
			p(-6, 9.6, 0.8),
			p(-8.4, 4, 0.8),
			p(-5.4, -1.4, 0.8),
			p(0, -3.6, 0.8),
			p(5.4, -1.4, 0.8),
			p(8.4, 4, 0.8),
			p(6, 9.6, 0.8),
		]);
	// The pendant's frame sits 6 down and 2 forward, so a drop that starts at 3.4 reaches up to
	// -2.6 and overlaps the chain's lowest point at -3.6.
	const s = b.place({ y: -6, z: 2 });
	const form = w.form(["drop", "cross", "round", "heart", "fang"]);
	if (form === "drop") s.line(jewel(w), [p(0, -1.4, 2.9), p(0, 3.4, 0.4)]);
	if (form === "round") {
		s.plate(chain, round(4.2), { high: 1 });
		s.ball(jewel(w), 0, 0, 2.4, { z: 1 });
	}
	if (form === "heart")
		s.plate(
			jewel(w),
			HEART.map(([x, y]) => [x * 0.48, y * 0.48]),
			{ bevel: 0.5, high: 2 },
		);
	if (form === "fang") s.line(cloth("#efe6cd"), [p(0, 3, 1.8), p(0.4, -1, 1.4), p(-0.8, -4.6, 0.2)]);
	if (form === "cross") {
		s.line(chain, [p(0, 3.4, 1.1), p(0, -4, 1.1)], { group: 71 });
		s.line(chain, [p(-2.7, 0.8, 1.1), p(2.7, 0.8, 1.1)], { group: 71 });
	}
};

const earrings: Design = (b, w) => {
	const chain = w.hilt();
	// Taken once, before the loop, so that both earrings carry the same stone; the form is shared
	// for the same reason.
	const gem = jewel(w);
	const form = w.form(["drop", "hoop", "star"]);
	for (const [x, y] of [p(-5.4, 1), p(5.4, -1)]) {
		const s = b.place({ x, y });
		s.line(chain, [p(-1.4, 7.4, 0.8), p(0, 9, 0.8), p(1.6, 7, 0.8), p(0, 3, 0.8)]);
		if (form === "drop") s.line(gem, [p(0, -4, 3.4), p(0, 2.4, 0.5)]);
		if (form === "hoop")
			s.line(
				chain,
				hoop(3.6, 1.2).map(([px, py, r]) => [px, py - 3, r] as const),
			);
		if (form === "star")
			s.plate(
				gem,
				star(5, 4.9, 2.3).map(([px, py]) => [px, py - 3]),
				{ cut: true, bevel: 1, middle: [0, -3] },
			);
	}
};

const brooch: Design = (b, w) => {
	const rim = w.hilt();
	// The stone reuses the outline picked for the rim at 0.58 of its size, so the two match in
	// shape: a radius of 10 becomes 5.8. It starts at depth 1.6, just over the rim's height of
	// 1.4.
	const form = w.pick([round(7.6, 9), star(8, 9.4, 7), polygon(8, 9, 22.5), star(6, 10, 6)]);
	b.plate(rim, form, { bevel: 0.3, high: 1.4 });
	b.plate(
		jewel(w),
		form.map(([x, y]) => [x * 0.58, y * 0.58]),
		{ cut: true, bevel: 0.5, high: 2, z: 1.6 },
	);
};

const belt: Design = (b, w) => {
	const strap = satin(w.colour(["#8a5636", "#5d4038", "#b8473f", "#54617a"]));
	const s = b.place({ nod: 26 });
	s.turned(strap, [p(-2.4, 10), p(2.4, 10)]);
	const buckle = w.hilt();
	s.place({ z: 9.6 }).box(buckle, 7, 6.6, 1.6);
	// A smaller piece of strap laid in front of the solid buckle makes the buckle look like a
	// frame.
	s.place({ z: 10.6 }).box(strap, 3.6, 3.2, 1);
	// The studs follow the strap's curve: 7 across and 7.4 forward is about 10.2 from the axis,
	// just outside the strap's radius of 10.
	for (const k of [-1, 1]) s.ball(buckle, k * 7, 0, 0.9, { z: 7.4 });
};

/**
 * With satisfies the keys stay literal, which lets Kind be a union of design names; a Record
 * annotation would widen it to string.
 */
export const JEWELLERY = { ring, necklace, earrings, brooch, belt } satisfies Record<string, Design>;
