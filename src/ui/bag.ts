// The bag and gear window. The world already tells it when to open and what has changed.

import type { Container, Control, Rectangle, TextBlock } from "../engine/gui";
import type { Gameplay } from "../game/gameplay";

declare module "../game/gameplay" {
	interface Gameplay {
		/** One window under three names: bag and equipment are the same. */
		unifiedBagModal: Rectangle | null;
		inventoryWindow: Rectangle | null;
		equipmentWindow: Rectangle | null;
		invActiveTab: "all" | "usable" | "equip" | "etc";
		invPage: number;
		invTabButtons: Record<string, Control>;
		invSlotsContainer: Container | null;
		pageIndicatorTxt: TextBlock | null;
		/** What the chosen item is called, and what it does. */
		invDescTitle: TextBlock | null;
		invDescBody: Control | null;
		/** The worn things' cards by their slot, and what they make of the character. */
		eqSlotCards: Record<string, Control>;
		eqAtkTxt: TextBlock | null;
		eqDefTxt: TextBlock | null;
		invUseBtn: Control | null;
		/** The bag's weight line. */
		weightTxt: TextBlock | null;
		/** Requests to the gateway that are under way. */
		_inventoryXhr: { abort(): void } | null;
		_itemUseXhr: { abort(): void } | null;
		/** The first bag of this stay has come. */
		_inventoryInitialized: boolean;
		setupUnifiedBagUI(): void;
		toggleInventory(forceOpen?: boolean): void;
		toggleEquipmentWindow(forceOpen?: boolean): void;
		renderInventorySlots(): void;
		renderEquipmentSlots(): void;
		updateEquipmentStats(): void;
		fetchInventory(): void;
	}
}

export function installBag(game: Gameplay): void {
	game.unifiedBagModal = null;
	game.inventoryWindow = null;
	game.equipmentWindow = null;
	game.invActiveTab = "all";
	game.invPage = 0;
	game.invTabButtons = {};
	game.invSlotsContainer = null;
	game.pageIndicatorTxt = null;
	game.invDescTitle = null;
	game.invDescBody = null;
	game.eqSlotCards = {};
	game.eqAtkTxt = null;
	game.eqDefTxt = null;
	game.invUseBtn = null;
	game.weightTxt = null;
	game._inventoryXhr = null;
	game._itemUseXhr = null;
	game._inventoryInitialized = false;
	game.addFeature({
		windows: ["unifiedBagModal", "inventoryWindow", "equipmentWindow"],
		enter: () => {
			game._inventoryInitialized = false;
		},
	});
	game.setupUnifiedBagUI = () => {};
	game.toggleInventory = () => {};
	game.toggleEquipmentWindow = (forceOpen) => game.toggleInventory(forceOpen);
	game.renderInventorySlots = () => {};
	game.renderEquipmentSlots = () => {};
	game.updateEquipmentStats = () => {};
	game.fetchInventory = () => {};
}
