/*
 * Checks the words of the server's choice window without drawing it: how an option reads for its
 * kind of list, and which title and hint a list gets.
 */
import { expect, it } from "vitest";
import type { SkillMenuOption } from "../net/features/skill-menus";
import { hintOf, optionText, titleOf } from "./skill-menu";

// Both slot rows end at 1 from different counts: 2 - 1 for identify, 0 + 1 for repair. The
// toString map must come back as its own name, not as an inherited property.
it.each<[Parameters<typeof optionText>[0], SkillMenuOption, string]>([
	["warp", { value: "prt_fild08.GAT" }, "Lanternmead"],
	["warp", { value: "toString.gat" }, "toString"],
	["warp", { value: "Random" }, "Rawak (map ini)"],
	["autoSpell", { value: 14, label: "Cold Bolt" }, "Cold Bolt"],
	["identify", { value: 2, index: 2, itemId: 1201 }, "Knife  [slot 1]"],
	["repair", { value: 0, index: 0, itemId: 1201, refine: 4 }, "+4 Knife  [slot 1]"],
	["produce", { value: 65000, itemId: 65000 }, "Item 65000"],
])("tells an option of the list %s", (kind, option, text) => {
	expect(optionText(kind, option)).toBe(text);
});

it("says what a list is for, and why it is empty", () => {
	// Skill 27 turns a warp list into a portal; 26 keeps the general title.
	const menu = { menuId: 1, menuKind: "warp", skill: 27, listType: 0, options: [{ value: "a" }] } as const;
	expect([titleOf({ ...menu, options: [] }), titleOf({ ...menu, skill: 26, options: [] })]).toEqual([
		"WARP PORTAL",
		"TELEPORT",
	]);
	expect(hintOf({ ...menu, options: [...menu.options] })).toContain("/memo");
	expect(hintOf({ ...menu, options: [] })).toBe("Tiada pilihan tersedia. Semak bahan, item dan tahap skill.");
});
