// Every map that ships, loaded from its real files: whole, and with all that it names.

import { existsSync } from "node:fs";
import { readFile } from "node:fs/promises";
import { fileURLToPath } from "node:url";
import { NullEngine } from "@babylonjs/core/Engines/nullEngine";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { contentManifest } from "../data/content-manifest";
import { worldWarps } from "../data/warps";
import { FreeCamera, Scene, type Texture, Vector3 } from "../engine/core";
import { mapLoader } from "./map-loader";

const fileOf = (path: string): string => fileURLToPath(new URL(path.replace("app:///", "../../"), import.meta.url));
// Vitest lifts this call above the imports, so the map loader already gets this reader. fileOf is
// first needed when a file is read, and by then it is set.
vi.mock("../engine/files", () => ({
	// The copy gives a buffer of exactly the file's bytes; the memory behind a Node Buffer may be
	// larger than the file.
	readBytes: async (path: string) => new Uint8Array(await readFile(fileOf(path))).buffer,
}));

let scene: Scene;
beforeEach(() => {
	vi.spyOn(console, "log").mockImplementation(() => {});
	vi.stubGlobal("HV_CONTENT_MANIFEST", contentManifest);
	scene = new Scene(new NullEngine());
	new FreeCamera("camera", Vector3.Zero(), scene);
});
afterEach(() => {
	// Disposing the engine takes its scenes along, so each test starts with none left over.
	scene.getEngine().dispose();
	vi.unstubAllGlobals();
	vi.restoreAllMocks();
});

it.each(contentManifest.starterMaps)("%s stands whole, and its warps can be reached", async (name) => {
	const map = await mapLoader.loadMap(scene, name);
	expect(map).toMatchObject({ terrainMesh: expect.anything(), gat: expect.anything(), rsw: expect.anything() });
	const models = await mapLoader.spawnPlazaObjects(scene, map.rsw, map.gat, undefined, undefined, map.content);
	// One entry is due for every model the world file places, so a model that could not be built
	// shows as a shorter list.
	expect(models).toHaveLength(map.rsw!.models.length);
	// The null engine draws nothing and loads no pictures, so a missing one would go unnoticed;
	// its address is looked up on the disk instead.
	const missing = scene.textures.map((texture) => (texture as Texture).url!).filter((url) => !existsSync(fileOf(url)));
	expect(missing).toEqual([]);
	// Whoever comes in at a far end sees everything, too: nothing is added while one walks.
	const { halfW, halfH } = map.gat!;
	// Warps are listed by the map they leave from, so all lists are searched for those that arrive
	// here.
	for (const { targetMap, targetX, targetY } of Object.values(worldWarps).flat())
		if (targetMap === name) {
			// Models are placed from the map's middle, warp targets from its corner. With halfW
			// 100, a model at x 50 and a target at 120 are 50 - 120 + 100 = 30 apart.
			const tooFar = map.rsw!.models.filter(
				({ pos: [x, , z] }) => Math.hypot(x! - targetX + halfW, z! - targetY + halfH) > 350,
			);
			// Comparing a list with an empty one, rather than a count with zero, makes a failure
			// print which models are too far from which target.
			expect(tooFar.map(({ file, pos }) => [file, pos, targetX, targetY])).toEqual([]);
		}
	// Now the warps that leave this map; a map without any passes. The name stands on both sides
	// only so that a failure tells which warp it was.
	for (const warp of worldWarps[name] ?? [])
		expect([warp.name, map.gat!.findNearestWalkableCell(warp.x, warp.y, 2)]).toEqual([warp.name, expect.anything()]);
});

it("shows the capital without its list of contents, too", async () => {
	vi.stubGlobal("HV_CONTENT_MANIFEST", undefined);
	const { rsw, gat } = await mapLoader.loadMap(scene, "dovezave");
	const models = await mapLoader.spawnPlazaObjects(scene, rsw, gat);
	expect(models).toHaveLength(rsw!.models.length);
	// A material without any texture would be a model whose pictures were not found.
	expect(models.materials.filter((material) => !material.getActiveTextures().length)).toEqual([]);
});
