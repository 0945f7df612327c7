// The tables that name the files.

import { writeAsset, writeTable } from "../../output";
import { actorAssets } from "./actors";
import { bodyFiles } from "./appearance";
import { drawnWeapons, spriteId, weaponRows } from "./arms";
import { companions } from "./companions";
import { equipmentTable } from "./equipment";
import { YOUNG_SUPER_NOVICE } from "./jobs";

/** Headgear, shields and carts have no drawings yet. */
function manifest(): object {
	const sprites = drawnWeapons().map((armed) => {
		const id = spriteId(armed);
		return [id, { spr: `${id}.spr`, act: `${id}.act`, source: `${armed.weapon}_${armed.sex}` }] as const;
	});
	return {
		schema: 1,
		sprites: Object.fromEntries(sprites),
		headgear: {},
		weapons: weaponRows(),
		shields: {},
		carts: {},
	};
}

function familyAppearance(): object {
	const babyBaseJobs = Object.fromEntries([
		...Array.from({ length: 22 }, (_, base) => [4023 + base, base] as const),
		[YOUNG_SUPER_NOVICE, 23],
	]);
	const weddingBodies = { "22/f": bodyFiles("wedding", "f"), "22/m": bodyFiles("wedding", "m") };
	return { schema: 1, babyBaseJobs, actorScale: 0.8, weddingBodies };
}

/** Gives back the names of the files written beside the tables. */
export function writeTables(): string[] {
	writeTable("equipment", equipmentTable());
	writeTable("family-appearance", familyAppearance());
	writeTable("actor-assets", actorAssets());
	writeTable("companions", companions());
	const file = "hv/equipment/manifest.json";
	writeAsset(file, JSON.stringify(manifest()));
	return [file];
}
