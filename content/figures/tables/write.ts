// The tables that name the files.

import { writeAsset, writeTable } from "../../output";
import { weaponSounds } from "../sounds/weapons";
import { actorAssets } from "./actors";
import { bodyFiles, clothFile, dressedJobs } from "./appearance";
import { drawnWeapons, spriteId, weaponRows } from "./arms";
import { companions } from "./companions";
import { YOUNG_SUPER_NOVICE } from "./jobs";
import { attackCues, weaponHitSounds } from "./sounds";
import { weaponActions, weaponTypesByView } from "./weapon-types";

/** The server's status for a pushed cart. */
const CART_STATUS = 673;
const WEDDING = 22;

function equipmentTable(): object {
	const bodySources: Record<string, object> = {};
	const clothPalettes: Record<string, string> = {};
	for (const { job, sex } of dressedJobs()) {
		if (job.id === WEDDING) continue;
		const ids = job.id === 23 ? [job.id, YOUNG_SUPER_NOVICE] : [job.id];
		for (const id of ids) {
			bodySources[`${id}/${sex}`] = bodyFiles(job.outfit, sex);
			const most = job.dyes(sex);
			for (let dye = 0; most && dye <= most; dye++)
				clothPalettes[`${id}/${sex}/${dye}`] = clothFile(job.outfit, sex, dye);
		}
	}
	return {
		weaponActions: weaponActions(),
		weaponTypesByView: weaponTypesByView(),
		bodySources,
		clothPalettes,
		soundFiles: weaponSounds.map((sound) => `${sound.name}.wav`),
		cartStatus: CART_STATUS,
		attackCues: attackCues(),
		weaponHitSounds: weaponHitSounds(),
	};
}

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
