// What the server has answered about letters, and where the window goes from there.

import type { MailResult } from "../../net/features/mail/state";
import type { Desk, MailView } from "./desk";
import { forgetLetter } from "./draft";
import { mailDetailCommand } from "./letters";
import { look } from "./lists";

const REFUSED = "Operasi surat ditolak. Refresh surat dan semak beg/berat/Zeny.";

/** By the server's number for why something isn't taken. */
const NOT_ATTACHED: Readonly<Record<number, string>> = {
	1: "Lampiran terlalu berat.",
	3: "Slot lampiran penuh.",
	4: "Item ini tidak boleh dihantar.",
};

/** About a letter that has come. */
export function letterSettled(desk: Desk, { kind, success, id = 0 }: MailResult): void {
	const { game, view, window } = desk;
	const isRead = window.isOpen && view.mode === "read" && view.id === id;
	const isEmptying = desk.emptying === id;
	desk.emptying = undefined;
	if (!success) game.warn(REFUSED);
	else if (kind === "claimZeny") {
		const letter = game.mailbox.details[id];
		if (isEmptying && isRead && letter?.items.length) mailDetailCommand(desk, "mailClaimItems", letter);
	} else if ((kind === "delete" || kind === "return") && window.isOpen)
		look(desk, "tab" in view ? view.tab : 0, { refresh: true });
}

/** About the one that is being written. */
export function draftSettled(desk: Desk, { kind, success, result = 0, changed }: MailResult): void {
	const { game, texts, view, window } = desk;
	const show = (next: MailView): void => {
		if (window.isOpen) desk.turnTo(next);
	};
	if (kind === "begin") {
		if (success || !window.isOpen || view.mode !== "compose") return;
		game.warn("Draf tidak dapat dibuka. Tutup transaksi lain dahulu.");
		look(desk, 0);
	} else if (kind === "recipient") {
		if (success) texts.receiver = game.mailbox.draft?.recipient?.name ?? texts.receiver;
		else game.warn("Nama penerima tidak ditemui.");
	} else if (kind === "send") {
		desk.review = undefined;
		// After a refusal the words are there for another attempt.
		if (success) forgetLetter(desk);
		show({ mode: "receipt", success });
		if (success) game.tell("Surat berjaya dihantar.");
		else game.warn("Surat tidak dihantar. Semak beg sebelum cuba semula.");
	} else if (success) show({ mode: "draftItems" });
	else if (changed) game.warn("Item berubah. Draf ditutup; semak beg.");
	else game.warn(NOT_ATTACHED[result] ?? "Lampiran ditolak server.");
}
