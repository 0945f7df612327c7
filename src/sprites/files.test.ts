/*
 * Checks how sprite and action files are read and how single frames are drawn. The files are put
 * together byte by byte for each version, so every test shows the exact layout it expects. Indexed
 * frames are compared through the palette's colours, which one rule works out from the index.
 * Drawing is tried both on frames still packed in their file and on plain pixels, and the two have
 * to agree wherever a pixel is either opaque or clear.
 */
import { describe, expect, test } from "vitest";
import { parseACT } from "./actions";
import { blitFrame, copyFrame, parseSPR } from "./images";
import { actFile, bytesOf, PALETTE, sprFile } from "./written-sprites.fixture";

/**
 * The colour that PALETTE is expected to hold: index 200 gives 200, 400 & 255 = 144, 255 - 200 =
 * 55, opaque. Index 0 is wholly clear.
 */
const colour = (index: number): number[] => (index ? [index, (index * 2) & 255, 255 - index, 255] : [0, 0, 0, 0]);

describe("image files", () => {
	const small = ["u16", 2, 2] as const;
	const raw = ["u8", 1, 0, 3, 4] as const;
	// From 2.1 on, a u16 tells how many bytes the frame takes, and a 0 is followed by how many
	// pixels to skip. So 1, 0 0, 0 2, 4 means one pixel, a skip of none, a skip of two and the
	// last pixel: 1, 0, 0, 4.
	test.each([
		["1.0: no count of true-colour frames", bytesOf("SP", ["u16", 0x100, 1], small, raw, PALETTE), [1, 0, 3, 4]],
		["2.0: raw bytes", bytesOf("SP", ["u16", 0x200, 1, 0], small, raw, PALETTE), [1, 0, 3, 4]],
		[
			"2.1: runs, an empty one among them",
			bytesOf("SP", ["u16", 0x201, 1, 0], small, ["u16", 6], ["u8", 1, 0, 0, 0, 2, 4], PALETTE),
			[1, 0, 0, 4],
		],
		[
			"2.1: a run longer than the frame, and the next frame after it",
			bytesOf("SP", ["u16", 0x201, 1, 0], small, ["u16", 3], ["u8", 9, 0, 200], PALETTE),
			[9, 0, 0, 0],
		],
		[
			"2.1: runs that end early leave the rest clear",
			bytesOf("SP", ["u16", 0x201, 1, 0], small, ["u16", 1], ["u8", 5], PALETTE),
			[5, 0, 0, 0],
		],
	])("version %s", (_, file, indexes) => {
		const { frames, indexedCount } = parseSPR(file);
		expect(indexedCount).toBe(1);
		expect([...frames[0]!.data]).toEqual(indexes.flatMap(colour));
	});

	test("true-colour frames follow, stored upside down and from alpha to red", () => {
		// The bytes stand as alpha, blue, green, red. This pixel comes first in the file and so is
		// the lower one, which puts it second in the result.
		const red = [255, 0, 0, 255];
		const blue = [128, 200, 0, 0];
		const file = bytesOf("SP", ["u16", 0x200, 0, 1, 1, 2], ["u8", ...red, ...blue], PALETTE);
		expect([...parseSPR(file).frames[0]!.data]).toEqual([0, 0, 200, 128, 255, 0, 0, 255]);
	});

	test("another palette counts by its last 1024 bytes, and only when it is whole", () => {
		const file = sprFile([{ width: 1, height: 1, pixels: [1] }]);
		// The first half would give 9 and the second gives 50, so the result tells which 1024
		// bytes were used. Cut to 1023 bytes, the palette is passed over for the file's own.
		const other = new Uint8Array(2048).fill(9, 0, 1024).fill(50, 1024);
		const first = (palette?: Uint8Array): number => parseSPR(file, palette).frames[0]!.data[0]!;
		expect([first(), first(other.slice(0, 1023)), first(other)]).toEqual([1, 1, 50]);
	});

	test("a file that is cut short or isn't one fails at once", () => {
		const whole = sprFile([{ width: 3, height: 1, pixels: [1, 2, 3] }]);
		expect(() => parseSPR(bytesOf("AC", PALETTE))).toThrow("Invalid SPR magic: AC");
		expect(() => parseSPR(whole.slice(0, 12))).toThrow();
		// 65535 by 65535 claims over four billion bytes, and has to fail before room is made for
		// them. The palette at the end gets the file past the check for one.
		expect(() => parseSPR(bytesOf("SP", ["u16", 0x200, 65535, 0, 65535, 65535], PALETTE))).toThrow();
	});
});

describe("drawing a frame", () => {
	const [frame] = parseSPR(sprFile([{ width: 3, height: 2, pixels: [1, 2, 3, 4, 0, 6] }])).frames;
	// The target is 4 by 2. Mirrored at x = 2, the row 1, 2, 3 turns to 3, 2, 1 on columns 2 to 4;
	// column 4 is outside, which leaves 0, 0, 3, 2.
	test.each([
		["inside", 1, 0, false, [0, 1, 2, 3, 0, 4, 0, 6]],
		["mirrored", 1, 0, true, [0, 3, 2, 1, 0, 6, 0, 4]],
		["over the left edge", -1, 0, false, [2, 3, 0, 0, 0, 6, 0, 0]],
		["mirrored over the left edge", -1, 0, true, [2, 1, 0, 0, 0, 4, 0, 0]],
		["mirrored over the right edge", 2, 0, true, [0, 0, 3, 2, 0, 0, 6, 0]],
		["over the top", 0, -1, false, [4, 0, 6, 0, 0, 0, 0, 0]],
		["over the bottom", 0, 1, false, [0, 0, 0, 0, 1, 2, 3, 0]],
		["outside", 9, 9, true, [0, 0, 0, 0, 0, 0, 0, 0]],
	])("%s", (_, x, y, mirror, indexes) => {
		const fast = new Uint8Array(32);
		blitFrame(fast, 4, 2, frame!, x, y, mirror);
		expect([...fast]).toEqual(indexes.flatMap(colour));
		const plain = new Uint8Array(32);
		// A plain object isn't an IndexedFrame, so the same picture now goes through blend instead
		// of being drawn from the file's bytes.
		blitFrame(plain, 4, 2, { width: 3, height: 2, data: frame!.data }, x, y, mirror);
		expect(plain).toEqual(fast);
	});

	test("half-transparent pixels mix with what is there, also with nothing", () => {
		const target = Uint8Array.from([0, 0, 0, 0, 100, 100, 100, 200]);
		const data = Uint8Array.from([255, 0, 0, 128, 255, 0, 0, 128]);
		blitFrame(target, 2, 1, { width: 2, height: 1, data }, 0, 0);
		// Second pixel: red is 255 * 128/255 + 100 * 127/255 = 177.8, rounded to 178, and alpha
		// 200 + 128 stops at 255. Over nothing, red falls to 128.
		expect([...target]).toEqual([128, 0, 0, 128, 178, 50, 50, 255]);
	});
});

test("a frame that a texture shows alone keeps its own colours, half-transparent ones too", () => {
	const data = Uint8Array.from([255, 0, 0, 128, 1, 2, 3, 4]);
	// Two by two pixels, of which the frame fills the right column: its upper row goes to pixel 3,
	// its lower one to pixel 3 - 2 = 1.
	const pixels = new Uint32Array(4);
	// From the lower row up, as textures are read.
	copyFrame({ width: 1, height: 2, data }, { pixels, start: 3, step: -2, width: 1, height: 2 });
	expect([...new Uint8Array(pixels.buffer)]).toEqual([0, 0, 0, 0, 1, 2, 3, 4, 0, 0, 0, 0, 255, 0, 0, 128]);
});

describe("action files", () => {
	const start = ["i32", 7, -8, 3, 1] as const;
	const tint = ["u8", 255, 0, 51, 255] as const;
	const file = (minor: number, major: number, ...rest: Parameters<typeof bytesOf>) =>
		parseACT(
			bytesOf(
				"AC",
				["u8", minor, major],
				["u16", 1],
				new Uint8Array(10),
				["i32", 1],
				new Uint8Array(32),
				["i32", 1],
				start,
				...rest,
			),
		);
	const plain = { x: 7, y: -8, spr: 3, mirror: true, color: [1, 1, 1, 1], sx: 1, sy: 1, angle: 0, sprType: 0 };
	const full = { ...plain, color: [1, 0, 0.2, 1], sx: 2, sy: 2, angle: 90, sprType: 1 };
	const point = ["i32", 1, 0, 5, 6, 0] as const;
	// A stored delay counts 25 ms a unit: 6 gives 150 and 2 gives 50. Stored as 0, or not stored
	// at all, it also comes to 150, with a raw delay of 0 or 4. Before 2.4 one scale serves both
	// sx and sy.
	test.each([
		["1.0", file(0, 1), plain, { sound: -1, pos: [] }, 150, 4],
		["2.0", file(0, 2, tint, ["f32", 2], ["i32", 90, 1, 4]), full, { sound: 4, pos: [] }, 150, 4],
		[
			"2.3",
			file(3, 2, tint, ["f32", 2], ["i32", 90, 1, 4], point, ["i32", 0], ["f32", 6]),
			full,
			{ sound: 4, pos: [{ x: 5, y: 6 }] },
			150,
			6,
		],
		[
			"2.4",
			file(4, 2, tint, ["f32", 2, 3], ["i32", 90, 1, 4, 0, 0], ["f32", 0]),
			{ ...full, sy: 3 },
			{ sound: 4, pos: [] },
			150,
			0,
		],
		[
			"2.5",
			file(5, 2, tint, ["f32", 2, 3], ["i32", 90, 1, 30, 40, 4, 0, 0], ["f32", 2]),
			{ ...full, sy: 3 },
			{ sound: 4, pos: [] },
			50,
			2,
		],
	])("version %s", (_, act, layer, frame, delay, rawDelay) => {
		expect(act[0]![0]).toEqual({ layers: [layer], ...frame });
		expect([act[0]!.delay, act[0]!.rawDelay]).toEqual([delay, rawDelay]);
	});

	test("sound names end at their first zero byte, or fill their field", () => {
		// 36 + 4 = 40 characters fill the field, leaving no zero byte to stop at.
		const long = `${"x".repeat(36)}.wav`;
		expect(parseACT(actFile([[{ spr: 0 }]], ["step.wav", long])).sounds).toEqual(["step.wav", long]);
	});

	test("damaged files fail quickly, whatever they claim to hold", () => {
		const whole = actFile([[{ spr: 0 }, { spr: 1 }]], ["step.wav"]);
		expect(() => parseACT(bytesOf("SP"))).toThrow("Invalid ACT magic: SP");
		for (let length = 4; length < whole.length; length++) expect(() => parseACT(whole.slice(0, length))).toThrow();
		const boasting = whole.slice();
		// After 2 bytes of magic, 2 of version, 2 of action count and 10 more, byte 16 begins the
		// frame count of the first action.
		boasting.fill(255, 16, 20);
		expect(() => parseACT(boasting)).toThrow();
	});
});
