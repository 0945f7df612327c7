// A hunter's falcon: it hovers beside its owner, follows him, and swoops through whom it is sent at.

import { effectRecipes } from "../data/effect-recipes";
import type { Scene } from "../engine/core";
import { clock } from "../shell/clock";
import { DIRECTIONS } from "../sprites/figure-sheet";
import { type EffectActor, type EffectInstance, feetOf, isPresent, type Point } from "./effect";
import { particle } from "./particles";
import { clamp } from "./recipe-values";
import { remove } from "./stage";

type Actor = EffectActor | null | undefined;
type Stage = Scene | null | undefined;

interface Flight {
	start: number;
	duration: number;
	from: Point;
	to: Point;
}

interface Falcon extends EffectInstance {
	/** 0 flies toward us, then on clockwise. */
	direction: number;
	/** The first eight stand in the air, the others glide. */
	action: number;
	lastUpdate: number;
	/** Set while it swoops at somebody. */
	flight?: Flight | undefined;
}

interface Perch {
	_hvFalconEffect?: Falcon | undefined;
}

const perchOf = ({ mesh }: EffectActor): Perch => mesh as Perch;

const FLIES_AT = 2.5;
const STRAYS = 2;
const CELL_MS = 150;
const LONGEST_STEP_MS = 100;
const FALCON_ROW = { type: "SPR", repeat: true };

/** Nobody has more than one. */
export function falcon(scene: Stage, actor: Actor): Falcon | undefined {
	const sprite = effectRecipes.companions?.falcon;
	if (!scene || !sprite || !isPresent(actor)) return undefined;
	const perch = perchOf(actor);
	const present = perch._hvFalconEffect;
	if (present && !present.disposed) return present;
	const feet = feetOf(actor);
	const now = clock();
	const made = particle(
		scene,
		{ ...FALCON_ROW, sprite },
		{ ...feet, y: feet.y + FLIES_AT },
		{ start: now, period: 800, duration: Number.POSITIVE_INFINITY, loop: true, actor, action: () => bird.action },
	);
	if (!made) return undefined;
	const bird: Falcon = Object.assign(made, { direction: 0, action: 0, lastUpdate: now });
	const paint = made.draw!;
	bird.draw = (t, at) => {
		if (!isPresent(actor)) {
			remove(scene, bird);
			return;
		}
		fly(bird, actor, at);
		paint(t, at);
	};
	bird.end = () => {
		if (perch._hvFalconEffect === bird) perch._hvFalconEffect = undefined;
	};
	perch._hvFalconEffect = bird;
	return bird;
}

/** Swoops, or stays near its owner. */
function fly(bird: Falcon, owner: EffectActor, now: number): void {
	const age = clamp(now - bird.lastUpdate, 0, LONGEST_STEP_MS);
	bird.lastUpdate = now;
	const { point, flight } = bird;
	const { x, z } = point;
	let glides = false;
	if (flight) {
		const { from, to } = flight;
		const passed = clamp((now - flight.start) / flight.duration);
		point.x = from.x + (to.x - from.x) * passed;
		point.y = from.y + (to.y - from.y) * passed;
		point.z = from.z + (to.z - from.z) * passed;
		glides = true;
		if (passed === 1) bird.flight = undefined;
	} else {
		const home = feetOf(owner);
		const distance = Math.hypot(home.x - x, home.z - z);
		if (distance >= STRAYS) {
			const step = Math.min(distance - 1, age / Math.max(50, (owner.speed ?? CELL_MS) - 50)) / distance;
			point.x += (home.x - x) * step;
			point.z += (home.z - z) * step;
			glides = true;
		}
		point.y = home.y + FLIES_AT;
	}
	const dx = point.x - x;
	const dz = point.z - z;
	if (Math.abs(dx) + Math.abs(dz) > 0.001)
		bird.direction = (Math.round(Math.atan2(-dx, -dz) / (Math.PI / 4)) + DIRECTIONS) % DIRECTIONS;
	bird.action = bird.direction + (glides ? DIRECTIONS : 0);
}

const BLITZ_BEAT = 129;
const DETECT = 130;
const PAST_TARGET = 2;
const FLIGHT_MS_A_CELL = 35;

/** Sends a falcon through the target of the two skills that it does. */
export function falconSkill(
	_scene: Stage,
	skill: number | string,
	actor: Actor,
	target: Actor,
	point?: Point | null,
): void {
	const id = Number(skill);
	if ((id !== BLITZ_BEAT && id !== DETECT) || !isPresent(actor)) return;
	const bird = perchOf(actor)._hvFalconEffect;
	const goal = isPresent(target) ? feetOf(target) : point;
	if (!bird || bird.disposed || !goal) return;
	const from = { ...bird.point };
	const dx = goal.x - from.x;
	const dz = goal.z - from.z;
	const distance = Math.hypot(dx, dz);
	const further = distance ? (distance + PAST_TARGET) / distance : 1;
	bird.flight = {
		start: clock(),
		duration: clamp((distance + PAST_TARGET) * FLIGHT_MS_A_CELL, 180, 1800),
		from,
		to: { x: from.x + dx * further, y: goal.y + FLIES_AT, z: from.z + dz * further },
	};
}
