// Swings and landed blows, by kind of weapon.

import { fall, glide, steady, swell, times } from "../../sound/effects/curves";
import type { Effect } from "../../sound/effects/effect";
import { type Mode, noise, struck, tone } from "../../sound/effects/synth";

/**
 * The noise climbs from low to high over the first 45 percent of the time, then sinks to 1.6 times
 * low: blade_swing goes from 480 to 3000 and ends at 768.
 */
const swing = (name: string, seconds: number, low: number, high: number, level = -6): Effect => ({
	name,
	room: 0.06,
	decay: 0.2,
	level,
	layers: (chance) => [
		noise(chance, {
			seconds,
			hertz: glide([0, low], [seconds * 0.45, high], [seconds, low * 1.6]),
			sharpness: 1.7,
			level: swell(seconds * 0.42, 0.01, seconds * 0.56),
		}),
	],
});

const blow = (name: string, thump: number, snap: number, ring: readonly Mode[], level = -1): Effect => ({
	name,
	room: 0.1,
	decay: 0.3,
	drive: 0.2,
	level,
	// The tone drops from 2.6 times thump to thump within 0.09 seconds, from about 140 to 54 for
	// blunt_hit. An empty ring adds no struck layer at all.
	layers: (chance) => [
		tone({ seconds: 0.15, hertz: glide([0, thump * 2.6], [0.09, thump]), level: fall(0.15) }),
		noise(chance, {
			seconds: 0.08,
			hertz: glide([0, snap], [0.07, snap * 0.3]),
			sharpness: 0.6,
			level: times(fall(0.07, 0.001), steady(1.4)),
		}),
		...(ring.length ? [struck([...ring], { at: 0.003, pan: 0.08 })] : []),
	],
});

/**
 * Keep these from low to high: pierce_hit takes the list from the third mode on, and so rings only
 * with the two highest.
 */
const steel: Mode[] = [
	[830, 0.16, 0.3],
	[1910, 0.24, 0.32],
	[3120, 0.2, 0.26],
	[4870, 0.12, 0.16],
];
const wooden: Mode[] = [
	[310, 0.08, 0.7],
	[820, 0.05, 0.4],
];

/**
 * The names become file names in index.ts and in the soundFiles of equipmentTable, so both follow
 * a change here.
 */
export const weaponSounds: Effect[] = [
	swing("fist_swing", 0.18, 300, 1100, -9),
	swing("blade_swing", 0.26, 480, 3000),
	swing("heavy_swing", 0.34, 240, 1500, -5),
	swing("thrust", 0.2, 900, 3600, -7),
	{
		name: "bow_shot",
		room: 0.08,
		decay: 0.25,
		level: -4,
		// The noise sets in 0.015 seconds after the tone, while its pitch is still dropping from
		// 215 to 172.
		layers: (chance) => [
			tone({
				seconds: 0.2,
				hertz: glide([0, 215], [0.03, 172], [0.2, 164]),
				level: fall(0.2, 0.001),
				overtones: [1, 0.7, 0.5, 0.35, 0.25, 0.18],
			}),
			noise(chance, {
				at: 0.015,
				seconds: 0.22,
				hertz: glide([0, 3800], [0.2, 1300]),
				sharpness: 2.2,
				level: times(swell(0.02, 0.02, 0.18), steady(0.7)),
			}),
		],
	},
	blow("fist_hit", 72, 1500, [], -3),
	blow("blade_hit", 66, 4200, steel),
	blow("blunt_hit", 54, 1900, wooden),
	blow("pierce_hit", 80, 5200, steel.slice(2), -2),
	blow("arrow_hit", 120, 2800, wooden, -3),
	blow("whip_hit", 140, 7200, [], -3),
];
