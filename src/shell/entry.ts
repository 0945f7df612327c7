// What closes start-up: the engine, its one scene, and the loop that draws it.

import { DirectionalLight, FreeCamera, HemisphericLight, Scene, Vector3 } from "../engine/core";
import { routeFileReads } from "../engine/files";
import { createEngine, keepDrawing } from "../engine/start";
import { NIGHT, runBootFlow } from "./boot-flow";
import { publish } from "./globals";
import { tellHost } from "./host-channel";

export function startClient(): void {
	const engine = createEngine();
	const scene = new Scene(engine);
	scene.clearColor = NIGHT.clone();
	const camera = new FreeCamera("camera", new Vector3(0, 3, -15), scene);
	camera.maxZ = 100000;
	scene.activeCamera = camera;
	publish("hvScene", scene);
	publish("hvCamera", camera);

	routeFileReads((path) => globalThis.HV_ContentPacks?.assetPath(path) ?? path);

	new HemisphericLight("light", new Vector3(0, 1, 0), scene).intensity = 0.8;
	new DirectionalLight("sun", new Vector3(-1, -0.5, 1), scene).intensity = 0.6;

	void runBootFlow();
	keepDrawing(engine, () => drawFrame(scene));
	tellHost("__JS_PATCH_READY__");
}

/** One frame. Everything the game does per frame runs inside it, so its errors are reported here. */
export function drawFrame(scene: Pick<Scene, "render">): void {
	try {
		scene.render();
	} catch (error) {
		globalThis.HV_Diagnostics?.error(error);
		throw error;
	}
}
