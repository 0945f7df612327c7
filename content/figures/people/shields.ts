// Shields on the left arm.

import { type Material, material } from "../../drawing/materials";
import type { Sculpture } from "../../drawing/solids";
import { add, type Frame, frameAlong, type Vec } from "../../drawing/space";
import type { Bones } from "./pose";

const oak = material("oak", "#b07a48", 0.1);
/**
 * Not the steel of the clothes: the shields draw with their own objects, and a new one belongs in
 * SHIELD_MATERIALS too.
 */
const steel = material("steel", "#b4c0d2", 1);
const brass = material("brass", "#dba945", 0.8);
const red = material("paint", "#b3404a", 0.2);
const mirror = material("mirror", "#a8dfe6", 1);
export const SHIELD_MATERIALS: readonly Material[] = [oak, steel, brass, red, mirror];

/** z points away from the arm. */
type Face = (s: Sculpture, f: Frame) => void;

/**
 * A ball flattened to 1.8 along z. Stacked discs need a rising z to show: in `guard` the oak
 * reaches 0.8 + 1.8 = 2.6, above the brass at 1.8, and leaves a rim of 8 - 6.8 = 1.2.
 */
const disc = (s: Sculpture, f: Frame, m: Material, r: number, z: number): void =>
	s.ball(m, f.moved(0, 0, z), [r, r, 1.8]);

const guard: Face = (s, f) => {
	disc(s, f, brass, 8, 0);
	disc(s, f, oak, 6.8, 0.8);
	disc(s, f, brass, 2.2, 2.2);
};

const buckler: Face = (s, f) => {
	disc(s, f, steel, 9.6, 0);
	disc(s, f, red, 7.6, 0.9);
	disc(s, f, steel, 3, 2.2);
};

const kite = (s: Sculpture, f: Frame, m: Material, size: number, z: number): void => {
	const outline: readonly (readonly [number, number])[] = [
		[-7, 9],
		[0, 10.4],
		[7, 9],
		[7.6, 2],
		[5.4, -6],
		[0, -13],
		[-5.4, -6],
		[-7.6, 2],
	];
	// The first point is repeated to close the outline, which gives nine points a ring.
	const ring = (k: number, depth: number): Vec[] =>
		[...outline, outline[0]].map(([x, y]) => f.at(x * k * size, y * k * size, z + depth));
	// The rings shrink while they rise, so the plate bulges by 2 and closes almost to a point in
	// the middle.
	s.sheet(m, [ring(1, 0), ring(0.7, 1.4), ring(0.01, 2)]);
};

const towerShield: Face = (s, f) => {
	kite(s, f, steel, 1.12, 0);
	// The smaller red plate lies 0.5 higher, so steel remains as a rim, about 1.4 wide at the
	// broadest place.
	kite(s, f, red, 0.94, 0.5);
	s.limb(brass, [
		{ at: f.at(0, 8, 2.4), r: 1 },
		{ at: f.at(0, -9, 2.2), r: 1 },
	]);
	s.limb(brass, [
		{ at: f.at(-6, 2, 1.8), r: 1 },
		{ at: f.at(6, 2, 1.8), r: 1 },
	]);
};

const polished: Face = (s, f) => {
	kite(s, f, brass, 1.08, 0);
	kite(s, f, mirror, 0.9, 0.6);
	disc(s, f, brass, 2.4, 2.2);
};

const lion: Face = (s, f) => {
	disc(s, f, brass, 10.4, 0);
	disc(s, f, red, 8.6, 0.8);
	// Eight balls, 45 degrees apart on a circle of 4.2, make the mane. Neighbours are about 3.2
	// apart and 3.6 across, so they merge into a ring.
	for (let i = 0; i < 8; i++) {
		const a = (i / 8) * 2 * Math.PI;
		s.ball(brass, f.moved(Math.sin(a) * 4.2, Math.cos(a) * 4.2, 2), [1.8, 1.8, 1], { group: 6500 });
	}
	disc(s, f, brass, 3.2, 2.4);
};

/**
 * The keys are the names that `holdShield` looks up and match those of SHIELD_VIEWS; an unknown
 * name would make its call throw.
 */
export const SHIELDS: Record<string, Face> = { guard, buckler, towerShield, polished, lion };

/** The items and the plain view numbers that show each shield. */
export const SHIELD_VIEWS: Record<string, readonly number[]> = {
	guard: [1, 2101, 2102],
	buckler: [2, 2103, 2104],
	towerShield: [3, 2105],
	polished: [4, 2106],
	lion: [5, 2107],
};

export function holdShield(s: Sculpture, b: Bones, name: string): void {
	const { joint, end } = b.left;
	// To the left and ahead of the chest, with a length close to 1.
	const out = b.chest.way(0.62, 0, 0.78);
	const middle = add(end.at(0, 0, 0), b.chest.way(1.6, 1, 4.4));
	// Height comes from the chest and not from the forearm, so the shield stays upright to the
	// trunk however the arm is bent.
	const upright = frameAlong(middle, b.chest.y, out);
	SHIELDS[name](s, upright);
	// A thin strut from the elbow to the shield's middle ties the two together.
	s.limb(oak, [
		{ at: joint, r: 0.5 },
		{ at: middle, r: 0.5 },
	]);
}
