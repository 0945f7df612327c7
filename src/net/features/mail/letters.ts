// Letters that have come: their lists, their words and what they bring. Anybody can write one, so none of them, however
// odd, may end the link: what can't be read is refused with a word, and nothing of the mailbox changes.

import { craftedItem } from "../../../data/crafted-items";
import { messageOf } from "../../../shell/error-text";
import { packet } from "../../client-packet";
import type { ClientCommand, ClientCommands } from "../../commands";
import type { MapSession } from "../../map-session";
import { type PacketReader, reading } from "../../protocol";
import { type Fields, HV_TCP_DATA, type Layout } from "../../tables";
import { cardsAt, linesFrom, number, numberAt, optionsAt, textBetween, u16, u32 } from "../../wire";
import {
	answered,
	begin,
	erase,
	type Letter,
	type LetterHead,
	type LetterItem,
	type Mailbox,
	type MailJobKind,
	mailEvent,
	nextToken,
	trimMail,
} from "./state";

export interface MailCommand {
	ownerCharId: number;
}

interface ForLetter extends MailCommand {
	id: number;
	tab: number;
	/**
	 * Token of the opened letter, renewed when it is read again or something is claimed from it.
	 */
	detailToken: number;
}

declare module "../../commands" {
	interface ClientCommands {
		/** Without a cursor the first page, and with `refresh` one that the server has read anew. */
		mailList: MailCommand & { tab: number; cursor?: number; refresh?: boolean };
		/**
		 * Token of the row in the list; a newer listing of the same letter makes it outdated.
		 */
		mailRead: MailCommand & { id: number; tab: number; rowToken: number };
		mailClaimZeny: ForLetter;
		mailClaimItems: ForLetter;
		mailDelete: ForLetter;
		mailReturn: ForLetter;
	}
}

/**
 * Highest signed 32-bit number; ids above it, and 0, are not taken for letters.
 */
const LAST_LETTER = 2147483647;
const TABS = [0, 1, 2];
/**
 * Rows start here, after the tab at byte 4, the number of rows at 5 and the end flag at 6.
 */
const LIST_HEAD = 7;
/**
 * Fixed part of a row; the title follows it, with its length in the last two of these bytes.
 */
const ROW_HEAD = 44;
const [FIRST_PAGE, NEXT_PAGE, REFRESH] = [0x9e8, 0x9ee, 0x9ef];
const [ZENY, ITEMS] = [0x9f1, 0x9f3];
/** What a letter brings, by the bits of its row. */
const [MONEY, THINGS] = [2, 4];

/**
 * Whole seconds since the Unix epoch, by the local clock.
 */
const now = (): number => Math.floor(Date.now() / 1000);
const isLetter = (id: number): boolean => id > 0 && id <= LAST_LETTER;

/** What a letter brings, or is to bring. */
export const letterItemAt = (b: Uint8Array, fields: Fields, from = 0): LetterItem => ({
	itemId: numberAt(b, fields.ITID ?? fields.itemId, from),
	amount: numberAt(b, fields.count, from),
	identified: numberAt(b, fields.IsIdentified, from) !== 0,
	damaged: numberAt(b, fields.IsDamaged, from) !== 0,
	refine: numberAt(b, fields.refiningLevel, from),
	cards: cardsAt(b, fields.slot, from),
	options: optionsAt(b, fields.option_data ?? fields.optionData, from),
	typeId: numberAt(b, fields.type, from),
	location: numberAt(b, fields.location, from),
	bindOnEquip: fields.bindOnEquip ? numberAt(b, fields.bindOnEquip, from) : null,
	viewId: fields.viewSprite ? numberAt(b, fields.viewSprite, from) : null,
});

/** The list or letter that was asked for can't be shown; asking again is up to the player. */
const orRefused =
	(kind: "list" | "read", read: (session: MapSession, b: Uint8Array) => void): PacketReader =>
	(session, b) => {
		// `list` and `letterOf` check the whole packet before the mailbox is written to, so a
		// throw caused by its form leaves the mailbox as it was.
		try {
			read(session, b);
		} catch (error) {
			// The waiting job is taken off on failure too, or the refused request would go on
			// waiting for its answer.
			answered(session.mail, kind);
			session.emit({ type: "message", message: messageOf(error) });
		}
		mailEvent(session, kind);
		return undefined;
	};

function rowsOf(b: Uint8Array, tab: number, { fields }: Layout): LetterHead[] {
	const rows: LetterHead[] = [];
	let at = LIST_HEAD;
	for (let left = b[5]!; left > 0; left--) {
		// The fixed part must be there before the title's length can be read from it, and the
		// row's end is checked before the title is read. A first row with a 10-byte title runs
		// from 7 to 61.
		if (at + ROW_HEAD > b.length) throw new Error("Senarai surat terpotong.");
		const end = at + ROW_HEAD + u16(b, at + 42);
		if (end > b.length) throw new Error("Rekod surat tidak sah.");
		const id = numberAt(b, fields.MailID, at);
		// The server sends spans, not moments; they become `receivedAt` and `expiresAt` by the
		// local clock.
		const [ageSeconds, expiresInSeconds] = [u32(b, at + 34), u32(b, at + 38)];
		// A row with an impossible id, or with one already on the page, is left out. The reading
		// still moves past it, so the rows behind it stay aligned.
		if (isLetter(id) && !rows.some((row) => row.id === id))
			rows.push({
				id,
				tab,
				read: b[at + 8] !== 0,
				flags: b[at + 9]! & (MONEY | THINGS),
				sender: textBetween(b, at + 10, at + 34),
				title: textBetween(b, at + ROW_HEAD, end),
				ageSeconds,
				expiresInSeconds,
				receivedAt: now() - ageSeconds,
				expiresAt: now() + expiresInSeconds,
				token: 0,
			});
		at = end;
	}
	const promisesMore = b[6] === 0;
	// The rows must fill the packet exactly. A page that promises more must also have a row, since
	// the last id is the cursor for the next page.
	if (at !== b.length || (promisesMore && !b[5])) throw new Error("Baki senarai surat tidak sah.");
	return rows;
}

function list({ mail }: MapSession, b: Uint8Array, row: Layout): void {
	const tab = b[4]!;
	// Reading past the end gives undefined without throwing, so testing the length after taking
	// the tab is early enough.
	if (b.length < LIST_HEAD || !TABS.includes(tab) || b[5]! > HV_TCP_DATA.limits.mailPage || b[6]! > 1)
		throw new Error("Senarai surat tidak sah.");
	const rows = rowsOf(b, tab, row);
	const { pending } = mail;
	// -1 stands for a list that nobody is waiting for in this tab.
	const asked = pending?.kind === "list" && pending.tab === tab ? pending.cursor! : -1;
	// A further page holds only ids below its cursor. With 500 asked for, rows 499 and 480 are
	// stored under 500. A row 700 shows that this isn't that page; it is then taken as a first
	// page and the job keeps waiting.
	const follows = asked === 0 || (asked > 0 && rows.every(({ id }) => id < asked));
	const cursor = follows ? asked : 0;
	if (follows) mail.pending = null;
	// A new first page throws out the tab's later pages, which were reached from the old one.
	if (!cursor) mail.pages[tab] = {};
	for (const row of rows) {
		// The token is new with each listing, so a click on an older listing of the letter is
		// recognised in `open`.
		row.token = nextToken(mail);
		mail.headers[row.id] = row;
	}
	// An empty page counts as the last one, whatever the flag says.
	const end = b[6] !== 0 || !rows.length;
	mail.pages[tab]![cursor] = { tab, cursor, end, rows, token: nextToken(mail) };
	trimMail(mail);
}

function letterOf(b: Uint8Array, head: Layout, row: Layout): Letter {
	if (b.length < head.size) throw new Error("Surat terpotong.");
	const { fields } = head;
	const bodyEnd = head.size + numberAt(b, fields.TextcontentsLength);
	const id = numberAt(b, fields.MailID);
	const tab = numberAt(b, fields.opentype);
	// Head, body and items must add up to exactly the packet's length: a 30-byte body and two
	// items need `head.size + 30 + 2 * row.size`. The loop below relies on this to stop at the
	// end.
	const whole = bodyEnd + numberAt(b, fields.ItemCnt) * row.size === b.length;
	if (!whole || !isLetter(id) || !TABS.includes(tab)) throw new Error("Kandungan surat tidak sah.");
	const items: LetterItem[] = [];
	for (let at = bodyEnd; at < b.length; at += row.size) items.push(letterItemAt(b, row.fields, at));
	return { id, tab, body: linesFrom(b, head.size, bodyEnd), zeny: numberAt(b, fields.zeny), items, token: 0 };
}

/** Wherever the lists tell of the letter. */
function markRead({ headers, pages }: Mailbox, id: number): void {
	// The same letter can sit in several stored pages as separate objects, so each one has to be
	// marked, not just the header.
	const rows = Object.values(pages).flatMap((byCursor) => Object.values(byCursor).flatMap((page) => page.rows));
	for (const row of [headers[id], ...rows]) if (row?.id === id) row.read = true;
}

function read(session: MapSession, letter: Letter): void {
	const { mail } = session;
	mail.details[letter.id] = { ...letter, token: nextToken(mail) };
	markRead(mail, letter.id);
	// The letter is stored in any case; the job is answered only if it asked for this id and tab.
	answered(mail, "read", { id: letter.id, tab: letter.tab });
	trimMail(mail);
	mailCreators(session);
}

/** Writes in who made what a letter brings, and asks for the names that are missing. True when one has come. */
export function mailCreators(session: MapSession): boolean {
	const { mail, creatorNames, creatorRequested, creatorQueue } = session;
	let named = false;
	// Opened letters and the draft's attachments share this pass, so a name that arrives is filled
	// in for both.
	const items = [...Object.values(mail.details).flatMap((letter) => letter.items), ...(mail.draft?.items ?? [])];
	for (const item of items) {
		const maker = craftedItem(item)?.creatorId;
		if (!maker) continue;
		// The player's own name needs no request. A name that is still unknown is queued once,
		// unless it has already been requested.
		const name = maker === session.charId ? session.name : creatorNames.get(maker);
		// A name that is already written in doesn't count, so the result is true only when
		// something has changed.
		if (name && item.creatorName !== name) {
			item.creatorName = name;
			named = true;
		} else if (!name && !creatorRequested.has(maker) && !creatorQueue.includes(maker)) creatorQueue.push(maker);
	}
	session.requestCreatorName();
	return named;
}

const claimed =
	(kind: "claimZeny" | "claimItems") =>
	({ fields }: Layout): PacketReader =>
	(session, b) => {
		const { mail } = session;
		const id = numberAt(b, fields.MailID);
		// An answer that fits no waiting job by kind, id and tab is dropped without a result.
		if (!answered(mail, kind, { id, tab: numberAt(b, fields.opentype) })) return undefined;
		const success = numberAt(b, fields.result) === 0;
		const letter = mail.details[id];
		if (success && letter) {
			// With the zeny at 0 or the items gone, the writers find nothing to claim and send no
			// second request.
			if (kind === "claimZeny") letter.zeny = 0;
			else letter.items = [];
			// The letter looks different now, so commands that were based on its earlier state no
			// longer match.
			letter.token = nextToken(mail);
		}
		mail.result = { kind, success, id };
		return mailEvent(session, kind);
	};

export const letterReaders = {
	hvdexicon: (session: MapSession, b: Uint8Array): undefined => {
		session.mail.unread = b[2] !== 0;
		mailEvent(session, "unread");
	},
	"0xa32": ({ charId: ownerCharId }: MapSession) => ({ type: "mailOpenRequested", ownerCharId }) as const,
	hvdexmailList: reading(["maillistinfo"], (row) => orRefused("list", (session, b) => list(session, b, row))),
	ZC_ACK_READ_HVDEX: reading(["PACKET_ZC_ACK_READ_HVDEX", "PACKET_ZC_ACK_READ_HVDEX_SUB"], (head, row) =>
		orRefused("read", (session, b) => read(session, letterOf(b, head, row))),
	),
	hvdexgetzeny: reading(["PACKET_ZC_ACK_ITEM_FROM_MAIL"], claimed("claimZeny")),
	hvdexgetitem: reading(["PACKET_ZC_ACK_ITEM_FROM_MAIL"], claimed("claimItems")),
	hvdexdelete: reading(["PACKET_ZC_ACK_DELETE_MAIL"], ({ fields }) => (session, b) => {
		const id = numberAt(b, fields.MailID);
		// The letter goes even if no job asked for it, because the packet itself says that it is
		// deleted.
		erase(session.mail, id);
		answered(session.mail, "delete", { id });
		session.mail.result = { kind: "delete", success: true, id };
		return mailEvent(session, "delete");
	}),
	"0x274": (session: MapSession, b: Uint8Array): undefined => {
		const id = u32(b, 2);
		// Unlike a deletion, a return counts only when it was asked for, and the letter is erased
		// only when the result is 0.
		if (!answered(session.mail, "return", { id })) return;
		const success = u16(b, 6) === 0;
		if (success) erase(session.mail, id);
		session.mail.result = { kind: "return", success, id };
		mailEvent(session, "return");
	},
};

function ask({ tab, cursor = 0, refresh }: ClientCommand<"mailList">, session: MapSession): Uint8Array {
	number(tab, 0, 2);
	number(cursor, 0, LAST_LETTER);
	const pages = Object.values(session.mail.pages[tab]!);
	// A cursor must be the last id of a stored page that isn't the end. After a refresh has
	// replaced the pages, an old cursor is refused here.
	if (cursor && !pages.some(({ end, rows }) => !end && rows.at(-1)?.id === cursor))
		throw new Error("Halaman surat berubah. Refresh senarai.");
	// With a cursor, `refresh` has no effect: only a first page can be read anew.
	const variant = cursor ? NEXT_PAGE : refresh ? REFRESH : FIRST_PAGE;
	const bytes = packet("Mail_refreshinbox", "BII", [tab, cursor, 0], [], variant);
	begin(session, { kind: "list", tab, cursor });
	return bytes;
}

/** One letter, as its list last told of it. */
function headOf({ mail }: MapSession, id: number, tab: number): LetterHead | undefined {
	// Letters can't be read, claimed from, deleted or returned while one is being written.
	if (mail.draft || mail.nativeWriting) throw new Error("Tutup draf surat dahulu.");
	const head = mail.headers[number(id, 1, LAST_LETTER)];
	return head?.tab === tab ? head : undefined;
}

function open({ id, tab, rowToken }: ClientCommand<"mailRead">, session: MapSession): Uint8Array | null {
	const head = headOf(session, id, tab);
	const pages = Object.values(session.mail.pages[tab] ?? {});
	// The row must still stand in a stored page as well as in the headers, with the same token in
	// both; otherwise the request is dropped.
	const shown = pages.some(({ rows }) => rows.some((row) => row.id === id && row.token === rowToken));
	if (head?.token !== rowToken || !shown) return null;
	const bytes = packet("Mail_read", "BII", [tab, id, 0]);
	begin(session, { kind: "read", id, tab });
	return bytes;
}

type Deed = "mailClaimZeny" | "mailClaimItems" | "mailDelete" | "mailReturn";

/** Something done to a letter that the player has open, and that is still as they see it. */
const deed =
	<Kind extends Deed>(kind: MailJobKind, write: (letter: Letter) => Uint8Array | null) =>
	({ id, tab, detailToken }: ClientCommands[Kind], session: MapSession): Uint8Array | null => {
		// `headOf` comes first, so an open draft raises its error before the letter is looked up,
		// and a letter without a header in this tab is passed over.
		const letter = headOf(session, id, tab) && session.mail.details[id];
		if (letter?.tab !== tab || letter.token !== detailToken) return null;
		const bytes = write(letter);
		// If the writer finds nothing to do it gives null, and no job may begin, since no answer
		// would come to end it.
		if (bytes) begin(session, { kind, id, tab });
		return bytes;
	};

export const letterWriters = {
	mailList: ask,
	mailRead: open,
	mailClaimZeny: deed<"mailClaimZeny">("claimZeny", ({ id, tab, zeny }) =>
		zeny ? packet("Mail_getattach", "IIB", [id, 0, tab], [], ZENY) : null,
	),
	mailClaimItems: deed<"mailClaimItems">("claimItems", ({ id, tab, items }) =>
		items.length ? packet("Mail_getattach", "IIB", [id, 0, tab], [], ITEMS) : null,
	),
	mailDelete: deed<"mailDelete">("delete", ({ id, tab, zeny, items }) => {
		// Deleting is refused while the letter still holds zeny or items; `mailReturn` has no such
		// condition.
		if (zeny || items.length) throw new Error("Ambil semua lampiran dahulu.");
		return packet("Mail_delete", "BII", [tab, id, 0]);
	}),
	mailReturn: deed<"mailReturn">("return", ({ id }) => packet("Mail_return", "I24s", [id, ""])),
};
