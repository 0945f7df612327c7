/*
 * Exercises the character's cache against a map that stands in for the browser's storage. Rows go
 * in as a server or a saved record would give them, and the tests read the bag that results once
 * worn pieces are taken out. Saving is checked by building a second state with the same id, which
 * reads the record in its constructor, so persist has to come before it.
 */
import { beforeEach, describe, expect, it, vi } from "vitest";
import type { InventoryItem } from "../data/belongings";
import { itemDatabase } from "../data/items";
import { HV_GameplayState } from "./character-cache";

const stored = new Map<string, string>();

beforeEach(() => {
	stored.clear();
	vi.stubGlobal("HV_Storage", {
		getItem: (key: string) => stored.get(key) ?? null,
		setItem: (key: string, value: string) => void stored.set(key, value),
	});
	// Item 501 alone is known; other numbers keep just what their row says.
	vi.spyOn(itemDatabase, "get").mockImplementation((id) =>
		id === 501 ? { id, name: "Red Potion", type: "usable", icon: "red.png", weight: 7 } : null,
	);
});

const bagOf = (state: HV_GameplayState): string[] =>
	state.inventory().map((item) => `${item._sourceKey} x${item.amount}`);

describe("the character's cache", () => {
	// Where itemId or nameid names the item, id tells the piece apart and ends up in the key;
	// otherwise id is the item number. A missing amount means 1, but null means 0, and "3.9" is
	// cut to 3. The database's name, type and icon win over the row's.
	it.each([
		[
			{ nameid: 501, inventory_id: 7, amount: 3 },
			{ itemId: 501, id: 501, amount: 3, _sourceKey: "server:7" },
		],
		[
			{ id: 12, itemId: 501 },
			{ itemId: 501, id: 12, amount: 1, _sourceKey: "server:12" },
		],
		[
			{ id: 909, amount: "3.9" },
			{ itemId: 909, id: 909, amount: 3, _sourceKey: "server:909" },
		],
		[{ id: 909, amount: -2 }, { amount: 0 }],
		[{ id: 909, amount: null }, { amount: 0 }],
		[
			{ id: 501, name: "Forged", type: "weapon" as const },
			{ name: "Red Potion", type: "usable", icon: "red.png" },
		],
	])("makes %o a row of the bag", (row, expected) => {
		expect(new HV_GameplayState(0).normalize(row, "server")).toMatchObject(expected);
	});

	// Arrows carry wear bits, so their whole row of 50 is hidden. Knives have none, so one worn
	// piece takes one off: 3 − 1 = 2.
	it("hides what is worn, and only as much of it", () => {
		const state = new HV_GameplayState(0);
		state.syncServer([
			{ nameid: 1750, inventory_id: 1, amount: 50, wear: 32768 },
			{ nameid: 1201, inventory_id: 2, amount: 3 },
		]);
		const [arrows, knives] = state.serverItems as [InventoryItem, InventoryItem];
		state.equipment = { ammo: { ...arrows, slot: "ammo" } };
		expect(state.equip(knives, "weapon")).toBe(true);
		expect(bagOf(state)).toEqual(["server:2 x2"]);

		// The server has taken the arrows off and sold all knives but one.
		state.syncServer([
			{ nameid: 1750, inventory_id: 1, amount: 50, wear: 0 },
			{ nameid: 1201, inventory_id: 2, amount: 1 },
		]);
		// No bit is left in common (0 & 32768), so the slot is emptied. The knife has no bits and
		// stays on as long as the server's amount covers it; that last one then vanishes from the
		// bag.
		expect(state.equipment.ammo).toBeNull();
		expect(state.equipment.weapon).not.toBeNull();
		expect(bagOf(state)).toEqual(["server:1 x50"]);
	});

	it("swaps one's own gear without losing or doubling a piece", () => {
		const state = new HV_GameplayState(0);
		state.addLocal({ id: 1 }, 1);
		state.addLocal({ id: 2 }, 2);
		const [hat, cap] = state.inventory() as [InventoryItem, InventoryItem];
		expect(state.equip(hat, "headTop")).toBe(true);
		// The hat goes back first, from 0 to 1, and one of the two caps is taken. Used-up rows
		// stay in the list, which keeps the order.
		expect(state.equip(cap, "headTop")).toBe(true);
		expect(bagOf(state)).toEqual(["local:1 x1", "local:2 x1"]);
		// A key that isn't in the bag is refused before the slot is cleared, so the cap stays on.
		expect(state.equip({ ...hat, _sourceKey: "local:9" }, "headTop")).toBe(false);
		expect(state.equipment.headTop?.id).toBe(2);
	});

	it("comes back as it was saved, for characters that have an id", () => {
		const state = new HV_GameplayState("12");
		state.addLocal({ id: 501 }, 2);
		state.addLocal({ id: 7 }, 1);
		// Leaves a row with amount 0, which persist filters out.
		state.consume(state.localItems[1]!);
		state.persist({ map: "payon", x: 3, y: 4 }, [null, { type: "item" }]);
		const again = new HV_GameplayState(12);
		expect(again.restored).toBe(true);
		expect(bagOf(again)).toEqual(["local:501 x2"]);
		expect(again.localItems).toHaveLength(1);
		expect(again.progress).toEqual({ map: "payon", x: 3, y: 4 });
		expect(again.hotkeys).toEqual([null, { type: "item" }]);

		// Id 0 gives no key, so nothing is written.
		new HV_GameplayState(0).persist({ map: "payon" });
		expect([...stored.keys()]).toEqual(["hv_gameplay_v1_12"]);
	});

	it("keeps what local play left while a map server says what the character has", () => {
		const local = new HV_GameplayState(12);
		local.addLocal({ id: 7 }, 3);
		local.wear({ headTop: { id: 8 } });
		local.persist({ map: "payon" }, [{ type: "action" }]);
		const online = new HV_GameplayState(12);
		// Puts the local belongings aside. Later saves write those, together with the current
		// progress and fast slots, so the server's item 501 is never stored but the new map is.
		online.leaveToServer();
		expect([online.inventory(), online.equipment, online.progress, online.hotkeys]).toEqual([
			[],
			{},
			{},
			[{ type: "action" }],
		]);
		online.syncServer([{ nameid: 501, inventory_id: 1 }]);
		online.persist({ map: "izlude" }, []);
		const again = new HV_GameplayState(12);
		expect(bagOf(again)).toEqual(["local:7 x3"]);
		expect(again.equipment.headTop?.itemId).toBe(8);
		expect(again.progress.map).toBe("izlude");
	});

	// The version is compared strictly, so "1" fails as 2 does. Broken JSON and a list that is no
	// array throw, and the constructor catches that before restored is set.
	it.each(['{"version":2,"hotkeys":[]}', '{"version":"1"}', "{broken", '{"version":1,"localItems":7}'])(
		"starts empty from %s",
		(text) => {
			vi.spyOn(console, "error").mockImplementation(() => {});
			stored.set("hv_gameplay_v1_5", text);
			const state = new HV_GameplayState(5);
			expect(state.restored).toBe(false);
			expect(state.inventory()).toEqual([]);
		},
	);
});
