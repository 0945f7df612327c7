/*
 * Builds a 3/4 piece from eight-bar chord rows and the tunes that belong to them, framed by two
 * four-bar scenes. Rows and tunes come in pairs, so a scene that swaps one must swap the other.
 * The scenes then vary who plays: the same tune returns on other voices, or with a second voice
 * derived from it.
 */
import { bass, beat, counter, pad, pick, piece, second, tune } from "../score/piece";

const hours = "G | D/F# | Em | Bm | C | G/B | Am7 | D7";
/**
 * The first five chords are those of hours; from the sixth on it closes on G instead of staying
 * open on D7.
 */
const hoursHome = "G | D/F# | Em | Bm | C | D7 | G | G";
const stair = "Em | B7 | C | G/B | Am | Em/G | Am7 | D7";
const roofs = "C | D/C | Bm | Em | Am | D7 | G | G7";
/**
 * Cm6 and E7 take the place of D/C and Em, so town doesn't fit here: its g5 in bar four would rub
 * against the G# of E7. That bar of townLate has g#5.
 */
const roofsLate = "C | Cm6 | G/B | E7 | Am7 | D7 | G | D7";

/**
 * Sounds together with below, which has the same notes an octave lower; a note changed in one must
 * change in the other. The same holds for chimeHome and belowHome.
 */
const chime = "b5q d6 g6 | a6h f#6q | e6q g6 b6 | d6q f#6 b5 | g6q e6 c6 | d6h b5q | c6q e6 a6 | f#6h rq";
/**
 * Bar six turns to a5 c6 f#6 for the D7 of hoursHome, and the tied g6 then lasts 3 + 2 = 5 beats
 * over the two bars of G.
 */
const chimeHome = "b5q d6 g6 | a6h f#6q | e6q g6 b6 | d6q f#6 b5 | g6q e6 c6 | a5q c6 f#6 | g6h.~ | g6h rq";
const below = "b4q d5 g5 | a5h f#5q | e5q g5 b5 | d5q f#5 b4 | g5q e5 c5 | d5h b4q | c5q e5 a5 | f#5h rq";
const belowHome = "b4q d5 g5 | a5h f#5q | e5q g5 b5 | d5q f#5 b4 | g5q e5 c5 | a4q c5 f#5 | g5h.~ | g5h rq";
const climb = "e5h g5q | f#5h d#5q | e5q g5 c6 | d6h b5q | a5h c6q | b5h g5q | e5q g5 c6 | f#5h rq";
/**
 * Shares the stair row with climb and, like it, uses chord notes only, which leaves the derived
 * clarinet line plain harmony to follow.
 */
const climbOn = "g5h b5q | a5h f#5q | g5q e5 g5 | b5h d6q | c6h a5q | g5h e5q | c6q a5 g5 | a5h rq";
const town = "e5q. f#5e g5q | a5h f#5q | d5q. e5e f#5q | g5h e5q | c5q. d5e e5q | f#5q a5 c6 | b5h.~ | b5h rq";
const townLate = "e5q. f#5e g5q | a5h g5q | d5q. e5e g5q | g#5h b5q | c6q. b5e a5q | f#5q a5 c6 | b5h d6q | a5h rq";

/**
 * Six steps to the bar, where waltz has three; 23 without a space fills a single step. The two run
 * together in "town below" and "all the bells".
 */
const cogs = pick("1 3 2 3 4 3");
const waltz = pick("1 23 23");
const tick = beat("x o o");
const pendulum = beat("x . o . o .");

/**
 * Nine scenes make 64 bars or 192 quarters, about 91 seconds at 126. A room of 0.28 gives a decay
 * of 1.1 + 2.6 * 0.28 = 1.83 seconds and is also the share of the echo in the mix.
 */
export const bells = piece({
	name: "bells",
	title: "Eight Small Bells",
	key: "G major",
	metre: "3/4",
	tempo: 126,
	room: 0.28,
	hop: 0.1,
	voices: {
		recorder: { sound: "recorder", pan: 0 },
		celesta: { sound: "celesta", pan: 0.15 },
		flute: { sound: "flute", pan: -0.15 },
		clarinet: { sound: "clarinet", pan: 0.2 },
		strings: { sound: "softStrings", level: -11, pan: 0 },
		harp: { sound: "harp", level: -9, pan: -0.3 },
		plucked: { sound: "pizzicato", level: -10, pan: 0.3 },
		basses: { sound: "uprightBass", level: -9, pan: 0 },
		chimes: { sound: "glockenspiel", level: -16, pan: -0.35 },
		clock: { sound: "woodblock", level: -21, pan: 0.35 },
	},
	scenes: [
		{
			name: "wound up",
			chords: "G | D/G | C/G | D7",
			loud: [0.4, 0.5],
			parts: { plucked: cogs, basses: bass("r - -"), clock: tick },
		},
		{
			name: "the hours",
			chords: hours,
			loud: 0.55,
			parts: { recorder: tune(below), celesta: counter(chime), plucked: waltz, basses: bass("r - -"), clock: tick },
		},
		{
			name: "the hours, answered",
			chords: hoursHome,
			loud: 0.6,
			parts: {
				recorder: tune(belowHome),
				celesta: counter(chimeHome),
				harp: cogs,
				strings: pad(),
				basses: bass("r - -"),
				clock: tick,
			},
		},
		{
			name: "the stair",
			chords: stair,
			loud: [0.45, 0.65],
			parts: { flute: tune(climb), strings: pad(), harp: cogs, basses: bass("r - -") },
		},
		{
			name: "the stair, higher",
			chords: stair,
			loud: [0.55, 0.7],
			parts: {
				flute: tune(climbOn),
				clarinet: second(climbOn),
				strings: pad(),
				harp: cogs,
				chimes: pick("4 - -"),
				basses: bass("r - f"),
			},
		},
		{
			name: "town below",
			chords: roofs,
			loud: [0.5, 0.6],
			parts: { clarinet: tune(town), plucked: waltz, harp: cogs, basses: bass("r - f"), clock: pendulum },
		},
		{
			name: "its lamps are lit",
			chords: roofsLate,
			loud: [0.6, 0.7],
			parts: {
				flute: tune(townLate),
				clarinet: second(townLate),
				strings: pad(),
				harp: cogs,
				chimes: pick("4 - -"),
				basses: bass("r - f"),
			},
		},
		{
			name: "all the bells",
			chords: hoursHome,
			loud: [0.75, 0.65],
			parts: {
				recorder: tune(belowHome),
				flute: second(belowHome),
				celesta: counter(chimeHome),
				strings: pad(),
				harp: cogs,
				plucked: waltz,
				chimes: pick("4 - 5"),
				basses: bass("r - f"),
				clock: tick,
			},
		},
		{
			name: "running down",
			chords: "C | G/B | Am7 | D7",
			loud: [0.5, 0.35],
			parts: {
				recorder: tune("g5q e5 c5 | d5h b4q | c5q e5 g5 | f#5h rq"),
				celesta: counter("g6q e6 c6 | d6h b5q | c6q e6 g6 | f#6h rq"),
				harp: cogs,
				basses: bass("r - -"),
				clock: tick,
			},
		},
	],
});
