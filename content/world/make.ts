// Writes the maps with everything they wear, and the tables that follow from the description of the world.
import { spawn } from "node:child_process";
import { copyFileSync, mkdirSync, readdirSync, rmSync } from "node:fs";
import { availableParallelism } from "node:os";
import { join } from "node:path";
import { fileURLToPath } from "node:url";
import { ASSETS, writeAsset, writeTable } from "../output";
import { tied } from "../workers";
import { arenaCollision } from "./arenas";
import { BEYOND_FILES, FOUNTAIN_FILE, image, PAVING_FILES, SHEET_FILE, type WrittenMap, writeMap } from "./map-writer";
import { paintSurface, WATER_BED } from "./paint/ground-surfaces";
import { modelSheet } from "./paint/model-sheet";
import { paintPavingSheet } from "./paint/paving-sheet";
import { type Colour, DAYLIGHT, mix, Picture } from "./paint/picture";
import { paintWater } from "./paint/water";
import { PLACES, warpsByMap } from "./places";
import { PLANS } from "./plan";

const SHARED = join(ASSETS, "hv/map_shared");

async function writeCommon(): Promise<void> {
	const frames = paintWater(256, 32);
	const country = (["meadow", "sand", "night"] as const).map((surface) => {
		const picture = paintSurface(surface, 512);
		picture.data.forEach((value, i) => {
			picture.data[i] = i % 4 === 3 ? 255 : value * (DAYLIGHT[i % 4] as number);
		});
		return [BEYOND_FILES[surface], picture] as const;
	});
	const water = new Picture(256, 256);
	const [surface] = frames as [Picture];
	// As the client's water looks over its bed, which shines through a little.
	water.fill((x, y) => {
		const i = (x + y * 256) * 4;
		return mix([surface.data[i], surface.data[i + 1], surface.data[i + 2]] as unknown as Colour, WATER_BED, 0.28);
	});
	for (const [file, picture] of [
		[SHEET_FILE, modelSheet().picture],
		[PAVING_FILES.meadow, paintPavingSheet("meadow")],
		[PAVING_FILES.sand, paintPavingSheet("sand")],
		...country,
		[BEYOND_FILES.water, water],
	] as const)
		writeAsset(`hv/map_shared/textures/${file}`, await image(picture).png({ compressionLevel: 6 }).toBuffer());
	await Promise.all(
		frames.map(async (frame, k) =>
			writeAsset(
				`hv/textures/water/water0${String(k).padStart(2, "0")}.jpg`,
				await image(frame).removeAlpha().jpeg({ quality: 86 }).toBuffer(),
			),
		),
	);
}

/** Stands for what all maps share, where a program is told which maps to make. */
const COMMON = "common";

/** Maps are made by programs of their own, as many at a time as there are cores. */
function makeApart(maps: readonly string[]): Promise<WrittenMap[]> {
	return new Promise((done, failed) => {
		const child = tied(
			spawn(process.execPath, ["--import", "tsx", fileURLToPath(import.meta.url), ...maps], {
				stdio: ["ignore", "pipe", "inherit"],
			}),
		);
		let said = "";
		child.stdout.on("data", (text) => (said += text));
		child.on("exit", (code) => (code !== 0 ? failed(new Error(`${maps} could not be made`)) : done(JSON.parse(said))));
	});
}

function writeNames(written: readonly WrittenMap[], capital: WrittenMap): void {
	const wanted = new Set(written.flatMap((map) => [...Object.values(map.models), ...map.textures]));
	for (const folder of ["models", "textures"])
		for (const file of readdirSync(join(SHARED, folder))) if (!wanted.has(file)) rmSync(join(SHARED, folder, file));
	// The capital can also be shown without its list of contents; then these tables find its files.
	const shipped = (stored: string): string => (stored === FOUNTAIN_FILE ? "\ubd84\uc218\ub300.rsm" : stored);
	mkdirSync(join(ASSETS, "hv/models"), { recursive: true });
	for (const [stored, file] of Object.entries(capital.models))
		copyFileSync(join(SHARED, "models", file), join(ASSETS, "hv/models", shipped(stored)));
	for (const file of capital.textures) copyFileSync(join(SHARED, "textures", file), join(ASSETS, "hv/textures", file));
	const stored = Object.keys(capital.models);
	writeTable("asset-names", {
		models: stored.map(shipped),
		textures: capital.textures,
		names: Object.fromEntries([...stored, ...capital.textures].map((name) => [name, shipped(name)])),
	});
}

/** Maps that are no longer part of the world must not ship with it. */
function sweepOldMaps(): void {
	for (const [folder, ending] of [
		["maps", ""],
		["minimaps", ".png"],
	] as const)
		for (const file of readdirSync(join(ASSETS, "hv", folder)))
			if (!PLANS[file.slice(0, file.length - ending.length)] && file !== "worldmap.png")
				rmSync(join(ASSETS, "hv", folder, file), { recursive: true });
}

function writeTables(): void {
	const warps = warpsByMap();
	const places = Object.entries(PLACES);
	const each = (of: (place: (typeof PLACES)[string], map: string) => unknown) =>
		Object.fromEntries(places.map(([map, place]) => [map, of(place, map)]));
	writeTable("warps", warps);
	writeTable(
		"map-names",
		each((place) => place.name),
	);
	writeTable(
		"maps",
		each(({ name, width, height, kind, mood }) => ({ name, width, height, kind, mood })),
	);
	writeTable("arena-collision", arenaCollision());
	writeAsset("hv/world.json", JSON.stringify({ maps: each((place, map) => ({ ...place, warps: warps[map] })) }));
}

const only = process.argv.slice(2);
if (only[0] === COMMON) {
	await writeCommon();
	console.log("[]");
} else if (only.length) {
	const sheet = modelSheet();
	const written: WrittenMap[] = [];
	for (const map of only) {
		const plan = PLANS[map]();
		written.push(await writeMap(plan, sheet, paintPavingSheet(plan.fringe)));
	}
	console.log(JSON.stringify(written));
} else {
	const maps = Object.keys(PLANS);
	const groups = Math.min(maps.length, Math.max(1, availableParallelism() - 1));
	const written = await Promise.all([
		makeApart([COMMON]),
		...Array.from({ length: groups }, (_, k) => makeApart(maps.filter((_map, i) => i % groups === k))),
	]);
	const all = written.flat();
	writeNames(all, all.find((map) => map.report.startsWith("dovezave")) as WrittenMap);
	sweepOldMaps();
	writeTables();
	for (const { report } of all) console.log(report);
}
