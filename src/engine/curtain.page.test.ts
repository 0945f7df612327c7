// What is seen before the curtain, and of the world when it opens.

import { afterAll, expect, test } from "vitest";
import { Color3, Color4, FreeCamera, Scene, StandardMaterial, Texture, Vector3 } from "./core";
import { drawCurtain, wholeWorld } from "./curtain";
import { Rectangle } from "./gui";
import { createScreen } from "./screen";
import { CreatePlane } from "./shapes";
import { createEngine } from "./start";

/**
 * Renders a small scene, a blue sign on a screen before a red wall in the world, and reads single
 * pixels to tell which is painted while the curtain is closed and after it opens. Each reading
 * renders a frame of its own first, so it also drives the curtain's render observers.
 */
const canvas = document.createElement("canvas");
canvas.style.cssText = "width:64px;height:64px";
document.body.append(canvas);
const engine = createEngine();
const scene = new Scene(engine);
new FreeCamera("camera", new Vector3(0, 0, -10), scene);
afterAll(() => engine.dispose());

async function colourAt(x: number): Promise<string> {
	scene.render();
	const [red, green, blue] = new Uint8Array((await engine.readPixels(x, 32, 1, 1)).buffer);
	return new Color3(red! / 255, green! / 255, blue! / 255).toHexString();
}

test("screens are painted before a closed curtain, and the world is whole in the first frame after it", async () => {
	scene.clearColor = new Color4(0, 0, 0, 1);
	const screen = createScreen("screen", scene);
	const sign = new Rectangle("sign");
	// Covers the left 32 of 64 pixels, so x = 16 reads the sign and x = 48 what lies beside it.
	Object.assign(sign, { width: "50%", horizontalAlignment: 0, background: "#0000FF", thickness: 0 });
	screen.addControl(sign);
	const wall = CreatePlane("wall", { size: 50 }, scene);
	const paint = new StandardMaterial("paint", scene);
	paint.disableLighting = true;
	paint.emissiveColor = Color3.White();
	wall.material = paint;

	const red = await new Promise<Blob | null>((done) => {
		const picture = document.createElement("canvas");
		const context = picture.getContext("2d")!;
		context.fillStyle = "#FF0000";
		context.fillRect(0, 0, picture.width, picture.height);
		picture.toBlob(done);
	});
	paint.diffuseTexture = new Texture(URL.createObjectURL(red!), scene);

	drawCurtain(true);
	await expect.poll(() => colourAt(16)).toBe("#0000FF");
	// The wall fills the view, yet only the clear colour shows, as the closed curtain leaves the
	// camera the mask SCREENS.
	expect(await colourAt(48)).toBe("#000000");
	await wholeWorld(scene);
	// With a screen hung, isClosed stays true until the next frame has been rendered.
	drawCurtain(false);
	// The screens have this frame to themselves.
	scene.render();
	expect([await colourAt(16), await colourAt(48)]).toEqual(["#0000FF", "#FF0000"]);
});
