import { beforeEach, expect, it, vi } from "vitest";
import type { Gameplay } from "../game/gameplay";
import { quietWorld, standing } from "../game/quiet-world.fixture";
import { installActions } from "./actions";
import { installFastSlots, slotAt } from "./fast-slots";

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
	Object.assign(game, { serverCharacter: true, skillCatalog: [{ id: "al_heal", level: 2, sp: 16, type: "Active" }] });
});

it("keeps sixteen slots, and of the skills only what the character can cast", () => {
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
	const saved = [{ type: "skill", skillId: "al_heal", sp: 13 }, ...Array(20).fill({ type: "action", actionId: "sit" })];
	const valid = game.validHotkeys(saved);
	expect([valid.length, valid[0]]).toEqual([16, { type: "skill", skillId: "al_heal", sp: 16 }]);
	expect(game.assignHotkey(0, { type: "skill", skillId: "wz_stormgust" })).toBe(false);
	expect(game.assignHotkey(0, { type: "stat", name: "STR (Strength)" })).toBe(false);
});

it("puts on the very piece that was laid into the slot, and another only once that one is gone", () => {
	const sword = { itemId: 1102, name: "Sword", type: "weapon", amount: 1 };
	const plain = { ...sword, id: 1 } as never;
	const mine = { ...sword, id: 2, refine: 7, cards: [4005, 0] } as never;
	game.assignHotkey(0, { type: "item", item: mine });
	for (const [weapon, ...inventory] of [
		[null, plain, mine],
		[mine, plain],
		[null, plain],
	]) {
		// In the other hand is one more of its kind.
		Object.assign(game, { inventory, equippedItems: { shield: { ...sword, id: 3 }, weapon } });
		game.triggerHotkey(0);
	}
	expect(vi.mocked(game.equipItem).mock.calls).toEqual([[mine], [plain]]);
	expect(game.spawnNotificationPopup).toHaveBeenCalledExactlyOnceWith("Sudah dipasang.", "#94a3b8");
});

it("uses what the bag has now, not what it had when the slot was filled", () => {
	const item = { id: 1, itemId: 504, name: "White Potion", type: "usable", amount: 9 } as never;
	game.assignHotkey(3, { type: "item", item });
	game.inventory = [];
	game.triggerHotkey(3);
	for (const type of ["usable", "card", "weapon"]) {
		game.inventory = [{ id: 8, itemId: 504, amount: 1, type } as never];
		game.triggerHotkey(3);
	}
	expect(vi.mocked(game.useItem).mock.calls).toMatchObject([[{ id: 8, type: "usable" }], [{ id: 8, type: "card" }]]);
	expect(vi.mocked(game.equipItem)).toHaveBeenCalledOnce();
	expect(vi.mocked(game.spawnNotificationPopup).mock.calls).toEqual([["No White Potion left in bag!", "#f87171"]]);
});

it("leaps back by a slot that was filled when the list still had it", () => {
	game = quietWorld(installActions, installFastSlots);
	Object.assign(game, { playerMesh: standing(), direction: 0, stopWalking: vi.fn(), updateHotkeysUI: vi.fn() });
	game.hotkeySlots = [{ type: "action", actionId: "backslide", name: "Backslide" }];
	game.triggerHotkey(0);
	expect(game.playerMesh!.position).toMatchObject({ x: 0, z: 5 });
});
