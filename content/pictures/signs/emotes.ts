// Feelings above people's heads: a paper bubble that pops open, and in it a little moon's face or a sign.

import { Bench, round } from "../drawing/bench";
import { Picture } from "../drawing/picture";
import { fitted, pixelArt } from "../drawing/pixel-art";
import { p } from "../drawing/point";
import { cloth, satin, spark } from "../drawing/stuffs";
import { flower } from "../items/shapes";
import {
	bulb,
	check,
	die,
	exclaim,
	hand,
	lifeRing,
	lips,
	question,
	rays,
	red,
	scribble,
	sky,
	steam,
	tear,
	waiting,
} from "./feelings";
import { draw, EYES, line, MOUTHS, moonFace } from "./moon-face";
import { MORE_EMOTES } from "./more-emotes";
import { beat, both, type Feeling, from, hop, moving, shake, still } from "./motion";
import * as s from "./signs";
import { put } from "./signs";

export const FRAMES = 12;

export const COLUMNS = 4;

export const CELL = 128;

/** Milliseconds a frame shows. */
export const DELAY = 120;

/** The bubble is drawn on a smaller picture, and put into the cell so high that it clears the tallest hat. */
export const BOARD = 64;

export const TOP = 22;

export interface Emote {
	number: number;
	name: string;
	feeling: Feeling;
}

const EMOTES: readonly (readonly [number: number, name: string, feeling: Feeling])[] = [
	[0, "Surprise", moving(exclaim(), hop(3))],
	[1, "Question", moving(question(), (f) => ({ turn: f < 9 ? Math.sin(f * 1.1) * 14 : 0 }))],
	[
		2,
		"Delight",
		both(
			moving(moonFace(EYES.happy, MOUTHS.laugh), hop(2.4)),
			from(5, still(put(s.glint(spark, 5), { x: 11, y: 9, z: 14 }))),
			from(8, still(put(s.glint(spark, 4), { x: -11, y: 8, z: 14 }))),
		),
	],
	[3, "Heart", moving(put(s.heart(red), { size: 1.16 }), beat(0.14))],
	[
		4,
		"Sweat",
		both(
			still(moonFace(EYES.flat, MOUTHS.wavy)),
			moving(tear(), (f) => ({ x: 9.4, y: 9 - Math.min(f, 7), z: 14, size: 1.3 })),
		),
	],
	[5, "Aha", both(still(bulb), from(4, still(rays)))],
	[6, "Frustrated", moving(scribble, (f) => ({ turn: f < 9 ? f * 45 : 0 }))],
	[
		7,
		"Angry",
		both(
			moving(moonFace(EYES.cross, MOUTHS.sad, "#f2a07a", false), shake(0.9)),
			moving(put(s.mark(red), { x: 9, y: 9, z: 16, size: 0.5 }), beat(0.2)),
		),
	],
	[
		8,
		"Money",
		both(
			moving(put(s.coin, { size: 1.3 }), (f) => ({ swing: f < 8 ? f * 45 : 0 })),
			from(9, still(put(s.glint(spark, 6), { x: 8, y: 8, z: 12 }))),
		),
	],
	[9, "Thinking", (f) => waiting(f < 3 ? 1 : f < 6 ? 2 : 3)],
	[10, "Scissors", moving(hand("scissors"), hop(3))],
	[11, "Rock", moving(hand("rock"), hop(3))],
	[12, "Paper", moving(hand("paper"), hop(3))],
	[
		14,
		"Big Heart",
		both(
			moving(put(s.heart(red), { size: 1.1, y: -1 }), beat(0.12)),
			from(4, still(put(s.heart(satin("#f59ab0")), { x: -8.6, y: 8, z: 8, size: 0.42 }))),
			from(6, still(put(s.heart(satin("#f59ab0")), { x: 9, y: 8.6, z: 8, size: 0.5 }))),
		),
	],
	[
		15,
		"Thanks",
		(f) => (b) => {
			const open = Math.min(1, 0.5 + f * 0.08);
			b.line(cloth("#6aa84a"), [p(0, 0, 1), p(-1, -12, 1)]);
			b.line(cloth("#6aa84a"), [p(-1, -9, 0.5, 1), p(5, -8, 2.2, 1), p(9, -4, 0.3, 1)], { flat: 0.4 });
			flower(b.place({ y: 4, z: 4, size: 1.06 * open }), satin("#f59ab0"));
		},
	],
	[
		16,
		"Laugh",
		both(
			moving(moonFace(EYES.tight, MOUTHS.laugh), (f) => ({ y: f < 9 ? (f % 2) * 1.4 : 0 })),
			from(4, still(put(tear(), { x: -10, y: 2, z: 14, turn: 40 }))),
			from(4, still(put(tear(), { x: 10, y: 2, z: 14, turn: -40 }))),
		),
	],
	[
		17,
		"Sorry",
		moving(moonFace(EYES.shut, MOUTHS.sad), (f) => ({ y: -Math.min(2.4, f * 0.8), turn: Math.min(10, f * 4) })),
	],
	[18, "Smile", moving(moonFace(EYES.happy, MOUTHS.smile), (f) => ({ turn: f < 9 ? Math.sin(f * 0.8) * 7 : 0 }))],
	[
		19,
		"Sweating",
		both(
			still(moonFace(EYES.wide, MOUTHS.wavy, "#e6e2b0")),
			...[-10, -4, 9].map((x, i) => moving(tear(), (f) => ({ x, y: 10 - ((f + i * 2) % 5) * 1.5, z: 15 }))),
		),
	],
	[
		20,
		"Scratch",
		both(
			still(
				moonFace(
					s.all(
						draw(line, 1.35, [p(-4.4, 2.6), p(-4.4, 0.6)]),
						draw(line, 0.95, [p(2.6, 1.2), p(6.4, 1.2)], [p(2, 5), p(6.4, 6.4)]),
					),
					MOUTHS.pout,
				),
			),
			moving(s.hand(), (f) => ({ x: 10, y: -6 + (f < 9 ? f % 2 : 0) * 1.6, z: 16, size: 0.62, turn: -20 })),
		),
	],
	[21, "Best", both(moving(hand("best"), hop(2)), from(5, still(put(s.glint(spark, 6), { x: 7, y: 8, z: 12 }))))],
	[
		22,
		"Confused",
		both(
			moving(put(question(), { x: -5.6, size: 0.86 }), hop(2)),
			moving(put(question(satin("#8d5cc0")), { x: 6, y: -1, z: 4, size: 0.76 }), (f) => hop(2)(f + 1.5)),
		),
	],
	[
		23,
		"Shock",
		both(
			moving(moonFace(EYES.wide, MOUTHS.gasp, "#c9d6e6", false), shake(0.7)),
			from(
				3,
				still(draw(satin("#6a7aa0"), 0.8, [p(-4, 10), p(-4, 7.4)], [p(0, 10.8), p(0, 7)], [p(4, 10), p(4, 7.4)])),
			),
		),
	],
	[24, "Yes", moving(s.ringOf(satin("#5fae4e"), 8.4, 2.5), beat(0.12))],
	[
		25,
		"No",
		moving(
			s.all(
				(b) => b.line(red, [p(-8, 8, 2.4), p(8, -8, 2.4)], { group: 1 }),
				(b) => b.line(red, [p(8, 8, 2.4), p(-8, -8, 2.4)], { group: 1 }),
			),
			shake(1),
		),
	],
	[26, "Help", moving(lifeRing, (f) => ({ turn: f < 9 ? f * 15 : 0 }))],
	[
		27,
		"Go",
		moving(put(s.up(satin("#5fae4e")), { turn: 90, size: 1.24 }), (f) => ({ x: f < 9 ? -3 + (f % 4) * 2 : 0 })),
	],
	[
		28,
		"Cry",
		both(
			still(moonFace(EYES.tight, MOUTHS.gasp, "#e6e2c0")),
			...[-1, 1].map((k) =>
				moving(
					(b) => b.line(sky, [p(k * 7.4, -1, 1.2, 14), p(k * 9, -5, 1.7, 14), p(k * 9.4, -9, 1.9, 14)]),
					(f) => ({ y: f < 9 ? -(f % 2) : 0 }),
				),
			),
		),
	],
	[
		29,
		"Giggle",
		both(
			moving(moonFace(EYES.happy, MOUTHS.small), (f) => ({ y: f < 9 ? (f % 2) * 0.9 : 0 })),
			still(put(s.hand(), { x: 2, y: -8, z: 16, size: 0.6, turn: -50 })),
		),
	],
	[30, "Kiss", moving(lips, beat(0.12))],
	[
		31,
		"Kisses",
		both(
			still(moonFace(EYES.shut, put(lips, { y: -5, z: 12, size: 0.36 }))),
			moving(put(s.heart(red), { size: 0.4 }), (f) => ({
				x: 4 + Math.min(f, 7),
				y: -3 + Math.min(f, 7) * 1.7,
				z: 16,
				size: 0.7 + Math.min(f, 7) * 0.07,
			})),
		),
	],
	[
		32,
		"Hng",
		both(
			still(put(moonFace(EYES.flat, MOUTHS.pout, "#f6cf96"), { turn: -8 })),
			moving(steam, (f) => ({ x: 9 + (f % 4) * 0.9, y: -3 + (f % 4), size: 1 - (f % 4) * 0.1 })),
		),
	],
	[33, "OK", moving(check, beat(0.12))],
	[58, "Dice", (f) => put(die(f < 8 ? (8 - f) * 50 : 0), { y: f < 8 ? Math.abs(Math.sin(f * 0.8)) * 4 : 0 })],
];

export const emotes: readonly Emote[] = [...EMOTES, ...MORE_EMOTES].map(([number, name, feeling]) => ({
	number,
	name,
	feeling,
}));

export function bubble(b: Bench): void {
	const paper = cloth("#fdf8ea");
	b.plate(paper, round(19.4, 17.4, 0, 0, 28), { bevel: 0.16, high: 1.4, z: -20, lift: 0.1, group: 70, slope: 0.5 });
	b.line(paper, [p(-4, -15, 3.4, -20), p(-8, -22.4, 0.3, -20)], { group: 70, lift: 0.05, flat: 0.3 });
}

/** How far the bubble has opened, frame by frame. */
const OPENING = [0.5, 1.06];

function emoteFrame({ feeling }: Emote, frame: number): Picture {
	const bench = new Bench();
	const open = bench.place({ y: 3, size: OPENING[frame] ?? 1 });
	bubble(open);
	feeling(frame)(open);
	return pixelArt(bench.sculpture.solids, { width: BOARD, height: BOARD });
}

/** All frames of a feeling, row by row, in equal cells. */
export function emoteSheet(emote: Emote): Picture {
	const sheet = new Picture(CELL * COLUMNS, CELL * Math.ceil(FRAMES / COLUMNS));
	for (let f = 0; f < FRAMES; f++)
		sheet.lay(emoteFrame(emote, f), (f % COLUMNS) * CELL + (CELL - BOARD) / 2, Math.floor(f / COLUMNS) * CELL + TOP);
	return sheet;
}

export const sheetData = (file: string): object => ({
	file,
	cell: CELL,
	columns: COLUMNS,
	frames: FRAMES,
	delay: DELAY,
});

/** The button of a feeling: its last frame without the bubble. */
export function emoteButton({ feeling }: Emote): Picture {
	const bench = new Bench();
	feeling(FRAMES - 1)(bench.place({ size: 0.8 }));
	const { solids } = bench.sculpture;
	return pixelArt(solids, fitted(solids, 24, 24));
}
