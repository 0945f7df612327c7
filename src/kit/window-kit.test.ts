/*
 * Checks that a name is shrunk step by step to fit a fixed width, and cut only at the smallest
 * size.
 */
import { expect, test } from "vitest";
import { fontAdvances } from "../data/font-advances";
import { TextBlock } from "../engine/gui";
import { publish } from "../shell/globals";
import { textWidth } from "./text-layout";
import { writeWhole } from "./window-kit";

publish("HV_FONT_ADVANCES", fontAdvances);

const ROOM = 557;

// Shrinking stops at 27, where 23 W are still wider than 557, so letters give way to dots.
test.each([
	["a short name keeps its size", "Melati", 44, "Melati"],
	["a long one is written as large as it fits", "Kenanga_Sari_dari_Bukit", 42, "Kenanga_Sari_dari_Bukit"],
	["one that could not be read any smaller is cut", "W".repeat(23), 27, `${"W".repeat(18)}...`],
])("%s", (_name, name, size, shown) => {
	const block = new TextBlock("name");
	expect([writeWhole(block, name, ROOM, 44), block.text]).toEqual([size, shown]);
	expect(textWidth(block.text, size)).toBeLessThanOrEqual(ROOM);
});
