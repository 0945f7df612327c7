// Pictures of a whole map's ground or houses. In a page the engine would unpack each within one frame, which then takes
// several times its time; here the browser does it beside the game.

import { Texture } from "@babylonjs/core/Materials/Textures/texture";
import type { Scene } from "@babylonjs/core/scene";

/** With mipmaps, its top row at v = 0. */
export function largeTexture(address: string, scene: Scene): Texture {
	// The engine decides how to unpack a picture when it asks for the file.
	const features = scene.getEngine()._features;
	const usual = features.forceBitmapOverHTMLImageElement;
	features.forceBitmapOverHTMLImageElement = true;
	try {
		return new Texture(address, scene, false, false);
	} finally {
		features.forceBitmapOverHTMLImageElement = usual;
	}
}
