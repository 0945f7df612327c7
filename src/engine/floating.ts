// A small piece of the GUI on a surface of its own. Moving it draws nothing anew, whatever windows lie below it.

import { Layer } from "@babylonjs/core/Layers/layer";
import type { Scene } from "@babylonjs/core/scene";
import { AdvancedDynamicTexture } from "@babylonjs/gui/2D/advancedDynamicTexture";
import type { Control } from "@babylonjs/gui/2D/controls/control";

/** Pixels of the surface, whatever the size at which it is shown. */
const FINENESS = 192;

export class Floating {
	private readonly layer: Layer;
	private readonly surface: AdvancedDynamicTexture;

	/** `content` fills a square whose sides measure `size` units of the GUI. */
	constructor(
		name: string,
		private readonly size: number,
		content: Control,
		private readonly scene: Scene,
	) {
		this.surface = new AdvancedDynamicTexture(name, FINENESS, FINENESS, scene, false);
		this.surface.idealWidth = size;
		this.surface.addControl(content);
		this.layer = new Layer(name, null, scene, false);
		this.layer.texture = this.surface;
		this.layer.isEnabled = false;
	}

	/** Shows it with its middle where the pointer is. */
	showAt(x: number, y: number, pixelsPerUnit: number): void {
		const engine = this.scene.getEngine();
		const sharpness = engine.getHardwareScalingLevel();
		const width = engine.getRenderWidth() * sharpness || 1;
		const height = engine.getRenderHeight() * sharpness || 1;
		const side = this.size * pixelsPerUnit;
		const across = side / width;
		const up = side / height;
		this.layer.scale.set(across, up);
		this.layer.offset.set((2 * x) / width - 1, 1 - (2 * y) / height);
		// A layer cuts its picture out of one that covers the screen; ours covers the layer.
		this.surface.uScale = 1 / across;
		this.surface.vScale = 1 / up;
		this.surface.uOffset = 0.5 - x / width / across;
		this.surface.vOffset = 0.5 - (1 - y / height) / up;
		this.layer.isEnabled = true;
	}

	hide(): void {
		this.layer.isEnabled = false;
	}
}
