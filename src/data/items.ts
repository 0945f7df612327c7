// What the client knows of an item by its number or name.

import { baseItems } from "./base-items";
import companionItems from "./made/companion-items";
import pictures from "./made/item-icons";
import made from "./made/items";

export type ItemKind =
	"usable" | "etc" | "card" | "ammo" | "weapon" | "shield" | "armor" | "garment" | "shoes" | "headTop" | "accessory";

/** What using an item does where no map server says so. */
export interface UseEffect {
	hp?: number;
	sp?: number;
	msg: string;
	/** Where it takes its user. */
	action?: "teleport_random" | "warp_dovezave";
}

export interface ItemDefinition {
	id: number;
	name: string;
	type: ItemKind;
	subType?: string;
	weight?: number;
	buy?: number;
	sell?: number;
	/** File name below hv/items/. */
	icon?: string;
	desc?: string;
	/** The slot of the character's record that the piece fills without a map server. */
	slot?: string;
	/** Places on the body, as the map protocol's bits. */
	location?: number;
	atk?: number;
	def?: number;
	mdef?: number;
	/** Places for cards. */
	slots?: number;
	equipLevelMin?: number;
	/** 0 for no limit. */
	equipLevelMax?: number;
	gender?: string;
	weaponType?: string;
	weaponTypeId?: number;
	/** Its sprite on the character; 0 when the item's own number is the view, or there is none. */
	viewId?: number;
	/** For a card: the places on the body whose gear takes it. */
	cardLocation?: number;
	compoundSlot?: string;
	/** Without a map server: the AGI and the attack speed that the weapon brings. */
	agiBonus?: number;
	aspd?: number;
	intBonus?: number;
	matkPercent?: number;
	hpBonus?: number;
	spBonus?: number;
	script?: (character?: object) => UseEffect;
}

/** Items that share everything but what their rows say. */
export interface Shelf {
	shared: Pick<ItemDefinition, "type"> & Partial<ItemDefinition>;
	/** Who may wear them. */
	jobs?: string;
	/** The server computes what they give their wearer. */
	gifted?: boolean;
	rows: ShelfRow[];
}
export type ShelfRow =
	| [id: number, name: string, weight: number, buy: number]
	| [
			id: number,
			name: string,
			weight: number,
			buy: number,
			atk: number,
			def: number,
			slots: number,
			level: number,
			view: number,
	  ];

/** What a card is for, by the bits of the places where such gear is worn. */
const MADE_FOR: Readonly<Record<number, string>> = {
	2: "weapons",
	4: "garments",
	16: "armour",
	32: "shields",
	64: "shoes",
	256: "headgear",
};

function describe({ shared: { type, cardLocation }, jobs, gifted }: Shelf, name: string, row: ShelfRow): string {
	if (type === "usable") return `${name}. Use and effects are handled by the server.`;
	if (type === "ammo") return `${name}. Ammunition.`;
	if (type === "card") return `${name}. For ${MADE_FOR[cardLocation!]}.`;
	if (row.length === 4) return `${name}. Skill material / crafting item.`;
	const [, , , , atk, , slots, level] = row;
	const told = `${name}. ATK ${atk}. ${slots ? `Slots ${slots}. ` : ""}Base Lv.${level}+. Job: ${jobs}`;
	return gifted ? `${told}. Equipment bonuses are calculated by the server.` : told;
}

const unpack = (shelf: Shelf): ItemDefinition[] =>
	shelf.rows.map((row) => {
		const [id, name, weight, buy, atk, def, slots, equipLevelMin, viewId] = row;
		const item: ItemDefinition = {
			id,
			name,
			weight,
			buy,
			sell: Math.floor(buy / 2),
			desc: describe(shelf, name, row),
			...shelf.shared,
		};
		return row.length === 4 ? item : Object.assign(item, { atk, def, slots, equipLevelMin, equipLevelMax: 0, viewId });
	});

export type ItemIcons = Record<string, string>;
/** Parts of items, by their numbers. */
export type ItemRows = Readonly<Record<string, Partial<ItemDefinition>>>;

/** Pictures are stored once, with the items that show them. */
const iconsByItem = (): ItemIcons =>
	Object.fromEntries(
		Object.entries<number[]>(pictures).flatMap(([digits, items]) => items.map((id) => [id, `hv_item_${digits}.png`])),
	);

interface ItemTables {
	base: readonly ItemDefinition[];
	/** What the things of `base` are like, before what they do. */
	words: Readonly<Record<string, string>>;
	shelves: readonly Shelf[];
	icons: ItemIcons;
	companions: ItemRows;
}

export class ItemDatabase {
	readonly items = new Map<number, ItemDefinition>();

	/** The icon table learns the companions' icons, too. */
	constructor({ base, words, shelves, icons, companions }: ItemTables) {
		const { items } = this;
		for (const item of base)
			items.set(item.id, { ...item, desc: [words[item.id], item.desc].filter(Boolean).join(" ") });
		for (const item of shelves.flatMap(unpack)) {
			const known = items.get(item.id);
			// Of gear the server's table tells more, of everything else our own words do.
			items.set(item.id, known ? { ...known, ...item, desc: item.slot ? item.desc : known.desc } : item);
		}
		for (const [id, icon] of Object.entries(icons)) {
			const item = items.get(Number(id));
			if (item) item.icon = icon;
		}
		for (const [id, row] of Object.entries(companions)) {
			items.set(Number(id), { ...items.get(Number(id)), ...row } as ItemDefinition);
			if (row.icon) icons[id] = row.icon;
		}
	}

	/** The entry is shared: copy it before changing anything. */
	get(id: number | string | null | undefined): ItemDefinition | null {
		return (id && this.items.get(Number(id))) || null;
	}

	/** Of several items with one name, the one with the lowest number. */
	getByName(name: string | null | undefined): ItemDefinition | null {
		if (!name) return null;
		const wanted = String(name).trim().toLowerCase();
		let found: ItemDefinition | null = null;
		for (const item of this.items.values())
			if (item.name?.toLowerCase() === wanted && (!found || item.id < found.id)) found = item;
		return found;
	}
}

export const itemIcons = iconsByItem();
export { companionItems };
export const itemDatabase = new ItemDatabase({
	...(made as Pick<ItemTables, "words" | "shelves">),
	base: baseItems,
	icons: itemIcons,
	companions: companionItems,
});
