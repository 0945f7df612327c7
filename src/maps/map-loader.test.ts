// Maps loaded from made-up files: where they are looked for, and what is left when one can't be read.

import { NullEngine } from "@babylonjs/core/Engines/nullEngine";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { FreeCamera, Matrix, Scene, StandardMaterial, Vector3 } from "../engine/core";
import { collisionFile, groundFile, modelFile, worldFile } from "./map-files.fixture";
import { mapLoader } from "./map-loader";

/**
 * vi.mock is moved above the imports when the test runs, so the map its factory closes over has to
 * be hoisted too.
 */
const files = vi.hoisted(() => new Map<string, ArrayBuffer>());
/**
 * Paths in the order they were read, found or not, so a test can see where the loader looked.
 */
const asked: string[] = [];
vi.mock("../engine/files", () => ({
	readBytes: async (path: string) => {
		asked.push(path);
		const file = files.get(path);
		if (!file) throw new Error(`${path}: 404`);
		return file;
	},
}));

const PACKAGED = "app:///assets/hv/maps/";
const bytes = (text: string): ArrayBuffer => new TextEncoder().encode(text).buffer as ArrayBuffer;
/**
 * One triangle, 5 wide and 5 high. Model files measure downwards, so the vertex at y = -5 is its
 * top.
 */
const wall = {
	vertices: [
		[0, 0, 0],
		[5, 0, 0],
		[0, -5, 0],
	],
	faces: [[0, 1, 2, 0]],
};
/**
 * "gone.rsm" is listed here but writeMap stores no file for it, so reading it throws and its place
 * in the world stays empty.
 */
const content = { columns: 2, models: { "house.rsm": "house.rsm", "gone.rsm": "gone.rsm" }, textures: {}, files: {} };

function writeMap(folder: string, map: string): void {
	files.set(`${folder}content.json`, bytes(JSON.stringify(content)));
	files.set(`${folder}${map}.gnd`, groundFile(2, 2, [{ heights: [5, 5, 5, 5] }]));
	files.set(`${folder}${map}.gat`, collisionFile(4, Array(16).fill(0)));
	const at = (file: string, ...pos: number[]) => ({ file, pos });
	// Positions come out of the loaded world at a fifth of these numbers: 50 becomes 10 and 55
	// becomes 11, just on and just past the radius of 10 used below.
	const models = [
		at("house.rsm", 5, 0, 5),
		at("gone.rsm", 5, 0, 5),
		at("house.rsm", 0, 10, 50),
		at("house.rsm", 55, 0, 0),
	];
	files.set(`${folder}${map}.rsw`, worldFile(models));
	files.set(`${folder}models/house.rsm`, modelFile(5, ["wall.bmp"], [wall]));
}

let scene: Scene;
beforeEach(() => {
	// Silenced, but still recorded: some tests read the first console.error call to learn which
	// step failed.
	for (const log of ["log", "error"] as const) vi.spyOn(console, log).mockImplementation(() => {});
	scene = new Scene(new NullEngine());
	new FreeCamera("camera", Vector3.Zero(), scene);
	// loadMap reads content.json only while a manifest is published; the gateway test takes it
	// away again.
	vi.stubGlobal("HV_CONTENT_MANIFEST", { starterMaps: ["dovezave", "meadow"], starterAudio: [] });
	vi.stubGlobal("HV_SERVER_CONFIG", { assets: "https://gateway" });
});
afterEach(() => {
	scene.getEngine().dispose();
	files.clear();
	// Emptied in place, because the mocked readBytes keeps pushing to this same array.
	asked.length = 0;
	vi.unstubAllGlobals();
	vi.restoreAllMocks();
});

it("brings ground, grid, world and water, and frees all of it", async () => {
	writeMap(`${PACKAGED}meadow/`, "meadow");
	const map = await mapLoader.loadMap(scene, "meadow");
	expect(map).toMatchObject({ gnd: { atlasColumns: 2 }, gat: { width: 4 }, content: { base: `${PACKAGED}meadow/` } });
	expect(map.waterMesh!.name).toBe("hv_water_mesh");
	map.waterAnim!();
	map.disposeWater!();
	map.terrainMesh!.dispose(false, true);
	expect([scene.meshes.length, scene.materials.length, scene.textures.length]).toEqual([0, 0, 0]);
	// A frame may still call the animation after disposal, so this must not throw.
	map.waterAnim!();
});

// The second column is what the map then lacks. Water is built from the ground and the world, so
// losing either loses it too, while a damaged grid costs nothing but itself. Names follow the
// order of `parts`, which the filter keeps.
it.each([
	["gnd", ["gnd", "terrainMesh", "waterMesh"]],
	["gat", ["gat"]],
	["rsw", ["rsw", "waterMesh"]],
])("goes on without a damaged .%s", async (kind, missing) => {
	writeMap(`${PACKAGED}meadow/`, "meadow");
	const file = `${PACKAGED}meadow/meadow.${kind}`;
	files.set(file, files.get(file)!.slice(0, 60));
	const map = await mapLoader.loadMap(scene, "meadow");
	const parts = ["gnd", "terrainMesh", "gat", "rsw", "waterMesh"] as const;
	expect(parts.filter((part) => !map[part])).toEqual(missing);
});

it("shows an arena with its town's files and fountain, but its own cells", async () => {
	writeMap(`${PACKAGED}dovezave/`, "dovezave");
	const map = await mapLoader.loadMap(scene, "pvp_y_3-1");
	const fountain = scene.getTransformNodeByName("fountain_water_root")!;
	// Two waters are built here. The first becomes waterMesh and the fountain is parented to it,
	// so disabling the first hides both.
	expect([map.waterMesh!.name, fountain.isEnabled()]).toEqual(["hv_water_mesh", true]);
	map.waterMesh!.setEnabled(false);
	expect(fountain.isEnabled()).toBe(false);
	expect(map.terrainMesh).toBeDefined();
	// The patch is for the real town's size.
	expect(map.gat).toBeUndefined();
	// The files come from the town's folder, but the grid is parsed under the arena's own name, so
	// its size is checked against the arena's. The error is the second argument, after the
	// loader's complaint.
	expect(vi.mocked(console.error).mock.calls[0]![1]).toEqual(
		new Error("Server collision dimensions do not match pvp_y_3-1"),
	);
});

it("fails without a list of contents, and for a name that is none", async () => {
	writeMap(`${PACKAGED}meadow/`, "meadow");
	// The list is read outside the steps that may fail alone, so its absence rejects the whole
	// load.
	files.delete(`${PACKAGED}meadow/content.json`);
	await expect(mapLoader.loadMap(scene, "meadow")).rejects.toThrow("404");
	for (const name of ["../secret", "pvp-x", "", "a".repeat(33)])
		await expect(mapLoader.loadMap(scene, name)).rejects.toThrow("Nama peta tidak sah.");
});

it("looks for a map in packs, on the device, in a download and at the gateway", async () => {
	const packs = {
		assetPath: (path: string) => path,
		hasMap: (map: string) => map === "meadow",
		mapPath: (map: string) => `file:///packs/maps/${map}/`,
		nativeAvailable: () => true,
		ensureMap: vi.fn(async () => {}),
	};
	vi.stubGlobal("HV_ContentPacks", packs);
	expect(await mapLoader.resolveMapPath("meadow")).toBe("file:///packs/maps/meadow/");
	// ensureMap resolves without making hasMap true, yet the pack's folder is returned: a finished
	// download is enough.
	expect(await mapLoader.resolveMapPath("far_away")).toBe("file:///packs/maps/far_away/");
	expect(packs.ensureMap).toHaveBeenCalledWith("far_away");
	// The search itself reveals where it looks: its second path ends in "far_away.gat". With a
	// file there, the next search settles on that folder.
	files.set(asked[1]!, bytes("grid"));
	expect(await mapLoader.resolveMapPath("far_away")).toBe(asked[1]!.replace("far_away.gat", ""));
	files.clear();
	packs.nativeAvailable = () => false;
	expect(await mapLoader.resolveMapPath("far_away")).toBe("https://gateway/hv_maps/far_away/");
	packs.nativeAvailable = () => true;
	packs.ensureMap.mockRejectedValue(new Error("no pack"));
	// A failed download is passed on to the caller; there is no falling back to the gateway while
	// packs are available.
	await expect(mapLoader.resolveMapPath("far_away")).rejects.toThrow("no pack");
});

it("has the gateway prepare a remote map, and tells a file that it lacks", async () => {
	vi.stubGlobal("HV_CONTENT_MANIFEST", undefined);
	const addresses: string[] = [];
	const create = () => {
		const listeners: (() => void)[] = [];
		const request = { readyState: 0, status: 404, response: undefined };
		// Object.assign returns `request` itself, so the state that send() sets is what the loader
		// sees. Listeners run at once, whatever event they were added for.
		return Object.assign(request, {
			addEventListener: (_type: string, listener: () => void) => listeners.push(listener),
			open: (_method: string, address: string) => addresses.push(address),
			send: () => {
				request.readyState = 4;
				for (const listener of listeners) listener();
			},
		});
	};
	vi.stubGlobal("HV_HTTP", { create });
	// Even the request to prepare gets a 404 here, and loading still goes on. Each part then fails
	// by itself, which leaves an empty result.
	expect(await mapLoader.loadMap(scene, "far_away")).toEqual({});
	expect(addresses.slice(0, 2)).toEqual([
		"https://gateway/api/map/prepare?name=far_away",
		"https://gateway/hv_maps/far_away/far_away.gnd",
	]);
	expect(vi.mocked(console.error).mock.calls[0]![1]).toEqual(new Error(`HTTP error 404 on ${addresses[1]}`));
});

it("places the models around the player, each file read and built once", async () => {
	writeMap(`${PACKAGED}meadow/`, "meadow");
	const { rsw, gat, content: listed } = await mapLoader.loadMap(scene, "meadow");
	const models = await mapLoader.spawnPlazaObjects(
		scene,
		rsw,
		{ ...gat!, getAltitude: () => 3 },
		{ x: 0, z: 0 },
		10,
		listed,
	);
	// The first model has y = 0 and so stands on the ground at 3; the third has y = 2, which is
	// turned to -2 without asking the grid. Its distance is exactly 10, which still counts as
	// near. The number in a name is the place among the near models, so the gap left by "gone.rsm"
	// shows as a missing 1.
	expect(models.map((model) => [model.name, ...model.position.asArray()])).toEqual([
		["house.rsm_0", 1, 3, 1],
		["house.rsm_2", 0, -2, 10],
	]);
	expect(asked.filter((path) => path.endsWith("house.rsm"))).toHaveLength(1);
	expect([models.templates.length, models.materials.length]).toEqual([1, 1]);
	expect(models.materials[0]).toBeInstanceOf(StandardMaterial);
	// The copies, the templates and the materials each need disposing by the owner; afterwards
	// just the map's own meshes remain.
	for (const part of [...models, ...models.templates, ...models.materials]) part.dispose();
	expect(scene.meshes.map((mesh) => mesh.name)).toEqual(["dovezave_gnd_ground", "hv_water_mesh"]);
	expect(await mapLoader.spawnPlazaObjects(scene, { ...rsw!, models: [] })).toHaveLength(0);
});

it("turns a model about the upright axis first, then about x, then about z", async () => {
	writeMap(`${PACKAGED}meadow/`, "meadow");
	const { rsw, content: listed } = await mapLoader.loadMap(scene, "meadow");
	// Scale 1 keeps the turned vector at unit length, so it can be compared directly.
	const turned = { ...rsw!, models: [{ ...rsw!.models[0]!, rot: [90, 90, 0], scale: [1, 1, 1] }] };
	const [model] = await mapLoader.spawnPlazaObjects(scene, turned, undefined, undefined, undefined, listed);
	const turn = model!.computeWorldMatrix(true);
	const step = Vector3.TransformNormal(Vector3.Right(), turn);
	// Babylon multiplies row vectors, so the left matrix acts first: (1, 0, 0) goes to (0, 0, -1)
	// about y, then to (0, 1, 0) about x. In the other order it would end at (0, 0, -1).
	const expected = Vector3.TransformNormal(
		Vector3.Right(),
		Matrix.RotationY(Math.PI / 2).multiply(Matrix.RotationX(Math.PI / 2)),
	);
	expect(step.subtract(expected).length()).toBeCloseTo(0);
});
