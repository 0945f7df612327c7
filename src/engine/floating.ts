// A small piece of the GUI on a surface of its own. Moving it draws nothing anew, whatever windows lie below it.

import { Layer } from "@babylonjs/core/Layers/layer";
import type { Scene } from "@babylonjs/core/scene";
import { AdvancedDynamicTexture } from "@babylonjs/gui/2D/advancedDynamicTexture";
import type { Control } from "@babylonjs/gui/2D/controls/control";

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
		this.surface = new AdvancedDynamicTexture(name, size, size, scene, false);
		this.surface.idealWidth = size;
		this.surface.addControl(content);
		this.layer = new Layer(name, null, scene, false);
		this.layer.texture = this.surface;
		this.layer.isEnabled = false;
	}

	/** Shows it with its middle where the pointer is. */
	showAt(x: number, y: number, pixelsPerUnit: number): void {
		const sharpness = this.scene.getEngine().getHardwareScalingLevel();
		const side = Math.round((this.size * pixelsPerUnit) / sharpness);
		this.cover(Math.round(x / sharpness - side / 2), Math.round(y / sharpness - side / 2), side);
	}

	/** Shows it in this square of the screen, in the renderer's own pixels: whole ones keep it sharp. */
	cover(left: number, top: number, side: number): void {
		const engine = this.scene.getEngine();
		if (this.surface.getSize().width !== side) {
			this.surface.scaleTo(side, side);
			this.surface.markAsDirty();
		}
		const width = engine.getRenderWidth() || 1;
		const height = engine.getRenderHeight() || 1;
		const across = side / width;
		const up = side / height;
		const x = (left + side / 2) / width;
		const y = 1 - (top + side / 2) / height;
		this.layer.scale.set(across, up);
		this.layer.offset.set(2 * x - 1, 2 * y - 1);
		// A layer cuts its picture out of one that covers the screen; ours covers the layer.
		this.surface.uScale = 1 / across;
		this.surface.vScale = 1 / up;
		this.surface.uOffset = 0.5 - x / across;
		this.surface.vOffset = 0.5 - y / up;
		this.layer.isEnabled = true;
	}

	/** Draws the content anew. */
	refresh(): void {
		this.surface.markAsDirty();
	}

	hide(): void {
		this.layer.isEnabled = false;
	}
}
