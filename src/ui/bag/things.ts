// What the bag tells of things: which tab shows them, what can be done with them, and their words.

import type { Equipment, InventoryItem } from "../../data/belongings";
import { cardCount } from "../../data/card-slots";
import { conditionOf } from "../../data/item-words";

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

/** The map server's types for what belongs to pets: eggs are hatched, accessories put on. */
const [EGG, PET_ACCESSORY] = [7, 8];

/** What the button beside a chosen thing offers; nothing where there is nothing to do. */
export function deedFor(thing: Thing): "EQUIP" | "PASANG" | "USE" | undefined {
	if (isGear(thing) || thing.typeId === PET_ACCESSORY) return "EQUIP";
	if (thing.type === "card") return "PASANG";
	return isUsable(thing) || thing.typeId === EGG ? "USE" : undefined;
}

/** Whether one uses a thing; all others are put on. */
export const isForUse = (thing: Thing): boolean => ["USE", "PASANG"].includes(deedFor(thing) ?? "");

/** What the corner of its place tells of a thing: how many there are, or what has been made of this one. */
export function signsOf(thing: Thing): string {
	const { amount = 1, refine, identified, damaged } = thing;
	if (amount > 1) return `x${amount}`;
	const cards = isGear(thing) ? cardCount(thing) : 0;
	const signs = [refine && `+${refine}`, cards && `[${cards}]`, identified === false && "?", damaged && "!"];
	return signs.filter(Boolean).join(" ");
}

const JOBS = /Job: ([^.]+)/;

/** A long list of who may wear a thing is cut short, so one's own job stands first in it. */
export const toldTo = (job: string, desc = ""): string =>
	desc.replace(JOBS, (told, names: string) => {
		const own = job.replaceAll(" ", "");
		const jobs = names.split(", ");
		return jobs.includes(own) ? `Job: ${[own, ...jobs.filter((name) => name !== own)].join(", ")}` : told;
	});

/** What gear gives besides attack and defence. */
const gifts = ({ agiBonus, intBonus, matkPercent, hpBonus, spBonus }: Thing): [name: string, gift: string][] =>
	(
		[
			["AGI", agiBonus],
			["INT", intBonus],
			["MATK", matkPercent && `${matkPercent}%`],
			["HP", hpBonus],
			["SP", spBonus],
		] as const
	).flatMap(([name, gift]) => (gift ? [[name, `+${gift}`]] : []));

/** What follows the description of a thing in the bag. */
export function bagFigures(thing: Thing): string {
	const { amount, atk, def } = thing;
	const condition = conditionOf(thing).map((words) => ` [${words}]`);
	const figures = [["ATK", atk && `+${atk}`], ["DEF", def && `+${def}`], ...gifts(thing)];
	const told = figures.flatMap(([name, figure]) => (figure ? [` [${name}: ${figure}]`] : []));
	return ` (Owned: ${amount || 1})${condition.join("")}${told.join("")}`;
}

/** What follows the description of a thing that is worn. */
export function wornFigures(thing: Thing): string {
	const { atk, def, slot } = thing;
	const more = gifts(thing).map(([name, gift]) => ` | ${name} ${gift}`);
	return `${atk ? ` | ATK +${atk}` : ""}${def ? ` | DEF +${def}` : ""}${more.join("")} [Slot: ${slot?.toUpperCase()}]`;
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
