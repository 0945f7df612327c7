/*
 * Plays trades through a trial session: `say` issues the player's commands and gives back the
 * bytes to send or null, while `hear` delivers a server packet and gives back the events it
 * caused. Between the two, `now` looks at the session's trade as the feature keeps it. The tests
 * depend on the order of steps, because an offer counts only after the server's answer and each
 * request, invitation and beginning starts a new trade number. Fake timers stand in for the ten
 * seconds after which a reply or cancellation without an answer is given up.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { serverPacket } from "../../../practice/packets";
import { sessionOnTrial } from "../session.fixture";
import type { Trade } from "./trade";

/**
 * As four bytes, lowest first, 2000007 is 0x87, 0x84, 0x1e, 0, which is how the request below
 * carries it.
 */
const BUDI = 2000007;
const CITRA = 2000008;

beforeEach(() => {
	vi.useFakeTimers();
});
afterEach(() => {
	vi.useRealTimers();
});

/**
 * Fills the bag with thirteen rows: five pieces at index 2, single items at 10 to 20, and one worn
 * thing at 30. The eleven singles are one more than the ten kinds a trade takes.
 */
function trader() {
	const trial = sessionOnTrial();
	trial.say({ type: "ready" });
	const items = [
		{ index: 2, ITID: 501, count: 5, Flag: 1 },
		...Array.from({ length: 11 }, (_, at) => ({ index: 10 + at, ITID: 600 + at, count: 1, Flag: 1 })),
	];
	trial.hear(serverPacket("inventorylistnormalType", { items }));
	const gear = [{ index: 30, ITID: 1101, WearState: 2, location: 2, Flag: 1 }];
	trial.hear(serverPacket("inventorylistequipType", { items: gear }));
	const { session, hear } = trial;
	return {
		...trial,
		now: () => session.trade,
		invited: (by = BUDI, requesterName: string | Uint8Array = "Budi") =>
			hear(serverPacket("ZC_REQ_EXCHANGE_ITEM", { targetId: by, requesterName })),
		answer: (result: number, targetId = BUDI) => hear(serverPacket("ZC_ACK_EXCHANGE_ITEM", { result, targetId })),
		added: (index: number, result = 0) => hear(serverPacket("tradeItemAnswer", { index, result })),
		theirs: (values: object) => hear(serverPacket("ZC_ADD_EXCHANGE_ITEM", { ...values })),
	};
}

/**
 * Reaches an active trade by invitation. The invitation is trade 1 and the server's answer 3 opens
 * trade 2, so commands here leave out the number or would have to name 2.
 */
function atTheTable() {
	const trial = trader();
	trial.invited();
	trial.say({ type: "tradeReply", accept: true });
	trial.answer(3);
	return trial;
}

it("carries a trade from the question to the exchange", () => {
	const { session, say, events, hear, now, answer, added, theirs } = trader();
	expect(say({ type: "tradeRequest", target: BUDI, name: "Budi" })).toEqual([0xe4, 0, 0x87, 0x84, 0x1e, 0]);
	expect(now()).toMatchObject({ tradeId: 1, status: "requesting", partnerId: BUDI });
	answer(3);
	// Acceptance replaces the trade instead of changing its status, hence the new number. The name
	// survives because it is carried over from the request.
	expect(now()).toMatchObject({ tradeId: 2, offerVersion: 0, status: "active", name: "Budi" });
	// Trade 1 is gone by now, so a command meant for it is dropped with null rather than thrown
	// out with an error.
	expect(say({ type: "tradeLock", tradeId: 1 })).toBeNull();

	expect(say({ type: "tradeAdd", tradeId: 2, index: 2, amount: 3 })).toEqual([0xe8, 0, 2, 0, 3, 0, 0, 0]);
	// The first item is still pending, and nothing else may be offered until the server has
	// answered for it.
	expect(() => say({ type: "tradeAdd", index: 10, amount: 1 })).toThrow("Tawaran dikunci atau sedang menunggu server.");
	// An answer for index 10 doesn't match the pending index 2, so the bag stays as it is and the
	// item goes on waiting.
	expect(added(10).map(({ type }) => type)).toEqual(["tradeState"]);
	// Only now do the 3 pieces leave the bag, 5 - 3 = 2, and the bag's event comes before the
	// trade's.
	expect(added(2)).toMatchObject([
		{ type: "inventory", items: [{ index: 2, amount: 2 }, ...Array(12).fill({})] },
		{ type: "tradeState", trade: { offerVersion: 1, pending: null, ownItems: [{ index: 2, itemId: 501, amount: 3 }] } },
	]);
	// The same index again grows the existing row to 3 + 2 = 5, and taking the last pieces removes
	// the item from the bag.
	say({ type: "tradeAdd", index: 2, amount: 2 });
	added(2);
	expect(session.inventory.has(2)).toBe(false);
	expect(now()?.ownItems).toMatchObject([{ index: 2, amount: 5 }]);

	const sword = { itemId: 1101, identified: 1, refine: 4, slot: [4001, 0, 0, 0], amount: 1 };
	theirs(sword);
	// Another refine makes another identity, so it gets its own row, while the third packet adds
	// to the first row.
	theirs({ ...sword, refine: 5 });
	const shown = theirs(sword).at(-1) as { trade: Trade };
	expect(shown.trade.otherItems.map(({ refine, amount }) => [refine, amount])).toEqual([
		[4, 2],
		[5, 1],
	]);
	// The event carries a copy. Emptying it must not reach the session, which still shows two rows
	// below.
	shown.trade.otherItems.length = 0;
	// Goods without an item id are money, and the later sum replaces the earlier one: 700, not
	// 1600.
	theirs({ amount: 900 });
	theirs({ amount: 700 });
	// Version 7 is the sum of two own items, three swords and two sums of money. Locks and pending
	// items don't raise it.
	expect(now()).toMatchObject({ otherZeny: 700, otherItems: [{}, {}], offerVersion: 7 });

	expect(say({ type: "tradeLock" })).toEqual([0xeb, 0]);
	hear(serverPacket("tradeLocked", { side: 0 }));
	// Side 0 confirmed the own lock only; the partner's comes with side 1.
	expect(() => say({ type: "tradeCommit" })).toThrow("Kedua-dua tawaran mesti dikunci dahulu.");
	hear(serverPacket("tradeLocked", { side: 1 }));
	// A commit for version 6 was meant for an offer that has changed since, so it is dropped
	// before the trade is even checked.
	expect(say({ type: "tradeCommit", tradeId: 2, offerVersion: 6 })).toBeNull();
	expect(say({ type: "tradeCommit", tradeId: 2, offerVersion: 7 })).toEqual([0xef, 0]);
	expect(() => say({ type: "tradeCommit" })).toThrow("Trade belum sedia.");
	hear(serverPacket("tradeReopened"));
	expect(now()).toMatchObject({ ownLocked: false, otherLocked: false, lockPending: false, committing: false });
	events.length = 0;
	expect(hear(serverPacket("tradeDone"))).toMatchObject([{ type: "tradeClosed", result: 0, reason: "complete" }]);
	expect(now()).toBeNull();
});

// The checks run in this order: number, bag, count of kinds. That is why the first three rows get
// their own refusal although ten kinds are already on the table.
it.each([
	["a thing that is worn", { index: 30, amount: 1 }, "Item bag sudah berubah atau masih dipakai."],
	["more than there is", { index: 2, amount: 6 }, "Item bag sudah berubah atau masih dipakai."],
	["nothing of it", { index: 2, amount: 0 }, "Nilai transaksi tidak sah."],
	["an eleventh kind", { index: 20, amount: 1 }, "Trade maksimum 10 item."],
])("refuses to offer %s", (_name, offer, refusal) => {
	const { say, added, now } = atTheTable();
	for (let index = 10; index < 20; index++) {
		say({ type: "tradeAdd", index, amount: 1 });
		added(index);
	}
	// Compares the whole trade as text, since a refused offer must leave no pending item behind.
	const before = JSON.stringify(now());
	expect(() => say({ type: "tradeAdd", ...offer })).toThrow(refusal);
	expect(JSON.stringify(now())).toBe(before);
});

it("puts back the sum that the server would not take", () => {
	const { say, added, now } = atTheTable();
	say({ type: "tradeZeny", amount: 50 });
	added(0);
	say({ type: "tradeZeny", amount: 9000 });
	// The sum shows at once, before the server has answered; 50 and 9000 have each raised the
	// version, and putting 50 back raises it to 3.
	expect(now()).toMatchObject({ ownZeny: 9000, offerVersion: 2 });
	expect(added(0, 1)).toMatchObject([{ type: "tradeError", result: 1 }, { trade: { ownZeny: 50, offerVersion: 3 } }]);
});

// Sums over 500 are refused. In the first row 9000 is refused while 60 still waits, so nothing is
// put back and 60 stays. In the last, 9001 is refused with none waiting, and the sum falls back to
// 50, the last one taken.
it.each([
	[[50, 9000, 60], 60],
	[[9000, 50, 60], 60],
	[[50, 60, 9000], 60],
	[[50, 9000, 9001], 50],
])("shows what the server has once %j, sent one upon the other, have been answered", (sums, taken) => {
	const { say, added, now } = atTheTable();
	for (const amount of sums) say({ type: "tradeZeny", amount });
	for (const amount of sums) added(0, Number(amount > 500));
	expect(now()?.ownZeny).toBe(taken);
});

it("lets two who ask each other at the same moment come together", () => {
	const { say, now, invited, answer } = trader();
	say({ type: "tradeRequest", target: BUDI, name: "Budi" });
	invited();
	// The invitation has taken the place of the own request, so the busy answer to that request
	// comes late and must not close it.
	expect(answer(5)).toEqual([]);
	expect(now()).toMatchObject({ status: "invited", partnerId: BUDI });
	expect(say({ type: "tradeReply", accept: true })).toEqual([0xe6, 0, 3]);
	expect(answer(4)).toMatchObject([{ type: "tradeClosed", result: 4, reason: "request" }]);

	const late = atTheTable();
	// Lateness is judged by the trade's status, not by whose answer it is: an active trade ignores
	// a refusal.
	expect(late.answer(5, CITRA)).toEqual([]);
	expect(late.now()).toMatchObject({ status: "active", partnerId: BUDI });
});

it("reads a partner's name in one line, or not at all", () => {
	const { say, now, invited } = trader();
	invited(CITRA, "Citra\n[GM]");
	expect(now()?.name).toBe("Citra [GM]");
	say({ type: "tradeCancel" });
	// The byte 0xff can't occur in UTF-8, so the name counts as damaged and becomes empty.
	invited(CITRA, Uint8Array.of(0x43, 0xff, 0x41));
	expect(now()?.name).toBe("");
});

it("waits for the server's answer, but not for ever", () => {
	const { say, now, invited, answer, events } = trader();
	say({ type: "tradeRequest", target: BUDI, name: "Budi" });
	// A request has no time limit, as the player can cancel it; the ten seconds start with the
	// cancellation.
	vi.advanceTimersByTime(60_000);
	expect(now()?.status).toBe("requesting");
	say({ type: "tradeCancel" });
	expect(say({ type: "tradeCancel" })).toBeNull();
	vi.advanceTimersByTime(9999);
	// Until the wait runs out, the trade being cancelled still blocks a new request.
	expect(() => say({ type: "tradeRequest", target: CITRA, name: "" })).toThrow("Tutup transaksi sedia ada dahulu.");
	vi.advanceTimersByTime(1);
	expect(events.at(-1)).toMatchObject({ type: "tradeClosed", reason: "cancel" });
	expect(now()).toBeNull();

	// Without an answer, a refusal ends as a cancellation and an acceptance as a failed request.
	for (const [accept, reason] of [[false, "cancel"] as const, [true, "request"] as const]) {
		invited();
		say({ type: "tradeReply", accept });
		vi.advanceTimersByTime(10_000);
		expect(events.at(-1)).toMatchObject({ type: "tradeClosed", reason });
	}

	invited();
	say({ type: "tradeReply", accept: true });
	// The answer comes one second before the limit. The timer still fires, but finds another trade
	// object in the session and leaves it alone.
	vi.advanceTimersByTime(9000);
	answer(3);
	vi.advanceTimersByTime(60_000);
	expect(now()?.status).toBe("active");
});

it("ends with the map, and with whatever the server says", () => {
	const { say, now, hear } = atTheTable();
	const [warp] = hear(serverPacket("warp", { map: "geffen.gat" }));
	expect([now(), warp?.type]).toEqual([null, "warp"]);
	expect(say({ type: "tradeCancel" })).toBeNull();
	// The server's cancellation is reported even though no trade is left to close.
	expect(hear(serverPacket("tradeCancelled"))).toMatchObject([{ type: "tradeClosed", result: 4, reason: "cancel" }]);
});
