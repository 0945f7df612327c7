// The capital on its way into the scene, and drawn there with the game's camera and lights.

import type { Measured } from "../../commands/measured";
import {
	type AbstractEngine,
	DirectionalLight,
	FreeCamera,
	HemisphericLight,
	InstancedMesh,
	Scene,
	Vector3,
} from "../engine/core";
import { routeFileReads } from "../engine/files";
import { createEngine } from "../engine/start";
import { parseCollision } from "./collision-file";
import { parseGround } from "./ground-file";
import type { MapLoadResult } from "./map";
import { loadBinary } from "./map-files";
import { mapLoader } from "./map-loader";
import { parseWorld } from "./world-file";

/**
 * The goals stand beside the results as references; nothing here fails when one is missed.
 */
const LOAD_GOAL_MS = 400;
const DRAW_CALLS_GOAL = 150;
const FRAME_GOAL_MS = 2;
const FRAMES = 60;
/** Cells on the way from the south gate over the square to the north. */
const WALK = [26, 82, 140, 200, 228, 300];

/**
 * Sorts the given array in place. Of an even count it takes the upper middle: 360 frame times give
 * index 180, five loads index 2.
 */
const median = (values: number[]): number => values.sort((a, b) => a - b)[values.length >> 1]!;

/**
 * Four lights are as many as a standard material takes into account by default, so the shaders
 * carry their full load.
 */
function openScene(engine: AbstractEngine): Scene {
	const scene = new Scene(engine);
	new FreeCamera("camera", new Vector3(0, 18, -20), scene).maxZ = 100000;
	new HemisphericLight("light", new Vector3(0, 1, 0), scene).intensity = 0.8;
	new DirectionalLight("sun", new Vector3(-1, -0.5, 1), scene).intensity = 0.6;
	new HemisphericLight("sky", new Vector3(0.2, 1, 0.2), scene);
	new DirectionalLight("afternoon", new Vector3(-0.5, -1, 0.5), scene).intensity = 0.6;
	return scene;
}

async function loadTown(scene: Scene): Promise<{ town: MapLoadResult; took: number }> {
	const start = performance.now();
	const town = await mapLoader.loadMap(scene, "dovezave");
	await mapLoader.spawnPlazaObjects(scene, town.rsw, town.gat, undefined, undefined, town.content);
	// Taken when the models are placed; textures and shaders may still be on their way, and
	// callers wait for those separately.
	return { town, took: performance.now() - start };
}

/** Keeps every file of a first visit in the page's memory: how fast the measuring browser gets its files says nothing. */
async function keepFilesOfFirstVisit(engine: AbstractEngine): Promise<void> {
	const asked = new Set<string>();
	// Notes each path and passes it on unchanged, so this first visit reads the real files.
	routeFileReads((path) => {
		asked.add(path);
		return path;
	});
	const scene = openScene(engine);
	await loadTown(scene);
	// Files asked for late belong to the visit too, so the scene goes only when nothing is
	// pending.
	await scene.whenReadyAsync();
	scene.dispose();
	const kept = new Map<string, string>();
	for (const path of asked) kept.set(path, URL.createObjectURL(await (await fetch(path)).blob()));
	// A path that the first visit did not ask for still goes to its real place.
	routeFileReads((path) => kept.get(path) ?? path);
}

async function parsing(): Promise<number> {
	const [ground, collision, world] = await Promise.all(
		["gnd", "gat", "rsw"].map((kind) => loadBinary(`app:///assets/hv/maps/dovezave/dovezave.${kind}`)),
	);
	// The clock starts after all three files are in memory, so only the parsers are timed.
	const start = performance.now();
	parseGround(ground!);
	parseCollision(collision!);
	parseWorld(world!);
	return performance.now() - start;
}

export default async function town(): Promise<Measured[]> {
	console.log = () => {};
	// Must stand before the first load, which may ask for it.
	globalThis.HV_CONTENT_MANIFEST = { starterMaps: ["dovezave"], starterAudio: [] };
	const loads: number[] = [];
	const parses: number[] = [];
	const engine = createEngine();
	await keepFilesOfFirstVisit(engine);
	let scene = openScene(engine);
	// This load is not counted: it meets cold code and an engine that has not yet drawn this town.
	// Only the five in the loop are.
	let shown = await loadTown(scene);
	for (let round = 0; round < 5; round++) {
		// Waiting first keeps unfinished work of the old scene out of the next measured load.
		await scene.whenReadyAsync();
		scene.dispose();
		scene = openScene(engine);
		shown = await loadTown(scene);
		loads.push(shown.took);
		parses.push(await parsing());
	}
	await scene.whenReadyAsync();

	const { gat, waterAnim } = shown.town;
	const times: number[] = [];
	let draws = 0;
	for (const cell of WALK) {
		// Cells count from the map's edge, the world from its middle: with a halfH of 200, cell
		// 140 lies at z = -60.
		const z = cell - gat!.halfH;
		const y = gat!.getAltitude(0, z) + 1.6;
		scene.activeCamera!.position.set(0, y + 17.5, z - 20);
		(scene.activeCamera as FreeCamera).setTarget(new Vector3(0, y, z));
		// One untimed frame takes up what the jump to a new place costs, so that the times are
		// those of a steady view.
		scene.render();
		for (let frame = 0; frame < FRAMES; frame++) {
			const start = performance.now();
			waterAnim!();
			scene.render();
			// Only the script's share: the graphics card may still be at work when render returns.
			times.push(performance.now() - start);
		}
		const seen = scene.getActiveMeshes();
		// The engine reuses this list from frame to frame, so entries past its length may be left
		// from an earlier one.
		const drawn = seen.data.slice(0, seen.length);
		// Instances are drawn together with their source in one call, so thirty instances of one
		// mesh count once.
		const sources = drawn.map((mesh) => (mesh instanceof InstancedMesh ? mesh.sourceMesh : mesh));
		draws = Math.max(draws, new Set(sources).size);
	}
	// The parsers' row has the whole load as its reference, so it reads as a share of the row
	// above.
	return [
		{ name: "The capital, from its files into the scene", value: median(loads), unit: "ms", reference: LOAD_GOAL_MS },
		{ name: "  of which reading the map's own formats", value: median(parses), unit: "ms", reference: median(loads) },
		{ name: "Most draw calls in a frame of the capital", value: draws, unit: "draws", reference: DRAW_CALLS_GOAL },
		{ name: "Script time of a frame of the capital", value: median(times), unit: "ms", reference: FRAME_GOAL_MS },
	];
}
