// Pictures that were drawn here, not read from a file. When the renderer starts anew, as in a phone app that was in the
// background, they are gone. So each can be drawn again, and nobody keeps a copy of all of them for that day.

import type { ThinEngine } from "@babylonjs/core/Engines/thinEngine";
import type { InternalTexture } from "@babylonjs/core/Materials/Textures/internalTexture";
import { Texture } from "@babylonjs/core/Materials/Textures/texture";
import type { Scene } from "@babylonjs/core/scene";
import { reuse } from "./give-back";

/** Red, green, blue and alpha of each pixel, the bottom row first. */
type Pixels = Uint32Array | Uint8Array;

const RGBA = 5;

/** Bytes that a slow phone hands over without anybody noticing. */
const STRIP = 1 << 20;

interface Drawing {
	readonly width: number;
	readonly height: number;
	/** Draws it again. */
	again(): Pixels | Promise<Pixels>;
	readonly sampling?: number;
}

const bytesOf = ({ buffer, byteOffset, byteLength }: Pixels): Uint8Array =>
	new Uint8Array(buffer, byteOffset, byteLength);

/** Without pixels it is empty. */
function createTexture(scene: Scene, drawing: Drawing, pixels?: Pixels): InternalTexture {
	const { width, height, sampling = Texture.NEAREST_SAMPLINGMODE } = drawing;
	const bytes = pixels ? bytesOf(pixels) : null;
	const made = scene.getEngine().createRawTexture(bytes, width, height, RGBA, false, false, sampling);
	made._bufferView = null;
	made.onRebuildCallback = () => {
		const proxy = new Promise<InternalTexture>((done) => {
			void Promise.resolve(drawing.again()).then(
				// Its last owner may have gone meanwhile.
				(drawn) => made._hardwareTexture && done(createTexture(scene, drawing, drawn)),
				(error) => console.error("[HV_ENGINE] A picture can't be drawn again:", error),
			);
		});
		return { proxy, isReady: true, isAsync: true };
	};
	return made;
}

/** Puts pixels on the GPU, a large picture in several steps, and forgets them. The result holds one reference. */
export function* uploadPixels(scene: Scene, pixels: Pixels, drawing: Drawing): Generator<void, InternalTexture> {
	const engine = scene.getEngine() as ThinEngine;
	// Not every phone app takes a part of a picture, nor is it known when it has read all of it.
	if (!engine._gl) return createTexture(scene, drawing, pixels);
	if (pixels.byteLength <= STRIP) {
		const made = createTexture(scene, drawing, pixels);
		reuse(pixels.buffer);
		return made;
	}
	const made = createTexture(scene, drawing);
	const bytes = bytesOf(pixels);
	const { width, height } = drawing;
	const rows = Math.floor(STRIP / (width * 4));
	for (let row = 0; row < height; row += rows) {
		yield;
		const strip = bytes.subarray(row * width * 4, (row + rows) * width * 4);
		engine.updateTextureData(made, strip, 0, row, width, Math.min(rows, height - row));
	}
	reuse(pixels.buffer);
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
	const drawing = { width, height, again: reckon, sampling: Texture.BILINEAR_SAMPLINGMODE };
	const pixels = createTexture(scene, drawing, reckon());
	const made = new Texture(null, scene, { internalTexture: pixels, noMipmap: true, invertY: false });
	made.name = name;
	made.hasAlpha = true;
	made.wrapU = made.wrapV = Texture.CLAMP_ADDRESSMODE;
	return made;
}
