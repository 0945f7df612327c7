// Stores that buy: opening one, looking at those of others, and selling to them. Each request names what the player has
// seen, and is refused when that is no longer so.

import { canBeWanted, isPermit } from "../../../data/buying-stores";
import { packet, structured } from "../../client-packet";
import type { ClientCommand, ClientCommands } from "../../commands";
import type { MapSession } from "../../map-session";
import type { ProtocolFeature } from "../../protocol";
import { HV_TCP_DATA } from "../../tables";
import { FELL } from "../../unit-kinds";
import { ID, LAST_INDEX } from "../../wire";
import type { ServerItem } from "../bag";
import { ZENY } from "../character";
import { dealings } from "../dealings";
import { isTitle, looksOf } from "../goods";
import { died, signGone, skillFailed, storeNumber, storeReaders } from "./happenings";
import { ask, buyingEvent, keepsStore, leaveStores, noStores } from "./state";

interface FromSeller {
	ownerCharId: number;
}

/** A row of the bag as the player saw it, and what is to be done with things like it. */
export interface StoreRow {
	index: number;
	itemId: number;
	/**
	 * What storeSignature gave for the thing when the row was shown. It is worked out anew from
	 * the bag when the command comes, so any change in between makes the two strings differ.
	 */
	itemSignature: string;
	amount: number;
	/** For one. */
	price: number;
}

declare module "../../commands" {
	interface ClientCommands {
		/** By a permit in the bag, or else by the skill. */
		buyingStart: FromSeller & { index?: number; itemSignature?: string };
		buyingOpen: FromSeller & { draftId: number; title: string; budget: number; items: StoreRow[] };
		buyingList: FromSeller & { target: number };
		buyingSell: FromSeller & { target: number; uid: number; shopToken: number; items: StoreRow[] };
		/** The own store, what is being prepared, or whatever there is. */
		buyingClose: FromSeller & { ownToken?: number; draftId?: number };
		/** The player has waited long enough for an answer. */
		buyingTimeout: FromSeller;
	}
}

const { buyingStoreSlots, buyingStoreMaxAmount, buyingStoreMaxPrice, buyingStoreSkill, mailMaxZeny } =
	HV_TCP_DATA.limits;

/** A thing in the bag by all that may change about it. */
export const storeSignature = (item: ServerItem): string =>
	JSON.stringify([...looksOf(item), item.bound ?? 0, item.wear ?? 0]);

/** Only things without any history are bought unseen. */
export const eligible = (item: ServerItem | undefined): item is ServerItem =>
	item !== undefined &&
	canBeWanted(item.itemId) &&
	item.amount > 0 &&
	!(item.wear || item.bound || item.damaged || item.refine || item.options?.length || item.cards.some(Boolean));

type BuyingKind = Extract<keyof ClientCommands, `buying${string}`>;

/**
 * Lets a command through only for the character now in the session. One that was made for another
 * character gets null and changes nothing.
 */
const own =
	<Kind extends BuyingKind>(write: (command: ClientCommand<Kind>, session: MapSession) => Uint8Array | null) =>
	(command: ClientCommand<Kind>, session: MapSession): Uint8Array | null =>
		command.ownerCharId === session.charId ? write(command, session) : null;

/** One request at a time, and none in the middle of something else. */
const inTurn = <Kind extends BuyingKind>(
	write: (command: ClientCommand<Kind>, session: MapSession) => Uint8Array | null,
) =>
	own<Kind>((command, session) => {
		const { pending } = session.buying;
		// A list may be asked for again once buyingTimeout has marked the waiting list or sale as
		// uncertain; ask then replaces the old request. A start or an opening that has timed out
		// still blocks here until an answer or a close clears it.
		const asksAgain = command.type === "buyingList" && pending?.uncertain && ["list", "sell"].includes(pending.kind);
		if (pending && !asksAgain) throw new Error("Buying Store sedang menunggu server.");
		const { trade, stall, letter, storage, skillMenu, card, itemSkill } = dealings(session);
		if (trade || stall || letter || storage || skillMenu || card || itemSkill)
			throw new Error("Tutup transaksi sedia ada dahulu.");
		return write(command, session);
	});

/**
 * The index has to lie between 2 and LAST_INDEX, and a place with nothing in it gives undefined.
 * Callers must handle both an index out of range and an empty place.
 */
const bagRow = ({ inventory }: MapSession, index: number): ServerItem | undefined =>
	inventory.get(storeNumber(index, 2, LAST_INDEX));

function start({ index, itemSignature }: ClientCommand<"buyingStart">, session: MapSession): Uint8Array {
	const { buying, account, skills } = session;
	// With slots above 0 a draft is already being prepared, and a second start would compete with
	// it just as it would with an open store.
	if (buying.own || buying.slots) throw new Error("Buying Store sudah tersedia.");
	let bytes: Uint8Array;
	if (index === undefined) {
		// A skill that the character lacks counts as level 0 and is refused. Otherwise it is used
		// at the level held, on the player's own account.
		const level = skills.get(buyingStoreSkill)?.level ?? 0;
		if (level < 1) throw new Error("Gunakan lesen atau pelajari skill Buying Store dahulu.");
		bytes = packet("UseSkillToId", "HHI", [level, buyingStoreSkill, account]);
	} else {
		const permit = bagRow(session, index);
		// The signature is compared as well as the item number, because another thing may have
		// come to the same index since the player chose the permit.
		if (!permit || permit.amount < 1 || !isPermit(permit.itemId) || storeSignature(permit) !== itemSignature)
			throw new Error("Lesen Buying Store sudah berubah.");
		bytes = packet("UseItem", "HI", [index, account]);
	}
	// The request is noted only after the packet has been built, so a check that throws leaves
	// nothing pending that would block the next command.
	ask(session, { kind: "start" });
	return bytes;
}

function open(command: ClientCommand<"buyingOpen">, session: MapSession): Uint8Array | null {
	const { buying, zeny } = session;
	const { draftId, items } = command;
	// Each offer from the server gets a new draftId. A form filled in for an earlier offer, or
	// after the draft has ended, is dropped without a message.
	if (buying.draftId === null || draftId !== buying.draftId) return null;
	const title = String(command.title ?? "").trim();
	const budget = storeNumber(command.budget, 1, mailMaxZeny);
	// At least one row is needed, and no more than the server has granted for this draft.
	const filled = Array.isArray(items) && items.length > 0 && items.length <= buying.slots;
	if (!isTitle(title) || !filled || zeny === null || budget > zeny)
		throw new Error("Semak tajuk, bajet dan slot Buying Store.");
	// An item number may be asked for in one row only. Purchases are later booked by item number
	// alone, so two rows for the same item could not be told apart.
	const wanted = new Set<number>();
	for (const { index, itemId, itemSignature, amount, price } of items) {
		const item = bagRow(session, index);
		storeNumber(amount, 1, buyingStoreMaxAmount);
		storeNumber(price, 1, buyingStoreMaxPrice);
		const same = eligible(item) && item.itemId === itemId && storeSignature(item) === itemSignature;
		// What is held counts towards the limit: with 30 in the bag, a wish for 20 is checked as
		// 50 against buyingStoreMaxAmount. The price for one must fit the budget, but not price
		// times amount: a budget of 1000 allows 5 pieces at 600.
		if (!same || wanted.has(itemId) || item.amount + amount > buyingStoreMaxAmount || price > budget)
			throw new Error("Item atau jumlah Buying Store sudah berubah.");
		wanted.add(itemId);
	}
	const bytes = structured(
		"ReqOpenBuyingStore",
		"PACKET_CZ_REQ_OPEN_BUYING_STORE",
		{ zenyLimit: budget, result: 1, storeName: title },
		"PACKET_CZ_REQ_OPEN_BUYING_STORE_sub",
		items.map(({ itemId, amount, price }) => ({ itemId, amount, price })),
	);
	// The server's list of the own store is read without a title, so ownList takes it from here
	// when the opening is confirmed.
	buying.draftTitle = title;
	ask(session, { kind: "open" });
	return bytes;
}

function list({ target }: ClientCommand<"buyingList">, session: MapSession): Uint8Array {
	const { buying } = session;
	if (buying.own || buying.slots) throw new Error("Tutup kedai sendiri dahulu.");
	if (storeNumber(target, 1, ID) === session.account) throw new Error("Pilih kedai pemain lain.");
	const bytes = packet("ReqClickBuyingStore", "I", [target]);
	// The former list goes as soon as a new one is asked for. Until theirList has filled shop
	// again, sell finds none and returns null.
	buying.shop = null;
	ask(session, { kind: "list", target });
	return bytes;
}

function sell(command: ClientCommand<"buyingSell">, session: MapSession): Uint8Array | null {
	const { shop } = session.buying;
	const { items, target, uid, shopToken } = command;
	// The token changes with every list, even for the same keeper. Rows chosen from an older list
	// therefore end here, before their prices or amounts are looked at.
	if (!shop || shop.token !== shopToken || shop.ownerId !== target || shop.uid !== uid) return null;
	if (!Array.isArray(items) || !items.length || items.length > buyingStoreSlots)
		throw new Error("Pilih item untuk dijual.");
	const given = new Map<number, number>();
	// Amounts are summed by item number, while bag rows may occur only once each. Two stacks can
	// so serve one wish: if 10 are wanted, rows of 6 and 4 pass, and rows of 6 and 5 fail at the
	// second, with 11.
	const rows = new Set<number>();
	let total = 0;
	for (const { index, itemId, itemSignature, amount, price } of items) {
		const item = bagRow(session, index);
		storeNumber(amount, 1, buyingStoreMaxAmount);
		const wanted = shop.items.find((one) => one.itemId === itemId);
		const same = eligible(item) && item.itemId === itemId && storeSignature(item) === itemSignature;
		// An item that the store does not want has no price here, and undefined never equals the
		// number in the row, so it is refused too. After this check wanted is certain to exist.
		if (!same || wanted?.price !== price || rows.has(index) || item.amount < amount)
			throw new Error("Item atau harga jualan berubah. Semak semula kedai.");
		rows.add(index);
		given.set(itemId, (given.get(itemId) ?? 0) + amount);
		if (given.get(itemId)! > wanted.amount) throw new Error("Jumlah melebihi permintaan kedai.");
		total += amount * price;
	}
	// Both sides are checked on the sum of all rows: 6 at 100 and 5 at 100 make 1100, too much for
	// a store with 1000 left. The seller's money may not pass mailMaxZeny afterwards, and an
	// unknown balance refuses the sale.
	if (total > shop.budget || session.zeny === null || session.zeny + total > mailMaxZeny)
		throw new Error("Had bajet atau wallet tidak mencukupi.");
	// The same rows go into the packet and into the pending request, where each confirmation from
	// the server strikes one off by its bag index.
	const sold = items.map(({ index, itemId, amount }) => ({ index, itemId, amount }));
	const bytes = structured(
		"ReqTradeBuyingStore",
		"PACKET_CZ_REQ_TRADE_BUYING_STORE",
		{ AID: target, storeId: uid },
		"PACKET_CZ_REQ_TRADE_BUYING_STORE_sub",
		sold,
	);
	ask(session, { kind: "sell", items: sold });
	return bytes;
}

function close({ ownToken, draftId }: ClientCommand<"buyingClose">, session: MapSession): Uint8Array | null {
	const { buying } = session;
	// A number that is left out sets no condition. One that is given must match what is there now,
	// so a late click cannot close a newer store or draft.
	if (ownToken !== undefined && ownToken !== buying.own?.token) return null;
	if (draftId !== undefined && draftId !== buying.draftId) return null;
	// leaveStores would drop the pending sale and with it the rows still to be confirmed. This
	// holds after a timeout too; asking for a list again is then the way on.
	if (buying.pending?.kind === "sell") throw new Error("Tunggu status jualan atau semak kedai semula.");
	const bytes = packet("ReqCloseBuyingStore");
	leaveStores(buying);
	// A list of the own store may still be on its way. Without this mark ownList would bring back
	// the store that has just been closed; the next offer from the server lifts it.
	buying.ignoreOwnAck = true;
	buyingEvent(session, { reason: "closed" });
	return bytes;
}

/** What nobody does from behind a stall. Whatever ends something stays possible. */
const AWAY_FROM_STORE = [
	...(["move", "attack", "skill", "skillGround", "skillMenuChoice", "use", "npc"] as const),
	...(["equip", "unequip", "drop", "mailBegin", "cartPut", "cartGet"] as const),
	...(["tradeRequest", "tradeReply", "tradeAdd", "tradeZeny", "tradeLock", "tradeCommit"] as const),
	...(["vendingOpen", "vendingList", "vendingBuy"] as const),
];

function stayAtStore(command: ClientCommand, { buying }: MapSession): undefined {
	// Turning a trade down ends something, so it passes even while a store is kept.
	const refuses = command.type === "tradeReply" && !command.accept;
	if (keepsStore(buying) && !refuses) throw new Error("Tutup Buying Store atau tunggu jawapan server dahulu.");
}

/** Asked before everybody else, about packets and about commands. */
export const buyingStores: ProtocolFeature = {
	begins(session) {
		session.buying = noStores();
	},
	// leaveStores does not touch the signs, so they are emptied separately.
	leaves({ buying }) {
		leaveStores(buying);
		buying.boards = {};
	},
	watches: (next) => (session, event) => {
		if (event.type === "vanish") {
			// The player's own death comes first: died sends no event itself, and the one from
			// signGone then already carries the emptied state.
			if (event.id === session.account && event.reason === FELL) died(session);
			signGone(session, event.id);
		}
		if (event.type === "stat" && event.stat === ZENY) buyingEvent(session, { reason: "wallet" });
		next(session, event);
		// The others hear of the failed skill first; only then does the pending start end with its
		// own event.
		if (event.type === "skillFail") skillFailed(session, event.skill);
	},
	reads: storeReaders,
	writes: {
		...Object.fromEntries(AWAY_FROM_STORE.map((type) => [type, stayAtStore])),
		buyingStart: inTurn<"buyingStart">(start),
		buyingOpen: inTurn<"buyingOpen">(open),
		buyingList: inTurn<"buyingList">(list),
		buyingSell: inTurn<"buyingSell">(sell),
		buyingClose: own<"buyingClose">(close),
		buyingTimeout: own<"buyingTimeout">((_command, session) => {
			const { pending } = session.buying;
			if (pending) {
				// The request stays, so an answer that comes late can still be matched to it. The
				// mark only stops it from holding the player in keepsStore and lets a list be
				// asked for again.
				pending.uncertain = true;
				buyingEvent(session, { reason: "timeout" });
			}
			return null;
		}),
	},
};
