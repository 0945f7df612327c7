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
}

function shine(n: Vec, material: Material): number {
	return "burns" in material ? 0.18 + 0.8 * Math.max(0, n[2]) ** 1.4 : brightness(n[0], n[1], n[2], material);
}

export function scan(solids: readonly Solid[], view: View): Scan {
	const { width, height, scale } = view;
	const depth = new Float32Array(width * height).fill(-1e9);
	const owner = new Uint16Array(width * height);
	const light = new Float32Array(width * height);
	const tip = ((view.pitch ?? 0) * Math.PI) / 180;
	const [cos, sin] = [Math.cos(tip), Math.sin(tip)];
	const turn = ((view.yaw ?? 0) * Math.PI) / 180;
	const [c, s] = [Math.cos(turn), Math.sin(turn)];
	const seen = (p: Vec): Vec => {
		const z = p[2] * c - p[0] * s;
		return [p[0] * c + p[2] * s, p[1] * cos - z * sin, z * cos + p[1] * sin];
	};

	solids.forEach((solid, number) => {
		const { points, normals, material, lift } = solid;
		const spots = points.map((row) =>
			row.map((p) => {
				const q = seen(p);
				return [view.x + q[0] * scale, view.y - q[1] * scale, q[2]] as const;
			}),
		);
		const ways = normals.map((row) => row.map(seen));
		const front = ways.map((row) => row.map((n) => shine(n, material) + lift));
		const back = ways.map((row) =>
			row.map((n) => (0.5 + 0.5 * (-n[0] * LIGHT[0] - n[1] * LIGHT[1] - n[2] * LIGHT[2])) * 0.75 + lift),
		);
		const columns = points[0].length;
		const across = solid.ring ? columns : columns - 1;
		for (let i = 0; i + 1 < points.length; i++)
			for (let j = 0; j < across; j++) {
				const k = (j + 1) % columns;
				triangle([i, j], [i, k], [i + 1, j]);
				triangle([i, k], [i + 1, k], [i + 1, j]);
			}

		type Corner = readonly [number, number];
		function triangle(p: Corner, q: Corner, r: Corner): void {
			const [ax, ay, az] = spots[p[0]][p[1]];
			const [qx, qy, qz] = spots[q[0]][q[1]];
			const [rx, ry, rz] = spots[r[0]][r[1]];
			const [bx, by, cx, cy] = [qx - ax, qy - ay, rx - ax, ry - ay];
			const area = bx * cy - by * cx;
			if (Math.abs(area) < 1e-6) return;
			const facing = ways[p[0]][p[1]][2] + ways[q[0]][q[1]][2] + ways[r[0]][r[1]][2] >= 0;
			if (!facing && solid.closed) return;
			const shown = facing ? front : back;
			const [la, lb, lc] = [shown[p[0]][p[1]], shown[q[0]][q[1]], shown[r[0]][r[1]]];
			const left = Math.max(0, Math.ceil(ax + Math.min(0, bx, cx) - 0.5));
			const right = Math.min(width - 1, Math.floor(ax + Math.max(0, bx, cx) - 0.5));
			const top = Math.max(0, Math.ceil(ay + Math.min(0, by, cy) - 0.5));
			const bottom = Math.min(height - 1, Math.floor(ay + Math.max(0, by, cy) - 0.5));
			for (let y = top; y <= bottom; y++)
				for (let x = left; x <= right; x++) {
					const [dx, dy] = [x + 0.5 - ax, y + 0.5 - ay];
					const u = (dx * cy - dy * cx) / area;
					const v = (bx * dy - by * dx) / area;
					if (u < -1e-5 || v < -1e-5 || u + v > 1.00002) continue;
					const z = az + u * (qz - az) + v * (rz - az);
					const at = y * width + x;
					if (z <= depth[at]) continue;
					depth[at] = z;
					owner[at] = number + 1;
					light[at] = la + u * (lb - la) + v * (lc - la);
				}
		}
	});
	return { width, height, depth, owner, light };
}
