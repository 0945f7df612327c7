// A bag that the gateway keeps, and one that the client keeps itself.

import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { HV_GameplayState } from "../game/character-cache";
import type { Gameplay } from "../game/gameplay";
import { quietWorld } from "../game/quiet-world.fixture";
import { hostOnTrial } from "../net/host.fixture";
import { installItemUse } from "./item-use";

const RED_POTION = 501;
let game: Gameplay;
let host: ReturnType<typeof hostOnTrial>;

beforeEach(() => {
	vi.useFakeTimers();
	// Nothing is stored, so each test starts without a restored bag.
	vi.stubGlobal("HV_Storage", { getItem: () => null, setItem: () => {} });
	host = hostOnTrial();
	game = quietWorld(installItemUse);
	game.persistLocalState = vi.fn();
	Object.assign(game, { recalculateStats: vi.fn(), charId: 7, charHp: 10, charMaxHp: 500, charSp: 5, charMaxSp: 50 });
	game.characterState = new HV_GameplayState(7);
	// The three potions come from the gateway, so using one needs its consent; things added with
	// addLocal don't.
	game.characterState.syncServer([{ inventory_id: 1, itemId: RED_POTION, amount: 3 }]);
	game.refreshInventoryState();
});
afterEach(() => {
	vi.useRealTimers();
	vi.unstubAllGlobals();
});

const said = (): unknown[] => vi.mocked(game.spawnNotificationPopup).mock.calls.map(([text]) => text);
const left = (): number | undefined => game.inventory[0]?.amount;

it("drinks what the gateway grants, and believes its figures", () => {
	game.useItem(game.inventory[0]!);
	// Nothing is spent before the answer has come.
	expect(left()).toBe(3);
	// The answer names health but no spell points, so health becomes 60 as told and the points
	// stay at 5.
	host.asked("use_item").answer(200, { success: true, amountLeft: 2, hp: 60 });
	expect([left(), game.charHp, game.charSp]).toEqual([2, 60, 5]);
});

it("spends nothing on a refusal, and says why", () => {
	game.useItem(game.inventory[0]!);
	host.asked("use_item").answer(200, { success: false, message: "Belum boleh." });
	expect([left(), game.charHp, said()]).toEqual([3, 10, ["Belum boleh."]]);
});

it("spends nothing when the answer is lost", () => {
	game.useItem(game.inventory[0]!);
	host.asked("use_item").answer(0, "");
	// One request in all: a lost answer is not followed by a second try, which might spend another
	// potion.
	expect([left(), said(), host.requests.length]).toEqual([3, ["Item use failed. Please try again."], 1]);
});

it("changes nothing else while a potion is on its way, and heals nobody on another map", () => {
	game.useItem(game.inventory[0]!);
	// Both this second use and the fetch below are turned away while the first request is open.
	game.useItem(game.inventory[0]!);
	game.fetchInventory();
	expect(host.requests).toHaveLength(1);
	game.mapLoad.begin();
	// The potion is gone at the gateway, so the count falls to 2, but there is neither healing nor
	// a message.
	host.asked("use_item").answer(200, { success: true, amountLeft: 2 });
	expect([left(), game.charHp, said()]).toEqual([2, 10, []]);
});

it("gives the old hat back when a new one is put on", () => {
	const state = game.characterState!;
	const hats = [
		{ id: 5010, itemId: 5010, slot: "headTop" },
		{ id: 5016, itemId: 5016, slot: "headTop" },
	];
	for (const hat of hats) state.addLocal(hat, 1);
	game.refreshInventoryState();
	const worn = (): unknown => [game.equippedItems!.headTop?.itemId, game.inventory.map(({ itemId }) => itemId)];
	// Index 1 both times: the potion keeps index 0, and the hat not worn moves up behind it.
	game.equipItem(game.inventory[1]!);
	expect(worn()).toEqual([5010, [RED_POTION, 5016]]);
	game.equipItem(game.inventory[1]!);
	expect(worn()).toEqual([5016, [RED_POTION, 5010]]);
	game.unequipItem("headTop");
	expect(worn()).toEqual([undefined, [RED_POTION, 5010, 5016]]);
});
