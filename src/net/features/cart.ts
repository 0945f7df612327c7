// The cart that merchants pull, and what goes from the bag into it and back.

import { copyOf } from "../../shell/copy-of";
import { packet } from "../client-packet";
import type { ClientCommand } from "../commands";
import type { MapSession } from "../map-session";
import { type PacketReader, type ProtocolFeature, reading } from "../protocol";
import type { Fields, Layout } from "../tables";
import { LAST_INDEX, numberAt, optionsAt, STACK, u16, u32 } from "../wire";
import { DAMAGED, inIndexOrder, listedItems, type ServerItem, take } from "./bag";
import { dealings } from "./dealings";
import { dealNumber, goodsAt } from "./goods";

interface CartStats {
	/** There is a cart. */
	active: boolean;
	/** Kinds of things in it, and how many fit. */
	count: number;
	maximum: number;
	/** In tenths. */
	weight: number;
	maxWeight: number;
}

declare module "../events" {
	interface ServerEvents {
		cart: { items: ServerItem[] } & CartStats;
		/** It stays in the bag: 0 too heavy, others full. */
		cartError: { result: number };
	}
}
declare module "../commands" {
	interface ClientCommands {
		/** By the place in the bag. */
		cartPut: { index: number; amount: number };
		/** By the place in the cart. */
		cartGet: { index: number; amount: number };
	}
}
declare module "../map-session" {
	interface MapSession {
		cart: Map<number, ServerItem>;
		cartStats: CartStats;
	}
}

/**
 * Places in the cart are numbered from 2, like those in the bag, so 101 is the hundredth place and
 * agrees with the maximum of 100 that begins sets.
 */
export const LAST_IN_CART = 101;
/**
 * Bytes before the first row of a list; the third row, place 2, starts at 4 + 2 * row.size.
 */
const HEAD = 4;

/**
 * Tells the whole cart anew rather than the difference. The items go out through copyOf because
 * put changes the stored ones in place.
 */
function cartEvent(session: MapSession): undefined {
	session.emit({ type: "cart", items: copyOf(inIndexOrder(session.cart)), ...session.cartStats });
}

/** The server lists plain things and equipment apart, and tells of the cart's every change besides. */
const list =
	(equipment: boolean) =>
	(row: Layout): PacketReader =>
	(session, b) => {
		const { Flag, option_data } = row.fields;
		for (const [place, item] of listedItems(b, row, HEAD, equipment, "Senarai cart tidak sah.").entries()) {
			// Flag and options are read from the same row a second time, so this offset must
			// follow the place that entries() counts.
			const at = HEAD + place * row.size;
			const damaged = (numberAt(b, Flag, at) & DAMAGED) !== 0;
			// Rows are added without emptying the map first, since the other list fills the same
			// one. Wear is 0 because moves refuses whatever is worn, and things in a cart must
			// pass that check.
			session.cart.set(item.index, { ...item, wear: 0, damaged, options: optionsAt(b, option_data, at) });
		}
		session.cartStats.active = true;
		return cartEvent(session);
	};

/**
 * The packet carries the amount that was added, not the new total. With 5 at a place and 2
 * arriving the item holds 7; at an empty place counting starts from 0. Count and weight stay as
 * 0x121 last told them.
 */
function put(session: MapSession, b: Uint8Array, fields: Fields): undefined {
	const index = numberAt(b, fields.index);
	const { amount, ...goods } = goodsAt(b, fields);
	const item = session.cart.get(index) ?? { ...goods, index, amount: 0 };
	item.amount += amount;
	session.cart.set(index, item);
	session.cartStats.active = true;
	cartEvent(session);
}

/**
 * Both directions share these checks and differ in the packet, the highest place and the map they
 * look in. Nothing is moved here: bag and cart change only when the server's own packets say so.
 */
const moves =
	(handler: "PutItemToCart" | "GetItemFromCart", lastIndex: number, from: "inventory" | "cart") =>
	({ index, amount }: ClientCommand<"cartPut" | "cartGet">, session: MapSession): Uint8Array => {
		const { trade, stall } = dealings(session);
		if (trade || stall) throw new Error("Tutup trade/vending sebelum pindah item cart.");
		const bytes = packet(handler, "HI", [dealNumber(index, 2, lastIndex), dealNumber(amount, 1, STACK)]);
		const item = session[from].get(index);
		// The thing must lie where the order takes it from, unworn and in sufficient number: 4 out
		// of a stack of 3 is refused.
		if (!session.cartStats.active || !item || item.wear || item.amount < amount)
			throw new Error("Cart/item tidak tersedia.");
		return bytes;
	};

export const cart: ProtocolFeature = {
	begins(session) {
		session.cart = new Map();
		session.cartStats = { active: false, count: 0, maximum: 100, weight: 0, maxWeight: 0 };
	},
	reads: {
		cartlistnormalType: reading(["NORMALITEM_INFO"], list(false)),
		cartlistequipType: reading(["EQUIPITEM_INFO"], list(true)),
		"0x121": (session, b) => {
			const [count, maximum, weight, maxWeight] = [u16(b, 2), u16(b, 4), u32(b, 6), u32(b, 10)];
			session.cartStats = { active: true, count, maximum, weight, maxWeight };
			return cartEvent(session);
		},
		ZC_ADD_ITEM_TO_CART: reading(
			["PACKET_ZC_ADD_ITEM_TO_CART"],
			({ fields }) =>
				(session, b) =>
					put(session, b, fields),
		),
		"0x125": (session, b) => {
			const item = session.cart.get(u16(b, 2));
			// A place that is not known is passed over, yet the cart is still told.
			if (item) take(session.cart, item, u32(b, 4));
			return cartEvent(session);
		},
		"0x12b": (session) => {
			session.cart.clear();
			// Without an active cart, moves refuses both orders until a list, an addition or 0x121
			// sets it again.
			session.cartStats.active = false;
			return cartEvent(session);
		},
		"0x12c": (_session, b) => ({ type: "cartError", result: b[2]! }),
	},
	writes: {
		cartPut: moves("PutItemToCart", LAST_INDEX, "inventory"),
		cartGet: moves("GetItemFromCart", LAST_IN_CART, "cart"),
	},
};
