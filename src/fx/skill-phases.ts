// Effects in the words of skills: what is seen when a cast begins, is released and hits, the aura and the rings meanwhile,
// and what goes about somebody for longer, spheres of spirit and a falcon.

import { type EffectId, type EffectRef, effectRecipes, type SkillEffectRow } from "../data/effect-recipes";
import type { Scene } from "../engine/core";
import { clock } from "../shell/clock";
import { entryOf } from "../shell/entry-of";
import {
	type Effect,
	type EffectActor,
	type EffectGroup,
	type EffectInstance,
	feetOf,
	isPresent,
	type Point,
} from "./effect";
import { Blend, EffectPlane, type Outline } from "./planes";
import { begin, type GroundHeight } from "./recipe-row";
import { clamp, radians } from "./recipe-values";
import { type ReferenceOptions, reference } from "./recipes";
import { resources } from "./stage";

type Actor = EffectActor | null | undefined;
type Stage = Scene | null | undefined;
type EffectField = Exclude<keyof SkillEffectRow, "hideCastAura" | "hideCastBar">;

/**
 * These two also serve a phase name that PHASES lacks, because phase falls back to them.
 */
const MAIN: readonly EffectField[] = ["effectId", "effectIdOnCaster"];
const PHASES: Readonly<Record<string, readonly EffectField[]>> = {
	begin: ["beginCastEffectId"],
	beforeHit: ["beforeHitEffectId", "beforeHitEffectIdOnCaster"],
	hit: ["hitEffectId", "hitEffectIdOnCaster"],
	release: ["releaseEffectId"],
	success: [...MAIN, "successEffectId", "successEffectIdOnCaster"],
};

/**
 * A field may hold one id, a list of them or nothing; nothing becomes an empty list, so the loop
 * in phase needs no check.
 */
const listOf = (effects: EffectRef | undefined): readonly EffectId[] =>
	effects === undefined ? [] : typeof effects === "object" ? effects : [effects];

interface PhaseOptions extends ReferenceOptions {
	/** Only what is seen on the caster. */
	skipTarget?: boolean;
}

/** Shows a phase of a skill; false when nothing is known of how the skill looks. */
export function phase(
	scene: Stage,
	skill: number | string,
	name: string,
	target: Actor,
	source: Actor,
	point?: Point | null,
	{ skipTarget, ...options }: PhaseOptions = {},
): boolean {
	// False means only that the skill has no row. A row that lacks the fields of this phase still
	// gives true, though nothing is shown.
	const row = entryOf(effectRecipes.skills, skill);
	if (!row) return false;
	// Somebody who is present is shown at his feet; otherwise the point handed in takes his place,
	// and that may be missing too.
	const targetPoint = isPresent(target) ? feetOf(target) : point;
	const sourcePoint = isPresent(source) ? feetOf(source) : point;
	for (const field of entryOf(PHASES, name) ?? MAIN) {
		// The field of begin has no OnCaster ending and yet belongs to the caster. releaseEffectId
		// has no such exception: it goes to the target, and skipTarget drops it.
		const isOnCaster = name === "begin" || field.endsWith("OnCaster");
		if (skipTarget && !isOnCaster) continue;
		const [actor, other, place] = isOnCaster ? [source, target, sourcePoint] : [target, source, targetPoint];
		for (const id of listOf(row[field])) reference(scene, id, place, { ...options, actor, other });
	}
	return true;
}

/** By the element of the cast, as the server numbers it. */
const AURAS = [12, 54, 57, 55, 56, 59, 58, 59, 59, 12];
const AIM_SIZE = 1.5;

/** What is seen while a skill is being cast. Whoever ends the cast early removes it. */
export function cast(
	scene: Stage,
	actor: Actor,
	target: Actor,
	point: Point | null | undefined,
	skill: number | string,
	element: number | undefined,
	duration: number,
	terrain?: GroundHeight,
): EffectGroup | undefined {
	// Put as a negation, the test turns away NaN as well as zero and less.
	if (!scene || !(duration > 0) || !isPresent(actor)) return undefined;
	const { hideCastAura } = entryOf(effectRecipes.skills, skill) ?? {};
	const children: Effect[] = [];
	if (!hideCastAura) {
		// Element 3 gives 55; no element, or one beyond the table such as 10, gives the first
		// entry, 12.
		const aura = reference(scene, AURAS[element ?? 0] ?? AURAS[0]!, feetOf(actor), { actor, duration });
		if (aura) children.push(aura);
	}
	// A target who is present gets the closing ring. One who was named but is gone gets none, even
	// when there is a point: the ring on the ground is for casts without a target.
	if (isPresent(target)) {
		if (!hideCastAura) children.push(targetRing(scene, feetOf(target), AIM_SIZE, duration, terrain, target));
	} else if (point && !target) {
		const sizes = entryOf(effectRecipes.castSizes, skill) ?? [1];
		// Levels count from 1 and places in the list from 0. With five sizes, level 7 takes the
		// last one, and a missing or zero level counts as 1.
		const size = sizes[clamp((actor.skillLevel || 1) - 1, 0, sizes.length - 1)] ?? 1;
		children.push(targetRing(scene, point, size, duration, terrain));
	}
	// The group draws nothing itself. It holds the parts together, so that one remove of it ends
	// the aura and the ring through its children.
	return { children, meshes: [] };
}

const ABOVE_GROUND = 0.08;

/** A square of cells, so that it can lie on uneven ground. */
function sheet(size: number): Outline {
	// Rounding up keeps a cell no wider than one unit: size 1.5 gives 2 steps, so 9 corners and 4
	// cells of 0.75.
	const steps = Math.max(1, Math.ceil(size));
	const across = steps + 1;
	const corners = new Float32Array(across * across * 3);
	const uvs = new Float32Array(across * across * 2);
	const quads: number[] = [];
	for (let z = 0; z <= steps; z++) {
		for (let x = 0; x <= steps; x++) {
			const n = z * across + x;
			corners.set([(x / steps - 0.5) * size, 0, (z / steps - 0.5) * size], n * 3);
			uvs.set([x / steps, z / steps], n * 2);
			// The last row and column only close the cells before them and begin none. With 3
			// corners across, the first cell is 0, 3, 4, 1.
			if (x < steps && z < steps) quads.push(n, n + across, n + across + 1, n + 1);
		}
	}
	return { corners, uvs, quads };
}

/** A ring on the ground; with an actor one that closes in on him and stays with him. */
export function targetRing(
	scene: Scene,
	point: Point,
	diameter: number,
	duration: number,
	terrain?: GroundHeight,
	actor?: Actor,
): EffectInstance {
	// Null becomes undefined here, because isLost in the stage passes over a follow only when it
	// is undefined.
	const follow = actor ?? undefined;
	const { pictures, planes } = resources(scene);
	const file = effectRecipes.textures[follow ? "lockon128" : "magic_target"]!;
	const plane = planes.add(new EffectPlane("hvTargetRing", pictures.get(file), "free", sheet(diameter)));
	const flat = plane.outline.corners;
	// The flat outline stays as it was made, and each frame reckons the corners anew from it.
	// Turned in place, they would add up turn upon turn and scale upon scale.
	const corners = flat.slice();
	plane.corners = corners;
	plane.blend = Blend.Over;
	// Hidden until the first draw has laid the corners on the ground and set the position.
	plane.isShown = false;
	const life = Math.max(1, duration);
	const timing = { start: clock(), duration: life, period: life, loop: false, index: 0, follow };
	const ring = begin(scene, point, timing, {
		meshes: [plane],
		pictures: [file],
		draw(t) {
			// The ring about somebody starts at 45 degrees and turns 250 a second, the one on the
			// ground 40. The first is 5 times its size up to 50 ms, 3 times at 150 and its true
			// size from 250 on.
			const angle = radians(follow ? (250 * t) / 1000 + 45 : (40 * t) / 1000);
			const scale = follow ? 6 - clamp(t / 50, 1, 5) : 1;
			const cos = Math.cos(angle) * scale;
			const sin = Math.sin(angle) * scale;
			// The ring is read inside its own draw, so draw must not run before begin has
			// returned.
			const { x, y, z } = ring.point;
			for (let at = 0; at < corners.length; at += 3) {
				const right = flat[at]!;
				const away = flat[at + 2]!;
				const dx = right * cos + away * sin;
				const dz = away * cos - right * sin;
				corners[at] = dx;
				// Corners are relative to the plane, which stands at the ring's point; so the
				// terrain is asked at the world place and y is taken off again. Without terrain
				// the ring lies level.
				corners[at + 1] = (terrain ? terrain(x + dx, z + dz) - y : 0) + ABOVE_GROUND;
				corners[at + 2] = dz;
			}
			plane.position.set(x, y, z);
			plane.isShown = true;
			if (!follow) return;
			// Every 20 ms it darkens by a twentieth, from 1 down to 0.05, and after 400 ms it
			// starts again at full brightness.
			const grey = 1 - (Math.floor(t / 20) % 20) / 20;
			plane.tint.set(grey, grey, grey);
		},
	});
	return ring;
}

const SIGHT = 22;
const RUWACH = 33;
const MOST_SPHERES = 5;
const SPHERE_SIZE = 0.45;

/** What circles somebody until it is removed: a light that looks for the hidden, or spheres of spirit. */
export function orbit(
	scene: Stage,
	kind: string,
	actor: Actor,
	_duration?: number,
	amount?: number,
): Effect | undefined {
	if (!scene || !isPresent(actor)) return undefined;
	if (kind !== "spirits")
		return reference(scene, kind === "sight" ? SIGHT : RUWACH, feetOf(actor), { actor, loop: true });
	// No amount, or zero, still shows one sphere; 2.9 shows 2 and 7 shows 5.
	const count = clamp(Math.floor(amount || 1), 1, MOST_SPHERES);
	const { pictures, planes } = resources(scene);
	const file = effectRecipes.textures.thunder_center!;
	const meshes = Array.from({ length: count }, () => {
		const made = planes.add(new EffectPlane("hvSpiritSphere", pictures.get(file)));
		made.isShown = false;
		return made;
	});
	// Time never ends these. They go when somebody removes them, or when the stage finds that the
	// one they follow is no longer present.
	const endless = { start: clock(), duration: Number.POSITIVE_INFINITY, period: 1, loop: true, index: 0 };
	const spheres = begin(
		scene,
		feetOf(actor),
		{ ...endless, follow: actor },
		{
			meshes,
			pictures: [file],
			draw(t) {
				const { x, y, z } = spheres.point;
				for (let k = 0; k < count; k++) {
					// A round takes about 3.1 seconds, and three spheres stand 120 degrees apart.
					// The height swings at twice the angle, so each sphere rises and sinks twice a
					// round.
					const angle = 0.002 * t + (k * 2 * Math.PI) / count;
					const place = {
						x: x + 0.7 * Math.cos(angle),
						y: y + 1.5 + 0.12 * Math.sin(2 * angle),
						z: z + 0.7 * Math.sin(angle),
					};
					meshes[k]!.lay(place, SPHERE_SIZE, SPHERE_SIZE);
				}
			},
		},
	);
	return spheres;
}
