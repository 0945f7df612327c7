// While a picture covers the whole screen, the world behind it is made ready but not painted: nobody would see it, and
// whatever is being read would wait for the painter.

import type { Layer } from "@babylonjs/core/Layers/layer";
import type { BaseTexture } from "@babylonjs/core/Materials/Textures/baseTexture";
import type { AbstractMesh } from "@babylonjs/core/Meshes/abstractMesh";
import type { InstancedMesh } from "@babylonjs/core/Meshes/instancedMesh";
import { PrecisionDate } from "@babylonjs/core/Misc/precisionDate";
import type { Scene } from "@babylonjs/core/scene";

/** What the engine gives everything that is drawn, and a bit that it leaves free. */
const ALL = 0x0fffffff;
const SCREENS = 0x10000000;
/** A picture that can't be had leaves a gap, no more. */
const LONGEST_WAIT = 10_000;

/** Milliseconds after which no further shader is begun in one go. */
const SHARE = 8;

const stages = new WeakSet<Scene>();
const ready = new WeakSet<AbstractMesh>();

let isClosed = false;
let isOpening = false;
/** Some screen hangs before it. */
let isStage = false;

/**
 * Tells when a picture covers the world, and when the world is seen again: that is one frame later, for the screens that
 * come with it have much to paint themselves.
 */
export function drawCurtain(closed: boolean): void {
	isOpening = !closed;
	if (closed || !isStage) isClosed = closed;
}

export const isCurtainClosed = (): boolean => isClosed;

/** Lets a screen, or the picture behind it, be seen before the curtain. */
export function hangBeforeCurtain(layer: Layer, scene: Scene): void {
	layer.layerMask |= SCREENS;
	if (stages.has(scene)) return;
	stages.add(scene);
	isStage = true;
	scene.onBeforeRenderObservable.add(() => {
		if (scene.activeCamera) scene.activeCamera.layerMask = isClosed ? SCREENS : ALL;
		// Shaders are begun as soon as there is something to paint with them.
		if (isClosed) makeReady(scene);
	});
	scene.onAfterRenderObservable.add(() => {
		if (isOpening) isClosed = false;
	});
}

/** Goes on with it, and is true once the whole world could be painted, with all of its pictures. */
function makeReady(scene: Scene): boolean {
	const until = PrecisionDate.Now + SHARE;
	let isWhole = true;
	for (const mesh of scene.meshes) {
		// Copies of one shape share everything that can be waited for.
		const shape = mesh.isAnInstance ? (mesh as InstancedMesh).sourceMesh : mesh;
		if (ready.has(shape) || !mesh.isEnabled() || !mesh.visibility) continue;
		if (PrecisionDate.Now > until) return false;
		if (mesh.isReady(true)) ready.add(shape);
		else if (mesh.isVisible) isWhole = false;
	}
	return isWhole;
}

/** Nothing of the world appears later than the rest of it, nor do pictures that it shows by turns. */
export async function wholeWorld(scene: Scene, byTurns: readonly BaseTexture[] = []): Promise<void> {
	const until = PrecisionDate.Now + LONGEST_WAIT;
	const isWhole = (): boolean => makeReady(scene) && byTurns.every((picture) => picture.isReady());
	// Whoever asks has just worked hard.
	let pause = 0;
	do {
		await new Promise((done) => setTimeout(done, pause));
		pause = 4;
	} while (!isWhole() && PrecisionDate.Now < until);
}
