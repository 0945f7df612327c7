/*
 * Follows the upper edge of the camera's view down to the ground, for three screen shapes at both
 * zoom limits, and expects it to land less than 50 cells north of a player at z 0.
 */
import { NullEngine } from "@babylonjs/core/Engines/nullEngine";
import { expect, it } from "vitest";
import { FreeCamera, Scene, Vector3 } from "../engine/core";
import { aimCamera, installCamera, viewHeight } from "./camera";
import type { Gameplay } from "./gameplay";

/** Cells that a map's country goes on beyond its edge. */
const COUNTRY_BEYOND = 50;
const STANDING = 1.6;

it.each([
	["a phone held upright", 390 / 844],
	["a phone on its side", 844 / 390],
	["a desktop", 1280 / 800],
])("from a map's last cell one doesn't see the end of the world on %s", (_screen, aspect) => {
	const scene = new Scene(new NullEngine());
	const camera = new FreeCamera("camera", Vector3.Zero(), scene);
	camera.fov = viewHeight(aspect);
	const game = { camera, playerMesh: { position: new Vector3(0, STANDING, 0) } } as unknown as Gameplay;
	installCamera(game);
	for (const zoom of [game.minZoom, game.maxZoom]) {
		game.zoomFactor = zoom;
		aimCamera(game);
		// Pitch grows downwards, so the upper edge lies half the view's height above the middle.
		const highest = camera.rotation.x - camera.fov / 2;
		expect(camera.position.z + camera.position.y / Math.tan(highest)).toBeLessThan(COUNTRY_BEYOND);
		// An edge above the horizon has a negative tangent, which the distance check alone would
		// let pass.
		expect(highest).toBeGreaterThan(0);
	}
	scene.getEngine().dispose();
});
