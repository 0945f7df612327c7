// From light to a painted picture: halos round what shines, a gentle exposure, and brush strokes.

import { Picture } from "../drawing/picture";
import type { Lit } from "./hour";

/** Soft exposure pales colours; these give them back. */
const RICHNESS = 1.14;
const CONTRAST = 0.5;

/** Three box blurs look like one soft one. */
const BLURS = 3;

/** Blurs a picture of light in place; `beside` is room of the same size. */
function blur(now: Float32Array, beside: Float32Array, width: number, radius: number): void {
	const row = width * 3;
	const end = now.length;
	const share = radius * 2 + 1;
	const reach = radius * row;
	const sums = new Float64Array(row);
	for (let pass = 0; pass < BLURS; pass++) {
		for (let start = 0; start < end; start += row)
			for (let c = start; c < start + 3; c++) {
				let sum = 0;
				for (let i = c; i < c + radius * 3; i += 3) sum += now[i];
				for (let i = c; i < start + row; i += 3) {
					if (i + radius * 3 < start + row) sum += now[i + radius * 3];
					if (i - radius * 3 > start + 2) sum -= now[i - radius * 3 - 3];
					beside[i] = sum / share;
				}
			}
		// All columns at once: one after the other would jump through the memory.
		sums.fill(0);
		for (let i = 0; i < reach; i++) sums[i % row] += beside[i];
		for (let start = 0; start < end; start += row) {
			const enters = start + reach < end;
			const leaves = start - reach - row >= 0;
			for (let c = 0, i = start; c < row; c++, i++) {
				let sum = sums[c];
				if (enters) sum += beside[i + reach];
				if (leaves) sum -= beside[i - reach - row];
				sums[c] = sum;
				now[i] = sum / share;
			}
		}
	}
}

/** Three halos round what shines, each wider than the last; none where nothing does. */
function halosOf(glow: Float32Array, width: number): Float32Array[] {
	if (!glow.some((power) => power > 0)) return [];
	const beside = new Float32Array(glow.length);
	return [3, 11, 34].map((radius) => {
		const halo = glow.slice();
		blur(halo, beside, width, radius);
		return halo;
	});
}

export function develop({ width, height, colour, glow }: Lit, exposure: number): Picture {
	const [small, middle, large] = halosOf(glow, width);
	const lightAt = (i: number): number =>
		small ? colour[i] + small[i] * 0.55 + middle[i] * 0.75 + large[i] * 0.7 : colour[i];
	const picture = new Picture(width, height);
	const { data } = picture;
	const toneAt = (i: number): number => {
		// The power 1 / 2.2, by way of logarithms: that takes less than half the time.
		const v = Math.exp(Math.log(1 - Math.exp(-lightAt(i) * exposure)) / 2.2);
		return v + CONTRAST * (v * v * (3 - 2 * v) - v);
	};
	for (let i = 0, to = 0; i < colour.length; i += 3, to += 4) {
		const red = toneAt(i);
		const green = toneAt(i + 1);
		const blue = toneAt(i + 2);
		const grey = red * 0.3 + green * 0.59 + blue * 0.11;
		data[to] = Math.min(255, Math.max(0, 255 * (grey + (red - grey) * RICHNESS)));
		data[to + 1] = Math.min(255, Math.max(0, 255 * (grey + (green - grey) * RICHNESS)));
		data[to + 2] = Math.min(255, Math.max(0, 255 * (grey + (blue - grey) * RICHNESS)));
		data[to + 3] = 255;
	}
	return picture;
}

/**
 * Every pixel takes the colour of the calmest of the four squares it is a corner of: noise melts into
 * strokes while edges stay crisp.
 */
export function brushed({ width, height, data }: Picture, radius: number): Picture {
	// Sums of all that lies above and to the left, from which every square's sum follows.
	const across = width + 1;
	const [red, green, blue] = [0, 1, 2].map(() => new Uint32Array(across * (height + 1)));
	const power = new Float64Array(across * (height + 1));
	for (let y = 0, i = 0; y < height; y++) {
		let [r, g, b, p] = [0, 0, 0, 0];
		for (let x = 0, at = (y + 1) * across + 1; x < width; x++, i += 4, at++) {
			const bright = data[i] * 0.3 + data[i + 1] * 0.59 + data[i + 2] * 0.11;
			red[at] = red[at - across] + (r += data[i]);
			green[at] = green[at - across] + (g += data[i + 1]);
			blue[at] = blue[at - across] + (b += data[i + 2]);
			power[at] = power[at - across] + (p += bright * bright);
		}
	}
	// Squares begin up to their own size before the picture; four pixels have each as a neighbour.
	const squares = new Picture(width + radius, height + radius);
	const unrest = new Float64Array(squares.width * squares.height);
	for (let top = -radius, at = 0; top < height; top++) {
		const y0 = Math.max(0, top);
		const y1 = Math.min(height, top + radius + 1);
		for (let left = -radius; left < width; left++, at++) {
			const x0 = Math.max(0, left);
			const x1 = Math.min(width, left + radius + 1);
			const n = (x1 - x0) * (y1 - y0);
			const a = y1 * across + x1;
			const b = y0 * across + x1;
			const c = y1 * across + x0;
			const d = y0 * across + x0;
			const r = (red[a] - red[b] - red[c] + red[d]) / n;
			const g = (green[a] - green[b] - green[c] + green[d]) / n;
			const l = (blue[a] - blue[b] - blue[c] + blue[d]) / n;
			const bright = r * 0.3 + g * 0.59 + l * 0.11;
			unrest[at] = (power[a] - power[b] - power[c] + power[d]) / n - bright * bright;
			squares.data[at * 4] = r;
			squares.data[at * 4 + 1] = g;
			squares.data[at * 4 + 2] = l;
			squares.data[at * 4 + 3] = 255;
		}
	}
	const result = new Picture(width, height);
	const [from, to] = [squares, result].map((picture) => new Uint32Array(picture.data.buffer));
	for (let y = 0, i = 0; y < height; y++)
		for (let x = 0; x < width; x++, i++) {
			let calmest = y * squares.width + x;
			for (const away of [radius, radius * squares.width, radius * squares.width + radius]) {
				const square = y * squares.width + x + away;
				if (unrest[square] < unrest[calmest]) calmest = square;
			}
			to[i] = from[calmest];
		}
	return result;
}
