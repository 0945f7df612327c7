// Buttons of the action window: signs on a tile of warm wood.

import type { Picture } from "../drawing/picture";
import { p } from "../drawing/point";
import { cloth, glass, ink, parchment, satin, skin } from "../drawing/stuffs";
import * as s from "./signs";
import { all, put } from "./signs";
import { onTile } from "./tile";

/**
 * The way mirrors the sign: 1 turns clockwise, -1 the other way.
 */
const arrowRound =
	(way: 1 | -1): s.Sign =>
	(b) => {
		const m = satin("#f2c860");
		b.line(
			m,
			Array.from({ length: 13 }, (_, i) => {
				// Thirteen points, 20 degrees apart, run from -150 to 90. The angle is measured
				// from the top, so for way 1 the arc starts at the lower left, passes over the top
				// and ends on the right, where the head points down.
				const a = (-150 + i * 20) * (Math.PI / 180);
				return [way * Math.sin(a) * 6.8, Math.cos(a) * 6.8 - 0.6, 1.5] as const;
			}),
			{ group: 1 },
		);
		b.place({ x: way * 6.4, y: -3.6, z: 1 }).plate(m, [p(way * -4.6, 2), p(way * 4, 2.4), p(0, -4.6)], {
			middle: [0, 0],
			bevel: 0.6,
			group: 1,
		});
	};

const seated: s.Sign = (b) => {
	const coat = cloth("#4a78b4");
	b.ball(skin, 0, 5, 4, { group: 1 });
	b.line(cloth("#9a5a34"), [p(-3, 7, 1.9, 1.4), p(0, 8.6, 2.1, 2), p(3.2, 6.8, 1.8, 1.4)], { group: 2 });
	b.line(coat, [p(0, 0, 3), p(0, -4.4, 3.4)]);
	// Each leg goes from the hip out to the knee and back in to the foot; k mirrors it for the
	// other side.
	for (const k of [-1, 1])
		b.line(cloth("#7a5a44"), [p(k * 2.4, -5.4, 2, 3), p(k * 7, -4.4, 1.8, 4), p(k * 3, -8.2, 1.5, 5)]);
};

const die: s.Sign = (b) => {
	// Box and pips share this turned bench, so they stay together when the angles change. The box
	// reaches 5.5 from its middle and the pips sit at 5.6, just proud of the faces.
	const d = b.place({ nod: 30, swing: 36 });
	d.box(satin("#f7f0e0"), 11, 11, 11);
	d.ball(satin("#d8453f"), 0, 5.6, 1.9, { ry: 0.7 });
	for (const [x, y] of [p(-2.6, 2.6), p(2.6, -2.6)]) d.ball(ink("#2b1d2c"), x, y, 1.2, { z: 5.6, rz: 0.7 });
	// These pairs are read as z and y, not x and y, because this face looks sideways.
	for (const [z, y] of [p(-2.6, -2.6), p(0, 0), p(2.6, 2.6)])
		d.place({ x: -5.6 }).ball(ink("#2b1d2c"), 0, y, 0.7, { ry: 1.2, rz: 1.2, z });
};

const mailSign: s.Sign = (b) => {
	b.plate(cloth("#fbf4e6"), [p(-9, 6), p(9, 6), p(9, -6), p(-9, -6)], { bevel: 0.15, high: 0.5 });
	b.line(cloth("#b08a5c"), [p(-8, 5, 0.6, 1), p(0, -1.4, 0.6, 1), p(8, 5, 0.6, 1)]);
	// The seal covers the spot where the two lines of the flap meet, at y = -1.4, and is raised to
	// lie over them.
	b.plate(satin("#b8473f"), [p(0, 1.6), p(2.4, 0.6), p(2.4, -2), p(0, -3.2), p(-2.4, -2), p(-2.4, 0.6)], {
		z: 1.6,
		middle: [0, -0.8],
	});
};

const journal: s.Sign = (b) => {
	b.plate(parchment, [p(-6, 8), p(7, 8), p(6, -8), p(-7, -8)], { bevel: 0.15, high: 0.5 });
	for (const y of [5.4, -6.4]) b.line(cloth("#b08a5c"), [p(-4, y, 0.5, 1), p(4, y, 0.5, 1)]);
	b.line(satin("#d8453f"), [p(0, 3, 1.5, 2), p(0, -1, 1.1, 2)]);
	b.ball(satin("#d8453f"), 0, -4, 1.3, { z: 2 });
};

/**
 * Some entries of s are signs already, such as the bag and the coin, while others, such as the
 * sword, must be called first to give one. The order here is also the order on the contact sheet.
 */
export const ACTIONS: Record<string, s.Sign> = {
	act_sit: seated,
	act_attack: all(put(s.sword(), { turn: 45 }), put(s.sword(), { turn: -45, z: 6 })),
	act_loot: all(put(s.bag, { x: -1.4 }), put(s.coin, { x: 4.8, y: -4.8, z: 12, size: 0.56 })),
	act_turn_l: arrowRound(-1),
	act_turn_r: arrowRound(1),
	act_turn_s: s.down(satin("#f2c860")),
	act_turn_n: s.up(satin("#f2c860")),
	act_heart: s.heart(),
	act_sweat: put(s.drop(glass("#6fc0f0")), { size: 1.04 }),
	act_angry: s.mark(satin("#f2705a")),
	act_dice: die,
	act_quest: journal,
	act_mail: mailSign,
};

/**
 * The name must be a key of ACTIONS; there is no sign to fall back on.
 */
export const actionPicture = (name: string): Picture => onTile("#7a5240", "#a8703f", ACTIONS[name]);
