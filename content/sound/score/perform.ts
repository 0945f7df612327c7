// Plays the notes as people would: phrases swell, strong beats weigh more, hands are never quite together.
import { type Chance, seededChance } from "../mix/chance";
import type { PlayedNote, PlayedScene } from "./arrange";
import { instruments, isSung } from "./instruments";
import { type Metre, readMetre, readScale } from "./notation";
import type { Piece } from "./piece";

/**
 * Times are in seconds here, no longer in quarters.
 */
export type PlayEvent =
	| { time: number; kind: "on"; pitch: number; velocity: number }
	| { time: number; kind: "off"; pitch: number }
	| { time: number; kind: "swell"; value: number };

const graceSeconds = 0.07;

/**
 * The first beat gains 0.06, other beats 0.02, and notes between beats lose 0.04.
 */
function weightOfBeat(start: number, bar: number, beat: number): number {
	const inBar = start % bar;
	if (inBar < 1e-6) return 0.06;
	return (inBar / beat) % 1 < 1e-6 ? 0.02 : -0.04;
}

/** Long notes of breath and bow open, bloom and give way. */
function swells(from: number, to: number): PlayEvent[] {
	if (to - from < 0.7) return [{ time: from, kind: "swell", value: 108 }];
	// A new value at least every 0.06 seconds: one second gives 17 steps. They rise from 96 to
	// about 118 at 40 percent of the note, then sink towards 100.
	const steps = Math.ceil((to - from) / 0.06);
	return Array.from({ length: steps }, (_, index) => {
		const part = index / steps;
		const bloom = part < 0.4 ? part / 0.4 : 1 - 0.8 * ((part - 0.4) / 0.6);
		return { time: from + part * (to - from), kind: "swell", value: Math.round(96 + 22 * bloom) };
	});
}

/**
 * Nothing at the edges of four bars, 0.07 in the middle; the count restarts with each scene.
 */
function phraseArc(note: PlayedNote, scene: PlayedScene, bar: number): number {
	const phrase = 4 * bar;
	return 0.07 * Math.sin(Math.PI * (((note.start - scene.start) % phrase) / phrase));
}

function velocityOf(note: PlayedNote, scene: PlayedScene, { bar, beat }: Metre, chance: Chance): number {
	// At loud 0.5 on a first beat where the arc is zero, 0.56 gives 38 + 43.68, so 82 before
	// chance is added.
	const loud = note.loud + weightOfBeat(note.start, bar, beat) + phraseArc(note, scene, bar) + chance.spread(0.035);
	return Math.round(Math.min(122, Math.max(18, 38 + 78 * loud)));
}

/** How many seconds a note sounds: sung melodies bind, dances hop, strings that were plucked ring on. */
function lastingOf(note: PlayedNote, next: PlayedNote | undefined, piece: Piece, sung: boolean): number {
	const written = (note.length * 60) / piece.tempo;
	if (!sung) return written + 0.12;
	if (note.lead && note.length < 1 && piece.hop) return written * (1 - piece.hop);
	// Only a melody note with a different pitch right after it overlaps. A repeated pitch needs a
	// gap, or the new stroke would meet a key still down.
	const bound = note.lead && next && next.start - note.start - note.length < 1e-6 && next.pitch !== note.pitch;
	return written + (bound ? 0.025 : -0.02);
}

export function performVoice(piece: Piece, scenes: PlayedScene[], name: string): PlayEvent[] {
	const voice = piece.voices[name];
	if (!voice) throw new Error(`${piece.name}: no voice "${name}"`);
	const instrument = instruments[voice.sound];
	const sung = isSung(instrument);
	const metre = readMetre(piece.metre);
	const scale = readScale(piece.key);
	// Seeded by piece and voice and drawn from in note order, so an extra draw would shift the
	// timing and strength of all later notes in this voice.
	const chance = seededChance(`${piece.name} ${name}`);
	const events: PlayEvent[] = [];
	// The latest release of each pitch, kept across scenes so that a note ringing over a scene
	// change is still found.
	const releases = new Map<number, PlayEvent>();
	for (const scene of scenes) {
		const notes = scene.notes.get(name) ?? [];
		for (const [index, note] of notes.entries()) {
			const { pitch } = note;
			// Strummed notes follow each other by 14 milliseconds, on top of the random shift.
			const loose = chance.spread(note.lead ? 0.007 : 0.009) + note.strum * 0.014;
			const from = (note.start * 60) / piece.tempo - (instrument.early ?? 0) + loose;
			const to = from + lastingOf(note, notes[index + 1], piece, sung);
			const velocity = velocityOf(note, scene, metre, chance);
			if (sung && note.lead) events.push(...swells(from, to));
			if (note.graced) {
				// The grace note is the next one up in the scale, a whole tone if the scale has
				// it, otherwise a half tone.
				const above = pitch + (scale.includes((pitch + 2) % 12) ? 2 : 1);
				events.push({ time: from - graceSeconds, kind: "on", pitch: above, velocity: velocity - 14 });
				events.push({ time: from, kind: "off", pitch: above });
			}
			// A key must come up before it is struck again.
			const held = releases.get(pitch);
			// Changes the event already in the list; sorting therefore has to wait until all notes
			// are in.
			if (held) held.time = Math.min(held.time, from - 0.004);
			const release: PlayEvent = { time: to, kind: "off", pitch };
			releases.set(pitch, release);
			events.push({ time: from, kind: "on", pitch, velocity }, release);
		}
	}
	// At equal times a release goes first, so that it can't silence a note just struck, and a
	// swell is set before its note begins.
	const order = { off: 0, swell: 1, on: 2 };
	return events.sort((a, b) => a.time - b.time || order[a.kind] - order[b.kind]);
}
