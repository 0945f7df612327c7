// What a character's record makes of it when it enters: who it is, and where it stands.

import { expect, it } from "vitest";
import { recordedCharacter } from "./character";
import { cellAt, centreOfCell, halvesOf, mapNamed } from "./place";

// The almost empty record proves the defaults one by one; the account comes from the second
// argument, 12.
it("takes a value that is missing for a beginner's, and a 0 for a 0 where that means something", () => {
	const bare = { char_id: 7, name: "Mira" };
	expect(recordedCharacter(bare, 12)).toMatchObject({
		charAccountId: 12,
		charGender: "m",
		charHair: 1,
		charLevel: 1,
		charHp: 40,
		charMaxHp: 40,
		charSp: 11,
		charStr: 1,
		charJob: "Novice",
		serverCharacter: true,
	});
	// Both places for a stat are filled: `stats.dex` 30 wins over the flat `dex` 4, while `str` 9
	// stands only on the record itself. The zeros of `hp` and `sp` must survive, or a fallen
	// character would enter with 40.
	const full = { ...bare, account_id: 3, sex: "F", hp: 0, sp: 0, str: 9, dex: 4, stats: { dex: 30 } };
	expect(recordedCharacter(full as never, 12)).toMatchObject({
		charAccountId: 3,
		charGender: "f",
		charHp: 0,
		charSp: 0,
		charStr: 9,
		charDex: 30,
	});
});

it.each([
	[" PRT_FILD08.gat ", "prt_fild08"],
	["payon .RSW", "payon"],
	["pvp_y_room-1", "pvp_y_room-1"],
	["../payon", "dovezave"],
	["a".repeat(33), "dovezave"],
	[undefined, "dovezave"],
])("%o is the map %s", (value, map) => {
	expect(mapNamed(value)).toBe(map);
});

it("gives a cell back as itself, also while the map's size is unknown", () => {
	const cell = { x: 170, y: 366 };
	// The way there and the way back must use the same halves. The 60.5 makes sure that half a
	// cell doesn't shift the result.
	for (const halves of [halvesOf(null), { halfW: 50, halfH: 60.5 }]) {
		const { x, z } = centreOfCell(cell, halves);
		expect(cellAt(x, z, halves)).toEqual(cell);
	}
});
