// Contact sheets of every family: npx tsx src/sheets.ts [FOLDER]

import { mkdirSync } from "node:fs";
import { join } from "node:path";
import sharp from "sharp";
import { statusMetadata } from "../../src/data/status-effects";
import { allItems } from "../items/stock";
import { Picture } from "./drawing/picture";
import { monsterCard } from "./items/cards";
import { CLOTHES } from "./items/clothes";
import { FOOD } from "./items/food";
import { GOODS } from "./items/goods";
import { HATS } from "./items/hats";
import { drawIcon, itemPicture } from "./items/item-picture";
import { JEWELLERY } from "./items/jewels";
import { MINERALS } from "./items/minerals";
import { REMAINS } from "./items/remains";
import { REMEDIES } from "./items/remedies";
import { NAMED, SHOWS } from "./items/tuned";
import { WEAPONS } from "./items/weapons";
import { type Design, Whim } from "./items/whim";
import { PORTRAITS, portrait } from "./large/portraits";
import { ACTIONS, actionPicture } from "./signs/actions";
import { emoteButton, emoteSheet, emotes, FRAMES } from "./signs/emotes";
import { SKILLS, skillPicture } from "./signs/skills";
import { statusPicture } from "./signs/statuses";

/**
 * Without an argument the sheets go to a folder named sheets, below the directory the program is
 * started from.
 */
const folder = process.argv[2] ?? "sheets";
mkdirSync(folder, { recursive: true });

const PAPER = [222, 214, 196] as const;
const GRASS = [132, 168, 98] as const;

/**
 * Every cell is as large as the widest and the highest picture need, plus a pixel of ground on
 * each side. Thirty pictures of 24 by 24, twelve across, make cells of 26 and a sheet of 312 by 78
 * before zooming. The list must not be empty, since the largest size is taken from it.
 */
async function sheet(
	name: string,
	pictures: readonly Picture[],
	across: number,
	zoom: number,
	ground: readonly number[] = PAPER,
): Promise<void> {
	const wide = Math.max(...pictures.map(({ width }) => width)) + 2;
	const high = Math.max(...pictures.map(({ height }) => height)) + 2;
	const all = new Picture(wide * across, high * Math.ceil(pictures.length / across));
	// The ground has to be filled in before the pictures are laid, and its three numbers get a
	// full opacity added to make a pixel.
	for (let i = 0; i < all.data.length; i += 4) all.data.set([...ground, 255], i);
	for (const [i, picture] of pictures.entries())
		all.lay(picture, (i % across) * wide + 1, Math.floor(i / across) * high + 1);
	// Enlarging by the nearest pixel keeps the edges of the pixel art hard; other kernels would
	// blur them.
	await sharp(all.data, { raw: { width: all.width, height: all.height, channels: 4 } })
		.resize(all.width * zoom, all.height * zoom, { kernel: "nearest" })
		.png({ palette: true, compressionLevel: 9 })
		.toFile(join(folder, `${name}.png`));
}

/**
 * Shows each design twelve times, so a sheet 24 across holds two designs in a row. The seeds of a
 * design span 77, from 3 to 80 in the first row, and the next row starts at 103, so no two
 * pictures share one. They hang on the position: a design put in between changes the pictures of
 * those after it.
 */
const kinds = (designs: Record<string, Design>): Picture[] =>
	Object.values(designs).flatMap((design, row) =>
		Array.from({ length: 12 }, (_, i) => drawIcon((b) => design(b, new Whim(row * 100 + i * 7 + 3, "")))),
	);

/** The part of an emote's cell that holds its bubble. */
function bubbles(cells: Picture, frame: number): Picture {
	const [wide, high] = [50, 52];
	const cut = new Picture(wide, high);
	for (let y = 0; y < high; y++) {
		// The 4 and 128 repeat the columns and the cell size that emoteSheet uses and have to
		// change with them. Frame 5 is in the second row and second column, so its cut starts at x
		// = 167 and y = 156.
		const from = ((Math.floor(frame / 4) * 128 + 28 + y) * cells.width + (frame % 4) * 128 + 39) * 4;
		cut.data.set(cells.data.subarray(from, from + wide * 4), y * wide * 4);
	}
	return cut;
}

const stock = allItems();
await sheet("first-things", Object.values(NAMED).map(drawIcon), 12, 4);
await sheet("weapons", kinds(WEAPONS), 24, 2);
await sheet("armour", kinds({ ...HATS, ...CLOTHES, ...JEWELLERY }), 24, 2);
await sheet("remedies", kinds({ ...REMEDIES, ...FOOD }), 24, 2);
await sheet("finds", kinds({ ...REMAINS, ...MINERALS, ...GOODS, monsterCard }), 24, 2);
await sheet(
	"stock",
	[
		...Object.keys(SHOWS).map((id) => itemPicture({ id: Number(id), name: "", type: "etc" })),
		...stock.map(itemPicture),
	],
	64,
	1,
);
await sheet("skills", Object.keys(SKILLS).map(skillPicture), 15, 3);
await sheet(
	"statuses",
	Object.entries(statusMetadata).map(([number, status]) => statusPicture(Number(number), status)),
	15,
	3,
);
await sheet("actions", [...Object.keys(ACTIONS).map(actionPicture), ...emotes.map(emoteButton)], 16, 3);
// The last frame is taken because by then the bubble is fully open and late parts have appeared.
await sheet(
	"emotes",
	emotes.map((emote) => bubbles(emoteSheet(emote), FRAMES - 1)),
	9,
	2,
	GRASS,
);
// Takes every third feeling, beginning with the second. The sheet is as many cells wide as there
// are frames, so each row is one feeling from start to end.
await sheet(
	"emotes-moving",
	emotes
		.filter((_, i) => i % 3 === 1)
		.flatMap((emote) => {
			// Drawn once per feeling and then cut up, because emoteSheet draws all the frames at
			// every call.
			const cells = emoteSheet(emote);
			return Array.from({ length: FRAMES }, (_, frame) => bubbles(cells, frame));
		}),
	FRAMES,
	1,
	GRASS,
);
await sheet("portraits", PORTRAITS.map(portrait), 5, 1, GRASS);
