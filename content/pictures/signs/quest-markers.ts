// What hangs over people who have something to ask of the player, and their dots on the small map.

import { ramp, Tone } from "../../drawing/materials";
import { Bench } from "../drawing/bench";
import { Picture } from "../drawing/picture";
import { pixelArt } from "../drawing/pixel-art";
import { gold, pale } from "../drawing/stuffs";
import { BOARD, bubble, CELL, COLUMNS, DELAY, TOP } from "./emotes";
import { exclaim, question, waiting } from "./feelings";
import { beat, type Feeling, moving } from "./motion";
import * as s from "./signs";
import { all, put } from "./signs";

/** Something to do, something to bring back, a craft, an event, a trade, a talk, a fight, a friend. */
const KINDS: readonly s.Sign[] = [
	exclaim(),
	question(),
	put(s.hammer(gold), { turn: 40 }),
	put(s.glint(gold, 11), {}),
	s.coin,
	waiting(3),
	all(put(s.sword(), { turn: 45 }), put(s.sword(), { turn: -45, z: 6 })),
	s.heart(),
];
/**
 * The place in this list goes into the dot's key and file name, so a new colour belongs at the
 * end; put earlier, it renumbers those after it.
 */
const COLOURS = ["#e0a73c", "#4f9a54", "#4a78c4", "#b8503f"];

/** One slow nod, so that the last frame leads to the first. */
const FRAMES = 8;
const SMALL = 14;

function sheet(feeling: Feeling): Picture {
	const cells = new Picture(CELL * COLUMNS, CELL * Math.ceil(FRAMES / COLUMNS));
	for (let f = 0; f < FRAMES; f++) {
		const bench = new Bench();
		// One sine wave over the 8 frames: y is -1 at frame 0, 0.2 at frame 2 and -2.2 at frame 6.
		// Bubble and sign share this bench, so they nod as one.
		const nod = bench.place({ y: -1 + Math.sin((f / FRAMES) * 2 * Math.PI) * 1.2, size: 0.8 });
		bubble(nod);
		feeling(f)(nod);
		cells.lay(
			pixelArt(bench.sculpture.solids, { width: BOARD, height: BOARD }),
			(f % COLUMNS) * CELL + (CELL - BOARD) / 2,
			Math.floor(f / COLUMNS) * CELL + TOP,
		);
	}
	return cells;
}

/** The same signs, small enough for a dot. */
const GLYPHS: readonly string[] = [
	".##. .##. .##. .##. .... .##. .##.",
	".###. ##.## ...## ..##. ..... ..##. .....",
	"..#### ..#### ..#### ..##.. ..##.. ..##..",
	"..#.. ..#.. ##### ##### ..#.. ..#..",
	".####. ##..## ##.... ##..## .####.",
	"...... ...... #.##.# #.##.# ...... ......",
	"#....# ##..## .####. ..##.. .####. ##..##",
	".#..#. ###### ###### .####. ..##..",
];

function dot(kind: number, hex: string): Picture {
	const tones = ramp(hex, 0.6);
	const picture = new Picture(SMALL, SMALL);
	for (let y = 0; y < SMALL; y++)
		for (let x = 0; x < SMALL; x++) {
			// How far the pixel lies inside a circle of radius 7.2 around (6.5, 6.5). Corners come
			// out below zero and stay empty; less than 1 deep is the outline.
			const deep = SMALL / 2 + 0.2 - Math.hypot(x - 6.5, y - 6.5);
			if (deep < 0) continue;
			const lit = x + y < 9 ? Tone.light : x + y < 17 ? Tone.base : Tone.shade;
			picture.dot(x, y, tones[deep < 1 ? Tone.line : lit]);
		}
	// Glyphs go by the same index as KINDS, so both lists need the same order and length; a kind
	// without a glyph throws here.
	const rows = GLYPHS[kind].split(" ");
	const [left, top] = [Math.ceil((SMALL - rows[0].length) / 2), Math.ceil((SMALL - rows.length) / 2)];
	for (const [pass, colour] of [tones[Tone.line], pale.tones[0]].entries())
		rows.forEach((row, y) => {
			// Pass 0 lays the glyph in the line tone one pixel right and down, then pass 1 lays it
			// pale in its own place, which leaves a shadow.
			for (const [x, sign] of [...row].entries())
				if (sign === "#") picture.dot(left + x + 1 - pass, top + y + 1 - pass, colour);
		});
	return picture;
}

interface MarkerPicture {
	file: string;
	picture: Picture;
}

/**
 * beat swells on one frame in four and moving holds it back by two, so frames 3 and 7 are the
 * large ones. Its period of 4 fits twice into the 8 frames, which keeps the loop even.
 */
export const markerSheets = (): MarkerPicture[] =>
	KINDS.map((sign, kind) => ({ file: `marker_${kind}.png`, picture: sheet(moving(sign, beat(0.06))) }));

export const markerDots = (): (MarkerPicture & { key: string })[] =>
	KINDS.flatMap((_, kind) =>
		COLOURS.map((colour, number) => ({
			key: `${kind}_${number}`,
			file: `dot_${kind}_${number}.png`,
			picture: dot(kind, colour),
		})),
	);

/**
 * Draws all 32 dots again just to read their sizes. The file names must stay the same as those in
 * markerSheets.
 */
export const markerTable = (): object => ({
	icons: Object.fromEntries(
		KINDS.map((_, kind) => [
			kind,
			{
				file: `marker_${kind}.png`,
				folder: "quest_markers",
				cell: CELL,
				columns: COLUMNS,
				frames: FRAMES,
				delay: DELAY,
			},
		]),
	),
	minimap: Object.fromEntries(
		markerDots().map(({ key, file, picture }) => [key, { file, width: picture.width, height: picture.height }]),
	),
});
