/*
 * Builds a 6/8 dance from five chord rows, each with tunes of its own, and comes back to the first
 * row near the end with a livelier form of its tune. A bar holds six eighths, or three quarters,
 * and every tune must fill eight such bars. Several scenes set a tune against a second voice taken
 * from a different tune over the same row, so those tunes depend on each other.
 */
import { bass, beat, counter, pad, pick, piece, second, tune } from "../score/piece";

const square = "F | Bb | C7 | F | F | Bb | C7 | F";
/**
 * Ends on G7 and C, which prepares the C that opens the fountain row.
 */
const lanes = "Dm | Gm | C | F | Bb | F/A | G7 | C";
const fountain = "C | F/C | G7/B | C | Am | D7/F# | Gm7 | C7";
/**
 * The first six chords are those of fountain a fifth lower; the last two, Gm7 and C7, are the same
 * in both.
 */
const steps = "F | Bb/F | C7/E | F | Dm | G7/B | Gm7 | C7";
/**
 * The closing scene uses bars one, two, seven and eight of this row, so its C7 leads back to the F
 * of the opening.
 */
const garden = "Bb | F/A | Gm | Dm | Bb | F/A | Gm7 | C7";

/**
 * Also the source of the fiddle's second voice in "dance for two" and "dance, everyone", where the
 * flute plays another tune: a change here is heard there too.
 */
const dance =
	"a5q. c6q a5e | bb5e a5 g5 f5q d5e | e5q g5e c6q bb5e | a5q. f5q. | a5q. c6q a5e | bb5e a5 g5 f5q d5e | e5e f5 g5 bb5q g5e | f5q.~ f5q re";
/**
 * Has to agree with dance as well as with the chords, since the fiddle's line under it is derived
 * from dance.
 */
const danceOn =
	"f5e a5 c6 f6q. | d6q bb5e f5q bb5e | c6q bb5e g5q e5e | f5e g5 a5 c6q. | f6e e6 d6 c6q a5e | d6q c6e bb5q g5e | c6e bb5 g5 e5q g5e | f5q.~ f5q re";
/**
 * Fills the long notes of dance with eighths: its opening a5q. becomes a5e bb5 a5, which is the
 * same 1.5 quarters. The outline stays, so the second voice made from dance still fits.
 */
const danceTurned =
	"a5e bb5 a5 c6q a5e | bb5e a5 g5 f5 e5 d5 | e5e f5 g5 c6q bb5e | a5e g5 a5 f5q. | a5e bb5 a5 c6 d6 c6 | bb5e a5 g5 f5 e5 d5 | e5e f5 g5 bb5 g5 e5 | f5q.~ f5q re";
/**
 * B flat is written out as bb5 although the key has it; the plain b5 in bar seven is the B natural
 * of G7.
 */
const stroll =
	"f5q.' a5q f5e | g5q bb5e a5q g5e | e5q. g5q e5e | a5q g5e f5q. | d5q f5e bb5q a5e | c6q a5e f5q a5e | g5q a5e b5q g5e | c6q. c5q re";
const strollOn =
	"a5q. d6q a5e | bb5q a5e g5q bb5e | e5q. c6q g5e | a5q.~ a5q re | bb5q d6e f6q d6e | c6q a5e f5q a5e | b5q d6e g5q b5e | c6q.~ c6q re";
/**
 * Bars one, three and five leap up through their chords to c6, d6 and e6, a step higher each time,
 * and the bars between them fall back.
 */
const jets =
	"c5e e5 g5 c6q. | a5q g5e f5q. | d5e g5 b5 d6q. | c6q g5e e5q. | e5e a5 c6 e6q. | d6q c6e a5q f#5e | g5q bb5e d6q bb5e | c6q. g5q re";
/**
 * Six bars of jets a fifth lower, as the chords are: c5 e5 g5 c6 becomes f4 a4 c5 f5. From bar
 * seven it goes its own way, because the chords no longer shift.
 */
const basin =
	"f4e a4 c5 f5q. | d5q c5e bb4q. | g4e c5 e5 g5q. | f5q c5e a4q. | a4e d5 f5 a5q. | g5q f5e d5q b4e | d5q f5e bb5q g5e | g5q. e5q re";
const shade =
	"d5q. f5q. | c5q. f5q. | bb4q c5e d5q g5e | f5q. d5q re | d5q. f5q bb5e | a5q g5e f5q c5e | d5q f5e bb5q a5e | g5q. e5q re";
/**
 * Turns some of shade around: the first bar goes f5 d5 instead of d5 f5, and the last e5 g5
 * instead of g5 e5.
 */
const shadeOn =
	"f5q. d5q. | c5q a4e f5q. | g5q f5e d5q bb4e | a4q. d5q re | bb4q d5e f5q. | c5q f5e a5q g5e | f5q d5e bb4q d5e | e5q. g5q re";

/**
 * Two bars of six steps in groups of three; 23 and 34 each fill one step. The lute plays either
 * this or ripple, never both in a scene.
 */
const strum = pick("1 . 23 1 . 23 | 1 . 34 2 . 34");
const ripple = pick("1 2 3 4 3 2 | 1 3 4 5 4 3");
/**
 * Four bars with a busier last one, so it goes round twice in the eight-bar scenes that use it and
 * marks the end of each half.
 */
const feet = beat("x . . o . x | x . . o . x | x . . o . x | x . o o x x");
const hops = pick("1 - - 3 - 2");
const jingle = beat("x . o x . o");
/**
 * Has o on the first step where jingle has x, and leaves the third step empty; the x on step four
 * is common to both.
 */
const softJingle = beat("o . . x . o");

/**
 * The tempo counts quarters, not the dotted beats of 6/8: 153 quarters a minute are 102 such
 * beats. Twelve scenes make 88 bars or 264 quarters, about 104 seconds. A voice is performed only
 * if it is listed under voices, so the names in parts must match those keys.
 */
export const capital = piece({
	name: "capital",
	title: "Market Bells",
	key: "F major",
	metre: "6/8",
	tempo: 153,
	room: 0.2,
	hop: 0.3,
	voices: {
		flute: { sound: "flute", pan: -0.1 },
		fiddle: { sound: "fiddle", pan: 0.2 },
		oboe: { sound: "oboe", pan: 0.1 },
		strings: { sound: "strings", level: -10, pan: 0.1 },
		lute: { sound: "guitar", level: -7, pan: -0.35 },
		plucked: { sound: "pizzicato", level: -8, pan: 0.35 },
		basses: { sound: "uprightBass", level: -8, pan: 0 },
		bell: { sound: "glockenspiel", level: -12, pan: 0.3 },
		tambourine: { sound: "tambourine", level: -17, pan: -0.3 },
		drum: { sound: "handDrum", level: -14, pan: 0.15 },
	},
	scenes: [
		{
			name: "gate",
			chords: "F | Bb/F | F | C7",
			loud: [0.4, 0.55],
			parts: { plucked: pick("1 3 2 1 4 3"), basses: bass("r - - - - -"), tambourine: beat(". . . x . o") },
		},
		{
			name: "dance",
			chords: square,
			loud: 0.6,
			parts: { flute: tune(dance), lute: strum, plucked: hops, basses: bass("r - . f - ."), tambourine: softJingle },
		},
		{
			name: "dance for two",
			chords: square,
			loud: 0.65,
			parts: {
				flute: tune(danceOn),
				fiddle: second(dance),
				lute: strum,
				basses: bass("r - . f - ."),
				tambourine: jingle,
				drum: feet,
			},
		},
		{
			name: "lanes",
			chords: lanes,
			loud: 0.6,
			parts: {
				fiddle: tune(stroll),
				strings: pad(),
				plucked: pick("1 . 2 3 . 2"),
				basses: bass("r - - f - -"),
				drum: feet,
			},
		},
		{
			name: "lanes, answered",
			chords: lanes,
			loud: [0.6, 0.75],
			parts: {
				flute: tune(strollOn),
				oboe: second(strollOn),
				strings: pad(),
				lute: strum,
				basses: bass("r - - f - a"),
				tambourine: softJingle,
				drum: feet,
			},
		},
		{
			name: "fountain",
			chords: fountain,
			loud: [0.55, 0.65],
			parts: {
				flute: tune(jets),
				plucked: pick("1 2 3 4 3 2"),
				bell: pick("3 - - 4 - -"),
				basses: bass("r - - - - -"),
				tambourine: softJingle,
			},
		},
		{
			name: "on its steps",
			chords: steps,
			loud: [0.65, 0.55],
			parts: {
				fiddle: tune(basin),
				flute: counter("rq. c6q. | bb5q. d6q. | c6q. e6q. | c6q. rq. | rq. d6q. | d6q. b5q. | bb5q. d6q. | c6q. rq."),
				strings: pad(),
				lute: strum,
				basses: bass("r - - f - -"),
				drum: feet,
			},
		},
		{
			name: "garden",
			chords: garden,
			loud: 0.45,
			parts: { oboe: tune(shade), strings: pad(), lute: ripple, basses: bass("r - - - - -") },
		},
		{
			name: "garden, late",
			chords: garden,
			loud: [0.45, 0.65],
			parts: {
				fiddle: tune(shadeOn),
				flute: counter(
					"rq. bb5q. | a5q. c6q. | bb5q. d6q. | a5q. rq. | f5q. bb5q. | c6q. a5q. | bb5q. d6q. | c6q. bb5q re",
				),
				strings: pad(),
				lute: ripple,
				bell: pick("4 - - - - -"),
				basses: bass("r - - f - -"),
				drum: beat("o . . o . ."),
			},
		},
		{
			name: "dance, turned",
			chords: square,
			loud: 0.7,
			parts: {
				flute: tune(danceTurned),
				strings: pad(),
				lute: strum,
				plucked: hops,
				basses: bass("r - . f - ."),
				tambourine: softJingle,
			},
		},
		{
			name: "dance, everyone",
			chords: square,
			loud: 0.85,
			parts: {
				flute: tune(danceTurned),
				fiddle: second(dance),
				bell: pick("4 - - 5 - -"),
				strings: pad(),
				lute: strum,
				plucked: hops,
				basses: bass("r - . f - a"),
				tambourine: beat("X . o x . o"),
				drum: beat("X . o x . x | X . o x . x | X . o x . x | X o x x o x"),
			},
		},
		{
			name: "bells",
			chords: "Bb | F/A | Gm7 | C7",
			loud: [0.6, 0.4],
			parts: {
				flute: tune("d6q. bb5q. | c6q. a5q. | bb5q a5e g5q f5e | e5q. c5q re"),
				bell: pick("4 - - 5 - -"),
				lute: ripple,
				basses: bass("r - - - - -"),
				tambourine: beat(". . . o . ."),
			},
		},
	],
});
