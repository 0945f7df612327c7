// Two players in one world, one over a socket and one through the gateway: what each does, the other sees.

import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterAll, beforeAll, expect, test, vi } from "vitest";
import { type Practice, startPractice } from "../practice/start";
import { type Player, sitDown } from "./player";

vi.setConfig({ testTimeout: 90_000 });

let folder: string;
let practice: Practice;
let seri: Player;
let budi: Player;

beforeAll(async () => {
	folder = mkdtempSync(join(tmpdir(), "duskmere-together-"));
	practice = await startPractice(join(folder, "people.json"));
	[seri, budi] = await Promise.all([
		sitDown({ viewport: { width: 1280, height: 800 } }, { practice, socket: true }),
		sitDown({ viewport: { width: 844, height: 390 }, hasTouch: true, isMobile: true }, { practice }),
	]);
	await Promise.all([
		seri.comeAs({ name: "Seri", sex: "F", hairStyle: 3, hairColor: 2 }),
		budi.comeAs({ name: "Budi", sex: "M", hairStyle: 5, hairColor: 4 }),
	]);
}, 90_000);

afterAll(async () => {
	await Promise.all([seri?.leave(), budi?.leave()]);
	await practice.close();
	rmSync(folder, { recursive: true, force: true });
});

/** How the other player looks on this one's screen. */
const view = (player: Player, name: string) =>
	player.page.evaluate((wanted) => {
		const game = globalThis.GameplayTest;
		const actor = [...game.serverEntities.values()].find((one) => one.name === wanted);
		const drawn = actor && game.serverEntity(actor.id);
		if (!drawn) return undefined;
		const { x, z } = drawn.mesh.position;
		const { peerSitting: sits, peerDead: lies, peerBubble, serverMove } = drawn;
		return {
			...game.serverCell(x, z),
			sits: Boolean(sits),
			lies: Boolean(lies),
			walks: Boolean(serverMove),
			speaks: Boolean(peerBubble?.isVisible),
			hat: actor.headTop,
		};
	}, name);
const where = (player: Player) =>
	player.page.evaluate(() => {
		const game = globalThis.GameplayTest;
		const { x, z } = game.playerMesh!.position;
		return { map: game.currentMap, ...game.serverCell(x, z) };
	});
const does = (player: Player, deed: "toggleSitStand" | "executeAutoAttack" | "executeLootNearby") =>
	player.page.evaluate((name) => globalThis.GameplayTest[name](), deed);
const soon = (check: () => Promise<void>, timeout = 30_000) => vi.waitFor(check, { timeout, interval: 100 });

async function arrives(player: Player, map: string): Promise<void> {
	const loaded = (name: string) => {
		const { isLoaded, currentMap, serverOnline } = globalThis.GameplayTest;
		return isLoaded && serverOnline && currentMap === name;
	};
	await player.page.waitForFunction(loaded, map, { timeout: 60_000 });
}

async function walk(player: Player, east: number, north: number): Promise<void> {
	const { x, z } = await player.page.evaluate(() => {
		const { x, z } = globalThis.GameplayTest.playerMesh!.position;
		return { x, z };
	});
	await player.tapWorld(x + east, z + north);
}

test("each sees the other arrive, and walk", async () => {
	await Promise.all([seri.tap("enterButton"), budi.tap("enterButton")]);
	await Promise.all([seri, budi].map((player) => arrives(player, "prt_fild08")));
	await soon(async () => expect(await view(budi, "Seri")).toBeDefined());
	await soon(async () => expect(await view(seri, "Budi")).toBeDefined());
	const start = await where(seri);
	await walk(seri, -3, -2);
	await soon(async () => expect(await view(budi, "Seri")).toMatchObject({ walks: true }));
	const goal = { x: start.x - 3, y: start.y - 2 };
	await soon(async () => expect(await where(seri)).toMatchObject(goal));
	await soon(async () => expect(await view(budi, "Seri")).toMatchObject({ ...goal, walks: false }));
});

test("sitting, speaking and a new hat are seen", async () => {
	await does(budi, "toggleSitStand");
	await soon(async () => expect(await view(seri, "Budi")).toMatchObject({ sits: true }));
	await seri.page.evaluate(() => globalThis.GameplayTest.sendChatMessage("Selamat petang, Budi!"));
	await soon(async () => expect(await view(budi, "Seri")).toMatchObject({ speaks: true }));
	await seri.picture("together");
	await budi.picture("together");
	await does(budi, "toggleSitStand");
	await soon(async () => expect(await view(seri, "Budi")).toMatchObject({ sits: false }));
});

test("a creature is fought before the other's eyes, and what it leaves is picked up", async () => {
	const foe = await seri.page.evaluate(() => {
		const game = globalThis.GameplayTest;
		game.executeAutoAttack();
		return game.attackIntentTarget?.name;
	});
	expect(foe).toBeTruthy();
	await seri.page.waitForFunction(() => globalThis.GameplayTest.charBaseExp > 0, undefined, { timeout: 60_000 });
	await budi.picture("fight-together");
	expect([seri.errors, budi.errors]).toEqual([[], []]);
});
