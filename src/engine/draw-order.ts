// In which order the transparent meshes of a rendering group are drawn, how to put another order in its place, and how far
// away they are.

import type { Vector3 } from "@babylonjs/core/Maths/math.vector";
import type { SubMesh } from "@babylonjs/core/Meshes/subMesh";
import { RenderingGroup } from "@babylonjs/core/Rendering/renderingGroup";
import type { Scene } from "@babylonjs/core/scene";

/** Below zero when the first is drawn earlier. */
type DrawOrder = (a: SubMesh, b: SubMesh) => number;

interface GroupOrders {
	opaque: DrawOrder | null;
	alphaTest: DrawOrder | null;
	transparent: DrawOrder | null;
}

/** The engine takes orders but doesn't give them back, so they are read from where it keeps them. */
interface Kept {
	_customOpaqueSortCompareFn: Record<number, DrawOrder | null | undefined>;
	_customAlphaTestSortCompareFn: Record<number, DrawOrder | null | undefined>;
	_customTransparentSortCompareFn: Record<number, DrawOrder | null | undefined>;
}

export function drawOrders(scene: Scene, group: number): GroupOrders {
	const kept = scene.renderingManager as unknown as Kept;
	return {
		opaque: kept._customOpaqueSortCompareFn[group] ?? null,
		alphaTest: kept._customAlphaTestSortCompareFn[group] ?? null,
		transparent: kept._customTransparentSortCompareFn[group] ?? null,
	};
}

export function setDrawOrders(scene: Scene, group: number, { opaque, alphaTest, transparent }: GroupOrders): void {
	scene.setRenderingOrder(group, opaque, alphaTest, transparent);
}

/** The engine's own: by alpha index, then the farther first. */
export const usualOrder: DrawOrder = (a, b) => RenderingGroup.defaultTransparentSortCompare(a, b);

const FAR_FIRST = (a: number, b: number): number => b - a;

/**
 * Fills the list with the distances of everything transparent that the engine sorts by its place, the farthest first.
 * What has a rank of its own is drawn before or after all the rest.
 */
export function transparentInSight(scene: Scene, eye: Vector3, distances: number[]): readonly number[] {
	const { data, length } = scene.renderingManager.getRenderingGroup(0)._transparentSubMeshes;
	distances.length = 0;
	for (let i = 0; i < length; i++) {
		const subMesh = data[i]!;
		if (subMesh.getMesh().alphaIndex !== Number.MAX_VALUE) continue;
		const { x, y, z } = subMesh.getBoundingInfo().boundingSphere.centerWorld;
		distances.push(Math.hypot(x - eye.x, y - eye.y, z - eye.z));
	}
	return distances.sort(FAR_FIRST);
}
