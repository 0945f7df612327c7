// Painted detail: small hand-drawn stamps on a solid's surface, such as eyes and mouths.

import type { Material } from "../../drawing/materials";
import { dot, type Vec } from "../../drawing/space";
import { project } from "./camera";
import type { Dab } from "./raster";

/** Rows of letters; each letter stands for a tone, anything else leaves the surface as it is. */
export type Stamp = readonly string[];

export class Painter {
	readonly dabs: Dab[] = [];
	private readonly toUs: Vec;

	/** `letters` names the tones of `ink` in order; the stamps stick to solids of `group`. */
	constructor(
		private readonly direction: number,
		private readonly ink: Material,
		private readonly letters: string,
		private readonly group: number,
	) {
		const a = (direction * Math.PI) / 4;
		this.toUs = [Math.sin(a), 0, Math.cos(a)];
	}

	/** How much a way points at us: 1 straight, 0 sideways, -1 away. */
	facing(way: Vec): number {
		return dot(way, this.toUs);
	}

	stamp(at: Vec, stamp: Stamp): void {
		const middle = project(at, this.direction);
		const left = Math.round(middle.x - stamp[0].length / 2);
		const top = Math.round(middle.y - stamp.length / 2);
		stamp.forEach((row, y) => {
			[...row].forEach((letter, x) => {
				const tone = this.letters.indexOf(letter);
				if (tone >= 0) this.dabs.push({ x: left + x, y: top + y, material: this.ink, tone, group: this.group });
			});
		});
	}

	/** Stamps a surface that looks `outward`, unless it is turned too far away from us. */
	stampOn(at: Vec, outward: Vec, stamp: Stamp, least = 0.25): void {
		if (this.facing(outward) >= least) this.stamp(at, stamp);
	}
}
