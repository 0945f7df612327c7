// Who keeps a stall fills it anew each day, and opens it where they sit.

import type { Item } from "../../people";
import { goodsNamed } from "../../rules/items";
import { FIRST_INDEX } from "../../world/bag";
import { closeStall, offerStall } from "../../world/stall";
import type { Neighbour } from "../neighbours";
import type { Habit } from "./all";

declare module "../household" {
	interface Resident {
		/** The day for which the stall was filled. */
		stocked?: number;
	}
}

const TOP_VENDING = 10;

/**
 * The order of sells becomes the order of the cart, and settles relies on that to find the prices.
 */
const waresOf = ({ stall }: Neighbour): Item[] =>
	Object.entries(stall?.sells ?? {}).map(([name, [amount]]) => ({ id: goodsNamed(name).id, amount, worn: 0 }));

export const stall: Habit = {
	settles(home, resident) {
		const { player, who } = resident;
		const { cart } = player.character;
		if (!who.stall || !cart) return;
		// Compared as the day of the month: going from the 4th to the 5th at midnight brings fresh
		// goods.
		const today = new Date(home.world.setting.date()).getDate();
		if (resident.stocked !== today) {
			// Closed before the cart is refilled, so no open stall stands over goods that are
			// being replaced.
			closeStall(home.world, player);
			resident.stocked = today;
			cart.holds = waresOf(who);
		}
		// A stall already open is left alone, and one that is sold out stays shut until the next
		// day's filling.
		if (player.stall || !cart.holds.some(Boolean)) return;
		const prices = Object.values(who.stall.sells).map(([, price]) => price);
		// Empty places are skipped but still counted. With the first ware gone, the second keeps
		// position 1 and so its own price.
		const items = cart.holds.flatMap((item, at) =>
			item ? [{ index: at + FIRST_INDEX, amount: item.amount, price: prices[at]! }] : [],
		);
		offerStall(player, TOP_VENDING);
		home.ask(resident, "OpenVending", { title: who.stall.title, open: 1, items });
	},
	rises: (home, { player }) => closeStall(home.world, player),
};
