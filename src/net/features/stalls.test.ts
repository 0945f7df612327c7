// The cart, the own stall that sells from it, and the stalls of others.

import { expect, it } from "vitest";
import { readClientPacket, serverPacket } from "../../../practice/packets";
import type { NewCommand } from "../commands";
import { sessionOnTrial } from "../session.fixture";

/**
 * The other player: partner in the trade tests and keeper of the stall that is bought from.
 */
const BUDI = 2000007;
/**
 * Ten identified apples. Index 2 is also the lowest cart index a stall accepts.
 */
const APPLES = { index: 2, ITID: 512, type: 0, count: 10, Flag: 1 };
const SWORD = {
	index: 3,
	ITID: 1101,
	type: 5,
	Flag: 1,
	RefiningLevel: 7,
	option_data: [{ id: 3, value: -2, param: 1 }],
};
/**
 * Flag 0 makes it unidentified, which is why a stall must refuse it.
 */
const UNKNOWN = { index: 4, ITID: 1201, type: 5, Flag: 0 };

/**
 * A session with four of one item in the bag and three entries in the cart. Bag and cart both use
 * index 2, for different items, so a test notices if the two are mixed up.
 */
function merchant() {
	const trial = sessionOnTrial();
	trial.say({ type: "ready" });
	trial.hear(serverPacket("inventorylistnormalType", { items: [{ index: 2, ITID: 501, count: 4, Flag: 1 }] }));
	trial.hear(serverPacket("cartlistnormalType", { items: [APPLES] }));
	trial.hear(serverPacket("cartlistequipType", { items: [SWORD, UNKNOWN] }));
	const { say } = trial;
	return {
		...trial,
		/** The packet's name and fields. */
		ask: (command: NewCommand) => readClientPacket(Uint8Array.from(say(command) ?? [])),
		// Amounts left in the own stall, or undefined while there is none.
		stocks: () => trial.session.stalls.own?.items.map(({ amount }) => amount),
	};
}

/**
 * Plays the server's word that the Vending skill worked, which sets how many wares may be laid
 * out.
 */
const offered = (trial: ReturnType<typeof merchant>, slots = 3) =>
	trial.hear(serverPacket("vendingOffered", { slots }));

/**
 * The order matters: the offer gives the slots, the command uses them and keeps the trimmed title,
 * and the server's list then makes the own stall under that title. Without the command the stall
 * would get the default title.
 */
function keeper() {
	const trial = merchant();
	offered(trial);
	const wares = [{ index: 2, amount: 3, price: 20 }];
	trial.say({ type: "vendingOpen", title: " Epal ", items: wares });
	const items = [{ index: 2, amount: 3, price: 20, itemId: 512, identified: 1 }];
	return { ...trial, opened: trial.hear(serverPacket("ZC_PC_PURCHASE_MYITEMLIST", { AID: 2000001, items })) };
}

it("knows what is in the cart and moves it", () => {
	const { hear, ask, say } = merchant();
	// The packet holds just the four numbers; the items in the event come from the lists heard
	// before.
	const [counted] = hear(serverPacket("cartCount", { count: 3, maximum: 100, weight: 900, maxWeight: 80_000 }));
	expect(counted).toMatchObject({
		items: [
			{ index: 2, itemId: 512, amount: 10, wear: 0, damaged: false, options: [] },
			{ index: 3, refine: 7, options: [{ id: 3, value: -2, param: 1 }] },
			{ index: 4, identified: false },
		],
		active: true,
		count: 3,
		maximum: 100,
		weight: 900,
		maxWeight: 80_000,
	});
	// Four is all the bag holds at index 2, so this is the largest amount that passes; five is
	// refused below.
	expect(ask({ type: "cartPut", index: 2, amount: 4 })).toMatchObject({ name: "PutItemToCart", values: { amount: 4 } });
	expect(ask({ type: "cartGet", index: 2, amount: 10 })).toMatchObject({ name: "GetItemFromCart" });
	for (const [type, index, amount] of [["cartPut", 2, 5] as const, ["cartGet", 9, 1] as const])
		expect(() => say({ type, index, amount })).toThrow("Cart/item tidak tersedia.");
	// Five more join the ten, making the 15 expected below. The second list adds index 8 and
	// leaves the earlier entries in place.
	hear(serverPacket("ZC_ADD_ITEM_TO_CART", { index: 2, itemId: 512, amount: 5 }));
	hear(serverPacket("cartlistnormalType", { items: [{ ...APPLES, index: 8 }] }));
	const [taken] = hear(serverPacket("cartTaken", { index: 3, amount: 9 }));
	expect(taken).toMatchObject({ items: [{ index: 2, amount: 15 }, { index: 4 }, { index: 8 }] });
	// The items go and the cart turns inactive, but the last count stays.
	expect(hear(serverPacket("cartOff"))).toMatchObject([{ items: [], active: false, count: 3 }]);
	expect(() => say({ type: "cartPut", index: 2, amount: 1 })).toThrow("Cart/item tidak tersedia.");
	const broken = serverPacket("cartlistnormalType", { items: [APPLES] }).slice(0, -1);
	// The length field is set to the shortened size, so that the packet is refused for its
	// incomplete row and not for a wrong length.
	broken[2] = broken.length;
	expect(() => hear(broken)).toThrow("Senarai cart tidak sah.");
});

it("opens a stall and sells from it", () => {
	const trial = merchant();
	// The server offers 20 and the session cuts it to 12.
	expect(offered(trial, 20)).toMatchObject([{ type: "vendingPrepare", slots: 12 }]);
	// A standing offer already blocks cart moves and trades, before any stall is open.
	expect(() => trial.say({ type: "cartPut", index: 2, amount: 1 })).toThrow("Tutup trade/vending");
	expect(() => trial.say({ type: "tradeRequest", target: BUDI, name: "" })).toThrow(
		"Tutup transaksi sedia ada dahulu.",
	);
	// Not in index order, and one is free: the packet must keep the order given, and a price of 0
	// is allowed.
	const items = [
		{ index: 3, amount: 1, price: 0 },
		{ index: 2, amount: 3, price: 20 },
	];
	expect(trial.ask({ type: "vendingOpen", title: " Epal ", items })).toMatchObject({
		name: "OpenVending",
		values: { title: "Epal", open: 1, items },
	});

	const { opened, hear, stocks } = keeper();
	expect(opened).toMatchObject([{ type: "vendingOwn", shop: { uid: 0, title: "Epal", items: [{ price: 20 }] } }]);
	// Three were laid out and one is sold, so two remain.
	hear(serverPacket("ZC_DELETEITEM_FROM_MCSTORE", { index: 2, amount: 1 }));
	expect(stocks()).toEqual([2]);
	// Seven sold out of two stops at 0, and the ware stays in the list.
	const last = hear(serverPacket("ZC_DELETEITEM_FROM_MCSTORE", { index: 2, amount: 7 }));
	expect(last).toMatchObject([{ type: "vendingOwn", shop: { items: [{ amount: 0 }] } }]);
});

const APPLE = { index: 2, amount: 1, price: 1 };
// Each case replaces one part of a valid draft. An é takes two bytes in UTF-8, so 40 of them make
// 80 bytes, one too many for a title that needs room to end, while 39 make 78. Four wares exceed
// the three slots offered, and 11 apples exceed the ten in the cart.
it.each([
	["a title of 80 bytes", { title: "é".repeat(40) }, "Tajuk/slot vending tidak sah."],
	["no title", { title: " " }, "Tajuk/slot vending tidak sah."],
	["nothing to sell", { items: [] }, "Tajuk/slot vending tidak sah."],
	["more than the skill allows", { items: [2, 3, 4, 5].map((index) => ({ ...APPLE, index })) }, "Tajuk/slot"],
	["one thing twice", { items: [APPLE, APPLE] }, "Item cart sudah berubah atau tidak boleh dijual."],
	["what nobody has identified", { items: [{ ...APPLE, index: 4 }] }, "Item cart sudah berubah"],
	["more than there is", { items: [{ ...APPLE, amount: 11 }] }, "Item cart sudah berubah"],
	["for too much", { items: [{ ...APPLE, price: 1_000_000_001 }] }, "Nilai transaksi tidak sah."],
])("opens no stall with %s", (_name, wrong, refusal) => {
	const trial = merchant();
	offered(trial);
	expect(() => trial.say({ type: "vendingOpen", title: "é".repeat(39), items: [APPLE], ...wrong })).toThrow(refusal);
	// A refusal leaves the offer standing, so the correct draft still goes through: 85 bytes of
	// head and 8 for the one ware make 93.
	expect(trial.say({ type: "vendingOpen", title: "é".repeat(39), items: [APPLE] })).toHaveLength(93);
	// Opening has used up the slots, so there is no offer left to cancel.
	expect(() => trial.say({ type: "vendingCancel" })).toThrow("Gunakan skill Vending dahulu.");
});

it("can be thought better of, whoever asks for a trade meanwhile", () => {
	const trial = merchant();
	offered(trial);
	trial.hear(serverPacket("ZC_REQ_EXCHANGE_ITEM", { targetId: BUDI, requesterName: "Budi" }));
	expect(trial.session.trade?.status).toBe("invited");
	// Cancelling looks at the slots alone, so the invitation that came in between does not hold it
	// up.
	const { name, values } = trial.ask({ type: "vendingCancel" });
	// Giving back is the same packet as opening, with open at 0, no title and no wares.
	expect([name, values]).toEqual(["OpenVending", { length: 85, title: "", open: 0, items: [] }]);
	expect(trial.session.stalls.slots).toBe(0);
});

it("holds nobody who has used the skill once more, and was refused", () => {
	const trial = merchant();
	offered(trial);
	trial.hear(serverPacket("skillFail", { skill: 41 }));
	// Nobody gave a command here. The session wrote this by itself on hearing the failure, so it
	// is found among the written bytes.
	expect(trial.written.map((bytes) => readClientPacket(Uint8Array.from(bytes)))).toMatchObject([
		{ name: "OpenVending", values: { open: 0 } },
	]);
	// With the slots back at 0 a trade can be asked for again, which a standing offer would
	// refuse.
	expect(trial.ask({ type: "tradeRequest", target: BUDI, name: "Budi" }).name).toBe("TradeRequest");
});

it("buys from the list it was shown, once", () => {
	const { hear, say, ask, session } = merchant();
	const signed = hear(serverPacket("shopSign", { id: BUDI, title: "Murah\tsini" }));
	expect(signed).toMatchObject([{ type: "vendingBoard", id: BUDI, title: "Murah sini" }]);
	// 0xc3 begins a two-byte character and 0x28 cannot continue it, so the text is invalid and the
	// title comes out empty.
	expect(hear(serverPacket("shopSign", { id: 5, title: Uint8Array.of(0xc3, 0x28) }))).toMatchObject([{ title: "" }]);
	expect(ask({ type: "vendingList", target: BUDI })).toMatchObject({ name: "VendingListReq" });
	const items = [{ index: 6, amount: 2, price: 300, itemId: 1101, identified: 1, refine: 2, slot: [4001, 0, 0, 0] }];
	const list = serverPacket("ZC_PC_PURCHASE_ITEMLIST_FROMMC", { AID: BUDI, venderId: 77, items });
	// The title is taken from the sign heard earlier, found by the keeper's id.
	expect(hear(list)).toMatchObject([
		{ type: "vendingShop", shop: { ownerId: BUDI, uid: 77, title: "Murah sini", items: [{ index: 6, refine: 2 }] } },
	]);
	const buy = { type: "vendingBuy", target: BUDI, uid: 77, index: 6, amount: 2 } as const;
	const changed = "Kedai atau stok sudah berubah. Buka semula kedai.";
	// One detail is wrong each time: another opening of the stall, a ware not in the list, and
	// three where two are in stock.
	for (const wrong of [{ uid: 76 }, { index: 7 }, { amount: 3 }])
		expect(() => say({ ...buy, ...wrong })).toThrow(changed);
	expect(ask(buy)).toMatchObject({
		name: "PurchaseReq2",
		values: { owner: BUDI, shop: 77, items: [{ amount: 2, index: 6 }] },
	});
	// Buying forgets the list shown, so the same order fails until the list is heard again.
	expect(() => say(buy)).toThrow(changed);
	// Shows the stall once more; otherwise the null below would be left over from the purchase and
	// prove nothing about the sign.
	hear(list);
	hear(serverPacket("shopSignGone", { id: BUDI }));
	expect(session.stalls.shown).toBeNull();
	hear(serverPacket("warp", { map: "geffen.gat" }));
	// The sign with id 5 was still known before the warp, so 0 shows that warping clears the
	// signs. The cart's three entries travel along.
	expect([session.stalls.boards.size, session.cart.size]).toEqual([0, 3]);
});
