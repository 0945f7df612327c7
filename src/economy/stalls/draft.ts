// A stall that is being prepared: what of the cart is laid out, for how much, and under which title.

import { itemName } from "../../data/item-words";
import type { Gameplay } from "../../game/gameplay";
import type { ServerItem } from "../../net/features/bag";
import { isTitle, TITLE_BYTES } from "../../net/features/goods";
import { beside, button, type Parts, words } from "../../panels/parts";
import { type Desk, shelf, shelves, titled } from "../desk";

export interface Draft {
	/** How many wares it may have. */
	slots: number;
	title: string;
	/** As they lie in the cart, with what is to be sold of them. */
	items: (ServerItem & { price: number })[];
}

/**
 * The limit for the price of one unit.
 */
const DEAREST = 1_000_000_000;

/**
 * Used for the list of the cart and again in layOut, because the row can change while the prompts
 * are open.
 */
const mayBeSold = ({ identified, damaged }: ServerItem): boolean => identified && !damaged;

export function draftParts(desk: Desk): Parts {
	// busy is read once for each drawing and disables rows and buttons alike, so the draft isn't
	// edited while an answer is awaited.
	const { game, busy } = desk;
	const { vendingDraft: draft } = game;
	if (!draft) return [words("stallHint", "Gunakan skill Vending dahulu.")];
	const cart = (game.cartState?.items ?? []).filter(mayBeSold);
	const remove = (at: number): void => {
		// Matched by the place in the cart, not by the place in the draft, which shifts when
		// something is removed.
		draft.items = draft.items.filter(({ index }) => index !== at);
	};
	return [
		titled("stallTitle", draft.title, ` | ${draft.items.length}/${draft.slots} slot`),
		shelves(
			shelf(
				"stallCart",
				"PILIH ITEM CART",
				cart.map((item) => ({ ...desk.row(item, () => askPrice(desk, draft, item)), enabled: !busy })),
			),
			shelf(
				"stallOffer",
				"SENARAI JUAL — TAP UNTUK BUANG",
				draft.items.map((ware) => ({ ...desk.row(ware, () => remove(ware.index)), enabled: !busy })),
			),
		),
		beside(
			button("stallName", "Tajuk kedai", () => askTitle(desk, draft), !busy),
			button(
				"stallOpen",
				busy ? "Menunggu..." : "BUKA KEDAI",
				() => open(game, draft),
				!busy && draft.items.length > 0,
			),
		),
	];
}

function askPrice(desk: Desk, draft: Draft, item: ServerItem): void {
	// The second of two prompts: the amount is known by now and is handed on to layOut with the
	// price. 0 is an allowed price.
	const price = (amount: number): void =>
		desk.window.askAmount(
			`Harga seunit (0–${DEAREST} Zeny):`,
			DEAREST,
			(each) => layOut(desk.game, draft, item, amount, each),
			{ least: 0 },
		);
	desk.askAmount(() => `Jumlah jual ${itemName(item)}:`, item.amount, price);
}

/** Unless the cart or the draft has changed while the player was typing. */
function layOut(game: Gameplay, draft: Draft, { index, itemId }: ServerItem, amount: number, price: number): void {
	// Looks at the cart as it is now, not at the row that was tapped. If 10 were to be sold and
	// only 4 are left, or another item has taken the place, nothing is laid out.
	const row = game.cartState?.items.find((item) => item.index === index);
	const isThere = row && mayBeSold(row) && row.itemId === itemId && row.amount >= amount;
	// A different draft object means that the one the prompts were opened for is gone.
	if (game.vendingDraft !== draft || !isThere) return;
	// A copy, so setting the amount to be sold leaves the cart's own row untouched.
	const ware = { ...row, amount, price };
	// Laying out the same place again replaces the ware and takes no further slot, so prices can
	// be changed in a full draft.
	const place = draft.items.findIndex((one) => one.index === index);
	if (place >= 0) draft.items[place] = ware;
	else if (draft.items.length < draft.slots) draft.items.push(ware);
	else game.warn("Slot vending penuh.");
}

function askTitle({ game, window }: Desk, draft: Draft): void {
	// A refused title leaves the former one in place.
	const name = (title: string): void => {
		if (isTitle(title)) draft.title = title;
		else game.warn("Tajuk terlalu panjang atau kosong.");
	};
	window.ask(`Tajuk kedai (maksimum ${TITLE_BYTES - 1} bait):`, name, { empty: true });
}

/**
 * Sends only place, amount and price of each ware. The draft stays until the server answers:
 * vendingOwn then replaces it, and a refusal drops it.
 */
function open(game: Gameplay, { title, items }: Draft): void {
	const wares = items.map(({ index, amount, price }) => ({ index, amount, price }));
	game.economySend({ type: "vendingOpen", title, items: wares });
}
