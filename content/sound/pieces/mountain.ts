/*
 * Lays out an E minor piece that climbs from a held drone to a full ensemble and comes down again.
 * Two nearly equal chord rows carry the main tune and its variants, and a third row carries a
 * slower melody given first to the horn and then to the fiddle. Patterns repeat below while tunes
 * and counter lines span the whole scene, so a scene's chords, tunes and counters have to agree in
 * length.
 */
import { bass, beat, counter, pad, pick, piece, second, tune } from "../score/piece";

const ridge = "Em | D | Em | A | G | D/F# | Em Bm | Em";
/**
 * Differs from ridge in one chord, C for Em in bar 7. E and G belong to both, so a tune using them
 * there fits either row.
 */
const ridgeHigh = "Em | D | Em | A | G | D/F# | C Bm | Em";
const valley = "G | D/F# | Am | Em | C | G/B | Am7 | Bm";

/**
 * In bar 7, g5 and e5 sound over Em, then f#5 and d5 over Bm. The c#6 in bar 4 is the third of the
 * A chord.
 */
const call =
	"e5q. f#5e g5q b5 | a5q. f#5e d5h | e5q. f#5e g5e a5 b5q | c#6h a5h | b5q. a5e g5q d5 | f#5q. g5e a5q f#5 | g5q e5 f#5 d5 | e5h. rq";
/**
 * Starts with the same three bars as call, then rises to e6 where call falls to a5.
 */
const echo =
	"e5q. f#5e g5q b5 | a5q. f#5e d5h | e5q. f#5e g5e a5 b5q | c#6h e6h | d6q. b5e g5q b5 | a5q. g5e f#5q d5 | e5q g5 f#5 d5 | e5h. rq";
/**
 * Bar 7 gives the four notes of Am7 in turn: C, E, G and A. The horn and fiddle scenes both read
 * this string, the horn's with -12 as a second argument.
 */
const smoke =
	"d5h g5q a5 | a5h f#5h | e5h a5q g5 | g5q. f#5e e5h | e5q g5 c6h | b5q a5 g5 d5 | c5q e5 g5 a5 | b5h f#5q r";
/**
 * The mark after e5q. takes no time of its own: 1.5 + 0.5 + four eighths is 4 quarters. The last
 * two bars are those of call.
 */
const callClimbing =
	"e5q.' b4e e5e f#5 g5 b5 | a5e g5 f#5 e5 d5h | e5e f#5 g5 f#5 g5 a5 b5q | c#6q. b5e a5h | b5e c6 b5 a5 g5q d5 | f#5e g5 a5 g5 f#5q a5 | g5q e5 f#5 d5 | e5h. rq";

/**
 * Used in six scenes; the two valley scenes have brook on the harp in its place.
 */
const hammers = pick("1 2 3 4 3 2 3 4 | 1 3 4 5 4 3 4 2");
const brook = pick("1 2 3 4 5 4 3 2");
const steps = beat("x . . o x . o .");
/**
 * Capital X is written as a stroke apart from x. It opens bars 1 and 3 and moves to the fifth slot
 * in bar 4, which marks the end of the four-bar group.
 */
const climbingSteps = beat("X . o x x . o o | x . o x x . o o | X . o x x . o o | x . o x X x o x");

/**
 * The drone plays only in the first scene, as two tied pairs of whole notes, each 4 + 4 = 8
 * quarters. Its E suits all four chords there, since each is Em or has E as its bass. The last
 * scene borrows the second half of valley and ends on Bm, which leads back to Em.
 */
export const mountain = piece({
	name: "mountain",
	title: "Smoke from the High Roofs",
	key: "E minor",
	metre: "4/4",
	tempo: 100,
	room: 0.3,
	hop: 0.1,
	voices: {
		recorder: { sound: "recorder", pan: -0.1 },
		fiddle: { sound: "fiddle", pan: 0.2 },
		horn: { sound: "horn", pan: 0.1 },
		strings: { sound: "softStrings", level: -10, pan: 0 },
		dulcimer: { sound: "dulcimer", level: -7, pan: -0.35 },
		harp: { sound: "harp", level: -9, pan: 0.35 },
		drone: { sound: "cello", pan: 0.1 },
		basses: { sound: "uprightBass", level: -8, pan: 0 },
		drum: { sound: "frameDrum", level: -13, pan: 0.1 },
		triangle: { sound: "triangle", level: -24, pan: 0.3 },
	},
	scenes: [
		{
			name: "morning air",
			chords: "Em | D/E | Em | A/E",
			loud: [0.35, 0.5],
			parts: { dulcimer: hammers, drone: counter("e3w~ | e3w | e3w~ | e3w"), triangle: beat("x . . . . . . .") },
		},
		{
			name: "call",
			chords: ridge,
			loud: 0.55,
			parts: { recorder: tune(call), dulcimer: hammers, basses: bass("r - f -"), drum: steps },
		},
		{
			name: "echo",
			chords: ridgeHigh,
			loud: 0.6,
			parts: {
				fiddle: tune(echo),
				recorder: second(echo),
				dulcimer: hammers,
				strings: pad(),
				basses: bass("r - f a"),
				drum: steps,
			},
		},
		{
			name: "valley",
			chords: valley,
			loud: [0.45, 0.6],
			parts: { horn: tune(smoke, -12), harp: brook, strings: pad(), basses: bass("r - - -") },
		},
		{
			name: "valley, bells",
			chords: valley,
			loud: [0.6, 0.75],
			parts: {
				fiddle: tune(smoke),
				horn: counter("b4w | a4w | c5h a4h | b4w | c5h e4h | d4h g4h | a4h c5h | b4h. rq"),
				harp: brook,
				strings: pad(),
				basses: bass("r - f -"),
				drum: beat("x . . . o . . ."),
				triangle: beat("x . . . . . . ."),
			},
		},
		{
			name: "climbing",
			chords: ridge,
			loud: 0.7,
			parts: {
				recorder: tune(callClimbing),
				dulcimer: hammers,
				strings: pad(),
				basses: bass("r - f a"),
				drum: climbingSteps,
			},
		},
		{
			name: "summit",
			chords: ridgeHigh,
			loud: [0.8, 0.65],
			parts: {
				fiddle: tune(echo),
				recorder: second(echo),
				horn: counter("b4w | a4w | b4w | c#5w | b4w | a4w | g4h f#4h | e4h. rq"),
				dulcimer: hammers,
				strings: pad(),
				basses: bass("r - f a"),
				drum: climbingSteps,
			},
		},
		{
			name: "evening air",
			chords: "C | G/B | Am7 | Bm",
			loud: [0.5, 0.35],
			parts: {
				recorder: tune("g5h. e5q | d5q. e5e g5h | c5q. d5e e5q g5 | f#5h. rq"),
				dulcimer: hammers,
				strings: pad(),
				basses: bass("r - - -"),
			},
		},
	],
});
