// What opens a spell, and the spells that fill the sky.
import { fall, glide, path, steady, swell, times, wobble } from "./curves";
import type { Effect } from "./effect";
import { played } from "./played";
import { louder, noise, scatter, struck, tone } from "./synth";

export const greatSpells: Effect[] = [
	{
		name: "spellBegins",
		room: 0.35,
		decay: 1,
		level: -3,
		// The index spreads the three tones from left to right and gives each its own wobble, and
		// all of them rise by a factor of 1.5. 441.5 is slightly more than twice 220, which sets
		// up a slow beating. The sparkles climb in steps of a seventh of an octave: an order of
		// 0.5 gives step 3 and about 1777 Hz.
		layers: (chance) => [
			...[220, 330, 441.5].map((hertz, index) =>
				tone({
					pan: index * 0.4 - 0.4,
					seconds: 0.95,
					hertz: times(glide([0, hertz], [0.9, hertz * 1.5]), wobble(6 + index, 0.006)),
					level: times(swell(0.5, 0.12, 0.3), steady(0.32)),
					overtones: [1, 0.35, 0.2, 0.08],
				}),
			),
			noise(chance, {
				seconds: 0.95,
				hertz: glide([0, 700], [0.85, 4800]),
				sharpness: 4,
				level: times(swell(0.6, 0.05, 0.3), steady(0.7)),
			}),
			...scatter(chance, 12, 0.75, (order, pan) =>
				struck([[1320 * 2 ** (Math.floor(order * 7) / 7), 0.28, 0.1 + 0.12 * order]], { at: 0.12, pan }),
			),
		],
	},
	{
		name: "blizzard",
		room: 0.3,
		decay: 1.1,
		level: 1,
		// Two winds, one on each side, start at 500 and 740 and waver at rates of 5 and 7, so that
		// the sides don't move in step. A low rumble lies beneath them, and 60 ice chimes are
		// strewn over it.
		layers: (chance) => [
			...[-0.5, 0.5].map((pan, index) =>
				noise(chance, {
					pan,
					seconds: 1.9,
					hertz: glide([0, 500 + index * 240], [0.5, 1700], [0.9, 1000], [1.3, 2300], [1.9, 600]),
					sharpness: 4.5,
					level: times(swell(0.35, 0.8, 0.75), wobble(5 + index * 2, 0.25), steady(1.9)),
				}),
			),
			noise(chance, {
				seconds: 1.9,
				hertz: steady(190),
				pass: "low",
				level: times(swell(0.3, 0.8, 0.8), wobble(8, 0.3), steady(1.6)),
			}),
			...scatter(chance, 60, 1.5, (_, pan) => {
				// Both partials need the same draw, since the upper one is meant to stay at 1.53
				// times the lower.
				const hertz = 2200 + 4200 * chance.next();
				return struck(
					[
						[hertz, 0.12 + 0.2 * chance.next(), 0.2],
						[hertz * 1.53, 0.1, 0.1],
					],
					{ at: 0.15, pan },
				);
			}),
		],
	},
	{
		name: "meteor",
		room: 0.25,
		decay: 1.3,
		drive: 0.35,
		level: 2,
		// The approaching noise is loudest at 0.5 s, exactly where the falling tone and the long
		// rumble begin, and the debris follows from 0.55 s. Change these times together, or the
		// impact comes apart. The debris thins out as its factor sinks from 2.4 towards 0.4.
		layers: (chance) => [
			noise(chance, {
				seconds: 0.55,
				hertz: glide([0, 3800], [0.5, 620]),
				sharpness: 3,
				level: times(path([0, 0], [0.42, 1], [0.5, 1.3], [0.55, 0]), steady(1.2)),
				pan: 0.3,
			}),
			tone({
				at: 0.5,
				seconds: 0.8,
				hertz: glide([0, 118], [0.3, 36]),
				level: times(fall(0.9, 0.004), steady(1.5)),
				overtones: [1, 0.5, 0.25, 0.1],
			}),
			noise(chance, {
				at: 0.5,
				seconds: 1.2,
				hertz: glide([0, 1500], [0.25, 420], [1.2, 120]),
				sharpness: 0.6,
				level: times(fall(1.1, 0.003), wobble(11, 0.3), steady(2.4)),
			}),
			...scatter(chance, 44, 0.9, (order, pan) =>
				noise(chance, {
					at: 0.55,
					pan,
					seconds: 0.016,
					hertz: steady(900 + 3400 * chance.next()),
					sharpness: 2,
					level: times(fall(0.014, 0.001), steady((2.4 - 2 * order) * (0.3 + chance.next()))),
				}),
			),
		],
	},
	{
		name: "wallOfFire",
		room: 0.15,
		decay: 0.5,
		drive: 0.1,
		// Three flames flare up from left to right, 0.11 s apart. Each peaks 0.08 s after its own
		// start, so the peaks fall at 0.08, 0.19 and 0.3 s. The crackles over them grow quieter
		// with their order.
		layers: (chance) => [
			...[-0.45, 0, 0.45].map((pan, index) =>
				noise(chance, {
					at: index * 0.11,
					pan,
					seconds: 0.7,
					hertz: glide([0, 240], [0.09, 2100], [0.3, 650], [0.7, 300]),
					sharpness: 0.9,
					level: times(path([0, 0], [0.08, 1.2], [0.25, 0.45], [0.7, 0]), wobble(15 + index * 3, 0.3)),
				}),
			),
			...scatter(chance, 30, 0.7, (order, pan) =>
				noise(chance, {
					at: 0.1,
					pan,
					seconds: 0.012,
					hertz: steady(1600 + 3600 * chance.next()),
					sharpness: 2.5,
					level: times(fall(0.01, 0.0005), steady((2 - 1.2 * order) * (0.3 + chance.next()))),
				}),
			),
		],
	},
	{
		name: "guardianLight",
		room: 0.4,
		decay: 1.2,
		level: -1,
		// The played parts arrive as a promise and have to be awaited before they can be spread
		// among the other layers. Since `makeEffect` evens out the peak of the whole mix, the 0.03
		// given to the noise matters only as a balance against the instruments.
		layers: async (chance) => [
			...(await played(126, [
				{ sound: "vibraphone", tune: "a4s e5 a5 c#6q.", loud: 0.6, pan: -0.2 },
				{ sound: "glockenspiel", tune: "rs rs rs e6s a6q.", loud: 0.4, pan: 0.25 },
				{ sound: "choir", tune: "a4h", loud: 0.5 },
			])),
			louder(
				noise(chance, {
					seconds: 0.7,
					hertz: glide([0, 1200], [0.5, 6000]),
					sharpness: 3,
					level: swell(0.25, 0.1, 0.35),
				}),
				0.03,
			),
		],
	},
];
