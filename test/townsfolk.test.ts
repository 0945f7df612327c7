// An afternoon among people, by mouse or with a thumb on a phone held upright: two quests, a bargain, the storage, a card.

import { afterAll, beforeAll, expect, test, vi } from "vitest";
import type { Character } from "../practice/people";
import { goodsNamed } from "../practice/rules/items";
import { Creature, type Player as Resident } from "../practice/world/units";
import { type Player, sitDown } from "./player";

const onPhone = process.env.PLAYED_ON === "mobile";
let player: Player;
beforeAll(async () => {
	player = onPhone
		? await sitDown({ viewport: { width: 390, height: 844 }, hasTouch: true, isMobile: true })
		: await sitDown({ viewport: { width: 1280, height: 800 } }, { socket: true });
	await player.comeAs({ name: "Melur", sex: "F", hairStyle: 3, hairColor: 2 });
	await player.tap("enterButton");
	await arrives("prt_fild08");
});
afterAll(() => player?.leave());

const resident = (): Resident => [...player.practice.world.players.values()][0]!;
const me = (): Character => resident().character;
const owns = (name: string): number => {
	const items = [...me().bag, ...resident().account.storage].filter((item) => item?.id === goodsNamed(name).id);
	return items.reduce((sum, item) => sum + item!.amount, 0);
};
const PATIENCE = 120_000;
const soon = (check: () => unknown) => vi.waitFor(check, { timeout: PATIENCE, interval: 200 });

async function arrives(map: string): Promise<void> {
	const loaded = (name: string) => {
		const { isLoaded, currentMap, serverOnline } = globalThis.GameplayTest;
		return isLoaded && serverOnline && currentMap === name;
	};
	await player.page.waitForFunction(loaded, map);
	await soon(() => expect(resident().present).toBe(true));
}

/** In seven-league boots: the streets are walked elsewhere. */
async function goTo(map: string, x: number, y: number): Promise<void> {
	player.practice.world.send(resident(), { map, x, y });
	await arrives(map);
	// On the map where one already was, nothing else tells that the journey is over.
	await soon(async () => expect(await stands()).toEqual([resident().x, resident().y]));
}
const stands = () =>
	player.page.evaluate(() => {
		const game = globalThis.GameplayTest;
		const { x, z } = game.playerMesh!.position;
		const cell = game.serverCell(x, z);
		return [cell.x, cell.y];
	});

/** The middle of the body of whoever bears the name, once they can be spoken to. */
async function middleOf(name: string): Promise<{ x: number; y: number; z: number }> {
	// Right after an answer, taps on the world may still be meant for the panel that was there.
	await player.page.waitForFunction((wanted) => {
		const game = globalThis.GameplayTest;
		return !game.isAnyModalOpen() && game.monsters.some((one) => one.name === wanted && one.mesh.isEnabled());
	}, name);
	return player.page.evaluate((wanted) => {
		const { mesh } = globalThis.GameplayTest.monsters.find((one) => one.name === wanted)!;
		// Until it has been painted once, its box lies in the middle of the map.
		mesh.computeWorldMatrix(true);
		const { x, y, z } = mesh.getBoundingInfo().boundingBox.centerWorld;
		return { x, y, z };
	}, name);
}
/** The thumb stays where it tapped until the answer has come up under it, or the mouse clicks. */
async function talkTo(name: string): Promise<void> {
	const screen = onPhone && (await player.page.context().newCDPSession(player.page));
	// Somebody may walk by, or something lie there, and catch the tap.
	for (let tries = 3; tries; tries--) {
		const at = await player.seenAt(await middleOf(name));
		if (screen) await screen.send("Input.dispatchTouchEvent", { type: "touchStart", touchPoints: [at] });
		else await player.page.mouse.click(at.x, at.y);
		const answers = player.page.waitForFunction(() => globalThis.GameplayTest.isAnyModalOpen(), undefined, {
			timeout: 10_000,
		});
		const answered = await answers.catch(() => undefined);
		if (screen) await screen.send("Input.dispatchTouchEvent", { type: "touchEnd", touchPoints: [] });
		if (answered) {
			// A press so soon and so near would count as the second tap on the person.
			await player.page.waitForFunction(() => performance.now() - globalThis.GameplayTest.worldTap!.time > 350);
			return;
		}
	}
	throw new Error(`${name} doesn't answer.`);
}

async function tap(control: string): Promise<void> {
	await player.shows(control);
	await player.tap(control);
}
const pause = () => new Promise((done) => setTimeout(done, 50));

/** Reads page after page until something is asked, or everything has been said. */
async function readOn(): Promise<void> {
	for (const until = performance.now() + PATIENCE; performance.now() < until; ) {
		const mode = await player.page.evaluate(() => globalThis.GameplayTest.serverDialogState?.mode);
		if (mode === "menu" || mode === "close") return;
		if (mode === "next") await tap("serverDialogNext");
		await pause();
	}
	throw new Error("Nothing is asked, and nothing ends.");
}
/** Takes the answer that begins like this, on whichever page of the menu it stands. */
async function choose(text: string): Promise<void> {
	for (const until = performance.now() + PATIENCE; performance.now() < until; ) {
		const more = await player.read("serverDialogMore");
		const name = await player.page.evaluate((wanted) => {
			const { serverDialog, serverDialogState } = globalThis.GameplayTest;
			if (!serverDialog?.isVisible || serverDialogState?.mode !== "menu") return undefined;
			const labels = serverDialog.getDescendants(false, ({ name }) => /^serverDialogChoice\d+Text$/.test(name ?? ""));
			return labels.find((label) => (label as unknown as { text: string }).text.startsWith(wanted))?.name;
		}, text);
		if (name) return tap(name);
		if (more) {
			await tap("serverDialogMore");
			await soon(async () => expect(await player.read("serverDialogMore")).not.toBe(more));
		}
		await pause();
	}
	throw new Error(`No answer begins with "${text}".`);
}

async function finish(): Promise<void> {
	await readOn();
	await tap("serverDialogClose");
}
async function answer(amount: number): Promise<void> {
	await player.page.waitForSelector("dialog[open] input");
	await player.page.fill("dialog[open] input", String(amount));
	await player.page.keyboard.press("Enter");
}

test("walks from Old Hob to the gate, and gets the corporal's socks back", async () => {
	await talkTo("Old Hob");
	await player.shows("serverDialogText", "[Old Hob]");
	await player.picture("talk");
	await readOn();
	await player.picture("answers");
	await choose("Saya jalan dulu.");
	await finish();

	await goTo("dovezave", 155, 38);
	await talkTo("Corporal Brand");
	await finish();
	await soon(() => expect(owns("Red Apple")).toBe(3));

	await talkTo("Corporal Brand");
	await choose("Laundry Day");
	await readOn();
	await choose("Demi stoking!");
	await finish();
	// Two of five are enough to see how they come back.
	for (const socks of [1, 5]) {
		me().quests!.doing[0]!.done = [socks - 1];
		// One that is easily burst has followed the smell into town.
		const { place, x, y } = resident();
		player.practice.world.spawn(place, { creature: "Poring", count: 1, at: [x + 1, y], stray: 0 });
		for (const unit of place.units.values()) if (unit instanceof Creature) unit.hp = Math.min(unit.hp, 1);
		await soon(async () => {
			await player.page.evaluate(() => globalThis.GameplayTest.executeAutoAttack());
			expect(me().quests!.doing[0]!.done).toEqual([socks]);
		});
	}
	// The fight may have led away, until the chat lies over the corporal.
	await goTo("dovezave", 155, 38);
	await talkTo("Corporal Brand");
	await finish();
	await soon(() => expect(owns("Novice Guard")).toBe(1));
	expect(me().quests!.done).toEqual([101, 102]);
});

test("buys, sells, stores and fetches", async () => {
	await goTo("dovezave", 157, 190);
	const deal = async (choice: string, row: string, amount: number) => {
		await talkTo("Jory Pell");
		await tap(choice);
		await player.shows(row);
		await player.picture(choice === "shopChoice0" ? "buying" : "selling");
		await tap(row);
		await answer(amount);
		await soon(async () => expect(await player.read("serverCommerceClose")).toBeUndefined());
	};
	const { zeny } = me();
	await deal("shopChoice0", "commerceLeft0Name", 4);
	expect([me().zeny, owns("Red Potion")]).toEqual([zeny - 200, 24]);
	await deal("shopChoice1", "commerceLeft0Name", 1);
	expect(me().zeny).toBeGreaterThan(zeny - 200);

	await talkTo("Kafra Wren");
	await choose("Buka simpanan");
	await player.shows("commerceLeft0Name");
	const potions = await player.page.evaluate(() =>
		globalThis.GameplayTest.serverInventoryItems.findIndex(({ itemId }) => itemId === 501),
	);
	await tap(`commerceLeft${potions}Name`);
	await answer(10);
	await player.shows("commerceRight0Note", "10 unit");
	await player.picture("storage");
	await tap("commerceRight0Name");
	await answer(3);
	await player.shows("commerceRight0Note", "7 unit");
	await tap("serverCommerceClose");
	expect(resident().account.storage[0]).toMatchObject({ id: 501, amount: 7 });
});

test("puts a card into the knife", async () => {
	await talkTo("Beta Helper");
	await choose("Ambil kad");
	await player.shows("serverDialogChoice1", "Kad senjata");
	await player.picture("shelves");
	await choose("Kad senjata");
	await player.shows("serverDialogChoice1", "Fabre Card");
	await choose("Fabre Card");
	await player.shows("serverDialogContext", "Fabre Card masuk beg.");
	await tap("serverDialogClose");
	await player.page.evaluate(() => globalThis.GameplayTest.unequipItem("weapon"));
	await soon(() => expect(me().bag[0]).toMatchObject({ id: 1201, worn: 0 }));
	await player.page.waitForFunction(() =>
		globalThis.GameplayTest.serverInventoryItems.some(({ itemId, wear }) => itemId === 1201 && !wear),
	);
	await player.page.evaluate(() => globalThis.GameplayTest.useItem({ itemId: 4005 }));
	await player.shows("cardRow0Text", "Knife [0/3]");
	await tap("cardRow0");
	await player.picture("card");
	await tap("cardConfirm");
	await soon(() => expect(me().bag[0]!.cards).toEqual([4005, 0, 0, 0]));
	expect(player.errors).toEqual([]);
});
