// The own stall while it is open: what is left of its wares, and what it has brought.

import type { Ware } from "../../net/features/goods";
import type { Stall } from "../../net/features/stalls";
import { beside, button, list, type Parts, words } from "../../panels/parts";
import { type Desk, titled } from "../desk";

/** What has gone, by its place in the cart. */
export type Sales = Map<number, Ware>;

/** The server tells only what is left of each ware. Takes down what has gone since, and tells what it has brought. */
export function addSales(sales: Sales, before: Stall, now: Stall): number {
	let earned = 0;
	for (const ware of before.items) {
		const left = now.items.find(({ index }) => index === ware.index)?.amount ?? 0;
		const gone = ware.amount - left;
		if (gone <= 0) continue;
		sales.set(ware.index, { ...ware, amount: (sales.get(ware.index)?.amount ?? 0) + gone });
		earned += gone * ware.price;
	}
	return earned;
}

export function ownParts(desk: Desk, sales: Sales): Parts {
	const { game, window } = desk;
	const { vendingOwn: own } = game;
	if (!own && !sales.size) return [words("stallHint", "Menunggu senarai kedai daripada server...")];
	const left = own?.items.filter(({ amount }) => amount > 0) ?? [];
	const sold = [...sales.values()];
	const income = sold.reduce((sum, { amount, price }) => sum + amount * price, 0);
	const close = (): void => {
		if (!game.economySend({ type: "vendingClose" })) return;
		game.vendingOwn = null;
		window.close();
		game.tell("Arahan tutup kedai dihantar.");
	};
	return [
		titled("stallTitle", own?.title ?? "Semua barang sudah terjual.", ` | Zeny: ${game.charZeny}`),
		beside(
			own &&
				list(
					"stallWare",
					left.map((ware) => desk.row(ware)),
					{ heading: "ITEM DIJUAL", nothing: "Tiada item" },
				),
			list(
				"stallSold",
				sold.map((ware) => desk.row(ware)),
				{ heading: `TERJUAL | ${income} Zeny`, nothing: "Belum ada" },
			),
		),
		own && button("stallClose", "TUTUP KEDAI", close),
	];
}
