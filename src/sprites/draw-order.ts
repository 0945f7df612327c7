// Figures are flat and half transparent, so who covers whom is decided by the order of drawing. Everything that belongs to
// one figure is sorted as one, by the spot where the figure stands: two that overlap never change places while they move.

import type { AbstractMesh, Scene, StandardMaterial, SubMesh, Vector3 } from "../engine/core";
import { type DrawOrder, drawOrders, setDrawOrders, usualOrder } from "../engine/draw-order";
import { PixelArtTexture, standingOf } from "../engine/pixel-art";

/** Everyone is as far away as a player's middle there would be, so that what lies at the feet is drawn before. */
const MIDDLE = 1.6;

const orders = new WeakMap<AbstractMesh, number>();
const saved = new WeakMap<Scene, Map<number, ReturnType<typeof drawOrders>>>();

/** Among the planes of one figure the lower is drawn first; the body itself has 0. */
export function orderInFigure(plane: AbstractMesh, order: number): void {
	orders.set(plane, order);
}

const figureOf = (plane: AbstractMesh): unknown => plane.parent ?? plane;

function textureOf(plane: AbstractMesh): PixelArtTexture | undefined {
	const texture = (plane.material as StandardMaterial | null)?.diffuseTexture;
	return texture instanceof PixelArtTexture ? texture : undefined;
}

function distance(drawn: SubMesh, plane: AbstractMesh, texture: PixelArtTexture | undefined, eye: Vector3): number {
	if (!texture) return drawn._distanceToCamera;
	const { x, y, z } = standingOf(plane, texture);
	return Math.hypot(x - eye.x, y + MIDDLE - eye.y, z - eye.z);
}

/** Sorts a rendering group by figures from now on. */
export function sortFigures(scene: Scene, group: number): void {
	let groups = saved.get(scene);
	if (!groups) saved.set(scene, (groups = new Map()));
	if (groups.has(group)) return;
	const before = drawOrders(scene, group);
	groups.set(group, before);
	const others = before.transparent ?? usualOrder;
	const farFirst: DrawOrder = (a, b) => {
		const left = a.getMesh();
		const right = b.getMesh();
		const leftArt = textureOf(left);
		const rightArt = textureOf(right);
		const eye = scene.activeCamera?.globalPosition;
		if ((!leftArt && !rightArt) || a._alphaIndex !== b._alphaIndex || !eye) return others(a, b);
		if (figureOf(left) === figureOf(right)) return (orders.get(left) ?? 0) - (orders.get(right) ?? 0);
		// Two on the same spot keep to the order in which they came.
		return distance(b, right, rightArt, eye) - distance(a, left, leftArt, eye) || left.uniqueId - right.uniqueId;
	};
	setDrawOrders(scene, group, { ...before, transparent: farFirst });
}

/** Gives every group the order back that it had. */
export function restoreOrders(scene: Scene): void {
	for (const [group, before] of saved.get(scene) ?? []) setDrawOrders(scene, group, before);
	saved.delete(scene);
}
