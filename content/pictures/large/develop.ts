// From light to a painted picture: halos round what shines, a gentle exposure, and brush strokes.

import { Picture } from "../drawing/picture";
import { p } from "../drawing/point";
import type { Lit } from "./hour";

/** Soft exposure pales colours; these give them back. */
const RICHNESS = 1.14;
const CONTRAST = 0.5;

function blurred(from: Float32Array, width: number, height: number, radius: number): Float32Array {
	let now = from;
	// Three box blurs look like one soft one.
	for (let pass = 0; pass < 3; pass++)
		for (const [lines, length, step, jump] of [p(height, width, 3, width * 3), p(width, height, width * 3, 3)]) {
			const next = new Float32Array(now.length);
			for (let line = 0; line < lines; line++)
				for (let c = 0; c < 3; c++) {
					const start = line * jump + c;
					let sum = 0;
					for (let i = -radius; i < length; i++) {
						if (i + radius < length) sum += now[start + (i + radius) * step];
						if (i - radius - 1 >= 0) sum -= now[start + (i - radius - 1) * step];
						if (i >= 0) next[start + i * step] = sum / (radius * 2 + 1);
					}
				}
			now = next;
		}
	return now;
}

export function develop({ width, height, colour, glow }: Lit, exposure: number): Picture {
	const halos = [p(3, 0.55), p(11, 0.75), p(34, 0.7)].map(
		([radius, power]) => [blurred(glow, width, height, radius), power] as const,
	);
	const picture = new Picture(width, height);
	const tone = [0, 0, 0];
	for (let i = 0; i < width * height; i++) {
		for (let c = 0; c < 3; c++) {
			let v = colour[i * 3 + c];
			for (const [halo, power] of halos) v += halo[i * 3 + c] * power;
			v = (1 - Math.exp(-v * exposure)) ** (1 / 2.2);
			tone[c] = v + CONTRAST * (v * v * (3 - 2 * v) - v);
		}
		const grey = tone[0] * 0.3 + tone[1] * 0.59 + tone[2] * 0.11;
		for (let c = 0; c < 3; c++)
			picture.data[i * 4 + c] = Math.min(255, Math.max(0, 255 * (grey + (tone[c] - grey) * RICHNESS)));
		picture.data[i * 4 + 3] = 255;
	}
	return picture;
}

/**
 * Every pixel takes the colour of the calmest of the four squares it is a corner of: noise melts into
 * strokes while edges stay crisp.
 */
export function brushed({ width, height, data }: Picture, radius: number): Picture {
	const across = width + 1;
	const sums = [0, 1, 2, 3].map(() => new Float64Array(across * (height + 1)));
	for (let y = 0; y < height; y++) {
		const row = [0, 0, 0, 0];
		for (let x = 0; x < width; x++) {
			const i = (y * width + x) * 4;
			const bright = data[i] * 0.3 + data[i + 1] * 0.59 + data[i + 2] * 0.11;
			const values = [data[i], data[i + 1], data[i + 2], bright * bright];
			for (let c = 0; c < 4; c++) {
				row[c] += values[c];
				sums[c][(y + 1) * across + x + 1] = sums[c][y * across + x + 1] + row[c];
			}
		}
	}
	const result = new Picture(width, height);
	for (let y = 0; y < height; y++)
		for (let x = 0; x < width; x++) {
			let calm = Number.POSITIVE_INFINITY;
			let best = [0, 0, 0];
			for (const [dx, dy] of [p(-radius, -radius), p(0, -radius), p(-radius, 0), p(0, 0)]) {
				const [x0, y0] = [Math.max(0, x + dx), Math.max(0, y + dy)];
				const [x1, y1] = [Math.min(width, x + dx + radius + 1), Math.min(height, y + dy + radius + 1)];
				const n = (x1 - x0) * (y1 - y0);
				const mean = sums.map(
					(s) => (s[y1 * across + x1] - s[y0 * across + x1] - s[y1 * across + x0] + s[y0 * across + x0]) / n,
				);
				const bright = mean[0] * 0.3 + mean[1] * 0.59 + mean[2] * 0.11;
				const unrest = mean[3] - bright * bright;
				if (unrest < calm) {
					calm = unrest;
					best = mean;
				}
			}
			result.dot(x, y, [best[0], best[1], best[2]]);
		}
	return result;
}
