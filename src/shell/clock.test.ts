/*
 * Checks the wall-clock fallback: set back from 1020 to 400, it gains an offset of 620, so 430 is
 * told as 1050.
 */
import { expect, test, vi } from "vitest";
import { clock } from "./clock";

test("time never runs backwards, even where there is only a wall clock", () => {
	vi.stubGlobal("performance", undefined);
	const told = [1000, 1020, 400, 430].map((now) => {
		vi.spyOn(Date, "now").mockReturnValue(now);
		return clock();
	});
	vi.unstubAllGlobals();
	expect(told).toEqual([1000, 1020, 1020, 1050]);
});
