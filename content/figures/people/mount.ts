// The rams that knights and crusaders ride.

import type { Material } from "../../drawing/materials";
import type { Sculpture } from "../../drawing/solids";
import { add, Frame, frameAlong, mix, scale, sub, type Vec } from "../../drawing/space";
import type { Bones, MountPose } from "./pose";

/**
 * `ram` asks for just wool, hide and horn, so a ram can be drawn without saddle cloth or reins.
 */
export interface Tack {
	wool: Material;
	hide: Material;
	horn: Material;
	cloth: Material;
	trim: Material;
}

/**
 * A sine that takes its phase in whole cycles: 0.25 gives 1, and 1 is back at 0.
 */
const wave = (t: number): number => Math.sin(t * 2 * Math.PI);

/** The rider's ram; it has run away from a fallen one. */
export function mount(s: Sculpture, b: Bones, m: Tack): void {
	if (!b.pose.mount) return;
	// The ram comes first because its body frame carries the blanket and its head frame fixes the
	// ends of the reins.
	const { body, head } = ram(s, b.pose.mount, m);
	blanket(s, body, m);
	for (const side of [-1, 1]) {
		const hand = side < 0 ? b.right.end.origin : b.left.end.origin;
		const bit = head.at(side * 3.6, -2.4, 5.4);
		// A rein is drawn when the hand is within 26 of the bit, so an arm flung wide drops it.
		// The middle point is lowered by 2 to let it sag.
		if (Math.hypot(...sub(hand, bit)) < 26)
			s.limb(m.trim, [
				{ at: bit, r: 0.7 },
				{ at: add(scale(add(bit, hand), 0.5), [side, -2, 0]), r: 0.7 },
				{ at: hand, r: 0.7 },
			]);
	}
}

export function ram(
	s: Sculpture,
	{ stride, rest, toss, ahead = 0 }: MountPose,
	m: Pick<Tack, "wool" | "hide" | "horn">,
): { body: Frame; head: Frame } {
	// An undefined stride means standing still, whereas 0 is a real phase of the walk; the tests
	// below therefore compare with undefined.
	const t = stride ?? 0;
	// Two bobs per stride: 1.2 up at t = 0 and 1.2 down at t = 0.25.
	const bob = stride === undefined ? 0 : 1.2 * Math.cos(t * 4 * Math.PI);
	const f = new Frame([0, 21 - 10.5 * rest + bob, ahead - 3]).turned(-1.4 * wave(t * 2));
	const wool = 700;
	s.limb(
		m.wool,
		[
			{ at: f.at(0, 0, -13), r: 8.6 },
			{ at: f.at(0, 0.5, 0), r: 8.8 },
			{ at: f.at(0, 1.4, 11), r: 9 },
		],
		{ group: wool },
	);
	// Tufts break up the outline of the fleece.
	for (const [x, y, z, r] of [
		[6, -4, 13, 4.2],
		[-6, -4, 13, 4.2],
		[0, 4.5, 17, 5],
		[7, -4, -14, 4.4],
		[-7, -4, -14, 4.4],
		[0, 3.6, -19, 4.6],
		[8, -3.6, 0, 4],
		[-8, -3.6, 0, 4],
	] as const)
		s.ball(m.wool, f.moved(x, y, z), [r, r * 0.9, r], { group: wool });
	s.ball(m.wool, f.moved(1.4 * wave(t), 1, -23.4), [2.8, 3.4, 3]);
	// The offsets pair diagonal legs: 0 with 0.05, and 0.5 with 0.55. The small lag keeps a pair
	// from moving in perfect step.
	for (const [x, z, offset] of [
		[-5.4, 11, 0],
		[5.4, 11, 0.5],
		[-5.4, -12, 0.55],
		[5.4, -12, 0.05],
	] as const) {
		const p = (t + offset) % 1;
		const swing: Vec = stride === undefined ? [0, 0, 0] : [0, Math.max(0, wave(p)) * 5, Math.cos(p * 2 * Math.PI) * 9];
		const hip = f.at(x, -4, z);
		// Hooves are placed from the ground and `ahead`, not from the body frame, so they do not
		// bob with it. Any nonzero `rest` selects the folded pose.
		const hoof: Vec = rest
			? [x * 1.5, 2.2, ahead + z + (z > 0 ? 6 : 5)]
			: [x, 2.2 + swing[1], ahead + z - 3 + swing[2]];
		// Hind knees are pushed back and front ones forward from the midpoint, so the legs bend in
		// opposite directions.
		const knee = add(mix(hip, hoof, 0.5), [0, 0, z < 0 ? -2.4 : 1.8]);
		s.limb(m.hide, [
			{ at: hip, r: 3.6 },
			{ at: knee, r: 2.6 },
			{ at: hoof, r: 2.2 },
		]);
		s.ball(m.horn, new Frame(add(hoof, [0, -0.4, 0.8])), [2.6, 2, 3]);
	}
	// Built on the body frame, so the head shares its bob and pitch. A larger `toss` takes away
	// from the downward 24 degrees.
	const h = f.moved(0, 11.5, 22).turned(24 - toss + 2.4 * wave(t * 2));
	s.limb(
		m.wool,
		[
			{ at: f.at(0, 4, 14), r: 7 },
			{ at: h.at(0, -1, -3), r: 6 },
		],
		{ group: wool },
	);
	s.limb(
		m.hide,
		[
			{ at: h.at(0, 0, 0), r: 5.2 },
			{ at: h.at(0, -2.6, 7.4), r: 3.7 },
		],
		{ group: 702 },
	);
	s.ball(m.wool, h.moved(0, 4.6, -1), [4.8, 3.4, 4.4], { group: wool });
	for (const side of [-1, 1]) {
		// Eight points trace a shrinking spiral of about 289 degrees. The radius falls from 6 to
		// 3.06 and the thickness from 2.5 to 0.82, while the horn moves outwards from 5 to 9.34.
		const curl = Array.from({ length: 8 }, (_, i) => {
			const a = 1.9 - i * 0.72;
			const r = 6 - i * 0.42;
			return {
				at: h.at(side * (5 + i * 0.62), 0.6 + Math.sin(a) * r, -2.4 - Math.cos(a) * r * 0.9),
				r: 2.5 - i * 0.24,
			};
		});
		s.limb(m.horn, curl, { group: 704 + side });
		s.ball(m.horn, h.moved(side * 4.5, 0.6, 3.6), [0.9, 1.3, 1.1], { lift: -0.7 });
	}
	return { body: f, head: h };
}

/** Saddle cloth over the back, with a hem. */
function blanket(s: Sculpture, f: Frame, m: Tack): void {
	// Makes a grid of 6 rows along the back with 13 points across. `reach` is the angle in radians
	// down either side, so above half of pi the cloth curls in under the widest part of the body.
	const cloth = (reach: number, lift: number, from: number, to: number): Vec[][] =>
		Array.from({ length: 6 }, (_, i) => {
			const z = from + ((to - from) * i) / 5;
			return Array.from({ length: 13 }, (_, j) => {
				const a = ((j / 12) * 2 - 1) * reach;
				return f.at(Math.sin(a) * (9.6 + lift), 0.6 + Math.cos(a) * (9.6 + lift), z);
			});
		});
	// The trim reaches 1.4 further at both ends and lower at the sides, and the cloth lies 0.6
	// above it, so the uncovered border becomes the hem.
	s.sheet(m.trim, cloth(1.95, 0, -11.4, 9.4), { group: 710 });
	s.sheet(m.cloth, cloth(1.72, 0.6, -10, 8), { group: 711 });
	const saddle = frameAlong(f.at(0, 10, -3), f.y, f.z);
	s.ball(m.hide, saddle, [5.4, 2.4, 8]);
}
