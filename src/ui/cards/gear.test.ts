/*
 * Checks how a piece is labelled and whether it is worth asking the server about it for a given
 * card. Everything starts from one sword, copied with a few fields changed, so the cases don't
 * affect each other.
 */
import { expect, it } from "vitest";
import { cardCount } from "../../data/card-slots";
import type { ServerItem } from "../../net/features/bag";
import { type Gear, gearLabel, mayTake } from "./gear";

const row: ServerItem = {
	index: 3,
	itemId: 1102,
	typeId: 4,
	amount: 1,
	wear: 0,
	location: 2 | 32,
	identified: true,
	equipment: true,
	cards: [4001, 0, 0, 0],
};
/**
 * Passes for a card of location 2 as it stands: unworn, identified, one of three slots filled.
 * Each refusal below therefore comes from the one thing its case changes.
 */
const sword: Gear = { ...row, name: "Sword", slots: 3 };

it("names a piece with its cards, and counts none where a maker's mark stands in their place", () => {
	expect(gearLabel({ ...sword, refine: 7 })).toBe("+7 Sword [1/3]");
	expect(gearLabel({ ...row, name: "Hat" })).toBe("Hat [0/0]");
	for (const mark of [254, 255, 256]) expect(cardCount({ ...sword, cards: [mark, 4001, 0, 0] })).toBe(0);
});

it.each<[string, Partial<Gear>, number, boolean]>([
	["a free slot", {}, 2, true],
	["no slot left", { cards: [4001, 4001, 4001, 0] }, 2, false],
	["worn", { wear: 2 }, 2, false],
	["unknown", { identified: false }, 2, false],
	["forged", { cards: [255, 0, 0, 0] }, 2, false],
	["a card for another place", {}, 16, false],
	["a shield's card for a weapon that takes both hands", {}, 32, false],
	["the same card for a shield", { typeId: 5 }, 32, true],
])("%s: worth asking the server?", (_, more, cardLocation, worth) => {
	expect(mayTake({ ...sword, ...more }, cardLocation)).toBe(worth);
});
