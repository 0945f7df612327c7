// Pictures of a whole map's ground or houses. A page's engine would unpack each within one frame, which then takes many
// times its time. So it is unpacked beside the game, and goes to the graphics card a strip at a time.

import type { ThinEngine } from "@babylonjs/core/Engines/thinEngine";
import { InternalTexture, InternalTextureSource } from "@babylonjs/core/Materials/Textures/internalTexture";
import { Texture } from "@babylonjs/core/Materials/Textures/texture";
import { FileToolsOptions } from "@babylonjs/core/Misc/fileTools";
import type { Scene } from "@babylonjs/core/scene";
import { unpackPicture } from "./unpack";

/** Rows of pixels that a slow phone hands over without anybody noticing. */
const STRIP = 192;

/** With mipmaps, its top row at v = 0. */
export function largeTexture(address: string, scene: Scene): Texture {
	const engine = scene.getEngine() as ThinEngine;
	const isThere = engine.getLoadedTexturesCache().some(({ url, _loadError }) => url === address && !_loadError);
	// The texture finds it there, finished or not, as it finds those that others have loaded.
	if (engine._gl && engine.webGLVersion > 1 && !isThere) load(engine, address);
	return new Texture(address, scene, false, false);
}

function load(engine: ThinEngine, address: string): void {
	const pixels = new InternalTexture(engine, InternalTextureSource.Url);
	Object.assign(pixels, { url: address, generateMipMaps: true, samplingMode: Texture.TRILINEAR_SAMPLINGMODE });
	// Held by nobody yet.
	pixels._references = 0;
	engine.getLoadedTexturesCache().push(pixels);
	fill(engine, pixels, address).catch((exception) => {
		const error = { message: `${address} can't be had`, exception };
		pixels._loadError = error;
		pixels.onErrorObservable.notifyObservers(error);
	});
}

async function fill(engine: ThinEngine, pixels: InternalTexture, address: string): Promise<void> {
	const file = await fetch(FileToolsOptions.PreprocessUrl(address));
	if (!file.ok) throw new Error(`${file.status}`);
	const picture = await unpackPicture(await file.blob());
	const { width, height } = picture;
	const { _gl: gl } = engine;
	Object.assign(pixels, { width, height, baseWidth: width, baseHeight: height });
	for (let row = -STRIP; row < height; row += STRIP) {
		// Its owner may have gone meanwhile.
		if (!pixels._hardwareTexture) return picture.close();
		engine._bindTextureDirectly(gl.TEXTURE_2D, pixels, true);
		if (row < 0) gl.texImage2D(gl.TEXTURE_2D, 0, gl.RGBA8, width, height, 0, gl.RGBA, gl.UNSIGNED_BYTE, null);
		else {
			engine._unpackFlipY(false);
			gl.pixelStorei(gl.UNPACK_SKIP_ROWS, row);
			const high = Math.min(STRIP, height - row);
			gl.texSubImage2D(gl.TEXTURE_2D, 0, 0, row, width, high, gl.RGBA, gl.UNSIGNED_BYTE, picture);
			gl.pixelStorei(gl.UNPACK_SKIP_ROWS, 0);
		}
		engine._bindTextureDirectly(gl.TEXTURE_2D, null);
		await new Promise((done) => setTimeout(done));
	}
	picture.close();
	if (!pixels._hardwareTexture) return;
	engine.updateTextureSamplingMode(pixels.samplingMode, pixels, true);
	pixels.isReady = true;
	pixels.onLoadedObservable.notifyObservers(pixels);
}
