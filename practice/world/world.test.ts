/*
 * Plays the practice server from the outside: trial players join a server started on a temporary
 * folder, send commands with `does` and wait with `sees` for the events that answer them. `folder`
 * and `practice` are shared, so a test can close the server and call `open` again on the same
 * people. Answers come asynchronously, so a step that builds on an earlier one first awaits its
 * event. Now and then a test reads or changes `practice.world` directly.
 */
import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { type Practice, startPractice } from "../start";
import { TrialPlayer } from "../trial-player.fixture";
import { type Description, openField } from "./place";

/**
 * Distances matter here. Newcomers arrive at (30, 30), the Poring stands four cells off at (30,
 * 26), too far for a blow with range 1, and the warp at (36, 30) lies off the paths walked in the
 * other tests.
 */
const MAPS: Record<string, Description> = {
	prt_fild08: {
		name: "Padang",
		width: 60,
		height: 60,
		arrival: [30, 30],
		warps: [{ x: 36, y: 30, spanX: 0, spanY: 0, targetMap: "dovezave", targetX: 10, targetY: 10 }],
		herds: [{ creature: "Poring", count: 1, at: [30, 26], stray: 0 }],
		people: [
			{ name: "Kafra Seri", role: "storage", at: [27, 30] },
			{ name: "Pak Rahman", role: "shop", at: [27, 28] },
		],
	},
	dovezave: { name: "Kota", width: 40, height: 40, arrival: [10, 10], warps: [], herds: [], people: [] },
};

let folder: string;
let practice: Practice;

const open = async (): Promise<void> => {
	// The file name is fixed within `folder`, so a second call in the same test finds the people
	// the first server kept.
	practice = await startPractice(join(folder, "people.json"), {
		maps: MAPS,
		ground: (_, { width, height }) => openField(width, height),
		chance: () => 0.5,
	});
};
beforeEach(async () => {
	folder = mkdtempSync(join(tmpdir(), "practice-"));
	await open();
});
afterEach(async () => {
	await practice.close();
	rmSync(folder, { recursive: true });
});

/** Walks there, and has arrived. */
async function walk(player: TrialPlayer, x: number, y: number): Promise<void> {
	player.does({ type: "move", x, y });
	await player.sees("move");
	// The move event only says that the walk has begun, so the position in the world is polled
	// until it matches.
	await vi.waitFor(() => expect(practice.world.players.get(player.id)).toMatchObject({ x, y }));
}
const personNamed = (player: TrialPlayer, name: string) => player.sees("entity", (event) => event.name === name);

test("players see each other come, walk, talk, sit and go", async () => {
	const ali = await TrialPlayer.join(practice, "ali_");
	const siti = await TrialPlayer.join(practice, "siti");
	expect(await ali.sees("entity", ({ id }) => id === siti.id)).toMatchObject({ kind: 0, name: "siti_1", x: 31, y: 30 });
	await siti.sees("entity", ({ id }) => id === ali.id);

	siti.does({ type: "move", x: 30, y: 34 });
	// The walker gets a move with start and goal; the onlooker hears of the same walk as an entity
	// event with the new goal.
	expect(await siti.sees("move")).toMatchObject({ x: 31, y: 30, toX: 30, toY: 34 });
	expect(await ali.sees("entity", ({ id }) => id === siti.id)).toMatchObject({ toX: 30, toY: 34 });

	siti.does({ type: "chat", text: "Selamat petang!" });
	expect(await ali.sees("chat")).toMatchObject({ source: siti.id, system: false, text: "siti_1 : Selamat petang!" });
	expect(await siti.sees("chat")).toMatchObject({ source: siti.id, system: false });

	ali.does({ type: "sit", sit: true });
	expect(await siti.sees("action")).toMatchObject({ source: ali.id, action: 2 });

	// The connection is cut without a farewell. Others then get a vanish with reason 0, where
	// falling in a fight gives reason 1.
	siti.socket.destroy();
	expect(await ali.sees("vanish")).toMatchObject({ id: siti.id, reason: 0 });
});

test("a creature is fought, falls, leaves something behind, and the character grows", async () => {
	const ali = await TrialPlayer.join(practice, "ali_");
	const poring = await ali.sees("entity", ({ kind }) => kind === 5);
	ali.does({ type: "attack", target: poring.id });
	// From (30, 30) the Poring is four cells away, so the server answers with the range that is
	// needed instead of a blow. At (30, 27) the distance is one, and the same command strikes.
	expect(await ali.sees("attackRange")).toMatchObject({ target: poring.id, range: 1 });
	await walk(ali, 30, 27);
	ali.does({ type: "attack", target: poring.id });
	const blow = await ali.sees("action", ({ source }) => source === ali.id);
	expect(blow).toMatchObject({ target: poring.id });
	expect(blow.damage).toBeGreaterThan(0);
	expect(await ali.sees("action", ({ source }) => source === poring.id)).toMatchObject({ target: ali.id });
	await ali.sees("vanish", ({ id, reason }) => id === poring.id && reason === 1);
	expect((await ali.sees("stat", ({ stat, value }) => stat === 1 && value > 0)).value).toBeGreaterThan(0);
	const drop = await ali.sees("drop", ({ itemId }) => itemId === 704);
	ali.does({ type: "pickup", target: drop.id });
	await ali.sees("dropGone", ({ id }) => id === drop.id);
	const { items } = await ali.sees("inventory", (event) => event.items.some(({ itemId }) => itemId === 704));
	expect(items.find(({ itemId }) => itemId === 704)).toMatchObject({ amount: 1, equipment: false });
});

test("goods are bought, sold, stored and found again after a restart", async () => {
	const ali = await TrialPlayer.join(practice, "ali_");
	const merchant = await personNamed(ali, "Pak Rahman");
	// Opens the merchant's list: choice 0 for what can be bought, 1 for what can be sold.
	// `npcClose` goes out between the question and the choice, and must neither spoil the choice
	// nor bring a `dialogControl`.
	const trade = async (choice: number) => {
		ali.does({ type: "npc", target: merchant.id });
		await ali.sees("shopChoice");
		ali.does({ type: "npcClose", target: merchant.id });
		ali.does({ type: "shopChoice", target: merchant.id, choice });
		return ali.sees("shop");
	};
	expect((await trade(0)).items).toContainEqual({ itemId: 501, price: 50, typeId: 0 });
	// The talk never began, so nobody ends it.
	expect(ali.events.map(({ type }) => type)).not.toContain("dialogControl");
	ali.does({ type: "buy", itemId: 501, amount: 4 });
	expect(await ali.sees("shopResult")).toMatchObject({ mode: "buy", result: 0 });
	await trade(0);
	ali.does({ type: "buy", itemId: 501, amount: 400 });
	// Four hundred would cost 400 * 50 = 20000. The selling list below still shows 24 potions, so
	// nothing was handed over.
	expect(await ali.sees("shopResult")).toMatchObject({ result: 1 });
	const potions = (await trade(1)).items.find(({ itemId }) => itemId === 501)!;
	// The 24 are 20 from the start and the 4 just bought. One is used, two are sold and 20 stored,
	// which leaves 24 - 1 - 2 - 20 = 1 in the bag.
	expect(potions).toMatchObject({ amount: 24, price: 25 });
	ali.does({ type: "use", index: potions.index! });
	await ali.sees("inventory", ({ items }) => items.some(({ amount }) => amount === 23));
	ali.does({ type: "sell", index: potions.index!, amount: 2 });
	expect(await ali.sees("shopResult")).toMatchObject({ mode: "sell", result: 0 });
	// Four potions cost 200 and two bring in 2 * 25 = 50, so 350 is left of a starting 500.
	expect((await ali.sees("stat", ({ stat, value }) => stat === 20 && value === 350)).value).toBe(350);

	const kafra = await personNamed(ali, "Kafra Seri");
	ali.does({ type: "npc", target: kafra.id });
	await ali.sees("dialog", ({ menu }) => menu);
	ali.does({ type: "npcMenu", target: kafra.id, choice: 1 });
	await ali.sees("storage");
	ali.does({ type: "storagePut", index: potions.index!, amount: 20 });
	await ali.sees("storage", ({ items }) => items.some(({ itemId, amount }) => itemId === 501 && amount === 20));
	ali.does({ type: "storageClose" });
	await ali.sees("storageClose");

	// From here on `ali` belongs to the closed server. `again` is the same character on a new one,
	// which can know the goods only from the file.
	await practice.close();
	await open();
	const again = await TrialPlayer.join(practice, "ali_");
	const { items } = await again.sees("inventory", (event) => event.items.length > 2);
	expect(items.find(({ itemId }) => itemId === 501)).toMatchObject({ amount: 1 });
	const { id } = await personNamed(again, "Kafra Seri");
	again.does({ type: "npc", target: id });
	await again.sees("dialog", ({ menu }) => menu);
	again.does({ type: "npcMenu", target: id, choice: 1 });
	await again.sees("storage", ({ count }) => count === 1);
	again.does({ type: "storageGet", index: 1, amount: 20 });
	await again.sees("inventory", (event) => event.items.some(({ amount }) => amount === 21));
});

test("a way leads to the next map, and the old one is left behind", async () => {
	const ali = await TrialPlayer.join(practice, "ali_");
	const siti = await TrialPlayer.join(practice, "siti");
	await ali.sees("entity", ({ id }) => id === siti.id);
	siti.does({ type: "move", x: 36, y: 30 });
	// The generation rises with the change of map and marks later events, so the waits below can't
	// be met by something from the old map.
	expect(await siti.sees("warp")).toMatchObject({ map: "dovezave", x: 10, y: 10, generation: 2 });
	await ali.sees("vanish", ({ id }) => id === siti.id);
	siti.does({ type: "ready" });
	await siti.sees("skills", ({ generation }) => generation === 2);
	siti.does({ type: "move", x: 12, y: 10 });
	expect(await siti.sees("move", ({ generation }) => generation === 2)).toMatchObject({ toX: 12, toY: 10 });
});

test("who is beaten falls where others see it, and wakes up at home", async () => {
	const ali = await TrialPlayer.join(practice, "ali_");
	const siti = await TrialPlayer.join(practice, "siti");
	const poring = await ali.sees("entity", ({ kind }) => kind === 5);
	await walk(ali, 30, 27);
	const { character } = practice.world.players.get(ali.id)!;
	// With one HP left, the first blow that hurts brings the character down; the attack makes the
	// Poring fight back.
	character.hp = 1;
	ali.does({ type: "attack", target: poring.id });
	for (const witness of [ali, siti]) await witness.sees("vanish", ({ id, reason }) => id === ali.id && reason === 1);
	ali.does({ type: "move", x: 30, y: 30 });
	ali.does({ type: "respawn" });
	expect(await ali.sees("warp")).toMatchObject({ map: character.home.map });
	ali.does({ type: "ready" });
	await ali.sees("entity", ({ id, state }) => id === ali.id && state === 0);
	expect(character.hp).toBeGreaterThan(1);
});
