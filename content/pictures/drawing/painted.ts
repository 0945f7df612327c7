// The same solids as a soft painting: round where sprites have corners, tones that melt into each other,
// shadows with a gentle edge and a thin dark line. For pictures that are seen large.

import type { Material } from "../../drawing/materials";
import type { Solid } from "../../drawing/solids";
import { unit, type Vec } from "../../drawing/space";
import { Picture } from "./picture";
import { scan } from "./scan";

const FINE = 3;
/** The light at which tones change, and how softly they do. */
const STEPS = [0.955, 0.8, 0.52, 0.3] as const;
const SOFT = 0.075;
/** Farther away than anything. */
const NOTHING = -1e9;

type Net = readonly (readonly Vec[])[];

const THIRDS = [0, 1 / 3, 2 / 3].map((t) => {
	const [t2, t3] = [t * t, t * t * t];
	return [2 * t3 - 3 * t2 + 1, t3 - 2 * t2 + t, 3 * t2 - 2 * t3, t3 - t2] as const;
});

/** Three rows for one, along a curve through the old ones. */
function finer(net: Net, ring: boolean): Vec[][] {
	const along = (row: readonly Vec[], closed: boolean): Vec[] => {
		const n = row.length;
		const at = (i: number): Vec => (closed ? row[(i + n) % n] : row[Math.min(n - 1, Math.max(0, i))]);
		const fine: Vec[] = [];
		for (let i = 0; i < (closed ? n : n - 1); i++) {
			const [a, b, c, d] = [at(i - 1), at(i), at(i + 1), at(i + 2)];
			for (const [k, m, n, l] of THIRDS)
				fine.push([
					k * b[0] + m * (c[0] - a[0]) * 0.5 + n * c[0] + l * (d[0] - b[0]) * 0.5,
					k * b[1] + m * (c[1] - a[1]) * 0.5 + n * c[1] + l * (d[1] - b[1]) * 0.5,
					k * b[2] + m * (c[2] - a[2]) * 0.5 + n * c[2] + l * (d[2] - b[2]) * 0.5,
				]);
		}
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

/** Writes down the colour that a material has in some light. */
function tint(colour: number[], { tones }: Material, light: number): void {
	let [red, green, blue] = tones[0];
	for (let i = 0; i < STEPS.length; i++) {
		const t = Math.min(1, Math.max(0, (STEPS[i] + SOFT - light) / (2 * SOFT)));
		if (t <= 0) continue;
		const share = t * t * (3 - 2 * t);
		const next = tones[i + 1];
		red += (next[0] - red) * share;
		green += (next[1] - green) * share;
		blue += (next[2] - blue) * share;
	}
	colour[0] = red;
	colour[1] = green;
	colour[2] = blue;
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

/** Steps up and left from a place, towards what may shade it: how far away that is, and how much nearer to us it must be. */
function shadeSteps(scale: number, row: number): { away: number; high: number; weight: number }[] {
	const steps = [];
	for (let i = 0.5; i <= 6; i += 0.25) {
		const away = Math.round(i * 0.42 * scale) + Math.round(i * 0.52 * scale) * row;
		steps.push({ away, high: i * 0.5, weight: 1 + i * 0.25 });
	}
	return steps;
}

export function painted(solids: readonly Solid[], canvas: Canvas): Picture {
	const { width, height, scale, line = 2.2 } = canvas;
	const round = solids.map(smooth);
	const k = scale * FINE;
	const { owner, depth, light, ...fine } = scan(round, {
		width: width * FINE,
		height: height * FINE,
		scale: k,
		x: canvas.x * FINE,
		y: canvas.y * FINE,
		pitch: canvas.pitch,
		yaw: canvas.yaw,
	});
	const reach = Math.max(1, Math.round((line * FINE) / 2));

	// How near all that stands out is: ink lies flat on what is below it. With nothing round it, no edge is to be minded.
	const rim = Math.max(reach, Math.round(6 * 0.52 * k));
	const across = fine.width + 2 * rim;
	const near = new Float32Array(across * (fine.height + 2 * rim)).fill(NOTHING);
	const flat = round.map(({ material }) => isInk(material));
	const { left, right, top, bottom } = fine;
	for (let y = top; y <= bottom; y++)
		for (let x = left; x <= right; x++) {
			const at = y * fine.width + x;
			if (owner[at] && !flat[owner[at] - 1]) near[(y + rim) * across + x + rim] = depth[at];
		}

	const steps = shadeSteps(k, across);
	/** Near parts shade what lies down and right of them. */
	const shadow = (to: number, level: number): number => {
		let hidden = 0;
		for (let i = 0; i < steps.length; i++) {
			const { away, high, weight } = steps[i];
			const gap = near[to - away] - level - high;
			if (gap > 0.6) hidden += Math.min(1, gap / 2) / weight;
		}
		return Math.min(0.26, hidden * 0.035);
	};

	const ring: number[] = [];
	for (let dy = -reach; dy <= reach; dy++)
		for (let dx = -reach; dx <= reach; dx++)
			if (dx * dx + dy * dy <= reach * reach && (dx || dy)) ring.push(dy * across + dx);
	/** A line runs where something nearer, or the figure itself, ends: this is what it belongs to. */
	const lineAt = (to: number, level: number, solid: Solid | undefined): Solid | undefined => {
		let nearest: Solid | undefined;
		let highest = level;
		for (let i = 0; i < ring.length; i++) {
			const there = near[to + ring[i]];
			if (there <= highest) continue;
			const beside = to + ring[i] - rim * across - rim;
			const other = round[owner[Math.floor(beside / across) * fine.width + (beside % across)] - 1];
			if (solid?.group === other.group) continue;
			highest = there;
			nearest = other;
		}
		return nearest;
	};

	const picture = new Picture(width, height);
	const colour = [0, 0, 0];
	const pixel = (sample: number): number => Math.floor(sample / FINE);
	for (let y = Math.max(0, pixel(top - reach)); y <= Math.min(height - 1, pixel(bottom + reach)); y++)
		for (let x = Math.max(0, pixel(left - reach)); x <= Math.min(width - 1, pixel(right + reach)); x++) {
			let [red, green, blue, filled] = [0, 0, 0, 0];
			for (let sy = y * FINE; sy < y * FINE + FINE; sy++)
				for (let sx = x * FINE; sx < x * FINE + FINE; sx++) {
					const at = sy * fine.width + sx;
					const to = (sy + rim) * across + sx + rim;
					const solid = owner[at] ? round[owner[at] - 1] : undefined;
					const outlined = lineAt(to, solid ? depth[at] + 1.1 : NOTHING, solid);
					if (outlined) {
						const { tones } = outlined.material;
						[colour[0], colour[1], colour[2]] = tones[solid?.material === outlined.material ? 4 : 5];
					} else if (!solid) continue;
					else if (flat[owner[at] - 1]) [colour[0], colour[1], colour[2]] = solid.material.tones[2];
					else tint(colour, solid.material, light[at] - shadow(to, depth[at]));
					red += Math.fround(colour[0]);
					green += Math.fround(colour[1]);
					blue += Math.fround(colour[2]);
					filled++;
				}
			if (filled)
				picture.dot(x, y, [red / filled, green / filled, blue / filled], Math.round((filled / FINE ** 2) * 255));
		}
	return picture;
}
