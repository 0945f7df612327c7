// What lives in the fields.
import { fall, glide, path, steady, swell, times, wobble } from "./curves";
import type { Effect } from "./effect";
import { noise, scatter, throat, tone } from "./synth";

/**
 * Times inside a curve count from the start of their own layer, not of the effect. A layer with
 * `at: 0.2` still has curves that begin at 0.
 */
export const creatures: Effect[] = [
	{
		name: "jellyHop",
		room: 0.06,
		decay: 0.2,
		level: -3,
		// The main tone leaps from 165 to 430 and sinks again, and `wobble` multiplies that pitch
		// to make it quiver. A quieter tone at 0.2 s adds a small rebound.
		layers: (chance) => [
			tone({
				seconds: 0.3,
				hertz: times(glide([0, 165], [0.11, 430], [0.3, 260]), wobble(21, 0.05)),
				level: times(fall(0.34, 0.02), steady(1)),
				overtones: [1, 0.35, 0.12],
			}),
			noise(chance, {
				seconds: 0.14,
				hertz: glide([0, 380], [0.12, 1500]),
				sharpness: 5,
				level: times(fall(0.15, 0.015), steady(1.3)),
			}),
			tone({ at: 0.2, seconds: 0.1, hertz: glide([0, 300], [0.08, 560]), level: times(fall(0.1, 0.01), steady(0.35)) }),
		],
	},
	{
		name: "jellyHurt",
		room: 0.05,
		decay: 0.2,
		level: -3,
		// The pitch is knocked down from 620 to 300 in 0.05 s and then recovers a little to 390,
		// with a short slap of noise over the drop.
		layers: (chance) => [
			tone({
				seconds: 0.2,
				hertz: times(glide([0, 620], [0.05, 300], [0.2, 390]), wobble(34, 0.09)),
				level: fall(0.22, 0.004),
				overtones: [1, 0.45, 0.2],
			}),
			noise(chance, {
				seconds: 0.07,
				hertz: glide([0, 2400], [0.06, 700]),
				sharpness: 1.4,
				level: times(fall(0.07, 0.001), steady(1.5)),
			}),
		],
	},
	{
		name: "jellyBurst",
		room: 0.12,
		decay: 0.4,
		// The tone swells to its peak at 0.125 s while its pitch climbs towards 820, and the noise
		// starts at 0.12 s, so the skin bursts at the loudest moment. The droplets follow from
		// 0.16 s. These times belong together.
		layers: (chance) => [
			tone({
				seconds: 0.24,
				hertz: glide([0, 210], [0.1, 540], [0.13, 820], [0.24, 170]),
				level: times(path([0, 0], [0.09, 0.7], [0.125, 1], [0.24, 0]), steady(0.9)),
				overtones: [1, 0.3, 0.1],
			}),
			noise(chance, {
				at: 0.12,
				seconds: 0.09,
				hertz: glide([0, 3200], [0.08, 800]),
				sharpness: 0.8,
				level: times(fall(0.09, 0.001), steady(1.7)),
			}),
			...scatter(chance, 12, 0.3, (order, pan) => {
				// Drawn once and kept, so that each droplet rises by the same ratio of 1.8. A
				// second draw for the end of the glide would make some of them fall.
				const hertz = 500 + 900 * chance.next();
				return tone({
					at: 0.16,
					pan,
					seconds: 0.05,
					hertz: glide([0, hertz], [0.045, hertz * 1.8]),
					level: times(fall(0.05, 0.003), steady(0.4 * (1 - 0.7 * order))),
				});
			}),
		],
	},
	{
		name: "rabbitSqueak",
		room: 0.05,
		decay: 0.2,
		level: -5,
		// Two squeaks of 0.11 s start 0.13 s apart, which leaves a gap of 0.02 s. Index 0 counts
		// as false, so the first gets the lower pitch and the level 0.7, the second the higher
		// pitch and 1.
		layers: (chance) =>
			[0, 0.13].map((at, index) =>
				throat(chance, {
					at,
					seconds: 0.11,
					pitch: index ? glide([0, 1250], [0.04, 1720], [0.11, 1380]) : glide([0, 1050], [0.05, 1500], [0.11, 1300]),
					formants: [
						[steady(1600), 3, 1],
						[steady(3300), 5, 0.5],
						[steady(5200), 5, 0.2],
					],
					breath: 0.06,
					rough: 0.06,
					level: times(swell(0.018, 0.03, 0.062), steady(index ? 1 : 0.7)),
				}),
			),
	},
	{
		name: "grub",
		room: 0.05,
		decay: 0.2,
		level: -4,
		// Both formants open until about 0.1 s and then close, which shapes the growl like a
		// mouth. The swell's parts add up to the 0.3 s of the layer, and the wobble chops its
		// level into a gurgle.
		layers: (chance) => [
			throat(chance, {
				seconds: 0.3,
				pitch: glide([0, 118], [0.1, 170], [0.3, 92]),
				formants: [
					[glide([0, 420], [0.1, 900], [0.3, 380]), 7, 1],
					[glide([0, 1500], [0.12, 2300], [0.3, 1300]), 9, 0.5],
				],
				breath: 0.2,
				rough: 0.8,
				level: times(swell(0.03, 0.08, 0.19), wobble(27, 0.6), steady(2.5)),
			}),
			...scatter(chance, 11, 0.26, (_, pan) => {
				// The start and end of the bubble's glide share this one draw: 1000 rises to 1800.
				const hertz = 700 + 900 * chance.next();
				return tone({
					pan: pan * 0.3,
					seconds: 0.03,
					hertz: glide([0, hertz], [0.025, hertz * 1.8]),
					level: times(fall(0.026, 0.002), steady(0.12)),
				});
			}),
		],
	},
	{
		name: "wolf",
		room: 0.14,
		decay: 0.45,
		drive: 0.3,
		level: -2,
		layers: (chance) => {
			// The jaws shut when the bite lands, 0.18 s after the cry begins.
			const mouth: [number, number][] = [
				[0, 380],
				[0.12, 430],
				[0.18, 900],
				[0.36, 520],
			];
			// The second formant follows the same mouth at 2.4 times the pitch, so 900 goes with
			// 2160 and both open together. The level dips to 0.3 at 0.15 s and jumps to 1.3 at
			// 0.18 s. Moving the bite means moving mouth, pitch, level and the noise at 0.16 s
			// alike.
			return [
				throat(chance, {
					seconds: 0.4,
					pitch: glide([0, 80], [0.11, 90], [0.17, 235], [0.24, 260], [0.4, 130]),
					formants: [
						[glide(...mouth), 4, 1],
						[glide(...mouth.map(([at, hertz]): [number, number] => [at, hertz * 2.4])), 5, 0.7],
						[steady(2700), 5, 0.35],
					],
					breath: 0.14,
					rough: 0.75,
					level: times(
						path([0, 0], [0.03, 0.4], [0.11, 0.5], [0.15, 0.3], [0.18, 1.3], [0.26, 1], [0.4, 0]),
						wobble(31, 0.3),
					),
				}),
				noise(chance, {
					at: 0.16,
					seconds: 0.16,
					hertz: steady(1500),
					sharpness: 0.8,
					level: times(fall(0.15, 0.01), steady(0.2)),
				}),
			];
		},
	},
];
