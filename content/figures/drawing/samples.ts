// Solids as the camera sees them, in samples four times finer than the sprite: how near, which solid, how bright.

import { brightness } from "../../drawing/light";
import type { Material } from "../../drawing/materials";
import type { Net } from "../../drawing/nets";
import { netOf, type Solid } from "../../drawing/solids";
import { CELL, COS, FEET, SIN } from "./camera";

export const FINE = 4;
const SPAN = CELL * FINE;
/** From one row to the next. At a power of two the samples of a column would push each other out of the processor's cache. */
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

/** The samples around each triangle drawn: left, top, right, bottom. */
const spans = new Int16Array(4 * 65536);
/** How many triangles there are, and how many of them are the ground's. */
let triangles = 0;
let ground = 0;

/** How far the points reach of what is drawn on the ground. */
export const reach: Box = { left: SPAN, top: SPAN, right: 0, bottom: 0 };

const MATT: Material = { name: "matt", tones: [], gloss: 0 };

/** One net's points as the camera sees them; no net has more. */
const MOST_POINTS = 4096;
const px = new Float32Array(MOST_POINTS);
const py = new Float32Array(MOST_POINTS);
const pz = new Float32Array(MOST_POINTS);
const nz = new Float32Array(MOST_POINTS);
const front = new Float32Array(MOST_POINTS);
const back = new Float32Array(MOST_POINTS);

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

/** Makes what is drawn the ground for what comes next. */
export function keep(): void {
	copyRows(touched(ALL), 0, GROUND);
	ground = triangles;
	forget();
}

/** Takes off what was drawn on the ground. */
export function wipe(): void {
	copyRows(touched(ALL), GROUND, 0);
	forget();
}

/** Leaves nothing, not even the ground. */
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

/** Draws solids, the first of which gets the given number. */
export function drawSolids(solids: readonly Solid[], direction: number, first: number): void {
	const a = (-direction * Math.PI) / 4;
	const c = Math.cos(a);
	const s = Math.sin(a);
	solids.forEach((solid, i) => {
		const net = netOf(solid);
		placePoints(net, c, s);
		lightPoints(net, solid, c, s);
		drawNet(net, solid, first + i);
	});
}

function placePoints({ values }: Net, c: number, s: number): void {
	let { left, top, right, bottom } = reach;
	for (let k = 0, i = 0; i < values.length; k++, i += 6) {
		const z = -values[i] * s + values[i + 2] * c;
		const x = (FEET.x + values[i] * c + values[i + 2] * s) * FINE;
		const y = (FEET.y - values[i + 1] * COS + z * SIN) * FINE;
		px[k] = x;
		py[k] = y;
		pz[k] = z * COS + values[i + 1] * SIN;
		if (x < left) left = x;
		if (x > right) right = x;
		if (y < top) top = y;
		if (y > bottom) bottom = y;
	}
	reach.left = left;
	reach.top = top;
	reach.right = right;
	reach.bottom = bottom;
}

function lightPoints({ values }: Net, { material, lift, closed }: Solid, c: number, s: number): void {
	for (let k = 0, i = 3; i < values.length; k++, i += 6) {
		const x = values[i] * c + values[i + 2] * s;
		const ahead = -values[i] * s + values[i + 2] * c;
		const y = values[i + 1] * COS - ahead * SIN;
		nz[k] = ahead * COS + values[i + 1] * SIN;
		front[k] = brightness(x, y, nz[k], material) + lift;
		if (!closed) back[k] = brightness(-x, -y, -nz[k], MATT) * 0.75 + lift;
	}
}

function drawNet({ rows, columns }: Net, { ring, closed }: Solid, number: number): void {
	const across = ring ? columns : columns - 1;
	for (let i = 0; i + 1 < rows; i++) {
		for (let j = 0; j < across; j++) {
			const k0 = i * columns + j;
			const k1 = j + 1 < columns ? k0 + 1 : i * columns;
			const k2 = k0 + columns;
			const k3 = k1 + columns;
			const shared = nz[k1] + nz[k2];
			if (nz[k0] + shared >= 0) triangle(k0, k1, k2, front, number);
			else if (!closed) triangle(k0, k1, k2, back, number);
			if (nz[k3] + shared >= 0) triangle(k1, k3, k2, front, number);
			else if (!closed) triangle(k1, k3, k2, back, number);
		}
	}
}

/** How far outside a triangle a sample still counts, as a share of its size: neighbours shall leave no gap. */
const SEAM = 1e-5;
/** Stands for the slope of a level edge, which would cross no row. */
const LEVEL = 1e-8;
const FAR = 1e9;

/** Which of two is larger changes from row to row. Processors stumble over such questions, but not over sums. */
const larger = (a: number, b: number): number => a - ((a - b) & ((a - b) >> 31));
const smaller = (a: number, b: number): number => b + ((a - b) & ((a - b) >> 31));

function triangle(p: number, q: number, r: number, shown: Float32Array, number: number): void {
	const ax = px[p];
	const ay = py[p];
	const bx = px[q] - ax;
	const by = py[q] - ay;
	const cx = px[r] - ax;
	const cy = py[r] - ay;
	const area = bx * cy - by * cx;
	if (area < 1e-6 && area > -1e-6) return;
	const left = Math.max(0, Math.ceil(ax + Math.min(0, bx, cx) - 0.5));
	const right = Math.min(SPAN - 1, Math.floor(ax + Math.max(0, bx, cx) - 0.5));
	const top = Math.max(0, Math.ceil(ay + Math.min(0, by, cy) - 0.5));
	const bottom = Math.min(SPAN - 1, Math.floor(ay + Math.max(0, by, cy) - 0.5));
	if (left > right || top > bottom) return;
	const span = 4 * triangles++;
	spans[span] = left;
	spans[span + 1] = top;
	spans[span + 2] = right;
	spans[span + 3] = bottom;

	// Each corner's weight changes evenly from sample to sample.
	const inverse = 1 / area;
	const dx = left + 0.5 - ax;
	const dy = top + 0.5 - ay;
	const u = (dx * cy - dy * cx) * inverse;
	const v = (bx * dy - by * dx) * inverse;
	const ux = cy * inverse || LEVEL;
	const vx = -by * inverse || LEVEL;
	const wx = (by - cy) * inverse || LEVEL;
	// A row's samples lie between the places where the weights turn negative; those move evenly from row to row.
	const uAt = -(u + SEAM) / ux;
	const uStep = (cx * inverse) / ux;
	const vAt = -(v + SEAM) / vx;
	const vStep = (-bx * inverse) / vx;
	const wAt = (u + v - 1 - 2 * SEAM) / wx;
	const wStep = ((bx - cx) * inverse) / wx;
	let from = -FAR;
	let fromStep = 0;
	let from2 = -FAR;
	let from2Step = 0;
	let to = FAR;
	let toStep = 0;
	let to2 = FAR;
	let to2Step = 0;
	if (ux > 0) {
		from = uAt;
		fromStep = uStep;
	} else {
		to = uAt;
		toStep = uStep;
	}
	if (vx > 0) {
		from2 = vAt;
		from2Step = vStep;
	} else {
		to2 = vAt;
		to2Step = vStep;
	}
	if (wx > 0) {
		if (ux > 0) {
			from2 = wAt;
			from2Step = wStep;
		} else {
			from = wAt;
			fromStep = wStep;
		}
	} else if (ux > 0) {
		to = wAt;
		toStep = wStep;
	} else {
		to2 = wAt;
		to2Step = wStep;
	}

	const zu = pz[q] - pz[p];
	const zv = pz[r] - pz[p];
	const zx = (cy * zu - by * zv) * inverse;
	const zy = (bx * zv - cx * zu) * inverse;
	const lu = shown[q] - shown[p];
	const lv = shown[r] - shown[p];
	const lx = (cy * lu - by * lv) * inverse;
	const ly = (bx * lv - cx * lu) * inverse;
	let zRow = pz[p] + u * zu + v * zv;
	let lRow = shown[p] + u * lu + v * lv;
	const width = (right - left) | 0;
	const depths = depth;
	const owners = owner;
	const lights = light;
	for (let y = top | 0, row = (top * ROW + left) | 0; y <= bottom; y++, row += ROW) {
		const first = larger(0, larger(Math.ceil(from) | 0, Math.ceil(from2) | 0));
		const last = smaller(width, smaller(Math.floor(to) | 0, Math.floor(to2) | 0));
		let z = zRow + first * zx;
		let l = lRow + first * lx;
		for (let at = row + first; at <= row + last; at++) {
			if (z > depths[at]) {
				depths[at] = z;
				owners[at] = number;
				lights[at] = l;
			}
			z += zx;
			l += lx;
		}
		from += fromStep;
		from2 += from2Step;
		to += toStep;
		to2 += to2Step;
		zRow += zy;
		lRow += ly;
	}
}
