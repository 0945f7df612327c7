/*
 * Renders two voices once in a single pass and once in four stretches, and asks for identical
 * samples, so that neither winding the tape nor stopping inside a block may change the sound.
 */
import { expect, test } from "vitest";
import type { PlayEvent } from "../score/perform";
import { startTape } from "./stems";

const length = 40_000;
const voices = { flute: { sound: "flute", pan: 0 }, harp: { sound: "harp", pan: 0 } } as const;
const note = (from: number, to: number, pitch: number): PlayEvent[] => [
	{ time: from, kind: "on", pitch, velocity: 80 },
	{ time: to, kind: "off", pitch },
];
const performances = new Map([
	["flute", note(0.05, 0.6, 72)],
	["harp", [...note(0, 0.2, 60), ...note(0.4, 0.5, 64)]],
]);

test("a piece sounds the same in stretches on a short tape as at once on a long one", async () => {
	const long = await startTape({ voices }, performances, length);
	long.playUntil(length);

	const short = await startTape({ voices }, performances, length, 15_000);
	const heard = long.stems.map(() => new Float32Array(length));
	// The inner bounds aren't multiples of the 64-sample block: playing to 12,345 runs on to
	// 12,352, and windTo must carry those 7 samples into the next stretch.
	for (const [from, to] of [
		[0, 12_345],
		[12_345, 20_000],
		[20_000, 33_333],
		[33_333, length],
	]) {
		short.windTo(from);
		short.playUntil(to);
		for (const [index, { left }] of short.stems.entries()) heard[index].set(left.subarray(0, to - from), from);
	}
	for (const [index, { left }] of long.stems.entries()) {
		// Two silent tapes would match as well, so each voice must have sounded.
		expect(left.some((sample) => sample !== 0)).toBe(true);
		expect(Buffer.compare(Buffer.from(heard[index].buffer), Buffer.from(left.buffer))).toBe(0);
	}
});
