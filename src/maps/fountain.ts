// The water of a town's fountain: two basins, a jet in the middle, and four arches that fall from the upper basin's rim
// into the lower one.

import { Color3, Constants, type Mesh, type Scene, StandardMaterial, TransformNode } from "../engine/core";
import { CreateCylinder, CreateDisc } from "../engine/shapes";
import { clock } from "../shell/clock";
import type { CollisionGrid } from "./collision-grid";
import { disposeAll, loadWaterFrames, WaterFrames, type WaterHandle } from "./water";
import type { WorldData } from "./world-file";

interface FountainHandle extends WaterHandle {
	/** Lower and upper basin, main and inner jet, four arches. */
	meshes: Mesh[];
}

/**
 * Used both when no grid is given and when the grid answers NaN for the place.
 */
const GROUND_WITHOUT_GRID = -0.2;
const PICTURES_PER_BASIN = 2.5;
const QUARTER = Math.PI / 2;
/** How far the arches lean from the upright. */
const LEAN = 0.22 * Math.PI;

/**
 * Heights below count from the ground at the given place. A position of three numbers is read as
 * x, y, z with y ignored, one of two numbers as x, z.
 */
export function buildFountain(
	scene: Scene,
	world?: Pick<WorldData, "animSpeed"> | null,
	grid?: Pick<CollisionGrid, "getAltitude"> | null,
	position: readonly number[] = [0, 0, 8],
): FountainHandle {
	console.log("[HV_WATER] Generating authentic animated Dovezave Fountain water & jets...");
	const x = position[0]!;
	const z = position[2] ?? position[1]!;
	const altitude = grid?.getAltitude(x, z) ?? Number.NaN;
	const ground = Number.isNaN(altitude) ? GROUND_WITHOUT_GRID : altitude;
	const root = new TransformNode("fountain_water_root", scene);
	const textures = loadWaterFrames(scene, 0);
	// Both basins share these textures, so each disc shows the picture 2.5 times across whatever
	// its radius.
	for (const texture of textures) texture.uScale = texture.vScale = PICTURES_PER_BASIN;

	const basin = new StandardMaterial("fountain_water_mat", scene);
	basin.diffuseColor = new Color3(0.25, 0.65, 0.95);
	basin.specularColor = new Color3(0.9, 0.95, 1);
	basin.specularPower = 32;
	basin.alpha = 0.8;
	basin.backFaceCulling = false;
	const frames = new WaterFrames(basin, textures, world?.animSpeed ?? 3);
	const jet = new StandardMaterial("fountain_jet_mat", scene);
	jet.diffuseColor = new Color3(0.35, 0.85, 1);
	jet.emissiveColor = new Color3(0.2, 0.55, 0.9);
	jet.alpha = 0.55;
	jet.alphaMode = Constants.ALPHA_ADD;
	jet.backFaceCulling = false;

	// The root stays at the origin and each mesh carries the full place itself. A cylinder's
	// origin is its middle, so the main jet, 2.2 long at 8.8, reaches from 7.7 to 9.9 above the
	// ground.
	const place = (mesh: Mesh, material: StandardMaterial, height: number): Mesh => {
		mesh.parent = root;
		mesh.material = material;
		mesh.isPickable = false;
		mesh.position.set(x, ground + height, z);
		return mesh;
	};
	// A disc is made standing upright; the quarter turn about x lays it flat, and a later turn
	// about y spins it within its own plane.
	const pool = (name: string, radius: number, tessellation: number, height: number): Mesh => {
		const disc = place(CreateDisc(name, { radius, tessellation }, scene), basin, height);
		disc.rotation.x = QUARTER;
		return disc;
	};
	const spout = (name: string, size: [number, number, number], tessellation: number, height: number): Mesh => {
		const [length, diameterTop, diameterBottom] = size;
		const shape = { height: length, diameterTop, diameterBottom, tessellation };
		return place(CreateCylinder(name, shape, scene), jet, height);
	};
	const lower = pool("fountain_lower_water", 4.15, 48, 1.16);
	const upper = pool("fountain_upper_water", 1.55, 32, 3.8);
	const main = spout("fountain_main_jet", [2.2, 0.15, 0.65], 16, 8.8);
	const inner = spout("fountain_inner_jet", [2, 0.05, 0.35], 12, 8.7);
	// Side 1 has a turn of 90 degrees: it moves 2.5 along x and gets no yaw, only the lean. Its
	// top then lies about 1.67 from the middle and its foot about 3.33, inside the lower pool's
	// radius of 4.15.
	const arches = [0, 1, 2, 3].map((side) => {
		const arch = spout(`fountain_arch_${side}`, [2.6, 0.12, 0.3], 12, 2.55);
		const turn = side * QUARTER;
		arch.position.x += 2.5 * Math.sin(turn);
		arch.position.z += 2.5 * Math.cos(turn);
		// It leans from the upper basin's rim outwards, not along it.
		arch.rotation.set(0, turn - QUARTER, LEAN);
		return arch;
	});
	const meshes = [lower, upper, main, inner, ...arches];

	const start = clock();
	const stretch = (mesh: Mesh, across: number, along: number): void => {
		mesh.scaling.set(across, along, across);
	};
	return {
		mesh: root,
		meshes,
		material: basin,
		textures,
		update() {
			// Without pictures the whole fountain stands still, jets included.
			if (!textures.length) return;
			const now = clock();
			const t = (now - start) / 1000;
			const texture = frames.show(now);
			// An offset of 1 is one whole picture, so the wrap after 25 seconds doesn't show.
			texture.uOffset = (t * 0.04) % 1;
			texture.vOffset = (t * 0.06) % 1;
			lower.rotation.y += 0.0015;
			upper.rotation.y -= 0.0025;
			// Length and width swing at different rates, so the jet doesn't just grow and shrink.
			// Its length stays between 0.82 and 1.18 of the built one.
			stretch(main, 1 + 0.1 * Math.cos(2.8 * t), 1 + 0.18 * Math.sin(3.2 * t));
			main.rotation.y += 0.02;
			stretch(inner, 1 + 0.12 * Math.cos(3 * t), 1 + 0.22 * Math.sin(3.5 * t + 0.5));
			inner.rotation.y -= 0.03;
			arches.forEach((arch, side) => {
				stretch(arch, 1 + 0.12 * Math.sin(4 * t + 1.57 * side), 1 + 0.08 * Math.cos(3.5 * t + side));
			});
		},
		// The jets' material must be listed here, as the handle names only the basins'.
		dispose: () => disposeAll(meshes, [root, basin, jet], textures),
	};
}
