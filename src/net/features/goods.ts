// Things that change hands, as offers, carts, stalls and letters describe them.

import type { Fields } from "../tables";
import { cardsAt, number, numberAt, optionsAt, type RandomOption, utf8 } from "../wire";

export interface Goods {
	itemId: number;
	typeId: number;
	identified: boolean;
	damaged: boolean;
	refine: number;
	/** Four; a crafted item carries its maker's mark instead. */
	cards: number[];
	options: RandomOption[];
	amount: number;
}

/** A ware of somebody's stall. */
export interface Ware extends Goods {
	/** Its place in the keeper's cart. */
	index: number;
	/** For one. */
	price: number;
}

export const goodsAt = (b: Uint8Array, fields: Fields, from = 0): Goods => ({
	itemId: numberAt(b, fields.itemId, from),
	typeId: numberAt(b, fields.itemType, from),
	identified: numberAt(b, fields.identified, from) !== 0,
	damaged: numberAt(b, fields.damaged, from) !== 0,
	refine: numberAt(b, fields.refine, from),
	cards: cardsAt(b, fields.slot, from),
	options: optionsAt(b, fields.option_data, from),
	amount: numberAt(b, fields.amount, from),
});

/** Whatever can be told of a thing at a glance. The server's row of a plain thing leaves out what it hasn't got. */
export const looksOf = (item: Pick<Goods, "itemId"> & Partial<Goods>): unknown[] => [
	item.itemId,
	Boolean(item.identified),
	Boolean(item.damaged),
	item.refine ?? 0,
	item.cards ?? [0, 0, 0, 0],
	(item.options ?? []).map(({ id, value, param }) => ({ id, value, param })),
];

/** Two things with the same text are alike. */
export const itemSignature = (item: Pick<Goods, "itemId"> & Partial<Goods>): string => JSON.stringify(looksOf(item));

/** The title of a stall or store has room for so many bytes, the last of them zero. */
export const TITLE_BYTES = 80;

export const isTitle = (text: string): boolean =>
	text !== "" && !text.includes("\0") && utf8(text).length < TITLE_BYTES;

/** What trades, carts and stalls take for a number. */
export const dealNumber = (value: unknown, low: number, high: number): number =>
	number(value, low, high, "Nilai transaksi tidak sah.");
