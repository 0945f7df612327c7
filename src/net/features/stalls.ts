// Players' own shops: a stall's goods come from its keeper's cart, and its sign hangs over the keeper's head.

import { copyOf } from "../../shell/copy-of";
import { packet } from "../client-packet";
import type { ClientCommand } from "../commands";
import type { NewEvent } from "../events";
import type { MapSession } from "../map-session";
import { type PacketReader, type ProtocolFeature, reading } from "../protocol";
import type { Layout } from "../tables";
import { ID, ifWhole, numberAt, STACK, textBetween, u16, u32 } from "../wire";
import { LAST_IN_CART } from "./cart";
import { dealings } from "./dealings";
import { dealNumber, goodsAt, isTitle, TITLE_BYTES, type Ware } from "./goods";

export interface Stall {
	/** The keeper's account. */
	ownerId: number;
	/** The server's number for this opening of it; 0 for the own one. */
	uid: number;
	title: string;
	items: Ware[];
}

/** What one asks for a thing in the own cart. */
interface Offer {
	index: number;
	amount: number;
	price: number;
}

declare module "../events" {
	interface ServerEvents {
		/** The Vending skill has worked: this many wares may be laid out. */
		vendingPrepare: { slots: number };
		/** A sign that is no valid text is empty. */
		vendingBoard: { id: number; title: string };
		vendingBoardGone: { id: number };
		/** Now, and again after each sale. */
		vendingOwn: { shop: Stall };
		vendingShop: { shop: Stall };
		/** 0 bought, 1 too dear, 2 too heavy, 4 sold out, 5 in a trade, 6 the stall has changed, 7 it is closed. */
		vendingResult: { result: number; index: number; amount: number };
		/** 0 is open. */
		vendingOpenResult: { result: number };
		/** The player has closed the own stall. */
		vendingCloseSent: object;
	}
}
declare module "../commands" {
	interface ClientCommands {
		vendingOpen: { title: string; items: Offer[] };
		vendingCancel: object;
		vendingClose: object;
		vendingList: { target: number };
		vendingBuy: { target: number; uid: number; index: number; amount: number };
	}
}
declare module "../map-session" {
	interface MapSession {
		stalls: {
			/** Above 0 from the skill until the player opens the stall or thinks better of it. */
			slots: number;
			own: Stall | null;
			/** Whose wares the player looks at. */
			shown: Stall | null;
			/** Titles by keeper. */
			boards: Map<number, string>;
			draftTitle: string;
		};
	}
}

/** The skill with which one opens a stall. */
export const VENDING = 41;
const MOST_SLOTS = 12;
const HEAD_BYTES = 85;
const MAX_PRICE = 1_000_000_000;

const wares = (b: Uint8Array, head: Layout, { size, fields }: Layout): Ware[] => {
	if (b.length < head.size || (b.length - head.size) % size) throw new Error("Senarai vending tidak sah.");
	const items: Ware[] = [];
	for (let at = head.size; at < b.length; at += size)
		items.push({
			...goodsAt(b, fields, at),
			index: numberAt(b, fields.index, at),
			price: numberAt(b, fields.price, at),
		});
	return items;
};

const theirs =
	(head: Layout, row: Layout): PacketReader =>
	({ stalls }, b) => {
		const items = wares(b, head, row);
		const ownerId = numberAt(b, head.fields.AID);
		const title = stalls.boards.get(ownerId) || "Vending";
		stalls.shown = { ownerId, uid: numberAt(b, head.fields.venderId), title, items };
		return { type: "vendingShop", shop: copyOf(stalls.shown) };
	};

const own =
	(head: Layout, row: Layout): PacketReader =>
	({ stalls }, b) => {
		const items = wares(b, head, row);
		const title = stalls.draftTitle || "Kedai saya";
		stalls.own = { ownerId: numberAt(b, head.fields.AID), uid: 0, title, items };
		stalls.slots = 0;
		return { type: "vendingOwn", shop: copyOf(stalls.own) };
	};

function sold({ stalls: { own } }: MapSession, index: number, amount: number): NewEvent | undefined {
	if (!own) return undefined;
	const ware = own.items.find((item) => item.index === index);
	if (ware) ware.amount = Math.max(0, ware.amount - amount);
	return { type: "vendingOwn", shop: copyOf(own) };
}

function close(session: MapSession): Uint8Array {
	const bytes = packet("CloseVending");
	session.stalls.own = null;
	session.emit({ type: "vendingCloseSent" });
	return bytes;
}

/** What was offered is no longer wanted. */
function giveBack({ stalls }: MapSession): Uint8Array {
	stalls.slots = 0;
	return packet("OpenVending", `H${TITLE_BYTES}sB`, [HEAD_BYTES, "", 0]);
}

function signGone({ stalls }: MapSession, id: number): NewEvent {
	stalls.boards.delete(id);
	if (stalls.shown?.ownerId === id) stalls.shown = null;
	return { type: "vendingBoardGone", id };
}

function openStall({ title, items }: ClientCommand<"vendingOpen">, session: MapSession): Uint8Array {
	const { stalls, cart } = session;
	if (!stalls.slots || stalls.own || dealings(session).trade) throw new Error("Gunakan skill Vending dahulu.");
	const sign = String(title ?? "").trim();
	if (!isTitle(sign) || !Array.isArray(items) || !items.length || items.length > stalls.slots)
		throw new Error("Tajuk/slot vending tidak sah.");
	const row: number[] = [];
	const laidOut = new Set<number>();
	for (const { index, amount, price } of items) {
		row.push(dealNumber(index, 2, LAST_IN_CART), dealNumber(amount, 1, STACK), dealNumber(price, 0, MAX_PRICE));
		const item = cart.get(index);
		if (laidOut.has(index) || !item?.identified || item.damaged || item.amount < amount)
			throw new Error("Item cart sudah berubah atau tidak boleh dijual.");
		laidOut.add(index);
	}
	const format = `H${TITLE_BYTES}sB${"HHI".repeat(items.length)}`;
	const bytes = packet("OpenVending", format, [HEAD_BYTES + 8 * items.length, sign, 1, ...row]);
	stalls.draftTitle = sign;
	stalls.slots = 0;
	return bytes;
}

function buy({ target, uid, index, amount }: ClientCommand<"vendingBuy">, session: MapSession): Uint8Array {
	const { stalls } = session;
	dealNumber(index, 2, LAST_IN_CART);
	dealNumber(amount, 1, STACK);
	const { shown } = stalls;
	const ware = shown?.ownerId === target && shown.uid === uid && shown.items.find((item) => item.index === index);
	if (!ware || ware.amount < amount || dealings(session).trade)
		throw new Error("Kedai atau stok sudah berubah. Buka semula kedai.");
	const bytes = packet("PurchaseReq2", "HIIHH", [16, target, uid, amount, index]);
	stalls.shown = null;
	return bytes;
}

export const stalls: ProtocolFeature = {
	begins(session) {
		session.stalls = { slots: 0, own: null, shown: null, boards: new Map(), draftTitle: "" };
	},
	leaves({ stalls }) {
		Object.assign(stalls, { slots: 0, own: null, shown: null });
		stalls.boards.clear();
	},
	/** The skill was used again and refused: the player's draft is gone, and an offer that stood would block all else. */
	watches: (next) => (session, event) => {
		if (event.type === "skillFail" && event.skill === VENDING && session.stalls.slots) session.write(giveBack(session));
		next(session, event);
	},
	reads: {
		"0x12d": ({ stalls }, b) => {
			stalls.slots = Math.min(MOST_SLOTS, u16(b, 2));
			return { type: "vendingPrepare", slots: stalls.slots };
		},
		"0x131": ({ stalls }, b) => {
			const id = u32(b, 2);
			const title = ifWhole(textBetween(b, 6, b.length));
			stalls.boards.set(id, title);
			return { type: "vendingBoard", id, title };
		},
		"0x132": (session, b) => signGone(session, u32(b, 2)),
		ZC_PC_PURCHASE_ITEMLIST_FROMMC: reading(
			["PACKET_ZC_PC_PURCHASE_ITEMLIST_FROMMC", "PACKET_ZC_PC_PURCHASE_ITEMLIST_FROMMC_sub"],
			theirs,
		),
		ZC_PC_PURCHASE_MYITEMLIST: reading(
			["PACKET_ZC_PC_PURCHASE_MYITEMLIST", "PACKET_ZC_PC_PURCHASE_MYITEMLIST_sub"],
			own,
		),
		"0x135": ({ stalls }, b) => {
			stalls.shown = null;
			return { type: "vendingResult", result: b[6]!, index: u16(b, 2), amount: u16(b, 4) };
		},
		"0xa28": ({ stalls }, b) => {
			const result = b[2]!;
			if (result) stalls.slots = 0;
			return { type: "vendingOpenResult", result };
		},
		ZC_DELETEITEM_FROM_MCSTORE: (session, b) => sold(session, u16(b, 2), u16(b, 4)),
	},
	writes: {
		vendingOpen: openStall,
		vendingCancel: (_command, session) => {
			if (!session.stalls.slots) throw new Error("Gunakan skill Vending dahulu.");
			return giveBack(session);
		},
		vendingClose: (_command, session) => close(session),
		vendingList: ({ target }, session) => {
			const { trade, stall } = dealings(session);
			if (trade || stall) throw new Error("Tutup transaksi sedia ada dahulu.");
			if (dealNumber(target, 1, ID) === session.account) throw new Error("Pilih kedai pemain lain.");
			session.stalls.shown = null;
			return packet("VendingListReq", "I", [target]);
		},
		vendingBuy: buy,
	},
};
