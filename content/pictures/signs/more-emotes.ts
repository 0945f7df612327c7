// Feelings that no button sends: creatures and companions have them, and people on other servers.

import { star } from "../drawing/bench";
import { p } from "../drawing/point";
import { cloth, fire, glass, gold, ink, linen, satin, soul, spark, wood } from "../drawing/stuffs";
import { CLOTHES } from "../items/clothes";
import { FOOD } from "../items/food";
import { HATS } from "../items/hats";
import { REMAINS } from "../items/remains";
import { REMEDIES } from "../items/remedies";
import { type Design, Whim } from "../items/whim";
import { exclaim, lips, red, sky, steam, tear } from "./feelings";
import { draw, EYES, line, MOUTHS, moonFace, pair } from "./moon-face";
import { beat, both, type Feeling, from, hop, moving, shake, still } from "./motion";
import * as s from "./signs";
import { all, put, type Sign, times } from "./signs";

const thing = (design: Design, words: string, size = 1.12): Sign => put((b) => design(b, new Whim(3, words)), { size });
const eyesOf = (sign: Sign, size: number): Sign =>
	all(put(sign, { x: -4.6, y: 2, z: 12, size }), put(sign, { x: 4.6, y: 2, z: 12, size }));
const starEye: Sign = (b) => b.plate(gold, star(5, 9, 4), { cut: true, bevel: 1 });

const letterZ = (b: Parameters<Sign>[0]): void =>
	b.line(satin("#5a6fb8"), [p(-3, 3.4, 1), p(3, 3.4, 1), p(-3, -3.4, 1), p(3, -3.4, 1)]);
const snore = both(
	...[0, 1, 2].map((i) =>
		from(2 + i * 3, still(put(letterZ, { x: 5 + i * 3.4, y: 3 + i * 4, z: 14 + i, size: 0.55 + i * 0.2 }))),
	),
);
const note: Sign = (b) => {
	const m = satin("#5a4a9c");
	b.line(m, [p(-3, -6, 1.3), p(-3, 7, 1.3), p(5, 9.4, 1.3), p(5, -3.6, 1.3)], { group: 1 });
	for (const [x, y] of [p(-5.6, -6.4), p(2.4, -4)]) b.ball(m, x, y, 3.4, { ry: 2.6, group: 1 });
};
const horns: Sign = (b) => {
	for (const k of [-1, 1])
		b.line(satin("#8a3040"), [p(k * 6, 8, 2.4, 4), p(k * 9.4, 12, 1.4, 4), p(k * 8.4, 14.6, 0.3, 4)]);
};
const shades: Sign = (b) => {
	for (const k of [-1, 1])
		b.plate(ink("#2b1d2c"), [p(k * 1, 4.4), p(k * 8.4, 4.4), p(k * 7.4, -0.4), p(k * 2.4, -0.4)], {
			z: 12,
			middle: [k * 4.6, 2],
			high: 0.4,
		});
	b.line(ink("#2b1d2c"), [p(-10, 4, 0.8, 11), p(10, 4, 0.8, 11)]);
};
const wink = all(draw(line, 1.35, [p(-4.4, 3.4), p(-4.4, 0.6)]), draw(line, 0.95, [p(2.4, 1), p(4.6, 2.8), p(6.8, 1)]));
const tongue: Sign = all(MOUTHS.smile, (b) => b.line(satin("#f08a8a"), [p(1.6, -5, 1.7, 12.6), p(2, -8, 1.6, 12.6)]));
const flag: Sign = (b) => {
	b.line(wood, [p(-7, -12, 1), p(-7, 11, 1)]);
	b.plate(linen, [p(-6, 10.4), p(2, 8.6), p(9, 10.4), p(9, 1), p(2, -0.8), p(-6, 1)], {
		middle: [2, 5],
		high: 1.4,
		z: 1,
	});
};
const crack: Sign = (b) =>
	b.line(ink("#fdf8ea"), [p(0, 7, 1, 8), p(-2.4, 3, 1, 8), p(2, 0, 1, 8), p(-1.4, -4, 1, 8), p(0, -9, 1, 8)]);
const sun: Sign = all(put(s.burst(spark, 10, 12.4), {}), put(s.orb(glass("#ffc94a"), 7.4), { z: 2 }));
const rain = times(s.drop(sky), [p(-5, -7, 0.3), p(0.4, -9, 0.34), p(5.6, -7, 0.3)]);
const bomb: Sign = (b) => {
	b.ball(satin("#5a5470"), 0, -2, 8.4);
	b.line(wood, [p(3.4, 5, 1.2), p(6, 9, 1)]);
	s.glint(spark, 5)(b.place({ x: 7, y: 10.6, z: 4 }));
};
const paw: Sign = (b) => {
	const m = cloth("#a8703f");
	b.ball(m, 0, -3.4, 5.6, { ry: 4.8 });
	for (const [x, y] of [p(-7.4, 2.4), p(-2.6, 6.4), p(2.8, 6.4), p(7.4, 2.4)]) b.ball(m, x, y, 2.6, { ry: 3 });
};

const sway = (f: number): { turn: number } => ({ turn: Math.sin((f / 10) * 2 * Math.PI) * 8 });
const shown = (sign: Sign, size = 1.1): Feeling => moving(put(sign, { size }), beat(0.1));

export const MORE_EMOTES: readonly (readonly [number: number, name: string, feeling: Feeling])[] = [
	[13, "Flag", moving(flag, sway)],
	[34, "Bored", moving(moonFace(EYES.flat, MOUTHS.pout), sway)],
	[35, "Sleepy", both(still(moonFace(EYES.shut, MOUTHS.small)), snore)],
	[36, "Yawn", moving(moonFace(EYES.tight, MOUTHS.gasp), (f) => ({ y: f < 9 ? Math.sin(f * 0.5) : 0 }))],
	[37, "Wink", moving(moonFace(wink, MOUTHS.smile), hop(1.4))],
	[38, "Tongue", moving(moonFace(wink, tongue), sway)],
	[39, "Cool", moving(moonFace(shades, MOUTHS.smile), sway)],
	[40, "Dizzy", moving(moonFace(eyesOf(s.swirl(line, 1.4, 9), 0.36), MOUTHS.wavy), sway)],
	[41, "Starry-eyed", moving(moonFace(eyesOf(starEye, 0.42), MOUTHS.laugh), hop(2))],
	[42, "In love", moving(moonFace(eyesOf(s.heart(red), 0.38), MOUTHS.laugh), beat(0.06))],
	[
		43,
		"Bashful",
		still(
			all(
				moonFace(EYES.shut, MOUTHS.smile, "#f8d0a0"),
				draw(satin("#e8705a"), 0.7, ...pair([p(6.4, -1), p(7.4, -3.2)]), ...pair([p(8.4, -0.6), p(9.2, -2.6)])),
			),
		),
	],
	[44, "Sick", moving(moonFace(EYES.flat, MOUTHS.wavy, "#b8cf7a", false), shake(0.5))],
	[
		45,
		"Cold",
		both(
			moving(moonFace(EYES.tight, MOUTHS.wavy, "#b4d8f0", false), shake(0.7)),
			still(put(s.snowflake, { x: 9, y: 9, z: 16, size: 0.5 })),
		),
	],
	[
		46,
		"Hot",
		both(
			still(moonFace(EYES.flat, MOUTHS.gasp, "#f28a6a", false)),
			moving(tear(), (f) => ({ x: -9, y: 9 - (f % 6), z: 15 })),
			moving(tear(), (f) => ({ x: 9, y: 9 - ((f + 3) % 6), z: 15 })),
		),
	],
	[
		47,
		"Proud",
		both(
			still(moonFace(EYES.happy, MOUTHS.pout)),
			moving(steam, (f) => ({ x: 10, y: -4 + (f % 4) })),
		),
	],
	[
		48,
		"A tear",
		both(
			still(moonFace(EYES.open, MOUTHS.sad)),
			moving(tear(), (f) => ({ x: 5.6, y: -1 - Math.min(f, 8) * 0.9, z: 15 })),
		),
	],
	[49, "Mischief", moving(all(horns, moonFace(EYES.cross, MOUTHS.smile, "#c89ae0", false)), sway)],
	[
		50,
		"Innocent",
		both(
			still(put(moonFace(EYES.happy, MOUTHS.small), { y: -2 })),
			moving(s.ringOf(spark, 7, 1.2, 2.4), (f) => ({ y: 11.4 + Math.sin(f * 0.7) * 0.6, z: 12 })),
		),
	],
	[51, "Stern", still(moonFace(EYES.cross, MOUTHS.pout))],
	[
		52,
		"Cheer",
		both(
			moving(moonFace(EYES.happy, MOUTHS.laugh), hop(3)),
			from(4, still(times(s.glint(spark, 7), [p(-11, 9, 0.6, 14), p(11, 10, 0.7, 14)]))),
		),
	],
	[53, "Tune", moving(note, sway)],
	[
		54,
		"Song",
		both(
			moving(put(note, { x: -4.6, y: -2, size: 0.74 }), hop(2)),
			moving(put(note, { x: 6, y: 3, size: 0.62, z: 4 }), (f) => hop(2)(f + 2)),
		),
	],
	[
		55,
		"Warning",
		moving(all(put(exclaim(satin("#f0b040")), { x: -3.4 }), put(exclaim(satin("#f0b040")), { x: 4.4, z: 3 })), hop(2)),
	],
	[56, "Hungry", shown(thing(FOOD.meat, "meat leg"))],
	[57, "Bread", shown(thing(FOOD.bread, "bread"))],
	[59, "Cake", shown(thing(FOOD.bread, "cake"))],
	[60, "Fruit", shown(thing(FOOD.fruit, "red apple"))],
	[61, "Fish", shown(thing(FOOD.fish, "blue fish"))],
	[62, "Soup", shown(thing(FOOD.bowl, "soup"))],
	[63, "Egg", moving(thing(FOOD.egg, "white egg"), shake(0.9))],
	[64, "Gift", moving(thing(REMEDIES.box, "red gift"), hop(2))],
	[65, "Letter", shown(thing(REMEDIES.letter, "letter"))],
	[66, "Potion", shown(thing(REMEDIES.potion, "red potion"))],
	[67, "Herb", shown(thing(REMEDIES.herb, "green herb"))],
	[
		68,
		"Fight",
		moving(all(put(s.sword(), { turn: 45, size: 1.1 }), put(s.sword(), { turn: -45, z: 6, size: 1.1 })), shake(0.8)),
	],
	[69, "Guard", shown(s.shield(satin("#5f86b8"), gold))],
	[70, "Danger", shown(s.skull)],
	[71, "Ghost", moving(put(s.ghost, { size: 1.2, x: -1 }), (f) => ({ y: Math.sin(f * 0.7) * 1.6 }))],
	[72, "Bomb", moving(bomb, beat(0.1))],
	[73, "Fire", shown(s.flame(fire))],
	[74, "Snow", moving(put(s.snowflake, { size: 1.16 }), (f) => ({ turn: f * 6 }))],
	[75, "Thunder", moving(put(s.lightning, { size: 1.1 }), shake(0.8))],
	[
		76,
		"Rain",
		both(
			still(put(s.cloud, { y: 4, size: 1.1 })),
			moving(rain, (f) => ({ y: -(f % 3) * 0.8 })),
		),
	],
	[77, "Sun", moving(sun, (f) => ({ turn: f * 4 }))],
	[
		78,
		"Night",
		both(
			still(put(s.moon(), { x: -2, size: 1.2 })),
			from(4, still(put(s.glint(spark, 7), { x: 7, y: 6, z: 6, size: 0.8 }))),
		),
	],
	[79, "Star", moving(put(starEye, { size: 1.24 }), sway)],
	[80, "Luck", moving(put(s.clover, { size: 1.16 }), sway)],
	[81, "Leaf", moving(put(s.leafSign, { size: 1.16 }), sway)],
	[82, "Paw", shown(paw, 1)],
	[83, "Bone", moving(thing(REMAINS.bones, "white bone"), sway)],
	[84, "Feather", moving(thing(REMAINS.feather, "white feather"), sway)],
	[85, "Owl", shown(s.owl)],
	[86, "Bell", moving(put(s.bell, { size: 1.2 }), (f) => ({ turn: f < 9 ? Math.sin(f * 1.2) * 14 : 0 }))],
	[87, "Hurry", moving(put(s.hourglass, { size: 1.14 }), (f) => ({ turn: f < 6 ? f * 30 : 180 }))],
	[88, "Crown", shown(thing(HATS.crown, "golden crown"))],
	[89, "Boots", moving(thing(CLOTHES.boots, "brown boots"), hop(2))],
	[90, "Broken heart", moving(all(put(s.heart(red), { size: 1.16 }), crack), shake(0.6))],
	[91, "Blue heart", shown(s.heart(satin("#5f9ae6")))],
	[92, "Better", moving(put(s.up(satin("#5fae4e")), { size: 1.2 }), hop(2))],
	[93, "Worse", moving(put(s.down(), { size: 1.2 }), (f) => ({ y: f < 9 ? -(f % 4) : 0 }))],
	[94, "Healing", shown(s.plus(satin("#5fae4e")), 1.2)],
	[95, "Magic", moving(put(s.swirl(soul, 1.7, 11), {}), (f) => ({ turn: f * 18 }))],
	[
		96,
		"Peck",
		both(
			still(moonFace(wink, put(lips, { y: -5, z: 12, size: 0.36 }))),
			from(5, still(put(s.heart(red), { x: 10, y: 8, z: 16, size: 0.5 }))),
		),
	],
	[
		97,
		"Goodbye",
		both(
			still(put(moonFace(EYES.happy, MOUTHS.smile), { x: -2 })),
			moving(s.hand(), (f) => ({ x: 10, y: 1, z: 16, size: 0.66, turn: f < 10 ? Math.sin(f * 1.3) * 22 : 0 })),
		),
	],
];
