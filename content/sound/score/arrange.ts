// Turns the scenes of a piece into the notes of every voice.
import { type Setting, sketchPart } from "./accompany";
import { instruments, isSung } from "./instruments";
import { type Chord, type Note, readChords, readMetre, readScale } from "./notation";
import type { Part, Piece, Scene } from "./piece";

export interface PlayedNote extends Note {
	/** From 0 to 1. */
	loud: number;
	/** Place in a chord struck together. */
	strum: number;
	lead: boolean;
}

export interface PlayedScene {
	name: string;
	start: number;
	length: number;
	/** At its start and its end, from 0 to 1. */
	loud: [number, number];
	chords: Chord[];
	notes: Map<string, PlayedNote[]>;
	leads: string[];
	/** Voices that sing a line beside the melody. */
	seconds: string[];
}

/** A second voice plays more gently, which darkens its sound; its level is the desk's business. */
const secondStrength = 0.7;

const isLead = (part: Part) => part.kind === "tune" && part.lead;

function playScene(piece: Piece, scene: Scene, start: number): PlayedScene {
	const metre = readMetre(piece.metre);
	const chords = readChords(scene.chords, metre);
	const length = scene.chords.split("|").length * metre.bar;
	const setting: Setting = { chords, length, metre, scale: readScale(piece.key) };
	const [from, to] = typeof scene.loud === "number" ? [scene.loud, scene.loud] : scene.loud;
	const played: PlayedScene = {
		name: scene.name,
		start,
		length,
		loud: [from, to],
		chords,
		notes: new Map(),
		leads: [],
		seconds: [],
	};
	for (const [name, part] of Object.entries(scene.parts)) {
		if (!part) continue;
		const voice = piece.voices[name];
		if (!voice) throw new Error(`${piece.name}: no voice "${name}"`);
		const instrument = instruments[voice.sound];
		const lead = isLead(part);
		const second = !lead && (part.kind === "tune" || part.kind === "second") && isSung(instrument);
		if (lead) played.leads.push(name);
		if (second) played.seconds.push(name);
		const notes = sketchPart(part, setting, instrument).map(({ accent = 0, strum = 0, ...note }) => {
			if (note.start + note.length > length + 1e-6)
				throw new Error(`${piece.name}, ${scene.name}: ${name} outlasts its chords`);
			const strength = (from + ((to - from) * note.start) / length) * (second ? secondStrength : 1);
			return { ...note, start: start + note.start, loud: Math.min(1, Math.max(0.05, strength + accent)), strum, lead };
		});
		played.notes.set(name, notes);
	}
	return played;
}

export function arrange(piece: Piece): PlayedScene[] {
	let start = 0;
	return piece.scenes.map((scene) => {
		const played = playScene(piece, scene, start);
		start += played.length;
		return played;
	});
}
