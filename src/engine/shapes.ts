// Simple meshes.

import { CreateDisc } from "@babylonjs/core/Meshes/Builders/discBuilder";
import type { Mesh } from "@babylonjs/core/Meshes/mesh";
import type { Scene } from "@babylonjs/core/scene";

export { CreateBox } from "@babylonjs/core/Meshes/Builders/boxBuilder";
export { CreateCylinder } from "@babylonjs/core/Meshes/Builders/cylinderBuilder";
export { CreateGround } from "@babylonjs/core/Meshes/Builders/groundBuilder";
export { CreatePlane } from "@babylonjs/core/Meshes/Builders/planeBuilder";
export { CreateDisc };

/** A disc that lies flat and lets taps through to what is below: a mark on the ground. */
export function createGroundMark(name: string, radius: number, scene: Scene): Mesh {
	const mark = CreateDisc(name, { radius, tessellation: 32 }, scene);
	mark.rotation.x = Math.PI / 2;
	mark.isPickable = false;
	return mark;
}
