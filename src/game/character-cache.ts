// What the client remembers of one character between runs: the bag as the server last told it, the client's own
// additions, what is worn, the progress and the fast slots. Rows of the server and the client's own never mix; the bag
// that one sees is a view of both.

import type { Equipment, InventoryItem, ItemRow, ItemSource } from "../data/belongings";
import { itemDatabase } from "../data/items";
import { copyOf } from "../shell/copy-of";

export interface SavedProgress {
	charLevel?: number;
	charJob?: string;
	charJobLevel?: number;
	charBaseExp?: number;
	charJobExp?: number;
	charStr?: number;
	charAgi?: number;
	charVit?: number;
	charInt?: number;
	charDex?: number;
	charLuk?: number;
	charStatusPoints?: number;
	charSkillPoints?: number;
	charHp?: number;
	charSp?: number;
	charZeny?: number;
	map?: string;
	x?: number;
	y?: number;
}

const VERSION = 1;

function wholeCount(value: unknown): number {
	return Math.max(0, Math.floor(Number(value)) || 0);
}

const wearOf = (item: InventoryItem): number => Number(item.wear) || 0;

export class HV_GameplayState {
	/** Null for a demo character, which leaves nothing behind. */
	readonly key: string | null;
	serverItems: InventoryItem[] = [];
	localItems: InventoryItem[] = [];
	equipment: Equipment = {};
	progress: SavedProgress = {};
	hotkeys: unknown[] | null = null;
	/** A stored record was read whole. */
	restored = false;
	/** What belongs to play without a map server; it is stored on as it was while one says what the character has. */
	private setAside: Pick<HV_GameplayState, "serverItems" | "localItems" | "equipment"> | null = null;

	constructor(characterId: number | string) {
		const id = Number(characterId);
		this.key = id > 0 ? `hv_gameplay_v1_${id}` : null;
		try {
			const text = this.key && store()?.getItem(this.key);
			if (text) this.restore(JSON.parse(text));
		} catch (error) {
			console.error(`[CHAR_STATE] Cannot restore character cache: ${error}`);
		}
	}

	private restore(record: Record<string, unknown>): void {
		if (record.version !== VERSION) return;
		const rows = (list: unknown, source: ItemSource): InventoryItem[] =>
			((list as ItemRow[] | undefined) ?? []).map((row) => this.normalize(row, source));
		this.serverItems = rows(record.serverItems, "server");
		this.localItems = rows(record.localItems, "local");
		this.equipment = (record.equipment as Equipment | undefined) ?? {};
		this.progress = (record.progress as SavedProgress | undefined) ?? {};
		this.hotkeys = Array.isArray(record.hotkeys) ? record.hotkeys : null;
		this.restored = true;
	}

	/** From here on the map server says what the character has; only the fast slots stay the client's. */
	leaveToServer(): void {
		const { serverItems, localItems, equipment } = this;
		this.setAside = { serverItems, localItems, equipment };
		this.serverItems = [];
		this.localItems = [];
		this.equipment = {};
		this.progress = {};
		this.restored = true;
	}

	normalize(row: ItemRow, source: ItemSource): InventoryItem {
		const itemId = Number(row.itemId || row.nameid || row.id) || 0;
		const known = itemId ? itemDatabase.get(itemId) : null;
		const ownId = row.itemId || row.nameid ? row.id : undefined;
		const item: InventoryItem = {
			...known,
			...row,
			itemId,
			id: row.id ?? itemId,
			amount: "amount" in row ? wholeCount(row.amount) : 1,
			_source: source,
			_sourceKey:
				(row._sourceKey as string | undefined) || `${source}:${row.inventory_id || row.inventoryId || ownId || itemId}`,
		};
		if (known) Object.assign(item, { name: known.name, type: known.type, icon: known.icon });
		return item;
	}

	/** Takes the server's bag, and takes off whatever the server no longer has or no longer shows worn. */
	syncServer(rows: readonly ItemRow[]): void {
		this.serverItems = rows.map((row) => this.normalize(row, "server"));
		const claimed = new Map<string, number>();
		for (const [slot, worn] of Object.entries(this.equipment)) {
			if (worn?._source !== "server") continue;
			const key = worn._sourceKey;
			const row = this.serverItems.find((item) => item._sourceKey === key);
			if (row && wearOf(worn) > 0) {
				const still = wearOf(row) & wearOf(worn);
				this.equipment[slot] = still ? { ...row, slot, amount: slot === "ammo" ? row.amount : 1 } : null;
				continue;
			}
			const copies = claimed.get(key) ?? 0;
			if (row && row.amount > copies) claimed.set(key, copies + 1);
			else this.equipment[slot] = null;
		}
	}

	/** The bag as one sees it: without the copies that are worn. */
	inventory(): InventoryItem[] {
		const bag = this.serverItems.map((item) => ({ ...item }));
		for (const worn of Object.values(this.equipment)) {
			if (worn?._source !== "server") continue;
			const row = bag.find((item) => item._sourceKey === worn._sourceKey);
			if (row) row.amount = wearOf(row) > 0 ? 0 : Math.max(0, row.amount - 1);
		}
		return [...bag, ...this.localItems.map((item) => ({ ...item }))].filter((item) => item.amount > 0);
	}

	addLocal(row: ItemRow, count?: number): void {
		const item = this.normalize(row, "local");
		const added = wholeCount(count ?? item.amount);
		const known = this.localItems.find((other) => other._sourceKey === item._sourceKey);
		if (known) known.amount += added;
		else if (added > 0) this.localItems.push({ ...item, amount: added });
	}

	/** Takes one away, or down to what the server says remains. */
	consume(row: InventoryItem, remaining?: number | null): boolean {
		const rows = row._source === "local" ? this.localItems : this.serverItems;
		const item = rows.find((other) => other._sourceKey === row._sourceKey);
		if (!item || item.amount <= 0) return false;
		item.amount = wholeCount(remaining ?? item.amount - 1);
		return true;
	}

	equip(row: InventoryItem, slot: string): boolean {
		const found = this.inventory().find((item) => item._sourceKey === row._sourceKey);
		if (!found) return false;
		this.unequip(slot);
		if (found._source === "local" && !this.consume(found)) return false;
		this.equipment[slot] = { ...found, amount: 1, slot };
		return true;
	}

	/** Puts on what comes from nowhere: a set that a character starts with. */
	wear(set: Record<string, ItemRow | null>): void {
		for (const [slot, row] of Object.entries(set)) {
			this.equipment[slot] = row && { ...this.normalize(row, "local"), slot };
		}
	}

	unequip(slot: string): void {
		const worn = this.equipment[slot];
		if (!worn) return;
		if (worn._source === "local") this.addLocal(worn, 1);
		this.equipment[slot] = null;
	}

	/** Keeps copies, and stores everything where the character has a store. */
	persist(progress?: SavedProgress | null, hotkeys?: unknown[] | null): void {
		try {
			if (progress) this.progress = copyOf(progress);
			if (hotkeys) this.hotkeys = copyOf(hotkeys);
			if (!this.key) return;
			const { serverItems, localItems, equipment } = this.setAside ?? this;
			const record = {
				version: VERSION,
				serverItems,
				localItems: localItems.filter((item) => item.amount > 0),
				equipment,
				progress: this.progress,
				hotkeys: this.hotkeys,
			};
			store()?.setItem(this.key, JSON.stringify(record));
		} catch (error) {
			console.error(`[CHAR_STATE] Cannot persist character cache: ${error}`);
		}
	}
}

const store = (): Pick<Storage, "getItem" | "setItem"> | undefined => globalThis.HV_Storage ?? globalThis.localStorage;
