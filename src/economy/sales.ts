// What the own stall has sold. The server tells only what is left of each ware.

import type { Ware } from "../net/features/goods";
import type { Stall } from "../net/features/stalls";

/** By the place in the cart; `amount` is what has gone. */
export type Sales = Map<number, Ware>;

/** Takes down what has gone between two looks at the stall, and tells what it has brought. */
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
