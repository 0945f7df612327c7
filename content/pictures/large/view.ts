// Looks at a land from one spot and keeps, for every sample, what is seen there.

import { cross, dot, scale, sub, unit, type Vec } from "../../drawing/space";
import type { Land } from "./land";

export interface Eye {
	at: Vec;
	to: Vec;
	/** Height of the view in degrees. */
	angle: number;
}

export interface Seen {
	width: number;
	height: number;
	/** Distance along the view, 0 where there is only sky. */
	depth: Float32Array;
	/** Paint, four bytes a sample; the fourth tells water (1), a lit window (2), a lamp (3) or ground (4). */
	paint: Uint8Array;
	/** Way the surface faces. */
	normal: Int8Array;
	eye: Eye;
	right: Vec;
	up: Vec;
	ahead: Vec;
	/** Samples per unit at distance 1. */
	focal: number;
}

const NEAR = 1;
/** Share of windows with a candle behind them. */
const AT_HOME = 0.78;

export function view(land: Land, eye: Eye, width: number, height: number): Seen {
	const ahead = unit(sub(eye.to, eye.at));
	const right = unit(cross([0, 1, 0], ahead));
	const up = cross(ahead, right);
	const focal = height / 2 / Math.tan((eye.angle * Math.PI) / 360);
	const depth = new Float32Array(width * height);
	const nearness = new Float32Array(width * height);
	const paint = new Uint8Array(width * height * 4);
	const normal = new Int8Array(width * height * 3);
	for (const mesh of land.meshes) {
		const { positions, uvs } = mesh;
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
			if (behind) continue;
			const [a, b, c] = corner;
			const left = Math.max(0, Math.ceil(Math.min(a.x, b.x, c.x) - 0.5));
			const end = Math.min(width - 1, Math.floor(Math.max(a.x, b.x, c.x) - 0.5));
			const top = Math.max(0, Math.ceil(Math.min(a.y, b.y, c.y) - 0.5));
			const bottom = Math.min(height - 1, Math.floor(Math.max(a.y, b.y, c.y) - 0.5));
			if (left > end || top > bottom) continue;
			const [bx, by, cx, cy] = [b.x - a.x, b.y - a.y, c.x - a.x, c.y - a.y];
			const area = bx * cy - by * cx;
			if (Math.abs(area) < 1e-9) continue;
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
			const level = Math.min(
				mesh.paint.length - 1,
				Math.max(0, Math.round(Math.log2(Math.sqrt(texels / Math.abs(area))))),
			);
			const mip = mesh.paint[level];
			for (let y = top; y <= bottom; y++)
				for (let x = left; x <= end; x++) {
					const [dx, dy] = [x + 0.5 - a.x, y + 0.5 - a.y];
					const p = (dx * cy - dy * cx) / area;
					const q = (bx * dy - by * dx) / area;
					if (p < -1e-6 || q < -1e-6 || p + q > 1.000002) continue;
					const w = a.w + p * (b.w - a.w) + q * (c.w - a.w);
					const at = y * width + x;
					if (w <= nearness[at]) continue;
					const u = (a.u * a.w * (1 - p - q) + b.u * b.w * p + c.u * c.w * q) / w;
					const v = (a.v * a.w * (1 - p - q) + b.v * b.w * p + c.v * c.w * q) / w;
					// Paving repeats its picture along the way.
					const along = u > 1 ? u - Math.floor(u) : u;
					const tx = Math.min(mip.size - 1, Math.max(0, Math.floor(along * mip.size)));
					const ty = Math.min(mip.height - 1, Math.max(0, Math.floor(v * mip.height)));
					const from = (ty * mip.size + tx) * 4;
					if (mip.data[from + 3] < 128) continue;
					nearness[at] = w;
					depth[at] = 1 / w;
					let kind = mesh.water ? 1 : mesh.ground ? 4 : 0;
					if (mesh.glow) {
						const g =
							mesh.glow[
								Math.min(whole.height - 1, Math.floor(v * whole.height)) * whole.size +
									Math.min(whole.size - 1, Math.floor(u * whole.size))
							];
						if (g === 2 || (g === 1 && (mesh.home as Float32Array)[t] < AT_HOME)) kind = g + 1;
					}
					paint[at * 4] = mip.data[from];
					paint[at * 4 + 1] = mip.data[from + 1];
					paint[at * 4 + 2] = mip.data[from + 2];
					paint[at * 4 + 3] = kind;
					for (let k = 0; k < 3; k++) normal[at * 3 + k] = n[k] * 127;
				}
		}
	}
	return { width, height, depth, paint, normal, eye, right, up, ahead, focal };
}
