// They look at what a guest sells near them, and now and then take some of it.

import { goodsNumbered } from "../../rules/items";
import { FIRST_INDEX } from "../../world/bag";
import { distance } from "../../world/place";
import { EARSHOT } from "../../world/speech";
import { QUIET } from "../manners";
import type { Habit } from "./all";

declare module "../household" {
	interface Resident {
		/** When they next look at a stall near them. */
		browses?: number | undefined;
	}
}

/** A stall has stood for so long at least when the first one comes, and at most twice as long. */
const NOTICED = 10_000;

export const customers: Habit = {
	lives(home, resident) {
		const { world } = home;
		const { player } = resident;
		const keeper = home.guests.find(
			(guest) => guest.stall && guest.present && guest.place === player.place && distance(guest, player) <= EARSHOT,
		);
		if (!keeper) resident.browses = undefined;
		else if (resident.browses === undefined) resident.browses = world.now + NOTICED * (1 + world.setting.chance());
		else if (world.now >= resident.browses) {
			resident.browses = world.now + QUIET;
			const { id: stall, wares } = keeper.stall!;
			const { holds } = keeper.character.cart!;
			const left = wares.filter(({ amount }) => amount);
			const nameOf = ({ index }: { index: number }): string => goodsNumbered.get(holds[index - FIRST_INDEX]!.id)!.name;
			home.happen(resident, keeper, "displayed", {
				stall,
				wares: left.map((ware) => ({ ...ware, thing: nameOf(ware) })),
			});
		}
	},
	does: {
		buy(home, resident, guest, { stall, index, amount }) {
			const price = guest.stall?.wares.find((ware) => ware.index === index)?.price ?? 0;
			const { character } = resident.player;
			character.zeny = Math.max(character.zeny, price * amount);
			home.ask(resident, "PurchaseReq2", { owner: guest.id, shop: stall, items: [{ index, amount }] });
		},
	},
};
