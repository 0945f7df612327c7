// Turns solids into pixel art: a depth buffer four times finer than the sprite, then per pixel one material
// and one tone by majority, shadows of near parts on far ones, and dark lines where parts or the figure end.

import { brightness } from "../../drawing/light";
import { type Material, TONES, Tone } from "../../drawing/materials";
import type { Layer, Solid } from "../../drawing/solids";
import type { Vec } from "../../drawing/space";

export const CELL = 128;
/** Where the feet stand in a cell. */
export const FEET = { x: 64, y: 104 } as const;

const FINE = 4;
const SPAN = CELL * FINE;
const PITCH = (28 * Math.PI) / 180;
const COS = Math.cos(PITCH);
const SIN = Math.sin(PITCH);

/** Pixel painted over a solid's group where that group is what one sees. */
export interface Dab {
	x: number;
	y: number;
	material: Material;
	tone: number;
	group: number;
}

/** A cell of palette indexes, 0 where nothing is drawn. */
export type Cell = Uint8Array;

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

const depth = new Float32Array(SPAN * SPAN);
const light = new Float32Array(SPAN * SPAN);
const owner = new Uint16Array(SPAN * SPAN);

const pixelOwner = new Uint16Array(CELL * CELL);
const pixelDepth = new Float32Array(CELL * CELL);
const pixelLight = new Float32Array(CELL * CELL);
const pixelTone = new Uint8Array(CELL * CELL);

interface Box {
	left: number;
	top: number;
	right: number;
	bottom: number;
}

const MATT: Material = { name: "matt", tones: [], gloss: 0 };

/** One net's points as the camera sees them; no net has more. */
const MOST_POINTS = 4096;
const px = new Float32Array(MOST_POINTS);
const py = new Float32Array(MOST_POINTS);
const pz = new Float32Array(MOST_POINTS);
const nz = new Float32Array(MOST_POINTS);
const front = new Float32Array(MOST_POINTS);
const back = new Float32Array(MOST_POINTS);

/** The sprite pixels that hold something. */
const box: Box = { left: 0, top: 0, right: CELL - 1, bottom: CELL - 1 };
/** The samples that are drawn. */
const frame: Box = { left: 0, top: 0, right: SPAN - 1, bottom: SPAN - 1 };

/** Wipes what the last figure left and starts an empty box. */
function wipe(): void {
	for (let y = box.top * FINE; y < (box.bottom + 1) * FINE; y++) {
		const from = y * SPAN + box.left * FINE;
		const to = y * SPAN + (box.right + 1) * FINE;
		depth.fill(-1e9, from, to);
		owner.fill(0, from, to);
	}
	box.left = box.top = CELL;
	box.right = box.bottom = 0;
}

/** Puts a net's points where the camera sees them, and gives back the samples they span. */
function placePoints({ points }: Solid, c: number, s: number): Box {
	const span: Box = { left: SPAN, top: SPAN, right: 0, bottom: 0 };
	let k = 0;
	for (const row of points) {
		for (const p of row) {
			const z = -p[0] * s + p[2] * c;
			const x = (FEET.x + p[0] * c + p[2] * s) * FINE;
			const y = (FEET.y - p[1] * COS + z * SIN) * FINE;
			px[k] = x;
			py[k] = y;
			pz[k++] = z * COS + p[1] * SIN;
			if (x < span.left) span.left = x;
			if (x > span.right) span.right = x;
			if (y < span.top) span.top = y;
			if (y > span.bottom) span.bottom = y;
		}
	}
	return span;
}

/** How far beside a layer the other solids still matter, for its shadows and lines, in samples. */
const MARGIN = 4 * FINE;

/** The samples in and around a layer and its dabs. What other solids look like elsewhere is never seen. */
function frameLayer(solids: readonly Solid[], layer: Layer, dabs: readonly Dab[], c: number, s: number): void {
	frame.left = frame.top = 0;
	frame.right = frame.bottom = SPAN - 1;
	if (solids.every((solid) => solid.layer === layer)) return;
	const seen: Box = { left: SPAN, top: SPAN, right: 0, bottom: 0 };
	const take = ({ left, top, right, bottom }: Box): void => {
		seen.left = Math.min(seen.left, left);
		seen.top = Math.min(seen.top, top);
		seen.right = Math.max(seen.right, right);
		seen.bottom = Math.max(seen.bottom, bottom);
	};
	for (const solid of solids) if (solid.layer === layer) take(placePoints(solid, c, s));
	for (const { x, y } of dabs) take({ left: x * FINE, top: y * FINE, right: (x + 1) * FINE, bottom: (y + 1) * FINE });
	frame.left = Math.max(0, Math.floor(seen.left) - MARGIN);
	frame.top = Math.max(0, Math.floor(seen.top) - MARGIN);
	frame.right = Math.min(SPAN - 1, Math.ceil(seen.right) + MARGIN);
	frame.bottom = Math.min(SPAN - 1, Math.ceil(seen.bottom) + MARGIN);
}

function drawSolids(solids: readonly Solid[], direction: number, layer: Layer, dabs: readonly Dab[]): void {
	const a = (-direction * Math.PI) / 4;
	const c = Math.cos(a);
	const s = Math.sin(a);
	wipe();
	frameLayer(solids, layer, dabs, c, s);
	for (let number = 0; number < solids.length; number++) {
		const solid = solids[number];
		const span = placePoints(solid, c, s);
		if (span.left > frame.right || span.right < frame.left || span.top > frame.bottom || span.bottom < frame.top)
			continue;
		const { normals, material, lift } = solid;
		const rows = normals.length;
		const columns = normals[0].length;
		for (let i = 0, k = 0; i < rows; i++) {
			const normalRow = normals[i];
			for (let j = 0; j < columns; j++, k++) {
				const n = normalRow[j];
				const nx = n[0] * c + n[2] * s;
				const nd = -n[0] * s + n[2] * c;
				const ny = n[1] * COS - nd * SIN;
				nz[k] = nd * COS + n[1] * SIN;
				front[k] = brightness(nx, ny, nz[k], material) + lift;
				if (!solid.closed) back[k] = brightness(-nx, -ny, -nz[k], MATT) * 0.75 + lift;
			}
		}
		const across = solid.ring ? columns : columns - 1;
		for (let i = 0; i + 1 < rows; i++) {
			for (let j = 0; j < across; j++) {
				const k0 = i * columns + j;
				const k1 = i * columns + ((j + 1) % columns);
				const k2 = k0 + columns;
				const k3 = k1 + columns;
				triangle(k0, k1, k2, solid.closed, number + 1);
				triangle(k1, k3, k2, solid.closed, number + 1);
			}
		}
	}
}

function triangle(p: number, q: number, r: number, closed: boolean, number: number): void {
	const facing = nz[p] + nz[q] + nz[r] >= 0;
	if (!facing && closed) return;
	const ax = px[p];
	const ay = py[p];
	const bx = px[q] - ax;
	const by = py[q] - ay;
	const cx = px[r] - ax;
	const cy = py[r] - ay;
	const area = bx * cy - by * cx;
	if (Math.abs(area) < 1e-6) return;
	const left = Math.max(frame.left, Math.ceil(ax + Math.min(0, bx, cx) - 0.5));
	const right = Math.min(frame.right, Math.floor(ax + Math.max(0, bx, cx) - 0.5));
	const top = Math.max(frame.top, Math.ceil(ay + Math.min(0, by, cy) - 0.5));
	const bottom = Math.min(frame.bottom, Math.floor(ay + Math.max(0, by, cy) - 0.5));
	if (left > right || top > bottom) return;
	box.left = Math.min(box.left, (left / FINE) | 0);
	box.right = Math.max(box.right, (right / FINE) | 0);
	box.top = Math.min(box.top, (top / FINE) | 0);
	box.bottom = Math.max(box.bottom, (bottom / FINE) | 0);
	const shown = facing ? front : back;
	const inverse = 1 / area;
	const du = cy * inverse;
	const dv = -by * inverse;
	const zp = pz[p];
	const zu = pz[q] - zp;
	const zv = pz[r] - zp;
	const lp = shown[p];
	const lu = shown[q] - lp;
	const lv = shown[r] - lp;
	const dx = left + 0.5 - ax;
	for (let y = top; y <= bottom; y++) {
		const dy = y + 0.5 - ay;
		let u = (dx * cy - dy * cx) * inverse;
		let v = (bx * dy - by * dx) * inverse;
		let inside = false;
		for (let x = left, at = y * SPAN + left; x <= right; x++, at++, u += du, v += dv) {
			if (u < -1e-5 || v < -1e-5 || u + v > 1.00002) {
				if (inside) break;
				continue;
			}
			inside = true;
			const z = zp + u * zu + v * zv;
			if (z <= depth[at]) continue;
			depth[at] = z;
			owner[at] = number;
			light[at] = lp + u * lu + v * lv;
		}
	}
}

const AROUND = [-1, 1, -CELL, CELL] as const;

const seen = new Uint16Array(FINE * FINE);
const votes = new Uint8Array(FINE * FINE);

/** One owner, depth and light per sprite pixel, from the samples beneath it. */
function gather(): void {
	pixelOwner.fill(0);
	for (let y = box.top; y <= box.bottom; y++) {
		for (let x = box.left; x <= box.right; x++) {
			const corner = y * FINE * SPAN + x * FINE;
			let kinds = 0;
			let filled = 0;
			for (let row = 0, at = corner; row < FINE; row++, at += SPAN) {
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
			if (filled * 2 < FINE * FINE) continue;
			let best = 0;
			for (let i = 1; i < kinds; i++) if (votes[i] > votes[best]) best = i;
			let sum = 0;
			let depths = 0;
			for (let row = 0, at = corner; row < FINE; row++, at += SPAN) {
				for (let k = 0; k < FINE; k++) {
					if (owner[at + k] !== seen[best]) continue;
					sum += light[at + k];
					depths += depth[at + k];
				}
			}
			const at = y * CELL + x;
			pixelOwner[at] = seen[best];
			pixelLight[at] = sum / votes[best];
			pixelDepth[at] = depths / votes[best];
		}
	}
	trimSpurs();
}

/** A pixel that sticks out alone would grow a spur of outline. */
function trimSpurs(): void {
	const spurs: number[] = [];
	for (let y = Math.max(1, box.top); y <= Math.min(CELL - 2, box.bottom); y++) {
		for (let x = Math.max(1, box.left); x <= Math.min(CELL - 2, box.right); x++) {
			const at = y * CELL + x;
			if (!pixelOwner[at]) continue;
			let beside = 0;
			for (const step of AROUND) if (pixelOwner[at + step]) beside++;
			if (beside < 2) spurs.push(at);
		}
	}
	for (const at of spurs) pixelOwner[at] = 0;
}

/** The light at which each tone ends, from glint to shade. */
const STEPS = [0.955, 0.8, 0.52, 0.3] as const;
const toneOf = (v: number): number => {
	let tone = 0;
	while (tone < STEPS.length && v < STEPS[tone]) tone++;
	return tone;
};

/** How far a part must stand out before it throws a shadow or gets a line around it. */
const SHADOW_GAP = 3.2;
const LINE_GAP = 2.4;

/**
 * Draws one layer of a figure in one direction. The other solids given are not drawn, they only hide what
 * lies behind them, so that a sword or a fringe can later be laid over the body as a sprite of its own.
 */
export function render(
	solids: readonly Solid[],
	direction: number,
	materials: readonly Material[],
	layer: Layer,
	dabs: readonly Dab[] = [],
): Cell {
	const cell = new Uint8Array(CELL * CELL);
	drawSolids(solids, direction, layer, dabs);
	if (box.right < box.left) return cell;
	gather();
	const slots = new Map(materials.map((m, i) => [m, 1 + i * TONES]));
	const slotOf = (m: Material): number => {
		const slot = slots.get(m);
		if (slot === undefined) throw new Error(`Material "${m.name}" is missing from the figure's list`);
		return slot;
	};
	const solidAt = (at: number): Solid | undefined => solids[pixelOwner[at] - 1];

	for (let y = Math.max(3, box.top); y <= box.bottom; y++) {
		for (let x = Math.max(2, box.left); x <= box.right; x++) {
			const at = y * CELL + x;
			if (!pixelOwner[at]) continue;
			let v = pixelLight[at];
			const caster = at - 2 * CELL - 1;
			if (pixelOwner[caster] && pixelDepth[caster] - pixelDepth[at] > SHADOW_GAP) v -= 0.24;
			pixelTone[at] = toneOf(v);
		}
	}
	soften(solidAt);

	for (let y = box.top; y <= box.bottom; y++) {
		for (let x = box.left; x <= box.right; x++) {
			const at = y * CELL + x;
			const solid = solidAt(at);
			if (!solid || solid.layer !== layer) continue;
			let tone = pixelTone[at];
			for (const step of AROUND) {
				const other = solidAt(at + step);
				if (!other || other.group === solid.group || other.layer !== layer) continue;
				if (pixelDepth[at + step] - pixelDepth[at] > LINE_GAP) {
					tone = other.material === solid.material ? Tone.deep : Tone.line;
				}
			}
			cell[at] = slotOf(solid.material) + tone;
		}
	}
	for (const dab of dabs) {
		const at = dab.y * CELL + dab.x;
		if (solidAt(at)?.group === dab.group) cell[at] = slotOf(dab.material) + dab.tone;
	}
	outline(cell, layer, solidAt, slotOf);
	return cell;
}

/** A lone pixel of another tone reads as dirt; it takes the tone of its neighbours. */
function soften(solidAt: (at: number) => Solid | undefined): void {
	for (let y = box.top + 1; y < box.bottom; y++) {
		for (let x = box.left + 1; x < box.right; x++) {
			const at = y * CELL + x;
			const solid = solidAt(at);
			if (!solid) continue;
			let same = 0;
			let other = -1;
			for (const step of AROUND) {
				if (solidAt(at + step)?.material !== solid.material) continue;
				if (pixelTone[at + step] === pixelTone[at]) same++;
				else other = pixelTone[at + step];
			}
			if (!same && other >= 0) pixelTone[at] = other;
		}
	}
}

/** The dark rim lies outside the shape, so thin limbs keep their colour. */
function outline(
	cell: Cell,
	layer: Layer,
	solidAt: (at: number) => Solid | undefined,
	slotOf: (m: Material) => number,
): void {
	const rim: [number, number][] = [];
	for (let y = Math.max(1, box.top - 1); y <= Math.min(CELL - 2, box.bottom + 1); y++) {
		for (let x = Math.max(1, box.left - 1); x <= Math.min(CELL - 2, box.right + 1); x++) {
			const at = y * CELL + x;
			if (cell[at]) continue;
			let nearest = -1e9;
			let colour = 0;
			for (const step of AROUND) {
				const beside = solidAt(at + step);
				if (!beside || beside.layer !== layer || !cell[at + step]) continue;
				if (pixelDepth[at + step] <= nearest) continue;
				if (pixelOwner[at] && pixelDepth[at] > pixelDepth[at + step]) continue;
				nearest = pixelDepth[at + step];
				colour = slotOf(beside.material) + Tone.line;
			}
			if (colour) rim.push([at, colour]);
		}
	}
	for (const [at, colour] of rim) cell[at] = colour;
}
