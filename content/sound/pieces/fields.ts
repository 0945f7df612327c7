/*
 * Puts together a G major piece in which two road melodies return later in busier, higher forms.
 * Chord rows, tunes and accompaniment patterns are prepared first, then the scenes combine them
 * with a loudness and a set of voices. The busier tunes keep the bar layout of the plain ones, and
 * that is what lets both versions share one chord row and even sound together. A tune that gained
 * or lost a bar would slip against its chords and the other parts.
 */
import { bass, beat, counter, pad, pick, piece, second, tune } from "../score/piece";

const road = "G | C G/B | Em | D | C | G/B | Am7 | D";
/**
 * Bar 6 carries G/D and D7 so that the last two bars can both rest on G.
 */
const roadHome = "G | C G/B | Em | D/F# | C | G/D D7 | G | G";
const hills = "Em | Em/D | C | G/B | Am7 | G/B | C | D";

/**
 * Bar 2 follows the split chord: e5q. c5e fills the C half and d5h the G/B half.
 */
const out =
	"g4e a4 b4q d5h | e5q. c5e d5h | b4e d5 e5q g5h | f#5q. e5e d5h | e5q g5 e5 d5 | d5q. b4e g4h | c5q b4 a4 c5 | d5h. rq";
/**
 * The tie joins g4w to g4h., one note of 4 + 3 = 7 quarters, and needs the two closing G bars of
 * roadHome.
 */
const home =
	"g4e a4 b4q d5h | e5q. c5e d5h | b4e d5 e5q g5h | a5q. g5e f#5q d5 | g5q. f#5e e5q c5 | b4q d5 c5 a4 | g4w~ | g4h. rq";
/**
 * Ends without a rest: d5, f#5 and a5 climb the D chord straight into the g5 that starts wideOn in
 * the next scene.
 */
const wide = "e5h. f#5q | g5h b4h | c5q. d5e e5q g5 | d5h. rq | c5h. a4q | b4q d5 g5h | g5q. f#5e e5q c5 | d5h f#5q a5";
const wideOn =
	"g5h. b5q | e6h b5h | c6q. b5e g5q e5 | g5h. rq | c6h. a5q | d6q. b5e g5h | e6q. d6e c6q g5 | f#5h a5q d5";
/**
 * Bar 2 is that of out an octave higher. In bar 3 the length has to be stated again, as e6q e6e
 * d6, because a bare note would stay a quarter.
 */
const outSkipping =
	"g5e a5 b5q d6 b5 | e6q. c6e d6h | b5e d6 e6q e6e d6 b5q | f#5e g5 a5q d6h | e6e d6 c6q g5 e5 | d5e g5 b5q g5h | c6q b5e a5 b5q c6 | d6h. rq";
/**
 * Climbs to g6 in bar 3, then rejoins home note for note in bar 5 and again for the tied ending.
 */
const homeSkipping =
	"g5e a5 b5q d6 b5 | e6q. c6e d6h | b5e d6 e6q g6h | f#6e e6 d6q a5 f#5 | g5q. f#5e e5q c5 | b4e c5 d5q c5 a4 | g4w~ | g4h. rq";

/**
 * Two bars long, so it fits a whole number of times into the four-bar and eight-bar scenes that
 * use it.
 */
const stride = pick("1 3 2 4 3 2 4 3 | 1 2 4 3 2 4 3 2");
const grass = beat("o o x o o o x o");
const skips = pick("1 23 4 23 1 23 4 23");
/**
 * Three equal bars and a fuller fourth. An eight-bar scene holds the pattern exactly twice, which
 * puts the fuller bar at bars 4 and 8.
 */
const feet = beat("x . . x x . o . | x . . x x . o . | x . . x x . o . | x . o x x o x o");
const breeze = pick("1 2 3 4 5 4 3 2");

/**
 * In "skipping" the clarinet's second is made from out while the flute plays outSkipping, so an
 * edit to out must still fit both. The two counter lines rest for six bars and enter at bar 7,
 * under the tied g4. The last scene ends on D7, which leads to the opening G.
 */
export const fields = piece({
	name: "fields",
	title: "The Long Green Road",
	key: "G major",
	metre: "4/4",
	tempo: 108,
	room: 0.2,
	hop: 0.12,
	voices: {
		clarinet: { sound: "clarinet", pan: -0.1 },
		flute: { sound: "flute", pan: 0.1 },
		fiddle: { sound: "fiddle", pan: 0.2 },
		strings: { sound: "softStrings", level: -10, pan: 0.05 },
		guitar: { sound: "guitar", level: -6, pan: -0.3 },
		mandolin: { sound: "mandolin", level: -12, pan: 0.4 },
		basses: { sound: "uprightBass", level: -8, pan: 0 },
		shaker: { sound: "shaker", level: -20, pan: 0.3 },
		drum: { sound: "frameDrum", level: -14, pan: -0.1 },
	},
	scenes: [
		{
			name: "setting out",
			chords: "G | C/G | G | D7sus4 D7",
			loud: [0.4, 0.55],
			parts: { guitar: stride, basses: bass("r - - -"), shaker: beat(". o x o . o x o") },
		},
		{
			name: "road",
			chords: road,
			loud: 0.6,
			parts: { clarinet: tune(out), guitar: stride, basses: bass("r - f -"), shaker: grass },
		},
		{
			name: "road on",
			chords: roadHome,
			loud: 0.65,
			parts: {
				clarinet: tune(home),
				flute: counter("rw | rw | rw | rw | rw | rw | rq b5e d6 b5q g5 | a5e b5 a5 g5 d5h"),
				strings: pad(),
				guitar: stride,
				basses: bass("r - f a"),
				shaker: grass,
				drum: beat("x . . . o . . ."),
			},
		},
		{
			name: "hills",
			chords: hills,
			loud: [0.5, 0.7],
			parts: {
				fiddle: tune(wide),
				strings: pad(),
				guitar: breeze,
				basses: bass("r - - -"),
				drum: beat("x . . . . . . ."),
			},
		},
		{
			name: "hills, wind",
			chords: hills,
			loud: [0.6, 0.8],
			parts: {
				flute: tune(wideOn),
				fiddle: second(wideOn),
				strings: pad(),
				guitar: breeze,
				basses: bass("r - f a"),
				shaker: grass,
				drum: beat("x . . o x . . ."),
			},
		},
		{
			name: "skipping",
			chords: road,
			loud: 0.75,
			parts: {
				flute: tune(outSkipping),
				clarinet: second(out),
				mandolin: skips,
				guitar: stride,
				basses: bass("r - f -"),
				shaker: grass,
				drum: feet,
			},
		},
		{
			name: "skipping home",
			chords: roadHome,
			loud: [0.8, 0.65],
			parts: {
				flute: tune(homeSkipping),
				clarinet: counter("rw | rw | rw | rw | rw | rw | rq d5e g5 b5q d5 | c5e d5 c5 b4 d5h"),
				strings: pad(),
				mandolin: skips,
				guitar: stride,
				basses: bass("r - f a"),
				shaker: grass,
				drum: feet,
			},
		},
		{
			name: "resting",
			chords: "C | G/B | Am7 | D7sus4 D7",
			loud: [0.55, 0.4],
			parts: {
				clarinet: tune("e5h. d5q | d5q. b4e g4h | c5q. b4e a4q c5 | d5h. rq"),
				guitar: stride,
				basses: bass("r - - -"),
				strings: pad(),
			},
		},
	],
});
