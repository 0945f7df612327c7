// How letters are read: without the marks that games write into them, and with their dates.

import { MAIL_MESSAGES } from "../../data/mail-rules";
import { withoutColours } from "../../kit/text-layout";
import type { LetterHead } from "../../net/features/mail/state";

/**
 * System messages are filled in first, so colours and item tags inside their texts are stripped
 * too. An unknown id shows its number, and other tags such as <b> stay.
 */
export const mailDisplay = (written: string): string =>
	withoutColours(
		written.replace(/<MSG>\s*(\d+)\s*<\/MSG>/gi, (_, id: string) => MAIL_MESSAGES[id] ?? `[Mesej sistem ${id}]`),
	).replace(/<\/?(INFO|ITEM|ITEMLINK)>/gi, "");

const ACCOUNT = 1;

export function mailExpiryText({ tab, expiresAt }: Pick<LetterHead, "tab" | "expiresAt">): string {
	if (tab === ACCOUNT) return "Tab Akaun: tiada luput automatik.";
	// Rounds up: 5400 seconds left give 2 hours, and a past expiry gives 0.
	return `Baki tempoh: ${Math.max(0, Math.ceil((expiresAt - Date.now() / 1000) / 3600))} jam`;
}

/**
 * The first 16 characters of the ISO text end with the minutes. A time that isn't finite makes
 * toISOString throw.
 */
export const dateText = (seconds: number): string =>
	`${new Date(seconds * 1000).toISOString().slice(0, 16).replace("T", " ")} UTC`;
