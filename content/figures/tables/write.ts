// The tables that name the files.

import { writeAsset, writeTable } from "../../output";
import { actorAssets } from "./actors";
import { bodyFiles } from "./appearance";
import { companions } from "./companions";
import { equipmentTable } from "./equipment";
import { YOUNG_SUPER_NOVICE } from "./jobs";
import { manifest } from "./manifest";

function familyAppearance(): object {
	// Children of jobs 0 to 21 count up from 4023, so 4030 gives 7 and 4044 gives 21. Job 22 has
	// no child here, and 23 takes its number from the constant instead of the run.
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
	// One name serves both the writing and the return value, so the two cannot drift apart.
	const file = "hv/equipment/manifest.json";
	writeAsset(file, JSON.stringify(manifest()));
	return [file];
}
