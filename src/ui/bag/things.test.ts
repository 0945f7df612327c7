/*
 * Checks the bag's rules by comparing return values: which tab shows a thing, what its button
 * offers, what figures follow its description and how card slots add up. The cases share no state,
 * and one runs over the real item database instead of made-up rows.
 */
import { expect, it } from "vitest";
import type { InventoryItem } from "../../data/belongings";
import { itemDatabase } from "../../data/items";
import { bagFigures, cardSlots, deedFor, thingsOf, wornFigures } from "./things";

it("sorts things by what can be done with them", () => {
	const bag = [
		{ name: "potion", type: "usable" },
		{ name: "feather", type: "etc" },
		{ name: "card", type: "card" },
		{ name: "sword", type: "weapon" },
		{ name: "ring", type: "accessory", slot: "accessory1" },
	] as InventoryItem[];
	const names = (tab: Parameters<typeof thingsOf>[0]) => thingsOf(tab, bag).map(({ name }) => name);
	expect([names("usable"), names("equip"), names("etc")]).toEqual([["potion"], ["sword", "ring"], ["feather", "card"]]);
	expect(bag.map(deedFor)).toEqual(["USE", undefined, "PASANG", "EQUIP", "EQUIP"]);
});

it("offers to put on whatever has a place on the body", () => {
	// Walks the whole database, so an item with a location that `isGear` misses shows up by name
	// in the failed comparison.
	const worn = [...itemDatabase.items.values()].filter(({ location }) => location);
	expect(worn.filter((thing) => deedFor(thing) !== "EQUIP").map(({ name }) => name)).toEqual([]);
});

it("tells of a thing in the bag and on the body", () => {
	const sword = { amount: 1, atk: 20, def: 0 };
	expect(bagFigures(sword)).toBe(" (Owned: 1) [ATK: +20]");
	expect(wornFigures({ ...sword, slot: "weapon" })).toBe(" | ATK +20 [Slot: WEAPON]");
	expect(bagFigures({ amount: 9, def: 4 })).toBe(" (Owned: 9) [DEF: +4]");
});

it("counts cards, but not a maker's mark", () => {
	const worn = [
		{ slots: 4, cards: [4001, 4005, 0, 0] },
		{ slots: 4, cards: [255, 4005, 1, 2] },
	];
	// The second piece starts with 255, a mark, so its other numbers don't count as cards, yet its
	// four slots do: 2 + 0 used of 4 + 4.
	expect(cardSlots(worn)).toEqual({ used: 2, all: 8 });
});
