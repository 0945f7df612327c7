// Draws solids into the samples, each as the triangles between the points of its net.

import { brightness } from "../../drawing/light";
import type { Material } from "../../drawing/materials";
import type { Net } from "../../drawing/nets";
import { netOf, type Solid } from "../../drawing/solids";
import { COS, FEET, SIN } from "./camera";
import { addSpan, depth, FINE, light, owner, ROW, reach, SPAN } from "./samples";

const MATT: Material = { name: "matt", tones: [], gloss: 0 };

/** One net's points as the camera sees them; no net has more. */
const MOST_POINTS = 4096;
const px = new Float32Array(MOST_POINTS);
const py = new Float32Array(MOST_POINTS);
const pz = new Float32Array(MOST_POINTS);
const nz = new Float32Array(MOST_POINTS);
const front = new Float32Array(MOST_POINTS);
const back = new Float32Array(MOST_POINTS);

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
/** Stands in for the change of a weight that is the same all along a row. */
const LEVEL = 1e-8;

/** Whole numbers compared without a branch: the answer changes from row to row, and processors lose time guessing it. */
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
	addSpan(left, top, right, bottom);

	// A sample is mixed from the corners. Their weights u, v and w (which is 1 - u - v) change evenly along a row.
	const inverse = 1 / area;
	const dx = left + 0.5 - ax;
	const dy = top + 0.5 - ay;
	const u = (dx * cy - dy * cx) * inverse;
	const v = (bx * dy - by * dx) * inverse;
	const ux = cy * inverse || LEVEL;
	const vx = -by * inverse || LEVEL;
	const wx = (by - cy) * inverse || LEVEL;
	// Where each turns negative the triangle ends, and that place moves evenly from row to row.
	const uAt = -(u + SEAM) / ux;
	const vAt = -(v + SEAM) / vx;
	const wAt = (u + v - 1 - 2 * SEAM) / wx;
	const uStep = (cx * inverse) / ux;
	const vStep = (-bx * inverse) / vx;
	const wStep = ((bx - cx) * inverse) / wx;
	// One or two weights grow along the row and tell where it begins. The others tell where it ends.
	const uGrows = ux > 0;
	const vGrows = vx > 0;
	const wGrows = wx > 0;
	let from = uGrows ? uAt : wGrows ? wAt : vAt;
	let from2 = vGrows ? vAt : wGrows ? wAt : uAt;
	let to = !uGrows ? uAt : !wGrows ? wAt : vAt;
	let to2 = !vGrows ? vAt : !wGrows ? wAt : uAt;
	const fromStep = uGrows ? uStep : wGrows ? wStep : vStep;
	const from2Step = vGrows ? vStep : wGrows ? wStep : uStep;
	const toStep = !uGrows ? uStep : !wGrows ? wStep : vStep;
	const to2Step = !vGrows ? vStep : !wGrows ? wStep : uStep;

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
	const width = right - left;
	for (let y = top, row = top * ROW + left; y <= bottom; y++, row += ROW) {
		const first = larger(0, larger(Math.ceil(from) | 0, Math.ceil(from2) | 0));
		const last = smaller(width, smaller(Math.floor(to) | 0, Math.floor(to2) | 0));
		let z = zRow + first * zx;
		let l = lRow + first * lx;
		for (let at = row + first; at <= row + last; at++) {
			if (z > depth[at]) {
				depth[at] = z;
				owner[at] = number;
				light[at] = l;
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
