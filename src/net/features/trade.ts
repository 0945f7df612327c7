// A trade between two players, face to face. The server owns both offers; this is what it has told of them.

import { copyOf } from "../../shell/copy-of";
import { packet } from "../client-packet";
import type { ClientCommand } from "../commands";
import type { NewEvent } from "../events";
import type { MapSession } from "../map-session";
import { type ProtocolFeature, reading } from "../protocol";
import type { Fields } from "../tables";
import { ID, ifWhole, LAST_INDEX, numberAt, STACK, textAt, u16 } from "../wire";
import { type ServerItem, take } from "./bag";
import { dealings } from "./dealings";
import { dealNumber, type Goods, goodsAt, itemSignature } from "./goods";

export interface Trade {
	/** A new one for each request, invitation and beginning. */
	tradeId: number;
	/** Rises with every change of either offer, so that nobody agrees to what they haven't seen. */
	offerVersion: number;
	/** Asked, being asked, answered, under way, being called off. */
	status: "requesting" | "invited" | "waiting" | "active" | "cancelling";
	partnerId: number;
	/** Empty where nobody has told it. */
	name: string;
	/** As the bag held them, each with the amount that is offered. */
	ownItems: ServerItem[];
	/** What is alike stands in one row. */
	otherItems: (Goods & { identity: string })[];
	ownZeny: number;
	otherZeny: number;
	ownLocked: boolean;
	otherLocked: boolean;
	/** What has been put in and isn't confirmed yet. */
	pending: { index: number; amount: number; item: ServerItem } | null;
	lockPending: boolean;
	committing: boolean;
}

/** Meant for one trade, and a commit for one state of its offers: whatever else is open by then, it is dropped. */
interface Meant {
	tradeId?: number;
	offerVersion?: number;
}

declare module "../events" {
	interface ServerEvents {
		tradeState: { trade: Trade };
		/** "request": 0 too far, 1 not there, 2 failed, 4 refused, 5 busy. "complete": 0 done, others failed. */
		tradeClosed: { result: number; reason: "request" | "cancel" | "complete" };
		/** What was put in last stays out: 1 too heavy for them, 2 not for trading, 3 their bag is full, 4 too many. */
		tradeError: { result: number };
	}
}
declare module "../commands" {
	interface ClientCommands {
		tradeRequest: { target: number; name: string };
		tradeReply: Meant & { accept: boolean };
		tradeCancel: Meant;
		tradeAdd: Meant & { index: number; amount: number };
		/** The whole sum, not what is added to it. */
		tradeZeny: Meant & { amount: number };
		tradeLock: Meant;
		tradeCommit: Meant;
	}
}
declare module "../map-session" {
	interface MapSession {
		trade: Trade | null;
		tradeSerial: number;
		/** The own sum as the server has taken it, and the later ones that it hasn't answered yet. */
		tradeZeny: { taken: number; asked: number[] };
	}
}

const ACCEPT = 3;
const REFUSE = 4;
/** In place of an index in the bag. */
const MONEY = 0;
const MAX_KINDS = 10;
const MAX_ZENY = 2_000_000_000;
const ANSWER_MS = 10_000;
const FAILED = 2;
const CALLED_OFF = 4;

function newTrade(session: MapSession, status: Trade["status"], partnerId: number, name: string): void {
	session.tradeSerial += 1;
	session.tradeZeny = { taken: 0, asked: [] };
	session.trade = {
		tradeId: session.tradeSerial,
		offerVersion: 0,
		status,
		partnerId,
		name,
		ownItems: [],
		otherItems: [],
		ownZeny: 0,
		otherZeny: 0,
		ownLocked: false,
		otherLocked: false,
		pending: null,
		lockPending: false,
		committing: false,
	};
}

function tradeEvent(session: MapSession): undefined {
	if (session.trade) session.emit({ type: "tradeState", trade: copyOf(session.trade) });
}

function close(session: MapSession, reason: "request" | "cancel" | "complete", result: number): NewEvent {
	session.trade = null;
	return { type: "tradeClosed", result, reason };
}

/** Only the server can end these two. Without its answer, the trade would keep the player from everything else. */
function awaitAnswer(session: MapSession, trade: Trade, status: "waiting" | "cancelling", accepted = false): void {
	trade.status = status;
	setTimeout(() => {
		if (session.trade === trade && trade.status === status)
			session.emit(accepted ? close(session, "request", FAILED) : close(session, "cancel", CALLED_OFF));
	}, ANSWER_MS);
	tradeEvent(session);
}

function answered(session: MapSession, partnerId: number, result: number): NewEvent | undefined {
	const { trade } = session;
	if (result === ACCEPT) {
		newTrade(session, "active", partnerId, trade?.name ?? "");
		return tradeEvent(session);
	}
	// Two who ask each other at once are both refused as busy, and each still holds the other's invitation, or sits at the
	// table by the time a slow line brings it. Whoever keeps a store that buys has refused without having been asked.
	const isLate = !trade || trade.status === "invited" || trade.status === "active";
	return isLate ? undefined : close(session, "request", result);
}

function partnerAdded(session: MapSession, b: Uint8Array, fields: Fields): undefined {
	const { trade } = session;
	if (trade?.status !== "active") return;
	const goods = goodsAt(b, fields);
	if (goods.itemId) {
		const identity = itemSignature(goods);
		const alike = trade.otherItems.find((item) => item.identity === identity);
		if (alike) alike.amount += goods.amount;
		else trade.otherItems.push({ ...goods, identity });
	} else trade.otherZeny = goods.amount;
	trade.offerVersion += 1;
	tradeEvent(session);
}

/** The server says nothing more of what went from the bag into the offer, only of what comes back. */
function putIn(session: MapSession, trade: Trade, { index, amount, item }: NonNullable<Trade["pending"]>): void {
	const held = session.inventory.get(index);
	if (held?.itemId !== item.itemId || held.amount < amount) throw new Error("Bag berubah semasa trade.");
	const offered = trade.ownItems.find((one) => one.index === index);
	if (offered) offered.amount += amount;
	else trade.ownItems.push({ ...item, amount });
	take(session.inventory, held, amount);
	session.inventoryEvent();
	trade.offerVersion += 1;
}

/** Several sums may be under way. Of a refused one nothing shows once a later one stands there. */
function moneyAnswered({ tradeZeny }: MapSession, trade: Trade, isTaken: boolean): void {
	const { taken, asked } = tradeZeny;
	const sum = asked.shift() ?? taken;
	if (isTaken) tradeZeny.taken = sum;
	else if (!asked.length && trade.ownZeny !== taken) {
		trade.ownZeny = taken;
		trade.offerVersion += 1;
	}
}

function ownAnswered(session: MapSession, index: number, result: number): undefined {
	const { trade } = session;
	if (!trade) return;
	const { pending } = trade;
	if (index === MONEY) moneyAnswered(session, trade, !result);
	else if (pending?.index === index) {
		trade.pending = null;
		if (!result) putIn(session, trade, pending);
	}
	if (result) session.emit({ type: "tradeError", result });
	tradeEvent(session);
}

/** Hands the trade to the command that means it; for another trade the command is dropped. */
const meant =
	<Kind extends "tradeReply" | "tradeCancel" | "tradeAdd" | "tradeZeny" | "tradeLock" | "tradeCommit">(
		write: (command: ClientCommand<Kind>, trade: Trade | null, session: MapSession) => Uint8Array | null,
	) =>
	(command: ClientCommand<Kind>, session: MapSession): Uint8Array | null => {
		const { trade } = session;
		const other = command.tradeId !== undefined && command.tradeId !== trade?.tradeId;
		return other ? null : write(command, trade, session);
	};

function underWay(trade: Trade | null): Trade {
	if (trade?.status !== "active" || trade.committing) throw new Error("Trade belum sedia.");
	return trade;
}

function open(given: Trade | null): Trade {
	const trade = underWay(given);
	if (trade.ownLocked || trade.lockPending || trade.pending)
		throw new Error("Tawaran dikunci atau sedang menunggu server.");
	return trade;
}

export const trade: ProtocolFeature = {
	begins(session) {
		session.trade = null;
		session.tradeSerial = 0;
		session.tradeZeny = { taken: 0, asked: [] };
	},
	leaves(session) {
		session.trade = null;
	},
	reads: {
		ZC_REQ_EXCHANGE_ITEM: reading(["PACKET_ZC_REQ_EXCHANGE_ITEM"], ({ fields }) => (session, b) => {
			const name = ifWhole(textAt(b, fields.requesterName));
			newTrade(session, "invited", numberAt(b, fields.targetId), name);
			return tradeEvent(session);
		}),
		ZC_ACK_EXCHANGE_ITEM: reading(
			["PACKET_ZC_ACK_EXCHANGE_ITEM"],
			({ fields }) =>
				(session, b) =>
					answered(session, numberAt(b, fields.targetId), numberAt(b, fields.result)),
		),
		ZC_ADD_EXCHANGE_ITEM: reading(
			["PACKET_ZC_ADD_EXCHANGE_ITEM"],
			({ fields }) =>
				(session, b) =>
					partnerAdded(session, b, fields),
		),
		"0xea": (session, b) => ownAnswered(session, u16(b, 2), b[4]!),
		"0xec": (session, b) => {
			const { trade } = session;
			if (trade && b[2]) trade.otherLocked = true;
			else if (trade) {
				trade.ownLocked = true;
				trade.lockPending = false;
			}
			return tradeEvent(session);
		},
		"0xee": (session) => close(session, "cancel", CALLED_OFF),
		"0xf0": (session, b) => close(session, "complete", b[2]!),
		"0xf1": (session) => {
			if (session.trade)
				Object.assign(session.trade, { ownLocked: false, otherLocked: false, lockPending: false, committing: false });
			return tradeEvent(session);
		},
	},
	writes: {
		tradeRequest({ target, name }, session) {
			if (session.trade || dealings(session).stall) throw new Error("Tutup transaksi sedia ada dahulu.");
			if (dealNumber(target, 1, ID) === session.account) throw new Error("Pilih pemain lain.");
			const bytes = packet("TradeRequest", "I", [target]);
			newTrade(session, "requesting", target, name);
			tradeEvent(session);
			return bytes;
		},
		tradeReply: meant(({ accept }, trade, session) => {
			if (trade?.status !== "invited") return null;
			const bytes = packet("TradeAck", "B", [accept ? ACCEPT : REFUSE]);
			awaitAnswer(session, trade, "waiting", accept);
			return bytes;
		}),
		tradeCancel: meant((_command, trade, session) => {
			if (!trade || trade.status === "cancelling") return null;
			const bytes = packet("TradeCancel");
			awaitAnswer(session, trade, "cancelling");
			return bytes;
		}),
		tradeLock: meant((_command, given, session) => {
			const trade = open(given);
			const bytes = packet("TradeOk");
			trade.lockPending = true;
			tradeEvent(session);
			return bytes;
		}),
		tradeZeny: meant(({ amount }, given, session) => {
			const trade = open(given);
			const bytes = packet("TradeAddItem", "HI", [MONEY, dealNumber(amount, 0, MAX_ZENY)]);
			session.tradeZeny.asked.push(amount);
			trade.ownZeny = amount;
			trade.offerVersion += 1;
			tradeEvent(session);
			return bytes;
		}),
		tradeAdd: meant(({ index, amount }, given, session) => {
			const trade = open(given);
			const bytes = packet("TradeAddItem", "HI", [dealNumber(index, 2, LAST_INDEX), dealNumber(amount, 1, STACK)]);
			const item = session.inventory.get(index);
			if (!item || item.wear || item.amount < amount) throw new Error("Item bag sudah berubah atau masih dipakai.");
			if (trade.ownItems.length >= MAX_KINDS && !trade.ownItems.some((one) => one.index === index))
				throw new Error("Trade maksimum 10 item.");
			trade.pending = { index, amount, item: copyOf(item) };
			tradeEvent(session);
			return bytes;
		}),
		tradeCommit: meant(({ offerVersion }, given, session) => {
			if (offerVersion !== undefined && offerVersion !== given?.offerVersion) return null;
			const trade = underWay(given);
			if (!trade.ownLocked || !trade.otherLocked || trade.pending)
				throw new Error("Kedua-dua tawaran mesti dikunci dahulu.");
			const bytes = packet("TradeCommit");
			trade.committing = true;
			tradeEvent(session);
			return bytes;
		}),
	},
};
