// A small piece of the GUI on a surface of its own. Moving it draws nothing anew, whatever windows lie below it.

import { Layer } from "@babylonjs/core/Layers/layer";
import type { Scene } from "@babylonjs/core/scene";
import { AdvancedDynamicTexture } from "@babylonjs/gui/2D/advancedDynamicTexture";
import type { Control } from "@babylonjs/gui/2D/controls/control";

export class Floating {
	private readonly layer: Layer;
	readonly surface: AdvancedDynamicTexture;
	private isBelow = false;

	/** `content` fills a square whose sides measure `size` units of the GUI. It lies above all screens. */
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

	/** Lays it below all screens, or above them again. */
	lay(isBelow: boolean): void {
		if (isBelow === this.isBelow) return;
		this.isBelow = isBelow;
		const { layers } = this.scene;
		layers.splice(layers.indexOf(this.layer), 1);
		if (isBelow) layers.unshift(this.layer);
		else layers.push(this.layer);
	}

	/** Lays it above all others, too. */
	raise(): void {
		this.isBelow = false;
		const { layers } = this.scene;
		if (layers[layers.length - 1] !== this.layer) layers.push(...layers.splice(layers.indexOf(this.layer), 1));
	}

	/** Shows it with its middle where the pointer is, above all else. */
	showAt(x: number, y: number, pixelsPerUnit: number): void {
		this.raise();
		const sharpness = this.scene.getEngine().getHardwareScalingLevel();
		const side = Math.round((this.size * pixelsPerUnit) / sharpness);
		this.cover(Math.round(x / sharpness - side / 2), Math.round(y / sharpness - side / 2), side);
	}

	/** Shows it in this part of the screen, in the renderer's own pixels: whole ones keep it sharp. */
	cover(left: number, top: number, width: number, height = width, alpha = 1): void {
		const engine = this.scene.getEngine();
		const size = this.surface.getSize();
		if (size.width !== width || size.height !== height) {
			this.surface.scaleTo(width, height);
			// Texts would keep their letters' size.
			this.surface.rootContainer._markAllAsDirty();
		}
		const across = width / (engine.getRenderWidth() || 1);
		const up = height / (engine.getRenderHeight() || 1);
		const x = (left / width + 0.5) * across;
		const y = 1 - (top / height + 0.5) * up;
		this.layer.scale.set(across, up);
		this.layer.offset.set(2 * x - 1, 2 * y - 1);
		// A layer cuts its picture out of one that covers the screen; ours covers the layer.
		this.surface.uScale = 1 / across;
		this.surface.vScale = 1 / up;
		this.surface.uOffset = 0.5 - x / across;
		this.surface.vOffset = 0.5 - y / up;
		this.layer.color.a = alpha;
		this.layer.isEnabled = true;
	}

	/** Draws the content anew. */
	refresh(): void {
		this.surface.markAsDirty();
	}

	hide(): void {
		this.layer.isEnabled = false;
	}

	dispose(): void {
		this.layer.dispose();
	}
}
