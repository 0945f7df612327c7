// The novice's walk as one picture, which the client shows when a figure cannot be put together: eight steps side by side,
// one row for each direction, the one that looks at us on top.

import sharp from "sharp";
import { paletteBytes } from "../../drawing/materials";
import { CELL } from "../drawing/camera";
import type { Cut } from "../drawing/raster";
import { playerActions } from "../people/actions";
import { HAIR_COLOURS } from "../people/hair";
import { OUTFITS } from "../people/outfits/index";
import { drawBody, drawHair, type Sex } from "./figures";

const STEPS = 8;
const SIDE = CELL * STEPS;

export async function walkSheet(sex: Sex): Promise<Uint8Array> {
	const novice = OUTFITS[0];
	const walk = playerActions()[1];
	const picture = new Uint8Array(SIDE * SIDE * 4);
	const lay = (cut: Cut, palette: Uint8Array, left: number, top: number): void => {
		cut.pixels.forEach((index, at) => {
			if (!index) return;
			const x = left + cut.left + (at % cut.width);
			const y = top + cut.top + Math.floor(at / cut.width);
			picture.set([...palette.subarray(4 * index, 4 * index + 3), 255], 4 * (y * SIDE + x));
		});
	};
	for (let direction = 0; direction < 8; direction++) {
		walk.frames.forEach((pose, step) => {
			const place = [step * CELL, direction * CELL] as const;
			lay(drawBody(novice, sex, pose, direction), paletteBytes(novice.materials), ...place);
			lay(drawHair([0], sex, pose, direction)[0], paletteBytes(HAIR_COLOURS[0]), ...place);
		});
	}
	return sharp(picture, { raw: { width: SIDE, height: SIDE, channels: 4 } })
		.png({ palette: true, compressionLevel: 9 })
		.toBuffer();
}
