// Drawn animations, played on quads that face the camera, and the few simple effects that need no drawing: rings on the
// ground, bolts, a heal and the portal that a spell opens.

import { skillAnimation as animationFor } from "../data/skill-animations";
import { skillData } from "../data/skill-timing";
import type { Scene, Texture } from "../engine/core";
import { readText } from "../engine/files";
import { clock } from "../shell/clock";
import { entryOf } from "../shell/entry-of";
import { type EffectActor, type EffectInstance, isPresent, type Point } from "./effect";
import { emptyKey, type StrAnimation, type StrLayer, sampleInto } from "./keyframe-track";
import { Blend, EffectPlane } from "./planes";
import { PIXELS_A_UNIT } from "./recipe-values";
import { resources, start } from "./stage";

interface PlayOptions {
	/** Milliseconds, also endless; without it the animation's own length. */
	duration?: number | undefined;
	loop?: boolean | undefined;
	follow?: EffectActor | null | undefined;
	scale?: number | undefined;
	/** Added to the height. */
	offsetY?: number | undefined;
}

const ANIMATIONS = "app:///assets/hv/effects/animations.json";
/** Where in an animation's pictures the effect stands. */
const ORIGIN = 320;
const RING_MS = 60_000;
const ABOVE_GROUND = 0.08;
const BOLT_MS = 180;
const HEAL_MS = 900;
const SPARKLES = 5;

let loading: Promise<void> | undefined;

/** Reads the keyframes, once. */
export function loadData(): Promise<void> {
	loading ??= readText(ANIMATIONS)
		.catch(() => {
			throw new Error("Data effect tidak dapat dimuatkan.");
		})
		.then((text) => {
			skillData.animations = JSON.parse(text);
		});
	return loading;
}

function animationNamed(name: string): StrAnimation | undefined {
	return entryOf(skillData.animations, name) as StrAnimation | undefined;
}

export const skillAnimation = (code: string): string => animationFor(code, skillData.animations);

/** A picture that stays loaded. From the first one on, everything is ready to paint with. */
export function texture(scene: Scene, path: string): Texture {
	const { pictures, planes } = resources(scene);
	planes.prepare();
	return pictures.keep(path);
}

export const plane = (scene: Scene, name: string, picture: Texture | null, ground = false): EffectPlane =>
	resources(scene).planes.add(new EffectPlane(name, picture, ground ? "flat" : "facing"));

const isShown = ({ textures, keys }: StrLayer): boolean => textures.length > 0 && keys.length > 0;
const picturesOf = new WeakMap<StrAnimation, readonly string[]>();

/** Every picture that an animation shows. */
function animationPictures(animation: StrAnimation): readonly string[] {
	let pictures = picturesOf.get(animation);
	if (!pictures) {
		pictures = [...new Set(animation.layers.filter(isShown).flatMap(({ textures }) => textures))];
		picturesOf.set(animation, pictures);
	}
	return pictures;
}

const ADDED = new Set([2, 7]);

function blending(src: number, dst: number): Blend {
	if (!ADDED.has(dst)) return Blend.Over;
	return src === 2 ? Blend.WholeLight : Blend.Light;
}

const shown = emptyKey();
/** Pixels by which a quad may be bent without one seeing it. */
const STRAIGHT = 0.6;

/** Lays the sampled quad into the view; most are turned or slanted rectangles, whose corners can stay. */
function layCorners(plane: EffectPlane, size: number): void {
	const { xy, pos, angle } = shown;
	const turn = (-angle * Math.PI) / 180;
	const cos = Math.cos(turn) * size;
	const sin = Math.sin(turn) * size;
	const [x0, x1, x2, x3, y0, y1, y2, y3] = xy as [number, number, number, number, number, number, number, number];
	const isBent = Math.abs(x0 - x1 + x2 - x3) > STRAIGHT || Math.abs(y0 - y1 + y2 - y3) > STRAIGHT;
	let middleX = 0;
	let middleY = 0;
	if (isBent) {
		if (plane.corners === plane.outline.corners) plane.corners = new Float32Array(12);
		for (let corner = 0; corner < 4; corner++) {
			plane.corners[corner * 3] = xy[corner]!;
			plane.corners[corner * 3 + 1] = -xy[corner + 4]!;
		}
		plane.wideX = plane.highY = cos;
		plane.wideY = sin;
		plane.highX = -sin;
	} else {
		plane.corners = plane.outline.corners;
		// Its sides: to the right along the upper edge, and up along the left one.
		const acrossX = (x1 - x0 + x2 - x3) / 2;
		const acrossY = -(y1 - y0 + y2 - y3) / 2;
		const upX = (x0 - x3 + x1 - x2) / 2;
		const upY = -(y0 - y3 + y1 - y2) / 2;
		plane.wideX = acrossX * cos - acrossY * sin;
		plane.wideY = acrossX * sin + acrossY * cos;
		plane.highX = upX * cos - upY * sin;
		plane.highY = upX * sin + upY * cos;
		middleX = (x0 + x1 + x2 + x3) / 4;
		middleY = -(y0 + y1 + y2 + y3) / 4;
	}
	plane.right = middleX * cos - middleY * sin + (pos[0]! - ORIGIN) * size;
	plane.up = middleX * sin + middleY * cos - (pos[1]! - ORIGIN) * size;
}

export function play(
	scene: Scene | null | undefined,
	name: string,
	point: Point,
	{ duration, loop = false, follow, scale, offsetY = 0 }: PlayOptions = {},
): EffectInstance | null {
	const data = animationNamed(name);
	if (!scene || !data) return null;
	const { pictures, planes } = resources(scene);
	const layers = data.layers.filter(isShown);
	const files = animationPictures(data);
	pictures.prepare(files);
	const meshes = layers.map(({ textures }) => {
		const made = planes.add(new EffectPlane(`hvEffect_${name}`, pictures.get(textures[0]!)));
		made.isShown = false;
		return made;
	});
	const size = (scale || 1) / PIXELS_A_UNIT;
	const at = { ...point };

	const drawLayer = (layer: StrLayer, plane: EffectPlane, frame: number): void => {
		const file = sampleInto(shown, layer, frame) ? layer.textures[Math.floor(shown.image)] : undefined;
		const [red, green, blue, alpha] = shown.color as [number, number, number, number];
		plane.isShown = !!file && alpha > 0;
		if (!file) return;
		plane.position.set(at.x, at.y + offsetY, at.z);
		layCorners(plane, size);
		plane.picture = pictures.get(file);
		plane.tint.set(red, green, blue);
		plane.opacity = alpha;
		plane.blend = blending(shown.src, shown.dst);
	};

	return start(scene, {
		start: clock(),
		duration: duration || (data.maximum * 1000) / data.fps,
		point: at,
		follow: follow?.mesh ? follow : undefined,
		meshes,
		pictures: files,
		draw(t) {
			const passed = (t * data.fps) / 1000;
			const frame = loop ? passed % data.maximum : passed;
			for (let i = 0; i < layers.length; i++) drawLayer(layers[i]!, meshes[i]!, frame);
		},
	});
}

/** One of the few pictures that simple effects share, on a plane of its own. */
function sharedPicture(scene: Scene, name: string, key: string, ground = false): EffectPlane | null {
	const file = entryOf(skillData.textures, key);
	return file ? plane(scene, name, texture(scene, file), ground) : null;
}

export function ring(
	scene: Scene | null | undefined,
	point: Point,
	diameter: number,
	kind = "magic_target",
	duration = RING_MS,
): EffectInstance | null {
	const plane = scene && sharedPicture(scene, "hvCastRing", kind, true);
	if (!plane) return null;
	const place = { x: point.x, y: point.y + ABOVE_GROUND, z: point.z };
	return start(scene, {
		start: clock(),
		duration: duration || RING_MS,
		point: { ...point },
		meshes: [plane],
		draw(t) {
			plane.lay(place, diameter, diameter, t / 1000);
		},
	});
}

const BOLTS: Readonly<Record<string, string>> = { ice: "ice_fall_bb", lightning: "lord_stick_a", soul: "soul_n" };

export function bolt(scene: Scene | null | undefined, kind: string, target: EffectActor | null | undefined): void {
	if (!scene || !isPresent(target) || target.isDead) return;
	const plane = sharedPicture(scene, `hvBolt_${kind}`, BOLTS[kind] ?? "fire_0001");
	if (!plane) return;
	start(scene, {
		start: clock(),
		duration: BOLT_MS,
		point: { x: 0, y: 0, z: 0 },
		target,
		meshes: [plane],
		draw(t) {
			const { x, y, z } = target.mesh.position;
			plane.lay({ x, y: y + 5 * (1 - t / BOLT_MS), z }, kind === "lightning" ? 1.5 : 0.7, 2.4);
		},
	});
}

export function heal(scene: Scene | null | undefined, point: Point, actor?: EffectActor | null): EffectInstance | null {
	if (!scene) return null;
	const sparkles = Array.from({ length: SPARKLES }, () => sharedPicture(scene, "hvHeal", "magic_blue")).filter(
		(made) => made !== null,
	);
	for (const { tint } of sparkles) tint.set(0.25, 1, 0.4);
	const at = { ...point };
	return start(scene, {
		start: clock(),
		duration: HEAL_MS,
		point: at,
		follow: actor?.mesh ? actor : undefined,
		meshes: sparkles,
		draw(t) {
			const passed = t / HEAL_MS;
			sparkles.forEach((plane, i) => {
				const angle = (i * 2 * Math.PI) / SPARKLES;
				const place = {
					x: at.x + Math.cos(angle) * 0.55,
					y: at.y + 0.2 + 2.2 * passed,
					z: at.z + Math.sin(angle) * 0.55,
				};
				plane.lay(place, 0.35, 0.7);
				plane.opacity = Math.sin(passed * Math.PI);
			});
		},
	});
}

/** The portal that a spell has opened. It says nothing of where it leads. */
export function portal(scene: Scene | null | undefined, point: Point, id: number): EffectInstance | null {
	const made =
		scene && globalThis.HV_WarpPortal?.create(scene, { pos: [point.x, point.z], showLabel: false }, point.y, id);
	if (!made) return null;
	return start(scene, {
		start: clock(),
		duration: Number.POSITIVE_INFINITY,
		point: { ...point },
		meshes: [],
		portal: made,
	});
}
