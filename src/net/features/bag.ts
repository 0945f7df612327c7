// What one carries and wears, and the names of those who made it.

import { craftedItem } from "../../data/crafted-items";
import { clock } from "../../shell/clock";
import { packet } from "../client-packet";
import type { ClientCommand } from "../commands";
import type { NewEvent } from "../events";
import { ARMOR, PET_ACCESSORY, WEAPON } from "../item-types";
import type { MapSession } from "../map-session";
import { type PacketReader, type ProtocolFeature, reading } from "../protocol";
import type { Fields, Layout } from "../tables";
import {
	bagIndex,
	cardsAt,
	ID,
	number,
	numberAt,
	optionsAt,
	type RandomOption,
	stackSize,
	textAt,
	u16,
	u32,
	unitNumber,
} from "../wire";
import { endsItemSkill } from "./item-skills";

/** One item as the server lists it. Which fields a row has depends on the packet it first came with. */
export interface ServerItem {
	/** The server's slot: from 2 in the bag, from 1 in storage. */
	index: number;
	itemId: number;
	typeId: number;
	amount: number;
	/** Where it is worn now, a bit for each place; 0 when it is not worn. */
	wear?: number;
	/** Where it could be worn; for a card, where it fits. */
	location?: number;
	identified: boolean;
	/** From an equipment list, or picked up as equipment. */
	equipment?: boolean;
	/** One item number a card slot; a crafted item carries its maker's mark instead. */
	cards: number[];
	refine?: number;
	bound?: number;
	damaged?: boolean;
	options?: RandomOption[];
	creatorName?: string;
}

declare module "../events" {
	interface ServerEvents {
		inventory: { items: ServerItem[] };
		creatorName: { charId: number; name: string };
		drop: { id: number; itemId: number; x: number; y: number; amount: number };
		dropGone: { id: number };
	}
}
declare module "../commands" {
	interface ClientCommands {
		pickup: { target: number };
		use: { index: number };
		equip: { index: number; location: number };
		unequip: { index: number };
		drop: { index: number; amount: number };
	}
}

declare module "../map-session" {
	interface MapSession {
		inventory: Map<number, ServerItem>;
		creatorNames: Map<number, string>;
		creatorRequested: Set<number>;
		creatorQueue: number[];
		/** Whose name is being asked for; 0 for nobody's. */
		creatorLookup: number;
		creatorLookupAt: number;
		/** Uses that the server hasn't answered, by the thing's place, and when the last of them went out. */
		itemUses: Map<number, { count: number; at: number }>;
		/** Tells what is in the bag, and asks for the makers' names that are missing. */
		inventoryEvent(): void;
		/** Asks for the next maker's name: one at a time, nobody twice, and not without end. */
		requestCreatorName(): void;
	}
}

const LOOKUP_MS = 5000;
const LOOKUPS = 256;
const USE_MS = 5000;
/** A tool isn't used up: the server answers with what it opens. */
const OPENED_BY_TOOLS = new Set<string>(["skillMenu", "itemSkillOffer", "eggs", "capture", "buyingStore", "message"]);
const AMMUNITION = 32768;
const EQUIPMENT_TYPES = [WEAPON, ARMOR, PET_ACCESSORY];
const CREATOR_NAMES = 256;
const IDENTIFIED = 1;
export const DAMAGED = 2;

export const inIndexOrder = (items: ReadonlyMap<number, ServerItem>): ServerItem[] =>
	[...items.values()].sort((one, other) => one.index - other.index);

const plainItem = (b: Uint8Array, fields: Fields, from: number): ServerItem => ({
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
});

function gearItem(b: Uint8Array, fields: Fields, from: number): ServerItem {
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

/** The rows of an item list, which begins after so many bytes. */
export function listedItems(
	b: Uint8Array,
	{ size, fields }: Layout,
	first: number,
	equipment: boolean,
	refusal = "Senarai item tidak sah.",
): ServerItem[] {
	if (b.length < first || (b.length - first) % size) throw new Error(refusal);
	const read = equipment ? gearItem : plainItem;
	const items: ServerItem[] = [];
	for (let at = first; at < b.length; at += size) items.push(read(b, fields, at));
	return items;
}

/** A list holds everything of its kind, plain things or equipment, and leaves the other kind alone. */
export function replaceItems(items: Map<number, ServerItem>, listed: readonly ServerItem[], equipment: boolean): void {
	for (const item of items.values()) if (item.equipment === equipment) items.delete(item.index);
	for (const item of listed) items.set(item.index, item);
}

const bagList =
	(equipment: boolean) =>
	(row: Layout): PacketReader =>
	(session, b) => {
		replaceItems(session.inventory, listedItems(b, row, 4, equipment), equipment);
		session.inventoryEvent();
		return undefined;
	};

export function take(items: Map<number, ServerItem>, item: ServerItem, amount: number): void {
	item.amount -= amount;
	if (item.amount <= 0) items.delete(item.index);
}

function pickedUp(session: MapSession, b: Uint8Array, picked: Fields): NewEvent | undefined {
	const result = numberAt(b, picked.result);
	if (result) return { type: "message", message: `Item tidak dapat diambil (${result}).` };
	const index = numberAt(b, picked.Index);
	const typeId = numberAt(b, picked.type);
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

function itemUsed(session: MapSession, b: Uint8Array, used: Fields): NewEvent | undefined {
	// Everybody near hears of it.
	if (used.AID && numberAt(b, used.AID) !== session.account) return undefined;
	const index = numberAt(b, used.index);
	const uses = session.itemUses.get(index);
	if (uses?.count) uses.count -= 1;
	if (!numberAt(b, used.result)) return { type: "message", message: "Item tidak dapat digunakan." };
	const item = session.inventory.get(index);
	if (!item) return undefined;
	item.amount = numberAt(b, used.amount);
	if (!item.amount) session.inventory.delete(item.index);
	session.inventoryEvent();
	return undefined;
}

/** As many as there are: by the time of one more, what came out of the last may lie in its place. */
function use({ index }: ClientCommand<"use">, { account, inventory, itemUses }: MapSession): Uint8Array | null {
	const bytes = packet("UseItem", "HI", [bagIndex(index), account]);
	const held = inventory.get(index);
	const { count, at } = itemUses.get(index) ?? { count: 0, at: 0 };
	const waiting = clock() - at < USE_MS ? count : 0;
	if (held && waiting >= held.amount) return null;
	itemUses.set(index, { count: waiting + 1, at: clock() });
	return bytes;
}

const lost =
	(index: number, amount: number): PacketReader =>
	(session, b) => {
		const item = session.inventory.get(u16(b, index));
		if (!item) return undefined;
		take(session.inventory, item, u16(b, amount));
		session.inventoryEvent();
		return undefined;
	};

const equipAnswer =
	(wearOf: (b: Uint8Array) => number): PacketReader =>
	(session, b) => {
		if (b[b.length - 1]) return { type: "message", message: "Equipment ditolak server." };
		const item = session.inventory.get(u16(b, 2));
		if (!item) return undefined;
		item.wear = wearOf(b);
		session.inventoryEvent();
		return undefined;
	};

function ammunition(session: MapSession, b: Uint8Array): undefined {
	const index = u16(b, 2);
	for (const item of session.inventory.values())
		item.wear = ((item.wear ?? 0) & ~AMMUNITION) | (item.index === index ? AMMUNITION : 0);
	session.inventoryEvent();
}

function creatorName(session: MapSession, b: Uint8Array, character: Fields): NewEvent {
	const { creatorNames } = session;
	const charId = numberAt(b, character.gid);
	const name = textAt(b, character.name);
	if (charId && name) {
		creatorNames.set(charId, name);
		if (creatorNames.size > CREATOR_NAMES) creatorNames.delete(Math.min(...creatorNames.keys()));
	}
	if (session.creatorLookup === charId) session.creatorLookup = 0;
	session.inventoryEvent();
	return { type: "creatorName", charId, name };
}

function tellBag(session: MapSession): void {
	const items = inIndexOrder(session.inventory);
	const unknown = new Set<number>();
	for (const item of items) {
		const maker = craftedItem(item)?.creatorId;
		if (!maker) continue;
		const name = maker === session.charId ? session.name : session.creatorNames.get(maker);
		if (name) item.creatorName = name;
		else if (!session.creatorRequested.has(maker)) unknown.add(maker);
	}
	session.creatorQueue = [...unknown];
	session.emit({ type: "inventory", items });
	session.requestCreatorName();
}

function askForMaker(session: MapSession): void {
	if (!session.ready || !session.creatorQueue.length) return;
	const now = clock();
	if (session.creatorLookup && now - session.creatorLookupAt >= LOOKUP_MS) session.creatorLookup = 0;
	if (session.creatorLookup || session.creatorRequested.size >= LOOKUPS) return;
	session.creatorLookup = session.creatorQueue.shift()!;
	session.creatorLookupAt = now;
	session.creatorRequested.add(session.creatorLookup);
	session.write(packet("SolveCharName", "I", [session.creatorLookup]));
}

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

export const bag: ProtocolFeature = {
	begins(session) {
		session.inventory = new Map();
		session.creatorNames = new Map();
		session.creatorRequested = new Set();
		session.creatorQueue = [];
		session.creatorLookup = 0;
		session.creatorLookupAt = 0;
		session.itemUses = new Map();
		session.inventoryEvent = () => tellBag(session);
		session.requestCreatorName = () => askForMaker(session);
	},
	/** An answer that never comes holds up the next name until something else is heard. */
	hears: (session) => session.requestCreatorName(),
	watches: (next) => (session, event) => {
		if (OPENED_BY_TOOLS.has(event.type === "companionsState" ? event.reason : event.type)) session.itemUses.clear();
		next(session, event);
	},
	leaves: ({ itemUses }) => itemUses.clear(),
	reads: {
		inventorylistnormalType: reading(["NORMALITEM_INFO"], bagList(false)),
		inventorylistequipType: reading(["EQUIPITEM_INFO"], bagList(true)),
		ZC_ITEM_PICKUP_ACK: reading(
			["PACKET_ZC_ITEM_PICKUP_ACK"],
			({ fields }) =>
				(session, b) =>
					pickedUp(session, b, fields),
		),
		useItemAckType: reading(
			["PACKET_ZC_USE_ITEM_ACK"],
			({ fields }) =>
				(session, b) =>
					itemUsed(session, b, fields),
		),
		"0xaf": lost(2, 4),
		"0x7fa": lost(4, 6),
		"0x13c": ammunition,
		ZC_REQ_WEAR_EQUIP_ACK: equipAnswer((b) => u32(b, 4)),
		"0x99a": equipAnswer(() => 0),
		"0x194": reading(
			["packet_reqname_ack"],
			({ fields }) =>
				(session, b) =>
					creatorName(session, b, fields),
		),
		"0x84b": reading(["packet_dropflooritem"], ({ fields: floor }) => (_session, b) => ({
			type: "drop",
			id: numberAt(b, floor.ITAID),
			itemId: numberAt(b, floor.ITID),
			x: numberAt(b, floor.xPos),
			y: numberAt(b, floor.yPos),
			amount: numberAt(b, floor.count),
		})),
		"0x9d": dropped(13),
		"0x9e": dropped(15),
		"0xa1": (_session, b) => ({ type: "dropGone", id: u32(b, 2) }),
	},
	writes: {
		pickup: ({ target }) => packet("TakeItem", "I", [unitNumber(target)]),
		use: endsItemSkill(use),
		equip: ({ index, location }) => packet("EquipItem", "HI", [bagIndex(index), number(location, 1, ID)]),
		unequip: ({ index }) => packet("UnequipItem", "H", [bagIndex(index)]),
		drop: ({ index, amount }) => packet("DropItem", "HH", [bagIndex(index), stackSize(amount)]),
	},
};
