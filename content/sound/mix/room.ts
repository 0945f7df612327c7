// A room: eight echoes that feed each other, their highs dying first.
import { gainsAt, type Stereo, sampleRate } from "./stereo";

const echoSeconds = [0.0297, 0.0371, 0.0411, 0.0437, 0.0531, 0.0593, 0.0671, 0.0733];

export interface Room {
	/** Scales the walls: 1 is a hall, 0.3 a chamber. */
	size: number;
	/** Seconds until the sound has died away. */
	decay: number;
	/** From 0 (bright) to 1 (dull). */
	damping: number;
}

const smearSeconds = [0.0032, 0.0047, 0.0083, 0.0126];

/** Breaks a stroke into many small ones, as rough walls do; without it each echo would be heard alone. */
function smearing(stretch: number): (sample: number) => number {
	const lines = smearSeconds.map((seconds) => new Float32Array(Math.round(seconds * stretch * sampleRate)));
	const places = lines.map(() => 0);
	return (sample) => {
		let passing = sample;
		for (let index = 0; index < lines.length; index++) {
			const line = lines[index];
			const place = places[index];
			const held = line[place];
			const fresh = passing + 0.66 * held;
			line[place] = fresh;
			passing = held - 0.66 * fresh;
			places[index] = place + 1 === line.length ? 0 : place + 1;
		}
		return passing;
	};
}

/** Adds to a sound how the room answers it, at the given share. */
export function reverberate(sound: Stereo, room: Room, share: number): void {
	const length = sound.left.length;
	const [gainLeft, gainRight] = gainsAt(0, share);
	const lines = echoSeconds.map((seconds) => new Float32Array(Math.round(seconds * room.size * sampleRate)));
	const feedback = lines.map((line) => 10 ** ((-3 * line.length) / sampleRate / room.decay));
	const places = lines.map(() => 0);
	const dulled = lines.map(() => 0);
	const count = lines.length;
	// The lowest octave would turn to mud, so the room hears the sound without it.
	const lowCut = 1 - Math.exp((-2 * Math.PI * 180) / sampleRate);
	const smearLeft = smearing(1);
	const smearRight = smearing(1.13);
	let lowLeft = 0;
	let lowRight = 0;
	for (let index = 0; index < length; index++) {
		const left = sound.left[index];
		const right = sound.right[index];
		lowLeft += lowCut * (left - lowLeft);
		lowRight += lowCut * (right - lowRight);
		const freshLeft = smearLeft(left - lowLeft);
		const freshRight = smearRight(right - lowRight);
		let sum = 0;
		for (let line = 0; line < count; line++) {
			const heard = lines[line][places[line]];
			dulled[line] = heard + room.damping * (dulled[line] - heard);
			sum += dulled[line];
		}
		const shared = (2 * sum) / count;
		let toLeft = 0;
		let toRight = 0;
		for (let line = 0; line < count; line++) {
			const echo = dulled[line];
			const buffer = lines[line];
			const place = places[line];
			buffer[place] = (line % 2 ? freshRight : freshLeft) + (echo - shared) * feedback[line];
			places[line] = place + 1 === buffer.length ? 0 : place + 1;
			const sign = line % 4 < 2 ? 1 : -1;
			if (line % 2) toRight += sign * echo;
			else toLeft += sign * echo;
		}
		// Each answer is rounded to a sample, as if it were kept.
		sound.left[index] = left + Math.fround(toLeft * 0.35) * gainLeft;
		sound.right[index] = right + Math.fround(toRight * 0.35) * gainRight;
	}
}
