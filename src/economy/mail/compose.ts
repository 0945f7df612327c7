// The form of a letter: whom it is for, its words, its money and what it costs; and what stands there while none can be
// written.

import { MAIL_RULES } from "../../data/mail-rules";
import { inThousands, SMALLEST_TEXT, wrapText } from "../../kit/text-layout";
import type { Draft } from "../../net/features/mail/state";
import { isName, isOneLine } from "../../net/player-words";
import { HV_TCP_DATA } from "../../net/tables";
import { utf8 } from "../../net/wire";
import { beside, button, type Part, type Parts, words } from "../../panels/parts";
import type { Room } from "../../panels/window";
import { type Desk, inbox, type MailView, type Page, WIDE } from "./desk";
import { about, feeOf } from "./draft";
import { markUnconfirmed } from "./requests";
import { reviewMail } from "./review";

/**
 * Builds the pages of the mail window around writing: the form itself, the hints while there is no
 * draft to edit, the warning about an unconfirmed letter and the receipt. The form's buttons open
 * prompts whose answers are written into desk.texts, while the receiver's check and the enclosures
 * come from the server's draft. Each accepted change also drops desk.review, so a letter can't go
 * on under a review of older words. While desk.mailBusy holds, the form's buttons are disabled.
 */
const { mailItems, mailTitleBytes, mailBodyBytes, mailMaxZeny } = HV_TCP_DATA.limits;

/** Of the letter's first lines. */
const WIDTH = 960;

/**
 * The limits are exclusive, here as in FITS: with a limit of 40 bytes the prompt says 39, and a
 * text of 40 is refused. Bytes count, not characters, so an accented letter takes two or more.
 */
const PROMPTS = {
	receiver: "Nama watak penerima:",
	title: `Tajuk surat (maks.${mailTitleBytes - 1} bait UTF-8):`,
	body: `Isi surat (maks.${mailBodyBytes - 1} bait UTF-8; kosong dibenarkan):`,
};

/**
 * An empty receiver or title passes, so that a field can be cleared again. The body may have
 * several lines, but no NUL character.
 */
const FITS: Record<keyof typeof PROMPTS, (text: string) => boolean> = {
	receiver: (text) => !text || isName(text),
	title: (text) => !text || (isOneLine(text) && utf8(text).length < mailTitleBytes),
	body: (text) => !text.includes("\0") && utf8(text).length < mailBodyBytes,
};

/** An answer counts only for the letter that it was meant for. */
function stamp(desk: Desk): () => boolean {
	const { texts } = desk;
	// Compared by identity: edits change the same object, while forgetLetter() puts a new one in
	// its place, and an answer to a prompt opened before that is dropped. A missing draft doesn't
	// matter, since the words outlive it.
	return () => texts === desk.texts && desk.game.mailbox.draft?.phase !== "sending";
}

function edit(desk: Desk, key: keyof typeof PROMPTS): void {
	// Taken before the prompt opens. Taken inside write(), it would compare the texts with
	// themselves and let through an answer meant for an earlier letter.
	const counts = stamp(desk);
	const write = (text: string): void => {
		if (!counts()) return;
		if (!FITS[key](text)) desk.game.warn("Teks terlalu panjang atau mengandungi aksara tidak sah.");
		else {
			desk.texts[key] = text;
			// The review holds a copy of the texts, which no longer matches after this.
			desk.review = undefined;
		}
	};
	desk.window.ask(PROMPTS[key], write, { empty: true, ...(key === "body" && { whole: true }) });
}

function editZeny(desk: Desk): void {
	const counts = stamp(desk);
	const write = (zeny: number): void => {
		if (!counts()) return;
		// Only the letter is checked here; the range from 0 to mailMaxZeny is handed to askAmount
		// along with the refusal.
		desk.texts.zeny = zeny;
		desk.review = undefined;
	};
	desk.window.askAmount(`Jumlah Zeny (0–${mailMaxZeny}):`, mailMaxZeny, write, {
		least: 0,
		refusal: "Jumlah Zeny tidak sah.",
	});
}

export function composeParts(desk: Desk, draft: Draft, { shape }: Room): Parts {
	const { receiver, title, body, zeny } = desk.texts;
	const { recipient, items, weight } = draft;
	const ready = !desk.mailBusy;
	// Compared with the name as it stands now, so editing the receiver takes the confirmation away
	// with no flag to reset: a check of "Ayu" no longer counts once the field says "Ayun". When
	// the check succeeds, draftSettled() takes over the server's spelling, and the two match.
	const isChecked = recipient !== null && recipient.name === receiver;
	const check = isChecked ? `Disahkan: ${recipient.name} · Lv.${recipient.level}` : "Semak penerima";
	const askServer = (): unknown => desk.mailCommand({ type: "mailRecipient", ...about(draft), name: receiver });
	const enclosed = `Lampiran ${items.length} /${mailItems} · Berat ${weight} /${MAIL_RULES.attachmentWeight}`;
	// Only for display. The wrapping and the cut to four lines below don't touch desk.texts.body,
	// which keeps the whole letter.
	const text = body || "(tap untuk isi surat)";
	// An upright phone has less room, and would break these lines once more.
	const shown = shape === "upright" ? text : wrapText(text, WIDTH, SMALLEST_TEXT).slice(0, 4).join("\n");
	const fee = words("mailFee", costs(desk, draft));
	const review = button("mailReview", "Semak sebelum hantar", () => reviewMail(desk), ready, WIDE);
	return [
		button("mailReceiver", `Penerima: ${receiver || "(nama watak)"}`, () => edit(desk, "receiver"), ready, WIDE),
		button("mailCheck", check, askServer, ready && receiver !== "", WIDE),
		button("mailSubject", `Tajuk: ${title || "(isi tajuk)"}`, () => edit(desk, "title"), ready, WIDE),
		button("mailText", shown, () => edit(desk, "body"), ready, { ...WIDE, height: 190 }),
		button("mailMoney", `Zeny: ${inThousands(zeny)}`, () => editZeny(desk), ready, WIDE),
		button("mailThings", enclosed, () => desk.turnTo({ mode: "draftItems" }), ready, WIDE),
		// Not the last one on an upright phone: it would stand where the letter is then sent.
		...(shape === "upright" ? [review, fee] : [fee, review]),
	];
}

function costs(desk: Desk, draft: Draft): string {
	const { wallet, dailyCount } = desk.game.mailbox;
	// The fee depends on the money in desk.texts and on the number of things in the server's
	// draft, so it is worked out anew whenever the form is built.
	const { fee, total } = feeOf(desk, draft);
	// Null means that the count isn't known, and then only the limit is told. A count of 0 is a
	// real one and is shown; the wallet below is treated alike.
	const day =
		dailyCount === null
			? `Had harian: ${MAIL_RULES.dailyLimit} surat`
			: `Hari ini: ${dailyCount} /${MAIL_RULES.dailyLimit}`;
	const purse = wallet === null ? "--" : inThousands(wallet);
	return `Caj pos: ${inThousands(fee)} · Jumlah: ${inThousands(total)} Zeny\n${day} · Baki: ${purse}`;
}

/** What stands there while nothing can be written. */
export function waitingParts({ game, mailBusy, isClosing }: Desk): Parts {
	const { draft } = game.mailbox;
	// The order decides which hint wins. A draft that is closing or being sent may still be there
	// and busy, so both come before the general hint about opening.
	if (isClosing) return [words("mailHint", "Menutup draf surat...")];
	if (draft?.phase === "sending") return [words("mailHint", "Menunggu status penghantaran...")];
	if (mailBusy) return [words("mailHint", "Membuka draf surat...")];
	return [words("mailHint", "Tiada draf aktif."), !draft && button("mailWrite", "Karang", () => game.startMailDraft())];
}

const toInbox = ({ game }: Desk): Part => button("mailInbox", "Inbox", () => game.showMailWindow(inbox()));

/** The last letter may or may not have gone. */
export function unconfirmedPage(desk: Desk): Page {
	const { game } = desk;
	const write = (): void => {
		// Must come before the new draft: beginLetter() turns to the unconfirmed page instead of
		// the form as long as the mark is set.
		markUnconfirmed(game, false);
		game.startMailDraft();
	};
	return {
		parts: [
			words(
				"mailHint",
				"Status penghantaran dari sesi terdahulu belum disahkan. Semak dengan penerima sebelum menghantar semula.",
			),
			beside(toInbox(desk), button("mailAnyway", "Sudah semak, karang", write)),
		],
	};
}

export function receiptPage(desk: Desk, { success }: MailView<"receipt">): Page {
	// After a success the texts have been forgotten, so the next letter begins empty. After a
	// refusal they are kept, and the same button goes on with them.
	const [told, again] = success
		? ["Surat berjaya dihantar.", "Surat baharu"]
		: ["Surat tidak dihantar. Semak beg dan pilih lampiran semula.", "Karang semula"];
	return {
		parts: [
			words("mailHint", told),
			beside(
				toInbox(desk),
				button("mailAgain", again, () => desk.game.startMailDraft(), !desk.mailBusy),
			),
		],
	};
}
