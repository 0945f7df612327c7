/*
 * Checks the arithmetic behind the world map and the minimap on plain values: where a map lies,
 * where its badge goes, how far the view may move, and which warps share a dot.
 */
import { expect, it } from "vitest";
import { warpDots } from "./minimap";
import { badgeSpot, clampView, spotOf } from "./world-map";

it.each([
	["xmas", 0.664, 0.176],
	["prt_fild08", 0.531, 0.635],
	["prt_fild02", 0.531, 0.586],
	["pay_dun00", 0.625, 0.723],
	["constructor", 0.531, 0.586],
])("%s lies at (%f, %f) of the world", (map, x, y) => {
	expect(spotOf(map)).toEqual([x, y]);
});

it("one reads where one is just above the place", () => {
	expect(badgeSpot("payon")).toEqual([156, 203]);
});

it.each([
	[
		{ zoom: 1.4, panX: 900, panY: -900 },
		{ zoom: 1.4, panX: 375, panY: -350 },
	],
	[
		{ zoom: 9, panX: 0, panY: 0 },
		{ zoom: 4, panX: 0, panY: 0 },
	],
	[
		{ zoom: 0.6, panX: 50, panY: 50 },
		{ zoom: 1, panX: 0, panY: 0 },
	],
])("%o is shown as %o", (wanted, shown) => {
	expect(clampView(wanted)).toEqual(shown);
});

// (15, 15) is 5 from the first dot on both axes and joins it; (18, 10) is exactly 8 away, no
// longer closer than 8.
it("gives warps that lie together one dot", () => {
	const dots = warpDots([
		{ x: 10, y: 10 },
		{ x: 15, y: 15 },
		{ x: 18, y: 10 },
	]);
	expect(dots).toEqual([
		{ x: 10, y: 10 },
		{ x: 18, y: 10 },
	]);
});
