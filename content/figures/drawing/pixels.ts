// One solid, depth and light for each pixel of a sprite, by majority of the samples beneath it.

import { CELL } from "./camera";
import { type Box, depth, FINE, light, owner, ROW } from "./samples";

/** Number of the solid seen, 0 where there is none. */
export const pixelOwner = new Uint16Array(CELL * CELL);
export const pixelDepth = new Float32Array(CELL * CELL);
export const pixelLight = new Float32Array(CELL * CELL);

/** The neighbours of a pixel, as steps from it. */
export const AROUND = [-1, 1, -CELL, CELL] as const;

/** The owners of two samples at once. */
const pairs = new Uint32Array(owner.buffer);
const PAIRS = ROW / 2;

const seen = new Uint16Array(FINE * FINE);
const votes = new Uint8Array(FINE * FINE);

export function gather(box: Box): void {
	pixelOwner.fill(0);
	for (let y = box.top; y <= box.bottom; y++) {
		let corner = y * FINE * ROW + box.left * FINE;
		for (let x = box.left; x <= box.right; x++, corner += FINE) {
			const whole = ownerOfAll(corner >> 1);
			if (whole > 0) takeAll(whole, corner, y * CELL + x);
			else if (whole < 0) takeMost(corner, y * CELL + x);
		}
	}
	trimSpurs(box);
}

/** The one owner of all samples of a pixel, or -1 if there are several. */
function ownerOfAll(corner: number): number {
	const two = pairs[corner];
	if (two !== pairs[corner + 1]) return -1;
	for (let row = 1, at = corner + PAIRS; row < FINE; row++, at += PAIRS)
		if (two !== pairs[at] || two !== pairs[at + 1]) return -1;
	const one = two & 0xffff;
	return one === two >>> 16 ? one : -1;
}

function takeAll(solid: number, corner: number, pixel: number): void {
	let lights = 0;
	let depths = 0;
	for (let row = 0, at = corner; row < FINE; row++, at += ROW) {
		lights += light[at] + light[at + 1] + light[at + 2] + light[at + 3];
		depths += depth[at] + depth[at + 1] + depth[at + 2] + depth[at + 3];
	}
	pixelOwner[pixel] = solid;
	pixelLight[pixel] = lights / (FINE * FINE);
	pixelDepth[pixel] = depths / (FINE * FINE);
}

/** Most samples win, unless half of the pixel is empty. Depth and light are those of the winner alone. */
function takeMost(corner: number, pixel: number): void {
	const solid = majority(corner);
	if (!solid) return;
	let count = 0;
	let lights = 0;
	let depths = 0;
	for (let row = 0, at = corner; row < FINE; row++, at += ROW) {
		for (let k = at; k < at + FINE; k++) {
			if (owner[k] !== solid) continue;
			count++;
			lights += light[k];
			depths += depth[k];
		}
	}
	pixelOwner[pixel] = solid;
	pixelLight[pixel] = lights / count;
	pixelDepth[pixel] = depths / count;
}

/** Who has most samples of a pixel, or 0 where less than half of it is filled. */
function majority(corner: number): number {
	let kinds = 0;
	let filled = 0;
	for (let row = 0, at = corner; row < FINE; row++, at += ROW) {
		for (let k = 0; k < FINE; k++) {
			const o = owner[at + k];
			if (!o) continue;
			filled++;
			let i = 0;
			while (i < kinds && seen[i] !== o) i++;
			if (i === kinds) {
				seen[kinds++] = o;
				votes[i] = 0;
			}
			votes[i]++;
		}
	}
	if (filled * 2 < FINE * FINE) return 0;
	let best = 0;
	for (let i = 1; i < kinds; i++) if (votes[i] > votes[best]) best = i;
	return seen[best];
}

/** A pixel that sticks out alone would grow a spur of outline. */
function trimSpurs(box: Box): void {
	const spurs: number[] = [];
	for (let y = Math.max(1, box.top); y <= Math.min(CELL - 2, box.bottom); y++) {
		for (let x = Math.max(1, box.left); x <= Math.min(CELL - 2, box.right); x++) {
			const at = y * CELL + x;
			if (!pixelOwner[at]) continue;
			let beside = 0;
			for (let i = 0; i < 4; i++) if (pixelOwner[at + AROUND[i]]) beside++;
			if (beside < 2) spurs.push(at);
		}
	}
	for (const at of spurs) pixelOwner[at] = 0;
}
