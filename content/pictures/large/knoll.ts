// A grassy rise in the foreground, from which people look into the picture.

import type { Colour } from "../../drawing/materials";
import { chance } from "../../world/random";
import type { Picture } from "../drawing/picture";
import { clamp, clouds } from "./noise";

interface Knoll {
	/** Height of its back by x, both as shares of the picture; above 1 there is none. */
	back: (x: number) => number;
	/** Grass from its lit tips to the shade below. */
	tones: readonly [Colour, Colour, Colour, Colour];
	flowers?: readonly Colour[];
}

const blend = (a: Colour, b: Colour, t: number): Colour => [
	a[0] + (b[0] - a[0]) * t,
	a[1] + (b[1] - a[1]) * t,
	a[2] + (b[2] - a[2]) * t,
];

/** Grows the grass and gives back a way to set feet into it: their shade first, then a few blades before them. */
export function growKnoll(
	picture: Picture,
	{ back, tones, flowers = [] }: Knoll,
): { shade(x: number, y: number, half: number): void; cover(x: number, y: number, half: number): void } {
	const { width, height } = picture;
	const topAt = (x: number): number => (back(x / width) + (clouds(x / 90, 1, 5) - 0.5) * 0.02) * height;
	for (let x = 0; x < width; x++) {
		const top = topAt(x);
		for (let y = Math.max(0, Math.floor(top)); y < height; y++) {
			const deep = clamp((y - top) / (height * 0.2));
			const patch = clouds(x / 70, y / 34, 9) - 0.5;
			const t = clamp(deep * 1.4 + patch * 1.1, 0, 0.999) * 2;
			const k = Math.floor(t);
			picture.dot(x, y, blend(tones[1 + k], tones[Math.min(3, 2 + k)], t - k));
		}
	}
	const random = chance(11);
	const blade = (x: number, y: number, long: number, colour: Colour): void => {
		const lean = (random() - 0.4) * long * 0.6;
		for (let k = 0; k <= long; k++) {
			const t = k / long;
			const half = (1 - t) * 2.2;
			const middle = x + lean * t * t;
			for (let px = Math.round(middle - half); px <= middle + half; px++)
				if (y - k >= 0) picture.dot(px, Math.round(y - k), blend(colour, tones[0], t * 0.55));
		}
	};
	const depthAt = (x: number, y: number): number => clamp((y - topAt(x)) / (height * 0.22));
	// From the back to the front, so that near grass covers far grass.
	const roots = Array.from({ length: Math.round(width * 2.6) }, () => {
		const x = random() * width;
		const top = topAt(x);
		return [x, top + random() ** 1.6 * (height - top + 20)] as const;
	}).filter(([x]) => topAt(x) < height);
	roots.sort((a, b) => a[1] - b[1]);
	for (const [x, y] of roots) {
		const deep = depthAt(x, y);
		blade(x, y + 4, 12 + random() * 16 + deep * 10, blend(tones[1], tones[3], clamp(deep + random() * 0.5 - 0.25)));
		if (flowers.length && random() < 0.022) {
			const colour = flowers[Math.floor(random() * flowers.length)];
			for (let a = 0; a < 5; a++)
				for (let dy = -3; dy <= 3; dy++)
					for (let dx = -3; dx <= 3; dx++)
						if (dx * dx + dy * dy < 10)
							picture.dot(
								Math.round(x + Math.sin(a * 1.257) * 4 + dx),
								Math.round(y - 20 + Math.cos(a * 1.257) * 4 + dy),
								colour,
							);
			for (let dy = -1; dy <= 1; dy++)
				for (let dx = -1; dx <= 1; dx++) picture.dot(Math.round(x + dx), Math.round(y - 20 + dy), [255, 214, 110]);
		}
	}
	return {
		shade(x, y, half) {
			for (let dy = -half; dy <= half; dy++)
				for (let dx = -half; dx <= half; dx++) {
					const far = Math.hypot(dx / half, (dy / half) * 3);
					const at = ((y + dy) * width + x + dx) * 4;
					if (far < 1) for (let c = 0; c < 3; c++) picture.data[at + c] *= 1 - 0.4 * (1 - far * far);
				}
		},
		cover(x, y, half) {
			for (let i = 0; i < half * 0.9; i++) {
				const px = x + (random() * 2 - 1) * half;
				blade(
					px,
					y + 10 + random() * 6,
					12 + random() * 9,
					blend(tones[1], tones[3], clamp(depthAt(px, y) + random() * 0.5 - 0.25)),
				);
			}
		},
	};
}
