// Pixel art that figures are made of. A texture may hold many trimmed frames side by side: then it says which window of
// it is shown, and how that lies on the plane. Planes that show such a texture are drawn by the crowd they belong to.

import type { InternalTexture } from "@babylonjs/core/Materials/Textures/internalTexture";
import { Texture } from "@babylonjs/core/Materials/Textures/texture";
import type { Scene } from "@babylonjs/core/scene";

export type { InternalTexture };

/** How a figure's plane stands, in world units. */
export interface Stance {
	/** From the ground up to the middle of the plane, or of the plane that it hangs from. */
	middle: number;
	/** From the ground up to where the feet are painted. */
	feet: number;
	/** How wide a shade it casts, as a share of the plane's width. */
	shade: number;
}

export const ON_ITS_EDGE: Stance = { middle: 0, feet: 0, shade: 0 };

export type Four = [number, number, number, number];

export class PixelArtTexture extends Texture {
	private readonly whole: Four = [0, 0, 0, 0];
	private readonly spread: Four = [0, 0, 0, 0];

	/** Takes over one of the references held on the GPU texture. */
	constructor(
		scene: Scene,
		pixels: InternalTexture,
		readonly stance: Stance = ON_ITS_EDGE,
	) {
		super(null, scene, true, false, Texture.NEAREST_SAMPLINGMODE);
		this._texture = pixels;
		// The setter would look for the texture in every material of the scene, though nobody can have one so new.
		(this as unknown as { _hasAlpha: boolean })._hasAlpha = true;
		this.wrapU = Texture.CLAMP_ADDRESSMODE;
		this.wrapV = Texture.CLAMP_ADDRESSMODE;
	}

	/** Left, bottom, right and top of what is shown, in pixels of the texture. */
	get window(): Readonly<Four> {
		this.whole[2] = this._texture!.width;
		this.whole[3] = this._texture!.height;
		return this.whole;
	}

	/** Pixels across and up the whole plane, then the pixel at its lower left corner. */
	get placing(): Readonly<Four> {
		this.spread[0] = this._texture!.width;
		this.spread[1] = this._texture!.height;
		return this.spread;
	}
}

/** The pixels of a picture file; nothing is drawn before it has come. */
export const loadPixels = (scene: Scene, address: string): InternalTexture =>
	scene.getEngine().createTexture(address, true, true, scene, Texture.NEAREST_SAMPLINGMODE);
