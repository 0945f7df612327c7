import { expect, it } from "vitest";
import { toastSpot } from "./toasts";

it.each([
	["a phone held sideways", 400, 2337, 1080, { top: 105, x: 0 }],
	["a desktop window, below the character's box", 530, 1728, 1080, { top: 225, x: 0 }],
	["a nearly square window, left of the small map and above the character", 800, 1440, 1080, { top: 225, x: -125 }],
	["a phone held upright, below the small map", 700, 1180, 2553, { top: 575, x: 0 }],
])("a notice covers nothing on %s", (_, width, across, down, spot) => {
	expect(toastSpot(width, across, down)).toEqual(spot);
});
