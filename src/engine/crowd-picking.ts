// A finger meets a figure where it is seen: drawn facing the camera, taller on the screen than the upright plane that
// stands for it in the world.

import { Ray } from "@babylonjs/core/Culling/ray";
import { Matrix, Vector3 } from "@babylonjs/core/Maths/math.vector";
import type { Mesh } from "@babylonjs/core/Meshes/mesh";

/** The spot of ground that a figure stands on, and how high above it the feet are painted. */
export interface Spot {
	readonly x: number;
	readonly y: number;
	readonly z: number;
	readonly feet: number;
}

const inverse = new Matrix();

export function pickAsSeen(plane: Mesh, standing: () => Spot): void {
	const meets = plane.intersects.bind(plane);
	plane.intersects = (ray, ...rest) => {
		const world = plane.getWorldMatrix();
		const seen = Ray.Transform(ray, world);
		aimAtUpright(seen, plane, standing());
		world.invertToRef(inverse);
		return meets(Ray.Transform(seen, inverse), ...rest);
	};
}

/** Turns a ray that goes through a point of the drawn figure to the same point of its upright plane. */
function aimAtUpright(ray: Ray, plane: Mesh, { x, y, z, feet }: Spot): void {
	const view = plane.getScene().getViewMatrix().m;
	const right = new Vector3(view[0], view[4], view[8]);
	const up = new Vector3(view[1], view[5], view[9]);
	const facing = Vector3.Cross(right, up);
	const spot = new Vector3(x, y, z);
	const away = spot.subtract(ray.origin).dot(facing) / ray.direction.dot(facing);
	if (!Number.isFinite(away)) return;
	const fromSpot = ray.origin.add(ray.direction.scale(away)).subtract(spot);
	const aim = spot.add(right.scale(fromSpot.dot(right)));
	aim.y += fromSpot.dot(up) + feet;
	ray.direction = aim.subtract(ray.origin).normalize();
}
