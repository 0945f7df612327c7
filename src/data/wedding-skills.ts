// The three skills of the wedding ring, by the server's skill id, in the form of the skill catalog.

import type { CatalogSkill } from "./character-record";
import type { SkillTiming } from "./skill-timing";

export interface WeddingSkill extends CatalogSkill {
	dbId: number;
	name: string;
	type: "Active";
	targetType: "Self";
	spCosts: { default: number };
	/** Only the server's own list of skills gives it. */
	nativeGrant: boolean;
	timing: SkillTiming;
}

/**
 * What differs between the three skills. The two times and `ignoreDex` stand flat here, and
 * `ringSkill` moves them into `timing`.
 */
type Own = Pick<WeddingSkill, "id" | "dbId" | "name" | "desc"> & { cast: number; duration: number; ignoreDex: boolean };

/**
 * Takes `cast`, `duration` and `ignoreDex` out first, so that the spread doesn't leave them on the
 * skill's top level. The icon follows from the id: "we_male" gives "we_male.png".
 */
const ringSkill = ({ cast, duration, ignoreDex, ...own }: Own): WeddingSkill => ({
	...own,
	icon: `${own.id}.png`,
	job: "Family",
	type: "Active",
	targetType: "Self",
	maxLevel: 1,
	requires: [],
	baseLevel: 0,
	jobLevel: 0,
	quest: true,
	spCosts: { default: 1 },
	nativeGrant: true,
	timing: {
		target: "Self",
		cast: { default: cast },
		delay: { default: 0 },
		duration: { default: duration },
		hits: { default: 1 },
		range: { default: 9 },
		ignoreDex,
	},
});

const gift = (of: "HP" | "SP"): string =>
	`Restore 10% of your spouse's maximum ${of}. Costs 10% of your own maximum ${of} and 1 SP; ` +
	"your spouse must be online and nearby.";

/**
 * Each key repeats the `dbId` of its entry, and the two must stay equal. The 20 seconds of 336 are
 * a `duration` of 20000 with a `cast` of 0, while 334 and 335 have a `cast` of 3000 and no
 * duration.
 */
export const weddingSkills: Record<string, WeddingSkill> = {
	334: ringSkill({
		id: "we_male",
		dbId: 334,
		name: "I Will Protect You",
		desc: gift("HP"),
		cast: 3000,
		duration: 0,
		ignoreDex: false,
	}),
	335: ringSkill({
		id: "we_female",
		dbId: 335,
		name: "I Look up to You",
		desc: gift("SP"),
		cast: 3000,
		duration: 0,
		ignoreDex: false,
	}),
	336: ringSkill({
		id: "we_callpartner",
		dbId: 336,
		name: "I miss You",
		desc:
			"Call your online spouse to your location after the native 20-second delay. " +
			"Map restrictions and your spouse's call settings apply.",
		cast: 0,
		duration: 20000,
		ignoreDex: true,
	}),
};
