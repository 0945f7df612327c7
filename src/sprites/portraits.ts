// Pictures of a character for windows and cards, cut out of its standing frame.

import { CELL, drawFigure, type FigureParts, placeFigure } from "./figure-sheet";
import { pngAddress } from "./png";

/**
 * Draws the first frame of body and hair into a scratch cell, cuts a rectangle out of it and
 * returns that as a PNG address. The rectangle must lie inside the cell, since a row that is too
 * wide would run on into the next.
 */
interface Crop {
	x: number;
	y: number;
	width: number;
	height: number;
}

export const PORTRAITS = {
	preview: { x: 29, y: 14, width: 70, height: 105 },
	avatar: { x: 34, y: 16, width: 60, height: 60 },
} satisfies Record<string, Crop>;

/** Its address. */
export function drawPortrait(parts: FigureParts, direction: number, { x, y, width, height }: Crop): string {
	const { bodyAct, hairAct } = parts;
	// A direction without a frame falls back to direction 0.
	const body = bodyAct[direction]?.[0] ?? bodyAct[0]?.[0];
	const hair = hairAct[direction]?.[0] ?? hairAct[0]?.[0];
	if (!body || !hair) throw new Error("Character ACT action is unavailable: idle");
	const cell = new Uint32Array(CELL * CELL);
	drawFigure(placeFigure(parts, body, hair), { pixels: cell, start: 0, step: CELL, width: CELL, height: CELL });
	const picture = new Uint32Array(width * height);
	for (let row = 0; row < height; row++) {
		const from = (y + row) * CELL + x;
		picture.set(cell.subarray(from, from + width), row * width);
	}
	// The bytes are taken in memory order, so on a little-endian machine red is each pixel's
	// lowest byte.
	return pngAddress(width, height, new Uint8Array(picture.buffer));
}
