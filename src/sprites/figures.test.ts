/*
 * Checks without a screen how a figure's frames are chosen, packed and timed, and how pictures are
 * turned into PNG bytes and text. Small sprites and actions are written as files and go through
 * the real parsers, so the tests rest on parseSPR and parseACT too. Each frame has its own width,
 * which lets a test read from a finished cell which body and hair frames went into it. Packing is
 * held against drawing the same cells whole, and the PNG against zlib.
 */
import { inflateSync } from "node:zlib";
import { describe, expect, test } from "vitest";
import { toBase64 } from "../shell/base64";
import { parseACT } from "./actions";
import { characterActionDuration, characterFrame, showAction } from "./figure-actions";
import { CELL, drawFigure, type FigureParts, packFigure, SPOT } from "./figure-sheet";
import { parseSPR } from "./images";
import { adler32, crc32, encodeRGBAtoPNG } from "./png";
import { actFile, type Shown, sprFile } from "./written-sprites.fixture";

/**
 * As many as the longest run below, the 12 body frames of the cast case. Frame i is i + 2 wide.
 */
const FRAMES = 12;
/** Frames 1 pixel wider each, so that each can be told from the others. */
const sprite = (first: number) =>
	parseSPR(
		sprFile(
			Array.from({ length: FRAMES }, (_, i) => {
				const pixels = new Array((i + 2) * 4).fill(first + i);
				pixels[0] = 0;
				return { width: i + 2, height: 4, pixels };
			}),
		),
	);

const actions = (count: number, frames: Frames) =>
	parseACT(actFile(Array.from({ length: count }, (_, action) => frames(action))));

type Frames = (action: number) => Shown[];

/**
 * run(3) shows sprites 0, 1 and 2 in turn, whatever the action; `more` is laid over each of them.
 */
const run =
	(length: number, more?: Partial<Shown>): Frames =>
	() =>
		Array.from({ length }, (_, spr) => ({ spr, ...more }));

function figure(body: Frames, hair: Frames, hairActions = 104): FigureParts {
	return {
		bodySpr: sprite(10),
		hairSpr: sprite(100),
		bodyAct: actions(104, body),
		hairAct: actions(hairActions, hair),
	};
}

/** Which body and hair frames a cell is made of, told by the colours. */
function shown(parts: FigureParts, name: Parameters<typeof showAction>[1], direction = 0): string[] {
	const { frames } = showAction(parts, name);
	// Taking 2 from the width gives back the frame number: an image 5 wide is frame 3. Body comes
	// before hair, and an empty cell gives "".
	return Array.from({ length: 8 }, (_, column) =>
		(frames[direction * 8 + column] ?? []).map(({ image }) => image.width - 2).join("+"),
	);
}

describe("frames of an action", () => {
	// The cast row cuts 12 body frames to the 8 columns, and its shorter hair stays on its last
	// frame, 2. In the sit row the hair follows the body's frame, not the column: column 3 is body
	// 3 % 3 = 0, so hair 0 as well.
	test.each([
		["attack", run(5), run(5), ["0+0", "1+1", "2+2", "3+3", "4+4", "", "", ""], 5],
		["cast", run(12), run(3), ["0+0", "1+1", "2+2", "3+2", "4+2", "5+2", "6+2", "7+2"], 8],
		["idle", run(3), run(3), ["0+0", "", "", "", "", "", "", ""], 1],
		["sit", run(3), run(2), ["0+0", "1+1", "2+0", "0+0", "1+1", "2+0", "0+0", "1+1"], 1],
		["die", run(3), run(3), new Array(8).fill("0+0"), 1],
	] as const)("%s", (name, body, hair, cells, count) => {
		const parts = figure(body, hair);
		expect(shown(parts, name, 3)).toEqual(cells);
		expect(showAction(parts, name).hvActionFrames).toEqual(new Array(8).fill(count));
	});

	test("hair without the action stands; a body without it can't be drawn", () => {
		const parts = figure(run(2), run(2), 8);
		expect(shown(parts, "attack2").slice(0, 2)).toEqual(["0+0", "1+1"]);
		parts.bodyAct.length = 90;
		expect(() => showAction(parts, "attack3")).toThrow("Character ACT action is unavailable: attack3");
		const empty = Object.assign([], { delay: 100, rawDelay: 4 });
		// Die begins at action 64, so this empties direction 5 of the body and the next line
		// direction 6 of the hair. The first leaves its row blank; the second is treated like hair
		// that lacks the action and stands. Both lie below the 90 actions kept above.
		parts.bodyAct[64 + 5] = empty;
		parts.hairAct[64 + 6] = empty;
		expect(shown(parts, "die", 5)).toEqual(new Array(8).fill(""));
		expect(shown(parts, "die", 6)).toEqual(new Array(8).fill("0+0"));
	});
});

test("a packed sheet shows every cell just as it is drawn whole", () => {
	const joint = [3, -50] as const;
	const parts = figure(
		(action) => run(8, { x: (action % 7) - 3, y: -20, joint, mirror: action % 2 === 1 })(action),
		(action) => run(8, { x: 60 * (action % 3), y: -52, joint: [0, -55] })(action),
	);
	const { frames } = showAction(parts, "walk");
	const steps = packFigure(frames);
	// Stepped by hand because the sheet is the generator's return value, which a for...of loop
	// would throw away.
	let step = steps.next();
	while (!step.done) step = steps.next();
	const { pixels, width, height, spots } = step.value;
	expect(width * height).toBeLessThan((CELL * CELL * 64) / 8);
	frames.forEach((placed, cell) => {
		const whole = new Uint32Array(CELL * CELL);
		drawFigure(placed!, { pixels: whole, start: 0, step: CELL, width: CELL, height: CELL });
		// Rows in the sheet run from the bottom up, and y counts from the cell's lower edge: with
		// y = 10, packed row 0 belongs in row CELL - 11 of the cell.
		const [x, y, across, up, left, top] = spots.subarray(cell * SPOT, cell * SPOT + SPOT) as unknown as number[];
		const unpacked = new Uint32Array(CELL * CELL);
		for (let row = 0; row < up!; row++) {
			const from = (top! + row) * width + left!;
			unpacked.set(pixels.subarray(from, from + across!), (CELL - 1 - y! - row) * CELL + x!);
		}
		expect(Buffer.compare(Buffer.from(unpacked.buffer), Buffer.from(whole.buffer))).toBe(0);
	});
});

describe("time", () => {
	const sheet = (frames: number, delay: number) => ({
		hvActionFrames: new Array(8).fill(frames),
		hvActionDelays: new Array(8).fill(delay),
	});
	// At 650 ms, six frames of 100 ms are over: played once it stays on frame 5, repeated it is
	// back at 0. In the last case direction -1 wraps to 7, which has 4 frames, and without a delay
	// 250 ms falls on frame 2, as at 100 ms each.
	test.each([
		[[sheet(6, 100), 0, 650, 600, false], 5],
		[[sheet(6, 100), 0, 650, 600, true], 0],
		[[sheet(8, 150), 0, 1000, undefined, true], 6],
		[[undefined, 0, 750, undefined, true, 8], 7],
		[[undefined, 0, 850, undefined, true, 8], 0],
		[[sheet(1, 100), -1, 5000, undefined, true], 0],
		[[{ hvActionFrames: [1, 1, 1, 1, 1, 1, 1, 4], hvActionDelays: [] }, -1, 250, null, false], 2],
	] as [Parameters<typeof characterFrame>, number][])("case %#", (given, frame) =>
		expect(characterFrame(...given)).toBe(frame),
	);

	test("an action lasts its frames at its own pace", () => {
		expect([characterActionDuration(sheet(4, 120), 9), characterActionDuration(null, 0)]).toEqual([480, 300]);
	});
});

describe("pictures in memory", () => {
	test.each([
		[24, 24],
		[200, 100],
		[70, 105],
	])("a PNG of %i by %i holds the same pixels", (width, height) => {
		const rgba = Uint8Array.from({ length: width * height * 4 }, (_, i) => (i * 31) & 255);
		const file = encodeRGBAtoPNG(width, height, rgba);
		// The signature takes 8 bytes and the header chunk 25, so the length of the data chunk is
		// at 33 and, after its 4 bytes of length and 4 of type, its content at 41.
		const stream = new DataView(file.buffer).getUint32(33);
		expect(file.length).toBe(8 + 25 + 12 + stream + 12);
		const rows = inflateSync(file.subarray(41, 41 + stream));
		for (let y = 0; y < height; y++) {
			const at = y * (width * 4 + 1);
			expect(rows[at]).toBe(0);
			expect(rows.subarray(at + 1, at + 1 + width * 4).equals(rgba.subarray(y * width * 4, (y + 1) * width * 4))).toBe(
				true,
			);
		}
		expect([...file.subarray(-8)]).toEqual(
			[..."IEND"].map((sign) => sign.charCodeAt(0)).concat(0xae, 0x42, 0x60, 0x82),
		);
	});

	test("checksums and text", () => {
		const bytes = Uint8Array.from({ length: 256 }, (_, i) => 255 - i);
		expect(crc32(Buffer.from("xxIENDxx"), 2, 4)).toBe(0xae426082);
		expect([adler32(new Uint8Array()), adler32(Buffer.from("Wikipedia"))]).toEqual([1, 0x11e60398]);
		// Lengths 0 to 3 meet every remainder by three, and so each kind of padding.
		for (const length of [0, 1, 2, 3, 256])
			expect(toBase64(bytes.subarray(0, length))).toBe(Buffer.from(bytes.subarray(0, length)).toString("base64"));
	});
});
