// What one can deal in with merchants and the Kafra storage, and how many of it at once.

import type { Gameplay } from "../../game/gameplay";
import type { ServerItem } from "../../net/features/bag";

export type Deal = "buy" | "sell" | "storagePut" | "storageGet";
export type Row = Partial<ServerItem> & { price?: number };

const MOST = 30_000;

/** A merchant's goods never run out. */
export const mostOf = (deal: Deal, { amount }: Row): number => (deal === "buy" ? MOST : Math.min(amount || 1, MOST));

export interface List {
	title: string;
	deal: Deal;
	rows: readonly Row[];
}

export function listsOf({
	serverCommerceMode: mode,
	serverShop,
	serverStorage,
	serverInventoryItems,
}: Gameplay): List[] {
	if (mode === "choice") return [];
	if (mode === "storage")
		return [
			{ title: "BAG -> STORAGE", deal: "storagePut", rows: serverInventoryItems },
			{ title: "STORAGE -> BAG", deal: "storageGet", rows: serverStorage?.items ?? [] },
		];
	const rows = serverShop && "items" in serverShop ? serverShop.items : [];
	return [{ title: `PILIH BARANG UNTUK ${mode === "buy" ? "BELI" : "JUAL"}`, deal: mode, rows }];
}

export const TITLES = { choice: "PILIH BELI / JUAL", buy: "BELI", sell: "JUAL" };
