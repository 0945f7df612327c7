// The lists of letters: what is held of them, and how the rest is asked for.

import type { Gameplay } from "../../game/gameplay";
import type { LetterHead } from "../../net/features/mail/state";
import { type Desk, inbox } from "./desk";

export interface Lists {
	/** The one that is still to be asked for. */
	wanted?: { tab: number; cursor?: number; refresh?: boolean };
	/** Tabs to which a letter may have come since. */
	old: Set<number>;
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
	const { lists, window, busy } = desk;
	const { wanted } = lists;
	if (!wanted || !window.isOpen || busy) return;
	lists.wanted = undefined;
	if (desk.send({ type: "mailList", ...wanted })) lists.old.delete(wanted.tab);
}

/** Shows a tab, and asks for whatever of it is missing or out of date. */
export function look(desk: Desk, tab: number, refresh = false): void {
	const { game, lists } = desk;
	desk.turnTo(inbox(tab));
	const isOld = refresh || lists.old.has(tab);
	lists.wanted = isOld || !game.mailbox.pages[tab]?.[0] ? { tab, refresh: isOld } : undefined;
	catchUp(desk);
}

/** What follows the last letter that is held. */
export function more(desk: Desk, tab: number, cursor: number): void {
	desk.lists.wanted = { tab, cursor };
	catchUp(desk);
}

/** A letter has come: what is known of the lists is old. */
export function outOfDate({ lists, window, view }: Desk): void {
	lists.old = new Set([0, 1, 2]);
	if (window.isOpen && view.mode === "list") lists.wanted ??= { tab: view.tab, refresh: true };
}
