/*
 * Sets out a C minor piece as plain data. Chord strings, melodies and repeating patterns are
 * written as constants, passed through the helpers from score/piece and gathered by piece() into
 * one exported object. Within it, each scene names its chords, a loudness and its parts, and every
 * part is keyed by the name of a voice. Melody and chords run side by side bar for bar, so strings
 * that sound together must keep the same number of bars.
 */
import { bass, counter, pad, pick, piece, tune } from "../score/piece";

const down = "Cm | Cm/Bb | Abmaj7 | G | Cm | Fm | Db | G7";
/**
 * Bar 7 holds two chords, so Db and G7 share one bar and bar 8 is free for the closing Cm.
 */
const downHome = "Cm | Cm/Bb | Ab | G | Cm | Fm | Db G7 | Cm";
const hollow = "Fm | Fm | Cm | Cm | Db | Db/F | Dm7b5 | G";

/**
 * A bare note keeps the length before it: bar 3 is 1.5 + 0.5 + 1 + 1 = 4 quarters.
 */
const lantern =
	"c4h. d4q | eb4h g4h | g4q. ab4e g4q eb4 | d4h. rq | c4h eb4q g4 | ab4h. f4q | f4q. eb4e db4h | d4h b3q r";
/**
 * Bar 7 is cut to fit downHome: f4 and db4 fall on Db, d4 and b3 on G7.
 */
const lanternHome =
	"c4h g3q c4 | eb4h g4h | ab4q. bb4e ab4q eb4 | d4h. rq | c4h eb4q g4 | ab4h. f4q | f4q db4 d4 b3 | c4h. rq";
/**
 * Bar 7 spells the Dm7b5 of hollow (F, D, C, Ab) before b4 lands on G.
 */
const drops =
	"c5q. bb4e c5q ab4 | f4h ab4h | g4q. ab4e g4q eb4 | c5h. rq | ab4q. bb4e ab4q f4 | db5h f5h | f5q d5 c5 ab4 | b4h. rq";

const drips = pick("1 - 3 - 4 - 3 -");
/**
 * Four scenes share this choir part, so new numbers here change them all.
 */
const breath = pad(3, 65);

/**
 * The last scene stops on G7, which pulls back to the Cm that opens the first. An edit to
 * lanternHome reaches both the cello and the oboe.
 */
export const cave = piece({
	name: "cave",
	title: "Where the Lantern Ends",
	key: "C minor",
	metre: "4/4",
	tempo: 76,
	room: 0.5,
	hop: 0,
	voices: {
		cello: { sound: "cello", pan: -0.1 },
		oboe: { sound: "oboe", pan: 0.15 },
		bassoon: { sound: "bassoon", pan: 0.2 },
		choir: { sound: "choir", level: -12, pan: 0 },
		strings: { sound: "softStrings", level: -10, pan: 0.1 },
		harp: { sound: "harp", level: -12, pan: -0.4 },
		celesta: { sound: "celesta", level: -10, pan: 0.45 },
		basses: { sound: "contrabass", level: -7, pan: 0.1 },
		timpani: { sound: "timpani", level: -13, pan: -0.1 },
	},
	scenes: [
		{
			name: "threshold",
			chords: "Cm | Db/C | Cm | G7",
			loud: [0.3, 0.45],
			parts: { basses: bass("r - - -"), celesta: pick(". . 5 - . . . 4"), choir: breath, timpani: bass("r . . .") },
		},
		{
			name: "lantern",
			chords: down,
			loud: 0.5,
			parts: { cello: tune(lantern), harp: drips, celesta: pick(". . . . . . 5 4"), basses: bass("r - - -") },
		},
		{
			name: "lantern, nearer",
			chords: downHome,
			loud: [0.5, 0.65],
			parts: {
				cello: tune(lanternHome),
				choir: breath,
				harp: drips,
				basses: bass("r - - f"),
				timpani: bass("r . . r"),
			},
		},
		{
			name: "hollow",
			chords: hollow,
			loud: [0.45, 0.6],
			parts: { oboe: tune(drops), choir: breath, celesta: pick("5 . 4 . 3 . 4 ."), basses: bass("r - - -") },
		},
		{
			name: "lantern, shaking",
			chords: downHome,
			loud: [0.65, 0.8],
			parts: {
				oboe: tune(lanternHome, 12),
				bassoon: counter(
					"c3h g3q f3 | eb3h bb3q g3 | ab3h eb3h | g3h b3q g3 | eb3h g3h | f3h ab3q c4 | ab3h g3h | c3h. rq",
				),
				strings: pad(),
				harp: pick("1 2 3 4 5 4 3 2"),
				basses: bass("r - f -"),
				timpani: bass("r . . r"),
			},
		},
		{
			name: "back into the dark",
			chords: "Ab | Fm | Db | G7",
			loud: [0.55, 0.3],
			parts: {
				cello: tune("eb4h c4h | ab3q. bb3e c4h | f4h db4h | d4h b3q r"),
				choir: breath,
				celesta: pick(". . 5 - . . 4 -"),
				basses: bass("r - - -"),
			},
		},
	],
});
