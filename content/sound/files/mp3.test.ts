/*
 * Encodes a looping tone, walks the file frame by frame, and checks that the opening frame's count
 * and cuts give back the number of samples.
 */
import { expect, test } from "vitest";
import { sampleRate } from "../mix/stereo";
import { encodeMp3 } from "./mp3";

test("a loop's file names its exact length: frames less both cuts, in frames of equal size", async () => {
	// Not a multiple of 1152, so whole frames alone cannot give this length.
	const length = 50_000;
	const tone = Float32Array.from({ length }, (_, i) => 0.4 * Math.sin((2 * Math.PI * 440 * i) / sampleRate));
	const file = await encodeMp3({ left: tone, right: tone }, { ring: true });

	const starts: number[] = [];
	for (let at = 0; at < file.length; ) {
		expect(file.readUInt16BE(at)).toBe(0xfffb);
		starts.push(at);
		at += 365 + ((file[at + 2] >> 1) & 1);
	}
	expect(file.toString("latin1", 36, 40)).toBe("Info");
	const frames = file.readUInt32BE(44);
	// The opening frame does not count itself.
	expect(frames).toBe(starts.length - 1);
	const cuts = file.readUIntBE(73, 3);
	expect(frames * 1152 - (cuts >> 12) - (cuts & 0xfff)).toBe(length);
});
