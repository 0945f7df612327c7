// Marks on the ground: green where the player wants to go, red under whom he is after.

import { effectRecipes } from "../data/effect-recipes";
import { type Mesh, type Scene, StandardMaterial, Texture } from "../engine/core";
import { CreatePlane } from "../engine/shapes";

const PICTURES = { goal: "goal", foe: "lockon128" };
/** Depth steps by which it counts as nearer than ground that is not quite even. */
const NEARER = -6000;

/** Hidden at first. It lets taps through to what is below. */
export function createGroundMark(name: string, kind: keyof typeof PICTURES, size: number, scene: Scene): Mesh {
	const mark = CreatePlane(name, { size }, scene);
	mark.rotation.x = Math.PI / 2;
	mark.isPickable = false;
	mark.isVisible = false;
	const material = new StandardMaterial(`${name}Material`, scene);
	const picture = new Texture(`app:///assets/hv/effects/${effectRecipes.textures[PICTURES[kind]]}`, scene);
	picture.hasAlpha = true;
	material.diffuseTexture = picture;
	material.useAlphaFromDiffuseTexture = true;
	material.disableLighting = true;
	material.emissiveColor.set(1, 1, 1);
	material.disableDepthWrite = true;
	material.zOffsetUnits = NEARER;
	mark.material = material;
	return mark;
}
