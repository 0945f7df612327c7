/*
 * Runs whole fights between the player and a creature on fake time, with the real rules for
 * behaviour, melee and defeat installed on a quiet world. The renderer is replaced by one that
 * strikes at once, so the results don't hang on animations; one test brings the real one back to
 * check long frames. Each test places a creature, lets play move clock, timers, attack and
 * creatures forward together, and then reads health, flags and calls. The player's fall and the
 * plain damage formulas are tested at the end.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import type { Gameplay } from "../game/gameplay";
import { meadow, quietWorld, standing } from "../game/quiet-world.fixture";
import { installWorld } from "../game/scenery";
import { installWalking } from "../game/walking";
import { actorRenderer } from "../sprites/actor-renderer";
import { installMonsterBehaviour } from "./behaviour";
import { damageTaken, installDefeat } from "./defeat";
import { installMelee } from "./melee/install";
import { blow } from "./melee/rules";
import { installLocalMonsters, type LocalMonster } from "./monsters";
import { MOB_DEFS } from "./roster";

let game: Gameplay;
let now = 0;

/**
 * Adds a creature that stands still until provoked: its wander timer won't run out during a test,
 * and a cooldown of 0 lets it strike at the first chance. It spawns where it is placed, so a
 * respawn brings it back there.
 */
function poring(x: number, z = 0): LocalMonster {
	const { hp, ...definition } = MOB_DEFS.poring;
	const monster = {
		...definition,
		hp,
		maxHp: hp,
		mesh: standing(x, 0.9, z),
		material: { emissiveColor: { set: () => {} } },
		attackDuration: 400,
		hurtDuration: 200,
		attackCooldown: 0,
		hitFlashTimer: 0,
		wanderTimer: 1e9,
		hopTimer: 0,
		animTimer: 0,
		spawnX: x,
		spawnZ: z,
	} as unknown as LocalMonster;
	game.monsters.push(monster);
	return monster;
}

beforeEach(() => {
	vi.useFakeTimers({ now: 0 });
	// A roll this high picks the top of a creature's attack range and misses every drop whose
	// chance is 0.99 or less.
	vi.spyOn(Math, "random").mockReturnValue(0.99);
	now = 0;
	vi.spyOn(actorRenderer, "duration").mockReturnValue(300);
	vi.spyOn(actorRenderer, "release").mockReturnValue();
	// Deals the blow in the first frame of an attack, and once per attack, because hunt clears
	// attackHitDealt at the start of each.
	vi.spyOn(actorRenderer, "update").mockImplementation((actor, _, __, strike) => {
		const monster = actor as LocalMonster;
		if (monster.isAttackingPlayer && !monster.attackHitDealt) {
			monster.attackHitDealt = true;
			strike?.(monster);
		}
	});
	game = quietWorld(
		installWorld,
		installWalking,
		installLocalMonsters,
		installMonsterBehaviour,
		installMelee,
		installDefeat,
	);
	game.playerMesh = standing();
	game.gat = meadow();
	game.isLoaded = true;
	// The derived values aren't installed here, so fixed figures stand in: 30 attack and no
	// defence, which lets a creature's blow through in full.
	game.getASPD = () => 180;
	game.getTotalAtk = () => ({ base: 30, weapon: 0, total: 30 });
	game.getTotalDef = () => ({ base: 0, armor: 0, total: 0 });
	game.characterState = {
		addLocal: vi.fn(),
		remember: () => {},
		persist: () => {},
		inventory: () => [],
		equipment: {},
	} as never;
});

afterEach(() => {
	vi.unstubAllGlobals();
	vi.restoreAllMocks();
	vi.useRealTimers();
});

/** Lets the world run at 50 frames a second. */
function play(ms: number): void {
	for (const end = now + ms; now < end; ) {
		// The clock moves before anything else, so timers, the player's attack and the creatures
		// all see the same moment. The player acts first, as a creature slain in this step no
		// longer strikes.
		now += 20;
		vi.advanceTimersByTime(20);
		if (game.isAttacking) game.updateAttack(20, now);
		game.updateMonsters(20, now);
	}
}

describe("a fight", () => {
	it("begins with a second tap in time, and ends with the creature's reward", () => {
		const monster = poring(2);
		game.handleMonsterTap(monster, 0);
		// 351 ms after the first tap is too late for a double tap. It counts as a new first one,
		// so the tap at 700, 349 ms later, begins the fight.
		game.handleMonsterTap(monster, 351);
		expect(game.isAttacking).toBe(false);
		expect(monster.targetPlayer).toBeFalsy();
		game.handleMonsterTap(monster, 700);
		play(1500);
		expect(monster.isDead).toBe(true);
		expect(game.addExp).toHaveBeenCalledExactlyOnceWith(12, 8);
		expect(game.targetMonster).toBeNull();
		expect(game.isAttacking).toBe(false);
		// Long enough for the 300 ms of dying and the 12,000 ms until the respawn.
		play(12_400);
		expect(monster).toMatchObject({ isDead: false, hp: 50, targetPlayer: false });
	});

	it("does not look for the way to an unreachable creature on every frame", () => {
		const search = vi.spyOn(game.gat!, "findPath").mockReturnValue(null);
		const monster = poring(10);
		game.targetMonster = monster;
		game.executeAutoAttack();
		play(2000);
		// 2000 ms are 100 frames, so a search on each would show at once. When the creature then
		// moves, a fresh search is allowed.
		expect(search.mock.calls.length).toBeLessThanOrEqual(3);
		monster.mesh.position.x = 8;
		play(20);
		expect(search.mock.calls.length).toBeGreaterThan(2);
	});

	it("leaves the player alone until struck, and gives up beyond the leash", () => {
		const monster = poring(1);
		play(3000);
		expect(game.charHp).toBe(4500);
		monster.targetPlayer = true;
		play(200);
		// One blow of 10 in 200 ms: the attack lasts 400 ms, so a second can't have begun.
		expect(game.charHp).toBe(4490);
		// 19 units away and thus beyond the leash of 16, which ends the hunt even during an
		// attack.
		game.playerMesh!.position.x = 20;
		play(500);
		expect(monster.targetPlayer).toBe(false);
	});

	it("hurts the player on a slow device, too", () => {
		vi.mocked(actorRenderer.update).mockRestore();
		const still = { layers: [], sound: -1 };
		const attack = Object.assign([still, still, still, { layers: [], sound: 0 }], { delay: 100 });
		const actions = Object.assign(Array(40).fill(attack), { sounds: ["atk"] });
		Object.assign(poring(1), { targetPlayer: true, actAsset: { actions } });
		// In steps of 250 ms the attack timer goes from 400 to 150 to -100. The blow lies in the
		// last picture and must still land in the step that ends the attack.
		for (let now = 0; now < 1500; now += 250) game.updateMonsters(250, now);
		expect(game.charHp).toBe(4490);
	});
});

describe("the player's fall", () => {
	// One step is enough, since the creature is in reach and the replaced renderer strikes at
	// once. The 10 damage against 1 health also shows that health stops at 0.
	const fall = (): void => {
		game.charHp = 1;
		const monster = poring(1);
		monster.targetPlayer = true;
		play(20);
		expect(game).toMatchObject({ isPlayerDead: true, charHp: 0 });
	};
	const said = (): string[] =>
		(game.spawnNotificationPopup as unknown as { mock: { calls: string[][] } }).mock.calls.map(([text]) => text!);

	it("ends in the capital, also when the map has changed meanwhile", async () => {
		fall();
		game.switchMap = vi.fn();
		game.currentMap = "payon";
		// A map load begun during the wait must not drop the planned revival.
		game.mapLoad.begin();
		await vi.advanceTimersByTimeAsync(2500);
		expect(game).toMatchObject({ isPlayerDead: false, charHp: 4500 });
		expect(game.switchMap).toHaveBeenCalledWith("dovezave", 158, 200);
		expect(said()).toContain("Revived at Dovezave Save Point!");
	});

	it("is forgotten when another character has come", async () => {
		fall();
		// A new stay, unlike a new map, drops the task, so the old character's revival can't touch
		// the next one.
		game.stay.begin();
		await vi.advanceTimersByTimeAsync(2500);
		expect(game.isPlayerDead).toBe(true);
	});
});

it("always hurts a little", () => {
	expect(blow(0, 1, () => 0.5)).toEqual({ damage: 1, isCrit: false });
	expect(blow(100, 1, () => 0.1)).toEqual({ damage: 147, isCrit: true });
	expect(blow(100, 2, () => 0.1)).toEqual({ damage: 83, isCrit: false });
	// In turn: 10 - 70 is raised to 1, 10 - 7 leaves 3, and 0.7 of 1 rounds back to 1.
	expect([damageTaken(10, 100, false), damageTaken(10, 10, false), damageTaken(1, 0, true)]).toEqual([1, 3, 1]);
});
