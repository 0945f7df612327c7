// Figures are flat and half transparent, so who covers whom is decided by the order of drawing. Everything that belongs to
// one figure is sorted as one, by where the figure stands: two that overlap never change places while they move.

import { type AbstractMesh, type Scene, type SubMesh, Vector3 } from "../engine/core";
import { type DrawOrder, drawOrders, setDrawOrders, usualOrder } from "../engine/draw-order";

interface Place {
	owner: AbstractMesh;
	/** Among the planes of the same owner, the lower first. */
	order: number;
}

const places = new WeakMap<AbstractMesh, Place>();
const saved = new WeakMap<Scene, Map<number, ReturnType<typeof drawOrders>>>();

export function placeInOrder(mesh: AbstractMesh, owner: AbstractMesh, order: number): void {
	const place = places.get(mesh);
	if (place) {
		place.owner = owner;
		place.order = order;
	} else places.set(mesh, { owner, order });
}

export function leaveOrder(mesh: AbstractMesh): void {
	places.delete(mesh);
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
		const left = places.get(a.getMesh());
		const right = places.get(b.getMesh());
		if ((!left && !right) || a._alphaIndex !== b._alphaIndex) return others(a, b);
		if (left && right && left.owner === right.owner) return left.order - right.order;
		const eye = scene.activeCamera?.globalPosition;
		if (!eye) return others(a, b);
		return distance(b, right, eye) - distance(a, left, eye);
	};
	setDrawOrders(scene, group, { ...before, transparent: farFirst });
}

const distance = (drawn: SubMesh, place: Place | undefined, eye: Vector3): number =>
	place ? Vector3.Distance(place.owner.getBoundingInfo().boundingSphere.centerWorld, eye) : drawn._distanceToCamera;

/** Gives every group the order back that it had. */
export function restoreOrders(scene: Scene): void {
	for (const [group, before] of saved.get(scene) ?? []) setDrawOrders(scene, group, before);
	saved.delete(scene);
}
