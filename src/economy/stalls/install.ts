// Stalls, the player's own and those of others: how one comes to them, their signs, and what the server tells of them.

import type { Gameplay } from "../../game/gameplay";
import { type Stall, VENDING } from "../../net/features/stalls";
import { PLAYER } from "../../net/unit-kinds";
import type { Desk } from "../desk";
import { type Draft, draftParts } from "./draft";
import { ownParts } from "./own";
import { buyParts, look, NAMELESS, nearbyParts, type View } from "./theirs";

/**
 * The own stall and its draft lie on the game, because the drawing functions read them there and
 * openPlayerShop refuses while either exists.
 */
declare module "../../game/gameplay" {
	interface Gameplay {
		vendingDraft: Draft | null;
		vendingOwn: Stall | null;
		/** Opens the own stall or its draft, or begins one with the skill. */
		startPlayerVending(): void;
		/** Asks for the wares of whoever has this account. */
		openPlayerShop(owner: number): void;
	}
}

const SIGN = { fill: "#364344ee", border: "#d5b65a" };

/**
 * Results missing here, such as 3, get the general refusal.
 */
const ANSWERS: Readonly<Record<number, string>> = {
	0: "Belian selesai.",
	1: "Zeny tidak cukup.",
	2: "Bag terlalu berat.",
	4: "Stok tidak cukup.",
	5: "Tutup trade dahulu.",
	6: "Kedai berubah. Buka semula.",
	7: "Kedai sudah tutup.",
};
const UNANSWERED = "Jawapan Vending belum diterima. Semak menu sebelum cuba semula.";

function installOwn(game: Gameplay, desk: Desk): void {
	const { window } = desk;
	game.vendingDraft = null;
	game.vendingOwn = null;

	game.startPlayerVending = () => {
		// A second tap before the answer would send the skill twice.
		if (desk.waitsFor("skill")) return;
		// What already exists comes first: an open stall, then a draft. Only without both are the
		// trade, the skill level and the cart checked.
		if (game.vendingOwn) return game.showEconomyWindow("vendingOwn");
		if (game.vendingDraft) return game.showEconomyWindow("vendingDraft");
		if (game.tradeState) return game.warn("Tutup trade dahulu.");
		const level = game.serverSkillLevels.get(VENDING)?.level;
		// An unknown skill gives undefined and level 0 is falsy, so both end in the same warning
		// as a missing cart.
		if (!level || !game.cartState?.active) return game.warn("Vending memerlukan skill Vending dan cart melalui Kafra.");
		desk.answered();
		game.economySend({ type: "skill", skill: VENDING, level, target: game.charAccountId });
	};

	function leaveDraft(): void {
		// The draft goes only if the cancelling was sent. While an answer is awaited it is kept,
		// so a stall that opens after all is still handled; the window closes in each case.
		if (game.vendingDraft && !desk.busy && game.economySend({ type: "vendingCancel" })) game.vendingDraft = null;
		window.close();
	}

	desk.add({
		vendingDraft: {
			title: "SEDIAKAN VENDING",
			// Wrapped in a function, so each drawing reads the draft and the desk as they are
			// then.
			parts: () => draftParts(desk),
			out: { act: leaveDraft },
			unanswered: { skill: UNANSWERED, vendingOpen: UNANSWERED },
		},
		vendingOwn: { title: "KEDAI SAYA", parts: () => ownParts(desk) },
	});

	function leave(): void {
		game.vendingDraft = null;
		game.vendingOwn = null;
	}

	/** The server has refused what the draft was for. */
	function dropDraft(): void {
		// With the draft already gone, leaveDraft would find nothing to cancel, so no
		// vendingCancel follows a refusal.
		game.vendingDraft = null;
		if (desk.shows("vendingDraft")) window.close();
	}

	game.addFeature({
		enter: leave,
		hears: {
			vendingPrepare({ slots }) {
				desk.answered();
				// Each use of the skill begins with an empty list and the standard title. Being a
				// new object, it also makes layOut ignore prompts opened for an earlier draft.
				game.vendingDraft = { slots, title: `Kedai ${game.charName}`, items: [] };
				game.showEconomyWindow("vendingDraft");
			},
			skillFail({ skill }) {
				// Other skills fail too, and they must not cost the player the draft.
				if (skill !== VENDING) return;
				desk.answered();
				dropDraft();
			},
			vendingOwn({ shop }) {
				desk.answered();
				// Stall and draft are switched before the window is shown, as ownParts draws from
				// the new state.
				game.vendingOwn = shop;
				game.vendingDraft = null;
				// Opens by itself only for a player who was at the draft or the own stall; others
				// keep the window they have.
				if (game.economyMode === "vendingDraft" || game.economyMode === "vendingOwn")
					game.showEconomyWindow("vendingOwn", true);
			},
			vendingOpenResult({ result }) {
				// 0 is no refusal. The draft then waits for vendingOwn, which brings the opened
				// stall.
				if (!result) return;
				desk.answered();
				dropDraft();
				game.warn("Server menolak vending. Semak cart, skill, slot dan had zeny.");
			},
			vendingCloseSent() {
				game.vendingOwn = null;
				window.redraw();
			},
			warp: leave,
			disconnect: leave,
		},
	});
}

function installTheirs(game: Gameplay, desk: Desk): void {
	const { window } = desk;
	// One object shared by the drawing functions and the handlers below. look changes it in place,
	// so it must not be replaced.
	const view: View = { signs: new Map(), shown: null, purchase: null };
	// The same map as view.signs, which is why leave clears it instead of setting a new one.
	const { signs } = view;

	// Runs when a title arrives and when a unit is shown, so their order doesn't matter. An empty
	// title still gets a sign, with NAMELESS on it; an undefined one means there is no stall.
	function renderVendingBoard(keeper: number): void {
		const title = signs.get(keeper);
		if (title === undefined) return;
		const board = { text: title || NAMELESS, ...SIGN, tapped: () => game.openPlayerShop(keeper) };
		game.hangSign(keeper, "stall", { board, at: "head", up: 90 });
	}

	function takeDown(keeper: number): void {
		// vanish comes here for units without a stall as well; they end at this line without a
		// redraw.
		if (!signs.delete(keeper)) return;
		game.takeSign(keeper, "stall");
		if (desk.shows("vending")) window.redraw();
	}

	game.openPlayerShop = (owner) => {
		// Another deal or an own stall has to be finished first, so two dealings don't overlap.
		if (game.tradeState || game.vendingDraft || game.vendingOwn) return game.warn("Tutup transaksi sedia ada dahulu.");
		if (!game.economySend({ type: "vendingList", target: owner })) return;
		desk.answered();
		// Drops the former stall only after the request was sent, so its wares aren't shown while
		// the new ones are on their way.
		look(view, null);
		game.showEconomyWindow("vendingBuy");
	};

	desk.add({
		vending: { title: "KEDAI PEMAIN", parts: () => nearbyParts(desk, view) },
		vendingBuy: { title: "BELI VENDING", parts: () => buyParts(desk, view) },
	});

	function leave(): void {
		look(view, null);
		signs.clear();
	}

	game.addFeature({
		actions: [
			{
				id: "vending",
				name: "Vending",
				icon: "act_loot.png",
				category: "Interaction",
				desc: "Buka kedai daripada cart dengan skill Vending, atau beli daripada kedai pemain.",
				does: () => desk.turnTo("vending"),
			},
		],
		commands: { "/vending": (rest) => !rest && desk.turnTo("vending") },
		enter: leave,
		unitShown: ({ serverId }) => renderVendingBoard(serverId),
		unitTapped(player) {
			// Gives false without doing anything for other units and on PvP maps; without
			// isServerPvpMap the map counts as not PvP.
			if (player.serverKind !== PLAYER || game.isServerPvpMap?.()) return false;
			if (signs.has(player.serverId)) game.openPlayerShop(player.serverId);
			else {
				// Without a stall the player becomes the target, ready for the trade action that
				// the message names.
				game.targetMonster = player;
				game.tell(`${player.name} — gunakan Action Trade untuk bertukar item.`);
			}
			return true;
		},
		hears: {
			vendingBoard({ id, title }) {
				signs.set(id, title);
				renderVendingBoard(id);
				if (desk.shows("vending")) window.redraw();
			},
			vendingBoardGone({ id }) {
				takeDown(id);
				// The stall looked at is dropped only if it belongs to this keeper; signs of
				// others going down don't disturb it.
				if (view.shown?.ownerId !== id) return;
				look(view, null);
				if (desk.shows("vendingBuy")) window.close();
			},
			vanish: ({ id }) => takeDown(id),
			vendingShop({ shop }) {
				desk.answered();
				// Set before the window is shown, since buyParts draws from view. It also ends a
				// purchase begun from an older list.
				look(view, shop);
				desk.lookAway();
				game.showEconomyWindow("vendingBuy");
			},
			vendingResult({ result }) {
				// Success or not, the wares seen so far may be out of date, so they are forgotten
				// and the window closes.
				look(view, null);
				if (desk.shows("vendingBuy")) window.close();
				game.warn(ANSWERS[result] ?? "Belian ditolak server.");
			},
			warp: leave,
			disconnect: leave,
		},
	});
}

/**
 * startPlayerVending and openPlayerShop exist on the game only after this has run.
 */
export function installStalls(game: Gameplay, desk: Desk): void {
	installOwn(game, desk);
	installTheirs(game, desk);
}
