// The world under a map server's word: what comes late, twice, out of order or not at all.

import { NullEngine } from "@babylonjs/core/Engines/nullEngine";
import { afterEach, beforeAll, beforeEach, describe, expect, it, vi } from "vitest";
import { FreeCamera, Mesh, Scene, Vector3 } from "../engine/core";
import type { Gameplay } from "../game/gameplay";
import { loadedMap, standing } from "../game/quiet-world.fixture";
import { installAll } from "../install-order";
import { CELL_NUMBERS, CellGrid } from "../maps/collision-grid";
import type { MapLoadResult } from "../maps/map";
import { mapLoader } from "../maps/map-loader";
import type { NewCommand } from "../net/commands";
import type { NewEvent } from "../net/events";
import { clock } from "../shell/clock";
import { actorRenderer } from "../sprites/actor-renderer";
import { otherPlayers } from "../sprites/other-players";

/**
 * The server's events name the player's own character by this account id, not by `char_id` 1;
 * whispers and skill offers go by `ownerCharId`, which is checked against the other.
 */
const OWN = 7;
const record = {
	char_id: 1,
	account_id: OWN,
	name: "Seri",
	network: true,
	location: "dovezave.GAT",
	lastX: 20,
	lastY: 20,
};

let engine: NullEngine;
let game: Gameplay;
/**
 * Holds only the commands that were taken: while `takes` is false, `send` answers false and
 * nothing is added here.
 */
let sent: NewCommand[];
/** Whether the network takes commands. */
let takes: boolean;
let farewells: [success: () => void, failure: (message: string, status: number) => void][];
/**
 * The resolver of each map's load, by map name. A load stays open until a test calls its resolver,
 * so the tests decide which of several maps is ready first.
 */
const loads = new Map<string, (result: MapLoadResult) => void>();

const field = () => new CellGrid(100, 100, new Float32Array(100 * 100 * CELL_NUMBERS));
/**
 * Moves the fake clock and lets pending promises run; with 0 ms it does only what is due already.
 */
const settle = (ms = 0): Promise<unknown> => vi.advanceTimersByTimeAsync(ms);
const commands = (type: string) => sent.filter((command) => command.type === type);
let sequence = 0;
/**
 * The generation is read at the time of the call, so after a warp to 2 an event counts as one of
 * 2. A test passes an older number to play a message that comes late.
 */
const hear = (event: NewEvent, generation = game.serverGeneration!): void =>
	game.receiveServerEvent({ seq: ++sequence, generation, ...event } as never);
/**
 * The map must have been asked for before, or there is no resolver to call. The wait afterwards
 * lets the game work through the loaded map.
 */
const deliver = async (map: string): Promise<void> => {
	loads.get(map)!(loadedMap(field()));
	await settle();
};
/**
 * A creature of the current map unless `more` says otherwise: it stands at 30, 30, ten cells from
 * the character both ways, and its speed of 100 means 100 ms a cell.
 */
const creature = (id: number, more: object = {}): NewEvent =>
	({
		type: "entity",
		id,
		kind: 5,
		class: 9999,
		name: "Jelly",
		speed: 100,
		hp: 1,
		maxHp: 1,
		x: 30,
		y: 30,
		...more,
	}) as never;

// The features are laid over one global game, once for the whole run. What a test sets on it by
// hand, such as `clickCursor` or `statusWindow`, must be put back by that test.
beforeAll(() => {
	installAll();
	game = globalThis.GameplayTest;
});

beforeEach(async () => {
	// The timers are replaced before the game is started, so that every wait begun by `init` runs
	// on the fake clock.
	vi.useFakeTimers();
	for (const channel of ["log", "warn", "error"] as const) vi.spyOn(console, channel).mockImplementation(() => {});
	loads.clear();
	sent = [];
	farewells = [];
	takes = true;
	vi.spyOn(mapLoader, "loadMap").mockImplementation((_, map) => new Promise((done) => loads.set(map, done)));
	vi.spyOn(actorRenderer, "prepareAtlas").mockResolvedValue({});
	// A figure counts as built as soon as `attach` returns, because `peerBuild` is set without any
	// sprite being loaded.
	vi.spyOn(otherPlayers, "attach").mockImplementation((actor) => {
		actor.peerBuild = {} as never;
	});
	for (const method of ["appearance", "weapon", "update", "dispose"] as const)
		vi.spyOn(otherPlayers, method).mockImplementation((() => {}) as never);
	// Nothing is painted here, so nothing waits for its pictures.
	vi.spyOn(Mesh.prototype, "isReady").mockReturnValue(true);
	engine = new NullEngine();
	const scene = new Scene(engine);
	const camera = new FreeCamera("camera", Vector3.Zero(), scene);
	// Takes the place of the network for the game. Its generation of 1 is the one that the first
	// `ready` must carry.
	vi.stubGlobal("HV_GameNetwork", {
		mapActive: true,
		generation: 1,
		startPolling() {},
		send(command: NewCommand) {
			if (takes) sent.push(command);
			return takes;
		},
		fail: (message: string) => game.handleServerDisconnect(message),
		leave: (...answers: (typeof farewells)[0]) => farewells.push(answers),
	});
	// No map may count as standing from the test before: the game goes on using a map that it
	// still has, and then `deliver` would find no load to finish.
	Object.assign(game, { scene, playerMesh: standing(), loadedMap: null, gat: null });
	game.init(scene, camera, record);
	// Lets `init` get as far as asking for the map; only then is there a resolver for `deliver`.
	await settle();
	await deliver("dovezave");
});

afterEach(() => {
	// Everybody is let go while the engine and the mocked `otherPlayers.dispose` are still there,
	// so the order of these lines matters.
	game.clearMonsters();
	game.clearServerDrops();
	engine.dispose();
	vi.restoreAllMocks();
	vi.unstubAllGlobals();
	vi.useRealTimers();
});

it("draws what was told while the map was loading, and tells the server once that it stands", () => {
	expect(game).toMatchObject({ isLoaded: true, serverOnline: true, currentMap: "dovezave" });
	expect(game.serverCell(game.playerMesh!.position.x, game.playerMesh!.position.z)).toEqual({ x: 20, y: 20 });
	expect(sent).toEqual([{ type: "ready", generation: 1 }]);
});

// Without a grid there is no ground height to look up, so the spell must get by with `gat` being
// null.
it("bears to hear of a spell before the first map stands", () => {
	game.gat = null;
	const storm = { skill: 89, source: 60, level: 5, x: 22, y: 20 };
	expect(() => hear({ type: "skillGround", ...storm })).not.toThrow();
});

it("says that it stands until the word is taken, and then no more", async () => {
	takes = false;
	// The map is the one already standing, so nothing has to be loaded and `ready` is due at once;
	// the network refuses it for the first second.
	hear({ type: "warp", map: "dovezave", x: 40, y: 40 }, 2);
	await settle(1000);
	expect(game).toMatchObject({ isLoaded: true, serverGeneration: 2 });
	takes = true;
	// Two seconds leave room for more than one further try, so the exact list below also shows
	// that the repeating stops after the first success.
	await settle(2000);
	expect(commands("ready")).toEqual([
		{ type: "ready", generation: 1 },
		{ type: "ready", generation: 2 },
	]);
});

describe("from map to map", () => {
	it("stands after a journey, however it sat before", () => {
		hear({ type: "action", source: OWN, action: 2 } as NewEvent);
		expect(game.isSitting).toBe(true);
		hear({ type: "warp", map: "dovezave", x: 40, y: 40 }, 2);
		expect(game.isSitting).toBe(false);
	});

	// Generation 3 replaces 2 before either map is there. Izlude arrives first and must not be
	// shown; creature 50 belonged to the first map, 51 and 52 to generation 2, so only 53 is left
	// once payon stands.
	it("lets the last of several warps win, whatever is loaded when", async () => {
		hear(creature(50));
		hear({ type: "warp", map: "izlude", x: 10, y: 10 }, 2);
		hear(creature(51), 2);
		hear({ type: "warp", map: "payon", x: 11, y: 12 }, 3);
		await deliver("izlude");
		expect(game.isLoaded).toBe(false);
		hear(creature(52), 2);
		hear(creature(53), 3);
		await deliver("payon");
		expect(game).toMatchObject({ isLoaded: true, currentMap: "payon" });
		expect(game.monsters.map(({ serverId }) => serverId)).toEqual([53]);
		// A warp of generation 2 that comes after 3 is too old to count: there are still just two
		// `ready` commands, for 1 and 3, and the map stays.
		hear({ type: "warp", map: "izlude", x: 10, y: 10 }, 2);
		expect(commands("ready")).toHaveLength(2);
		expect(game.isLoaded).toBe(true);
	});

	// Both warps carry generation 2, so the number alone can't tell which load is out of date. The
	// later destination has to win although the earlier map arrives first.
	it("goes on to where it is sent in the same stay", async () => {
		hear({ type: "warp", map: "izlude", x: 10, y: 10 }, 2);
		hear({ type: "warp", map: "payon", x: 11, y: 12 }, 2);
		await deliver("izlude");
		await deliver("payon");
		expect(game).toMatchObject({ serverOnline: true, isLoaded: true, currentMap: "payon" });
	});

	// Dovezave is still the loaded map while izlude is on its way, so going back needs no second
	// load. Izlude's late arrival must not push it out again.
	it("comes back to the map that still stands, in the middle of a load", async () => {
		hear({ type: "warp", map: "izlude", x: 10, y: 10 }, 2);
		hear({ type: "warp", map: "dovezave", x: 33, y: 34 }, 3);
		await deliver("izlude");
		expect(game).toMatchObject({ isLoaded: true, currentMap: "dovezave", loadedMap: "dovezave" });
		expect(commands("ready").at(-1)).toEqual({ type: "ready", generation: 3 });
		expect([game.charLastX, game.charLastY]).toEqual([33, 34]);
	});

	it("ends the session where the client has no such map, and only then", async () => {
		hear({ type: "warp", map: "izlude", x: 10, y: 10 }, 2);
		// An answer without a map in it is how the loader says that there is none. It ends the
		// session, and creatures told of afterwards are not kept.
		loads.get("izlude")!({});
		await settle();
		expect(game).toMatchObject({ serverOnline: false, isLoaded: false });
		expect(game.monsters).toEqual([]);
		hear(creature(60));
		expect(game.serverEntities.size).toBe(0);
	});
});

describe("walking", () => {
	/** The server sets the character walking, and it arrives. */
	const walkTo = (x: number, y: number): void => {
		hear({ type: "move", id: OWN, x: 0, y: 0, toX: x, toY: y });
		const { x: wx, z } = game.serverPoint(x, y);
		game.playerMesh!.position.set(wx, 0, z);
		game.stopWalking();
		game.updateServerWalkRoute(clock());
	};
	const moves = () => commands("move").map((command) => "x" in command && command.x);
	// Goes from cells to world coordinates, since `requestServerWalk` takes a point on the ground
	// as a tap gives it.
	const tap = (x: number, y: number): void => {
		const point = game.serverPoint(x, y);
		game.requestServerWalk(point.x, point.z);
	};

	// Thirty cells, from 20 to 50, are asked for in steps of at most twelve: 32, 44, and then the
	// last six to 50. The extra update before the first arrival must not ask for 32 again.
	it("goes far in segments, each asked for when the last is done", () => {
		tap(50, 20);
		game.updateServerWalkRoute(clock());
		expect(moves()).toEqual([32]);
		walkTo(32, 20);
		expect(moves()).toEqual([32, 44]);
		walkTo(44, 20);
		walkTo(50, 20);
		expect(moves()).toEqual([32, 44, 50]);
		expect(game._serverWalkRoute).toBeNull();
	});

	// The server still has the character walking to 30 when it is stopped here. An open cast
	// request holds it; once the skill has failed it walks on. A `position` ends the walk for the
	// server too, so nothing is left to resume.
	it("goes on to where the server has it when a skill held it up here alone", () => {
		const goOn = () => {
			game.updateServerWalkRoute(clock());
			return game.isWalking;
		};
		hear({ type: "move", id: OWN, x: 20, y: 20, toX: 30, toY: 20 });
		game.stopWalking();
		game._serverCastRequest = {} as never;
		expect(goOn()).toBe(false);
		hear({ type: "skillFail", skill: 19, reason: 1 });
		expect(goOn()).toBe(true);
		hear({ type: "position", id: OWN, x: 25, y: 20 });
		expect(goOn()).toBe(false);
	});

	// No frame runs between the order to walk and the sitting down, so the drawn figure is still
	// at 20. The server sits it down at the end of the walk, and it has to be put there, at 30.
	it("has arrived when it sits or falls there, though nothing was drawn meanwhile", () => {
		hear({ type: "move", id: OWN, x: 20, y: 20, toX: 30, toY: 20 });
		hear({ type: "action", source: OWN, action: 2 } as NewEvent);
		game.updateServerWalkRoute(clock());
		const { x, z } = game.playerMesh!.position;
		expect(game.serverCell(x, z)).toEqual({ x: 30, y: 20 });
	});

	it("leaves no mark on the ground where the walk is cut short", () => {
		game.clickCursor = standing();
		const isMarked = () => game.clickCursor!.isVisible;
		hear({ type: "move", id: OWN, x: 20, y: 20, toX: 30, toY: 20 });
		expect(isMarked()).toBe(true);
		hear({ type: "position", id: OWN, x: 25, y: 20 });
		expect(isMarked()).toBe(false);
		game.clickCursor = null;
	});

	it("gives up where the server doesn't answer, puts the character elsewhere, or takes it to another map", async () => {
		tap(50, 20);
		// A little over eight seconds without a `move` from the server is enough to drop the
		// route.
		game.updateServerWalkRoute(clock() + 8001);
		expect(game._serverWalkRoute).toBeNull();
		tap(50, 20);
		// The cell 60, 60 isn't on the way to 50, 20, so the rest of the route has lost its sense.
		hear({ type: "position", id: OWN, x: 60, y: 60 });
		expect(game._serverWalkRoute).toBeNull();
		tap(50, 60);
		hear({ type: "move", id: OWN, x: 60, y: 60, toX: 50, toY: 60 });
		expect(game.isWalking).toBe(true);
		hear({ type: "warp", map: "izlude", x: 10, y: 10 }, 2);
		// This `move` belongs to the map just left. Were it followed, the character would set out
		// on izlude and not stand at 10, 10.
		hear({ type: "move", id: OWN, x: 60, y: 60, toX: 50, toY: 60 }, 1);
		await deliver("izlude");
		expect(game).toMatchObject({ isWalking: false, _serverWalkRoute: null, charLastX: 10, charLastY: 10 });
	});

	// The thing lies at 28. Drawn at 26, the character is two cells away and nothing is sent, as
	// the server may have it a step further back; drawn at 27, the command goes out. The counts
	// add up, hence 0 and then 1.
	it("picks a thing up once the server, a step behind what is drawn, has the character in reach", () => {
		hear({ type: "drop", id: 60, itemId: 909, x: 28, y: 20, amount: 1 } as NewEvent);
		game.pickupServerDrop(60);
		hear({ type: "move", id: OWN, x: 20, y: 20, toX: 28, toY: 20 });
		const picked = [26, 27].map((x) => {
			const at = game.serverPoint(x, 20);
			game.playerMesh!.position.set(at.x, 0, at.z);
			game.updatePendingPickup(clock());
			return commands("pickup").length;
		});
		expect(picked).toEqual([0, 1]);
	});

	// The creature stands at 26, and the walk is asked for to 24, two cells short of it. The blow
	// is sent only after the arrival there.
	it("goes up to a creature and strikes once it is in reach", () => {
		hear(creature(50, { x: 26, y: 20 }));
		game.executeAutoAttack();
		expect(moves()).toEqual([24]);
		hear({ type: "move", id: OWN, x: 20, y: 20, toX: 24, toY: 20 });
		const { x, z } = game.serverPoint(24, 20);
		game.playerMesh!.position.set(x, 0, z);
		game.stopWalking();
		game.updateServerApproach(clock() + 2000);
		expect(sent.at(-1)).toEqual({ type: "attack", target: 50, continuous: true });
		// When the target goes, both the wish to attack and the target are cleared, and the server
		// is told to stop, because the attack was a continuous one.
		hear({ type: "vanish", id: 50, reason: 0 });
		expect(game).toMatchObject({ attackIntentTarget: null, targetMonster: null });
		expect(sent.at(-1)).toEqual({ type: "stopAttack" });
	});

	// The answer names 20, 20, the cell on which the character itself stands, and no range. So the
	// walk is aimed at 23, where the creature is drawn, and ends two cells short, at 21.
	it("goes up to a creature where it is seen when a gateway says neither where it is nor how far one reaches", () => {
		hear(creature(50, { x: 23, y: 20 }));
		hear({ type: "weaponRange", range: 9 });
		game.executeAutoAttack();
		hear({ type: "attackRange", target: 50, x: 20, y: 20 });
		expect(moves()).toEqual([21]);
	});

	// The server has the character at 24 while it is still drawn at 20, so the step asked for to
	// 23 gets no answer. On reaching 24 it is next to the creature at 25 and must strike without
	// waiting for that step.
	it("strikes from where it stands when the server, ahead of what is drawn, had no step left to grant", () => {
		tap(24, 20);
		hear({ type: "move", id: OWN, x: 20, y: 20, toX: 24, toY: 20 });
		hear(creature(50, { x: 25, y: 20 }));
		game.executeAutoAttack();
		expect(moves()).toEqual([24, 23]);
		const { x, z } = game.serverPoint(24, 20);
		game.playerMesh!.position.set(x, 0, z);
		game.stopWalking();
		game.updateServerApproach(clock() + 2000);
		expect(sent.at(-1)).toEqual({ type: "attack", target: 50, continuous: true });
	});
});

describe("others in sight", () => {
	const cellOf = (id: number) => {
		const { x, z } = game.serverEntity(id)!.mesh.position;
		return game.serverCell(x, z);
	};

	// The mesh stays hidden while its sprite is awaited. Only the failed load makes it visible, as
	// a plain plane.
	it("are plain planes where their sprite can't be had, and no empty squares while it is awaited", async () => {
		let fail = (_: Error): void => {};
		vi.spyOn(actorRenderer, "prepareActor").mockReturnValue(new Promise((_, failed) => (fail = failed)));
		hear(creature(50, { class: 1013 }));
		const { mesh, type } = game.serverEntity(50)!;
		expect([type, mesh.isVisible]).toEqual([expect.any(String), false]);
		fail(new Error("no such file"));
		await settle();
		expect(mesh.isVisible).toBe(true);
	});

	// At 100 ms a cell, 200 ms take it from 30 to 32, and drawing it anew must not send it back to
	// 30. Another 600 ms would be six cells, but the walk ends at 34, and the next redraw must not
	// start it again.
	it("stay where they have walked to when they are drawn anew", async () => {
		hear(creature(50, { toX: 34, toY: 30 }));
		game.updateMonsters(200, clock());
		expect(cellOf(50)).toEqual({ x: 32, y: 30 });
		hear({ type: "appearance", id: 50, look: 0, value: 9998 });
		expect(cellOf(50)).toEqual({ x: 32, y: 30 });
		for (let frame = 0; frame < 3; frame++) game.updateMonsters(200, clock());
		hear({ type: "appearance", id: 50, look: 0, value: 9997 });
		game.updateMonsters(200, clock());
		expect(cellOf(50)).toEqual({ x: 34, y: 30 });
		expect(game.serverEntity(50)!.serverMove).toBeNull();
	});

	// Ten cells would take a second, and only 16 ms pass. Sitting down or falling ends the walk at
	// its goal all the same.
	it("have arrived when they sit or fall there, though nothing was drawn meanwhile", () => {
		for (const [id, end] of [
			[60, { type: "action", source: 60, action: 2 }],
			[61, { type: "vanish", id: 61, reason: 1 }],
		] as const) {
			hear(creature(id, { kind: 0, toX: 40, toY: 30 }));
			hear(end as NewEvent);
			game.updateMonsters(16, clock());
			expect(cellOf(id)).toEqual({ x: 40, y: 30 });
		}
	});

	// The changed look draws creature 50 anew during the fight. Its fall must still free the
	// target, or the second blow would not go to 51.
	it("are still fought when they have changed into something else", () => {
		hear(creature(50, { x: 21, y: 20 }));
		game.targetMonster = game.serverEntity(50)!;
		game.executeAutoAttack();
		hear({ type: "appearance", id: 50, look: 0, value: 9998 });
		hear({ type: "vanish", id: 50, reason: 1 });
		hear(creature(51, { x: 21, y: 21 }));
		game.executeAutoAttack();
		expect(commands("attack")).toMatchObject([{ target: 50 }, { target: 51 }]);
	});

	// A `vanish` with reason 1 is a fall: the figure stays and can be revived. With reason 0 it
	// goes, and hearing that twice must take away one mesh, not two.
	it("fall, rise and go, and leave nothing", () => {
		hear(creature(60, { kind: 0, class: 1, name: "Budi" }));
		hear({ type: "vanish", id: 60, reason: 1 });
		expect(game.serverEntity(60)).toMatchObject({ peerDead: true });
		hear({ type: "revive", id: 60 });
		expect(game.serverEntity(60)).toMatchObject({ peerDead: false, isDead: false });
		const meshes = game.scene!.meshes.length;
		hear({ type: "vanish", id: 60, reason: 0 });
		hear({ type: "vanish", id: 60, reason: 0 });
		expect([game.monsters, game.serverEntities.size]).toEqual([[], 0]);
		expect(game.scene!.meshes.length).toBe(meshes - 1);
	});

	// Building figure 60 uses up 20 ms of the frame, so 61 is put off and has no entity yet. Its
	// fall has to be kept with what is known of it, so that it is drawn lying down later.
	it("lie there when they fall before they are drawn", () => {
		// Each figure takes its time, and the rest of a crowd waits for the next frames.
		vi.spyOn(otherPlayers, "attach").mockImplementation((actor) => {
			actor.peerBuild = {} as never;
			vi.advanceTimersByTime(20);
		});
		for (const id of [60, 61]) hear(creature(id, { kind: 0, state: 0 }));
		expect(game.serverEntity(61)).toBeUndefined();
		hear({ type: "vanish", id: 61, reason: 1 });
		for (let frame = 0; frame < 2; frame++) game.updateMonsters(16, clock());
		expect(game.serverEntity(61)).toMatchObject({ peerDead: true });
	});

	// The fall lasts 600 ms and the ten frames run for 1000. The end of the old fall must not
	// remove the creature that came back under the same id.
	it("are there again when they come back while they still fall", () => {
		vi.spyOn(actorRenderer, "duration").mockReturnValue(600);
		vi.spyOn(actorRenderer, "update").mockImplementation(() => {});
		hear(creature(50));
		game.serverEntity(50)!.actAsset = {} as never;
		hear({ type: "vanish", id: 50, reason: 1 });
		hear(creature(50));
		for (let frame = 0; frame < 10; frame++) game.updateMonsters(100, clock());
		expect(game.serverEntity(50)).toMatchObject({ isDead: false });
	});

	// The second word on player 60 names a weapon but no shield. What it leaves out must stay as
	// it was, so 2101 is kept beside the new 1102.
	it("keep the shield that came with a weapon", () => {
		hear(creature(60, { kind: 0 }));
		hear({ type: "appearance", id: 60, look: 2, value: 1101, shield: 2101 });
		hear(creature(60, { kind: 0, weapon: 1102 }));
		expect(game.serverEntities.get(60)).toMatchObject({ weapon: 1102, shield: 2101 });
	});
});

it("tells features who comes, is tapped and goes, also when a whole map goes", async () => {
	const told: string[] = [];
	let takesTaps = true;
	game.addFeature({
		unitShown: ({ serverId }) => void told.push(`${serverId} comes`),
		unitGone: ({ serverId }) => void told.push(`${serverId} goes`),
		// `push` returns the new length, which is at least 1 here, so the answer to the tap is
		// simply `takesTaps`.
		unitTapped: ({ serverId }) => Boolean(told.push(`${serverId} is tapped`)) && takesTaps,
		worldShown: () => void told.push("world"),
	});
	hear(creature(50));
	hear(creature(51));
	const [first] = game.monsters;
	game.handleMonsterTap(first!);
	// The tap was taken, so the world's own handling didn't run and no target was chosen. The same
	// tap, declined below, does choose one.
	expect(game.targetMonster).toBeNull();
	takesTaps = false;
	game.handleMonsterTap(first!);
	expect(game.targetMonster).toBe(first);
	hear({ type: "vanish", id: 51, reason: 0 } as never);
	// Creature 51 has left by itself and is not told of again; only 50 goes with the map. `world`
	// follows when izlude stands.
	hear({ type: "warp", map: "izlude", x: 5, y: 5 }, 2);
	await settle();
	await deliver("izlude");
	const taps = ["50 is tapped", "50 is tapped"];
	expect(told).toEqual(["50 comes", "51 comes", ...taps, "51 goes", "50 goes", "world"]);
});

// A catalog says which skills there are, not which have been learned, so even an empty one leaves
// the slots alone. The `skills` list decides: it raises the cost from 8 to 15, and when empty it
// clears the slot.
it("keeps what lies on the fast slots until it knows what has been learned", () => {
	const slots = [{ type: "skill", skillId: "sm_bash" }, ...Array(15).fill(null)];
	game.hotkeySlots = [...slots] as never;
	const catalog = [{ id: "sm_bash", dbId: 5, name: "Bash", type: "Active", sp: 8 }];
	hear({ type: "appearance", id: OWN, look: 0, value: 1, catalog });
	expect(game.hotkeySlots).toEqual(slots);
	hear({ type: "skills", skills: [{ id: 5, level: 3, sp: 15 }] });
	expect(game.skillCatalog[0]).toMatchObject({ level: 3 });
	expect(game.hotkeySlots[0]).toMatchObject({ skillId: "sm_bash", sp: 15 });
	hear({ type: "appearance", id: OWN, look: 0, value: 2, catalog: [] });
	expect(game.hotkeySlots[0]).toMatchObject({ skillId: "sm_bash" });
	hear({ type: "skills", skills: [] });
	expect(game.hotkeySlots[0]).toBeNull();
});

// The character has `char_id` 1, so the whisper for 2 opens no thread and the scroll for 2 makes
// no offer.
it("hears nothing that was meant for another character", () => {
	for (const ownerCharId of [2, 1])
		hear({ type: "whisper", ownerCharId, from: `Kawan${ownerCharId}`, senderId: 9, admin: false, text: "hai" });
	expect(game.privateThreads.map(({ name }) => name)).toEqual(["Kawan1"]);
	const scroll = { skill: 28, level: 5, name: "Heal", target: "Support", range: 9 } as const;
	hear({ type: "itemSkillOffer", ownerCharId: 2, offerId: 9, ...scroll } as never);
	expect(game.serverItemSkillOffer).toBeNull();
});

it("lets a skill rest for as long as it is told, whatever the clock of the gateway that relays it", () => {
	const rests = (): boolean => game.serverSkillCooldowns.get(28)! > performance.now();
	// The `until` lies far beyond the 1500 ms and must be ignored. The skill still rests after
	// 1499 ms and is free at exactly 1500.
	hear({ type: "skillDelay", skill: 28, milliseconds: 1500, until: performance.now() + 9e6 });
	vi.advanceTimersByTime(1499);
	expect(rests()).toBe(true);
	vi.advanceTimersByTime(1);
	expect(rests()).toBe(false);
});

describe("the way out", () => {
	// A second request while the first is open asks nothing. The refusal takes back the mark
	// `_serverLoggingOut`, without which the third request would be swallowed too.
	it("closes nothing before the server agrees, asks once, and plays on after a refusal", () => {
		const window = { isVisible: true } as never;
		game.statusWindow = window;
		game.executeLogout();
		game.executeLogout();
		expect([farewells.length, game.isLoaded, game.statusWindow]).toEqual([1, true, { isVisible: true }]);
		farewells[0]![1]("Tunggu.", 400);
		expect(game).toMatchObject({ isLoaded: true, serverOnline: true, _serverLoggingOut: false });
		game.executeLogout();
		expect(farewells).toHaveLength(2);
		game.statusWindow = null;
	});

	it("forgets the question when the line breaks meanwhile", async () => {
		game.executeLogout();
		game.handleServerDisconnect("Sambungan TCP terputus.");
		// The consent comes after the line has broken and must not disturb anything. After a new
		// `init` the way out can be asked for again, which makes the second farewell.
		farewells[0]![0]();
		expect(game).toMatchObject({ serverOnline: false, _serverLoggingOut: false, isLoaded: false });
		game.init(game.scene!, game.camera!, record as never);
		await settle();
		expect(game).toMatchObject({ serverOnline: true, isLoaded: true });
		game.executeLogout();
		expect(farewells).toHaveLength(2);
	});
});
