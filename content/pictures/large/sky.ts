// The sky of an hour, from the glow at its horizon to the clouds, and the hills that stand before it.

import { unit, type Vec } from "../../drawing/space";
import { clamp, clouds, ease } from "./noise";

export type Light = readonly [number, number, number];

/** Light of every step of a picture's paint. */
export const LINEAR = Float32Array.from({ length: 256 }, (_, i) => (i / 255) ** 2.2);

function light(hex: string): Light {
	const n = Number.parseInt(hex.slice(1), 16);
	return [LINEAR[n >> 16], LINEAR[(n >> 8) & 255], LINEAR[n & 255]];
}

export const mix = (a: Light, b: Light, t: number): Light => [
	a[0] + (b[0] - a[0]) * t,
	a[1] + (b[1] - a[1]) * t,
	a[2] + (b[2] - a[2]) * t,
];

export interface Hour {
	/** Where the sun stands or has gone down. */
	sun: Vec;
	/** Colours of the sky from the horizon up, and what the horizon turns to near the sun. */
	sky: readonly [height: number, colour: Light][];
	blaze: Light;
	cloud: readonly [shade: Light, lit: Light];
	water: Light;
	ambient: readonly [above: Light, below: Light];
	beam: Light;
	beamPower: number;
	/** How much windows, lamps and stars show. */
	night: number;
	/** Distance at which haze has taken two thirds of a colour. */
	haze: number;
	exposure: number;
}

export const DUSK: Hour = {
	sun: unit([-0.86, 0.16, 0.5]),
	sky: [
		[-0.2, light("#8a5a80")],
		[0, light("#e88a78")],
		[0.03, light("#c96e86")],
		[0.08, light("#7d5594")],
		[0.15, light("#414586")],
		[0.27, light("#20285e")],
	],
	blaze: light("#ffb05e"),
	cloud: [light("#54478a"), light("#ff9c80")],
	water: light("#1f3f66"),
	ambient: [light("#3f4a94"), light("#352a50")],
	beam: light("#ff7a48"),
	beamPower: 0.62,
	night: 1,
	haze: 1000,
	exposure: 1.9,
};

export const MORNING: Hour = {
	sun: unit([-0.5, 0.62, -0.45]),
	sky: [
		[-0.2, light("#ffe2b4")],
		[0, light("#ffe9c4")],
		[0.04, light("#f6dcb8")],
		[0.1, light("#a9d4e2")],
		[0.2, light("#5fa9d8")],
		[0.5, light("#2f78c0")],
	],
	blaze: light("#fff0c8"),
	cloud: [light("#c4cfe2"), light("#ffffff")],
	water: light("#2f94b0"),
	ambient: [light("#a9bfe6"), light("#8f7f86")],
	beam: light("#ffe2a4"),
	beamPower: 1.05,
	night: 0,
	haze: 760,
	exposure: 1.42,
};

export function skyAt(hour: Hour, way: Vec): Light {
	const [x, y, z] = way;
	const steps = hour.sky;
	let colour = steps[steps.length - 1][1];
	for (let i = 0; i + 1 < steps.length; i++)
		if (y < steps[i + 1][0]) {
			colour = mix(steps[i][1], steps[i + 1][1], ease(steps[i][0], steps[i + 1][0], y));
			break;
		}
	const flat = Math.hypot(x, z) || 1;
	const near = (x * hour.sun[0] + z * hour.sun[2]) / (flat * Math.hypot(hour.sun[0], hour.sun[2]));
	colour = mix(colour, hour.blaze, clamp((near + 0.35) / 1.35) ** 2 * Math.exp(-Math.max(0, y) * 7) * 0.95);
	const around = Math.atan2(x, z) * 5 + 3;
	const high = Math.log(Math.max(0.02, y)) * 3.4;
	const wisp = clouds(around, high, 21, 5);
	const cover = ease(0.5, 0.74, wisp) * ease(0, 0.05, y) * (1 - ease(0.3, 0.6, y)) * 0.85;
	if (cover <= 0) return colour;
	const beside = clouds(around - 0.1 * Math.sign(hour.sun[0]), high - 0.3, 21, 5);
	const under = ease(0.02, 0.2, wisp - beside + 0.1);
	const [shade, lit] = hour.cloud;
	return mix(colour, mix(shade, lit, under * (0.35 + 0.65 * clamp((near + 1) / 2))), cover);
}

/** Woods and hills beyond the edge of the map, the nearest first: rows of ridges, mist lying between them. */
const RIDGES = [
	{ low: -0.08, high: -0.046, rough: 2.2, near: 0.8 },
	{ low: -0.045, high: -0.012, rough: 1.4, near: 0.66 },
	{ low: -0.02, high: 0.026, rough: 0.9, near: 0.5 },
	{ low: 0.004, high: 0.06, rough: 0.55, near: 0.34 },
] as const;
const WOOD = light("#1d3350");

/** What stands at the end of the land: hills, and the sky above them. */
export function farAt(hour: Hour, way: Vec, mist: Light): Light {
	const around = Math.atan2(way[0], way[2]) * 9;
	const rise = way[1] / (Math.hypot(way[0], way[2]) || 1);
	for (let k = 0; k < RIDGES.length; k++) {
		const { low, high, rough, near } = RIDGES[k];
		const row = RIDGES.length - 1 - k;
		const tallest = 0.0016 * (row + 1);
		// No noise lifts a ridge as high as that.
		if (rise > low + (high - low) * 1.25 + tallest) continue;
		const trees = clouds(around * 42, row, 70 + row, 2) * tallest;
		const ridge = low + (high - low) * (clouds(around * rough + row * 17, row, 5 * row, 4) * 1.5 - 0.25);
		if (rise < ridge + trees)
			return mix(mist, mix(hour.ambient[0], WOOD, 0.6), near * (0.4 + 0.6 * (1 - ease(0, 0.05, ridge - rise))));
	}
	return skyAt(hour, way);
}
