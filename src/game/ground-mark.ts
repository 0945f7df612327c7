// Marks on the ground: a green disc where the player wants to go, a red one under whom he is after.

import { Color3, type Mesh, type Scene, StandardMaterial } from "../engine/core";
import { CreateDisc } from "../engine/shapes";

const LOOKS = {
	goal: { color: new Color3(0.2, 0.9, 0.3), alpha: 0.8 },
	foe: { color: new Color3(0.9, 0.1, 0.1), alpha: 0.6 },
};
/** Depth steps by which it counts as nearer than ground that is not quite even. */
const NEARER = -6000;

/** Hidden at first. It lets taps through to what is below. */
export function createGroundMark(name: string, kind: keyof typeof LOOKS, size: number, scene: Scene): Mesh {
	const mark = CreateDisc(name, { radius: size / 2, tessellation: 32 }, scene);
	mark.rotation.x = Math.PI / 2;
	mark.isPickable = false;
	mark.isVisible = false;
	const { color, alpha } = LOOKS[kind];
	const material = new StandardMaterial(`${name}Material`, scene);
	// In daylight green would look blue, and red pink.
	material.disableLighting = true;
	material.emissiveColor = color;
	material.alpha = alpha;
	material.disableDepthWrite = true;
	material.zOffsetUnits = NEARER;
	mark.material = material;
	return mark;
}
