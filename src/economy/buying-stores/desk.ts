// What the views of stores that buy share: where the player is in the window, the one request under way, and the pieces
// that most of them are made of.

import { itemName } from "../../data/item-words";
import type { Gameplay } from "../../game/gameplay";
import type { OneCommand } from "../../game/pending";
import type { ServerItem } from "../../net/features/bag";
import { eligible, type StoreRow, storeSignature } from "../../net/features/buying-stores/buying-stores";
import { button, type List, list, type Part, type Row } from "../../panels/parts";
import type { SocialWindow } from "../../panels/window";

/** A store that is being prepared. */
export interface Draft {
	draftId: number;
	title: string;
	budget: number;
	items: StoreRow[];
}

/** `page` is that of its list. */
export type View = { page?: number } & (
	| { mode: "home" | "draft" | "pick" | "review" | "own" | "stop" | "discard" }
	| { mode: "shop"; target: number }
	| { mode: "sellReview"; target: number; uid: number; shopToken: number; row: StoreRow }
);

export interface Desk {
	readonly game: Gameplay;
	readonly window: SocialWindow;
	readonly requests: OneCommand;
	/** An answer is still to come. */
	readonly buyingBusy: boolean;
	view: View;
	/** Whose list was asked for last. */
	lastTarget: number;
	/** What the player wants to do once the preparation is given up. */
	afterDiscard: (() => void) | undefined;
}

export const CHANGED = "Item atau kedai sudah berubah.";

/** The view keeps the page, so that each begins on its first. */
export const paged = ({ view }: Desk) => ({
	page: view.page ?? 0,
	turned: (page: number): void => void (view.page = page),
	counted: true,
});

/** All lists of things in this window are alike. */
export const shelf = (desk: Desk, name: string, rows: readonly Row[]): List =>
	list(name, rows, { nothing: "Tiada item yang tersedia.", step: 106, widest: 1120, ...paged(desk) });

export const WIDE = { wide: true, widest: 1120, height: 72 };
/** Below a list. */
export const BELOW = { ...WIDE, widest: 1000 };

export function show(desk: Desk, view: View): void {
	desk.view = view;
	desk.window.redraw();
}

/** Asks for the list of this keeper's store. */
export function look(desk: Desk, target: number): void {
	desk.lastTarget = target;
	desk.requests.send({ type: "buyingList", target });
}

/** The thing in the bag, if it is still the one that was seen. */
export function stillThere({ serverInventoryItems }: Gameplay, index: number, signature: string) {
	const row: ServerItem | undefined = serverInventoryItems.find((item) => item.index === index);
	return eligible(row) && storeSignature(row) === signature ? row : undefined;
}

/** A button that waits for the answer to the last request. */
export const inTurn = (
	{ buyingBusy }: Desk,
	name: string,
	text: string,
	act: () => void,
	enabled = true,
	look = WIDE,
): Part => button(name, text, act, enabled && !buyingBusy, look);

export const thing = ({ game, buyingBusy }: Desk, itemId: number, note: string, act: () => void): Row => ({
	key: itemId,
	name: itemName({ itemId }),
	note,
	picture: game.getIconSource({ type: "item", itemId }),
	act,
	enabled: !buyingBusy,
});

export const wish = ({ amount, price }: { amount: number; price: number }): string =>
	`${amount} unit · ${price} Zeny/unit`;
export const sum = ({ itemId, amount, price }: StoreRow): string => `${itemName({ itemId })} · ${amount} × ${price}`;
