// The capital at dusk behind the account screens. It hangs behind the whole interface rather than in it, so it can
// drift slowly without the interface being drawn anew.

import { Layer, type Scene, Texture } from "../engine/core";
import type { AdvancedDynamicTexture } from "../engine/gui";

const PICTURE = "app:///assets/hv/title.jpg";
const PICTURE_SHAPE = 16 / 9;
/** The picture hangs out over the screen's edges by this much, as room to drift in. */
const OVERHANG = 1.05;
const DRIFT_SECONDS = 70;

export function hangTitleScene(scene: Scene, screen: AdvancedDynamicTexture): void {
	const layer = new Layer("titleScene", null, scene, true);
	layer.isEnabled = false;
	layer.texture = new Texture(PICTURE, scene, { noMipmap: true });
	const drift = scene.onBeforeRenderObservable.add(() => {
		layer.isEnabled = screen.rootContainer.isVisible && Boolean(layer.texture?.isReady());
		if (!layer.isEnabled) return;
		const engine = scene.getEngine();
		const wider = engine.getRenderWidth() / engine.getRenderHeight() / PICTURE_SHAPE;
		layer.scale.set(OVERHANG * Math.max(1, 1 / wider), OVERHANG * Math.max(1, wider));
		const turn = (performance.now() / 1000 / DRIFT_SECONDS) * 2 * Math.PI;
		layer.offset.set((OVERHANG - 1) * Math.sin(turn), 0);
	});
	screen.onDisposeObservable.addOnce(() => {
		drift.remove();
		layer.dispose();
	});
}
