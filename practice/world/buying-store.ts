// A player's stall that buys: what is wanted, for how much, and how much there is to spend. Whoever comes by sells to it.

import { canBeWanted } from "../../src/data/buying-stores";
import { HV_TCP_DATA } from "../../src/net/tables";
import type { Values } from "../packets";
import type { Item } from "../people";
import { goodsNamed, goodsNumbered, typeNumber } from "../rules/items";
import { weightOf } from "../rules/places";
import { bagOf, FIRST_INDEX, pick } from "./bag";
import { exchange, type Move, troubleWith } from "./exchange";
import type { Feature } from "./features";
import type { World } from "./living-world";
import { isNearTownsfolk } from "./stall";
import { Player } from "./units";

/**
 * One row of a store. The amount is what is still wanted: it goes down with each sale, and a row
 * at 0 stays in the list.
 */
interface Wanted {
	itemId: number;
	amount: number;
	price: number;
}

declare module "./units" {
	interface Player {
		/** How many kinds of things a store may ask for that is being prepared. */
		buyingSlots?: number;
		/** The number keeps anybody from selling by yesterday's prices. */
		buyingStore?: { id: number; title: string; budget: number; wants: Wanted[] } | undefined;
	}
}

/**
 * The key under which the tool is found when the item is used, and the name by which the piece to
 * be paid is looked up, so both have to agree with the goods.
 */
const PERMIT = "Shabby Purchase Street Stall";
const PERMIT_SLOTS = 5;
const { buyingStoreMaxAmount: MOST, buyingStoreMaxPrice: DEAREST } = HV_TCP_DATA.limits;

/** Why nothing comes of it, by the client's numbers. */
const [REFUSED, TOO_HEAVY] = [1, 2];
const [FAILED, TOO_MANY, TOO_POOR, NO_STORE] = [5, 6, 7, 8];
/** Why a store closes by itself. */
const [SPENT, ALL_BOUGHT] = [3, 4];

/** A thing like all others of its kind. */
function isPlain({ id, amount: _, worn, ...marks }: Item): boolean {
	// Whatever is left after the number, amount and worn is taken as a mark, so a field added to
	// Item later counts as well. A refine of 0 passes, a refine of 4 doesn't.
	return canBeWanted(id) && !worn && !Object.values(marks).some(Boolean);
}

const rowsOf = (wants: readonly Wanted[]): Values[] =>
	wants.map((wanted) => ({ ...wanted, itemType: typeNumber(goodsNumbered.get(wanted.itemId)!) }));

/** What a stranger asks for keeps nobody from anything. */
const isTrading = ({ trade }: Player): boolean => trade !== undefined && trade.stage !== "asked";

/** It is used up by the store that opens, so that nobody loses it to one that never does. */
function readPermit(_: World, player: Player, at: number): void {
	const { buyingSlots, buyingStore, stall } = player;
	// A player has one kind of business at a time. The refusal leaves the permit in the bag, and
	// so does success: it only offers the slots.
	if (buyingSlots || buyingStore || stall || isTrading(player) || isNearTownsfolk(player)) {
		player.tell("useItemAckType", { index: at + FIRST_INDEX, AID: player.id });
		return;
	}
	player.buyingSlots = PERMIT_SLOTS;
	player.tell("buyingOffered", { slots: PERMIT_SLOTS });
}

/** What the keeper would carry once everything has come. */
function weightOfAll(player: Player, wants: readonly Wanted[]): number {
	// Counts the whole order on top of the present bag, permit included, though the things come
	// one sale at a time.
	const things = wants.map(({ itemId, amount }) => ({ id: itemId, amount, worn: 0 }));
	return weightOf([...player.character.bag, ...things]);
}

export function openBuyingStore(
	world: World,
	player: Player,
	{ title, budget, wants }: { title: string; budget: number; wants: readonly Wanted[] },
	...costs: Move[]
) {
	// The slots are gone whatever comes of this, so after a refusal the permit has to be read
	// again before another try.
	const slots = player.buyingSlots ?? 0;
	player.buyingSlots = 0;
	const { bag, zeny } = player.character;
	const isFair = ({ itemId, amount, price }: Wanted): boolean => {
		// Only plain pieces count as held, and there must be at least one. Holding 3 and asking
		// for 10 makes 13, which may not exceed the most allowed.
		const held = bag.reduce((sum, item) => sum + (item?.id === itemId && isPlain(item) ? item.amount : 0), 0);
		// No price may lie above the budget, so that at least one piece of each kind can be paid
		// for at the start.
		return held > 0 && amount > 0 && held + amount <= MOST && price > 0 && price <= Math.min(DEAREST, budget);
	};
	// Two rows of one kind make the set smaller than the list and are refused. The sale finds its
	// row by the item's number and relies on there being just one.
	const kinds = new Set(wants.map(({ itemId }) => itemId)).size;
	// The budget must be in the purse now but isn't set aside, which is why each sale looks at the
	// keeper's money again.
	const fits = kinds > 0 && kinds === wants.length && kinds <= slots && budget <= zeny;
	const { strength = Number.POSITIVE_INFINITY } = bagOf(player);
	if (!title || !fits || !wants.every(isFair)) return player.tell("buyingRefused", { result: REFUSED });
	const weight = weightOfAll(player, wants);
	if (weight > strength) return player.tell("buyingRefused", { result: TOO_HEAVY, weight });
	// The costs are taken after all other checks, so a refused store costs nothing. If they can't
	// be paid, the store doesn't open.
	if (exchange(world, ...costs)) return player.tell("buyingRefused", { result: REFUSED });
	// The rows are copied because sales count their amounts down. The new number makes lists from
	// an earlier store of the same keeper worthless.
	player.buyingStore = { id: world.newNumber(), title, budget, wants: wants.map((wanted) => ({ ...wanted })) };
	player.tell("ZC_MYITEMLIST_BUYING_STORE", { AID: player.id, zenyLimit: budget, items: rowsOf(wants) });
	// Tells those who are near now; whoever comes into view later hears of it through seen.
	for (const watcher of world.watchers(player)) tellSign(watcher, player);
}

function tellSign(watcher: Player, { id, buyingStore }: Player): void {
	if (buyingStore) watcher.tell("ZC_BUYING_STORE_ENTRY", { makerAID: id, storeName: buyingStore.title });
}

/**
 * Also ends a store that was only being prepared, by taking back the slots. Without an open store
 * nobody is told, so it can be called for a player who has none.
 */
export function closeBuyingStore(world: World, player: Player): void {
	player.buyingSlots = 0;
	if (!player.buyingStore) return;
	player.buyingStore = undefined;
	for (const watcher of world.watchers(player))
		watcher.tell("ZC_DISAPPEAR_BUYING_STORE_ENTRY", { makerAID: player.id });
}

function keeperOf(world: World, player: Player, owner: number): Player | undefined {
	const keeper = world.players.get(owner);
	// A store counts only for a player who has its keeper in view, whatever number the client
	// sends.
	return keeper?.buyingStore && player.seen.has(owner) ? keeper : undefined;
}

const refuse = (player: Player, result: number, itemId = 0): void =>
	player.tell("ZC_FAILED_TRADE_BUYING_STORE_TO_SELLER", { result, itemId });

function browse(world: World, player: Player, owner: number) {
	const store = keeperOf(world, player, owner)?.buyingStore;
	if (!store) return refuse(player, NO_STORE);
	const { id: storeId, budget: zenyLimit, wants } = store;
	// Rows that are bought up stay in the store but are not shown.
	const items = rowsOf(wants.filter(({ amount }) => amount));
	player.tell("ZC_ACK_ITEMLIST_BUYING_STORE", { AID: owner, storeId, zenyLimit, items });
}

interface Sale {
	index: number;
	itemId: number;
	amount: number;
}

/**
 * Checks all rows against a scratch count first and changes the store only when the whole sale is
 * known to work. One bad row turns down all of them, and the refusal names it.
 */
function sell(world: World, player: Player, owner: number, storeId: number, rows: readonly Sale[]) {
	const keeper = keeperOf(world, player, owner);
	const store = keeper?.buyingStore;
	if (!keeper || store?.id !== storeId) return refuse(player, NO_STORE);
	if (isTrading(player) || player.buyingStore || player.buyingSlots || !rows.length) return refuse(player, FAILED);
	// Several rows may offer the same kind from different places of the bag, so they are counted
	// together. If 10 are wanted, rows of 6 and 5 leave 4 and then -1, and the sale is refused.
	const left = new Map(store.wants.map(({ itemId, amount }) => [itemId, amount]));
	let price = 0;
	for (const { index, itemId, amount } of rows) {
		const item = player.character.bag[index - FIRST_INDEX];
		const wanted = store.wants.find((one) => one.itemId === itemId);
		if (!wanted || !amount || item?.id !== itemId || !isPlain(item)) return refuse(player, FAILED, itemId);
		left.set(itemId, left.get(itemId)! - amount);
		if (left.get(itemId)! < 0) return refuse(player, TOO_MANY, itemId);
		price += wanted.price * amount;
	}
	// The keeper may have spent money since opening, so the purse is checked besides the budget.
	if (price > store.budget || price > keeper.character.zeny) return refuse(player, TOO_POOR);
	const things = rows.map(({ index, amount }) => ({ at: index - FIRST_INDEX, amount }));
	const purse = bagOf(player);
	const moves = [
		// The client takes these from its bag by itself when it hears that they are sold.
		{ from: { ...purse, lost: undefined }, to: bagOf(keeper), things },
		{ from: bagOf(keeper), to: purse, zeny: price },
	] as const;
	// The goods and the money are tried as one deal, which covers what the rows didn't: whether
	// the seller has that many and whether the keeper can take them in.
	if (troubleWith(...moves)) return refuse(player, FAILED, rows[0]!.itemId);
	store.budget -= price;
	for (const { itemId, amount } of rows) store.wants.find((one) => one.itemId === itemId)!.amount -= amount;
	// The same moves have just been tried, so the result isn't looked at again.
	exchange(world, ...moves);
	for (const { index, itemId, amount } of rows) {
		player.tell("buyingSold", { index, amount, price: store.wants.find((one) => one.itemId === itemId)!.price });
		// The budget was lowered by the whole price above, so with several rows each message names
		// the same final sum.
		keeper.tell("buyingStoreUpdateItemType", { itemId, amount, zenyLimit: store.budget });
	}
	const open = store.wants.filter(({ amount }) => amount);
	// The store stays open while one kind that is still wanted can be paid for. With rows at 500
	// and 800 left, a budget of 600 keeps it open and 400 closes it as spent. With no rows left,
	// everything was bought.
	if (open.some((wanted) => wanted.price <= store.budget)) return;
	keeper.tell("buyingEnded", { result: open.length ? SPENT : ALL_BOUGHT });
	closeBuyingStore(world, keeper);
}

export const buyingStores: Feature = {
	answers: {
		ReqOpenBuyingStore(world, player, { zenyLimit, result, storeName, items }) {
			// Any other result means that no store is to open, and closing takes back the slots
			// offered by the permit.
			if (result !== 1) return closeBuyingStore(world, player);
			// If the permit has left the bag meanwhile, pick lists it at place -1, the exchange
			// fails and the store is refused.
			const permit = { from: bagOf(player), things: pick(player, goodsNamed(PERMIT).id, 1) };
			openBuyingStore(world, player, { title: storeName, budget: zenyLimit, wants: items }, permit);
		},
		ReqCloseBuyingStore: closeBuyingStore,
		ReqClickBuyingStore: (world, player, { target }) => browse(world, player, target),
		ReqTradeBuyingStore: (world, player, { AID, storeId, items }) => sell(world, player, AID, storeId, items),
	},
	tools: { [PERMIT]: readPermit },
	leaves: closeBuyingStore,
	falls(world, unit) {
		// The hook gets other units too, and only players keep stores.
		if (unit instanceof Player) closeBuyingStore(world, unit);
	},
	seen(watcher, unit) {
		if (unit instanceof Player) tellSign(watcher, unit);
	},
	// True from the reading of the permit on, not just once the store is open.
	holds: ({ buyingStore, buyingSlots }) => Boolean(buyingStore || buyingSlots),
};
