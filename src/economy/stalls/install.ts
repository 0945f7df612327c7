// Stalls, the player's own and those of others: how one comes to them, their signs, and what the server tells of them.

import type { Gameplay } from "../../game/gameplay";
import type { ServerEvents } from "../../net/events";
import type { Stall } from "../../net/features/stalls";
import { PLAYER } from "../../net/unit-kinds";
import { extend } from "../../shell/extend";
import type { Desk } from "../desk";
import { type Draft, draftParts, open, useSkill, VENDING } from "./draft";
import { addSales, ownParts, type Sales } from "./own";
import { buyParts, look, NAMELESS, nearbyParts, type View } from "./theirs";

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

const ANSWERS: Readonly<Record<number, string>> = {
	0: "Belian selesai.",
	1: "Zeny tidak cukup.",
	2: "Bag terlalu berat.",
	4: "Stok tidak cukup.",
	5: "Tutup trade dahulu.",
	6: "Kedai berubah. Buka semula.",
	7: "Kedai sudah tutup.",
};
const CLOSED = 7;

function installOwn(game: Gameplay, desk: Desk): void {
	const { window } = desk;
	let sales: Sales = new Map();
	game.vendingDraft = null;
	game.vendingOwn = null;

	game.startPlayerVending = () => {
		if (desk.waitsFor("skill")) return;
		if (game.vendingOwn) game.showEconomyWindow("vendingOwn");
		else if (game.vendingDraft) game.showEconomyWindow("vendingDraft");
		else if (game.tradeState) game.warn("Tutup trade dahulu.");
		else useSkill(game);
	};

	function leaveDraft(): void {
		const { vendingDraft: draft } = game;
		if (draft && !desk.busy && (draft.spent || game.economySend({ type: "vendingCancel" }))) game.vendingDraft = null;
		window.close();
	}

	desk.add({
		vendingDraft: {
			title: "SEDIAKAN VENDING",
			parts: () => draftParts(desk),
			out: { act: leaveDraft },
			unanswered: {
				skill: "Jawapan Vending belum diterima. Semak menu sebelum cuba semula.",
				vendingOpen: "Kedai belum dibuka. Semak draf dan cuba semula.",
			},
		},
		vendingOwn: { title: "KEDAI SAYA", parts: () => ownParts(desk, sales) },
	});

	function leave(): void {
		game.vendingDraft = null;
		game.vendingOwn = null;
		sales = new Map();
	}

	function hearOwn({ shop }: ServerEvents["vendingOwn"]): void {
		const before = game.vendingOwn;
		game.vendingOwn = shop;
		game.vendingDraft = null;
		desk.answered("vendingOpen");
		if (before) {
			const earned = addSales(sales, before, shop);
			if (earned && !desk.shows("vendingOwn")) game.tell(`Kedai: +${earned} Zeny`);
			if (desk.shows("vendingOwn")) window.redraw();
			return;
		}
		sales = new Map();
		// The keeper sees what everybody sees, and has a way back to the wares.
		const board = { text: shop.title, ...SIGN, tapped: () => game.showEconomyWindow("vendingOwn") };
		game.hangSign(game.charAccountId, "stall", { board, at: "head", up: 90 });
		if (game.economyMode === "vendingDraft" || game.economyMode === "vendingOwn") game.showEconomyWindow("vendingOwn");
	}

	/** The server lets nobody walk away from an open stall, and doesn't say so. */
	extend(game, "requestServerWalk", (next) => (x, z, forPickup) => {
		if (game.vendingOwn) game.warn("Kedai masih dibuka. Tutup dahulu melalui Action Vending.");
		next(x, z, forPickup);
	});

	game.addFeature({
		enter: leave,
		refused({ type }) {
			if (type === "vendingOpen" && game.vendingDraft) game.vendingDraft.spent = false;
		},
		hears: {
			vendingPrepare({ slots }) {
				const isAwaited = desk.answered("skill");
				// What was laid out for an opening that came to nothing is still there.
				const { title = `Kedai ${game.charName}`, items = [], opens } = game.vendingDraft ?? {};
				const draft = { slots, title, items: items.slice(0, slots), spent: false };
				game.vendingDraft = draft;
				game.showEconomyWindow("vendingDraft");
				if (opens && isAwaited) open(game, draft);
			},
			skillFail({ skill }) {
				if (skill !== VENDING) return;
				desk.answered("skill");
				window.redraw();
			},
			vendingOwn: hearOwn,
			vendingOpenResult({ result }) {
				if (!result) return;
				desk.answered("vendingOpen");
				window.redraw();
				game.warn("Server menolak vending. Semak cart, skill, slot dan had zeny.");
			},
			vendingCloseSent() {
				if (game.vendingOwn) game.tell("Semua barang sudah terjual.");
				game.vendingOwn = null;
				game.takeSign(game.charAccountId, "stall");
				window.redraw();
			},
			warp: leave,
			disconnect: leave,
		},
	});
}

function installTheirs(game: Gameplay, desk: Desk): void {
	const { window } = desk;
	const view: View = { signs: new Map(), asked: 0, shown: null, purchase: null };
	const { signs } = view;

	function hang(keeper: number): void {
		const title = signs.get(keeper);
		if (title === undefined) return;
		const board = { text: title || NAMELESS, ...SIGN, tapped: () => game.openPlayerShop(keeper) };
		game.hangSign(keeper, "stall", { board, at: "head", up: 90 });
	}

	function takeDown(keeper: number): void {
		if (!signs.delete(keeper)) return;
		game.takeSign(keeper, "stall");
		if (desk.shows("vending")) window.redraw();
	}

	game.openPlayerShop = (owner) => {
		if (game.tradeState || game.vendingDraft || game.vendingOwn) return game.warn("Tutup transaksi sedia ada dahulu.");
		if (!game.economySend({ type: "vendingList", target: owner })) return;
		look(view, null);
		view.asked = owner;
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
				does: () => game.showEconomyWindow("vending"),
			},
		],
		commands: { "/vending": (rest) => !rest && game.showEconomyWindow("vending") },
		enter: leave,
		refused({ type }) {
			if (type === "vendingList" && desk.shows("vendingBuy") && !view.shown) window.close();
		},
		unitShown: ({ serverId }) => hang(serverId),
		unitTapped(player) {
			if (player.serverKind !== PLAYER || game.isServerPvpMap?.()) return false;
			if (signs.has(player.serverId)) game.openPlayerShop(player.serverId);
			else {
				game.targetMonster = player;
				game.tell(`${player.name} — gunakan Action Trade untuk bertukar item.`);
			}
			return true;
		},
		hears: {
			vendingBoard({ id, title }) {
				signs.set(id, title);
				hang(id);
				if (desk.shows("vending")) window.redraw();
			},
			vendingBoardGone({ id }) {
				takeDown(id);
				if (view.shown?.ownerId !== id) return;
				look(view, null);
				if (!desk.shows("vendingBuy")) return;
				window.close();
				game.warn(ANSWERS[CLOSED]!);
			},
			vanish: ({ id }) => takeDown(id),
			vendingShop({ shop }) {
				// Whoever has turned to something else meanwhile, or to another stall, isn't called back.
				if (!desk.shows("vendingBuy") || shop.ownerId !== view.asked) return;
				look(view, shop);
				desk.lookAway();
				game.showEconomyWindow("vendingBuy");
			},
			vendingResult({ result }) {
				desk.answered("vendingBuy");
				look(view, null);
				if (desk.shows("vendingBuy")) window.close();
				game.warn(ANSWERS[result] ?? "Belian ditolak server.");
			},
			warp: leave,
			disconnect: leave,
		},
	});
}

export function installStalls(game: Gameplay, desk: Desk): void {
	installOwn(game, desk);
	installTheirs(game, desk);
}
