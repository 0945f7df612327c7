// Brings a mix to the common loudness and holds its peaks under the ceiling.
import { decibelsOf, gainOf, peakOf, type Stereo, sampleRate } from "./stereo";

export const ceiling = gainOf(-1.5);

/** The gain falls so many samples before a peak, and stays down as long after it. */
const reach = Math.round(0.004 * sampleRate);
const release = Math.exp(-1 / (0.12 * sampleRate));

/** The gain that holds each sample under the ceiling, with what lies within reach beyond both ends of the loop. */
function neededGains({ left, right }: Stereo): Float32Array {
	const { length } = left;
	const needed = new Float32Array(reach + length + reach);
	for (let index = 0; index < length; index++) {
		const peak = Math.max(Math.abs(left[index]), Math.abs(right[index]));
		needed[reach + index] = peak > ceiling ? ceiling / peak : 1;
	}
	needed.copyWithin(0, length, length + reach);
	needed.copyWithin(reach + length, reach, 2 * reach);
	return needed;
}

/** Gives every sample the lowest gain within reach, in the same memory. */
function lowestNear(needed: Float32Array): Float32Array {
	const lowest = needed.subarray(0, needed.length - 2 * reach);
	let at = -1;
	for (let from = 0; from < lowest.length; from++) {
		const last = from + 2 * reach;
		if (at < from) {
			at = from;
			for (let index = from; index <= last; index++) if (needed[index] <= needed[at]) at = index;
		} else if (needed[last] <= needed[at]) at = last;
		lowest[from] = needed[at];
	}
	return lowest;
}

/**
 * The gain falls before a peak and recovers after it, without a step. It runs in a ring, so that the end of a loop
 * meets its start.
 */
export function limit(sound: Stereo): void {
	const held = lowestNear(neededGains(sound));
	const { length } = held;
	let level = 1;
	for (let round = 0; round < 2; round++)
		for (let index = 0; index < length; index++) {
			level = Math.min(held[index], 1 - (1 - level) * release);
			held[index] = level;
		}
	let sum = 0;
	for (let near = -reach; near < reach; near++) sum += held[(near + length) % length];
	for (let index = 0; index < length; index++) {
		const gain = sum / (2 * reach);
		sound.left[index] *= gain;
		sound.right[index] *= gain;
		const next = index + reach < length ? index + reach : index + reach - length;
		const last = index >= reach ? index - reach : index - reach + length;
		sum += held[next] - held[last];
	}
}

export function amplify(sound: Stereo, decibels: number): void {
	const gain = gainOf(decibels);
	for (const channel of [sound.left, sound.right])
		for (let index = 0; index < channel.length; index++) channel[index] *= gain;
}

export const peakLevel = (sound: Stereo): number => decibelsOf(peakOf(sound));
