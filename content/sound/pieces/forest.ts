/*
 * Describes an A minor piece whose main tune appears in several variants over nearly the same
 * chords, with one contrasting section in the middle. Tunes and patterns are held as constants and
 * handed to instruments scene by scene, and piece() receives the finished table. Chords, tunes and
 * the cello's counter line are matched by bar and often by half bar, so they have to be edited
 * together.
 */
import { bass, beat, counter, pad, pick, piece, second, tune } from "../score/piece";

/**
 * Bar 8 splits into E7sus4 and E, giving the suspended fourth half a bar to settle onto the third.
 */
const shadow = "Am | Fmaj7 | Am | Fmaj7 | Dm7 | Em7 | Fmaj7 | E7sus4 E";
const shadowHome = "Am | Fmaj7 | Am | Fmaj7 | Dm7 | Em7 | Fmaj7 E7 | Am";
const clearing = "Fmaj7 | G6 | Em7 | Am | Dm7 | G | Cmaj7 | E7";

/**
 * In bar 8, b4 covers the E7sus4 half and g#4 arrives with the plain E. Bar 6 uses g4 instead, to
 * suit Em7.
 */
const path =
	"a4q c5 e5h | e5q. d5e c5q a4 | a4q c5 e5 a5 | a5q. g5e e5h | f5q. e5e d5q a4 | e5q. d5e b4q g4 | a4q c5 e5 c5 | b4h g#4q r";
/**
 * Matches path for six bars. Bar 7 then divides with the chords of shadowHome, a4 and c5 on Fmaj7,
 * b4 and g#4 on E7.
 */
const pathHome =
	"a4q c5 e5h | e5q. d5e c5q a4 | a4q c5 e5 a5 | a5q. g5e e5h | f5q. e5e d5q a4 | e5q. d5e b4q g4 | a4q c5 b4 g#4 | a4h. rq";
const pathLast =
	"e5q. d5e c5q a4 | c5q. b4e a4q c5 | e5q a5 e5 c5 | a4h. rq | f5q. d5e a4q d5 | g5q. e5e d5q b4 | c5q a4 b4 e5 | a4h. rq";
/**
 * Bar 7 touches all four notes of Cmaj7: E, G, C and B.
 */
const light =
	"c5q. d5e e5q a5 | g5h d5h | b4q. c5e d5q e5 | e5h c5q r | d5q. e5e f5q a5 | b5h g5h | e5q g5 c6 b5 | b5h g#5q r";
/**
 * Octave numbers change at C, so b5 to c6 is a single step up. Bar 7 is the same bar of pathHome
 * an octave higher.
 */
const pathDeeper =
	"a5e b5 c6q e6h | e6e d6 c6 b5 c6q a5 | a5e b5 c6q e6 c6 | b5q. a5e c6q a5 | f5e g5 a5q d6 a5 | g5q. a5e b5q g5 | a5q c6 b5 g#5 | a5h. rq";

/**
 * The second bar reaches 6, one above the peak of the first. Five scenes share it, and only
 * "clearing" gives the harp a pattern of its own.
 */
const leaves = pick("1 2 3 4 5 4 3 2 | 1 3 5 4 6 5 3 2");
/**
 * Just three strokes in sixteen slots, so most of each two-bar pass is silent.
 */
const twigs = beat(". . . . . . x o | . . . x . . . .");
const dew = pick(". . 5 - . . 4 -");

/**
 * The closing scene takes both clarinet and flute from pathLast, the flute through second() with
 * 12, so the two cannot drift apart when that string is edited. It ends on Am, the chord the first
 * scene starts with.
 */
export const forest = piece({
	name: "forest",
	title: "Under Old Leaves",
	key: "A minor",
	metre: "4/4",
	tempo: 88,
	room: 0.38,
	hop: 0,
	voices: {
		clarinet: { sound: "clarinet", pan: -0.1 },
		flute: { sound: "flute", pan: 0.15 },
		cello: { sound: "cello", pan: 0.25 },
		strings: { sound: "softStrings", level: -10, pan: 0 },
		harp: { sound: "harp", level: -8, pan: -0.35 },
		celesta: { sound: "celesta", level: -11, pan: 0.4 },
		basses: { sound: "contrabass", level: -9, pan: 0.1 },
		wood: { sound: "woodblock", level: -22, pan: 0.45 },
	},
	scenes: [
		{
			name: "edge",
			chords: "Am | Fmaj7 | Am | E7sus4 E7",
			loud: [0.35, 0.5],
			parts: { harp: leaves, celesta: pick(". . . . 5 - 4 -"), basses: bass("r - - -") },
		},
		{
			name: "path",
			chords: shadow,
			loud: 0.5,
			parts: { clarinet: tune(path), harp: leaves, basses: bass("r - - -"), wood: twigs },
		},
		{
			name: "path on",
			chords: shadowHome,
			loud: 0.55,
			parts: {
				clarinet: tune(pathHome),
				strings: pad(),
				harp: leaves,
				celesta: dew,
				basses: bass("r - - -"),
				wood: twigs,
			},
		},
		{
			name: "clearing",
			chords: clearing,
			loud: [0.5, 0.7],
			parts: { flute: tune(light), strings: pad(), harp: pick("1 3 5 3 4 3 2 3"), basses: bass("r - f -") },
		},
		{
			name: "deeper",
			chords: shadowHome,
			loud: [0.6, 0.7],
			parts: {
				flute: tune(pathDeeper),
				cello: counter("a3h c4h | c4h a3h | e4h c4h | c4w | d4h a3h | b3h e4h | c4h b3h | a3h. rq"),
				strings: pad(),
				harp: leaves,
				celesta: dew,
				basses: bass("r - f -"),
				wood: twigs,
			},
		},
		{
			name: "path home",
			chords: shadowHome,
			loud: [0.65, 0.5],
			parts: {
				clarinet: tune(pathLast),
				flute: second(pathLast, 12),
				strings: pad(),
				harp: leaves,
				basses: bass("r - - -"),
			},
		},
	],
});
