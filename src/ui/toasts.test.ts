import { expect, it } from "vitest";
import { toastTop } from "./toasts";

it.each([
	["a phone held sideways", 400, 2337, 105],
	["a desktop window, beside the character's box", 530, 1728, 225],
	["a phone held upright, where the small map is in the way, too", 400, 1180, 575],
])("a notice covers nothing on %s", (_, width, screen, top) => {
	expect(toastTop(width, screen)).toBe(top);
});
