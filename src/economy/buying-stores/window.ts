// Which view of stores that buy is open: what the server waits for comes before what the player has turned to.

import type { BuyingRequest, BuyingStores } from "../../net/features/buying-stores/state";
import { button, type Parts, words } from "../../panels/parts";
import { type Desk, inTurn, look, show, WIDE } from "./desk";
import { draftParts, ownParts, pickParts, reviewParts, stopParts } from "./own-store";
import { homeParts, saleParts, shopParts } from "./their-stores";

export const storeParts = (desk: Desk): Parts => [
	words("buyingStatus", status(desk.game.buyingStore), { most: 2 }),
	...viewParts(desk),
];

/**
 * A pending request that is uncertain gets its own words before the plain wait is considered. An
 * unknown wallet shows as dots, while a wallet of 0 shows as 0.
 */
function status({ wallet, pending }: BuyingStores): string {
	const now = pending?.uncertain
		? "Status belum diketahui; semak sebelum cuba lagi."
		: pending
			? "Menunggu jawapan server…"
			: "Harga dan stok ikut server.";
	return `Zeny: ${wallet ?? "…"} · ${now}`;
}

/**
 * The first line that fits wins, so the order is the rule. A view whose draft or own store is gone
 * falls through to a later line instead of drawing from null.
 */
function viewParts(desk: Desk): Parts {
	const { game, view, lastTarget } = desk;
	const { pending, own } = game.buyingStore;
	const { buyingLocalDraft: draft } = game;
	// Stands before everything else: no other view, and so no other order, can be reached while
	// the outcome of the last one is unknown.
	if (pending?.uncertain) return uncertainParts(desk, pending);
	if (view.mode === "stop" && own) return stopParts(desk, own);
	if (view.mode === "discard") return discardParts(desk);
	if (view.mode === "sellReview") return saleParts(desk, view);
	if (draft && view.mode === "review") return reviewParts(desk, draft);
	if (draft && view.mode === "draft") return draftParts(desk, draft);
	if (draft && view.mode === "pick") return pickParts(desk, draft);
	// Below the views of a draft and of a sale, but above shop and home: whoever keeps a store
	// gets it here even if the view still says shop.
	if (own) return ownParts(desk, own);
	if (view.mode === "shop") return shopParts(desk, view.target);
	// While a sale is pending the player stays at the store they sold to, also when the view has
	// moved on.
	return pending?.kind === "sell" ? shopParts(desk, lastTarget) : homeParts(desk);
}

/**
 * A request without a target of its own falls back to the store looked at last. Sales and lists
 * can be cleared up by looking again; any other kind is offered a close instead.
 */
function uncertainParts(desk: Desk, { kind, target = desk.lastTarget }: BuyingRequest): Parts {
	const { game, requests } = desk;
	const { draftId } = game.buyingStore;
	const isFree = !requests.current;
	// Without a draft the field is left out altogether, not sent as null.
	const close = (): void => void requests.send({ type: "buyingClose", ...(draftId === null ? {} : { draftId }) });
	return [
		words("buyingHint", "Jawapan belum diterima. Jangan hantar transaksi yang sama sekali lagi."),
		kind === "sell" || kind === "list"
			? button("buyingAgain", "Semak kedai semula", () => look(desk, target), isFree, WIDE)
			: button("buyingGiveUp", "Tutup persediaan / kedai", close, isFree, WIDE),
	];
}

function discardParts(desk: Desk): Parts {
	const { game, requests, window } = desk;
	const { draftId } = game.buyingStore;
	const discard = (): void => {
		// Read before the window closes, so that nothing done to the desk by closing changes what
		// follows.
		const then = desk.afterDiscard;
		// Without a draft, or when the command doesn't go out, the question stays open and what
		// was to come afterwards doesn't run.
		if (draftId === null || !requests.send({ type: "buyingClose", draftId })) return;
		// The draft stays until the session has closed it: the order may still be refused.
		window.close();
		then?.();
	};
	return [
		words("buyingHint", "Batalkan persediaan kedai?\nLesen yang sudah digunakan tidak dipulangkan oleh server."),
		inTurn(desk, "buyingDiscard", "Ya, batalkan persediaan", discard),
		button("buyingBack", "Kembali kepada draf", () => show(desk, { mode: "draft" }), true, WIDE),
	];
}
