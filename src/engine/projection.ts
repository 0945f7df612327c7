// From a point of the world to the place on a full-screen GUI where it is seen.

import { Matrix, Vector3 } from "@babylonjs/core/Maths/math.vector";
import { Viewport } from "@babylonjs/core/Maths/math.viewport";
import type { Scene } from "@babylonjs/core/scene";
import type { AdvancedDynamicTexture } from "@babylonjs/gui/2D/advancedDynamicTexture";

const ITSELF = Matrix.Identity();
const point = new Vector3();
const seen = new Vector3();
const view = new Viewport(0, 0, 1, 1);

/**
 * Sets `place` to the point's offset from the screen's middle, in the GUI's own units, which are not the renderer's
 * pixels. False where the camera doesn't see it: behind it, or too far away.
 */
export function placeOnScreen(
	screen: AdvancedDynamicTexture,
	scene: Scene,
	x: number,
	y: number,
	z: number,
	place: { x: number; y: number },
): boolean {
	const camera = scene.activeCamera;
	if (!camera) return false;
	const engine = scene.getEngine();
	const width = engine.getRenderWidth();
	const height = engine.getRenderHeight();
	camera.viewport.toGlobalToRef(width, height, view);
	Vector3.ProjectToRef(point.set(x, y, z), ITSELF, scene.getTransformMatrix(), view, seen);
	if (!(seen.z >= 0 && seen.z <= 1)) return false;
	const unit = screen.idealRatio;
	place.x = Math.round((seen.x - width / 2) / unit);
	place.y = Math.round((seen.y - height / 2) / unit);
	return true;
}

/** How many of the pixels in which the scene tells the pointer's place one unit of the GUI takes. */
export const pixelsPerUnit = (screen: AdvancedDynamicTexture): number =>
	screen.idealRatio * (screen.getScene()?.getEngine().getHardwareScalingLevel() ?? 1);
