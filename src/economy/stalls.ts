// The stalls of others: their signs, their wares, and buying with a look at what one pays.

import { itemName, itemSheet } from "../data/item-words";
import type { Gameplay } from "../game/gameplay";
import { isTrading } from "../net/features/dealings";
import type { Ware } from "../net/features/goods";
import type { Stall } from "../net/features/stalls";
import { PLAYER } from "../net/unit-kinds";
import { beside, button, list, type Parts, prose, words } from "../panels/parts";
import type { Desk } from "./desk";

declare module "../game/gameplay" {
	interface Gameplay {
		/** Asks for the wares of whoever has this account. */
		openPlayerShop(owner: number): void;
	}
}

const SIGN = { fill: "#364344ee", border: "#d5b65a" };
/** What hangs over a stall without a title that can be read. */
const NAMELESS = "Vending";

/**
 * Numbers without an entry, such as 3, get the general refusal in vendingResult.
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
/**
 * Also used when the keeper's sign goes while the player is looking at the wares.
 */
const CLOSED = 7;

export function installStalls(game: Gameplay, desk: Desk): void {
	const { window } = desk;
	/** Titles by keeper. */
	const signs = new Map<number, string>();
	/** Whose wares the player looks at, and what is about to be bought of them. */
	let shown: Stall | null = null;
	// Set once an amount has been accepted; from then on buyParts shows the confirmation instead
	// of the list.
	let purchase: { ware: Ware; amount: number } | null = null;

	// The one place where shown changes. It drops the purchase as well, so a ware of one stall
	// can't be confirmed at another.
	function look(stall: Stall | null): void {
		shown = stall;
		purchase = null;
	}

	// Called when a title arrives and when a unit is shown, so the sign gets hung whichever comes
	// first. An undefined title means no stall, while an empty one is a stall shown as NAMELESS.
	function hang(keeper: number): void {
		const title = signs.get(keeper);
		if (title === undefined) return;
		const board = { text: title || NAMELESS, ...SIGN, tapped: () => game.openPlayerShop(keeper) };
		game.hangSign(keeper, "stall", { board, at: "head", up: 90 });
	}

	function takeDown(keeper: number): void {
		// Called for each vanishing unit, so those without a sign stop here and cause no redraw.
		if (!signs.delete(keeper)) return;
		game.takeSign(keeper, "stall");
		if (desk.shows("vending")) window.redraw();
	}

	game.openPlayerShop = (owner) => {
		if (isTrading(game.tradeState) || game.vendingDraft || game.vendingOwn)
			return game.warn("Tutup transaksi sedia ada dahulu.");
		// If the request can't be sent, the stall looked at so far stays.
		if (!game.economySend({ type: "vendingList", target: owner })) return;
		// Clears the former stall first, so the window shows the waiting line until vendingShop
		// brings the new wares.
		look(null);
		game.showEconomyWindow("vendingBuy");
	};

	function choose(stall: Stall, ware: Ware): void {
		desk.askAmount(
			() => `Jumlah beli ${itemName(ware)}:`,
			ware.amount,
			(amount) => {
				// Another stall, or a newer list of the same one, may have arrived while the
				// amount was typed. The ware then belongs to an old list, and the answer is
				// dropped.
				if (shown !== stall) return;
				// The whole price counts: 3 units at 500 need 1500, so with 1200 Zeny no purchase
				// is begun.
				if (ware.price * amount > game.charZeny) game.warn("Zeny tidak cukup.");
				else purchase = { ware, amount };
			},
		);
	}

	function buy(stall: Stall, { index }: Ware, amount: number): void {
		const { ownerId: target, uid } = stall;
		// Nothing is cleared unless the request was sent, so the confirmation stays for another
		// try.
		if (shown !== stall || !game.economySend({ type: "vendingBuy", target, uid, index, amount })) return;
		look(null);
		window.close();
		game.tell("Permintaan beli dihantar. Item/zeny dikemaskini oleh server.");
	}

	function buyParts(): Parts {
		// The buttons keep this very object, and choose and buy compare it with shown when they
		// are used.
		const stall = shown;
		if (!stall) return [words("stallHint", "Menunggu senarai kedai daripada server...")];
		if (purchase) {
			const { ware, amount } = purchase;
			const price = `BELI ${amount} unit × ${ware.price} Zeny\nJUMLAH: ${amount * ware.price} Zeny`;
			return [
				prose("stallThing", itemSheet(ware), { perPage: 14 }),
				words("stallPrice", price),
				beside(
					button("stallNo", "Batal", () => (purchase = null)),
					button("stallYes", "SAHKAN BELI", () => buy(stall, ware, amount), !desk.busy),
				),
			];
		}
		// Wares that are sold out stay in the stall's list with amount 0 and are only left out of
		// the display.
		const left = stall.items.filter(({ amount }) => amount > 0);
		return [
			desk.titled(stall.title, ` | Zeny: ${game.charZeny}`),
			list(
				"stallWare",
				left.map((ware) => ({ ...desk.row(ware, () => choose(stall, ware)), enabled: !desk.busy })),
				{ heading: "PILIH ITEM UNTUK BELI", nothing: "Tiada item" },
			),
		];
	}

	// Sorted by the keeper's number, so rows don't change places with the order in which signs
	// arrive.
	const nearby = (): Parts => [
		list(
			"stallNear",
			[...signs]
				.sort(([one], [other]) => one - other)
				.map(([keeper, title]) => ({ key: keeper, name: title || NAMELESS, act: () => game.openPlayerShop(keeper) })),
			{ heading: "KEDAI BERDEKATAN", nothing: "Tiada kedai berdekatan." },
		),
		button("stallOwn", game.vendingOwn ? "Kedai saya" : "Buka kedai saya", () => game.startPlayerVending()),
	];

	desk.add({
		vending: { title: "KEDAI PEMAIN", parts: nearby },
		vendingBuy: { title: "BELI VENDING", parts: buyParts },
	});

	// Titles are forgotten too, so a unit shown afterwards gets a sign only when its title has
	// been sent again.
	function leave(): void {
		look(null);
		signs.clear();
	}

	game.addFeature({
		actions: [
			{
				...{ id: "vending", name: "Vending", icon: "act_loot.png", category: "Interaction" },
				desc: "Buka kedai daripada cart dengan skill Vending, atau beli daripada kedai pemain.",
				does: () => game.showEconomyWindow("vending"),
			},
		],
		commands: { "/vending": (rest) => !rest && game.showEconomyWindow("vending") },
		enter: leave,
		unitShown: ({ serverId }) => hang(serverId),
		unitTapped(player) {
			// Other kinds of unit and players on a PvP map are left alone. If the game has no
			// isServerPvpMap, it counts as not PvP.
			if (player.serverKind !== PLAYER || game.isServerPvpMap?.()) return false;
			if (signs.has(player.serverId)) game.openPlayerShop(player.serverId);
			else {
				// A player without a stall becomes the target, which the trade action named in the
				// message needs.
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
				// Only the keeper of the stall being looked at matters. It is forgotten even if
				// its window is closed, but the warning is given only when the window was open.
				if (shown?.ownerId !== id) return;
				look(null);
				if (!desk.shows("vendingBuy")) return;
				window.close();
				game.warn(ANSWERS[CLOSED]!);
			},
			vanish: ({ id }) => takeDown(id),
			// The stall is set before the window is shown, because buyParts reads it while
			// drawing.
			vendingShop({ shop }) {
				look(shop);
				desk.lookAway();
				game.showEconomyWindow("vendingBuy");
			},
			vendingResult({ result }) {
				desk.answered("vendingBuy");
				// Whatever the result, the list may no longer be right, so it has to be asked for
				// again.
				look(null);
				if (desk.shows("vendingBuy")) window.close();
				game.warn(ANSWERS[result] ?? "Belian ditolak server.");
			},
			warp: leave,
			disconnect: leave,
		},
	});
}
