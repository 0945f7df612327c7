// Where small things are made: the solids of the figures in a flat, scaled and turned space of their own.
// x runs right, y up, z towards us; one unit is one pixel of an icon when nothing is scaled.

import type { Material } from "../../drawing/materials";
import { type Look, Sculpture } from "../../drawing/solids";
import { cross, Frame, mix, sub, unit, type Vec } from "../../drawing/space";

export type Spot = readonly [x: number, y: number];

export interface Place {
	x?: number;
	y?: number;
	z?: number;
	/** Degrees clockwise in the picture. */
	turn?: number;
	/** Degrees by which the top tips towards us. */
	nod?: number;
	/** Degrees by which the front turns to the right. */
	swing?: number;
	size?: number;
}

let groups = 50000;

export class Bench {
	constructor(
		readonly sculpture = new Sculpture(),
		private readonly frame = new Frame(),
		private readonly size = 1,
	) {}

	/** A bench on this bench: things made there are moved, turned and scaled together. */
	place({ x = 0, y = 0, z = 0, turn = 0, nod = 0, swing = 0, size = 1 }: Place): Bench {
		const k = this.size;
		const moved = this.frame
			.moved(x * k, y * k, z * k)
			.turned(0, 0, turn)
			.turned(nod)
			.turned(0, swing);
		return new Bench(this.sculpture, moved, k * size);
	}

	private at(x: number, y: number, z = 0): Vec {
		return this.frame.at(x * this.size, y * this.size, z * this.size);
	}

	ball(
		m: Material,
		x: number,
		y: number,
		r: number,
		{ ry = r, rz = r, z = 0, ...look }: Look & { ry?: number; rz?: number; z?: number } = {},
	): void {
		const k = this.size;
		this.sculpture.ball(m, this.frame.moved(x * k, y * k, z * k), [r * k, ry * k, rz * k], look);
	}

	/** A round stroke through points of a given radius; `flat` below 1 makes it a leaf, a blade, a ribbon. */
	line(
		m: Material,
		path: readonly (readonly [x: number, y: number, r: number, z?: number])[],
		{ flat = 1, ...look }: Look & { flat?: number } = {},
	): void {
		const steps = path.map(([x, y, r, z = 0]) => ({ at: this.at(x, y, z), r: r * this.size, flat }));
		this.sculpture.limb(m, steps, look, this.frame.z);
	}

	/** A turned body around the upright axis, from its outline of heights and radii. */
	turned(
		m: Material,
		outline: readonly (readonly [y: number, r: number])[],
		look?: Look & { x?: number; deep?: number },
	): void {
		this.sculpture.loft(
			m,
			outline.map(([y, r]) => ({
				at: this.at(look?.x ?? 0, y),
				wide: Math.max(0.02, r) * this.size,
				deep: Math.max(0.02, r) * this.size * (look?.deep ?? 1),
				frame: this.frame,
			})),
			look,
			24,
		);
	}

	private push(m: Material, points: Vec[][], normals: Vec[][], ring: boolean, look: Look = {}): void {
		this.sculpture.solids.push({
			material: m,
			group: look.group ?? groups++,
			lift: look.lift ?? 0,
			points,
			normals,
			ring,
			closed: false,
		});
	}

	/** One flat face; it is lit as the side that we see. */
	face(m: Material, corners: readonly [Vec, Vec, Vec, Vec], look?: Look): void {
		const [a, b, c, d] = corners.map((p) => this.at(...p));
		const across = cross(sub(b, a), sub(d, a));
		const normal = unit(across[2] < 0 ? [-across[0], -across[1], -across[2]] : across);
		this.push(
			m,
			[
				[a, b],
				[d, c],
			],
			[
				[normal, normal],
				[normal, normal],
			],
			false,
			look,
		);
	}

	/** A box around its middle. */
	box(
		m: Material,
		wide: number,
		high: number,
		deep: number,
		look: Look & { x?: number; y?: number; z?: number; top?: Material } = {},
	): void {
		const { x = 0, y = 0, z = 0, top = m, group = groups++ } = look;
		const [w, h, d] = [wide / 2, high / 2, deep / 2];
		const p = (i: number, j: number, k: number): Vec => [x + i * w, y + j * h, z + k * d];
		for (const s of [-1, 1]) {
			this.face(m, [p(-1, 1, s), p(1, 1, s), p(1, -1, s), p(-1, -1, s)], { ...look, group });
			this.face(m, [p(s, 1, -1), p(s, 1, 1), p(s, -1, 1), p(s, -1, -1)], { ...look, group });
			this.face(s > 0 ? top : m, [p(-1, s, -1), p(1, s, -1), p(1, s, 1), p(-1, s, 1)], { ...look, group });
		}
	}

	/**
	 * A plate of any outline that is seen whole from its middle. Its rim slopes down over the share `bevel`
	 * of the way out; `cut` gives every edge a flat facet of its own, as on gems and stars.
	 */
	plate(
		m: Material,
		outline: readonly Spot[],
		{
			bevel = 0.35,
			high = 1,
			z = 0,
			cut = false,
			middle = [0, 0],
			slope = 1,
			...look
		}: Look & { bevel?: number; high?: number; z?: number; cut?: boolean; middle?: Spot; slope?: number } = {},
	): void {
		const n = outline.length;
		const rim: { spot: Vec; normal: Vec }[] = [];
		const clockwise =
			outline.reduce((sum, p, i) => {
				const q = outline[(i + 1) % n];
				return sum + (q[0] - p[0]) * (q[1] + p[1]);
			}, 0) > 0;
		const outward = (p: Spot, q: Spot): Vec => {
			const way: Vec = clockwise ? [p[1] - q[1], q[0] - p[0], 0] : [q[1] - p[1], p[0] - q[0], 0];
			const flat = unit(way);
			return unit([flat[0] * slope, flat[1] * slope, 0.75]);
		};
		outline.forEach((p, i) => {
			const before = outward(outline[(i + n - 1) % n], p);
			const after = outward(p, outline[(i + 1) % n]);
			const spot: Vec = [p[0], p[1], z];
			if (cut) rim.push({ spot, normal: before }, { spot, normal: after });
			else rim.push({ spot, normal: unit(mix(before, after, 0.5)) });
		});
		const centre: Vec = [middle[0], middle[1], z + high];
		const inner = rim.map(({ spot }): Vec => {
			const p = mix(spot, centre, bevel);
			return [p[0], p[1], z + high];
		});
		const way = (v: Vec): Vec => this.frame.way(...v);
		const up = way([0, 0, 1]);
		const rows = [rim.map((r) => r.spot), inner, ...(cut ? [inner] : []), rim.map(() => centre)];
		const ways = [
			rim.map((r) => way(r.normal)),
			rim.map((r) => (cut ? way(r.normal) : up)),
			...(cut ? [rim.map(() => up)] : []),
			rim.map(() => up),
		];
		this.push(
			m,
			rows.map((row) => row.map((p) => this.at(...p))),
			ways,
			true,
			look,
		);
	}
}

export const round = (rx: number, ry = rx, x = 0, y = 0, steps = 20): Spot[] =>
	Array.from({ length: steps }, (_, i) => {
		const a = (i / steps) * 2 * Math.PI;
		return [x + Math.sin(a) * rx, y + Math.cos(a) * ry];
	});

/** A star, or a polygon when both radii are equal. */
export const star = (points: number, outer: number, inner: number, turn = 0): Spot[] =>
	Array.from({ length: points * 2 }, (_, i) => {
		const a = ((i / (points * 2)) * 360 + turn) * (Math.PI / 180);
		const r = i % 2 ? inner : outer;
		return [Math.sin(a) * r, Math.cos(a) * r];
	});

export const polygon = (sides: number, r: number, turn = 0): Spot[] =>
	Array.from({ length: sides }, (_, i) => {
		const a = ((i / sides) * 360 + turn) * (Math.PI / 180);
		return [Math.sin(a) * r, Math.cos(a) * r];
	});
