// What is known of the cards in a piece of equipment.

import { cardCount, takesCard } from "../../data/card-slots";
import { hasMark } from "../../data/crafted-items";
import { kindName, refined } from "../../data/item-words";
import { type ItemDefinition, itemDatabase } from "../../data/items";
import type { ServerItem } from "../../net/features/bag";
import { WEAPON } from "../../net/item-types";

/** A piece as the window shows it: its row of the bag laid over what is known of its kind. */
export type Gear = Partial<ItemDefinition> & ServerItem;

export const gearOf = (row: ServerItem): Gear => ({ ...itemDatabase.get(row.itemId), ...row });

/** A crafted, a forged and a hatching thing bear a mark where their first card would be. */
export const isMarked = ({ cards }: Partial<Gear>): boolean => hasMark(cards);

export const gearLabel = (item: Gear): string =>
	`${refined(item.name ?? "", item.refine)} [${cardCount(item)}/${item.slots ?? 0}]`;

/** Whether a card is made for a piece that still has room for it. */
export const isFor = (item: Gear, cardLocation = 0): boolean => takesCard(item, item.typeId === WEAPON, cardLocation);

/** Whether it is worth asking the server about a piece; what it then offers counts. */
export function mayTake(item: Gear, cardLocation = 0): boolean {
	const { equipment, wear, identified } = item;
	return Boolean(equipment && !wear && identified && isFor(item, cardLocation));
}

export const cardName = (id: number): string => kindName(id, `Kad #${id}`);
