// What the camera sees, in samples four times finer than the sprite: how near, which solid, how bright. A body can be
// kept as the ground on which one thing after another is drawn.

import { CELL } from "./camera";

export const FINE = 4;
export const SPAN = CELL * FINE;
/** From one row to the next. At a power of two a column's samples would push each other out of the processor's cache. */
export const ROW = SPAN + 16;

/** Both ends belong to it. */
export interface Box {
	left: number;
	top: number;
	right: number;
	bottom: number;
}

export const ALL: Box = { left: 0, top: 0, right: SPAN - 1, bottom: SPAN - 1 };

/** The lower half of each holds what a picture is drawn over: nothing, or somebody who hides parts of it. */
const GROUND = SPAN * ROW;
export const depth = new Float32Array(2 * GROUND).fill(-1e9);
export const light = new Float32Array(2 * GROUND);
/** Number of the solid seen, from 1. */
export const owner = new Uint16Array(2 * GROUND);

/** The samples around each triangle: left, top, right, bottom. No figure has more triangles. */
const spans = new Int16Array(4 * 65536);
/** How many triangles are drawn, and how many of them are the ground's. */
let triangles = 0;
let ground = 0;

/** How far the points reach of what is drawn on the ground. */
export const reach: Box = { left: SPAN, top: SPAN, right: 0, bottom: 0 };

export function addSpan(left: number, top: number, right: number, bottom: number): void {
	const at = 4 * triangles++;
	spans[at] = left;
	spans[at + 1] = top;
	spans[at + 2] = right;
	spans[at + 3] = bottom;
}

/** The samples within a frame that solids drawn on the ground may have touched; with `below`, those of the ground. */
export function touched(frame: Box, below = false): Box {
	const box: Box = { left: SPAN, top: SPAN, right: -1, bottom: -1 };
	const end = 4 * (below ? ground : triangles);
	for (let i = below ? 0 : 4 * ground; i < end; i += 4) {
		const left = Math.max(frame.left, spans[i]);
		const top = Math.max(frame.top, spans[i + 1]);
		const right = Math.min(frame.right, spans[i + 2]);
		const bottom = Math.min(frame.bottom, spans[i + 3]);
		if (left > right || top > bottom) continue;
		if (left < box.left) box.left = left;
		if (top < box.top) box.top = top;
		if (right > box.right) box.right = right;
		if (bottom > box.bottom) box.bottom = bottom;
	}
	return box;
}

function copyRows({ left, top, right, bottom }: Box, from: number, to: number): void {
	for (let y = top; y <= bottom; y++) {
		const start = y * ROW + left;
		const end = y * ROW + right + 1;
		depth.copyWithin(to + start, from + start, from + end);
		light.copyWithin(to + start, from + start, from + end);
		owner.copyWithin(to + start, from + start, from + end);
	}
}

function forget(): void {
	triangles = ground;
	reach.left = reach.top = SPAN;
	reach.right = reach.bottom = 0;
}

/** Makes what is drawn the ground for what comes next: `wipe` leaves it, `clear` takes it off as well. */
export function keep(): void {
	copyRows(touched(ALL), 0, GROUND);
	ground = triangles;
	forget();
}

export function wipe(): void {
	copyRows(touched(ALL), GROUND, 0);
	forget();
}

export function clear(): void {
	const { left, top, right, bottom } = touched(ALL, true);
	for (let y = top; y <= bottom; y++) {
		for (const half of [0, GROUND]) {
			const start = half + y * ROW;
			depth.fill(-1e9, start + left, start + right + 1);
			owner.fill(0, start + left, start + right + 1);
		}
	}
	ground = 0;
	forget();
}
