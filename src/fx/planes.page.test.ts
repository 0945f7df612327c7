// What effects look like once they are painted: only a browser compiles their shader.

import { afterAll, beforeAll, expect, test } from "vitest";
import { FreeCamera, RawTexture, Scene, Texture, Vector3 } from "../engine/core";
import { createEngine } from "../engine/start";
import { Blend } from "./planes";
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
	// A fifth of 255 is 51, so the background is the grey that the test expects wherever nothing
	// is painted.
	scene.clearColor.set(0.2, 0.2, 0.2, 1);
	const camera = new FreeCamera("camera", new Vector3(0, 0, -1), scene);
	// Half of a right angle has a tangent of 1, so a plane two units wide, one unit away, fills
	// the view exactly and each of the four pixels covers a quarter.
	camera.fov = Math.PI / 2;
	// The cover laid at the end is only 0.9 away and must not be cut off by the near plane.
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
	// Rows are read from the bottom up, so 0.75 is the upper half.
	return Promise.all([at(0.25, 0.75), at(0.75, 0.75), at(0.25, 0.25), at(0.75, 0.25)]);
}

test("a picture stands upright in its colour, however it is placed, and lets through what is behind it", async () => {
	const plane = fx.plane(scene, "hvTried", picture);
	plane.blend = Blend.Over;
	const grey = [51, 51, 51];
	const upright = [[255, 0, 0], [0, 255, 0], [0, 0, 255], grey];
	const middle = { x: 0, y: 0, z: 0 };
	plane.lay(middle, 2, 2);
	expect(await seen()).toEqual(upright);

	// A quarter turn against the clock brings green from the upper right to the upper left, and
	// the clear pixel to the upper right.
	plane.lay(middle, 2, 2, Math.PI / 2);
	expect(await seen()).toEqual([[0, 255, 0], grey, [255, 0, 0], [0, 0, 255]]);

	plane.lay(middle, 2, 2);
	plane.tint.set(1, 1, 0);
	plane.opacity = 0.4;
	plane.blend = Blend.Light;
	// Light is added to the grey: 255 × 0.4 + 51 = 153. The tint has no blue, so the blue quarter
	// stays grey.
	expect(await seen()).toEqual([[153, 51, 51], [51, 153, 51], grey, grey]);

	const cover = fx.plane(scene, "hvCover", picture);
	cover.blend = Blend.Over;
	// Where the order is equal, the nearer plane is painted later and hides the first one's added
	// light.
	cover.lay({ ...middle, z: -0.1 }, 2, 2);
	expect((await seen()).slice(0, 3)).toEqual(upright.slice(0, 3));
});
