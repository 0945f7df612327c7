// Buttons of what people do with each other, each with a picture of its own: in the fast slots nothing else tells them
// apart.

import { polygon, round } from "../drawing/bench";
import { p } from "../drawing/point";
import { cloth, dark, glass, gold, ink, leaf, pale, parchment, satin, skin, wood } from "../drawing/stuffs";
import * as s from "./signs";
import { all, put } from "./signs";

/** Somebody down to the chest. */
const bust =
	(coat: string, hair: string): s.Sign =>
	(b) => {
		b.line(cloth(coat), [p(-2.6, -6.4, 3), p(2.6, -6.4, 3)]);
		b.ball(skin, 0, 1, 4.2, { z: 2, group: 1 });
		// The hair has to lie in front of the head, which is at 2, so that it frames the brow.
		b.line(cloth(hair), [p(-3.4, 2.6, 1.9, 3), p(0, 5, 2.3, 4), p(3.4, 2.6, 1.9, 3)]);
	};

/**
 * The two at the back are smaller and higher; the third is full size, lower and 14 further
 * forward, so it overlaps them.
 */
const three: s.Sign = all(
	put(bust("#4a78b4", "#7a4a30"), { x: -5.6, y: 2.4, size: 0.8 }),
	put(bust("#5f9e4e", "#e8b85a"), { x: 5.6, y: 2.4, size: 0.8 }),
	put(bust("#c8503f", "#4a3242"), { y: -1.6, z: 14 }),
);

const banner: s.Sign = (b) => {
	b.line(wood, [p(-7, -10, 1), p(-7, 9, 1)]);
	b.ball(gold, -7, 9.4, 1.6);
	// The point at 1.6, -1.6 between the lower corners cuts the swallowtail. The cloth begins at x
	// = -6, right at the edge of the pole.
	b.plate(satin("#3f6fae"), [p(-6, 7.6), p(9, 7.6), p(9, -5), p(1.6, -1.6), p(-6, -5)], {
		bevel: 0.1,
		high: 0.4,
		z: 1,
		middle: [1.6, 3],
	});
	b.place({ x: 1.6, y: 3, z: 3 }).plate(gold, polygon(4, 3.6), { cut: true, bevel: 0.8, high: 1 });
};

const handInHand: s.Sign = all(
	put(bust("#c8503f", "#4a3242"), { x: -4.6, y: -2.4, size: 0.88 }),
	put(bust("#5f9e4e", "#e8b85a"), { x: 4.6, y: -2.4, size: 0.88 }),
	put(s.heart(), { y: 6.6, z: 12, size: 0.48 }),
);

const whisper: s.Sign = (b) => {
	// The three points after 6, -4 form the tail of the speech bubble, with its tip at the lower
	// left.
	b.plate(pale, [p(-9, 5), p(-6, 8), p(6, 8), p(9, 5), p(9, -1), p(6, -4), p(0, -4), p(-6, -9), p(-5, -4), p(-9, -1)], {
		bevel: 0.1,
		high: 0.4,
		middle: [0, 2],
	});
	for (const x of [-4.4, 0, 4.4]) b.ball(ink("#8a5aa8"), x, 2, 1.5, { z: 3 });
};

const home: s.Sign = (b) => {
	b.plate(cloth("#f0dcb4"), [p(-7, 1), p(7, 1), p(7, -9.6), p(-7, -9.6)], { bevel: 0.1, high: 0.5 });
	// The roof lies in front of the walls and reaches down to -1.4, below their upper edge at 1,
	// so no gap shows between them.
	b.plate(satin("#c8503f"), [p(0, 9.4), p(10, 0), p(7, -1.4), p(-7, -1.4), p(-10, 0)], {
		z: 1.4,
		bevel: 0.3,
		high: 1,
		middle: [0, 2.6],
	});
	s.heart()(b.place({ y: -5.6, z: 4, size: 0.5 }));
};

/** One way and back. */
const exchange: s.Sign = (b) => {
	// The same arrow is drawn twice, the second turned by half a circle. Its outline stays between
	// y = 0.2 and 9.8, so the turned one keeps below -0.2 and the two never touch.
	for (const [turn, hex] of [
		[0, "#f2c860"],
		[180, "#6fc0f0"],
	] as const)
		b.place({ turn }).plate(
			satin(hex),
			[p(-8.6, 3.4), p(0.6, 3.4), p(0.6, 0.2), p(9.4, 5), p(0.6, 9.8), p(0.6, 6.6), p(-8.6, 6.6)],
			{ bevel: 0.3, high: 1.2, middle: [1, 5] },
		);
};

const paw: s.Sign = (b) => {
	const m = satin("#f0c8a0");
	b.plate(m, [p(0, 0.6), p(4.4, -2), p(6.6, -6), p(4, -8.6), p(0, -7.4), p(-4, -8.6), p(-6.6, -6), p(-4.4, -2)], {
		bevel: 0.5,
		high: 2,
		middle: [0, -4.4],
	});
	// The outer toes sit 5 lower than the inner ones, which bends the row around the pad.
	for (const [x, y] of [p(-7.4, 0.6), p(-3, 5.6), p(3, 5.6), p(7.4, 0.6)]) b.ball(m, x, y, 2.4, { ry: 3 });
};

/** Grown in a flask, it looks out. */
const grownInGlass: s.Sign = (b) => {
	s.bottle(glass("#8fd8b0"))(b);
	// Eyes and mouth are set 8 forward to show in front of the bottle, which is drawn on the same
	// bench.
	for (const x of [-2.4, 2.4]) b.ball(dark, x, -2.4, 1.3, { z: 8, ry: 1.8 });
	b.line(dark, [p(-1, -5.6, 0.5, 8), p(1, -5.6, 0.5, 8)]);
};

/** On a board hangs what is looked for. */
const wanted: s.Sign = (b) => {
	// Only the foot of the post is drawn; it ends at -4, just behind the board's lower edge at -5.
	b.line(wood, [p(0, -10, 1.2), p(0, -4, 1.2)]);
	b.plate(wood, [p(-9, 9), p(9, 9), p(9, -5), p(-9, -5)], { bevel: 0.1, high: 0.6, middle: [0, 2] });
	b.plate(parchment, [p(-6.8, 7.2), p(6.8, 7.2), p(6.8, -3.2), p(-6.8, -3.2)], {
		bevel: 0.1,
		high: 0.3,
		z: 1.4,
		middle: [0, 2],
	});
	b.place({ y: 2, z: 3 }).plate(gold, round(3.6), { bevel: 0.3, high: 1 });
};

/** Light wood and a full load, or it would be lost on the tile. */
const loaded: s.Sign = (b) => {
	for (const [x, y, r] of [p(-5.4, 4, 3), p(-1, 5.4, 3.8), p(3, 3.8, 3)]) b.ball(leaf, x, y, r);
	b.line(cloth("#b07a44"), [p(4, 0.4, 0.9), p(10, 4.4, 0.9)]);
	// Depth sorts the cart: the load at the back, then the body at 4, the wheel at 8 and the hub
	// at 9.4. The body's upper edge at 3.4 hides the lower part of the load, which therefore seems
	// to lie inside.
	b.plate(cloth("#dcae6c"), [p(-9, 3.4), p(6, 3.4), p(5, -3.4), p(-8, -3.4)], { bevel: 0.15, high: 1, z: 4 });
	b.place({ x: -1.6, y: -4.4, z: 8 }).plate(cloth("#8a5636"), round(5), { bevel: 0.2, high: 0.8 });
	b.ball(gold, -1.6, -4.4, 1.9, { z: 9.4 });
};

/** By the names of their actions. */
export const COMPANY: Record<string, s.Sign> = {
	party: three,
	guild: banner,
	friends: handInHand,
	whisper,
	family: home,
	trade: exchange,
	pet: paw,
	homunculus: grownInGlass,
	cart: loaded,
	vending: s.stall,
	buying_store: wanted,
	attack_once: put(s.sword(), { turn: 45, size: 1.1 }),
	stop_attack: s.hand(),
	pvp_help: all(s.shield(satin("#b8473f")), put(s.sword(), { turn: 45, z: 8, size: 1.1 })),
};
