// The last look at a letter before it goes, and whether everything is still as it was seen there.

import { mailFee } from "../../data/mail-rules";
import { inThousands } from "../../kit/text-layout";
import { itemSignature } from "../../net/features/goods";
import { type Enclosed, manifest } from "../../net/features/mail/draft";
import type { Draft } from "../../net/features/mail/state";
import { button, type Parts, prose, words } from "../../panels/parts";
import { type Desk, type MailView, mailItemText, PROSE, paged, WIDE } from "./desk";
import { about, feeOf, openDraft, type Review } from "./draft";

/** Every change of the draft gives it a new token, and every change of the words ends the review. */
function mailReviewValid({ game }: Desk, { draftId, draftToken, manifest: things, zeny }: Review): boolean {
	// Looked up afresh at each call, so a draft that has been closed or replaced since the review
	// fails the comparisons below.
	const draft = openDraft(game);
	const { wallet } = game.mailbox;
	// An enclosed thing still counts when its row lies at the same index, isn't worn, holds at
	// least the amount and has the same signature. With 5 enclosed, a row of 8 passes and a row of
	// 4 fails.
	const isThere = ({ index, amount, signature }: Enclosed): boolean => {
		const row = game.serverInventoryItems.find((item) => item.index === index);
		return row !== undefined && !row.wear && row.amount >= amount && itemSignature(row) === signature;
	};
	// A wallet of null lets the fee check pass, so an unknown balance doesn't block the review.
	// Otherwise Zeny and postage together must fit into it.
	return (
		draft?.id === draftId &&
		draft.token === draftToken &&
		things.every(isThere) &&
		(wallet === null || mailFee(zeny, things.length).total <= wallet)
	);
}

/** Opens the review, or tells what is still missing. */
export function reviewMail(desk: Desk): void {
	const { game, texts } = desk;
	const draft = openDraft(game);
	if (!draft || desk.mailBusy) return;
	// The later spreads win: the words as typed replace those of the draft, and the manifest is
	// taken at this moment.
	const seen = { ...about(draft), ...texts, manifest: manifest(draft) };
	// The recipient's name must equal the typed one exactly, so editing the name after it was
	// looked up, or having no recipient yet, stops here.
	if (draft.recipient?.name !== texts.receiver) game.warn("Semak nama penerima dahulu.");
	else if (!texts.title.trim()) game.warn("Isi tajuk dan semak panjang surat.");
	else if (!mailReviewValid(desk, seen)) game.warn("Beg atau Zeny berubah. Semak lampiran dan caj pos.");
	else {
		// Stored before the turn, because the review page falls back to composing when desk.review
		// is empty.
		desk.review = seen;
		desk.turnTo({ mode: "review" });
	}
}

export function reviewParts(desk: Desk, draft: Draft, seen: Review, view: MailView<"review">): Parts {
	const { receiver, title, body, zeny } = seen;
	// Checked again at each drawing, so a change in the bag or wallet replaces the sum with a
	// warning and disables sending.
	const valid = mailReviewValid(desk, seen);
	const { fee, total } = feeOf(desk, draft);
	const sum = `Zeny ${inThousands(zeny)} + caj ${inThousands(fee)} = ${inThousands(total)} Zeny`;
	const things = draft.items.map(mailItemText);
	const lines = [`Kepada: ${receiver}`, `Tajuk: ${title}`, "", body || "(Surat kosong)", "", "LAMPIRAN", ...things];
	// Sends the very snapshot that was checked, with its token and manifest, not the draft as it
	// may be by now.
	const send = (): unknown => desk.mailCommand({ type: "mailSend", ...seen });
	return [
		prose("mailWhole", lines.join("\n"), { perPage: 14, ...paged(view), ...PROSE }),
		words("mailSum", valid ? sum : "Beg atau Zeny berubah. Kembali ke draf dan semak semula."),
		button("mailSend", "HANTAR SURAT", send, valid && !desk.mailBusy, WIDE),
	];
}
