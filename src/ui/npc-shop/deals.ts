// One deal with a merchant or the storage: how many it should be is asked by the host.

import type { Gameplay } from "../../game/gameplay";
import { askHost, stopAsking } from "../../kit/text-input";
import { send } from "../../net/network";
import { amountIn } from "../../panels/amount";
import { clock } from "../../shell/clock";
import { type Deal, mostOf, type Row } from "./lists";

declare module "../../game/gameplay" {
	interface Gameplay {
		requestCommerceAmount(action: Deal, item: Row): void;
	}
}

export const PATIENCE = 10_000;

interface Deals {
	/** The server has answered the last one, or has opened another list. */
	answered(): void;
	/** Takes back whatever is being asked. */
	stopAsking(): void;
}

export function installDeals(game: Gameplay): Deals {
	/** Until then the last deal may still be answered, and no other is begun. */
	let busyUntil = Number.NEGATIVE_INFINITY;
	/** The host's dialog is open, and outlives the window that asks unless it is taken back. */
	let isAsking = false;

	/** While the player thought about it, something else may have come to lie in its place. */
	function isThere(action: Deal, { index, itemId }: Row): boolean {
		if (!itemId || action === "buy") return true;
		const held = action === "storageGet" ? game.serverStorage?.items : game.serverInventoryItems;
		return Boolean(held?.some((one) => one.index === index && one.itemId === itemId));
	}

	game.requestCommerceAmount = (action, item) => {
		if (clock() < busyUntil) return;
		if (action === "storagePut" && item.wear) return game.warn("Tanggalkan equipment sebelum simpan.");
		const most = mostOf(action, item);
		const sameMap = game.stampServerMap();
		isAsking = true;
		askHost(`Jumlah barang (1–${most}):`, (answer) => {
			isAsking = false;
			if (!answer || !sameMap() || !game.serverCommerce?.isVisible) return;
			const amount = amountIn(answer, most);
			if (!amount) game.warn("Jumlah barang tidak sah.");
			else if (!isThere(action, item)) game.warn("Barang itu sudah berubah. Pilih semula.");
			else {
				busyUntil = clock() + PATIENCE;
				send({ type: action, index: item.index, itemId: item.itemId, amount } as never);
			}
		});
	};

	return {
		answered() {
			busyUntil = Number.NEGATIVE_INFINITY;
		},
		stopAsking() {
			if (isAsking) stopAsking();
			isAsking = false;
		},
	};
}
