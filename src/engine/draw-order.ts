// In which order the transparent meshes of a rendering group are drawn, and how to put another order in its place.

import type { SubMesh } from "@babylonjs/core/Meshes/subMesh";
import { RenderingGroup } from "@babylonjs/core/Rendering/renderingGroup";
import type { Scene } from "@babylonjs/core/scene";

/** Below zero when the first is drawn earlier. */
export type DrawOrder = (a: SubMesh, b: SubMesh) => number;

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
