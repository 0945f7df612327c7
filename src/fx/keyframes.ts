// Drawn animations, played on quads that face the camera, and the few simple effects that need no drawing: rings on the
// ground, bolts, a heal and the portal that a spell opens.

import { skillAnimation as animationFor } from "../data/skill-animations";
import { skillData } from "../data/skill-timing";
import { Constants, type Scene, type Texture } from "../engine/core";
import { readText } from "../engine/files";
import { clock } from "../shell/clock";
import { entryOf } from "../shell/entry-of";
import { type EffectActor, type EffectInstance, isPresent, type Point } from "./effect";
import { emptyKey, type StrAnimation, type StrLayer, sampleInto } from "./keyframe-track";
import type { EffectPlane, Laying } from "./planes";
import { resources, start } from "./stage";

export interface PlayOptions {
	/** Milliseconds, also endless; without it the animation's own length. */
	duration?: number | undefined;
	loop?: boolean | undefined;
	follow?: EffectActor | null | undefined;
	scale?: number | undefined;
	/** Added to the height. */
	offsetY?: number | undefined;
}

const ANIMATIONS = "app:///assets/hv/effects/animations.json";
const PIXELS_A_UNIT = 35;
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

export function animationNamed(name: string): StrAnimation | undefined {
	return entryOf(skillData.animations, name) as StrAnimation | undefined;
}

export const skillAnimation = (code: string): string => animationFor(code, skillData.animations);

/** A picture that stays loaded. */
export const texture = (scene: Scene, path: string): Texture => resources(scene).pictures.keep(path);

export const plane = (scene: Scene, name: string, picture: Texture | null, ground = false): EffectPlane =>
	resources(scene).planes.take(name, picture, ground);

const isShown = ({ textures, keys }: StrLayer): boolean => textures.length > 0 && keys.length > 0;
const picturesOf = new WeakMap<StrAnimation, readonly string[]>();

/** Every picture that an animation shows. */
export function animationPictures(animation: StrAnimation): readonly string[] {
	let pictures = picturesOf.get(animation);
	if (!pictures) {
		pictures = [...new Set(animation.layers.filter(isShown).flatMap(({ textures }) => textures))];
		picturesOf.set(animation, pictures);
	}
	return pictures;
}

const ADDED = new Set([2, 7]);

function blending(src: number, dst: number): number {
	if (!ADDED.has(dst)) return Constants.ALPHA_COMBINE;
	return src === 2 ? Constants.ALPHA_ONEONE : Constants.ALPHA_ADD;
}

const within = (value: number): number => Math.min(1, Math.max(0, value));
const shown = emptyKey();
const spot: Point = { x: 0, y: 0, z: 0 };
const laying: Laying = { wideX: 0, wideY: 0, highX: 0, highY: 0, right: 0, up: 0 };
/** Pixels by which a quad may be bent without one seeing it. */
const STRAIGHT = 0.6;

/** Lays the sampled quad into its plane; most are turned or slanted rectangles, whose corners can stay. */
function layCorners(mesh: EffectPlane, at: Point, size: number): void {
	const { xy, pos, angle } = shown;
	const turn = (-angle * Math.PI) / 180;
	const cos = Math.cos(turn) * size;
	const sin = Math.sin(turn) * size;
	const bentX = xy[0]! - xy[1]! + xy[2]! - xy[3]!;
	const bentY = xy[4]! - xy[5]! + xy[6]! - xy[7]!;
	const isBent = Math.abs(bentX) > STRAIGHT || Math.abs(bentY) > STRAIGHT;
	// The sides of the quad: to the right along its upper edge, and up along its left one.
	const acrossX = isBent ? 1 : (xy[1]! - xy[0]! + xy[2]! - xy[3]!) / 2;
	const acrossY = isBent ? 0 : -(xy[5]! - xy[4]! + xy[6]! - xy[7]!) / 2;
	const upX = isBent ? 0 : (xy[0]! - xy[3]! + xy[1]! - xy[2]!) / 2;
	const upY = isBent ? 1 : -(xy[4]! - xy[7]! + xy[5]! - xy[6]!) / 2;
	const middleX = isBent ? 0 : (xy[0]! + xy[1]! + xy[2]! + xy[3]!) / 4;
	const middleY = isBent ? 0 : -(xy[4]! + xy[5]! + xy[6]! + xy[7]!) / 4;
	if (isBent || mesh.isBent) {
		const whole = mesh.outline.positions;
		for (let corner = 0; corner < 4; corner++) {
			mesh.corners[corner * 3] = isBent ? xy[corner]! : whole[corner * 3]!;
			mesh.corners[corner * 3 + 1] = isBent ? -xy[corner + 4]! : whole[corner * 3 + 1]!;
		}
		mesh.redraw();
		mesh.isBent = isBent;
	}
	laying.wideX = acrossX * cos - acrossY * sin;
	laying.wideY = acrossX * sin + acrossY * cos;
	laying.highX = upX * cos - upY * sin;
	laying.highY = upX * sin + upY * cos;
	laying.right = middleX * cos - middleY * sin + (pos[0]! - ORIGIN) * size;
	laying.up = middleX * sin + middleY * cos - (pos[1]! - ORIGIN) * size;
	mesh.lay(at, laying);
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
		const made = planes.take(`hvEffect_${name}`, pictures.get(textures[0]!));
		made.show(false);
		return made;
	});
	const size = (scale || 1) / PIXELS_A_UNIT;
	const at = { ...point };

	const drawLayer = (layer: StrLayer, mesh: EffectPlane, frame: number): void => {
		const file = sampleInto(shown, layer, frame) ? layer.textures[Math.floor(shown.image)] : undefined;
		const [red, green, blue, alpha] = shown.color as [number, number, number, number];
		if (!file || alpha <= 0) {
			mesh.show(false);
			return;
		}
		spot.x = at.x;
		spot.y = at.y + offsetY;
		spot.z = at.z;
		const { paint } = mesh;
		layCorners(mesh, spot, size);
		mesh.show(true);
		paint.picture = pictures.get(file);
		paint.tint.set(within(red), within(green), within(blue));
		paint.opacity = within(alpha);
		paint.alphaMode = blending(shown.src, shown.dst);
	};

	return start(scene, {
		start: clock(),
		duration: duration || (data.maximum * 1000) / data.fps,
		point: at,
		follow: isPresent(follow) ? follow : undefined,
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
	const mesh = scene && sharedPicture(scene, "hvCastRing", kind, true);
	if (!mesh) return null;
	mesh.position.set(point.x, point.y + ABOVE_GROUND, point.z);
	mesh.scaling.set(diameter, diameter, 1);
	return start(scene, {
		start: clock(),
		duration: duration || RING_MS,
		point: { ...point },
		meshes: [mesh],
		draw(t) {
			// Laid flat by a turn about x, it spins about its own z.
			mesh.rotation.z = t / 1000;
		},
	});
}

const BOLTS: Readonly<Record<string, string>> = { ice: "ice_fall_bb", lightning: "lord_stick_a", soul: "soul_n" };

export function bolt(scene: Scene | null | undefined, kind: string, target: EffectActor | null | undefined): void {
	if (!scene || !isPresent(target) || target.isDead) return;
	const mesh = sharedPicture(scene, `hvBolt_${kind}`, BOLTS[kind] ?? "fire_0001");
	if (!mesh) return;
	mesh.scaling.set(kind === "lightning" ? 1.5 : 0.7, 2.4, 1);
	start(scene, {
		start: clock(),
		duration: BOLT_MS,
		point: { x: 0, y: 0, z: 0 },
		target,
		meshes: [mesh],
		draw(t) {
			mesh.position.copyFrom(target.mesh.position);
			mesh.position.y += 5 * (1 - t / BOLT_MS);
		},
	});
}

export function heal(scene: Scene | null | undefined, point: Point, actor?: EffectActor | null): EffectInstance | null {
	if (!scene) return null;
	const meshes = Array.from({ length: SPARKLES }, () => sharedPicture(scene, "hvHeal", "magic_blue")).filter(
		(made) => made !== null,
	);
	for (const { scaling, paint } of meshes) {
		scaling.set(0.35, 0.7, 1);
		paint.tint.set(0.25, 1, 0.4);
	}
	const at = { ...point };
	return start(scene, {
		start: clock(),
		duration: HEAL_MS,
		point: at,
		follow: isPresent(actor) ? actor : undefined,
		meshes,
		draw(t) {
			const passed = t / HEAL_MS;
			meshes.forEach(({ position, paint }, i) => {
				const angle = (i * 2 * Math.PI) / SPARKLES;
				position.set(at.x + Math.cos(angle) * 0.55, at.y + 0.2 + 2.2 * passed, at.z + Math.sin(angle) * 0.55);
				paint.opacity = Math.sin(passed * Math.PI);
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
