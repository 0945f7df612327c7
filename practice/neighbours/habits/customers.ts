// They look at what a guest sells or buys near them, and now and then take some of it or bring some.

import { breedNumbered } from "../../rules/creatures";
import { goodsNamed, goodsNumbered } from "../../rules/items";
import { FIRST_INDEX } from "../../world/bag";
import type { Player } from "../../world/units";
import type { Household, Resident } from "../household";
import { QUIET } from "../manners";
import type { Neighbour } from "../neighbours";
import type { Habit } from "./all";

declare module "../household" {
	interface Resident {
		/** When they next look at a stall near them. */
		browses?: number | undefined;
	}
}

/** A stall has stood for so long at least when the first one comes, and at most twice as long. */
const NOTICED = 10_000;
/** What creatures leave less often is nothing that people just have. */
const COMMON = 0.1;

const nameOf = (item: number): string => goodsNumbered.get(item)!.name;

/** They have what they bring to a trading table, and what creatures leave that they can fight. */
function has({ offers, baseLv }: Neighbour, item: number): boolean {
	const isLeft = [...breedNumbered.values()].some(
		({ level, drops }) => level <= baseLv && drops.some(([id, chance]) => id === item && chance >= COMMON),
	);
	return isLeft || Object.hasOwn(offers, nameOf(item));
}

function browse(home: Household, resident: Resident, keeper: Player): void {
	const { stall, buyingStore: store, character } = keeper;
	if (stall) {
		const wares = stall.wares.filter(({ amount }) => amount);
		home.happen(resident, keeper, "displayed", {
			stall: stall.id,
			wares: wares.map((ware) => ({ ...ware, thing: nameOf(character.cart!.holds[ware.index - FIRST_INDEX]!.id) })),
		});
	}
	if (store) {
		const purse = Math.min(store.budget, character.zeny);
		const wishes = store.wants.flatMap(({ itemId, amount, price }) => {
			const most = Math.min(amount, Math.floor(purse / price));
			return most && has(resident.who, itemId) ? [{ thing: nameOf(itemId), amount: most, price }] : [];
		});
		home.happen(resident, keeper, "wanted", { store: store.id, wishes });
	}
}

export const customers: Habit = {
	lives(home, resident) {
		const { world } = home;
		const { player } = resident;
		const keeper = home.guests.find((guest) => (guest.stall || guest.buyingStore) && player.seen.has(guest.id));
		if (!keeper) resident.browses = undefined;
		else if (resident.browses === undefined) resident.browses = world.now + NOTICED * (1 + world.setting.chance());
		else if (world.now >= resident.browses) {
			resident.browses = world.now + QUIET;
			browse(home, resident, keeper);
		}
	},
	does: {
		buy(home, resident, guest, { stall, index, amount }) {
			const ware = guest.stall?.wares.find((one) => one.index === index);
			if (!ware) return;
			const { amount: before, price } = ware;
			const { character } = resident.player;
			character.zeny = Math.max(character.zeny, price * amount);
			home.ask(resident, "PurchaseReq2", { owner: guest.id, shop: stall, items: [{ index, amount }] });
			if (ware.amount < before) home.happen(resident, guest, "dealt", { cue: "buys" });
		},
		sell(home, resident, guest, { store, thing, amount }) {
			const { bag } = resident.player.character;
			const itemId = goodsNamed(thing).id;
			const at = bag.push({ id: itemId, amount, worn: 0 }) - 1;
			const items = [{ index: at + FIRST_INDEX, itemId, amount }];
			home.ask(resident, "ReqTradeBuyingStore", { AID: guest.id, storeId: store, items });
			if (!bag[at]) home.happen(resident, guest, "dealt", { cue: "sells" });
			// What the store doesn't take any more goes back where it came from.
			bag[at] = null;
		},
	},
};
