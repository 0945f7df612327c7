// Rings, bolts and sparks of magic: soft light that is added to what lies behind it.

import type { Colour } from "../../drawing/materials";
import { Picture } from "../drawing/picture";
import { clamp, clouds, ease } from "../large/noise";

/** How bright a spot is; x and y run from -1 to 1, y up. */
type Light = (x: number, y: number) => number;

/** From faint to bright. */
type Glow = readonly [Colour, Colour, Colour];

const GOLD: Glow = [
	[224, 120, 40],
	[255, 206, 92],
	[255, 252, 220],
];
const MOON: Glow = [
	[70, 96, 214],
	[126, 196, 255],
	[246, 254, 255],
];
const FIRE: Glow = [
	[196, 40, 24],
	[255, 138, 32],
	[255, 246, 190],
];
const ICE: Glow = [
	[54, 118, 214],
	[140, 222, 250],
	[255, 255, 255],
];
const STORM: Glow = [
	[126, 84, 232],
	[196, 190, 255],
	[255, 255, 240],
];
const SOUL: Glow = [
	[120, 62, 196],
	[206, 150, 250],
	[255, 246, 255],
];

/**
 * Both axes run from -1 to 1 whatever the picture's shape, so a light in a 96 by 192 picture is
 * stretched to twice its height.
 */
function shine([faint, middle, bright]: Glow, light: Light, width: number, height = width): Picture {
	const picture = new Picture(width, height);
	for (let py = 0; py < height; py++)
		for (let px = 0; px < width; px++) {
			const v = clamp(light(((px + 0.5) / width) * 2 - 1, 1 - ((py + 0.5) / height) * 2));
			if (v < 0.004) continue;
			// The lower half of the brightness blends faint into middle, the upper half middle
			// into bright. A brightness of 0.25 lies halfway between faint and middle and gets an
			// opacity of 0.375 * 255, rounded to 96; from two thirds upwards the spot is opaque.
			const [a, b, t] = v < 0.5 ? [faint, middle, v * 2] : [middle, bright, v * 2 - 1];
			const colour: Colour = [a[0] + (b[0] - a[0]) * t, a[1] + (b[1] - a[1]) * t, a[2] + (b[2] - a[2]) * t];
			picture.dot(px, py, colour, Math.round(255 * Math.min(1, v * 1.5)));
		}
	return picture;
}

/**
 * A soft line with its peak of 1 at the given place. At a distance of wide it has fallen to about
 * 0.37, so the visible line is broader than the number suggests.
 */
const band = (v: number, at: number, wide: number): number => Math.exp(-(((v - at) / wide) ** 2));

/** Distance to the outline of a star polygon {points/step} of radius 1, in the direction of the spot. */
function starLine(x: number, y: number, points: number, step: number, radius: number): number {
	let nearest = 9;
	for (let i = 0; i < points; i++) {
		const [a, b] = [(i / points) * 2 * Math.PI, ((i + step) / points) * 2 * Math.PI];
		const [ax, ay] = [Math.sin(a) * radius, Math.cos(a) * radius];
		const [dx, dy] = [Math.sin(b) * radius - ax, Math.cos(b) * radius - ay];
		// Clamping keeps the nearest spot on the line between its two ends; without it the lines
		// would run on beyond the points.
		const t = clamp(((x - ax) * dx + (y - ay) * dy) / (dx * dx + dy * dy));
		nearest = Math.min(nearest, Math.hypot(x - ax - dx * t, y - ay - dy * t));
	}
	return nearest;
}

/** Small signs written round a ring: short strokes, each of its own kind. */
function writing(r: number, angle: number, at: number, high: number, signs: number): number {
	// Turns the angle, which may be negative, into a place from 0 up to the number of signs. With
	// 32 signs, an angle of -PI / 2 is 0.75 of a turn and so the start of sign 24.
	const place = ((angle / (2 * Math.PI) + 1) % 1) * signs;
	const [sign, across] = [Math.floor(place), (place % 1) * 2 - 1];
	const up = (r - at) / high;
	if (Math.abs(up) > 1) return 0;
	const strokes = [
		band(across, 0, 0.16),
		band(across, up * 0.5, 0.16),
		band(across, -0.4, 0.14) + band(up, 0.1, 0.3) * (across > -0.4 && across < 0.5 ? 1 : 0),
		band(Math.hypot(across, up * 0.8), 0.5, 0.16),
		band(Math.abs(across), 0.5 - up * 0.3, 0.14),
	];
	// The kind depends on the sign's number alone, so the ring looks the same each time: signs 0
	// to 5 take strokes 0, 3, 1, 1, 4 and 2.
	return clamp(strokes[(sign * 7 + (sign % 3)) % strokes.length]) * ease(1, 0.75, Math.abs(up));
}

const target: Light = (x, y) => {
	const r = Math.hypot(x, y);
	const angle = Math.atan2(x, y);
	// Folding the four sides onto one lets a single formula draw four arrows. Each has its tip at
	// 0.5 and widens outwards, so they point at the middle; at 0.6 an arrow is 0.06 wide to either
	// side.
	const [ahead, aside] = [Math.max(Math.abs(x), Math.abs(y)), Math.min(Math.abs(x), Math.abs(y))];
	const arrow = ahead > 0.5 && ahead < 0.7 && aside < (ahead - 0.5) * 0.6 ? 0.55 + 1.6 * (ahead - 0.5) : 0;
	return (
		(band(r, 0.93, 0.016) +
			band(r, 0.78, 0.009) * 0.8 +
			band(r, 0.86, 0.09) * 0.16 +
			writing(r, angle, 0.855, 0.042, 32) * 0.75 +
			arrow +
			band(r, 0.42, 0.012) * 0.6 +
			band(starLine(x, y, 4, 1, 0.42), 0, 0.008) * 0.5 +
			Math.exp(-r * r * 5) * 0.12) *
		ease(1, 0.97, r)
	);
};

const rune: Light = (x, y) => {
	const r = Math.hypot(x, y);
	const angle = Math.atan2(x, y);
	return (
		(band(r, 0.94, 0.014) +
			band(r, 0.72, 0.012) * 0.9 +
			writing(r, angle, 0.83, 0.07, 24) * 0.9 +
			band(starLine(x, y, 8, 3, 0.7), 0, 0.009) * 0.7 +
			band(r, 0.27, 0.012) * 0.8 +
			band(r, 0.83, 0.12) * 0.14 +
			Math.exp(-r * r * 9) * 0.25) *
		ease(1, 0.97, r)
	);
};

/** A falling drop of light: thick below, its tail above. */
const falling =
	(ragged: number, seed: number, core = 1): Light =>
	(x, y) => {
		// 0 is the widest part, at y = -0.62, and 1 the end of the tail, at y = 0.93. Below 0 the
		// drop is rounded off, down to -0.2.
		const up = (y + 0.62) / 1.55;
		// The last factor is 0 at the very bottom and grows upwards, so the head stays in place
		// while the tail is torn by the noise.
		const sway = ragged * (clouds(x * 2 + 5, y * 3.4 + 9, seed) - 0.5) * clamp(up + 0.2);
		// Both formulas give 0.36 where up is 0, so the round head and the tail meet without a
		// step.
		const wide = up < 0 ? 0.36 * Math.sqrt(clamp(1 - (up / 0.2) ** 2)) : 0.36 * (1 - clamp(up)) ** 0.85;
		// Leaves before the division by a width that may be 0.
		if (wide <= 0.004) return 0;
		const across = Math.abs(x + sway) / wide;
		return (
			clamp((1.15 - across) * core) * ease(1.04, 0.8, up) * (1 - 0.25 * clamp(up)) +
			Math.exp(-(x * x * 9 + (y + 0.5) ** 2 * 5)) * 0.2
		);
	};

const icicle: Light = (x, y) => {
	const tip = (y + 0.94) / 1.8;
	// The two slopes nearly meet at 0.72, with widths of about 0.331 and 0.33; changing one means
	// changing the other.
	const wide = tip < 0.72 ? tip * 0.46 : (1.02 - tip) * 1.1;
	if (wide <= 0) return 0;
	const across = x / wide;
	if (Math.abs(across) > 1) return Math.exp(-((Math.abs(x) - wide) ** 2) * 160) * 0.22;
	// Hard steps instead of a blend make the body look cut, with its light side on the left.
	const facet = across < -0.25 ? 0.95 : across < 0.35 ? 0.7 : 0.4;
	return facet + band(Math.abs(across), 1, 0.1) * 0.4;
};

const lightning: Light = (x, y) => {
	const zig = (v: number, seed: number, step: number): number => {
		const at = v * step;
		const [low, part] = [Math.floor(at), at - Math.floor(at)];
		// The offset depends only on the number of the kink, so neighbouring pieces share their
		// ends and the bolt does not break.
		const side = (n: number): number => clouds(n * 3.7 + 1.3, seed * 2.1, seed, 1) - 0.5;
		return side(low) * (1 - part) + side(low + 1) * part;
	};
	const main = Math.abs(x - zig(y + 2, 7, 4.5) * 0.85 * ease(-1, -0.7, y));
	// The branch follows the main bolt's swing and drifts to the right on its way down: by 0 at y
	// = 0.5 and about 0.32 at y = -0.45, with a jag of its own added.
	const branch = Math.abs(x - zig(y + 2, 7, 4.5) * 0.85 - (0.5 - y) * 0.34 - zig(y + 4, 13, 6) * 0.3);
	return (
		(Math.exp(-((main / 0.045) ** 2)) +
			Math.exp(-((main / 0.2) ** 2)) * 0.36 +
			(y < 0.5 && y > -0.45 ? Math.exp(-((branch / 0.028) ** 2)) * 0.6 : 0)) *
		ease(1, 0.86, Math.abs(y))
	);
};

const sparkle: Light = (x, y) => {
	const r = Math.hypot(x, y);
	const ray =
		Math.exp(-Math.abs(x) * 22) * ease(1, 0.1, Math.abs(y)) + Math.exp(-Math.abs(y) * 22) * ease(0.7, 0.1, Math.abs(x));
	return ray * 0.8 + Math.exp(-r * r * 30) * 0.9 + Math.exp(-r * r * 5) * 0.16 * ease(1, 0.7, r);
};

const orb: Light = (x, y) => {
	const r = Math.hypot(x, y);
	// The noise pushes the rim in and out. Without it the brightness would start to fall at a
	// radius of about 0.41 and end at 0.86.
	const flames = clouds(x * 3 + 4, y * 3 + 7, 23, 3) - 0.5;
	return clamp((0.86 - r + flames * 0.3) * 2.2) * (1 - 0.22 * Math.hypot(x + 0.2, y - 0.2)) * ease(1, 0.9, r);
};

const flake: Light = (x, y) => {
	const r = Math.hypot(x, y);
	const angle = Math.atan2(x, y);
	// Folds the whole circle onto half of one arm, from 0 to 30 degrees, so one arm and one twig
	// are drawn twelve times over. Adding 12.5 keeps the value positive before the remainder and
	// puts an arm at angle 0.
	const sixth = Math.abs((((angle / (Math.PI / 3) + 12.5) % 1) - 0.5) * (Math.PI / 3));
	const off = Math.sin(sixth) * r;
	const along = Math.cos(sixth) * r;
	const twig = Math.abs(off - (along - 0.45) * 0.62);
	return (
		(Math.exp(-((off / 0.05) ** 2)) +
			(along > 0.45 && along < 0.76 ? Math.exp(-((twig / 0.045) ** 2)) * 0.8 : 0) +
			Math.exp(-r * r * 16) * 0.5) *
		ease(0.95, 0.86, r)
	);
};

/**
 * The keys are the file names that paintSpellLights writes under effects/. The values are
 * functions, so nothing is painted until one is called.
 */
export const SPELL_LIGHTS: Record<string, () => Picture> = {
	"magic_target.tga.png": () => shine(MOON, target, 256),
	"ring_yellow.tga.png": () => shine(GOLD, rune, 256),
	"fire_0001.bmp.png": () => shine(FIRE, falling(0.5, 41), 96, 192),
	"ice_fall_bb.bmp.png": () => shine(ICE, icicle, 96, 192),
	"lord_stick_a.bmp.png": () => shine(STORM, lightning, 128, 192),
	"soul_n.tga.png": () => shine(SOUL, falling(0.3, 59, 0.85), 96, 192),
	"magic_blue.tga.png": () => shine(MOON, sparkle, 64, 96),
	"fireorb.bmp.png": () => shine(FIRE, orb, 96),
	"iceparticle.bmp.png": () => shine(ICE, flake, 96),
};
