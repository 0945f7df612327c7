/*
 * Checks the words that windows show for a thing, from its short name to the full sheet in a
 * letter. Both samples are the same kind of sword and differ in refinement and in what their card
 * places hold: a card in one, a maker's marks in the other. The tests spread them and override
 * single fields, so changing a sample shifts several expectations.
 */
import { expect, test } from "vitest";
import { craftedLines, economyItemDetails, itemName, itemStock, letterSheet } from "./item-words";

const SWORD = { itemId: 1102, amount: 1, refine: 7, identified: true, cards: [4029, 0, 0, 0] };
/** A fire blade with two star crumbs, made by character 150000. */
const FORGED = { ...SWORD, refine: 0, cards: [255, 0x0a03, 18928, 2] };

test("a thing is named with its refinement, and an unknown one by its number", () => {
	expect([itemName(SWORD), itemName({ itemId: 987654 })]).toEqual(["+7 Sword", "Item #987654"]);
	expect([itemStock({ price: 9, amount: 3 }), itemStock({})]).toEqual(["9 Zeny/unit | 3 unit", "0 unit"]);
});

test("a thing for sale tells its cards and options, or the marks of a special one", () => {
	const options = [{ id: 3, value: -2, param: 0 }];
	expect(
		economyItemDetails({ ...SWORD, price: 50, options })
			.split("\n")
			.slice(0, 5),
	).toEqual([
		"+7 Sword [ID 1102]",
		"Jumlah: 1 | Harga/unit: 50 Zeny",
		"Identified: Ya | Broken: Tidak | Refine: 7",
		"Kad: Bramble Boar Card, Kosong, Kosong, Kosong",
		"Options: #3 = -2 (param 0)",
	]);
	// Marked cards are listed as raw numbers, so 0x0a03 appears as 2563 and no card name is looked
	// up.
	expect(economyItemDetails(FORGED)).toContain("Kad: Metadata item khas: 255, 2563, 18928, 2\nOptions: Tiada");
});

test("a letter tells who made the thing in it", () => {
	// The last two places hold the maker's number, low half first: 18928 + 2 × 65536 = 150000.
	expect(letterSheet(FORGED)).toContain("Elemen: Fire · Star Crumb: 2\nMaker: Watak #150000");
	expect(letterSheet({ ...FORGED, creatorName: "Ilse" })).toContain("Maker: Ilse");
	const egg = letterSheet({ itemId: 9001, cards: [256, 0, 0, 0], bindOnEquip: 1 });
	expect(egg).toContain("Telur pet\nTerikat apabila dipakai");
	expect(egg).not.toContain("Kad:");
});

test("the bag tells of one's own work by one's own name", () => {
	const self = { charId: 150_000, charName: "Wanderer" };
	expect(craftedLines(FORGED, self)).toEqual(["Forged: Fire", "Star Crumb: 2", "Pembuat: Wanderer"]);
	// With another character's number the maker stays unknown, and the empty line is filtered out.
	expect(craftedLines(FORGED, { ...self, charId: 1 })).toHaveLength(2);
	expect(craftedLines(SWORD, self)).toEqual([]);
});
