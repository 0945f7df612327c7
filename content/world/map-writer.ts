// Writes one planned map: its ground, grid and world files, its paving and shade, and the models it uses.
import sharp, { type Sharp } from "sharp";
import { writeAsset } from "../output";
import { type WorldModel, writeGrid, writeGround, writeWorld } from "./files/map-files";
import { modelOrigin, writeModel } from "./files/model-file";
import { isLargeModel, modelShape } from "./kit/catalogue";
import type { ModelMesh } from "./kit/shape";
import { Minimap } from "./minimap";
import { buildGround } from "./paint/ground-atlas";
import type { ModelSheet } from "./paint/model-sheet";
import type { Fringe } from "./paint/paving-sheet";
import type { Picture } from "./paint/picture";
import { arrivalsOn, BEYOND } from "./places";
import type { GroundPlan, Placement } from "./plan/ground-plan";
import { type BeyondSurface, groundBeyond } from "./plan/outskirts";

export const SHEET_FILE = "sheet.png";
export const PAVING_FILES: Record<Fringe, string> = { meadow: "paving.png", sand: "paving-sand.png" };
/** The client looks for this name (in its old two-byte writing) to let water run. */
export const FOUNTAIN_FILE = "\u00ba\u00d0\u00bc\u00f6\u00b4\u00eb.rsm";
/** The client draws textures whose name holds this mark see-through. */
const SEE_THROUGH = "dong-d-3";
/** Small things are joined into one model for each square of about this many cells: thousands of nodes would slow a phone. */
const SECTOR = 125;
/** The client leaves out models that stand farther than this from where a player arrives, a little less to be safe. */
const IN_SIGHT = 340;

export const BEYOND_FILES: Record<BeyondSurface, string> = {
	meadow: "beyond-meadow.png",
	sand: "beyond-sand.png",
	night: "beyond-night.png",
	water: "beyond-water.png",
};

export const image = (picture: Picture): Sharp =>
	sharp(Buffer.from(picture.data.buffer), { raw: { width: picture.width, height: picture.height, channels: 4 } });

function asciiJson(value: unknown): string {
	return JSON.stringify(value, null, "\t").replace(
		/[\u007f-\uffff]/g,
		(c) => `\\u${c.charCodeAt(0).toString(16).padStart(4, "0")}`,
	);
}

const isInSight = ({ name }: GroundPlan, { x, y }: Placement): boolean =>
	arrivalsOn(name).every(([ax, ay]) => Math.hypot(x - ax, y - ay) < IN_SIGHT);

/** Squares of one size that cover the map and what lies beyond it. */
function sectorOf(at: number, cells: number): number {
	const all = cells + 2 * BEYOND;
	const count = Math.round(all / SECTOR);
	return Math.max(0, Math.min(count - 1, Math.floor(((at + BEYOND) / all) * count)));
}

/** Shade is painted for the side that faces the camera, so each quarter turn is a mesh of its own. */
const quarterOf = (placement: Placement): number => ((Math.round(placement.turn / 90) % 4) + 4) % 4;

/** Where a model's own origin goes when the client sets it on the middle of its footprint. */
function standing(plan: GroundPlan, placement: Placement, mesh: ModelMesh): WorldModel["position"] {
	const c = Math.cos((placement.turn * Math.PI) / 180);
	const s = Math.sin((placement.turn * Math.PI) / 180);
	const [ox, oy, oz] = modelOrigin(mesh);
	const height = plan.footOf(placement) + oy * placement.scale;
	return [
		placement.x - plan.width / 2 + (ox * c + oz * s) * placement.scale,
		// A height of nothing would be read as "stand on the ground".
		Math.abs(height) < 0.02 ? 0.02 : height,
		placement.y - plan.height / 2 + (-ox * s + oz * c) * placement.scale,
	];
}

/**
 * The client measures from a model's middle. One speck on the far side moves the middle of a piece that would be left
 * out, as players may walk there later.
 */
function keptInSight(mesh: ModelMesh, plan: GroundPlan): ModelMesh {
	const [x, , z] = modelOrigin(mesh);
	const arrivals = arrivalsOn(plan.name);
	const share = [1, 0.9, 0.8, 0.7, 0.6, 0.5, 0.4, 0.3, 0.2, 0.1, 0].find((part) =>
		arrivals.every(
			([ax, ay]) => Math.hypot(x * part + plan.width / 2 - ax, z * part + plan.height / 2 - ay) < IN_SIGHT,
		),
	);
	if (!share || share === 1) return mesh;
	const speck = [0, mesh.positions[1] as number, 0];
	for (const [axis, middle] of [
		[0, x],
		[2, z],
	] as const) {
		let far = middle;
		for (let i = axis; i < mesh.positions.length; i += 3)
			if (mesh.positions[i]! * middle > far * middle) far = mesh.positions[i]!;
		speck[axis] = 2 * middle * share - far;
	}
	const positions = new Float32Array(mesh.positions.length + 9);
	positions.set(mesh.positions);
	positions.set([...speck, ...speck, ...speck], mesh.positions.length);
	const uvs = new Float32Array(mesh.uvs.length + 6);
	uvs.set(mesh.uvs);
	return { positions, uvs, triangles: mesh.triangles + 1 };
}

/** Things that stand near each other, as one piece. */
function joined(plan: GroundPlan, things: readonly (readonly [Placement, ModelMesh])[]): ModelMesh {
	const triangles = things.reduce((sum, [, mesh]) => sum + mesh.triangles, 0);
	const positions = new Float32Array(triangles * 9);
	const uvs = new Float32Array(triangles * 6);
	let at = 0;
	for (const [placement, mesh] of things) {
		const { turn, scale, stretch = 1 } = placement;
		const c = Math.cos((turn * Math.PI) / 180);
		const s = Math.sin((turn * Math.PI) / 180);
		const foot = plan.footOf(placement);
		const [left, south] = [placement.x - plan.width / 2, placement.y - plan.height / 2];
		uvs.set(mesh.uvs, (at / 3) * 2);
		for (let i = 0; i < mesh.positions.length; i += 3, at += 3) {
			const x = mesh.positions[i]! * scale * stretch;
			const z = mesh.positions[i + 2]! * scale;
			positions[at] = left + x * c + z * s;
			positions[at + 1] = foot + mesh.positions[i + 1]! * scale;
			positions[at + 2] = south - x * s + z * c;
		}
	}
	return { positions, uvs, triangles };
}

const folderOf = ({ name }: GroundPlan): string => `hv/maps/${name}`;

/** Where one can walk. */
export function writeMapGrid(plan: GroundPlan): void {
	writeAsset(`${folderOf(plan)}/${plan.name}.gat`, writeGrid(plan));
}

export interface MapNames {
	/** Model names as the world file stores them, and the files they are in. */
	models: Record<string, string>;
	textures: string[];
}

export interface WrittenMap extends MapNames {
	report: string;
}

/** Small things are joined; what the client would leave out, too: a joined piece can be kept in sight. */
const isJoined = (plan: GroundPlan, placement: Placement): boolean =>
	!isLargeModel(placement.model) || !isInSight(plan, placement);

const sectorFile = (plan: GroundPlan, { x, y }: Placement): string =>
	`${plan.name}-${sectorOf(x, plan.width)}-${sectorOf(y, plan.height)}.rsm`;

function modelFile(placement: Placement): { stored: string; file: string } {
	const quarter = quarterOf(placement);
	const file = `${placement.model}${quarter ? `-${quarter}` : ""}.rsm`;
	return { file, stored: placement.model === "fountain" ? FOUNTAIN_FILE : file };
}

const shadeFile = ({ name }: GroundPlan): string => `${name}-shade.${SEE_THROUGH}.png`;

/** What a map's files are called is known as soon as it is planned. */
export function namesOf(plan: GroundPlan): MapNames {
	const models: Record<string, string> = {};
	const own = (...files: string[]): void => {
		for (const file of files) models[file] = file;
	};
	for (const placement of plan.placements) {
		const { stored, file } = modelFile(placement);
		if (!isJoined(plan, placement)) models[stored] = file;
	}
	for (const placement of plan.placements) if (isJoined(plan, placement)) own(sectorFile(plan, placement));
	const beyond = [...groundBeyond(plan).keys()];
	own(...beyond.map((surface) => `${plan.name}-beyond-${surface}.rsm`));
	if (plan.paving.mesh(plan).triangles) own(`${plan.name}-paving.rsm`);
	own(`${plan.name}-shade.rsm`);
	const beyondFiles = beyond.map((surface) => BEYOND_FILES[surface]);
	return { models, textures: [SHEET_FILE, PAVING_FILES[plan.fringe], shadeFile(plan), ...beyondFiles] };
}

export async function writeMap(
	plan: GroundPlan,
	{ models, textures }: MapNames,
	sheet: ModelSheet,
	paved: Picture,
): Promise<WrittenMap> {
	const started = performance.now();
	const folder = folderOf(plan);
	const ground = buildGround(plan);
	const atlas = image(ground.atlas).removeAlpha().webp({ quality: 88, effort: 1 }).toBuffer();
	writeAsset(`${folder}/${plan.name}.gnd`, writeGround(ground));

	const minimap = new Minimap(plan);
	minimap.ground(ground);
	const paving = plan.paving.mesh(plan);
	const pavingFile = PAVING_FILES[plan.fringe];
	minimap.draw(paving, paved);
	plan.shade.settle(plan);
	plan.shade.soften();
	const shade = plan.shade.picture();
	minimap.tint(shade);
	const world: WorldModel[] = [];
	let triangles = 0;
	/** A height of nothing would be read as "stand on the ground"; `least` is what it becomes. */
	const stand = (file: string, mesh: ModelMesh, texture: string, least = 0.02): void => {
		const [x, y, z] = modelOrigin(mesh);
		writeAsset(`hv/map_shared/models/${file}`, writeModel(mesh, texture));
		world.push({ file, position: [x, Math.abs(y) < 0.02 ? least : y, z], turn: 0, scale: [1, 1, 1] });
		triangles += mesh.triangles;
	};

	const meshes = new Map<string, ModelMesh>();
	const meshOf = (placement: Placement): ModelMesh => {
		const quarter = quarterOf(placement);
		const key = `${placement.model} ${quarter}`;
		let mesh = meshes.get(key);
		if (!mesh) {
			mesh = modelShape(placement.model).mesh(sheet, quarter * 90);
			meshes.set(key, mesh);
		}
		return mesh;
	};
	const sectors = new Map<string, [Placement, ModelMesh][]>();
	const written = new Set<string>();
	for (const placement of plan.placements) {
		const mesh = meshOf(placement);
		minimap.draw(
			mesh,
			sheet.picture,
			[placement.x - plan.width / 2, plan.footOf(placement), placement.y - plan.height / 2],
			placement.turn,
			placement.scale,
		);
		if (isJoined(plan, placement)) {
			const file = sectorFile(plan, placement);
			const sector = sectors.get(file) ?? [];
			sectors.set(file, sector);
			sector.push([placement, mesh]);
			continue;
		}
		const { stored, file } = modelFile(placement);
		if (!written.has(file)) writeAsset(`hv/map_shared/models/${file}`, writeModel(mesh, SHEET_FILE));
		written.add(file);
		triangles += mesh.triangles;
		world.push({
			file: stored,
			position: standing(plan, placement, mesh),
			turn: placement.turn,
			scale: [placement.scale * (placement.stretch ?? 1), placement.scale, placement.scale],
		});
	}
	for (const [file, sector] of sectors) stand(file, keptInSight(joined(plan, sector), plan), SHEET_FILE);

	// A little low, or it would cover the roads that lead out into it.
	for (const [surface, mesh] of groundBeyond(plan))
		stand(`${plan.name}-beyond-${surface}.rsm`, keptInSight(mesh, plan), BEYOND_FILES[surface], -0.02);

	if (paving.triangles) stand(`${plan.name}-paving.rsm`, paving, pavingFile);
	stand(`${plan.name}-shade.rsm`, plan.shade.mesh(plan), shadeFile(plan));
	writeAsset(`hv/map_shared/textures/${shadeFile(plan)}`, await image(shade).png({ compressionLevel: 6 }).toBuffer());

	writeAsset(`${folder}/${plan.name}.rsw`, writeWorld(plan.name, plan.waterLevel, world));
	writeAsset(
		`${folder}/content.json`,
		asciiJson({
			columns: ground.columns,
			shared: true,
			models,
			textures: Object.fromEntries(textures.map((name) => [name, name])),
			files: { "minimap.png": true },
		}),
	);
	const seen = await image(minimap.picture).resize(512).removeAlpha().png({ palette: true, quality: 90 }).toBuffer();
	writeAsset(`${folder}/minimap.png`, seen);
	writeAsset(`hv/minimaps/${plan.name}.png`, seen);
	writeAsset(`${folder}/${plan.name}_atlas.webp`, await atlas);
	const slot = Math.round(ground.atlas.width / ground.columns);
	return {
		models,
		textures,
		report: `${plan.name}: ${ground.tiles.length} ground tiles of ${slot} px, ${Object.keys(models).length} models, ${world.length} placed, ${triangles} triangles, ${Math.round(performance.now() - started)} ms`,
	};
}
