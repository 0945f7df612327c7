// Feet, blades and bows.

import { fall, glide, steady, swell, times } from "./curves";
import type { Effect } from "./effect";
import { noise, scatter, struck, tone } from "./synth";

export const battle: Effect[] = [
	{
		name: "stepGrass",
		room: 0.03,
		decay: 0.15,
		level: -9,
		// A low thud, a brushing band and 16 tiny grains make one step. The `steady` factor within
		// `times` acts as the volume of a layer: 2 for the thud, 0.5 for the others.
		layers: (chance) => [
			noise(chance, { seconds: 0.07, hertz: steady(240), pass: "low", level: times(fall(0.07, 0.006), steady(2)) }),
			noise(chance, {
				seconds: 0.11,
				hertz: glide([0, 1500], [0.1, 2600]),
				sharpness: 0.7,
				level: times(fall(0.11, 0.018), steady(0.5)),
			}),
			...scatter(chance, 16, 0.1, (_, pan) =>
				noise(chance, {
					pan: pan * 0.3,
					seconds: 0.012,
					hertz: steady(2500 + 3500 * chance.next()),
					sharpness: 3,
					level: times(fall(0.011, 0.001), steady(0.5)),
				}),
			),
		],
	},
	{
		name: "swordSwing",
		room: 0.08,
		decay: 0.25,
		level: -4,
		// Both bands reach their highest pitch at 0.12 s, just as their swells are fullest, and
		// this is what makes the swing seem to pass by. The three parts of the first swell, 0.11,
		// 0.01 and 0.14, add up to its 0.26 s.
		layers: (chance) => [
			noise(chance, {
				seconds: 0.26,
				hertz: glide([0, 420], [0.12, 2700], [0.26, 800]),
				sharpness: 1.8,
				level: swell(0.11, 0.01, 0.14),
			}),
			noise(chance, {
				seconds: 0.22,
				hertz: glide([0, 1800], [0.12, 6500], [0.22, 3500]),
				sharpness: 2.5,
				level: times(swell(0.11, 0, 0.1), steady(0.45)),
				pan: 0.2,
			}),
		],
	},
	{
		name: "swordHit",
		room: 0.14,
		decay: 0.4,
		drive: 0.25,
		// An MP3 overshoots where a blow begins.
		level: -2,
		// A falling thump and a burst of noise carry the blow, and the ringing metal follows 4 ms
		// later. Its partials are no whole multiples of the lowest (1483 / 617 is about 2.4),
		// which keeps it from sounding like a musical note.
		layers: (chance) => [
			tone({ seconds: 0.14, hertz: glide([0, 190], [0.09, 62]), level: fall(0.15) }),
			noise(chance, {
				seconds: 0.09,
				hertz: glide([0, 3800], [0.07, 900]),
				sharpness: 0.6,
				level: times(fall(0.08, 0.001), steady(1.6)),
			}),
			struck(
				[
					[617, 0.2, 0.3],
					[1483, 0.34, 0.45],
					[2317, 0.4, 0.4],
					[3391, 0.32, 0.34],
					[4723, 0.24, 0.24],
					[6211, 0.14, 0.16],
				],
				{ at: 0.004, pan: 0.1 },
			),
		],
	},
	{
		name: "bow",
		room: 0.08,
		decay: 0.25,
		level: -2,
		// The string's pitch drops from 205 to 168 within 0.03 s. The rushing noise starts during
		// that drop and sits to one side.
		layers: (chance) => [
			tone({
				seconds: 0.2,
				hertz: glide([0, 205], [0.03, 168], [0.2, 160]),
				level: fall(0.2, 0.001),
				overtones: [1, 0.7, 0.5, 0.35, 0.25, 0.18, 0.1],
			}),
			struck([
				[340, 0.05, 0.5],
				[910, 0.03, 0.35],
			]),
			noise(chance, {
				at: 0.015,
				seconds: 0.25,
				hertz: glide([0, 3600], [0.22, 1300]),
				sharpness: 2.2,
				level: times(swell(0.02, 0.02, 0.2), steady(0.7)),
				pan: 0.3,
			}),
		],
	},
];
