// The account's storage while it is open.

import { packet } from "../client-packet";
import type { MapSession } from "../map-session";
import { type PacketReader, type ProtocolFeature, reading } from "../protocol";
import type { Fields, Layout } from "../tables";
import { bagIndex, cardsAt, LAST_INDEX, number, numberAt, stackSize, u16, u32 } from "../wire";
import { inIndexOrder, listedItems, replaceItems, type ServerItem, take } from "./bag";

declare module "../events" {
	interface ServerEvents {
		storage: { items: ServerItem[]; count: number; maximum: number };
		storageClose: object;
	}
}
declare module "../commands" {
	interface ClientCommands {
		storagePut: { index: number; amount: number };
		storageGet: { index: number; amount: number };
		storageClose: object;
	}
}

declare module "../map-session" {
	interface MapSession {
		storage: Map<number, ServerItem>;
		storageActive: boolean;
		storageCount: number;
		storageMax: number;
	}
}

/**
 * Sends the whole storage rather than the one change, so a listener can replace its list instead
 * of merging. Count and maximum are whatever 0xf2 last reported; adding or taking items here
 * leaves them alone.
 */
function storageEvent(session: MapSession): void {
	const { storage, storageCount: count, storageMax: maximum } = session;
	session.emit({ type: "storage", items: inIndexOrder(storage), count, maximum });
}

const list =
	(equipment: boolean) =>
	(packetLayout: Layout, row: Layout): PacketReader =>
	(session, b) => {
		// Items left from an earlier opening go out with the first list. Once the flag is set, the
		// other list must not clear again, or ordinary items and equipment would wipe each other
		// out.
		if (!session.storageActive) session.storage.clear();
		const listed = listedItems(b, row, packetLayout.fields.list![0], equipment);
		replaceItems(session.storage, listed, equipment);
		session.storageActive = true;
		storageEvent(session);
		return undefined;
	};

/**
 * The packet tells how much was added, not the new total, so the amount is summed onto what the
 * index already holds. With 5 there and 3 arriving the result is 8; an unknown index starts at 0
 * and ends at 3.
 */
function put(session: MapSession, b: Uint8Array, stored: Fields): undefined {
	const index = numberAt(b, stored.index);
	const item = session.storage.get(index) ?? {
		index,
		itemId: numberAt(b, stored.itemId),
		typeId: numberAt(b, stored.itemType),
		amount: 0,
		identified: numberAt(b, stored.identified) !== 0,
		refine: numberAt(b, stored.refine),
		cards: cardsAt(b, stored.slot),
	};
	item.amount += numberAt(b, stored.amount);
	session.storage.set(index, item);
	storageEvent(session);
}

export const storage: ProtocolFeature = {
	begins(session) {
		// The map has to exist before any reader runs, since the readers and `leaves` use it
		// without checking.
		session.storage = new Map();
		session.storageActive = false;
		session.storageCount = 0;
		session.storageMax = 0;
	},
	/** The server closes its storage without a word, and an open one would keep other features waiting for ever. */
	leaves(session) {
		session.storageActive = false;
		session.storage.clear();
	},
	reads: {
		storageListNormalType: reading(["ZC_STORE_ITEMLIST_NORMAL", "NORMALITEM_INFO"], list(false)),
		storageListEquipType: reading(["ZC_STORE_ITEMLIST_EQUIP", "EQUIPITEM_INFO"], list(true)),
		"0xf2": (session, b) => {
			// A count alone also marks the storage as open, so a list that follows it doesn't
			// clear the map.
			session.storageActive = true;
			session.storageCount = u16(b, 2);
			session.storageMax = u16(b, 4);
			storageEvent(session);
			return undefined;
		},
		ZC_ADD_ITEM_TO_STORE: reading(
			["PACKET_ZC_ADD_ITEM_TO_STORE"],
			({ fields }) =>
				(session, b) =>
					put(session, b, fields),
		),
		"0xf6": (session, b) => {
			const item = session.storage.get(u16(b, 2));
			// An index that isn't held takes nothing, yet the event still goes out with the
			// unchanged items.
			if (item) take(session.storage, item, u32(b, 4));
			storageEvent(session);
			return undefined;
		},
		"0xf8": (session) => {
			session.storageActive = false;
			session.storage.clear();
			return { type: "storageClose" };
		},
	},
	writes: {
		// The two indices differ: this one points into the bag, while `storageGet` names a key of
		// the storage map, bounded by 1 and LAST_INDEX. Neither command touches the map; it
		// changes when the server's packet arrives.
		storagePut: ({ index, amount }) => packet("MoveToKafra", "HI", [bagIndex(index), stackSize(amount)]),
		storageGet: ({ index, amount }) => packet("MoveFromKafra", "HI", [number(index, 1, LAST_INDEX), stackSize(amount)]),
		storageClose: () => packet("CloseKafra"),
	},
};
