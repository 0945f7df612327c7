// One deal with a merchant or the storage: how many it should be is asked by the host.

import type { Gameplay } from "../../game/gameplay";
import type { OneCommand } from "../../game/pending";
import { askHost, stopAsking } from "../../kit/text-input";
import { amountIn } from "../../panels/amount";
import { type Deal, mostOf, type Row } from "./lists";

declare module "../../game/gameplay" {
	interface Gameplay {
		requestCommerceAmount(action: Deal, item: Row): void;
	}
}

/** Gives the way to take back whatever is being asked. */
export function installDeals(game: Gameplay, transfer: OneCommand): () => void {
	/** The host's dialog is open, and outlives the window that asks unless it is taken back. */
	let isAsking = false;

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
		isAsking = true;
		askHost(`Jumlah barang (1–${most}):`, (answer) => {
			isAsking = false;
			if (!answer || !sameMap() || !game.serverCommerce?.isVisible) return;
			const sent = deal(action, item, amountIn(answer, most));
			if (sent !== true) game.warn(sent);
		});
	};

	return () => {
		if (isAsking) stopAsking();
		isAsking = false;
	};
}
