// A pose is a handful of numbers; the skeleton reaches for them: hands and feet are told where to be,
// elbows and knees follow.

import { add, cross, dot, Frame, frameAlong, length, mix, scale, sub, unit, type Vec } from "../../drawing/space";
import { onScreen, project } from "../drawing/camera";

export interface Pose {
	/** Hips moved from where they rest: to the left, up, ahead. */
	hips: Vec;
	/** Trunk: degrees bent forward, turned to the left, leaned to the left. */
	trunk: Vec;
	/** Head against the trunk: degrees nodded, turned to the left, tilted to the left. */
	head: Vec;
	/** Hands, seen from their own shoulders: outward, up, ahead. */
	right: Vec;
	left: Vec;
	/** Feet moved from where they stand: outward, up, ahead. */
	rightFoot: Vec;
	leftFoot: Vec;
	/** Toes lifted, in degrees: right, left. */
	toes: Vec;
	/** Where the weapon points, seen from the trunk: to the left, up, ahead. */
	weapon: Vec;
	/** Whole figure tipped over: degrees back, then shifted up and ahead to lie in its place. */
	fall: Vec;
	/** Loose cloth and hair: swung to the left, lifted, swung ahead. */
	wind: Vec;
	/** Eyes: 0 open, 1 shut, 2 squeezed in pain. */
	eyes: number;
	/** The head is held as in this other pose, whatever the trunk does, so that hair drawn for that one fits. */
	headAs?: Pose;
	/** What the figure sits on, if anything. */
	mount?: MountPose;
}

export interface MountPose {
	/** Share of the stride, 0 to 1; none when it stands. */
	stride?: number;
	/** 1 lies down. */
	rest: number;
	/** Degrees it throws back its head. */
	toss: number;
	/** Moved ahead of its place. */
	ahead?: number;
}

export const REST: Pose = {
	hips: [0, 0, 0],
	trunk: [0, 0, 0],
	head: [0, 0, 0],
	right: [3.6, -15.6, 1.6],
	left: [3.6, -15.6, 1.6],
	rightFoot: [0, 0, 0],
	leftFoot: [0, 0, 0],
	toes: [0, 0, 0],
	weapon: [-0.25, -0.35, 1],
	fall: [0, 0, 0],
	wind: [0, 0, 0],
	eyes: 0,
};

export const pose = (changes: Partial<Pose>, from: Pose = REST): Pose => ({ ...from, ...changes });

export function between(a: Pose, b: Pose, t: number): Pose {
	const blend = (p: Vec, q: Vec): Vec => [p[0] + (q[0] - p[0]) * t, p[1] + (q[1] - p[1]) * t, p[2] + (q[2] - p[2]) * t];
	return {
		hips: blend(a.hips, b.hips),
		trunk: blend(a.trunk, b.trunk),
		head: blend(a.head, b.head),
		right: blend(a.right, b.right),
		left: blend(a.left, b.left),
		rightFoot: blend(a.rightFoot, b.rightFoot),
		leftFoot: blend(a.leftFoot, b.leftFoot),
		toes: blend(a.toes, b.toes),
		weapon: blend(a.weapon, b.weapon),
		fall: blend(a.fall, b.fall),
		wind: blend(a.wind, b.wind),
		eyes: t < 0.5 ? a.eyes : b.eyes,
	};
}

/** Lengths of a body, in pixels. */
export interface Build {
	hip: number;
	trunk: number;
	shoulders: number;
	neck: number;
	stance: number;
	arm: number;
}

export const MAN: Build = { hip: 24, trunk: 20, shoulders: 8, neck: 16.5, stance: 4.6, arm: 8.6 };
export const WOMAN: Build = { hip: 24, trunk: 19.5, shoulders: 6.8, neck: 16.5, stance: 3.6, arm: 8.3 };

export interface Limb {
	root: Vec;
	joint: Vec;
	end: Frame;
}

export interface Bones {
	build: Build;
	pose: Pose;
	ground: Frame;
	pelvis: Frame;
	chest: Frame;
	/** Middle of the skull. */
	head: Frame;
	right: Limb;
	left: Limb;
	rightLeg: Limb;
	leftLeg: Limb;
	weapon: Frame;
	/** Direction that loose things hang in, wind included. */
	hang: Vec;
}

/** The middle joint of a limb of two equal bones, bent towards `pole`; the end comes nearer when out of reach. */
function reach(root: Vec, goal: Vec, bone: number, pole: Vec): { joint: Vec; end: Vec } {
	let way = sub(goal, root);
	let distance = length(way);
	const most = bone * 2 * 0.995;
	if (distance > most) {
		way = scale(way, most / distance);
		distance = most;
	}
	const along = unit(way);
	const side = unit(sub(pole, scale(along, dot(pole, along))));
	const out = Math.sqrt(Math.max(0, bone * bone - (distance / 2) ** 2));
	return { joint: add(add(root, scale(way, 0.5)), scale(side, out)), end: add(root, way) };
}

const ANKLE = 3;
/** We look down at people; they lift their chins a little, or we should see hair and no face. */
const CHIN_UP = 15;

/** Heads move by whole pixels, so that faces and hair keep their drawing while the body sways beneath. */
function onWholePixels(head: Frame, direction: number): Frame {
	const { x, y } = project(head.origin, direction);
	return head.placed(add(head.origin, onScreen(Math.round(x) - x, Math.round(y) - y, direction)));
}

export function bones(build: Build, p: Pose, direction: number): Bones {
	const ground = new Frame([0, p.fall[1], p.fall[2]]).turned(-p.fall[0]);
	const pelvis = ground
		.moved(p.hips[0], build.hip + p.hips[1], p.hips[2])
		.turned(p.trunk[0] * 0.35, p.trunk[1] * 0.3, p.trunk[2] * 0.3);
	const chest = pelvis.turned(p.trunk[0] * 0.65, p.trunk[1] * 0.7, p.trunk[2] * 0.7).moved(0, build.trunk, 0);
	const neck = chest.turned(p.head[0], p.head[1], p.head[2]).moved(0, build.neck, 0.8);
	const head = onWholePixels(
		p.headAs ? bones(build, p.headAs, direction).head.placed(neck.origin) : neck.turned(-CHIN_UP),
		direction,
	);

	const arm = (side: 1 | -1, hand: Vec): Limb => {
		const root = chest.at(side * build.shoulders, 0, 0);
		const goal = add(root, chest.way(side * hand[0], hand[1], hand[2]));
		const { joint, end } = reach(root, goal, build.arm, chest.way(side * 0.45, -0.3, -1));
		return { root, joint, end: frameAlong(end, sub(end, joint), chest.z) };
	};
	const leg = (side: 1 | -1, foot: Vec, toes: number): Limb => {
		const root = pelvis.at(side * build.stance * 0.8, -1, 0);
		const goal = ground.at(side * (build.stance + foot[0]), ANKLE + foot[1], foot[2]);
		const { joint, end } = reach(root, goal, (build.hip - ANKLE) / 2 + 0.6, ground.way(side * 0.35, 0, 1));
		return { root, joint, end: new Frame(end, ground.x, ground.y, ground.z).turned(-toes, side * 14) };
	};
	const right = arm(-1, p.right);
	const blade = unit(chest.way(...p.weapon));
	const lying = Math.min(1, Math.abs(p.fall[0]) / 90);
	const hang = unit(
		add(mix([0, -1, 0], ground.way(0, -1, 0), lying), scale(ground.way(p.wind[0], p.wind[1] * 0.4, p.wind[2]), 0.1)),
	);
	return {
		build,
		pose: p,
		ground,
		pelvis,
		chest,
		head,
		right,
		left: arm(1, p.left),
		rightLeg: leg(-1, p.rightFoot, p.toes[0]),
		leftLeg: leg(1, p.leftFoot, p.toes[1]),
		weapon: frameAlong(right.end.origin, blade, cross(blade, chest.x)),
		hang,
	};
}
