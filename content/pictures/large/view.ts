// Looks at a land from one spot and keeps, for every sample, what is seen there.

import { cross, dot, scale, sub, unit, type Vec } from "../../drawing/space";
import type { Land, Mesh } from "./land";

/**
 * Only the direction from at to to counts, not the distance between them. The two must differ, and
 * the view must not run straight up or down, because the sideways axis comes from a cross product
 * with the vertical.
 */
export interface Eye {
	at: Vec;
	to: Vec;
	/** Height of the view in degrees. */
	angle: number;
}

/**
 * Samples lie row by row from the top left. The eye, the axes and focal are enough to lead a
 * sample back into the land: it lies (x + 0.5 - width / 2) * depth / focal to the right of the eye
 * and (height / 2 - y - 0.5) * depth / focal above it.
 */
export interface Seen {
	width: number;
	height: number;
	/** Distance along the view, 0 where there is only sky. */
	depth: Float32Array;
	/** Paint, four bytes a sample; the fourth tells water (1), a lit window (2), a lamp (3) or ground (4). */
	paint: Uint8Array;
	/** Way the surface faces; the fourth byte is free. */
	normal: Int8Array;
	eye: Eye;
	right: Vec;
	up: Vec;
	ahead: Vec;
	/** Samples per unit at distance 1. */
	focal: number;
}

/**
 * A triangle with even one corner nearer than this is dropped whole, not cut, which keeps 1 / z
 * from growing past 1.
 */
const NEAR = 1;
/** Share of windows with a candle behind them. */
const AT_HOME = 0.78;

/** What shines by itself at a spot of the model sheet, as a sample's paint tells it. */
function shining({ paint: [{ size, height }], glow, home }: Mesh, triangle: number, u: number, v: number): number {
	const at = Math.min(height - 1, Math.floor(v * height)) * size + Math.min(size - 1, Math.floor(u * size));
	const light = (glow as Uint8Array)[at];
	// Mark 2 becomes 3. Mark 1 becomes 2 only where the triangle's home value is below the share,
	// and everything else gives 0.
	return light === 2 || (light === 1 && (home as Float32Array)[triangle] < AT_HOME) ? light + 1 : 0;
}

export function view(land: Land, eye: Eye, width: number, height: number): Seen {
	const ahead = unit(sub(eye.to, eye.at));
	const right = unit(cross([0, 1, 0], ahead));
	const up = cross(ahead, right);
	// This takes half the angle in radians: 600 rows at 90 degrees give 300 / tan(45°) = 300.
	const focal = height / 2 / Math.tan((eye.angle * Math.PI) / 360);
	const depth = new Float32Array(width * height);
	// Holds 1 / distance, which changes evenly across the screen where distance itself does not.
	// It starts at 0, so whatever is in front beats the sky.
	const nearness = new Float32Array(width * height);
	const paint = new Uint8Array(width * height * 4);
	const normal = new Int8Array(width * height * 4);
	// A sample's four bytes are written at once.
	const paints = new Uint32Array(paint.buffer);
	const normals = new Int32Array(normal.buffer);
	for (const mesh of land.meshes) {
		const { positions, uvs } = mesh;
		const dots = mesh.paint.map(({ data }) => new Uint32Array(data.buffer));
		const corner = [0, 1, 2].map(() => ({ x: 0, y: 0, w: 0, u: 0, v: 0 }));
		for (let t = 0; t * 9 < positions.length; t++) {
			let behind = false;
			for (let k = 0; k < 3; k++) {
				const i = t * 9 + k * 3;
				const p: Vec = [positions[i] - eye.at[0], positions[i + 1] - eye.at[1], positions[i + 2] - eye.at[2]];
				const z = dot(p, ahead);
				if (z < NEAR) {
					behind = true;
					break;
				}
				const c = corner[k];
				c.w = 1 / z;
				c.x = width / 2 + dot(p, right) * focal * c.w;
				c.y = height / 2 - dot(p, up) * focal * c.w;
				c.u = uvs[t * 6 + k * 2];
				c.v = uvs[t * 6 + k * 2 + 1];
			}
			// The corners are reused for every triangle, so after an early break they still hold
			// older values.
			if (behind) continue;
			const [a, b, c] = corner;
			// Only samples whose centre is covered count: a span from 2.6 to 5.4 gives samples 3
			// and 4, with centres 3.5 and 4.5.
			const left = Math.max(0, Math.ceil(Math.min(a.x, b.x, c.x) - 0.5));
			const end = Math.min(width - 1, Math.floor(Math.max(a.x, b.x, c.x) - 0.5));
			const top = Math.max(0, Math.ceil(Math.min(a.y, b.y, c.y) - 0.5));
			const bottom = Math.min(height - 1, Math.floor(Math.max(a.y, b.y, c.y) - 0.5));
			if (left > end || top > bottom) continue;
			const area = (b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x);
			const size = Math.abs(area);
			if (size < 1e-9) continue;
			const i = t * 9;
			let n = unit(
				cross(
					[positions[i + 3] - positions[i], positions[i + 4] - positions[i + 1], positions[i + 5] - positions[i + 2]],
					[positions[i + 6] - positions[i], positions[i + 7] - positions[i + 1], positions[i + 8] - positions[i + 2]],
				),
			);
			if (dot(n, [eye.at[0] - positions[i], eye.at[1] - positions[i + 1], eye.at[2] - positions[i + 2]]) < 0)
				n = scale(n, -1);
			const whole = mesh.paint[0];
			const texels = Math.abs((b.u - a.u) * (c.v - a.v) - (b.v - a.v) * (c.u - a.u)) * whole.size * whole.height;
			// Both areas are doubled, so the twos cancel. With 64 texels to a sample, the root is
			// 8 and level 3 is taken, which suits pictures that halve at each level.
			const level = Math.min(mesh.paint.length - 1, Math.max(0, Math.round(Math.log2(Math.sqrt(texels / size)))));
			const { size: across, height: down } = mesh.paint[level];
			const picture = dots[level];
			const kind = mesh.water ? 1 : mesh.ground ? 4 : 0;
			// Each share becomes a signed byte, the first one lowest: -0.5 gives -63, kept as 193.
			const facing = n.reduce((bytes, share, k) => bytes | ((Math.trunc(share * 127) & 255) << (k * 8)), 0);
			const side = Math.sign(area);
			const [bx, by, cx, cy] = [(b.x - a.x) * side, (b.y - a.y) * side, (c.x - a.x) * side, (c.y - a.y) * side];
			const [au, av, aw] = [a.u * a.w, a.v * a.w, a.w];
			const [bu, bv, bw] = [b.u * b.w, b.v * b.w, b.w - aw];
			const [cu, cv, cw] = [c.u * c.w, c.v * c.w, c.w - aw];
			// The slack lets neighbouring triangles both claim a shared edge, so rounding leaves
			// no gaps there.
			const [low, high] = [-1e-6 * size, 1.000002 * size];
			for (let y = top; y <= bottom; y++) {
				const dy = y + 0.5 - a.y;
				let inside = false;
				for (let x = left; x <= end; x++) {
					const dx = x + 0.5 - a.x;
					const toB = dx * cy - dy * cx;
					const toC = bx * dy - by * dx;
					if (toB < low || toC < low || toB + toC > high) {
						if (inside) break;
						continue;
					}
					inside = true;
					const p = toB / size;
					const q = toC / size;
					const w = aw + p * bw + q * cw;
					const at = y * width + x;
					// On a tie the surface drawn first stays.
					if (w <= nearness[at]) continue;
					const rest = 1 - p - q;
					// The corners' u and v were multiplied by 1 / distance; dividing by w here
					// undoes that and keeps the picture in perspective.
					const u = (au * rest + bu * p + cu * q) / w;
					const v = (av * rest + bv * p + cv * q) / w;
					// Paving repeats its picture along the way.
					const along = u > 1 ? u - Math.floor(u) : u;
					const tx = Math.min(across - 1, Math.max(0, Math.floor(along * across)));
					const ty = Math.min(down - 1, Math.max(0, Math.floor(v * down)));
					const texel = picture[ty * across + tx];
					// This must come before nearness is written, or the holes in a picture would
					// hide what stands behind them.
					if (texel >>> 24 < 128) continue;
					nearness[at] = w;
					depth[at] = 1 / w;
					paints[at] = (texel & 0xffffff) | ((mesh.glow ? shining(mesh, t, u, v) : kind) << 24);
					normals[at] = facing;
				}
			}
		}
	}
	return { width, height, depth, paint, normal, eye, right, up, ahead, focal };
}
