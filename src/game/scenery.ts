// What stands in the scene: the map's ground, models and water, and the player. The player's own objects are built once
// a run; the map's come and go.

import {
	type AbstractMesh,
	Color3,
	type Material,
	type Mesh,
	type Scene,
	StandardMaterial,
	TransformNode,
} from "../engine/core";
import { CreateGround } from "../engine/shapes";
import { STANDING_HEIGHT } from "../engine/standing";
import type { CollisionGrid, MapContent, MapLoadResult, SpawnedModels } from "../maps/map";
import type { WorldData } from "../maps/world-file";
import { createPlayerPlane } from "../sprites/player-plane";
import { lightAfternoon } from "./afternoon";
import { aimCamera } from "./camera";
import type { Gameplay } from "./gameplay";
import { createGroundMark } from "./ground-mark";
import { type Cell, centreOfCell, halvesOf } from "./place";

declare module "./gameplay" {
	interface Gameplay {
		/** The map the character is on, and the one that stands whole in the scene. */
		currentMap: string;
		loadedMap: string | null;
		gat: CollisionGrid | null;
		rsw: WorldData | null;
		mapContent: MapContent | null;
		groundMeshes: AbstractMesh[];
		buildingMeshes: TransformNode[];
		buildingTemplates: TransformNode[];
		buildingMaterials: Material[];
		/** Those of the map before, until the new one stands: both may be painted with the same pictures. */
		formerMaterials: Material[];
		waterMesh: TransformNode | null;
		waterAnim: (() => void) | null;
		disposeWater: (() => void) | null;

		/** It exists from the first start on, and tells that the world has been built. */
		playerMesh: Mesh | null;
		clickCursor: Mesh | null;
		characterNameAnchor: TransformNode | null;
		charLastX: number;
		charLastY: number;

		positionPlayerAtCell(gx: number, gy: number): boolean;
		activateGameplayMeshes(): void;
		disposeMapResult(result: (Partial<MapLoadResult> & { buildings?: SpawnedModels }) | null | undefined): void;
	}
}

/** How far from the player a free cell is looked for when the wanted one is closed. */
export const NEARBY = 20;
const HIDDEN_HEIGHT = -999;
const MARK_SIZE = 1.7;

/** Builds what stays for the whole run. */
export function buildPlayerScene(game: Gameplay, scene: Scene, cell: Cell): void {
	lightAfternoon(scene, "worldSky", "worldSun");

	const touched = CreateGround("pickGround", { width: 500, height: 500 }, scene);
	touched.position.y = 0.01;
	touched.visibility = 0;
	const meadow = CreateGround("fallbackGround", { width: 500, height: 500 }, scene);
	const grass = new StandardMaterial("fallbackGrass", scene);
	grass.diffuseColor = new Color3(0.3, 0.45, 0.22);
	grass.specularColor = Color3.Black();
	meadow.material = grass;
	game.groundMeshes = [meadow];

	const { x, z } = centreOfCell(cell, halvesOf(null));
	const { mesh: player, material } = createPlayerPlane("player", scene);
	player.position.set(x, STANDING_HEIGHT, z);
	game.playerMesh = player;
	game.playerMaterial = material;

	const cursor = createGroundMark("clickCursor", "goal", MARK_SIZE, scene);
	cursor.position.y = HIDDEN_HEIGHT;
	game.clickCursor = cursor;

	const anchor = new TransformNode("characterNameAnchor", scene);
	anchor.parent = player;
	anchor.position.y = -1.45;
	game.characterNameAnchor = anchor;
}

/** Puts a map's ground into the scene in place of the map before. */
export function installMap(game: Gameplay, map: string, result: MapLoadResult): void {
	releaseMap(game);
	game.groundMeshes = result.terrainMesh ? [result.terrainMesh] : [];
	game.gat = result.gat ?? null;
	game.rsw = result.rsw ?? null;
	game.mapContent = result.content ?? null;
	game.waterMesh = result.waterMesh ?? null;
	game.waterAnim = result.waterAnim ?? null;
	game.disposeWater = result.disposeWater ?? null;
	// Water that moves has another shader than water at rest.
	game.waterAnim?.();
	game.currentMap = map;
}

export function installModels(game: Gameplay, models: SpawnedModels | null): void {
	game.buildingMeshes = models ?? [];
	game.buildingTemplates = models?.templates ?? [];
	game.buildingMaterials = models?.materials ?? [];
}

function disposeModels(models: TransformNode[], templates: TransformNode[], materials: Material[]): void {
	for (const mesh of [...models, ...templates]) mesh.dispose();
	for (const material of materials) material.dispose(false, true);
}

export function forgetFormerMaterials(game: Gameplay): void {
	disposeModels([], [], game.formerMaterials);
	game.formerMaterials = [];
}

function releaseMap(game: Gameplay): void {
	game.disposeWater?.();
	for (const mesh of game.groundMeshes) mesh.dispose(false, true);
	disposeModels(game.buildingMeshes, game.buildingTemplates, []);
	game.formerMaterials.push(...game.buildingMaterials);
	game.groundMeshes = [];
	installModels(game, null);
	game.waterMesh = null;
	game.waterAnim = null;
	game.disposeWater = null;
	game.loadedMap = null;
}

export function installWorld(game: Gameplay): void {
	game.currentMap = "dovezave";
	game.loadedMap = null;
	game.gat = null;
	game.rsw = null;
	game.mapContent = null;
	game.groundMeshes = [];
	game.buildingMeshes = [];
	game.buildingTemplates = [];
	game.buildingMaterials = [];
	game.formerMaterials = [];
	game.waterMesh = null;
	game.waterAnim = null;
	game.disposeWater = null;
	game.playerMesh = null;
	game.clickCursor = null;
	game.characterNameAnchor = null;

	game.positionPlayerAtCell = (gx, gy) => {
		game.cancelSkillCast("", true);
		const grid = game.gat;
		if (!game.playerMesh || !grid) return false;
		const free = grid.findNearestWalkableCell(Math.floor(gx), Math.floor(gy), NEARBY);
		if (!free) return false;
		const { x, z } = centreOfCell({ x: free.gx, y: free.gy }, grid);
		game.playerMesh.position.set(x, grid.getAltitude(x, z) + STANDING_HEIGHT, z);
		game.stopWalking();
		game.charLastX = free.gx;
		game.charLastY = free.gy;
		aimCamera(game);
		return true;
	};

	game.activateGameplayMeshes = () => {
		setWorldEnabled(game, true);
		if (game.hudAdt) game.hudAdt.rootContainer.isVisible = true;
	};

	game.disposeMapResult = (result) => {
		if (!result) return;
		if (result.disposeWater) result.disposeWater();
		else result.waterMesh?.dispose(false, true);
		result.terrainMesh?.dispose(false, true);
		const take = (models: SpawnedModels): void => disposeModels(models, models.templates, models.materials);
		if (result.buildings) take(result.buildings);
		void result.built?.models.then(take, () => {});
	};
}

export function setWorldEnabled(game: Gameplay, enabled: boolean): void {
	for (const mesh of game.groundMeshes) mesh.setEnabled(enabled);
	for (const mesh of game.buildingMeshes) mesh.setEnabled(enabled);
	for (const portal of game.warpMeshes) portal.root.setEnabled(enabled);
	game.waterMesh?.setEnabled(enabled);
	game.playerMesh?.setEnabled(enabled);
	game.clickCursor?.setEnabled(enabled);
}
