// The elements, and what is asked of heaven and of worse places.
import { fall, glide, path, steady, swell, times, wobble } from "./curves";
import type { Effect } from "./effect";
import { played } from "./played";
import { louder, noise, scatter, struck, throat, tone } from "./synth";

/**
 * Within a spell, layers draw from one `chance` in the order they stand, and a noise draws once
 * for every sample. Changing the length or place of one therefore changes which draws the later
 * ones get.
 */
export const spells: Effect[] = [
	{
		name: "fire",
		room: 0.15,
		decay: 0.6,
		drive: 0.1,
		// Both noises peak at 0.12 seconds, one as the flare and one as the rumble below it. The
		// crackles thin out in strength: the factor 2.6 - 1.6 * order goes from 2.6 for the
		// earliest to 1 for the latest. The last starts by 1.03 seconds, while the flame still
		// burns.
		layers: (chance) => [
			noise(chance, {
				seconds: 1.1,
				hertz: glide([0, 160], [0.13, 1500], [0.4, 480], [1.1, 200]),
				sharpness: 0.9,
				level: times(path([0, 0], [0.12, 1.3], [0.35, 0.4], [1.1, 0]), wobble(13, 0.3)),
			}),
			noise(chance, {
				seconds: 1.1,
				hertz: steady(110),
				pass: "low",
				sharpness: 1,
				level: times(path([0, 0], [0.12, 2.2], [0.4, 0.8], [1.1, 0]), wobble(9, 0.3)),
			}),
			...scatter(chance, 34, 0.95, (order, pan) =>
				noise(chance, {
					at: 0.08,
					pan,
					seconds: 0.012,
					hertz: steady(1400 + 3800 * chance.next()),
					sharpness: 2.5,
					level: times(fall(0.01, 0.0005), steady((2.6 - 1.6 * order) * (0.3 + chance.next()))),
				}),
			),
		],
	},
	{
		name: "ice",
		room: 0.3,
		decay: 0.9,
		// Splinters start between 0.03 and 0.45 seconds and ring for 0.55 at most, so the whole is
		// over within a second, before the room adds its part.
		layers: (chance) => [
			// It breaks at once: whoever is hit is hit now. The splinters follow.
			noise(chance, { seconds: 0.05, hertz: steady(3600), level: times(fall(0.04, 0.0005), steady(1.6)) }),
			struck([
				[523, 0.12, 0.6],
				[1245, 0.3, 0.4],
				[2489, 0.5, 0.35],
				[3951, 0.5, 0.25],
			]),
			noise(chance, {
				at: 0.01,
				seconds: 0.5,
				hertz: glide([0, 8500], [0.4, 3000]),
				sharpness: 1.2,
				level: times(swell(0.04, 0.05, 0.4), steady(0.5)),
			}),
			...scatter(chance, 22, 0.42, (order, pan) => {
				// Drawn once for each splinter, so that its three modes keep their ratios: 1900
				// goes with 2869 and 4408. The highest possible is 5500 * 2.32 = 12760; `struck`
				// does not leave out pitches above half the sample rate, as `tone` does, so they
				// must stay below it here.
				const hertz = 1900 + 3600 * chance.next();
				// Later splinters are softer: the first mode goes from 0.3 down to 0.12 as `order`
				// goes from 0 to 1.
				return struck(
					[
						[hertz, 0.25 + 0.3 * chance.next(), 0.3],
						[hertz * 1.51, 0.2, 0.16],
						[hertz * 2.32, 0.1, 0.08],
					].map(([tune, ring, level]) => [tune as number, ring as number, (level as number) * (1 - 0.6 * order)]),
					{ at: 0.03, pan },
				);
			}),
		],
	},
	{
		name: "lightning",
		room: 0.25,
		decay: 1.1,
		drive: 0.25,
		// Three cracks of 0.12 seconds overlap, since each starts before the last is over, and
		// step from left to right: pan -0.2, 0, 0.2. The tone is strongest in its fourth to sixth
		// overtones, so it buzzes more than it hums. Thunder sets in at 0.08, under the third
		// crack.
		layers: (chance) => [
			...[0, 0.045, 0.11].flatMap((at, index) => [
				noise(chance, {
					at,
					pan: index * 0.2 - 0.2,
					seconds: 0.12,
					hertz: glide([0, 6500], [0.1, 1300]),
					sharpness: 0.5,
					level: times(fall(0.11, 0.0005), steady([1.6, 1.1, 1.4][index] as number)),
				}),
			]),
			tone({
				seconds: 0.35,
				hertz: times(steady(96), wobble(43, 0.3)),
				level: times(path([0, 0.5], [0.25, 0.3], [0.35, 0]), wobble(61, 0.7)),
				overtones: [0.05, 0.07, 0.1, 0.12, 0.12, 0.12, 0.11, 0.1, 0.1, 0.08, 0.08, 0.07, 0.06, 0.06],
			}),
			noise(chance, {
				at: 0.08,
				seconds: 1.2,
				hertz: glide([0, 260], [1.2, 70]),
				pass: "low",
				sharpness: 0.9,
				level: times(fall(1.3, 0.03), wobble(7, 0.35), steady(1.7)),
			}),
		],
	},
	{
		name: "earth",
		room: 0.16,
		decay: 0.6,
		drive: 0.3,
		// The blow is a tone that drops from 105 to 44 hertz in 0.2 seconds, with a low rumble
		// around it. Stones and finer gravel follow from 0.03 and 0.05 on, the gravel for longer.
		layers: (chance) => [
			tone({
				seconds: 0.5,
				hertz: glide([0, 105], [0.2, 44]),
				level: times(fall(0.6, 0.006), steady(1.2)),
				overtones: [1, 0.4, 0.15],
			}),
			noise(chance, {
				seconds: 0.8,
				hertz: glide([0, 500], [0.7, 130]),
				pass: "low",
				level: times(fall(0.8, 0.01), steady(2.2)),
			}),
			...scatter(chance, 22, 0.55, (order, pan) => {
				// One draw sets the size of a stone: all three modes scale with it, from 170 up to
				// 790 hertz for the lowest.
				const hertz = 170 + 620 * chance.next();
				// Rings of 0.07 seconds and less make a knock, not a note. With 1.1 - order even
				// the last stone keeps a tenth of its strength, and no level turns negative.
				return struck(
					[
						[hertz, 0.07, 0.7],
						[hertz * 2.3, 0.04, 0.4],
						[hertz * 4.1, 0.02, 0.22],
					].map(([tune, ring, level]) => [tune as number, ring as number, (level as number) * (1.1 - order)]),
					{ at: 0.03, pan },
				);
			}),
			...scatter(chance, 40, 0.8, (order, pan) =>
				noise(chance, {
					at: 0.05,
					pan,
					seconds: 0.014,
					hertz: steady(900 + 2400 * chance.next()),
					sharpness: 2,
					level: times(fall(0.012, 0.001), steady(0.5 * (1 - 0.8 * order))),
				}),
			),
		],
	},
	{
		name: "wind",
		room: 0.2,
		decay: 0.7,
		level: -1,
		// Two narrow whistles on opposite sides, over a broad hiss in the middle. The right one
		// turns 0.1 to 0.15 seconds after the left, so the gust seems to pass. The three numbers
		// of each swell add up to the 1.3 seconds of its noise.
		layers: (chance) => [
			noise(chance, {
				seconds: 1.3,
				hertz: glide([0, 380], [0.35, 1150], [0.6, 800], [0.8, 1500], [1.3, 420]),
				sharpness: 5,
				level: times(swell(0.35, 0.3, 0.65), steady(2.2)),
				pan: -0.35,
			}),
			noise(chance, {
				seconds: 1.3,
				hertz: glide([0, 620], [0.45, 1700], [0.75, 1100], [0.95, 2100], [1.3, 600]),
				sharpness: 7,
				level: times(swell(0.45, 0.2, 0.65), steady(1.6)),
				pan: 0.35,
			}),
			noise(chance, {
				seconds: 1.3,
				hertz: steady(500),
				sharpness: 0.5,
				level: times(swell(0.4, 0.2, 0.7), steady(0.35)),
			}),
		],
	},
	{
		name: "heal",
		room: 0.4,
		decay: 1.2,
		// Asynchronous because the instruments have to be played first; their layers are then
		// spread among the others. `louder` with 0.015 makes the shimmer far softer, so that it
		// lies beneath the notes.
		layers: async (chance) => [
			...(await played(120, [
				{ sound: "harp", tune: "f4s a4 c5 e5 g5 a5 c6q", loud: 0.6, pan: -0.25 },
				{ sound: "celesta", tune: "re re e6s g6 c7q", loud: 0.5, pan: 0.25 },
				{ sound: "choir", tune: "re c5q.", loud: 0.45 },
				{ sound: "choir", tune: "re e5q.", loud: 0.4 },
			])),
			louder(
				noise(chance, {
					at: 0.1,
					seconds: 1,
					hertz: glide([0, 4000], [0.8, 9000]),
					sharpness: 2,
					level: swell(0.4, 0.1, 0.5),
				}),
				0.015,
			),
		],
	},
	{
		name: "holy",
		room: 0.45,
		decay: 1.6,
		level: 1,
		// Draws nothing from chance and hands on the promise of `played`. All lines stay within D
		// major; after the first quarter, 0.6 seconds at tempo 100, two of the choir lines step up
		// to the next note of the chord.
		layers: () =>
			played(100, [
				{ sound: "bells", tune: "d5h", loud: 0.7 },
				{ sound: "choir", tune: "d4h", loud: 0.8, pan: -0.3 },
				{ sound: "choir", tune: "a4h", loud: 0.8, pan: 0.3 },
				{ sound: "choir", tune: "d5q f#5q", loud: 0.8, pan: -0.1 },
				{ sound: "choir", tune: "f#4q a4q", loud: 0.7, pan: 0.1 },
				{ sound: "glockenspiel", tune: "d6e f#6 a6 d7q", loud: 0.35, pan: 0.3 },
			]),
	},
	{
		name: "curse",
		room: 0.35,
		decay: 1,
		drive: 0.2,
		// Three throats sing the same falling line about a semitone and half an octave apart,
		// which grates. Their wobbles run at 5.5, 6.5 and 7.5, so they never settle into one
		// voice, while the formants are not scaled by `ratio`.
		layers: (chance) => [
			...[1, 1.06, Math.SQRT2].map((ratio, index) =>
				throat(chance, {
					seconds: 1.1,
					pan: index * 0.5 - 0.5,
					pitch: times(glide([0, 165 * ratio], [0.3, 156 * ratio], [1.1, 78 * ratio]), wobble(5.5 + index, 0.02)),
					formants: [
						[glide([0, 330], [0.5, 480], [1.1, 280]), 7, 1],
						[glide([0, 800], [0.5, 1050], [1.1, 650]), 8, 0.5],
						[steady(2300), 9, 0.12],
					],
					breath: 0.16,
					rough: 0.4,
					level: path([0, 0], [0.35, 0.8], [0.55, 1], [1.1, 0]),
				}),
			),
			noise(chance, {
				seconds: 1.1,
				hertz: glide([0, 2600], [1, 260]),
				sharpness: 4,
				level: times(path([0, 0], [0.5, 1], [1.1, 0]), wobble(11, 0.5)),
			}),
			tone({
				at: 0.45,
				seconds: 0.7,
				hertz: glide([0, 117], [0.6, 62]),
				level: times(fall(0.8, 0.08), steady(0.3)),
				overtones: [1, 0.7, 0.5, 0.3],
			}),
		],
	},
];
