// One deal with a merchant or the storage: how many it should be is asked by the host, and for something special whether
// it should be at all.

import { conditionOf, isSpecial, pieceName } from "../../data/item-words";
import type { Rectangle } from "../../engine/gui";
import type { Gameplay } from "../../game/gameplay";
import type { OneCommand } from "../../game/pending";
import { question } from "../../kit/frames";
import { askHost, stopAsking } from "../../kit/text-input";
import { amountIn } from "../../panels/amount";
import { type Deal, mostOf, type Row } from "./lists";

declare module "../../game/gameplay" {
	interface Gameplay {
		/** Asks before something special is sold like any other of its kind. */
		saleModal: Rectangle | null;
		requestCommerceAmount(action: Deal, item: Row): void;
	}
}

/** Gives the way to take back whatever is being asked. */
export function installDeals(game: Gameplay, transfer: OneCommand): () => void {
	/** The host's dialog is open, and outlives the window that asks unless it is taken back. */
	let isAsking = false;
	game.saleModal = null;

	/** While the player thought about it, something else may have come to lie in its place. */
	function isThere(action: Deal, { index, itemId }: Row): boolean {
		if (!itemId || action === "buy") return true;
		const held = action === "storageGet" ? game.serverStorage?.items : game.serverInventoryItems;
		return Boolean(held?.some((one) => one.index === index && one.itemId === itemId));
	}

	/** True, or why it can't be done. */
	function deal(action: Deal, item: Row, amount: number | undefined): true | string {
		if (!amount) return "Jumlah barang tidak sah.";
		if (!isThere(action, item)) return "Barang itu sudah berubah. Pilih semula.";
		const { index, itemId } = item;
		return transfer.trySending({ type: action, index, itemId, amount } as never);
	}

	game.requestCommerceAmount = (action, item) => {
		if (transfer.current) return;
		if (action === "storagePut" && item.wear) return game.warn("Tanggalkan equipment sebelum simpan.");
		const most = mostOf(action, item);
		const sameMap = game.stampServerMap();
		const decide = (amount: number | undefined): void => {
			if (!sameMap() || !game.serverCommerce?.isVisible) return;
			const sent = deal(action, item, amount);
			if (sent !== true) game.warn(sent);
		};
		const askAmount = (): void => {
			isAsking = true;
			askHost(`Jumlah barang (1–${most}):`, (answer) => {
				isAsking = false;
				if (answer) decide(amountIn(answer, most));
			});
		};
		if (action !== "sell" || !isSpecial(item)) return askAmount();
		askBeforeSelling(item, () => (most > 1 ? askAmount() : decide(1)));
	};

	/** Merchants pay for the kind of a thing, whatever has been put into this one. */
	function askBeforeSelling(item: Row, sell: () => void): void {
		const condition = conditionOf(item).join(" · ");
		const lines = [pieceName(item), ...(condition ? [condition] : []), `Saudagar bayar ${item.price} Zeny sahaja.`];
		game.saleModal?.dispose();
		game.saleModal = question(game.hudAdt!, game.bindTouchButton, "sale", "JUAL BARANG ISTIMEWA INI?", lines, [
			{ label: "SIMPAN" },
			{ label: "JUAL", action: sell },
		]);
		game.saleModal.isVisible = true;
	}

	return () => {
		if (game.saleModal) game.saleModal.isVisible = false;
		if (isAsking) stopAsking();
		isAsking = false;
	};
}
