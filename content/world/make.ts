// Writes the maps with their models, atlas, water frames and minimaps.
import { writeAsset, writeTable } from "../output";
import { image, PAVING_FILE, SHEET_FILE, writeMap } from "./map-writer";
import { paintModelSheet } from "./paint/model-sheet";
import { paintPavingSheet } from "./paint/paving-sheet";
import { paintWater } from "./paint/water";
import { PLANS } from "./plan";
import { OLD_KEYS, PLACES, warpsByMap } from "./world";

const only = process.argv.slice(2);
const sheet = paintModelSheet();
writeAsset(`hv/map_shared/textures/${SHEET_FILE}`, await image(sheet.picture).png({ compressionLevel: 6 }).toBuffer());
writeAsset(
	`hv/map_shared/textures/${PAVING_FILE}`,
	await image(paintPavingSheet()).png({ compressionLevel: 6 }).toBuffer(),
);
for (const [name, plan] of Object.entries(PLANS))
	if (!only.length || only.includes(name)) console.log((await writeMap(plan(), sheet)).report);
if (!only.length || only.includes("water"))
	await Promise.all(
		paintWater(256, 32).map(async (frame, k) =>
			writeAsset(
				`hv/textures/water/water0${String(k).padStart(2, "0")}.jpg`,
				await image(frame).removeAlpha().jpeg({ quality: 86 }).toBuffer(),
			),
		),
	);

const warps = warpsByMap();
const entries = Object.entries(PLACES);
writeTable("warps", warps);
writeTable("map-aliases", OLD_KEYS);
writeTable("map-names", Object.fromEntries(entries.map(([map, place]) => [map, place.name])));
writeTable(
	"maps",
	Object.fromEntries(
		entries.map(([map, { name, width, height, kind, mood }]) => [map, { name, width, height, kind, mood }]),
	),
);
writeAsset(
	"hv/world.json",
	JSON.stringify({ maps: Object.fromEntries(entries.map(([map, place]) => [map, { ...place, warps: warps[map] }])) }),
);
