// The upright plane on which the player's own figure is shown.

import { Color3, Mesh, type Scene, StandardMaterial } from "../engine/core";
import { joinCrowd } from "../engine/crowd";
import { CreatePlane } from "../engine/shapes";

export function createPlayerPlane(name: string, scene: Scene): { mesh: Mesh; material: StandardMaterial } {
	const mesh = CreatePlane(name, { size: 3.2 }, scene);
	mesh.billboardMode = Mesh.BILLBOARDMODE_Y;
	mesh.isPickable = false;
	const material = new StandardMaterial(`${name}Material`, scene);
	material.emissiveColor = new Color3(0.55, 0.55, 0.55);
	material.specularColor = Color3.Black();
	material.backFaceCulling = false;
	mesh.material = material;
	joinCrowd(mesh);
	return { mesh, material };
}
