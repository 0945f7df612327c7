// A picture that fills the screen behind an interface. It hangs behind rather than in it, so it can move without the
// interface being painted anew, and the interface changes without a large picture being painted each time.

import { Layer } from "@babylonjs/core/Layers/layer";
import type { AdvancedDynamicTexture } from "@babylonjs/gui/2D/advancedDynamicTexture";
import type { Area } from "./area";
import { hangBeforeCurtain } from "./curtain";
import { largeTexture } from "./large-texture";

/** A part of the picture, from 0 to 1 and from its upper left corner. */
interface Seen extends Area {
	/** It hides the interface, which is painted behind it. */
	isBefore?: boolean;
}

/**
 * Asks in every frame which part of the picture shall be seen; nothing while it isn't seen at all. `shape` is how wide the
 * screen is for its height.
 */
export function hangBackdrop(
	address: string,
	screen: AdvancedDynamicTexture,
	partFor: (shape: number) => Seen | undefined,
): void {
	const scene = screen.getScene()!;
	const engine = scene.getEngine();
	const layer = new Layer("backdrop", null, scene, true);
	const picture = largeTexture(address, scene);
	layer.texture = picture;
	layer.isEnabled = false;
	hangBeforeCurtain(layer, scene);
	const step = scene.onBeforeRenderObservable.add(() => {
		const isSeen = screen.rootContainer.isVisible && picture.isReady();
		const part = isSeen ? partFor(engine.getRenderWidth() / engine.getRenderHeight()) : undefined;
		layer.isEnabled = part !== undefined;
		if (!part) return;
		layer.isBackground = !part.isBefore;
		picture.uScale = part.width;
		picture.uOffset = part.left;
		// Its top row lies at 0, and a layer is drawn from the bottom up.
		picture.vScale = -part.height;
		picture.vOffset = part.top + part.height;
	});
	screen.onDisposeObservable.addOnce(() => {
		step.remove();
		layer.dispose();
	});
}
