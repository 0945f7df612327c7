// What a piece of music is made of: voices, and scenes in which the voices play parts over chords.
import type { SoundName } from "./instruments";

export interface Voice {
	sound: SoundName;
	/** Loudness in dB beside the melody while this voice only accompanies; sung lines find their own. */
	level?: number;
	/** From -1 (left) to 1 (right). */
	pan: number;
}

export type Part =
	| { kind: "tune"; text: string; up: number; lead: boolean }
	| { kind: "second"; text: string; up: number }
	| { kind: "pad"; size: number; low: number }
	| { kind: "pick"; bars: string[][]; size: number }
	| { kind: "bass"; bars: string[][] }
	| { kind: "beat"; bars: string[][] };

export interface Scene<VoiceName extends string = string> {
	name: string;
	chords: string;
	/** From 0 (barely) to 1 (full); two numbers grow or fade from one to the other. */
	loud: number | [number, number];
	parts: Partial<Record<VoiceName, Part>>;
}

export interface Piece<VoiceName extends string = string> {
	name: string;
	title: string;
	key: string;
	metre: string;
	/** Quarter notes a minute. */
	tempo: number;
	/** Room sound from 0 to 1. */
	room: number;
	/** Share by which short notes of the melody are cut, so that a dance hops. */
	hop: number;
	voices: Record<VoiceName, Voice>;
	scenes: Scene<VoiceName>[];
}

export function piece<VoiceName extends string>(written: Piece<VoiceName>): Piece {
	return written as unknown as Piece;
}

/** Patterns are one or more bars, each of even steps, and repeat for as long as the scene lasts. */
const barsOf = (pattern: string) => pattern.split("|").map((bar) => bar.trim().split(/\s+/));

/** The melody. */
export const tune = (text: string, up = 0): Part => ({ kind: "tune", text, up, lead: true });
/** A written line that accompanies. */
export const counter = (text: string, up = 0): Part => ({ kind: "tune", text, up, lead: false });
/** Follows a tune in thirds and sixths below it. */
export const second = (text: string, up = 0): Part => ({ kind: "second", text, up });
/** Holds the chord, keeping common tones, within an octave and a half above its lowest pitch. */
export const pad = (size = 3, low = 50): Part => ({ kind: "pad", size, low });
/** Steps on the notes of the chord, 1 the lowest: "1 3 24 3". "-" rings on, "." rests. */
export const pick = (pattern: string, size = 4): Part => ({ kind: "pick", bars: barsOf(pattern), size });
/** Steps: r bass note, f fifth, t third, o octave, a step towards the next bass note. */
export const bass = (pattern: string): Part => ({ kind: "bass", bars: barsOf(pattern) });
/** Strokes: X strong, x plain, o soft. */
export const beat = (pattern: string): Part => ({ kind: "beat", bars: barsOf(pattern) });
