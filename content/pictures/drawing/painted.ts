// The same solids as a soft painting: round where sprites have corners, tones that melt into each other,
// shadows with a gentle edge and a thin dark line. For pictures that are seen large.

import type { Colour, Material } from "../../drawing/materials";
import type { Solid } from "../../drawing/solids";
import { unit, type Vec } from "../../drawing/space";
import { Picture } from "./picture";
import { scan } from "./scan";

const FINE = 3;
/** The light at which tones change, and how softly they do. */
const STEPS = [0.955, 0.8, 0.52, 0.3] as const;
const SOFT = 0.075;

type Net = readonly (readonly Vec[])[];

function curve(a: Vec, b: Vec, c: Vec, d: Vec, t: number): Vec {
	const at = (i: 0 | 1 | 2): number => {
		const [m0, m1] = [(c[i] - a[i]) * 0.5, (d[i] - b[i]) * 0.5];
		const [t2, t3] = [t * t, t * t * t];
		return (2 * t3 - 3 * t2 + 1) * b[i] + (t3 - 2 * t2 + t) * m0 + (3 * t2 - 2 * t3) * c[i] + (t3 - t2) * m1;
	};
	return [at(0), at(1), at(2)];
}

/** Three rows for one, along a curve through the old ones. */
function finer(net: Net, ring: boolean): Vec[][] {
	const along = (row: readonly Vec[], closed: boolean): Vec[] => {
		const n = row.length;
		const at = (i: number): Vec => (closed ? row[(i + n) % n] : row[Math.min(n - 1, Math.max(0, i))]);
		const fine: Vec[] = [];
		for (let i = 0; i < (closed ? n : n - 1); i++)
			for (const t of [0, 1 / 3, 2 / 3]) fine.push(curve(at(i - 1), at(i), at(i + 1), at(i + 2), t));
		if (!closed) fine.push(row[n - 1]);
		return fine;
	};
	const rows = net.map((row) => along(row, ring));
	const columns = rows[0].map((_, j) =>
		along(
			rows.map((row) => row[j]),
			false,
		),
	);
	return columns[0].map((_, i) => columns.map((column) => column[i]));
}

const isInk = (m: Material): boolean => m.name === "ink";

function smooth(solid: Solid): Solid {
	if (solid.points.length * solid.points[0].length > 600) return solid;
	return {
		...solid,
		points: finer(solid.points, solid.ring),
		normals: finer(solid.normals, solid.ring).map((row) => row.map(unit)),
	};
}

const melt = (a: Colour, b: Colour, t: number): Colour => [
	a[0] + (b[0] - a[0]) * t,
	a[1] + (b[1] - a[1]) * t,
	a[2] + (b[2] - a[2]) * t,
];

function colourAt({ tones }: Material, light: number): Colour {
	let colour = tones[0];
	STEPS.forEach((step, i) => {
		const t = Math.min(1, Math.max(0, (step + SOFT - light) / (2 * SOFT)));
		if (t > 0) colour = melt(colour, tones[i + 1], t * t * (3 - 2 * t));
	});
	return colour;
}

export interface Canvas {
	width: number;
	height: number;
	/** Pixels per unit, and the pixel of the solids' origin. */
	scale: number;
	x: number;
	y: number;
	pitch?: number;
	yaw?: number;
	/** Thickness of the outline in pixels. */
	line?: number;
}

export function painted(solids: readonly Solid[], canvas: Canvas): Picture {
	const { width, height, scale, line = 2.2 } = canvas;
	const round = solids.map(smooth);
	const k = scale * FINE;
	const fine = scan(round, {
		width: width * FINE,
		height: height * FINE,
		scale: k,
		x: canvas.x * FINE,
		y: canvas.y * FINE,
		pitch: canvas.pitch,
		yaw: canvas.yaw,
	});
	const { owner, depth, light } = fine;
	const w = fine.width;
	const size = w * fine.height;
	const at = (from: number, dx: number, dy: number): number => {
		const to = from + dy * w + dx;
		const column = (from % w) + dx;
		return column < 0 || column >= w || to < 0 || to >= size ? -1 : to;
	};

	/** Near parts shade what lies down and right of them. */
	const shadow = (from: number): number => {
		let hidden = 0;
		for (let i = 0.5; i <= 6; i += 0.25) {
			const caster = at(from, -Math.round(i * 0.42 * k), -Math.round(i * 0.52 * k));
			if (caster < 0 || !owner[caster] || isInk(round[owner[caster] - 1].material)) continue;
			const gap = depth[caster] - depth[from] - i * 0.5;
			if (gap > 0.6) hidden += Math.min(1, gap / 2) / (1 + i * 0.25);
		}
		return Math.min(0.26, hidden * 0.035);
	};

	const reach = Math.max(1, Math.round((line * FINE) / 2));
	const ring: [number, number][] = [];
	for (let dy = -reach; dy <= reach; dy++)
		for (let dx = -reach; dx <= reach; dx++) if (dx * dx + dy * dy <= reach * reach && (dx || dy)) ring.push([dx, dy]);
	const colours = new Float32Array(size * 4);
	for (let from = 0; from < size; from++) {
		const solid = round[owner[from] - 1];
		let colour: Colour | undefined;
		if (solid) {
			colour = isInk(solid.material) ? solid.material.tones[2] : colourAt(solid.material, light[from] - shadow(from));
		}
		// A line runs where something nearer, or the figure itself, ends.
		let nearest: Solid | undefined;
		let near = solid ? depth[from] + 1.1 : -1e9;
		for (const [dx, dy] of ring) {
			const n = at(from, dx, dy);
			if (n < 0 || !owner[n] || depth[n] <= near) continue;
			const other = round[owner[n] - 1];
			if (solid?.group === other.group || isInk(other.material)) continue;
			near = depth[n];
			nearest = other;
		}
		if (nearest) colour = nearest.material.tones[solid?.material === nearest.material ? 4 : 5];
		if (colour) colours.set([colour[0], colour[1], colour[2], 1], from * 4);
	}

	const picture = new Picture(width, height);
	for (let y = 0; y < height; y++)
		for (let x = 0; x < width; x++) {
			const sum = [0, 0, 0, 0];
			for (let dy = 0; dy < FINE; dy++)
				for (let dx = 0; dx < FINE; dx++) {
					const i = ((y * FINE + dy) * w + x * FINE + dx) * 4;
					for (let c = 0; c < 4; c++) sum[c] += colours[i + c];
				}
			if (sum[3])
				picture.dot(
					x,
					y,
					[sum[0] / sum[3], sum[1] / sum[3], sum[2] / sum[3]],
					Math.round((sum[3] / (FINE * FINE)) * 255),
				);
		}
	return picture;
}
