// The mailbox as the server has shown it, the letter being written, and the one question that is under way.

import { clock } from "../../../shell/clock";
import { copyOf } from "../../../shell/copy-of";
import { packet } from "../../client-packet";
import type { MapSession } from "../../map-session";
import type { RandomOption } from "../../wire";

/** A row of a list. */
export interface LetterHead {
	id: number;
	/** 0 ordinary, 1 the account's, 2 returned. */
	tab: number;
	read: boolean;
	/** 2 brings money, 4 brings things. */
	flags: number;
	sender: string;
	title: string;
	ageSeconds: number;
	expiresInSeconds: number;
	/** Seconds since 1970, on this device's clock on the wall. */
	receivedAt: number;
	expiresAt: number;
	token: number;
}

interface LetterPage {
	tab: number;
	/** 0 for the first page, else the last letter of the page before. */
	cursor: number;
	/** No page follows. */
	end: boolean;
	rows: LetterHead[];
	token: number;
}

export interface LetterItem {
	itemId: number;
	amount: number;
	identified: boolean;
	damaged: boolean;
	refine: number;
	cards: number[];
	options: RandomOption[];
	typeId: number;
	location: number;
	/** Null for what is only being attached. */
	bindOnEquip: number | null;
	viewId: number | null;
	creatorName?: string;
}

/** A letter that has been opened. */
export interface Letter {
	id: number;
	tab: number;
	/** With its line breaks. */
	body: string;
	zeny: number;
	items: LetterItem[];
	token: number;
}

export interface Attachment extends LetterItem {
	/** Its place in the bag. */
	index: number;
	signature: string;
}

export interface Draft {
	id: number;
	/** New with every change. */
	token: number;
	phase: "opening" | "editing" | "sending";
	recipient: { id: number; name: string; class: number; level: number } | null;
	items: Attachment[];
	weight: number;
}

export type MailJobKind =
	| "list"
	| "read"
	| "begin"
	| "recipient"
	| "add"
	| "remove"
	| "send"
	| "claimZeny"
	| "claimItems"
	| "delete"
	| "return";

/** A question to the server. No other goes out before its answer has come. */
export interface MailJob {
	kind: MailJobKind;
	generation: number;
	/** On the steady clock. */
	until: number;
	tab?: number;
	cursor?: number;
	/** The letter's. */
	id?: number;
	draftId?: number;
	/** Whom the letter is for. */
	name?: string;
	index?: number;
	amount?: number;
	signature?: string;
	/** Its letter has been given up since. */
	retired?: boolean;
	/** It is overdue, and may or may not have happened. */
	uncertain?: boolean;
}

export interface MailResult {
	kind: MailJobKind;
	success: boolean;
	/** The server's number for what went wrong, of "add" and "send". */
	result?: number;
	/** The server did something else than it was asked for; the draft is closed. */
	changed?: boolean;
	retired?: boolean;
	id?: number;
}

export interface Mailbox {
	/** Null until the server has told it. */
	unread: boolean | null;
	/** The character's money; null as long as nobody has told it. */
	wallet: number | null;
	/** Letters sent today. */
	dailyCount: number | null;
	/** By letter. */
	headers: Record<number, LetterHead>;
	details: Record<number, Letter>;
	/** By tab, then by cursor. */
	pages: Record<number, Record<number, LetterPage>>;
	draft: Draft | null;
	/** The server holds its write window open. */
	nativeWriting: boolean;
	pending: MailJob | null;
	/** Of the last job that was answered. */
	result: MailResult | null;
	serial: number;
	token: number;
}

export type MailReason =
	| MailJobKind
	/** A job has gone out. */
	| "pending"
	/** An answer for a letter that has been given up. */
	| "settled"
	/** An answer didn't come. */
	| "timeout"
	| "cancel"
	/** A way to another map, or death, has closed the draft. */
	| "closed"
	| "unread"
	| "wallet"
	| "daily"
	| "creator";

declare module "../../events" {
	interface ServerEvents {
		mailState: { ownerCharId: number; reason: MailReason; serial: number; state: Mailbox };
		/** The server asks for the mailbox to be opened. */
		mailOpenRequested: { ownerCharId: number };
	}
}
declare module "../../map-session" {
	interface MapSession {
		mail: Mailbox;
		/** On the steady clock. */
		mailSentAt: number;
		/** Names that were looked up without an answer. It may still come, and is not about the next one. */
		mailMissedNames: Set<string>;
	}
}

const ANSWER_MS = 10_000;
/** The player waits a little longer. */
const PATIENCE_MS = 11_000;
const MOST_HEADERS = 120;
const MOST_LETTERS = 30;

export const emptyMailbox = (): Mailbox => ({
	unread: null,
	wallet: null,
	dailyCount: null,
	headers: {},
	details: {},
	pages: { 0: {}, 1: {}, 2: {} },
	draft: null,
	nativeWriting: false,
	pending: null,
	result: null,
	serial: 0,
	token: 0,
});

/** From the blank sheet until it has gone. One that may or may not have gone holds up only other letters. */
export const writesLetter = ({ draft, nativeWriting, pending }: Mailbox): boolean =>
	draft !== null || nativeWriting || (pending?.kind === "send" && !pending.uncertain);

/** Nothing else can be asked yet. A letter whose fate nobody tells is waited for until the player closes it. */
export const isWaiting = ({ pending }: Mailbox): boolean => pending !== null && !(pending.uncertain && pending.retired);

export function mailEvent(session: MapSession, reason: MailReason): undefined {
	const { mail, charId: ownerCharId } = session;
	mail.serial += 1;
	mail.wallet = session.zeny;
	session.emit({ type: "mailState", ownerCharId, reason, serial: mail.serial, state: copyOf(mail) });
}

export function nextToken(mail: Mailbox): number {
	mail.token += 1;
	return mail.token;
}

/** The newest ones stay. */
function trim(kept: Record<number, { token: number }>, most: number): void {
	const oldest = Object.entries(kept).sort(([, one], [, other]) => one.token - other.token);
	for (const [id] of oldest.slice(0, Math.max(0, oldest.length - most))) delete kept[Number(id)];
}

export function trimMail({ headers, details }: Mailbox): void {
	trim(headers, MOST_HEADERS);
	trim(details, MOST_LETTERS);
}

/** A job has gone out. Some are only questions, and end by themselves when nobody answers. */
export function begin(session: MapSession, job: Omit<MailJob, "generation" | "until">): void {
	const { mail, generation } = session;
	const pending: MailJob = { ...job, generation, until: clock() + ANSWER_MS };
	mail.pending = pending;
	mail.result = null;
	mailEvent(session, "pending");
	setTimeout(() => {
		if (session.mail.pending === pending) overdue(session, pending);
	}, PATIENCE_MS);
}

/**
 * A letter that may have gone is never taken for failed. A thing that may or may not have been attached would travel unseen,
 * so its draft is closed. What a letter brings can be had only once, however often one asks.
 */
export function overdue(session: MapSession, job: MailJob): void {
	const { mail } = session;
	switch (job.kind) {
		case "add":
		case "remove":
		case "begin":
			mail.pending = null;
			if (job.draftId === mail.draft?.id) retireMailDraft(session);
			break;
		case "recipient":
			session.mailMissedNames.add(job.name!.toLowerCase());
			mail.pending = null;
			break;
		case "send":
			job.uncertain = true;
			break;
		default:
			mail.pending = null;
	}
	mailEvent(session, "timeout");
}

/** Takes back the draft, and with it whatever has been attached. */
export function retireMailDraft({ mail, write }: MapSession): void {
	if (mail.draft || mail.nativeWriting) write(packet("Mail_cancelwrite"));
	mail.draft = null;
	mail.nativeWriting = false;
	const { pending } = mail;
	if (pending?.kind === "list" || pending?.kind === "read") mail.pending = null;
	else if (pending) pending.retired = true;
}

/** The job that an answer ends; an answer that nobody waits for ends none. */
export function answered(mail: Mailbox, kind: MailJobKind, fits: Partial<MailJob> = {}): MailJob | undefined {
	const { pending } = mail;
	if (pending?.kind !== kind) return undefined;
	if (fits.id !== undefined && fits.id !== pending.id) return undefined;
	if (fits.tab !== undefined && fits.tab !== pending.tab) return undefined;
	mail.pending = null;
	return pending;
}

/** No letter or word of it remains. */
export function erase(mail: Mailbox, id: number): void {
	delete mail.headers[id];
	delete mail.details[id];
	for (const pages of Object.values(mail.pages))
		for (const page of Object.values(pages)) page.rows = page.rows.filter((row) => row.id !== id);
}
