import { expect, it, vi } from "vitest";
import type { InventoryItem } from "../data/belongings";
import { carriedWeight } from "./belongings";
import { quietWorld } from "./quiet-world.fixture";

it("weighs a quiver to the tenth, in the bag and on the body", () => {
	const game = quietWorld();
	const arrows = { itemId: 1750, weight: 0.1 };
	game.inventory = [{ ...arrows, amount: 3 } as InventoryItem];
	expect(carriedWeight(game)).toBe(0.3);
	game.equippedItems = { ammo: { ...arrows, amount: 501 } as InventoryItem };
	expect(carriedWeight(game)).toBe(50.4);
});

it("keeps the choice while there is any of the chosen thing, whatever else changes", () => {
	const game = quietWorld();
	const rows = (potions: number, at = "packet:2") =>
		[
			{ itemId: 1750, amount: 90, _sourceKey: "packet:3" },
			{ itemId: 501, amount: potions, _sourceKey: at },
		].filter(({ amount }) => amount) as InventoryItem[];
	let bag = rows(5);
	game.characterState = { inventory: () => bag, equipment: {} } as never;
	game.selectedInventoryItem = bag[1]!;
	const chosen = () => {
		game.refreshInventoryState();
		return vi.mocked(game.selectInventoryItem).mock.lastCall?.[0];
	};
	bag = rows(4);
	expect(chosen()).toBe(bag[1]);
	// Another thing has taken its place.
	bag = rows(3, "packet:9");
	expect(chosen()).toBeNull();
	bag = rows(0);
	expect(chosen()).toBeNull();
});
