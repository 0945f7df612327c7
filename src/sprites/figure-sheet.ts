// A character in one action, seen from eight sides: which images make up each of its frames, and those frames packed
// tightly into one picture. A frame shows a 128 pixel square, of which the figure fills about a fifth.

import { blankPixels } from "../engine/give-back";
import type { ActFile, ActFrame } from "./actions";
import { drawFrame, type SprFile, type SprFrame, type Window } from "./images";

export const CELL = 128;
export const DIRECTIONS = 8;
export const COLUMNS = 8;
/** Where the feet stand on the square. */
export const FEET = { x: 64, y: 104 };
/** Where the head sits when a frame doesn't say. */
export const HEAD = { x: 0, y: -55 };

/** The files that a character is put together from. */
export interface FigureParts {
	bodySpr: SprFile;
	bodyAct: ActFile;
	hairSpr: SprFile;
	hairAct: ActFile;
}

/** An image on the 128 pixel square of a frame, by its top left corner. */
interface Placed {
	image: SprFrame;
	left: number;
	top: number;
	mirror: boolean;
}

/** Body first, then the hair, which follows the head of that very body frame. */
export function placeFigure(parts: FigureParts, body: ActFrame, hair: ActFrame): Placed[] {
	const placed: Placed[] = [];
	const put = (sprite: SprFile, frame: ActFrame, x: number, y: number): void => {
		for (const layer of frame.layers) {
			const image = layer.spr < 0 ? undefined : sprite.frames[layer.spr];
			if (!image) continue;
			const left = x + layer.x - (image.width >> 1);
			const top = y + layer.y - (image.height >> 1);
			placed.push({ image, left, top, mirror: layer.mirror });
		}
	};
	const neck = body.pos[0] ?? HEAD;
	const joint = hair.pos[0] ?? HEAD;
	put(parts.bodySpr, body, FEET.x, FEET.y);
	put(parts.hairSpr, hair, FEET.x + neck.x - joint.x, FEET.y + neck.y - joint.y);
	return placed;
}

/** Draws a frame's square, or the part of it that begins at (x, y) and is as large as the window. */
export function drawFigure(placed: readonly Placed[], into: Window, x = 0, y = 0): void {
	for (const { image, left, top, mirror } of placed) drawFrame(image, into, left - x, top - y, mirror);
}

/** The images of each frame, by direction × 8 + column. Equal frames are the same list. */
export type FigureFrames = (Placed[] | undefined)[];

/** Six numbers a frame: x, y (from the bottom), width and height on its square, then x and y in the packed picture. */
export const SPOT = 6;

export interface FigureSheet {
	width: number;
	height: number;
	/** The bottom row first, as textures are read. */
	pixels: Uint32Array;
	spots: Int16Array;
}

interface Piece {
	placed: Placed[];
	cells: number[];
	x: number;
	y: number;
	width: number;
	height: number;
	left: number;
	top: number;
}

function pieces(frames: FigureFrames): Piece[] {
	const found = new Map<Placed[], Piece>();
	frames.forEach((placed, cell) => {
		if (!placed) return;
		const known = found.get(placed);
		if (known) {
			known.cells.push(cell);
			return;
		}
		let [x, y, right, bottom] = [CELL, CELL, 0, 0];
		for (const { image, left, top } of placed) {
			x = Math.max(0, Math.min(x, left));
			y = Math.max(0, Math.min(y, top));
			right = Math.min(CELL, Math.max(right, left + image.width));
			bottom = Math.min(CELL, Math.max(bottom, top + image.height));
		}
		if (right > x && bottom > y)
			found.set(placed, { placed, cells: [cell], x, y, width: right - x, height: bottom - y, left: 0, top: 0 });
	});
	return [...found.values()].sort((a, b) => b.height - a.height || b.width - a.width);
}

/** Sets the pieces side by side in rows, a clear pixel around each, and tells how high that gets. */
function shelve(sorted: readonly Piece[], width: number): number {
	let x = 1;
	let y = 1;
	let row = 0;
	for (const piece of sorted) {
		if (x + piece.width + 1 > width) {
			x = 1;
			y += row + 1;
			row = 0;
		}
		piece.left = x;
		piece.top = y;
		x += piece.width + 1;
		row = Math.max(row, piece.height);
	}
	return y + row + 1;
}

const WIDTHS = [192, 256, 320, 384, 448, 512, 640, 768];

/** Packs the frames and draws them one by one, with a pause after each for whoever shares the time out. */
export function* packFigure(frames: FigureFrames): Generator<void, FigureSheet> {
	const sorted = pieces(frames);
	const area = (width: number): number => width * shelve(sorted, width);
	const width = WIDTHS.reduce((best, next) => (area(next) < area(best) ? next : best));
	const height = shelve(sorted, width);
	const pixels = blankPixels(width * height);
	const spots = new Int16Array(frames.length * SPOT);
	yield;
	for (const piece of sorted) {
		const { placed, x, y, left, top } = piece;
		const start = (top + piece.height - 1) * width + left;
		drawFigure(placed, { pixels, start, step: -width, width: piece.width, height: piece.height }, x, y);
		const spot = [x, CELL - y - piece.height, piece.width, piece.height, left, top];
		for (const cell of piece.cells) spots.set(spot, cell * SPOT);
		yield;
	}
	return { width, height, pixels, spots };
}
