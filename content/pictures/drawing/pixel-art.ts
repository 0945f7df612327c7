// Samples to pixel art: per pixel the material that fills most of it and one of five tones, a line where a
// near part ends, and a dark rim around the whole.

import { Tone } from "../../drawing/materials";
import type { Solid } from "../../drawing/solids";
import { Picture } from "./picture";
import { scan } from "./scan";

const FINE = 6;
/** The light at which each tone ends, from glint to shade; the same as the figures'. */
const STEPS = [0.955, 0.8, 0.52, 0.3] as const;
/** How far a part must stand out before it throws a shadow or gets a line around it. */
const SHADOW_GAP = 1.6;
const LINE_GAP = 1;

export interface Drawing {
	width: number;
	height: number;
	/** Pixel of the solids' origin; the middle when left out. */
	x?: number;
	y?: number;
	/** Pixels per unit. */
	scale?: number;
}

/** The place and size at which solids just fit into a picture, rim included; whole pixels keep edges crisp. */
export function fitted(solids: readonly Solid[], width: number, height: number): Drawing {
	const points = solids.flatMap((solid) => solid.points.flat());
	const [left, right, low, high] = points.reduce(
		([a, b, c, d], [x, y]) => [Math.min(a, x), Math.max(b, x), Math.min(c, y), Math.max(d, y)],
		[99, -99, 99, -99],
	);
	const [room, headroom] = [width - 2, height - 2];
	const scale = Math.min(1, room / (right - left), headroom / (high - low));
	// Where there is no room to spare, half a pixel would be cut off.
	const shift = (from: number, to: number, most: number): number => {
		const middle = ((from + to) / 2) * scale;
		return (to - from) * scale < most - 1 ? Math.round(middle) : middle;
	};
	return { width, height, scale, x: width / 2 - shift(left, right, room), y: height / 2 + shift(low, high, headroom) };
}

export function pixelArt(solids: readonly Solid[], { width, height, x, y, scale = 1 }: Drawing): Picture {
	const fine = scan(solids, {
		width: width * FINE,
		height: height * FINE,
		scale: FINE * scale,
		x: (x ?? width / 2) * FINE,
		y: (y ?? height / 2) * FINE,
	});
	// With a rim of nothing about the picture, no pixel lacks a neighbour.
	const row = width + 2;
	const size = row * (height + 2);
	const owner = new Uint16Array(size);
	const depth = new Float32Array(size);
	const tone = new Uint8Array(size);
	const light = new Float32Array(size);
	const solidAt = (at: number): Solid | undefined => (owner[at] ? solids[owner[at] - 1] : undefined);
	const sides = [-1, 1, -row, row];
	const pixel = (sample: number): number => Math.floor(sample / FINE);
	const [left, right, top, bottom] = [fine.left, fine.right, fine.top, fine.bottom].map(pixel);

	/** Where the samples of a pixel lie, from its first. */
	const samples = Array.from({ length: FINE * FINE }, (_, k) => Math.floor(k / FINE) * fine.width + (k % FINE));
	const votes = new Uint8Array(solids.length + 1);
	for (let y = top; y <= bottom; y++)
		for (let x = left; x <= right; x++) {
			const corner = (y * fine.width + x) * FINE;
			let filled = 0;
			for (let k = 0; k < samples.length; k++) {
				const o = fine.owner[corner + samples[k]];
				if (!o) continue;
				filled++;
				votes[o]++;
			}
			if (!filled) continue;
			let best = 0;
			for (let k = 0; k < samples.length; k++) {
				const o = fine.owner[corner + samples[k]];
				if (votes[o] > votes[best]) best = o;
			}
			const most = votes[best];
			let sum = 0;
			let depths = 0;
			for (let k = 0; k < samples.length; k++) {
				const from = corner + samples[k];
				votes[fine.owner[from]] = 0;
				if (fine.owner[from] !== best) continue;
				sum += fine.light[from];
				depths += fine.depth[from];
			}
			if (filled * 2 < samples.length) continue;
			const at = (y + 1) * row + x + 1;
			owner[at] = best;
			light[at] = sum / most;
			depth[at] = depths / most;
		}

	for (let at = 0; at < size; at++) {
		if (!owner[at]) continue;
		let v = light[at];
		const caster = at - row - 1;
		if (depth[caster] - depth[at] > SHADOW_GAP && owner[caster] && solidAt(caster)?.material.name !== "ink") v -= 0.2;
		while (tone[at] < STEPS.length && v < STEPS[tone[at]]) tone[at]++;
	}
	// A lone pixel of another tone reads as dirt.
	for (let at = 0; at < size; at++) {
		const material = solidAt(at)?.material;
		if (!material || tone[at] === Tone.glint) continue;
		const like = sides.map((side) => at + side).filter((n) => solidAt(n)?.material === material);
		if (like.length > 1 && !like.some((n) => tone[n] === tone[at])) tone[at] = tone[like[0]];
	}

	const picture = new Picture(width, height);
	for (let y = Math.max(0, top - 1); y <= Math.min(height - 1, bottom + 1); y++)
		for (let x = Math.max(0, left - 1); x <= Math.min(width - 1, right + 1); x++) {
			const at = (y + 1) * row + x + 1;
			const solid = solidAt(at);
			let shown = solid;
			let t: number = solid ? tone[at] : Tone.line;
			let nearest = Number.NEGATIVE_INFINITY;
			for (const side of sides) {
				const other = solidAt(at + side);
				if (!other) continue;
				const near = depth[at + side];
				if (!solid) {
					if (near > nearest) shown = other;
					nearest = Math.max(near, nearest);
				} else if (other.group !== solid.group && near - depth[at] > LINE_GAP && other.material.name !== "ink")
					// Ink lies on the surface below it.
					t = other.material === solid.material ? Tone.deep : Tone.line;
			}
			if (shown) picture.dot(x, y, shown.material.tones[t]);
		}
	return picture;
}
