/*
 * Asks isLearnable about skills from the real table, for learners who hold one point, so a refusal
 * comes from job, basics, groundwork or needs.
 */
import { expect, it } from "vitest";
import { isLearnable, type Learner, skillKeyed } from "./skills";

const learner = (job: number, skills: Learner["skills"]): Learner => ({ job, skillPoints: 1, skills });
const can = (one: Learner, key: string): boolean => isLearnable(one, skillKeyed.get(key)!);

it("the next job's skills wait for the first one's", () => {
	const basics: Learner["skills"] = [["nv_basic", 9]];
	// These make 21 levels of job 2; the nine added below reach the required 30 exactly.
	const few: Learner["skills"] = [...basics, ["mg_frostdiver", 10], ["mg_coldbolt", 10], ["mg_sight", 1]];
	const enough: Learner["skills"] = [...few, ["mg_srecovery", 9]];
	expect(can(learner(2, []), "mg_coldbolt")).toBe(false);
	expect(can(learner(2, basics), "mg_coldbolt")).toBe(true);
	expect(can(learner(9, few), "wz_icewall")).toBe(false);
	expect(can(learner(9, enough), "wz_icewall")).toBe(true);
	expect(can(learner(2, enough), "wz_icewall")).toBe(false);
	// Groundwork suffices here, but wz_icewall is not yet learned.
	expect(can(learner(9, enough), "wz_frostnova")).toBe(false);
});
