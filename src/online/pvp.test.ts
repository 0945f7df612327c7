/*
 * Checks on which maps players may fight and how taps turn into a choice or a strike. Each test
 * starts with a fresh quiet world in which the methods for walking and attacking are stubs. Taps
 * go through the features' own `unitTapped`, and strikes are counted by the calls of
 * `executeAutoAttack`.
 */
import { beforeEach, expect, it, vi } from "vitest";
import type { Gameplay } from "../game/gameplay";
import { quietWorld, standing } from "../game/quiet-world.fixture";
import { installPvp } from "./pvp";

let game: Gameplay;
const ANOTHER = { serverId: 8, serverKind: 0, name: "Budi", mesh: standing() } as never;
const PET = { serverId: 9, serverKind: 7, name: "Tepat", mesh: standing() } as never;

/**
 * True once a feature has taken the tap; the features after it aren't asked any more.
 */
const tap = (who: never, time: number): boolean =>
	game.features.some(({ unitTapped }) => unitTapped?.(who, time) === true);

beforeEach(() => {
	game = quietWorld((session) => {
		Object.assign(session, { executeAutoAttack: vi.fn(), cancelServerWalkRoute: vi.fn(), stopWalking: vi.fn() });
		Object.assign(session, { skillCast: null, lastMonsterTap: null });
		// These stand before `installPvp` in the list, as it extends `validSkillTarget`. The stub
		// refuses everything, so a true can only come from the rule for duels.
		Object.assign(session, {
			validSkillTarget: () => false,
			isServerAttackTarget: () => Boolean(game.isServerPvpMap!()),
		});
	}, installPvp);
	Object.assign(game, { serverOnline: true, serverMap: "pvp_y_1-2" });
});

it.each([
	...["pvp_y_8-5", "pvp_n_1-1", "pvp_2vs2"].map((map) => [map, true] as const),
	...["pvp_y_9-1", "pvp_y_1-6", "pvp_x_1-1", "pvp_y_1-1a", "dovezave", undefined].map((map) => [map, false] as const),
])("on %s players fight: %s", (map, fight) => {
	Object.assign(game, { serverMap: map });
	expect(game.isServerPvpMap!()).toBe(fight);
	expect(tap(ANOTHER, 1000)).toBe(fight);
	expect(game.validSkillTarget(ANOTHER, { target: "Attack" } as never)).toBe(fight);
	expect(game.validSkillTarget(ANOTHER, { target: "Support" } as never)).toBe(false);
});

it("a first tap chooses, and a second one soon after strikes", () => {
	const strikes = (...taps: [never, number][]): number => {
		vi.mocked(game.executeAutoAttack).mockClear();
		for (const [who, time] of taps) tap(who, time);
		return vi.mocked(game.executeAutoAttack).mock.calls.length;
	};
	expect(strikes([ANOTHER, 1000])).toBe(0);
	expect([game.targetMonster, vi.mocked(game.spawnNotificationPopup).mock.calls.at(-1)![0]]).toEqual([
		ANOTHER,
		"Target: Budi",
	]);
	// The limit is tested on both sides: 350 ms apart strikes, 351 doesn't. The first tap of each
	// pair comes long after the one before and only chooses.
	expect([strikes([ANOTHER, 2000], [ANOTHER, 2350]), strikes([ANOTHER, 4000], [ANOTHER, 4351])]).toEqual([1, 0]);
	// A pet is neither player nor homunculus: its tap isn't taken, and the earlier target stays.
	expect([tap(PET, 5000), game.targetMonster]).toEqual([false, ANOTHER]);
});
