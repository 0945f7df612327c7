// A thing that a character has: what the client knows of its kind, and what makes this one different.

import type { ItemDefinition } from "./items";

/** The map server's own list, or what the client added while no map server said what one has. */
export type ItemSource = "server" | "local";

export interface InventoryItem extends Partial<Omit<ItemDefinition, "id">> {
	/** The row's own id, which for the gateway's rows is not the item's. */
	id: number | string;
	itemId: number;
	amount: number;
	/** The map server's place in the bag, and its bits of the slots in which the thing is worn. */
	index?: number;
	wear?: number;
	matk?: number;
	typeId?: number;
	equipment?: boolean;
	identified?: boolean;
	damaged?: boolean;
	refine?: number;
	/** One item number a card slot; a crafted thing carries its maker's mark instead. */
	cards?: number[];
	creatorName?: string;
	bound?: number;
	options?: { id: number; value: number; param: number }[];
	_source: ItemSource;
	/** Which row it is, within the character's cache. */
	_sourceKey: string;
}

/** A row as it comes: from a server, from a creature, or from the store. */
export type ItemRow = Partial<Omit<InventoryItem, "id" | "itemId" | "amount">> & {
	id?: number | string;
	itemId?: number | string;
	nameid?: number | string;
	inventory_id?: number | string;
	inventoryId?: number | string;
	amount?: unknown;
};

export type Equipment = Record<string, InventoryItem | null>;
