// A map of the world as triangles with their paint, ready to be looked at from anywhere.

import { parseGround } from "../../../src/maps/ground-file";
import { type Geometry, terrainGeometry, waterGeometry } from "../../../src/maps/ground-shape";
import { writeGround } from "../../world/files/map-files";
import { modelShape } from "../../world/kit/catalogue";
import type { ModelMesh } from "../../world/kit/shape";
import { buildGround } from "../../world/paint/ground-atlas";
import { type ModelSheet, modelSheet, SHEET } from "../../world/paint/model-sheet";
import { pavingSheet } from "../../world/paint/paving-sheet";
import type { Picture as Paint } from "../../world/paint/picture";
import type { GroundPlan } from "../../world/plan/ground-plan";

interface Mip {
	size: number;
	height: number;
	data: Uint8Array;
}

export interface Mesh {
	/** Three corners a triangle: x east, y up, z north. */
	positions: Float32Array;
	uvs: Float32Array;
	/** A picture at half size after half size, so that far things do not flicker. */
	paint: readonly Mip[];
	/** How much each texel shines by itself at night. */
	glow?: Uint8Array;
	water?: boolean;
	/** Ground and paving, on which the shade of things falls. */
	ground?: boolean;
	/** One number from 0 to 1 for every building, by triangle: who is at home. */
	home?: Float32Array;
}

export interface Land {
	meshes: Mesh[];
	lamps: [number, number, number][];
	heightAt(x: number, z: number): number;
	/** How deep the shade on the ground is, from 0 to 1. */
	shadeAt(x: number, z: number): number;
}

function mips({ width, height, data }: Paint): Mip[] {
	const levels: Mip[] = [{ size: width, height, data: new Uint8Array(data.buffer) }];
	for (let last = levels[0]; last.size > 64; last = levels[levels.length - 1]) levels.push(halved(last));
	return levels;
}

function halved({ size, height, data }: Mip): Mip {
	const [w, h] = [size >> 1, height >> 1];
	const half = new Uint8Array(w * h * 4);
	for (let y = 0, to = 0; y < h; y++)
		for (let x = 0; x < w; x++, to += 4) {
			const a = (y * 2 * size + x * 2) * 4;
			const b = a + 4;
			const c = a + size * 4;
			const d = c + 4;
			const [ka, kb, kc, kd] = [data[a + 3], data[b + 3], data[c + 3], data[d + 3]];
			const sum = ka + kb + kc + kd;
			if (!sum) continue;
			for (let k = 0; k < 3; k++)
				half[to + k] = (data[a + k] * ka + data[b + k] * kb + data[c + k] * kc + data[d + k] * kd) / sum;
			half[to + 3] = sum / 4;
		}
	return { size: w, height: h, data: half };
}

/** Marks the panes of the houses, the church's glass and the lamps on the model sheet. */
function glowOf({ regions }: ModelSheet): Uint8Array {
	const glow = new Uint8Array(SHEET.width * SHEET.height);
	const mark = (x0: number, y0: number, w: number, h: number, bars: boolean): void => {
		for (let y = 0; y < h; y++)
			for (let x = 0; x < w; x++) {
				const [u, v] = [x / w, y / h];
				if (bars && (Math.abs(u - 0.5) < 0.05 || Math.abs(v - 0.45) < 0.045 || v > 0.9)) continue;
				const at = Math.floor(y0 + y) * SHEET.width + Math.floor(x0 + x);
				glow[at] = glow[at + SHEET.width / 2] = bars ? 1 : 2;
			}
	};
	for (const [name, { x, y, width, height }] of regions) {
		if (name.endsWith("-lowWindow")) mark(x + 47, y + 29, 34, 34, true);
		if (name.endsWith("-highWindow")) mark(x + 48, y + 30, 32, 40, true);
		if (name.endsWith("-gable")) mark(x + width / 2 - 16, y + height * 0.66 - 18, 32, 36, true);
		if (name === "church-window" || name === "rose" || name === "glow") mark(x, y, width, height, false);
	}
	return glow;
}

function flat({ positions, uvs, indices }: Geometry): Pick<Mesh, "positions" | "uvs"> {
	const p = new Float32Array(indices.length * 3);
	const t = new Float32Array(indices.length * 2);
	for (let to = 0; to < indices.length; to++) {
		const from = indices[to];
		for (let k = 0; k < 3; k++) p[to * 3 + k] = positions[from * 3 + k];
		for (let k = 0; k < 2; k++) t[to * 2 + k] = uvs[from * 2 + k];
	}
	return { positions: p, uvs: t };
}

/** Everything that stands on the land, as one mesh. */
function standing(plan: GroundPlan, sheet: ModelSheet): Pick<Mesh, "positions" | "uvs" | "home"> {
	const shapes = new Map<string, ModelMesh>();
	const meshes = plan.placements.map(({ model, turn }) => {
		const quarter = ((Math.round(turn / 90) % 4) + 4) % 4;
		const key = `${model} ${quarter}`;
		const mesh = shapes.get(key) ?? modelShape(model).mesh(sheet, quarter * 90);
		shapes.set(key, mesh);
		return mesh;
	});
	const triangles = meshes.reduce((sum, mesh) => sum + mesh.triangles, 0);
	const positions = new Float32Array(triangles * 9);
	const uvs = new Float32Array(triangles * 6);
	const home = new Float32Array(triangles);
	let first = 0;
	plan.placements.forEach(({ x, y, turn, scale, stretch = 1 }, number) => {
		const mesh = meshes[number];
		const c = Math.cos((turn * Math.PI) / 180) * scale;
		const s = Math.sin((turn * Math.PI) / 180) * scale;
		const [px, py, pz] = [x - plan.width / 2, plan.heightAt(x, y), y - plan.height / 2];
		for (let i = 0, to = first * 9; i < mesh.positions.length; i += 3, to += 3) {
			const mx = mesh.positions[i] * stretch;
			const mz = mesh.positions[i + 2];
			positions[to] = px + mx * c + mz * s;
			positions[to + 1] = py + mesh.positions[i + 1] * scale;
			positions[to + 2] = pz - mx * s + mz * c;
		}
		uvs.set(mesh.uvs, first * 6);
		const lit = ((number * 2654435761) >>> 8) % 1000;
		for (let i = 0; i < mesh.triangles; i++) home[first + i] = ((lit + Math.floor(i / 2) * 377) % 1000) / 1000;
		first += mesh.triangles;
	});
	return { positions, uvs, home };
}

export function landOf(plan: GroundPlan): Land {
	const ground = buildGround(plan);
	const read = { ...parseGround(writeGround(ground).slice()), atlasColumns: ground.columns };
	const land = terrainGeometry(read);
	const water = waterGeometry(read, plan.waterLevel);
	const sheet = modelSheet();
	const paving = plan.paving.mesh(plan);
	// Seen from afar, a finger's breadth above the ground is too little to lie on it.
	for (let i = 1; i < paving.positions.length; i += 3) paving.positions[i] += 0.06;
	plan.shade.settle(plan);
	plan.shade.soften();
	return {
		meshes: [
			{ ...flat(land), paint: mips(ground.atlas), ground: true },
			{ ...paving, paint: mips(pavingSheet()), ground: true },
			{ ...standing(plan, sheet), paint: mips(sheet.picture), glow: glowOf(sheet) },
			{
				...flat(water),
				paint: [{ size: 1, height: 1, data: new Uint8Array([40, 70, 110, 255]) }],
				water: true,
			},
		],
		lamps: plan.placements
			.filter(({ model }) => model === "lamp")
			.map(({ x, y, scale }) => [x - plan.width / 2, plan.heightAt(x, y) + 3.4 * scale, y - plan.height / 2]),
		shadeAt: (x, z) => plan.shade.depthAt(x + plan.width / 2, z + plan.height / 2),
		heightAt: (x, z) => plan.heightAt(x + plan.width / 2, z + plan.height / 2),
	};
}
