// What a cast of a skill would be, for this caster and at this level.

import type { CatalogSkill } from "../data/character-record";
import { type SkillAim, skillData, valueAt } from "../data/skill-timing";
import type { Waypoint } from "../maps/map";
import { entryOf } from "../shell/entry-of";
import type { Actor } from "./actors";

export interface SpellProfile {
	id: string;
	name: string;
	level: number;
	/** The learned skill, at this level. */
	skill: CatalogSkill;
	target: Exclude<SkillAim, "Passive">;
	/** SP. */
	cost: number;
	castMs: number;
	/** Until the next skill. */
	delayMs: number;
	/** Of what it leaves behind, in ms. */
	duration: number;
	hits: number;
	/** In cells. */
	range: number;
	/** A thing offers this cast; the character need not have learned it. */
	itemOfferId?: number;
}

export interface CastTarget {
	monster?: Actor | null;
	/** The target's feet, or the chosen ground. */
	point: Waypoint;
	/** The player itself, or a trap, by the map server's number. */
	targetId?: number;
}

/** With this much DEX nothing needs casting any more. */
const INSTANT_DEX = 150;

interface Caster {
	dex: number;
	/** How far the weapon in hand reaches. */
	reach: number;
	serverOnline: boolean;
}

export function profileOf(learned: CatalogSkill, level: number, { dex, reach, serverOnline }: Caster): SpellProfile {
	const row = entryOf(skillData.skills, learned.id);
	const haste = row?.ignoreDex ? 1 : Math.max(0, 1 - Math.max(0, dex || 0) / INSTANT_DEX);
	const target = (serverOnline && learned.targetType) || row?.target || "Self";
	const range = (serverOnline && learned.range) || valueAt(row?.range, level, 9);
	return {
		id: learned.id,
		name: learned.name ?? learned.id,
		level,
		skill: { ...learned, level },
		target: target === "Passive" ? "Self" : target === "Trap" && !serverOnline ? "Ground" : target,
		cost: learned.sp ?? 0,
		castMs: Math.max(0, Math.floor(valueAt(row?.cast, level) * haste)),
		delayMs: valueAt(row?.delay, level),
		duration: valueAt(row?.duration, level),
		hits: Math.max(1, Math.abs(valueAt(row?.hits, level, 1))),
		range: Math.max(1, range < 0 ? reach : range),
	};
}
