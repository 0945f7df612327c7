// What gear and the cards in it give their wearer besides attack and defence.

import type { Stat } from "../../src/data/character-record";
import type { Item } from "../people";
import type { Change } from "./battle";
import { type Goods, goodsNumbered } from "./items";

/**
 * Looked up by the last word of the name, so words before it don't matter.
 */
const ACCESSORIES: Record<string, Stat> = {
	Ring: "str",
	Brooch: "agi",
	Necklace: "vit",
	Pendant: "vit",
	Earring: "int",
	Glove: "dex",
	Belt: "str",
	Rosary: "luk",
};
const LEVELS_A_POINT = 30;

/** By the creature; all its kin give the same. */
const CARDS: Record<string, Change> = {
	Poring: { luk: 2 },
	Fabre: { vit: 1, hp: 100 },
	Lunatic: { luk: 1, crit: 10 },
	Pipkin: { agi: 1 },
	Honeybuzz: { hit: 5 },
	Reedhopper: { flee: 4 },
	"Grass Snake": { gearAtk: 8 },
	Stumpling: { vit: 2 },
	"Tide Crab": { gearDef: 3 },
	"Mossback Snail": { gearDef: 4 },
	Thornroll: { gearDef: 2, vit: 1 },
	"Ember Fox": { agi: 2 },
	"Bramble Boar": { gearAtk: 12 },
	Snapbloom: { mdef: 5 },
	Capling: { int: 2 },
	"Grey Wolf": { crit: 30, gearAtk: 5 },
	Duskwing: { flee: 8 },
	"Marsh Wisp": { sp: 60, mdef: 3 },
	"Bone Squire": { str: 3 },
	"Cairn Golem": { hp: 300, defShare: 0.1 },
};

/**
 * Gives one point plus one for each full 30 levels required: level 29 gives 1, level 60 gives 3.
 * Other types and unlisted last words give an empty list.
 */
function accessoryGift({ type, name, equipLevelMin = 1 }: Goods): Change[] {
	const stat = type === "accessory" && ACCESSORIES[name.split(" ").at(-1)!];
	return stat ? [{ [stat]: 1 + Math.floor(equipLevelMin / LEVELS_A_POINT) }] : [];
}

/**
 * The first key of `CARDS` found inside the card's name decides, with upper and lower case told
 * apart. Unknown ids and goods that are no cards give nothing.
 */
const cardGift = (card: number): Change[] => {
	const goods = goodsNumbered.get(card);
	const creature = goods?.type === "card" && Object.keys(CARDS).find((name) => goods.name.includes(name));
	return creature ? [CARDS[creature]!] : [];
};

/**
 * Returns separate changes, ready for `sumOf`, instead of one total. The same card twice counts
 * twice: two that give `int` 2 add up to 4. An id without goods gives nothing, whatever cards it
 * holds.
 */
export function giftsOf({ id, cards = [] }: Item): Change[] {
	const goods = goodsNumbered.get(id);
	if (!goods) return [];
	const { intBonus = 0, matkPercent = 0, hpBonus = 0, spBonus = 0, agiBonus = 0 } = goods;
	// Percent becomes a share here, because `changed` multiplies by 1 plus the share: 15 turns
	// into 0.15.
	const own = { int: intBonus, agi: agiBonus, matkShare: matkPercent / 100, hp: hpBonus, sp: spBonus };
	return [own, ...accessoryGift(goods), ...cards.flatMap(cardGift)];
}
