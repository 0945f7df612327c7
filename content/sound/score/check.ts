// Looks through a score the way a teacher of harmony does, since nobody can listen while it is written.
import type { PlayedNote, PlayedScene } from "./arrange";
import { instruments } from "./instruments";
import { type Chord, type Metre, pitchName, readMetre, readScale } from "./notation";
import type { Piece } from "./piece";

const end = (note: PlayedNote) => note.start + note.length;
/**
 * A repeated pitch counts as a step as well; a missing next note doesn't.
 */
const isStep = (from: PlayedNote, to: PlayedNote | undefined) =>
	to !== undefined && Math.abs(to.pitch - from.pitch) <= 2;
/**
 * Measures the distance to the nearest beat on either side, so a start rounded slightly down still
 * counts.
 */
const onBeat = (time: number, metre: Metre) => Math.abs(time / metre.beat - Math.round(time / metre.beat)) < 1e-6;

/**
 * Note times count from the start of the piece and chord times from the start of the scene, hence
 * the sum.
 */
function chordAt(scene: PlayedScene, time: number): Chord {
	return scene.chords.findLast((chord) => scene.start + chord.start <= time + 1e-6) as Chord;
}

function barOf(scene: PlayedScene, time: number, metre: Metre): string {
	return `${scene.name}, bar ${Math.floor((time - scene.start) / metre.bar) + 1}`;
}

/**
 * Judges each note by its chord and its neighbours. The melody must be in order of time, since
 * before and after are taken by index.
 */
function checkMelody(scene: PlayedScene, melody: PlayedNote[], metre: Metre, key: string): string[] {
	const scale = readScale(key);
	const faults: string[] = [];
	for (const [index, note] of melody.entries()) {
		const before = melody[index - 1];
		const after = melody[index + 1];
		const chord = chordAt(scene, note.start);
		const place = `${barOf(scene, note.start, metre)} ${pitchName(note.pitch, key)}`;
		// The bass of a slash chord belongs to the harmony even when it isn't among the tones.
		const fits = chord.tones.includes(note.pitch % 12) || chord.bass === note.pitch % 12;
		if (!fits && !scale.includes(note.pitch % 12)) faults.push(`${place}: neither in the scale nor in ${chord.name}`);
		// A foreign note on a beat, or at least a beat long, is accepted if the next note lies
		// within two half tones. Over D, e5 may go to d5 but not leap to a5.
		if (!fits && (onBeat(note.start, metre) || note.length >= metre.beat) && !isStep(note, after))
			faults.push(`${place}: stands against ${chord.name} and doesn't resolve`);
		if (!before) continue;
		// A short note after a leap of more than a fifth has to turn back or move on by at most 4:
		// 60, 69, 74 is a fault, 60, 69, 67 is not.
		const leap = note.pitch - before.pitch;
		const onward = after ? after.pitch - note.pitch : 0;
		if (Math.abs(leap) > 12) faults.push(`${place}: leaps further than an octave`);
		else if (Math.abs(leap) > 7 && note.length < 1.5 && onward * leap > 0 && Math.abs(onward) > 4)
			faults.push(`${place}: a leap of ${leap} runs on the same way`);
	}
	const phrase = 4 * metre.bar;
	// Looks at the end of every fourth bar; a remainder of fewer than four bars isn't examined. A
	// closing note shorter than a beat must leave a third of a beat free, while longer ones pass.
	for (let close = scene.start + phrase; close <= scene.start + scene.length; close += phrase) {
		const last = melody.findLast((note) => note.start < close - 1e-6);
		if (last && last.length < metre.beat && close - end(last) < metre.beat / 3 - 1e-6)
			faults.push(`${barOf(scene, last.start, metre)}: the phrase ends without a breath`);
	}
	return faults;
}

/** Neighbouring voices a half tone apart rub; low voices close together growl. */
function checkClashes(scene: PlayedScene, piece: Piece, metre: Metre): string[] {
	const faults: string[] = [];
	// Drums are left out because their pitch is merely the instrument's lowest and means no
	// harmony.
	const notes = [...scene.notes].flatMap(([name, played]) =>
		instruments[piece.voices[name]?.sound ?? "flute"].manner === "drum"
			? []
			: played.map((note) => ({ ...note, name })),
	);
	for (const [index, one] of notes.entries()) {
		for (const other of notes.slice(index + 1)) {
			// Negative when the two notes don't meet, so the limit of 0.9 quarters drops these
			// along with brief touches.
			const together = Math.min(end(one), end(other)) - Math.max(one.start, other.start);
			const apart = Math.abs(one.pitch - other.pitch);
			if (one.name === other.name || together < 0.9) continue;
			const where = `${barOf(scene, Math.max(one.start, other.start), metre)}: ${one.name} ${pitchName(one.pitch, piece.key)} and ${other.name} ${pitchName(other.pitch, piece.key)}`;
			// A half tone counts between any two voices, but with an octave added only if the
			// melody is involved.
			if (apart === 1 || (apart === 13 && (one.lead || other.lead)))
				faults.push(`${where} rub for ${together} quarters`);
			// Growling needs both notes below 48 and one to four half tones apart; unison is fine.
			if (apart > 0 && apart < 5 && Math.max(one.pitch, other.pitch) < 48) faults.push(`${where} growl`);
		}
	}
	return faults;
}

/**
 * Compares melody and bass at the starts of neighbouring chords only; movement in between isn't
 * seen.
 */
function checkOuterVoices(scene: PlayedScene, melody: PlayedNote[], bass: PlayedNote[], metre: Metre): string[] {
	const sounding = (notes: PlayedNote[], time: number) =>
		notes.find((note) => note.start <= time + 1e-6 && end(note) > time + 1e-6);
	const faults: string[] = [];
	// Since slice dropped the first chord, index points at the chord before this one in
	// scene.chords.
	for (const [index, chord] of scene.chords.slice(1).entries()) {
		const time = scene.start + (scene.chords[index] as Chord).start;
		const next = scene.start + chord.start;
		const [high, low, nextHigh, nextLow] = [
			sounding(melody, time),
			sounding(bass, time),
			sounding(melody, next),
			sounding(bass, next),
		];
		if (!high || !low || !nextHigh || !nextLow || high.pitch === nextHigh.pitch) continue;
		// Octaves are ignored, so 0 is an octave or unison and 7 a fifth. Melody 74 to 76 over
		// bass 43 to 45 gives 7 twice in the same direction: parallel fifths.
		const interval = (high.pitch - low.pitch) % 12;
		const direct = Math.sign(nextHigh.pitch - high.pitch) === Math.sign(nextLow.pitch - low.pitch);
		if (direct && interval === (nextHigh.pitch - nextLow.pitch) % 12 && interval % 7 === 0)
			faults.push(
				`${barOf(scene, time, metre)}: melody and bass move on in parallel ${interval ? "fifths" : "octaves"}`,
			);
	}
	return faults;
}

export function checkScore(piece: Piece, scenes: PlayedScene[]): string[] {
	const metre = readMetre(piece.metre);
	// A set, because two voices that play the same tune produce identical messages.
	const faults = new Set<string>();
	for (const scene of scenes) {
		for (const [name, notes] of scene.notes) {
			const instrument = instruments[piece.voices[name]?.sound ?? "flute"];
			for (const note of notes) {
				if (note.pitch < instrument.low || note.pitch > instrument.high)
					faults.add(`${barOf(scene, note.start, metre)}: ${name} can't play ${pitchName(note.pitch, piece.key)} well`);
			}
		}
		// The bass is found by the voice name "basses". Under another name the list is empty and
		// the outer voices go unchecked.
		const bass = scene.notes.get("basses") ?? [];
		for (const lead of scene.leads) {
			const melody = scene.notes.get(lead) ?? [];
			for (const fault of [
				...checkMelody(scene, melody, metre, piece.key),
				...checkOuterVoices(scene, melody, bass, metre),
			])
				faults.add(fault);
		}
		for (const fault of checkClashes(scene, piece, metre)) faults.add(fault);
	}
	return [...faults];
}
