// What effects look like once they are painted: only a browser compiles their shader.

import { afterAll, beforeAll, expect, test } from "vitest";
import { Constants, FreeCamera, RawTexture, Scene, Texture, Vector3 } from "../engine/core";
import { createEngine } from "../engine/start";
import type { EffectPlane } from "./planes";
import { skillEffects as fx } from "./skill-effects";

const SIZE = 64;
const [RED, GREEN, BLUE, CLEAR] = [
	[255, 0, 0, 255],
	[0, 255, 0, 255],
	[0, 0, 255, 255],
	[0, 0, 0, 0],
];

let scene: Scene;
let picture: Texture;
beforeAll(() => {
	const canvas = document.createElement("canvas");
	canvas.style.cssText = `width:${SIZE}px;height:${SIZE}px`;
	document.body.append(canvas);
	const engine = createEngine();
	engine.setSize(SIZE, SIZE);
	scene = new Scene(engine);
	scene.clearColor.set(0.2, 0.2, 0.2, 1);
	const camera = new FreeCamera("camera", new Vector3(0, 0, -1), scene);
	camera.fov = Math.PI / 2;
	camera.minZ = 0.1;
	// The lower row comes first.
	const pixels = new Uint8Array([BLUE!, CLEAR!, RED!, GREEN!].flat());
	picture = RawTexture.CreateRGBATexture(pixels, 2, 2, scene, false, false, Texture.NEAREST_SAMPLINGMODE);
});
afterAll(() => scene.getEngine().dispose());

/** The colours in the middle of the view's quarters: above from left to right, then below. */
async function seen(): Promise<number[][]> {
	await scene.whenReadyAsync();
	scene.render();
	const at = async (x: number, y: number): Promise<number[]> => [
		...((await scene.getEngine().readPixels(x * SIZE, y * SIZE, 1, 1)) as Uint8Array).slice(0, 3),
	];
	return Promise.all([at(0.25, 0.75), at(0.75, 0.75), at(0.25, 0.25), at(0.75, 0.25)]);
}

test("a picture stands upright in its colour, however it is placed, and lets through what is behind it", async () => {
	const plane: EffectPlane = fx.plane(scene, "hvTried", picture);
	plane.paint.alphaMode = Constants.ALPHA_COMBINE;
	plane.scaling.setAll(2);
	const grey = [51, 51, 51];
	const upright = [[255, 0, 0], [0, 255, 0], [0, 0, 255], grey];
	expect(await seen()).toEqual(upright);

	fx.resources(scene).planes.lookFromCamera();
	plane.lay({ x: 0, y: 0, z: 0 }, { wideX: 2, wideY: 0, highX: 0, highY: 2, right: 0, up: 0 });
	expect(await seen()).toEqual(upright);

	plane.paint.tint.set(1, 1, 0);
	plane.paint.opacity = 0.4;
	plane.paint.alphaMode = Constants.ALPHA_ADD;
	expect(await seen()).toEqual([[153, 51, 51], [51, 153, 51], grey, grey]);
});
