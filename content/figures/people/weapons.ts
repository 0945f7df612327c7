// Weapons are sprites of their own, drawn over body and hair; the hand that holds them hides their grip.

import { type Material, material } from "../../drawing/materials";
import type { Sculpture } from "../../drawing/solids";
import { add, cross, type Frame, frameAlong, mix, sub, unit, type Vec } from "../../drawing/space";
import type { Bones } from "./pose";

const steel = material("blade", "#c3cfdc", 1);
const brass = material("brass", "#d9a441", 0.8);
const wood = material("wood", "#9a6a3c", 0.1);
const gem = material("gem", "#58cfc0", 1);
const red = material("leather", "#a8434f", 0.2);
const paper = material("paper", "#f3e6cf");
/**
 * A figure that carries a weapon in its own sprite, like the skeleton, has to add this list to its
 * palette.
 */
export const WEAPON_MATERIALS: readonly Material[] = [steel, brass, wood, gem, red, paper];

/**
 * Takes the whole set of bones, for weapons such as the bow and whip that depend on the pose as
 * well as on one hand.
 */
export type Weapon = (s: Sculpture, b: Bones) => void;
/** A weapon for one hand, seen from its grip: y runs along it. */
type Held = (s: Sculpture, f: Frame) => void;

const rod = (s: Sculpture, m: Material, f: Frame, from: number, to: number, r: number): void =>
	s.limb(m, [
		{ at: f.at(0, from, 0), r },
		{ at: f.at(0, to, 0), r },
	]);

/**
 * A flat blade along y that keeps its width for the first half and then narrows to a point. The
 * sword, from 3.5 to 27 at width 2.3, has rings at 3.5, 15.25, 23.32 and 27. The length must be
 * more than 3.2 times the width, or the third ring would fall behind the second.
 */
function blade(s: Sculpture, f: Frame, from: number, to: number, wide: number): void {
	const steps = [from, from + (to - from) * 0.5, to - wide * 1.6, to];
	const widths = [wide, wide, wide * 0.85, 0.1];
	s.loft(
		steel,
		steps.map((y, i) => ({ at: f.at(0, y, 0), wide: widths[i], deep: widths[i] * 0.45, frame: f })),
		undefined,
		10,
	);
}

/**
 * The crossbar sits at height 3 whatever the weapon, so grips end just under it and blades start
 * at or just above it.
 */
function hilt(s: Sculpture, f: Frame, half: number, r: number): void {
	s.limb(brass, [
		{ at: f.at(-half, 3, 0), r },
		{ at: f.at(half, 3, 0), r },
	]);
}

const sword: Held = (s, f) => {
	// The hand is at height 0, so the grip runs to both sides of it, with the pommel beyond the
	// lower end.
	rod(s, wood, f, -3.5, 2, 1.1);
	s.ball(brass, f.moved(0, -4.4, 0), [1.5, 1.5, 1.5]);
	hilt(s, f, 4.2, 1.2);
	blade(s, f, 3.5, 27, 2.3);
};

const greatsword: Held = (s, f) => {
	rod(s, red, f, -6, 2.4, 1.3);
	s.ball(gem, f.moved(0, -7, 0), [1.9, 1.9, 1.9]);
	hilt(s, f, 5.6, 1.5);
	blade(s, f, 3.6, 36, 3.4);
};

const dagger: Held = (s, f) => {
	rod(s, wood, f, -2.5, 2, 1.1);
	hilt(s, f, 2.6, 1);
	blade(s, f, 3, 14.5, 1.8);
};

const spear: Held = (s, f) => {
	rod(s, wood, f, -19, 25, 1.2);
	// Covers the joint between the shaft, which ends at 25, and the blade, which starts there.
	s.ball(red, f.moved(0, 24, 0), [2.2, 2.6, 2.2]);
	blade(s, f, 25, 37, 2.7);
};

const staff =
	(size: number): Held =>
	(s, f) => {
		// Only the shaft and gem grow with `size`; the brass fork keeps its measures and just
		// moves up. At 1.25 the shaft ends at 21.25 and the gem sits at 25.75 with radius about
		// 3.6.
		rod(s, wood, f, -13 * size, 17 * size, 1.25);
		s.limb(brass, [
			{ at: f.at(-3.4, 17 * size + 6, 0), r: 1 },
			{ at: f.at(-3.6, 17 * size + 1.5, 0), r: 1.3 },
			{ at: f.at(0, 17 * size - 1, 0), r: 1.5 },
			{ at: f.at(3.6, 17 * size + 1.5, 0), r: 1.3 },
			{ at: f.at(3.4, 17 * size + 6, 0), r: 1 },
		]);
		s.ball(gem, f.moved(0, 17 * size + 4.5, 0), [2.9 * size, 2.9 * size, 2.9 * size]);
	};

const axe =
	(size: number, double = false): Held =>
	(s, f) => {
		rod(s, wood, f, -5, 18 * size, 1.3);
		// A double axe repeats the head mirrored on the other side of the shaft. In each pair the
		// second number is both the distance from the shaft and the half width, so the steel
		// begins at the shaft's axis and reaches 9.2 at the corners and 5.6 between them, at size
		// 1.
		for (const side of double ? [1, -1] : [1])
			s.loft(
				steel,
				[
					[8.5, 4.6],
					[11, 2.8],
					[14.5, 2.8],
					[17, 4.6],
				].map(([y, w]) => ({ at: f.at(side * w * size, y * size, 0), wide: w * size, deep: 0.9, frame: f })),
				undefined,
				10,
			);
	};

const mace: Held = (s, f) => {
	rod(s, wood, f, -5, 13, 1.2);
	s.ball(brass, f.moved(0, 16, 0), [3.9, 4.4, 3.9]);
	for (let i = 0; i < 4; i++) {
		// Four steel ridges a quarter turn apart, half sunk in the brass head.
		const a = (i / 4) * 2 * Math.PI;
		s.ball(steel, f.moved(Math.sin(a) * 3.4, 16, Math.cos(a) * 3.4), [1.6, 3.4, 1.6]);
	}
};

const katar: Held = (s, f) => {
	s.limb(red, [
		{ at: f.at(-3, -1, 0), r: 1.4 },
		{ at: f.at(3, -1, 0), r: 1.4 },
	]);
	// Zero counts as false, so the middle blade gets 18 and the outer two 13.
	for (const x of [-2.7, 0, 2.7]) blade(s, f.moved(x, 0, 0), 1, x ? 13 : 18, 1.35);
};

const knuckle: Held = (s, f) => {
	for (const x of [-2.2, 0, 2.2]) {
		s.ball(brass, f.moved(x, 2.6, 0.4), [1.5, 1.7, 1.9]);
		blade(s, f.moved(x, 0, 0), 3, 8.5, 0.9);
	}
};

const book: Held = (s, f) => {
	const open = f.moved(0, 5.5, 0);
	for (const side of [-1, 1]) {
		s.ball(red, open.moved(side * 4, -0.6, 0).turned(0, 0, side * 12), [4.4, 1.6, 5.8]);
		s.ball(paper, open.moved(side * 3.8, 0.6, 0).turned(0, 0, side * 12), [3.8, 1.6, 5.2]);
	}
};

const lute: Held = (s, f) => {
	// The body hangs below the hand, which therefore holds the lute at the foot of its neck.
	const body = f.moved(0, -6, 0);
	s.ball(wood, body, [6.2, 7.4, 3.4]);
	s.ball(red, body.moved(0, 1.4, 2.9), [1.9, 1.9, 0.9]);
	rod(s, wood, f, 0, 15, 1.3);
	s.ball(brass, f.moved(0, 16, 0), [1.9, 2.4, 1.5]);
};

/** Cracks ahead when it strikes and hangs in a loop otherwise. */
const whip: Weapon = (s, b) => {
	const f = b.weapon;
	rod(s, red, f, -2.5, 4, 1.2);
	// How far the whip has cracked, from 0 to 1. A wind z of 0 or more leaves it hanging, -3 is
	// halfway, and -6 or less is the full lash.
	const fast = Math.min(1, Math.max(0, -b.pose.wind[2] / 6));
	const thong = Array.from({ length: 9 }, (_, i) => {
		const t = i / 8;
		// Both curves start at the handle's top when `t` is 0, so the thong stays attached
		// whatever the mix. The hanging one drops along the sculpture's axes, not the hand's, and
		// so falls straight even when the handle is tilted; the other follows the handle.
		const hanging = add(f.at(0, 4, 0), [Math.sin(t * 7) * 3, -17 * t, 3 * Math.sin(t * 5)]);
		const cracking = f.at(Math.sin(t * 9) * 4 * t, 4 + 30 * t, 0);
		return { at: mix(hanging, cracking, fast), r: 1 - 0.6 * t };
	});
	s.limb(wood, thong);
};

/**
 * Held in the left hand; the string follows the right hand when it is near enough to pull. The bow is tilted away
 * from the face, as archers do who want to see what they aim at.
 */
const bow: Weapon = (s, b) => {
	const grip = b.left.end.origin;
	const pull = sub(b.right.end.origin, grip);
	// The left arm stretched far enough to the front of its range counts as aiming; otherwise the
	// bow is carried at a fixed slant to the chest.
	const drawing = b.pose.left[0] > 12;
	// While aiming, this points from the right hand to the left, the way the arrow flies.
	const away = drawing ? sub([0, 0, 0], pull) : b.chest.way(0.5, -0.35, 1);
	// Leans the bow by 0.95 sideways for each 1 upwards, roughly 44 degrees.
	const tilted = add(b.ground.y, b.ground.way(0.95, 0, 0));
	const f = frameAlong(grip, drawing ? tilted : b.chest.way(0.3, 1, 0.35), away);
	// Half the bow, from grip to tip; `k` mirrors it. The tips curve back by 7, towards the
	// archer.
	const limb = (k: 1 | -1): Vec[] => [f.at(0, 0, 1), f.at(0, k * 7, 0.6), f.at(0, k * 13, -3), f.at(0, k * 17, -7)];
	for (const k of [1, -1] as const)
		s.limb(
			wood,
			limb(k).map((at, i) => ({ at, r: 1.5 - i * 0.22 })),
			{ group: 310 },
		);
	const [high, low] = [limb(1)[3], limb(-1)[3]];
	// The string is two pieces that meet here: at the right hand while it pulls, or midway between
	// the tips, where they make one straight line.
	const nock = drawing && b.pose.right[0] < 11 ? b.right.end.origin : mix(high, low, 0.5);
	for (const end of [high, low])
		s.limb(
			steel,
			[
				{ at: end, r: 0.45 },
				{ at: nock, r: 0.45 },
			],
			{ group: 311 },
		);
	// Must be the same test as for the nock, so that an arrow appears only while the hand holds
	// the string. It ends 6 in front of the grip.
	if (drawing && b.pose.right[0] < 11)
		s.limb(brass, [
			{ at: nock, r: 0.6 },
			{ at: add(grip, f.way(0, 0, 6)), r: 0.6 },
		]);
};

const inRight =
	(held: Held): Weapon =>
	(s, b) =>
		held(s, b.weapon);

const inBoth =
	(right: Held, left: Held): Weapon =>
	(s, b) => {
		// The left weapon points as the right one does in the pose, with x mirrored. A direction
		// straight along the chest's x would make the cross product zero and leave the frame
		// without a second axis.
		const [x, y, z] = b.pose.weapon;
		const along = unit(b.chest.way(-x, y, z));
		right(s, b.weapon);
		left(s, frameAlong(b.left.end.origin, along, cross(along, b.chest.x)));
	};

/**
 * In the mixed pairs the name does not give the hands: `inBoth` takes the right hand first, so
 * `daggerAndSword` has the sword in the right and the dagger in the left.
 */
export const WEAPONS: Record<string, Weapon> = {
	dagger: inRight(dagger),
	sword: inRight(sword),
	greatsword: inRight(greatsword),
	spear: inRight(spear),
	axe: inRight(axe(1)),
	greataxe: inRight(axe(1.3, true)),
	mace: inRight(mace),
	staff: inRight(staff(1)),
	greatstaff: inRight(staff(1.25)),
	bow,
	knuckles: inBoth(knuckle, knuckle),
	lute: inRight(lute),
	whip,
	book: inRight(book),
	katars: inBoth(katar, katar),
	daggers: inBoth(dagger, dagger),
	swords: inBoth(sword, sword),
	axes: inBoth(axe(1), axe(1)),
	daggerAndSword: inBoth(sword, dagger),
	daggerAndAxe: inBoth(axe(1), dagger),
	swordAndAxe: inBoth(sword, axe(1)),
};
