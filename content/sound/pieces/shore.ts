/*
 * Describes a piece of 36 bars in D major as plain data: chord lines, written melodies and step
 * patterns are combined scene by scene into one object. Each melody was written over a particular
 * chord line, so the two have to change together. The close on A7 at loudness 0.35 leads back to
 * the opening, which starts on D at the same loudness.
 */
import { bass, beat, counter, pad, pick, piece, second, tune } from "../score/piece";

/**
 * Stops on A, which the D at the start of the next scene resolves; tideHome comes to rest on D by
 * itself.
 */
const tide = "D | A/C# | Bm7 | G | D/F# | G | Em7 | A";
const tideHome = "D | A/C# | Bm7 | G | D/F# | G | A7 | D";
const dunes = "Bm | F#m | G | D | Em | Bm | G | A";

const footprints =
	"f#5h e5q d5 | e5h. a4q | d5q. e5e f#5q a5 | b5h g5q r | a5h f#5q d5 | b5q. a5e g5q d5 | g5q f#5 e5 b4 | e5h. rq";
/**
 * Matches footprints for six bars, then turns to fit A7 and D. The flute plays it and second()
 * derives the clarinet from it, so an edit here moves both.
 */
const footprintsHome =
	"f#5h e5q d5 | e5h. a4q | d5q. e5e f#5q a5 | b5h g5q r | a5h f#5q d5 | b5q. a5e g5q d5 | c#5q e5 g5 e5 | d5h. rq";
const homeward =
	"d5q. e5e f#5q a5 | e5q. f#5e e5q c#5 | d5q f#5 b5 a5 | g5h. rq | a5q. g5e f#5q d5 | b5q. a5e g5q b5 | a5q. g5e e5q c#5 | d5h. rq";
const farSails =
	"d5q f#5 b5h | a5q. f#5e c#5h | b4q d5 g5 b5 | a5h f#5q r | g5h e5q b4 | f#5h d5q b4 | d5q g5 b5 g5 | a5h. rq";

/**
 * Eight steps of half a quarter each. Chords are voiced in four tones by default, so 5 means the
 * lowest tone an octave up.
 */
const ripples = pick("1 2 3 4 5 4 3 2");
/**
 * Strokes fall on quarters 0, 1.5 and 3 of the bar; the outer two are the soft ones.
 */
const foam = beat("o . . x . . o .");

export const shore = piece({
	name: "shore",
	title: "Footprints at Low Tide",
	key: "D major",
	metre: "4/4",
	tempo: 84,
	room: 0.32,
	hop: 0,
	voices: {
		flute: { sound: "flute", pan: -0.1 },
		clarinet: { sound: "clarinet", pan: 0.2 },
		fiddle: { sound: "fiddle", pan: 0.1 },
		strings: { sound: "softStrings", level: -11, pan: 0 },
		harp: { sound: "harp", level: -8, pan: -0.3 },
		vibes: { sound: "vibraphone", level: -13, pan: 0.35 },
		basses: { sound: "uprightBass", level: -9, pan: 0 },
		foam: { sound: "shaker", level: -23, pan: 0.25 },
	},
	scenes: [
		{
			name: "wet sand",
			chords: "D | G/D",
			loud: [0.35, 0.45],
			parts: { harp: ripples, basses: bass("r - - -"), foam },
		},
		{
			name: "footprints",
			chords: tide,
			loud: 0.5,
			parts: { flute: tune(footprints), harp: ripples, basses: bass("r - - -"), foam },
		},
		{
			name: "footprints for two",
			chords: tideHome,
			loud: [0.5, 0.6],
			parts: {
				flute: tune(footprintsHome),
				clarinet: second(footprintsHome),
				strings: pad(),
				harp: ripples,
				basses: bass("r - f -"),
				foam,
			},
		},
		{
			name: "far sails",
			chords: dunes,
			loud: [0.5, 0.7],
			parts: {
				fiddle: tune(farSails),
				strings: pad(),
				harp: ripples,
				vibes: pick("4 - - - 3 - - -"),
				basses: bass("r - - -"),
			},
		},
		{
			name: "homeward",
			chords: tideHome,
			loud: [0.65, 0.45],
			parts: {
				clarinet: tune(homeward),
				flute: counter(`${"rw | ".repeat(6)}rw | rq f#5e a5 d6q a5`),
				strings: pad(),
				harp: ripples,
				basses: bass("r - f -"),
				foam,
			},
		},
		{
			name: "the water comes back",
			chords: "G | A7",
			loud: [0.45, 0.35],
			parts: { harp: ripples, vibes: pick("4 - - - 5 - - -"), basses: bass("r - - -"), foam },
		},
	],
});
