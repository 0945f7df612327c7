/*
 * Checks how EXP turns into levels and points, how the greatest HP and SP are reckoned, and what
 * raising a stat costs. Before each test a new quiet world gets the real progression and becomes a
 * level 1 Novice with every stat at 1. Notifications land in a mock, whose recorded calls show
 * what the player would have read.
 */
import { beforeEach, expect, it } from "vitest";
import type { Gameplay } from "./gameplay";
import { installProgression } from "./progression";
import { quietWorld } from "./quiet-world.fixture";

let game: Gameplay;

beforeEach(() => {
	game = quietWorld(installProgression);
	Object.assign(game, { charLevel: 1, charJobLevel: 1, charJob: "Novice", charStatusPoints: 0, charSkillPoints: 0 });
	Object.assign(game, { charStr: 1, charAgi: 1, charVit: 1, charInt: 1, charDex: 1, charLuk: 1, charHp: 1, charSp: 1 });
});

const toasts = (): unknown[] => (game.spawnNotificationPopup as unknown as { mock: { calls: unknown[][] } }).mock.calls;

it("gains several levels at once, with their points and full strength, and says so once", () => {
	game.addExp(60, 0);
	expect(game).toMatchObject({ charLevel: 3, charBaseExp: 32, charStatusPoints: 6, charHp: game.charMaxHp });
	expect(toasts()).toEqual([["BASE LEVEL UP! Lv.3", "#facc15"]]);
	// A negative amount counts as 0 and a fraction is cut off, so only 2 job EXP arrive.
	game.addExp(-5, 2.9);
	expect(game).toMatchObject({ charBaseExp: 32, charJobExp: 2 });
});

it("stops at each kind's highest level", () => {
	Object.assign(game, { charJobLevel: 10 });
	// A Novice's job level stops at 10 but its EXP is kept; at job level 50 the EXP goes to 0
	// instead.
	game.addExp(0, 5000);
	expect(game).toMatchObject({ charJobLevel: 10, charJobExp: 5000 });
	Object.assign(game, { charLevel: 99, charBaseExp: 7, charJobLevel: 50 });
	game.addExp(10, 10);
	expect(game).toMatchObject({ charLevel: 99, charBaseExp: 0, charJobExp: 0 });
});

it("goes by the class's own tables where the gateway gave them", () => {
	game.charProgression = { maxBaseLevel: 120, baseExp: { "1": 5 }, maxJobLevel: 70 };
	expect([1, 2, 120].map((level) => game.getBaseNextExp(level))).toEqual([5, 999999999, 999999999]);
	expect([49, 50, 70].map((level) => game.getJobNextExp(level))).toEqual([380000, 119544, 999999999]);
});

// 75 * 1.36 lands just under 102 in floating point and is cut to 101.
it.each([
	["Wizard", 1, 36, 102 - 1, 18],
	["Novice", 1, 1, 55, 12],
])("reckons the strength of a %s at level %i with VIT %i", (job, level, vit, hp, sp) => {
	Object.assign(game, { charJob: job, charLevel: level, charVit: vit });
	game.recalculateStats();
	expect([game.charMaxHp, game.charMaxSp]).toEqual([hp, sp]);
});

it("raises a stat for its price, and refuses with the reason", () => {
	// Going from 98 to 99 costs floor(97 / 10) + 2 = 11, which leaves 1 of 12 points.
	Object.assign(game, { charDex: 98, charStatusPoints: 12 });
	game.raiseStat("DEX");
	expect(game).toMatchObject({ charDex: 99, charStatusPoints: 1 });
	game.raiseStat("dex");
	game.raiseStat("str");
	game.raiseStat("constructor");
	expect(game).toMatchObject({ charStr: 1, charStatusPoints: 1 });
	expect(toasts().map((call) => (call as string[])[0])).toEqual([
		"Stat is already at max (99)!",
		"Need 2 Status Points! (Have: 1)",
	]);
});
