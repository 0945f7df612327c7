// Pictures as files.

import { deflateSync } from "node:zlib";
import sharp, { type Sharp } from "sharp";
import { crc32 } from "../../src/sprites/png";
import { writeAsset } from "../output";
import type { Picture } from "./drawing/picture";

const image = ({ data, width, height }: Picture): Sharp => sharp(data, { raw: { width, height, channels: 4 } });

/** Pixel art has few colours. */
export const pixelPng = (picture: Picture): Promise<Buffer> =>
	image(picture).png({ palette: true, compressionLevel: 9, effort: 1 }).toBuffer();

function chunk(kind: string, body: Uint8Array): Buffer {
	// Twelve bytes surround the body: four each for length, kind and checksum. An empty body is
	// fine, as IEND shows.
	const made = Buffer.alloc(body.length + 12);
	made.writeUInt32BE(body.length);
	made.write(kind, 4, "latin1");
	made.set(body, 8);
	// The checksum covers kind and body but not the length, hence the start at byte 4.
	made.writeUInt32BE(crc32(made, 4, body.length + 4), body.length + 8);
	return made;
}

/** The same at once, for a small picture of at most 256 colours: over a thousand of them are named after their bytes. */
export function iconPng({ data, width, height }: Picture): Buffer {
	const numbers = new Map<number, number>();
	// Each row begins with a filter byte, left at 0 for unfiltered. At width 5, pixel 5 goes to
	// byte 7, since byte 6 is the second row's filter.
	const rows = new Uint8Array((width + 1) * height);
	// This view needs a byteOffset divisible by 4, and the shifts below expect red in the lowest
	// byte, as on little-endian machines.
	new Uint32Array(data.buffer, data.byteOffset, width * height).forEach((colour, at) => {
		if (!numbers.has(colour)) numbers.set(colour, numbers.size);
		rows[at + Math.floor(at / width) + 1] = numbers.get(colour)!;
	});
	// A Map keeps insertion order, so each colour's place here equals the number written in rows.
	const colours = [...numbers.keys()];
	const head = Buffer.alloc(13);
	head.writeUInt32BE(width);
	head.writeUInt32BE(height, 4);
	// Eight bits per pixel, colour type 3 for a palette.
	head.set([8, 3], 8);
	return Buffer.concat([
		Buffer.from("\x89PNG\r\n\x1a\n", "latin1"),
		chunk("IHDR", head),
		chunk("PLTE", Uint8Array.from(colours.flatMap((colour) => [colour, colour >> 8, colour >> 16]))),
		chunk(
			"tRNS",
			Uint8Array.from(colours, (colour) => colour >>> 24),
		),
		chunk("IDAT", deflateSync(rows, { level: 9 })),
		chunk("IEND", new Uint8Array()),
	]);
}

/** The path is below assets/hv/. */
export async function writePixelArt(path: string, picture: Picture): Promise<void> {
	writeAsset(`hv/${path}`, await pixelPng(picture));
}

export async function writePainting(path: string, picture: Picture): Promise<void> {
	const painting = image(picture);
	// JPEG holds no alpha; dropping it leaves clear pixels with their stored colour, black where
	// nothing was drawn.
	const file = path.endsWith(".jpg") ? painting.removeAlpha().jpeg({ quality: 86, mozjpeg: true }) : painting.png();
	writeAsset(`hv/${path}`, await file.toBuffer());
}
