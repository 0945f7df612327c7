// What moves in the town by itself: ten portals, which only decorate, and the fountain on the square.

import { Color3, Constants, Mesh, type Scene, StandardMaterial, TransformNode, type Vector3 } from "../../engine/core";
import { CreateCylinder, CreateDisc, CreatePlane } from "../../engine/shapes";
import type { CollisionGrid } from "../../maps/map";
import { writeSign } from "./sign";

/**
 * The three meshes are kept because moveSights turns or scales them; the sign is left out, as it
 * needs no care after it is written.
 */
export interface Portal {
	root: TransformNode;
	col: Mesh;
	core: Mesh;
	ring: Mesh;
	name: string;
	pos: Vector3;
}

const PORTALS: [label: string, x: number, z: number][] = [
	["South Gate\n(prt_fild08)", 0, -172],
	["Dovezave Castle\nEntrance", 0, 160],
	["East Gate\n(prt_fild06)", 126, 8],
	["West Gate\n(prt_fild05)", -126, 8],
	["Dovezave\nCathedral", 81, 122],
	["Knight\nGuild", -110, 140],
	["Weapon\nShop", 19, 25],
	["Tool\nShop", -22, 25],
	["Inn", -48, -78],
	["Tavern", 52, -78],
];
const FOUNTAIN = { x: 0, z: 8 };
/**
 * A quarter turn: discs are made standing upright and must be laid down.
 */
const FLAT = Math.PI / 2;

/**
 * With lighting off and black as the diffuse colour, what is seen comes from the emissive colour
 * alone. Both faces are drawn, so a cylinder's far wall shows through the near one. Additive
 * blending brightens what lies behind.
 */
function glow(name: string, scene: Scene, color: Color3, alpha: number, additive = true): StandardMaterial {
	const made = new StandardMaterial(name, scene);
	// It shines by itself: the town's lights would burn it white.
	made.disableLighting = true;
	made.diffuseColor = Color3.Black();
	made.emissiveColor = color;
	made.alpha = alpha;
	made.backFaceCulling = false;
	if (additive) made.alphaMode = Constants.ALPHA_ADD;
	return made;
}

export function buildPortals(scene: Scene, grid: CollisionGrid): Portal[] {
	// Both materials are shared by all the portals, so changing or disposing one touches every
	// portal.
	const light = glow("townPortal", scene, new Color3(0.05, 0.16, 0.36), 0.55);
	const halo = glow("townPortalRing", scene, new Color3(0.1, 0.3, 0.6), 0.7);
	return PORTALS.map(([name, x, z]) => {
		const root = new TransformNode(`warp_${name}`, scene);
		// The grid must be loaded by now, as each portal takes its height from it.
		root.position.set(x, grid.getAltitude(x, z), z);
		// Heights here count from the root. A cylinder is centred on its position, so half its
		// height sets its foot on the ground: 3.4 gives 1.7, and 3 gives 1.5.
		const part = (mesh: Mesh, height: number, material: StandardMaterial): Mesh => {
			mesh.parent = root;
			mesh.position.y = height;
			mesh.material = material;
			mesh.isPickable = false;
			return mesh;
		};
		const col = part(CreateCylinder("col", { height: 3.4, diameter: 2.4, tessellation: 20 }, scene), 1.7, light);
		const core = part(CreateCylinder("core", { height: 3, diameter: 1.4, tessellation: 16 }, scene), 1.5, light);
		// Lifted by 0.08 so that it does not flicker against the ground in the same plane.
		const ring = part(CreateDisc("ring", { radius: 1.6, tessellation: 32 }, scene), 0.08, halo);
		ring.rotation.x = FLAT;
		const sign = CreatePlane("label", { width: 3.5, height: 1.4 }, scene);
		sign.parent = root;
		// A sign 1.4 high centred at 4.2 begins at 3.5, just above the column's top at 3.4.
		sign.position.y = 4.2;
		sign.billboardMode = Mesh.BILLBOARDMODE_ALL;
		sign.isPickable = false;
		writeSign(sign, name, { width: 256, height: 128, size: 24, color: "#bfe4ff" });
		return { root, col, core, ring, name, pos: root.position };
	});
}

/** The lower basin and the jet are the parts that move. */
export function buildFountain(scene: Scene): { meshes: Mesh[]; basin: Mesh; jet: Mesh } {
	// Blended in the plain way, so the water covers what is under it instead of brightening it as
	// the spray does.
	const water = glow("fountainWater", scene, new Color3(0.25, 0.55, 0.9), 0.75, false);
	const spray = glow("fountainSpray", scene, new Color3(0.6, 0.85, 1), 0.5);
	// World heights, fixed by hand: these pieces have no parent and do not ask the grid.
	const put = (mesh: Mesh, height: number, material: StandardMaterial): Mesh => {
		mesh.position.set(FOUNTAIN.x, height, FOUNTAIN.z);
		mesh.material = material;
		mesh.isPickable = false;
		return mesh;
	};
	const basin = put(CreateDisc("fountain_basin_water", { radius: 3.4, tessellation: 36 }, scene), 1.25, water);
	const upper = put(CreateDisc("fountain_upper_water", { radius: 1.6, tessellation: 24 }, scene), 3.8, water);
	for (const disc of [basin, upper]) disc.rotation.x = FLAT;
	const shape = { height: 1.6, diameterTop: 0.1, diameterBottom: 0.6, tessellation: 16 };
	const jet = put(CreateCylinder("fountain_jet", shape, scene), 7.8, spray);
	return { meshes: [basin, upper, jet], basin, jet };
}

/** `now` in milliseconds; called once per frame. */
export function moveSights(portals: Portal[], basin: Mesh | null, jet: Mesh | null, now: number): void {
	// The pulses follow the clock, while the turns below add a fixed angle per call and so follow
	// the frame rate.
	const t = now * 0.003;
	portals.forEach(({ col, core, ring }, index) => {
		col.rotation.y += 0.025;
		core.rotation.y -= 0.035;
		// The index shifts the phase, so neighbouring rings do not swell together. The scale stays
		// between 0.92 and 1.08.
		ring.scaling.setAll(1 + 0.08 * Math.sin(t + index));
	});
	// Basin and jet are null once the town's own water has taken their place.
	if (basin) basin.rotation.y += 0.003;
	if (!jet) return;
	// Used for both x and z, so the jet stays round while it swells.
	const across = 1 + 0.12 * Math.sin(2 * t);
	jet.scaling.set(across, 1 + 0.06 * Math.cos(2.5 * t), across);
}
