// Brings a mix to the common loudness and holds its peaks under the ceiling.
import { decibelsOf, gainOf, peakOf, type Stereo, sampleRate } from "./stereo";

export const ceiling = gainOf(-1.5);

/**
 * The gain falls before a peak and recovers after it, without a step. It runs in a ring, so that the end of a loop
 * meets its start.
 */
export function limit(sound: Stereo): Stereo {
	const length = sound.left.length;
	const reach = Math.round(0.004 * sampleRate);
	const wanted = new Float32Array(length);
	for (let index = 0; index < length; index++) {
		const peak = Math.max(Math.abs(sound.left[index] as number), Math.abs(sound.right[index] as number));
		wanted[index] = peak > ceiling ? ceiling / peak : 1;
	}
	const held = new Float32Array(length).fill(1);
	for (let index = 0; index < length; index++) {
		const gain = wanted[index] as number;
		if (gain === 1) continue;
		for (let near = index - reach; near <= index + reach; near++) {
			const place = (near + length) % length;
			held[place] = Math.min(held[place] as number, gain);
		}
	}
	const release = Math.exp(-1 / (0.12 * sampleRate));
	let level = 1;
	for (let index = 0; index < 2 * length; index++) {
		const place = index % length;
		level = Math.min(held[place] as number, 1 - (1 - level) * release);
		held[place] = level;
	}
	let sum = 0;
	for (let near = -reach; near < reach; near++) sum += held[(near + length) % length] as number;
	const limited: Stereo = { left: new Float32Array(length), right: new Float32Array(length) };
	for (let index = 0; index < length; index++) {
		const gain = sum / (2 * reach);
		limited.left[index] = (sound.left[index] as number) * gain;
		limited.right[index] = (sound.right[index] as number) * gain;
		sum += (held[(index + reach) % length] as number) - (held[(index - reach + length) % length] as number);
	}
	return limited;
}

export function scaled(sound: Stereo, decibels: number): Stereo {
	const gain = gainOf(decibels);
	return { left: sound.left.map((sample) => sample * gain), right: sound.right.map((sample) => sample * gain) };
}

export const peakLevel = (sound: Stereo): number => decibelsOf(peakOf(sound));
