/*
 * Checks how items are looked up, described, used and merged from several tables. Most tests read
 * the one database that is built when the module loads, so they depend on the real item data. The
 * merging test builds a small database of its own, where each source can be told apart by its
 * values.
 */
import { afterEach, describe, expect, it, vi } from "vitest";
import { ItemDatabase, itemDatabase, itemIcons, type Shelf } from "./items";

afterEach(() => {
	// Without this, Math.random would stay pinned for the tests that follow.
	vi.restoreAllMocks();
});

// The empty values and 0 are turned away before the map is asked; the name becomes NaN, which is
// no item's key.
it.each([0, "", null, undefined, 99_999, "Red Potion"])("knows no item %j", (id) => {
	expect(itemDatabase.get(id)).toBeNull();
});

it("finds an item by its number, in digits too, and by its name however it is written", () => {
	const potion = itemDatabase.get(501);
	expect(potion).toMatchObject({ id: 501, name: "Red Potion", type: "usable", weight: 7, buy: 50, sell: 25 });
	// The very same object comes back, not a copy, which is why callers must not change it.
	expect(itemDatabase.get("501")).toBe(potion);
	expect(itemDatabase.getByName("  RED potion ")).toBe(potion);
	// Only the outer blanks are trimmed; those inside a name must match exactly.
	for (const name of ["Red  Potion", "RedPotion", "", null]) expect(itemDatabase.getByName(name)).toBeNull();
	// Two swords differ in their card slots only.
	expect(itemDatabase.getByName("sword")?.id).toBe(1101);
});

describe("what the server's table and play without a server both know", () => {
	it("is as the server says, with what only the client knows", () => {
		expect(itemDatabase.get(1101)).toMatchObject({ name: "Sword", atk: 25, slots: 3, weaponTypeId: 2, location: 2 });
		// 34 is 2 + 32, the weapon's place and the shield's together.
		expect(itemDatabase.get(1116)).toMatchObject({ name: "Katana", weaponTypeId: 3, location: 34 });
		expect(itemDatabase.get(1250)).toMatchObject({ weaponTypeId: 16, location: 34, agiBonus: 90, aspd: 193 });
		expect(itemDatabase.get(1101)?.desc).toMatch(/^Sword\. ATK 25\. Slots 3\. Base Lv\.2\+\. Job: Alchemist, .*Thief$/);
	});

	it("tells what a thing does that one can use without a server", () => {
		expect(itemDatabase.get(501)?.desc).toBe("Tastes of red. Restores 45 ~ 65 HP.");
		expect(itemDatabase.get(507)?.desc).toBe("Sunroot. Use and effects are handled by the server.");
		expect(itemDatabase.get(529)?.desc).toBe("Lantern Candy. Use and effects are handled by the server.");
		expect(itemDatabase.get(715)?.desc).toBe("Yellow Gemstone. Skill material / crafting item.");
		// This card keeps the client's own words; a text made from its shelf would begin with its
		// name, as the next one does.
		expect(itemDatabase.get(4001)?.desc).toBe("Always slightly damp. LUK +2, for armour.");
		expect(itemDatabase.get(4029)?.desc).toBe("Bramble Boar Card. For weapons.");
	});
});

it.each([
	[501, { hp: 45, sp: 0, msg: "+45 HP Restored!" }, { hp: 65, sp: 0, msg: "+65 HP Restored!" }],
	[504, { hp: 325, sp: 0, msg: "+325 HP Restored!" }, { hp: 405, sp: 0, msg: "+405 HP Restored!" }],
	[505, { hp: 0, sp: 40, msg: "+40 SP Restored!" }, { hp: 0, sp: 60, msg: "+60 SP Restored!" }],
])("%i gives back from its least to its most", (id, least, most) => {
	const chance = vi.spyOn(Math, "random").mockReturnValue(0);
	expect(itemDatabase.get(id)?.script?.()).toEqual(least);
	// Math.random stays below 1, so a value just under it stands for the highest roll.
	chance.mockReturnValue(0.999_999);
	expect(itemDatabase.get(id)?.script?.()).toEqual(most);
});

it("lets a companion's row win over all others, and keeps what it doesn't name", () => {
	const shelves: Shelf[] = [{ shared: { type: "usable" }, rows: [[643, "Incubator", 3, 3000]] }];
	const icons = { 643: "drawn.png", 700: "nobody.png" };
	const script = () => ({ hp: 1, sp: 0, msg: "" });
	// Later sources win: the icon goes from own.png to drawn.png to pet.png, and the name is the
	// shelf's because the companion row gives none. The script is found in the base only and must
	// survive each merge.
	const database = new ItemDatabase({
		base: [{ id: 643, name: "Old Incubator", type: "usable", icon: "own.png", script }],
		words: {},
		shelves,
		icons,
		companions: { 643: { icon: "pet.png" }, 9001: { name: "Poring Egg", icon: "egg.png" } },
	});
	expect(database.get(643)).toMatchObject({ name: "Incubator", icon: "pet.png", script });
	expect(database.get(9001)).toEqual({ name: "Poring Egg", icon: "egg.png" });
	// A picture alone makes no item.
	expect(database.get(700)).toBeNull();
	// The caller's own icon object is changed in place, and a picture that belongs to no item
	// stays in it.
	expect(icons).toEqual({ 643: "pet.png", 700: "nobody.png", 9001: "egg.png" });
});

it("shows every item by the picture that is stored for it", () => {
	// The second argument names the item when the check fails.
	for (const item of itemDatabase.items.values()) expect(item.icon, item.name).toBe(itemIcons[item.id]);
});
