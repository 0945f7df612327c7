// Guild emblems as they travel: a picture of 24 × 24 in a file of its own kind, packed. They come from strangers, so
// everything that isn't one is refused in the same words, and no packed file can grow or take long.

import { adler32, pngAddress } from "../sprites/png";
import { unpacked } from "./unpack";
import { i32, u16, u32 } from "./wire";

const SIDE = 24;
const PIXELS = SIDE * SIDE;
const MOST_PACKED = 2048;
const MOST_BYTES = 1800;
const FILE_HEAD = 14;
const HEAD = 54;
const ROW = SIDE * 3;
const FILE = HEAD + PIXELS * 3;
/** Where nothing is drawn. */
const MAGENTA = 0xff00ff;

interface Emblem {
	/** 0xRRGGBB, row by row from the top. */
	pixels: number[];
	rgba: Uint8Array;
}

const refuse = (): never => {
	throw new Error("Emblem guild tidak sah.");
};

function inflate(bytes: Uint8Array): Uint8Array {
	if (bytes.length > MOST_PACKED) refuse();
	try {
		return unpacked(bytes, MOST_BYTES);
	} catch {
		return refuse();
	}
}

function bmp(raw: Uint8Array): Emblem {
	const { length } = raw;
	if (length < HEAD || length > MOST_BYTES) refuse();
	const start = u32(raw, 10);
	const palette = FILE_HEAD + u32(raw, 14);
	const height = i32(raw, 22);
	const bits = u16(raw, 28);
	const isPicture = raw[0] === 66 && raw[1] === 77 && u32(raw, 2) === length && palette >= HEAD && palette <= start;
	const isPlain = u16(raw, 26) === 1 && (bits === 8 || bits === 24) && u32(raw, 30) === 0;
	const row = (SIDE * bits) / 8;
	if (!isPicture || !isPlain || i32(raw, 18) !== SIDE || Math.abs(height) !== SIDE || start + SIDE * row > length)
		refuse();

	const pixels: number[] = [];
	const rgba = new Uint8Array(PIXELS * 4);
	for (let y = 0; y < SIDE; y++) {
		const from = start + (height > 0 ? SIDE - 1 - y : y) * row;
		for (let x = 0; x < SIDE; x++) {
			const at = bits === 24 ? from + x * 3 : palette + raw[from + x]! * 4;
			if (bits === 8 && at + 4 > start) refuse();
			const colour = (raw[at + 2]! << 16) | (raw[at + 1]! << 8) | raw[at]!;
			rgba.set([raw[at + 2]!, raw[at + 1]!, raw[at]!, colour === MAGENTA ? 0 : 255], pixels.length * 4);
			pixels.push(colour);
		}
	}
	return { pixels, rgba };
}

function encode(pixels: ArrayLike<number>): Uint8Array {
	if (pixels?.length !== PIXELS) refuse();
	const file = new Uint8Array(FILE);
	const view = new DataView(file.buffer);
	file.set([66, 77]);
	view.setUint32(2, FILE, true);
	view.setUint32(10, HEAD, true);
	view.setUint32(14, HEAD - FILE_HEAD, true);
	view.setInt32(18, SIDE, true);
	view.setInt32(22, SIDE, true);
	view.setUint16(26, 1, true);
	view.setUint16(28, 24, true);
	view.setUint32(34, PIXELS * 3, true);
	for (let at = 0; at < PIXELS; at++) {
		const colour = pixels[at]!;
		if (!Number.isInteger(colour) || colour < 0 || colour > 0xffffff) refuse();
		const to = HEAD + (SIDE - 1 - Math.floor(at / SIDE)) * ROW + (at % SIDE) * 3;
		file.set([colour & 255, (colour >> 8) & 255, colour >> 16], to);
	}
	// Stored as it is: one block, its length, and the length turned over.
	const packed = new Uint8Array(FILE + 11);
	packed.set([0x78, 0x01, 0x01, FILE & 255, FILE >> 8, ~FILE & 255, (~FILE >> 8) & 255]);
	packed.set(file, 7);
	new DataView(packed.buffer).setUint32(FILE + 7, adler32(file));
	return packed;
}

const decode = (bytes: Uint8Array): Emblem => bmp(inflate(bytes));
const uri = (rgba: Uint8Array): string => pngAddress(SIDE, SIDE, rgba);

export const guildEmblem = {
	inflate,
	bmp,
	encode,
	decode,
	/** The address of a picture that a control can show. */
	uri,
	/** The picture as everybody will see it, once it has been sent. */
	preview: (pixels: ArrayLike<number>): string => uri(decode(encode(pixels)).rgba),
};
