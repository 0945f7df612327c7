// The bag and gear window: what the character wears on one side, what it carries on the other.

import type { Rectangle } from "../../engine/gui";
import type { Gameplay } from "../../game/gameplay";
import { Tabs } from "../../kit/buttons";
import { GROWN, TitleBar, WINDOW_LAYER } from "../../kit/frames";
import { WINDOW } from "../../kit/hud-style";
import { arrange, panel, place, type Standing, stand } from "../../kit/window-kit";
import { bagPane, installBagPane } from "./bag-pane";
import { gearPane, installGearPane } from "./gear-pane";

declare module "../../game/gameplay" {
	interface Gameplay {
		/** One window under three names: bag and equipment are the same. */
		unifiedBagModal: Rectangle | null;
		inventoryWindow: Rectangle | null;
		equipmentWindow: Rectangle | null;
		setupUnifiedBagUI(): void;
		toggleInventory(forceOpen?: boolean): void;
		toggleEquipmentWindow(forceOpen?: boolean): void;
	}
}

/** On a phone held upright: how high one pane is, and what chooses between both. */
const TALL_PANE = 1100;
const FOLDS = 100;

export function installBag(game: Gameplay): void {
	game.unifiedBagModal = null;
	game.inventoryWindow = null;
	game.equipmentWindow = null;
	game.addFeature({ windows: { unifiedBagModal: {} } });
	installGearPane(game);
	installBagPane(game);

	game.setupUnifiedBagUI = () => {
		if (!game.hudAdt || game.unifiedBagModal) return;
		const modal = panel("bagModal", {});
		modal.zIndex = WINDOW_LAYER;
		modal.isVisible = false;
		const close = (): void => game.toggleInventory(false);
		const backdrop = panel("bagBackdrop", {}, { fill: "#0c0914b8" });
		game.bindTouchButton(backdrop, close);
		const frame = panel("bagFrame", {}, WINDOW);
		const title = "BAG & GEAR - EQUIPMENT & INVENTORY";
		const header = new TitleBar(game.bindTouchButton, "bag", title, { width: 1664 }, close, 30);
		// The bar itself is of another width in each shape.
		const [, cross] = header.parts();
		const inside: Standing[] = [cross];
		const gear = gearPane(game, inside);
		const bag = bagPane(game, inside);
		const folds = new Tabs<"bag" | "gear">(
			game.bindTouchButton,
			"bagFold",
			{ bottom: 12, width: 830, height: FOLDS },
			{ width: 410, height: FOLDS, step: 420 },
			[
				["bag", "INVENTORY"],
				["gear", "EQUIPMENT"],
			],
			(pane) => fold(pane),
		);
		/** A phone held upright shows one pane at a time, still the same when it has been turned; elsewhere both stand open. */
		let shown: "bag" | "gear" = "bag";
		const fold = (pane?: "bag" | "gear"): void => {
			shown = pane ?? shown;
			stand(inside, Boolean(pane));
			folds.isVisible = Boolean(pane);
			bag.isVisible = pane !== "gear";
			gear.isVisible = pane !== "bag";
			if (pane) folds.show(pane);
			// There is room for more words, or for fewer.
			if (game.selectedInventoryItem) game.selectInventoryItem(game.selectedInventoryItem);
		};
		for (const part of [header, gear, bag, folds]) frame.addControl(part);
		modal.addControl(backdrop);
		modal.addControl(frame);
		const gearSize = { width: 810, height: 870 };
		const bagSize = { width: 830, height: 870 };
		arrange(
			game.hudAdt,
			frame,
			{
				width: 866,
				height: 84 + GROWN + TALL_PANE + FOLDS + 24,
				slim: true,
				parts: [
					[header, { top: 10, width: 830, height: 52 + GROWN }],
					[bag, { width: 830, height: TALL_PANE, top: 70 + GROWN }],
					[gear, { width: 810, height: TALL_PANE, top: 70 + GROWN }],
				],
				taken: () => fold(shown),
			},
			{
				width: 1700,
				height: 960,
				taken: fold,
				parts: [
					[header, { top: 10, width: 1664, height: 52 }],
					[gear, { ...gearSize, left: 24, top: 66 }],
					[bag, { ...bagSize, right: 24, top: 66 }],
				],
			},
			{
				width: 866,
				height: 1830,
				upright: 1.3,
				taken: fold,
				parts: [
					[header, { top: 10, width: 830, height: 52 }],
					[bag, { ...bagSize, top: 70 }],
					[gear, { ...gearSize, top: 948 }],
				],
			},
		);
		game.unifiedBagModal = game.inventoryWindow = game.equipmentWindow = place(modal, {});
		game.hudAdt.addControl(modal);
		game.renderEquipmentSlots();
		game.updateEquipmentStats();
		game.renderInventorySlots();
	};

	game.toggleInventory = (forceOpen) => {
		game.setupUnifiedBagUI();
		const modal = game.unifiedBagModal;
		if (!modal) return;
		if (!(forceOpen ?? !modal.isVisible)) {
			modal.isVisible = false;
			return;
		}
		game.openInPlace("unifiedBagModal", () => {
			modal.isVisible = true;
			game.fetchInventory();
			game.renderEquipmentSlots();
			game.updateEquipmentStats();
		});
	};
	game.toggleEquipmentWindow = (forceOpen) => game.toggleInventory(forceOpen);
}
