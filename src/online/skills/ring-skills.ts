// The skills of the wedding ring. No class learns them: the catalog has them for as long as the server grants them, which is
// while the ring is worn.

import type { CatalogSkill } from "../../data/character-record";
import { effectRecipes } from "../../data/effect-recipes";
import { skillData } from "../../data/skill-timing";
import { weddingSkills } from "../../data/wedding-skills";
import type { Gameplay } from "../../game/gameplay";
import type { SkillRecord } from "../../net/features/skills";
import { extend } from "../../shell/extend";
import { publish } from "../../shell/globals";

const RING = Object.values(weddingSkills);
const RING_KEYS = new Set(RING.map(({ id }) => id));

/** The catalog with those that are granted, and without those that aren't any more. */
export function withRingSkills(
	catalog: readonly CatalogSkill[] = [],
	granted: readonly SkillRecord[] = [],
): CatalogSkill[] {
	const rows = new Map(granted.map((row) => [row.id, row]));
	const ring = RING.flatMap((skill): CatalogSkill[] => {
		const row = rows.get(skill.dbId);
		if (row?.level !== 1) return [];
		return [{ ...skill, level: 1, sp: row.sp, range: row.range2, serverUpgradable: false }];
	});
	return [...catalog.filter(({ id }) => !RING_KEYS.has(id)), ...ring];
}

export function installFamilySkills(game: Gameplay): void {
	// Others may cast them, too.
	for (const skill of RING) {
		skillData.skills[skill.id] = skill.timing;
		effectRecipes.profiles[skill.dbId] = skill;
	}
	extend(game, "renewServerSkills", (next) => () => {
		game.skillCatalog = withRingSkills(game.skillCatalog, [...game.serverSkillLevels.values()]);
		next();
	});
	publish("HV_FamilySkills", { catalog: withRingSkills });
}
