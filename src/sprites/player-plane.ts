// The upright plane on which the player's own figure is shown.

import { Mesh, type Scene, type StandardMaterial } from "../engine/core";
import { figureMaterial, joinCrowd } from "../engine/crowd";
import { CreatePlane } from "../engine/shapes";

/**
 * Makes a plane 3.2 units in size that turns only about the vertical axis to face the camera, is
 * ignored by picking, glows an even grey and is joined to the crowd.
 */
export function createPlayerPlane(name: string, scene: Scene): { mesh: Mesh; material: StandardMaterial } {
	const mesh = CreatePlane(name, { size: 3.2 }, scene);
	mesh.billboardMode = Mesh.BILLBOARDMODE_Y;
	mesh.isPickable = false;
	const material = figureMaterial(`${name}Material`, scene);
	material.emissiveColor.set(0.55, 0.55, 0.55);
	mesh.material = material;
	joinCrowd(mesh);
	return { mesh, material };
}
