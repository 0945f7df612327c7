// Maps are made by several programs at once, which all need the same large pictures. One of them paints each, and the
// others wait for it.

import { existsSync, readFileSync, renameSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { Picture } from "./picture";

/** The folder where they lie. A program that works alone has none, and paints for itself. */
const { PAINTED_ONCE: FOLDER, PAINTS_FOR_ALL: IS_PAINTER } = process.env;
const MOMENT = 10;

interface Painted<T> {
	picture: Picture;
	/** What else is to be known of it, in words that can be written down. */
	told: T;
}

export function paintedOnce<T>(name: string, width: number, height: number, paint: () => Painted<T>): Painted<T> {
	if (!FOLDER) return paint();
	const pixels = join(FOLDER, `${name}.raw`);
	const words = join(FOLDER, `${name}.json`);
	if (IS_PAINTER) {
		const painted = paint();
		writeFileSync(pixels, painted.picture.data);
		writeFileSync(`${words}-new`, JSON.stringify(painted.told));
		// It appears as a whole, and last.
		renameSync(`${words}-new`, words);
		return painted;
	}
	const clock = new Int32Array(new SharedArrayBuffer(4));
	while (!existsSync(words)) Atomics.wait(clock, 0, 0, MOMENT);
	const picture = new Picture(width, height, new Uint8ClampedArray(readFileSync(pixels).buffer));
	return { picture, told: JSON.parse(readFileSync(words, "utf8")) };
}
