// What can be learned: the skills of the beginners, of the six first jobs and of what these grow into, in the order
// players meet them. How long they take and how far they reach stands in the client's own table.

import { SKILL_WORDS } from "../../content/words/things";
import type { CatalogSkill } from "../../src/data/character-record";
import { characterData } from "../../src/data/jobs";
import packets from "../../src/data/made/packets";
import { type SkillAim, type SkillTiming, skillData, valueAt } from "../../src/data/skill-timing";
import { weddingSkills } from "../../src/data/wedding-skills";

/**
 * A skill as the rules use it, put together from a row below, the client's label and the client's
 * timing.
 */
export interface Skill {
	key: string;
	/** The skill's number on the wire. */
	number: number;
	name: string;
	/** The jobs whose points it takes. */
	jobs: readonly number[];
	/**
	 * The highest level that can be learned; isLearnable refuses a further one.
	 */
	top: number;
	aim: SkillAim;
	timing: SkillTiming;
	/** Spell points at the first level, and how many each further one adds. */
	sp: number;
	/**
	 * May be negative, where a skill grows cheaper with its level.
	 */
	spStep: number;
	/**
	 * All of these must be met, each at that level or above.
	 */
	needs: [key: string, level: number][];
	/** Learned from people, not with points. */
	quest: boolean;
}

/**
 * What is left out counts as zero or as no needs. Needs are written as "key level" pairs with a
 * comma and one space between them, and SKILLS splits them at exactly that.
 */
type Row = [top: number, sp?: number, spStep?: number, needs?: string];

/**
 * Compared by identity in hasGroundwork and isLearnable, so beginners' rows must use this very
 * array; another [0] would be treated like any other job's skills.
 */
const NOVICE = [0];
/**
 * A skill under this pair is open to both jobs and stands once in SKILLS.
 */
const BARD_AND_DANCER = [19, 20];

/**
 * The order here is kept all the way through SKILLS and skillsOf to the list the client gets. A
 * key must be one that the client's labels and timings know too.
 */
const ROWS: readonly (readonly [jobs: readonly number[], Record<string, Row>])[] = [
	[NOVICE, { nv_basic: [9], nv_firstaid: [1, 3] }],
	[
		[1],
		{
			sm_sword: [10],
			sm_twohand: [10, 0, 0, "sm_sword 1"],
			sm_recovery: [10],
			sm_bash: [10, 8],
			sm_provoke: [10, 4, 1],
			sm_magnum: [10, 30, 0, "sm_bash 5"],
			sm_endure: [10, 10, 0, "sm_provoke 5"],
		},
	],
	[
		[2],
		{
			mg_srecovery: [10],
			mg_sight: [1, 10],
			mg_napalmbeat: [10, 9, 1],
			mg_soulstrike: [10, 12, 2, "mg_napalmbeat 4"],
			mg_safetywall: [10, 30, 1, "mg_napalmbeat 7, mg_soulstrike 5"],
			mg_coldbolt: [10, 12, 2],
			mg_frostdiver: [10, 25, -1, "mg_coldbolt 5"],
			mg_stonecurse: [10, 25, -1],
			mg_firebolt: [10, 12, 2],
			mg_fireball: [10, 25, 0, "mg_firebolt 4"],
			mg_firewall: [10, 40, 0, "mg_sight 1, mg_fireball 5"],
			mg_lightningbolt: [10, 12, 2],
			mg_thunderstorm: [10, 29, 5, "mg_lightningbolt 4"],
		},
	],
	[
		[3],
		{
			ac_owl: [10],
			ac_vulture: [10, 0, 0, "ac_owl 3"],
			ac_concentration: [10, 25, 5, "ac_vulture 1"],
			ac_double: [10, 12],
			ac_shower: [10, 15, 0, "ac_double 5"],
		},
	],
	[
		[4],
		{
			al_dp: [10],
			al_demonbane: [10, 0, 0, "al_dp 3"],
			al_ruwach: [1, 10],
			al_teleport: [2, 10, -1, "al_ruwach 1"],
			al_warp: [4, 35, -3, "al_teleport 2"],
			al_heal: [10, 13, 3],
			al_incagi: [10, 18, 3, "al_heal 3"],
			al_decagi: [10, 15, 2, "al_incagi 1"],
			al_cure: [1, 15, 0, "al_heal 2"],
			al_angelus: [10, 23, 3, "al_dp 3"],
			al_blessing: [10, 28, 4, "al_dp 5"],
		},
	],
	[
		[5],
		{
			mc_inccarry: [10],
			mc_discount: [10, 0, 0, "mc_inccarry 3"],
			mc_overcharge: [10, 0, 0, "mc_discount 3"],
			mc_identify: [1, 10],
			mc_pushcart: [10, 0, 0, "mc_inccarry 5"],
			mc_vending: [10, 30, 0, "mc_pushcart 3"],
			mc_mammonite: [10, 5],
			mc_cartrevolution: [1, 12, 0, "mc_pushcart 5"],
		},
	],
	[
		[6],
		{
			tf_double: [10],
			tf_miss: [10],
			tf_steal: [10, 10],
			tf_hiding: [10, 10, 0, "tf_steal 5"],
			tf_poison: [10, 12],
			tf_detoxify: [1, 10, 0, "tf_poison 3"],
		},
	],
	[
		[7],
		{
			kn_spearmastery: [10],
			kn_pierce: [10, 7, 0, "kn_spearmastery 1"],
			kn_spearstab: [10, 9, 0, "kn_pierce 5"],
			kn_spearboomerang: [5, 10, 0, "kn_pierce 3"],
			kn_riding: [1, 0, 0, "sm_endure 1"],
			kn_cavaliermastery: [5, 0, 0, "kn_riding 1"],
			kn_brandishspear: [10, 12, 0, "kn_riding 1, kn_spearstab 3"],
			kn_twohandquicken: [10, 14, 4, "sm_twohand 1"],
			kn_bowlingbash: [10, 13, 1, "sm_bash 10, sm_magnum 3"],
		},
	],
	[
		[8],
		{
			pr_macemastery: [10],
			pr_impositio: [5, 13, 3],
			pr_kyrie: [10, 20, 2, "al_angelus 2"],
			pr_magnificat: [5, 40],
			pr_gloria: [5, 20, 0, "pr_kyrie 4, pr_magnificat 3"],
			pr_strecovery: [1, 5],
			pr_lexaeterna: [1, 10, 0, "pr_strecovery 1"],
			pr_turnundead: [10, 20, 0, "pr_lexaeterna 1"],
			pr_sanctuary: [10, 15, 3, "al_heal 1"],
			pr_magnus: [10, 40, 2, "pr_turnundead 3"],
			all_resurrection: [4, 60, 0, "pr_strecovery 1"],
		},
	],
	[
		[9],
		{
			wz_estimation: [1, 10],
			wz_firepillar: [10, 75, 0, "mg_firewall 1"],
			wz_sightrasher: [10, 35, 2, "mg_sight 1, mg_lightningbolt 1"],
			wz_meteorstorm: [10, 20, 4, "wz_sightrasher 2, mg_thunderstorm 1"],
			wz_jupitel: [10, 20, 3, "mg_napalmbeat 1, mg_lightningbolt 1"],
			wz_lord: [10, 60, 4, "wz_jupitel 5, mg_thunderstorm 1"],
			wz_waterball: [5, 15, 5, "mg_coldbolt 1, mg_lightningbolt 1"],
			wz_icewall: [10, 20, 0, "mg_frostdiver 1"],
			wz_frostnova: [10, 45, -2, "wz_icewall 1"],
			wz_stormgust: [10, 78, 0, "mg_frostdiver 1, wz_jupitel 3"],
			wz_earthspike: [5, 12, 2, "mg_stonecurse 1"],
			wz_heavendrive: [5, 28, 4, "wz_earthspike 3"],
			wz_quagmire: [5, 5, 5, "wz_heavendrive 1"],
		},
	],
	[
		[10],
		{
			bs_hiltbinding: [1],
			bs_weaponresearch: [10, 0, 0, "bs_hiltbinding 1"],
			bs_skintemper: [5],
			bs_repairweapon: [1, 30, 0, "bs_weaponresearch 1"],
			bs_hammerfall: [5, 10],
			bs_adrenaline: [5, 20, 3, "bs_hammerfall 2"],
			bs_weaponperfect: [5, 18, -2, "bs_weaponresearch 2, bs_adrenaline 2"],
			bs_overthrust: [5, 18, -2, "bs_adrenaline 3"],
			bs_maximize: [5, 10, 0, "bs_weaponperfect 3, bs_overthrust 2"],
		},
	],
	[
		[11],
		{
			ht_blitzbeat: [5, 10, 3, "ac_vulture 3"],
			ht_detecting: [4, 8, 0, "ht_blitzbeat 1, ac_concentration 1"],
			ht_skidtrap: [5, 10],
			ht_landmine: [5, 10],
			ht_anklesnare: [5, 12, 0, "ht_skidtrap 1"],
			ht_flasher: [5, 12, 0, "ht_skidtrap 1"],
			ht_sandman: [5, 12, 0, "ht_flasher 1"],
			ht_freezingtrap: [5, 10, 0, "ht_flasher 1"],
			ht_blastmine: [5, 10, 0, "ht_landmine 1, ht_freezingtrap 1"],
			ht_claymoretrap: [5, 15, 0, "ht_blastmine 1"],
			ht_removetrap: [1, 5, 0, "ht_landmine 1"],
		},
	],
	[
		[12],
		{
			as_sonicblow: [10, 16, 2],
			as_grimtooth: [5, 3, 0, "as_sonicblow 5"],
			as_enchantpoison: [10, 20, 0, "tf_poison 1"],
			as_venomdust: [10, 20, 0, "as_enchantpoison 5"],
		},
	],
	[
		[15],
		{
			mo_callspirits: [5, 8],
			mo_absorbspirits: [1, 5, 0, "mo_callspirits 5"],
			mo_fingeroffensive: [5, 10, 4, "mo_callspirits 3"],
			mo_investigate: [5, 10, 4, "mo_callspirits 5"],
			mo_explosionspirits: [5, 15, 0, "mo_absorbspirits 1"],
			mo_steelbody: [5, 60, 0, "mo_explosionspirits 2"],
			mo_extremityfist: [5, 1, 0, "mo_explosionspirits 3, mo_fingeroffensive 3"],
		},
	],
	[
		[16],
		{
			sa_castcancel: [5, 2],
			sa_autospell: [10, 35, 0, "sa_castcancel 1"],
			sa_flamelauncher: [5, 40, 0, "mg_firebolt 1"],
			sa_frostweapon: [5, 40, 0, "mg_coldbolt 1"],
			sa_lightningloader: [5, 40, 0, "mg_lightningbolt 1"],
			sa_seismicweapon: [5, 40, 0, "mg_stonecurse 1"],
			sa_volcano: [5, 48, -2, "sa_flamelauncher 2"],
			sa_deluge: [5, 48, -2, "sa_frostweapon 2"],
			sa_violentgale: [5, 48, -2, "sa_lightningloader 2"],
			sa_dispell: [5, 20, 0, "sa_castcancel 3"],
		},
	],
	[
		[18],
		{
			am_callhomun: [1, 10],
			am_rest: [1, 10, 0, "am_callhomun 1"],
			am_resurrecthomun: [5, 74, -6, "am_callhomun 1"],
		},
	],
	[[19], { ba_musicalstrike: [5, 1, 2], ba_frostjoker: [5, 12, 2], ba_whistle: [10, 22, 2, "ba_musicalstrike 1"] }],
	[[20], { dc_throwarrow: [5, 1, 2], dc_scream: [5, 12, 2], dc_humming: [10, 22, 2, "dc_throwarrow 1"] }],
	[BARD_AND_DANCER, { bd_lullaby: [1, 20] }],
];

/**
 * The client's table goes from number to key and name; this turns it round, so that a key finds
 * its number. Object keys are strings, hence the conversion.
 */
const labels = Object.entries((packets as { labels: Record<string, [key: string, name: string]> }).labels).map(
	([number, [key, name]]) => [key, { number: Number(number), name }] as const,
);
const labelOf = new Map(labels);

/**
 * Unfolds each row into a full skill. From mg_safetywall come top 10, 30 spell points, a step of
 * 1, and the needs mg_napalmbeat at 7 and mg_soulstrike at 5. An empty needs text splits into one
 * empty piece, which the filter drops.
 */
export const SKILLS: Skill[] = ROWS.flatMap(([jobs, rows]) =>
	Object.entries(rows).map(([key, [top, sp = 0, spStep = 0, needs = ""]]) => {
		// A key without a timing stops the module from loading, since its target is read just
		// below.
		const timing = skillData.skills[key]!;
		return {
			key,
			...labelOf.get(key)!,
			jobs,
			top,
			aim: timing.target,
			timing,
			sp,
			spStep,
			needs: needs
				.split(", ")
				.filter(Boolean)
				.map((need) => need.split(" "))
				.map(([skill, level]) => [skill!, Number(level)]),
			quest: key === "nv_firstaid",
		};
	}),
);

/** No job teaches them: they come with a wedding ring. */
export const RING_SKILLS: readonly Skill[] = Object.values(weddingSkills).map(
	({ id: key, dbId: number, name, timing }) => ({
		key,
		number,
		name,
		timing,
		aim: timing.target,
		jobs: [],
		top: 1,
		sp: 1,
		spStep: 0,
		needs: [],
		quest: true,
	}),
);

/**
 * Ring skills can be looked up by key or number like the rest, but skillsOf reads SKILLS alone, so
 * they appear in no job's list and can't be had for points.
 */
const everySkill = [...SKILLS, ...RING_SKILLS];
export const skillKeyed = new Map(everySkill.map((skill) => [skill.key, skill]));
export const skillNumbered = new Map(everySkill.map((skill) => [skill.number, skill]));

/** Arm's length; what one fights hand to hand may just have stepped aside. */
const ARM = 2;

/** Cells from whoever uses it; a spear or a bow reaches as far as the skill says. */
export const rangeOf = ({ aim, timing }: Skill, level: number): number =>
	aim === "Self" || aim === "Passive" ? 0 : Math.max(ARM, Math.abs(valueAt(timing.range, Math.max(1, level), 9)));

/**
 * Levels count from 1, so the first costs the plain sp. mg_frostdiver starts at 25 with a step of
 * -1 and costs 16 at level 10. Callers with an unlearned skill must pass 1, as catalogOf does:
 * level 0 would take one step backwards.
 */
export const costOf = (skill: Skill, level: number): number => Math.max(0, skill.sp + skill.spStep * (level - 1));

/**
 * The part of a character that learning needs. A key stands in the skills at most once as long as
 * they grow through learn, and levelOf reads just the first match.
 */
export interface Learner {
	job: number;
	skillPoints: number;
	skills: [key: string, level: number][];
}

/**
 * Zero means not learned, so callers can compare or multiply without asking first.
 */
export const levelOf = (learner: Learner, key: string): number =>
	learner.skills.find(([learned]) => learned === key)?.[1] ?? 0;

/** Skills of other jobs wait until the basics are known. */
const BASICS = 9;
/** Points that must have gone into the first job's skills before those of the next can be had. */
const GROUNDWORK = 30;

/** What each job grew out of. */
const ORIGINS: Record<number, number> = {
	7: 1,
	8: 4,
	9: 2,
	10: 5,
	11: 3,
	12: 6,
	14: 1,
	15: 4,
	16: 2,
	17: 6,
	18: 5,
	19: 3,
	20: 3,
};
/**
 * Beginner, first job, and the job itself: 9 gives 0, 2, 9. A job without an origin stands in for
 * its own first job, so 2 gives 0, 2, 2; the repetition does no harm, as the list is only
 * searched.
 */
const lineage = (job: number): number[] => [0, ORIGINS[job] ?? job, job];

/** The same for the client, which says what is still missing. */
export function allocationOf(job: number): object {
	// Undefined for beginners and first jobs, which have no earlier job to put points into.
	const first = ORIGINS[job];
	const next = first === undefined ? {} : { firstJob: characterData.jobName(first), firstRequired: GROUNDWORK };
	// The spread must come last, because its firstRequired replaces the zero for jobs that grew
	// out of another.
	return { noviceRequired: job ? BASICS : 0, firstRequired: 0, ...next };
}

/** Whether enough is known of the first job for a skill of the one that grew out of it. */
function hasGroundwork(learner: Learner, { jobs }: Skill): boolean {
	const first = ORIGINS[learner.job];
	// The rule binds just the grown job's own skills. Beginners' skills and those of the first job
	// stay open, or the groundwork could never be laid.
	if (first === undefined || jobs === NOVICE || jobs.includes(first)) return true;
	// Each level bought cost one point, so the sum of levels tells the points spent. Beginners'
	// skills don't count: nine levels of nv_basic add nothing towards the 30.
	const spent = SKILLS.filter((skill) => skill.jobs.includes(first)).map(({ key }) => levelOf(learner, key));
	return spent.reduce((sum, level) => sum + level, 0) >= GROUNDWORK;
}

/**
 * Everything a job may learn at some time, its forerunners' skills included, in the order of the
 * table. Job 14 has no rows of its own and so gets those of jobs 0 and 1.
 */
export function skillsOf(job: number): Skill[] {
	const known = lineage(job);
	return SKILLS.filter((skill) => skill.jobs.some((one) => known.includes(one)));
}

/** Whether one more level can be had now. */
export function isLearnable(learner: Learner, skill: Skill): boolean {
	// The skill must be the very object from SKILLS, as found through skillKeyed, because includes
	// compares by identity; a copy is refused. The basics are asked of every skill but the
	// beginners' own, since nv_basic itself has to be learnable before they are known.
	return (
		!skill.quest &&
		learner.skillPoints > 0 &&
		skillsOf(learner.job).includes(skill) &&
		levelOf(learner, skill.key) < skill.top &&
		(skill.jobs === NOVICE || levelOf(learner, "nv_basic") >= BASICS) &&
		hasGroundwork(learner, skill) &&
		skill.needs.every(([key, level]) => levelOf(learner, key) >= level)
	);
}

/**
 * Buys one level for one point. On a refusal it returns false and leaves the learner untouched.
 */
export function learn(learner: Learner, skill: Skill): boolean {
	if (!isLearnable(learner, skill)) return false;
	// This is the pair inside the learner's own list, so raising its second part changes the
	// learner directly.
	const known = learner.skills.find(([key]) => key === skill.key);
	if (known) known[1] += 1;
	else learner.skills.push([skill.key, 1]);
	// Can't fall below zero, as isLearnable has asked for at least one point.
	learner.skillPoints -= 1;
	return true;
}

/** The class's skills as the client lists them, with the levels of this character. */
export function catalogOf(learner: Learner, job = learner.job): CatalogSkill[] {
	// The job decides which skills are listed, while the levels are still the learner's, so
	// another job's list can be shown too. What is not learned appears with level 0 and the cost
	// of level 1. A skill shared by two jobs bears the name of the first: bd_lullaby that of job
	// 19, even for job 20. Each need must name a skill in skillKeyed, or reading its name fails.
	return skillsOf(job).map((skill) => ({
		id: skill.key,
		dbId: skill.number,
		name: skill.name,
		job: characterData.jobName(skill.jobs[0]!),
		type: skill.aim === "Passive" ? "Passive" : "Active",
		targetType: skill.aim,
		level: levelOf(learner, skill.key),
		maxLevel: skill.top,
		sp: costOf(skill, Math.max(1, levelOf(learner, skill.key))),
		spCosts: Object.fromEntries(Array.from({ length: skill.top }, (_, at) => [at + 1, costOf(skill, at + 1)])),
		range: rangeOf(skill, levelOf(learner, skill.key)),
		icon: `${skill.key}.png`,
		desc: SKILL_WORDS[skill.key],
		requires: skill.needs.map(([id, level]) => ({ id, name: skillKeyed.get(id)!.name, level })),
		...(skill.quest ? { quest: true } : {}),
	}));
}
