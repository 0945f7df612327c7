/*
 * Holds noticePlace to a worked result for screens held sideways, slim ones and upright ones.
 */
import { expect, it } from "vitest";
import { noticePlace } from "./notice-place";

// On the tablet the room is 1180 - 30 - 430 - 15 = 705, so scale is 705 / 940 = 0.75 and x is
// 237.5 - 445 = -207.5.
it.each([
	["a phone held sideways", 400, { width: 2337, height: 1080 }, { top: 105, scale: 1 }],
	["a desktop window", 1200, { width: 1728, height: 1080 }, { top: 105, scale: 1 }],
	[
		"a tablet held upright, beside the small map",
		940,
		{ width: 1180, height: 1573 },
		{ top: 225, x: -207.5, scale: 0.75 },
	],
	["a slim window, below the small map", 500, { width: 1180, height: 2553 }, { top: 575, scale: 1.5 }],
	["a phone held upright, below the small map there", 1000, { width: 780, height: 1688 }, { top: 358, scale: 0.75 }],
])("a notice has its place on %s", (_, width, screen, place) => {
	const notice = { top: 105, width, height: 44 };
	expect(noticePlace(notice, screen)).toEqual({ ...notice, ...place });
});
