// The one light of all figures and things: from the upper left, in front.

import type { Material } from "./materials";
import { unit, type Vec } from "./space";

export const LIGHT: Vec = unit([-0.52, 0.68, 0.52]);
const HALFWAY: Vec = unit([LIGHT[0], LIGHT[1], LIGHT[2] + 1]);

/** How bright a surface is that faces the way (x, y, z), z towards us: 0 in the dark, above 1 where it glints. */
export function brightness(x: number, y: number, z: number, { gloss, glow }: Material): number {
	const lit = x * LIGHT[0] + y * LIGHT[1] + z * LIGHT[2];
	let v = 0.5 + 0.5 * lit;
	if (gloss) {
		const spot = Math.max(0, x * HALFWAY[0] + y * HALFWAY[1] + z * HALFWAY[2]);
		const rim = Math.max(0, -x * 0.8 - y * 0.5);
		// Spelt out, these are several times faster than as powers.
		const squared = spot * spot;
		const fourth = squared * squared;
		const sixteenth = fourth * fourth * fourth * fourth;
		v = v * (1 - 0.25 * gloss) + gloss * (0.6 * sixteenth * squared + 0.18 * rim * rim * rim);
	}
	if (glow) v += glow * 0.75 * Math.max(0, 0.25 - lit) * (1 - z * 0.6);
	return v;
}
