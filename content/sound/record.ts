// Records pieces in a process of its own, one after the other, as recordings.ts hands them out. Listening to the result
// takes its time, so only the composer asks for it.
import { writeFileSync } from "node:fs";
import { writeWhole } from "../output";
import { encodeSound } from "./files/write";
import { heardShares } from "./mix/audible";
import { loudnessCurve, loudnessOf, spectrumOf } from "./mix/loudness";
import { peakLevel } from "./mix/master";
import { sampleRate } from "./mix/stereo";
import { leadInSeconds, record } from "./mix/studio";
import { pieces } from "./pieces/all";
import { arrange } from "./score/arrange";

export interface Order {
	name: string;
	file: string;
	listen: boolean;
}

export interface Measures {
	seconds: number;
	loudness: number;
	peak: number;
	/** Share of the melody that stands out, in the scene where it has the hardest time. */
	heard: number;
	spectrum: Record<string, number>;
}

async function fulfil({ name, file, listen }: Order): Promise<Measures | undefined> {
	const piece = pieces.find((candidate) => candidate.name === name);
	if (!piece) throw new Error(`No piece "${name}"`);
	const scenes = arrange(piece);
	const loop = await record(piece, scenes);
	(listen ? writeFileSync : writeWhole)(file, await encodeSound(file, loop, { ring: true }));
	if (!listen) return undefined;
	return {
		seconds: loop.left.length / sampleRate,
		loudness: loudnessOf(loudnessCurve(loop)),
		peak: peakLevel(loop),
		heard: Math.min(...heardShares(piece, scenes, loop, leadInSeconds).values()),
		spectrum: spectrumOf(loop),
	};
}

process.on("message", async (order: Order) => process.send?.({ measures: await fulfil(order) }));
