// Trading face to face: how one comes to it, and what becomes of it when the server tells something new.

import type { Actor } from "../../game/actors";
import type { Gameplay } from "../../game/gameplay";
import type { Trade } from "../../net/features/trade";
import { PLAYER } from "../../net/unit-kinds";
import { PALE_GREEN, YELLOW } from "../../shell/colors";
import type { Desk } from "../desk";
import { ask, stateOf, tradeParts, type View } from "./window";
import { closingWords, isDone, refusalWords } from "./words";

/**
 * Ties the trade window to the game: menu action, chat command and player menu lead into it, and
 * the server's events drive it. What the server says goes into game.tradeState, what the player
 * does into one view object shared with tradeParts. Each new state replaces the old one before the
 * window is shown, and an end, a warp, a disconnect or an entry clears both.
 */
declare module "../../game/gameplay" {
	interface Gameplay {
		/** The trade as the server has told of it last. */
		tradeState: Trade | null;
	}
}

export function installTrade(game: Gameplay, desk: Desk): void {
	const { window } = desk;
	const view: View = { reviewed: "", picking: false, listed: new Set() };
	game.tradeState = null;

	function cancel(): void {
		const { tradeState: trade } = game;
		// A trade already being cancelled gets no second order. The window closes either way, and
		// tradeState stays until the server's answer clears it.
		if (trade && trade.status !== "cancelling") game.economySend({ type: "tradeCancel" });
		window.close();
	}

	desk.add({
		trade: { title: "TRADE", parts: (room) => tradeParts(desk, view, room), out: { text: "Batal trade", act: cancel } },
	});

	/** Somebody whom one could ask has come or gone. */
	function relist({ serverKind }: Actor): void {
		if (serverKind === PLAYER && !game.tradeState && desk.shows("trade")) window.redraw();
	}

	const settle = (): boolean => desk.answered("tradeRequest", "tradeAdd", "tradeLock", "tradeCommit");

	function forget(): void {
		game.tradeState = null;
		// Emptied in place, because tradeParts and its handlers hold this same view.
		view.reviewed = "";
		view.picking = false;
	}

	function hear(trade: Trade): void {
		// Kept for the comparison below, since the next line overwrites it. A first state, another
		// trade or another offer version voids the look; the same id and version keep it.
		const before = game.tradeState;
		game.tradeState = trade;
		settle();
		if (!before || stateOf(before) !== stateOf(trade)) {
			view.reviewed = "";
			desk.lookAway();
		}
		game.showEconomyWindow("trade", true);
	}

	game.addFeature({
		actions: [
			{
				id: "trade",
				name: "Trade",
				icon: "act_heart.png",
				category: "Interaction",
				desc: "Tukar item/zeny dengan pemain berdekatan. Kunci tawaran dan sahkan pertukaran.",
				does: () => desk.turnTo("trade"),
			},
		],
		commands: { "/trade": (rest) => !rest && desk.turnTo("trade") },
		forPlayer: [
			{
				id: "trade",
				label: "Trade",
				mayDo: () => !game.tradeState && !game.vendingOwn && !game.vendingDraft,
				does: (player) => ask(game, player),
			},
		],
		enter: forget,
		/** Whatever kept the yes from going out wants another look. */
		refused({ type }) {
			if (type === "tradeCommit") view.reviewed = "";
		},
		// Somebody already listed needs no new row, so only an unlisted unit leads to a redraw.
		unitShown: (unit) => view.listed.has(unit) || relist(unit),
		unitGone: (unit) => view.listed.has(unit) && relist(unit),
		hears: {
			tradeState: ({ trade }) => hear(trade),
			tradeClosed(closed) {
				settle();
				game.spawnNotificationPopup(closingWords(closed), isDone(closed) ? PALE_GREEN : YELLOW);
				// Cleared before the window closes, so no ended trade is left for a later opening
				// to show.
				forget();
				if (desk.shows("trade")) window.close();
			},
			tradeError: ({ result }) => game.warn(refusalWords(result)),
			warp: forget,
			disconnect: forget,
			inventory: () => desk.shows("trade") && view.picking && window.redraw(),
		},
	});
}
