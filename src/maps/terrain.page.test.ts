// The ground as the player sees it, drawn by a real browser.

import { afterAll, beforeAll, expect, test, vi } from "vitest";
import { DirectionalLight, FreeCamera, type Mesh, Scene, Vector3 } from "../engine/core";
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
	canvas.style.cssText = "width:200px;height:200px";
	document.body.append(canvas);
	scene = new Scene(createEngine());
});
afterAll(() => scene.getEngine().dispose());

/** A plain ground of two cells in a row, so that only the light tells its sides apart. */
function ground(cells: Parameters<typeof groundFile>[2]): Mesh {
	return buildTerrain(scene, parseGround(groundFile(1, 2, cells)), WHITE);
}

async function brightness(x: number, y: number): Promise<number> {
	scene.render();
	const pixels = (await scene.getEngine().readPixels(x, y, 1, 1)) as Uint8Array;
	return pixels[0]!;
}

test("a wall is lit evenly, as brightly as its side towards the light deserves", async () => {
	const camera = new FreeCamera("camera", new Vector3(0, 1, -5), scene);
	camera.setTarget(new Vector3(0, 1, 0));
	const light = new DirectionalLight("sun", new Vector3(0, 0, 1), scene);
	light.intensity = 0.8;
	// The second cell lies two units higher; the wall between them faces the camera.
	const high = [-10, -10, -10, -10];
	const mesh = ground([{ front: 0 }, { heights: high }]);
	await scene.whenReadyAsync();
	const corners = await Promise.all(
		[
			[80, 80],
			[120, 120],
			[80, 120],
			[120, 80],
		].map(([x, y]) => brightness(x!, y!)),
	);
	for (const corner of corners) expect(corner).toBeGreaterThan(190);
	mesh.dispose(false, true);

	camera.position.set(0, 6, -1);
	camera.setTarget(new Vector3(0, 0, -1.01));
	light.direction.set(0, -1, 0);
	ground([]);
	await scene.whenReadyAsync();
	expect(await brightness(100, 100)).toBeGreaterThan(190);
});
