// A map of the world as triangles with their paint, ready to be looked at from anywhere.

import { parseGround } from "../../../src/maps/ground-file";
import { type Geometry, terrainGeometry, waterGeometry } from "../../../src/maps/ground-shape";
import { writeGround } from "../../world/files/map-files";
import { modelShape } from "../../world/kit/catalogue";
import { buildGround } from "../../world/paint/ground-atlas";
import { type ModelSheet, modelSheet, SHEET } from "../../world/paint/model-sheet";
import { pavingSheet } from "../../world/paint/paving-sheet";
import type { Picture as Paint } from "../../world/paint/picture";
import type { GroundPlan } from "../../world/plan/ground-plan";

/** A picture at half size after half size, so that far things do not flicker. */
type Mips = readonly { size: number; height: number; data: Uint8Array }[];

export interface Mesh {
	/** Three corners a triangle: x east, y up, z north. */
	positions: Float32Array;
	uvs: Float32Array;
	paint: Mips;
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

function mips({ width, height, data }: Paint): Mips {
	const levels = [{ size: width, height, data: new Uint8Array(data) }];
	for (let last = levels[0]; last.size > 64; last = levels[levels.length - 1]) {
		const [w, h] = [last.size >> 1, last.height >> 1];
		const half = new Uint8Array(w * h * 4);
		for (let y = 0; y < h; y++)
			for (let x = 0; x < w; x++) {
				const sum = [0, 0, 0, 0];
				for (const from of [0, 1, last.size, last.size + 1]) {
					const i = (y * 2 * last.size + x * 2 + from) * 4;
					const a = last.data[i + 3];
					for (let c = 0; c < 3; c++) sum[c] += last.data[i + c] * a;
					sum[3] += a;
				}
				const to = (y * w + x) * 4;
				if (sum[3]) for (let c = 0; c < 3; c++) half[to + c] = sum[c] / sum[3];
				half[to + 3] = sum[3] / 4;
			}
		levels.push({ size: w, height: h, data: half });
	}
	return levels;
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
	indices.forEach((from, to) => {
		p.set(positions.subarray(from * 3, from * 3 + 3), to * 3);
		t.set(uvs.subarray(from * 2, from * 2 + 2), to * 2);
	});
	return { positions: p, uvs: t };
}

export function landOf(plan: GroundPlan): Land {
	const ground = buildGround(plan);
	const read = { ...parseGround(writeGround(ground).slice()), atlasColumns: ground.columns };
	const land = terrainGeometry(read);
	const water = waterGeometry(read, plan.waterLevel);
	const sheet = modelSheet();
	const positions: number[] = [];
	const uvs: number[] = [];
	const home: number[] = [];
	const lamps: [number, number, number][] = [];
	plan.placements.forEach(({ model, x, y, turn, scale, stretch = 1 }, number) => {
		const quarter = ((Math.round(turn / 90) % 4) + 4) % 4;
		const mesh = modelShape(model).mesh(sheet, quarter * 90);
		const c = Math.cos((turn * Math.PI) / 180) * scale;
		const s = Math.sin((turn * Math.PI) / 180) * scale;
		const [px, py, pz] = [x - plan.width / 2, plan.heightAt(x, y), y - plan.height / 2];
		if (model === "lamp") lamps.push([px, py + 3.4 * scale, pz]);
		const lit = ((number * 2654435761) >>> 8) % 1000;
		for (let i = 0; i < mesh.positions.length; i += 3) {
			const [mx, my, mz] = [mesh.positions[i] * stretch, mesh.positions[i + 1], mesh.positions[i + 2]];
			positions.push(px + mx * c + mz * s, py + my * scale, pz - mx * s + mz * c);
		}
		for (const uv of mesh.uvs) uvs.push(uv);
		for (let i = 0; i < mesh.triangles; i++) home.push(((lit + Math.floor(i / 2) * 377) % 1000) / 1000);
	});
	const paving = plan.paving.mesh(plan);
	// Seen from afar, a finger's breadth above the ground is too little to lie on it.
	for (let i = 1; i < paving.positions.length; i += 3) paving.positions[i] += 0.06;
	plan.shade.settle(plan);
	plan.shade.soften();
	return {
		meshes: [
			{ ...flat(land), paint: mips(ground.atlas), ground: true },
			{ ...paving, paint: mips(pavingSheet()), ground: true },
			{
				positions: new Float32Array(positions),
				uvs: new Float32Array(uvs),
				paint: mips(sheet.picture),
				glow: glowOf(sheet),
				home: new Float32Array(home),
			},
			{
				...flat(water),
				paint: [{ size: 1, height: 1, data: new Uint8Array([40, 70, 110, 255]) }],
				water: true,
			},
		],
		lamps,
		shadeAt: (x, z) => plan.shade.depthAt(x + plan.width / 2, z + plan.height / 2),
		heightAt: (x, z) => plan.heightAt(x + plan.width / 2, z + plan.height / 2),
	};
}
