// The ground as one mesh in one material.

import { Color3, type Mesh, type Scene, StandardMaterial } from "../engine/core";
import { largeTexture } from "../engine/large-texture";
import { meshOf } from "./geometry";
import type { GroundData } from "./ground-file";
import { terrainGeometry } from "./ground-shape";

export function buildTerrain(scene: Scene, ground: GroundData, atlasAddress: string): Mesh {
	console.log(`[HV_GND] Building terrain of ${ground.width}x${ground.height} cells...`);
	const geometry = terrainGeometry(ground);
	const { positions, indices } = geometry;
	// Positions hold three numbers for a vertex, and indices three for a triangle.
	console.log(`[HV_GND] Generated ${positions.length / 3} vertices and ${indices.length / 3} triangles`);
	const mesh = meshOf("dovezave_gnd_ground", geometry, scene);
	const material = new StandardMaterial("prt_gnd_mat", scene);
	material.diffuseTexture = largeTexture(atlasAddress, scene);
	material.specularColor = new Color3(0.04, 0.04, 0.04);
	// Both sides of a face are drawn, so the winding of its corners cannot make it vanish.
	material.backFaceCulling = false;
	// Nothing of it changes any more, so no frame needs to look.
	material.freeze();
	mesh.material = material;
	// Picking rays should end on the ground; the water mesh above it is left out of picking.
	mesh.isPickable = true;
	// The mesh must stay where it is: a position set later would not show until the matrix is
	// unfrozen.
	mesh.freezeWorldMatrix();
	return mesh;
}
