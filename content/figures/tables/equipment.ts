// How player characters look and sound: the client's whole appearance table but for the wedding bodies.

import { weaponSounds } from "../sounds/weapons";
import { type BodySource, bodyFiles, clothFile, dressedJobs } from "./appearance";
import { YOUNG_SUPER_NOVICE } from "./jobs";
import { attackCues, weaponHitSounds } from "./sounds";
import { weaponActions, weaponTypesByView } from "./weapon-types";

/** The server's status for a pushed cart. */
const CART_STATUS = 673;
/**
 * Job number in JOBS; the loop below passes over it before it can add bodies or palettes.
 */
const WEDDING = 22;

export function equipmentTable() {
	const bodySources: Record<string, BodySource> = {};
	const clothPalettes: Record<string, string> = {};
	for (const { job, sex } of dressedJobs()) {
		if (job.id === WEDDING) continue;
		// Both numbers get their own keys but point to the same files, since those are named by
		// outfit.
		const ids = job.id === 23 ? [job.id, YOUNG_SUPER_NOVICE] : [job.id];
		for (const id of ids) {
			bodySources[`${id}/${sex}`] = bodyFiles(job.outfit, sex);
			const most = job.dyes(sex);
			// With a highest dye of 0 there are no palettes at all, not even for dye 0. Otherwise
			// both ends count: the male assassin, with 3, gets the four from 0 to 3.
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
