// Letters that have come: their lists, their words, and what they bring.

import type { Gameplay } from "../../game/gameplay";
import { fitText, inThousands, SMALLEST_TEXT } from "../../kit/text-layout";
import type { Letter, LetterHead } from "../../net/features/mail/state";
import { beside, button, inRow, list, type Parts, prose, type Row, words } from "../../panels/parts";
import type { Room } from "../../panels/window";
import { type Desk, itemRow, type MailView, type Page, PROSE, paged } from "./desk";
import { look, more, shelfOf } from "./lists";
import { isUnconfirmed } from "./requests";
import { dateText, mailDisplay, mailExpiryText } from "./words";

/**
 * A name's place is its tab number: the index goes to look and into the button's name, so
 * mailTab-2 is "Dipulangkan". In another order these names would stand over other tabs' letters.
 */
const TABS = ["Biasa", "Akaun", "Dipulangkan"];
const ROWS = 7;
const WIDTH = 980;

export function listPage(desk: Desk, view: MailView<"list">): Page {
	const { game } = desk;
	const { tab } = view;
	// Puts the held pages together and asks for nothing. No next comes back both when the end is
	// held and when nothing is held yet, so neither case offers more; held is what tells an empty
	// tab from one that is still loading.
	const { rows, next, held } = shelfOf(game, tab);
	// The mailbox takes one request at a time, and mailCommand turns down a second one. Whatever
	// would send one is therefore disabled while it is busy.
	const ready = !desk.mailBusy;
	const row = (head: LetterHead): Row => ({
		key: head.id,
		name: `${head.read ? "" : "[Belum baca] "}${mailDisplay(head.title)}`,
		note: `${head.sender} · ${dateText(head.receivedAt)}`,
		enabled: ready,
		act: () => open(desk, head),
	});
	return {
		parts: [
			inRow(
				320,
				...TABS.map((name, other) => {
					// Even with refresh false this third argument makes want ask for a tab that is
					// already held. The way back through toInbox leaves it out, and so asks only
					// when the tab's first page is missing.
					const turn = (): void => look(desk, other, { refresh: false });
					return button(`mailTab-${other}`, name, turn, ready && other !== tab);
				}),
			),
			beside(
				button("mailWrite", "Karang", () => game.startMailDraft(), ready),
				button("mailRefresh", ready ? "Refresh" : "Menunggu...", () => look(desk, tab, { refresh: true }), ready),
			),
			list("mailRow", rows.map(row), {
				perPage: ROWS,
				step: 78,
				nothing: held && !rows.length ? "Tiada surat dalam tab ini." : "Memuatkan senarai surat...",
				...paged(view),
				numbered: true,
				waits: !ready,
				more: next === undefined ? undefined : () => more(desk, tab, next),
			}),
			words("mailFooter", footer(game), { most: 2 }),
		],
	};
}

/**
 * Turns the page only when the request was accepted, otherwise the list stays. The words come
 * later with the mailbox's state; until then readParts shows the hint that they are loading, and a
 * refused read leads back to the list through hear.
 */
function open(desk: Desk, { id, tab, token }: LetterHead): void {
	if (desk.mailCommand({ type: "mailRead", id, tab, rowToken: token })) desk.turnTo({ mode: "read", id, tab });
}

const footer = (game: Gameplay): string =>
	isUnconfirmed(game)
		? "Penghantaran sesi terdahulu belum disahkan."
		: "Cache server: sehingga30surat. Padam surat lama dan refresh untuk surat lain.";

/** What stands above each letter, and the letter itself once it is there. */
function opened({ game }: Desk, id: number): { head: Parts; letter?: Letter } {
	// The two are held apart: the header comes with the list, the details with reading. A missing
	// header ends it even if details are there, and callers take a missing letter as the sign to
	// show the head alone.
	const { headers, details } = game.mailbox;
	const about = headers[id];
	if (!about) return { head: [words("mailHint", "Surat tiada dalam senarai. Refresh inbox.")] };
	const from = fitText(`Daripada: ${about.sender}`, WIDTH, SMALLEST_TEXT);
	const head = [
		words("mailTitle", mailDisplay(about.title), { most: 2 }),
		words("mailSender", `${from}\n${mailExpiryText(about)}`),
	];
	const letter = details[id];
	return letter ? { head, letter } : { head: [...head, words("mailHint", "Memuatkan kandungan surat...")] };
}

const brings = ({ zeny, items }: Letter): string => `Zeny: ${inThousands(zeny)} · Lampiran: ${items.length}`;

type Deed = "mailClaimZeny" | "mailClaimItems" | "mailDelete" | "mailReturn";
/**
 * Carries the token of the opened letter, whereas opening one carries that of its row in the list.
 * The result tells whether the request was accepted, not whether the server has done it.
 */
export const mailDetailCommand = (desk: Desk, type: Deed, { id, tab, token }: Letter): boolean =>
	desk.mailCommand({ type, id, tab, detailToken: token });

/**
 * Sends just the first request: a letter with 50 Zeny and two items asks for the Zeny, one with
 * items alone asks for those. The id in emptying marks that the rest is still wanted; it is taken
 * back when the request is turned down, and also when the window closes.
 */
function mailClaimAll(desk: Desk, letter: Letter): void {
	desk.emptying = letter.id;
	if (!mailDetailCommand(desk, letter.zeny ? "mailClaimZeny" : "mailClaimItems", letter)) desk.emptying = undefined;
}

const toInbox = (desk: Desk, tab: number) => ({ text: "Inbox", act: () => look(desk, tab) });

export const readPage = (desk: Desk, view: MailView<"read">): Page => ({
	parts: readParts(desk, view),
	back: toInbox(desk, view.tab),
});

function readParts(desk: Desk, view: MailView<"read">): Parts {
	const { id, tab } = view;
	const { head, letter } = opened(desk, id);
	if (!letter) return head;
	const { zeny, items, token: detailToken } = letter;
	const ready = !desk.mailBusy;
	// Deleting waits until both are gone, so a letter with 0 Zeny and one item can't be deleted
	// yet. Returning doesn't depend on it, since the attachments go back as well.
	const holds = zeny > 0 || items.length > 0;
	// Binds the token of the letter as it is shown now. The confirm page compares it later, so a
	// yes counts for this state of the letter and no other.
	const ask = (deed: "mailDelete" | "mailReturn") => (): void =>
		desk.turnTo({ mode: "confirm", id, tab, deed, detailToken });
	// Needs no server, which is why its button looks at the number of items and not at ready.
	const showAttached = (): void => desk.turnTo({ mode: "attachments", id, tab });
	return [
		...head,
		prose("mailBody", mailDisplay(letter.body) || "(Surat kosong)", { perPage: 8, ...paged(view), ...PROSE }),
		words("mailBrings", brings(letter)),
		button("mailAttached", "Lihat lampiran", showAttached, items.length > 0),
		beside(
			button("mailZeny", "Ambil Zeny", () => mailDetailCommand(desk, "mailClaimZeny", letter), ready && zeny > 0),
			button(
				"mailItems",
				"Ambil item",
				() => mailDetailCommand(desk, "mailClaimItems", letter),
				ready && items.length > 0,
			),
			button("mailAll", "Ambil semua", () => mailClaimAll(desk, letter), ready && holds),
		),
		beside(
			button("mailDelete", "Padam", ask("mailDelete"), ready && !holds),
			button("mailReturn", "Pulangkan", ask("mailReturn"), ready),
		),
	];
}

export function confirmPage(desk: Desk, view: MailView<"confirm">, { shape }: Room): Page {
	const { id, tab, deed, detailToken } = view;
	const { head, letter } = opened(desk, id);
	const inbox = toInbox(desk, tab);
	if (!letter) return { parts: head, back: inbox };
	const { game } = desk;
	const back = (): void => desk.turnTo({ mode: "read", id, tab });
	const question =
		deed === "mailDelete" ? "Padam surat ini secara kekal?" : "Pulangkan surat serta lampiran kepada penghantar?";
	// Looks the letter up again at the moment of pressing. If it has gone or has another token,
	// nothing is sent: the player is warned and taken back to the letter to see what it holds now.
	const confirm = (): void => {
		const now = game.mailbox.details[id];
		if (now?.token === detailToken) mailDetailCommand(desk, deed, now);
		else {
			game.warn("Surat berubah. Semak semula.");
			back();
		}
	};
	const choices = [button("mailNo", "Batal", back), button("mailYes", "SAHKAN", confirm, !desk.mailBusy)];
	return {
		parts: [
			...head,
			words("mailQuestion", `${question}\n${brings(letter)}`, { most: 6 }),
			// On an upright phone never where the button is that has just been pressed.
			beside(...(shape === "upright" && deed === "mailReturn" ? choices.reverse() : choices)),
		],
		back: inbox,
	};
}

export function attachmentsPage(desk: Desk, view: MailView<"attachments">): Page {
	const { id, tab } = view;
	const letter = desk.game.mailbox.details[id];
	// Without the letter this is undefined and brings the hint; a letter with nothing attached
	// gives an empty list instead.
	const rows = letter?.items.map((item, at): Row => {
		const show = (): void => desk.turnTo({ mode: "item", source: "received", item, from: view });
		// The key comes after the spread, so the place in the letter wins over a key from itemRow.
		// Two equal items thus remain two rows.
		return { ...itemRow(desk, item, `Jumlah: ${item.amount}`, show), key: at };
	});
	return {
		parts: [
			rows
				? list("mailThing", rows, { step: 120, ...paged(view) })
				: words("mailHint", "Lampiran berubah. Buka surat semula."),
		],
		back: { text: "Surat", act: () => desk.turnTo({ mode: "read", id, tab }) },
	};
}
