// The stores of others: which are near, what they want, and selling it to them.

import { itemName } from "../../data/item-words";
import { eligible, storeSignature } from "../../net/features/buying-stores/buying-stores";
import { HV_TCP_DATA } from "../../net/tables";
import { list, type Parts, type Row, words } from "../../panels/parts";
import { titled } from "../desk";
import {
	BELOW,
	CHANGED,
	type Desk,
	inTurn,
	look,
	paged,
	shelf,
	show,
	stillThere,
	thing,
	type View,
	wish,
} from "./desk";
import { startBuyingStore } from "./own-store";

/**
 * The name here says what the limit is used for: it caps what a sale may bring the wallet to.
 */
const { mailMaxZeny: MOST_ZENY } = HV_TCP_DATA.limits;
/** What hangs over a store without a title that can be read. */
export const NAMELESS = "Buying Store";

/**
 * Object.entries gives the keepers as strings, so they are turned into numbers before sorting. The
 * order goes by keeper and not by title, so a store that changes its title keeps its place in the
 * list.
 */
export function homeParts(desk: Desk): Parts {
	const { game, buyingBusy } = desk;
	const stores = Object.entries(game.buyingStore.boards)
		.map(([keeper, title]) => ({ keeper: Number(keeper), title }))
		.sort((one, other) => one.keeper - other.keeper);
	// The keeper is the key, so two stores with the same title stay two rows. An empty title
	// counts as none and falls back to NAMELESS.
	const row = ({ keeper, title }: { keeper: number; title: string }): Row => ({
		key: keeper,
		name: title || NAMELESS,
		enabled: !buyingBusy,
		act: () => game.openPlayerBuyingStore(keeper),
	});
	return [
		words("buyingHint", "Jauhkan diri daripada NPC sebelum menggunakan lesen kedai."),
		inTurn(desk, "buyingStart", "Sediakan kedai beli", () => startBuyingStore(desk)),
		list("buyingStore", stores.map(row), {
			perPage: 4,
			step: 80,
			nothing: "Tiada kedai beli kelihatan. Dekati pemain yang membuka kedai.",
			widest: 1120,
			...paged(desk),
		}),
	];
}

/**
 * Until a store has been received there is nothing but a hint and the button to ask again. The
 * target comes from the caller, not from the shop, so asking works without one.
 */
export function shopParts(desk: Desk, target: number): Parts {
	const { shop } = desk.game.buyingStore;
	const hint = desk.buyingBusy ? "Mendapatkan status kedai…" : "Semak kedai semula untuk harga dan stok terkini.";
	const shown = shop
		? [
				titled("buyingStoreTitle", shop.title, ` · Bajet ${shop.budget} Zeny`),
				shelf(
					desk,
					"buyingWish",
					shop.items.map((row) => thing(desk, row.itemId, wish(row), () => offer(desk, row.itemId))),
				),
			]
		: [words("buyingHint", hint)];
	return [...shown, inTurn(desk, "buyingAgain", "Semak kedai semula", () => look(desk, target), true, BELOW)];
}

/**
 * Goes from a press on a wish to the review, sending nothing itself. The first eligible row of
 * that item in the bag is taken; further rows of the same item aren't added to it.
 */
function offer(desk: Desk, itemId: number) {
	const { game, window } = desk;
	const { shop, wallet } = game.buyingStore;
	const row = game.serverInventoryItems.find((item) => item.itemId === itemId && eligible(item));
	if (!row) return game.warn("Tiada item ini yang boleh dijual dalam bag.");
	const wanted = shop?.items.find((one) => one.itemId === itemId);
	if (!shop || !wanted) return;
	const { ownerId: target, uid, token: shopToken, budget } = shop;
	const { index } = row;
	const { price } = wanted;
	// Taken before the question is asked, so that the answer can be checked against the very row
	// the player saw.
	const itemSignature = storeSignature(row);
	// Two purses set a bound: what the buyer still has, and what the seller's wallet can still
	// take. With a budget of 1000 and a price of 300 the first gives 3. An unknown wallet counts
	// as empty.
	const affordable = [budget, MOST_ZENY - (wallet ?? 0)].map((money) => Math.floor(money / price));
	// With 10 in the bag, 5 wanted and money for 3, the most is 3.
	const most = Math.min(row.amount, wanted.amount, ...affordable);
	if (most < 1) return;
	window.askAmount("Jumlah untuk dijual:", most, (amount) => {
		// Time passes while the player types. Another token means that the store isn't the one
		// they answered for, and a row that is gone counts as 0, so that the amount is refused.
		const isOpenStill = game.buyingStore.shop?.token === shopToken;
		if (!isOpenStill || amount > (stillThere(game, index, itemSignature)?.amount ?? 0)) return game.warn(CHANGED);
		show(desk, { mode: "sellReview", target, uid, shopToken, row: { index, itemId, itemSignature, amount, price } });
	});
}

export function saleParts(desk: Desk, { target, uid, shopToken, row }: View & { mode: "sellReview" }): Parts {
	const { itemId, amount, price } = row;
	const text = [
		itemName({ itemId }),
		`Jual ${amount} × ${price} = ${amount * price} Zeny`,
		"Sahkan harga dan jumlah sebelum menghantar.",
	].join("\n");
	// Sends the row as it was fixed when the amount was answered, price included, so what goes out
	// is what the text above the button says: 3 × 300 = 900.
	const sell = (): void => void desk.requests.send({ type: "buyingSell", target, uid, shopToken, items: [row] });
	return [
		words("buyingHint", text),
		inTurn(desk, "buyingSell", "Sahkan jualan", sell),
		inTurn(desk, "buyingBack", "Kembali", () => show(desk, { mode: "shop", target })),
	];
}
