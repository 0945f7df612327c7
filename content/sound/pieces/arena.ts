/*
 * Writes a 4/4 piece as text: chord rows, tunes and step patterns are named first, then handed to
 * the scenes by voice. A tune has to have as many bars as the chord row it is played over, eight
 * in most scenes and four in the first and last.
 */
import { bass, beat, counter, pad, pick, piece, second, tune } from "../score/piece";

const march = "Em | C | D | Em | G | D | Am | B";
/**
 * Leaves the march after four bars and ends on Em instead of B, so the tunes over the two rows can
 * share only their first half.
 */
const marchHome = "Em | C | D | Em | C | D | B7 | Em";
const crowd = "C | D | Em | G | Am | Em | F#7 | B7";

/**
 * A note without a length takes the one before it: in "g4q. a4e g4q e4" the last e4 is a quarter,
 * which makes 1.5 + 0.5 + 1 + 1 = 4 beats.
 */
const challenge =
	"e4h. b4q | g4q. a4e g4q e4 | f#4h a4q d5 | b4h. rq | b4q. c5e d5q b4 | a4h f#4q d4 | c5q a4 c5 e5 | d#5h b4q r";
const answer =
	"e4h. b4q | g4q. a4e g4q e4 | f#4h a4q d5 | b4h. rq | e5q. d5e c5q g4 | f#4q a4 d5 a4 | d#5q b4 a4 f#4 | e4h. rq";
/**
 * Follows the crowd row closely: bar seven, c#5 e5 f#5 a#5, is exactly F#7, so a changed chord
 * there needs changed notes.
 */
const banners =
	"g5h e5q c5 | f#5q. e5e d5q a4 | g5h b5q g5 | d5h. rq | c5q. d5e e5q a5 | g5h e5q b4 | c#5q e5 f#5 a#5 | b5h. rq";

const drive = pick("1 1 3 1 4 1 3 1");
const drums = beat("X . . x . . X . | X . . x . x X x");
/**
 * Grouped 3 + 3 + 2, with its x on steps 1, 4 and 7, where the drum strikes too.
 */
const rim = beat("x o o x o o x o");

/**
 * Seven scenes make 48 bars or 192 quarters, about 83 seconds at 138. The last ends on B7 at 0.5,
 * ready for the Em at 0.5 that opens the loop.
 */
export const arena = piece({
	name: "arena",
	title: "Sand and Banners",
	key: "E minor",
	metre: "4/4",
	tempo: 138,
	room: 0.22,
	hop: 0.05,
	voices: {
		horn: { sound: "horn", pan: -0.15 },
		fiddle: { sound: "fiddle", pan: 0.2 },
		oboe: { sound: "oboe", pan: 0.1 },
		strings: { sound: "strings", level: -10, pan: 0.1 },
		plucked: { sound: "pizzicato", level: -8, pan: 0.3 },
		guitar: { sound: "guitar", level: -9, pan: -0.35 },
		basses: { sound: "contrabass", level: -8, pan: 0 },
		drum: { sound: "frameDrum", level: -11, pan: -0.1 },
		rim: { sound: "woodblock", level: -21, pan: 0.3 },
	},
	scenes: [
		{
			name: "gates",
			chords: "Em | C/E | Em | B7",
			loud: [0.5, 0.65],
			parts: { plucked: drive, basses: bass("r - r -"), drum: drums },
		},
		{
			name: "challenge",
			chords: march,
			loud: 0.65,
			parts: { horn: tune(challenge), plucked: drive, guitar: drive, basses: bass("r r f r"), drum: drums },
		},
		{
			name: "answer",
			chords: marchHome,
			loud: 0.7,
			parts: {
				horn: tune(answer),
				strings: pad(),
				plucked: drive,
				basses: bass("r r f r"),
				drum: drums,
				rim,
			},
		},
		{
			name: "banners",
			chords: crowd,
			loud: [0.6, 0.75],
			parts: { fiddle: tune(banners), strings: pad(), guitar: drive, basses: bass("r - f -"), drum: drums },
		},
		{
			name: "banners, all",
			chords: crowd,
			loud: [0.7, 0.85],
			parts: {
				fiddle: tune(banners),
				oboe: second(banners),
				strings: pad(),
				plucked: drive,
				guitar: drive,
				basses: bass("r r f r"),
				drum: drums,
				rim,
			},
		},
		{
			name: "the ring is closed",
			chords: marchHome,
			loud: 0.85,
			parts: {
				horn: tune(answer),
				fiddle: counter(`${"rw | ".repeat(6)}rw | rq b5e a5 g5q e5`),
				strings: pad(),
				plucked: drive,
				guitar: drive,
				basses: bass("r r f r"),
				drum: beat("X . x x . x X x"),
				rim,
			},
		},
		{
			name: "breath",
			chords: "C | D | Am | B7",
			loud: [0.6, 0.5],
			parts: {
				oboe: tune("g5h e5q c5 | f#5q. g5e a5q d5 | e5q c5 a4 c5 | b4h. rq"),
				plucked: drive,
				basses: bass("r - r -"),
				drum: beat("x . . x . . x ."),
			},
		},
	],
});
