// Turns a server's map name into a map that stands in the scene. Every step but the first two may fail alone: the map
// then lacks that part, and whoever asked for it decides whether it will do.

import { modelNamed, shippedAssets, textureAddress, textureNamed } from "../data/asset-names";
import { publishedManifest } from "../data/content-manifest";
import { mapArt } from "../data/map-art";
import type { Scene } from "../engine/core";
import { giveBack } from "../engine/give-back";
import { largeTexture } from "../engine/large-texture";
import { breathe } from "../shell/breath";
import { entryOf } from "../shell/entry-of";
import { parseCollision } from "./collision-file";
import { buildFountain } from "./fountain";
import { parseGround } from "./ground-file";
import type { CollisionGrid, MapContent, MapLoader, MapLoadResult, SpawnedModels } from "./map";
import { askGatewayToPrepare, findMapFolder, isInstalled, loadBinary } from "./map-files";
import { parseModel } from "./model-file";
import { buildModel, type MaterialCache, type ModelTemplate, placeModel } from "./model-mesh";
import { buildTerrain } from "./terrain";
import { buildWater, type WaterHandle } from "./water";
import { type PlacedModel, parseWorld, type WorldData } from "./world-file";

/** The middle of the capital, around which its models stand at the first start. */
export const PLAZA = { x: 0, y: 0, z: 8 };
export const MODELS_WITHIN = 350;
/** Files at a lower height than this stand on the ground, whatever it is. */
const ON_GROUND = 0.01;
/** The fountain's name, as stored and as written. */
const FOUNTAIN = /ºÐ¼ö´ë|분수대/;
const FOUNTAIN_TOWN = "dovezave";

async function readContent(base: string): Promise<MapContent> {
	const bytes = new Uint8Array(await loadBinary(`${base}content.json`));
	let text = "";
	for (const byte of bytes) text += String.fromCharCode(byte);
	const content: MapContent = JSON.parse(text);
	const shared = "app:///assets/hv/map_shared/";
	const assetBase = content.shared ? (globalThis.HV_ContentPacks?.assetPath(shared) ?? shared) : base;
	return { ...content, base, assetBase };
}

const artOf = (mapName: string): string => entryOf(mapArt, mapName) ?? mapName;

export const isAtHand = (mapName: string): boolean => isInstalled(artOf(mapName));

async function loadMap(scene: Scene, mapName: string): Promise<MapLoadResult> {
	console.log(`[HV_MAP_LOADER] Loading map: ${mapName}...`);
	const map = artOf(mapName);
	const base = await findMapFolder(map);
	if (!/^(app|file):\/\//.test(base)) await askGatewayToPrepare(map);
	const result: MapLoadResult = {};
	if (publishedManifest()) result.content = await readContent(base);

	await attempt("Failed to load GND:", async () => {
		const gnd = parseGround(await loadBinary(`${base}${map}.gnd`));
		gnd.atlasColumns = result.content?.columns;
		await breathe();
		result.terrainMesh = buildTerrain(scene, gnd, `${base}${map}_atlas.webp`);
		result.gnd = gnd;
		console.log("[HV_MAP_LOADER] Terrain mesh created successfully!");
	});
	await attempt("Failed to load GAT:", async () => {
		result.gat = parseCollision(await loadBinary(`${base}${map}.gat`), mapName);
		console.log("[HV_MAP_LOADER] GAT altitude & collision ready!");
	});
	await attempt("Failed to load RSW:", async () => {
		result.rsw = parseWorld(await loadBinary(`${base}${map}.rsw`));
		console.log(`[HV_MAP_LOADER] RSW data ready (${result.rsw.models.length} model records)!`);
	});
	await attempt(
		"Water build skipped/failed:",
		() => {
			const water = result.gnd && buildWater(scene, result.gnd, result.rsw);
			if (!water) return;
			result.waterTextures = water.textures;
			addWater(result, water);
		},
		"log",
	);
	await attempt("Fountain water build error:", () => {
		const fountain = result.rsw?.models.find((model) => FOUNTAIN.test(model.file));
		if (map === FOUNTAIN_TOWN || fountain)
			addWater(result, buildFountain(scene, result.rsw, result.gat, fountain?.pos ?? [PLAZA.x, PLAZA.y, PLAZA.z]));
	});
	return result;
}

async function attempt(
	complaint: string,
	step: () => void | Promise<void>,
	tell: "error" | "log" = "error",
): Promise<void> {
	try {
		await breathe();
		await step();
	} catch (error) {
		console[tell](`[HV_MAP_LOADER] ${complaint}`, error);
	}
}

/** Several waters of one map move, hide and go together; the first one's mesh holds the others. */
function addWater(result: MapLoadResult, water: WaterHandle): void {
	const { waterAnim, disposeWater } = result;
	if (result.waterMesh) water.mesh.setParent(result.waterMesh);
	else result.waterMesh = water.mesh;
	result.waterAnim = () => {
		waterAnim?.();
		water.update();
	};
	result.disposeWater = () => {
		disposeWater?.();
		water.dispose();
	};
}

async function spawnPlazaObjects(
	scene: Scene,
	rsw: WorldData | undefined | null,
	gat?: CollisionGrid | null,
	centerPos: { x: number; z: number } = PLAZA,
	maxDistance = MODELS_WITHIN,
	content?: MapContent,
): Promise<SpawnedModels> {
	const spawned = Object.assign([], { templates: [], materials: [] }) as SpawnedModels;
	if (!rsw?.models?.length) return spawned;
	const near = rsw.models.filter(
		({ pos }) => (pos[0]! - centerPos.x) ** 2 + (pos[2]! - centerPos.z) ** 2 <= maxDistance ** 2,
	);
	console.log(`[HV_MAP_LOADER] Placing ${near.length} models...`);
	const names = near.map((model) => modelNamed(model.file, shippedAssets, content));
	// Pictures take the longest to unpack, so they don't wait for the first model that shows them.
	const pictures = Object.keys(content?.textures ?? {}).map((name) =>
		largeTexture(textureAddress(textureNamed(name, shippedAssets, content), shippedAssets, content)!, scene),
	);
	const uses = new Map<string, number>();
	for (const named of names) if (named) uses.set(named.file, (uses.get(named.file) ?? 0) + 1);
	const templates = new Map<string, ModelTemplate>();
	const materials: MaterialCache = {};
	for (const [index, model] of near.entries()) {
		const named = names[index];
		if (!named) continue;
		try {
			let template = templates.get(named.file);
			if (!template) {
				const file = await loadBinary(named.address);
				await breathe();
				const data = parseModel(file, content);
				giveBack(file);
				await breathe();
				template = buildModel(scene, data, named.file, materials, content);
				templates.set(named.file, template);
			}
			await breathe();
			const at = standingPlace(model, gat);
			const only = uses.get(named.file) === 1;
			const node = placeModel(template, `${named.name}_${index}`, at, model.rot, model.scale, scene, only);
			spawned.push(node);
			// Buildings never move, and a town has more than a thousand of them to look through in every frame.
			node.freezeWorldMatrix();
			for (const part of node.getChildMeshes(true)) part.freezeWorldMatrix();
		} catch {
			// A model that can't be had leaves a gap in the town, no more.
		}
	}
	console.log(`[HV_MAP_LOADER] Spawned ${spawned.length} models`);
	for (const picture of pictures) picture.dispose();
	spawned.templates = [...templates.values()];
	spawned.materials = Object.values(materials);
	return spawned;
}

function standingPlace({ pos }: PlacedModel, gat?: CollisionGrid | null): number[] {
	const [x, y, z] = pos as [number, number, number];
	return [x, gat && Math.abs(y) < ON_GROUND ? gat.getAltitude(x, z) : -y, z];
}

export const mapLoader: MapLoader = { resolveMapPath: findMapFolder, loadMap, spawnPlazaObjects };
