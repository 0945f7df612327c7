// The cart and the bag side by side, and what goes from one into the other.

import { itemName } from "../data/item-words";
import type { Gameplay } from "../game/gameplay";
import type { ServerEvents } from "../net/events";
import type { ServerItem } from "../net/features/bag";
import { button, type Row, words } from "../panels/parts";
import { type Desk, shelf, shelves } from "./desk";

declare module "../game/gameplay" {
	interface Gameplay {
		/** The cart as the server has told of it last; null before that. */
		cartState: ServerEvents["cart"] | null;
	}
}

/**
 * Both the command's type and the side it takes from: cartPut looks in the bag, cartGet in the
 * cart.
 */
type Way = "cartPut" | "cartGet";

/**
 * Remembers the row that a transfer takes from, since the confirmation is read off that row and
 * not off the one it arrives in.
 */
interface Transfer {
	way: Way;
	index: number;
	itemId: number;
	/** What must be left of it at most when it has arrived. */
	rest: number;
}

const TOO_HEAVY = 0;
const UNSURE = "Semak jumlah bag/cart sebelum pindah lagi.";

export function installCart(game: Gameplay, desk: Desk): void {
	const { window } = desk;
	// Null when no transfer is waited for. One place is enough, because mayMove refuses a second
	// while the desk is busy.
	let transfer: Transfer | null = null;
	game.cartState = null;

	/** Where it lies now; whatever has changed there since isn't meant any more. */
	const rowOf = (way: Way, index: number, itemId: number): ServerItem | undefined => {
		const rows = way === "cartPut" ? game.serverInventoryItems : (game.cartState?.items ?? []);
		// An index can come to hold another thing, so the item must match as well. Worn things
		// aren't found and so can't be moved.
		return rows.find((row) => row.index === index && row.itemId === itemId && !row.wear);
	};
	// Asked when the rows are drawn and again when the amount is answered, as a trade or a stall
	// may have begun in between.
	const mayMove = (): boolean => Boolean(game.cartState?.active) && !desk.busy && !game.tradeState && !game.vendingOwn;

	// The item is as it was when its row was drawn, so the row is looked up afresh and must still
	// hold the amount. Moving 4 out of 10 leaves a rest of 6. Nothing is remembered if the command
	// didn't go out.
	function move(way: Way, { index, itemId }: ServerItem, amount: number): void {
		const row = rowOf(way, index, itemId);
		if (!row || row.amount < amount || !mayMove()) return;
		if (game.economySend({ type: way, index, amount })) transfer = { way, index, itemId, rest: row.amount - amount };
	}

	// Names both ways, so the desk is freed whichever of them it waited for.
	function letGo(): void {
		transfer = null;
		desk.answered("cartPut", "cartGet");
	}

	/** The server confirms a transfer by what the bag and the cart hold. */
	function checkEconomyTransfer(): void {
		if (!transfer) return;
		const { way, index, itemId, rest } = transfer;
		// With a rest of 6, a row still at 10 keeps waiting; 6 or fewer ends it. A row that has
		// vanished counts as 0, which is how moving a whole pile is confirmed.
		if ((rowOf(way, index, itemId)?.amount ?? 0) <= rest) letGo();
	}

	const rowsOf = (way: Way, items: readonly ServerItem[]): Row[] =>
		items
			.filter(({ wear }) => !wear)
			.map((item) => {
				const ask = (): void =>
					desk.askAmount(
						() => `Jumlah ${itemName(item)}:`,
						item.amount,
						(amount) => move(way, item, amount),
					);
				// The desk's row says nothing of being enabled, so it is added here, anew with
				// every drawing.
				return { ...desk.row(item, ask), enabled: mayMove() };
			});

	// Without a cart state all fields are undefined, and the advice is shown. Weights are shown as
	// a tenth: 80000 reads as 8000.
	function standing(): string {
		const { active, count, maximum, weight, maxWeight } = game.cartState ?? {};
		return active
			? `Cart ${count}/${maximum} | Berat ${weight! / 10}/${maxWeight! / 10}`
			: "Pasang cart melalui Kafra. Belajar Pushcart jika diperlukan oleh server.";
	}

	desk.add({
		cart: {
			title: "CART",
			parts: () => [
				words("cartCount", standing()),
				shelves(
					shelf("cartBag", "BAG → CART", rowsOf("cartPut", game.serverInventoryItems)),
					shelf("cartHeld", "CART → BAG", rowsOf("cartGet", game.cartState?.items ?? [])),
				),
				button("cartVending", "Buka Vending", () => game.startPlayerVending()),
			],
			unanswered: { cartPut: UNSURE, cartGet: UNSURE },
		},
	});

	game.addFeature({
		actions: [
			{
				id: "cart",
				name: "Cart",
				icon: "act_loot.png",
				category: "Interaction",
				desc: "Pindah item antara bag dan cart yang dipasang melalui Kafra.",
				does: () => desk.turnTo("cart"),
			},
		],
		commands: { "/cart": (rest) => !rest && desk.turnTo("cart") },
		// Neither the old cart nor a transfer still waited for carries over.
		enter() {
			game.cartState = null;
			transfer = null;
		},
		hears: {
			cart(cart) {
				// Must come before the check, which for cartGet reads the rows of this very state.
				game.cartState = cart;
				checkEconomyTransfer();
				if (desk.shows("cart") || desk.shows("vendingDraft")) window.redraw();
			},
			inventory() {
				checkEconomyTransfer();
				if (desk.shows("cart")) window.redraw();
			},
			cartError({ result }) {
				// Frees the desk before the redraw, so that the rows can be pressed again. A
				// result other than TOO_HEAVY is told as a full cart.
				letGo();
				game.warn(result === TOO_HEAVY ? "Cart terlalu berat." : "Cart penuh.");
				window.redraw();
			},
		},
	});
}
