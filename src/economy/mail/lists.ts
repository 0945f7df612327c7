// The lists of letters: what is held of them, and how the rest is asked for.

import type { Gameplay } from "../../game/gameplay";
import type { LetterHead } from "../../net/features/mail/state";
import { type Desk, inbox } from "./desk";

export interface Lists {
	/** The one that is still to be asked for. */
	wanted?: { tab: number; cursor?: number; refresh?: boolean };
}

/** All that is held of a tab, and where the rest of it begins. */
export function shelfOf({ mailbox }: Gameplay, tab: number): { rows: LetterHead[]; next?: number; held: boolean } {
	const pages = mailbox.pages[tab] ?? {};
	const rows: LetterHead[] = [];
	for (let cursor = 0; ; cursor = rows.at(-1)!.id) {
		const page = pages[cursor];
		if (!page?.rows.length) return { rows, next: page || !cursor ? undefined : cursor, held: Boolean(pages[0]) };
		rows.push(...page.rows);
		if (page.end) return { rows, held: true };
	}
}

/** Asks for the list that is waited for, once the server can be asked. */
export function catchUp(desk: Desk): void {
	const { lists, window, mailBusy } = desk;
	const { wanted } = lists;
	if (!wanted || !window.isOpen || mailBusy) return;
	lists.wanted = undefined;
	desk.mailCommand({ type: "mailList", ...wanted });
}

/** A tab is asked for when it isn't held, or when the player wants it anew. */
export function want({ game, lists }: Desk, tab: number, anew?: { refresh: boolean }): void {
	lists.wanted = anew || !game.mailbox.pages[tab]?.[0] ? { tab, ...anew } : undefined;
}

/** Shows a tab. */
export function look(desk: Desk, tab: number, anew?: { refresh: boolean }): void {
	desk.turnTo(inbox(tab));
	want(desk, tab, anew);
	catchUp(desk);
}

/** What follows the last letter that is held. */
export function more(desk: Desk, tab: number, cursor: number): void {
	desk.lists.wanted = { tab, cursor };
	catchUp(desk);
}
