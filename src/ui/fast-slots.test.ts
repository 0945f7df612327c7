/*
 * Checks which slot a dropped thing finds, what the slots accept and what a tap on one brings
 * about. The first two tables call `slotAt` with bare numbers, for a wide screen and for a phone
 * held upright. The other tests run in a quiet world made anew for each, where saving, drawing,
 * using and equipping are replaced by mocks. The last test builds its own world, because it needs
 * the real actions beside the slots.
 */
import { beforeEach, expect, it, vi } from "vitest";
import type { Gameplay } from "../game/gameplay";
import { quietWorld, standing } from "../game/quiet-world.fixture";
import { installActions } from "./actions";
import { installFastSlots, slotAt } from "./fast-slots";

// On 1920 by 1080 the right block begins at 1920 - 25 - 366 = 1529 and the ninth slot at 25, so 11
// is just within the 14 allowed. At 1529 + 87 the margins of the first two slots overlap, and the
// lower number wins.
it.each([
	["fourteen beside the ninth slot", 11, 580, 8],
	["fifteen beside it", 10, 580, -1],
	["between the first two", 1529 + 87, 870, 0],
	["the last slot on the right", 1529 + 300, 1000, 7],
])("%s", (_, x, y, slot) => {
	expect(slotAt(x, y, 1920, 1080)).toBe(slot);
});

it.each([
	["the ninth slot in the left corner", 20, 1380, 8],
	["the first beside the twelfth", 400, 1380, 0],
	["the last in the right corner", 760, 1540, 7],
	["the menu below them", 400, 1560, -1],
])("a thing dropped on a phone held upright finds %s", (_, x, y, slot) => {
	expect(slotAt(x, y, 780, 1688)).toBe(slot);
});

let game: Gameplay;
beforeEach(() => {
	game = quietWorld(installFastSlots);
	Object.assign(game, { persistLocalState: vi.fn(), updateHotkeysUI: vi.fn(), useItem: vi.fn(), equipItem: vi.fn() });
	// With a server character, skills are checked against the catalog, and this one knows a single
	// active skill.
	Object.assign(game, { serverCharacter: true, skillCatalog: [{ id: "al_heal", level: 2, sp: 16, type: "Active" }] });
});

it("keeps sixteen slots, and of the skills only what the character can cast", () => {
	// The nine default skills are not in the catalog. Each leaves an empty place, so the other
	// things keep their slots.
	const known = game.validHotkeys(game.defaultHotkeys()).map((slot) => slot?.name ?? null);
	const nothing = [null, null, null, null];
	expect(known).toEqual([
		...nothing,
		"Sit / Stand",
		"Pick Up",
		"Blue Potion",
		"White Potion",
		...nothing,
		null,
		"Fly Wing",
		"Butterfly Wing",
		"Auto Attack",
	]);
	// 21 records are cut to sixteen, and the saved cost of 13 gives way to the catalog's 16.
	const saved = [{ type: "skill", skillId: "al_heal", sp: 13 }, ...Array(20).fill({ type: "action", actionId: "sit" })];
	const valid = game.validHotkeys(saved);
	expect([valid.length, valid[0]]).toEqual([16, { type: "skill", skillId: "al_heal", sp: 16 }]);
	expect(game.assignHotkey(0, { type: "skill", skillId: "wz_stormgust" })).toBe(false);
});

it("uses what the bag has now, not what it had when the slot was filled", () => {
	const item = { id: 1, itemId: 504, name: "White Potion", type: "usable", amount: 9 } as never;
	game.assignHotkey(3, { type: "item", item });
	// The slot stays filled when the bag is empty; only the tap is answered with a message.
	game.inventory = [];
	game.triggerHotkey(3);
	for (const type of ["usable", "weapon"]) {
		// Another row id but the same `itemId`, so the slot finds it. The type of this row, not of
		// the saved one, decides between using and equipping.
		game.inventory = [{ id: 8, itemId: 504, amount: 1, type } as never];
		game.triggerHotkey(3);
	}
	expect(vi.mocked(game.useItem).mock.calls).toMatchObject([[{ id: 8, type: "usable" }]]);
	expect(vi.mocked(game.equipItem).mock.calls).toMatchObject([[{ id: 8, type: "weapon" }]]);
	expect(vi.mocked(game.spawnNotificationPopup).mock.calls).toEqual([["No White Potion left in bag!", "#f87171"]]);
});

it("leaps back by a slot that was filled when the list still had it", () => {
	game = quietWorld(installActions, installFastSlots);
	Object.assign(game, { playerMesh: standing(), direction: 0, stopWalking: vi.fn(), updateHotkeysUI: vi.fn() });
	// Written straight into the slots, as a loaded record would be, without going through
	// `assignHotkey`.
	game.hotkeySlots = [{ type: "action", actionId: "backslide", name: "Backslide" }];
	game.triggerHotkey(0);
	expect(game.playerMesh!.position).toMatchObject({ x: 0, z: 5 });
});
