// What can be learned: the skills of the beginners and of the six first jobs, in the order players meet them.

import type { CatalogSkill } from "../../src/data/character-record";
import { characterData } from "../../src/data/jobs";
import packets from "../../src/data/made/packets";

export type Aim = "Passive" | "Self" | "Attack" | "Ground" | "Support";

export interface Skill {
	key: string;
	/** The skill's number on the wire. */
	number: number;
	name: string;
	/** The job whose points it takes. */
	job: number;
	top: number;
	aim: Aim;
	/** Spell points at the first level, and how many each further one adds. */
	sp: number;
	spStep: number;
	range: number;
	needs: [key: string, level: number][];
	/** Learned from people, not with points. */
	quest: boolean;
}

type Row = [top: number, aim: Aim, sp?: number, spStep?: number, range?: number, needs?: string];

const ROWS: Record<number, Record<string, Row>> = {
	0: {
		nv_basic: [9, "Passive"],
		nv_firstaid: [1, "Self", 3],
	},
	1: {
		sm_sword: [10, "Passive"],
		sm_twohand: [10, "Passive", 0, 0, 0, "sm_sword 1"],
		sm_recovery: [10, "Passive"],
		sm_bash: [10, "Attack", 8, 0, 2],
		sm_provoke: [10, "Attack", 4, 1, 9],
		sm_magnum: [10, "Self", 30, 0, 0, "sm_bash 5"],
		sm_endure: [10, "Self", 10, 0, 0, "sm_provoke 5"],
	},
	2: {
		mg_srecovery: [10, "Passive"],
		mg_sight: [1, "Self", 10],
		mg_napalmbeat: [10, "Attack", 9, 1, 9],
		mg_soulstrike: [10, "Attack", 12, 2, 9, "mg_napalmbeat 4"],
		mg_safetywall: [10, "Ground", 30, 1, 9, "mg_napalmbeat 7, mg_soulstrike 5"],
		mg_coldbolt: [10, "Attack", 12, 2, 9],
		mg_frostdiver: [10, "Attack", 25, -1, 9, "mg_coldbolt 5"],
		mg_stonecurse: [10, "Attack", 25, -1, 2],
		mg_firebolt: [10, "Attack", 12, 2, 9],
		mg_fireball: [10, "Attack", 25, 0, 9, "mg_firebolt 4"],
		mg_firewall: [10, "Ground", 40, 0, 9, "mg_sight 1, mg_fireball 5"],
		mg_lightningbolt: [10, "Attack", 12, 2, 9],
		mg_thunderstorm: [10, "Ground", 29, 5, 9, "mg_lightningbolt 4"],
	},
	3: {
		ac_owl: [10, "Passive"],
		ac_vulture: [10, "Passive", 0, 0, 0, "ac_owl 3"],
		ac_concentration: [10, "Self", 25, 5, 0, "ac_vulture 1"],
		ac_double: [10, "Attack", 12, 0, 9],
		ac_shower: [10, "Ground", 15, 0, 9, "ac_double 5"],
	},
	4: {
		al_dp: [10, "Passive"],
		al_demonbane: [10, "Passive", 0, 0, 0, "al_dp 3"],
		al_ruwach: [1, "Self", 10],
		al_heal: [10, "Support", 13, 3, 9],
		al_incagi: [10, "Support", 18, 3, 9, "al_heal 3"],
		al_decagi: [10, "Attack", 15, 2, 9, "al_incagi 1"],
		al_cure: [1, "Support", 15, 0, 9, "al_heal 2"],
		al_angelus: [10, "Self", 23, 3, 0, "al_dp 3"],
		al_blessing: [10, "Support", 28, 4, 9, "al_dp 5"],
	},
	5: {
		mc_inccarry: [10, "Passive"],
		mc_discount: [10, "Passive", 0, 0, 0, "mc_inccarry 3"],
		mc_overcharge: [10, "Passive", 0, 0, 0, "mc_discount 3"],
		mc_pushcart: [10, "Passive", 0, 0, 0, "mc_inccarry 5"],
		mc_vending: [10, "Self", 30, 0, 0, "mc_pushcart 3"],
		mc_mammonite: [10, "Attack", 5, 0, 2],
	},
	6: {
		tf_double: [10, "Passive"],
		tf_miss: [10, "Passive"],
		tf_steal: [10, "Attack", 10, 0, 1],
		tf_hiding: [10, "Self", 10, 0, 0, "tf_steal 5"],
		tf_poison: [10, "Attack", 12, 0, 2],
		tf_detoxify: [1, "Support", 10, 0, 9, "tf_poison 3"],
	},
};

const labels = Object.entries((packets as { labels: Record<string, [key: string, name: string]> }).labels).map(
	([number, [key, name]]) => [key, { number: Number(number), name }] as const,
);
const labelOf = new Map(labels);

export const SKILLS: Skill[] = Object.entries(ROWS).flatMap(([job, rows]) =>
	Object.entries(rows).map(([key, [top, aim, sp = 0, spStep = 0, range = 0, needs = ""]]) => ({
		key,
		...labelOf.get(key)!,
		job: Number(job),
		top,
		aim,
		sp,
		spStep,
		range,
		needs: needs
			.split(", ")
			.filter(Boolean)
			.map((need) => need.split(" "))
			.map(([skill, level]) => [skill!, Number(level)]),
		quest: key === "nv_firstaid",
	})),
);

export const skillKeyed = new Map(SKILLS.map((skill) => [skill.key, skill]));
export const skillNumbered = new Map(SKILLS.map((skill) => [skill.number, skill]));

export const costOf = (skill: Skill, level: number): number => Math.max(0, skill.sp + skill.spStep * (level - 1));

export interface Learner {
	job: number;
	skillPoints: number;
	skills: [key: string, level: number][];
}

export const levelOf = (learner: Learner, key: string): number =>
	learner.skills.find(([learned]) => learned === key)?.[1] ?? 0;

/** Skills of other jobs wait until the basics are known. */
const BASICS = 9;
export const allocationOf = (job: number): object => ({ noviceRequired: job ? BASICS : 0, firstRequired: 0 });

export const skillsOf = (job: number): Skill[] => SKILLS.filter((skill) => skill.job === 0 || skill.job === job);

/** Whether one more level can be had now. */
export function isLearnable(learner: Learner, skill: Skill): boolean {
	return (
		!skill.quest &&
		learner.skillPoints > 0 &&
		skillsOf(learner.job).includes(skill) &&
		levelOf(learner, skill.key) < skill.top &&
		(skill.job === 0 || levelOf(learner, "nv_basic") >= BASICS) &&
		skill.needs.every(([key, level]) => levelOf(learner, key) >= level)
	);
}

export function learn(learner: Learner, skill: Skill): boolean {
	if (!isLearnable(learner, skill)) return false;
	const known = learner.skills.find(([key]) => key === skill.key);
	if (known) known[1] += 1;
	else learner.skills.push([skill.key, 1]);
	learner.skillPoints -= 1;
	return true;
}

/** The class's skills as the client lists them, with the levels of this character. */
export function catalogOf(learner: Learner, job = learner.job): CatalogSkill[] {
	return skillsOf(job).map((skill) => ({
		id: skill.key,
		dbId: skill.number,
		name: skill.name,
		job: characterData.jobName(skill.job),
		type: skill.aim === "Passive" ? "Passive" : "Active",
		targetType: skill.aim,
		level: levelOf(learner, skill.key),
		maxLevel: skill.top,
		sp: costOf(skill, Math.max(1, levelOf(learner, skill.key))),
		spCosts: Object.fromEntries(Array.from({ length: skill.top }, (_, at) => [at + 1, costOf(skill, at + 1)])),
		range: skill.range,
		icon: `${skill.key}.png`,
		requires: skill.needs.map(([id, level]) => ({ id, name: skillKeyed.get(id)!.name, level })),
		...(skill.quest ? { quest: true } : {}),
	}));
}
