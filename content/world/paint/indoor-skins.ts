// What dresses rooms: walls as one sees them from within, a fire, a rug, books, cogwheels.
import { between, type Chance, chance, latticeValue, pick, smoothNoise } from "../random";
import { beam, paintDial, rectangle, windowPane } from "./building-skins";
import { type Colour, hex, lit, mix, Picture, ramp } from "./picture";

const PLASTER = hex("#f0d3a0");
const WAINSCOT = [hex("#7d4f33"), hex("#93603d")];

/** A bay of the inn's wall, wainscoted below. */
function bay(hang: (picture: Picture, random: Chance) => void, seed: number): Picture {
	// Ten boards of 12.8 pixels fill the width, so both sides end on a whole board. The lower part
	// begins at row 77, and its first four rows are lit as a rail.
	const picture = new Picture(128, 112);
	picture.fill((x, y) => {
		if (y > 76) {
			const board = Math.floor(x / 12.8);
			const joint = (x / 12.8) % 1 < 0.1 ? 0.7 : 1;
			return lit(mix(WAINSCOT[0]!, WAINSCOT[1]!, latticeValue(board, 1, 5)), joint * (y < 81 ? 1.3 : 1));
		}
		return lit(PLASTER, 0.9 + smoothNoise(x / 16, y / 13, 31, 8) * 0.14);
	});
	// Hung before the beams, which then cover whatever reaches into the frame.
	hang(picture, chance(seed));
	beam(picture, 0, 5, 128, 5, 11);
	beam(picture, 0, 108, 128, 108, 9);
	for (const x of [1, 126]) beam(picture, x, 0, x, 112, 10);
	return picture;
}

/** Evening behind the panes, and curtains drawn aside. */
const curtained = (picture: Picture, random: Chance): void => {
	windowPane(picture, 64, 42, 40, 42, null, false, random);
	for (const side of [-1, 1])
		for (let y = 12; y < 70; y++) {
			// 17 pixels wide at the top and foot but 10 halfway down, where the sine peaks, as if
			// tied back. Pixels are counted from the outer edge, so it is the inner edge that
			// curves.
			const wide = 17 - Math.sin(((y - 12) / 58) * Math.PI) * 7;
			for (let k = 0; k < wide; k++) {
				const x = Math.round(64 + side * (30 - k));
				picture.touch(x, y, lit(hex("#b8473f"), y < 15 ? 1.3 : 1 + Math.sin(k * 1.3) * 0.16), 1);
			}
		}
	rectangle(picture, 30, 10, 98, 13, () => hex("#e0ad45"));
};

/** Hills at noon, painted by somebody who meant well. */
const framed = (picture: Picture): void => {
	// The upper left half is lighter than the lower right. The painting then covers the inside and
	// leaves 5 pixels of frame on each side.
	rectangle(picture, 36, 20, 92, 62, (u, v) => lit(hex("#d9a441"), u + v < 1 ? 1.12 : 0.8));
	rectangle(picture, 41, 25, 87, 57, (u, v) => {
		// The line between sky and hills, as a share from the top. The sun above it is an ellipse
		// in these shares, but on 46 by 32 pixels it comes out about 3.5 pixels in radius both
		// ways.
		const hill = 0.52 + Math.sin(u * 5 + 1) * 0.12;
		if (v < hill)
			return (u - 0.74) ** 2 * 2 + (v - 0.2) ** 2 < 0.012 ? hex("#fff0b0") : lit(hex("#8fc0d8"), 1.1 - v * 0.2);
		return v < hill + 0.2 ? hex("#7fa650") : hex("#5f8a44");
	});
};

function fire(): Picture {
	const picture = new Picture(72, 64);
	const tones = [hex("#d8482a"), hex("#f0772c"), hex("#ffb23c"), hex("#ffe07a"), hex("#fffbe0")];
	// Each tongue gives the column of its foot, its height and its half width at the foot.
	const tongues = [
		[18, 30, 12],
		[36, 56, 15],
		[54, 36, 12],
		[27, 42, 10],
		[46, 46, 10],
	] as const;
	for (let y = 0; y < 58; y++)
		for (let x = 0; x < 72; x++) {
			let heat = 0;
			for (const [at, tall, wide] of tongues) {
				// 0 at the foot of the flame and 1 at the tip. The sway grows with it, so the foot
				// stays in place while the tip wanders.
				const up = (58 - y) / tall;
				if (up > 1) continue;
				const middle = at + Math.sin(up * 4 + at) * 3.4 * up;
				// The hottest tongue counts, not the sum, so overlaps do not burn white. The small
				// 0.01 keeps the division sound at the very tip, where the width is nothing.
				heat = Math.max(heat, (1 - Math.abs(x - middle) / (wide * (1 - up) ** 0.6 + 0.01)) * (1.15 - up * 0.5));
			}
			// A heat of 0.5 gives 2.7 and so the third tone; the hottest spots go beyond the list
			// and are held at the last one.
			if (heat > 0.06) picture.touch(x, y, tones[Math.min(4, Math.floor(heat * 5.4))]!, 1, 255);
		}
	// Two crossing logs, laid after the flames so that they cover their feet.
	for (const [x0, y0, x1, y1] of [
		[8, 60, 58, 52],
		[14, 52, 64, 60],
	] as const)
		for (let t = 0; t <= 50; t++) {
			const [x, y] = [x0 + ((x1 - x0) * t) / 50, y0 + ((y1 - y0) * t) / 50];
			picture.dab(x, y, 4, 3.6, 0, hex("#5a3526"), 1, 0.1, 255);
			picture.dab(x, y - 1.6, 3, 1.2, 0, hex("#c8603a"), 0.8, 0.3);
		}
	return picture;
}

function rug(): Picture {
	const picture = new Picture(144, 96);
	const [red, cream, gold, blue] = ["#a83f3c", "#f3dcae", "#dca043", "#46688f"].map(hex) as [
		Colour,
		Colour,
		Colour,
		Colour,
	];
	picture.fill((x, y) => {
		// Distance to the nearest edge. The tests below run from the outside in, so each border
		// needs just its inner limit, and their order matters.
		const rim = Math.min(x, y, 143 - x, 95 - y);
		const weave = (x + y) % 2 ? 0.97 : 1.03;
		if (rim < 3) return lit(cream, x % 4 < 2 ? 0.8 : 1);
		if (rim < 8) return lit(blue, weave);
		if (rim < 10) return lit(gold, weave);
		if (rim < 18) return lit((Math.floor(x / 6) + Math.floor(y / 6)) % 2 ? red : cream, weave);
		if (rim < 20) return lit(gold, weave);
		// A diamond that reaches 1 at 44 pixels sideways or 24 up and down. At x 100, y 47 it is
		// 0.65 + 0.02 = 0.67, which falls in the blue ring.
		const star = Math.abs(x - 71.5) / 44 + Math.abs(y - 47.5) / 24;
		// Distance to the nearest crossing of a 24 pixel grid: at x 50, y 48 it is 2, so outside
		// the star a gold speck is drawn there.
		const small = Math.abs(((x + 12) % 24) - 12) + Math.abs(((y + 12) % 24) - 12);
		if (star < 0.34) return lit(gold, weave);
		if (star < 0.72) return lit(blue, weave);
		if (star < 0.84) return lit(cream, weave);
		return lit(small < 4 ? gold : red, weave);
	});
	return picture;
}

/** Three boards of books, and what else one keeps between them. */
function books(): Picture {
	const picture = new Picture(96, 104);
	const random = chance(77);
	picture.fill(() => hex("#4a3024"));
	const backs = ["#a8433c", "#46688f", "#5f8a4e", "#d9a441", "#7d5690", "#c97b4a", "#e8d2a4"].map(hex);
	for (const foot of [34, 66, 98]) {
		// No fixed step: each pass moves x on by the width of what it has set down.
		for (let x = 7; x < 86; ) {
			const wide = Math.round(between(random, 4, 8));
			const tall = Math.round(between(random, 17, 25));
			// Size and colour are drawn even when an ornament takes the place, so moving these
			// calls changes the rest of the shelves.
			const colour = pick(random, backs);
			if (random() < 0.1) {
				picture.dab(x + 5, foot - 6, 5, 6, 0, hex("#8fbfc0"), 1, 0.2);
				picture.dab(x + 4, foot - 8, 1.6, 2, 0, hex("#e6f6f0"), 1, 0.4);
				x += 12;
				continue;
			}
			// The last book is cut off at 89; the side post is painted over that end later.
			rectangle(picture, x, foot - tall, Math.min(89, x + wide), foot, (u, v) =>
				Math.abs(v - 0.2) < 0.05 || Math.abs(v - 0.8) < 0.05 ? hex("#f0cf86") : lit(colour, 1.16 - u * 0.4),
			);
			x += wide;
		}
		beam(picture, 0, foot + 2, 96, foot + 2, 5);
	}
	beam(picture, 0, 3, 96, 3, 7);
	for (const x of [2, 93]) beam(picture, x, 0, x, 104, 7);
	return picture;
}

/** Share of a tooth's turn that the tooth takes, and how far in its foot and the rim lie. */
export const COG = { teeth: 12, tooth: 0.56, foot: 0.84, rim: 0.6 } as const;

/** Brass, worn bright where hands and teeth have been. */
function cogwheel(): Picture {
	const picture = new Picture(160, 160);
	const brass = ["#7a4c26", "#a86f32", "#cf9740", "#ecc05c", "#fde9a4"].map(hex);
	const half = 80;
	for (let y = 0; y < 160; y++)
		for (let x = 0; x < 160; x++) {
			// Measured from the middle in half widths, with y pointing up, at the centre of each
			// pixel.
			const [dx, dy] = [(x + 0.5 - half) / half, (half - y - 0.5) / half];
			const r = Math.hypot(dx, dy);
			// Share of a full turn, clockwise from the top: straight right is 0.25. Adding 1
			// before the remainder keeps the left half positive.
			const turn = (Math.atan2(dx, dy) / (2 * Math.PI) + 1) % 1;
			const part = (turn * COG.teeth) % 1;
			const end = part < COG.tooth ? 1 : COG.foot;
			// Distance to the nearest of six spokes. Multiplying by r turns an angle into a
			// length, so spokes stay equally wide from hub to rim.
			const spoke = Math.abs(((turn * 6 + 0.5) % 1) - 0.5) * r;
			const isRim = r > COG.rim && r <= end;
			const isHub = r < 0.24;
			// Skips the gaps between teeth and the openings between spokes, which stay unpainted.
			if (!isRim && !isHub && (r > COG.rim || spoke > 0.058)) continue;
			const worn = smoothNoise(x / 11, y / 11, 91) * 0.3;
			/** Rims catch the light that comes from the upper left. */
			const slope = (dy - dx) / (r + 0.01);
			const edge = isRim ? Math.min(end - r, r - COG.rim) : isHub ? 0.24 - r : 0.058 - spoke;
			// The inner edge of the rim faces the other way, so its light is reversed.
			const side = isRim ? (end - r < r - COG.rim ? 1 : -1) : 1;
			let tone = 0.48 + worn - r * 0.08;
			if (edge < 0.045) tone += slope * side * 0.24;
			if (edge < 0.016) tone = 0.08;
			// One stud for each tooth: 0.28 is the middle of a tooth that takes 0.56, and 0.52 is
			// about a twelfth of a full circle in radians, so the stud comes out round.
			if (isRim && Math.hypot((part - 0.28) * r * 0.52, r - 0.72) < 0.034) tone = slope > 0 ? 0.95 : 0.8;
			// The axle comes last and overrides the shading above: bright in the middle, with a
			// dark ring from 0.075 to 0.1.
			if (r < 0.1) tone = r < 0.075 ? 0.9 - r * 4 : 0.05;
			picture.touch(x, y, ramp(brass, tone), 1, 255);
		}
	return picture;
}

/** The tower's dial without the stones around it. */
function clock(): Picture {
	// One half serves for both directions, so the dial has to be square. Corners lose their alpha
	// but keep their colour.
	const picture = paintDial();
	const half = picture.width / 2;
	for (let y = 0; y < picture.height; y++)
		for (let x = 0; x < picture.width; x++)
			if (Math.hypot(x + 0.5 - half, y + 0.5 - half) > half - 1) picture.data[(x + y * picture.width) * 4 + 3] = 0;
	return picture;
}

/**
 * The pictures are put together anew at each call, so a caller that needs them often should keep
 * the result.
 */
export const indoorSkins = (): [string, Picture][] => [
	["inside-plain", bay(() => {}, 1)],
	["inside-window", bay(curtained, 2)],
	["inside-picture", bay(framed, 3)],
	["fire", fire()],
	["rug", rug()],
	["books", books()],
	["cogwheel", cogwheel()],
	["clock", clock()],
];
