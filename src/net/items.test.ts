// The bag and storage as the server's packets change them, and the crafts whose requests the client remembers.

import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { serverPacket } from "../../practice/packets";
import type { NewCommand } from "./commands";
import { forgeMaterials } from "./features/skill-menus";
import { sessionOnTrial } from "./session.fixture";

beforeEach(() => {
	// Expiry times are tested below by moving this clock, so no test waits for real seconds. The
	// real timers come back after each test.
	vi.useFakeTimers({ now: 1_000_000 });
});
afterEach(() => {
	vi.useRealTimers();
});

/**
 * The first slot already holds a card and three are free, which the card test needs. Flag 1 reads
 * as undamaged; the list test sends 3 to get a damaged one.
 */
const SWORD = { index: 5, ITID: 1101, type: 5, location: 2, Flag: 1, slot: [4001, 0, 0, 0] };

/**
 * Starts a session that has declared itself ready and fills the bag with indices 2 to 5:
 * potion-like goods at 2, a card at 3, ammunition at 4 and the sword at 5. Tests rely on these
 * indices. amountAt gives undefined once a row is gone.
 */
function withBag() {
	const trial = sessionOnTrial();
	trial.say({ type: "ready" });
	const items = [
		{ index: 2, ITID: 501, type: 0, count: 10, Flag: 1 },
		{ index: 3, ITID: 4005, type: 6, count: 2, Flag: 1, WearState: 136 },
		{ index: 4, ITID: 1750, type: 10, count: 99, Flag: 1 },
	];
	trial.hear(serverPacket("inventorylistnormalType", { items }));
	trial.hear(serverPacket("inventorylistequipType", { items: [SWORD] }));
	return { ...trial, amountAt: (index: number) => trial.session.inventory.get(index)?.amount };
}

it("lists replace their own kind only", () => {
	const { session, hear } = withBag();
	// WearState of an ordinary item says where it could go, not that it is worn: 136 lands in
	// location while wear stays 0.
	expect(session.inventory.get(3)).toMatchObject({ typeId: 6, location: 136, wear: 0, equipment: false });
	expect(session.inventory.get(5)).toMatchObject({
		equipment: true,
		cards: [4001, 0, 0, 0],
		damaged: false,
		options: [],
	});
	// A new ordinary list throws out indices 2, 3 and 4, since it is the whole truth about
	// ordinary goods, but leaves the sword at 5. Hence 5 and 9 remain.
	const [bag] = hear(serverPacket("inventorylistnormalType", { items: [{ index: 9, ITID: 502, count: 1 }] }));
	expect(bag).toMatchObject({ type: "inventory", items: [{ index: 5 }, { index: 9 }] });
	// Flag 3 differs from 1 by the bit that marks damage. The option with id 0 is an empty place
	// and is left out of the result.
	const gear = { ...SWORD, Flag: 3, option_data: [{ id: 0 }, { id: 7, value: -2, param: 1 }] };
	hear(serverPacket("inventorylistequipType", { items: [gear] }));
	expect(session.inventory.get(5)).toMatchObject({ damaged: true, options: [{ id: 7, value: -2, param: 1 }] });
	const broken = serverPacket("inventorylistequipType", { items: [gear] }).slice(0, -1);
	// The length field is made to agree with the shortened packet. Otherwise the general length
	// check would refuse it first and the check of whole item rows would not be reached.
	broken[2] = broken.length;
	expect(() => hear(broken)).toThrow("Senarai item tidak sah.");
	// The bad list was refused before it changed anything: the sword and item 9 are still there.
	expect(session.inventory.size).toBe(2);
});

it("uses no more of a thing than there are: what comes out of the last box lies in its place", () => {
	const { say, hear } = withBag();
	// Two boxes arrive at an index the bag did not have, so this pickup creates the row.
	hear(serverPacket("ZC_ITEM_PICKUP_ACK", { Index: 9, nameid: 664, count: 2 }));
	const use = (): boolean => say({ type: "use", index: 9 }) !== null;
	// Requests under way count against the amount: two of two are spoken for after the second use,
	// so the third is held back although the bag still shows 2.
	expect([use(), use(), use()]).toEqual([true, true, false]);
	// Nor is it an answer that a pet beside the player has grown hungry.
	hear(serverPacket("ZC_CHANGESTATE_PET", { type: 0, GID: 8 }));
	hear(serverPacket("ZC_CHANGESTATE_PET", { type: 2, GID: 8, data: 20 }));
	expect(use()).toBe(false);
	// The server confirms one use and says that 1 is left. The second request is still unanswered
	// and claims that one, so nothing is free.
	hear(serverPacket("useItemAckType", { AID: 2000001, index: 9, amount: 1, result: 1 }));
	expect(use()).toBe(false);
	// A server that says nothing keeps nobody from trying again.
	vi.advanceTimersByTime(5000);
	// Five seconds without an answer release the claim, and the one box left can be asked for
	// again.
	expect(use()).toBe(true);
	// An answer with neither amount nor result ends the wait without emptying the row, so the next
	// use goes out.
	hear(serverPacket("useItemAckType", { AID: 2000001, index: 9 }));
	expect(use()).toBe(true);
	// Nor does a tool, which opens something and stays.
	hear(serverPacket("produceMenu", { items: [] }));
	expect(use()).toBe(true);
});

it("follows what is picked up, used, lost and worn", () => {
	const { session, hear, amountAt } = withBag();
	// Index 2 is already taken by item 501, so the pickup adds to the amount, 10 + 3 = 13, and the
	// differing nameid 999 is not taken over.
	hear(serverPacket("ZC_ITEM_PICKUP_ACK", { Index: 2, nameid: 999, count: 3 }));
	expect(session.inventory.get(2)).toMatchObject({ itemId: 501, amount: 13 });
	expect(hear(serverPacket("ZC_ITEM_PICKUP_ACK", { result: 2 }))[0]).toMatchObject({
		message: "Item tidak dapat diambil (2).",
	});
	// The answer names account 4, somebody else, so it gives no event and leaves the own bag as it
	// was.
	expect(hear(serverPacket("useItemAckType", { AID: 4, index: 2, amount: 1, result: 1 }))).toEqual([]);
	// The amount here is what remains, not what was used: 13 becomes 12. In the loss packet below
	// it is what goes, so 12 less 12 removes the row.
	hear(serverPacket("useItemAckType", { AID: 2000001, index: 2, amount: 12, result: 1 }));
	expect(amountAt(2)).toBe(12);
	hear(serverPacket("itemLostReason", { reason: 3, index: 2, amount: 12 }));
	expect(amountAt(2)).toBeUndefined();
	hear(serverPacket("ammunitionEquipped", { index: 4 }));
	expect(session.inventory.get(4)?.wear).toBe(32768);
	// Index 77 is not in the bag, yet the message still means that the old ammunition is off: wear
	// at 4 goes back to 0.
	hear(serverPacket("ammunitionEquipped", { index: 77 }));
	expect(session.inventory.get(4)?.wear).toBe(0);
	hear(serverPacket("ZC_REQ_WEAR_EQUIP_ACK", { index: 5, location: 2 }));
	expect(session.inventory.get(5)?.wear).toBe(2);
	// Result 1 is a refusal: the sword stays worn until the answer without a result further down
	// clears wear.
	expect(hear(serverPacket("unequipAnswer", { index: 5, result: 1 }))[0]).toMatchObject({
		message: "Equipment ditolak server.",
	});
	hear(serverPacket("unequipAnswer", { index: 5 }));
	expect(session.inventory.get(5)?.wear).toBe(0);
	// The sell list carries only index and price, so the item's id is looked up in the bag: 5
	// becomes 1101. Index 88 is unknown there and is still listed, without failing.
	const [shop] = hear(
		serverPacket("shopSellList", {
			items: [
				{ index: 5, overcharge: 70 },
				{ index: 88, overcharge: 1 },
			],
		}),
	);
	expect(shop).toMatchObject({
		mode: "sell",
		items: [
			{ itemId: 1101, price: 70 },
			{ index: 88, price: 1 },
		],
	});
});

it("opens storage empty and keeps it until it closes", () => {
	const { session, hear } = withBag();
	const row = { index: 1, ITID: 501, count: 5 };
	hear(serverPacket("storageListNormalType", { list: [row] }));
	hear(serverPacket("storageListEquipType", { list: [SWORD] }));
	hear(serverPacket("ZC_ADD_ITEM_TO_STORE", { index: 1, amount: 2 }));
	// Adding to an index that is there sums up, 5 + 2 = 7. Equipment comes without a count and
	// stands for 1.
	expect([...session.storage.values()].map(({ amount }) => amount)).toEqual([7, 1]);
	// Taking from an index that storage lacks changes nothing but still reports the storage as it
	// is.
	expect(hear(serverPacket("storageTaken", { index: 40, amount: 1 }))).toMatchObject([{ type: "storage" }]);
	// All 7 are taken, so the row goes and the sword alone is left.
	hear(serverPacket("storageTaken", { index: 1, amount: 7 }));
	expect(session.storage.size).toBe(1);
	expect(hear(serverPacket("storageClosed"))).toMatchObject([{ type: "storageClose" }]);
	expect(session).toMatchObject({ storageActive: false, storage: new Map() });
});

it("puts a card into equipment, and never takes it from the bag twice", () => {
	const { session, hear, say, amountAt, events } = withBag();
	const insert = { type: "cardInsert", index: 3, equipmentIndex: 5 } as const;
	// An insertion needs the server's list of candidates first. Without one nothing is sent, and
	// the window hears of the failure through cardResult.
	expect(say(insert)).toBeNull();
	expect(events.at(-1)).toMatchObject({ type: "cardResult", success: false });
	// Index 2 holds an item of type 0, not a card, so the question is not even sent.
	expect(say({ type: "cardList", index: 2 })).toBeNull();
	expect(say({ type: "cardList", index: 3 })).toEqual([0x7a, 1, 3, 0]);
	expect(hear(serverPacket("cardCandidates", { items: [{ index: 5 }] }))[0]).toMatchObject({
		cardId: 4005,
		indices: [5],
	});
	// After the packet's number come the card's index and the equipment's, each in two bytes with
	// the low one first. The second attempt gives null, because the first is still waiting for its
	// result.
	expect(say(insert)).toEqual([0x7c, 1, 3, 0, 5, 0]);
	expect(say(insert)).toBeNull();
	// The loss packet takes the card from the bag, 2 to 1. The result that follows must therefore
	// not take another one.
	hear(serverPacket("itemLost", { index: 3, amount: 1 }));
	// A result for equipment 4 does not match the insertion that was asked for, so it is ignored
	// and the wait for 5 goes on.
	expect(hear(serverPacket("cardInserted", { equipmentIndex: 4, cardIndex: 3 }))).toEqual([]);
	hear(serverPacket("cardInserted", { equipmentIndex: 5, cardIndex: 3 }));
	// Card 4005 goes into the first free slot, behind 4001, and the amount stays at 1.
	expect(session.inventory.get(5)?.cards).toEqual([4001, 4005, 0, 0]);
	expect(amountAt(3)).toBe(1);
	say({ type: "cardList", index: 3 });
	hear(serverPacket("cardCandidates", { items: [{ index: 5 }] }));
	// Candidates grow stale: after thirty seconds the same choice is no longer sent.
	vi.advanceTimersByTime(30_000);
	expect(say(insert)).toBeNull();
});

it("takes forging materials when the result arrives, and only once", () => {
	const { hear, say, amountAt, events } = withBag();
	// Item 1000 lies in two rows, so taking two of them has to reach across rows.
	const items = [
		{ index: 6, ITID: 1000, count: 1 },
		{ index: 7, ITID: 1000, count: 2 },
		{ index: 8, ITID: 994, count: 1 },
	];
	hear(serverPacket("inventorylistnormalType", { items }));
	hear(serverPacket("produceMenu", { items: [{ itemId: 1201 }] }));
	const choice: NewCommand = { type: "skillMenuChoice", menuId: 1, choice: 0, materials: [1000, 1000, 994] };
	// Menu 9 is not the one that is open, which is menu 1. Nothing is sent, and the window that
	// asked is told to close.
	expect(say({ ...choice, menuId: 9 })).toBeNull();
	expect(events.at(-1)).toMatchObject({ type: "skillMenuClosed", menuId: 9 });
	// 994 and 995 both count as element stones, of which one is allowed. The error leaves the menu
	// open, so the next choice still goes out.
	expect(() => say({ ...choice, materials: [994, 995, 0] })).toThrow("Hanya satu batu elemen boleh digunakan.");
	// Each number takes two bytes, the low one first: 0xb1 4 is item 1201, 0xe8 3 is 1000 and 0xe2
	// 3 is 994.
	expect(say(choice)).toEqual([0x8e, 1, 0xb1, 4, 0xe8, 3, 0xe8, 3, 0xe2, 3]);
	// Sending takes nothing yet; materials leave the bag when the result comes.
	expect(amountAt(8)).toBe(1);
	// Result 1 is a failure and costs the materials all the same. The first 1000 empties row 6,
	// the second brings row 7 from 2 to 1, and 994 empties row 8.
	expect(hear(serverPacket("produceResult", { result: 1, itemId: 1201 })).at(-1)).toMatchObject({ success: false });
	expect([amountAt(6), amountAt(7), amountAt(8)]).toEqual([undefined, 1, undefined]);
	// These results answer no remembered craft. They are reported, 2 as a success and 8 as a
	// failure, but row 7 keeps its 1.
	expect(hear(serverPacket("produceResult", { result: 2, itemId: 1201 }))).toMatchObject([{ success: true }]);
	expect(hear(serverPacket("produceResult", { result: 8, itemId: 1201 }))).toMatchObject([{ success: false }]);
	expect(amountAt(7)).toBe(1);
});

// No materials become three zeros, and a zero between others keeps its place. Three pieces of 1000
// fail because the two rows hold 1 + 1 = 2. A list of two entries or an item that is no forging
// material is refused before amounts matter.
it.each([
	[undefined, [0, 0, 0]],
	[
		[1000, 0, 994],
		[1000, 0, 994],
	],
	[[1000, 1000, 1000], "Bahan forging tidak mencukupi dalam Beg."],
	[[1000, 0], "Pilih sehingga tiga bahan forging yang sah."],
	[[501, 0, 0], "Pilih sehingga tiga bahan forging yang sah."],
])("checks forging materials %j", (materials, expected) => {
	const bag = [
		{ itemId: 1000, amount: 1 },
		{ itemId: 1000, amount: 1 },
		{ itemId: 994, amount: 3 },
	];
	const check = () => forgeMaterials(bag, materials);
	// A text in the table is the error expected; an array is the result.
	if (typeof expected === "string") expect(check).toThrow(expected);
	else expect(check()).toEqual(expected);
});
