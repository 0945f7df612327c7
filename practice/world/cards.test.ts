/*
 * Plays the card exchange against a trial world. Gear is looked up by its traits and laid into a
 * player's bag, then a card for weapons and one for shields is used and tried on all three pieces.
 * What the server lists as candidates and what is left of the card stack must both agree with the
 * places expected.
 */
import { expect, test } from "vitest";
import { type Goods, goodsNumbered } from "../rules/items";
import { FIRST_INDEX } from "./bag";
import { TrialWorld } from "./trial-world.fixture";

const piece = (fits: (goods: Goods) => boolean): number => [...goodsNumbered.values()].find(fits)!.id;
const hasSlot = ({ slots = 0 }: Goods): boolean => slots > 0;
const SWORD = piece((goods) => goods.type === "weapon" && goods.location === 2 && hasSlot(goods));
const KATANA = piece((goods) => goods.type === "weapon" && goods.location === 34 && hasSlot(goods));
const SHIELD = piece((goods) => goods.type === "shield" && hasSlot(goods));
const cardFor = (place: string): number =>
	piece(({ type, desc }) => type === "card" && desc!.endsWith(`For ${place}.`));

test("a card goes only where it belongs, and isn't used up elsewhere", () => {
	const { player, asks, heard } = new TrialWorld().join(7);
	const { bag } = player.character;
	bag.splice(0, bag.length, ...[SWORD, KATANA, SHIELD].map((id) => ({ id, amount: 1, worn: 0 })));
	for (const [place, fitting] of [
		["weapons", [0, 1]],
		["shields", [2]],
	] as const) {
		// The gear fills places 0 to 2, so a fresh stack of three cards goes to 3. Two weapons
		// leave 3 - 2 = 1 card, the one shield leaves 2.
		bag[3] = { id: cardFor(place), amount: 3, worn: 0 };
		asks("UseCard", { index: 3 + FIRST_INDEX });
		expect(heard("cardCandidates").at(-1)).toEqual({ items: fitting.map((at) => ({ index: at + FIRST_INDEX })) });
		for (const at of [0, 1, 2]) asks("InsertCard", { cardIndex: 3 + FIRST_INDEX, equipmentIndex: at + FIRST_INDEX });
		expect(bag[3]?.amount).toBe(3 - fitting.length);
	}
});
