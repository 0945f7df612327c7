// The body under the clothes, and the head with its face.

import { inks, type Material, material, Tone } from "../../drawing/materials";
import type { Sculpture } from "../../drawing/solids";
import type { Vec } from "../../drawing/space";
import { type Projected, project } from "../drawing/camera";
import { Painter, type Stamp } from "../drawing/painter";
import type { Dab } from "../drawing/raster";
import type { Bones } from "./pose";

const warm = material("skin", "#f2c39b", 0, 0.8);
/** Skin has no glints: a shining forehead looks like plastic. */
export const SKIN: Material = { ...warm, tones: warm.tones.with(Tone.glint, warm.tones[Tone.light]) };
/** White of the eye, its light and dark colour, lash, mouth, blush. */
export const FACE = inks("face", "#fffaf2", "#6f8fc4", "#34406e", "#2b1d2c", "#b5614e", "#ee9d80");

export const HEAD_GROUP = 1;
export const SKULL: Vec = [13.2, 12.6, 12.6];

export function head(s: Sculpture, b: Bones, skin: Material = SKIN): void {
	const h = b.head;
	s.limb(
		skin,
		[
			{ at: b.chest.at(0, 0, 0), r: 2.8 },
			{ at: h.at(0, -9, 0), r: 2.8 },
		],
		{ lift: -0.25 },
	);
	s.ball(skin, h, SKULL, { group: HEAD_GROUP, lift: 0.1 });
	s.ball(skin, h.moved(0, -5.2, 2.2), [11.4, 8.2, 10.2], { group: HEAD_GROUP, lift: 0.1 });
	for (const side of [-1, 1]) s.ball(skin, h.moved(side * 13, -2.5, -0.5), [2, 3, 2.2], { group: HEAD_GROUP });
}

/** A plain body that hides hair hanging behind it, whatever the job wears. */
export function mannequin(s: Sculpture, b: Bones): void {
	head(s, b);
	const w = b.build.shoulders;
	s.limb(SKIN, [
		{ at: b.pelvis.at(0, 0, 0), r: w * 0.8 },
		{ at: b.chest.at(0, -4, 0), r: w * 0.9 },
	]);
	s.limb(SKIN, [
		{ at: b.right.root, r: 3.4 },
		{ at: b.left.root, r: 3.4 },
	]);
	for (const arm of [b.right, b.left])
		s.limb(SKIN, [
			{ at: arm.root, r: 3.4 },
			{ at: arm.joint, r: 3.2 },
			{ at: arm.end.origin, r: 3.2 },
		]);
}

/** Eyes as we see them, the figure's right eye first; the gleam is always on the lit side. */
const EYES = {
	open: [
		[".lll", "lwpp", "lwpp", ".ppi", ".pii", "..i."],
		["lll.", "wppl", "wppl", "ppi.", "pii.", ".i.."],
	],
	far: [
		["lll", "wpp", "wpp", "ppi", ".i."],
		["lll", "wpl", "wpp", "ppi", ".i."],
	],
	side: [
		["lll", "wpl", "ppl", "pi.", "pi."],
		["lll", "lpw", "lpp", ".ip", ".ip"],
	],
	shut: [
		["....", "....", "....", "l..l", ".ll."],
		["....", "....", "....", "l..l", ".ll."],
	],
	pain: [
		["....", "ll..", "..ll", "..ll", "ll.."],
		["....", "..ll", "ll..", "ll..", "..ll"],
	],
} as const satisfies Record<string, readonly [Stamp, Stamp]>;

/** The face is painted by hand: each eye takes the stamp that suits how far it looks away from us. */
export function face(b: Bones, direction: number): Dab[] {
	const p = new Painter(direction, FACE, "wiplmb", HEAD_GROUP);
	const facing = p.facing(b.head.z);
	const leftward = p.facing(b.head.x);
	if (facing < -0.3) return p.dabs;
	const profile = Math.abs(leftward) > 0.86;
	for (const side of [-1, 1] as const) {
		const near = side * leftward;
		if (profile && near < 0) continue;
		const view =
			b.pose.eyes === 1 ? "shut" : b.pose.eyes === 2 ? "pain" : profile ? "side" : near < -0.4 ? "far" : "open";
		const at = profile ? b.head.at(side * 10, -2.8, 8.8) : b.head.at(side * (near < -0.4 ? 5 : 6), -2.8, 12);
		p.stamp(at, EYES[view][side < 0 ? 0 : 1]);
		if (near > -0.4) p.stamp(b.head.at(side * 9, -7, profile ? 7.5 : 10), ["bb"]);
	}
	if (!profile) p.stamp(b.head.at(0, -7.6, 12), b.pose.eyes === 2 ? [".mm.", "mmmm"] : ["m..m", ".mm."]);
	return p.dabs;
}

/** The pixels of the irises alone, in a material of their own; sleeves before the face hide them. */
export function irises(b: Bones, direction: number, ink: Material): Dab[] {
	const arms = [b.right, b.left].map((arm) => [project(arm.joint, direction), project(arm.end.origin, direction)]);
	return face(b, direction)
		.filter(({ tone }) => tone === 1 || tone === 2)
		.filter(({ x, y }) => !arms.some(([elbow, hand]) => distance(x, y, elbow, hand) < SLEEVE))
		.map((dab) => ({ ...dab, material: ink, tone: dab.tone - 1 }));
}

const SLEEVE = 6;

function distance(x: number, y: number, a: Projected, b: Projected): number {
	const [dx, dy] = [b.x - a.x, b.y - a.y];
	const t = Math.min(1, Math.max(0, ((x - a.x) * dx + (y - a.y) * dy) / (dx * dx + dy * dy || 1)));
	return Math.hypot(x - a.x - t * dx, y - a.y - t * dy);
}
