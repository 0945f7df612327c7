// From one map to another. The old world stays whole until the new one is known to be good; whoever can't get there
// stays where they are.

import { wholeWorld } from "../engine/curtain";
import type { MapLoadResult, SpawnedModels } from "../maps/map";
import { MODELS_WITHIN, mapLoader } from "../maps/map-loader";
import type { Stamp } from "../shell/era";
import type { Gameplay } from "./gameplay";
import { type Cell, isMapName } from "./place";
import { forgetFormerMaterials, installMap, installModels, NEARBY } from "./scenery";

declare module "./gameplay" {
	interface Gameplay {
		/** True once the player stands on the new map. */
		switchMap(map: string, x?: number, y?: number): Promise<boolean>;
	}
}

const LONGEST_LOAD = 600_000;

/**
 * Loads a map within the time limit and for a world that still waits for it. A result that comes too late is released;
 * its waiter has been told already.
 */
export function loadInTime(game: Gameplay, map: string, still: Stamp): Promise<MapLoadResult> {
	return new Promise((done, failed) => {
		let waiting = true;
		const timer = setTimeout(() => {
			waiting = false;
			failed(new Error("Map load timed out"));
		}, LONGEST_LOAD);
		(game.takeExpected(map) ?? mapLoader.loadMap(game.scene!, map)).then(
			(result) => {
				clearTimeout(timer);
				if (waiting && still()) return done(result);
				game.disposeMapResult(result);
				failed(new Error("Map load superseded"));
			},
			(error) => {
				clearTimeout(timer);
				failed(error);
			},
		);
	});
}

/** Where one may stand on a loaded map, nearest to the wanted cell; the map's middle when none is wanted. */
function landingCell({ gat, terrainMesh }: MapLoadResult, x?: number, y?: number): Cell {
	if (!gat || !terrainMesh) throw new Error("Map terrain or collision data unavailable");
	const cell = gat.findNearestWalkableCell(Math.floor(x ?? gat.halfW), Math.floor(y ?? gat.halfH), NEARBY);
	if (!cell) throw new Error("Map spawn position is not walkable");
	return { x: cell.gx, y: cell.gy };
}

/**
 * Completes a map whose ground stands: the models around a point, the portals, the small map. Only then does it count as
 * loaded, so that nobody comes back to a bare plain. False when the world has moved on meanwhile.
 */
export async function furnishMap(
	game: Gameplay,
	map: string,
	result: MapLoadResult,
	centre: { x: number; z: number },
	still: Stamp,
): Promise<boolean> {
	// Its picture is read while the models are placed.
	game.updateMinimap(map);
	if (!(await placeModels(game, result, centre, still))) return false;
	forgetFormerMaterials(game);
	try {
		game.setupWarpPortals(game.scene!, map);
	} catch (error) {
		console.error("[GAMEPLAY_TEST] Error in setupWarpPortals:", error);
	}
	game.loadedMap = map;
	await wholeWorld(game.scene!, result.waterTextures);
	return still();
}

async function placeModels(
	game: Gameplay,
	{ built }: MapLoadResult,
	centre: { x: number; z: number },
	still: Stamp,
): Promise<boolean> {
	if (!game.rsw) return true;
	// A few steps make no difference to what can be seen.
	const isHere = built && Math.hypot(built.centre.x - centre.x, built.centre.z - centre.z) < NEARBY;
	if (!isHere) game.disposeMapResult({ built });
	let models: SpawnedModels;
	try {
		models = await (isHere
			? built.models
			: mapLoader.spawnPlazaObjects(
					game.scene!,
					game.rsw,
					game.gat ?? undefined,
					centre,
					MODELS_WITHIN,
					game.mapContent ?? undefined,
				));
	} catch (error) {
		console.warn("[MAP_TRANSITION] Optional buildings unavailable:", error);
		return still();
	}
	if (still()) installModels(game, models);
	else game.disposeMapResult({ buildings: models });
	return still();
}

export function installTravel(game: Gameplay): void {
	game.switchMap = async (map, x, y) => {
		if (!game.scene || !isMapName(map)) return false;
		if (game._itemUseXhr) {
			game.isWarping = false;
			game.spawnNotificationPopup("Waiting for item confirmation...", "#7dd3fc");
			return false;
		}
		const from = game.currentMap;
		const generation = game.beginGameplayLoad(map);
		const still = game.stampWorld();
		game.cancelAutoAttack();
		game.isWarping = true;
		game.stopBGM();

		let result: MapLoadResult | undefined;
		let cell: Cell;
		try {
			result = await loadInTime(game, map, still);
			cell = landingCell(result, x, y);
			console.log(`[MAP_TRANSITION] Terrain and spawn validated for ${map}`);
		} catch (error) {
			game.disposeMapResult(result);
			if (still()) {
				stayOn(game, from, generation);
				game.warn(`Map ${map} belum tersedia. Kekal di ${from}.`);
				console.warn("[MAP_TRANSITION] Previous map retained:", error);
			}
			return false;
		}

		game.unloadMapMusic(from);
		game.clearMonsters();
		game.disposeWarpPortals();
		installMap(game, map, result);
		game.positionPlayerAtCell(cell.x, cell.y);
		game.unreachedPlace = null;
		game.activateGameplayMeshes();
		// The creatures' pictures are drawn while the buildings are read.
		void game.spawnMonstersForMap(map);
		if (!(await furnishMap(game, map, result, game.playerMesh!.position, still))) return false;
		game.completeGameplayLoadPart("map", map, generation);
		game.persistLocalState();
		game.startAutoSave();
		return true;
	};
}

/** Gives the old world back as it was; its creatures too, where they had been put away with it. */
function stayOn(game: Gameplay, map: string, generation: number): void {
	game.currentMap = map;
	game.loadingTargetMap = map;
	game.activateGameplayMeshes();
	if (game.unreachedPlace && game.playerMesh) {
		const { x, z } = game.playerMesh.position;
		if (game.gat) game.positionPlayerAtCell(x + game.gat.halfW, z + game.gat.halfH);
	}
	game.completeGameplayLoadPart("map", map, generation);
	if (game.monsters.length) game.completeGameplayLoadPart("mobs", map, generation);
	else void game.spawnMonstersForMap(map);
}
