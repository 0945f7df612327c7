// The character's bag, equipment and progress in the world, kept in its cache.

import type { Equipment, InventoryItem } from "../data/belongings";
import type { HV_GameplayState, SavedProgress } from "./character-cache";
import type { Gameplay } from "./gameplay";
import { type Cell, cellAt, halvesOf } from "./place";

declare module "./gameplay" {
	interface Gameplay {
		characterState: HV_GameplayState | null;
		/** The bag as shown, and what is worn, by slot. */
		inventory: InventoryItem[];
		equippedItems: Equipment | null;
		selectedInventoryItem: InventoryItem | null;
		/**
		 * Where the character belongs while the world shows another map, because its own could not be loaded (yet). That
		 * is what gets saved.
		 */
		unreachedPlace: ({ map: string } & Cell) | null;
		placeToSave(): { map: string } & Cell;
		persistLocalState(): void;
		equippedInventoryItems(): InventoryItem[];
		refreshInventoryState(): void;
	}
}

export function installBelongings(game: Gameplay): void {
	game.characterState = null;
	game.inventory = [];
	game.equippedItems = null;
	game.selectedInventoryItem = null;
	game.unreachedPlace = null;
	game.addFeature({
		enter: () => {
			game.inventory = [];
			game.equippedItems = null;
			game.selectedInventoryItem = null;
		},
	});

	game.placeToSave = () => {
		if (game.unreachedPlace) return game.unreachedPlace;
		const map = game.currentMap;
		if (!game.playerMesh || game.isGameplayLoading) return { map, x: game.charLastX, y: game.charLastY };
		const { x, z } = game.playerMesh.position;
		return { map, ...cellAt(x, z, halvesOf(game.gat)) };
	};

	game.persistLocalState = () => {
		if (!game.characterState) return;
		const { map, x, y } = game.placeToSave();
		const progress: SavedProgress = {
			charLevel: game.charLevel,
			charJob: game.charJob,
			charJobLevel: game.charJobLevel,
			charBaseExp: game.charBaseExp,
			charJobExp: game.charJobExp,
			charStr: game.charStr,
			charAgi: game.charAgi,
			charVit: game.charVit,
			charInt: game.charInt,
			charDex: game.charDex,
			charLuk: game.charLuk,
			charStatusPoints: game.charStatusPoints,
			charSkillPoints: game.charSkillPoints,
			charHp: game.charHp,
			charSp: game.charSp,
			charZeny: game.charZeny,
			map,
			x,
			y,
		};
		game.characterState.persist(progress, game.hotkeySlots);
	};

	game.equippedInventoryItems = () => {
		const seen = new Set<unknown>();
		return Object.values(game.equippedItems ?? {}).filter((item): item is InventoryItem => {
			if (!item) return false;
			// One thing worn in several slots has the server's bits; two alike without them are two things.
			const identity = Number(item.wear) > 0 ? item._sourceKey || item.index || item : item;
			return !seen.has(identity) && Boolean(seen.add(identity));
		});
	};

	game.refreshInventoryState = () => {
		const state = game.characterState;
		if (!state) return;
		game.inventory = state.inventory();
		game.equippedItems = state.equipment;
		game.selectedInventoryItem = null;
		if (game.invUseBtn) game.invUseBtn.isVisible = false;
		game.renderInventorySlots();
		game.renderEquipmentSlots();
		game.updateEquipmentStats();
		game.updateHotkeysUI();
	};
}

/** Of everything in the bag and on the body. An arrow weighs a tenth, and a quiver of them must not end in 0.30000000004. */
export function carriedWeight(game: Gameplay): number {
	const weigh = (item: InventoryItem, amount: number): number => (Number(item.weight) || 0) * amount;
	const bag = game.inventory.reduce((sum, item) => sum + weigh(item, item.amount), 0);
	const all = game
		.equippedInventoryItems()
		.reduce((sum, item) => sum + weigh(item, Math.max(1, Number(item.amount ?? 1) || 1)), bag);
	return Math.round(all * 10) / 10;
}
