// What the server tells of stores that buy.

import { packet } from "../../client-packet";
import type { MapSession } from "../../map-session";
import { type PacketReader, reading } from "../../protocol";
import { type Fields, HV_TCP_DATA, type Layout } from "../../tables";
import { ifWhole, number, numberAt, textAt, u16, u32 } from "../../wire";
import { take } from "../bag";
import { type BuyingStore, buyingEvent, keepsStore, leaveStores, nextSerial, type Wanted } from "./state";

const { buyingStoreSlots, buyingStoreSkill } = HV_TCP_DATA.limits;
const REFUSE_TRADE = 4;

export const storeNumber = (value: unknown, low: number, high: number): number =>
	number(value, low, high, "Nilai Buying Store tidak sah.");

/** A keeper who went, or took the sign down. */
export function signGone(session: MapSession, id: number): undefined {
	const { buying } = session;
	const { shop, pending } = buying;
	// An open list falls with its keeper, and so does a question for it. A pending sale stays, as
	// its confirmations are matched by bag index and not by keeper.
	if (shop?.ownerId === id) buying.shop = null;
	if (pending?.kind === "list" && pending.target === id) buying.pending = null;
	delete buying.boards[id];
	buyingEvent(session, { reason: "boardGone", id });
}

/** The dead keep no store; the server has closed it without a list to say so. */
export function died({ buying }: MapSession): void {
	// No event is sent here; the caller has to send one afterwards, which it does through
	// signGone.
	leaveStores(buying);
	buying.ignoreOwnAck = true;
}

/** The permit or the skill has not worked, and no store will be offered. */
function startFailed(session: MapSession): void {
	session.buying.pending = null;
	buyingEvent(session, { reason: "closed" });
}

export function skillFailed(session: MapSession, skill: number): void {
	// The same skill failing at another time, with no start pending, changes nothing here.
	if (skill === buyingStoreSkill && session.buying.pending?.kind === "start") startFailed(session);
}

const permitUsed =
	({ fields }: Layout): PacketReader =>
	(session, b) => {
		// A layout without an AID field cannot say whose use it was, so the answer is taken as the
		// player's own.
		const own = !fields.AID || numberAt(b, fields.AID) === session.account;
		// Result 0 is the failure. A success changes nothing yet: the start stays pending until
		// the offer with the number of slots arrives.
		if (own && !numberAt(b, fields.result) && session.buying.pending?.kind === "start") startFailed(session);
		return false;
	};

function listOf(b: Uint8Array, head: Layout, row: Layout): Omit<BuyingStore, "title" | "token" | "uid"> {
	// The number of rows follows from the length alone. With a head of 16 bytes and rows of 10, 36
	// bytes make 2 rows, while 41 would make 2.5 and are refused; a packet shorter than its head
	// gives a negative count and is refused as well.
	const count = (b.length - head.size) / row.size;
	if (!Number.isInteger(count) || count < 0 || count > buyingStoreSlots)
		throw new Error("Senarai Buying Store tidak sah.");
	const items = Array.from({ length: count }, (_, place): Wanted => {
		// Field places are relative to their row, so each read is shifted by the head and the rows
		// before it: with the sizes 16 and 10, the third row starts at 36.
		const at = head.size + place * row.size;
		const { itemId, amount, price, itemType } = row.fields;
		return {
			itemId: numberAt(b, itemId, at),
			amount: numberAt(b, amount, at),
			price: numberAt(b, price, at),
			typeId: numberAt(b, itemType, at),
		};
	});
	const budget = numberAt(b, head.fields.zenyLimit);
	return { ownerId: numberAt(b, head.fields.AID), budget, items };
}

const ownList =
	(head: Layout, row: Layout): PacketReader =>
	(session, b) => {
		const { buying, account } = session;
		const list = listOf(b, head, row);
		// The list is read before this check, so a malformed one throws even when it would have
		// been ignored.
		if (list.ownerId !== account || buying.ignoreOwnAck) return undefined;
		const title = buying.draftTitle || "Buying Store saya";
		buying.own = { ...list, uid: 0, title, token: nextSerial(buying) };
		// The draft has become the store. Its slots and number go together with the request, so
		// the same form cannot be sent again.
		Object.assign(buying, { pending: null, slots: 0, draftId: null });
		return buyingEvent(session, { reason: "own" });
	};

const theirList =
	(head: Layout, row: Layout): PacketReader =>
	(session, b) => {
		const { buying } = session;
		const list = listOf(b, head, row);
		// Only the list that is being waited for counts. One for another keeper, or one that comes
		// after the question was dropped, must not open a shop over what the player is doing now.
		if (buying.pending?.kind !== "list" || buying.pending.target !== list.ownerId) return undefined;
		const title = buying.boards[list.ownerId] || "Buying Store";
		// The uid and the fresh token are what a sale must name later; the title comes from the
		// sign, with a fallback when that is missing or empty.
		buying.shop = { ...list, uid: numberAt(b, head.fields.storeId), title, token: nextSerial(buying) };
		buying.pending = null;
		return buyingEvent(session, { reason: "shop" });
	};

function bought(session: MapSession, b: Uint8Array, fields: Fields): undefined {
	const { own } = session.buying;
	if (!own) return;
	const [itemId, amount] = [numberAt(b, fields.itemId), numberAt(b, fields.amount)];
	const wanted = own.items.find((item) => item.itemId === itemId);
	// The amount never falls below zero: 5 bought where 3 were still wanted leaves 0. The row
	// itself stays in the list.
	if (wanted) wanted.amount = Math.max(0, wanted.amount - amount);
	// What is left to spend is taken from the packet and not worked out from price and amount, so
	// it cannot drift from the server's count.
	own.budget = numberAt(b, fields.zenyLimit);
	buyingEvent(session, { reason: "purchase", itemId, amount });
}

/** Only this takes what was sold out of the bag. */
function sold(session: MapSession, b: Uint8Array): undefined {
	const { buying, inventory } = session;
	const [index, amount, price] = [u16(b, 2), u16(b, 4), u32(b, 6)];
	const item = inventory.get(index);
	// Checked before anything is changed: a place that is empty, an amount of 0 or more than is
	// held throws and leaves the bag and the pending sale as they were.
	if (!item || !amount || item.amount < amount) throw new Error("Stok jualan Buying Store tidak sepadan.");
	take(inventory, item, amount);
	session.inventoryEvent();
	const { pending } = buying;
	if (pending?.items) {
		// Each confirmation speaks of one bag row. After a sale of rows 5 and 9, the one for 5
		// leaves 9 pending, and the one for 9 ends the request.
		pending.items = pending.items.filter((row) => row.index !== index);
		if (!pending.items.length) buying.pending = null;
	}
	// The amounts and the budget in the list are out of date after a sale, so the player has to
	// ask for it again before selling more.
	buying.shop = null;
	buyingEvent(session, { reason: "sold", index, itemId: item.itemId, amount, price });
}

/** Who keeps a store can neither trade nor say so: a stranger's question would only lock them up. */
const noTrade: PacketReader = ({ buying, write }) => {
	// After a timeout keepsStore no longer counts the request, so trade questions are not refused
	// for its sake.
	if (!keepsStore(buying)) return false;
	write(packet("TradeAck", "B", [REFUSE_TRADE]));
	return undefined;
};

export const storeReaders = {
	ZC_REQ_EXCHANGE_ITEM: noTrade,
	useItemAckType: reading(["PACKET_ZC_USE_ITEM_ACK"], permitUsed),
	"0x810": (session: MapSession, b: Uint8Array): undefined => {
		const { buying } = session;
		const slots = storeNumber(b[2], 1, buyingStoreSlots);
		const draftId = nextSerial(buying);
		// A new offer starts afresh: the draft gets its number, and ignoreOwnAck is lifted so that
		// the list of the store about to open will be accepted.
		Object.assign(buying, { slots, draftId, pending: null, shop: null, ignoreOwnAck: false });
		buyingEvent(session, { reason: "prepare" });
	},
	"0x812": (session: MapSession, b: Uint8Array): undefined => {
		// A refused opening ends the draft as well, so the player has to begin again with the
		// permit or the skill.
		Object.assign(session.buying, { slots: 0, draftId: null, pending: null, shop: null });
		buyingEvent(session, { reason: "error", result: u16(b, 2), weight: u32(b, 4) });
	},
	ZC_BUYING_STORE_ENTRY: reading(["PACKET_ZC_BUYING_STORE_ENTRY"], ({ fields }) => (session, b) => {
		const id = numberAt(b, fields.makerAID);
		session.buying.boards[id] = ifWhole(textAt(b, fields.storeName));
		return buyingEvent(session, { reason: "board", id });
	}),
	ZC_DISAPPEAR_BUYING_STORE_ENTRY: reading(
		["PACKET_ZC_DISAPPEAR_BUYING_STORE_ENTRY"],
		({ fields }) =>
			(session, b) =>
				signGone(session, numberAt(b, fields.makerAID)),
	),
	ZC_MYITEMLIST_BUYING_STORE: reading(
		["PACKET_ZC_MYITEMLIST_BUYING_STORE", "PACKET_ZC_MYITEMLIST_BUYING_STORE_sub"],
		ownList,
	),
	ZC_ACK_ITEMLIST_BUYING_STORE: reading(
		["PACKET_ZC_ACK_ITEMLIST_BUYING_STORE", "PACKET_ZC_ACK_ITEMLIST_BUYING_STORE_sub"],
		theirList,
	),
	buyingStoreUpdateItemType: reading(
		["PACKET_ZC_UPDATE_ITEM_FROM_BUYING_STORE"],
		({ fields }) =>
			(session, b) =>
				bought(session, b, fields),
	),
	"0x81a": (session: MapSession, b: Uint8Array): undefined => {
		// The store is over on the server's word, whatever the result, which is only passed on.
		Object.assign(session.buying, { own: null, pending: null, slots: 0, draftId: null });
		buyingEvent(session, { reason: "completed", result: u16(b, 2) });
	},
	"0x81c": sold,
	ZC_FAILED_TRADE_BUYING_STORE_TO_SELLER: reading(
		["PACKET_ZC_FAILED_TRADE_BUYING_STORE_TO_SELLER"],
		({ fields }) =>
			(session, b) => {
				// A refusal ends the whole sale, including rows not yet confirmed. What was
				// confirmed before has already left the bag and stays out.
				Object.assign(session.buying, { pending: null, shop: null });
				const [result, itemId] = [numberAt(b, fields.result), numberAt(b, fields.itemId)];
				return buyingEvent(session, { reason: "error", result, itemId });
			},
	),
};
