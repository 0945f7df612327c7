// A merchant's own shop, opened where they sit, with goods from the cart.

import type { Values } from "../packets";
import { bagOf, FIRST_INDEX, pieceRow } from "./bag";
import { cartOf, NO_CART } from "./cart";
import { exchange } from "./exchange";
import type { Feature } from "./features";
import type { World } from "./living-world";
import { distance } from "./place";
import { Person, Player, type Unit } from "./units";

interface Ware {
	/** Its place in the cart. */
	index: number;
	/**
	 * What is still for sale. buyOne lowers it, and a ware at 0 stays in the list.
	 */
	amount: number;
	price: number;
}

interface Stall {
	/** So that nobody buys from yesterday's list. */
	id: number;
	title: string;
	wares: Ware[];
}

declare module "./units" {
	interface Player {
		/** How much a merchant may lay out, and the own shop once it is open. */
		stallSlots?: number;
		/**
		 * Set by openStall and cleared by closeStall alone, so that watchers are told each time.
		 */
		stall?: Stall | undefined;
	}
}

/** Nobody opens one right beside townsfolk. */
const ROOM = 3;
const TOO_NEAR = 83;

export function isNearTownsfolk(player: Player): boolean {
	const isNear = (unit: Unit): boolean => unit instanceof Person && distance(unit, player) <= ROOM;
	return [...player.place.units.values()].some(isNear);
}

const DEAREST = 1_000_000_000;

export function offerStall(player: Player, level: number): void {
	// Level 10 allows 12 wares. The offer is good for one answer from the client.
	player.stallSlots = 2 + level;
	player.tell("vendingOffered", { slots: player.stallSlots });
}

/**
 * Reads the piece from the cart itself, so it must not be asked for a ware that is sold out, whose
 * slot may be empty.
 */
const row = ({ character }: Player, { index, amount, price }: Ware): Values => ({
	index,
	amount,
	price,
	...pieceRow(character.cart!.holds[index - FIRST_INDEX]!),
});

/**
 * Counts up over all stalls and never goes back, so an id isn't used twice. The first is 1, which
 * leaves 0 free to match no stall.
 */
let opened = 0;

function openStall(world: World, player: Player, title: string, open: boolean, wares: readonly Ware[]): void {
	const { stallSlots } = player;
	// Used up whatever the answer is, so after a refusal the skill has to be used again.
	player.stallSlots = 0;
	if (!open || !stallSlots) return;
	const holds = player.character.cart?.holds ?? [];
	const fair = wares.every(({ index, amount, price }, at) => {
		const item = holds[index - FIRST_INDEX];
		// False for a slot that is named twice: with indexes 2, 3, 2 the last one stands at 2 but
		// is first found at 0. Otherwise one pile could be offered double.
		const first = wares.findIndex((other) => other.index === index) === at;
		return (
			first && item && !item.unidentified && !item.damaged && amount > 0 && amount <= item.amount && price <= DEAREST
		);
	});
	if (!title || !wares.length || wares.length > stallSlots || !fair) {
		player.tell("vendingOpened", { result: 1 });
		return;
	}
	// The wares are copied because buyOne changes their amounts.
	player.stall = { id: ++opened, title, wares: wares.map((ware) => ({ ...ware })) };
	player.tell("vendingOpened", { result: 0 });
	player.tell("ZC_PC_PURCHASE_MYITEMLIST", {
		AID: player.id,
		items: player.stall.wares.map((ware) => row(player, ware)),
	});
	// Those who come into sight later get the sign through `seen` below.
	for (const watcher of world.watchers(player)) tellSign(watcher, player);
}

function tellSign(watcher: Player, { id, stall }: Player): void {
	if (stall) watcher.tell("shopSign", { id, title: stall.title });
}

/**
 * Does nothing without a stall, so `leaves` can call it for everyone.
 */
export function closeStall(world: World, player: Player): void {
	if (!player.stall) return;
	player.stall = undefined;
	for (const watcher of world.watchers(player)) watcher.tell("shopSignGone", { id: player.id });
}

const keeperOf = (world: World, player: Player, owner: number): Player | undefined => {
	const keeper = world.players.get(owner);
	// The buyer must also have the keeper in sight, otherwise the stall counts as closed to them.
	return keeper?.stall && player.seen.has(owner) ? keeper : undefined;
};

/** What comes of buying, by the client's numbers. */
const [BOUGHT, REFUSED, SOLD_OUT, TRADING, CHANGED, CLOSED] = [0, 3, 4, 5, 6, 7];
/**
 * From the reasons of exchange to the client's numbers. `rich` is the keeper, whose purse can't
 * take the money.
 */
const WHY_NOT = { poor: 1, heavy: 2, full: 2, missing: SOLD_OUT, rich: REFUSED };

function browseStall(world: World, player: Player, owner: number): void {
	const keeper = keeperOf(world, player, owner);
	const { stall } = keeper ?? {};
	if (keeper && stall)
		player.tell("ZC_PC_PURCHASE_ITEMLIST_FROMMC", {
			AID: keeper.id,
			venderId: stall.id,
			items: stall.wares.filter(({ amount }) => amount).map((ware) => row(keeper, ware)),
		});
	else player.tell("vendingBought", { result: CLOSED });
}

function buyFromStall(
	world: World,
	player: Player,
	owner: number,
	shop: number,
	wanted: readonly { index: number; amount: number }[],
): void {
	const keeper = keeperOf(world, player, owner);
	// Each ware is bought on its own: what went through stays bought when a later one fails, and
	// each failure is told separately.
	for (const { index, amount } of wanted) {
		const result = keeper?.stall ? buyOne(world, player, keeper, shop, index, amount) : CLOSED;
		if (result !== BOUGHT) player.tell("vendingBought", { index, amount, result });
	}
}

function buyOne(world: World, player: Player, keeper: Player, shop: number, index: number, amount: number): number {
	if (player.trade?.stage === "trades") return TRADING;
	// The buyer chose from an older list, so its prices may no longer hold.
	if (keeper.stall!.id !== shop) return CHANGED;
	const ware = keeper.stall!.wares.find((one) => one.index === index);
	if (!ware || amount > ware.amount) return SOLD_OUT;
	const [bag, purse] = [bagOf(player), bagOf(keeper)];
	// Goods and money go through one exchange: three potions at 20 move against 60 zeny. When it
	// reports trouble, the stall's amounts must stay as they are.
	const trouble = exchange(
		world,
		{ from: cartOf(keeper)!, to: bag, things: [{ at: index - FIRST_INDEX, amount }] },
		{ from: bag, to: purse, zeny: ware.price * amount },
	);
	if (trouble) return WHY_NOT[trouble.why];
	// At 0 the ware stays, so a later wish for it is answered with SOLD_OUT, and the stall remains
	// open.
	ware.amount -= amount;
	keeper.tell("ZC_DELETEITEM_FROM_MCSTORE", { index, amount });
	player.tell("vendingBought", { index, amount, result: BOUGHT });
	return BOUGHT;
}

export const stalls: Feature = {
	answers: {
		OpenVending: (world, player, { title, open, items }) => openStall(world, player, title, open === 1, items),
		CloseVending: closeStall,
		VendingListReq: (world, player, { target }) => browseStall(world, player, target),
		PurchaseReq2: (world, player, { owner, shop, items }) => buyFromStall(world, player, owner, shop, items),
	},
	skills: {
		mc_vending: {
			whyNot(_, player) {
				if (!player.character.cart) return NO_CART;
				return isNearTownsfolk(player) ? TOO_NEAR : undefined;
			},
			does(_, player, { level }) {
				offerStall(player, level);
				// Keeps finishCast from showing a use, since the skill has only made an offer so
				// far.
				return false;
			},
		},
	},
	leaves(world, player) {
		// An offer not yet answered ends as well, or a stall could be opened with it later.
		player.stallSlots = 0;
		closeStall(world, player);
	},
	seen(watcher, unit) {
		if (unit instanceof Player) tellSign(watcher, unit);
	},
	holds: ({ stall }) => Boolean(stall),
};
