// The stuff noises are made of: struck bodies, breath and wind, tones, throats.
import type { Chance } from "../mix/chance";
import { sampleRate } from "../mix/stereo";
import type { Curve } from "./curves";

export interface Layer {
	/** Seconds after the start of the sound. */
	at: number;
	pan: number;
	samples: Float32Array;
}

interface Placing {
	at?: number;
	pan?: number;
}

const place = (samples: Float32Array, { at = 0, pan = 0 }: Placing): Layer => ({ at, pan, samples });

function fill(seconds: number, sampleAt: (time: number) => number): Float32Array {
	const samples = new Float32Array(Math.ceil(seconds * sampleRate));
	for (let index = 0; index < samples.length; index++) samples[index] = sampleAt(index / sampleRate);
	return samples;
}

/** One mode of a ringing body: its pitch, how long it rings, how strongly. */
export type Mode = [hertz: number, seconds: number, level: number];

export function struck(modes: Mode[], placing: Placing = {}): Layer {
	const longest = Math.max(...modes.map(([, seconds]) => seconds));
	const samples = new Float32Array(Math.ceil(longest * sampleRate));
	for (const [hertz, seconds, level] of modes) {
		const turn = (2 * Math.PI * hertz) / sampleRate;
		const decay = Math.exp(-6.9 / (seconds * sampleRate));
		let strength = level;
		for (let index = 0; index < seconds * sampleRate; index++) {
			// A blow takes a moment to reach full strength; without it every body clicks.
			samples[index] = (samples[index] as number) + strength * Math.min(1, index / 30) * Math.sin(turn * index);
			strength *= decay;
		}
	}
	return place(samples, placing);
}

/** Resonant filter whose pitch may move at every sample. */
function resonance(): (input: number, hertz: number, sharpness: number) => { low: number; band: number; high: number } {
	let [low, band] = [0, 0];
	return (input, hertz, sharpness) => {
		const g = Math.tan((Math.PI * Math.min(hertz, 18000)) / sampleRate);
		const k = 1 / sharpness;
		const high = (input - (k + g) * band - low) / (1 + k * g + g * g);
		const nextBand = g * high + band;
		const nextLow = g * nextBand + low;
		band = g * high + nextBand;
		low = g * nextBand + nextLow;
		return { low: nextLow, band: nextBand * k, high };
	};
}

export interface Noise extends Placing {
	seconds: number;
	hertz: Curve;
	/** 0.5 is broad, 10 whistles. */
	sharpness?: number;
	pass?: "low" | "band" | "high";
	level: Curve;
}

export function noise(
	chance: Chance,
	{ seconds, hertz, sharpness = 0.8, pass = "band", level, ...placing }: Noise,
): Layer {
	const filter = resonance();
	return place(
		fill(seconds, (time) => filter(chance.next() * 2 - 1, hertz(time), sharpness)[pass] * level(time)),
		placing,
	);
}

export interface Tone extends Placing {
	seconds: number;
	hertz: Curve;
	level: Curve;
	/** Strength of each overtone, the first being the tone itself. */
	overtones?: number[];
}

export function tone({ seconds, hertz, level, overtones = [1], ...placing }: Tone): Layer {
	let phase = 0;
	return place(
		fill(seconds, (time) => {
			const pitch = hertz(time);
			phase += (2 * Math.PI * pitch) / sampleRate;
			let sample = 0;
			for (const [index, strength] of overtones.entries()) {
				if (pitch * (index + 1) < sampleRate / 2.2) sample += strength * Math.sin(phase * (index + 1));
			}
			return sample * level(time);
		}),
		placing,
	);
}

/** A resonance of mouth and throat; it moves as the mouth does. */
export type Formant = [hertz: Curve, sharpness: number, level: number];

export interface Throat extends Placing {
	seconds: number;
	pitch: Curve;
	formants: Formant[];
	/** Share of breath in the voice, from 0 to 1. */
	breath: number;
	/** How unsteady the cords are, from 0 to 1. */
	rough: number;
	level: Curve;
}

export function throat(chance: Chance, { seconds, pitch, formants, breath, rough, level, ...placing }: Throat): Layer {
	const filters = formants.map(() => resonance());
	let phase = 0;
	let period = 1;
	let strength = 1;
	let flow = 0;
	return place(
		fill(seconds, (time) => {
			const cycles = pitch(time);
			phase += (cycles * period) / sampleRate;
			if (phase >= 1) {
				phase -= 1;
				period = 1 + chance.spread(0.12 * rough);
				strength = 1 - rough * 0.7 * chance.next();
			}
			// The cords open slowly and snap shut.
			const open = phase < 0.6 ? Math.sin((Math.PI * phase) / 0.6) * phase * 1.6 : 0;
			// What leaves the mouth is the change of the flow, not the flow: it is the snap that makes the voice bright.
			const change = ((open - flow) * sampleRate) / (8 * cycles);
			flow = open;
			const source = strength * change * (1 - breath) + breath * (chance.next() * 2 - 1) * (0.5 + open);
			let sample = 0;
			for (const [index, [hertz, sharpness, formantLevel]] of formants.entries()) {
				sample += formantLevel * (filters[index]?.(source, hertz(time), sharpness).band ?? 0);
			}
			return sample * level(time);
		}),
		placing,
	);
}

/** Many small events: crackle, bubbles, gravel. */
export function scatter(
	chance: Chance,
	count: number,
	span: number,
	make: (order: number, pan: number) => Layer,
): Layer[] {
	return Array.from({ length: count }, () => {
		const order = chance.next();
		const layer = make(order, chance.spread(0.8));
		return { ...layer, at: layer.at + order * span };
	});
}

export const louder = (layer: Layer, gain: number): Layer => ({
	...layer,
	samples: layer.samples.map((sample) => sample * gain),
});
