/*
 * Plays the server's part against a trial session and checks which packets go out, which events
 * are told and what the buying state becomes. passerBy sets up the money and the bag; keeper and
 * seller both start from it, one with slots offered for a store of its own, the other with a
 * stranger's store already listed. Wishes go in through ask and server packets through hear, which
 * returns the events. Drafts and stores are named by ids and tokens read fresh from the state, so
 * the tests can also send stale ones.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { readClientPacket, serverPacket, type Values } from "../../../../practice/packets";
import { itemDatabase } from "../../../data/items";
import type { NewCommand } from "../../commands";
import { sessionOnTrial } from "../../session.fixture";
import { eligible, storeSignature } from "./buying-stores";

const AYU = 150000;
const OWN = 2000001;
const BUDI = 2000007;
const STORE_SKILL = 2535;
/**
 * Looked up by name when the module loads, so a table without this item fails the whole file at
 * once.
 */
const PERMIT = itemDatabase.getByName("Shabby Purchase Street Stall")!.id;

beforeEach(() => {
	// The clock stands still during a test. Waiting ends by a buyingTimeout command and not by
	// time going by.
	vi.useFakeTimers();
});
afterEach(() => {
	vi.useRealTimers();
});

/**
 * Picks the commands whose type begins with "buying", so a new one of that name joins by itself.
 */
type Buying = Extract<NewCommand, { type: `buying${string}` }>;
/**
 * The detour through infer makes Omit work on one member of the union at a time. Omit on the union
 * as a whole would keep only the fields that the commands have in common.
 */
type Wish = Buying extends infer One ? (One extends Buying ? Omit<One, "ownerCharId"> : never) : never;

function passerBy() {
	const trial = sessionOnTrial({ zeny: 5000 });
	trial.say({ type: "ready" });
	const { session, say, hear } = trial;
	// Item 501 lies in two slots on purpose: the tests need one thing offered from two rows, with
	// 10 and 4 to give.
	const items = [
		{ index: 2, ITID: PERMIT, count: 1, Flag: 1 },
		{ index: 3, ITID: 501, count: 10, Flag: 1 },
		{ index: 4, ITID: 501, count: 4, Flag: 1 },
		{ index: 5, ITID: 909, count: 5, Flag: 1 },
	];
	hear(serverPacket("inventorylistnormalType", { items }));
	// The sword comes in the equipment list, which replaces only equipment, so the plain items
	// heard just before stay in the bag.
	hear(serverPacket("inventorylistequipType", { items: [{ index: 9, ITID: 1101, type: 5, Flag: 1 }] }));
	const ask = (wish: Wish) => say({ ...wish, ownerCharId: AYU } as Buying);
	// Reads the bag at the time of the call, so the signature fits the item as it is then. A row
	// made before the bag changed may be out of date.
	const row = (index: number, amount: number, price: number) => {
		const item = session.inventory.get(index)!;
		return { index, itemId: item.itemId, itemSignature: storeSignature(item), amount, price };
	};
	return {
		...trial,
		// A function, so that each check sees the present state and not the one at setup.
		now: () => session.buying,
		ask,
		row,
		/** The packet's name and fields. */
		sent: (wish: Wish) => {
			const { name, values } = readClientPacket(Uint8Array.from(ask(wish) ?? []));
			return [name, values];
		},
		offered: (slots = 3) => hear(serverPacket("buyingOffered", { slots })),
		// Only the signature of the row is used; the amount and price of 1 are there because row
		// asks for them.
		permit: () => ({ type: "buyingStart", index: 2, itemSignature: row(2, 1, 1).itemSignature }) as const,
	};
}

function keeper() {
	const trial = passerBy();
	trial.offered();
	// The draft id is read at each call, since a new offer from the server may bring another.
	const draft = () =>
		({ type: "buyingOpen", draftId: trial.now().draftId ?? 0, title: "Beli epal", budget: 900 }) as const;
	return {
		...trial,
		draft,
		// Sends the wish, then lets the server confirm the same two rows. The amounts wanted may
		// exceed what is carried: 20 are asked for while slot 3 holds 10.
		opened: () => {
			trial.ask({ ...draft(), items: [trial.row(3, 20, 30), trial.row(5, 9, 5)] });
			const items = [
				{ itemId: 501, amount: 20, price: 30 },
				{ itemId: 909, amount: 9, price: 5 },
			];
			return trial.hear(serverPacket("ZC_MYITEMLIST_BUYING_STORE", { AID: OWN, zenyLimit: 900, items }));
		},
	};
}

function seller() {
	const trial = passerBy();
	const { hear, ask, now } = trial;
	// The line break in the name is deliberate: the title is expected to show a space in its
	// place.
	hear(serverPacket("ZC_BUYING_STORE_ENTRY", { makerAID: BUDI, storeName: "Epal\nsahaja" }));
	const list = () => {
		ask({ type: "buyingList", target: BUDI });
		// The numbers leave a gap between the two limits: 12 are wanted, but 12 at 100 cost 1200
		// and the budget is 1150. Eleven can be sold, twelve break only the budget, thirteen break
		// the amount.
		const items = [{ itemId: 501, amount: 12, price: 100 }];
		return hear(serverPacket("ZC_ACK_ITEMLIST_BUYING_STORE", { AID: BUDI, storeId: 66, zenyLimit: 1150, items }));
	};
	list();
	// The token is read at each call because a finished sale takes the shop away and a new list
	// has to be asked for.
	const sale = () => ({ type: "buyingSell", target: BUDI, uid: 66, shopToken: now().shop?.token ?? 0 }) as const;
	return { ...trial, list, sale };
}

it("opens a store by a permit or by the skill, buys, and ends", () => {
	const { sent, ask, hear, permit, now, offered } = passerBy();
	// The permit in the bag doesn't help here, since the wish names no slot. The same wish passes
	// once the skill has been learned.
	expect(() => ask({ type: "buyingStart" })).toThrow("Gunakan lesen atau pelajari skill Buying Store dahulu.");
	hear(serverPacket("skillList", { skills: [{ id: STORE_SKILL, level: 1 }] }));
	expect(sent({ type: "buyingStart" })).toEqual(["UseSkillToId", { level: 1, skill: STORE_SKILL, target: OWN }]);
	// A failed skill must end the wait, or the start by permit that follows would find one still
	// pending.
	expect(hear(serverPacket("skillFail", { skill: STORE_SKILL })).map(({ type }) => type)).toContain("buyingStore");
	expect(now().pending).toBeNull();
	expect(sent(permit())).toEqual(["UseItem", { index: 2, accountId: OWN }]);
	// A refused permit ends the wait too. The store's event comes before the bag's message, as the
	// store's feature stands earlier in the protocol's list.
	expect(hear(serverPacket("useItemAckType", { AID: OWN, index: 2, result: 0 }))).toMatchObject([
		{ type: "buyingStore", reason: "closed", state: { pending: null } },
		{ type: "message" },
	]);
	ask(permit());
	expect(offered()).toMatchObject([{ reason: "prepare", ownerCharId: AYU, state: { slots: 3, wallet: 5000 } }]);

	const shop = keeper();
	const items = [shop.row(3, 20, 30), shop.row(5, 9, 5)];
	// The spaces around the title are trimmed. The empty object matches whatever the second row
	// holds, so it checks only that there is one.
	expect(shop.sent({ ...shop.draft(), title: " Beli epal ", items })).toMatchObject([
		"ReqOpenBuyingStore",
		{ zenyLimit: 900, result: 1, storeName: "Beli epal", items: [{ itemId: 501, amount: 20, price: 30 }, {}] },
	]);
	shop.ask({ type: "buyingTimeout" });
	shop.ask({ type: "buyingClose" });
	shop.offered();
	expect(shop.opened()).toMatchObject([
		{ reason: "own", state: { slots: 0, own: { title: "Beli epal", budget: 900 } } },
	]);
	// The server reports 25 bought where 20 were wanted: the rest stops at 0 and doesn't become
	// -5. The budget is set to the 300 that the server names, and the other row keeps its 9.
	shop.hear(serverPacket("buyingStoreUpdateItemType", { itemId: 501, amount: 25, zenyLimit: 300 }));
	expect(shop.now().own).toMatchObject({ budget: 300, items: [{ amount: 0 }, { amount: 9 }] });
	expect(shop.hear(serverPacket("buyingEnded", { result: 4 }))).toMatchObject([{ reason: "completed", result: 4 }]);
	expect(shop.now().own).toBeNull();
});

// Each case replaces one part of a good wish and sits just past a limit where there is one: 5001
// against a wallet of 5000, a price of 901 against a budget of 900.
it.each<[string, (trial: ReturnType<typeof keeper>) => object, string]>([
	["a title of 80 bytes", () => ({ title: "x".repeat(80) }), "Semak tajuk, bajet dan slot Buying Store."],
	["more money than there is", () => ({ budget: 5001 }), "Semak tajuk, bajet dan slot Buying Store."],
	["nothing to ask for", () => ({ items: [] }), "Semak tajuk, bajet dan slot Buying Store."],
	["one thing twice", ({ row }) => ({ items: [row(3, 1, 1), row(4, 1, 1)] }), "Item atau jumlah Buying Store"],
	["more than one may own", ({ row }) => ({ items: [row(3, 9990, 1)] }), "Item atau jumlah Buying Store"],
	["a price above the budget", ({ row }) => ({ items: [row(3, 1, 901)] }), "Item atau jumlah Buying Store"],
	["a sword", ({ row }) => ({ items: [row(9, 1, 1)] }), "Item atau jumlah Buying Store"],
	["no amount", ({ row }) => ({ items: [row(3, 0, 1)] }), "Nilai Buying Store tidak sah."],
])("opens no store with %s", (_name, wrong, refusal) => {
	const trial = keeper();
	// This wish lies right on the limits. The 9989 wanted and the 10 in slot 3 make 9999, and one
	// more is refused above. The price equals the budget; the total of amount times price isn't
	// held against it.
	const good = { ...trial.draft(), items: [trial.row(3, 9989, 900)] };
	expect(() => trial.ask({ ...good, ...wrong(trial) })).toThrow(refusal);
	// A wrong draft id is dropped quietly instead of throwing. The good wish after it shows that
	// the refusals left the draft usable.
	expect(trial.ask({ ...good, draftId: good.draftId + 1 })).toBeNull();
	expect(trial.ask(good)).not.toBeNull();
});

it("keeps its keeper at the store, and strangers from locking them up", () => {
	const { say, ask, opened, hear, written, now, session } = keeper();
	const away: NewCommand[] = [
		{ type: "move", x: 1, y: 1 },
		{ type: "use", index: 3 },
		{ type: "skill", skill: 28, level: 1, target: OWN },
		{ type: "npc", target: 5 },
		{ type: "tradeRequest", target: BUDI, name: "Budi" },
	];
	const refusal = "Tutup Buying Store atau tunggu jawapan server dahulu.";
	// Skill 28 is now cooling down as well, so its command has two reasons to be refused.
	// Expecting the store's message proves that the store is asked before the cooldowns.
	hear(serverPacket("skillDelay", { skill: 28, milliseconds: 60_000 }));
	// The offer of slots is enough to hold the player; the store needn't be open yet.
	for (const command of away) expect(() => say(command)).toThrow(refusal);
	opened();
	for (const command of away) expect(() => say(command)).toThrow(refusal);
	expect(say({ type: "sit", sit: true })).not.toBeNull();
	// A stranger's trade request is turned down by the session itself: no event, no trade, just
	// one packet written back. Otherwise a request could hold the keeper in a trade.
	expect(hear(serverPacket("ZC_REQ_EXCHANGE_ITEM", { targetId: BUDI, requesterName: "Budi" }))).toEqual([]);
	expect([session.trade, written]).toEqual([null, [[0xe6, 0, 4]]]);
	expect(say({ type: "tradeCancel" })).toBeNull();
	// A close that names another store's token sends nothing, so a late click can't shut a newer
	// store.
	expect(ask({ type: "buyingClose", ownToken: now().own!.token + 1 })).toBeNull();
	expect(ask({ type: "buyingClose", ownToken: now().own!.token })).toEqual([0xa6, 8]);
	// Sending the close frees the keeper at once, without waiting for the server. The store list
	// heard afterwards tells nothing new.
	expect(say(away[0]!)).not.toBeNull();
	expect(hear(serverPacket("ZC_MYITEMLIST_BUYING_STORE", { AID: OWN }))).toEqual([]);
});

it("sells what a store wants, for the price that was seen", () => {
	const { now, sent, ask, row, sale, hear, list, session } = seller();
	expect(now().shop).toMatchObject({ ownerId: BUDI, uid: 66, title: "Epal sahaja", items: [{ amount: 12 }] });
	// Two rows of the same item count together: 8 and 3 make 11 of the 12 wanted, for 1100 of the
	// 1150 budget.
	const items = [row(3, 8, 100), row(4, 3, 100)];
	expect(sent({ ...sale(), items })).toMatchObject([
		"ReqTradeBuyingStore",
		{ AID: BUDI, storeId: 66, items: [{ index: 3, itemId: 501, amount: 8 }, { index: 4 }] },
	]);
	// The server confirms a sale row by row. After the first one, slot 3 is down from 10 to 2 and
	// only slot 4 is still pending.
	const told = hear(serverPacket("buyingSold", { index: 3, amount: 8, price: 100 }));
	expect(told).toMatchObject([{ type: "inventory" }, { reason: "sold", itemId: 501, amount: 8, price: 100 }]);
	expect(session.inventory.get(3)?.amount).toBe(2);
	expect(now()).toMatchObject({ shop: null, pending: { kind: "sell", items: [{ index: 4 }] } });
	// The pending row promised 3, so a report of 5 throws. The row stays pending, which is why
	// closing is refused next and the right report can still settle it.
	expect(() => hear(serverPacket("buyingSold", { index: 4, amount: 5 }))).toThrow(
		"Stok jualan Buying Store tidak sepadan.",
	);
	expect(() => ask({ type: "buyingClose" })).toThrow("Tunggu status jualan atau semak kedai semula.");
	hear(serverPacket("buyingSold", { index: 4, amount: 3, price: 100 }));
	expect(now().pending).toBeNull();
	// The shop went away with the sale, so its list is needed again before another row can be
	// offered.
	list();
	ask({ ...sale(), items: [row(3, 1, 100)] });
	const refused = serverPacket("ZC_FAILED_TRADE_BUYING_STORE_TO_SELLER", { result: 7, itemId: 501 });
	expect(hear(refused)).toMatchObject([
		{ reason: "error", result: 7, itemId: 501, state: { pending: null, shop: null } },
	]);
});

// The first four cases fail on the row itself. The last two use valid rows whose sums are too
// high: 13 pieces against 12 wanted, then 12 pieces for 1200 against a budget of 1150.
it.each<[string, (trial: ReturnType<typeof seller>) => object[], string]>([
	["at another price", ({ row }) => [row(3, 1, 101)], "Item atau harga jualan berubah. Semak semula kedai."],
	["one row twice", ({ row }) => [row(3, 1, 100), row(3, 1, 100)], "Item atau harga jualan berubah."],
	[
		"what has changed since",
		({ row }) => [{ ...row(3, 1, 100), itemSignature: "" }],
		"Item atau harga jualan berubah.",
	],
	["what nobody wants", ({ row }) => [row(5, 1, 100)], "Item atau harga jualan berubah."],
	["more than is wanted", ({ row }) => [row(3, 10, 100), row(4, 3, 100)], "Jumlah melebihi permintaan kedai."],
	[
		"for more than the budget",
		({ row }) => [row(3, 10, 100), row(4, 2, 100)],
		"Had bajet atau wallet tidak mencukupi.",
	],
])("sells nothing %s", (_name, rows, refusal) => {
	const trial = seller();
	const items = rows(trial) as ReturnType<typeof trial.row>[];
	expect(() => trial.ask({ ...trial.sale(), items })).toThrow(refusal);
	// The same bad rows with a wrong token give null and no throw, so the token is checked before
	// the rows.
	expect(trial.ask({ ...trial.sale(), shopToken: 0, items })).toBeNull();
});

it("holds whoever waits for its answer, but not for ever", () => {
	const { say, ask } = seller();
	const step = { type: "move", x: 1, y: 1 } as const;
	ask({ type: "buyingList", target: BUDI });
	expect(() => say(step)).toThrow("Tutup Buying Store");
	expect(() => ask({ type: "buyingList", target: BUDI })).toThrow("Buying Store sedang menunggu server.");
	// Giving up on a list loses nothing, so asking again is allowed straight away.
	ask({ type: "buyingTimeout" });
	expect(ask({ type: "buyingList", target: BUDI })).not.toBeNull();

	const late = seller();
	late.ask({ ...late.sale(), items: [late.row(3, 1, 100)] });
	expect(() => late.say(step)).toThrow("Tutup Buying Store");
	// Giving up on a sale frees the player to walk, but a second sale stays refused: the first may
	// still have gone through, and the same goods could be offered twice.
	late.ask({ type: "buyingTimeout" });
	expect(late.say(step)).not.toBeNull();
	expect(() => late.ask({ ...late.sale(), items: [late.row(3, 1, 100)] })).toThrow(
		"Buying Store sedang menunggu server.",
	);
});

it("ends with its keeper", () => {
	const { hear, now, session } = seller();
	const gone = (id: number, reason = 0) => hear(serverPacket("vanish", { id, reason })).map(({ type }) => type);
	// The store's event comes first, so the shop is already closed when the keeper's disappearance
	// is told.
	expect(gone(BUDI)).toEqual(["buyingStore", "vanish"]);
	expect(now()).toMatchObject({ boards: {}, shop: null });
	// These bytes aren't valid UTF-8, as 0xc3 needs a continuation byte after it. The board must
	// still be listed and the packet must not throw.
	hear(serverPacket("ZC_BUYING_STORE_ENTRY", { makerAID: BUDI, storeName: Uint8Array.of(0xc3, 0x28) }));
	expect(now().boards).toEqual({ [BUDI]: "" });
	hear(serverPacket("buyingOffered", { slots: 2 }));
	// When one's own character vanishes, the slots just offered and their draft are withdrawn.
	expect(gone(OWN, 1)).toEqual(["buyingStore", "vanish"]);
	expect(now()).toMatchObject({ slots: 0, draftId: null });
	// The stranger's board is still listed at this point, so the check shows that changing maps
	// clears it.
	hear(serverPacket("warp", { map: "geffen.gat" }));
	expect(session.buying.boards).toEqual({});
});

it("wants only things that are all alike", () => {
	const potion = { index: 3, itemId: 501, typeId: 0, amount: 1, identified: true, cards: [0, 0, 0, 0] };
	expect(eligible(potion)).toBe(true);
	// Each entry changes one field of a potion that passes, so a refusal can only come from that
	// field. Worn, bound, damaged, refined or carded things aren't interchangeable.
	const odd: Values[] = [{ wear: 2 }, { bound: 1 }, { damaged: true }, { refine: 1 }, { cards: [4001, 0, 0, 0] }];
	// These fail for what they are and not for their state: the permit itself, the sword's number,
	// and a stack with nothing in it among them.
	for (const more of [...odd, { itemId: PERMIT }, { itemId: 9001 }, { itemId: 1101 }, { amount: 0 }])
		expect(eligible({ ...potion, ...(more as object) })).toBe(false);
});
