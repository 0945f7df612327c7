// The letter being written. The server holds a window open for it and keeps whatever has been attached; each step waits
// for the server's word.

import { MAIL_RULES, mailFee } from "../../../data/mail-rules";
import { clock } from "../../../shell/clock";
import { packet } from "../../client-packet";
import type { ClientCommand } from "../../commands";
import type { MapSession } from "../../map-session";
import { isName, isOneLine } from "../../player-words";
import { reading } from "../../protocol";
import { type Fields, HV_TCP_DATA } from "../../tables";
import { bagIndex, NAME_BYTES, number, numberAt, textAt, utf8 } from "../../wire";
import type { ServerItem } from "../bag";
import { dealings } from "../dealings";
import { itemSignature } from "../goods";
import { letterItemAt, type MailCommand, mailCreators } from "./letters";
import {
	type Attachment,
	answered,
	begin,
	type Draft,
	type MailJob,
	type MailResult,
	mailEvent,
	nextToken,
	retireMailDraft,
} from "./state";

/** What the player has seen attached. */
export interface Enclosed {
	/**
	 * The bag index that the thing was attached from; it also identifies the attachment within the
	 * draft.
	 */
	index: number;
	itemId: number;
	amount: number;
	/**
	 * Result of `itemSignature`, by which another thing that has come to lie at the same index is
	 * noticed.
	 */
	signature: string;
}

interface ForDraft extends MailCommand {
	/**
	 * The id stays the same for the draft's whole life, while the token is replaced with each
	 * answer that is settled. `forDraft` wants both to match.
	 */
	draftId: number;
	draftToken: number;
}

declare module "../../commands" {
	interface ClientCommands {
		mailBegin: MailCommand & { receiver?: string };
		mailRecipient: ForDraft & { name: string };
		mailAdd: ForDraft & { index: number; itemId: number; itemSignature: string; amount: number };
		mailRemove: ForDraft & { index: number; amount: number };
		mailSend: ForDraft & { receiver: string; title: string; body: string; zeny: number; manifest: Enclosed[] };
		/**
		 * It has no token, so a draft can be cancelled from an outdated view too.
		 */
		mailCancel: MailCommand & { draftId: number };
	}
}

const { mailItems, mailTitleBytes, mailBodyBytes, mailMaxZeny } = HV_TCP_DATA.limits;
/**
 * Amounts travel as 16-bit fields, and this is the highest number that fits.
 */
const MOST_OF_ONE = 65535;
/**
 * Fixed part of a `Mail_send` packet, counted into the length that the packet states: 10 bytes of
 * title and 20 of body give 94.
 */
const HEAD_BYTES = 64;

/** The list by which a review is compared with what is attached at the moment of sending. */
export const manifest = ({ items }: { items: readonly Attachment[] }): Enclosed[] =>
	items.map(({ index, itemId, amount, signature }) => ({ index, itemId, amount, signature }));

/**
 * Spaces around a name are refused, not trimmed away, so the name that is checked is exactly the
 * name that was given.
 */
const isReceiver = (name: unknown): name is string => isName(name) && name === name.trim();

function receiverName(name: unknown): string {
	if (!isReceiver(name)) throw new Error("Nama penerima tidak sah.");
	return name;
}

/** The job's answer, for the draft that it was about; what was asked for a draft that is gone is only settled. */
function answerFor(session: MapSession, kind: "recipient" | "add" | "remove"): { job: MailJob; draft: Draft } | null {
	const { mail } = session;
	const job = answered(mail, kind);
	if (!job) return null;
	const { draft } = mail;
	// A cancelled job is marked `retired`, and a new draft has another id. Either way the late
	// answer must not touch the draft that is there now.
	if (!job.retired && draft && draft.id === job.draftId) return { job, draft };
	mailEvent(session, "settled");
	return null;
}

function settle(session: MapSession, draft: Draft, result: MailResult): undefined {
	// The new token makes commands that were built on the earlier view fall through in `forDraft`.
	// This happens after a refusal as well as after a success.
	draft.token = nextToken(session.mail);
	session.mail.result = result;
	mailEvent(session, result.kind);
}

/** The server did something else than it was asked for. Nobody may send what they haven't seen. */
function changed(session: MapSession, kind: "add" | "remove"): undefined {
	// What the server holds no longer matches the draft here, so the draft is given up instead of
	// being corrected by guesswork.
	retireMailDraft(session);
	session.mail.result = { kind, success: false, changed: true };
	mailEvent(session, kind);
}

function windowOpened(session: MapSession, opened: boolean): undefined {
	const { mail } = session;
	const job = answered(mail, "begin");
	const { draft } = mail;
	// The opening counts only if the job is still live, belongs to the present `generation` and
	// was for the draft that is there now.
	const wanted = job && !job.retired && job.generation === session.generation && draft?.id === job.draftId;
	if (wanted && opened) {
		// From here on `forDraft` lets commands through; it needs this flag as well as the
		// "editing" phase.
		mail.nativeWriting = true;
		draft!.phase = "editing";
		draft!.token = nextToken(mail);
	} else if (job || !mail.nativeWriting) {
		// It comes for a draft that has been given up, and would stay open behind the player's back.
		if (opened) session.write(packet("Mail_cancelwrite"));
		// The server refused, so the draft that was waiting in "opening" goes away.
		if (wanted) mail.draft = null;
	}
	if (!job) return;
	mail.result = { kind: "begin", success: opened && !job.retired };
	mailEvent(session, "begin");
}

function receiverChecked(session: MapSession, b: Uint8Array, fields: Fields): undefined {
	const id = numberAt(b, fields.CharId);
	const name = textAt(b, fields.Name);
	const { mail, mailMissedNames: missed } = session;
	// A reply for a name other than the pending one may belong to an earlier question. If that
	// name is among the missed ones it is struck off and the reply dropped, so the current
	// question keeps waiting. The order matters: `delete` runs only once the names are known to
	// differ, and both sides are compared in lower case.
	const answersMissed = name.toLowerCase() !== mail.pending?.name?.toLowerCase() && missed.delete(name.toLowerCase());
	const answer = answersMissed ? null : answerFor(session, "recipient");
	if (!answer) return;
	// Id 0 means that there is no such player. A name that couldn't be sent as a receiver counts
	// as not found too.
	const found = id !== 0 && isReceiver(name);
	const [job, level] = [numberAt(b, fields.Class), numberAt(b, fields.BaseLevel)];
	// A failed check clears the recipient of an earlier one, and `send` then refuses until a name
	// has been found.
	answer.draft.recipient = found ? { id, name, class: job, level } : null;
	settle(session, answer.draft, { kind: "recipient", success: found });
}

function added(session: MapSession, b: Uint8Array, fields: Fields): undefined {
	const answer = answerFor(session, "add");
	if (!answer) return;
	const { job, draft } = answer;
	// Here 0 is success; the answer to a removal uses 1 for it.
	const result = numberAt(b, fields.result);
	if (!result) {
		const item = letterItemAt(b, fields);
		const index = numberAt(b, fields.index);
		const signature = itemSignature(item);
		// The answer must name the same index, amount and thing as the request. The amount is that
		// of this step, not the total attached.
		if (index !== job.index || item.amount !== job.amount || signature !== job.signature)
			return changed(session, "add");
		const attached = draft.items.find((one) => one.index === index);
		// Attaching more from the same index enlarges the row: 3 attached and 2 more give one row
		// of 5.
		if (attached) attached.amount += item.amount;
		else draft.items.push({ ...item, index, signature });
		// The weight is taken from the server's answer, not summed up here.
		draft.weight = numberAt(b, fields.weight);
		// A crafted thing may need its maker's name, which may have to be asked for.
		mailCreators(session);
	}
	return settle(session, draft, { kind: "add", success: !result, result });
}

function removed(session: MapSession, b: Uint8Array, fields: Fields): undefined {
	const answer = answerFor(session, "remove");
	if (!answer) return;
	const { job, draft } = answer;
	const success = numberAt(b, fields.result) === 1;
	if (success) {
		const [index, amount] = [numberAt(b, fields.index), numberAt(b, fields.cnt)];
		const attached = draft.items.find((one) => one.index === index);
		// Taking away more than is attached would leave a negative amount, so that counts as a
		// mismatch as well.
		if (index !== job.index || amount !== job.amount || !attached || attached.amount < amount)
			return changed(session, "remove");
		attached.amount -= amount;
		// A row that has come down to zero must go, or it would still count towards `mailItems`
		// and show up in the manifest.
		draft.items = draft.items.filter((one) => one.amount);
		draft.weight = numberAt(b, fields.weight);
	}
	return settle(session, draft, { kind: "remove", success });
}

/** The server's window stays open after a letter has gone, and after one that was refused. */
function sent(session: MapSession, result: number): undefined {
	const { mail } = session;
	const job = answered(mail, "send");
	if (!job) return;
	// Written for success and refusal alike, and before the flag is cleared, so the server's side
	// and `nativeWriting` agree again.
	session.write(packet("Mail_cancelwrite"));
	mail.nativeWriting = false;
	// The draft is dropped even when the letter was refused; another attempt starts with
	// `mailBegin`.
	mail.draft = null;
	// `result` 0 is success. `retired` tells that the player had cancelled while the letter was
	// already on its way.
	mail.result = { kind: "send", success: !result, result, retired: Boolean(job.retired) };
	mailEvent(session, "send");
}

export const draftReaders = {
	hvdexopenwrite: (session: MapSession, b: Uint8Array) => windowOpened(session, b.at(-1) === 1),
	ZC_CHECKNAME: reading(
		["PACKET_ZC_CHECKNAME"],
		({ fields }) =>
			(session, b) =>
				receiverChecked(session, b, fields),
	),
	ZC_ACK_ADD_ITEM_HVDEX: reading(
		["PACKET_ZC_ACK_ADD_ITEM_HVDEX"],
		({ fields }) =>
			(session, b) =>
				added(session, b, fields),
	),
	hvdexremoveitem: reading(
		["PACKET_ZC_ACK_REMOVE_ITEM_MAIL"],
		({ fields }) =>
			(session, b) =>
				removed(session, b, fields),
	),
	hvdexwriteresult: (session: MapSession, b: Uint8Array) => sent(session, b[2]!),
};

function beginDraft({ receiver }: ClientCommand<"mailBegin">, session: MapSession): Uint8Array {
	const { trade, stall, letter, storage, skillMenu, card, itemSkill } = dealings(session);
	// One dealing at a time: a draft can't begin while any of these is open.
	if (trade || stall || letter || storage || skillMenu || card || itemSkill)
		throw new Error("Tutup transaksi atau menu lain dahulu.");
	// The packet is built before the session is touched, so a receiver that is refused leaves no
	// half-begun draft. Without a receiver an empty name is sent.
	const bytes = packet("Mail_beginwrite", `${NAME_BYTES}s`, [receiver ? receiverName(receiver) : ""]);
	const { mail } = session;
	const [id, token] = [nextToken(mail), nextToken(mail)];
	// "opening" keeps `forDraft` shut until `windowOpened` has the server's word.
	mail.draft = { id, token, phase: "opening", recipient: null, items: [], weight: 0 };
	begin(session, { kind: "begin", draftId: id });
	return bytes;
}

/** Hands over the draft as the player sees it; what was meant for an earlier state of it is dropped. */
const forDraft =
	<Kind extends "mailRecipient" | "mailAdd" | "mailRemove" | "mailSend">(
		write: (command: ClientCommand<Kind>, session: MapSession, draft: Draft) => Uint8Array,
	) =>
	(command: ClientCommand<Kind>, session: MapSession): Uint8Array | null => {
		const { draft, nativeWriting } = session.mail;
		const seen = draft?.id === command.draftId && draft.token === command.draftToken;
		// Null means that nothing is sent and no error is raised. In "sending" this also holds
		// back a second send and any change to the attachments.
		return seen && nativeWriting && draft.phase === "editing" ? write(command, session, draft) : null;
	};

/**
 * Worn things don't qualify, and the bag must hold at least the amount; more is fine.
 */
const isStill = (item: ServerItem | undefined, amount: number, signature: string): item is ServerItem =>
	item !== undefined && !item.wear && item.amount >= amount && itemSignature(item) === signature;

function attach(command: ClientCommand<"mailAdd">, session: MapSession, draft: Draft): Uint8Array {
	const { itemId, itemSignature: signature } = command;
	const index = bagIndex(command.index);
	const amount = number(command.amount, 1, MOST_OF_ONE);
	const item = session.inventory.get(index);
	const attached = draft.items.find((one) => one.index === index);
	// What is already attached still counts as lying in the bag, so with 5 attached, 3 more need a
	// stock of 8.
	const fits = isStill(item, amount + (attached?.amount ?? 0), signature) && item.itemId === itemId;
	// One index may stand for one thing only; otherwise two different things would be merged into
	// a single row.
	if (!fits || (attached && attached.signature !== signature)) throw new Error("Item dalam beg berubah. Pilih semula.");
	// Only a new row needs a free place. Adding to an index that is already attached works even
	// when the letter is full.
	if (!attached && draft.items.length >= mailItems) throw new Error("Surat sudah mempunyai lima lampiran.");
	const bytes = packet("Mail_setattach", "HH", [index, amount]);
	// The job keeps what was asked for, and `added` compares the answer with it before the draft
	// changes.
	begin(session, { kind: "add", draftId: draft.id, index, amount, signature });
	return bytes;
}

function detach({ index, amount }: ClientCommand<"mailRemove">, session: MapSession, draft: Draft): Uint8Array {
	const attached = draft.items.find((one) => one.index === index);
	if (!attached || attached.amount < number(amount, 1, MOST_OF_ONE)) throw new Error("Lampiran berubah.");
	// Attached things remain in the bag's count, so a smaller stock means that the bag has changed
	// since they were attached.
	if ((session.inventory.get(index)?.amount ?? 0) < amount)
		throw new Error("Stok dalam beg berubah. Tutup draf dan pilih lampiran semula.");
	const bytes = packet("Mail_winopen", "HH", [index, amount]);
	// The draft itself stays as it is until `removed` has the server's answer.
	begin(session, { kind: "remove", draftId: draft.id, index, amount });
	return bytes;
}

/** The words with the zero that ends them. Only a letter's body may have lines. */
function written(words: unknown, limit: number, refusal: string, isTitle = false): Uint8Array {
	// A zero inside the body would end it early, so it is refused; line breaks pass.
	const fits = isTitle ? isOneLine(words) : typeof words === "string" && !words.includes("\0");
	if (!fits) throw new Error("Teks surat tidak sah.");
	const bytes = utf8(`${words}\0`);
	// The limit is in UTF-8 bytes and includes the closing zero: a limit of 10 leaves room for
	// nine ASCII letters, and fewer of those that take several bytes.
	if (bytes.length > limit) throw new Error(refusal);
	return bytes;
}

const sameThings = (seen: unknown, draft: Draft): boolean => {
	const now = manifest(draft);
	if (!Array.isArray(seen) || seen.length !== now.length) return false;
	// Compared place by place, so the same things in another order count as changed. `seen` is
	// unchecked input, hence the optional access to each entry.
	return now.every(({ index, itemId, amount, signature }, place) => {
		const one = seen[place] as Partial<Enclosed> | undefined;
		return one?.index === index && one.itemId === itemId && one.amount === amount && one.signature === signature;
	});
};

/**
 * Every check comes before the phase, the time and the job are set, so a refused letter leaves the
 * draft open for editing.
 */
function send(command: ClientCommand<"mailSend">, session: MapSession, draft: Draft): Uint8Array {
	const { receiver, zeny } = command;
	const title = written(command.title, mailTitleBytes, "Tajuk surat terlalu panjang.", true);
	const body = written(command.body, mailBodyBytes, "Isi surat terlalu panjang.");
	number(zeny, 0, mailMaxZeny);
	// The receiver must be exactly the name that the server confirmed, capitals included.
	if (!draft.recipient || draft.recipient.name !== receiver) throw new Error("Semak nama penerima dahulu.");
	if (!sameThings(command.manifest, draft)) throw new Error("Lampiran berubah. Semak surat semula.");
	// The manifest shows that the player saw the right draft; this shows that the bag still holds
	// it.
	for (const { index, amount, signature } of draft.items)
		if (!isStill(session.inventory.get(index), amount, signature))
			throw new Error("Item dalam beg berubah. Semak lampiran semula.");
	// The delay runs from the last letter handed over for sending, whether or not the server
	// accepted it.
	if (clock() - session.mailSentAt < MAIL_RULES.sendDelayMs)
		throw new Error("Tunggu sebentar sebelum menghantar surat lagi.");
	// While the player's zeny is unknown (null) this check is skipped. Otherwise the total with
	// the fee for this number of attachments must be covered.
	if (session.zeny !== null && mailFee(zeny, draft.items.length).total > session.zeny)
		throw new Error("Zeny tidak cukup termasuk caj pos.");
	// Title and body follow each other directly, each with its closing zero. The two lengths in
	// the head tell where one ends and the other begins.
	const words = new Uint8Array([...title, ...body]);
	const given = [HEAD_BYTES + words.length, receiver, session.name, zeny, 0, title.length, body.length];
	const bytes = packet("Mail_send", `H${NAME_BYTES}s${NAME_BYTES}sIIHH`, given, words);
	// The draft stays until `sent` gets the result, but no further command gets through
	// `forDraft`.
	draft.phase = "sending";
	session.mailSentAt = clock();
	begin(session, { kind: "send", draftId: draft.id });
	return bytes;
}

export const draftWriters = {
	mailBegin: beginDraft,
	mailRecipient: forDraft<"mailRecipient">((command, session, draft) => {
		const name = receiverName(command.name);
		const bytes = packet("Mail_Receiver_Check", `${NAME_BYTES}s`, [name]);
		// The name goes into the job so that `receiverChecked` can tell its answer from one to an
		// earlier question.
		begin(session, { kind: "recipient", draftId: draft.id, name });
		return bytes;
	}),
	mailAdd: forDraft<"mailAdd">(attach),
	mailRemove: forDraft<"mailRemove">(detach),
	mailSend: forDraft<"mailSend">(send),
};

/** The player thinks better of a letter, at any time. */
export function cancelDraft({ draftId }: ClientCommand<"mailCancel">, session: MapSession): Uint8Array | null {
	const { mail } = session;
	// Only the id is compared, so neither the phase nor an old token stands in the way of
	// cancelling.
	if (!mail.draft || mail.draft.id !== draftId) return null;
	const bytes = packet("Mail_cancelwrite");
	mail.draft = null;
	mail.nativeWriting = false;
	// The job is marked, not removed, because its answer may still come. `answerFor` then merely
	// settles it, and `windowOpened` closes a window that opens too late.
	if (mail.pending) mail.pending.retired = true;
	mailEvent(session, "cancel");
	return bytes;
}
