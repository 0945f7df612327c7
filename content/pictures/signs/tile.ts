// The grounds that signs stand on: a tile for skills and actions, a bead for statuses.

import { type Colour, ramp, Tone } from "../../drawing/materials";
import { Bench } from "../drawing/bench";
import { Picture } from "../drawing/picture";
import { pixelArt } from "../drawing/pixel-art";
import type { Sign } from "./signs";

const SIZE = 24;

/** A ground in three flat tones, lit from the upper left, with a rim. `inside` tells how deep a pixel lies. */
function ground(hex: string, rim: string, inside: (x: number, y: number) => number): Picture {
	const tones = ramp(hex, 0.6);
	const edge = ramp(rim);
	const picture = new Picture(SIZE, SIZE);
	for (let y = 0; y < SIZE; y++)
		for (let x = 0; x < SIZE; x++) {
			const depth = inside(x, y);
			// A negative depth means outside the shape, and such pixels are left unpainted.
			if (depth < 0) continue;
			const slant = x + y;
			// x + y runs from 0 at the upper left to 46 at the lower right, so the bands cover 0
			// to 16, 17 to 30 and 31 upwards.
			let colour: Colour = tones[slant < 17 ? Tone.base : slant < 31 ? Tone.shade : Tone.deep];
			// Depth 0 becomes the outline and depth 1 the rim; deeper pixels keep their band.
			if (depth < 1) colour = edge[Tone.line];
			else if (depth < 2) colour = edge[slant < 23 ? Tone.light : Tone.shade];
			picture.dot(x, y, colour);
		}
	return picture;
}

const tileDepth = (x: number, y: number): number => {
	const [dx, dy] = [Math.min(x, SIZE - 1 - x), Math.min(y, SIZE - 1 - y)];
	// Three pixels are cut from each corner. A sum of exactly 2 counts as outline, which includes
	// (1, 1), where the smaller distance alone would give 1 and leave a hole in the line.
	return dx + dy < 2 ? -1 : dx + dy < 3 ? 0 : Math.min(dx, dy);
};
const beadDepth = (x: number, y: number): number => Math.floor(12 - Math.hypot(x - 11.5, y - 11.5));

const kept = new Map<string, Picture>();
/**
 * The key must name everything that `make` depends on. Kept pictures are shared between signs, so
 * `withSign` lays them on a new picture and never draws on them.
 */
const once = (key: string, make: () => Picture): Picture => {
	const picture = kept.get(key) ?? make();
	kept.set(key, picture);
	return picture;
};

function withSign(base: Picture, sign: Sign, size: number): Picture {
	const bench = new Bench();
	sign(bench.place({ size }));
	const picture = new Picture(SIZE, SIZE);
	picture.lay(base);
	picture.lay(pixelArt(bench.sculpture.solids, { width: SIZE, height: SIZE }));
	return picture;
}

export const onTile = (hex: string, rim: string, sign: Sign): Picture =>
	withSign(
		once(`tile ${hex} ${rim}`, () => ground(hex, rim, tileDepth)),
		sign,
		0.88,
	);

export const onBead = (hex: string, rim: string, sign: Sign): Picture =>
	withSign(
		once(`bead ${hex} ${rim}`, () => ground(hex, rim, beadDepth)),
		sign,
		0.76,
	);
