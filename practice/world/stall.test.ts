// One player sells from a stall and another buys, each with the client's own picture of it; and something always breaks off.

import { expect, it } from "vitest";
import type { NewCommand } from "../../src/net/commands";
import type { Item } from "../people";
import { MOST_ZENY } from "../rules/character";
import { goodsNamed } from "../rules/items";
import { clientIn, type TrialClient } from "./trial-client.fixture";
import { TrialWorld } from "./trial-world.fixture";

const MERCHANT = 5;
const POTION = goodsNamed("Red Potion").id;
/**
 * The refine shows that the very same piece changes hands, and not a new knife.
 */
const KNIFE = { id: goodsNamed("Knife").id, amount: 1, worn: 0, refine: 7 };
const pile = (id: number, amount: number): Item => ({ id, amount, worn: 0 });

function market() {
	const trial = new TrialWorld();
	// The knife is copied so that markets don't share one object, since tests build many of them.
	const cart = { type: 1, holds: [pile(POTION, 10), { ...KNIFE }] };
	const keeper = clientIn(trial, { bag: [], zeny: 0, cart }, MERCHANT);
	const buyer = clientIn(trial, { bag: [], zeny: 1000 });
	// Zeny, bag and cart of both as one string, which stays as it was when the objects change
	// later. Empty slots come out as null.
	const owned = () =>
		JSON.stringify(
			[keeper, buyer].map(({ player: { character: one } }) => [one.zeny, ...one.bag, ...(one.cart?.holds ?? [])]),
		);
	return { trial, keeper, buyer, owned };
}
type Market = ReturnType<typeof market>;

const told = ({ events }: TrialClient, type: string) => events.filter((event) => event.type === type);
const VENDING = 41;
const buys = ({ keeper, buyer }: Market, index: number, amount: number): void => {
	// The number of the list that the buyer saw last, or 0 if they haven't looked.
	const uid = buyer.session.stalls.shown?.uid ?? 0;
	buyer.does({ type: "vendingBuy", target: keeper.player.id, uid, index, amount });
};
const looks = ({ keeper, buyer }: Market): void => buyer.does({ type: "vendingList", target: keeper.player.id });

/** The keeper sells three potions for 60 and the knife for 900. */
const STEPS: [name: string, does: (market: Market) => void][] = [
	[
		"used the skill",
		({ trial, keeper }) => {
			keeper.does({ type: "skill", skill: VENDING, level: 10, target: keeper.player.id });
			trial.pass(2000);
		},
	],
	[
		"opened",
		({ keeper }) => {
			// The client counts from 2, so 2 is the cart's first slot with the potions and 3 the
			// second with the knife.
			const items = [
				{ index: 2, amount: 3, price: 20 },
				{ index: 3, amount: 1, price: 900 },
			];
			keeper.does({ type: "vendingOpen", title: "Murah", items });
		},
	],
	["looked", looks],
	["bought", (now) => buys(now, 2, 3)],
	["looked again", looks],
	["bought the last", (now) => buys(now, 3, 1)],
];

/**
 * A fresh market each time, with the first `taken` steps done: 3 stops after the first look, 5
 * after the potions are sold and the list is shown again.
 */
function after(taken: number): Market {
	const now = market();
	for (const [, does] of STEPS.slice(0, taken)) does(now);
	return now;
}

/** All that the two have together. */
function sums(market: Market): number[] {
	// Flattened, numbers are zeny, objects are goods and null is an empty slot, which is how the
	// sums below tell them apart.
	const things = JSON.parse(market.owned()).flat() as (Item | number | null)[];
	const count = (id: number): number =>
		things.reduce<number>((sum, one) => sum + (typeof one === "object" && one?.id === id ? one.amount : 0), 0);
	const zeny = things.reduce<number>((sum, one) => sum + (typeof one === "number" ? one : 0), 0);
	return [zeny, count(POTION), count(KNIFE.id)];
}

it("sells out, pays, and stands until its keeper closes it", () => {
	// Tries every stage from none of the steps to all of them: trade may move things between the
	// two, but never make or lose any.
	for (let taken = 0; taken <= STEPS.length; taken++) expect(sums(after(taken))).toEqual([1000, 10, 1]);
	const now = after(STEPS.length);
	const { keeper, buyer } = now;
	// The keeper got 3 × 20 + 900 = 960, which leaves the buyer 40. The null is the knife's old
	// slot, which stays so that the others keep their index.
	expect(JSON.parse(now.owned())).toEqual([
		[960, pile(POTION, 7), null],
		[40, pile(POTION, 3), KNIFE],
	]);
	// Selling the last ware doesn't take the sign down; only closing does.
	expect(told(buyer, "vendingBoardGone")).toHaveLength(0);
	keeper.does({ type: "vendingClose" });
	expect(told(buyer, "vendingBoardGone")).toHaveLength(1);
	expect([keeper.session.cart.size, buyer.session.inventory.size]).toEqual([1, 2]);
	keeper.does({ type: "cartGet", index: 2, amount: 7 });
	expect(keeper.session.inventory.get(2)).toMatchObject({ itemId: POTION, amount: 7 });
});

it.each<[what: string, breaks: (market: Market) => void, result: number]>([
	["the keeper's line is cut", ({ trial, keeper }) => trial.world.leave(keeper.player), 7],
	["the stall is closed", ({ keeper }) => keeper.does({ type: "vendingClose" }), 7],
	[
		"the keeper is taken to another map",
		({ trial, keeper }) => trial.world.send(keeper.player, { map: "dovezave", x: 9, y: 9 }),
		7,
	],
	[
		"the stall opens again with other prices",
		(now) => {
			now.keeper.asks("CloseVending");
			// Set by hand in place of using the skill again, because opening uses up the offer.
			// The new stall has a new id, which makes the buyer's list stale.
			now.keeper.player.stallSlots = 5;
			now.keeper.asks("OpenVending", { title: "Mahal", open: 1, items: [{ index: 2, amount: 3, price: 300 }] });
		},
		6,
	],
	[
		"the bag is full",
		({ buyer }) => buyer.player.character.bag.push(...Array.from({ length: 100 }, () => ({ ...KNIFE, refine: 1 }))),
		2,
	],
	["the keeper's purse is full", ({ keeper }) => (keeper.player.character.zeny = MOST_ZENY), 3],
])("moves nothing and says why when %s before a purchase", (_, breaks, result) => {
	// At 3 the potions are still to be had, at 5 they are bought and the knife is left, which is
	// why the index below differs.
	for (const taken of [3, 5]) {
		const now = after(taken);
		const { keeper, buyer } = now;
		// Read before the break, as a buyer with the old list still open would send it.
		const { uid } = buyer.session.stalls.shown!;
		breaks(now);
		// Taken after the break, since some breaks change what the two own; only the purchase is
		// to move nothing.
		const [before, zeny] = [now.owned(), buyer.player.character.zeny];
		buyer.asks("PurchaseReq2", {
			owner: keeper.player.id,
			shop: uid,
			items: [{ index: taken === 3 ? 2 : 3, amount: 1 }],
		});
		expect([now.owned(), buyer.player.character.zeny]).toEqual([before, zeny]);
		expect(told(buyer, "vendingResult").at(-1)).toMatchObject({ result });
	}
});

it("keeps strangers from its keeper, and its keeper from what strangers want", () => {
	// After one step the stall is merely offered, after two it is open. A trade is turned down in
	// both, and the keeper hears nothing of it.
	for (const taken of [1, 2]) {
		const { keeper, buyer } = after(taken);
		const ask: NewCommand = { type: "tradeRequest", target: keeper.player.id, name: "" };
		buyer.does(ask);
		expect(told(buyer, "tradeClosed")).toMatchObject([{ reason: "request", result: 5 }]);
		expect([told(keeper, "tradeState"), keeper.player.trade]).toEqual([[], undefined]);
	}
});
