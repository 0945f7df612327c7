// Hair is a cap on the skull and locks that grow from it; a style is a list of locks. It is a sprite of its own,
// laid over the body, so it leaves out whatever lies behind shoulders, arms and face.

import { inks, type Material, material, ramp } from "../../drawing/materials";
import type { Look, Sculpture } from "../../drawing/solids";
import { add, type Frame, mix, scale, type Vec } from "../../drawing/space";
import { SKULL } from "./person";
import type { Bones } from "./pose";

export const HAIR = material("hair", "#b5713c", 0.1);
export const RIBBON = material("ribbon", "#d8524f");
/** Iris, light and dark. Eyes are part of the hair's sprite, so that they get their colour from its palette. */
export const EYES = inks("eyes", "#6f8fc4", "#34406e");
export const HAIR_MATERIALS: readonly Material[] = [HAIR, RIBBON, EYES];

/** The eight hair colours, as the creation screen names them, each with the ribbon and the eyes that suit it. */
export const HAIR_COLOURS: readonly (readonly Material[])[] = (
	[
		["#b5713c", "#d8524f", "#6f8fc4", "#34406e"],
		["#e8bd5a", "#4f7fc0", "#6fae7a", "#2c5a44"],
		["#a77bc0", "#5fb09a", "#d97a9a", "#6a2a4c"],
		["#7d4436", "#e8a040", "#c98a4a", "#5e3426"],
		["#5fa05a", "#e8a040", "#d9a441", "#6e4420"],
		["#5b82c2", "#f0d070", "#8f86d9", "#3b3472"],
		["#d9d3dc", "#7a5fa8", "#d9606a", "#6e2338"],
		["#c9524a", "#f0e2c4", "#5fae9a", "#24544e"],
	] as const
).map(([hair, ribbon, ...iris]) => [
	{ ...HAIR, tones: ramp(hair) },
	{ ...RIBBON, tones: ramp(ribbon) },
	inks("eyes", ...iris),
]);

/** A lock from the scalp through a bend to its tip, given from the middle of the skull: left, up, ahead. */
export interface Lock {
	/** Degrees round from the brow to the left ear, and up from the ears. */
	from: readonly [number, number];
	bend: Vec;
	tip: Vec;
	r: number;
	/** 0 stays with the head, 1 hangs free and swings. */
	loose?: number;
	blunt?: boolean;
	material?: Material;
}

const mirrored = (v: Vec): Vec => [-v[0], v[1], v[2]];

export class Hairdresser {
	private readonly h: Frame;
	/** The head's place, but upright: loose hair hangs by this. */
	private readonly hanging: Frame;

	constructor(
		private readonly s: Sculpture,
		private readonly b: Bones,
	) {
		this.h = b.head;
		const { trunk, head } = b.pose;
		this.hanging = b.ground.turned(-6, trunk[1] + head[1]).placed(b.head.origin);
	}

	private place(v: Vec, loose: number): Vec {
		const swing = scale(this.b.ground.way(...this.b.pose.wind), loose);
		const [x, y, z] = add(mix(this.h.at(...v), this.hanging.at(...v), loose), swing);
		return [x, Math.max(2, y), z];
	}

	/** Covers the skull; `out` is its thickness, `back` how far it leaves the brow free. */
	cap(out = 1.07, back = 1): void {
		this.s.ball(HAIR, this.h.moved(0, 1.9, -1.5 * back).turned(-14), [SKULL[0] * out, SKULL[1] * out, SKULL[2] * out]);
	}

	ball(at: Vec, size: Vec, m = HAIR, look?: Look): void {
		this.s.ball(m, this.h.moved(...at), size, look);
	}

	lock(l: Lock): void {
		const a = (l.from[0] * Math.PI) / 180;
		const e = (l.from[1] * Math.PI) / 180;
		const root = this.h.at(
			Math.sin(a) * Math.cos(e) * SKULL[0],
			1 + Math.sin(e) * SKULL[1],
			Math.cos(a) * Math.cos(e) * SKULL[2] - 1,
		);
		const loose = l.loose ?? 0.12;
		const bend = this.place(l.bend, loose * 0.5);
		const tip = this.place(l.tip, loose);
		const curve = (t: number): Vec => mix(mix(root, bend, t), mix(bend, tip, t), t);
		const widths = l.blunt ? [0.7, 0.95, 1, 1, 0.95, 0.8] : [0.75, 1, 1, 0.8, 0.45, 0.05];
		this.s.limb(
			l.material ?? HAIR,
			widths.map((w, i) => ({ at: curve(i / (widths.length - 1)), r: l.r * w, flat: 0.8 })),
			undefined,
			this.h.z,
		);
	}

	/** The same lock on both sides. */
	pair(l: Lock): void {
		this.lock(l);
		this.lock({ ...l, from: [-l.from[0], l.from[1]], bend: mirrored(l.bend), tip: mirrored(l.tip) });
	}

	/** Locks over the brow whose tips lie at the given heights, from right to left. */
	fringe(tips: readonly number[], r = 3.4, sweep = 0): void {
		const n = tips.length;
		tips.forEach((up, i) => {
			const u = n === 1 ? 0 : (i / (n - 1)) * 2 - 1;
			const x = u * 10;
			const z = Math.sqrt(Math.max(0, 1 - (x / 14.6) ** 2)) * 14.4;
			this.lock({ from: [u * 40, 64], bend: [x * 1.06 - sweep * 0.3, 12.5, z * 1.04], tip: [x + sweep, up, z], r });
		});
	}

	/**
	 * Hair down the back from ear to ear, `long` below the middle of the skull. `gather` below 1 draws its ends
	 * together behind the shoulders, so that long hair leaves the body in sight from the side.
	 */
	curtain(
		long: number,
		r = 4.2,
		o: { wide?: number; loose?: number; flick?: number; count?: number; blunt?: boolean; gather?: number } = {},
	): void {
		const { count: n = 7, wide = 1, flick = 0, gather = 1 } = o;
		const behind = (1 - gather) * 4;
		for (let i = 0; i < n; i++) {
			const u = (i / (n - 1)) * 2 - 1;
			const a = Math.PI - u * 1.75;
			const end = Math.PI - u * 1.75 * gather;
			const ragged = i % 2 ? 0 : 1.8;
			const hang = long * (1 - (1 - gather) * u ** 2);
			const x = Math.sin(a) * 13.6;
			const z = Math.cos(a) * 13;
			this.lock({
				from: [(a * 180) / Math.PI, 24],
				bend: [x * 1.14, -hang * 0.42, z * 1.16 - 1],
				tip: [Math.sin(end) * (13.6 * wide + flick), -long + ragged, Math.cos(end) * (13 * wide + flick) - 1 - behind],
				r,
				loose: o.loose ?? 0.2,
				blunt: o.blunt,
			});
		}
	}

	/** A tied tail with its band. */
	tail(root: Vec, bend: Vec, tip: Vec, r: number, loose = 0.5): void {
		const start = this.h.at(...root);
		const middle = this.place(bend, loose * 0.5);
		const end = this.place(tip, loose);
		const curve = (t: number): Vec => mix(mix(start, middle, t), mix(middle, end, t), t);
		const widths = [0.5, 0.85, 1, 1, 0.85, 0.55, 0.05];
		this.s.limb(
			HAIR,
			widths.map((w, i) => ({ at: curve(i / 6), r: r * w })),
		);
		this.s.limb(
			HAIR,
			widths.map((w, i) => ({ at: add(curve(i / 6), this.h.way(-r * 0.4, 0.3, 0.8)), r: r * w * 0.7 })),
		);
		this.s.ball(RIBBON, this.h.placed(curve(0.06)), [r * 0.72, r * 0.72, r * 0.72]);
	}

	braid(root: Vec, tip: Vec, r: number, loose = 0.5): void {
		const start = this.h.at(...root);
		const end = this.place(tip, loose);
		for (let i = 0; i < 6; i++) {
			const k = r * (1 - i * 0.05);
			this.s.ball(HAIR, this.hanging.placed(mix(start, end, i / 6)).turned(0, 0, i % 2 ? 24 : -24), [k, k * 0.9, k]);
		}
		this.s.ball(RIBBON, this.hanging.placed(mix(start, end, 0.98)), [r * 0.7, r * 0.6, r * 0.7]);
		this.s.ball(HAIR, this.hanging.placed(mix(start, end, 1.12)), [r * 0.7, r * 1.1, r * 0.7]);
	}

	/** A cloth over the crown of the head, down to the brow. */
	kerchief(): void {
		this.s.ball(RIBBON, this.h.moved(0, 4.6, -2.6).turned(-24), [16.4, 13.4, 16], { group: 84 });
	}

	/** The knot of a cloth and its two ends, which swing. */
	knot(at: Vec, size: number, long: number): void {
		this.s.ball(RIBBON, this.h.moved(...at), [size, size * 0.8, size * 0.8]);
		for (const side of [-1, 1]) {
			const end = this.place([at[0] + side * 5, at[1] - long, at[2] - 3], 0.7);
			const from = this.h.at(...at);
			this.s.limb(RIBBON, [
				{ at: from, r: size * 0.6 },
				{ at: mix(from, end, 0.6), r: size * 0.9, flat: 0.5 },
				{ at: end, r: size * 0.5, flat: 0.5 },
			]);
		}
	}

	/** Leaves round the head that meet at the brow. */
	laurel(up: number, r: number): void {
		const ring = this.h.turned(-9);
		for (const side of [-1, 1]) {
			for (let i = 0; i < 7; i++) {
				const degrees = side * (13 + i * 26);
				const a = (degrees * Math.PI) / 180;
				const at = ring.at(Math.sin(a) * r, up + (i % 2) * 1.4, Math.cos(a) * r - 0.9);
				this.s.ball(RIBBON, ring.placed(at).turned(0, degrees, side * 58), [1.7, 3.9, 1.3], {
					group: 85 + (i % 2),
					lift: 0.3,
				});
			}
		}
	}

	/** A braid laid round the head, with blossoms in it. */
	wreath(up: number, r: number, thick: number): void {
		const ring = this.h.turned(-9);
		const strands = 18;
		for (let i = 0; i < strands; i++) {
			const a = (i / strands) * 2 * Math.PI;
			const at = ring.at(Math.sin(a) * r, up, Math.cos(a) * r - 0.9);
			const turned = ring.placed(at).turned(0, (a * 180) / Math.PI, i % 2 ? 32 : -32);
			this.s.ball(HAIR, turned, [thick * 1.05, thick * 0.8, thick * 0.9], { group: 85 + (i % 2) });
			if (i % 3 === 0) this.s.ball(RIBBON, turned.moved(0, 0.6, thick * 0.7), [2, 1.9, 1.4], { group: 87, lift: 0.4 });
		}
	}

	bow(at: Vec, size: number): void {
		for (const side of [-1, 1]) {
			const wing = this.h
				.moved(...at)
				.turned(0, 0, side * 28)
				.moved(side * size * 0.9, 0, 0);
			this.s.ball(RIBBON, wing, [size, size * 0.72, size * 0.5]);
		}
		this.s.ball(RIBBON, this.h.moved(...at), [size * 0.42, size * 0.45, size * 0.6]);
	}
}
