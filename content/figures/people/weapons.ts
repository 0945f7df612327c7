// Weapons are sprites of their own, drawn over body and hair; the hand that holds them hides their grip.

import { type Material, material } from "../drawing/materials";
import type { Sculpture } from "../drawing/solids";
import { add, type Frame, frameAlong, mix, sub, type Vec } from "../drawing/space";
import type { Bones } from "./pose";

const steel = material("blade", "#c3cfdc", 1);
const brass = material("brass", "#d9a441", 0.8);
const wood = material("wood", "#9a6a3c", 0.1);
const gem = material("gem", "#58cfc0", 1);
export const WEAPON_MATERIALS: readonly Material[] = [steel, brass, wood, gem];

export type Weapon = (s: Sculpture, b: Bones) => void;

const rod = (s: Sculpture, m: Material, f: Frame, from: number, to: number, r: number): void =>
	s.limb(m, [
		{ at: f.at(0, from, 0), r },
		{ at: f.at(0, to, 0), r },
	]);

function blade(s: Sculpture, f: Frame, from: number, to: number, wide: number): void {
	const group = 300;
	const steps = [from, from + (to - from) * 0.5, to - wide * 1.6, to];
	const widths = [wide, wide, wide * 0.85, 0.1];
	s.loft(
		steel,
		steps.map((y, i) => ({ at: f.at(0, y, 0), wide: widths[i], deep: widths[i] * 0.45, frame: f })),
		{ group },
		10,
	);
}

const sword: Weapon = (s, b) => {
	const f = b.weapon;
	rod(s, wood, f, -3.5, 2, 1.1);
	s.ball(brass, f.moved(0, -4.4, 0), [1.5, 1.5, 1.5]);
	s.limb(brass, [
		{ at: f.at(-4.2, 3, 0), r: 1.2 },
		{ at: f.at(4.2, 3, 0), r: 1.2 },
	]);
	blade(s, f, 3.5, 27, 2.3);
};

const dagger: Weapon = (s, b) => {
	const f = b.weapon;
	rod(s, wood, f, -2.5, 2, 1.1);
	s.limb(brass, [
		{ at: f.at(-2.6, 2.8, 0), r: 1 },
		{ at: f.at(2.6, 2.8, 0), r: 1 },
	]);
	blade(s, f, 3, 14.5, 1.8);
};

const staff: Weapon = (s, b) => {
	const f = b.weapon;
	rod(s, wood, f, -13, 17, 1.25);
	s.limb(brass, [
		{ at: f.at(-3.4, 23, 0), r: 1 },
		{ at: f.at(-3.6, 18.5, 0), r: 1.3 },
		{ at: f.at(0, 16, 0), r: 1.5 },
		{ at: f.at(3.6, 18.5, 0), r: 1.3 },
		{ at: f.at(3.4, 23, 0), r: 1 },
	]);
	s.ball(gem, f.moved(0, 21.5, 0), [2.9, 2.9, 2.9]);
};

const axe: Weapon = (s, b) => {
	const f = b.weapon;
	rod(s, wood, f, -5, 18, 1.3);
	s.loft(
		steel,
		[
			[8.5, 4.6],
			[11, 2.8],
			[14.5, 2.8],
			[17, 4.6],
		].map(([y, w]) => ({ at: f.at(w, y, 0), wide: w, deep: 0.9, frame: f })),
		undefined,
		10,
	);
};

const mace: Weapon = (s, b) => {
	const f = b.weapon;
	rod(s, wood, f, -5, 13, 1.2);
	s.ball(brass, f.moved(0, 16, 0), [3.9, 4.4, 3.9]);
	for (let i = 0; i < 4; i++) {
		const a = (i / 4) * 2 * Math.PI;
		s.ball(steel, f.moved(Math.sin(a) * 3.4, 16, Math.cos(a) * 3.4), [1.6, 3.4, 1.6]);
	}
};

/** Held in the left hand; the string follows the right hand when it is near enough to pull. */
const bow: Weapon = (s, b) => {
	const grip = b.left.end.origin;
	const pull = sub(b.right.end.origin, grip);
	const drawing = b.pose.left[0] > 12;
	const away = drawing ? sub([0, 0, 0], pull) : b.chest.way(0.5, -0.35, 1);
	const f = frameAlong(grip, drawing ? b.chest.y : b.chest.way(0.3, 1, 0.35), away);
	const limb = (k: 1 | -1): Vec[] => [f.at(0, 0, 1), f.at(0, k * 7, 0.6), f.at(0, k * 13, -3), f.at(0, k * 17, -7)];
	for (const k of [1, -1] as const)
		s.limb(
			wood,
			limb(k).map((at, i) => ({ at, r: 1.5 - i * 0.22 })),
			{ group: 310 },
		);
	const [high, low] = [limb(1)[3], limb(-1)[3]];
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
	if (drawing && b.pose.right[0] < 11)
		s.limb(brass, [
			{ at: nock, r: 0.6 },
			{ at: add(grip, f.way(0, 0, 6)), r: 0.6 },
		]);
};

export const WEAPONS: Record<string, Weapon> = { sword, dagger, staff, axe, mace, bow };

/** The weapon each job is first seen with. */
export const FAVOURITE: Record<string, string> = {
	novice: "dagger",
	swordman: "sword",
	mage: "staff",
	archer: "bow",
	acolyte: "mace",
	merchant: "axe",
	thief: "dagger",
	knight: "sword",
	wizard: "staff",
};
