// A character as the gateway tells of it. Only its id and name are certain; everything else may be missing.

/** Level tables of the character's class, keyed by the level written as text. */
export interface ProgressionRecord {
	maxBaseLevel?: number;
	maxJobLevel?: number;
	baseExp?: Record<string, number>;
	jobExp?: Record<string, number>;
	baseHp?: Record<string, number>;
	baseSp?: Record<string, number>;
}

export const STATS = ["str", "agi", "vit", "int", "dex", "luk"] as const;
export type Stat = (typeof STATS)[number];
/** As the player reads them. */
export const STAT_NAMES: Readonly<Record<Stat, string>> = {
	str: "STR (Strength)",
	agi: "AGI (Agility)",
	vit: "VIT (Vitality)",
	int: "INT (Intelligence)",
	dex: "DEX (Dexterity)",
	luk: "LUK (Luck)",
};

/** A skill the character has or could learn. */
export interface CatalogSkill {
	/** Its key, such as "mg_firebolt". */
	id: string;
	/** Its number on the map server. */
	dbId?: number;
	name?: string;
	/** The job it belongs to. */
	job?: string;
	type?: "Active" | "Passive";
	/** What it is aimed at. */
	targetType?: "Ground" | "Trap" | "Attack" | "Support" | "Self" | "Passive";
	/** 0 while it has not been learned. */
	level?: number;
	maxLevel?: number;
	/** What the character needs before it can be raised. */
	baseLevel?: number;
	jobLevel?: number;
	requires?: { id: string; name?: string; level: number }[];
	/** It comes from a quest or the family, not from points. */
	quest?: boolean;
	/** The map server says that a point can raise it. */
	serverUpgradable?: boolean;
	sp?: number;
	/** By level, or "default" for all. */
	spCosts?: Record<string, number>;
	range?: number;
	icon?: string;
	desc?: string;
}

export interface CharacterRecord extends Partial<Record<Stat, number>> {
	char_id: number;
	account_id?: number;
	name: string;
	gender?: string;
	sex?: string;
	hairStyle?: number;
	hairColor?: number;
	class?: number;
	job?: string;
	clothColor?: number;
	effectState?: number;
	baseLv?: number;
	jobLv?: number;
	zeny?: number;
	location?: string;
	lastX?: number;
	lastY?: number;
	stats?: Partial<Record<Stat, number>>;
	hp?: number;
	maxHp?: number;
	sp?: number;
	maxSp?: number;
	statusPoints?: number;
	skillPoints?: number;
	baseExp?: number;
	jobExp?: number;
	skills?: CatalogSkill[];
	skillAllocation?: unknown;
	progression?: ProgressionRecord | null;
	family?: unknown;
	/** Set after an entry over the map link. */
	network?: boolean;
}
