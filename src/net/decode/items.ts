// The bag, storage, things on the ground, shops, cards, and what became of crafting, identifying and repairing.

import type { NewEvent, ServerItem, ShopItem } from "../events";
import type { MapSession, PacketReader, PacketReaders } from "../map-session";
import { layoutOf } from "../tables";
import { cardsAt, numberAt, optionsAt, textAt, u16, u32 } from "../wire";

/**
 * One bit, bit 15, of an item's wear mask, so it can be set or cleared with the item's other
 * places left as they are.
 */
const AMMUNITION = 32768;
/**
 * Consulted only when a pickup brings an item the bag doesn't hold yet. The full lists need no
 * such test, because each of them carries one kind.
 */
const EQUIPMENT_TYPES = [4, 5, 8];
const CHOOSE_CARD_MS = 30_000;
/**
 * An upper bound for the names kept on the session; creatorName drops one as soon as this is
 * exceeded.
 */
const CREATOR_NAMES = 256;
/**
 * This and DAMAGED are separate bits of one flag: 3 means identified and damaged, 2 means damaged
 * but not identified.
 */
const IDENTIFIED = 1;
const DAMAGED = 2;

/**
 * Layouts are looked up once, when the module loads. The offsets of a row layout count from the
 * start of the row, so the readers add the row's own position to them.
 */
const plainRow = layoutOf("NORMALITEM_INFO");
const gearRow = layoutOf("EQUIPITEM_INFO");
const stored = layoutOf("PACKET_ZC_ADD_ITEM_TO_STORE").fields;
const picked = layoutOf("PACKET_ZC_ITEM_PICKUP_ACK").fields;
const used = layoutOf("PACKET_ZC_USE_ITEM_ACK").fields;
const floor = layoutOf("packet_dropflooritem").fields;
const buyRow = layoutOf("PACKET_ZC_PC_PURCHASE_ITEMLIST_sub");
const sellRow = layoutOf("PACKET_ZC_PC_SELL_ITEMLIST_sub");
const character = layoutOf("packet_reqname_ack").fields;
const produced = layoutOf("PACKET_ZC_ACK_REQMAKINGITEM");

/**
 * Builds a fresh record from the row that starts at byte from. wear is fixed at 0 because the
 * field that would tell it is used for the location here.
 */
function plainItem(b: Uint8Array, from: number): ServerItem {
	const { fields } = plainRow;
	return {
		index: numberAt(b, fields.index, from),
		itemId: numberAt(b, fields.ITID, from),
		typeId: numberAt(b, fields.type, from),
		amount: numberAt(b, fields.count, from),
		wear: 0,
		// In these rows the member holds where the item fits, not where it is worn.
		location: numberAt(b, fields.WearState, from),
		identified: (numberAt(b, fields.Flag, from) & IDENTIFIED) !== 0,
		equipment: false,
		cards: cardsAt(b, fields.slot, from),
	};
}

/**
 * Unlike a plain row, this one has separate fields for where the item fits and where it is worn,
 * and no count is read: each row is one piece.
 */
function gearItem(b: Uint8Array, from: number): ServerItem {
	const { fields } = gearRow;
	const flag = numberAt(b, fields.Flag, from);
	return {
		index: numberAt(b, fields.index, from),
		itemId: numberAt(b, fields.ITID, from),
		typeId: numberAt(b, fields.type, from),
		amount: 1,
		wear: numberAt(b, fields.WearState, from),
		location: numberAt(b, fields.location, from),
		identified: (flag & IDENTIFIED) !== 0,
		equipment: true,
		cards: cardsAt(b, fields.slot, from),
		refine: numberAt(b, fields.RefiningLevel, from),
		bound: numberAt(b, fields.bindOnEquipType, from),
		damaged: (flag & DAMAGED) !== 0,
		options: optionsAt(b, fields.option_data, from),
	};
}

/** A list holds everything of its kind, plain things or equipment, and leaves the other kind alone. */
function itemList(place: "inventory" | "storage", equipment: boolean): PacketReader {
	// Row size and row reader are picked together, once for each table entry, so the length check
	// and the loop below can't disagree about the row.
	const { size } = equipment ? gearRow : plainRow;
	const read = equipment ? gearItem : plainItem;
	const storageList = equipment ? "ZC_STORE_ITEMLIST_EQUIP" : "ZC_STORE_ITEMLIST_NORMAL";
	// Offset of the first row. The bag's lists begin right after four bytes, while the storage
	// lists have more in front, so theirs is taken from the layout.
	const first = place === "storage" ? layoutOf(storageList).fields.list![0] : 4;
	return (session, b) => {
		// Checked before anything is touched, so a malformed list leaves the session as it was. A
		// list without rows passes and simply empties its kind.
		if (b.length < first || (b.length - first) % size) throw new Error("Senarai item tidak sah.");
		const items = session[place];
		// The first list of a newly opened storage throws out what was left from before. The
		// second list then finds storageActive set and keeps what the first one brought.
		if (place === "storage" && !session.storageActive) {
			items.clear();
			session.storageActive = true;
		}
		// Rows are complete, not additions, so the old items of this kind go first. Deleting from
		// a Map while walking through it is well defined in JavaScript.
		for (const item of items.values()) if (item.equipment === equipment) items.delete(item.index);
		for (let at = first; at < b.length; at += size) {
			const item = read(b, at);
			items.set(item.index, item);
		}
		// Told once, after all rows are in, so listeners don't see a half-filled list.
		if (place === "storage") session.storageEvent();
		else session.inventoryEvent();
		return undefined;
	};
}

/**
 * Changes the record in place and removes it at zero or below: taking 2 from 5 leaves 3, taking 5
 * removes the entry. It raises no event, so callers must do that themselves, once all their
 * changes are made.
 */
function take(items: Map<number, ServerItem>, item: ServerItem, amount: number): void {
	item.amount -= amount;
	if (item.amount <= 0) items.delete(item.index);
}

/**
 * Adds to a stack or starts a new one. A new record begins with amount 0, so both cases go through
 * the same addition below: 3 held and 2 arriving make 5, none held and 2 arriving make 2.
 */
function intoStorage(session: MapSession, b: Uint8Array): undefined {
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
	session.storageEvent();
}

/**
 * Any result other than 0 is a refusal; it returns a message with the number and leaves the bag
 * alone.
 */
function pickedUp(session: MapSession, b: Uint8Array): NewEvent | undefined {
	const result = numberAt(b, picked.result);
	if (result) return { type: "message", message: `Item tidak dapat diambil (${result}).` };
	const index = numberAt(b, picked.Index);
	const typeId = numberAt(b, picked.type);
	// An item already held under this index keeps its record, and only its amount grows; the
	// details in the packet are read just for a new one.
	const item = session.inventory.get(index) ?? {
		index,
		itemId: numberAt(b, picked.nameid),
		typeId,
		equipment: EQUIPMENT_TYPES.includes(typeId),
		location: numberAt(b, picked.location),
		wear: 0,
		amount: 0,
		identified: numberAt(b, picked.IsIdentified) !== 0,
		damaged: numberAt(b, picked.IsDamaged) !== 0,
		refine: numberAt(b, picked.refiningLevel),
		bound: numberAt(b, picked.bindOnEquipType),
		cards: cardsAt(b, picked.slot),
		options: optionsAt(b, picked.option_data),
	};
	item.amount += numberAt(b, picked.count);
	session.inventory.set(index, item);
	session.inventoryEvent();
	return undefined;
}

function itemUsed(session: MapSession, b: Uint8Array): NewEvent | undefined {
	// Everybody near hears of it.
	if (used.AID && numberAt(b, used.AID) !== session.account) return undefined;
	// Here 0 is the failure, the reverse of the pickup answer.
	if (!numberAt(b, used.result)) return { type: "message", message: "Item tidak dapat digunakan." };
	const item = session.inventory.get(numberAt(b, used.index));
	if (!item) return undefined;
	// The packet tells what is left, not what was used, so the amount is replaced and not
	// subtracted. Nothing left removes the entry.
	item.amount = numberAt(b, used.amount);
	if (!item.amount) session.inventory.delete(item.index);
	session.inventoryEvent();
	return undefined;
}

/**
 * Makes a reader for packets that take items from the bag. They differ only in where the index and
 * the amount lie, so the two arguments are byte offsets. An index that isn't in the bag is ignored
 * without an event.
 */
const lost =
	(index: number, amount: number): PacketReader =>
	(session, b) => {
		const item = session.inventory.get(u16(b, index));
		if (!item) return undefined;
		take(session.inventory, item, u16(b, amount));
		session.inventoryEvent();
		return undefined;
	};

/**
 * Serves both putting on and taking off: wearOf supplies the new wear mask, read from the packet
 * for the one and 0 for the other.
 */
const equipAnswer =
	(wearOf: (b: Uint8Array) => number): PacketReader =>
	(session, b) => {
		// The result is the last byte whatever the packet's length, and anything but 0 is a
		// refusal that leaves the item's wear unchanged.
		if (b[b.length - 1]) return { type: "message", message: "Equipment ditolak server." };
		const item = session.inventory.get(u16(b, 2));
		if (!item) return undefined;
		item.wear = wearOf(b);
		session.inventoryEvent();
		return undefined;
	};

/**
 * Only one item can be the loaded ammunition, so the bit is cleared on all others in the same
 * pass. An item with wear 32770 that isn't the chosen one goes to 2 and keeps its other place. An
 * index that isn't in the bag leaves the bit set nowhere.
 */
function ammunition(session: MapSession, b: Uint8Array): undefined {
	const index = u16(b, 2);
	for (const item of session.inventory.values())
		item.wear = ((item.wear ?? 0) & ~AMMUNITION) | (item.index === index ? AMMUNITION : 0);
	session.inventoryEvent();
}

function shop(mode: "buy" | "sell"): PacketReader {
	const { size, fields } = mode === "buy" ? buyRow : sellRow;
	return ({ inventory }, b) => {
		// Rows start at byte 4 and must fill the rest exactly; otherwise the loop would read a
		// broken last row.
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
				// The spread makes a copy, so the price doesn't end up on the bag's own record. An
				// index the bag doesn't know still gives a row, with only index and price.
				items.push({ ...(inventory.get(index) ?? { index }), price: numberAt(b, fields.overcharge, at) });
			}
		return { type: "shop", mode, items };
	};
}

function cardCandidates({ cardSelection }: MapSession, b: Uint8Array): NewEvent | undefined {
	// A list is accepted only for a choice begun less than 30 seconds ago; at exactly 30,000 ms it
	// is already too late and the list is dropped.
	if (!cardSelection || Date.now() - cardSelection.at >= CHOOSE_CARD_MS) return undefined;
	const indices: number[] = [];
	// The bound asks for two whole bytes, so a single byte left at the end is skipped.
	for (let at = 4; at + 2 <= b.length; at += 2) indices.push(u16(b, at));
	// Kept on the session's selection as well as sent in the event, so later steps can compare
	// against the same list.
	cardSelection.candidates = indices;
	return { type: "cardList", cardIndex: cardSelection.index, cardId: cardSelection.itemId, indices };
}

function cardInserted(session: MapSession, b: Uint8Array): NewEvent | undefined {
	const { cardPending: pending, inventory } = session;
	const equipmentIndex = u16(b, 2);
	const cardIndex = u16(b, 4);
	// Both indexes must match the insertion that is waiting. With nothing waiting the left side is
	// undefined, which equals no number, so pending is known to exist after this line.
	if (pending?.index !== cardIndex || pending.equipmentIndex !== equipmentIndex) return undefined;
	// Cleared before the result is looked at, because a refusal ends the attempt just as a success
	// does.
	session.cardPending = null;
	session.cardSelection = null;
	const success = b[6] === 0;
	if (success) {
		const equipment = inventory.get(equipmentIndex);
		// Builds a new array in which only the chosen slot changes. The other cards come from
		// pending, not from the item's present record.
		if (equipment) equipment.cards = pending.cards.map((held, slot) => (slot === pending.slot ? pending.itemId : held));
		const card = inventory.get(cardIndex);
		// The server may have taken the card from the bag already; it is not taken twice.
		if (card) take(inventory, card, card.amount - Math.min(card.amount, pending.amount - 1));
		session.inventoryEvent();
	}
	return { type: "cardResult", success, equipmentIndex, cardIndex };
}

function creatorName(session: MapSession, b: Uint8Array): NewEvent {
	const { creatorNames } = session;
	const charId = numberAt(b, character.gid);
	const name = textAt(b, character.name);
	// An answer without a number or a name isn't stored, yet the steps below still run and the
	// event still goes out.
	if (charId && name) {
		creatorNames.set(charId, name);
		// The smallest character number is dropped, not the oldest entry, so a name just added can
		// be the one that goes.
		if (creatorNames.size > CREATOR_NAMES) creatorNames.delete(Math.min(...creatorNames.keys()));
	}
	// Frees the lookup only when this is the answer it waits for; an empty name counts as an
	// answer too.
	if (session.creatorLookup === charId) session.creatorLookup = 0;
	session.inventoryEvent();
	return { type: "creatorName", charId, name };
}

/** The server takes the optional materials without a word of its own: its result is the word, whatever came of it. */
function takeMaterials(session: MapSession, itemId: number): void {
	const { producePending: pending, inventory, generation } = session;
	// The result must be for the item that was started and on the same stay: warped raises
	// generation, so a job from an earlier map takes nothing.
	if (pending?.itemId !== itemId || pending.generation !== generation) return;
	// Cleared before the materials go, so a repeated result can't take them a second time.
	session.producePending = null;
	// Drops empty places, which are held as 0.
	const materials = pending.materials.filter(Boolean);
	for (const material of materials) {
		let first: ServerItem | undefined;
		// Finds the stack with the lowest index, whatever the Map's order: with the material at 7
		// and at 4, the one at 4 is used.
		for (const item of inventory.values())
			if (item.itemId === material && item.amount > 0 && !(first && first.index < item.index)) first = item;
		// One piece for each entry, so a material listed twice is taken twice. One that is no
		// longer in the bag is passed over.
		if (first) take(inventory, first, 1);
	}
	if (materials.length) session.inventoryEvent();
}

function produceResult(session: MapSession, b: Uint8Array): NewEvent {
	if (b.length !== produced.size) throw new Error("Keputusan crafting tidak sah.");
	const result = numberAt(b, produced.fields.result);
	const itemId = numberAt(b, produced.fields.itemId);
	// Results 0 to 7 settle the job and use up the materials; a higher one leaves it pending.
	// Among the settled ones the even numbers are successes, so 2 succeeds, 3 fails, and 8 isn't a
	// success although it is even.
	const answered = result <= 7;
	if (answered) takeMaterials(session, itemId);
	return { type: "produceResult", result, itemId, success: answered && result % 2 === 0 };
}

function identified(session: MapSession, b: Uint8Array): NewEvent {
	const success = b[4] === 0;
	// The bag is searched only after a success. The message below depends on the result alone, so
	// it is the same when the item isn't found.
	const item = success && session.inventory.get(u16(b, 2));
	if (item) {
		item.identified = true;
		session.inventoryEvent();
	}
	return { type: "message", message: success ? "Item berjaya dikenal pasti." : "Identify ditolak server." };
}

/**
 * The two packets that use this agree up to byte 12 and differ only in where the amount lies.
 */
const dropped =
	(amount: number): PacketReader =>
	(_session, b) => ({
		type: "drop",
		id: u32(b, 2),
		itemId: u16(b, 6),
		x: u16(b, 9),
		y: u16(b, 11),
		amount: u16(b, amount),
	});

/**
 * Keys are packet names or numbers. Readers that return undefined have already told of their
 * change through the session; the others return the event to be passed on.
 */
export const itemPackets: PacketReaders = {
	inventorylistnormalType: itemList("inventory", false),
	inventorylistequipType: itemList("inventory", true),
	storageListNormalType: itemList("storage", false),
	storageListEquipType: itemList("storage", true),
	"0xf2": (session, b) => {
		// Marks the storage as open even if no list has come, as may be when there is nothing in
		// it.
		session.storageActive = true;
		session.storageCount = u16(b, 2);
		session.storageMax = u16(b, 4);
		session.storageEvent();
		return undefined;
	},
	ZC_ADD_ITEM_TO_STORE: intoStorage,
	"0xf6": (session, b) => {
		// The amount has 32 bits here, while the bag's own losses have 16.
		const item = session.storage.get(u16(b, 2));
		if (item) take(session.storage, item, u32(b, 4));
		session.storageEvent();
		return undefined;
	},
	"0xf8": (session) => {
		// Both are needed: the flag makes the next list start afresh, and the clearing keeps old
		// contents from showing until then.
		session.storageActive = false;
		session.storage.clear();
		return { type: "storageClose" };
	},
	ZC_ITEM_PICKUP_ACK: pickedUp,
	useItemAckType: itemUsed,
	"0xaf": lost(2, 4),
	"0x7fa": lost(4, 6),
	"0x13c": ammunition,
	ZC_REQ_WEAR_EQUIP_ACK: equipAnswer((b) => u32(b, 4)),
	"0x99a": equipAnswer(() => 0),
	"0x84b": (_session, b) => ({
		type: "drop",
		id: numberAt(b, floor.ITAID),
		itemId: numberAt(b, floor.ITID),
		x: numberAt(b, floor.xPos),
		y: numberAt(b, floor.yPos),
		amount: numberAt(b, floor.count),
	}),
	"0x9d": dropped(13),
	"0x9e": dropped(15),
	"0xa1": (_session, b) => ({ type: "dropGone", id: u32(b, 2) }),
	"0xc4": (_session, b) => ({ type: "shopChoice", npc: u32(b, 2) }),
	"0xc6": shop("buy"),
	"0xc7": shop("sell"),
	"0xca": (_session, b) => ({ type: "shopResult", mode: "buy", result: b[2]! }),
	"0xcb": (_session, b) => ({ type: "shopResult", mode: "sell", result: b[2]! }),
	"0x17b": cardCandidates,
	"0x17d": cardInserted,
	"0x194": creatorName,
	"0x18f": produceResult,
	"0x179": identified,
	"0x1fe": (_session, b) => ({
		type: "message",
		message: b[4] ? "Repair Weapon gagal. Semak bahan dan jarak sasaran." : "Equipment berjaya dibaiki.",
	}),
};
