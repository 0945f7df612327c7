/*
 * Runs casts through a quiet world on fake time, from the choice of a target to the release or the
 * cancelling. Walking, aiming and casting are the installed code, while notifications and the
 * skill's effect are mocks that the tests read back. A cast begun here ends only when a test moves
 * the timers on, so whatever happens in between is judged at the moment of release. Profiles are
 * checked on their own first, because the casts take their times and ranges from them.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import type { CatalogSkill } from "../data/character-record";
import { installCast } from "./cast";
import type { Gameplay } from "./gameplay";
import { meadow, quietWorld, standing } from "./quiet-world.fixture";
import { installSkillAim } from "./skill-aim";
import { profileOf } from "./spell-profile";
import { installWalking } from "./walking";

let game: Gameplay;

beforeEach(() => {
	vi.useFakeTimers();
	vi.spyOn(console, "log").mockImplementation(() => {});
	game = quietWorld(installWalking, installSkillAim, installCast);
	Object.assign(game, { playerMesh: standing(), gat: meadow(), isLoaded: true, getWeaponReach: () => 3 });
});

afterEach(() => {
	vi.restoreAllMocks();
	vi.useRealTimers();
});

/**
 * Only the latest message counts; undefined means that nothing was said since the mock was last
 * cleared.
 */
const said = (): string | undefined => vi.mocked(game.spawnNotificationPopup).mock.lastCall?.[0];
/**
 * The creature is also made the selected target, so a skill cast right after needs no further
 * choice.
 */
const foe = (x: number, z = 0) => {
	const monster = { isDead: false, mesh: standing(x, 0, z) } as never as Gameplay["monsters"][number];
	game.monsters.push(monster);
	game.targetMonster = monster;
	return monster;
};

describe("what a cast would be", () => {
	const caster = { dex: 90, reach: 3, serverOnline: false };
	const cold: CatalogSkill = { id: "mg_coldbolt", name: "Cold Bolt", sp: 30 };

	// Cold Bolt takes 700 ms a level, less DEX/150 of it: at level 10 with 90 DEX, 7000 × (1 −
	// 0.6) = 2800. At 150 nothing is left, and a negative DEX counts as 0.
	it.each([
		[90, 10, 2800],
		[0, 10, 7000],
		[150, 10, 0],
		[-5, 1, 700],
	])("with %i DEX level %i takes %i ms", (dex, level, castMs) => {
		expect(profileOf(cold, level, { ...caster, dex }).castMs).toBe(castMs);
	});

	it("reaches as far as the weapon where the skill has no reach of its own, and a trap is ground without a server", () => {
		expect(profileOf({ id: "sm_bash" }, 1, caster).range).toBe(3);
		expect(profileOf({ id: "sm_bash", range: 2 }, 1, { ...caster, serverOnline: true }).range).toBe(2);
		// The weapon's reach of 3 is not used for a skill that the data doesn't know; it gets 9.
		expect(profileOf({ id: "unheard_of" }, 4, caster)).toMatchObject({ target: "Self", range: 9, hits: 1, castMs: 0 });
	});
});

describe("a cast", () => {
	it("takes its time, then lets the skill go and rests", () => {
		foe(5);
		game.castSkill("mg_coldbolt");
		const { castMs, delayMs } = game.skillCast!.profile;
		// A second call during the cast is refused and must not restart the timer, or the release
		// below would come late.
		game.castSkill("mg_coldbolt");
		expect(said()).toBe("Sedang casting. Batal atau tunggu selesai.");
		vi.advanceTimersByTime(castMs - 1);
		expect(game.executeSkill).not.toHaveBeenCalled();
		vi.advanceTimersByTime(1);
		expect(game.executeSkill).toHaveBeenCalledExactlyOnceWith(
			"mg_coldbolt",
			expect.objectContaining({ skill: expect.anything() }),
		);
		expect(game.skillCast).toBeNull();
		// The rest is counted from the release, so exactly delayMs later the skill can be cast
		// again.
		game.castSkill("mg_coldbolt");
		expect(said()).toBe("Tunggu skill delay selesai.");
		vi.advanceTimersByTime(delayMs);
		game.castSkill("mg_coldbolt");
		expect(game.skillCast).not.toBeNull();
	});

	// Each change comes after the cast has begun. finishSkillCast looks at target, distance and SP
	// again, and cancels with a reason; giving up and changing the map pass without words.
	it.each<[string, (monster: Gameplay["monsters"][number]) => void, string | undefined]>([
		[
			"its target falls",
			(monster) => Object.assign(monster, { isDead: true }),
			"Casting dibatalkan: target hilang atau terlalu jauh.",
		],
		[
			"its target runs",
			(monster) => Object.assign(monster.mesh.position, { x: 30 }),
			"Casting dibatalkan: target hilang atau terlalu jauh.",
		],
		["the SP run out", () => Object.assign(game, { charSp: 0 }), "Casting dibatalkan: SP tak cukup."],
		["the player gives up", () => game.cancelSkillCast(), undefined],
		["the map changes", () => game.mapLoad.begin(), undefined],
	])("comes to nothing when %s, and costs nothing", (_, happens, words) => {
		const monster = foe(5);
		game.castSkill("mg_coldbolt");
		happens(monster);
		// Drops what was said so far, so that only words from the end of the cast are compared.
		vi.mocked(game.spawnNotificationPopup).mockClear();
		vi.advanceTimersByTime(60_000);
		expect(said()).toBe(words);
		expect(game.executeSkill).not.toHaveBeenCalled();
		// The cooldown is set only after the skill has been let go, so a cancelled cast leaves it
		// at 0.
		expect(game.skillCooldownUntil).toBe(0);
	});

	it("helps whoever is selected, and else asks whom it is for", () => {
		const monster = foe(5);
		game.castSkill("al_heal");
		vi.advanceTimersByTime(2000);
		expect(game.executeSkill).toHaveBeenCalledExactlyOnceWith("al_heal", expect.objectContaining({ monster }));
		game.targetMonster = null;
		game.castSkill("al_heal");
		expect([said(), game.skillCast]).toEqual(["Tap diri atau sasaran untuk Heal", null]);
	});

	it("falls on the place under a tap, whoever stands before it", () => {
		const seen = ["mob_body", "meadow"].map((name, x) => ({
			pickedMesh: { name, isPickable: true, isVisible: true, isEnabled: () => true },
			pickedPoint: { x, y: 0, z: 0 },
		}));
		// Imitates a scene's pick: the first mesh in line that the caller's test accepts. The body
		// comes first at x 0, so a result of 1 shows that the test passed over it.
		const pick = (_x: number, _y: number, isMeant: (mesh: unknown) => boolean) =>
			seen.find(({ pickedMesh }) => isMeant(pickedMesh));
		game.gat = null;
		game.castSkill("wz_stormgust");
		game.handleSkillWorldPointer({ pick } as never, null as never, {} as never);
		expect(game.skillCast!.context.point.x).toBe(1);
	});

	it("asks for a target, keeps asking after a wrong one, and says how far it reaches", () => {
		game.castSkill("wz_stormgust");
		expect(said()).toBe("Tap tempat untuk Storm Gust");
		// Column 60 is blocked, and world x 10 lies in it. The refusal leaves the skill waiting,
		// which is why the later choices still reach it.
		game.gat = meadow((x) => x !== 60);
		expect(game.chooseSkillGround(10, 0)).toBe(false);
		expect(said()).toBe("Pilih petak tanah yang boleh dilalui.");
		expect(game.chooseSkillGround(Number.NaN, 0)).toBe(false);
		expect(game.chooseSkillGround(5.2, 0.7)).toBe(true);
		// The cast aims at the middle of the tapped cell: 5.2 becomes 5.5, and 0.7 becomes 0.5.
		expect(game.skillCast!.context.point).toMatchObject({ x: 5.5, z: 0.5 });
		// Without this the running cast would block the next skill.
		game.cancelSkillCast("", true);

		// Eight cells away against a weapon reach of 3: beginSkillCast refuses before it stores
		// any cast.
		foe(8);
		game.castSkill("sm_bash");
		expect(said()).toBe("Target terlalu jauh. Range 3 petak.");
		expect(game.skillCast).toBeNull();
	});
});
