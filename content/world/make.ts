// Writes the maps with their models, atlas, water frames and minimaps.

import sharp, { type Sharp } from "sharp";
import { writeAsset } from "../output";
import { type WorldModel, writeGrid, writeGround, writeWorld } from "./files/map-files";
import { modelOrigin, writeModel } from "./files/model-file";
import { modelShape } from "./kit/catalogue";
import type { ModelMesh } from "./kit/shape";
import { buildGround } from "./paint/ground-atlas";
import { type ModelSheet, paintModelSheet } from "./paint/model-sheet";
import type { Picture } from "./paint/picture";
import { paintWater } from "./paint/water";
import { planDovezave } from "./plan/dovezave";
import type { GroundPlan } from "./plan/ground-plan";
import { planField } from "./plan/prt-fild08";
import { planShowroom } from "./plan/showroom";

const MAPS: Record<string, () => GroundPlan> = {
	dovezave: planDovezave,
	prt_fild08: planField,
	showroom: planShowroom,
};
const SHEET_FILE = "sheet.png";
/** The client looks for this name (in its old two-byte writing) to let water run. */
const FOUNTAIN_FILE = "\u00ba\u00d0\u00bc\u00f6\u00b4\u00eb.rsm";

const image = (picture: Picture): Sharp =>
	sharp(Buffer.from(picture.data.buffer), { raw: { width: picture.width, height: picture.height, channels: 4 } });

function asciiJson(value: unknown): string {
	return JSON.stringify(value, null, "\t").replace(
		/[\u007f-\uffff]/g,
		(c) => `\\u${c.charCodeAt(0).toString(16).padStart(4, "0")}`,
	);
}

async function writeMap(folder: string, plan: GroundPlan, sheet: ModelSheet, sheetPng: Buffer): Promise<void> {
	const started = performance.now();
	const ground = buildGround(plan);
	const atlas = image(ground.atlas).removeAlpha().webp({ quality: 88, effort: 1 }).toBuffer();
	writeAsset(`${folder}/${plan.name}.gnd`, writeGround(ground));
	writeAsset(`${folder}/${plan.name}.gat`, writeGrid(plan));

	const models: Record<string, string> = {};
	const meshes = new Map<string, { mesh: ModelMesh; origin: [number, number, number] }>();
	let triangles = 0;
	const placed: WorldModel[] = plan.placements.map((placement) => {
		// Shade is painted for the side that faces the camera, so each quarter turn is a model of its own.
		const quarter = ((Math.round(placement.turn / 90) % 4) + 4) % 4;
		const file =
			placement.model === "fountain" ? FOUNTAIN_FILE : `${placement.model}${quarter ? `-${quarter}` : ""}.rsm`;
		let known = meshes.get(file);
		if (!known) {
			const mesh = modelShape(placement.model).mesh(sheet, quarter * 90);
			known = { mesh, origin: modelOrigin(mesh) };
			meshes.set(file, known);
			models[file] = placement.model === "fountain" ? "fountain.rsm" : file;
			writeAsset(`${folder}/models/${models[file]}`, writeModel(mesh, SHEET_FILE));
		}
		triangles += known.mesh.triangles;
		const c = Math.cos((placement.turn * Math.PI) / 180);
		const s = Math.sin((placement.turn * Math.PI) / 180);
		const [ox, oy, oz] = known.origin;
		const height = plan.heightAt(placement.x, placement.y) + oy * placement.scale;
		return {
			file,
			position: [
				placement.x - plan.width / 2 + (ox * c + oz * s) * placement.scale,
				// A height of nothing would be read as "stand on the ground".
				Math.abs(height) < 0.02 ? 0.02 : height,
				placement.y - plan.height / 2 + (-ox * s + oz * c) * placement.scale,
			],
			turn: placement.turn,
			scale: [placement.scale * (placement.stretch ?? 1), placement.scale, placement.scale],
		};
	});
	writeAsset(`${folder}/${plan.name}.rsw`, writeWorld(plan.name, plan.waterLevel, placed));
	writeAsset(`${folder}/textures/${SHEET_FILE}`, sheetPng);
	writeAsset(
		`${folder}/content.json`,
		asciiJson({ columns: ground.columns, models, textures: { [SHEET_FILE]: SHEET_FILE }, files: {} }),
	);
	writeAsset(`${folder}/${plan.name}_atlas.webp`, await atlas);
	console.log(
		`${plan.name}: ${ground.tiles.length} ground tiles of ${Math.round(ground.atlas.width / ground.columns)} px, ${meshes.size} models, ${placed.length} placed, ${triangles} triangles, ${Math.round(performance.now() - started)} ms`,
	);
}

async function main(): Promise<void> {
	const only = process.argv.slice(2);
	const sheet = paintModelSheet();
	const sheetPng = await image(sheet.picture).png({ compressionLevel: 6, palette: false }).toBuffer();
	for (const [name, plan] of Object.entries(MAPS))
		if (only.length === 0 || only.includes(name)) await writeMap(`hv/maps/${name}`, plan(), sheet, sheetPng);
	if (only.length && !only.includes("water")) return;
	await Promise.all(
		paintWater(256, 32).map(async (frame, k) =>
			writeAsset(
				`hv/textures/water/water0${String(k).padStart(2, "0")}.jpg`,
				await image(frame).removeAlpha().jpeg({ quality: 86 }).toBuffer(),
			),
		),
	);
}

await main();
