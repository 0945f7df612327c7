// Menus, rewards and things people use.
import { fall, glide, path, steady, swell, times, wobble } from "./curves";
import type { Effect } from "./effect";
import { played } from "./played";
import { noise, scatter, struck, tone } from "./synth";

export const hands: Effect[] = [
	{
		name: "click",
		room: 0.05,
		decay: 0.15,
		// So short a sound is heard beside music only if it is dense.
		drive: 0.3,
		level: -6,
		// Three partials ring for 80, 55 and 30 ms, the higher the shorter, and 15 ms of noise
		// sharpen the start.
		layers: (chance) => [
			struck([
				[840, 0.08, 0.6],
				[1730, 0.055, 0.45],
				[2960, 0.03, 0.2],
			]),
			noise(chance, {
				seconds: 0.015,
				hertz: steady(4200),
				level: times(fall(0.012), steady(0.5)),
				sharpness: 1.2,
			}),
		],
	},
	{
		name: "error",
		room: 0.1,
		decay: 0.25,
		level: -2,
		// Nothing here is random, so the chance that `makeEffect` passes is left out.
		layers: () =>
			[0, 0.13].flatMap((at, index) => {
				// The first knock is at 233 Hz and the second at 196, so the pair falls. The upper
				// partials at 3.93 and 9.2 times the pitch are no whole multiples and make it
				// sound like a struck object.
				const hertz = index ? 196 : 233;
				return [
					struck(
						[
							[hertz, 0.28, 1],
							[hertz * 2, 0.14, 0.35],
							[hertz * 3.93, 0.07, 0.3],
							[hertz * 9.2, 0.02, 0.12],
						],
						{ at },
					),
				];
			}),
	},
	{
		name: "success",
		room: 0.25,
		decay: 0.8,
		// The promise from `played` is handed on as it is, for `makeEffect` awaits it. The celesta
		// rests twice and joins on the harp's third note, g5, and then doubles it to the end.
		layers: () =>
			played(132, [
				{ sound: "harp", tune: "g4s d5 g5 b5 d6q", loud: 0.7, pan: -0.2 },
				{ sound: "celesta", tune: "rs rs g5s b5 d6q", loud: 0.6, pan: 0.2 },
			]),
	},
	{
		name: "coin",
		room: 0.12,
		decay: 0.4,
		// Three strikes follow each other closely, moving from left to right, each with its own
		// tick of noise.
		layers: (chance) =>
			[0, 0.075, 0.16].flatMap((at, index) => {
				// `index` ties the strike times to the lists of tunings and volumes, so a further
				// strike needs an entry in each. The tuning scales every pitch and the volume
				// every level, while the ringing times stay: for the third strike 2630 at 0.5
				// becomes about 2775 at 0.175.
				const tune = [1, 1.12, 1.055][index] as number;
				const loud = [0.8, 1, 0.35][index] as number;
				return [
					struck(
						[
							[2630, 0.3, 0.5],
							[4210, 0.42, 0.6],
							[5890, 0.28, 0.35],
							[7930, 0.16, 0.22],
							[10400, 0.08, 0.12],
						].map(([hertz, ring, level]) => [(hertz as number) * tune, ring as number, (level as number) * loud]),
						{ at, pan: index * 0.15 - 0.15 },
					),
					noise(chance, { at, seconds: 0.01, hertz: steady(7000), level: fall(0.008) }),
				];
			}),
	},
	{
		name: "potion",
		room: 0.12,
		decay: 0.3,
		// A cork pops and the glass rings, then four gulps follow. Each gulp starts higher and
		// softer than the one before: the first rises from 250 to 470 at 0.9, the last from 364 to
		// 680 at 0.54. Its noise comes 0.02 s after the tone.
		layers: (chance) => [
			tone({ seconds: 0.06, hertz: glide([0, 380], [0.05, 1150]), level: fall(0.07), overtones: [1, 0.3] }),
			noise(chance, { seconds: 0.05, hertz: steady(1900), level: fall(0.04), sharpness: 2 }),
			struck(
				[
					[2350, 0.25, 0.14],
					[3980, 0.2, 0.1],
					[6100, 0.12, 0.05],
				],
				{ at: 0.02, pan: 0.2 },
			),
			...[0.16, 0.31, 0.45, 0.58].flatMap((at, index) => [
				tone({
					at,
					seconds: 0.12,
					hertz: glide([0, 250 + index * 38], [0.1, 470 + index * 70]),
					level: times(fall(0.13, 0.012), steady(0.9 - index * 0.12)),
					overtones: [1, 0.25, 0.08],
				}),
				noise(chance, {
					at: at + 0.02,
					seconds: 0.08,
					hertz: glide([0, 500], [0.08, 900]),
					sharpness: 3,
					level: times(fall(0.09, 0.01), steady(0.7)),
				}),
			]),
		],
	},
	{
		name: "teleport",
		room: 0.35,
		decay: 1.1,
		// The two tones are slightly out of tune with each other, 1.5 Hz apart at the start and 9
		// Hz at the end, so their beating quickens as they rise. They fade out by 0.8 s, just as
		// the closing chime at 0.74 s takes over at 1760, an octave above their goal of 880.
		layers: (chance) => [
			noise(chance, {
				seconds: 1,
				hertz: glide([0, 300], [0.7, 3800], [1, 6000]),
				sharpness: 3,
				level: path([0, 0], [0.6, 0.8], [0.75, 0.5], [1, 0]),
			}),
			tone({
				seconds: 0.9,
				hertz: glide([0, 147], [0.75, 880]),
				level: path([0, 0], [0.5, 0.35], [0.72, 0.4], [0.8, 0]),
				overtones: [1, 0.4, 0.15],
			}),
			tone({
				seconds: 0.9,
				hertz: glide([0, 148.5], [0.75, 889]),
				level: path([0, 0], [0.5, 0.35], [0.72, 0.4], [0.8, 0]),
				overtones: [1, 0.4, 0.15],
			}),
			...scatter(chance, 14, 0.7, (order, pan) =>
				struck([[880 * 2 ** (Math.floor(order * 9) / 4.5), 0.3, 0.12 + 0.1 * order]], { pan }),
			),
			struck(
				[
					[1760, 0.9, 0.5],
					[2637, 0.7, 0.3],
					[3520, 0.5, 0.2],
				],
				{ at: 0.74 },
			),
		],
	},
	{
		name: "levelUp",
		room: 0.3,
		decay: 1.2,
		level: 2,
		// The strings and timpani rest three times while the horn climbs, so that they enter on
		// its long d5 and complete the chord with f#5 and a5. The harp fits six shorter notes into
		// the same stretch and lands with them. The glockenspiel only starts there and reaches its
		// long note later.
		layers: () =>
			played(144, [
				{ sound: "horn", tune: "d4e f#4e a4e d5h", loud: 0.85, pan: -0.15 },
				{ sound: "strings", tune: "re re re f#5h", loud: 0.8, pan: 0.15 },
				{ sound: "strings", tune: "re re re a5h", loud: 0.8, pan: 0.25 },
				{ sound: "harp", tune: "d4s f#4 a4 d5 f#5 a5 d6h", loud: 0.7, pan: -0.3 },
				{ sound: "glockenspiel", tune: "re re re d6e a6e d7h", loud: 0.45, pan: 0.3 },
				{ sound: "timpani", tune: "re re re d3h", loud: 0.6 },
			]),
	},
	{
		name: "door",
		room: 0.25,
		decay: 0.6,
		drive: 0.1,
		layers: (chance) => {
			// `creak` gives the loudness at a moment and is asked once for each slip below. The 46
			// slips are about 0.013 s apart over 0.6 s, and a small random shift keeps them from
			// humming like a tone.
			const creak = path([0, 0], [0.05, 0.5], [0.3, 0.25], [0.5, 0.6], [0.62, 0]);
			// Wood sticks and slips; each slip knocks on the whole leaf.
			const slips = Array.from({ length: 46 }, (_, index) => index / 46).map(
				(part) => part * 0.6 + chance.spread(0.006),
			);
			// The first slip is due at 0, and its random shift can push it before the start of the
			// sound; the filter drops it then. Later slips ring higher, the second partial going
			// from 780 to about 936 by 0.6 s. The door shuts at 0.74 s, after the creak has ended,
			// and the latch clicks at 0.79 s.
			return [
				...slips
					.filter((at) => at > 0)
					.map((at) =>
						struck(
							[
								[430, 0.03, 0.5],
								[780 + 260 * at, 0.04, 0.7],
								[1390 + 500 * at, 0.03, 0.45],
								[2270, 0.015, 0.2],
							].map(([hertz, ring, level]) => [hertz as number, ring as number, (level as number) * creak(at) * 1.3]),
							{ at },
						),
					),
				struck(
					[
						[74, 0.25, 1.3],
						[131, 0.2, 1],
						[212, 0.13, 0.7],
						[367, 0.08, 0.4],
					],
					{ at: 0.74 },
				),
				noise(chance, { at: 0.74, seconds: 0.08, hertz: steady(700), level: fall(0.07) }),
				struck(
					[
						[1650, 0.05, 0.3],
						[2840, 0.04, 0.25],
						[4300, 0.03, 0.12],
					],
					{ at: 0.79, pan: 0.2 },
				),
			];
		},
	},
	{
		name: "splash",
		room: 0.18,
		decay: 0.5,
		// The broad splash comes at once with a low plunge from 210 to 90 Hz, the brighter spray
		// follows at 0.09 s, and droplets scatter from 0.06 s on. Later droplets are quieter, down
		// towards 0.3 of the first.
		layers: (chance) => [
			noise(chance, {
				seconds: 0.7,
				hertz: glide([0, 900], [0.06, 2600], [0.6, 900]),
				sharpness: 0.6,
				level: fall(0.6, 0.015),
			}),
			noise(chance, {
				at: 0.09,
				seconds: 0.6,
				hertz: steady(4500),
				sharpness: 0.7,
				level: times(swell(0.06, 0, 0.5), steady(0.5)),
				pan: 0.2,
			}),
			tone({ seconds: 0.2, hertz: glide([0, 210], [0.15, 90]), level: times(fall(0.2, 0.01), steady(0.8)) }),
			...scatter(chance, 26, 0.6, (order, pan) => {
				// One draw serves both ends of the glide, so every drop rises by the same ratio:
				// 1000 goes to 1700.
				const hertz = 420 + 1300 * chance.next();
				return tone({
					at: 0.06,
					pan,
					seconds: 0.07,
					hertz: glide([0, hertz], [0.06, hertz * 1.7]),
					level: times(fall(0.06, 0.004), steady(0.35 * (1 - 0.7 * order))),
				});
			}),
		],
	},
	{
		name: "staff",
		room: 0.25,
		decay: 0.7,
		// The swish is fullest at 0.09 s, and the wooden knock at 0.08 s and the magic tone at
		// 0.09 s are set to meet it there. The sparkles choose among four pitches, 1980, 2640,
		// 3300 and 3960, because the draw is rounded down to whole thirds before it scales 1980.
		layers: (chance) => [
			noise(chance, {
				seconds: 0.28,
				hertz: glide([0, 350], [0.1, 1300], [0.28, 500]),
				sharpness: 1.5,
				level: swell(0.09, 0.02, 0.16),
			}),
			struck(
				[
					[310, 0.09, 0.5],
					[820, 0.06, 0.35],
					[1490, 0.03, 0.2],
				],
				{ at: 0.08 },
			),
			tone({
				at: 0.09,
				seconds: 0.4,
				hertz: times(glide([0, 660], [0.12, 990]), wobble(17, 0.02)),
				level: times(fall(0.4, 0.02), steady(0.35)),
				overtones: [1, 0.3, 0.2],
			}),
			...scatter(chance, 7, 0.22, (_, pan) =>
				struck([[1980 * (1 + Math.floor(chance.next() * 4) / 3), 0.2, 0.1]], { at: 0.1, pan }),
			),
		],
	},
];
