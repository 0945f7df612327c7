/*
 * Checks how a script's raw words become pages, choices and numbers, and when a page is answered
 * without the player. Most cases hand plain values to pure functions. Page cutting also depends on
 * a global table of letter widths, which one test swaps for a counting proxy and puts back at its
 * end, so tests that wrap text share that table.
 */
import { expect, it } from "vitest";
import { fontAdvances } from "../../data/font-advances";
import { withoutColours } from "../../kit/text-layout";
import { answersItself, catalogueIn, choicesOf, numberIn, pageCutter, pagesOf } from "./talk";

globalThis.HV_FONT_ADVANCES = fontAdvances;

it("reads a script's words: colours fall out, menus are cut at every colon, numbers must be whole", () => {
	// A colour is a caret with six hex digits in either case; "^12345x" has five and stays.
	expect(withoutColours("^FF0000Merah^000000 ^12345x ^abcdefbiru")).toBe("Merah ^12345x biru");
	// The empty choice between two colons is kept, since dropping it would shift the number of
	// every later one.
	expect(choicesOf("Ya:^FF0000Tidak^000000::Pergi")).toEqual(["Ya", "Tidak", "", "Pergi"]);
	const answers = { "007": 7, "-12": -12, "2147483647": 2147483647, "2147483648": undefined, "1.5": undefined };
	for (const [answer, number] of Object.entries({ ...answers, "12a": undefined, "": undefined }))
		expect(numberIn(answer), answer).toBe(number);
});

it("cuts a talk into pages of whole lines", () => {
	const lines = Array.from({ length: 30 }, (_, line) => `Baris ${line}`);
	const pages = pagesOf(lines, { width: 956, rows: 11 });
	expect(pages.map((page) => page.split("\n").length)).toEqual([11, 11, 8]);
	// Even a talk without lines has one page, an empty one.
	expect(pagesOf([], { width: 956, rows: 11 })).toEqual([""]);
});

it("cuts a talk that grows as it does a whole one, and each line once", () => {
	let measured = 0;
	const get = (advances: typeof fontAdvances, sign: string): number => {
		measured += 1;
		return Reflect.get(advances, sign);
	};
	globalThis.HV_FONT_ADVANCES = new Proxy(fontAdvances, { get });
	const room = { width: 300, rows: 4 };
	// One cutter must serve the whole loop, and the same array must grow: it knows its talk by the
	// array's identity.
	const cut = pageCutter();
	const lines: string[] = [];
	for (let line = 0; line < 500; line++) {
		lines.push(`Baris yang ke-${line} agak panjang.\n`);
		cut(lines, room);
	}
	const once = measured;
	expect(cut(lines, room)).toEqual(pagesOf(lines, room));
	// The held cutter has nothing new to measure here, while pagesOf starts afresh and measures
	// everything once. The total is therefore double only if growing measured no line again.
	expect(measured).toBe(2 * once);
	// Other room, or below another array, makes the cutter start over.
	expect(cut(lines, { ...room, rows: 5 })).toEqual(pagesOf(lines, { ...room, rows: 5 }));
	expect(cut(["Baru"], room)).toEqual(["Baru"]);
	globalThis.HV_FONT_ADVANCES = fontAdvances;
});

it.each([
	["an empty page after an answer", { next: true, textless: true, after: "npcMenu" }, true],
	["an empty page at the beginning", { next: true, textless: true }, false],
	["a page with words", { next: true, after: "npcNext" }, false],
	["a page somebody else turns", { next: true, automatic: true }, true],
	["an end without words", { textless: true }, true],
	["an end with words", {}, false],
	["whatever comes after leaving", { cancelling: true }, true],
] as const)("%s: answered without the player? ", (_, wait, answered) => {
	// Each row of the table names only what differs from this, an end with words.
	const plain = { next: false, textless: false, after: null, cancelling: false, automatic: false };
	expect(answersItself({ ...plain, ...wait })).toBe(answered);
});

it("knows the helper's shelves and catalogues by their headings", () => {
	const stock = ["Sword [3]", "Katana [3]", "Kembali"];
	// "Kembali" has no bracketed number at its end, so it falls among the others but keeps its
	// place in the whole menu, 3.
	expect(catalogueIn("[Beta Helper - Katalog]\nSword", stock)).toEqual({
		shelves: false,
		things: [
			{ text: "Sword [3]", choice: 1 },
			{ text: "Katana [3]", choice: 2 },
		],
		others: [{ text: "Kembali", choice: 3 }],
	});
	expect(catalogueIn("[Beta Helper - Kad]", ["Kad senjata", "Kad baju"])).toMatchObject({ shelves: true });
	// The heading of one shelf with the first choice of another doesn't count.
	expect(catalogueIn("[Beta Helper - Senjata]", ["Kad senjata"])).toBeUndefined();
	expect(catalogueIn("[Pip]", stock)).toBeUndefined();
});
