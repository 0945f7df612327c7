// Water that lies over every ground cell which dips below the map's water level.

import { Color3, type Mesh, type Scene, StandardMaterial, Texture, type TransformNode } from "../engine/core";
import { clock } from "../shell/clock";
import { CELL_TRIANGLES, type Geometry, meshOf } from "./geometry";
import type { GroundData } from "./ground-file";
import type { WorldData } from "./world-file";

export interface WaterHandle {
	mesh: TransformNode;
	material: StandardMaterial;
	/** The animation's pictures in their order. */
	textures: Texture[];
	/** Moves the water on; called once per rendered frame. */
	update(): void;
	dispose(): void;
}

const FRAMES = 32;
const FRAME_MS = 30;
/** Ground cells that one picture of water covers. */
const CELLS_PER_PICTURE = 5;
/** Lava and the like hide the ground below them. */
const OPAQUE_TYPES = [4, 6];

export function loadWaterFrames(scene: Scene, waterType: number): Texture[] {
	return Array.from({ length: FRAMES }, (_, frame) => {
		const file = `water${waterType}${String(frame).padStart(2, "0")}.jpg`;
		return new Texture(`app:///assets/hv/textures/water/${file}`, scene, false, true);
	});
}

/** Shows the picture that belongs to a moment; all water of one speed moves in step. */
export class WaterFrames {
	private shown = 0;
	private readonly frameMs: number;

	constructor(
		private readonly material: StandardMaterial,
		private readonly textures: readonly Texture[],
		animSpeed: number,
	) {
		this.frameMs = Math.max(FRAME_MS, animSpeed * FRAME_MS);
		material.diffuseTexture = textures[0]!;
	}

	show(now: number): Texture {
		const frame = Math.floor(now / this.frameMs) % FRAMES;
		const texture = this.textures[frame]!;
		if (frame !== this.shown) this.material.diffuseTexture = texture;
		this.shown = frame;
		return texture;
	}
}

function waterGeometry({ width, height, surfaces }: GroundData, level: number): Geometry {
	const wet: number[] = [];
	surfaces.forEach((surface, cell) => {
		if (surface.tileUp > -1 && surface.height.some((corner) => corner < level)) wet.push(cell);
	});
	const positions = new Float32Array(wet.length * 12);
	const uvs = new Float32Array(wet.length * 8);
	const indices = new Uint32Array(wet.length * 6);
	wet.forEach((cell, quad) => {
		const x = cell % width;
		const y = (cell - x) / width;
		for (let corner = 0; corner < 4; corner++) {
			const cornerX = x + (corner & 1);
			const cornerY = y + (corner >> 1);
			const vertex = quad * 4 + corner;
			positions[vertex * 3] = 2 * cornerX - width;
			positions[vertex * 3 + 1] = level;
			positions[vertex * 3 + 2] = 2 * cornerY - height;
			uvs[vertex * 2] = cornerX / CELLS_PER_PICTURE;
			uvs[vertex * 2 + 1] = cornerY / CELLS_PER_PICTURE;
		}
		CELL_TRIANGLES.forEach((corner, at) => {
			indices[quad * 6 + at] = quad * 4 + corner;
		});
	});
	return { positions, uvs, indices };
}

export function buildWater(
	scene: Scene,
	ground: GroundData,
	world?: Partial<Pick<WorldData, "waterLevel" | "waterType" | "animSpeed">> | null,
): WaterHandle | null {
	if (world?.waterLevel === undefined || world.waterLevel === null) return null;
	const level = -world.waterLevel;
	const type = world.waterType ?? 0;
	const geometry = waterGeometry(ground, level);
	const quads = geometry.indices.length / 6;
	if (!quads) {
		console.log("[HV_WATER] No water quads required for this map.");
		return null;
	}
	console.log(`[HV_WATER] Generated ${quads} water quads at elevation ${level.toFixed(2)} (Type ${type})`);
	const mesh: Mesh = meshOf("hv_water_mesh", geometry, scene);
	mesh.isPickable = false;
	// Shade, magic and names on the ground lie over it.
	mesh.alphaIndex = -1;
	mesh.freezeWorldMatrix();
	const material = new StandardMaterial("hv_water_mat", scene);
	material.specularColor = new Color3(0.5, 0.5, 0.5);
	material.backFaceCulling = false;
	material.alpha = OPAQUE_TYPES.includes(type) ? 1 : 0.72;
	mesh.material = material;
	const textures = loadWaterFrames(scene, type);
	const frames = new WaterFrames(material, textures, world.animSpeed || 3);
	return {
		mesh,
		material,
		textures,
		update() {
			if (!textures.length) return;
			const now = clock();
			const texture = frames.show(now);
			texture.uOffset = (now * 0.0002) % 1;
			texture.vOffset = (now * 0.0003) % 1;
		},
		dispose: () => disposeAll([mesh, material], textures),
	};
}

/** Leaves nothing behind and never fails: it runs while a map is being left. */
export function disposeAll(...lists: { dispose(): void }[][]): void {
	for (const list of lists)
		for (const part of list.splice(0)) {
			try {
				part.dispose();
			} catch {}
		}
}
