// What the views of the mailbox share: the one that is shown, and the one way by which they ask the server for something.

import { itemName, letterSheet } from "../../data/item-words";
import type { Gameplay } from "../../game/gameplay";
import type { LetterItem } from "../../net/features/mail/state";
import type { Row } from "../../panels/parts";
import type { Sheet, SocialWindow } from "../../panels/window";
import type { Review, Texts } from "./draft";
import type { Lists } from "./lists";
import type { MailOrder } from "./requests";
import { mailDisplay } from "./words";

/** Something that a letter brings or takes along. `index` is its place in the bag. */
export type Enclosure = Pick<LetterItem, "itemId" | "amount"> & Partial<LetterItem> & { index?: number };

interface Views {
	list: { tab: number };
	read: { id: number; tab: number };
	confirm: { id: number; tab: number; deed: "mailDelete" | "mailReturn"; detailToken: number };
	attachments: { id: number; tab: number };
	item: { source: "received" | "bag" | "draft"; item: Enclosure; from: MailView };
	compose: object;
	draftItems: object;
	pick: object;
	review: object;
	/** The last letter may or may not have gone. */
	unconfirmed: object;
	receipt: { success: boolean };
	/** Whatever would close the draft waits for a yes. */
	discard: { from: MailView; then(): void };
}

/** What the window shows; its title and its way out are always the same. */
export type Page = Pick<Sheet, "parts" | "back">;

type Mode = keyof Views;
/** `page` is that of its text or list. */
export type MailView<Shown extends Mode = Mode> = { [M in Shown]: { mode: M; page?: number } & Views[M] }[Shown];

export interface Desk {
	readonly game: Gameplay;
	readonly window: SocialWindow;
	view: MailView;
	/** An answer is still to come. */
	readonly mailBusy: boolean;
	/** The draft's end has been asked for. */
	readonly isClosing: boolean;
	readonly lists: Lists;
	/** The letter of which everything is being taken. */
	emptying: number | undefined;
	/** What has been written. Another letter has texts of its own. */
	texts: Texts;
	review: Review | undefined;
	/** Turns the open window to it. */
	turnTo(view: MailView): void;
	/** Closes the window and then goes on, after a yes where a letter is being written. */
	requestMailClose(then?: () => void): void;
	/** False when it can't go out now. */
	mailCommand(order: MailOrder): boolean;
}

/** Names and titles are as long as they are, also where two buttons don't fit beside each other. */
export const WIDE = { wide: true, widest: 1000 };
/** As wide as whatever is read in pages. */
export const PROSE = { widest: 984 };

export const inbox = (tab = 0): MailView<"list"> => ({ mode: "list", tab });

/** The view keeps the page, so that each begins on its first. */
export const paged = (view: MailView) => ({
	page: view.page ?? 0,
	turned: (page: number): void => void (view.page = page),
	steps: ["Sebelum", "Seterusnya"] as const,
	counted: true,
	widest: 1020,
});

export const mailItemText = (item: Enclosure): string => mailDisplay(letterSheet(item));

export const itemRow = ({ game }: Desk, item: Enclosure, note: string, act: () => void, enabled = true): Row => ({
	key: item.index ?? item.itemId,
	name: itemName(item),
	note,
	picture: game.getIconSource({ type: "item", itemId: item.itemId }),
	act,
	enabled,
});
