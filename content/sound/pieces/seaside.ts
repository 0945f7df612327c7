/*
 * Defines a C major piece in 6/8, where a bar is six eighths felt as two groups of three. The main
 * melody returns in plain and decorated forms, and a section starting from A minor supplies the
 * contrast. Patterns and bass figures are written with six slots to match the metre. Scenes pass
 * the same few strings from one instrument to another, so most constants serve more than one voice
 * or scene.
 */
import { bass, beat, pad, pick, piece, second, tune } from "../score/piece";

const tide = "Cmaj7 | Fmaj7 | C/E | G | Am7 | F | Dm7 | G";
/**
 * Dm7 and G7 take three eighths each in bar 7, so the row can close on C.
 */
const tideHome = "C | F | C/E | G | Am7 | F | Dm7 G7 | C";
const horizon = "Am | Em | F | C | Dm7 | Am/C | Fm6 | G7";

/**
 * Counted in eighths, bar 1 is 2 + 1 + 3 = 6. Bar 8 ties within the bar, 3 + 2, and leaves one
 * eighth of rest.
 */
const rocking =
	"e5q g5e g5q. | a5q g5e f5q c5e | e5q g5e c6q. | b5q a5e g5q. | c6q b5e a5q e5e | a5q g5e f5q. | f5q e5e f5q a5e | g5q.~ g5q re";
/**
 * Shares six bars with rocking. Bar 7 then sets f5 and e5 on Dm7 and d5 and b4 on G7, which lead
 * to c5.
 */
const moored =
	"e5q g5e g5q. | a5q g5e f5q c5e | e5q g5e c6q. | b5q a5e g5q. | c6q b5e a5q e5e | a5q g5e f5q. | f5q e5e d5q b4e | c5q.~ c5q re";
/**
 * The ab5 in bar 7 belongs to Fm6. Bar 6 has a plain a5 for Am/C, so the flat must stay written
 * out.
 */
const gulls =
	"c5q e5e a5q b5e | b5q g5e e5q. | c5q f5e a5q g5e | g5q.~ g5q re | f5q. a5q c6e | c6q b5e a5q. | ab5q g5e f5q d5e | g5q.~ g5q re";
const gullsOn =
	"e5q a5e c6q. | g5q b5e e5q. | f5q a5e c6q a5e | g5q.~ g5q re | f5q a5e d6q c6e | c6q. a5q e5e | f5q ab5e c6q ab5e | b5q.~ b5q re";
/**
 * In the first seven bars, the opening quarter and eighth of moored become three eighths and the
 * second half stays the same. That keeps it in step with the accordion's second, which is taken
 * from moored in the same scene.
 */
const spray =
	"e5e f5 g5 g5q. | a5e b5 a5 f5q c5e | e5e g5 b5 c6q. | b5e c6 b5 g5q. | c6e d6 c6 a5q e5e | a5e b5 a5 f5q. | f5e g5 f5 d5q b4e | c5q.~ c5q re";

/**
 * Two bars of six slots, so the four-bar and eight-bar scenes hold it a whole number of times.
 */
const boats = pick("1 2 3 4 3 2 | 1 3 4 5 4 3");
/**
 * Strokes fall on slots 1, 4 and 5, so both groups of three begin with one.
 */
const surf = beat("o . . x o .");
const glitter = pick("1 3 2 4 2 3");

/**
 * The last scene ends like rocking: its final two bars are the same notes, now over Dm7 and
 * G7sus4. That suspended chord leads back to the opening Cmaj7. The string moored feeds whistle,
 * clarinet and accordion across three scenes, so check all of them after changing it.
 */
export const seaside = piece({
	name: "seaside",
	title: "Nets in the Sun",
	key: "C major",
	metre: "6/8",
	tempo: 90,
	room: 0.26,
	hop: 0,
	voices: {
		accordion: { sound: "accordion", pan: 0.1 },
		whistle: { sound: "panFlute", pan: -0.15 },
		clarinet: { sound: "clarinet", pan: 0.2 },
		strings: { sound: "softStrings", level: -11, pan: 0 },
		guitar: { sound: "guitar", level: -8, pan: -0.3 },
		vibes: { sound: "vibraphone", level: -12, pan: 0.35 },
		basses: { sound: "uprightBass", level: -8, pan: 0 },
		surf: { sound: "shaker", level: -21, pan: 0.25 },
	},
	scenes: [
		{
			name: "harbour",
			chords: "Cmaj7 | Fmaj7 | Cmaj7 | G7sus4",
			loud: [0.4, 0.5],
			parts: { guitar: boats, vibes: pick("4 - - 3 - -"), basses: bass("r - - - - -"), surf: surf },
		},
		{
			name: "rocking",
			chords: tide,
			loud: 0.55,
			parts: { whistle: tune(rocking), guitar: boats, basses: bass("r - - f - -"), surf: surf },
		},
		{
			name: "moored",
			chords: tideHome,
			loud: 0.6,
			parts: {
				whistle: tune(moored),
				clarinet: second(moored),
				guitar: boats,
				strings: pad(),
				basses: bass("r - - f - -"),
				surf: surf,
			},
		},
		{
			name: "horizon",
			chords: horizon,
			loud: [0.5, 0.65],
			parts: {
				accordion: tune(gulls),
				strings: pad(),
				guitar: glitter,
				vibes: pick("3 - - 4 - -"),
				basses: bass("r - - - - -"),
			},
		},
		{
			name: "horizon, gulls",
			chords: horizon,
			loud: [0.6, 0.7],
			parts: {
				whistle: tune(gullsOn),
				accordion: second(gullsOn),
				strings: pad(),
				guitar: glitter,
				basses: bass("r - - f - -"),
				surf: surf,
			},
		},
		{
			name: "spray",
			chords: tideHome,
			loud: 0.7,
			parts: {
				whistle: tune(spray),
				accordion: second(moored),
				guitar: boats,
				vibes: pick("4 - - 3 - -"),
				basses: bass("r - - f - a"),
				surf: surf,
			},
		},
		{
			name: "moored again",
			chords: tideHome,
			loud: [0.65, 0.5],
			parts: { clarinet: tune(moored), strings: pad(), guitar: boats, basses: bass("r - - f - -"), surf: surf },
		},
		{
			name: "ebb",
			chords: "Fmaj7 | C/E | Dm7 | G7sus4",
			loud: [0.5, 0.35],
			parts: {
				whistle: tune("a5q g5e e5q. | g5q e5e c5q. | f5q e5e f5q a5e | g5q.~ g5q re"),
				guitar: boats,
				vibes: pick("4 - - - - -"),
				basses: bass("r - - - - -"),
			},
		},
	],
});
