// Water that lies over every ground cell which dips below the map's water level.

import { Color3, type Mesh, type Scene, StandardMaterial, Texture, type TransformNode } from "../engine/core";
import { clock } from "../shell/clock";
import { meshOf } from "./geometry";
import type { GroundData } from "./ground-file";
import { waterGeometry } from "./ground-shape";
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
		// At every change of picture the engine would look through the whole scene for who draws with it.
		material.blockDirtyMechanism = true;
	}

	show(now: number): Texture {
		const frame = Math.floor(now / this.frameMs) % FRAMES;
		const texture = this.textures[frame]!;
		if (frame !== this.shown && texture.isReady()) {
			this.material.diffuseTexture = texture;
			this.shown = frame;
		}
		return texture;
	}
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
	// Shade on the ground lies over it.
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
