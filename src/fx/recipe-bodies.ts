// Rows that act on what is already in the world: on the body of whom they play on, and on the camera. And models, which
// stand in the world like those of a map.

import { effectRecipes } from "../data/effect-recipes";
import { type AbstractMesh, type Scene, StandardMaterial, type TransformNode } from "../engine/core";
import { readBytes } from "../engine/files";
import { parseModel } from "../maps/model-file";
import { buildModel, placeModel } from "../maps/model-mesh";
import { entryOf } from "../shell/entry-of";
import { messageOf } from "../shell/error-text";
import { DIRECTIONS } from "../sprites/figure-sheet";
import { FigureTexture } from "../sprites/figure-texture";
import { createPlayerPlane } from "../sprites/player-plane";
import { type EffectActor, type EffectInstance, isPresent } from "./effect";
import { EFFECTS } from "./pictures";
import { begin, passedOf, type RowBuilder, showing } from "./recipe-row";
import { clamp, FRAMES_A_MS, numberOf } from "./recipe-values";
import { type ModelLoad, resources } from "./stage";

type Tint = readonly [red: number, green: number, blue: number];

interface BodyEffect extends EffectInstance {
	tintAt(t: number): Tint | undefined;
}

/** What effects leave on the mesh of somebody while they last. */
interface MarkedMesh extends AbstractMesh {
	_hvTransientEffects?: Set<BodyEffect>;
	_hvEffectShake?: { base: Float32Array; drawn: Float32Array };
}

type Body = EffectActor & { mesh: AbstractMesh };

/** For rows that need somebody to play on. */
const onBody =
	(build: (actor: Body, ...rest: Parameters<RowBuilder>) => EffectInstance): RowBuilder =>
	(scene, row, point, options) =>
		isPresent(options?.actor) ? build(options.actor, scene, row, point, options) : undefined;

const FLASH: Tint = [1.9, 1.9, 1.9];
const SHAKE_STEP_MS = 17;

/** Flashes white twice, then takes on a colour and loses it again; told in frames of a sixtieth of a second. */
function flashTint(rgb: Tint, t: number): Tint | undefined {
	const frame = t * FRAMES_A_MS;
	if (frame >= 44) {
		const share = clamp(frame < 56 ? (frame - 44) / 12 : (96 - frame) / 40);
		return [1 + (rgb[0] - 1) * share, 1 + (rgb[1] - 1) * share, 1 + (rgb[2] - 1) * share];
	}
	const isDark = frame >= 12 && frame < 20;
	const step = frame < 12 ? frame : frame - 20;
	return !isDark && step % 6 < 3 ? FLASH : undefined;
}

/** The colour by which running effects multiply somebody's own; the one begun last wins. */
export function actorTint(actor: EffectActor | null | undefined, now: number): Tint | undefined {
	const effects = (actor?.mesh as MarkedMesh | null | undefined)?._hvTransientEffects;
	if (!effects?.size || !isPresent(actor)) return undefined;
	let tint: Tint | undefined;
	for (const effect of effects) {
		const t = now - effect.start;
		if (!effect.disposed && t >= 0 && t < effect.duration) tint = effect.tintAt(t) ?? tint;
	}
	return tint;
}

/** Puts the corners back, unless somebody else has moved them meanwhile. */
function restore(mesh: MarkedMesh): void {
	const shake = mesh._hvEffectShake;
	if (!shake) return;
	mesh._hvEffectShake = undefined;
	const now = mesh.getVerticesData("position");
	const { base, drawn } = shake;
	if (now?.length === drawn.length && drawn.every((value, at) => Math.abs(value - now[at]!) <= 0.00001))
		mesh.setVerticesData("position", base);
}

function shake(mesh: MarkedMesh, t: number): void {
	restore(mesh);
	const corners = mesh.getVerticesData("position");
	if (!corners) return;
	const base = Float32Array.from(corners);
	const drawn = base.slice();
	const step = Math.floor(t / SHAKE_STEP_MS);
	for (let at = 0; at < drawn.length; at += 3) {
		drawn[at]! += 0.055 * Math.sin(step * 2.3 + at);
		drawn[at + 1]! += 0.055 * Math.cos(step * 1.7 + at);
	}
	// Only new corners are seen by those who draw figures together.
	mesh.setVerticesData("position", drawn);
	mesh._hvEffectShake = { base, drawn };
}

/** A figure is painted on its own plane and on those of what it wears; a creature on its layers alone. */
const paintedMeshes = (mesh: AbstractMesh): MarkedMesh[] => [mesh, ...mesh.getChildMeshes(true)];

export const body: RowBuilder = onBody((actor, scene, row, point, options) => {
	const marked: MarkedMesh = actor.mesh;
	const given = Array.isArray(row.rgb) ? row.rgb : [];
	const rgb: Tint = [numberOf(given[0], 1), numberOf(given[1], 1), numberOf(given[2], 1)];
	const shakes = row.law === "shake";
	const from = numberOf(row.shakeStart, Number.POSITIVE_INFINITY);
	const shaken = new Set<MarkedMesh>();
	const effect = begin(scene, point, showing(row, options), {
		...(shakes && {
			draw(t) {
				if (t < from || !isPresent(actor)) return;
				for (const mesh of paintedMeshes(actor.mesh)) {
					shake(mesh, t);
					shaken.add(mesh);
				}
			},
		}),
		end() {
			marked._hvTransientEffects?.delete(effect);
			for (const mesh of shaken) if (!mesh.isDisposed()) restore(mesh);
		},
	}) as BodyEffect;
	effect.tintAt = shakes ? (t) => (t >= from ? rgb : undefined) : (t) => flashTint(rgb, t);
	marked._hvTransientEffects ??= new Set();
	marked._hvTransientEffects.add(effect);
	return effect;
});

const QUAKE_MS = 400;

/** The camera that follows the player takes every push back by itself. */
export const quake: RowBuilder = (scene, row, point, options) => {
	const shown = { ...showing(row, options), duration: QUAKE_MS };
	return begin(scene, point, shown, {
		draw(t) {
			const camera = globalThis.GameplayTest?.camera;
			if (!camera) return;
			const left = 1 - passedOf(shown, t);
			camera.position.x += 0.035 * Math.sin(0.1 * t) * left;
			camera.position.y += 0.025 * Math.cos(0.11 * t) * left;
		},
	});
};

const AFTERIMAGES_MS = 700;
const AFTERIMAGE_MS = 300;
const BETWEEN_AFTERIMAGES_MS = 100;

function afterimage(scene: Scene, actor: EffectActor, now: number): EffectInstance | undefined {
	const body = actor.mesh!;
	const worn = body.material;
	if (!(worn instanceof StandardMaterial && worn.diffuseTexture instanceof FigureTexture)) return undefined;
	const { mesh, material } = createPlayerPlane("hvAfterimage", scene);
	mesh.position.copyFrom(body.position);
	mesh.scaling.copyFrom(body.scaling);
	mesh.setVerticesData("position", body.getVerticesData("position")!);
	const picture = worn.diffuseTexture.clone();
	material.diffuseTexture = picture;
	material.diffuseColor.copyFrom(worn.diffuseColor);
	material.emissiveColor.copyFrom(worn.emissiveColor);
	material.alpha = 0;
	return begin(scene, body.position, showing({}, { start: now, period: AFTERIMAGE_MS, duration: AFTERIMAGE_MS }), {
		meshes: [mesh],
		draw(t) {
			material.alpha = 0.25 * (1 - t / AFTERIMAGE_MS);
		},
		end: () => picture.dispose(),
	});
}

/** Copies of somebody stay behind for a moment wherever he goes. */
export const afterimages: RowBuilder = onBody((actor, scene, row, point, options) => {
	let last = 0;
	const children: EffectInstance[] = [];
	return begin(
		scene,
		point,
		{ ...showing(row, options), duration: AFTERIMAGES_MS },
		{
			children,
			draw(t, now) {
				if (t - last <= BETWEEN_AFTERIMAGES_MS || !isPresent(actor)) return;
				last = t;
				const left = afterimage(scene, actor, now);
				if (left) children.push(left);
			},
		},
	);
});

const QUARTER_TURN = 2;

export const turn: RowBuilder = onBody((actor, scene, row, point, options) => {
	return begin(scene, point, showing(row, options), {
		happen() {
			const game = globalThis.GameplayTest;
			if (actor.peerBuild) actor.peerDirection = ((actor.peerDirection ?? 0) + QUARTER_TURN) % DIRECTIONS;
			else if (game && actor.mesh === game.playerMesh) game.direction = (game.direction + QUARTER_TURN) % DIRECTIONS;
		},
	});
});

const MODEL_SIZE = [0.1, 0.1, 0.1];

/** Reads a model once for all its copies. What arrives after the scene was cleared is dropped. */
function loadModel(scene: Scene, name: string): ModelLoad | undefined {
	const entry = entryOf(effectRecipes.models, name);
	if (!entry) return undefined;
	const state = resources(scene);
	const known = state.modelLoads.get(name);
	if (known) return known;
	const { epoch } = state;
	const content = { textures: entry.textures, assetBase: EFFECTS };
	const load: ModelLoad = {
		result: readBytes(EFFECTS + entry.file).then(
			(bytes) => {
				if (state.epoch !== epoch) return;
				try {
					load.template = buildModel(scene, parseModel(bytes, content), name, state.modelMaterials, content);
				} catch (error) {
					console.warn(`[HV_GAME] Skill model unavailable: ${messageOf(error)}`);
				}
			},
			() => {},
		),
	};
	state.modelLoads.set(name, load);
	return load;
}

export const model: RowBuilder = (scene, row, point, options) => {
	const name = String(row.model);
	const load = loadModel(scene, name);
	if (!load) return undefined;
	let root: TransformNode | undefined;
	const effect = begin(scene, point, showing(row, options), {
		draw() {
			root?.position.set(effect.point.x, effect.point.y, effect.point.z);
		},
		end: () => root?.dispose(),
	});
	void load.result.then(() => {
		if (!load.template || effect.disposed) return;
		const { x, y, z } = effect.point;
		root = placeModel(load.template, `hvEffectModel_${name}`, [x, y, z], null, MODEL_SIZE, scene);
	});
	return effect;
};
