// One piece in a process of its own, so that all of them record at once: tsx record.ts NAME FILE
import { writeFileSync } from "node:fs";
import { encodeSound } from "./files/write";
import { loudnessCurve, loudnessOf, spectrumOf } from "./mix/loudness";
import { peakLevel } from "./mix/master";
import { sampleRate } from "./mix/stereo";
import { record } from "./mix/studio";
import { pieces } from "./pieces/all";

export interface Measures {
	seconds: number;
	loudness: number;
	peak: number;
	/** Share of the melody that stands out, in the scene where it has the hardest time. */
	heard: number;
	spectrum: Record<string, number>;
}

const [, , name, file = ""] = process.argv;
const piece = pieces.find((candidate) => candidate.name === name);
if (!piece) throw new Error(`No piece "${name}"`);
const { loop, heard } = await record(piece);
writeFileSync(file, await encodeSound(file, loop, { ring: true }));
const measures: Measures = {
	seconds: loop.left.length / sampleRate,
	loudness: loudnessOf(loudnessCurve(loop)),
	peak: peakLevel(loop),
	heard: Math.min(...heard.values()),
	spectrum: spectrumOf(loop),
};
process.send?.(measures);
