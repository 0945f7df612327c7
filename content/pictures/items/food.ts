/*
 * Draws things to eat, one function for each kind. A function asks the whim for colours and often
 * for a form, then lays plates, balls, lines and turned shapes on the bench. Parts that must tilt
 * together go on a bench obtained from place, while parts put on the original bench ignore that
 * tilt. The functions do not call one another and keep nothing between calls, so the order in
 * which they run does not matter here. The table at the end gathers them by name.
 */
import { round, star } from "../drawing/bench";
import { p } from "../drawing/point";
import { bone, cloth, dark, glass, leaf, linen, satin, wood } from "../drawing/stuffs";
import { HEART } from "./shapes";
import type { Design } from "./whim";

/**
 * Grapes and cherries have branches of their own. Apple, pear, orange and berry share the last
 * one, where the form changes the colours and the body.
 */
const fruit: Design = (b, w) => {
	const form = w.form(["apple", "grapes", "pear", "cherry", "orange", "berry"]);
	const green = leaf;
	if (form === "grapes") {
		const skin = glass(w.colour(["#8d5cc0", "#5fae4e", "#4a5a9c"]));
		// Grapes further from the middle get a smaller z: 3 at x 0, but 1.92 at x 5.4. That rounds
		// off the bunch.
		for (const [x, y] of [p(-5.4, 3.4), p(0, 4), p(5.4, 3.4), p(-2.8, -0.6), p(2.8, -0.6), p(0, -5), p(0.4, -8)])
			b.ball(skin, x, y, 3.2, { z: 3 - Math.abs(x) * 0.2 });
		b.line(wood, [p(0, 6, 0.9), p(1, 10, 0.8)]);
		b.line(green, [p(1, 8, 0.5, 3), p(4.4, 8.6, 2.1, 3), p(8, 7, 0.2, 3)], { flat: 0.4 });
	} else if (form === "cherry") {
		const skin = satin(w.colour(["#b62f45", "#d8453f"]));
		// Both stems end at (1, 9), where the leaf is attached. The slope in y hangs the left
		// cherry at -5.69 and the right one at -4.31.
		for (const x of [-4.6, 4.6]) {
			b.line(green, [p(x, -1.6, 0.6), p(x * 0.5, 4, 0.6), p(1, 9, 0.6)]);
			b.ball(skin, x, -5 + x * 0.15, 4.3);
		}
		b.line(green, [p(1, 8, 0.5, 2), p(-4, 9, 2, 2), p(-8, 6.4, 0.2, 2)], { flat: 0.4 });
	} else {
		const skin = satin(
			w.colour(form === "orange" ? ["#ee8b34", "#f0c53c"] : ["#d8453f", "#b8473f", "#8ab84a", "#e6b048"]),
		);
		// A pear is one line that narrows from 6.6 to 3. The other forms are two balls 4 apart
		// that overlap and share group 7.
		if (form === "pear") b.line(skin, [p(0, -3.4, 6.6), p(0, 1, 4.8), p(0.6, 5, 3)]);
		else for (const k of [-1, 1]) b.ball(skin, k * 2, -1.4, 6.6, { ry: 7.2, group: 7 });
		b.line(wood, [p(0.4, 5, 0.7, 3), p(1.4, 9, 0.7, 3)]);
		b.line(green, [p(1.4, 7, 0.5, 3), p(4.6, 8.4, 1.9, 3), p(8, 7, 0.2, 3)], { flat: 0.4 });
	}
};

const root: Design = (b, w) => {
	const s = b.place({ turn: 42 });
	const skin = cloth(w.colour(["#ee8b34", "#e6dcc4", "#c99a62", "#d9627c", "#a98ac0"]));
	s.line(skin, [p(0, 3, 3.9), p(0, -2, 3), p(0, -11, 0.3)]);
	// Each leaf spreads as it rises: for x 3 it passes through 1.2, 3 and 4.8, while the middle
	// one stays straight.
	for (const x of [-3, 0, 3]) s.line(leaf, [p(x * 0.4, 5, 0.8), p(x, 9, 1.5), p(x * 1.6, 12.6, 0.2)], { flat: 0.5 });
	for (const y of [1.6, -2.6]) s.line(cloth("#b9793a"), [p(-1.8, y, 0.5, 3.4), p(0.4, y - 0.3, 0.5, 3.6)]);
};

const bread: Design = (b, w) => {
	const crust = cloth(w.colour(["#cf8f47", "#b9793a", "#dca95c"]));
	// "cake" has no test of its own and falls into the last else, so a new form needs its branch
	// before that.
	const form = w.form(["loaf", "bun", "ring", "cake"]);
	if (form === "loaf") {
		const s = b.place({ turn: 40 });
		s.line(crust, [p(0, -7.6, 4), p(0, 7.6, 4)]);
		for (const y of [-5.4, 0, 5.4]) s.line(cloth("#f0d296"), [p(-2.2, y - 1, 1, 3), p(2.4, y + 1, 1, 3)]);
	} else if (form === "bun") {
		b.ball(crust, 0, -1, 9.4, { ry: 7 });
		for (const [x, y] of [p(-4, 2), p(0, 4), p(4, 2), p(0, 0)]) b.ball(cloth("#f7e6c0"), x, y, 0.8, { z: 8 });
	} else if (form === "ring") {
		const glaze = satin(w.trim(["#ee92a8", "#7a4a34", "#f2eee2", "#8ad2ee"]));
		// Sixteen steps of 0.3927 come to 6.2832, a full turn. The seventeenth point therefore
		// lands on the first and closes the ring.
		const circle = (r: number, z: number): [number, number, number, number][] =>
			Array.from({ length: 17 }, (_, i) => [Math.sin(i * 0.3927) * 5.6, Math.cos(i * 0.3927) * 5, r, z]);
		b.line(crust, circle(3.6, 0));
		// Same path as the dough, but thinner and 1.6 further forward, so dough remains visible
		// around the glaze.
		b.line(glaze, circle(2.7, 1.6));
	} else {
		const cream = cloth("#f7ecd8");
		const s = b.place({ nod: 24, swing: 34, y: -1 });
		s.box(crust, 12, 6, 12, { top: cream });
		// At 12.4 against the cake's 12, the filling sticks out by 0.2 on each side. With equal
		// sizes the faces would coincide.
		s.box(satin(w.trim(["#d8453f", "#ee92a8", "#7a4a34"])), 12.4, 1.8, 12.4, { y: 0.6 });
		// Put on b and not on s, so the position is not subject to the cake's nod and swing.
		b.ball(satin("#d8453f"), 0, 7, 2.6, { z: 8 });
	}
};

const meat: Design = (b, w) => {
	// "leg" is listed twice and so holds two of the four places.
	const form = w.form(["leg", "steak", "skewer", "leg"]);
	const roast = satin(w.colour(["#b5653a", "#a8503a", "#c97b4a"]));
	// Leg and skewer use this turned bench. The steak is drawn on b and stays level.
	const s = b.place({ turn: 45 });
	if (form === "leg") {
		s.line(bone, [p(0, -4, 1.3), p(0, -10.4, 1.3)]);
		for (const x of [-1.3, 1.3]) s.ball(bone, x, -11.4, 1.7, { group: 3 });
		s.line(roast, [p(0, -3, 2.6), p(0, 2, 4.8), p(0, 6, 5.4)]);
	} else if (form === "steak") {
		b.plate(cloth("#f4dcc4"), [p(-9, 3), p(-5, 8), p(3, 8), p(9.4, 4), p(9, -3), p(3, -7.6), p(-4, -6.4), p(-9, -4)], {
			high: 0.6,
			bevel: 0.2,
		});
		b.plate(roast, [p(-7, 2), p(-4, 6), p(3, 6.2), p(7.4, 3), p(7, -2), p(2, -5.4), p(-3, -4.4), p(-7, -3)], {
			high: 1,
			bevel: 0.4,
			z: 0.7,
		});
		b.ball(bone, -3, 1, 2, { z: 1.6, rz: 1 });
	} else {
		s.line(wood, [p(0, -14, 0.7), p(0, 14, 0.7)]);
		// The index picks the material: the middle piece, i 1, is green and the outer two are
		// roast.
		for (const [i, y] of [-5.4, 0, 5.4].entries()) s.ball(i === 1 ? leaf : roast, 0, y, 3.6, { ry: 2.8 });
	}
};

const fish: Design = (b, w) => {
	const scales = satin(w.colour(["#7fa8c4", "#d98a5a", "#a9b7c6", "#8fbf9a", "#d8707a"]));
	const s = b.place({ turn: -24 });
	s.plate(scales, [p(-4.4, 0), p(-11, 5), p(-9, 0), p(-11, -5)], { middle: [-7.4, 0], bevel: 0.6 });
	s.line(scales, [p(-5, 0, 1.6), p(-1, 0, 4.4), p(4, 0, 4.8), p(9, 0, 1.6)], { flat: 0.6 });
	s.line(scales, [p(-2, 3.4, 1.2, -1), p(1.4, 6.6, 0.9, -1), p(4, 4, 0.8, -1)], { flat: 0.5 });
	s.ball(dark, 6.4, 1, 1, { z: 4.4 });
	s.line(scales, [p(2.6, 3, 0.5, 3.4), p(1.8, 0, 0.5, 3.8), p(2.6, -3, 0.5, 3.4)], { lift: -0.4 });
};

const bowl: Design = (b, w) => {
	const s = b.place({ nod: 30, y: -1 });
	const soup = satin(w.colour(["#e0a24a", "#d8453f", "#8ab84a", "#f2e2bc", "#a8673f"]));
	// The profile climbs the outside to the lip at 9.8, then steps in to 8.4, which gives the bowl
	// an edge. The soup lies at about 2, below that lip.
	s.turned(satin(w.trim(["#5a8a9c", "#b8473f", "#e6dcc4", "#7a5a44"])), [
		p(-6.6, 3.4),
		p(-5, 5),
		p(0, 9),
		p(2.6, 9.8),
		p(2.7, 8.4),
	]);
	s.turned(soup, [p(2, 8.6), p(2.1, 0)]);
	// The colour is asked for inside the loop, so the three pieces may differ. The second number
	// of each pair is z here, as y is fixed at 2.4.
	for (const [x, z] of [p(-3, 1), p(3, -2), p(1, 4)])
		s.ball(cloth(w.trim(["#6aa84a", "#ee8b34", "#f2eee2", "#b5653a"])), x, 2.4, 1.8, { z });
	for (const x of [-3, 2]) b.line(linen, [p(x, 6.6, 0.6, -2), p(x + 1.2, 8.4, 0.6, -2), p(x, 10.4, 0.5, -2)]);
};

const sweet: Design = (b, w) => {
	const form = w.form(["candy", "stick", "heart", "ice"]);
	const sugar = satin(w.colour(["#d8453f", "#ee92a8", "#58cfc0", "#efb03e", "#8d5cc0"]));
	const stripe = cloth("#fbf4e6");
	if (form === "candy") {
		const s = b.place({ turn: -30 });
		for (const k of [-1, 1]) s.line(sugar, [p(k * 4, 0, 1), p(k * 9.6, 0, 3.2)], { flat: 0.3 });
		s.ball(sugar, 0, 0, 5.2);
		for (const x of [-2, 1.6]) s.line(stripe, [p(x - 1, -3.6, 0.8, 4), p(x + 1, 3.6, 0.8, 4)]);
	} else if (form === "stick") {
		const s = b.place({ turn: 30 });
		s.line(linen, [p(0, -12, 0.8), p(0, 0, 0.8)]);
		s.plate(sugar, round(6.4, 6.4, 0, 4), { high: 1.6, middle: [0, 4], z: 0.5 });
		// A spiral around (0, 4), the centre of the disc. The radius grows by 0.38 a step from 0
		// to 4.94 at i 13, which stays inside the disc's 6.4.
		s.line(
			stripe,
			Array.from(
				{ length: 14 },
				(_, i) => [Math.sin(i * 0.7) * i * 0.38, 4 + Math.cos(i * 0.7) * i * 0.38, 0.65, 3] as const,
			),
		);
	} else if (form === "heart") {
		b.plate(
			satin("#7a4a34"),
			HEART.map(([x, y]) => [x, y]),
			{ bevel: 0.4, high: 2 },
		);
		b.line(sugar, [p(-5, 3, 0.9, 3), p(-1, 0, 0.9, 3.4), p(4.6, 3.4, 0.9, 3)]);
	} else {
		b.line(cloth("#d9a05a"), [p(0, -1, 4), p(0, -10, 0.5)]);
		// The y test singles out the top scoop at 6.6, which takes the pale stripe colour. The
		// lower two at 2.4 take the sugar colour.
		for (const [x, y] of [p(-3.4, 2.4), p(3.4, 2.4), p(0, 6.6)]) b.ball(y > 4 ? stripe : sugar, x, y, 4, { z: 2 });
	}
};

const cheese: Design = (b, w) => {
	const rind = satin(w.colour(["#f0c04a", "#f4dc9a", "#e8a94a"]));
	const s = b.place({ nod: 26, swing: -30, y: -1 });
	s.box(rind, 14, 6.6, 9, { top: cloth("#fbe6a0") });
	for (const [x, y, r] of [p(-4, 0, 1.5), p(1, -1, 1.1), p(4, 1.2, 1.3)])
		s.ball(cloth("#c98a32"), x, y, r, { z: 4.4, rz: 0.6 });
};

const egg: Design = (b, w) => {
	const shell = satin(w.colour(["#f4ead2", "#cfe4e2", "#f2cfa8", "#e9c4cc", "#c9d8a8", "#c8b8dc", "#a8c4e0"]));
	const mark = satin(w.trim());
	b.line(shell, [p(0, -2.4, 7.2), p(0, 3, 5.4)]);
	// "plain" matches none of the tests below and leaves the shell unmarked.
	const form = w.form(["spots", "band", "zigzag", "star", "plain"]);
	if (form === "spots")
		for (const [x, y, r] of [p(-3, 2.4, 1.7), p(3, 4.4, 1.3), p(2.4, -2, 2.1), p(-3.4, -4.4, 1.5)])
			b.ball(mark, x, y, r, { z: 5.4, rz: 1.6 });
	// The widths follow the shell as it narrows upwards. The lower band goes from 6.82 to 7.08
	// half width, the upper one from 6.16 to 5.46.
	if (form === "band")
		for (const y of [-3, 2.4])
			b.turned(mark, [p(y - 1, 7.3 - Math.abs(y + 1.4) * 0.3), p(y + 1, 7.2 - Math.abs(y + 3.4) * 0.3)]);
	// Even points lie at -2 and odd ones at 1.4. The z falls with distance from the middle, from
	// 6.9 at x 1.4 to 4.3 at x 6.6, to follow the curve of the shell.
	if (form === "zigzag")
		b.line(
			mark,
			[-6.6, -4, -1.4, 1.4, 4, 6.6].map((x, i) => [x, i % 2 ? 1.4 : -2, 1, 7.6 - Math.abs(x) * 0.5] as const),
		);
	if (form === "star") b.plate(mark, star(5, 4, 1.8), { z: 7, cut: true, bevel: 1 });
};

export const FOOD = { fruit, root, bread, meat, fish, bowl, sweet, cheese, egg } satisfies Record<string, Design>;
