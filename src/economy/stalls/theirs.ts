// The stalls of others: which are near, their wares, and buying with a look at what one pays.

import { economyItemDetails, itemName } from "../../data/item-words";
import type { Ware } from "../../net/features/goods";
import type { Stall } from "../../net/features/stalls";
import { beside, button, type Parts, prose, words } from "../../panels/parts";
import { type Desk, shelf, titled } from "../desk";
import { WAITING } from "./own";

/**
 * Turns the stalls nearby, the wares of one stall and a last look at a purchase into panel parts,
 * all from one shared View. Picking a ware asks for an amount, which sets the purchase; buyParts
 * then shows the sum, and its confirming button sends the order. Handlers compare their own stall
 * with view.shown by identity, so one that runs after the player has turned to another stall
 * orders nothing.
 */
export interface View {
	/** Titles by keeper. */
	readonly signs: Map<number, string>;
	/** Whose wares the player looks at, and what is about to be bought of them. */
	shown: Stall | null;
	purchase: { ware: Ware; amount: number } | null;
}

/** What hangs over a stall without a title that can be read. */
export const NAMELESS = "Vending";

/**
 * Changes the view in place, because the handlers hold this same object. Both fields go together,
 * so a purchase chosen at one stall is never left standing beside another.
 */
export const look = (view: View, shown: Stall | null): void => void Object.assign(view, { shown, purchase: null });

export const nearbyParts = ({ game }: Desk, { signs }: View): Parts => [
	shelf(
		"stallNear",
		"KEDAI BERDEKATAN",
		[...signs]
			.sort(([one], [other]) => one - other)
			.map(([keeper, title]) => ({
				key: keeper,
				name: title || NAMELESS,
				act: () => game.openPlayerShop(keeper),
			})),
	),
	button("stallOwn", game.vendingOwn ? "Kedai saya" : "Buka kedai saya", () => game.startPlayerVending()),
];

export function buyParts(desk: Desk, view: View): Parts {
	const { game, busy } = desk;
	const { shown: stall, purchase } = view;
	if (!stall) return [words("stallHint", WAITING)];
	if (purchase) return purchaseParts(desk, view, stall, purchase);
	const left = stall.items.filter(({ amount }) => amount > 0);
	return [
		titled("stallTitle", stall.title, ` | Zeny: ${game.charZeny}`),
		shelf(
			"stallWare",
			"PILIH ITEM UNTUK BELI",
			left.map((ware) => ({ ...desk.row(ware, () => choose(desk, view, stall, ware)), enabled: !busy })),
		),
	];
}

function choose(desk: Desk, view: View, stall: Stall, ware: Ware): void {
	const { game } = desk;
	const take = (amount: number): void => {
		// The amount may come after the stall has been changed or closed.
		if (view.shown !== stall) return;
		// With 1000 Zeny and a price of 300, 4 units cost 1200 and are turned down, while 3 cost
		// 900 and go on to the last look. A sum equal to the player's Zeny passes.
		if (ware.price * amount > game.charZeny) game.warn("Zeny tidak cukup.");
		else view.purchase = { ware, amount };
	};
	desk.askAmount(() => `Jumlah beli ${itemName(ware)}:`, ware.amount, take);
}

function purchaseParts(desk: Desk, view: View, stall: Stall, purchase: NonNullable<View["purchase"]>): Parts {
	const { ware, amount } = purchase;
	const price = `BELI ${amount} unit × ${ware.price} Zeny\nJUMLAH: ${amount * ware.price} Zeny`;
	const giveUp = (): void => {
		view.purchase = null;
	};
	return [
		prose("stallThing", economyItemDetails(ware), { perPage: 14 }),
		words("stallPrice", price),
		beside(
			button("stallNo", "Batal", giveUp),
			button("stallYes", "SAHKAN BELI", () => buy(desk, view, stall, ware, amount), !desk.busy),
		),
	];
}

function buy({ game, window }: Desk, view: View, stall: Stall, { index }: Ware, amount: number): void {
	const { ownerId: target, uid } = stall;
	// When the order doesn't go out, the view and the window stay as they are, so the player can
	// press again.
	if (view.shown !== stall || !game.economySend({ type: "vendingBuy", target, uid, index, amount })) return;
	look(view, null);
	window.close();
	game.tell("Permintaan beli dihantar. Item/zeny dikemaskini oleh server.");
}
