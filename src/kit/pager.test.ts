/*
 * Checks that pageOf keeps the wanted page within those there are.
 */
import { expect, it } from "vitest";
import { pageOf } from "./pager";

const thirteen = Array.from({ length: 13 }, (_, index) => index);

it.each([
	["an empty list has one empty page", [], 3, { page: 0, pages: 1, things: [] }],
	["the last page holds the rest", thirteen, 1, { page: 1, pages: 2, things: [12] }],
	["a page that is no more becomes the last one", thirteen, 5, { page: 1, pages: 2, things: [12] }],
	["nothing lies before the first page", thirteen.slice(0, 2), -1, { page: 0, pages: 1, things: [0, 1] }],
])("%s", (_, list, wanted, page) => {
	// At 12 to a page, 13 things make two pages, so page 5 becomes 1 and holds only thing 12.
	expect(pageOf(list, wanted, 12)).toEqual(page);
});
