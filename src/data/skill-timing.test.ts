/*
 * Pins how valueAt picks between a level's own value, the default and the caller's fallback, using
 * rows of the real table. The last test holds the table itself to the two forms that valueAt can
 * read.
 */
import { expect, it } from "vitest";
import { type SkillTiming, skillData, valueAt } from "./skill-timing";

const { skills } = skillData;
type Field = "cast" | "delay" | "duration" | "hits" | "range";

// Each row gives code, level, field, fallback and the expected value. Endure has ten levels, so
// level 11 takes the fallback.
it.each<[string, number, Field, number, number]>([
	["sm_endure", 10, "duration", 0, 37_000],
	["sm_endure", 11, "duration", 0, 0],
	["all_resurrection", 1, "cast", 0, 6000],
	["all_resurrection", 1, "delay", 0, 0],
	["all_resurrection", 4, "cast", 0, 0],
	["all_resurrection", 4, "delay", 0, 3000],
	["kn_spearboomerang", 3, "range", 9, 7],
	["kn_spearboomerang", 6, "range", 9, 9],
	["wz_lord", 10, "hits", 1, -10],
	["mg_soulstrike", 3, "delay", 0, 1400],
	["no_such_skill", 3, "range", 9, 9],
])("%s at level %i: %s", (code, level, field, fallback, value) => {
	// An unknown code gives undefined here, which valueAt answers with the fallback.
	expect(valueAt((skills[code] as SkillTiming | undefined)?.[field], level, fallback)).toBe(value);
});

it("counts a value of 0 for a level as said", () => {
	expect(valueAt({ 1: 0 }, 1, 9)).toBe(0);
});

it("has each level of a skill or one value for all", () => {
	for (const [code, { cast, delay, duration, hits, range }] of Object.entries(skills))
		for (const values of [cast, delay, duration, hits, range]) {
			const levels = Object.keys(values);
			// A default stands alone. In a list by level, a level without a value is left out and
			// not written as 0.
			if (levels.includes("default")) expect(levels, code).toHaveLength(1);
			else expect(Object.values(values), code).not.toContain(0);
		}
});
