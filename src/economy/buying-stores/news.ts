// What the server tells of stores that buy, and what becomes of the window then.

import type { ServerEvents } from "../../net/events";
import { PALE_GREEN } from "../../shell/colors";
import type { Desk } from "./desk";

type News = ServerEvents["buyingStore"];

/**
 * The `result` of a "completed" event when nothing is wanted any more; every other value is told
 * as money spent.
 */
const ALL_BOUGHT = 4;
const REFUSALS: Readonly<Record<number, string>> = {
	1: "Kedai gagal dibuka. Semak item, bajet dan slot.",
	2: "Permintaan melebihi had berat.",
	5: "Jualan gagal. Semak kedai semula.",
	6: "Jumlah melebihi permintaan kedai.",
	7: "Bajet pembeli tidak cukup.",
	8: "Kedai tidak tersedia.",
};

/** The permit has been taken: a store may be opened. */
function prepare({ game }: Desk): void {
	const { wallet, draftId } = game.buyingStore;
	// At least 1, even with an unknown or empty wallet, because `draftParts` doesn't let a draft
	// with a budget of 0 go on to the review.
	const budget = Math.max(1, wallet ?? 0);
	game.buyingLocalDraft = { draftId: draftId!, title: `Beli ${game.charName}`, budget, items: [] };
	game.showBuyingStoreWindow({ mode: "draft" });
}

/** The session has taken over the new state; here the window follows it. */
export function takeNews(desk: Desk, event: News): void {
	const { game, requests, lastTarget } = desk;
	const { shop, pending, slots } = event.state;
	switch (event.reason) {
		case "prepare":
			requests.answered();
			prepare(desk);
			break;
		case "own":
			requests.answered();
			// The draft has become the store, and from now on the server's state is what counts.
			game.buyingLocalDraft = null;
			desk.view = { mode: "own" };
			break;
		case "shop":
			requests.answered();
			desk.view = { mode: "shop", target: shop!.ownerId };
			break;
		case "closed":
		case "completed":
			requests.answered();
			game.buyingLocalDraft = null;
			desk.view = { mode: "home" };
			if (event.reason === "completed")
				game.tell(event.result === ALL_BOUGHT ? "Semua item telah dibeli." : "Bajet kedai sudah habis.");
			break;
		case "sold":
			// The state may still hold a pending request, and then the wait goes on.
			if (!pending) requests.answered();
			desk.view = { mode: "shop", target: lastTarget };
			game.spawnNotificationPopup(`Terjual ${event.amount} × ${event.price} Zeny.`, PALE_GREEN);
			break;
		case "error":
			requests.answered();
			// While the server still grants slots, the draft outlives the error and can be
			// corrected. Without slots the preparation is over.
			if (!slots) game.buyingLocalDraft = null;
			// A code that isn't in the table gets the general words.
			game.warn(REFUSALS[event.result] ?? "Buying Store ditolak server.");
			desk.view = shop ? { mode: "shop", target: lastTarget } : { mode: "home" };
	}
}
