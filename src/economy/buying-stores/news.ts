// What the server tells of stores that buy, and what becomes of the window then.

import { itemName } from "../../data/item-words";
import type { ServerEvents } from "../../net/events";
import { PALE_GREEN } from "../../shell/colors";
import { type Desk, stillThere } from "./desk";

type News = ServerEvents["buyingStore"];

const ALL_BOUGHT = 4;
const NOT_THERE = 8;
const REFUSALS: Readonly<Record<number, string>> = {
	1: "Kedai gagal dibuka. Semak item, bajet dan slot.",
	2: "Permintaan melebihi had berat.",
	5: "Jualan gagal. Semak kedai semula.",
	6: "Jumlah melebihi permintaan kedai.",
	7: "Bajet pembeli tidak cukup.",
	8: "Kedai tidak tersedia.",
};

/** The permit has been taken: a store may be opened, with what was wanted the last time. */
function prepare(desk: Desk): void {
	const { game } = desk;
	const { wallet, draftId, slots } = game.buyingStore;
	const most = Math.max(1, wallet ?? 0);
	const { title = `Beli ${game.charName}`, budget = most, items = [] } = desk.refused ?? {};
	const still = items.filter(({ index, itemSignature }) => stillThere(game, index, itemSignature));
	game.buyingLocalDraft = {
		draftId: draftId!,
		title,
		budget: Math.min(budget, most),
		items: still.slice(0, slots),
	};
	desk.refused = null;
	game.showBuyingStoreWindow({ mode: "draft" });
}

/** The session has taken over the new state; here the window follows it. Until now a store's wishes may have been shown. */
export function takeNews(desk: Desk, event: News, wasShown: boolean): void {
	const { game, requests, view, window, lastTarget } = desk;
	const { shop, pending, slots } = event.state;
	switch (event.reason) {
		case "prepare":
			requests.answered();
			prepare(desk);
			break;
		case "own":
			requests.answered();
			game.buyingLocalDraft = null;
			desk.view = { mode: "own" };
			break;
		case "shop":
			requests.answered();
			desk.view = { mode: "shop", target: shop!.ownerId };
			break;
		case "boardGone":
			// What has been asked of this keeper gets an answer of its own.
			if (!("target" in view) || view.target !== event.id || requests.current) break;
			desk.view = { mode: "home" };
			// Whoever has just sold it the last thing knows why it closes.
			if (wasShown && window.isOpen) game.warn(REFUSALS[NOT_THERE]!);
			break;
		case "purchase":
			if (!window.isOpen) game.tell(`Kedai beli: +${event.amount} ${itemName(event)}`);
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
			if (!pending) requests.answered();
			desk.view = { mode: "shop", target: lastTarget };
			game.spawnNotificationPopup(`Terjual ${event.amount} × ${event.price} Zeny.`, PALE_GREEN);
			break;
		case "error":
			requests.answered();
			if (!slots) {
				desk.refused = game.buyingLocalDraft ?? desk.refused;
				game.buyingLocalDraft = null;
			}
			game.warn(REFUSALS[event.result] ?? "Buying Store ditolak server.");
			desk.view = shop ? { mode: "shop", target: lastTarget } : { mode: "home" };
	}
}
