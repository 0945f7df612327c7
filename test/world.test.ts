// A character's first day: on the meadow, a fight won and one lost, out through the gate of the capital, and back again.

import { afterAll, beforeAll, describe, expect, test, vi } from "vitest";
import { type Player, playedHere, sitDown } from "./player";

vi.setConfig({ testTimeout: 90_000 });

describe.each(
	playedHere([
		["mouse in a desktop window", { viewport: { width: 1280, height: 800 } }],
		["finger on a phone", { viewport: { width: 844, height: 390 }, hasTouch: true, isMobile: true }],
	]),
)("with a %s", (_name, look) => {
	let player: Player;

	beforeAll(async () => {
		player = await sitDown(look);
		const account = { username: "Melur", password: "Senja2027" };
		await player.ask("/api/register", { ...account, email: "melur@contoh.my" });
		const { session } = await player.ask("/api/login", account);
		const stats = { str: 5, agi: 5, vit: 5, int: 5, dex: 5, luk: 5 };
		const made = await player.ask(
			"/api/create_char",
			{ slot: 0, name: "Melur", sex: "F", hairStyle: 3, hairColor: 2, stats },
			String(session),
		);
		expect(made).toMatchObject({ success: true });
		await player.ask("/api/game/close", {}, String(session));
		await vi.waitFor(async () => expect(await player.read("loginStatus")).toBeTruthy(), { timeout: 20_000 });
		await player.write("userField", account.username);
		await player.write("passField", account.password);
		await player.tap("connectButton");
		await vi.waitFor(async () => expect(await player.read("statName")).toContain("Melur"), { timeout: 20_000 });
	}, 90_000);

	afterAll(() => player?.leave());

	const where = () =>
		player.page.evaluate(() => {
			const { playerMesh, gat, currentMap: map, isLoaded } = globalThis.GameplayTest;
			const { x, z } = playerMesh!.position;
			return { map, isLoaded, x: Math.floor(x + gat!.halfW), y: Math.floor(z + gat!.halfH) };
		});
	const arrives = (map: string): Promise<unknown> =>
		player.page.waitForFunction(
			(name) => globalThis.GameplayTest.isLoaded && globalThis.GameplayTest.currentMap === name,
			map,
			{ timeout: 60_000 },
		);
	/** Taps the ground some steps away and waits for the end of the walk. */
	const walk = async (east: number, north: number): Promise<void> => {
		const { x, z } = await player.page.evaluate(() => {
			const { x, z } = globalThis.GameplayTest.playerMesh!.position;
			return { x, z };
		});
		await player.tapWorld(x + east, z + north);
		await player.page.waitForFunction(() => !globalThis.GameplayTest.isWalking, undefined, { timeout: 30_000 });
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
	});

	test("opens its windows, which keep taps from the world", async () => {
		await player.tap("hudStBtn");
		expect(await player.read("stNameTxt")).toBe("Melur");
		await player.picture("status");
		const before = await where();
		await player.tapWorld(0, 0);
		await player.tap("statusClose");
		expect(await player.read("stNameTxt")).toBeUndefined();
		await player.tap("minimapBox");
		expect(await player.read("youAreHere")).toBe("* YOU ARE HERE");
		await player.picture("world-map");
		await player.tap("worldMapX");
		expect(await where()).toEqual(before);
	});

	test("slays a creature and is rewarded, then meets a stronger one and rises in the capital", async () => {
		const foe = await player.page.evaluate(() => {
			const game = globalThis.GameplayTest;
			const monster = game.findNearestMonster(400)!;
			// On a busy machine it would wander off between two frames.
			Object.assign(monster, { isMoving: false, wanderTimer: Number.POSITIVE_INFINITY });
			game.positionPlayerAtCell(
				monster.mesh.position.x + game.gat!.halfW,
				monster.mesh.position.z + game.gat!.halfH - 3,
			);
			const { x, z } = monster.mesh.position;
			return { x, z };
		});
		await player.tapWorld(foe.x, foe.z);
		await player.page.waitForFunction(() => globalThis.GameplayTest.targetMonster);
		await player.page.evaluate(() => globalThis.GameplayTest.executeAutoAttack());
		await player.page.waitForFunction(() => globalThis.GameplayTest.damagePopups.length, undefined, {
			timeout: 60_000,
		});
		await player.picture("fight");
		await player.page.waitForFunction(() => globalThis.GameplayTest.charBaseExp > 0, undefined, { timeout: 60_000 });

		await player.page.evaluate(() => {
			const game = globalThis.GameplayTest;
			game.charHp = 1;
			game.executeMonsterAttackPlayer(game.findNearestMonster(400)!);
		});
		expect(await player.page.evaluate(() => globalThis.GameplayTest.isPlayerDead)).toBe(true);
		await arrives("dovezave");
		expect(await player.page.evaluate(() => globalThis.GameplayTest.isPlayerDead)).toBe(false);
	});

	test("walks down the street of the town, tap by tap, and leaves by its gate", async () => {
		await player.picture("town");
		// Down the second half of the street, in seven-league boots: it is as long as a song.
		await player.page.evaluate(() => {
			globalThis.GameplayTest.positionPlayerAtCell(156, 100);
			globalThis.GameplayTest.moveSpeed = 1;
		});
		for (let taps = 0; (await where()).map === "dovezave" && taps < 60; taps++) {
			const next = await player.page.evaluate(() => {
				const { gat, playerMesh, warpMeshes } = globalThis.GameplayTest;
				const gate = warpMeshes.find(({ targetMap }) => targetMap === "prt_fild08");
				if (!gate) return undefined;
				const { x, z } = playerMesh!.position;
				const way = gat!.findPath(x, z, gate.pos.x, gate.pos.z)!;
				return way[Math.min(way.length, 8) - 1];
			});
			if (!next) break;
			await player.tapWorld(next.x, next.z);
			await player.page.waitForFunction(() => !globalThis.GameplayTest.isWalking, undefined, { timeout: 30_000 });
		}
		await arrives("prt_fild08");
		await player.page.evaluate(() => {
			globalThis.GameplayTest.moveSpeed = 0.18;
		});
	});

	test("logs out, and comes back to where it was", async () => {
		await walk(2, 0);
		const last = await where();
		const exp = await player.page.evaluate(() => globalThis.GameplayTest.charBaseExp);
		await player.tap("logoutBtn");
		await player.tap("logoutCONFIRM");
		await vi.waitFor(async () => expect(await player.read("statName")).toContain("Melur"), { timeout: 20_000 });
		await player.tap("enterButton");
		await arrives("prt_fild08");
		expect(await where()).toEqual(last);
		expect(await player.page.evaluate(() => globalThis.GameplayTest.charBaseExp)).toBe(exp);
		expect(player.errors).toEqual([]);
	});
});
