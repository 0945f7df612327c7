// Who collects things keeps a store that buys them, with a purse that is filled anew each day.

import { goodsNamed } from "../../rules/items";
import { closeBuyingStore, openBuyingStore } from "../../world/buying-store";
import type { Habit } from "./all";

declare module "../household" {
	interface Resident {
		/** The day for which the purse was filled. */
		purseFilled?: number;
	}
}

export const store: Habit = {
	settles(home, resident) {
		const { player, who } = resident;
		if (!who.store) return;
		const { character } = player;
		const today = new Date(home.world.setting.date()).getDate();
		if (player.buyingStore || resident.purseFilled === today) return;
		resident.purseFilled = today;
		const { title, buys, purse } = who.store;
		const wants = Object.entries(buys).map(([name, [amount, price]]) => ({
			itemId: goodsNamed(name).id,
			amount,
			price,
		}));
		// One of each is shown to whoever asks what it looks like; what came yesterday is in the blanket by now.
		character.bag = character.bag.map((item) => (wants.some(({ itemId }) => item?.id === itemId) ? null : item));
		for (const { itemId } of wants) character.bag.push({ id: itemId, amount: 1, worn: 0 });
		character.zeny = Math.max(character.zeny, purse);
		player.buyingSlots = wants.length;
		openBuyingStore(home.world, player, { title, budget: purse, wants });
	},
	rises(home, resident) {
		if (resident.player.buyingStore) resident.purseFilled = 0;
		closeBuyingStore(home.world, resident.player);
	},
};
