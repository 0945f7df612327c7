/*
 * Holds the score of a B flat major piece that moves between two harmonic areas, one settled
 * around Bb and one starting from Gm. Each area has its own melodies, written against its chords
 * bar by bar, while a few short patterns return across scenes to tie them together. The scenes
 * only choose and combine this material, so an edit to a constant is heard wherever it is reused.
 */
import { bass, beat, counter, pad, pick, piece, second, tune } from "../score/piece";

const shelves = "Bb | Eb/Bb | Gm | F | Eb | Bb/D | Cm7 | F7sus4 F7";
/**
 * Cm7 and F7 share bar 7 here, which makes room for the final Bb.
 */
const shelvesHome = "Bb | Eb/Bb | Gm | F | Eb | Bb/D | Cm7 F7 | Bb";
/**
 * The lowest notes named by the chords are G, Eb, D, C, C, Bb, Ab and F, a line that never rises.
 * Removing a slash chord would break it.
 */
const dome = "Gm | Eb | Bb/D | F/C | Cm | Gm/Bb | Ab | F7";

/**
 * In bar 8 bb5 is the suspended fourth of F7sus4 and falls to a5 as the chord becomes F7.
 */
const reading =
	"f5q. g5e f5q d5 | g5h eb5h | bb4q. c5e d5q bb4 | c5h. rq | g5q. a5e bb5q g5 | f5h d5h | eb5q g5 bb5 c6 | bb5h a5q r";
const readingHome =
	"f5q. g5e f5q d5 | g5h eb5h | bb4q. c5e d5q bb4 | c5h. rq | g5q. a5e bb5q g5 | f5h d5h | eb5q. d5e c5q a4 | bb4h. rq";
/**
 * Bar 7 has ab5 for the Ab chord and bar 8 a plain a5 for F7. The flat has to be written each time
 * it is wanted.
 */
const stars =
	"d6h bb5q g5 | g5q. bb5e eb6h | d6q. c6e bb5q f5 | a5h c6q r | c6q. d6e eb6q c6 | d6h bb5q g5 | ab5q c6 eb6 c6 | c6h a5q r";
/**
 * Turns some of stars around: bar 4 there is a5 then c6, here c6 then a5, and bar 8 is reversed
 * likewise.
 */
const starsOn =
	"bb5h g5q d6 | eb6q. d6e bb5h | f5q. bb5e d6q bb5 | c6h a5q r | eb6q. d6e c6q g5 | bb5h d6q bb5 | c6q ab5 eb5 ab5 | a5h c6q r";
/**
 * Bar 7 is eight eighths, the first four on Cm7 and the last four on F7.
 */
const pages =
	"f5e g5 f5 d5 bb5q f5 | g5e f5 eb5 g5 bb5q g5 | bb5e a5 g5 d5 g5q bb5 | a5q. bb5e c6q r | g5e a5 bb5 g5 eb6q bb5 | d6e c6 bb5 f5 d5q f5 | eb5e g5 bb5 g5 a5 f5 c5 eb5 | d5h. rq";

const air = pick("1 3 5 3 4 3 5 3 | 1 3 4 3 5 4 3 2");
/**
 * The three notes last 3 + 3 + 2 slots if a dash extends the note before it, which fills the
 * eight.
 */
const drops = pick("4 - - 3 - - 5 -");
const glint = beat("o . . . . . . .");

/**
 * In "by lamplight" the flute rests for three bars, plays one, and repeats that plan, 3 + 1 + 3 +
 * 1 = 8. Its entries come while the oboe holds the ends of its phrases. This scene also passes its
 * own numbers to pad(), so it does not follow the plain pad() used elsewhere.
 */
export const heights = piece({
	name: "heights",
	title: "Old Ink, Thin Air",
	key: "Bb major",
	metre: "4/4",
	tempo: 96,
	room: 0.34,
	hop: 0,
	voices: {
		oboe: { sound: "oboe", pan: 0.1 },
		flute: { sound: "flute", pan: -0.15 },
		horn: { sound: "horn", pan: 0.25 },
		strings: { sound: "softStrings", level: -11, pan: 0 },
		harp: { sound: "harp", level: -8, pan: -0.3 },
		vibes: { sound: "vibraphone", level: -12, pan: 0.35 },
		basses: { sound: "contrabass", level: -9, pan: 0.05 },
		triangle: { sound: "triangle", level: -24, pan: 0.4 },
	},
	scenes: [
		{
			name: "stairs",
			chords: "Bbmaj7 | Ebmaj7 | Bbmaj7 | F7sus4",
			loud: [0.35, 0.5],
			parts: { harp: air, vibes: drops, basses: bass("r - - -") },
		},
		{
			name: "reading room",
			chords: shelves,
			loud: 0.55,
			parts: { oboe: tune(reading), harp: air, basses: bass("r - - -") },
		},
		{
			name: "reading room, by lamplight",
			chords: shelvesHome,
			loud: [0.55, 0.65],
			parts: {
				oboe: tune(readingHome),
				flute: counter(`${"rw | ".repeat(3)}rq a5 c6 f6 | ${"rw | ".repeat(3)}rq d5e f5 bb5h`),
				strings: pad(3, 43),
				harp: pick("1 2 3 - 4 3 2 -"),
				basses: bass("r - f -"),
			},
		},
		{
			name: "observatory",
			chords: dome,
			loud: [0.45, 0.6],
			parts: { flute: tune(stars), strings: pad(), vibes: drops, basses: bass("r - - -"), triangle: glint },
		},
		{
			name: "stars, painted on",
			chords: dome,
			loud: [0.6, 0.7],
			parts: {
				flute: tune(starsOn),
				horn: counter("bb4w | g4h bb4h | f4h d4h | c5h a4h | g4w | bb4h d5h | c5h. ab4q | a4h. rq"),
				strings: pad(),
				harp: air,
				basses: bass("r - f -"),
				triangle: glint,
			},
		},
		{
			name: "pages turn",
			chords: shelvesHome,
			loud: [0.7, 0.6],
			parts: {
				flute: tune(pages),
				oboe: second(pages),
				strings: pad(),
				harp: air,
				vibes: drops,
				basses: bass("r - f a"),
			},
		},
		{
			name: "the ink dries",
			chords: "Ebmaj7 | Bb/D | Cm7 | F7",
			loud: [0.5, 0.35],
			parts: {
				oboe: tune("g5h bb5q g5 | f5h. d5q | eb5q. d5e c5q eb5 | c5h a4q r"),
				harp: air,
				basses: bass("r - - -"),
			},
		},
	],
});
