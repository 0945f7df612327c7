// The map of the world as a traveller's painting: washes of colour, lit from the upper left, with small models on it.

import type { Colour } from "../../drawing/materials";
import { type Chance, chance } from "../../world/random";
import { Bench } from "../drawing/bench";
import { painted } from "../drawing/painted";
import { Picture } from "../drawing/picture";
import { clamp, clouds, ease } from "../large/noise";
import { type Ground, groundsAt, inland, RIVERS, ROADS, swell, TOWNS } from "./country";
import { brig, cog, dune, fir, type Model, mountain, palm, rose, TOWN_MODELS, tree } from "./landmarks";

/**
 * Width over height must stay 1.25, the factor by which x is stretched here and in the country's
 * distances.
 */
const WIDTH = 1280;
const HEIGHT = 1024;

const WASH: Record<Ground, readonly [light: Colour, deep: Colour]> = {
	meadow: [
		[196, 214, 122],
		[142, 180, 92],
	],
	wood: [
		[150, 186, 98],
		[104, 150, 84],
	],
	desert: [
		[244, 216, 150],
		[222, 180, 112],
	],
	snow: [
		[246, 248, 250],
		[206, 220, 236],
	],
	heath: [
		[198, 196, 140],
		[160, 158, 120],
	],
	rock: [
		[208, 190, 156],
		[172, 146, 124],
	],
};
const SHORE: Colour = [250, 228, 176];
const INK: Colour = [92, 62, 62];
const SHALLOW: Colour = [150, 214, 208];
const DEEP: Colour = [74, 138, 168];
const FOAM: Colour = [236, 250, 240];

const melt = (a: Colour, b: Colour, t: number): Colour => [
	a[0] + (b[0] - a[0]) * t,
	a[1] + (b[1] - a[1]) * t,
	a[2] + (b[2] - a[2]) * t,
];

type Line = readonly (readonly [number, number])[];

/**
 * x and dx are stretched by 1.25, so every length counts in picture heights, whichever way a piece
 * runs.
 */
interface Piece {
	/** Where it begins, its way to the next, and how long the line is up to here. */
	x: number;
	y: number;
	dx: number;
	dy: number;
	/**
	 * Length of this piece alone. It may not be 0, as it would be with the same point twice in a
	 * row, because `along` divides by its square.
	 */
	long: number;
	way: number;
}

/**
 * A line of n points gives n - 1 pieces. `way` starts again at 0 for each line: the first road's
 * first piece is about 0.064 long, so its second begins at way 0.064.
 */
function piecesOf(lines: readonly Line[]): Piece[] {
	return lines.flatMap((line) => {
		let way = 0;
		return line.slice(1).map(([bx, by], i) => {
			const [ax, ay] = line[i];
			const [dx, dy] = [(bx - ax) * 1.25, by - ay];
			const piece = { x: ax * 1.25, y: ay, dx, dy, long: Math.hypot(dx, dy), way };
			way += piece.long;
			return piece;
		});
	});
}
const STREAMS = piecesOf(RIVERS);
const TRACKS = piecesOf(ROADS);

/** How far the nearest of some lines is, and how far along it that is. */
function along(pieces: readonly Piece[], [x, y]: readonly [number, number]): { far: number; way: number } {
	// A spot more than one picture height from every piece keeps far 1 and way 0. Callers compare
	// with far smaller distances, so that does no harm.
	let squared = 1;
	let nearest = 0;
	for (let i = 0; i < pieces.length; i++) {
		const piece = pieces[i];
		const [fromX, fromY] = [x * 1.25 - piece.x, y - piece.y];
		// The share of the piece at which the spot lies nearest, kept between its two ends.
		const t = clamp((fromX * piece.dx + fromY * piece.dy) / piece.long ** 2);
		const [offX, offY] = [fromX - piece.dx * t, fromY - piece.dy * t];
		const away = offX * offX + offY * offY;
		if (away >= squared) continue;
		squared = away;
		nearest = piece.way + t * piece.long;
	}
	return { far: Math.sqrt(squared), way: nearest };
}

/** Rivers and roads wind: this is where a spot lies beside their straight pieces. */
const winding = (x: number, y: number): readonly [number, number] => [
	x + 0.012 * (clouds(x * 40, y * 32, 91, 2) - 0.5),
	y + 0.012 * (clouds(x * 40, y * 32, 97, 2) - 0.5),
];

/** Rivers grow on their way. */
function riverNear(spot: readonly [number, number]): number {
	const { far, way } = along(STREAMS, spot);
	// The divisor grows from 0.6 at the source to 1.5 once the way reaches 0.3. A limit of 0.0042
	// thus means about 2.6 pixels to each side at first and 6.5 further down.
	return far / (0.6 + 3 * Math.min(0.3, way));
}

/**
 * `out` is the distance from the coast, counted positive at sea. The rings lie about 8, 19 and 34
 * pixels out and fade within some 1.6 pixels to either side.
 */
function seaColour(x: number, y: number, out: number): Colour {
	let colour = melt(SHALLOW, DEEP, ease(0, 0.09, out + 0.03 * (clouds(x * 8, y * 7, 11) - 0.5)));
	// Rings that echo the coast, as engravers draw them.
	for (const [at, strength] of [
		[0.008, 0.85],
		[0.019, 0.5],
		[0.033, 0.28],
	])
		colour = melt(colour, FOAM, strength * (1 - clamp(Math.abs(out - at) / 0.0016)));
	// The noise runs faster down than across, which draws it out into flat streaks like waves.
	return melt(colour, [255, 255, 255], 0.05 * clouds(x * 60, y * 200, 19, 2));
}

const washed = (ground: Ground, relief: number): Colour => melt(WASH[ground][1], WASH[ground][0], relief);

function landColour(x: number, y: number, depth: number): Colour {
	// Compares the land to the upper left with that to the lower right. Level ground gives 0.5;
	// where it rises towards the lower right it faces the light and gets more, so a difference of
	// -0.1 gives 0.74.
	const relief = clamp((swell(x - 0.004, y - 0.005) - swell(x + 0.004, y + 0.005)) * -2.4 + 0.5);
	const { first, second, share } = groundsAt(x, y);
	let colour = melt(washed(second, relief), washed(first, relief), share);
	// Pure beach up to about 3 pixels inland, the ground's own colour from 12.
	colour = melt(SHORE, colour, ease(0.003, 0.012, depth));
	const spot = winding(x, y);
	const river = riverNear(spot);
	// Water replaces the ground's colour, and a thin band beside it is inked as the bank. The road
	// comes afterwards and so runs across rivers.
	if (river < 0.0042) colour = melt(SHALLOW, DEEP, 0.35);
	else if (river < 0.0058) colour = melt(colour, INK, 0.3);
	const road = along(TRACKS, spot);
	// Dashes repeat every 1/90 of the height, about 11 pixels, of which 60 in 100 are inked.
	if (road.far < 0.0021 && (road.way * 90) % 1 < 0.6) colour = melt(colour, INK, 0.72);
	return melt(colour, INK, 0.75 * (1 - clamp(depth / 0.0022)));
}

function ground(): { picture: Picture; depth: Float32Array } {
	const picture = new Picture(WIDTH, HEIGHT);
	const depth = new Float32Array(WIDTH * HEIGHT);
	for (let py = 0; py < HEIGHT; py++)
		for (let px = 0; px < WIDTH; px++) {
			const [x, y] = [(px + 0.5) / WIDTH, (py + 0.5) / HEIGHT];
			const d = inland(x, y);
			// Kept row by row for `growth`, which finds a pixel by the same sum and needn't work
			// out the coast again.
			depth[py * WIDTH + px] = d;
			const colour = d > 0 ? landColour(x, y, d) : seaColour(x, y, -d);
			// Paper grain and a warm, darker rim.
			const grain = (clouds(px / 2.3, py / 2.3, 3, 2) - 0.5) * 0.05;
			const edge = ease(0.4, 0.72, Math.hypot((x - 0.5) * 1.02, y - 0.5)) * 0.34;
			const paper = melt(melt(colour, [60, 40, 70], edge), [255, 250, 235], Math.max(grain, 0));
			// The client shows it on black; the sea ends there without a seam.
			const seen = ease(0, 44, Math.min(px, py, WIDTH - 1 - px, HEIGHT - 1 - py));
			picture.dot(px, py, melt([0, 0, 0], paper, seen));
		}
	return { picture, depth };
}

/**
 * x and y are the pixel where the model stands, not a corner of its picture.
 */
interface Stamp {
	x: number;
	y: number;
	picture: Picture;
}

const SCALE = 1.5;

/**
 * Each model gets a fresh bench and a frame of 56 by 54 units; what reaches further is cut off. At
 * scale 1.7 that is 96 by 92 pixels. The model's origin lies 0.78 of the way down, and `worldMap`
 * uses the same share to set it on its spot.
 */
function drawn(model: Model, scale = SCALE, pitch = 24): Picture {
	const bench = new Bench();
	model(bench);
	const [width, height] = [Math.ceil(56 * scale), Math.ceil(54 * scale)];
	return painted(bench.sculpture.solids, {
		width,
		height,
		scale,
		x: width / 2,
		y: height * 0.78,
		pitch,
		line: 1.1,
	});
}

/**
 * Painted once for each kind; the many stamps then share these pictures.
 */
function variants(models: readonly Model[], scale: number): Picture[] {
	return models.map((model) => drawn(model, scale));
}

/** Scatters what grows on each ground, away from towns, their names, rivers and the shore. */
function growth(depth: Float32Array, random: Chance): Stamp[] {
	// Each share is the chance that a free spot gets something from that row. Listing a model
	// twice makes it likelier: two of three desert stamps are dunes.
	const kinds: Record<Ground, readonly [share: number, pictures: Picture[]][]> = {
		meadow: [[0.3, variants([(b) => tree(b), (b) => tree(b, "#8aba4e"), (b) => tree(b, "#f0a8b4")], 1.35)]],
		wood: [
			[
				0.95,
				variants([(b) => tree(b, "#5a9a48"), (b) => fir(b), (b) => tree(b, "#7aa842"), (b) => fir(b, "#3f7a52")], 1.5),
			],
		],
		desert: [[0.3, variants([dune, dune, palm], 1.5)]],
		snow: [
			[0.42, variants([(b) => fir(b, "#a8c8c4"), (b) => fir(b, "#7fa8a4")], 1.4)],
			[0.12, variants([(b) => mountain(b, "#b4c0d4", "#ffffff"), (b) => mountain(b, "#a4b2cc", "#ffffff", -1.6)], 2.1)],
		],
		heath: [[0.4, variants([(b) => tree(b, "#b8944a"), (b) => tree(b, "#a8a052"), (b) => tree(b, "#c9743a")], 1.35)]],
		rock: [
			[
				0.62,
				variants(
					[
						(b) => mountain(b, "#b48f74", "#f2ead8"),
						(b) => mountain(b, "#a07e70", "#f2ead8", -2),
						(b) => mountain(b, "#bd9a72", "#f6f0e0", 1.6),
					],
					2.3,
				),
			],
		],
	};
	const pieces: Stamp[] = [];
	for (let tries = 0; tries < 9000; tries++) {
		// All four numbers are drawn before any spot is turned down, so a changed rule below
		// leaves the places of later tries as they were.
		const [x, y] = [random(), random()];
		const [px, py] = [Math.floor(x * WIDTH), Math.floor(y * HEIGHT)];
		const luck = random();
		const choice = random();
		const spot = winding(x, y);
		// The sea has negative depth and drops out here too. `winding` must be the same as in
		// `landColour`, or plants would stand in the painted rivers.
		if (depth[py * WIDTH + px] < 0.018 || riverNear(spot) < 0.012 || along(TRACKS, spot).far < 0.01) continue;
		const near = Object.values(TOWNS).some(
			(town) => Math.abs(town.x - x) * WIDTH < 56 && y - town.y < 0.035 && y - town.y > -0.055,
		);
		if (near) continue;
		const { first: kind } = groundsAt(x, y);
		// In snow, luck below 0.42 gives a fir, up to 0.54 a mountain, and above that the spot
		// stays empty.
		const row = kinds[kind][luck < kinds[kind][0][0] || kinds[kind].length < 2 ? 0 : 1];
		if (luck > kinds[kind].reduce((sum, [share]) => sum + share, 0)) continue;
		// Mountains need 33 pixels, the rest 13. Only the newcomer's room counts, so a tree may
		// stand closer to a mountain than a mountain to a tree.
		const room = kind === "rock" || row !== kinds[kind][0] ? 33 : 13;
		if (pieces.some((other) => Math.hypot(other.x - px, (other.y - py) * 1.5) < room)) continue;
		pieces.push({ x: px, y: py, picture: row[1][Math.floor(choice * row[1].length)] });
	}
	return pieces;
}

/**
 * The ground comes first, since `growth` reads its depth. Plants, towns and ships are then
 * gathered in one list, so that they can cover one another.
 */
export function worldMap(): Picture {
	const { picture, depth } = ground();
	const pieces = growth(depth, chance(77));
	for (const [name, { x, y }] of Object.entries(TOWNS))
		pieces.push({ x: x * WIDTH, y: y * HEIGHT + 10, picture: drawn(TOWN_MODELS[name], 1.7) });
	for (const [x, y, model] of [
		[0.668, 0.606, cog],
		[0.828, 0.758, cog],
		[0.9, 0.7, brig],
		[0.12, 0.33, brig],
		[0.84, 0.46, cog],
		[0.3, 0.955, cog],
	] as const)
		pieces.push({ x: x * WIDTH, y: y * HEIGHT, picture: drawn(model, 1.9, 10) });
	// From top to bottom, so what stands lower in the picture, and thus nearer, covers what is
	// behind it.
	for (const piece of pieces.sort((a, b) => a.y - b.y))
		picture.lay(
			piece.picture,
			Math.round(piece.x - piece.picture.width / 2),
			Math.round(piece.y - piece.picture.height * 0.78),
		);
	// Drawn without pitch, as it lies flat on the paper, and laid last so that no stamp covers it.
	const compass = drawn(rose, 4.4, 0);
	picture.lay(compass, Math.round(WIDTH * 0.115 - compass.width / 2), Math.round(HEIGHT * 0.9 - compass.height * 0.78));
	return picture;
}
