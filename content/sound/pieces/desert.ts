/*
 * Builds an E minor piece by pairing eight-bar melodies with eight-bar chord rows and laying
 * repeating patterns under them. The constants hold the material, and the scenes decide which
 * voice plays it and when, so the same pattern can move between instruments. Four-bar scenes open
 * and close the piece. Changing the length of a chord row means changing every melody and counter
 * line that sounds over it.
 */
import { bass, beat, counter, pad, pick, piece, second, tune } from "../score/piece";

const road = "Em | Em | Am | Em | C | Am | F | B7";
/**
 * Dropping the second Am of road brings F and B7 one bar earlier, which leaves bar 8 for Em.
 */
const roadHome = "Em | Em | Am | Em | C | F | B7 | Em";
const well = "G | D/F# | Em | Bm | C | G/B | Am | B7";

/**
 * Accidentals are written on the note and not taken from the key: bar 1 has f#5, while the plain
 * f5 in bar 7 matches the F chord.
 */
const caravan =
	"e5q. f#5e g5q e5 | b5q. a5e g5q e5 | c5h e5q c5 | b4h. rq | c5q. d5e e5q g5 | a5q. g5e e5q c5 | a4q c5 f5 e5 | d#5h b4q r";
/**
 * The first five bars repeat caravan. Bar 6 then turns to f5 and a5 for the F chord, and bar 7
 * uses only notes of B7.
 */
const caravanHome =
	"e5q. f#5e g5q e5 | b5q. a5e g5q e5 | c5h e5q c5 | b4h. rq | c5q. d5e e5q g5 | a5q. g5e f5q a5 | f#5q d#5 b4 d#5 | e5h. rq";
/**
 * Goes with roadHome, not road: f5 in bar 6 meets F and d#5 in bar 7 meets B7.
 */
const dust =
	"e5e f#5 g5 b5 g5q e5 | b5e c6 b5 a5 g5q e5 | c5e e5 a5 c6 a5q e5 | b4e e5 g5q b5 r | c6e b5 c6 g5 e5q g5 | a5e b5 a5 f5 c5q f5 | f#5e g5 f#5 d#5 b4q d#5 | e5h. rq";
const shade =
	"b4q d5 g5h | a5q. g5e f#5q d5 | g5h e5q b4 | d5h. rq | e5q g5 c6h | b5q. a5e g5q d5 | c5q e5 a5 g5 | f#5h d#5q r";
/**
 * Sits over the same chords as shade but reaches d6, one step above its top note.
 */
const shadeOn =
	"d5q g5 b5h | a5q. f#5e d5q a5 | g5q. a5e b5q g5 | f#5h. rq | e5q g5 c6h | b5q. g5e d6q b5 | c6q. b5e a5q c6 | b5h a5q r";

/**
 * Played by the guitar in four scenes and by the harp in "dust and drums", so an edit is heard on
 * both.
 */
const gait = pick("1 . 3 2 1 . 4 3");
/**
 * A group such as 23 fills one slot. Counted that way the bar has eight slots, like gait.
 */
const strummed = pick("1 . 23 . 1 23 . 23");
const drops = pick("1 2 3 4 5 4 3 2");
const hooves = beat("x . . o x . o .");
/**
 * The scenes pass this by shorthand, so its name must stay equal to the voice key clap.
 */
const clap = beat(". . o . . . o o");

/**
 * The pipe's counter line in "the gate in sight" is three bars of rest, one played, three of rest
 * and one played, eight in all. Its entries fall in bars 4 and 8, where the clarinet holds a long
 * note. The final B7 leads back to the opening Em.
 */
export const desert = piece({
	name: "desert",
	title: "The Well at Noon",
	key: "E minor",
	metre: "4/4",
	tempo: 102,
	room: 0.24,
	hop: 0.1,
	voices: {
		clarinet: { sound: "clarinet", pan: 0.1 },
		fiddle: { sound: "fiddle", pan: 0.2 },
		pipe: { sound: "panFlute", pan: -0.15 },
		strings: { sound: "softStrings", level: -12, pan: 0 },
		guitar: { sound: "guitar", level: -8, pan: -0.3 },
		harp: { sound: "harp", level: -9, pan: 0.35 },
		basses: { sound: "uprightBass", level: -8, pan: 0 },
		drum: { sound: "frameDrum", level: -14, pan: -0.1 },
		clap: { sound: "tambourine", level: -22, pan: 0.3 },
	},
	scenes: [
		{
			name: "hooves",
			chords: "Em | Em | F/E | Em",
			loud: [0.35, 0.5],
			parts: { guitar: gait, basses: bass("r - - -"), drum: hooves },
		},
		{
			name: "caravan",
			chords: road,
			loud: 0.55,
			parts: { clarinet: tune(caravan), guitar: gait, basses: bass("r - - -"), drum: hooves },
		},
		{
			name: "the gate in sight",
			chords: roadHome,
			loud: [0.55, 0.65],
			parts: {
				clarinet: tune(caravanHome),
				pipe: counter(`rw | rw | rw | rq e5 g5 b5 | ${"rw | ".repeat(3)}rq e5e g5 b5h`),
				strings: pad(),
				guitar: gait,
				basses: bass("r - f -"),
				drum: hooves,
			},
		},
		{
			name: "the well",
			chords: well,
			loud: [0.45, 0.6],
			parts: { pipe: tune(shade), strings: pad(), harp: drops, basses: bass("r - - -") },
		},
		{
			name: "water for everyone",
			chords: well,
			loud: [0.55, 0.7],
			parts: {
				pipe: tune(shadeOn),
				fiddle: second(shadeOn),
				strings: pad(),
				harp: drops,
				guitar: strummed,
				basses: bass("r - f -"),
				clap,
			},
		},
		{
			name: "dust and drums",
			chords: roadHome,
			loud: 0.75,
			parts: {
				fiddle: tune(dust),
				guitar: strummed,
				harp: gait,
				strings: pad(),
				basses: bass("r - f a"),
				drum: beat("X . o x o . x o"),
				clap,
			},
		},
		{
			name: "long shadows",
			chords: "Am | Em | F | B7",
			loud: [0.55, 0.35],
			parts: {
				clarinet: tune("c5q. d5e e5q a5 | g5h e5q b4 | a4q c5 f5 e5 | d#5h b4q r"),
				guitar: gait,
				basses: bass("r - - -"),
				drum: hooves,
			},
		},
	],
});
