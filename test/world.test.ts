// A character's first day: on the meadow, a fight won and one lost, out through the gate of the capital, and back again.

import { afterAll, beforeAll, describe, expect, test, vi } from "vitest";
import { hurtPlayer } from "../practice/world/fighting";
import { meetsPoring, type Player, playedHere, sitDown } from "./player";

// The tests share one player and run in order, each starting where the one before ended: the first
// enters the field where the fight takes place, and the defeat puts the character in the town
// whose street is walked next. One run alone would not find the map it expects.
describe.each(
	playedHere([
		["mouse in a desktop window", { viewport: { width: 1280, height: 800 } }],
		["finger on a phone", { viewport: { width: 844, height: 390 }, hasTouch: true, isMobile: true }],
	]),
)("with a %s", (_name, look) => {
	let player: Player;

	beforeAll(async () => {
		// The phone comes through the gateway.
		player = await sitDown(look, { socket: !look.isMobile });
		await player.comeAs({ name: "Melur", sex: "F", hairStyle: 3, hairColor: 2 });
	});

	// The player is still unset if sitting down failed, and the cleanup has to cope with that.
	afterAll(() => player?.leave());

	/** The character as the server has it. */
	const melur = () => [...player.practice.world.players.values()][0]!;
	// Mesh positions count from the middle of the map and cells from its corner, so half the size
	// is added before rounding down: with a halfW of 200, an x of -43.5 is cell 156. It needs a
	// loaded map, since the mesh and gat are taken as present.
	const where = () =>
		player.page.evaluate(() => {
			const { playerMesh, gat, currentMap: map, isLoaded } = globalThis.GameplayTest;
			const { x, z } = playerMesh!.position;
			return { map, isLoaded, x: Math.floor(x + gat!.halfW), y: Math.floor(z + gat!.halfH) };
		});
	// Both conditions count, as a page that has loaded some other map is loaded too. The name goes
	// in as an argument because the function runs in the page and cannot see the test's variables.
	const arrives = (map: string): Promise<unknown> =>
		player.page.waitForFunction(
			(name) => globalThis.GameplayTest.isLoaded && globalThis.GameplayTest.currentMap === name,
			map,
		);
	const stands = (): Promise<unknown> =>
		player.page.waitForFunction(
			() => !globalThis.GameplayTest.isWalking && !globalThis.GameplayTest._serverWalkRoute,
			undefined,
		);
	// Unrounded world coordinates, which tapWorld takes, unlike the cells from where().
	const standsAt = () =>
		player.page.evaluate(() => {
			const { x, z } = globalThis.GameplayTest.playerMesh!.position;
			return { x, z };
		});
	/** Taps the ground some steps away, and again where a creature was in the way, until the character stands there. */
	const walk = async (east: number, north: number): Promise<void> => {
		// The start is read once, before any tap, so a repeated tap aims at the same cell instead
		// of a further one.
		const { x, z } = await standsAt();
		const start = await where();
		const isThere = async () => {
			const { x, y } = await where();
			return x === start.x + east && y === start.y + north;
		};
		// Gives up silently after five taps, so callers must check the position themselves if it
		// matters.
		for (let taps = 0; taps < 5 && !(await isThere()); taps++) {
			await player.tapWorld({ x: x + east, z: z + north });
			// On a slow machine the tap is felt some frames later, and the way takes longer.
			await vi.waitFor(async () => expect(await isThere()).toBe(true), { timeout: 4000 }).catch(() => undefined);
			await stands();
		}
	};

	test("enters, and walks where one taps", async () => {
		await player.tap("enterButton");
		await arrives("prt_fild08");
		await player.picture("field");
		const start = await where();
		await walk(0, -5);
		const then = await where();
		expect([then.x, then.y]).toEqual([start.x, start.y - 5]);
		expect(await player.read("coordTxt")).toBe(`[ ${then.x}, ${then.y} ]`);
		await vi.waitFor(() => expect(melur()).toMatchObject({ x: then.x, y: then.y }));
	});

	test("opens its windows, which keep taps from the world", async () => {
		await player.tap("hudStBtn");
		expect(await player.read("stNameTxt")).toBe("Melur");
		await player.picture("status");
		const before = await where();
		// Beside the window, where nothing else lies either.
		const { x, z } = await standsAt();
		await player.tapWorld({ x: x + 4, z: z - 3 });
		await player.tap("statusClose");
		expect(await player.read("stNameTxt")).toBeUndefined();
		await player.tap("minimapBox");
		expect(await player.read("youAreHere")).toBe("* YOU ARE HERE");
		await player.picture("world-map");
		await player.tap("worldMapX");
		// Had the tap beside the open window reached the ground, the character would have left
		// this cell.
		expect(await where()).toEqual(before);
	});

	test("slays a creature and is rewarded, then falls and rises where it last saved", async () => {
		await meetsPoring(player, melur());
		const foe = await player.page.evaluate(() => {
			const { x, z } = globalThis.GameplayTest.findNearestMonster(400)!.mesh.position;
			return { x, z };
		});
		await player.tapWorld({ x: foe.x, z: foe.z });
		// Stops at the first damage shown, so that the picture has the fight in it. Experience
		// counts as well, in case the creature is already slain.
		await player.fightUntil(({ damagePopups, charBaseExp }) => damagePopups.length || charBaseExp);
		await player.picture("fight");
		await player.fightUntil(({ charBaseExp }) => charBaseExp);

		// Must be set before the blow. It differs from the field of the fight, so arriving there
		// shows that the saved place was used.
		melur().character.home = { map: "dovezave", x: 156, y: 60 };
		hurtPlayer(player.practice.world, melur(), 9999);
		await player.shows("serverRespawnText");
		await player.picture("defeat");
		await player.tap("serverRespawn");
		await arrives("dovezave");
		await vi.waitFor(async () => expect(await player.read("serverRespawnText")).toBeUndefined());
		expect(await player.page.evaluate(() => globalThis.GameplayTest.isPlayerDead)).toBe(false);
	});

	test("walks down the street of the town, tap by tap, and leaves by its gate", async () => {
		await player.picture("town");
		for (let taps = 0; (await where()).map === "dovezave" && taps < 60; taps++) {
			const next = await player.page.evaluate(() => {
				const { gat, playerMesh, warpMeshes } = globalThis.GameplayTest;
				const gate = warpMeshes.find(({ targetMap }) => targetMap === "prt_fild08");
				if (!gate) return undefined;
				const { x, z } = playerMesh!.position;
				const way = gat!.findPath(x, z, gate.pos.x, gate.pos.z)!;
				// At most the eighth step of the way: 20 steps give index 7, 3 give index 2. An
				// empty way gives undefined, which ends the loop.
				return way[Math.min(way.length, 8) - 1];
			});
			// Without a gate to the field there is nothing left to tap, and the wait after the
			// loop decides whether the character got through.
			if (!next) break;
			await player.tapWorld({ x: next.x, z: next.z });
			await stands();
		}
		await arrives("prt_fild08");
	});

	test("logs out, and comes back to where it was", async () => {
		// Steps off the cell where the gate led, so that coming back there would not pass for
		// coming back to the last position.
		await walk(2, 0);
		const last = await where();
		const exp = await player.page.evaluate(() => globalThis.GameplayTest.charBaseExp);
		await player.tap("logoutBtn");
		await player.tap("logoutCONFIRM");
		await vi.waitFor(async () => expect(await player.read("statName")).toContain("Melur"));
		await player.tap("enterButton");
		await arrives("prt_fild08");
		expect(await where()).toEqual(last);
		expect(await player.page.evaluate(() => globalThis.GameplayTest.charBaseExp)).toBe(exp);
		expect(player.errors).toEqual([]);
	});
});
