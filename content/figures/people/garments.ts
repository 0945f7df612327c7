// Clothes as pieces: an outfit is a list of these on the same bones.

import type { Material } from "../../drawing/materials";
import type { Ring } from "../../drawing/nets";
import type { Look, Sculpture } from "../../drawing/solids";
import { add, frameAlong, mix, scale, sub, unit, type Vec } from "../../drawing/space";
import type { Bones, Limb } from "./pose";

const along = (limb: Limb, t: number): Vec =>
	t < 0.5 ? mix(limb.root, limb.joint, t * 2) : mix(limb.joint, limb.end.origin, t * 2 - 1);

export const arms = (b: Bones): readonly [Limb, Limb] => [b.right, b.left];
export const legs = (b: Bones): readonly [Limb, Limb] => [b.rightLeg, b.leftLeg];

/** Arm from the shoulder to the share `to` of its length. */
export function sleeve(
	s: Sculpture,
	limb: Limb,
	m: Material,
	to: number,
	r: readonly [number, number],
	look?: Look,
): void {
	const steps = [0, 0.25, 0.5, 0.75, 1].map((k) => k * to);
	s.limb(
		m,
		steps.map((t, i) => ({ at: along(limb, t), r: r[0] + ((r[1] - r[0]) * i) / 4 })),
		look,
	);
}

export function hand(s: Sculpture, limb: Limb, m: Material, r = 2.9): void {
	s.ball(m, limb.end.moved(0, 1, 0), [r, r * 1.08, r]);
}

export function cuff(
	s: Sculpture,
	limb: Limb,
	m: Material,
	from: number,
	to: number,
	r: readonly [number, number],
): void {
	const a = along(limb, from);
	const z = along(limb, to);
	const frame = frameAlong(a, sub(z, a), [0, 0, 1]);
	s.loft(
		m,
		[
			{ at: a, wide: r[0] * 0.8, deep: r[0] * 0.8, frame },
			{ at: a, wide: r[0], deep: r[0], frame },
			{ at: z, wide: r[1], deep: r[1], frame },
			{ at: z, wide: r[1] * 0.5, deep: r[1] * 0.5, frame },
		],
		undefined,
		12,
	);
}

export function trouser(
	s: Sculpture,
	limb: Limb,
	m: Material,
	to: number,
	r: readonly [number, number],
	look?: Look,
): void {
	sleeve(s, limb, m, to, r, look);
}

/** Boot with a shaft from the share `from` of the leg down, and a chunky foot. */
export function boot(s: Sculpture, limb: Limb, m: Material, from = 0.55, r = 3.5, sole = m): void {
	const f = limb.end;
	const group = s.solids.length + 5000;
	const top = along(limb, from);
	s.limb(
		m,
		[
			{ at: top, r: r * 0.95 },
			{ at: mix(top, f.origin, 0.5), r: r * 0.9 },
			{ at: f.at(0, 0.3, 0), r: r * 0.88 },
		],
		{ group },
	);
	s.ball(m, f.moved(0, -0.2, 2.6), [r * 0.98, 2.9, r * 1.55], { group });
	if (sole !== m) s.ball(sole, f.moved(0, -2, 2.6), [r * 1.02, 1.2, r * 1.6]);
}

/** Trunk from hips to neck: half widths at the hips, waist, chest and shoulders. */
export function trunk(
	s: Sculpture,
	b: Bones,
	m: Material,
	w: readonly [number, number, number, number],
	look?: Look,
): void {
	const p = b.pelvis;
	const c = b.chest;
	const waist = mix(p.at(0, 0, 0), c.at(0, 0, 0), 0.42);
	s.loft(
		m,
		[
			{ at: p.at(0, -3.5, 0), wide: w[0] * 0.8, deep: w[0] * 0.7, frame: p },
			{ at: p.at(0, 0, 0), wide: w[0], deep: w[0] * 0.82, frame: p },
			{ at: waist, wide: w[1], deep: w[1] * 0.82, frame: c },
			{ at: c.at(0, -5, 0.5), wide: w[2], deep: w[2] * 0.84, frame: c },
			{ at: c.at(0, -0.5, 0), wide: w[3], deep: w[3] * 0.72, frame: c },
			{ at: c.at(0, 2.4, 0), wide: w[3] * 0.62, deep: w[3] * 0.5, frame: c },
			{ at: c.at(0, 3, 0), wide: 0.1, deep: 0.1, frame: c },
		],
		look,
	);
}

/** A band round the trunk at `height` above the hips. */
export function belt(s: Sculpture, b: Bones, m: Material, height: number, r: number, thick = 1.4, look?: Look): void {
	const at = (h: number): Vec => mix(b.pelvis.at(0, 0, 0), b.chest.at(0, 0, 0), h / b.build.trunk);
	const ring = (h: number, k: number) => ({ at: at(h), wide: r * k, deep: r * 0.86 * k, frame: b.pelvis });
	s.loft(
		m,
		[ring(height - thick, 0.8), ring(height - thick, 1), ring(height + thick, 1), ring(height + thick, 0.8)],
		look,
	);
}

interface Skirt {
	top: number;
	/** Height of the hem above the ground. */
	hem: number;
	waist: number;
	wide: number;
	folds?: number;
	fold?: number;
}

/** Cross-sections of cloth from the waist to a hem that goes round both legs wherever they step. */
function skirtRings(b: Bones, o: Skirt): Ring[] {
	const top = mix(b.pelvis.at(0, 0, 0), b.chest.at(0, 0, 0), o.top / b.build.trunk);
	const share = Math.min(1, Math.max(0, 1 - (o.hem - 3) / (b.build.hip - 3)));
	const r = along(b.rightLeg, share);
	const l = along(b.leftLeg, share);
	const middle = mix(r, l, 0.5);
	const spread = sub(l, r);
	const g = b.ground;
	const wide =
		o.wide + Math.max(0, Math.abs(spread[0] * g.x[0] + spread[1] * g.x[1] + spread[2] * g.x[2]) / 2 - b.build.stance);
	const deep = o.wide * 0.86 + Math.abs(spread[0] * g.z[0] + spread[1] * g.z[1] + spread[2] * g.z[2]) * 0.42;
	const hem = add(middle, scale(add(b.hang, g.y), 6 * share));
	const steps = 5;
	return Array.from({ length: steps + 1 }, (_, i) => {
		const t = i / steps;
		const bell = t ** 0.8;
		return {
			at: mix(top, hem, t),
			wide: o.waist + (wide - o.waist) * bell,
			deep: o.waist * 0.84 + (deep - o.waist * 0.84) * bell,
			frame: i < 2 ? b.pelvis : g,
			folds: o.folds ?? 7,
			fold: (o.fold ?? 0.06) * t,
		};
	});
}

export function skirt(s: Sculpture, b: Bones, m: Material, o: Skirt, look?: Look): void {
	s.loft(m, skirtRings(b, o), look, 28);
}

/** The skirts of a coat, open in front by `open` degrees to either side at the hem. */
export function coat(s: Sculpture, b: Bones, m: Material, o: Skirt & { open: number }, look?: Look): void {
	const columns = 22;
	const rings = skirtRings(b, o);
	s.sheet(
		m,
		rings.map((ring, i) => {
			const gap = (o.open * (0.25 + (0.75 * i) / (rings.length - 1)) * Math.PI) / 180;
			return Array.from({ length: columns + 1 }, (_, j) => {
				const a = gap + ((2 * Math.PI - 2 * gap) * j) / columns;
				const k = 1 + (ring.fold ?? 0) * Math.cos(a * (ring.folds ?? 0));
				return add(ring.at, (ring.frame ?? b.ground).way(Math.sin(a) * ring.wide * k, 0, Math.cos(a) * ring.deep * k));
			});
		}),
		look,
	);
}

/** Cloth longer than its wearer is high trails behind on the floor. */
function onFloor(p: Vec, back: Vec): Vec {
	const under = 1 - p[1];
	return under > 0 ? [p[0] + back[0] * under * 0.5, 1, p[2] + back[2] * under * 0.5] : p;
}

export interface Cape {
	/** Half width at the shoulders and at the hem; length downwards. */
	top: number;
	bottom: number;
	long: number;
	/** Height of the shoulder line above the chest joint. */
	up?: number;
	folds?: number;
	/** Notches the hem: depth in pixels. */
	ragged?: number;
}

/** Cloth hung from the shoulders down the back, blown about by the pose's wind. */
export function cape(s: Sculpture, b: Bones, m: Material, o: Cape, look?: Look): void {
	const rows = 7;
	const columns = 13;
	const c = b.chest;
	const down = unit(add(b.hang, scale(c.y, -0.35)));
	const back = c.way(0, 0, -1);
	const grid: Vec[][] = [];
	for (let i = 0; i <= rows; i++) {
		const t = i / rows;
		const row: Vec[] = [];
		for (let j = 0; j < columns; j++) {
			const u = (j / (columns - 1)) * 2 - 1;
			const half = o.top + (o.bottom - o.top) * t ** 0.8;
			const wrap = Math.cos((u * Math.PI) / 2);
			const fold = Math.cos(u * Math.PI * (o.folds ?? 3)) * 1.3 * t;
			const long = o.long * t + (o.ragged ?? 0) * t * Math.abs(Math.sin(u * Math.PI * 2.5));
			const start = c.at(u * half, (o.up ?? 1.5) - (1 - wrap) * 1.5, -(1.5 + 5 * wrap * (0.7 + 0.3 * t)));
			row.push(onFloor(add(add(start, scale(down, long)), scale(back, fold + 3.5 * t)), back));
		}
		grid.push(row);
	}
	s.sheet(m, grid, look);
}

/** A domed plate on the shoulder. */
export function pauldron(s: Sculpture, b: Bones, side: 1 | -1, m: Material, size: number, look?: Look): void {
	const arm = side < 0 ? b.right : b.left;
	const plate = b.chest.turned(0, 0, side * 18).placed(add(arm.root, b.chest.way(side * 1.2, 0.8, 0)));
	s.ball(m, plate, [size, size * 0.78, size], look);
}

/** A short cloak that lies round the shoulders and hides where the arms begin. */
export function mantle(
	s: Sculpture,
	b: Bones,
	m: Material,
	wide: number,
	long: number,
	o: { fold?: number; folds?: number } = {},
	look?: Look,
): void {
	const c = b.chest;
	const ring = (up: number, r: number, k = 0) => ({
		at: c.at(0, up, 0),
		wide: r,
		deep: r * 0.74,
		frame: c,
		folds: o.folds ?? 6,
		fold: (o.fold ?? 0.05) * k,
	});
	s.loft(
		m,
		[
			ring(3.6, 3),
			ring(2.6, wide * 0.62),
			ring(0.4, wide * 0.9),
			ring(-long * 0.5, wide * 1.02, 0.5),
			ring(-long, wide * 1.1, 1),
		],
		look,
		28,
	);
}

/** A stiff collar that stands up round the neck, lower in front. */
export function collar(s: Sculpture, b: Bones, m: Material, wide: number, high: number, look?: Look): void {
	const grid: Vec[][] = [];
	for (let i = 0; i <= 3; i++) {
		const t = i / 3;
		const row: Vec[] = [];
		for (let j = 0; j <= 14; j++) {
			const a = (-150 + (300 * j) / 14) * (Math.PI / 180);
			const behind = (1 + Math.cos(a)) / 2;
			const r = 4.6 + (wide - 4.6) * t;
			row.push(b.chest.at(Math.sin(a) * r, 1.2 + high * t * (0.3 + 0.7 * behind), -Math.cos(a) * r * 0.85));
		}
		grid.push(row);
	}
	s.sheet(m, grid, look);
}

/** Cloth hanging down in front (1) or behind (-1): tabards, aprons, stoles, sashes. */
export function panel(
	s: Sculpture,
	b: Bones,
	m: Material,
	o: { side?: 1 | -1; top: number; hem: number; half: number; flare?: number; out: number; x?: number },
	look?: Look,
): void {
	const side = o.side ?? 1;
	const g = b.ground;
	const ahead = (p: Vec): number => {
		const d = sub(p, g.origin);
		return side * (d[0] * g.z[0] + d[1] * g.z[1] + d[2] * g.z[2]);
	};
	const grid: Vec[][] = [];
	const rows = 6;
	for (let i = 0; i <= rows; i++) {
		const t = i / rows;
		const height = b.build.hip + o.top + (o.hem - b.build.hip - o.top) * t;
		const share = Math.max(0, 1 - (height - 3) / (b.build.hip - 3));
		const body = mix(b.pelvis.origin, b.chest.origin, Math.max(0, (height - b.build.hip) / b.build.trunk));
		const front =
			share > 0
				? Math.max(ahead(along(b.rightLeg, share)), ahead(along(b.leftLeg, share)), ahead(b.pelvis.origin))
				: ahead(body);
		const middle = share > 0 ? mix(along(b.rightLeg, share), along(b.leftLeg, share), 0.5) : body;
		const base = add(middle, scale(g.z, side * (front - ahead(middle) + o.out)));
		const half = o.half + (o.flare ?? 0) * t;
		grid.push(
			[-1, -0.5, 0, 0.5, 1].map((u) =>
				add(base, g.way(u * half + (o.x ?? 0), 0, -side * Math.abs(u) ** 2 * half * 0.35)),
			),
		);
	}
	s.sheet(m, grid, look);
}

/** A strap from one shoulder across the chest to the other hip. */
export function strap(s: Sculpture, b: Bones, m: Material, from: 1 | -1, r: number, thick = 1.1): void {
	const c = b.chest;
	const p = b.pelvis;
	for (const side of [1, -1]) {
		const top = c.at(from * r * 0.62, 1.4, 0);
		const bottom = p.at(-from * r * 0.8, 2.5, 0);
		const middle = add(mix(top, bottom, 0.5), c.way(0, 0, side * r * 0.98));
		s.limb(m, [
			{ at: top, r: thick },
			{ at: add(mix(top, middle, 0.55), c.way(0, 0, side * r * 0.34)), r: thick },
			{ at: middle, r: thick },
			{ at: add(mix(middle, bottom, 0.5), c.way(0, 0, side * r * 0.3)), r: thick },
			{ at: bottom, r: thick },
		]);
	}
}

/** Two tails of cloth that blow behind, from a knot at `at` seen from `frame`. */
export function streamers(
	s: Sculpture,
	b: Bones,
	m: Material,
	knot: Vec,
	tails: readonly (readonly [spread: number, long: number])[],
	r = 2.4,
): void {
	const flow = b.pose.wind;
	for (const [x, long] of tails) {
		const start = add(knot, b.chest.way(x * 0.5, 0, 0));
		const drift: Vec = b.chest.way(x * 1.1 + flow[0], 0, -6 + flow[2] * 1.5);
		const down: Vec = [0, -long * 0.5 + flow[1] + Math.min(7, -flow[2]), 0];
		s.limb(m, [
			{ at: start, r: r * 0.75, flat: 0.6 },
			{ at: add(start, add(scale(drift, 0.75), scale(down, 0.35))), r, flat: 0.6 },
			{ at: add(start, add(scale(drift, 1.5), down)), r: r * 1.2, flat: 0.5 },
		]);
	}
}

/** Big beads on a string round the neck. */
export function beads(s: Sculpture, b: Bones, m: Material, wide: number, count = 11, r = 1.7): void {
	for (let i = 0; i < count; i++) {
		const a = ((i + 0.5) / count) * 2 * Math.PI;
		const front = Math.cos(a);
		const at = b.chest.moved(Math.sin(a) * wide, 1 - Math.max(0, front) * 5.5, front * wide * 0.86 + 0.6);
		s.ball(m, at, [r, r, r]);
	}
}

/** A thick ruff of fur or feathers on the shoulders. */
export function ruff(s: Sculpture, b: Bones, m: Material, wide: number, r: number, count = 9, up = 1.4): void {
	for (let i = 0; i < count; i++) {
		const a = (i / count) * 2 * Math.PI;
		const k = i % 2 ? 1 : 0.86;
		s.ball(m, b.chest.moved(Math.sin(a) * wide, up, Math.cos(a) * wide * 0.74), [r * k, r * 0.8, r * k], {
			group: 4200,
		});
	}
}
