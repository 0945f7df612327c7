/*
 * Builds a calm 3/4 piece from two F major rows and one that starts in D minor, each with tunes
 * cut to its eight bars. Accompaniment patterns are shared between scenes and move from voice to
 * voice, so a change to one of them is heard in several places.
 */
import { bass, beat, counter, pad, pick, piece, second, tune } from "../score/piece";

const drift = "F | F/A | Bb | F/C | Gm7 | C7 | Am | C7";
/**
 * Differs from drift only in its last two bars, where F and F close what Am and C7 keep open.
 */
const driftHome = "F | F/A | Bb | F/C | Gm7 | C7 | F | F";
/**
 * The lowest notes sink by semitones, D, C#, C, B, Bb, A, before G and C; the slashes carry that
 * line, so a chord without its slash would break it.
 */
const bridges = "Dm | A7/C# | Dm/C | G/B | Bb | F/A | Gm | C7";

const barges = "a5h g5q | f5q a5 c6 | d6h bb5q | a5h rq | bb5h a5q | g5q bb5 g5 | c5h e5q | g5h rq";
/**
 * Leaves barges at bar six, a bar before the chords part, and comes to rest on f5. That f5 would
 * grate on the Am of drift.
 */
const bargesHome = "a5h g5q | f5q a5 c6 | d6h bb5q | a5h rq | bb5h a5q | g5q e5 g5 | f5h.~ | f5h rq";
const lanterns = "f5h d5q | e5h c#5q | d5q f5 a5 | g5h rq | f5h bb5q | a5h f5q | bb5q g5 bb5 | c6h rq";
/**
 * Played over the same row as lanterns, but it ends low on e5 where lanterns climbs to c6.
 */
const lanternsOn = "a5h f5q | g5h e5q | f5q d5 f5 | d5h rq | d5h f5q | c5h a5q | g5q bb5 d5 | e5h rq";
/**
 * The quickest tune here, mixing eighths and quarters, so its scene sets long accordion notes
 * between a3 and c4 far beneath it.
 */
const swallows =
	"a5e bb5 c6q a5 | c6e bb5 a5q f5 | f5e g5 bb5q d6 | c6h rq | d6e c6 bb5q g5 | e5e f5 g5q bb5 | a5q c6 a5 | f5h rq";

const oars = pick("1 23 23");
/**
 * Mostly the mandolin's, but "lanterns under the arches" gives it to the guitar while the mandolin
 * plays a sparser figure.
 */
const ripples = pick("1 2 3 4 3 2");
const brushed = beat("x o o");

/**
 * Eight scenes make 56 bars or 168 quarters, about 97 seconds at 104. The loop closes smoothly: C7
 * at 0.35 leads into F at 0.35.
 */
export const canals = piece({
	name: "canals",
	title: "Slow Boats, Low Bridges",
	key: "F major",
	metre: "3/4",
	tempo: 104,
	room: 0.26,
	hop: 0,
	voices: {
		accordion: { sound: "accordion", pan: 0.1 },
		fiddle: { sound: "fiddle", pan: 0.2 },
		clarinet: { sound: "clarinet", pan: -0.15 },
		strings: { sound: "softStrings", level: -11, pan: 0 },
		guitar: { sound: "guitar", level: -8, pan: -0.3 },
		mandolin: { sound: "mandolin", level: -12, pan: 0.35 },
		basses: { sound: "uprightBass", level: -8, pan: 0 },
		brush: { sound: "brush", level: -23, pan: 0.25 },
	},
	scenes: [
		{
			name: "cast off",
			chords: "F | C/F | Bb/F | C7",
			loud: [0.35, 0.5],
			parts: { guitar: oars, mandolin: ripples, basses: bass("r - -") },
		},
		{
			name: "slow boats",
			chords: drift,
			loud: 0.55,
			parts: { accordion: tune(barges), guitar: oars, basses: bass("r - -"), brush: brushed },
		},
		{
			name: "slow boats, side by side",
			chords: driftHome,
			loud: [0.55, 0.65],
			parts: {
				accordion: tune(bargesHome),
				clarinet: second(bargesHome),
				strings: pad(),
				guitar: oars,
				basses: bass("r - f"),
				brush: brushed,
			},
		},
		{
			name: "low bridges",
			chords: bridges,
			loud: [0.45, 0.6],
			parts: { clarinet: tune(lanterns), strings: pad(), mandolin: ripples, basses: bass("r - -") },
		},
		{
			name: "lanterns under the arches",
			chords: bridges,
			loud: [0.55, 0.7],
			parts: {
				fiddle: tune(lanternsOn),
				strings: pad(),
				guitar: ripples,
				mandolin: pick("3 - 4 - 3 -"),
				basses: bass("r - f"),
				brush: brushed,
			},
		},
		{
			name: "swallows",
			chords: driftHome,
			loud: 0.7,
			parts: {
				fiddle: tune(swallows),
				accordion: counter("c4h. | c4h. | bb3h. | a3h. | bb3h. | c4h. | c4h. | a3h rq"),
				guitar: oars,
				mandolin: ripples,
				basses: bass("r - f"),
				brush: brushed,
			},
		},
		{
			name: "slow boats again",
			chords: driftHome,
			loud: [0.65, 0.5],
			parts: { fiddle: tune(bargesHome), strings: pad(), guitar: oars, basses: bass("r - f"), brush: brushed },
		},
		{
			name: "moored",
			chords: "Bb | F/A | Gm7 | C7",
			loud: [0.5, 0.35],
			parts: {
				accordion: tune("d6h bb5q | c6h a5q | bb5h g5q | e5h rq"),
				guitar: oars,
				mandolin: pick("1 - - - - -"),
				basses: bass("r - -"),
			},
		},
	],
});
