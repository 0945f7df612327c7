// A character enters the world. The first one of the run builds the scene, the HUD and the frame's observer; every
// later one comes into the world as it stands.

import type { CharacterRecord } from "../data/character-record";
import { demoBag, demoEquipment, STARTING_WEAPON } from "../data/demo-character";
import type { FreeCamera, Scene } from "../engine/core";
import { PLAZA } from "../maps/map-loader";
import { gameNetwork } from "../net/network";
import { breathe } from "../shell/breath";
import { clock } from "../shell/clock";
import { aimCamera, keepViewWide } from "./camera";
import { demoCharacter, recordedCharacter } from "./character";
import { HV_GameplayState } from "./character-cache";
import type { Gameplay } from "./gameplay";
import { arrivalCell, type Cell, DEFAULT_MAP, mapNamed } from "./place";
import { buildPlayerScene, installMap } from "./scenery";
import { furnishMap, loadInTime } from "./travel";

declare module "./gameplay" {
	interface Gameplay {
		/** Takes a character's record, or a name for the demo character. */
		init(scene: Scene, camera: FreeCamera, character: CharacterRecord | string): void;
	}
}

export function installStart(game: Gameplay): void {
	// The HUD is built before anybody has come.
	Object.assign(game, demoCharacter());

	game.init = (scene, camera, character) => {
		endStay(game);
		game.serverOnline = Boolean(
			game.followsMapServer && typeof character !== "string" && character.network && gameNetwork()?.mapActive,
		);
		const account = globalThis.HV_CharSelectUI?.accountId ?? 0;
		Object.assign(
			game,
			typeof character === "string" ? demoCharacter(character) : recordedCharacter(character, account),
		);
		for (const feature of game.features) feature.enter?.(character);
		game.recalculateStats();

		const entry = openBelongings(game, typeof character === "string" ? undefined : character);
		game.charLastX = entry.cell.x;
		game.charLastY = entry.cell.y;
		void game.preloadAudioBuffers();
		if (game.playerMesh) reenter(game, entry);
		else enterFirst(game, scene, camera, entry);
	};
}

const FAST_SLOTS = 16;

interface Entry {
	map: string;
	cell: Cell;
}

/** Ends whatever the last character was doing, while its values still stand. */
function endStay(game: Gameplay): void {
	game.cancelSkillCast("", true);
	game.clearSkillTraces();
	if (game.characterState && game.isLoaded) game.persistLocalState();
	game.stay.begin();
	game.abortRequests();
}

/** Opens the character's cache and tells where it enters. */
function openBelongings(game: Gameplay, record: CharacterRecord | undefined): Entry {
	const state = new HV_GameplayState(game.charId);
	game.characterState = state;
	// Online the map server owns everything but the layout of the fast slots.
	if (game.serverOnline) state.leaveToServer();
	const fresh = !state.restored;
	if (fresh) {
		for (const item of demoBag) if (game.charId <= 0 || item.id === STARTING_WEAPON) state.addLocal(item);
		state.wear(demoEquipment);
	}
	game.recalculateStats();
	// A run begins with whole slots; once there are some, whatever was kept is laid into them.
	const kept = game.playerMesh || state.hotkeys?.length === FAST_SLOTS ? state.hotkeys : null;
	game.hotkeySlots = game.validHotkeys(kept ?? game.defaultHotkeys());
	const { map: savedMap = record?.location, x = record?.lastX, y = record?.lastY } = state.progress;
	const map = mapNamed(savedMap);
	game.refreshInventoryState();
	// Nobody stands at 0: such a character has never been placed.
	return { map, cell: x && y ? { x, y } : arrivalCell(map) };
}

function reenter(game: Gameplay, { map, cell }: Entry): void {
	if (map === game.loadedMap) {
		game.currentMap = map;
		game.unreachedPlace = null;
		game.show(cell.x, cell.y);
	} else {
		// Until the character stands on its own map, that is what gets saved.
		game.unreachedPlace = { map, ...cell };
		game.currentMap = game.loadedMap ?? map;
		game.activateGameplayMeshes();
		game.startAutoSave();
		const arrival = game.switchMap(map, cell.x, cell.y);
		const still = game.stampWorld();
		void arrival.then((arrived) => {
			if (!arrived && still() && game.serverOnline) gameNetwork()?.fail(`Peta gagal dimuatkan: ${map}`);
		});
		game.fetchInventory();
	}
	game.updateHUDStats();
	game.updateCharacterTexture();
}

function enterFirst(game: Gameplay, scene: Scene, camera: FreeCamera, { map, cell }: Entry): void {
	game.currentMap = map;
	const generation = game.beginGameplayLoad(map);
	game.scene = scene;
	game.camera = camera;
	buildPlayerScene(game, scene, cell);
	void loadFirstMap(game, map, cell, generation);
	game.updateCharacterTexture();
	keepViewWide(camera);
	aimCamera(game);
	game.setupTouchAndPointerListeners(scene, camera);
	while (game.buildNext());
	game.updateHUDStats();
	game.lastTime = clock();
	scene.onBeforeRenderObservable.add(() => game.updateGameplayFrame());
	game.setupMonsterSystem(scene);
	void game.spawnMonstersForMap(map);
	game.fetchInventory();
	game.startAutoSave();
}

async function loadFirstMap(game: Gameplay, map: string, cell: Cell, generation: number): Promise<void> {
	const still = game.stampWorld();
	try {
		// The map may stand already, and the loading screen shall be seen first.
		await breathe();
		const result = await loadInTime(game, map, still);
		if (!result.terrainMesh || !result.gat) {
			game.disposeMapResult(result);
			throw new Error("Map terrain or collision data unavailable");
		}
		installMap(game, map, result);
		const { halfW, halfH } = result.gat;
		if (!game.positionPlayerAtCell(cell.x, cell.y)) game.positionPlayerAtCell(halfW, halfH);
		const centre = map === DEFAULT_MAP ? PLAZA : game.playerMesh!.position;
		if (!(await furnishMap(game, map, result, centre, still))) return;
	} catch (error) {
		if (!still()) return;
		console.error("[GAMEPLAY_TEST] Error loading authentic map:", error);
		if (game.serverOnline) return gameNetwork()?.fail(`Peta gagal dimuatkan: ${map}`);
		// Local play goes on upon the fallback ground; the map is asked for again at the next entry.
		game.unreachedPlace = { map, ...cell };
	}
	game.completeGameplayLoadPart("map", map, generation);
}
