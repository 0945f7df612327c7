/*
 * Describes a piece of 48 bars in D major as plain data. The horn states a song in two halves;
 * after a contrasting scene it returns with violins and flute on an ornamented version, largely an
 * octave higher, while the horn becomes the second voice. Melodies, timpani strokes and chord
 * lines belong together bar by bar, so a changed chord affects every line written over it. The end
 * on A7 at loudness 0.3 leads back to the opening D at 0.35.
 */
import { bass, beat, counter, pad, pick, piece, second, tune } from "../score/piece";

const homeward = "D | A/C# | Bm | G | D/F# | G | Em7 | A";
/**
 * Em7 and A7 share the sixth bar, so that D is reached a bar early and can carry the long last
 * note.
 */
const arrived = "D | A/C# | Bm | G | D/F# | Em7 A7 | D | D";

/**
 * Also the source of the horn's second voice under questionSung, so both versions must keep the
 * same harmony in each bar.
 */
const question =
	"d4h. a4q | a4q. g4e e4h | f#4h. b4q | b4q. a4e g4h | a4q d5h c#5q | b4q. c#5e d5q b4q | g4q. a4e b4q g4q | a4h. rq";
const answer = "d4h. a4q | a4q. g4e e4h | f#4h. b4q | b4q. c#5e d5h | a4h d5q e5q | e5q. d5e c#5q a4q | d5w~ | d5h. rq";
/**
 * The seventh bar lies over a C chord, outside D major; e5 and g5 are both tones of it and so need
 * no resolution.
 */
const far =
	"f#5q. e5e d5q b4q | c#5h a4h | b4q. c#5e d5q g5q | f#5h. rq | g5q. f#5e e5q b4q | d5h f#5q e5q | e5h g5h | e5h. rq";
// The same song once more, now walking where it used to stand.
const questionSung =
	"d5q. e5e f#5q a5q | a5q. g5e e5h | f#5q. g5e a5q b5q | b5q. a5e g5h | a5q d6h c#6q | b5q. c#6e d6q b5q | g5q. a5e b5q g5q | a5h. rq";
const answerSung =
	"d5q. e5e f#5q a5q | a5q. g5e e5h | f#5q. g5e a5q b5q | b5q. c#6e d6h | a5q. b5e d6q f#6q | e6q. d6e c#6q a5q | d6w~ | d6h. rq";

/**
 * Follows homeward: d3 under the D and G chords, a2 under the A chords, silence under Bm and Em7.
 */
const strokes = "d3h. rq | a2h. rq | rw | d3h. rq | d3h. rq | d3h. rq | rw | a2h a2q a2";
/**
 * Follows arrived instead. In the sixth bar the stroke waits half a bar, because A7 only begins
 * there.
 */
const strokesHome = "d3h. rq | a2h. rq | rw | d3h. rq | d3h. rq | rh a2h | d3h. a2q | d3h. rq";

/**
 * The two bars alternate, counted afresh from the start of each scene.
 */
const waves = pick("1 2 3 4 5 4 3 2 | 1 3 4 5 6 5 4 3");

/**
 * The cymbal pattern has eight bars of one step each, as long as its scene; a shorter pattern
 * would repeat the crash.
 */
export const title = piece({
	name: "title",
	title: "A Lamp over the Water",
	key: "D major",
	metre: "4/4",
	tempo: 84,
	room: 0.32,
	hop: 0,
	voices: {
		horn: { sound: "horn", pan: 0.15 },
		violins: { sound: "strings", pan: -0.25 },
		flute: { sound: "flute", pan: -0.1 },
		oboe: { sound: "oboe", pan: 0.25 },
		pads: { sound: "softStrings", level: -11, pan: 0.05 },
		harp: { sound: "harp", level: -13, pan: -0.35 },
		basses: { sound: "contrabass", level: -8, pan: 0.2 },
		timpani: { sound: "timpani", level: -14, pan: 0.1 },
		cymbal: { sound: "cymbal", level: -20, pan: -0.1 },
	},
	scenes: [
		{
			name: "dawn",
			chords: "D | G/D | D | A7sus4 A7",
			loud: [0.35, 0.5],
			parts: { harp: waves, pads: pad(), basses: bass("r - - -"), flute: tune("rw | rh b5q. a5e | a5w | g5h e5q rq") },
		},
		{
			name: "song",
			chords: homeward,
			loud: 0.5,
			parts: { horn: tune(question), harp: waves, pads: pad(), basses: bass("r - - -") },
		},
		{
			name: "answer",
			chords: arrived,
			loud: [0.5, 0.6],
			parts: {
				horn: tune(answer),
				oboe: counter("rw | rw | rh d5h | d5h b4h | d5w | b4h g4h | a4q b4e d5e f#5q a5q | f#5h. rq"),
				harp: waves,
				pads: pad(),
				basses: bass("r - f -"),
			},
		},
		{
			name: "far shore",
			chords: "Bm | F#m | G | D | Em | Bm/D | C | A",
			loud: [0.45, 0.7],
			parts: { flute: tune(far), harp: pick("1 3 5 3 4 3 2 3"), pads: pad(), basses: bass("r - - -") },
		},
		{
			name: "song, all",
			chords: homeward,
			loud: [0.75, 0.85],
			parts: {
				violins: tune(questionSung),
				horn: second(question),
				flute: tune(questionSung),
				harp: waves,
				pads: pad(),
				basses: bass("r - f a"),
				timpani: counter(strokes),
				cymbal: beat("x | . | . | . | . | . | . | ."),
			},
		},
		{
			name: "answer, all",
			chords: arrived,
			loud: [0.85, 0.7],
			parts: {
				violins: tune(answerSung),
				horn: second(answer),
				flute: tune(answerSung),
				harp: waves,
				pads: pad(),
				basses: bass("r - f a"),
				timpani: counter(strokesHome),
			},
		},
		{
			name: "evening",
			chords: "G | D/F# | Em7 | A7sus4 A7",
			loud: [0.55, 0.3],
			parts: {
				horn: tune("b4h. d5q | a4h. f#4q | g4q. a4e b4q g4q | a4h. rq"),
				harp: waves,
				pads: pad(),
				basses: bass("r - - -"),
			},
		},
	],
});
