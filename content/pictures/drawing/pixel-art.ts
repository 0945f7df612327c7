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
	const size = width * height;
	const owner = new Uint16Array(size);
	const depth = new Float32Array(size);
	const tone = new Uint8Array(size);
	const light = new Float32Array(size);
	const votes = new Map<number, number>();
	for (let at = 0; at < size; at++) {
		const corner = Math.floor(at / width) * FINE * fine.width + (at % width) * FINE;
		votes.clear();
		let filled = 0;
		for (let k = 0; k < FINE * FINE; k++) {
			const o = fine.owner[corner + Math.floor(k / FINE) * fine.width + (k % FINE)];
			if (!o) continue;
			filled++;
			votes.set(o, (votes.get(o) ?? 0) + 1);
		}
		if (filled * 2 < FINE * FINE) continue;
		let best = 0;
		for (const [o, n] of votes) if (n > (votes.get(best) ?? 0)) best = o;
		let sum = 0;
		let depths = 0;
		for (let k = 0; k < FINE * FINE; k++) {
			const from = corner + Math.floor(k / FINE) * fine.width + (k % FINE);
			if (fine.owner[from] !== best) continue;
			sum += fine.light[from];
			depths += fine.depth[from];
		}
		const n = votes.get(best) as number;
		owner[at] = best;
		light[at] = sum / n;
		depth[at] = depths / n;
	}

	const solidAt = (at: number): Solid | undefined => solids[owner[at] - 1];
	const around = (at: number): number[] => {
		const column = at % width;
		return [column ? at - 1 : -1, column + 1 < width ? at + 1 : -1, at - width, at + width].filter(
			(n) => n >= 0 && n < size,
		);
	};

	for (let at = 0; at < size; at++) {
		if (!owner[at]) continue;
		let v = light[at];
		const caster = at % width ? at - width - 1 : -1;
		const throws = solidAt(caster)?.material.name !== "ink";
		if (caster >= 0 && throws && owner[caster] && depth[caster] - depth[at] > SHADOW_GAP) v -= 0.2;
		while (tone[at] < STEPS.length && v < STEPS[tone[at]]) tone[at]++;
	}
	// A lone pixel of another tone reads as dirt.
	for (let at = 0; at < size; at++) {
		const like = around(at).filter((n) => owner[at] && solidAt(n)?.material === solidAt(at)?.material);
		if (like.length > 1 && !like.some((n) => tone[n] === tone[at]) && tone[at] !== Tone.glint) tone[at] = tone[like[0]];
	}

	const picture = new Picture(width, height);
	for (let at = 0; at < size; at++) {
		const solid = solidAt(at);
		if (solid) {
			let t = tone[at];
			for (const n of around(at)) {
				const other = solidAt(n);
				if (!other || other.group === solid.group || depth[n] - depth[at] <= LINE_GAP) continue;
				// Ink lies on the surface below it.
				if (other.material.name === "ink") continue;
				t = other.material === solid.material ? Tone.deep : Tone.line;
			}
			picture.dot(at % width, Math.floor(at / width), solid.material.tones[t]);
		} else {
			const beside = around(at).filter((n) => owner[n]);
			if (!beside.length) continue;
			const nearest = beside.reduce((a, b) => (depth[b] > depth[a] ? b : a));
			picture.dot(at % width, Math.floor(at / width), (solidAt(nearest) as Solid).material.tones[Tone.line]);
		}
	}
	return picture;
}
