// Buying from the townsfolk and selling to them.

import { packet } from "../client-packet";
import { type PacketReader, type ProtocolFeature, reading } from "../protocol";
import type { Layout } from "../tables";
import { bagIndex, number, numberAt, stackSize, u32, unitNumber } from "../wire";
import type { ServerItem } from "./bag";

/** A row of a shop. Of a bag row that the client does not know, only the index and the price are there. */
type ShopItem = Partial<ServerItem> & { price: number };

declare module "../events" {
	interface ServerEvents {
		shopChoice: { npc: number };
		shop: { mode: "buy" | "sell"; items: ShopItem[] };
		shopResult: { mode: "buy" | "sell"; result: number };
	}
}
declare module "../commands" {
	interface ClientCommands {
		/** 0 buy, 1 sell. */
		shopChoice: { target: number; choice: number };
		buy: { itemId: number; amount: number };
		sell: { index: number; amount: number };
	}
}

/**
 * Called in three steps: the mode when the table of readers is built, then the row's layout, then
 * each packet.
 */
const shop =
	(mode: "buy" | "sell") =>
	({ size, fields }: Layout): PacketReader =>
	({ inventory }, b) => {
		// After the first 4 bytes only whole rows may follow. A packet of just those 4 passes and
		// gives an empty shop.
		if ((b.length - 4) % size) throw new Error("Senarai kedai tidak sah.");
		const items: ShopItem[] = [];
		for (let at = 4; at < b.length; at += size)
			if (mode === "buy")
				items.push({
					itemId: numberAt(b, fields.itemId, at),
					price: numberAt(b, fields.discountPrice, at),
					typeId: numberAt(b, fields.itemType, at),
				});
			else {
				const index = numberAt(b, fields.index, at);
				// Spreading makes a new object, so the price does not end up on the item in the
				// bag.
				items.push({ ...(inventory.get(index) ?? { index }), price: numberAt(b, fields.overcharge, at) });
			}
		return { type: "shop", mode, items };
	};

export const shops: ProtocolFeature = {
	reads: {
		"0xc4": (_session, b) => ({ type: "shopChoice", npc: u32(b, 2) }),
		"0xc6": reading(["PACKET_ZC_PC_PURCHASE_ITEMLIST_sub"], shop("buy")),
		"0xc7": reading(["PACKET_ZC_PC_SELL_ITEMLIST_sub"], shop("sell")),
		"0xca": (_session, b) => ({ type: "shopResult", mode: "buy", result: b[2]! }),
		"0xcb": (_session, b) => ({ type: "shopResult", mode: "sell", result: b[2]! }),
	},
	writes: {
		shopChoice: ({ target, choice }) => packet("NpcBuySellSelected", "IB", [unitNumber(target), number(choice, 0, 1)]),
		// The amount stands before the item here, while `sell` puts the bag index first. Both are
		// plain 16-bit numbers, so a swap would go unnoticed when packing.
		buy: ({ itemId, amount }) => packet("NpcBuyListSend", "3H", [8, stackSize(amount), number(itemId, 1, 65535)]),
		sell: ({ index, amount }) => {
			// Worked out ahead of the index, so a bad amount is met first when both are wrong.
			const sold = stackSize(amount);
			return packet("NpcSellListSend", "3H", [8, bagIndex(index), sold]);
		},
	},
};
