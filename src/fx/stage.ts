// Everything that effects have in one scene, and the one step a frame that moves all of them.

import type { Scene } from "../engine/core";
import type { MaterialCache, ModelTemplate } from "../maps/model-mesh";
import { clock } from "../shell/clock";
import { type Effect, type EffectInstance, feetOf, isPresent } from "./effect";
import { Pictures } from "./pictures";
import { EffectPlane, Planes } from "./planes";

export interface ModelLoad {
	result: Promise<void>;
	template?: ModelTemplate;
}

interface EffectSceneState {
	readonly scene: Scene;
	readonly pictures: Pictures;
	/** The loaded textures by their path. */
	readonly textures: Pictures["textures"];
	readonly planes: Planes;
	/** What runs, in the order in which it was started. */
	active: EffectInstance[];
	/** Sounds on their way, and those that the audio manager has from here. */
	readonly soundLoads: Map<string, Promise<boolean>>;
	readonly soundNames: Set<string>;
	readonly modelLoads: Map<string, ModelLoad>;
	modelMaterials: MaterialCache;
	/** Raised by every clearing; what was being loaded before is dropped when it comes. */
	epoch: number;
	/** When everything was moved last. */
	movedAt: number;
	tidiedAt: number;
}

/** What has not been used for this long is given back. */
const KEPT_MS = 40_000;
const TIDIED_EVERY_MS = 5000;
/** Without frames for so long, nobody is looking. */
const UNSEEN_MS = 2000;

const states = new WeakMap<Scene, EffectSceneState>();

export function resources(scene: Scene): EffectSceneState {
	const known = states.get(scene);
	if (known) return known;
	const pictures = new Pictures(scene);
	const state: EffectSceneState = {
		scene,
		pictures,
		textures: pictures.textures,
		planes: new Planes(scene),
		active: [],
		soundLoads: new Map(),
		soundNames: new Set(),
		modelLoads: new Map(),
		modelMaterials: {},
		epoch: 0,
		movedAt: clock(),
		tidiedAt: 0,
	};
	states.set(scene, state);
	scene.onDisposeObservable.addOnce(() => {
		clear(scene);
		pictures.dispose();
	});
	return state;
}

export function start<T extends EffectInstance>(scene: Scene, effect: T): T {
	const state = resources(scene);
	// A map server's fights go on under a page that is out of sight for hours, and no frame ends what they started.
	const now = clock();
	if (now - state.movedAt > UNSEEN_MS) update(scene, now);
	state.active.push(effect);
	return effect;
}

/** Ends an effect and all that hangs on it. Nothing, or one that has ended, is no trouble. */
export function remove(scene: Scene | null | undefined, effect: Effect | null | undefined): void {
	if (!scene || !effect || effect.disposed) return;
	effect.disposed = true;
	for (const child of effect.children ?? []) remove(scene, child);
	const { end, portal } = effect as EffectInstance;
	end?.();
	portal?.root.dispose();
	const { active, planes } = resources(scene);
	for (const mesh of effect.meshes) {
		if (mesh instanceof EffectPlane) planes.remove(mesh);
		else if (!mesh.isDisposed()) {
			mesh.material?.dispose();
			mesh.dispose();
		}
	}
	const at = active.indexOf(effect as EffectInstance);
	if (at >= 0) active.splice(at, 1);
}

/** Ends every effect of the scene and frees its sounds and models. Its pictures stay for the next ones. */
export function clear(scene: Scene | null | undefined): void {
	const state = scene && states.get(scene);
	if (!state) return;
	state.epoch++;
	for (const effect of [...state.active]) remove(scene, effect);
	for (const name of state.soundNames) globalThis.HV_AudioManager?.unloadSound(name);
	state.soundNames.clear();
	state.soundLoads.clear();
	for (const material of Object.values(state.modelMaterials)) material.dispose(false, true);
	state.modelMaterials = {};
	for (const { template } of state.modelLoads.values()) template?.dispose();
	state.modelLoads.clear();
}

const moving: EffectInstance[] = [];
const portals: NonNullable<EffectInstance["portal"]>[] = [];

const isLost = ({ follow, target }: EffectInstance): boolean =>
	(follow !== undefined && !isPresent(follow)) || (target !== undefined && (!isPresent(target) || !!target.isDead));

/** Takes every effect to the moment `now`. What starts meanwhile is first seen in the next frame. */
export function update(scene: Scene | null | undefined, now: number): void {
	const state = scene && states.get(scene);
	if (!state) return;
	state.movedAt = now;
	const count = state.active.length;
	for (let i = 0; i < count; i++) moving[i] = state.active[i]!;
	for (let i = 0; i < count; i++) {
		const effect = moving[i]!;
		const t = now - effect.start;
		if (effect.disposed || t < 0) continue;
		if (effect.happen) {
			effect.happen();
			remove(scene, effect);
		} else if (t >= effect.duration || isLost(effect)) remove(scene, effect);
		else {
			if (effect.follow) feetOf(effect.follow, effect.point);
			if (effect.portal) portals.push(effect.portal);
			effect.draw?.(t, now);
		}
	}
	moving.length = 0;
	if (portals.length) globalThis.HV_WarpPortal?.update(portals, now);
	portals.length = 0;
	if (now - state.tidiedAt >= TIDIED_EVERY_MS) tidy(state, now);
}

function tidy(state: EffectSceneState, now: number): void {
	state.tidiedAt = now;
	const inUse = new Set(state.active.flatMap(({ pictures }) => pictures ?? []));
	state.pictures.release(inUse, now, now - KEPT_MS);
	state.planes.release(now, now - KEPT_MS);
}
