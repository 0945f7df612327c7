// What homunculi are like: how strong each kind is, what it can learn, and how it grows.

import type { Fighter } from "./battle";
import { type Needs, newNeeds } from "./companions";
import { baseExpAt } from "./levels";

export interface HomunculusLife extends Needs {
	/** Its kind, by the client's class. */
	class: number;
	name: string;
	renamed?: true;
	level: number;
	exp: number;
	hp: number;
	sp: number;
	skillPoints: number;
	/** By the skill's number. */
	skills: Record<number, number>;
	/** Its owner has let it rest. */
	resting?: true;
}

interface HomunculusSkill {
	name: string;
	/** What it is aimed at, as the client's bits: 1 a foe, 2 a place, 4 itself or its owner, 16 a friend; 0 works always. */
	inf: 0 | 1 | 2 | 4 | 16;
	/** Spell points, and how far it reaches. */
	sp: number;
	range: number;
}

const TOP_SKILL = 5;
const TOP_LEVEL = 99;

export const HOMUNCULUS_SKILLS: ReadonlyMap<number, HomunculusSkill> = new Map([
	[8001, { name: "Dew Drop", inf: 4, sp: 13, range: 9 }],
	[8002, { name: "Tailwind", inf: 4, sp: 20, range: 9 }],
	[8003, { name: "Deep Roots", inf: 0, sp: 0, range: 0 }],
	[8005, { name: "Change Places", inf: 4, sp: 10, range: 9 }],
	[8006, { name: "Woollen Guard", inf: 4, sp: 20, range: 9 }],
	[8007, { name: "Thick Fleece", inf: 0, sp: 0, range: 0 }],
	[8009, { name: "Quick Beak", inf: 1, sp: 8, range: 2 }],
	[8010, { name: "Light Feet", inf: 4, sp: 15, range: 0 }],
	[8011, { name: "Keen Eyes", inf: 0, sp: 0, range: 0 }],
	[8013, { name: "Shared Sip", inf: 16, sp: 15, range: 9 }],
	[8014, { name: "Moss Rain", inf: 2, sp: 22, range: 7 }],
	[8015, { name: "Soft Core", inf: 0, sp: 0, range: 0 }],
]);

interface Kind {
	name: string;
	eats: string;
	/** At the first level, and what each further one adds. */
	hp: readonly [number, number];
	atk: readonly [number, number];
	def: readonly [number, number];
	/** Milliseconds from blow to blow. */
	rhythm: number;
	skills: readonly number[];
}

export const KINDS: Readonly<Record<number, Kind>> = {
	6001: {
		name: "Kelopak",
		eats: "Spring Water Bottle",
		hp: [140, 16],
		atk: [14, 2.2],
		def: [2, 0.3],
		rhythm: 1300,
		skills: [8001, 8002, 8003],
	},
	6002: {
		name: "Bulu",
		eats: "White Radish",
		hp: [200, 24],
		atk: [16, 2.4],
		def: [6, 0.6],
		rhythm: 1400,
		skills: [8005, 8006, 8007],
	},
	6003: {
		name: "Ciap",
		eats: "Barley Bread",
		hp: [120, 14],
		atk: [18, 2.8],
		def: [2, 0.25],
		rhythm: 900,
		skills: [8009, 8010, 8011],
	},
	6004: {
		name: "Lumut",
		eats: "Green Apple",
		hp: [160, 18],
		atk: [15, 2.5],
		def: [3, 0.4],
		rhythm: 1200,
		skills: [8013, 8014, 8015],
	},
};

const at = ([first, more]: readonly [number, number], level: number): number => Math.round(first + more * (level - 1));

/** How far it has come in what works always. */
const known = (life: HomunculusLife, ...skills: number[]): number =>
	skills.reduce((sum, skill) => sum + (life.skills[skill] ?? 0), 0);

export const topHpOf = (life: HomunculusLife): number =>
	Math.round(at(KINDS[life.class]!.hp, life.level) * (1 + 0.05 * known(life, 8003, 8007, 8015)));
export const topSpOf = ({ level }: HomunculusLife): number => 40 + 3 * level;

export function fighterOf(life: HomunculusLife): Fighter {
	const { level } = life;
	const { atk, def, rhythm } = KINDS[life.class]!;
	const strength = at(atk, level);
	return {
		atk: Math.round(strength / 2),
		gearAtk: Math.round((strength / 2) * (1 + 0.06 * known(life, 8011))),
		def: Math.floor(level / 3),
		gearDef: at(def, level),
		matk: [strength, Math.round(strength * 1.3)],
		mdef: Math.floor(level / 3),
		hit: 20 + 2 * level,
		flee: 10 + 2 * level,
		crit: 20,
		rhythm,
	};
}

export const expFor = (level: number): number => Math.max(20, Math.round(baseExpAt(level) / 2));

const LEVELS_A_POINT = 2;

/** True when it has reached a new level, and with it all its strength. */
export function grew(life: HomunculusLife, exp: number): boolean {
	const before = life.level;
	life.exp += exp;
	while (life.level < TOP_LEVEL && life.exp >= expFor(life.level)) {
		life.exp -= expFor(life.level);
		life.level += 1;
		if (life.level % LEVELS_A_POINT === 0) life.skillPoints += 1;
	}
	if (life.level === before) return false;
	Object.assign(life, { hp: topHpOf(life), sp: topSpOf(life) });
	return true;
}

export function born(kind: number, now: number): HomunculusLife {
	const life: HomunculusLife = {
		...newNeeds(now),
		class: kind,
		name: KINDS[kind]!.name,
		level: 1,
		exp: 0,
		hp: 1,
		sp: 1,
		skillPoints: 1,
		skills: {},
	};
	return Object.assign(life, { hp: topHpOf(life), sp: topSpOf(life) });
}

export const isLearnable = (life: HomunculusLife, skill: number): boolean =>
	life.skillPoints > 0 && KINDS[life.class]!.skills.includes(skill) && (life.skills[skill] ?? 0) < TOP_SKILL;
