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
	const row = width * 3;
	const sums = new Float64Array(row);
	for (let pass = 0; pass < 3; pass++) {
		const across = new Float32Array(now.length);
		for (let start = 0; start < now.length; start += row)
			for (let c = 0; c < 3; c++) {
				let sum = 0;
				for (let x = -radius; x < width; x++) {
					if (x + radius < width) sum += now[start + c + (x + radius) * 3];
					if (x - radius - 1 >= 0) sum -= now[start + c + (x - radius - 1) * 3];
					if (x >= 0) across[start + c + x * 3] = sum / (radius * 2 + 1);
				}
			}
		// All columns at once: one after the other would jump through the memory.
		const next = new Float32Array(now.length);
		sums.fill(0);
		for (let y = -radius; y < height; y++)
			for (let i = 0; i < row; i++) {
				if (y + radius < height) sums[i] += across[(y + radius) * row + i];
				if (y - radius - 1 >= 0) sums[i] -= across[(y - radius - 1) * row + i];
				if (y >= 0) next[y * row + i] = sums[i] / (radius * 2 + 1);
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
	const [red, green, blue, power] = sums;
	const result = new Picture(width, height);
	for (let y = 0; y < height; y++)
		for (let x = 0; x < width; x++) {
			let calm = Number.POSITIVE_INFINITY;
			const to = (y * width + x) * 4;
			for (let corner = 0; corner < 4; corner++) {
				const [left, top] = [x - (corner & 1 ? 0 : radius), y - (corner & 2 ? 0 : radius)];
				const [x0, y0] = [Math.max(0, left), Math.max(0, top)];
				const [x1, y1] = [Math.min(width, left + radius + 1), Math.min(height, top + radius + 1)];
				const n = (x1 - x0) * (y1 - y0);
				const [a, b, c, d] = [y1 * across + x1, y0 * across + x1, y1 * across + x0, y0 * across + x0];
				const r = (red[a] - red[b] - red[c] + red[d]) / n;
				const g = (green[a] - green[b] - green[c] + green[d]) / n;
				const l = (blue[a] - blue[b] - blue[c] + blue[d]) / n;
				const bright = r * 0.3 + g * 0.59 + l * 0.11;
				const unrest = (power[a] - power[b] - power[c] + power[d]) / n - bright * bright;
				if (unrest >= calm) continue;
				calm = unrest;
				result.data[to] = r;
				result.data[to + 1] = g;
				result.data[to + 2] = l;
			}
			result.data[to + 3] = 255;
		}
	return result;
}
