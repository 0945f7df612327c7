// What the screens of stores that buy have in common: the draft, the view, and the one request under way.

import { itemName } from "../../data/item-words";
import type { OneCommand } from "../../game/pending";
import type { ServerItem } from "../../net/features/bag";
import type { StoreRow } from "../../net/features/buying-stores/buying-stores";
import type { Part, Row } from "../../panels/parts";
import type { SocialWindow } from "../../panels/window";

/** A store that is being prepared. */
export interface Draft {
	draftId: number;
	title: string;
	budget: number;
	items: StoreRow[];
}

export type View =
	| { mode: "home" | "draft" | "pick" | "review" | "own" | "stop" | "discard" }
	| { mode: "shop"; target: number }
	| { mode: "sellReview"; target: number; uid: number; shopToken: number; row: StoreRow };

export interface Desk {
	readonly window: SocialWindow;
	readonly requests: OneCommand;
	readonly busy: boolean;
	show(view: View): void;
	/** Asks for the list of this keeper's store. */
	look(keeper: number): void;
	/** The thing in the bag is still the one that was seen. */
	isSame(index: number, signature: string): ServerItem | undefined;
	/** A button that waits for the answer to the last request. */
	can(name: string, text: string, act: () => void, enabled?: boolean): Part;
	thing(itemId: number, note: string, act: () => void): Row;
}

export const CHANGED = "Item atau kedai sudah berubah.";
export const NOTHING = { nothing: "Tiada item yang tersedia." };

export const wish = ({ amount, price }: { amount: number; price: number }): string =>
	`${amount} unit · ${price} Zeny/unit`;
export const sum = ({ itemId, amount, price }: StoreRow): string => `${itemName({ itemId })} · ${amount} × ${price}`;
