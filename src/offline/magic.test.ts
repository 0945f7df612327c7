/*
 * Plays skills in a small world with a fake clock and checks what they do to creatures, to the
 * ground and to the player. Each test gets a new world with the real skill modules installed in
 * it, while damage and popups are mocks whose calls are read back. Time moves only when a test
 * advances the timers, and fields on the ground need a call of updateSkillFields besides. Some
 * tests cast through executeSkill, others call showReleasedSpell or executeAdditionalMagic
 * directly with a made-up profile.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import type { ReleasedCast } from "../game/cast";
import { installCast } from "../game/cast";
import type { Gameplay } from "../game/gameplay";
import { quietWorld, standing } from "../game/quiet-world.fixture";
import { installSkillAim } from "../game/skill-aim";
import type { SpellProfile } from "../game/spell-profile";
import { installWalking } from "../game/walking";
import { CELL_NUMBERS, CellGrid } from "../maps/collision-grid";
import { installSkillFields } from "./magic/fields";
import { installMagicHits } from "./magic/hits";
import { installMoreSpells } from "./magic/more-spells";
import type { LocalMonster } from "./monsters";
import { installSkills } from "./skills/install";

let game: Gameplay;

beforeEach(() => {
	vi.useFakeTimers();
	// Fixes every roll at its lowest value, so that damage and chances come out the same in each
	// run.
	vi.spyOn(Math, "random").mockReturnValue(0);
	game = quietWorld(
		installWalking,
		installSkillAim,
		installCast,
		installSkills,
		installMagicHits,
		installSkillFields,
		installMoreSpells,
	);
	// The all-zero grid leaves the cells walkable, so whatever is closed in the wall test was
	// closed by a wall.
	Object.assign(game, {
		playerMesh: standing(),
		gat: new CellGrid(40, 40, new Float32Array(40 * 40 * CELL_NUMBERS)),
		isLoaded: true,
		serverCharacter: false,
		getTotalAtk: () => ({ base: 100, weapon: 0, total: 100 }),
	});
	// The mock takes the points off, since the bolts must find out that their target has died.
	vi.mocked(game.dealDamageToMonster).mockImplementation((monster, damage) => {
		const struck = monster as LocalMonster;
		struck.hp -= damage;
		struck.isDead = struck.hp <= 0;
	});
});

afterEach(() => {
	vi.restoreAllMocks();
	vi.useRealTimers();
});

/**
 * With a million HP a creature outlives all hits unless a test gives it fewer.
 */
const creature = (x: number, z = 0, hp = 1e6): LocalMonster => {
	const monster = { hp, maxHp: hp, isDead: false, mesh: standing(x, 0, z) } as unknown as LocalMonster;
	game.monsters.push(monster);
	return monster;
};
const aimed = (monster: LocalMonster | null, x = 0, z = 0): ReleasedCast => ({ monster, point: { x, y: 0, z } });
/**
 * The duration of 0 makes the spells fall back on their own default times.
 */
const profile = (id: string, more: Partial<SpellProfile> = {}) =>
	({ id, name: id, level: 3, cost: 10, duration: 0, hits: 3, ...more }) as SpellProfile;
/**
 * The points of every blow since the test began, in order; counts therefore add up within one
 * test.
 */
const damage = (): number[] => vi.mocked(game.dealDamageToMonster).mock.calls.map(([, points]) => points);
const said = (): string | undefined => vi.mocked(game.spawnNotificationPopup).mock.lastCall?.[0];

it("a storm of ice freezes whom it has hit three times, and only fire or steel wakes them", () => {
	const monster = creature(3);
	// The release sets the creature's count of storm hits to 0, and the hits follow as the timers
	// run.
	game.executeSkill("wz_stormgust", aimed(null, 3));
	game.showReleasedSpell(profile("wz_stormgust"), aimed(null, 3));
	vi.advanceTimersByTime(5000);
	// The third hit freezes the creature, and magicHit then turns the storm away before any
	// damage, so the count stays at three.
	expect(damage()).toHaveLength(3);
	expect(monster.frozenUntil).toBeGreaterThan(performance.now());
	game.magicHit("mg_firebolt", monster, 5, false);
	expect(monster.frozenUntil).toBe(0);
});

it("bolts fall one by one until the creature does, and a change of map stops them", () => {
	game.targetMonster = creature(3, 0, 250);
	game.executeSkill("mg_firebolt", undefined);
	// Of 250 HP two bolts leave 42, and the third kills, so no fourth is dealt.
	vi.advanceTimersByTime(10_000);
	// 99 INT make 104 points a bolt.
	expect(damage()).toEqual([104, 104, 104]);
	game.targetMonster = creature(3);
	game.executeSkill("mg_firebolt", undefined);
	// The load begins before any bolt of the second cast has hit, so the total stays at the three
	// of the first.
	game.mapLoad.begin();
	vi.advanceTimersByTime(10_000);
	expect(damage()).toHaveLength(3);
});

it("a wall of ice closes its three cells, also where two walls meet, and a wall of fire burns one at a time", () => {
	const open = (): boolean[] => [-1, 0, 1, 2].map((x) => game.gat!.isWalkable(x, 5));
	game.executeAdditionalMagic(profile("wz_icewall", { duration: 1000 }), aimed(null, 0.5, 5.5));
	// The walls cover -1 to 1 and 0 to 2, so they share the cells 0 and 1. When the first ends,
	// only -1 may open, because the second still holds the other two.
	game.executeAdditionalMagic(profile("wz_icewall", { duration: 3000 }), aimed(null, 1.5, 5.5));
	expect(open()).toEqual([false, false, false, false]);
	vi.advanceTimersByTime(1000);
	game.updateSkillFields(performance.now());
	expect(open()).toEqual([true, false, false, false]);
	game.clearSkillTraces();
	expect(open()).toEqual([true, true, true, true]);

	game.monsters = [];
	creature(0);
	creature(1);
	// Level 1 gives 1 + 2 = 3 charges. Though two creatures stand in the fire, it strikes once at
	// 100, 400 and 700 ms, and the update at 800 ms removes it long before its minute is over.
	game.executeAdditionalMagic(profile("mg_firewall", { level: 1, duration: 60_000 }), aimed(null));
	for (let ms = 0; ms < 3000; ms += 100) {
		vi.advanceTimersByTime(100);
		game.updateSkillFields(performance.now());
	}
	expect(damage()).toHaveLength(3);
	expect(game.skillFields).toEqual([]);
});

it("a wall of safety holds off a blow more than its level, and each feint ends 3.5 seconds after it began", () => {
	game.executeSkill("mg_safetywall", undefined);
	expect(said()).toBe("Safety Wall created! Blocks next 5 physical attacks.");
	game.showReleasedSpell(profile("mg_safetywall", { level: 10 }), aimed(null));
	// Level 10 gives one charge more, and the duration of 0 becomes 5000 ms, which is just when
	// the update below clears them.
	expect(game.safetyWallCharges).toBe(11);
	vi.advanceTimersByTime(5000);
	game.updateSkillFields(performance.now());
	expect(game.safetyWallCharges).toBe(0);

	game.executeSkill("nv_trickdead", undefined);
	vi.advanceTimersByTime(3000);
	// Using the skill again after 3000 ms doesn't put off the end: at 3500 ms the feint is over.
	game.executeSkill("nv_trickdead", undefined);
	expect(game.isTrickDead).toBe(true);
	vi.advanceTimersByTime(500);
	expect(game.isTrickDead).toBe(false);
});

it("refuses before anything is spent", () => {
	const sp = game.charSp;
	game.executeSkill("mg_coldbolt", undefined);
	expect(said()).toBe("No target in range for Cold Bolt!");
	game.charZeny = 99;
	creature(2);
	game.targetMonster = game.monsters[0]!;
	game.executeSkill("mc_mammonite", undefined);
	expect(said()).toBe("Not enough Zeny! (Requires 100 Zeny)");
	// Neither refusal took SP or Zeny, and no blow was dealt.
	expect([game.charSp, game.charZeny, damage().length]).toEqual([sp, 99, 0]);
	game.charSp = 3;
	game.executeSkill("wz_lord", undefined);
	expect(said()).toBe("Not enough SP! (Requires 74 SP)");
});
