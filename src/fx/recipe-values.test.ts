/*
 * Checks the readers of recipe rows against results worked out by hand. Chance is passed in as a
 * fixed function, so a random spread has one known answer. The tables show which field wins when
 * several are set, what stands in for an absent one, and where results are clamped.
 */
import { expect, test } from "vitest";
import { axisOf, drawn, numberOf, opacityOf, sizeOf } from "./recipe-values";

/**
 * At 1 a spread gives its full positive reach: (1 * 2 - 1) * 3 = 3.
 */
const most = (): number => 1;
const middle = (): number => 0.5;

test.each([
	[{}, [0, 0]],
	[{ posx: 2 }, [2, 2]],
	[{ posx: 2, posxStart: 5 }, [5, 2]],
	[{ posxStart: 5, posxRand: 3 }, [3, 3]],
	[{ posxRand: 3, posxRandDiff: 4 }, [4, 4]],
	[{ posx: 1, posxEndRand: 2, posxEndRandMiddle: 10 }, [1, 12]],
])("where %j begins and ends", (row, places) => {
	expect(axisOf(row, "posx", most)).toEqual(places);
});

test.each([
	[{}, 0, [100, 100]],
	[{ size: 40, sizeStart: 10 }, 0, [10, 40]],
	[{ sizeX: 30, sizeStart: 10, sizeEndX: 60 }, 0, [30, 60]],
	[{ size: 50, sizeRand: 20 }, 0, [70, 70]],
	[{ sizeRandX: 5, sizeRandXMiddle: 20 }, 0, [25, 25]],
	[{ sizeRandStartX: [10, 20] }, 0, [20, 100]],
	[{ size: 10, sizeDelta: -20 }, 2, [0.1, 0.1]],
])("how wide %j is as duplicate %i", (row, index, sizes) => {
	expect(sizeOf(row, "X", index, most)).toEqual(sizes);
});

test("a field that is no number counts as absent", () => {
	expect([undefined, null, "x", Number.NaN, "7", 0].map((value) => numberOf(value, 3))).toEqual([3, 3, 3, 3, 7, 0]);
	expect([drawn([2, 4], 0, middle), drawn(5), drawn(undefined, 1)]).toEqual([3, 5, 1]);
});

test.each([
	[{ fade: true, fadeIn: true }, 0, [0, 0.5, 1, 0.5]],
	[{ fadeIn: true }, 0, [0, 0.625, 1, 1]],
	[{ fadeOut: true }, 0, [1, 1, 1, 0.625]],
	[{ alphaMax: 0.4, alphaMaxDelta: 0.1 }, 2, [0.6, 0.6, 0.6, 0.6]],
	[{ alphaMax: 7 }, 0, [1, 1, 1, 1]],
])("how much one sees of %j", (row, index, seen) => {
	const opacity = opacityOf(row, index);
	// Rounding drops floating-point noise: 0.4 + 0.1 * 2 comes out slightly above 0.6.
	expect([0, 0.125, 0.5, 0.875].map((passed) => Number(opacity(passed).toFixed(6)))).toEqual(seen);
});
