/*
 * Checks two things about item pictures: that the noun in a name settles what is drawn, and that
 * no stocked item is clipped by its frame. The name tests compare raw pixel data under one fixed
 * number, so just the name and slot can make two pictures differ.
 */
import { expect, test } from "vitest";
import { allItems } from "../../items/stock";
import { itemPicture } from "./item-picture";

const found = (name: string) => itemPicture({ id: 7777, name, type: "etc" }).data;

test("the thing itself decides, not whom it came from", () => {
	expect(found("Horn of a Wolf")).toEqual(found("Wolf Horn"));
	expect(found("Wolf Horn")).not.toEqual(found("Wolf Tail"));
	const hat = (name: string) => itemPicture({ id: 7777, name, type: "headTop", slot: "headTop" }).data;
	expect(hat("Feather Beret")).not.toEqual(found("Feather"));
});

test("no icon is cut off: only its dark rim may touch the edge", () => {
	// Those of one name share a picture.
	const things = new Map(allItems().map((item) => [item.name, item]));
	const cut = [...things.values()].filter((item) => {
		const { data, width, height } = itemPicture(item);
		for (let i = 0; i < width * height; i++) {
			const [x, y] = [i % width, Math.floor(i / width)];
			const edge = x === 0 || y === 0 || x === width - 1 || y === height - 1;
			// Four values per pixel, alpha last: a transparent edge pixel passes, and so does one
			// whose brightest channel is 110 or less.
			if (edge && data[i * 4 + 3] && Math.max(data[i * 4], data[i * 4 + 1], data[i * 4 + 2]) > 110) return true;
		}
		return false;
	});
	expect(cut.map(({ name }) => name)).toEqual([]);
});
