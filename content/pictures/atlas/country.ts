// The continent as fields of numbers: where land ends, how high it lies, and what grows there.
// Places are shares of the picture's width and height.

import { clamp, clouds, ease } from "../large/noise";

export type Ground = "meadow" | "wood" | "desert" | "snow" | "heath" | "rock";

/** Towns with the land around them; the client puts its pins on these very spots. */
export const TOWNS = {
	dovezave: { x: 0.531, y: 0.586, ground: "meadow" },
	izlude: { x: 0.594, y: 0.615, ground: "meadow" },
	geffen: { x: 0.359, y: 0.508, ground: "heath" },
	morocc: { x: 0.375, y: 0.762, ground: "desert" },
	payon: { x: 0.625, y: 0.723, ground: "wood" },
	alberta: { x: 0.766, y: 0.752, ground: "wood" },
	aldebaran: { x: 0.531, y: 0.352, ground: "meadow" },
	yuno: { x: 0.391, y: 0.254, ground: "rock" },
	xmas: { x: 0.664, y: 0.176, ground: "snow" },
} as const satisfies Record<string, { x: number; y: number; ground: Ground }>;

/** Land without a town that still has a ground of its own. */
const WILDS: readonly { x: number; y: number; ground: Ground }[] = [
	{ x: 0.45, y: 0.43, ground: "rock" },
	{ x: 0.3, y: 0.33, ground: "rock" },
	{ x: 0.25, y: 0.6, ground: "heath" },
	{ x: 0.33, y: 0.2, ground: "heath" },
	{ x: 0.24, y: 0.27, ground: "wood" },
	{ x: 0.47, y: 0.26, ground: "heath" },
	{ x: 0.25, y: 0.78, ground: "desert" },
	{ x: 0.5, y: 0.8, ground: "desert" },
	{ x: 0.55, y: 0.2, ground: "snow" },
	{ x: 0.72, y: 0.26, ground: "snow" },
	{ x: 0.64, y: 0.4, ground: "wood" },
	{ x: 0.7, y: 0.64, ground: "wood" },
	{ x: 0.45, y: 0.65, ground: "meadow" },
	{ x: 0.44, y: 0.53, ground: "meadow" },
];

/** The coast, clockwise from the north-west. */
const COAST: readonly (readonly [number, number])[] = [
	[0.2, 0.24],
	[0.27, 0.15],
	[0.37, 0.125],
	[0.47, 0.16],
	[0.53, 0.1],
	[0.63, 0.08],
	[0.75, 0.11],
	[0.79, 0.2],
	[0.76, 0.3],
	[0.68, 0.33],
	[0.7, 0.42],
	[0.74, 0.5],
	[0.69, 0.56],
	[0.635, 0.575],
	[0.613, 0.625],
	[0.65, 0.655],
	[0.73, 0.625],
	[0.82, 0.65],
	[0.85, 0.7],
	[0.796, 0.728],
	[0.792, 0.775],
	[0.83, 0.82],
	[0.73, 0.87],
	[0.62, 0.84],
	[0.55, 0.88],
	[0.46, 0.9],
	[0.36, 0.875],
	[0.26, 0.9],
	[0.17, 0.83],
	[0.18, 0.72],
	[0.24, 0.66],
	[0.17, 0.58],
	[0.16, 0.48],
	[0.22, 0.4],
	[0.165, 0.33],
];

const ISLANDS: readonly (readonly [x: number, y: number, r: number])[] = [
	[0.88, 0.56, 0.026],
	[0.9, 0.36, 0.02],
	[0.87, 0.87, 0.03],
	[0.1, 0.42, 0.017],
	[0.09, 0.68, 0.024],
	[0.12, 0.16, 0.022],
];

const HARBOURS = [
	[0.606, 0.62],
	[0.79, 0.75],
] as const;

/** The picture is a quarter wider than high. */
const WIDE = 1.25;

/** The coast's pieces: where each begins, and its way to the next. */
const SHORES = COAST.map(([x, y], i) => {
	const [nextX, nextY] = COAST[(i + 1) % COAST.length];
	const [dx, dy] = [(nextX - x) * WIDE, nextY - y];
	return { x: x * WIDE, y, dx, dy, squared: dx * dx + dy * dy };
});

const far = (dx: number, dy: number): number => Math.sqrt(dx * dx + dy * dy);

/** Distance from the coast, above 0 on land; 0.01 is ten pixels of a thousand. */
export function inland(x: number, y: number): number {
	// The coast keeps still where a harbour lies on it.
	let harbour = 9;
	for (const [hx, hy] of HARBOURS) harbour = Math.min(harbour, far((x - hx) * WIDE, y - hy));
	const rough = (0.035 + 0.075 * ease(0.03, 0.12, harbour)) * (clouds(x * 11, y * 9, 5, 5) - 0.5);
	let nearest = 81;
	let inside = false;
	for (let i = 0; i < SHORES.length; i++) {
		const shore = SHORES[i];
		const [fromX, fromY] = [x * WIDE - shore.x, y - shore.y];
		const t = clamp((fromX * shore.dx + fromY * shore.dy) / shore.squared);
		const [offX, offY] = [fromX - shore.dx * t, fromY - shore.dy * t];
		nearest = Math.min(nearest, offX * offX + offY * offY);
		if (fromY < 0 !== fromY < shore.dy && fromX < (fromY / shore.dy) * shore.dx) inside = !inside;
	}
	let reach = inside ? Math.sqrt(nearest) : -Math.sqrt(nearest);
	for (const [ix, iy, r] of ISLANDS) reach = Math.max(reach, r - far((x - ix) * WIDE, y - iy));
	return reach + rough;
}

const PLACES = [...Object.values(TOWNS), ...WILDS];
const GROUNDS = [...new Set(PLACES.map(({ ground }) => ground))];
const PULLS = PLACES.map(({ x, y, ground }) => ({ x, y, ground: GROUNDS.indexOf(ground) }));
const pull = new Float64Array(GROUNDS.length);

/** The two strongest grounds at a spot, and the share of the first. */
export function groundsAt(x: number, y: number): { first: Ground; second: Ground; share: number } {
	const wx = x + 0.07 * (clouds(x * 9, y * 8, 31) - 0.5);
	const wy = y + 0.07 * (clouds(x * 9, y * 8, 47) - 0.5);
	pull.fill(0);
	for (let i = 0; i < PULLS.length; i++) {
		const place = PULLS[i];
		const away = 0.02 + far((place.x - wx) * WIDE, place.y - wy);
		const squared = away * away;
		pull[place.ground] += 1 / (squared * squared * away);
	}
	let [first, second] = pull[0] < pull[1] ? [1, 0] : [0, 1];
	for (let i = 2; i < pull.length; i++)
		if (pull[i] > pull[first]) [first, second] = [i, first];
		else if (pull[i] > pull[second]) second = i;
	const share = ease(0.3, 0.7, pull[first] / (pull[first] + pull[second]));
	return { first: GROUNDS[first], second: GROUNDS[second], share };
}

/** Rolling land, for its light and shade. */
export const swell = (x: number, y: number): number => clouds(x * 26, y * 21, 71, 3);

/** Rivers run from the hills to the sea. */
export const RIVERS: readonly (readonly (readonly [number, number])[])[] = [
	[
		[0.46, 0.4],
		[0.495, 0.45],
		[0.485, 0.5],
		[0.505, 0.54],
		[0.497, 0.59],
		[0.53, 0.635],
		[0.575, 0.65],
		[0.62, 0.645],
	],
	[
		[0.32, 0.36],
		[0.29, 0.42],
		[0.3, 0.47],
		[0.25, 0.52],
		[0.2, 0.53],
		[0.15, 0.55],
	],
	[
		[0.59, 0.3],
		[0.6, 0.35],
		[0.65, 0.37],
		[0.71, 0.36],
	],
];

/** Roads between the towns. */
export const ROADS: readonly (readonly (readonly [number, number])[])[] = [
	[
		[0.521, 0.6],
		[0.47, 0.592],
		[0.43, 0.55],
		[0.372, 0.52],
	],
	[
		[0.535, 0.572],
		[0.555, 0.52],
		[0.54, 0.45],
		[0.535, 0.37],
	],
	[
		[0.522, 0.345],
		[0.48, 0.31],
		[0.44, 0.29],
		[0.402, 0.268],
	],
	[
		[0.545, 0.3],
		[0.58, 0.25],
		[0.61, 0.205],
		[0.652, 0.186],
	],
	[
		[0.52, 0.608],
		[0.46, 0.68],
		[0.44, 0.74],
		[0.39, 0.768],
	],
	[
		[0.545, 0.597],
		[0.565, 0.612],
		[0.586, 0.624],
	],
	[
		[0.585, 0.632],
		[0.59, 0.67],
		[0.61, 0.718],
	],
	[
		[0.64, 0.735],
		[0.69, 0.75],
		[0.73, 0.74],
		[0.754, 0.756],
	],
];
