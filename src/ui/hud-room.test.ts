// Nothing of the HUD lies under a window or a panel in a way that looks like a mistake.

import { expect, it } from "vitest";
import { castPanelPlace } from "./cast-panel";
import { isMostlyCovered } from "./covered-hud";

/**
 * This box ends at 710 across and 210 down. The first window covers 670 by 150 of it, about 82%,
 * the second 370 by 180, about 54%, and the third begins at 230, below it. The limit for making
 * way therefore lies somewhere between 54% and 82%.
 */
const CHARACTER = { left: 30, top: 30, width: 680, height: 180 };

it.each([
	["a strip above the window", { left: 40, top: 60, width: 840, height: 960 }, true],
	["half of it beside the window", { left: 340, top: 20, width: 840, height: 960 }, false],
	["all of it above the window", { left: 40, top: 230, width: 840, height: 960 }, false],
])("the character's box makes way or not: %s", (_, window, makesWay) => {
	expect(isMostlyCovered(CHARACTER, window)).toBe(makesWay);
});

it("the panel of a cast stands in the middle, and hides at most the ends of the chat's lines on narrow screens", () => {
	expect([1728, 1920, 2337].map((width) => castPanelPlace(width).x)).toEqual([0, 0, 0]);
	for (const width of [600, 780, 1180, 1440, 1728]) {
		const at = castPanelPlace(width);
		const half = ((at.scale ?? 1) * at.width!) / 2;
		// The offset x counts from the screen's middle. At 1728 it is 0, so the left edge is 864
		// less half the scaled width.
		const left = width / 2 + (at.x ?? 0) - half;
		expect(left).toBeGreaterThanOrEqual(0);
		expect(left + 2 * half).toBeLessThanOrEqual(width);
		const isAboveChatAndSlots = at.bottom! >= 544;
		expect(isAboveChatAndSlots || left >= 554).toBe(true);
	}
});
