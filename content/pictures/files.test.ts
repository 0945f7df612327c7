/*
 * Encodes a small picture with iconPng and decodes it with sharp, comparing size and bytes.
 */
import sharp from "sharp";
import { expect, test } from "vitest";
import { Picture } from "./drawing/picture";
import { iconPng } from "./files";

test("an icon's file shows every pixel as it was drawn", async () => {
	// The first pixel is 0, 100, 200, 25, so partial alpha is tried too.
	const data = Uint8Array.from({ length: 5 * 3 * 4 }, (_, at) => ((at * 37) % 11) * 25);
	const seen = await sharp(iconPng(new Picture(5, 3, data)))
		.raw()
		.toBuffer({ resolveWithObject: true });
	expect([seen.info.width, seen.info.height, ...seen.data]).toEqual([5, 3, ...data]);
});
