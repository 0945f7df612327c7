// From a figure's own space to the cells of its sprite: we look down at it, and it stands on the same spot in each.

import type { Vec } from "../../drawing/space";

export const CELL = 128;
/** Where the feet stand in a cell. */
export const FEET = { x: 64, y: 104 } as const;

const PITCH = (28 * Math.PI) / 180;
export const COS = Math.cos(PITCH);
export const SIN = Math.sin(PITCH);

export interface Projected {
	x: number;
	y: number;
	depth: number;
}

/** From the figure's space to cell pixels, for a figure that looks in direction 0 (towards us) to 7. */
export function project(p: Vec, direction: number): Projected {
	const a = (-direction * Math.PI) / 4;
	const c = Math.cos(a);
	const s = Math.sin(a);
	const x = p[0] * c + p[2] * s;
	const z = -p[0] * s + p[2] * c;
	return { x: FEET.x + x, y: FEET.y - p[1] * COS + z * SIN, depth: z * COS + p[1] * SIN };
}

/** Moves a point by whole screen pixels without changing its depth. */
export function onScreen(dx: number, dy: number, direction: number): Vec {
	const a = (direction * Math.PI) / 4;
	const z = dy * SIN;
	return [dx * Math.cos(a) + z * Math.sin(a), -dy * COS, -dx * Math.sin(a) + z * Math.cos(a)];
}
