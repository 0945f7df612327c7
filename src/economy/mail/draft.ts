// The letter that is being written. The server holds its receiver and what goes with it; the words stay here until it has
// gone, whatever becomes of the server's draft.

import { mailFee } from "../../data/mail-rules";
import type { Gameplay } from "../../game/gameplay";
import type { Enclosed } from "../../net/features/mail/draft";
import type { Draft } from "../../net/features/mail/state";
import type { Desk } from "./desk";
import { isUnconfirmed } from "./requests";

export interface Texts {
	receiver: string;
	title: string;
	body: string;
	zeny: number;
}

/** What the player has looked through before it goes. */
export type Review = Texts & { draftId: number; draftToken: number; manifest: Enclosed[] };

export const noTexts = (): Texts => ({ receiver: "", title: "", body: "", zeny: 0 });

/** The server's draft, as long as it can be changed. */
export function openDraft({ mailbox: { draft } }: Gameplay): Draft | undefined {
	return draft?.phase === "editing" ? draft : undefined;
}

/** What every command about it begins with. */
export const about = ({ id, token }: Draft) => ({ draftId: id, draftToken: token });

export const feeOf = ({ texts }: Desk, draft: Draft) => mailFee(texts.zeny, draft.items.length);

/** Begins a letter, or goes on with the one that is being written. */
export function beginLetter(desk: Desk, receiver: string | undefined): void {
	const { game, texts } = desk;
	const { draft } = game.mailbox;
	if (draft && (!openDraft(game) || desk.mailBusy)) {
		game.warn("Tunggu status surat semasa selesai.");
		return;
	}
	if (receiver) texts.receiver = receiver;
	desk.review = undefined;
	desk.turnTo({ mode: draft || !isUnconfirmed(game) ? "compose" : "unconfirmed" });
	if (draft || isUnconfirmed(game)) return;
	if (!desk.mailCommand({ type: "mailBegin", receiver: texts.receiver }))
		game.warn("Tunggu operasi surat semasa selesai.");
}

/** Nothing of the letter is wanted any more. */
export function forgetLetter(desk: Desk): void {
	desk.texts = noTexts();
	desk.review = undefined;
}
