// Solids seen from the front, sample by sample: how near, which solid, how bright. Icons and portraits
// both start here; what differs is how the samples become colours.

import { brightness, LIGHT } from "../../drawing/light";
import type { Material } from "../../drawing/materials";
import type { Solid } from "../../drawing/solids";
import type { Vec } from "../../drawing/space";

/** Light that a thing gives off itself: its middle is bright and its edges dark, whatever the sun does. */
export interface Burning extends Material {
	readonly burns: true;
}

export interface View {
	/** Samples across and down. */
	width: number;
	height: number;
	/** Samples per unit of the solids' space. */
	scale: number;
	/** Sample where the solids' origin lies. */
	x: number;
	y: number;
	/** Degrees by which we look down, and by which the solids are turned round. */
	pitch?: number;
	yaw?: number;
}

interface Scan {
	width: number;
	height: number;
	depth: Float32Array;
	/** Number of the solid seen, plus one; 0 where there is none. */
	owner: Uint16Array;
	light: Float32Array;
	/** All that is seen lies between these samples. */
	left: number;
	right: number;
	top: number;
	bottom: number;
}

function shine(n: Vec, material: Material): number {
	return "burns" in material ? 0.18 + 0.8 * Math.max(0, n[2]) ** 1.4 : brightness(n[0], n[1], n[2], material);
}

/** What is kept of each corner of a net: its place, how much it faces us, and its light from both sides. */
const [X, Y, Z, FACING, FRONT, BACK, CORNER] = [0, 1, 2, 3, 4, 5, 6];
let corners = new Float64Array(1 << 12);

let last: Scan | undefined;

/** Thousands of pictures have the same size, so the sheet of the last one is wiped and used again. */
function sheet(width: number, height: number): Scan {
	const size = width * height;
	const { depth, owner, light } =
		last?.width === width && last.height === height
			? last
			: { depth: new Float32Array(size), owner: new Uint16Array(size), light: new Float32Array(size) };
	depth.fill(-1e9);
	owner.fill(0);
	last = { width, height, depth, owner, light, left: width, right: -1, top: height, bottom: -1 };
	return last;
}

/** What it gives back holds until the next scan. */
export function scan(solids: readonly Solid[], view: View): Scan {
	const { width, height, scale } = view;
	const result = sheet(width, height);
	const tip = ((view.pitch ?? 0) * Math.PI) / 180;
	const [cos, sin] = [Math.cos(tip), Math.sin(tip)];
	const turn = ((view.yaw ?? 0) * Math.PI) / 180;
	const [c, s] = [Math.cos(turn), Math.sin(turn)];
	const seen = (p: Vec): Vec => {
		const z = p[2] * c - p[0] * s;
		return [p[0] * c + p[2] * s, p[1] * cos - z * sin, z * cos + p[1] * sin];
	};

	solids.forEach(({ points, normals, material, lift, ring, closed }, number) => {
		const columns = points[0].length;
		if (corners.length < points.length * columns * CORNER) corners = new Float64Array(points.length * columns * CORNER);
		for (let i = 0, at = 0; i < points.length; i++)
			for (let j = 0; j < columns; j++, at += CORNER) {
				const q = seen(points[i][j]);
				const n = seen(normals[i][j]);
				corners[at + X] = view.x + q[0] * scale;
				corners[at + Y] = view.y - q[1] * scale;
				corners[at + Z] = q[2];
				corners[at + FACING] = n[2];
				corners[at + FRONT] = shine(n, material) + lift;
				corners[at + BACK] = (0.5 + 0.5 * (-n[0] * LIGHT[0] - n[1] * LIGHT[1] - n[2] * LIGHT[2])) * 0.75 + lift;
			}
		const row = columns * CORNER;
		for (let i = 0; i + 1 < points.length; i++)
			for (let j = 0; j < (ring ? columns : columns - 1); j++) {
				const here = i * row + j * CORNER;
				const next = i * row + ((j + 1) % columns) * CORNER;
				triangle(result, here, next, here + row, number + 1, closed);
				triangle(result, next, next + row, here + row, number + 1, closed);
			}
	});
	return result;
}

/** Fills in one triangle between three corners, where nothing is nearer. */
function triangle(result: Scan, a: number, b: number, c: number, number: number, closed: boolean): void {
	const { width, height, depth, owner, light } = result;
	const [ax, ay, az] = [corners[a + X], corners[a + Y], corners[a + Z]];
	let [bx, by, cx, cy] = [corners[b + X] - ax, corners[b + Y] - ay, corners[c + X] - ax, corners[c + Y] - ay];
	const area = bx * cy - by * cx;
	const size = Math.abs(area);
	if (size < 1e-6) return;
	const facing = corners[a + FACING] + corners[b + FACING] + corners[c + FACING] >= 0;
	if (!facing && closed) return;
	const left = Math.max(0, Math.ceil(ax + Math.min(0, bx, cx) - 0.5));
	const right = Math.min(width - 1, Math.floor(ax + Math.max(0, bx, cx) - 0.5));
	const top = Math.max(0, Math.ceil(ay + Math.min(0, by, cy) - 0.5));
	const bottom = Math.min(height - 1, Math.floor(ay + Math.max(0, by, cy) - 0.5));
	if (left > right || top > bottom) return;
	if (left < result.left) result.left = left;
	if (right > result.right) result.right = right;
	if (top < result.top) result.top = top;
	if (bottom > result.bottom) result.bottom = bottom;
	const side = facing ? FRONT : BACK;
	const shown = corners[a + side];
	const [toB, toC] = [corners[b + side] - shown, corners[c + side] - shown];
	const [nearB, nearC] = [corners[b + Z] - az, corners[c + Z] - az];
	if (area < 0) [bx, by, cx, cy] = [-bx, -by, -cx, -cy];
	const [least, most] = [-1e-5 * size, 1.00002 * size];
	for (let y = top; y <= bottom; y++) {
		const dy = y + 0.5 - ay;
		let inside = false;
		for (let x = left; x <= right; x++) {
			const dx = x + 0.5 - ax;
			const p = dx * cy - dy * cx;
			const q = bx * dy - by * dx;
			if (p < least || q < least || p + q > most) {
				if (inside) break;
				continue;
			}
			inside = true;
			const u = p / size;
			const v = q / size;
			const z = az + u * nearB + v * nearC;
			const at = y * width + x;
			if (z <= depth[at]) continue;
			depth[at] = z;
			owner[at] = number;
			light[at] = shown + u * toB + v * toC;
		}
	}
}
