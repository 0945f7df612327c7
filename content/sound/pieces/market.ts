/*
 * Composes a D minor piece from three eight-bar chord rows, each with its own melodies, over a
 * shared stock of plucked, hammered and struck patterns. Scenes grow by adding voices to material
 * already heard, then thin out again at the end. Since tunes and patterns are reused, one constant
 * may feed several scenes. Names deserve care here, because a constant and a voice can share a
 * name without belonging together.
 */
import { bass, beat, counter, pad, pick, piece, second, tune } from "../score/piece";

/**
 * Gm and A share bar 7, so a tune over this row has to change harmony at the half bar.
 */
const stalls = "Dm | Dm | Gm | A | Dm | Bb | Gm A | Dm";
const harbour = "F | C | Dm | Am | Bb | F/A | Gm7 | A7";
const alley = "Dm | C | Bb | A | Dm | C | Bb A | Dm";

/**
 * Bar 7 does so: g4, bb4 and d5 take two quarters over Gm, then c#5, d5 and e5 take two over A.
 */
const haggling =
	"d5q. e5e f5q e5 | d5e e5 f5 e5 d5q a4 | g4q. a4e bb4q d5 | c#5q d5e c#5 a4h | f5q. g5e a5q f5 | d5e f5 g5 f5 d5q bb4 | g4e bb4 d5q c#5e d5 e5q | d5h. rq";
/**
 * Lies mostly higher than haggling but ends with the same two bars. It is used in two scenes, so a
 * change affects both.
 */
const hagglingHigh =
	"f5e a5 d6 a5 f5q e5 | d5e e5 f5 e5 d5q f5 | bb5q. a5e g5q bb5 | a5q g5e f5 e5h | f5e g5 a5 g5 f5q d5 | d5e f5 bb5 f5 d5q bb4 | g4e bb4 d5q c#5e d5 e5q | d5h. rq";
/**
 * Bar 4 ends on c5 over Am and bar 8 on c#5 over A7, so the matching rhythms should not be given
 * matching notes.
 */
const ships =
	"a5h g5q f5 | g5q. f5e e5q c5 | f5q. e5e d5q f5 | e5h c5q r | d5q f5 bb5 a5 | a5q. g5e f5q c5 | bb4q d5 f5 g5 | e5h c#5q r";
const shipsIn =
	"c6h a5q f5 | e5q. f5e g5q e5 | d5q. f5e a5q f5 | e5h c5q r | bb5q f5 d5 f5 | c5q. f5e a5q c6 | bb5q. a5e g5q d5 | c#5h e5q r";
/**
 * Written for alley: c5 in bar 2 belongs to C, and the c#5 closing bar 7 belongs to A.
 */
const shade =
	"a4q d5e e5 f5q d5 | e5q. d5e c5q g4 | d5q bb4e d5 f5q d5 | a4h c#5q r | f5e a5 d5 f5 a5q f5 | g5q. f5e e5q c5 | d5q f5 e5 c#5 | d5h. rq";

/**
 * This is the mandolin's pattern, not the part of the voice called strings, which gets pad().
 * Shortening that entry to a bare strings in a scene would hand it this pattern instead.
 */
const strings = pick("1 . 23 1 . 23 1 23");
const hammers = pick("1 3 2 4 3 2 4 3 | 1 2 4 3 2 4 3 2");
/**
 * The two bars differ only in the last slot, where the second adds a stroke that leads into the
 * repeat.
 */
const hands = beat("x . o x . o x . | x . o x . o x o");
/**
 * Passed by shorthand, so the constant and the voice key must be renamed together.
 */
const rattle = beat("o o x o o o x o");

/**
 * In "everyone" the flute rests for 6 + 1 = 7 bars and answers in the eighth, where the fiddle
 * holds d5. The last scene uses the second half of harbour and nearly the same bars of ships. It
 * stops on A7, which leads back to the opening Dm.
 */
export const market = piece({
	name: "market",
	title: "Saffron and Salt",
	key: "D minor",
	metre: "4/4",
	tempo: 126,
	room: 0.18,
	hop: 0.2,
	voices: {
		oboe: { sound: "oboe", pan: 0.1 },
		fiddle: { sound: "fiddle", pan: 0.25 },
		flute: { sound: "flute", pan: -0.15 },
		strings: { sound: "softStrings", level: -11, pan: 0 },
		mandolin: { sound: "mandolin", level: -9, pan: -0.35 },
		dulcimer: { sound: "dulcimer", level: -10, pan: 0.35 },
		basses: { sound: "uprightBass", level: -8, pan: 0 },
		drum: { sound: "handDrum", level: -13, pan: -0.15 },
		rattle: { sound: "tambourine", level: -19, pan: 0.3 },
	},
	scenes: [
		{
			name: "awnings go up",
			chords: "Dm | C/D | Dm | A",
			loud: [0.4, 0.55],
			parts: { dulcimer: hammers, basses: bass("r - - -"), drum: hands },
		},
		{
			name: "haggling",
			chords: stalls,
			loud: 0.6,
			parts: { oboe: tune(haggling), mandolin: strings, basses: bass("r - f -"), drum: hands },
		},
		{
			name: "haggling for two",
			chords: stalls,
			loud: 0.65,
			parts: {
				fiddle: tune(hagglingHigh),
				dulcimer: hammers,
				mandolin: strings,
				basses: bass("r - f -"),
				drum: hands,
				rattle,
			},
		},
		{
			name: "ships",
			chords: harbour,
			loud: [0.5, 0.65],
			parts: { flute: tune(ships), strings: pad(), dulcimer: hammers, basses: bass("r - - -"), rattle },
		},
		{
			name: "ships come in",
			chords: harbour,
			loud: [0.6, 0.75],
			parts: {
				fiddle: tune(shipsIn),
				oboe: second(shipsIn),
				strings: pad(),
				mandolin: strings,
				basses: bass("r - f a"),
				drum: hands,
			},
		},
		{
			name: "alley",
			chords: alley,
			loud: [0.45, 0.6],
			parts: { oboe: tune(shade), dulcimer: pick("1 - 3 - 2 - 4 -"), strings: pad(), basses: bass("r - - -") },
		},
		{
			name: "everyone",
			chords: stalls,
			loud: 0.8,
			parts: {
				fiddle: tune(hagglingHigh),
				flute: counter(`${"rw | ".repeat(6)}rw | rq a5e d6 f6q d6`),
				mandolin: strings,
				dulcimer: hammers,
				strings: pad(),
				basses: bass("r - f a"),
				drum: beat("X . o x . o x o"),
				rattle,
			},
		},
		{
			name: "lamps over the stalls",
			chords: "Bb | F/A | Gm7 | A7",
			loud: [0.6, 0.4],
			parts: {
				oboe: tune("d5q f5 bb5 a5 | a5q. g5e f5q c5 | d5q bb4 d5 f5 | e5h c#5q r"),
				dulcimer: hammers,
				basses: bass("r - - -"),
			},
		},
	],
});
