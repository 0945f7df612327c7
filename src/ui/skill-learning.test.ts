/*
 * Checks learnProblem against a table: a row holds the expected sentence, a skill and a patch that
 * is laid over one shared learner. So a row shows just what differs from a learner who can raise
 * the spell. Several rows break two rules at once, which pins the order in which the reasons are
 * tried.
 */
import { expect, it } from "vitest";
import type { CatalogSkill } from "../data/character-record";
import { type Learner, learnProblem } from "./skill-learning";

/**
 * The Mage row for Wizard rests on these levels: Sight is a quest skill and is left out, so 33 are
 * spent and 40 - 33 = 7 remain.
 */
const catalog: CatalogSkill[] = [
	{ id: "nv_basic", name: "Basic Skill", job: "Novice", level: 6, maxLevel: 9 },
	{ id: "mg_firebolt", name: "Fire Bolt", job: "Mage", level: 33, maxLevel: 50 },
	{ id: "mg_sight", name: "Sight", job: "Mage", level: 1, maxLevel: 1, quest: true },
];
const learner: Learner = { catalog, points: 5, level: 50, jobLevel: 40, allocation: {} };
const spell: CatalogSkill = { id: "x", job: "Mage", level: 0, maxLevel: 10 };
const waiting = { server: { ready: false } };
const online = { server: { ready: true } };

// At level 10 with 0 points the maximum is told, not the points. The last row has no server, so
// its serverUpgradable: false is ignored.
it.each<[string, CatalogSkill | undefined, Partial<Learner>]>([
	["", spell, {}],
	["Skill belum tersedia.", undefined, {}],
	["Skill ini diperoleh melalui quest atau syarat keluarga.", { ...spell, quest: true }, {}],
	["Skill sudah mencapai level maksimum.", { ...spell, level: 10 }, { points: 0 }],
	["Tiada baki skill point.", { ...spell, jobLevel: 99 }, { points: 0 }],
	["Base atau Job Level belum cukup.", { ...spell, jobLevel: 99 }, {}],
	["Memuatkan status skill daripada server...", spell, waiting],
	[
		"Naikkan Basic Skill ke Lv.9 dahulu.",
		{ ...spell, serverUpgradable: false },
		{ ...online, allocation: { noviceRequired: 9 } },
	],
	[
		"Habiskan 7 point lagi pada skill Mage (33/40) untuk membuka skill Wizard.",
		{ ...spell, job: "Wizard", serverUpgradable: false },
		{ ...online, allocation: { firstJob: "Mage", firstRequired: 40 } },
	],
	[
		"Perlu: Basic Skill Lv.9 (sekarang 6), Cold Bolt Lv.2 (sekarang 0)",
		{
			...spell,
			requires: [
				{ id: "nv_basic", name: "Basic Skill", level: 9 },
				{ id: "mg_firebolt", name: "Fire Bolt", level: 5 },
				{ id: "mg_coldbolt", name: "Cold Bolt", level: 2 },
			],
		},
		{},
	],
	["Skill ini belum dibuka oleh server.", { ...spell, serverUpgradable: false }, online],
	["", { ...spell, serverUpgradable: false }, {}],
])("%j", (reason, skill, state) => {
	// The spread is shallow: a row's allocation replaces the learner's as a whole.
	expect(learnProblem(skill, { ...learner, ...state })).toBe(reason);
});
