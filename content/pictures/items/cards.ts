// Cards that bear the sign of a creature.

import type { Material } from "../../drawing/materials";
import { type Bench, type Spot, star } from "../drawing/bench";
import { p } from "../drawing/point";
import { cloth, dark, gold, ink, pale, parchment, satin } from "../drawing/stuffs";
import type { Design, Whim } from "./whim";

/** A picture on a card: each kind of creature leaves its own sign. */
const SIGNS: Record<string, (b: Bench, m: Material) => void> = {
	jelly: (b, m) => {
		b.turned(m, [p(-4, 0), p(-3.9, 4), p(-2, 4.6), p(1, 3.4), p(3.4, 0.6)]);
		for (const x of [-1.4, 1.4]) b.line(dark, [p(x, -1, 0.5, 5), p(x, -2, 0.5, 5)]);
	},
	paw: (b, m) => {
		b.ball(m, 0, -1.6, 2.6, { ry: 2.2 });
		for (const [x, y] of [p(-3.4, 1), p(-1.2, 3), p(1.4, 3), p(3.4, 1)]) b.ball(m, x, y, 1.2);
	},
	rabbit: (b, m) => {
		b.ball(m, 0, -1.6, 3.2);
		for (const k of [-1, 1]) b.line(m, [p(k * 1.4, 1, 1), p(k * 1.8, 5, 1)], { flat: 0.6 });
		for (const k of [-1, 1]) b.line(dark, [p(k * 1.3, -1.2, 0.5, 4), p(k * 1.3, -1.9, 0.5, 4)]);
	},
	grub: (b, m) => {
		// The x doubles as z, so the body runs from -3 at the tail to 3 at the head. The last ball
		// sits at y 0 while the other two stay at -1.
		for (const x of [-3, 0, 3]) b.ball(m, x, -1 + (x > 0 ? 1 : 0), 2.5, { z: x });
		b.line(dark, [p(3.6, 0.6, 0.5, 6), p(3.6, -0.2, 0.5, 6)]);
	},
	wing: (b, m) => {
		for (const [x, y] of [p(4.4, 3.4), p(4.2, 0), p(2.4, -3)])
			b.line(m, [p(-3.6, -2.4, 1), p(x, y, 0.9)], { flat: 0.6 });
	},
	skull: (b, m) => {
		b.ball(m, 0, 0.8, 3.4);
		b.ball(m, 0, -2.4, 1.9);
		for (const k of [-1, 1]) b.ball(dark, k * 1.4, 0.6, 0.9, { z: 4 });
	},
	flame: (b, m) => b.line(m, [p(0, -2, 2.8), p(-0.6, 1, 1.9), p(0.8, 4.8, 0.2)], { flat: 0.6 }),
	leaf: (b, m) => b.line(m, [p(-3.4, -3.4, 0.4), p(0, 0, 2.4), p(3.8, 3.8, 0.2)], { flat: 0.5 }),
	eye: (b, m) => {
		b.plate(pale, [p(-4.6, 0), p(0, 3), p(4.6, 0), p(0, -3)]);
		b.ball(m, 0, 0, 1.9, { z: 1 });
	},
	mushroom: (b, m) => {
		b.line(pale, [p(0, -4, 1.5), p(0, 0, 1.5)]);
		b.turned(m, [p(-0.6, 0), p(-0.4, 4.6), p(1.6, 4), p(3.6, 1.8), p(4.2, 0)]);
		for (const [x, y] of [p(-1.6, 1), p(1.8, 1.4)]) b.ball(pale, x, y, 0.8, { z: 4 });
	},
	star: (b, m) => b.plate(m, star(5, 4.8, 2.1), { cut: true, bevel: 1 }),
};

/**
 * Lays down rim, field, sign and ink line in that order. The sign must be a key of SIGNS, since
 * any other string finds no function there and the call throws.
 */
export function card(b: Bench, field: Material, sign: string, figure: Material, rim: Material = parchment): void {
	// Takes half sizes and gives four corners around the origin, so sheet(8, 10) spans 16 by 20.
	const sheet = (x: number, y: number): Spot[] => [
		[-x, y],
		[x, y],
		[x, -y],
		[-x, -y],
	];
	b.plate(rim, sheet(8, 10), { bevel: 0.1, high: 0.4 });
	// Moved up by 2, the field reaches from y -4 to 8 and leaves a margin of 6 below it for the
	// ink line at -6.5. The middle has to move along with the corners.
	b.plate(
		field,
		sheet(6, 6).map(([x, y]) => [x, y + 2]),
		{ bevel: 0.1, high: 0.2, z: 0.9, middle: [0, 2] },
	);
	// Signs are drawn about their own origin, so this bench carries them to the field's centre at
	// y 2, with a z above the field's 0.9.
	SIGNS[sign](b.place({ y: 2, z: 3 }), figure);
	b.line(ink("#b08a5c"), [p(-4.5, -6.5, 0.55, 0.6), p(4.5, -6.5, 0.55, 0.6)]);
}

export const monsterCard: Design = (b, w: Whim) => {
	// Parchment is listed twice, which gives it two of the five places.
	const rim = w.pick([parchment, parchment, gold, cloth("#cfd6e2"), cloth("#e0b48a")]);
	// The names come from the keys of SIGNS, so a sign added there can turn up on cards without a
	// change here.
	card(
		b,
		cloth(w.trim(["#54617a", "#3f8a7c", "#7a5a84", "#b8473f", "#6f9a48", "#3a4d86"])),
		w.form(Object.keys(SIGNS)),
		satin(w.colour(["#f2eee2", "#efb03e", "#ee92a8", "#8ad2ee", "#a9cf7a", "#e0a85c"])),
		rim,
	);
};
