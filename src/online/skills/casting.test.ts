// What the player sees of skills while the map server decides: nothing that goes wrong on the way may hold the character.

import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { installCast } from "../../game/cast";
import type { Gameplay } from "../../game/gameplay";
import { meadow, quietWorld, standing } from "../../game/quiet-world.fixture";
import { installSkillAim } from "../../game/skill-aim";
import { installWalking } from "../../game/walking";
import type { ServerEvent } from "../../net/events";
import { installServerActors } from "../actors/actors";
import { installActorEffects } from "../actors/effects";
import { installStateTint } from "../actors/state-tint";
import type { ServerActor } from "../actors/units";
import { installServerAttack } from "../attack";
import { installServerBlows } from "../blows";
import { installFloorItems } from "../floor-items";
import { installOwnState } from "../own/state";
import { installServerMode } from "../server-mode";
import { installServerWalking } from "../walking";
import { installServerCasts } from "./casts";
import { installSkillRequests } from "./requests";
import { flightOf } from "./sights";

/**
 * OWN is given to the game as charAccountId and FOE is the creature's serverId, so an event counts
 * as the player's own when its source is 7.
 */
const OWN = 7;
const FOE = 9;
const FIRE_BOLT = 19;
const EAST = 6;
let game: Gameplay;
let sent: { type: string }[];
/**
 * While this is false the network takes no command, which stands for a send that fails at once.
 */
let takes: boolean;
/** The bar of the cast, as the player sees it. */
let bar: string | undefined;
/**
 * Each damage number with the ms passed since the world was set up, so a test can check when it
 * rose as well as how much it says.
 */
let numbers: [at: number, amount: number | string][];
let foe: ServerActor;

/** Play without a server, which this one replaces. */
const REPLACED = [
	"init",
	"completeGameplayLoadPart",
	"switchMap",
	"spawnMonstersForMap",
	"updateMonsters",
	"updateAttack",
	"handlePlayerDefeat",
	"toggleSitStand",
	"updateNaturalRegen",
	"executeMonsterAttackPlayer",
	"handleMonsterDeath",
	"queueServerSave",
	"handleMonsterTap",
	"executeAutoAttack",
	"executeAdditionalMagic",
	"getWeaponReach",
	"raiseStat",
	"recalculateStats",
	"executeLootNearby",
];
/**
 * Puts a function that does nothing under each of these names. Parts installed later may put their
 * own in its place, as the skill requests do with executeAdditionalMagic and getWeaponReach.
 */
const localPlay = (world: Gameplay): object =>
	Object.assign(world, Object.fromEntries(REPLACED.map((name) => [name, () => {}])));

// The timers are faked before anything is installed, so the patience of a request and the end of a
// cast run on the same clock that advanceTimersByTime moves.
beforeEach(() => {
	vi.useFakeTimers();
	for (const method of ["log", "warn"] as const) vi.spyOn(console, method).mockImplementation(() => {});
	sent = [];
	takes = true;
	bar = undefined;
	numbers = [];
	vi.stubGlobal("HV_GameNetwork", {
		generation: 1,
		mapActive: true,
		// Gives back false when refused and otherwise the new length of the list, which is at
		// least 1 and so counts as sent.
		send: (command: { type: string }) => takes && sent.push(command),
	});
	// Local play has to be there first: the server's parts wrap methods such as castSkill and
	// cancelSkillCast, and call the earlier one as next.
	game = quietWorld(localPlay, installWalking, installSkillAim, installCast);
	for (const install of [
		installServerMode,
		installServerActors,
		installStateTint,
		installActorEffects,
		installOwnState,
		installServerWalking,
		installServerAttack,
		installServerBlows,
		installSkillRequests,
		installServerCasts,
		installFloorItems,
	])
		install(game);
	const start = Date.now();
	// Nothing blocks the view on this meadow. Reach is the larger of the two distances, so from
	// cell 0,0 to cell 3,4 a range of 4 is enough.
	const grid = Object.assign(meadow(), {
		canTargetCell: (x: number, y: number, toX: number, toY: number, range: number) =>
			Math.max(Math.abs(x - toX), Math.abs(y - toY)) <= range,
	});
	foe = { serverId: FOE, serverKind: 5, isDead: false, offsetY: 0.9, mesh: standing(4.5, 0.9, 0.5) } as never;
	// Assigned after all installers have run, so these fields and functions win over what an
	// installer put under the same name.
	Object.assign(game, {
		gat: grid,
		isLoaded: true,
		serverOnline: true,
		serverGeneration: 1,
		charAccountId: OWN,
		charSp: 500,
		playerMesh: standing(0.5, 1.6, 0.5),
		monsters: [foe],
		isAttacking: false,
		characterActionMotion: null,
		serverCharacter: true,
		// The creature is found only as long as it is in game.monsters. Emptying that list is how
		// a test makes it disappear for every later look-up.
		serverEntity: (id: number) => (id === FOE && game.monsters.includes(foe) ? foe : undefined),
		serverEffectActor: (id: number) =>
			id === OWN ? { mesh: game.playerMesh, offsetY: 1.6, serverId: OWN } : game.serverEntity(id),
		showCastHud: (name: string) => {
			bar = name;
		},
		hideCastHud: () => {
			bar = undefined;
		},
		drawCastHud: () => {},
		spawnDamagePopup: (_x: number, _y: number, _z: number, amount: number) =>
			numbers.push([Date.now() - start, amount]),
		skillCatalog: [{ id: "mg_firebolt", dbId: FIRE_BOLT, name: "Fire Bolt", type: "Active", level: 5, sp: 20 }],
		targetMonster: foe,
	});
	// The list of entities is kept apart from game.monsters; a vanish event is expected to take
	// the creature out of this one.
	game.serverEntities.set(FOE, { id: FOE, kind: 5 } as never);
});
afterEach(() => {
	vi.restoreAllMocks();
	vi.unstubAllGlobals();
	vi.useRealTimers();
});

/**
 * Generation 1 agrees with the network and the game set up above. The event is spread last, so a
 * test may still give its own generation or seq.
 */
const hear = (event: { type: string; [field: string]: unknown }): void =>
	game.receiveServerEvent({ generation: 1, seq: 1, ...event } as ServerEvent);
const cast = (castMs = 3000): void =>
	hear({ type: "cast", source: OWN, target: FOE, skill: FIRE_BOLT, x: 0, y: 0, castMs, element: 3 });

describe("whatever becomes of a skill, after 15 seconds all is as before", () => {
	// Each case is one thing that may follow the request. Some end it at once; others leave it to
	// the timers, of the request or of the cast.
	it.each<[string, () => void]>([
		["the server never answers", () => {}],
		["it refuses", () => hear({ type: "skillFail", skill: FIRE_BOLT, reason: 1 })],
		["it refuses on this map", () => hear({ type: "skillMapRestriction", reason: 2, message: "Tidak di sini." })],
		["the request is turned back on its way", () => game.rejectQueuedSocialCommand(sent[0] as never)],
		["the cast begins, and nothing more is heard", cast],
		["the cast is broken", () => [cast(), hear({ type: "castCancel", source: OWN })]],
		["the target falls meanwhile", () => [cast(), hear({ type: "vanish", id: FOE, reason: 1 })]],
		["it is done at once", () => hear({ type: "skillDelay", skill: FIRE_BOLT, milliseconds: 500 })],
		["the caster falls", () => [cast(), game.handlePlayerDefeat(), Object.assign(game, { isPlayerDead: false })]],
		["the player gives up", () => [cast(), game.cancelSkillCast()]],
	])("%s", (_, happens) => {
		game.castSkill("mg_firebolt");
		// The whole list is compared, so a second command or a stray walk would fail here too.
		// Level 5 comes from the catalog entry.
		expect(sent).toEqual([{ type: "skill", skill: FIRE_BOLT, level: 5, target: FOE }]);
		happens();
		// As long as a request waits for its answer, and well beyond the 3000 ms of the cast, so
		// both timers have run out.
		vi.advanceTimersByTime(15_000);
		expect([game.isHeldBySkill(), game.pendingSkillTarget, bar]).toEqual([false, null, undefined]);
		sent.length = 0;
		// Some cases take the target away or end the fight, so it is put back before the second
		// try. What is tested is the player's freedom, not the creature's return.
		game.monsters = [foe];
		foe.isDead = false;
		game.targetMonster = foe;
		game.castSkill("mg_firebolt");
		expect(sent.at(-1)).toMatchObject({ type: "skill" });
		// The second request would hold the character as the first did, so it is refused before
		// the walk is tried.
		hear({ type: "skillFail", skill: FIRE_BOLT, reason: 1 });
		game.requestServerWalk(3.5, 3.5);
		expect(sent.at(-1)).toMatchObject({ type: "move" });
	});

	it("a command that can't be sent isn't waited for", () => {
		takes = false;
		game.castSkill("mg_firebolt");
		expect(game.isHeldBySkill()).toBe(false);
	});
});

it("a cast goes on while an earlier wall of fire still burns somebody", () => {
	const FIRE_WALL = 18;
	const burns = {
		target: FOE,
		skill: FIRE_WALL,
		level: 5,
		damage: 10,
		count: 1,
		action: 5,
		delay: 300,
		hurtDelay: 300,
	};
	// Both cast a bolt, skill 19, while the hits that follow belong to skill 18. A hit may end
	// only a cast of its own skill.
	cast();
	hear({ type: "cast", source: FOE, target: OWN, skill: FIRE_BOLT, x: 0, y: 0, castMs: 3000, element: 3 });
	for (const source of [OWN, FOE]) hear({ type: "skillHit", source, ...burns });
	expect([bar, game._serverPeerCasts.has(FOE)]).toEqual(["Fire Bolt", true]);
	// Now the player casts the wall itself. The next hit has the same skill number, yet the bar
	// stays, because a skill laid on the ground isn't ended by its hits.
	hear({ type: "cast", source: OWN, target: 0, skill: FIRE_WALL, x: 3, y: 3, castMs: 3000, element: 3 });
	hear({ type: "skillHit", source: OWN, ...burns });
	// The creature's bolt is aimed and has the number of its running cast, so this hit does end
	// it.
	hear({ type: "skillHit", source: FOE, ...burns, target: OWN, skill: FIRE_BOLT });
	expect([bar, game._serverPeerCasts.has(FOE)]).toEqual(["Fire Wall", false]);
});

it("numbers rise as the bolts land, though the creature has fallen and gone", () => {
	game.castSkill("mg_firebolt");
	cast(1000);
	expect([bar, game.direction]).toEqual(["Fire Bolt", EAST]);
	vi.advanceTimersByTime(1000);
	// 100 over 3 bolts gives 33, 33 and 34: the last one takes what is left over, so the numbers
	// add up to the damage told.
	const hit = { source: OWN, target: FOE, skill: FIRE_BOLT, level: 5, damage: 100, count: 3, action: 8 };
	hear({ type: "skillHit", ...hit, delay: 400, hurtDelay: 300 });
	expect(foe.hitFlashTimer).toBeGreaterThan(0);
	// A hit by a skill must not start the player's ordinary attack.
	expect(game.isAttacking).toBe(false);
	hear({ type: "vanish", id: FOE, reason: 1 });
	expect(game.serverEntities.has(FOE)).toBe(false);
	// From here the creature can't be looked up any more. The numbers still have to rise, so their
	// place can't depend on finding it when they are due.
	game.monsters = [];
	vi.advanceTimersByTime(700);
	expect(numbers).toEqual([
		[1500, 33],
		[1600, 33],
		[1700, 34],
	]);
});

it("a blow is felt when it is told, whoever strikes", () => {
	Object.assign(game, { renderSpriteJob: "Novice", playEffectSound() {} });
	const blow = { damage: 7, damage2: 0, count: 1, action: 0, delay: 400, hurtDelay: 300 };
	hear({ type: "action", ...blow, source: OWN, target: FOE });
	hear({ type: "action", ...blow, source: FOE, target: OWN, damage: 3 });
	// Both numbers stand at 0 ms: a plain blow shows its damage at once, without waiting for the
	// 400 ms of its delay.
	expect(numbers).toEqual([
		[0, 7],
		[0, 3],
	]);
	expect(game).toMatchObject({ isAttacking: true, attackDuration: 400, currentCombatTarget: foe });
});

it("says that one walks up to a target, until one walks elsewhere", () => {
	// 20 units away is beyond the reach of the bolt, so castSkill sends a walk instead of the
	// skill and keeps the approach in mind.
	foe.mesh.position.set(20.5, 0.9, 0.5);
	game.castSkill("mg_firebolt");
	expect([bar, sent.at(-1)?.type]).toEqual(["Fire Bolt - Mendekati sasaran", "move"]);
	game.requestServerWalk(3.5, 3.5);
	expect([bar, game._serverApproach]).toEqual([undefined, null]);
});

it("a skill that runs over the ground takes its time", () => {
	// The time grows with the second argument, 340 for 4 and 800 for 12, and when that is
	// undefined there is still a time, 250.
	expect([flightOf("mg_frostdiver", 4), flightOf("mg_frostdiver", 12), flightOf("mg_frostdiver", undefined)]).toEqual([
		340, 800, 250,
	]);
});
