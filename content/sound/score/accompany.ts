// How the players around the melody find their notes: held chords, picked patterns, a walking bass, a second voice.
import type { Instrument } from "./instruments";
import { type Chord, type Metre, type Note, readTune } from "./notation";
import type { Part } from "./piece";
import { voiceChord } from "./voicing";

/** What every player of a scene knows. */
export interface Setting {
	/**
	 * Sorted by start, counted in quarters from the beginning of the scene, not of the piece;
	 * chordAt relies on this order.
	 */
	chords: Chord[];
	length: number;
	metre: Metre;
	/**
	 * Pitch classes from 0 to 11, compared with pitch % 12.
	 */
	scale: number[];
}

type Sketch = Note & {
	/** Louder or softer than the scene, from -1 to 1. */
	accent?: number;
	/** Place in a chord struck together, for the small spread of a strumming hand. */
	strum?: number;
};

/**
 * The tolerance catches steps whose start, found by division, falls a hair before the chord. A
 * time before the first chord gets the first one.
 */
const chordAt = (chords: Chord[], time: number) =>
	chords.findLast((chord) => chord.start <= time + 1e-6) ?? (chords[0] as Chord);

/**
 * Hands the last voicing on to the next search. A pitch that two neighbouring chords share is
 * prolonged instead of struck again.
 */
function holdChords({ chords }: Setting, instrument: Instrument, size: number, low: number): Sketch[] {
	const sounding = new Map<number, Sketch>();
	const notes: Sketch[] = [];
	let voicing: number[] | undefined;
	for (const chord of chords) {
		voicing = voiceChord(chord, size, Math.max(instrument.low, low), Math.min(instrument.high, low + 18), voicing);
		for (const pitch of voicing) {
			const held = sounding.get(pitch);
			// Eight quarters is the longest hold. With chords of 4, a shared pitch grows to 8 and
			// is struck afresh at the third chord.
			if (held && held.start + held.length === chord.start && held.length + chord.length <= 8) {
				held.length += chord.length;
				continue;
			}
			// The map and the result hold the same object, so lengthening it later also changes
			// the returned note.
			const note = { start: chord.start, length: chord.length, pitch };
			sounding.set(pitch, note);
			notes.push(note);
		}
	}
	return notes;
}

interface Step {
	token: string;
	start: number;
	length: number;
}

/** Repeats a pattern over the scene; "-" lengthens the step before it, "." is silent. */
function layOut(pattern: string[][], { length, metre }: Setting): Step[] {
	const laid: Step[] = [];
	// Bars of the pattern are taken in turn. In a bar of 4, "r - f -" gives r at 0 and f at 2,
	// each 2 long.
	for (let bar = 0; bar * metre.bar < length - 1e-6; bar++) {
		const steps = pattern[bar % pattern.length] as string[];
		const width = metre.bar / steps.length;
		for (const [index, token] of steps.entries()) {
			const last = laid.at(-1);
			// The lengthening reaches over the bar line too: "1 - | - 2" lets 1 sound for 6
			// quarters. After a "." it only prolongs the silence.
			if (token === "-" && last) last.length += width;
			else laid.push({ token, start: bar * metre.bar + index * width, length: width });
		}
	}
	return laid.filter((step) => step.token !== "." && step.token !== "-");
}

/**
 * Voices the chords first, in order, then looks up the one in force where a step begins. A step
 * that rings past a chord change keeps its old pitch.
 */
function pickChords(setting: Setting, instrument: Instrument, bars: string[][], size: number): Sketch[] {
	const voicings = new Map<Chord, number[]>();
	const low = Math.max(instrument.low, 50);
	const high = Math.min(instrument.high, low + 24);
	let previous: number[] | undefined;
	for (const chord of setting.chords) {
		previous = voiceChord(chord, size, low, high, previous);
		voicings.set(chord, previous);
	}
	return layOut(bars, setting).flatMap(({ token, ...step }) =>
		[...token].map((digit, strum) => {
			const voicing = voicings.get(chordAt(setting.chords, step.start)) as number[];
			const place = Number(digit) - 1;
			// Places beyond the voicing climb by octaves: 6 on four tones is place 5, the second
			// tone plus 12. This can pass the upper limit used for voicing; checkScore reports
			// what the instrument can't reach.
			const pitch = (voicing[place % voicing.length] as number) + 12 * Math.floor(place / voicing.length);
			return { ...step, pitch, strum };
		}),
	);
}

function walkBass(setting: Setting, instrument: Instrument, bars: string[][]): Sketch[] {
	const { chords, length, scale } = setting;
	const low = Math.max(instrument.low, 33);
	// The lowest pitch of a class from low upwards. The second modulo is needed because tone - low
	// is negative: for tone 2 and low 33, -31 becomes -7, then 5, giving 38.
	const lowest = (tone: number) => low + ((((tone - low) % 12) + 12) % 12);

	function pitchOf({ token, start, length: ring }: Step): number {
		const chord = chordAt(chords, start);
		const { bass, tones } = chord;
		const [root = bass, third = bass, fifth = bass] = tones;
		const home = lowest(bass);
		// Prefers the octave closest to home, but within lifts it back if it falls below low. With
		// low and home at 33, tone 4 lies at 40, moves to 28 and returns to 40.
		const nearHome = (tone: number) => (lowest(tone) - home > 6 ? lowest(tone) - 12 : lowest(tone));
		const within = (pitch: number) => (pitch < low ? pitch + 12 : pitch);
		const other = within(nearHome(bass === root ? fifth : root));
		// A new chord gets its bass note whatever the step says, so an "f" that meets a chord
		// change plays that chord's bass.
		if (token === "r" || Math.abs(start - chord.start) < 1e-6) return home;
		if (token === "f") return other;
		if (token === "t") return within(nearHome(third));
		if (token === "o") return home + 12;
		if (token !== "a") throw new Error(`The bass knows no "${token}"`);
		// Past the end this wraps to the first chord of the same scene.
		const next = lowest(chordAt(chords, (start + ring) % length).bass);
		const towards = Math.sign(next - home);
		// Starts a half tone short of the next note, on the side of home, and backs off until the
		// scale allows it. From 43 down to 33 in D major, 34 is refused and 35 taken. If the walk
		// ends on home, the other chord tone is played.
		let pitch = next - towards;
		while (!scale.includes(pitch % 12)) pitch -= towards;
		return towards === 0 || pitch === home ? other : pitch;
	}

	return layOut(bars, setting).map((step) => ({ start: step.start, length: step.length, pitch: pitchOf(step) }));
}

/** On a beat the second voice takes a tone of the chord, between beats the third below. */
function follow({ chords, metre, scale }: Setting, notes: Note[]): Note[] {
	let previous: number | undefined;
	return notes.map(({ start, length, pitch }) => {
		const onBeat = (start / metre.beat) % 1 < 1e-6 || length >= metre.beat;
		const allowed = onBeat ? chordAt(chords, start).tones : scale;
		// Lower is better: near a major third, no fourth, tritone or fifth, little movement. For
		// pitch 74 after a second voice at 69, a drop of 5 costs 1 + 3 = 4 and a drop of 8 costs 4
		// + 1.2, so the voice stays on 69.
		const cost = (drop: number) => {
			const hollow = drop >= 5 && drop <= 7 ? 3 : 0;
			const leap = Math.abs(pitch - drop - (previous ?? pitch - drop));
			return Math.abs(drop - 4) + hollow + 0.4 * leap;
		};
		const drops = [3, 4, 5, 6, 7, 8, 9].filter((drop) => allowed.includes((pitch - drop) % 12));
		previous = pitch - (drops.sort((a, b) => cost(a) - cost(b))[0] ?? 4);
		return { start, length, pitch: previous };
	});
}

/**
 * Added to the loudness of the scene: X turns 0.5 into 0.65.
 */
const accentOfStroke = new Map([
	["X", 0.15],
	["x", 0],
	["o", -0.15],
]);

/**
 * Starts are relative to the scene; arrange shifts them later. A second voice is found against the
 * tune as written and moved by part.up afterwards.
 */
export function sketchPart(part: Part, setting: Setting, instrument: Instrument): Sketch[] {
	const moved = (notes: Note[], up: number) => notes.map((note) => ({ ...note, pitch: note.pitch + up }));
	switch (part.kind) {
		case "tune":
			return moved(readTune(part.text, setting.metre), part.up);
		case "second":
			return moved(follow(setting, readTune(part.text, setting.metre)), part.up);
		case "pad":
			return holdChords(setting, instrument, part.size, part.low);
		case "pick":
			return pickChords(setting, instrument, part.bars, part.size);
		case "bass":
			return walkBass(setting, instrument, part.bars);
		case "beat":
			return layOut(part.bars, setting).map(({ token, ...step }) => {
				const accent = accentOfStroke.get(token);
				if (accent === undefined) throw new Error(`The drums know no "${token}"`);
				return { ...step, pitch: instrument.low, accent };
			});
	}
}
