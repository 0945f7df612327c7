// Listens to the finished mix for the melody: a note is heard when nothing near it sounds stronger.
import type { PlayedNote, PlayedScene } from "../score/arrange";
import type { Piece } from "../score/piece";
import { type Stereo, sampleRate } from "./stereo";

const overtones = 4;
const listenSeconds = 0.3;
/** The sound needs a moment to open. */
const openingSeconds = 0.05;

/** Strength of one frequency in a stretch of sound. */
function strengthAt(sound: Stereo, from: number, length: number, hertz: number): number {
	const turn = 2 * Math.cos((2 * Math.PI * hertz) / sampleRate);
	let [last, before] = [0, 0];
	for (let index = 0; index < length; index++) {
		const window = index < length / 2 ? index : length - index;
		const sample = (sound.left[from + index] as number) + (sound.right[from + index] as number);
		const now = sample * window + turn * last - before;
		before = last;
		last = now;
	}
	return Math.sqrt(Math.max(0, last * last + before * before - turn * last * before)) / length ** 2;
}

function toneStrength(sound: Stereo, from: number, length: number, pitch: number): number {
	const hertz = 440 * 2 ** ((pitch - 69) / 12);
	let strength = 0;
	for (let overtone = 1; overtone <= overtones; overtone++) {
		strength += strengthAt(sound, from, length, hertz * overtone) / overtone;
	}
	return strength;
}

/** The strongest tone less than an octave from the note; octaves share overtones, so they tell nothing. */
function strongestNear(sound: Stereo, from: number, length: number, pitch: number): number {
	let [strongest, strength] = [pitch, toneStrength(sound, from, length, pitch)];
	for (let other = pitch - 11; other <= pitch + 11; other++) {
		const rival = toneStrength(sound, from, length, other);
		if (rival > strength) [strongest, strength] = [other, rival];
	}
	return strongest;
}

/** For every scene with a melody, the share of its longer notes that are heard. */
export function heardShares(piece: Piece, scenes: PlayedScene[], loop: Stereo, leadIn: number): Map<string, number> {
	const seconds = (quarters: number) => (quarters * 60) / piece.tempo;
	const isHeard = (note: PlayedNote) => {
		const from = Math.round((seconds(note.start) + leadIn + openingSeconds) * sampleRate);
		const length = Math.round(Math.min(listenSeconds, seconds(note.length) - openingSeconds) * sampleRate);
		return from + length > loop.left.length || strongestNear(loop, from, length, note.pitch) === note.pitch;
	};
	const shares = new Map<string, number>();
	for (const scene of scenes) {
		const notes = scene.leads
			.flatMap((lead) => scene.notes.get(lead) ?? [])
			.filter(({ length }) => seconds(length) > listenSeconds);
		if (notes.length) shares.set(scene.name, notes.filter(isHeard).length / notes.length);
	}
	return shares;
}
