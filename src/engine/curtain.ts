// While a picture covers the whole screen, the world behind it is made ready but not painted: nobody would see it, and
// whatever is being read would wait for the painter.

import type { Camera } from "@babylonjs/core/Cameras/camera";
import type { BaseTexture } from "@babylonjs/core/Materials/Textures/baseTexture";
import type { AbstractMesh } from "@babylonjs/core/Meshes/abstractMesh";
import type { InstancedMesh } from "@babylonjs/core/Meshes/instancedMesh";
import type { Scene } from "@babylonjs/core/scene";
import type { AdvancedDynamicTexture } from "@babylonjs/gui/2D/advancedDynamicTexture";

/** What the engine gives everything that is drawn, and a bit that it leaves free. */
const ALL = 0x0fffffff;
const SCREENS = 0x10000000;
/** A picture that can't be had leaves a gap, no more. */
const LONGEST_WAIT = 10_000;

const ready = new WeakSet<AbstractMesh>();

let isClosed = false;

/** Tells when a picture covers the world, and when the world is seen again. */
export function drawCurtain(closed: boolean): void {
	isClosed = closed;
}

export const isCurtainClosed = (): boolean => isClosed;

/** Lets a screen be seen before the curtain. */
export function hangBeforeCurtain({ layer }: AdvancedDynamicTexture): void {
	if (layer) layer.layerMask |= SCREENS;
}

/** Before each frame: one behind the curtain is used to get on there. */
export function aimAtStage(camera: Camera): void {
	camera.layerMask = isClosed ? SCREENS : ALL;
	if (isClosed) makeReady(camera.getScene());
}

/** Begins whatever shaders can be begun. True once the whole world could be painted, with all of its pictures. */
function makeReady(scene: Scene): boolean {
	let isWhole = true;
	for (const mesh of scene.meshes) {
		// Copies of one shape share everything that can be waited for.
		const shape = mesh.isAnInstance ? (mesh as InstancedMesh).sourceMesh : mesh;
		if (ready.has(shape) || !mesh.isEnabled() || !mesh.visibility) continue;
		if (mesh.isReady(true)) ready.add(shape);
		else if (mesh.isVisible) isWhole = false;
	}
	return isWhole;
}

/** Nothing of the world appears later than the rest of it, nor do pictures that it shows by turns. */
export async function wholeWorld(scene: Scene, byTurns: readonly BaseTexture[] = []): Promise<void> {
	const until = performance.now() + LONGEST_WAIT;
	const isWhole = (): boolean => makeReady(scene) && byTurns.every((picture) => picture.isReady());
	while (!isWhole() && performance.now() < until) await new Promise((done) => setTimeout(done, 4));
}
