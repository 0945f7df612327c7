/*
 * Checks that weights add up to clean tenths and that a selection doesn't outlive its item.
 */
import { expect, it } from "vitest";
import type { InventoryItem } from "../data/belongings";
import { carriedWeight } from "./belongings";
import { quietWorld } from "./quiet-world.fixture";

it("weighs a quiver to the tenth, in the bag and on the body", () => {
	const game = quietWorld();
	const arrows = { itemId: 1750, weight: 0.1 };
	game.inventory = [{ ...arrows, amount: 3 } as InventoryItem];
	// Plain floating point makes 3 times 0.1 slightly more than 0.3, so an exact match needs
	// rounding.
	expect(carriedWeight(game)).toBe(0.3);
	game.equippedItems = { ammo: { ...arrows, amount: 501 } as InventoryItem };
	expect(carriedWeight(game)).toBe(50.4);
});

it("chooses nothing any more once the bag has changed", () => {
	const game = quietWorld();
	// The new bag is empty, so the chosen item is no longer in it.
	game.characterState = { inventory: () => [], equipment: {} } as never;
	game.selectedInventoryItem = { itemId: 501 } as InventoryItem;
	game.refreshInventoryState();
	expect(game.selectedInventoryItem).toBeNull();
});
