// The light of an hour: sky, glow on the walls, candles behind windows, haze over far roofs.

import { unit, type Vec } from "../../drawing/space";
import { latticeValue } from "../../world/random";
import { p } from "../drawing/point";
import type { Land } from "./land";
import { clamp, clouds, ease } from "./noise";
import type { Seen } from "./view";

type Light = [number, number, number];

const LINEAR = Float32Array.from({ length: 256 }, (_, i) => (i / 255) ** 2.2);
const lights = new Map<string, Light>();
/** Asked for at every pixel, so each colour is read once. */
function light(hex: string): Light {
	let known = lights.get(hex);
	if (!known) {
		const n = Number.parseInt(hex.slice(1), 16);
		known = [LINEAR[n >> 16], LINEAR[(n >> 8) & 255], LINEAR[n & 255]];
		lights.set(hex, known);
	}
	return known;
}
const mix = (a: Light, b: Light, t: number): Light => [
	a[0] + (b[0] - a[0]) * t,
	a[1] + (b[1] - a[1]) * t,
	a[2] + (b[2] - a[2]) * t,
];

interface Hour {
	/** Where the sun stands or has gone down. */
	sun: Vec;
	/** Colours of the sky from the horizon up, and what the horizon turns to near the sun. */
	sky: readonly [height: number, colour: string][];
	blaze: string;
	cloud: readonly [shade: string, lit: string];
	water: string;
	ambient: readonly [above: string, below: string];
	beam: string;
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
		[-0.2, "#8a5a80"],
		[0, "#e88a78"],
		[0.03, "#c96e86"],
		[0.08, "#7d5594"],
		[0.15, "#414586"],
		[0.27, "#20285e"],
	],
	blaze: "#ffb05e",
	cloud: ["#54478a", "#ff9c80"],
	water: "#1f3f66",
	ambient: ["#3f4a94", "#352a50"],
	beam: "#ff7a48",
	beamPower: 0.62,
	night: 1,
	haze: 1000,
	exposure: 1.9,
};

export const MORNING: Hour = {
	sun: unit([-0.5, 0.62, -0.45]),
	sky: [
		[-0.2, "#ffe2b4"],
		[0, "#ffe9c4"],
		[0.04, "#f6dcb8"],
		[0.1, "#a9d4e2"],
		[0.2, "#5fa9d8"],
		[0.5, "#2f78c0"],
	],
	blaze: "#fff0c8",
	cloud: ["#c4cfe2", "#ffffff"],
	water: "#2f94b0",
	ambient: ["#a9bfe6", "#8f7f86"],
	beam: "#ffe2a4",
	beamPower: 1.05,
	night: 0,
	haze: 760,
	exposure: 1.42,
};

function skyAt(hour: Hour, way: Vec): Light {
	const [x, y, z] = way;
	const steps = hour.sky;
	let colour = light(steps[steps.length - 1][1]);
	for (let i = 0; i + 1 < steps.length; i++)
		if (y < steps[i + 1][0]) {
			colour = mix(light(steps[i][1]), light(steps[i + 1][1]), ease(steps[i][0], steps[i + 1][0], y));
			break;
		}
	const flat = Math.hypot(x, z) || 1;
	const near = (x * hour.sun[0] + z * hour.sun[2]) / (flat * Math.hypot(hour.sun[0], hour.sun[2]));
	colour = mix(colour, light(hour.blaze), clamp((near + 0.35) / 1.35) ** 2 * Math.exp(-Math.max(0, y) * 7) * 0.95);
	const around = Math.atan2(x, z);
	const high = Math.max(0.02, y);
	const wisp = clouds(around * 5 + 3, Math.log(high) * 3.4, 21, 5);
	const cover = ease(0.5, 0.74, wisp) * ease(0, 0.05, y) * (1 - ease(0.3, 0.6, y)) * 0.85;
	if (cover > 0) {
		const under = ease(
			0.02,
			0.2,
			clouds(around * 5 + 3, Math.log(high) * 3.4, 21, 5) -
				clouds(around * 5 + 3 - 0.1 * Math.sign(hour.sun[0]), Math.log(high) * 3.4 - 0.3, 21, 5) +
				0.1,
		);
		colour = mix(
			colour,
			mix(light(hour.cloud[0]), light(hour.cloud[1]), under * (0.35 + 0.65 * clamp((near + 1) / 2))),
			cover,
		);
	}
	return colour;
}

/** Woods and hills beyond the edge of the map: rows of ridges, mist lying between them. */
const RIDGES = [
	{ low: 0.004, high: 0.06, rough: 0.55, near: 0.34 },
	{ low: -0.02, high: 0.026, rough: 0.9, near: 0.5 },
	{ low: -0.045, high: -0.012, rough: 1.4, near: 0.66 },
	{ low: -0.08, high: -0.046, rough: 2.2, near: 0.8 },
] as const;

function hillsAt(hour: Hour, way: Vec, sky: Light, mist: Light): Light {
	const around = Math.atan2(way[0], way[2]) * 9;
	const flat = Math.hypot(way[0], way[2]) || 1;
	const rise = way[1] / flat;
	let colour = sky;
	const wood = mix(light(hour.ambient[0]), light("#1d3350"), 0.6);
	RIDGES.forEach(({ low, high, rough, near }, row) => {
		const trees = clouds(around * 42, row, 70 + row, 2) * 0.0016 * (row + 1);
		const ridge = low + (high - low) * (clouds(around * rough + row * 17, row, 5 * row, 4) * 1.5 - 0.25);
		if (rise < ridge + trees) colour = mix(mist, wood, near * (0.4 + 0.6 * (1 - ease(0, 0.05, ridge - rise))));
	});
	return colour;
}

/** Light as numbers without an upper end; `glow` holds what shines by itself. */
export interface Lit {
	width: number;
	height: number;
	colour: Float32Array;
	glow: Float32Array;
}

/** Two by two samples make one pixel of the result. */
export function lit(seen: Seen, land: Land, hour: Hour): Lit {
	const { width: w, height: h, depth, paint, normal, eye, right, up, ahead, focal } = seen;
	const direct = new Float32Array(w * h * 3);
	const above = light(hour.ambient[0]);
	const below = light(hour.ambient[1]);
	const beam = light(hour.beam);
	const width = w >> 1;
	const height = h >> 1;
	const result: Lit = {
		width,
		height,
		colour: new Float32Array(width * height * 3),
		glow: new Float32Array(width * height * 3),
	};
	const wayTo = (x: number, y: number): Vec => {
		const [a, b] = [(x + 0.5 - w / 2) / focal, (h / 2 - y - 0.5) / focal];
		return [
			ahead[0] + right[0] * a + up[0] * b,
			ahead[1] + right[1] * a + up[1] * b,
			ahead[2] + right[2] * a + up[2] * b,
		];
	};

	// Haze takes the colour of the horizon behind it.
	const HORIZON = 720;
	const horizon = Array.from({ length: HORIZON }, (_, i): Light => {
		const around = (i / HORIZON) * 2 * Math.PI - Math.PI;
		return skyAt(hour, [Math.sin(around), 0.015, Math.cos(around)]);
	});
	const hazeTowards = (way: Vec): Light =>
		horizon[Math.floor(((Math.atan2(way[0], way[2]) + Math.PI) / (2 * Math.PI)) * HORIZON) % HORIZON];

	if (hour.night)
		for (const lamp of land.lamps) {
			const away: Vec = [lamp[0] - eye.at[0], lamp[1] - eye.at[1], lamp[2] - eye.at[2]];
			const z = away[0] * ahead[0] + away[1] * ahead[1] + away[2] * ahead[2];
			if (z < 4) continue;
			const px = w / 2 + ((away[0] * right[0] + away[1] * right[1] + away[2] * right[2]) / z) * focal;
			const py = h / 2 - ((away[0] * up[0] + away[1] * up[1] + away[2] * up[2]) / z) * focal;
			const reach = (13 / z) * focal;
			for (let y = Math.max(0, Math.floor(py - reach)); y < Math.min(h, py + reach); y++)
				for (let x = Math.max(0, Math.floor(px - reach)); x < Math.min(w, px + reach); x++) {
					const at = y * w + x;
					if (!depth[at]) continue;
					const way = wayTo(x, y);
					const d = depth[at];
					const far = Math.hypot(
						eye.at[0] + way[0] * d - lamp[0],
						eye.at[1] + way[1] * d - lamp[1],
						eye.at[2] + way[2] * d - lamp[2],
					);
					if (far > 13) continue;
					const power = ((1 - far / 13) ** 2 * 1.5) / (1 + (far / 3.4) ** 2);
					direct[at * 3] += power;
					direct[at * 3 + 1] += power * 0.56;
					direct[at * 3 + 2] += power * 0.2;
				}
		}

	/** What one sample shows, and whether it shines by itself. */
	const sample = (at: number, raw: Vec): [Light, boolean] => {
		const d = depth[at];
		const kind = paint[at * 4 + 3];
		let colour: Light = [0, 0, 0];
		const shines = hour.night > 0 && (kind === 2 || kind === 3);
		if (kind === 1) {
			const [wx, wz] = [eye.at[0] + raw[0] * d, eye.at[2] + raw[2] * d];
			const ripple = (clouds(wx * 0.3, wz * 1.1, 3, 3) - 0.5) * 0.3;
			const mirrored = skyAt(hour, unit([raw[0] + ripple * 0.3, Math.abs(raw[1]) + 0.03 + ripple * 0.4, raw[2]]));
			colour = mix(mirrored, light(hour.water), 0.4);
		} else if (shines) {
			const pane = LINEAR[paint[at * 4 + 1]] * 1.3 + 0.5;
			const [r, g, b] = [0, 1, 2].map((c) => LINEAR[paint[at * 4 + c]]);
			colour = kind === 2 ? [1.7 * pane, 0.78 * pane, 0.2 * pane] : [1.2 * r + 0.4, 0.8 * g + 0.16, 0.5 * b + 0.04];
		} else {
			const [nx, ny, nz] = [normal[at * 3] / 127, normal[at * 3 + 1] / 127, normal[at * 3 + 2] / 127];
			const facing = Math.max(0, nx * hour.sun[0] + ny * hour.sun[1] + nz * hour.sun[2]);
			const shade = kind === 4 ? land.shadeAt(eye.at[0] + raw[0] * d, eye.at[2] + raw[2] * d) : 0;
			for (let c = 0; c < 3; c++) {
				const fall =
					(below[c] + (above[c] - below[c]) * (ny * 0.5 + 0.5)) * (1 - shade * 0.4) +
					beam[c] * hour.beamPower * (facing + 0.07) * (1 - shade * 0.85) +
					direct[at * 3 + c];
				colour[c] = LINEAR[paint[at * 4 + c]] * fall;
			}
		}
		const hidden = (1 - Math.exp(-Math.max(0, d - 90) / hour.haze)) * (shines ? 0.5 : 1);
		return [mix(colour, hazeTowards(raw), hidden * 0.86), shines];
	};

	for (let y = 0; y < height; y++)
		for (let x = 0; x < width; x++) {
			const to = (y * width + x) * 3;
			let sky: Light | undefined;
			for (let corner = 0; corner < 4; corner++) {
				const dx = corner & 1;
				const dy = corner >> 1;
				const at = (y * 2 + dy) * w + x * 2 + dx;
				const raw = wayTo(x * 2 + dx, y * 2 + dy);
				if (!depth[at] && !sky) {
					const way = unit(raw);
					sky = hillsAt(hour, way, skyAt(hour, way), hazeTowards(way));
				}
				const [colour, shines] = depth[at] ? sample(at, raw) : [sky as Light, false];
				for (let c = 0; c < 3; c++) {
					result.colour[to + c] += colour[c] / 4;
					if (shines) result.glow[to + c] += colour[c] / 4;
				}
			}
		}
	if (hour.night) stars(result, seen);
	return result;
}

function stars(picture: Lit, { depth, width: w }: Seen): void {
	const { width, height, colour, glow } = picture;
	for (let i = 0; i < 420; i++) {
		// The first one is the evening star.
		const x = Math.floor((i ? latticeValue(i, 1, 77) : 0.815) * width);
		const y = Math.floor((i ? latticeValue(i, 2, 77) ** 1.7 * 0.42 : 0.135) * height);
		if (depth[y * 2 * w + x * 2]) continue;
		const power = i ? latticeValue(i, 3, 77) ** 5 * 0.9 * (1 - y / (height * 0.44)) + 0.05 : 5;
		const long = i ? (power > 0.5 ? 5 : power > 0.34 ? 2 : 0) : 22;
		for (let k = -long; k <= long; k++)
			for (const [dx, dy] of k ? [p(k, 0), p(0, k)] : [[0, 0]]) {
				const [px, py] = [x + dx, y + dy];
				if (px < 0 || py < 0 || px >= width || py >= height) continue;
				const fade = (power * 1.4) / (1 + k * k * 0.7);
				const at = (py * width + px) * 3;
				for (let c = 0; c < 3; c++) {
					colour[at + c] += fade * [1, 0.95, 0.85][c];
					if (long > 2) glow[at + c] += fade * [0.5, 0.5, 0.6][c];
				}
			}
	}
}
