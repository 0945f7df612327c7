// Pictures that the client makes itself, as PNG files and as text that an image can be loaded from. They are small and
// live only in memory, so nothing is compressed.

import { toBase64 } from "../shell/base64";

/**
 * Writes RGBA pixels as a PNG into one buffer whose size is worked out beforehand, and can wrap
 * the result as a data address. Rows gain a filter byte, are cut into stored blocks and go into a
 * chunk as a zlib stream. The Adler sum closes that stream and a CRC closes each chunk. The CRC
 * table is made once and shared by later calls.
 */
let crcTable: Uint32Array | undefined;

/** Made when first needed. */
export function getCrcTable(): Uint32Array {
	if (!crcTable) {
		crcTable = new Uint32Array(256);
		for (let i = 0; i < 256; i++) {
			let crc = i;
			for (let bit = 0; bit < 8; bit++) crc = crc & 1 ? 0xedb88320 ^ (crc >>> 1) : crc >>> 1;
			crcTable[i] = crc;
		}
	}
	return crcTable;
}

export function crc32(bytes: Uint8Array, offset = 0, length = bytes.length - offset): number {
	const table = getCrcTable();
	let crc = 0xffffffff;
	for (let i = offset; i < offset + length; i++) crc = table[(crc ^ bytes[i]!) & 255]! ^ (crc >>> 8);
	return ~crc >>> 0;
}

export function adler32(bytes: Uint8Array, offset = 0, length = bytes.length - offset): number {
	let a = 1;
	let b = 0;
	for (let i = offset; i < offset + length; i++) {
		a += bytes[i]!;
		// One subtraction is enough, since a stays below 65521 and a byte adds at most 255. The
		// same holds for b, which grows by less than 65521.
		if (a >= 65521) a -= 65521;
		b += a;
		if (b >= 65521) b -= 65521;
	}
	return ((b << 16) | a) >>> 0;
}

const SIGNATURE = [0x89, 0x50, 0x4e, 0x47, 0x0d, 0x0a, 0x1a, 0x0a];
const MOST_STORED = 65535;

/** Rows from the top, each pixel red, green, blue and alpha. */
export function encodeRGBAtoPNG(width: number, height: number, rgba: Uint8Array | Uint8ClampedArray): Uint8Array {
	const row = width * 4;
	// The extra byte before each row stays 0, which is PNG's filter "none".
	const rows = new Uint8Array((row + 1) * height);
	for (let y = 0; y < height; y++) rows.set(rgba.subarray(y * row, (y + 1) * row), y * (row + 1) + 1);

	const blocks = Math.ceil(rows.length / MOST_STORED);
	// Two header bytes and a four-byte sum make the 6. A picture of 70 by 105 has 281 * 105 =
	// 29505 bytes of rows, hence one block and a stream of 29516.
	const stream = 6 + blocks * 5 + rows.length;
	const file = new Uint8Array(8 + 25 + 12 + stream + 12);
	const view = new DataView(file.buffer);
	let at = 8;
	const chunk = (type: string, length: number, fill: (start: number) => void): void => {
		view.setUint32(at, length);
		for (let i = 0; i < 4; i++) file[at + 4 + i] = type.charCodeAt(i);
		fill(at + 8);
		// The CRC covers the type and the data but not the length, so it must follow fill.
		view.setUint32(at + 8 + length, crc32(file, at + 4, length + 4));
		at += length + 12;
	};
	file.set(SIGNATURE);
	chunk("IHDR", 13, (start) => {
		view.setUint32(start, width);
		view.setUint32(start + 4, height);
		file.set([8, 6, 0, 0, 0], start + 8);
	});
	chunk("IDAT", stream, (start) => {
		file.set([0x78, 0x01], start);
		let to = start + 2;
		for (let from = 0; from < rows.length; from += MOST_STORED) {
			const part = rows.subarray(from, from + MOST_STORED);
			file[to] = from + MOST_STORED >= rows.length ? 1 : 0;
			view.setUint16(to + 1, part.length, true);
			view.setUint16(to + 3, ~part.length & 0xffff, true);
			file.set(part, to + 5);
			to += 5 + part.length;
		}
		view.setUint32(to, adler32(rows));
	});
	chunk("IEND", 0, () => {});
	return file;
}

export const pngAddress = (width: number, height: number, rgba: Uint8Array): string =>
	`data:image/png;base64,${toBase64(encodeRGBAtoPNG(width, height, rgba))}`;
