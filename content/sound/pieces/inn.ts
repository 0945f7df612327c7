/*
 * Writes a waltz-time piece in A major around one sixteen-bar tune that comes back plain,
 * ornamented and finally under a high counter line. A second sixteen-bar tune gives contrast
 * between the returns. With three quarters to the bar, rests, patterns and bass figures are all
 * sized differently from those of a 4/4 piece, so material in four cannot be dropped in unchanged.
 */
import { bass, beat, counter, pad, pick, piece, second, tune } from "../score/piece";

/**
 * Sixteen bars, the length that round, roundMerry and both counter lines over it must match.
 */
const hearth = "A | A | D | D | E7 | E7 | A | A | A | A7 | D | Bm | A/E | E7 | A | A";
const stories = "F#m | C#m | D | A | Bm | F#m | B7 | E | D | A/C# | Bm | A | D | Bm7 | E7sus4 | E7";

/**
 * Bar 10 has g5 for A7, while the E7 bars use g#4. The ending ties a4h. to a4h, 3 + 2 = 5
 * quarters, then rests for one.
 */
const round =
	"e5h c#5q | c#5q b4 c#5 | d5h f#5q | a5h f#5q | e5h d5q | b4h g#4q | a4q b4 c#5 | e5h. | e5h c#5q | a5h g5q | f#5h d5q | d5q b4 f#5 | e5h c#5q | b4q d5 g#4 | a4h.~ | a4h rq";
/**
 * The last two bars settle a suspension at one chord per bar: a5 over E7sus4, then g#5 over E7.
 */
const tale =
	"c#5q f#5 a5 | g#5h e5q | f#5q e5 d5 | c#5h. | b4q d5 f#5 | a5h f#5q | f#5q d#5 b4 | e5h. | f#5h a5q | e5h a5q | d5h f#5q | c#5h e5q | f#5q a5 f#5 | d5q f#5 a5 | a5h f#5q | g#5h rq";
/**
 * Bar 7 runs in six eighths, which still make three quarters. Bars 14 to 16 are those of round, so
 * both versions close together when the clarinet's second plays beneath.
 */
const roundMerry =
	"e5q. f#5e e5q | c#5q b4 c#5 | d5q. e5e f#5q | a5q b5 a5 | g#5q f#5 e5 | d5q b4 g#4 | a4e b4 c#5 d5 e5 f#5 | e5h. | e5q. f#5e e5q | a5q. b5e g5q | f#5q. g#5e f#5q | d5q b4 f#5 | e5q a5 c#5 | b4q d5 g#4 | a4h.~ | a4h rq";

/**
 * Three slots to the bar, one single note and two three-note groups. The second bar swaps the
 * roles of 1 and 2.
 */
const waltz = pick("1 234 234 | 2 134 134");
/**
 * The fourth bar breaks the figure, so in sixteen bars the break marks off every four.
 */
const sweep = beat("o x x | o x x | o x x | x . x");

/**
 * The accordion's counter line in "round" rests for fourteen bars of rh. and fills the last two,
 * while the clarinet holds its tied a4. With rw in place of rh. each rest would be a quarter too
 * long for the bar.
 */
export const inn = piece({
	name: "inn",
	title: "Room for One More",
	key: "A major",
	metre: "3/4",
	tempo: 144,
	room: 0.14,
	hop: 0.2,
	voices: {
		clarinet: { sound: "clarinet", pan: -0.1 },
		accordion: { sound: "accordion", pan: 0.2 },
		fiddle: { sound: "fiddle", pan: 0.1 },
		strings: { sound: "softStrings", level: -13, pan: 0 },
		guitar: { sound: "guitar", level: -6, pan: -0.3 },
		basses: { sound: "uprightBass", level: -8, pan: 0 },
		brush: { sound: "brush", level: -19, pan: 0.2 },
	},
	scenes: [
		{
			name: "fire",
			chords: "A | D/A | A | E7",
			loud: [0.4, 0.5],
			parts: { guitar: waltz, basses: bass("r - -"), brush: beat(". o o") },
		},
		{
			name: "round",
			chords: hearth,
			loud: 0.55,
			parts: {
				clarinet: tune(round),
				accordion: counter(`${"rh. | ".repeat(14)}e5q a5 c#6 | b5q a5 e5`),
				guitar: waltz,
				basses: bass("r - -"),
				brush: beat(". x o"),
			},
		},
		{
			name: "tale",
			chords: stories,
			loud: [0.5, 0.65],
			parts: { accordion: tune(tale), guitar: pick("1 2 3 4 3 2"), basses: bass("r - -"), strings: pad() },
		},
		{
			name: "round, merry",
			chords: hearth,
			loud: 0.7,
			parts: {
				fiddle: tune(roundMerry),
				clarinet: second(round),
				guitar: waltz,
				basses: bass("r - f"),
				brush: sweep,
			},
		},
		{
			name: "round, together",
			chords: hearth,
			loud: [0.75, 0.6],
			parts: {
				clarinet: tune(round),
				fiddle: counter(
					"c#6h. | c#6h. | d6h. | a5h. | g#5h b5q | d6h b5q | c#6h. | c#6h a5q | c#6h. | e6h c#6q | a5h. | b5h f#5q | c#6h a5q | g#5h b5q | c#6h.~ | c#6h rq",
				),
				accordion: second(round),
				guitar: waltz,
				basses: bass("r - a"),
				brush: sweep,
			},
		},
		{
			name: "embers",
			chords: "D | A/C# | Bm7 | E7",
			loud: [0.5, 0.4],
			parts: { clarinet: tune("f#5h a5q | e5h c#5q | d5q b4 f#4 | g#4h rq"), guitar: waltz, basses: bass("r - -") },
		},
	],
});
