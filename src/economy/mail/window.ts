// The views of the mailbox, each by its name.

import type { Draft } from "../../net/features/mail/state";
import { beside, button, type Parts, words } from "../../panels/parts";
import type { Room } from "../../panels/window";
import { composeParts, receiptPage, unconfirmedPage, waitingParts } from "./compose";
import { type Desk, inbox, type MailView, type Page } from "./desk";
import { forgetLetter, openDraft } from "./draft";
import { itemPage, thingParts } from "./enclosures";
import { attachmentsPage, confirmPage, listPage, readPage } from "./letters";
import { reviewParts } from "./review";

/**
 * Taken from the union of views, so a new view without an entry in PAGES doesn't compile.
 */
type Mode = MailView["mode"];

/** A view of the draft, as long as there is one. */
const drafting =
	<Shown extends Mode>(parts: (desk: Desk, draft: Draft, view: MailView<Shown>, room: Room) => Parts) =>
	(desk: Desk, view: MailView<Shown>, room: Room): Page => {
		const { game } = desk;
		// The draft is looked up at each drawing. Without one the page shows the waiting parts,
		// and the draft's own parts follow once it is there and the page is drawn again.
		const draft = openDraft(game);
		// Leaving for the inbox goes through requestMailClose, which gets the next step as a
		// callback instead of the window being switched directly.
		const toInbox = (): void => desk.requestMailClose(() => game.showMailWindow(inbox()));
		return {
			parts: draft ? parts(desk, draft, view, room) : waitingParts(desk),
			back:
				view.mode === "compose"
					? { text: "Inbox", act: toInbox }
					: { text: "Draf", act: () => desk.turnTo({ mode: "compose" }) },
		};
	};

function discardPage(desk: Desk, { from, then }: MailView<"discard">): Page {
	// Read once for this drawing, so giveUp acts on the same state as the question the player has
	// answered. Without a draft it is false.
	const isSending = desk.game.mailbox.draft?.phase === "sending";
	const question = isSending
		? "Status penghantaran masih menunggu. Tutup paparan tanpa menghantar semula?"
		: "Buang draf ini? Item dan Zeny yang masih dilampirkan belum digunakan.";
	const giveUp = (): void => {
		// What is on its way may still be refused, and then its words are wanted again.
		if (!isSending) forgetLetter(desk);
		// The window closes before then() runs; the other way round, a window opened by then()
		// would be closed at once.
		desk.window.close();
		then();
	};
	return {
		parts: [
			words("mailHint", question),
			beside(
				button("mailBack", "Kembali", () => desk.turnTo(from)),
				button("mailDiscard", "Tutup draf", giveUp),
			),
		],
	};
}

/**
 * The mapped type ties each mode to a function that takes that mode's view. draftItems and pick
 * share thingParts, and a review whose snapshot is gone shows the composing parts instead.
 */
const PAGES: { readonly [Shown in Mode]: (desk: Desk, view: MailView<Shown>, room: Room) => Page } = {
	list: listPage,
	read: readPage,
	confirm: confirmPage,
	attachments: attachmentsPage,
	compose: drafting((desk, draft, _, room) => composeParts(desk, draft, room)),
	draftItems: drafting(thingParts),
	pick: drafting(thingParts),
	item: itemPage,
	review: drafting((desk, draft, view: MailView<"review">, room) =>
		desk.review ? reviewParts(desk, draft, desk.review, view) : composeParts(desk, draft, room),
	),
	unconfirmed: unconfirmedPage,
	receipt: receiptPage,
	discard: discardPage,
};

export function mailPage(desk: Desk, room: Room): Page {
	const { view } = desk;
	// The lookup gives a union of functions that each want their own view, which TypeScript can't
	// match with view. The cast holds because PAGES pairs each function with its mode.
	const page = PAGES[view.mode] as (desk: Desk, view: MailView, room: Room) => Page;
	return page(desk, view, room);
}
