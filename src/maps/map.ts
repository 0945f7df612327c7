// What the rest of the game sees of a loaded map, and of who loads it.

import type { BaseTexture, Material, Mesh, Scene, TransformNode } from "../engine/core";
import type { CollisionGrid } from "./collision-grid";
import type { GroundData } from "./ground-file";
import type { WorldData } from "./world-file";

export type { CollisionGrid, GridCell, Waypoint } from "./collision-grid";

/** A map folder's "content.json": which files its stored names mean. */
export interface MapContent {
	/** Columns, and rows, of the ground's texture atlas. */
	columns?: number;
	/** Models and textures lie in the folder that all maps share. */
	shared?: boolean;
	/** File names by the names in the world file. */
	models: Record<string, string>;
	/** File names by the names in the model files. */
	textures: Record<string, string>;
	/** Further files of the map folder, such as "minimap.png": present when the value is truthy. */
	files: Record<string, unknown>;
	/** The map folder's address, ending in "/". */
	base: string;
	/** Where "models/" and "textures/" lie, ending in "/". */
	assetBase: string;
}

/** A loaded map. What could not be read is absent. Whoever asked for it owns and disposes all of it. */
export interface MapLoadResult {
	content?: MapContent;
	gnd?: GroundData;
	terrainMesh?: Mesh;
	gat?: CollisionGrid;
	rsw?: WorldData;
	waterMesh?: TransformNode;
	waterTextures?: BaseTexture[];
	/** Moves the water on; called once per frame. */
	waterAnim?: () => void;
	disposeWater?: () => void;
	/** Models that were placed ahead of time, around a point. */
	built?: { centre: { x: number; z: number }; models: Promise<SpawnedModels> };
}

/** Models standing in the scene. The list, its templates and its materials are disposed together by the owner. */
export interface SpawnedModels extends Array<TransformNode> {
	templates: TransformNode[];
	materials: Material[];
}

export interface MapLoader {
	/** The address of the folder that holds a map's files, ending in "/". */
	resolveMapPath(mapName: string): Promise<string>;
	loadMap(scene: Scene, mapName: string): Promise<MapLoadResult>;
	/** Places the world's models around a point; by default within 350 of (0, 0, 8). */
	spawnPlazaObjects(
		scene: Scene,
		rsw: WorldData | undefined,
		gat?: CollisionGrid,
		centerPos?: { x: number; z: number },
		maxDistance?: number,
		content?: MapContent,
	): Promise<SpawnedModels>;
}
