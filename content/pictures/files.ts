// Pictures as files.

import sharp, { type Sharp } from "sharp";
import { writeAsset } from "../output";
import type { Picture } from "./drawing/picture";

const image = ({ data, width, height }: Picture): Sharp => sharp(data, { raw: { width, height, channels: 4 } });

/** Pixel art has few colours. */
export const pixelPng = (picture: Picture): Promise<Buffer> =>
	image(picture).png({ palette: true, compressionLevel: 9, effort: 1 }).toBuffer();

/** The path is below assets/hv/. */
export async function writePixelArt(path: string, picture: Picture): Promise<void> {
	writeAsset(`hv/${path}`, await pixelPng(picture));
}

export async function writePainting(path: string, picture: Picture): Promise<void> {
	const painting = image(picture);
	const file = path.endsWith(".jpg") ? painting.removeAlpha().jpeg({ quality: 86, mozjpeg: true }) : painting.png();
	writeAsset(`hv/${path}`, await file.toBuffer());
}
