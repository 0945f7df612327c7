// The tables that name the files.

import { writeAsset, writeTable } from "../../output";
import { actorAssets } from "./actors";
import { bodyFiles, clothFile, dressedJobs } from "./appearance";
import { YOUNG_SUPER_NOVICE } from "./jobs";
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
		soundFiles: [],
		cartStatus: CART_STATUS,
		attackCues: {},
		weaponHitSounds: {},
	};
}

export function writeTables(): void {
	writeTable("equipment", equipmentTable());
	writeTable("actor-assets", actorAssets());
	const manifest = { schema: 1, sprites: {}, headgear: {}, weapons: {}, shields: {}, carts: {} };
	writeAsset("hv/equipment/manifest.json", JSON.stringify(manifest));
}
