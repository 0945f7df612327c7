/*
 * Draws a red word on a real canvas and reads the pixels back to learn where its ink lies. Both
 * tests share one scene, and the second leaves the engine and the canvas prototype changed, so
 * whatever runs after it meets those changes.
 */
import { afterAll, beforeAll, expect, test, vi } from "vitest";
import { textLayout } from "../kit/text-layout";
import { FreeCamera, Scene, Vector3 } from "./core";
import { createScreen } from "./screen";
import { createEngine } from "./start";
import { WorldText } from "./world-text";

const WIDTH = 300;
const HEIGHT = 200;

let scene: Scene;

beforeAll(() => {
	globalThis.HV_TextLayout = textLayout;
	const canvas = document.createElement("canvas");
	canvas.style.cssText = `position:fixed;left:0;top:0;width:${WIDTH}px;height:${HEIGHT}px`;
	// Has to be in the page before the engine is made, which looks its canvas up there.
	document.body.append(canvas);
	scene = new Scene(createEngine());
	scene.clearColor.set(0, 0, 0, 1);
	new FreeCamera("camera", new Vector3(0, 0, -10), scene).setTarget(Vector3.Zero());
	scene.render();
});
afterAll(() => scene.getEngine().dispose());

/** Where the ink of a word begins and ends. */
async function edges(size = 200): Promise<number[]> {
	const words = new WorldText(scene, createScreen("screen", scene), "monospace");
	const word = words.add("Jeruk", size, "#ff0000");
	// Tries again until a frame shows ink, as the shader may not be ready at first.
	const found = await vi.waitFor(async () => {
		words.draw();
		scene.render();
		const pixels = (await scene.getEngine().readPixels(0, 0, WIDTH, HEIGHT)) as Uint8Array;
		// Four bytes a pixel, red first. Ground and outline are black, so only the letters'
		// filling passes 200.
		const ink = Array.from({ length: WIDTH * HEIGHT }, (_, at) => at).filter((at) => pixels[at * 4]! > 200);
		expect(ink).not.toEqual([]);
		// Pixel 305 of rows 300 wide lies in column 5, row 1.
		return [ink.map((at) => at % WIDTH), ink.map((at) => Math.floor(at / WIDTH))];
	});
	words.remove(word);
	words.draw();
	return found.flatMap((places) => [Math.min(...places), Math.max(...places)]);
}

test("a word for which the picture has to grow is seen, too", async () => {
	const [left, right] = await edges(1600);
	expect(right! - left!).toBeGreaterThan(WIDTH / 2);
});

test("a word is seen alike where a phone's canvas can't align it, and turns it round unasked", async () => {
	const onPage = await edges();
	const engine = scene.getEngine();
	const { updateDynamicTexture } = engine;
	engine.updateDynamicTexture = function (texture, source, _isTurned, ...rest) {
		updateDynamicTexture.call(this, texture, source, true, ...rest);
	};
	// Setting either now does nothing, so letters placed by them would shift.
	for (const way of ["textBaseline", "textAlign"])
		Object.defineProperty(CanvasRenderingContext2D.prototype, way, { set() {} });
	expect(await edges()).toEqual(onPage);
});
