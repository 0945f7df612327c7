// The capital at dusk behind the account screens. It hangs behind the whole interface rather than in it, so it can
// drift slowly without the interface being drawn anew.

import { Layer, type Scene, Texture } from "../engine/core";
import { hangBeforeCurtain } from "../engine/curtain";
import type { AdvancedDynamicTexture } from "../engine/gui";
import { clock } from "../shell/clock";

const PICTURE = "app:///assets/hv/title.jpg";
const PICTURE_SHAPE = 16 / 9;
/** Where the tower stands: a screen too narrow for the whole town shows it. */
const TOWER = 0.445;
/** How much of the picture is kept back as room to drift in. */
const DRIFT_ROOM = 0.04;
const DRIFT_SECONDS = 70;

export function hangTitleScene(scene: Scene, screen: AdvancedDynamicTexture): void {
	const layer = new Layer("titleScene", null, scene, true);
	const picture = new Texture(PICTURE, scene, { noMipmap: true });
	layer.texture = picture;
	layer.isEnabled = false;
	hangBeforeCurtain(layer, scene);
	const drift = scene.onBeforeRenderObservable.add(() => {
		layer.isEnabled = screen.rootContainer.isVisible && picture.isReady();
		if (!layer.isEnabled) return;
		const engine = scene.getEngine();
		const shape = engine.getRenderWidth() / engine.getRenderHeight() / PICTURE_SHAPE;
		const wide = Math.min(1, shape) * (1 - DRIFT_ROOM);
		const high = Math.min(1, 1 / shape) * (1 - DRIFT_ROOM);
		const turn = (clock() / 1000 / DRIFT_SECONDS) * 2 * Math.PI;
		const sway = (DRIFT_ROOM / 2) * Math.sin(turn);
		picture.uScale = wide;
		picture.vScale = high;
		picture.uOffset = Math.min(1 - wide, Math.max(0, (shape < 0.9 ? TOWER : 0.5) - wide / 2 + sway));
		picture.vOffset = (1 - high) / 2;
	});
	screen.onDisposeObservable.addOnce(() => {
		drift.remove();
		layer.dispose();
	});
}
