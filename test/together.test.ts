// Two players in one world, one over a socket and one through the gateway: what each does, the other sees.

import { afterAll, beforeAll, expect, test } from "vitest";
import { receive } from "../practice/world/bag";
import { hurtPlayer } from "../practice/world/fighting";
import { arrives, type Pair, sitDownTogether, soon } from "./pair";
import { meetsPoring, type Player } from "./player";

const STRAW_HAT = 5011;
const WIZARD_HAT = 5016;

/**
 * Filled once before the first test and shared by all of them. Each test goes on from where the
 * one before left the two, so their order matters.
 */
let pair: Pair;
let seri: Player;
let budi: Player;

beforeAll(async () => {
	pair = await sitDownTogether([{ viewport: { width: 844, height: 390 }, hasTouch: true, isMobile: true }]);
	({ seri, budi } = pair);
});

// If sitting down fails, there is no pair to take leave of, and the first failure stays the one
// that is told.
afterAll(() => pair?.leave());

/** How the other player looks on this one's screen. */
const view = (player: Player, name: string) =>
	player.page.evaluate((wanted) => {
		const game = globalThis.GameplayTest;
		const actor = [...game.serverEntities.values()].find((one) => one.name === wanted);
		const drawn = actor && game.serverEntity(actor.id);
		// Both somebody unknown to this page and somebody known but not drawn give undefined,
		// which is how the tests tell arriving and leaving.
		if (!drawn) return undefined;
		const { x, z } = drawn.mesh.position;
		const { peerSitting: sits, peerDead: lies, peerBubble, serverMove } = drawn;
		// The scene's x and z become the x and y of a cell, so this compares directly with what
		// the world and the player's own page say.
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
/**
 * It only switches, so calls come in pairs: the first seats the player, the second lets them stand
 * again.
 */
const sitsOrStands = (player: Player) => player.page.evaluate(() => globalThis.GameplayTest.toggleSitStand());
/** Gives somebody a thing, which is put on at once. */
async function wears(player: Player, name: "Seri" | "Budi", item: number): Promise<void> {
	receive(pair.practice.world, pair.known(name), { id: item, amount: 1, worn: 0 });
	await player.page.waitForFunction(
		(id) => {
			const game = globalThis.GameplayTest;
			const thing = game.inventory.find(({ itemId }) => itemId === id);
			// The thing may not have reached the page at the first look. Each look, 300 ms apart,
			// asks again until the page itself counts it as worn.
			if (thing) game.equipItem(thing);
			return Object.values(game.equippedItems ?? {}).some((worn) => worn?.itemId === id);
		},
		item,
		{ polling: 300 },
	);
}

/** Without a tap, which a creature that strays by would catch. */
const walk = (player: Player, east: number, north: number) =>
	player.page.evaluate(
		([dx, dz]) => {
			const game = globalThis.GameplayTest;
			const { x, z } = game.playerMesh!.position;
			game.requestServerWalk(x + dx!, z + dz!);
		},
		[east, north],
	);

test("each sees the other arrive, and walk", async () => {
	await Promise.all([seri.tap("enterButton"), budi.tap("enterButton")]);
	await Promise.all([seri, budi].map((player) => arrives(player, "prt_fild08")));
	await soon(async () => expect(await view(budi, "Seri")).toBeDefined());
	await soon(async () => expect(await view(seri, "Budi")).toBeDefined());
	const start = await where(seri);
	// Some cells are over before the next frame of a busy machine, so the page itself takes note of them.
	await budi.page.evaluate((name) => {
		// The mark stays on the page after the walk is over. It has to be set up before the first
		// step, or a short walk could pass unnoticed.
		globalThis.GameplayTest.addFeature({
			unitShown(actor) {
				if (actor.name === name && actor.serverMove) document.body.dataset.sawWalk = name;
			},
		});
	}, "Seri");
	await walk(seri, -1, -8);
	// From cell 100, 80, say, one west and eight north lead to 99, 72.
	const goal = { x: start.x - 1, y: start.y - 8 };
	await soon(async () => expect(await where(seri)).toMatchObject(goal));
	// Standing still at the goal means the walk has ended here too, so the mark can be read next
	// without waiting.
	await soon(async () => expect(await view(budi, "Seri")).toMatchObject({ ...goal, walks: false }));
	expect(await budi.page.evaluate(() => document.body.dataset.sawWalk)).toBe("Seri");
});

test("sitting, speaking and a new hat are seen", async () => {
	await wears(seri, "Seri", STRAW_HAT);
	await soon(async () => expect(await view(budi, "Seri")).toMatchObject({ hat: STRAW_HAT }));
	await wears(budi, "Budi", WIZARD_HAT);
	await sitsOrStands(budi);
	await soon(async () => expect(await view(seri, "Budi")).toMatchObject({ sits: true, hat: WIZARD_HAT }));
	await seri.page.evaluate(() => globalThis.GameplayTest.sendChatMessage("Selamat petang, Budi!"));
	await soon(async () => expect(await view(budi, "Seri")).toMatchObject({ speaks: true }));
	// Both pictures come before he stands up, so that they show him sitting.
	await seri.picture("together");
	await budi.picture("together");
	await sitsOrStands(budi);
	await soon(async () => expect(await view(seri, "Budi")).toMatchObject({ sits: false }));
});

test("a creature is fought before the other's eyes", async () => {
	await meetsPoring(seri, pair.known("Seri"));
	// This is sent to the page as text and can use nothing but its argument. Experience of 0 keeps
	// the fight going; the first gain ends it.
	await seri.fightUntil(({ charBaseExp }) => charBaseExp);
	await budi.picture("fight-together");
});

test("who falls lies there until they rise, and who leaves is gone", async () => {
	// The fight may have led her out of sight.
	const { x, y } = pair.known("Budi");
	// On his very cell she is surely within his sight, and the fall can be watched from there.
	pair.practice.world.send(pair.known("Seri"), { map: "prt_fild08", x, y });
	await soon(async () => expect(await view(budi, "Seri")).toMatchObject({ x, y }));
	await arrives(seri, "prt_fild08");
	hurtPlayer(pair.practice.world, pair.known("Seri"), 9999);
	await soon(async () => expect(await view(budi, "Seri")).toMatchObject({ lies: true }));
	await seri.shows("serverRespawnText");
	await seri.tap("serverRespawn");
	// Somebody who is missing doesn't match either, so she must be seen again, and upright.
	await soon(async () => expect(await view(budi, "Seri")).toMatchObject({ lies: false }));
	await arrives(seri, "prt_fild08");
	await seri.tap("logoutBtn");
	await seri.tap("logoutCONFIRM");
	// The list of characters is back, so her way out is finished on her own page before his is
	// asked.
	await seri.shows("statName", "Seri");
	await soon(async () => expect(await view(budi, "Seri")).toBeUndefined());
	// Errors gather from the first test on, so this last look covers them all.
	expect([seri.errors, budi.errors]).toEqual([[], []]);
});
