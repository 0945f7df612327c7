// The own stall while it is open.

import { button, type Parts, words } from "../../panels/parts";
import { type Desk, shelf, titled } from "../desk";

export const WAITING = "Menunggu senarai kedai daripada server...";

export function ownParts(desk: Desk): Parts {
	const { game, window } = desk;
	const { vendingOwn: own } = game;
	if (!own) return [words("stallHint", WAITING)];
	const close = (): void => {
		// The stall is one's own until the order has gone out: it may still be refused.
		if (!game.economySend({ type: "vendingClose" })) return;
		window.close();
		game.tell("Arahan tutup kedai dihantar.");
	};
	const left = own.items.filter(({ amount }) => amount > 0);
	return [
		titled("stallTitle", own.title, ` | Zeny: ${game.charZeny}`),
		shelf(
			"stallOwnWare",
			"ITEM DIJUAL",
			left.map((ware) => desk.row(ware)),
		),
		button("stallClose", "TUTUP KEDAI", close),
	];
}
