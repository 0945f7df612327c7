// The eight hair styles of each sex.

import { type Hairdresser, RIBBON } from "./hair";

/**
 * A style returns nothing: its whole result is the calls it makes on the hairdresser it is given.
 * That lets one style build on another by passing the same `h` along, as `laurelled` does with
 * `sideParted`.
 */
export type Style = (h: Hairdresser) => void;

export const tousled: Style = (h) => {
	h.cap();
	h.curtain(8, 4, { wide: 0.95 });
	h.fringe([5, 2.5, 4.5, 2, 5], 3.6, 1.5);
	// One `pair` call stands where mirrored locks would need two `lock` calls. The two loose locks
	// after it are deliberately uneven, with tips at x 8 and -9 and different heights, so they
	// have to be edited one by one.
	h.pair({ from: [92, 30], bend: [15.5, 4, 1], tip: [13.4, -6, 1.6], r: 3 });
	h.lock({ from: [165, 78], bend: [3, 18, -2], tip: [8, 19.5, -6], r: 3 });
	h.lock({ from: [-150, 74], bend: [-4, 17.5, -2], tip: [-9, 17, -7], r: 2.8 });
};

export const sweptBack: Style = (h) => {
	h.cap(1.08, 1.5);
	// Each row gives a sideways place `x` and a height `up`. The heights rise to 19 near the
	// middle and fall away to 13 and 12 at the ends, which arches the swept hair.
	for (const [x, up] of [
		[-9, 13],
		[-4, 17],
		[1.5, 19],
		[7, 17],
		[11, 12],
	] as const) {
		// The factors on `x` fan the locks out as they run back: for x = -9 the bend lies at
		// -10.35 and the tip at -13.5. Depth goes from 7 in front at the bend to -9 behind at the
		// tip, while the tip stays 1.5 above `up`.
		h.lock({ from: [x * 4.6, 50], bend: [x * 1.15, up * 1.06, 7], tip: [x * 1.5, up + 1.5, -9], r: 4.2 });
	}
	h.curtain(6, 4.2, { flick: 4, count: 6 });
	h.pair({ from: [70, 34], bend: [15, 8, 6], tip: [17, 3, -5], r: 3.2 });
	h.lock({ from: [-24, 58], bend: [-6, 13.5, 15.5], tip: [-8, 5, 14.5], r: 2 });
};

export const lowTail: Style = (h) => {
	h.cap(1.06);
	h.fringe([4, 5.5, 6, 3], 3.4, -2);
	h.pair({ from: [80, 30], bend: [15, 2, 6], tip: [12.6, -9, 7.5], r: 2.2 });
	h.curtain(6, 4, { wide: 0.8, count: 6 });
	h.tail([0, -8, -12.5], [0, -12, -19], [2, -33, -13], 3.6, 0.8);
};

export const shaggy: Style = (h) => {
	h.cap(1.08);
	h.curtain(18, 4.6, { wide: 0.98, flick: 2.2, loose: 0.35, gather: 0.7 });
	h.fringe([5.5, 3, 5.5, 3], 3.8, 2);
	h.pair({ from: [78, 34], bend: [16.4, 0, 5], tip: [12.6, -11, 6.6], r: 3.2, loose: 0.3 });
};

/**
 * Not exported, so other modules reach this style through `STYLES`.
 */
const curly: Style = (h) => {
	h.cap(1.1);
	// Each row is a ring of balls: its elevation in degrees, how many balls it holds and their
	// size. The top ring is tight and needs fewer.
	const rows: readonly (readonly [number, number, number])[] = [
		[70, 6, 4.6],
		[38, 10, 5],
		[8, 9, 5],
	];
	for (const [up, n, r] of rows) {
		for (let i = 0; i < n; i++) {
			// The remainder of `up` shifts each ring by part of a step so the balls do not start
			// in one column. For up = 70 the shift is 0.3 of 60 degrees, so the first ball is at
			// 18 degrees; for up = 38 it is 0.6 of 36, or 21.6 degrees.
			const a = ((i + (up % 3) * 0.3) / n) * 2 * Math.PI;
			const e = (up * Math.PI) / 180;
			const front = Math.cos(a);
			// Keeps the lowest ring off the face. `front` is 1 straight ahead and -1 behind, so of
			// the nine balls at up = 8, those at 24, 64, 304 and 344 degrees are dropped and five
			// remain round the sides and back.
			if (front > 0.35 && up < 20) continue;
			// Places the ball on a slightly flattened sphere. Balls that face well forward are
			// raised by 2, which lifts the curls above the brow.
			h.ball(
				[
					Math.sin(a) * Math.cos(e) * 14.4,
					2.4 + Math.sin(e) * 14 + (front > 0.5 ? 2 : 0),
					front * Math.cos(e) * 14 - 1.4,
				],
				[r, r * 0.92, r],
			);
		}
	}
	h.curtain(5, 4.4, { count: 6, blunt: true });
};

export const sideParted: Style = (h) => {
	h.cap(1.07, 1.1);
	h.curtain(7, 4.2, { wide: 0.84, blunt: true });
	// These three locks start within 8 of one another, but two tips run to negative x and the
	// third to 13. That split is the parting, so their starts should move together.
	h.lock({ from: [34, 62], bend: [4, 17.5, 13], tip: [-12, 5.5, 12], r: 4.2 });
	h.lock({ from: [30, 60], bend: [2, 15, 15.5], tip: [-6.5, 5.6, 15], r: 3.4 });
	h.lock({ from: [38, 60], bend: [11, 14, 12], tip: [13, 2, 8], r: 3.6 });
	h.pair({ from: [90, 26], bend: [15, 0, 2], tip: [13, -6.5, 3], r: 2.8 });
	h.lock({ from: [50, 76], bend: [6, 16.6, 2], tip: [13, 12, -2], r: 3.4 });
};

export const bob: Style = (h) => {
	h.cap(1.08);
	h.curtain(12, 4.6, { wide: 0.98, blunt: true });
	h.fringe([4, 3, 3, 3, 4], 3.5);
	h.pair({ from: [76, 34], bend: [16.4, 0, 6], tip: [12.6, -10.5, 8.4], r: 3.6 });
	h.bow([9.5, 14, 4], 3.8);
};

export const longStraight: Style = (h) => {
	h.cap(1.07);
	h.curtain(31, 4.6, { wide: 0.94, loose: 0.7, count: 9, gather: 0.42 });
	h.fringe([3.5, 3, 3, 3.5], 3.9);
	h.pair({ from: [74, 34], bend: [16, -3, 7.5], tip: [12.4, -13.5, 8.8], r: 2.6, loose: 0.3 });
};

export const twinTails: Style = (h) => {
	h.cap(1.06);
	h.curtain(4, 3.8, { count: 6, wide: 0.88 });
	h.fringe([4.5, 2.5, 5, 2.5, 4.5], 3.3, -0.8);
	h.pair({ from: [72, 30], bend: [14.8, 1, 7.5], tip: [12, -9.5, 9], r: 2 });
	// The two tails are mirror images written out by hand: the same numbers with x negated. A
	// change to one needs the same change in the other.
	h.tail([12, 9.5, -4], [27, 10, -7], [20, -20, -6], 4.6, 0.6);
	h.tail([-12, 9.5, -4], [-27, 10, -7], [-20, -20, -6], 4.6, 0.6);
};

export const highTail: Style = (h) => {
	h.cap(1.06);
	h.curtain(4, 3.8, { count: 6, wide: 0.86 });
	// All three front locks start on the negative side and end at x 10, 1 and -12, so the fringe
	// sweeps across the brow from one side.
	h.lock({ from: [-26, 64], bend: [-3, 15.5, 15.4], tip: [10, 3, 12.8], r: 3.8 });
	h.lock({ from: [-30, 62], bend: [-4, 14.5, 15.5], tip: [1, 3.6, 15.2], r: 3.4 });
	h.lock({ from: [-36, 62], bend: [-12, 13, 12], tip: [-12, 1, 10], r: 3.4 });
	h.pair({ from: [76, 30], bend: [15, 1, 6.5], tip: [12.2, -11, 8], r: 2.2 });
	h.tail([0, 15, -9], [3, 24, -24], [4, -16, -22], 5, 0.7);
};

export const buns: Style = (h) => {
	h.cap(1.06);
	h.curtain(5, 4, { count: 7, wide: 0.86 });
	h.fringe([3, 5, 6, 5, 3], 3.3);
	h.pair({ from: [72, 32], bend: [15, 1, 7], tip: [12.4, -11, 8.4], r: 2.2 });
	// `side` mirrors both balls. The ribbon ball is flat, 2 high against 4.6 wide, and lies lower
	// and nearer the middle than the bun, so it reads as a tie at the bun's foot.
	for (const side of [-1, 1]) {
		h.ball([side * 11, 14, -3.5], [5.8, 5.6, 5.8]);
		h.ball([side * 9, 11, -2.8], [4.6, 2, 4.6], RIBBON);
	}
};

export const wavy: Style = (h) => {
	h.cap(1.09);
	h.curtain(28, 5.2, { wide: 1.16, loose: 0.55, flick: 2.5, gather: 0.5 });
	h.curtain(17, 4.8, { wide: 1.14, loose: 0.4, count: 6, flick: 2, gather: 0.62 });
	h.lock({ from: [8, 66], bend: [10, 15, 14], tip: [12.6, 0.5, 10.5], r: 3.8 });
	h.lock({ from: [-4, 66], bend: [-9, 15, 14], tip: [-12.4, 0.5, 11], r: 3.8 });
	h.lock({ from: [2, 66], bend: [3, 14.5, 15.6], tip: [5.4, 5, 15], r: 2.9 });
	h.pair({ from: [76, 34], bend: [18, -4, 7], tip: [13, -13, 9], r: 3.1, loose: 0.3 });
	// Five ribbon balls on a circle of radius 2.4 around (-12.4, 9.5) form a flower. The step
	// 1.257 is a fifth of a full turn in radians, so the count and the step must change together.
	// They share one group.
	for (let i = 0; i < 5; i++)
		h.ball([-12.4 + Math.cos(i * 1.257) * 2.4, 9.5 + Math.sin(i * 1.257) * 2.4, 7.6], [1.9, 1.9, 1.5], RIBBON, {
			group: 90,
		});
	// The heart of the flower, set 1.2 further forward than the petals so that it is not buried
	// among them.
	h.ball([-12.8, 9.5, 8.8], [1.2, 1.2, 1.2], RIBBON, { lift: 0.5 });
};

export const braids: Style = (h) => {
	h.cap(1.06, 1.1);
	h.curtain(3, 4, { count: 6, wide: 0.9 });
	h.lock({ from: [4, 68], bend: [9, 15.5, 13.5], tip: [13, 2.5, 9], r: 4 });
	h.lock({ from: [-4, 68], bend: [-9, 15.5, 13.5], tip: [-13, 2.5, 9], r: 4 });
	// The outer two locks mirror each other; this thinner one ends off centre at x -2.4 and breaks
	// the symmetry.
	h.lock({ from: [0, 66], bend: [0, 14.5, 15.6], tip: [-2.4, 6, 15], r: 2.4 });
	h.braid([12.6, -6, 2], [10, -26, 8.5], 3.3, 0.4);
	h.braid([-12.6, -6, 2], [-10, -26, 8.5], 3.3, 0.4);
};

const sideBraid: Style = (h) => {
	h.cap(1.06);
	h.curtain(6, 4, { wide: 0.86, count: 6 });
	// The parting is built as in `sideParted`: neighbouring starts, with two tips sent across the
	// brow and the third down the near side.
	h.lock({ from: [26, 66], bend: [2, 16, 14.5], tip: [-11.5, 4, 12], r: 4.2 });
	h.lock({ from: [22, 64], bend: [0, 14.5, 15.5], tip: [-4.5, 4.4, 15.2], r: 3.4 });
	h.lock({ from: [34, 62], bend: [9, 14, 13], tip: [12.6, 1.5, 10], r: 3.6 });
	h.pair({ from: [88, 28], bend: [15, 1, 3], tip: [12.6, -8, 4], r: 2.8 });
	h.braid([13, -7, 1], [11, -27, 8.5], 3.9, 0.35);
};

/** Short and ragged, every lock a point. */
const spikes: Style = (h) => {
	h.cap(1.06, 1.2);
	h.curtain(8, 3.9, { wide: 1.02, flick: 4.4, count: 7 });
	h.fringe([2.5, 5, 2, 5.5], 3.5, 2.6);
	h.pair({ from: [86, 28], bend: [15.4, 2, 5], tip: [17, -6, 7], r: 2.8 });
	// Each entry holds a starting angle and the full position of the tip. The bend is derived from
	// the tip, so a spike can be changed here alone.
	for (const [round, tip] of [
		[60, [15, 17, 1]],
		[-60, [-15, 16, 1]],
		[150, [8, 20, -11]],
		[-150, [-8, 21, -10]],
		[10, [4, 23, 2]],
	] as const)
		h.lock({ from: [round, 62], bend: [tip[0] * 0.7, 16, tip[2] * 0.7], tip, r: 3.8 });
};

const mane: Style = (h) => {
	h.cap(1.1);
	h.curtain(25, 5.2, { wide: 1.2, loose: 0.45, flick: 4.5, gather: 0.6 });
	h.curtain(13, 4.8, { wide: 1.16, loose: 0.3, flick: 5.5, count: 6, gather: 0.8 });
	h.fringe([6, 3.5, 5.5, 3, 6], 3.5, -2);
	h.pair({ from: [80, 40], bend: [18, 3, 5], tip: [17.5, -11, 6], r: 3.6, loose: 0.3 });
	h.pair({ from: [130, 50], bend: [16, 10, -8], tip: [23, 1, -13], r: 4 });
	h.lock({ from: [20, 80], bend: [4, 19, 2], tip: [9, 19, -5], r: 3 });
};

/** A cloth over the crown of the head, tied behind. */
const bandana: Style = (h) => {
	h.cap(1.02);
	h.curtain(9, 4, { wide: 0.96, flick: 1.4 });
	// `x` spreads the locks across the brow, and `up` is used directly as the height of the tip.
	// The uneven values 1, 4, 1.5 and 3.5 keep the fringe ragged.
	for (const [x, up] of [
		[-8.5, 1],
		[-3.5, 4],
		[2, 1.5],
		[7.5, 3.5],
	] as const)
		h.lock({ from: [x * 4, 30], bend: [x * 1.1, 8, 15], tip: [x * 1.3 + 1, up, 13.8], r: 3 });
	h.pair({ from: [84, 20], bend: [15, 0, 4], tip: [13.6, -8, 5], r: 2.9 });
	h.kerchief();
	h.knot([0, 2, -17], 3, 12);
};

/** The same with long hair, tied in a bow above the brow. */
const kerchief: Style = (h) => {
	h.cap(1.02);
	h.curtain(17, 4.6, { wide: 1.02, flick: 2, gather: 0.8 });
	// The `x` values are symmetric, so the fringe is too. Tips drop with distance from the middle:
	// 2.4 high for x = 3 and 1.4 for x = 8.
	for (const x of [-8, -3, 3, 8])
		h.lock({ from: [x * 4, 30], bend: [x * 1.05, 8.6, 15], tip: [x * 1.4, 3 - Math.abs(x) * 0.2, 13.4], r: 3.1 });
	h.pair({ from: [80, 20], bend: [16, -2, 6], tip: [13, -12, 8], r: 3.2 });
	h.kerchief();
	h.bow([0, 14, 13.4], 4.4);
};

/** A braid laid round the head like a crown. */
const braidedCrown: Style = (h) => {
	h.cap(1.05, 1.1);
	h.curtain(8, 4, { count: 7, wide: 0.88 });
	h.fringe([4, 2.8, 3.4, 2.8, 4], 3.2, 1);
	h.pair({ from: [74, 30], bend: [15, 0, 7], tip: [12.6, -11, 8.4], r: 2.3 });
	h.wreath(10, 14, 3.1);
};

/** Neatly parted hair under a crown of laurel. */
const laurelled: Style = (h) => {
	// Draws the complete other style first, so any change to `sideParted` shows up here as well.
	sideParted(h);
	h.laurel(9, 16.6);
};

/** In the order of the names that the creation screen gives them. */
export const STYLES: Record<"m" | "f", readonly Style[]> = {
	m: [tousled, sweptBack, sideBraid, lowTail, shaggy, curly, bandana, laurelled],
	f: [bob, spikes, braids, highTail, mane, wavy, kerchief, braidedCrown],
};
