// What the bag tells of things: which tab shows them, what can be done with them, and their words.

import type { Equipment, InventoryItem } from "../../data/belongings";
import { cardCount } from "../../data/card-slots";
import { PET_ACCESSORY, PET_EGG } from "../../net/item-types";

export type BagTab = "all" | "usable" | "equip" | "etc";

type Thing = Partial<InventoryItem>;

const GEAR_TYPES: ReadonlySet<string | undefined> = new Set([
	"weapon",
	"shield",
	"armor",
	"headTop",
	"garment",
	"shoes",
	"equip",
]);

export const isGear = ({ slot, type }: Thing): boolean => Boolean(slot) || GEAR_TYPES.has(type);
const isUsable = ({ type }: Thing): boolean => type === "usable";

const SHOWN: Readonly<Record<BagTab, (thing: Thing) => boolean>> = {
	all: () => true,
	usable: isUsable,
	equip: isGear,
	etc: (thing) => thing.type === "etc" || (!isUsable(thing) && !isGear(thing)),
};

export const thingsOf = (tab: BagTab, bag: readonly InventoryItem[]): InventoryItem[] => bag.filter(SHOWN[tab]);

/** What the button beside a chosen thing offers; nothing where there is nothing to do. */
export function deedFor(thing: Thing): "EQUIP" | "PASANG" | "USE" | undefined {
	if (isGear(thing) || thing.typeId === PET_ACCESSORY) return "EQUIP";
	if (thing.type === "card") return "PASANG";
	return isUsable(thing) || thing.typeId === PET_EGG ? "USE" : undefined;
}

/** Whether one uses a thing; all others are put on. */
export const isForUse = (thing: Thing): boolean => ["USE", "PASANG"].includes(deedFor(thing) ?? "");

/** What follows the description of a thing in the bag. */
export function bagFigures({ amount, atk, def }: Thing): string {
	return ` (Owned: ${amount || 1})${atk ? ` [ATK: +${atk}]` : ""}${def ? ` [DEF: +${def}]` : ""}`;
}

/** What follows the description of a thing that is worn. */
export function wornFigures({ atk, def, slot }: Thing): string {
	return `${atk ? ` | ATK +${atk}` : ""}${def ? ` | DEF +${def}` : ""} [Slot: ${slot?.toUpperCase()}]`;
}

/** The card slots of everything worn, and how many of them hold one. */
export function cardSlots(worn: readonly Thing[]): { used: number; all: number } {
	let used = 0;
	let all = 0;
	for (const { slots = 0, cards } of worn) {
		all += slots;
		used += cardCount({ slots, cards });
	}
	return { used, all };
}

/** What a slot's card says of what is worn there. */
export function wornName(slot: string, equipment: Equipment): string | undefined {
	const item = equipment[slot];
	return item ? `${slot === "ammo" ? `x${item.amount} ` : ""}${item.name}` : undefined;
}
