/*
 * Drives a session on trial through whole mail conversations: commands go in as the player, server
 * packets are built by hand, and the mailbox state, the emitted reasons and the written packets
 * are compared. Two fixtures stack up: one gives a ready character with money and a filled bag,
 * the other starts from it and brings a draft to the point where its receiver is confirmed. Tokens
 * tie the steps together, since a command must carry the token of the row, letter or draft as it
 * stands now. Time is faked, so waits of ten seconds and more pass at once.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { readClientPacket, rowBytes, serverPacket, type Values } from "../../../../practice/packets";
import { mailFee } from "../../../data/mail-rules";
import type { NewCommand } from "../../commands";
import { sessionOnTrial } from "../../session.fixture";
import { itemSignature } from "../goods";
import { manifest } from "./draft";
import type { MailReason } from "./state";

const AYU = 150000;
const SWORD = { refiningLevel: 7, slot: [4001, 0, 0, 0], option_data: [{ id: 3, value: -2, param: 1 }] };

// The wall clock stands at 1,800,000,000 seconds, so times reckoned from a letter's age can be
// compared exactly. The faked timers also hold back the timeout that each job sets, until a test
// advances them.
beforeEach(() => {
	vi.useFakeTimers({ now: 1_800_000_000_000 });
});
afterEach(() => {
	vi.useRealTimers();
});

const joined = (rows: Uint8Array[]) => Uint8Array.from(rows.flatMap((row) => [...row]));
/**
 * The closing zero byte counts in every length taken from this: "Hai" is 4 bytes long.
 */
const words = (text: string) => new TextEncoder().encode(`${text}\0`);

/**
 * `more` is spread after the reckoned length, so a test can make the row lie about its title, as
 * with a `titleLength` of 400.
 */
const row = (MailID: number, title = `Surat ${MailID}`, more: Values = {}) =>
	joined([
		rowBytes("maillistinfo", { MailID, titleLength: words(title).length, sender: "Budi", ...more }),
		words(title),
	]);

/**
 * `count` follows the rows unless `more` overrides it. Leaving out `end` means that another page
 * follows.
 */
const page = (rows: Uint8Array[], more: Values = {}) =>
	serverPacket("hvdexmailList", { count: rows.length, rows: joined(rows), ...more });

/**
 * The body comes first and the item records directly after it, so `TextcontentsLength` tells where
 * the items begin. `more` comes last and can falsify either length or count.
 */
const letter = (MailID: number, body: string, items: Values[] = [], more: Values = {}) =>
	serverPacket("ZC_ACK_READ_HVDEX", {
		MailID,
		TextcontentsLength: words(body).length,
		ItemCnt: items.length,
		contents: joined([words(body), ...items.map((item) => rowBytes("PACKET_ZC_ACK_READ_HVDEX_SUB", item))]),
		...more,
	});

type Mail = Extract<NewCommand, { type: `mail${string}` }>;
/**
 * The `infer` gives the union a type parameter, so the condition is applied to one command at a
 * time. A plain `Omit` over the union would keep only the fields that all the commands share.
 */
type Wish = Mail extends infer One ? (One extends Mail ? Omit<One, "ownerCharId"> : never) : never;

/**
 * The bag holds ten potions at index 2, six other stacks of ten at 10 to 15, a refined piece of
 * gear at 3 and the same kind at 4, which is being worn. The inventory can only be heard once the
 * session has said it is ready.
 */
function mailbox() {
	const trial = sessionOnTrial({ zeny: 20_000 });
	trial.say({ type: "ready" });
	const potions = { index: 2, ITID: 501, count: 10, Flag: 1 };
	const others = Array.from({ length: 6 }, (_, at) => ({ ...potions, index: 10 + at, ITID: 600 + at }));
	trial.hear(serverPacket("inventorylistnormalType", { items: [potions, ...others] }));
	const gear = { index: 3, ITID: 1101, type: 5, location: 2, Flag: 1, RefiningLevel: 7, slot: [4001, 0, 0, 0] };
	const worn = { ...gear, index: 4, WearState: 2 };
	trial.hear(serverPacket("inventorylistequipType", { items: [{ ...gear, option_data: SWORD.option_data }, worn] }));
	// Empties the list in place, because `trial` and the helpers below share the same array. What
	// the setup emitted would otherwise show up among the first reasons of a test.
	trial.events.length = 0;
	const { session, say, events, written } = trial;
	const told = () => events.flatMap((event) => (event.type === "mailState" ? event.reason : []));
	// Gives back the bytes to be sent, or null for a command that is quietly dropped. Refusals the
	// player should read are thrown instead.
	const ask = (wish: Wish) => say({ ...wish, ownerCharId: AYU } as Mail);
	return {
		...trial,
		now: () => session.mail,
		ask,
		/** The packet's name and fields. */
		sent: (wish: Wish) => readClientPacket(Uint8Array.from(ask(wish) ?? [])),
		/** What the last packet or command made the mailbox tell, which then is forgotten. */
		told: (): MailReason[] => {
			const reasons = told();
			events.length = 0;
			return reasons;
		},
		// The id stands low byte first, so 03 0a is 0x0a03, the packet that cancels writing. The
		// count runs over the whole session and isn't reset by `told`.
		windowsClosed: () => written.filter(([low, high]) => low === 0x03 && high === 0x0a).length,
	};
}

/**
 * Each question is answered before the next is asked, since a second one would be refused while
 * the first is pending. Afterwards the draft is in "editing", with the receiver known as character
 * 77.
 */
function writer(receiver = "Budi") {
	const trial = mailbox();
	const { session, ask, hear } = trial;
	// Read afresh for every command, as the token changes with each change of the draft. Without a
	// draft both numbers are 0.
	const draft = () => {
		const { id = 0, token = 0 } = session.mail.draft ?? {};
		return { draftId: id, draftToken: token };
	};
	// Only builds the command. The signature is taken from the item as it lies in the bag at this
	// moment.
	const add = (index: number, amount: number) => {
		const item = session.inventory.get(index)!;
		const { itemId } = item;
		return { type: "mailAdd", ...draft(), index, itemId, itemSignature: itemSignature(item), amount } as const;
	};
	// Freezes the token and the manifest at the time of the call, so a letter kept in a variable
	// goes stale once an attachment changes. `more` wins over every other field.
	const letterNow = (more: object = {}) => ({
		...({ type: "mailSend", receiver, title: "Hai", body: "Apa\nkhabar?", zeny: 0 } as const),
		...draft(),
		manifest: session.mail.draft ? manifest(session.mail.draft) : [],
		...more,
	});
	ask({ type: "mailBegin" });
	hear(serverPacket("hvdexopenwrite", { result: 1 }));
	ask({ type: "mailRecipient", ...draft(), name: receiver });
	hear(serverPacket("ZC_CHECKNAME", { CharId: 77, Name: receiver, BaseLevel: 12 }));
	return {
		...trial,
		draft,
		add,
		letterNow,
		// Plays both sides: asks for the attachment, then answers as the server would. The answer
		// agrees with the request unless `answer` overrides part of it.
		attach: (index: number, amount: number, answer: Values = {}) => {
			ask(add(index, amount));
			const { itemId } = session.inventory.get(index)!;
			const given = { index, itemId, count: amount, IsIdentified: 1, weight: 70, ...answer };
			return hear(serverPacket("ZC_ACK_ADD_ITEM_HVDEX", given));
		},
	};
}

it("shows a tab page by page", () => {
	const { sent, ask, hear, now } = mailbox();
	expect(sent({ type: "mailList", tab: 0 })).toMatchObject({ id: 0x9e8, values: { tab: 0, cursor: 0 } });
	// Even another tab has to wait, because there is one pending job for the whole mailbox.
	expect(() => ask({ type: "mailList", tab: 1 })).toThrow("Tunggu pengesahan surat sebelumnya.");
	// The line break in the title becomes a space, while the markup stays as plain text. Flags of
	// 9 are 8 + 1 and hold neither 2 for money nor 4 for things, so 0 is left.
	const [event] = hear(page([row(90, "Hai\n<b>", { age: 60, expiresIn: 3600, flags: 9 }), row(80)]));
	expect(event).toMatchObject({ type: "mailState", reason: "list", ownerCharId: AYU, state: { pending: null } });
	expect(now().headers[90]).toMatchObject({ sender: "Budi", title: "Hai <b>", flags: 0, read: false });
	expect(now().headers[90]).toMatchObject({ receivedAt: 1_799_999_940, expiresAt: 1_800_003_600 });

	// The cursor must be the last letter of a page already shown. That page ended with 80, so 90
	// is refused.
	expect(() => ask({ type: "mailList", tab: 0, cursor: 90 })).toThrow("Halaman surat berubah. Refresh senarai.");
	expect(sent({ type: "mailList", tab: 0, cursor: 80 })).toMatchObject({ id: 0x9ee, values: { cursor: 80 } });
	hear(page([row(70)], { end: 1 }));
	expect(now().pages[0]).toMatchObject({
		0: { rows: [{ id: 90 }, { id: 80 }] },
		80: { end: true, rows: [{ id: 70 }] },
	});
	// A refresh starts the tab over: the page stored under cursor 80 is dropped, as it no longer
	// need join on to the new first page.
	expect(sent({ type: "mailList", tab: 0, refresh: true }).id).toBe(0x9ef);
	hear(page([row(95)]));
	expect(Object.keys(now().pages[0]!)).toEqual(["0"]);
});

it("opens a letter, takes what it brings and deletes it only then", () => {
	const { ask, sent, hear, now, told } = mailbox();
	hear(page([row(90), row(80)]));
	const rowToken = now().headers[90]!.token;
	// A stale token yields null and leaves nothing pending, so the right request can follow at
	// once.
	expect(ask({ type: "mailRead", id: 90, tab: 0, rowToken: rowToken + 1 })).toBeNull();
	expect(sent({ type: "mailRead", id: 90, tab: 0, rowToken })).toMatchObject({ values: { tab: 0, id: 90 } });
	// The 77 among the slots is the maker's character id. The name isn't in the letter and is
	// filled in when `characterName` tells it.
	const forged = { ITID: 1101, count: 1, ...SWORD, slot: [255, 0, 77, 0] };
	hear(letter(90, "Apa\r\nkhabar?\u0007", [{ ITID: 501, count: 3 }, forged], { zeny: 500 }));
	expect(now().details[90]).toMatchObject({ body: "Apa\nkhabar? ", zeny: 500, items: [{ amount: 3 }, { refine: 7 }] });
	expect(now().pages[0]![0]!.rows.map(({ read }) => read)).toEqual([true, false]);
	told();
	hear(serverPacket("characterName", { gid: 77, name: "Citra" }));
	expect(told()).toEqual(["creator"]);
	expect(now().details[90]!.items[1]!.creatorName).toBe("Citra");

	const open = () => ({ id: 90, tab: 0, detailToken: now().details[90]!.token });
	expect(() => ask({ type: "mailDelete", ...open() })).toThrow("Ambil semua lampiran dahulu.");
	expect(sent({ type: "mailClaimZeny", ...open() })).toMatchObject({ id: 0x9f1, values: { id: 90, tab: 0 } });
	// Keeps the token from before the money is taken. Taking it changes the letter, so the same
	// command is dropped further down.
	const before = open();
	// An answer ends only a job of its own kind. This one is about items, so the claim for money
	// stays pending.
	hear(serverPacket("hvdexgetitem", { MailID: 90 }));
	expect(now().pending).toMatchObject({ kind: "claimZeny" });
	hear(serverPacket("hvdexgetzeny", { MailID: 90 }));
	expect(now()).toMatchObject({ details: { 90: { zeny: 0 } }, result: { kind: "claimZeny", success: true, id: 90 } });
	expect(ask({ type: "mailClaimItems", ...before })).toBeNull();
	expect(sent({ type: "mailClaimItems", ...open() }).id).toBe(0x9f3);
	// Result 1 is a failure: both items remain and may be claimed again. Only after the second,
	// successful answer is the letter empty enough to be deleted.
	hear(serverPacket("hvdexgetitem", { MailID: 90, result: 1 }));
	expect(now().details[90]!.items).toHaveLength(2);
	ask({ type: "mailClaimItems", ...open() });
	hear(serverPacket("hvdexgetitem", { MailID: 90 }));
	expect(sent({ type: "mailDelete", ...open() })).toMatchObject({ name: "Mail_delete" });
	hear(serverPacket("hvdexdelete", { MailID: 90 }));
	expect([now().details[90], now().headers[90], now().pages[0]![0]!.rows.length]).toEqual([undefined, undefined, 1]);
});

// Each packet contradicts itself in one way and has to be refused whole. Letter 80, listed
// beforehand, must still be there afterwards, so nothing may be stored before the packet has been
// checked to its end.
it.each([
	["a list cut off within a row", page([row(90).slice(0, 20)]), "Senarai surat terpotong."],
	["a title longer than its packet", page([row(90, "Hai", { titleLength: 400 })]), "Rekod surat tidak sah."],
	["more than its rows", page([row(90), row(80)], { count: 1 }), "Baki senarai surat tidak sah."],
	["nothing, and more to come", page([]), "Baki senarai surat tidak sah."],
	["a tab that there isn't", page([], { tab: 3 }), "Senarai surat tidak sah."],
	["fewer things than it says", letter(80, "Hai", [], { ItemCnt: 1 }), "Kandungan surat tidak sah."],
	["a body longer than its packet", letter(80, "Hai", [], { TextcontentsLength: 999 }), "Kandungan surat tidak sah."],
])("survives %s", (_name, packet, message) => {
	const { hear, ask, now } = mailbox();
	hear(page([row(80)]));
	ask({ type: "mailList", tab: 0 });
	expect(hear(packet)[0]).toMatchObject({ type: "message", message });
	expect(now()).toMatchObject({ headers: { 80: {} }, details: {}, pages: { 0: { 0: { rows: [{ id: 80 }] } } } });
});

it("keeps the other letters when one is odd", () => {
	const { hear, now } = mailbox();
	const endless = "x".repeat(300);
	// Unlike a broken packet, an odd row costs only itself. Id 0, an id beyond 32 bits and the
	// second row for 80 are left out, while a very long title, an empty one and a `read` of 7 are
	// accepted.
	hear(page([row(0), row(2 ** 40), row(80), row(80, "again"), row(70, endless), row(60, "", { read: 7 })]));
	expect(now().pages[0]![0]!.rows.map(({ id, title }) => [id, title])).toEqual([
		[80, "Surat 80"],
		[70, endless],
		[60, ""],
	]);
});

it("writes a letter step by step", () => {
	const { sent, ask, hear, attach, add, draft, letterNow, now, windowsClosed, told } = writer();
	expect(now().draft).toMatchObject({ phase: "editing", recipient: { id: 77, name: "Budi", level: 12 } });
	// Two portions of one stack join into a single attachment: 6 + 4 = 10.
	attach(2, 6);
	attach(2, 4);
	const { option_data: optionData, refiningLevel, slot } = SWORD;
	attach(3, 1, { optionData, refiningLevel, slot });
	expect(now().draft?.items).toMatchObject([
		{ index: 2, amount: 10 },
		{ index: 3, refine: 7 },
	]);
	// All ten potions are already attached, so not even one more is left, and the gear at index 4
	// is being worn.
	for (const wrong of [add(2, 1), add(4, 1)]) expect(() => ask(wrong)).toThrow("Item dalam beg berubah. Pilih semula.");
	// Made while ten potions were attached. Taking 7 away leaves 3, so its token and its manifest
	// are both out of date: the old token gets the letter dropped, and the old manifest under a
	// new token gets it refused aloud.
	const reviewed = letterNow();
	expect(sent({ type: "mailRemove", ...draft(), index: 2, amount: 7 })).toMatchObject({
		values: { index: 2, amount: 7 },
	});
	hear(serverPacket("hvdexremoveitem", { result: 1, index: 2, cnt: 7, weight: 30 }));
	expect(now().draft).toMatchObject({ weight: 30, items: [{ amount: 3 }, {}] });
	expect(ask(reviewed)).toBeNull();
	expect(() => ask(letterNow({ manifest: reviewed.manifest }))).toThrow("Lampiran berubah. Semak surat semula.");

	// "Hai" with its zero byte makes 4, and "Apa", a line break and "khabar?" make 11, so 12 with
	// theirs.
	const { values } = sent(letterNow({ zeny: 100 }));
	expect(values).toMatchObject({ receiver: "Budi", sender: "Ayu", zeny: 100, titleLength: 4, bodyLength: 12 });
	expect(new TextDecoder().decode(values.contents)).toBe("Hai\0Apa\nkhabar?\0");
	expect(() => ask(letterNow())).toThrow("Tunggu pengesahan surat sebelumnya.");
	told();
	hear(serverPacket("hvdexwriteresult"));
	expect(now()).toMatchObject({ draft: null, nativeWriting: false, result: { kind: "send", success: true } });
	expect([told(), windowsClosed()]).toEqual([["send"], 1]);
});

// Text limits count bytes: twenty "é" are 40 in UTF-8, one too many. For 19,609 zeny the fee of 2
// percent, rounded down, is 392, which makes 20,001 of the 20,000 there are.
it.each([
	["no title", { title: " " }, "Teks surat tidak sah."],
	["a title of two lines", { title: "a\nb" }, "Teks surat tidak sah."],
	["a title of 40 bytes", { title: "é".repeat(20) }, "Tajuk surat terlalu panjang."],
	["a body of 500 bytes", { body: "x".repeat(500) }, "Isi surat terlalu panjang."],
	["another receiver", { receiver: "Citra" }, "Semak nama penerima dahulu."],
	["more money than there is", { zeny: 19_609 }, "Zeny tidak cukup termasuk caj pos."],
])("sends no letter with %s", (_name, wrong, refusal) => {
	const { ask, letterNow, now } = writer();
	expect(() => ask(letterNow(wrong))).toThrow(refusal);
	expect(now()).toMatchObject({ pending: null, draft: { phase: "editing" } });
	// The largest letter that still passes: 39 and 499 bytes, and 19,608 + 392 = 20,000 zeny. It
	// also shows that the refusal before it left the draft usable.
	expect(ask(letterNow({ title: "x".repeat(39), body: "x".repeat(499), zeny: 19_608 }))).not.toBeNull();
});

it("closes a draft in which something else lies than was asked for", () => {
	// The server says yes, but to one potion instead of five, to another place in the bag, or to a
	// refined thing. What the draft holds is then uncertain, so it is given up.
	for (const answer of [{ count: 1 }, { index: 10 }, { refiningLevel: 1 }]) {
		const { attach, now, windowsClosed } = writer();
		attach(2, 5, answer);
		expect(now()).toMatchObject({ draft: null, pending: null, result: { kind: "add", success: false, changed: true } });
		expect(windowsClosed()).toBe(1);
	}
	const { attach, now } = writer();
	// A plain refusal leaves no doubt about what is attached, so the draft stays open.
	attach(2, 5, { result: 1 });
	expect(now()).toMatchObject({ draft: { items: [] }, result: { success: false, result: 1 } });
});

it("ends by itself whatever nobody answers, but never takes a letter for failed", () => {
	const { ask, now, told } = mailbox();
	ask({ type: "mailList", tab: 0 });
	// At 9,999 ms the job isn't due yet and `mailTimeout` changes nothing. The further 1,001 ms
	// reach 11,000, where the job's own timer ends it without being asked.
	vi.advanceTimersByTime(9999);
	expect(ask({ type: "mailTimeout" })).toBeNull();
	expect(now().pending).toMatchObject({ kind: "list" });
	vi.advanceTimersByTime(1001);
	expect([now().pending, told()]).toEqual([null, ["pending", "timeout"]]);

	const late = writer();
	late.ask(late.letterNow());
	// However long it takes, a sent letter is only marked uncertain. It goes on blocking other
	// jobs, since sending again might send it twice.
	vi.advanceTimersByTime(600_000);
	late.ask({ type: "mailTimeout" });
	expect(late.now().pending).toMatchObject({ kind: "send", uncertain: true });
	expect(() => late.ask({ type: "mailList", tab: 0 })).toThrow("Tunggu pengesahan surat sebelumnya.");
	// The change of map retires the job but keeps it pending, so the late answer still finds it
	// and can report the failure.
	late.hear(serverPacket("warp", { map: "geffen.gat" }));
	late.say({ type: "ready" });
	late.hear(serverPacket("hvdexwriteresult", { result: 2 }));
	expect(late.now()).toMatchObject({ pending: null, result: { success: false, result: 2, retired: true } });
});

// Cancelling doesn't wait its turn, so it works while the send is pending. A job that is both
// uncertain and retired no longer counts as waiting, which lets the next letter begin.
it("goes on once a letter is closed whose fate nobody tells", () => {
	const { ask, letterNow, now } = writer();
	ask(letterNow());
	vi.advanceTimersByTime(11_000);
	ask({ type: "mailCancel", draftId: now().draft!.id });
	expect(ask({ type: "mailBegin" })).toBeTruthy();
});

it("closes the draft when nobody says whether a thing lies in it", () => {
	const { ask, add, now, hear, windowsClosed, told } = writer();
	ask(add(2, 5));
	told();
	vi.advanceTimersByTime(11_000);
	expect([now().draft, now().pending, windowsClosed(), told()]).toEqual([null, null, 1, ["timeout"]]);
	// The job is gone by now, so the late answer matches nothing and emits nothing.
	expect(hear(serverPacket("ZC_ACK_ADD_ITEM_HVDEX", { index: 2, itemId: 501, count: 5 }))).toEqual([]);
});

it("shuts a window that opens too late", () => {
	const { ask, hear, now, windowsClosed } = mailbox();
	ask({ type: "mailBegin", receiver: "Budi" });
	vi.advanceTimersByTime(11_000);
	expect([now().draft, windowsClosed()]).toEqual([null, 1]);
	// The draft was given up after 11 seconds, but the server has opened its window all the same.
	// It has to be closed once more, or the server would go on holding it open.
	hear(serverPacket("hvdexopenwrite", { result: 1 }));
	expect(windowsClosed()).toBe(2);
	ask({ type: "mailBegin" });
	// Here 1 means opened and 0 refused, the reverse of the other results, where 0 is success. The
	// refusal and the opening cancelled below add a single close between them.
	hear(serverPacket("hvdexopenwrite", { result: 0 }));
	expect(now()).toMatchObject({ draft: null, pending: null, result: { kind: "begin", success: false } });
	ask({ type: "mailBegin" });
	ask({ type: "mailCancel", draftId: now().draft!.id });
	hear(serverPacket("hvdexopenwrite", { result: 1 }));
	expect([now().draft, now().nativeWriting, windowsClosed()]).toEqual([null, false, 3]);
});

it("takes a late answer about one name for no other", () => {
	const { ask, hear, draft, now } = writer();
	ask({ type: "mailRecipient", ...draft(), name: "citra" });
	// The unanswered name is remembered in lower case. That is how the late "Citra" is told apart
	// from the answer to "budi", which matches "Budi" whatever its case.
	vi.advanceTimersByTime(11_000);
	ask({ type: "mailRecipient", ...draft(), name: "budi" });
	hear(serverPacket("ZC_CHECKNAME", { CharId: 78, Name: "Citra" }));
	expect(now().pending).toMatchObject({ kind: "recipient", name: "budi" });
	hear(serverPacket("ZC_CHECKNAME", { CharId: 77, Name: "Budi" }));
	expect(now().draft?.recipient).toMatchObject({ id: 77, name: "Budi" });
	ask({ type: "mailRecipient", ...draft(), name: "Dewi" });
	// A control character in the answered name is enough for the lookup to fail.
	hear(serverPacket("ZC_CHECKNAME", { CharId: 79, Name: "Dewi\u0001" }));
	expect(now().result).toMatchObject({ kind: "recipient", success: false });
});

it("gives up a letter with the map, and begins none in the middle of something", () => {
	const { say, ask, hear, add, windowsClosed, told, now } = writer();
	// The map changes while this attachment is unanswered. The draft closes with one event, and
	// the job stays retired until its answer is reported as "settled" rather than "add".
	ask(add(2, 5));
	told();
	const news = hear(serverPacket("warp", { map: "geffen.gat" })).filter(({ type }) => type === "mailState");
	expect(news).toMatchObject([{ reason: "closed", state: { draft: null } }]);
	expect(windowsClosed()).toBe(1);
	say({ type: "ready" });
	hear(serverPacket("ZC_ACK_ADD_ITEM_HVDEX", { index: 2, itemId: 501, count: 5 }));
	expect([now().pending, told()]).toEqual([null, ["settled"]]);
	say({ type: "tradeRequest", target: 5, name: "Budi" });
	expect(() => ask({ type: "mailBegin" })).toThrow("Tutup transaksi atau menu lain dahulu.");
});

it("tells of new letters, of money and of how many went today", () => {
	const { hear, now, ask } = mailbox();
	expect(hear(serverPacket("hvdexicon", { unread: 1 }))).toMatchObject([{ reason: "unread", state: { unread: true } }]);
	expect(hear(serverPacket("mailboxOpened"))).toMatchObject([{ type: "mailOpenRequested", ownerCharId: AYU }]);
	// The wallet is copied from the session whenever a mail event goes out, so the news of an
	// unread letter has already filled it in.
	expect(now().wallet).toBe(20_000);
	expect(ask({ type: "mailTimeout" })).toBeNull();
	// 2 percent of 149 is 2.98, rounded down to 2. Below, 10,000 costs 200, and the second
	// argument of 2 adds another 5,000.
	expect(mailFee(149, 0)).toEqual({ zeny: 149, fee: 2, total: 151 });
	expect(mailFee(10_000, 2).total).toBe(15_200);
});
