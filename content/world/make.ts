// Writes the maps with everything they wear, and the tables that follow from the description of the world.
import { mkdtempSync, readdirSync, readFileSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { ASSETS, writeAsset, writeTable } from "../output";
import { canBePlayed, startWorker } from "../workers";
import { arenaCollision } from "./arenas";
import {
	BEYOND_FILES,
	FOUNTAIN_FILE,
	image,
	type MapNames,
	namesOf,
	PAVING_FILES,
	SHEET_FILE,
	type WrittenMap,
	writeMap,
	writeMapGrid,
} from "./map-writer";
import { paintSurface, WATER_BED } from "./paint/ground-surfaces";
import { modelSheet } from "./paint/model-sheet";
import { pavingSheet } from "./paint/paving-sheet";
import { type Colour, DAYLIGHT, mix, Picture } from "./paint/picture";
import { paintWater } from "./paint/water";
import { PLACES, warpsByMap } from "./places";
import { PLANS } from "./plan";

const SHARED = join(ASSETS, "hv/map_shared");

/** All maps need these; who paints them for others shouldn't let them wait. */
const sheets = () =>
	[
		[SHEET_FILE, modelSheet().picture],
		[PAVING_FILES.meadow, pavingSheet("meadow")],
		[PAVING_FILES.sand, pavingSheet("sand")],
	] as const;

/** What maps share. */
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
	for (const [file, picture] of [...sheets(), ...country, [BEYOND_FILES.water, water]] as const)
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

/** A table names its files. The program that makes it also makes what all maps share. */
const CAPITAL = "dovezave";
/** Where new players begin, and where they go next. */
const FIRST = ["prt_fild08", CAPITAL];

/** What a program that makes maps tells: first what is planned, then what was written. */
type News = { planned: MapNames[] } | { written: WrittenMap[] };

interface Work {
	planned: Promise<MapNames[]>;
	written: Promise<WrittenMap[]>;
}

/** Programs for all maps but the capital. Each has to warm up: more of them take longer altogether. */
const GROUPS = 4;

function makeApart(maps: readonly string[], pictures: string): Work {
	let plan = (_names: MapNames[]): void => {};
	const planned = new Promise<MapNames[]>((done) => (plan = done));
	const written = new Promise<WrittenMap[]>((done, failed) => {
		const paints = maps.includes(CAPITAL) ? { PAINTS_FOR_ALL: "yes" } : undefined;
		const worker = startWorker("world/make", maps, { PAINTED_ONCE: pictures, ...paints });
		worker.program.on("message", (news: News) => {
			if ("written" in news) return done(news.written);
			plan(news.planned);
			worker.takeTurn(FIRST.some((map) => maps.includes(map)) ? "soon" : "later");
		});
		worker.ended.catch(failed);
	});
	return { planned, written };
}

/** The capital can also be shown without its list of contents; then these find its files. */
const shippedName = (stored: string): string => (stored === FOUNTAIN_FILE ? "\ubd84\uc218\ub300.rsm" : stored);

function writeNames({ models, textures }: MapNames): void {
	const stored = Object.keys(models);
	writeTable("asset-names", {
		models: stored.map(shippedName),
		textures,
		names: Object.fromEntries([...stored, ...textures].map((name) => [name, shippedName(name)])),
	});
}

function copyFiles({ models, textures }: MapNames): void {
	for (const [stored, file] of Object.entries(models))
		writeAsset(`hv/models/${shippedName(stored)}`, readFileSync(join(SHARED, "models", file)));
	for (const file of textures) writeAsset(`hv/textures/${file}`, readFileSync(join(SHARED, "textures", file)));
}

/** What is no longer part of the world must not ship with it. */
function sweep(written: readonly WrittenMap[]): void {
	const wanted = new Set(written.flatMap((map) => [...Object.values(map.models), ...map.textures]));
	for (const folder of ["models", "textures"])
		for (const file of readdirSync(join(SHARED, folder))) if (!wanted.has(file)) rmSync(join(SHARED, folder, file));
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
const tell = (news: News): unknown => process.send?.(news);
if (only.length) {
	// The practice server wants to know of all maps where one can walk, before anybody looks at them.
	const plans = only.map((map) => PLANS[map]());
	for (const plan of plans) writeMapGrid(plan);
	const names = plans.map(namesOf);
	tell({ planned: names });
	if (only.includes(CAPITAL)) sheets();
	const written: Promise<WrittenMap>[] = [];
	for (const [k, plan] of plans.entries()) {
		written.push(writeMap(plan, names[k] as MapNames, modelSheet(), pavingSheet(plan.fringe)));
		// While the pictures of one map are packed, the next is drawn.
		await written[k - 1];
	}
	if (only.includes(CAPITAL)) await writeCommon();
	tell({ written: await Promise.all(written) });
} else {
	const others = Object.keys(PLANS).filter((map) => map !== CAPITAL);
	const pictures = mkdtempSync(join(tmpdir(), "duskmere-painted-"));
	process.on("exit", () => rmSync(pictures, { recursive: true, force: true }));
	const capital = makeApart([CAPITAL], pictures);
	const work = Array.from({ length: GROUPS }, (_, k) =>
		makeApart(
			others.filter((_map, i) => i % GROUPS === k),
			pictures,
		),
	);
	writeTables();
	const [[names]] = await Promise.all([capital.planned, ...work.map(({ planned }) => planned)]);
	writeNames(names);
	await canBePlayed();
	const [first] = await capital.written;
	copyFiles(first);
	const written = [first, ...(await Promise.all(work.map((one) => one.written))).flat()];
	sweep(written);
	for (const { report } of written) console.log(report);
}
