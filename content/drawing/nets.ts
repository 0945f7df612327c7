// Surfaces as nets: rows of points, and the way the surface faces at each.

import { add, type Frame, frameAlong, scale, sub, unit, type Vec } from "./space";

/** Six numbers a point: where it is, and the way the surface faces there. */
export interface Net {
	rows: number;
	columns: number;
	values: Float64Array;
}

/** A point of a limb, with the limb's radius there. */
export interface Joint {
	at: Vec;
	r: number;
	/** Thickness to the front, as a share of that to the side. */
	flat?: number;
}

/** One cross-section of a loft: its middle, and its half widths to the side and to the front. */
export interface Ring {
	at: Vec;
	wide: number;
	deep: number;
	/** Leans the ring's plane; without it rings lie square to the loft's own axis. */
	frame?: Frame;
	/** Folds in cloth: how many, how deep (a share of the radius). */
	folds?: number;
	fold?: number;
}

const emptyNet = (rows: number, columns: number): Net => ({
	rows,
	columns,
	values: new Float64Array(6 * rows * columns),
});

export function netOfRows(points: readonly (readonly Vec[])[], normals?: readonly (readonly Vec[])[]): Net {
	const net = emptyNet(points.length, points[0].length);
	for (let i = 0, k = 0; i < net.rows; i++)
		for (let j = 0; j < net.columns; j++, k += 6) {
			net.values.set(points[i][j], k);
			if (normals) net.values.set(normals[i][j], k + 3);
		}
	return net;
}

/** The points of a net (from 0), or the ways it faces (from 3). */
export const rowsOf = ({ rows, columns, values }: Net, from: 0 | 3): Vec[][] =>
	Array.from({ length: rows }, (_, i) =>
		Array.from({ length: columns }, (_, j): Vec => {
			const k = 6 * (i * columns + j) + from;
			return [values[k], values[k + 1], values[k + 2]];
		}),
	);

const circles: Float64Array[] = [];

/** Sine and cosine of each step round a circle. */
function circle(steps: number): Float64Array {
	circles[steps] ??= Float64Array.from({ length: 2 * steps }, (_, i) => {
		const a = ((i >> 1) / steps) * 2 * Math.PI;
		return i % 2 ? Math.cos(a) : Math.sin(a);
	});
	return circles[steps];
}

/** An egg whose half widths along the frame's axes are given. */
export function ballNet({ origin, x, y, z }: Frame, size: Vec): Net {
	const last = size[1] > 6 ? 10 : 7;
	const net = emptyNet(last + 1, size[0] > 6 ? 18 : 12);
	const { columns, values } = net;
	const round = circle(columns);
	for (let i = 0, k = 0; i <= last; i++) {
		const up = Math.cos((i / last) * Math.PI);
		const out = Math.sin((i / last) * Math.PI);
		for (let j = 0; j < columns; j++, k += 6) {
			const side = round[2 * j] * out;
			const ahead = round[2 * j + 1] * out;
			const px = side * size[0];
			const py = up * size[1];
			const pz = ahead * size[2];
			values[k] = origin[0] + x[0] * px + y[0] * py + z[0] * pz;
			values[k + 1] = origin[1] + x[1] * px + y[1] * py + z[1] * pz;
			values[k + 2] = origin[2] + x[2] * px + y[2] * py + z[2] * pz;
			const nx = side / size[0];
			const ny = up / size[1];
			const nz = ahead / size[2];
			face(
				values,
				k,
				x[0] * nx + y[0] * ny + z[0] * nz,
				x[1] * nx + y[1] * ny + z[1] * nz,
				x[2] * nx + y[2] * ny + z[2] * nz,
			);
		}
	}
	return net;
}

/** Has a net face some way at a point; `to` -1 turns that way round. */
function face(values: Float64Array, point: number, x: number, y: number, z: number, to = 1): void {
	const k = to / (Math.sqrt(x * x + y * y + z * z) || 1);
	values[point + 3] = x * k;
	values[point + 4] = y * k;
	values[point + 5] = z * k;
}

/** The rings of a round tube with domed ends. */
export function tube(path: readonly Joint[], front: Vec): Ring[] {
	const rings: Ring[] = [];
	const last = path.length - 1;
	path.forEach((p, i) => {
		const along = unit(sub(path[Math.min(last, i + 1)].at, path[Math.max(0, i - 1)].at));
		const flat = p.flat ?? 1;
		const ring = (at: Vec, r: number): void => {
			rings.push({ at, wide: r, deep: r * flat, frame: frameAlong(at, along, front) });
		};
		if (i === 0 && p.r > 0.3) {
			ring(sub(p.at, scale(along, p.r)), 0.01);
			ring(sub(p.at, scale(along, p.r * 0.7)), p.r * 0.7);
		}
		ring(p.at, Math.max(0.01, p.r));
		if (i === last && p.r > 0.3) {
			ring(add(p.at, scale(along, p.r * 0.7)), p.r * 0.7);
			ring(add(p.at, scale(along, p.r)), 0.01);
		}
	});
	return rings;
}

/** Skin stretched over rings. */
export function loftNet(rings: readonly Ring[], columns: number): Net {
	const net = emptyNet(rings.length, columns);
	const { values } = net;
	const round = circle(columns);
	rings.forEach(({ at, wide, deep, frame, folds = 0, fold = 0 }, i) => {
		const { x, z } =
			frame ??
			frameAlong(at, sub(rings[Math.min(rings.length - 1, i + 1)].at, rings[Math.max(0, i - 1)].at), [0, 0, 1]);
		for (let j = 0, k = 6 * i * columns; j < columns; j++, k += 6) {
			const far = fold ? 1 + fold * Math.cos((j / columns) * 2 * Math.PI * folds) : 1;
			const side = round[2 * j] * wide * far;
			const ahead = round[2 * j + 1] * deep * far;
			values[k] = at[0] + (x[0] * side + z[0] * ahead);
			values[k + 1] = at[1] + (x[1] * side + z[1] * ahead);
			values[k + 2] = at[2] + (x[2] * side + z[2] * ahead);
		}
	});
	const middles = rings.map((ring) => ring.at);
	faceNet(net, true, middles);
	return net;
}

/** Finds the ways a net faces from each point's neighbours; rings face away from their middles. */
export function faceNet({ rows, columns, values }: Net, ring: boolean, middles?: readonly Vec[]): void {
	for (let i = 0, k = 0; i < rows; i++) {
		const first = 6 * i * columns;
		const last = first + 6 * (columns - 1);
		const up = i > 0 ? -6 * columns : 0;
		const down = i + 1 < rows ? 6 * columns : 0;
		for (let j = 0; j < columns; j++, k += 6) {
			const left = k > first ? k - 6 : ring ? last : first;
			const right = k < last ? k + 6 : ring ? first : last;
			const ax = values[right] - values[left];
			const ay = values[right + 1] - values[left + 1];
			const az = values[right + 2] - values[left + 2];
			const dx = values[k + down] - values[k + up];
			const dy = values[k + down + 1] - values[k + up + 1];
			const dz = values[k + down + 2] - values[k + up + 2];
			const x = ay * dz - az * dy;
			const y = az * dx - ax * dz;
			const z = ax * dy - ay * dx;
			if (!middles) {
				face(values, k, x, y, z);
				continue;
			}
			const middle = middles[i];
			const ox = values[k] - middle[0];
			const oy = values[k + 1] - middle[1];
			const oz = values[k + 2] - middle[2];
			if (Math.sqrt(ox * ox + oy * oy + oz * oz) < 0.05 || Math.sqrt(x * x + y * y + z * z) < 1e-5) {
				// Where a ring has shrunk to a point, the surface faces along the rings.
				const along = sub(middle, middles[i === 0 ? 1 : i - 1]);
				face(values, k, along[0], along[1], along[2]);
			} else face(values, k, x, y, z, x * ox + y * oy + z * oz < 0 ? -1 : 1);
		}
	}
}
