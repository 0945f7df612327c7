// Everything that is laid over the ground in bands: streets, lanes, rings of a square, boards, ploughed beds.
// The picture joins its own left and right edge, so a band runs on for as long as a street does.
import { between, type Chance, chance, pick, smoothNoise } from "../random";
import { paintStones, pebbles } from "./ground-surfaces";
import { paintedOnce } from "./painted-once";
import { type Colour, DAYLIGHT, hex, lit, mix, Picture, ramp } from "./picture";

const SIZE = 1024;
/** Pixels of one walkable cell. */
const SCALE = 32;
/** Cells after which every band repeats. */
export const BAND_LENGTH = SIZE / SCALE;

/**
 * Their order is the order from top to foot in the sheet. The widths add up to 31.75 cells, or
 * 1016 of 1024 rows, so just 8 rows are left for a wider or further band.
 */
const BANDS = ["soil", "dirt", "cobble", "flags", "kerb", "setts", "boards"] as const;
export type Band = (typeof BANDS)[number];

/** How wide each band is painted, in cells. */
const WIDTH: Record<Band, number> = { soil: 3, dirt: 7, cobble: 10, flags: 4, kerb: 0.75, setts: 3, boards: 4 };

interface BandPlace {
	/** Top and foot of the band in the picture, from 0 to 1. */
	from: number;
	to: number;
	/**
	 * In cells, unlike the two shares above.
	 */
	width: number;
}

/**
 * Stacks the bands without gaps. Soil takes rows 0 to 95 and so runs from 0.5 / 1024 to 95.5 /
 * 1024; dirt begins at row 96. The painter below uses the same places, so mesh and picture agree.
 */
export function bandPlaces(): Record<Band, BandPlace> {
	let at = 0;
	const places = {} as Record<Band, BandPlace>;
	for (const band of BANDS) {
		const tall = WIDTH[band] * SCALE;
		// Half a pixel in, so that no band shows its neighbour's edge.
		places[band] = { from: (at + 0.5) / SIZE, to: (at + tall - 0.5) / SIZE, width: WIDTH[band] };
		at += tall;
	}
	return places;
}

/** What creeps over the edges of streets. */
export type Fringe = "meadow" | "sand";

interface Growth {
	/**
	 * The first tone also colours the cleared edge in fray, so its place in the list matters.
	 */
	tones: readonly Colour[];
	/** The shade that it throws on the street. */
	under: Colour;
	/** Pixels that a blade stands up, at least and at most. */
	blades: readonly [number, number];
}

const GROWTH: Record<Fringe, Growth> = {
	meadow: {
		tones: [hex("#6a8a38"), hex("#7c9c40"), hex("#8fae49"), hex("#a9bf58")],
		under: hex("#5d5a34"),
		blades: [3, 8],
	},
	sand: {
		tones: [hex("#d8bd84"), hex("#dcc38c"), hex("#e3ca93"), hex("#d3b67c")],
		under: hex("#b3925f"),
		blades: [1, 3],
	},
};

/** Grass or sand comes over both long edges in an uneven line. */
function fray(picture: Picture, random: Chance, depth: number, seed: number, { tones, under, blades }: Growth): void {
	const { width, height } = picture;
	// How far the growth reaches in at a column: a base of 5 pixels plus two waves, one broad and
	// one fine. Their 9 and 34 steps are whole numbers across the width and are passed on as the
	// repeat, so the line meets itself at the sides.
	const line = (x: number): number =>
		(smoothNoise((x / width) * 9, seed, seed, 9) * 0.55 + smoothNoise((x / width) * 34, seed, seed + 1, 34) * 0.45) *
			depth +
		5;
	for (const foot of [false, true])
		for (let x = 0; x < width; x++) {
			// Shifted by half the width, so that the two edges do not mirror each other.
			const edge = line(foot ? x + width / 2 : x);
			for (let d = 0; d < edge + 7; d++) {
				const y = foot ? height - 1 - d : d;
				// Cleared pixels still get the growth's colour, so smoothing at the edge does not
				// pull in the colour of the street. Inside the line, 7 pixels of shade fade from
				// half strength to nothing.
				if (d < edge) picture.touch(x, y, tones[0] as Colour, 1, 0);
				else picture.touch(x, y, under, 0.5 * (1 - (d - edge) / 7));
			}
		}
	// A second pass, since the blades must lie over the cleared strip and make it solid again
	// where they stand. 320 are set on each edge.
	for (const foot of [false, true])
		for (let k = 0; k < width / 3.2; k++) {
			const x = random() * width;
			// Has to use the same shift as above, or the blades would leave the line; the
			// remainder brings columns past the right side back in.
			const edge = line(((foot ? x + width / 2 : x) + width) % width);
			const y = foot ? height - 1 - edge : edge;
			const long = between(random, ...blades);
			const tone = pick(random, tones);
			const lean = between(random, -3, 3);
			// The lean grows with the square of the height, so a blade bends mostly at its tip,
			// while it also gets thinner and lighter.
			for (let t = 0; t < long; t++)
				picture.dab(
					x + (lean * t * t) / (long * long),
					// Blades stand up on the screen whichever edge they grow on.
					Math.max(1, Math.min(height - 2, y + 2 - t)),
					1.9 * (1 - t / long) + 0.5,
					0.9,
					0,
					lit(tone, 0.86 + (t / long) * 0.3),
					1,
					0.3,
					255,
				);
		}
}

function earth(height: number, growth: Growth): Picture {
	const picture = new Picture(SIZE, height);
	const random = chance(41);
	picture.fill((x, y) => {
		// 1 along the middle and about 0.37 a fifth of the height away from it, which leaves a
		// paler trodden strip.
		const worn = Math.exp(-(((y / height - 0.5) / 0.2) ** 2));
		const tone = mix(hex("#b98f5b"), hex("#cfa871"), worn * 0.7);
		return mix(tone, hex("#ad8253"), smoothNoise((x / SIZE) * 40, y / 26, 5, 40) * 0.5);
	});
	picture.mottle(random, 420, 16, [hex("#d2ad75"), hex("#b28656"), hex("#cda26a")], 0.34);
	for (let k = 0; k < 260; k++)
		picture.dab(
			random() * SIZE,
			between(random, 20, height - 20),
			between(random, 5, 16),
			1.5,
			between(random, -0.2, 0.2),
			pick(random, [hex("#dcb981"), hex("#a67d50")]),
			0.4,
			0.7,
		);
	pebbles(picture, random, 120, 4.2, [hex("#d8bf94"), hex("#bfa07a"), hex("#cdb38c")], hex("#8d6846"));
	// Comes last, so that stones and patches near the edges are cleared along with the soil.
	fray(picture, random, 17, 3, growth);
	return picture;
}

function ploughed(height: number, growth: Growth): Picture {
	const picture = new Picture(SIZE, height);
	const random = chance(23);
	const rows = 3;
	picture.fill((_x, y) => {
		// One full wave for each of the three rows. At 96 pixels a row is 32 tall, lightest 8
		// pixels down and darkest at 24; the plants stand at 0.3 of a row, close to the ridge.
		const t = (y / height) * rows;
		return mix(hex("#66442e"), hex("#946a4a"), 0.5 + 0.5 * Math.sin((t - Math.floor(t)) * Math.PI * 2));
	});
	picture.mottle(random, 300, 8, [hex("#7d573b"), hex("#a0754f"), hex("#5f402c")], 0.4);
	const leaves = [hex("#83b04c"), hex("#9cc25a"), hex("#6fa04a")];
	for (let row = 0; row < rows; row++)
		for (let x = 8; x < SIZE; x += 20) {
			const px = x + between(random, -2, 2);
			const y = ((row + 0.3) / rows) * height;
			// The crop changes every 128 pixels and comes round again after three stretches. The
			// first kind also gets an orange dab, so both lines must use the same count.
			const leaf = leaves[Math.floor(x / 128) % 3] as Colour;
			picture.dab(px + 1, y + 3, 6, 3.5, 0, hex("#4f3726"), 0.6, 0.5);
			for (let p = 0; p < 6; p++) {
				// Six leaves about a sixth of a turn apart, each moved a little by chance.
				const a = p * 1.05 + random();
				const tone = lit(leaf, between(random, 0.8, 1.15));
				picture.dab(px + Math.cos(a) * 3.6, y + Math.sin(a) * 2.8, 3.6, 2, a, tone, 1, 0.3);
			}
			if (Math.floor(x / 128) % 3 === 0) picture.dab(px, y - 1, 2.2, 2.2, 0, hex("#e0653a"), 1, 0.3);
		}
	fray(picture, random, 5, 8, growth);
	return picture;
}

function boards(height: number): Picture {
	const picture = new Picture(SIZE, height);
	const tones = [hex("#8a6240"), hex("#a97d50"), hex("#c09662"), hex("#b48a5a")];
	// Two boards to a cell. 16 divides the sheet's width, so the last board ends where the first
	// begins.
	const wide = 16;
	picture.fill((x, y) => {
		const board = Math.floor(x / wide);
		const across = x % wide;
		const grain = smoothNoise((x / SIZE) * 512, y / 22, 9, 512);
		const tone = ramp(tones, smoothNoise(board * 3.7, 4, 6) * 0.7 + grain * 0.35);
		if (across < 1.6) return lit(tone, 0.5);
		// Nail heads, 3 pixels square, in the middle of each board and 9 pixels from either end.
		// They return before the light on the rims is added.
		if (Math.abs(y - 9) < 1.6 || Math.abs(y - height + 9) < 1.6) if (Math.abs(across - 8) < 1.6) return hex("#57453a");
		const rim = y < 3 ? 1.14 : y > height - 4 ? 0.66 : 1;
		return lit(tone, (across < 4 ? 1.1 : across > 14 ? 0.86 : 1) * rim);
	});
	return picture;
}

/**
 * Where more than 40 stones go across, as for cobble and setts, they lie less evenly and are less
 * square than the large flags.
 */
function stones(height: number, across: number, tones: readonly string[], joint: string, seed: number): Picture {
	return paintStones(
		SIZE,
		{
			across,
			joint: hex(joint),
			stones: tones.map(hex),
			disorder: across > 40 ? 0.17 : 0.08,
			jointWidth: 0.045,
			squareness: across > 40 ? 0.4 : 0.85,
		},
		seed,
		height,
	);
}

/**
 * Keeps one sheet for each fringe while the program runs. Callers share the same object, so
 * drawing on it would change it for the others.
 */
const painted = new Map<Fringe, Picture>();

export function pavingSheet(fringe: Fringe = "meadow"): Picture {
	let sheet = painted.get(fringe);
	if (!sheet) {
		const paint = () => ({ picture: paintPavingSheet(fringe), told: "" });
		// The size has to match what was painted, as a waiting program builds its picture from
		// bare pixels. There is nothing to tell beyond the picture, hence the empty text.
		sheet = paintedOnce(`paving-${fringe}`, SIZE, SIZE, paint).picture;
		painted.set(fringe, sheet);
	}
	return sheet;
}

function paintPavingSheet(fringe: Fringe): Picture {
	const growth = GROWTH[fringe];
	const sheet = new Picture(SIZE, SIZE);
	const tall = (band: Band): number => WIDTH[band] * SCALE;
	const street = stones(tall("cobble"), 54, ["#c9b08a", "#bda585", "#d6bf99", "#b59c80", "#c4ad93"], "#8d7355", 31);
	// The street keeps its alpha in the sheet, so it must be solid before fray opens its edges;
	// the other way round, this would close them again.
	for (let i = 3; i < street.data.length; i += 4) street.data[i] = 255;
	fray(street, chance(12), 14, 5, growth);
	const kerb = new Picture(SIZE, tall("kerb"));
	kerb.fill((x, y) => {
		// A joint 2 pixels wide at the start of each cell.
		const joint = x % 32 < 2 ? 0.7 : 1;
		const rim = y < 3 ? 1.12 : y > 20 ? 0.66 : 1;
		return lit(mix(hex("#ead8b0"), hex("#d3bd92"), smoothNoise((x / SIZE) * 64, y / 9, 3, 64)), joint * rim);
	});
	const painted: Record<Band, Picture> = {
		soil: ploughed(tall("soil"), growth),
		dirt: earth(tall("dirt"), growth),
		cobble: street,
		flags: stones(tall("flags"), 32, ["#e0c99d", "#dac296", "#e4cfa6", "#d6bc90"], "#b3946b", 32),
		kerb,
		setts: stones(tall("setts"), 64, ["#b39b7d", "#a8917a", "#c0a888", "#9f8a78"], "#7d6753", 34),
		boards: boards(tall("boards")),
	};
	const places = bandPlaces();
	for (const band of BANDS) {
		const picture = painted[band];
		// The three bands that went through fray. The others are made solid whatever alpha their
		// painter left.
		const ragged = band === "soil" || band === "dirt" || band === "cobble";
		// Takes back the half pixel that bandPlaces moved in: dirt's 96.5 becomes row 96.
		const top = Math.round(places[band].from * SIZE - 0.5);
		for (let i = 0; i < picture.data.length; i += 4) {
			// A plain offset is enough because each band is as wide as the sheet; a narrower
			// picture would come out slanted.
			const to = top * SIZE * 4 + i;
			// Daylight is put on here, once for all bands, so the painters above work in colours
			// without it.
			for (let c = 0; c < 3; c++) sheet.data[to + c] = (picture.data[i + c] as number) * (DAYLIGHT[c] as number);
			sheet.data[to + 3] = ragged ? (picture.data[i + 3] as number) : 255;
		}
	}
	return sheet;
}
