// A large face: the sprite's head with eyes, brows and a mouth that have room to speak.

import type { Sculpture } from "../../drawing/solids";
import type { Bones } from "../../figures/people/pose";
import { Bench, round, type Spot } from "../drawing/bench";
import { p } from "../drawing/point";
import { ink } from "../drawing/stuffs";

/**
 * Builds the features of a face on the head's bench, from flat plates and thin lines laid at
 * rising depths. Eyes, brows and cheeks are made once for each side by mirroring x, then nose and
 * mouth follow in the middle. The fields here choose between ways of drawing; the iris colours
 * show only in open eyes.
 */
export interface Mien {
	eyes: "open" | "shut" | "smiling";
	mouth: "smile" | "speak" | "calm" | "laugh";
	/** Light, middle and dark of the iris. */
	iris: readonly [string, string, string];
	brow: string;
	lashes?: boolean;
	/** Degrees by which the inner ends of the brows rise. */
	worry?: number;
}

const lash = ink("#3a2430");
const white = ink("#fffaf2");

export function largeFace(s: Sculpture, b: Bones, { eyes, mouth, iris, brow, lashes = false, worry = 4 }: Mien): void {
	const face = new Bench(s, b.head.moved(0, 0, 0));
	const oval = (m: ReturnType<typeof ink>, at: Bench, rx: number, ry: number, x: number, y: number, z: number): void =>
		at.plate(m, round(rx, ry, x, y, 28), { z, high: 0.02, middle: [x, y] });
	for (const k of [-1, 1]) {
		const eye = face.place({ x: k * 5.9, y: -2.6, z: 12.2 });
		// Mirrors a line for the other eye and thins its two ends to 0.45 of the width. Depth 1.6
		// lies before the frontmost plate of the eye, at 1.1.
		const path = (spots: readonly Spot[], r: number, z = 1.6): [number, number, number, number][] =>
			spots.map(([x, y], i) => [x * k, y, i === 0 || i === spots.length - 1 ? r * 0.45 : r, z]);
		if (eyes === "open") {
			oval(white, eye, 2.9, 3.5, 0, 0, 0);
			// The shift by k turns both irises a little towards the nose. Each smaller oval lies
			// further forward, so the lightest tone ends up low in the eye.
			oval(ink(iris[2]), eye, 2.25, 3.15, k * -0.25, -0.1, 0.3);
			oval(ink(iris[1]), eye, 1.9, 2.2, k * -0.25, -0.85, 0.5);
			oval(ink(iris[0]), eye, 1.35, 1.1, k * -0.25, -1.75, 0.7);
			oval(lash, eye, 0.95, 1.4, k * -0.25, 0.1, 0.9);
			// Not multiplied by k: the glints sit on the same side in both eyes, as from one
			// light.
			oval(white, eye, 0.72, 0.85, -0.95, 1.35, 1.1);
			oval(white, eye, 0.36, 0.4, 0.75, -1.5, 1.1);
			eye.line(lash, path([p(-2.7, 1.9), p(-1.2, 3.35), p(1, 3.5), p(2.9, 2)], 0.5), {});
			if (lashes)
				for (const [x, y] of [p(2.6, 2.6), p(3.1, 1.7)])
					eye.line(
						lash,
						path(
							[
								[x, y],
								[x + 0.7, y + 0.5],
								[x + 1.4, y + 1.1],
							],
							0.28,
						),
						{},
					);
		} else {
			// Smiling lids arch, with ends at -0.7 and middle at 0.9; shut ones hang the other way
			// up.
			const bow = eyes === "smiling" ? 1 : -1;
			eye.line(lash, path([p(-2.8, -bow * 0.7), p(-1, bow * 0.9), p(1, bow * 0.9), p(2.9, -bow * 0.7)], 0.5), {});
			if (lashes)
				for (const [x, y] of [p(2.2, -0.4), p(2.9, -0.2)])
					eye.line(
						lash,
						path(
							[
								[x, y],
								[x + 0.6, y - 0.3],
								[x + 1.2, y - 0.6],
							],
							0.26,
						),
						{},
					);
		}
		// With the usual worry of 4 the tilt is 0.24: inner ends rise to 3.64, outer ones sink to
		// 2.86, and the middle stays.
		const tilt = worry * 0.06;
		face.line(
			ink(brow),
			[p(k * 3, 3.4 + tilt, 0.25, 13.2), p(k * 5.6, 4.3, 0.62, 13), p(k * 8.9, 3.1 - tilt, 0.2, 11.6)],
			{},
		);
		oval(ink("#f4b392"), face, 2.1, 1.25, k * 8.4, -6.6, 10.9);
		oval(ink("#f2a486"), face, 1.3, 0.7, k * 8.4, -6.6, 11.2);
	}
	face.line(ink("#dd9a78"), [p(-0.3, -5.1, 0.16, 13.6), p(0.5, -5.5, 0.3, 13.6), p(-0.1, -5.8, 0.16, 13.6)], {});
	const lips = ink("#a8503f");
	if (mouth === "speak" || mouth === "laugh") {
		const wide = mouth === "laugh" ? 2.7 : 1.8;
		face.plate(
			ink("#8f3440"),
			[p(-wide, -7.7), p(0, -7.5), p(wide, -7.7), p(wide * 0.7, -9.3), p(0, -10), p(-wide * 0.7, -9.3)],
			{ z: 13, high: 0.02, middle: [0, -8.6] },
		);
		face.plate(ink("#e98a80"), round(wide * 0.55, 0.55, 0, -9.3), { z: 13.2, high: 0.02, middle: [0, -9.3] });
	} else {
		// A smile lifts the corners to -7.58 and lowers the middle to -8.51; a calm mouth spans
		// only -7.88 to -8.36.
		const up = mouth === "smile" ? 0.7 : 0.2;
		face.line(
			lips,
			[
				p(-2.1, -8 + up * 0.6, 0.16, 13),
				p(-0.8, -8.3 - up * 0.3, 0.34, 13.2),
				p(0.8, -8.3 - up * 0.3, 0.34, 13.2),
				p(2.1, -8 + up * 0.6, 0.16, 13),
			],
			{},
		);
	}
}
