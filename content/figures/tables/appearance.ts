// Where the body and the cloth colours of each job lie in the equipment folder.

import type { Sex } from "../files/figures";
import { codeOf } from "../files/names";
import { OUTFITS } from "../people/outfits/index";
import { JOBS, type Job } from "./jobs";

export interface BodySource {
	spr: string;
	act: string;
}

/**
 * The name comes from the outfit and sex, not the job, so jobs that share an outfit share its
 * files.
 */
export function bodyFiles(outfit: string, sex: Sex): BodySource {
	const code = codeOf(`body ${outfit} ${sex}`);
	return { spr: `${code}.spr`, act: `${code}.act` };
}

export const clothFile = (outfit: string, sex: Sex, dye: number): string =>
	`${codeOf(`cloth ${outfit} ${sex} ${dye}`)}.pal`;

/**
 * Jobs whose outfit is not in OUTFITS are left out, and with them their rows in the equipment
 * table and the manifest. The rest give one entry for each sex they allow, so the bard gives one.
 */
export const dressedJobs = (): { job: Job; sex: Sex }[] => {
	const drawn = new Set(OUTFITS.map((outfit) => outfit.key));
	return JOBS.filter((job) => drawn.has(job.outfit)).flatMap((job) => job.sexes.map((sex) => ({ job, sex })));
};

export const MOST_DYES = 4;

export const isWorn = (outfit: string, sex: Sex): boolean =>
	dressedJobs().some((one) => one.job.outfit === outfit && one.sex === sex);

/**
 * An unknown outfit counts as being on foot.
 */
export const rides = (outfit: string): boolean => Boolean(OUTFITS.find((one) => one.key === outfit)?.rides);
