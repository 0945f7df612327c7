// Pictures that were drawn here, not read from a file. When the renderer starts anew, as in a phone app that was in the
// background, they are gone. So each can be drawn again, and nobody keeps a copy of all of them for that day.

import type { InternalTexture } from "@babylonjs/core/Materials/Textures/internalTexture";
import { Texture } from "@babylonjs/core/Materials/Textures/texture";
import type { Scene } from "@babylonjs/core/scene";

/** Red, green, blue and alpha of each pixel, the bottom row first. */
export type Pixels = Uint32Array | Uint8Array;

const RGBA = 5;

/** Puts pixels on the GPU. The result holds one reference. */
export function uploadPixels(
	scene: Scene,
	pixels: Pixels,
	width: number,
	height: number,
	again: () => Pixels | Promise<Pixels>,
	sampling = Texture.NEAREST_SAMPLINGMODE,
): InternalTexture {
	const upload = (drawn: Pixels): InternalTexture => {
		const bytes = new Uint8Array(drawn.buffer, drawn.byteOffset, drawn.byteLength);
		const made = scene.getEngine().createRawTexture(bytes, width, height, RGBA, false, false, sampling);
		made._bufferView = null;
		return made;
	};
	const made = upload(pixels);
	made.onRebuildCallback = () => {
		const proxy = new Promise<InternalTexture>((done) => {
			void Promise.resolve(again()).then(
				// Its last owner may have gone meanwhile.
				(drawn) => made._hardwareTexture && done(upload(drawn)),
				(error) => console.error("[HV_ENGINE] A picture can't be drawn again:", error),
			);
		});
		return { proxy, isReady: true, isAsync: true };
	};
	return made;
}

/** A texture whose pixels are reckoned. */
export function reckonedTexture(
	name: string,
	scene: Scene,
	width: number,
	height: number,
	reckon: () => Uint8Array,
): Texture {
	const pixels = uploadPixels(scene, reckon(), width, height, reckon, Texture.BILINEAR_SAMPLINGMODE);
	const made = new Texture(null, scene, { internalTexture: pixels, noMipmap: true, invertY: false });
	made.name = name;
	made.hasAlpha = true;
	made.wrapU = made.wrapV = Texture.CLAMP_ADDRESSMODE;
	return made;
}
