// What a sound effect is, and how its layers become one finished sound.
import { type Chance, seededChance } from "../mix/chance";
import { loudnessCurve } from "../mix/loudness";
import { amplify } from "../mix/master";
import { reverberate } from "../mix/room";
import { gainOf, mixInto, peakOf, type Stereo, sampleRate, silence } from "../mix/stereo";
import type { Layer } from "./synth";

export interface Effect {
	name: string;
	/** Share and length of the room around it. */
	room: number;
	decay?: number;
	/** Warmth: 0 leaves the sound alone, 1 squeezes it hard. */
	drive?: number;
	/** Loudness in dB beside the other effects. */
	level?: number;
	/**
	 * May return a promise, as effects with played instruments do; `makeEffect` awaits either
	 * kind.
	 */
	layers: (chance: Chance) => Layer[] | Promise<Layer[]>;
}

const effectLoudness = -14;
const ceiling = gainOf(-1.5);

function trimmed(sound: Stereo): Stereo {
	const floor = peakOf(sound) * 0.004;
	let last = sound.left.length - 1;
	// Walks back from the end until either channel exceeds 0.4 % of the peak, about -48 dB. It
	// stops at index 0, so at least one sample is left.
	while (last > 0 && Math.abs(sound.left[last] as number) < floor && Math.abs(sound.right[last] as number) < floor)
		last--;
	const length = last + 1;
	const fade = Math.min(length, Math.round(0.01 * sampleRate));
	const cut = (channel: Float32Array) =>
		channel.slice(0, length).map((sample, index) => sample * Math.min(1, (length - index) / fade));
	return { left: cut(sound.left), right: cut(sound.right) };
}

export async function makeEffect({ name, room, decay = 0.5, drive = 0, level = 0, layers }: Effect): Promise<Stereo> {
	// The name is the seed, so an effect comes out the same each time, and renaming it changes its
	// random details.
	const parts = await layers(seededChance(name));
	const end = Math.max(...parts.map(({ at, samples }) => at + samples.length / sampleRate));
	const dry = silence(Math.ceil((end + decay) * sampleRate));
	for (const { at, pan, samples } of parts) {
		const from = Math.round(at * sampleRate);
		// `subarray` gives views on the same memory, so mixing into them fills `dry`.
		const target = { left: dry.left.subarray(from), right: dry.right.subarray(from) };
		mixInto(target, { left: samples, right: samples }, pan);
	}
	// The peak is brought to 1 first, so that `drive` bites equally whatever the layers' levels.
	// With drive 0.25 the squeeze is 2, and dividing by tanh(2) brings the peak back to 1.
	const even = 1 / peakOf(dry);
	const squeeze = 1 + 4 * drive;
	for (const channel of [dry.left, dry.right]) {
		for (let index = 0; index < channel.length; index++) {
			const sample = (channel[index] as number) * even;
			channel[index] = drive ? Math.tanh(sample * squeeze) / Math.tanh(squeeze) : sample;
		}
	}
	reverberate(dry, { size: 0.35 + 0.3 * decay, decay, damping: 0.4 }, room);
	// Short sounds are judged by their loudest moment, long ones can't outshout them.
	const loudest = Math.max(...loudnessCurve({ left: padded(dry.left), right: padded(dry.right) }));
	// A sound measured at -20 dB with level -4 needs -14 - 4 + 20 = 2 dB more. The next line
	// grants less if the peak would pass the ceiling.
	const wanted = gainOf(effectLoudness + level - loudest);
	amplify(dry, 20 * Math.log10(Math.min(wanted, ceiling / peakOf(dry))));
	return trimmed(dry);
}

function padded(channel: Float32Array): Float32Array {
	// One second longer than the channel: half a second of silence on each side.
	const samples = new Float32Array(channel.length + sampleRate);
	samples.set(channel, sampleRate / 2);
	return samples;
}
