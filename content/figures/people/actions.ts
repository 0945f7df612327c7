// What people do: key poses and the frames between them. Groups follow the order of a player's action file.

import type { Vec } from "../../drawing/space";
import { between, type Pose, pose, REST } from "./pose";

/**
 * `name` is more than a label. `actorActions` finds actions by it, and `bodyActions` and `ridden`
 * choose their cases by it, so a new name has to be changed there too.
 */
export interface Action {
	name: string;
	/** Number of the group of eight directions in the action file. */
	group: number;
	/**
	 * Counted from 0 by `events`, and matched by index in `bodyActions`. Putting in or taking out
	 * a frame shifts both.
	 */
	frames: Pose[];
	/** Milliseconds a frame. */
	delay: number;
	/** Frames at which something is heard or done, as [frame, name]. */
	events?: readonly (readonly [number, string])[];
}

/**
 * `phase` counts whole cycles, so 0.25 gives 1 and 0.75 gives -1.
 */
const turn = (phase: number): number => Math.sin(phase * 2 * Math.PI);

const breathing = (from: Pose, frames: number, depth = 0.7): Pose[] =>
	Array.from({ length: frames }, (_, i) => {
		// Goes from 0 to 1 and back: four frames give 0, 0.5, 1, 0.5. The share never reaches a
		// full cycle, so the loop closes without showing its first frame twice.
		const b = (1 - Math.cos((i / frames) * 2 * Math.PI)) / 2;
		return pose(
			{
				hips: [from.hips[0], from.hips[1] - depth * b, from.hips[2]],
				right: [from.right[0] + 0.5 * b, from.right[1] + 0.3 * b, from.right[2]],
				left: [from.left[0] + 0.5 * b, from.left[1] + 0.3 * b, from.left[2]],
				wind: [0, b * 0.8, 0],
			},
			from,
		);
	});

/** One foot of a walk: on the ground it goes back evenly, in the air it swings ahead. */
function step(phase: number, stride: number, lift: number): { foot: Vec; toes: number } {
	// Brings any phase into 0 to 1. The second remainder is for negative phases, since % keeps
	// their sign; the other foot's 0.875 + 0.5 becomes 0.375.
	const p = ((phase % 1) + 1) % 1;
	if (p < 0.5) {
		const t = p / 0.5;
		// Even speed keeps the foot from sliding over ground that passes evenly. With a stride of
		// 8, t = 0, 0.25, 0.5, 0.75 gives 8, 4, 0, -4.
		return {
			foot: [-0.6, t > 0.8 ? (t - 0.8) * 4 : 0, stride * (1 - 2 * t)],
			toes: t < 0.15 ? 14 : t > 0.75 ? -28 : 0,
		};
	}
	// The swing starts at -stride and ends at +stride, just where the ground half ends and begins,
	// so the foot does not jump between them.
	const t = (p - 0.5) / 0.5;
	return {
		foot: [-0.4, lift * Math.sin(Math.PI * t) ** 0.8, -stride * Math.cos(Math.PI * t)],
		toes: -26 * (1 - t) + 16 * t,
	};
}

/**
 * Shared by walk and run. Being even, it lets the left foot repeat the right one's places exactly
 * four frames later.
 */
const STEPS = 8;
const walk = (): Pose[] =>
	Array.from({ length: STEPS }, (_, i) => {
		const phase = i / STEPS;
		const right = step(phase, 8, 5);
		const left = step(phase + 0.5, 8, 5);
		// 1 when the right foot is farthest ahead. The right hand is then at 1 - 8 = -7 and the
		// left at 9, so arms swing against legs.
		const swing = Math.cos(phase * 2 * Math.PI);
		// Twice as fast as the arms, because each foot's step makes one bounce. The hips are
		// lowest, at -1.8, when the feet are farthest apart, and at 0 when they pass.
		const bounce = Math.cos(phase * 4 * Math.PI);
		return pose({
			hips: [0.5 * turn(phase), -0.9 - 0.9 * bounce, 0],
			trunk: [6, -9 * swing, 0],
			head: [-4, 6 * swing, 0],
			right: [4.5, -12.5 + Math.abs(swing), 1 - 8 * swing],
			left: [4.5, -12.5 + Math.abs(swing), 1 + 8 * swing],
			rightFoot: right.foot,
			leftFoot: left.foot,
			toes: [right.toes, left.toes, 0],
			weapon: [-0.3, -0.2 - 0.15 * swing, 1],
			wind: [1.2 * turn(phase), 0.6 - 0.6 * bounce, -4.5],
		});
	});

/** Share of a run's cycle for which each foot is on the ground. */
const CONTACT = 0.32;

/** One foot of a run: it strikes the ground ahead, is gone behind, kicks up and is thrown forward. */
function stride(phase: number, reach: number): { foot: Vec; toes: number } {
	const p = ((phase % 1) + 1) % 1;
	// Contact is less than half the cycle, so both feet are off the ground twice: the right one
	// stands from 0 to 0.32, the left from 0.5 to 0.82.
	if (p < CONTACT) {
		const t = p / CONTACT;
		return { foot: [-0.8, t > 0.75 ? (t - 0.75) * 6 : 0, reach * (1 - 2 * t)], toes: 12 - 46 * t };
	}
	// Starts at height 1.5, where the ground part left off: (1 - 0.75) * 6. The last factor falls
	// from 1.25 to 0.65, which puts the kick early in the flight.
	const t = (p - CONTACT) / (1 - CONTACT);
	return {
		foot: [-0.6, 1.5 + 9 * Math.sin(Math.PI * t) ** 1.2 * (1.25 - 0.6 * t), -reach * Math.cos(Math.PI * t ** 0.85)],
		toes: -50 * (1 - t) + 18 * t,
	};
}

/** Players cross more than a body's height in each cycle, so they run: feet that walked would slide. */
const run = (): Pose[] =>
	Array.from({ length: STEPS }, (_, i) => {
		const phase = i / STEPS;
		const right = stride(phase, 12);
		const left = stride(phase + 0.5, 12);
		const swing = Math.cos((phase - CONTACT / 4) * 2 * Math.PI);
		// -1 in the middle of a contact, at phase 0.16, where the hips sink to -3.5; 1 in the
		// middle of the flight, at 0.41, where they rise to -0.5.
		const rise = -Math.cos((phase - CONTACT / 2) * 4 * Math.PI);
		return pose({
			hips: [0.4 * turn(phase), -2 + 1.5 * rise, 0],
			trunk: [13, -13 * swing, 0],
			head: [-11, 10 * swing, 0],
			right: [4, -9.5 + 2 * swing, 2.5 - 9 * swing],
			left: [4, -9.5 - 2 * swing, 2.5 + 9 * swing],
			rightFoot: right.foot,
			leftFoot: left.foot,
			toes: [right.toes, left.toes, 0],
			weapon: [-0.3, -0.1 - 0.2 * swing, 1],
			wind: [1.4 * turn(phase), 1.2 - 0.9 * rise, -6.5],
		});
	});

const SIT = pose({
	hips: [0, -18, -3],
	trunk: [4, 0, 0],
	head: [-2, 0, 0],
	right: [1, -11, 8],
	left: [1, -11, 8],
	rightFoot: [2, 0, 13],
	leftFoot: [2, 0, 13],
	toes: [38, 38, 0],
	weapon: [-1, 0.1, 0.5],
});

/**
 * Attacks start from this pose and return to it, and it fills in what their key poses leave out.
 * Changing it therefore alters frames of every attack.
 */
const READY = pose({
	hips: [0, -3, 0],
	trunk: [10, 18, 0],
	head: [-6, -14, 0],
	right: [5, -6, 9],
	left: [3, -5, 9],
	rightFoot: [1.5, 0, -5],
	leftFoot: [1.5, 0, 5],
	weapon: [0.1, 0.75, 0.7],
});

/**
 * Exchanges the feet of `READY`: the right goes from -5 to 10, the left from 5 to -8. Without `as
 * Vec` the lists would be typed as plain number arrays.
 */
const lunge = { rightFoot: [1, 0, 10] as Vec, leftFoot: [1.5, 0, -8] as Vec, toes: [0, -22, 0] as Vec };

/**
 * The trunk turns one way throughout, from -42 over -16 and 30 to 50, while the head turns against
 * it. Their sums stay between -8 and 12, so the face keeps looking nearly ahead.
 */
const slash = (): Pose[] => {
	const windUp = pose(
		{
			hips: [0, -2, -3],
			trunk: [-8, -42, 0],
			head: [2, 34, 0],
			right: [7, 9, -4],
			left: [2, -4, 9],
			weapon: [-0.5, 0.8, -0.7],
			wind: [2, 0, 2],
		},
		READY,
	);
	const top = pose(
		{
			...lunge,
			hips: [0, -2, 1],
			trunk: [2, -16, 0],
			head: [0, 12, 0],
			right: [5, 10, 7],
			left: [5, -7, 3],
			weapon: [-0.2, 1, 0.25],
			wind: [1, 0, -2],
		},
		READY,
	);
	const strike = pose(
		{
			...lunge,
			hips: [0, -5, 6],
			trunk: [24, 30, 0],
			head: [-14, -22, 0],
			right: [-1, -3, 14],
			left: [7, -6, -6],
			weapon: [0.35, -0.25, 1],
			wind: [-3, 2, -6],
		},
		READY,
	);
	const through = pose(
		{
			...lunge,
			hips: [0, -6, 6],
			trunk: [28, 50, 0],
			head: [-16, -38, 0],
			right: [-9, -10, 9],
			left: [8, -4, -7],
			weapon: [1, -0.45, 0.25],
			wind: [-4, 2, -3],
		},
		READY,
	);
	// `strike` must stay at index 3, where `playerActions` puts the "atk" event.
	return [between(READY, windUp, 0.6), windUp, top, strike, through, between(through, READY, 0.6)];
};

const punch = (): Pose[] => {
	const windUp = pose(
		{
			hips: [0, -3, -3],
			trunk: [0, -36, 0],
			head: [0, 30, 0],
			right: [6, -4, -5],
			left: [1, -3, 11],
			weapon: [-0.3, 0.5, 0.6],
		},
		READY,
	);
	const strike = pose(
		{
			...lunge,
			hips: [0, -4, 4],
			trunk: [16, 40, 0],
			head: [-10, -34, 0],
			right: [-3, 0, 17],
			left: [6, -6, -4],
			weapon: [0.2, 0.1, 1],
			wind: [-2, 0, -6],
		},
		READY,
	);
	// Only hips, trunk and head go on; the fist stays out as in `strike`, which gives the blow its
	// weight.
	const held = pose({ hips: [0, -5, 5], trunk: [19, 46, 0], head: [-12, -39, 0] }, strike);
	return [between(READY, windUp, 0.6), windUp, between(windUp, strike, 0.55), strike, held, between(held, READY, 0.6)];
};

/** A spear, a katar or a blade driven straight ahead. */
const thrust = (): Pose[] => {
	const back = pose(
		{
			hips: [0, -3, -4],
			trunk: [2, -46, 0],
			right: [5, -7, -5],
			left: [2, -5, 10],
			weapon: [0.72, 0.1, 0.7],
		},
		READY,
	);
	const strike = pose(
		{
			...lunge,
			hips: [0, -5, 6],
			trunk: [18, 36, 0],
			right: [-3, -3, 16],
			left: [7, -7, -5],
			weapon: [-0.5, 0.1, 0.85],
			wind: [-2, 1, -7],
		},
		READY,
	);
	const held = pose({ hips: [0, -5.6, 7], trunk: [20, 42, 0] }, strike);
	// Must have as many frames as `drawn`, since `bodyActions` takes the head for each from the
	// same index there. The blow lands at index 3.
	return [between(READY, back, 0.6), back, between(back, strike, 0.5), strike, held, between(held, READY, 0.6)];
};

/** A bow drawn and let loose. */
const drawn = (): Pose[] => {
	const aim = pose(
		{
			hips: [0, -2, 0],
			trunk: [0, -58, 0],
			head: [0, 54, 0],
			right: [2, -4, 4],
			left: [13, -2, 6],
			rightFoot: [2, 0, -5],
			leftFoot: [2, 0, 5],
			weapon: [0.9, 0.15, 0.6],
		},
		READY,
	);
	// Built on `aim` rather than `READY`, so the feet and the bow keep their places while the
	// string hand goes back.
	const full = pose(
		{ trunk: [-4, -66, 0], head: [2, 60, 0], right: [10, -3, 0], left: [15, -1, 6], wind: [0, 0, 1] },
		aim,
	);
	const loose = pose({ trunk: [2, -60, 0], right: [12, -1, -6], left: [15, -2, 6], wind: [0, 1, -5] }, aim);
	// The shot is `loose`, at index 4, one later than the blow of the other attacks; its event
	// says 4 for that reason.
	return [between(READY, aim, 0.6), aim, between(aim, full, 0.6), full, loose, between(loose, READY, 0.6)];
};

const cast = (): Pose[] => {
	const gather = pose({
		hips: [0, -3, 0],
		trunk: [10, 0, 0],
		head: [8, 0, 0],
		right: [-3, -7, 9],
		left: [-3, -7, 9],
		weapon: [0, 0.9, 0.5],
		eyes: 1,
	});
	const raise = pose({
		hips: [0, 0.5, 0],
		trunk: [-7, 0, 0],
		head: [-8, 0, 0],
		right: [10, 8, 6],
		left: [10, 8, 6],
		weapon: [-0.1, 1, 0.1],
		wind: [0, 6, -2],
		eyes: 1,
	});
	// Floats about `raise`: k = 1 lifts the hips to 0.8, k = -0.4 lowers them to -0.32. `eyes` is
	// given because the 1 of `raise` would otherwise carry over.
	const hover = (k: number): Pose =>
		pose(
			{
				hips: [0, 0.8 * k, 0],
				right: [10 + k, 8 + k, 6],
				left: [10 + k, 8 + k, 6],
				wind: [2 * k, 6 + 2 * k, -2],
				eyes: 0,
			},
			raise,
		);
	return [between(REST, gather, 0.6), gather, between(gather, raise, 0.6), raise, hover(1), hover(-0.4)];
};

const pickUp = (): Pose[] => {
	const down = pose({
		hips: [0, -11, -3],
		trunk: [48, 16, 0],
		head: [-14, -8, 0],
		right: [0, -14, 9],
		left: [4, -8, 3],
		rightFoot: [1, 0, -4],
		leftFoot: [1, 0, 4],
		toes: [-22, 0, 0],
		weapon: [-0.6, -0.3, 0.8],
	});
	// The last frame is on the way up again, nearer to `REST` than the first one, so going down
	// and rising differ.
	return [between(REST, down, 0.6), down, between(REST, down, 0.45)];
};

const HURT = pose({
	hips: [0, -3, -4],
	trunk: [-16, 14, 4],
	head: [18, -8, 8],
	right: [9, -4, 3],
	left: [8, -5, 5],
	rightFoot: [2, 0, -6],
	leftFoot: [2, 1.5, 6],
	toes: [0, 24, 0],
	weapon: [-0.8, 0.3, 0.5],
	wind: [0, 3, 6],
	eyes: 2,
});

const LYING = pose({
	fall: [86, 6, 30],
	trunk: [0, 0, 0],
	head: [2, 16, 8],
	right: [12, -5, 0],
	left: [10, -9, 1],
	rightFoot: [2, 3, 0],
	leftFoot: [3, 1, 3],
	toes: [-30, -30, 0],
	weapon: [-1, 0, 0],
	wind: [0, 0, 0],
	eyes: 1,
});

/** What townsfolk and man-shaped monsters do, by the groups of an actor's file; `voice` begins their sounds' names. */
export function actorActions(voice: string): Action[] {
	const player = new Map(playerActions().map((a) => [a.name, a]));
	const like = (name: string, group: number, sounds: Action["events"] = []): Action => {
		// The cast hides a missing name: one that `playerActions` does not have fails on the next
		// line, when its events are read.
		const action = player.get(name) as Action;
		// The copy gets the actor's own group, and its voice comes before the player's events:
		// "slash" ends up with its cry at frame 1 and "atk" at frame 3.
		return { ...action, group, events: [...sounds, ...(action.events ?? [])] };
	};
	// Begins with the full `HURT` and ends in the same `LYING` that a player shows as a single
	// frame.
	const falling = [HURT, between(HURT, LYING, 0.45), between(HURT, LYING, 0.85), LYING];
	return [
		{ name: "stand", group: 0, frames: breathing(REST, 4), delay: 240 },
		{ name: "walk", group: 1, frames: walk(), delay: 90 },
		like("slash", 2, [[1, `${voice}_attack.wav`]]),
		like("hurt", 3, [[0, `${voice}_damage.wav`]]),
		{ name: "die", group: 4, frames: falling, delay: 120, events: [[0, `${voice}_die.wav`]] },
	];
}

/**
 * The actions of a player, by the groups in which the game looks for them. It never shows the groups "ready",
 * "frozen" and "dazed", which only keep the others at their places.
 */
export function playerActions(): Action[] {
	const stand = [REST];
	const hurt = [between(REST, HURT, 0.7), HURT, between(REST, HURT, 0.4)];
	// Groups run from 0 to 12 without a gap. The run takes 8 * 55 = 440 ms a cycle, against 720 ms
	// for an actor's walk.
	return [
		{ name: "stand", group: 0, frames: stand, delay: 240 },
		{ name: "walk", group: 1, frames: run(), delay: 55 },
		{ name: "sit", group: 2, frames: [SIT], delay: 200 },
		{ name: "pick up", group: 3, frames: pickUp(), delay: 110 },
		{ name: "ready", group: 4, frames: stand, delay: 240 },
		{ name: "punch", group: 5, frames: punch(), delay: 80, events: [[3, "atk"]] },
		{ name: "hurt", group: 6, frames: hurt, delay: 90 },
		{ name: "frozen", group: 7, frames: [HURT], delay: 200 },
		{ name: "die", group: 8, frames: [LYING], delay: 200 },
		{ name: "dazed", group: 9, frames: [HURT], delay: 200 },
		{ name: "slash", group: 10, frames: slash(), delay: 80, events: [[3, "atk"]] },
		{ name: "draw", group: 11, frames: drawn(), delay: 80, events: [[4, "atk"]] },
		{ name: "cast", group: 12, frames: cast(), delay: 110 },
	];
}

/** How a body moves that shoots no bow, or that rides. Its heads are held as in `playerActions`, where hair is drawn. */
export function bodyActions({ shoots = false, rides = false }: { shoots?: boolean; rides?: boolean }): Action[] {
	return playerActions()
		.map((a): Action => {
			if (shoots || a.name !== "draw") return a;
			// Hair is a sprite of its own, drawn for the bow's poses. The thrusting body therefore
			// borrows the head of the "draw" frame with the same index.
			const frames = thrust().map((p, i) => pose({ headAs: a.frames[i] }, p));
			// Group and delay stay those of "draw"; only the event moves, from frame 4 to 3, where
			// the thrust lands.
			return { ...a, name: "thrust", frames, events: [[3, "atk"]] };
		})
		.map((a) => (rides ? ridden(a) : a));
}

/** How much higher one sits than one stands. */
const SADDLE = 11;

const REINS = { right: [-2.5, -8.5, 9] as Vec, left: [-2.5, -8.5, 9] as Vec };

function ridden(a: Action): Action {
	// The dead lie on the ground without a mount, so this action passes unchanged.
	if (a.name === "die") return a;
	const walking = a.name === "walk";
	const down = a.name === "sit" ? 1 : 0;
	// In these actions the hands go to the reins and the trunk is set nearly upright. The others
	// keep their own arms and trunk, so that blows still show.
	const calm = walking || a.name === "stand" || a.name === "sit" || a.name === "ready";
	const frames = a.frames.map((p, i): Pose => {
		// Two bounces a cycle, as in the run on foot, each 1.2 up and down.
		const bounce = walking ? 1.2 * Math.cos((i / a.frames.length) * 4 * Math.PI) : 0;
		const foot: Vec = [7, 11 - 9 * down, 3 + 5 * down];
		// A head already borrowed for the thrust comes first; otherwise it is that of the pose on
		// foot, which the new seat would shift away from the hair. Any action with events makes
		// the mount toss by 6, so adding an event to one changes its picture too.
		return pose(
			{
				hips: [0, SADDLE - 9 * down + bounce, -3],
				rightFoot: foot,
				leftFoot: foot,
				toes: [8, 8, 0],
				headAs: p.headAs ?? p,
				mount: {
					stride: walking ? i / a.frames.length : undefined,
					rest: down,
					toss: a.name === "hurt" ? 22 : a.events ? 6 : 0,
				},
				...(calm && { ...REINS, trunk: [4, 0, 0] }),
			},
			p,
		);
	});
	return { ...a, frames };
}
