/*
 * Holds the measuring, breaking and fitting of texts to worked examples. The table of advances is
 * published before the tests run, because textWidth looks it up on globalThis. Many expected
 * widths are themselves taken from textWidth, so those cases test where a text breaks and not the
 * table.
 */
import { describe, expect, test } from "vitest";
import { fontAdvances } from "../data/font-advances";
import { checkMessage } from "../shell/chat-line";
import { publish } from "../shell/globals";
import { fitText, layOutSpeech, textLabel, textWidth, wrapText } from "./text-layout";

publish("HV_FONT_ADVANCES", fontAdvances);

/**
 * Advances are in thousandths of the text's size: a digit of 637 takes about 17.2 px at 27.
 */
const printed: [string, number][] = [
	[" ", 293],
	...Array.from("0123456789", (digit): [string, number] => [digit, 637]),
	["A", 685],
	["W", 1028],
	["a", 599],
	["i", 302],
	["m", 954],
	[".", 313],
	["\u00a0", 293],
	["—", 910],
	["…", 1001],
	["‰", 1676],
];

test("the measured face keeps the advances that the windows were laid out with", () => {
	for (const [sign, advance] of printed) expect([sign, fontAdvances[sign.codePointAt(0)!]]).toEqual([sign, advance]);
	const all = Object.values(fontAdvances);
	expect([all.length, all.filter((one) => one === 1000).length]).toEqual([1504, 942]);
	// These Arabic vowel marks are drawn on the letter before them and add no advance.
	for (let mark = 0x64b; mark <= 0x652; mark++) expect(fontAdvances[mark]).toBe(0);
});

// "A" is 685 * 27 / 1000 + 1 = 19.495, so two are 38.99 and give 39; rounding each would give 40.
// The emoji is two code units but counts as one sign: 40.5 + 1, rounded up to 42.
test("a text is as wide as its signs and a pixel for each, rounded up once", () => {
	expect(textWidth("", 27)).toBe(0);
	expect(textWidth("A", 27)).toBe(20);
	expect(textWidth("\u{1f600}", 27)).toBe(42);
	expect(textWidth("AA", 27)).toBe(39);
});

test("a text that doesn't fit is cut to the longest head with three dots", () => {
	const dotted = textWidth("Pend...", 27);
	expect(fitText("Pendekar", textWidth("Pendekar", 27), 27)).toBe("Pendekar");
	expect(fitText("Pendekar", dotted, 27)).toBe("Pend...");
	expect(fitText("Pendekar", dotted - 1, 27)).toBe("Pen...");
	// The dots come back even where they are wider than the room.
	expect(fitText("Pendekar", 1, 27)).toBe("...");
});

describe("wrapping", () => {
	const roomFor = (text: string): number => textWidth(text, 27);
	// The blank is narrower than an "a", so " a" still fits behind "aa" in a room of four. A line
	// is pushed only once it holds a sign, so "WW" in a width of 5 gives no empty line.
	test.each([
		["nothing gives one empty line", "", 100, [""]],
		["an empty paragraph keeps its line", "satu\n\ndua", 500, ["satu", "", "dua"]],
		["both line endings break, a lone return only separates", "a\r\nb\rc", 500, ["a", "b c"]],
		["white space collapses", "  a \t b\u00a0\u00a0c  ", 500, ["a b c"]],
		["a word that fits a line of its own starts it whole", "aa bbbb", roomFor("aa bb"), ["aa", "bbbb"]],
		["a longer word is cut, and the next joins its last piece", "aaaaaa a", roomFor("aaaa"), ["aaaa", "aa a"]],
		["a sign wider than the line stands alone", "WW", 5, ["W", "W"]],
	])("%s", (_name, text, width, lines) => expect(wrapText(text, width, 27)).toEqual(lines));
});

// Size 12 is raised to 27, which makes a step of 35 and two blocks in a height of 70. A height of
// 34 would give none, but one is the least. In the middle, one spare line moves the first down by
// 35 / 2 = 17.5.
test("a label draws no smaller than 27 px, centres what it shows and drops lines it has no room for", () => {
	const label = textLabel("note", 300, 70, 12, undefined, true);
	label.text = "satu\ndua\ntiga";
	const blocks = label.children as unknown as { text: string; fontSize: number; paddingLeft: string; top: string }[];
	expect(blocks.map((block) => block.text)).toEqual(["satu", "dua"]);
	expect(blocks[0]!.fontSize).toBe("27px");
	expect(blocks[0]!.paddingLeft).toBe(`${Math.round((300 - textWidth("satu", 27)) / 2)}px`);
	expect(label.text).toBe("satu\ndua\ntiga");
	expect(textLabel("low", 300, 34).children).toHaveLength(1);
	label.inMiddle = true;
	const tops = ["satu", "satu\ndua"].map((text) => {
		label.text = text;
		return blocks[0]!.top;
	});
	expect(tops).toEqual(["17.5px", "0px"]);
});

// A blank before another becomes a no-break space, which the wrapping then neither splits at nor
// collapses; its advance is the same 293.
test("a label that keeps its blanks draws two as wide as two", () => {
	const label = textLabel("title", 300, 35);
	label.keepsBlanks = true;
	label.text = "satu  dua";
	const [line] = label.children as unknown as { text: string }[];
	expect([label.text, textWidth(line!.text, 27)]).toEqual(["satu  dua", textWidth("satu  dua", 27)]);
});

test("a label that has no room for everything still tells what comes last", () => {
	// The label wraps at 4 px less than its width, hence the 4 added here.
	const label = textLabel("note", textWidth("Hood. Job: Mage, Thief...", 27) + 4, 70);
	label.tell("Hood. Job: Mage, Thief", " [DEF: +1]");
	expect(label.text).toBe("Hood. Job: Mage, Thief\n[DEF: +1]");
	label.tell("Hood. Job: Mage, Thief, Archer, Acolyte, Merchant", " [DEF: +1]");
	expect(label.text).toBe("Hood. Job: Mage, Thief,\nArcher... [DEF: +1]");
	// With no blank to cut at, the head loses one sign at a time.
	label.tell("m".repeat(99), " [DEF: +1]");
	expect(label.text).toMatch(/^m+\nm+\.\.\. \[DEF: \+1\]$/);
});

// Of 56 signs 52 stay, so that the dots end at 55. Three lines are 3 * 35 + 16 = 121 high.
test("speech is cut at 55 signs and grows to three lines", () => {
	expect(layOutSpeech(" hi ")).toEqual({ width: 130, lines: ["hi"], height: 52 });
	expect(layOutSpeech("i".repeat(55)).lines.join("")).toBe("i".repeat(55));
	expect(layOutSpeech("i".repeat(56)).lines.join("")).toBe(`${"i".repeat(52)}...`);
	const long = layOutSpeech("mmmm ".repeat(11));
	expect([long.width, long.lines.length, long.height]).toEqual([520, 3, 121]);
});

test("a message is cleaned, counted and held to what the map server takes", () => {
	expect(checkMessage("a\tb\n")).toEqual({ value: "a b", count: 3, bytes: 3, valid: true });
	expect(checkMessage("a".repeat(200)).valid).toBe(true);
	expect(checkMessage("a".repeat(201)).valid).toBe(false);
	// A dash takes three bytes in UTF-8: 84 make 252, which passes, and 85 make 255, though both
	// are far below 200 signs.
	expect(checkMessage("—".repeat(84)).valid).toBe(true);
	expect(checkMessage("—".repeat(85))).toMatchObject({ bytes: 255, valid: false });
});
