// Streets, squares and beds as smooth strips a finger's breadth over the ground, dressed from the paving sheet.
import type { ModelMesh } from "../kit/shape";
import { BAND_LENGTH, type Band, bandPlaces } from "../paint/paving-sheet";
import { BEYOND } from "../places";
import type { Way } from "./builder";
import type { GroundPlan } from "./ground-plan";

const PLACES = bandPlaces();
/** What lies higher covers what lies lower: lanes run under streets, streets under squares. */
const LIFT: Record<Band, number> = {
	soil: 0.012,
	dirt: 0.016,
	cobble: 0.024,
	setts: 0.032,
	flags: 0.034,
	kerb: 0.04,
	boards: 0.046,
};

/** Cells between two cross-cuts of a strip. */
const STEP = 1.6;

interface Spot {
	x: number;
	y: number;
	u: number;
	v: number;
}

export class Paving {
	/** Ways that go on beyond the map's edge, from where they leave it. */
	readonly onwards: Way[] = [];

	constructor(
		private readonly width: number,
		private readonly height: number,
	) {}

	private readonly quads: { spots: readonly [Spot, Spot, Spot, Spot]; lift: number; level?: number }[] = [];

	/** A band along a way. Its ends run out to a point unless they lie under something else or at the map's edge. */
	strip(inside: Way, band: Band, tapered = true): void {
		const way = this.leadOut(inside);
		this.lay(way, band, tapered, 1, LIFT[band]);
		// Where ways meet, the trodden middle of one covers the grass along the other's edge.
		if (band === "dirt" || band === "cobble") this.lay(way, band, tapered, 0.76, LIFT[band] + 0.004);
	}

	/** A way that reaches the map's edge runs on into the country beyond. */
	private leadOut(way: Way): Way {
		const ends = [way.points[0], way.points[way.points.length - 1]] as const;
		const [before, after] = ends.map(([x, y]) => {
			const east = x <= 0 ? -1 : x >= this.width ? 1 : 0;
			const north = y <= 0 ? -1 : y >= this.height ? 1 : 0;
			if (!east && !north) return [];
			const far = [x + east * BEYOND, y + north * BEYOND] as const;
			this.onwards.push({ points: [[x, y], far], halfWidth: way.halfWidth });
			return [far];
		});
		return { ...way, points: [...before, ...way.points, ...after] };
	}

	/** Boards on posts, level over whatever lies below. */
	boardwalk(way: Way): void {
		this.lay(way, "boards", false, 1, LIFT.boards, 0);
	}

	private lay(way: Way, band: Band, tapered: boolean, share: number, lift: number, level?: number): void {
		const { from, to } = PLACES[band];
		const middle = (from + to) / 2;
		const [top, foot] = [middle - (middle - from) * share, middle + (to - middle) * share];
		const line = evenly(way.points, STEP);
		const last = line.length - 1;
		const total = last * STEP;
		// A ring has no ends.
		const closed = Math.hypot(line[0]![0] - line[last]![0], line[0]![1] - line[last]![1]) < 0.01;
		let before: readonly [Spot, Spot, Spot] | undefined;
		line.forEach(([x, y], k) => {
			const [ax, ay] = line[k ? k - 1 : closed ? last - 1 : 0]!;
			const [bx, by] = line[k < last ? k + 1 : closed ? 1 : last]!;
			const long = Math.hypot(bx - ax, by - ay) || 1;
			const end = Math.min(k * STEP, total - k * STEP);
			const half = way.halfWidth * share * (tapered && !closed ? Math.min(1, 0.35 + Math.sqrt(end / 5) * 0.65) : 1);
			const nx = (-(by - ay) / long) * half;
			const ny = ((bx - ax) / long) * half;
			const u = (k * STEP) / BAND_LENGTH;
			const now = [
				{ x: x + nx, y: y + ny, u, v: top },
				{ x, y, u, v: middle },
				{ x: x - nx, y: y - ny, u, v: foot },
			] as const;
			if (before) {
				this.quads.push({ spots: [before[0], now[0], now[1], before[1]], lift, level });
				this.quads.push({ spots: [before[1], now[1], now[2], before[2]], lift, level });
			}
			before = now;
		});
	}

	/** One ring of a round place; its band runs round the middle. */
	private ring(x: number, y: number, inner: number, outer: number, band: Band, squash: number, pieces: number): void {
		const { from, to } = PLACES[band];
		const turns = Math.max(1, Math.round((Math.PI * (inner + outer)) / BAND_LENGTH));
		const spot = (k: number, radius: number, v: number): Spot => {
			const a = (k / pieces) * Math.PI * 2;
			return { x: x + Math.sin(a) * radius, y: y + Math.cos(a) * radius * squash, u: (k / pieces) * turns, v };
		};
		for (let k = 0; k < pieces; k++)
			this.quads.push({
				spots: [spot(k, outer, from), spot(k + 1, outer, from), spot(k + 1, inner, to), spot(k, inner, to)],
				lift: LIFT[band],
			});
	}

	/** A round place from its middle outwards: each entry is a band and how wide it lies. */
	round(x: number, y: number, rings: readonly (readonly [Band, number])[], squash = 1): number {
		// All rings have as many pieces, or grass would show between them.
		const pieces = Math.round(24 + rings.reduce((sum, [, wide]) => sum + wide, 0) * 1.6);
		let radius = 0;
		for (const [band, wide] of rings) {
			this.ring(x, y, radius, radius + wide, band, squash, pieces);
			radius += wide;
		}
		return radius;
	}

	/** A straight-sided floor in rows of one band, with a kerb about it when wanted. */
	floor(x0: number, y0: number, x1: number, y1: number, band: Band, kerb = true): void {
		const { from, to, width } = PLACES[band];
		const rows = Math.max(1, Math.round((y1 - y0) / width));
		const tall = (y1 - y0) / rows;
		const columns = Math.max(1, Math.ceil((x1 - x0) / 12));
		for (let row = 0; row < rows; row++)
			for (let column = 0; column < columns; column++) {
				const a = x0 + ((x1 - x0) * column) / columns;
				const b = x0 + ((x1 - x0) * (column + 1)) / columns;
				const [low, high] = [y0 + row * tall, y0 + (row + 1) * tall];
				const shift = row * 0.37;
				this.quads.push({
					spots: [
						{ x: a, y: high, u: a / BAND_LENGTH + shift, v: from },
						{ x: b, y: high, u: b / BAND_LENGTH + shift, v: from },
						{ x: b, y: low, u: b / BAND_LENGTH + shift, v: to },
						{ x: a, y: low, u: a / BAND_LENGTH + shift, v: to },
					],
					lift: LIFT[band],
				});
			}
		if (!kerb) return;
		const half = 0.35;
		for (const points of [
			[
				[x0, y0],
				[x1, y0],
			],
			[
				[x1, y1],
				[x0, y1],
			],
			[
				[x0, y1],
				[x0, y0],
			],
			[
				[x1, y0],
				[x1, y1],
			],
		] as const)
			this.strip({ points, halfWidth: half }, "kerb", false);
	}

	mesh(plan: GroundPlan): ModelMesh {
		const positions: number[] = [];
		const uvs: number[] = [];
		for (const { spots, lift, level } of this.quads) {
			const middleX = (spots[0].x + spots[2].x) / 2;
			const middleY = (spots[0].y + spots[2].y) / 2;
			// Measured a little inwards: a floor that ends at a quay must not read the water's bed beyond it.
			const heights = spots.map(
				({ x, y }) => level ?? plan.heightAt(x + (middleX - x) * 0.02, y + (middleY - y) * 0.02),
			);
			// On stairs, and where a street meets a bridge's edge, the ground itself shows.
			if (plan.isStair(middleX, middleY)) continue;
			if (Math.max(...heights) - Math.min(...heights) > 0.8 || Math.min(...heights) < plan.waterLevel) continue;
			const [a, b, c] = spots;
			const clockwise = (b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x) < 0;
			for (const k of clockwise ? [0, 3, 2, 0, 2, 1] : [0, 1, 2, 0, 2, 3]) {
				const spot = spots[k] as Spot;
				positions.push(spot.x - plan.width / 2, (heights[k] as number) + lift, spot.y - plan.height / 2);
				uvs.push(spot.u, spot.v);
			}
		}
		return { positions: new Float32Array(positions), uvs: new Float32Array(uvs), triangles: positions.length / 9 };
	}
}

/** The same line with points at even steps, so that bands bend smoothly. */
function evenly(points: readonly (readonly [number, number])[], step: number): (readonly [number, number])[] {
	let long = 0;
	for (let k = 0; k + 1 < points.length; k++) {
		const [a, b] = [points[k], points[k + 1]] as [readonly [number, number], readonly [number, number]];
		long += Math.hypot(b[0] - a[0], b[1] - a[1]);
	}
	const count = Math.max(1, Math.round(long / step));
	const out: (readonly [number, number])[] = [];
	let at = 0;
	let behind = 0;
	for (let k = 0; k <= count; k++) {
		const want = (long * k) / count;
		for (;;) {
			const a = points[at] as readonly [number, number];
			const b = points[at + 1] as readonly [number, number];
			const piece = Math.hypot(b[0] - a[0], b[1] - a[1]);
			if (want > behind + piece + 1e-6 && at + 2 < points.length) {
				behind += piece;
				at++;
				continue;
			}
			const t = piece ? Math.min(1, (want - behind) / piece) : 0;
			out.push([a[0] + (b[0] - a[0]) * t, a[1] + (b[1] - a[1]) * t]);
			break;
		}
	}
	return out;
}
