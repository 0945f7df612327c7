// The name of the game, written with a broad pen: each letter is a few strokes, the pen's slant does the rest.

import { Picture } from "../drawing/picture";
import { p } from "../drawing/point";
import { clamp } from "./noise";

type Stroke = readonly (readonly [x: number, y: number])[];
interface Letter {
	strokes: readonly Stroke[];
	wide: number;
}

/** Heights: the line is 0, small letters reach 100, tall ones 170. */
const LETTERS: Record<string, Letter> = {
	D: {
		wide: 134,
		strokes: [
			[p(10, 158), p(8, 90), p(10, 4)],
			[p(-22, 146), p(10, 163), p(62, 158), p(104, 120), p(108, 66), p(78, 16), p(28, 0), p(-14, 8)],
		],
	},
	u: {
		wide: 102,
		strokes: [
			[p(-10, 92), p(2, 98), p(2, 50), p(8, 12), p(30, 2), p(58, 20)],
			[p(62, 100), p(62, 46), p(64, 10), p(80, 6)],
		],
	},
	s: {
		wide: 74,
		strokes: [[p(48, 86), p(26, 99), p(4, 84), p(8, 62), p(38, 46), p(46, 22), p(26, 2), p(-4, 12)]],
	},
	k: {
		wide: 92,
		strokes: [
			[p(-10, 160), p(2, 168), p(2, 84), p(2, 4)],
			[p(58, 94), p(34, 78), p(6, 48)],
			[p(16, 56), p(38, 22), p(60, 2), p(78, 10)],
		],
	},
	m: {
		wide: 140,
		strokes: [
			[p(-10, 92), p(2, 98), p(2, 50), p(2, 4)],
			[p(4, 68), p(20, 94), p(40, 96), p(52, 76), p(52, 4)],
			[p(54, 68), p(70, 94), p(90, 96), p(102, 76), p(102, 12), p(118, 6)],
		],
	},
	e: {
		wide: 84,
		strokes: [
			[p(4, 50), p(34, 56), p(54, 72), p(44, 94), p(22, 96), p(4, 72), p(2, 36), p(16, 6), p(38, 2), p(62, 18)],
		],
	},
	r: {
		wide: 72,
		strokes: [
			[p(-10, 92), p(2, 98), p(2, 50), p(2, 4)],
			[p(4, 66), p(20, 92), p(36, 98), p(54, 86)],
		],
	},
};

/** The pen's half width, and how thin its edge is. */
const PEN = 11.5;
const EDGE = 0.24;
/** Width of the dark rim about the letters. */
const RIM = 4.6;
const SLANT = (34 * Math.PI) / 180;

function through(points: Stroke): [number, number][] {
	const at = (i: number): readonly [number, number] => points[clamp(i, 0, points.length - 1)];
	const path: [number, number][] = [];
	for (let i = 0; i + 1 < points.length; i++)
		for (let t = 0; t < 1; t += 0.006) {
			const [a, b, c, d] = [at(i - 1), at(i), at(i + 1), at(i + 2)];
			const one = (k: 0 | 1): number =>
				0.5 *
				(2 * b[k] +
					(c[k] - a[k]) * t +
					(2 * a[k] - 5 * b[k] + 4 * c[k] - d[k]) * t * t +
					(3 * b[k] - a[k] - 3 * c[k] + d[k]) * t ** 3);
			path.push([one(0), one(1)]);
		}
	return path;
}

interface Page {
	width: number;
	height: number;
	/** How deep inside the ink a pixel lies; above 0 is inked. */
	ink: Float32Array;
}

function write(page: Page, path: readonly (readonly [number, number])[], scale: number, pen = PEN, edge = EDGE): void {
	const { width, height, ink } = page;
	const [c, s] = [Math.cos(SLANT), Math.sin(SLANT)];
	const [long, thin] = [pen * scale, pen * scale * edge];
	// As far out as the rim is dark, and never much farther than the pen is wide.
	const reach = (along: number, beside: number): number =>
		Math.min(Math.ceil(long * 1.6), Math.sqrt((long * along) ** 2 + (thin * beside) ** 2) + RIM * scale + 2);
	const [wide, high] = [reach(c, s), reach(s, c)];
	for (const [x, y] of path) {
		const [left, right] = [Math.max(0, Math.floor(x - wide)), Math.min(width - 1, x + wide)];
		const [top, foot] = [Math.max(0, Math.floor(y - high)), Math.min(height - 1, y + high)];
		for (let py = top; py <= foot; py++)
			for (let px = left; px <= right; px++) {
				const dx = px + 0.5 - x;
				const dy = py + 0.5 - y;
				const u = (dx * c - dy * s) / long;
				const v = (dx * s + dy * c) / thin;
				const far = Math.sqrt(u * u + v * v);
				// Distance to the nib's rim, in pixels, near enough for an outline.
				const depth = far < 1e-3 ? thin : (1 - far) * (Math.sqrt(dx * dx + dy * dy) / far);
				const at = py * width + px;
				if (depth > ink[at]) ink[at] = depth;
			}
	}
}

/** The same field with soft transitions. */
function soft(field: Float32Array, width: number, radius: number): Float32Array {
	const height = field.length / width;
	let now = field;
	for (let pass = 0; pass < 2; pass++)
		for (const [step, long] of [p(1, width), p(width, height)]) {
			const next = new Float32Array(now.length);
			for (let line = 0; line < now.length / long; line++) {
				const start = step === 1 ? line * width : line;
				const at = (k: number): number => now[start + clamp(k, 0, long - 1) * step];
				let sum = 0;
				for (let k = -radius; k < radius; k++) sum += at(k);
				for (let k = 0; k < long; k++) {
					sum += at(k + radius);
					next[start + k * step] = sum / (radius * 2 + 1);
					sum -= at(k - radius);
				}
			}
			now = next;
		}
	return now;
}

const GOLD = [p(255, 248, 222), p(255, 226, 150), p(240, 176, 84), p(196, 112, 62)] as const;

/** The word mark on nothing, with a dark rim so that it reads on any sky. */
export function wordMark(width: number): Picture {
	const word = [..."Duskmere"].map((letter) => LETTERS[letter]);
	const long = word.reduce((sum, letter) => sum + letter.wide, 0);
	const scale = (width * 0.88) / long;
	const height = Math.round(236 * scale);
	const foot = 184 * scale;
	const page: Page = { width, height, ink: new Float32Array(width * height).fill(-99) };
	let left = width * 0.065;
	const place = (x: number, y: number): [number, number] => [left + x * scale, foot - y * scale];
	for (const letter of word) {
		for (const stroke of letter.strokes)
			write(
				page,
				through(stroke).map(([x, y]) => place(x, y)),
				scale,
			);
		left += letter.wide * scale;
	}
	left = width * 0.065;
	// A still lake under the letters, and the evening star in the first of them.
	for (const [from, to, y] of [p(96, long - 14, -22), p(210, long - 130, -38)]) {
		const water: [number, number][] = [];
		for (let x = from; x < to; x += 0.5) water.push(place(x, y + Math.sin(x * 0.09) * 2.4));
		write(page, water, scale, 4.4 - (y < -30 ? 1.4 : 0), 0.5);
	}
	const [sx, sy] = place(54, 84);
	for (let y = 0; y < height; y++)
		for (let x = 0; x < width; x++) {
			const [dx, dy] = [Math.abs(x + 0.5 - sx) / scale, Math.abs(y + 0.5 - sy) / scale];
			const star = (25 - dx - dy - 2.9 * Math.sqrt(dx * dy)) * scale * 0.4;
			page.ink[y * width + x] = Math.max(page.ink[y * width + x], star);
		}

	const form = soft(
		page.ink.map((ink) => clamp(ink, -1, 9 * scale)),
		width,
		Math.round(2.4 * scale),
	);
	const picture = new Picture(width, height);
	const rim = RIM * scale;
	const shade = soft(
		page.ink.map((ink) => (ink > -rim ? 1 : 0)),
		width,
		Math.round(7 * scale),
	);
	for (let y = 0; y < height; y++)
		for (let x = 0; x < width; x++) {
			const ink = page.ink[y * width + x];
			const cover = clamp(ink + 0.5);
			const dark = clamp((ink + rim + 0.5) / 1.4);
			const halo = shade[y * width + x] * 0.5;
			if (halo < 0.004 && dark <= 0) continue;
			const t = clamp((y / scale - 14) / 172) * (GOLD.length - 1);
			const k = Math.min(GOLD.length - 2, Math.floor(t));
			// The upper left edge of every stroke catches the last light.
			const lift = form[y * width + x] - form[Math.max(0, y - 3) * width + Math.max(0, x - 3)];
			const sheen = clamp(lift * 0.11, -0.2, 0.24);
			const alpha = Math.max(dark, halo);
			picture.dot(
				x,
				y,
				[0, 1, 2].map((c) =>
					clamp(
						(GOLD[k][c] + (GOLD[k + 1][c] - GOLD[k][c]) * (t - k)) * (1 + sheen) * cover +
							[44, 26, 62][c] * (1 - cover),
						0,
						255,
					),
				) as unknown as [number, number, number],
				Math.round(alpha * 255),
			);
		}
	return picture;
}
