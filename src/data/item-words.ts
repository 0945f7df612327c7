// What is said of a thing wherever things are looked at: its name, and all there is to know about it.

import { cardCount } from "./card-slots";
import { craftedItem, hasMark, isEgg } from "./crafted-items";
import { itemDatabase } from "./items";

/** Whatever a window knows of a thing; what it doesn't, the thing hasn't. */
interface Thing {
	itemId: number;
	amount?: number;
	/** For one. */
	price?: number;
	refine?: number;
	identified?: boolean;
	damaged?: boolean;
	cards?: readonly number[];
	options?: readonly { id: number; value: number; param: number }[];
	/** 1: it will be bound to whoever wears it first; 2: it is bound. */
	bindOnEquip?: number | null;
	creatorName?: string;
}

export const ELEMENTS = ["Neutral", "Water", "Earth", "Fire", "Wind", "Poison", "Holy", "Shadow", "Ghost", "Undead"];

/** The name of its kind. */
export const kindName = (itemId: number | undefined, unknown = `Item #${itemId}`): string =>
	itemDatabase.get(itemId)?.name ?? unknown;

export const refined = (name: string, refine = 0): string => `${refine ? `+${refine} ` : ""}${name}`;

export const itemName = ({ itemId, refine }: Pick<Thing, "itemId" | "refine">, unknown?: string): string =>
	refined(kindName(itemId, unknown), refine);

/** Its name with what somebody has put into it: "+7 Sword [2/4]". */
export function pieceName(thing: Partial<Thing>): string {
	const { slots = 0 } = itemDatabase.get(thing.itemId) ?? {};
	const name = refined(kindName(thing.itemId), thing.refine);
	return slots && !hasMark(thing.cards) ? `${name} [${cardCount({ ...thing, slots })}/${slots}]` : name;
}

/** What else sets it apart from others of its kind. */
export function conditionOf({ cards, options, identified, damaged }: Partial<Thing>): string[] {
	const is: readonly (readonly [true: boolean | undefined, words: string])[] = [
		[identified === false, "belum dikenal"],
		[damaged, "rosak"],
		[hasMark(cards) && !isEgg(cards), "buatan tangan"],
		[Boolean(options?.length), "istimewa"],
	];
	return is.flatMap(([holds, words]) => (holds ? words : []));
}

/** Whether a merchant who pays by its kind gets more than they pay for. */
export const isSpecial = (thing: Partial<Thing>): boolean =>
	Boolean(thing.refine) || (thing.cards ?? []).some(Boolean) || conditionOf(thing).length > 0;

/** Below the name: what one costs, and how many there are. */
export const itemStock = ({ amount = 0, price }: Pick<Thing, "amount" | "price">): string =>
	`${price === undefined ? "" : `${price} Zeny/unit | `}${amount} unit`;

const cardNames = (cards: readonly number[], unknown: string): string =>
	cards.map((id) => (id ? kindName(id, `${unknown}${id}`) : "Kosong")).join(", ");

const yes = (is: boolean | undefined): string => (is ? "Ya" : "Tidak");

/** A thing that is offered for something else, in six lines. */
export function economyItemDetails(thing: Thing): string {
	const { itemId, amount = 0, price, refine = 0, identified, damaged, cards = [0, 0, 0, 0], options = [] } = thing;
	const given = options.map(({ id, value, param }) => `#${id} = ${value} (param ${param})`);
	return [
		`${itemName(thing)} [ID ${itemId}]`,
		`Jumlah: ${amount}${price === undefined ? "" : ` | Harga/unit: ${price} Zeny`}`,
		`Identified: ${yes(identified)} | Broken: ${yes(damaged)} | Refine: ${refine}`,
		`Kad: ${hasMark(cards) ? `Metadata item khas: ${cards.join(", ")}` : cardNames(cards, "#")}`,
		`Options: ${given.join(", ") || "Tiada"}`,
		itemDatabase.get(itemId)?.desc ?? "",
	].join("\n");
}

function made(thing: Thing): string[] {
	const { cards = [0, 0, 0, 0], creatorName } = thing;
	const mark = craftedItem(thing);
	if (!mark) return [isEgg(cards) ? "Telur pet" : `Kad: ${cardNames(cards, "Kad #")}`];
	const { forged, element, stars, creatorId } = mark;
	return [
		...(forged ? [`Elemen: ${ELEMENTS[element] ?? `#${element}`} · Star Crumb: ${stars}`] : []),
		`Maker: ${creatorName || `Watak #${creatorId}`}`,
	];
}

const BOUND: Readonly<Record<number, string>> = { 1: "Terikat apabila dipakai", 2: "Item terikat" };

/** A thing that comes or goes with a letter, with whoever made it. */
export function letterSheet(thing: Thing): string {
	const { itemId, amount = 0, refine = 0, identified, damaged, options = [], bindOnEquip } = thing;
	const known = identified ? "Dikenal pasti" : "Belum dikenal pasti";
	const given = options.map(({ id, value, param }) => `#${id}: ${value}${param ? ` (${param})` : ""}`);
	return [
		itemName(thing),
		`Jumlah: ${amount}`,
		`${known} · ${damaged ? "Rosak" : "Tidak rosak"} · Refine +${refine}`,
		...made(thing),
		BOUND[bindOnEquip ?? 0],
		given.length ? `Options: ${given.join(", ")}` : "",
		itemDatabase.get(itemId)?.desc,
	]
		.filter(Boolean)
		.join("\n");
}

/** What the bag tells of a crafted thing, below what is known of its kind. Of its own works a character knows the maker. */
export function craftedLines(thing: Thing, self: { charId: number; charName: string }): string[] {
	const mark = craftedItem(thing);
	if (!mark) return [];
	const { forged, element, stars, creatorId } = mark;
	const maker = thing.creatorName || (creatorId === self.charId ? self.charName : "");
	return [
		forged && ELEMENTS[element] ? `Forged: ${ELEMENTS[element]}` : "",
		forged && Number.isInteger(stars) && stars <= 3 ? `Star Crumb: ${stars}` : "",
		maker && `Pembuat: ${maker}`,
	].filter(Boolean);
}
