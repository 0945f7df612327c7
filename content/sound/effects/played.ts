// A few notes by the players of our music, so that a reward sounds like the world it comes from.
import { startTape } from "../mix/stems";
import { sampleRate } from "../mix/stereo";
import type { SoundName } from "../score/instruments";
import { readTune } from "../score/notation";
import type { PlayEvent } from "../score/perform";
import type { Layer } from "./synth";

export interface Line {
	sound: SoundName;
	tune: string;
	/** From 0 to 1. */
	loud: number;
	pan?: number;
}

/**
 * Seconds kept after the end of the last note, so that its tone can ring on.
 */
const ringSeconds = 0.9;

export async function played(tempo: number, lines: Line[]): Promise<Layer[]> {
	// Keyed by place, not by sound: two lines may share a sound, as the choirs of "heal" do, and
	// would overwrite each other.
	const voices = Object.fromEntries(lines.map(({ sound }, index) => [`${index}`, { sound, level: 0, pan: 0 }]));
	let end = 0;
	const performances = lines.map(({ tune, loud }, index): [string, PlayEvent[]] => {
		const events = readTune(tune).flatMap(({ start, length, pitch }): PlayEvent[] => {
			// `start` and `length` count quarters: at tempo 120, a start of 3 becomes 1.5 seconds.
			const from = (start * 60) / tempo;
			const to = ((start + length) * 60) / tempo;
			end = Math.max(end, to);
			return [
				{ time: from, kind: "on", pitch, velocity: Math.round(30 + 90 * loud) },
				{ time: to, kind: "off", pitch },
			];
		});
		return [`${index}`, events];
	});
	const length = Math.ceil((end + ringSeconds) * sampleRate);
	const tape = await startTape({ voices }, new Map(performances), length);
	tape.playUntil(length);
	// Stems are matched to lines by place. Both sides are summed to one channel, and the line's
	// pan goes along with the layer.
	return tape.stems.map(({ left, right }, index) => ({
		at: 0,
		pan: lines[index].pan ?? 0,
		samples: left.map((sample, place) => sample + right[place]),
	}));
}
