// The ground as the player sees it, drawn by a real browser.

import { afterAll, beforeAll, expect, test, vi } from "vitest";
import { DirectionalLight, FreeCamera, Scene, Vector3 } from "../engine/core";
import { createEngine } from "../engine/start";
import { parseGround } from "./ground-file";
import { groundFile } from "./map-files.fixture";
import { buildTerrain } from "./terrain";

const WHITE =
	"data:image/png;base64,iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAIAAACQd1PeAAAACXBIWXMAAAPoAAAD6AG1e1JrAAAADElEQVQImWP4//8/AAX+Av5Y8msOAAAAAElFTkSuQmCC";

let scene: Scene;
beforeAll(() => {
	vi.spyOn(console, "log").mockImplementation(() => {});
	const canvas = document.createElement("canvas");
	// At this size, the pixel read at 100, 100 lies near the middle of the view.
	canvas.style.cssText = "width:200px;height:200px";
	document.body.append(canvas);
	scene = new Scene(createEngine());
});
afterAll(() => scene.getEngine().dispose());

test("the ground is lit by a light from above", async () => {
	const camera = new FreeCamera("camera", new Vector3(0, 6, -1), scene);
	// A hair off the vertical: a view straight down would run along the camera's own up axis and
	// leave its turn undefined.
	camera.setTarget(new Vector3(0, 0, -1.01));
	new DirectionalLight("sun", new Vector3(0, -1, 0), scene).intensity = 0.8;
	buildTerrain(scene, parseGround(groundFile(1, 2)), WHITE);
	// Until textures and shaders are ready, a render may leave the ground out and the pixel would
	// show the background.
	await scene.whenReadyAsync();
	scene.render();
	const pixels = (await scene.getEngine().readPixels(100, 100, 1, 1)) as Uint8Array;
	// A white surface facing the light squarely gives about 0.8 * 255 = 204, so 190 leaves some
	// room. With its normals turned down, the ground would get nothing from this light.
	expect(pixels[0]).toBeGreaterThan(190);
});
