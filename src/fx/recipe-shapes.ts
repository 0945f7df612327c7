// Rows with a shape of their own: walls of light that stand around somebody, horns, lines of horns that run over the
// ground, and ribbons that wind and hop.

import type { EffectRecipeRow } from "../data/effect-recipes";
import type { Scene } from "../engine/core";
import { type EffectActor, type EffectInstance, feetOf, isPresent, type Point } from "./effect";
import { Pictures } from "./pictures";
import { EffectPlane, type Outline } from "./planes";
import { begin, blend, passedOf, type ShowingOptions, showing } from "./recipe-row";
import { clamp, drawn, FRAMES_A_MS, HALF, numberOf, opacityOf, radians } from "./recipe-values";
import { resources } from "./stage";

const CIRCLE = 24;

/** The quads between neighbouring pairs of corners. */
const joined = (sections: number): number[] =>
	Array.from({ length: sections }, (_, i) => 2 * i).flatMap((n) => [n, n + 1, n + 3, n + 2]);

/** A wall of so many of a full circle's sides, with the picture around it. */
function wall(sides: number, repeat: number): Outline {
	// One pair of corners more than there are sides: on a full circle the last pair lies on the
	// first, yet has its own place in the picture, so the picture does not run backwards over the
	// last side.
	const corners = 2 * (sides + 1);
	const uvs = new Float32Array(corners * 2);
	for (let k = 0; k <= sides; k++) uvs.set([(k / sides) * repeat, 1, (k / sides) * repeat, 0], k * 4);
	return { corners: new Float32Array(corners * 3), uvs, quads: joined(sides) };
}

/**
 * Writes the corners in place, even ones at the bottom and odd ones at the top. The angle is
 * measured from the z axis toward x and shared out by the sides of the full circle, not of the
 * wall, so a wall with fewer sides stays open. With a total of 24, corners 12 and 13 stand at 6/24
 * of the circle, straight along x.
 */
function shapeWall(
	corners: Float32Array,
	total: number,
	top: number,
	bottom: number,
	height: number,
	wave: number,
	t: number,
): void {
	for (let k = 0; k * 3 < corners.length; k++) {
		const angle = (Math.floor(k / 2) / total) * 2 * Math.PI;
		const isTop = k % 2 === 1;
		const radius = (isTop ? top : bottom) * HALF;
		// Two crests around a full circle, moving on with time; the bottom corners ignore it and
		// stay at height 0.
		const rise = wave ? wave * Math.sin(2 * angle + 0.008 * t) : 0;
		corners[k * 3] = Math.sin(angle) * radius;
		corners[k * 3 + 1] = isTop ? height * HALF + rise : 0;
		corners[k * 3 + 2] = Math.cos(angle) * radius;
	}
}

/**
 * Widths are measured across the circle. One such object is used for all frames of a wall and
 * changed in place.
 */
interface WallSize {
	top: number;
	bottom: number;
	height: number;
}

/** How a wall grows and shrinks while its time passes. */
const GROWTH: Readonly<Record<number, (size: WallSize, passed: number, grown: number) => void>> = {
	1: (size, _passed, grown) => {
		size.height *= grown;
	},
	2: (size, _passed, grown) => {
		size.top *= grown;
	},
	// The height rises and falls evenly: half at a quarter of the time, full in the middle,
	// nothing at the end.
	3: (size, passed) => {
		size.top *= 1 - passed;
		size.bottom *= 1 - passed;
		size.height *= 1 - Math.abs(2 * passed - 1);
	},
	4: (size, passed) => {
		size.top *= passed;
		size.bottom *= passed;
	},
	5: (size, passed) => {
		size.height *= 1 - Math.abs(2 * passed - 1);
	},
};

/**
 * A named shape sets all three sizes itself, so it overrides what growth and pulse have done
 * before it. Its size goes by frames, its visibility by milliseconds.
 */
interface WallShape {
	size(size: WallSize, frame: number, index: number): void;
	seen(t: number): number;
	degreesASecond: number;
}

const SHAPES: Readonly<Record<string, WallShape>> = {
	wreath: {
		// The slanted side keeps its length of 2 while it leans from 60 to 40 degrees within 20
		// frames: the height sinks from about 1.73 to 1.29 and the top spreads. The bottom goes on
		// widening after that.
		size(size, frame, index) {
			const rise = radians(Math.max(40, 60 - frame));
			size.bottom = 1.5 + 0.32 * index + 0.02 * frame;
			size.top = size.bottom + 2 * Math.cos(rise);
			size.height = 2 * Math.sin(rise);
		},
		// Comes up within 167 ms and is gone at 1850.
		seen: (t) => Math.min(1, t / 167) * Math.max(0, 1 - Math.max(0, t - 167) / 1683),
		degreesASecond: 180,
	},
	gi: {
		// The side grows to 1.8 within 90 frames, quickly at first: at frame 30 it has 0.9.
		// Meanwhile the ring at the bottom draws in, and is held at 0.01 so that it never turns
		// inside out.
		size(size, frame, index) {
			const reach = 1.8 * Math.sin(((Math.min(90, frame) / 90) * Math.PI) / 2);
			size.bottom = Math.max(0.01, 2.4 - 0.06 * index - 0.024 * frame);
			size.top = size.bottom + reach * Math.cos(radians(50));
			size.height = reach * Math.sin(radians(50));
		},
		// Full from 333 ms to 2000, gone at 3000; the clamp keeps it from going below zero later.
		seen: (t) => clamp(Math.min(1, t / 333) * Math.min(1, (3000 - t) / 1000)),
		degreesASecond: 240,
	},
};

const facing = (actor: EffectActor): number => actor.peerDirection ?? globalThis.GameplayTest?.direction ?? 0;

/** How far the wall is turned toward or with somebody, in radians. */
function turnOf(row: EffectRecipeRow, point: Point, { follow, other }: ShowingOptions): number {
	let turn = radians(numberOf(row.angleY));
	if (row.rotateToTarget && isPresent(other)) {
		const { x, z } = other.mesh.position;
		// Measured from z toward x, like the corners in shapeWall, so the two can be added.
		turn += Math.atan2(x - point.x, z - point.z);
	}
	// The one it follows comes before the other party. Each step of direction is 45 degrees:
	// direction 2 gives 180 - 90 = 90.
	const source = isPresent(follow) ? follow : other;
	if (row.rotateWithSource && isPresent(source)) turn += radians(180 - 45 * facing(source));
	return turn;
}

/**
 * Asking for own names only keeps a row from reaching what every object inherits, such as
 * "toString".
 */
const shapeNamed = (name: unknown): WallShape | undefined =>
	typeof name === "string" && Object.hasOwn(SHAPES, name) ? SHAPES[name] : undefined;

/**
 * Builds the wall once and then, in each frame, works out its size, rewrites its corners and sets
 * its place, turn and opacity. quadHorn and trail make their horns with it too.
 */
export function cylinder(
	scene: Scene,
	row: EffectRecipeRow,
	point: Point,
	options: ShowingOptions = {},
): EffectInstance {
	const shown = showing(row, options);
	const { index } = shown;
	const total = Math.max(3, Math.floor(numberOf(row.totalCircleSides, CIRCLE)));
	// Fewer sides than the total leave an arc: 12 of 24 make half a circle.
	const sides = clamp(Math.floor(numberOf(row.circleSides, total)), 1, total);
	const repeat = numberOf(row.repeatTextureX, 1);
	const { pictures, planes } = resources(scene);
	const file = String(row.texture ?? "");
	// Past the first repeat a picture that is clamped would only smear its edge. The same name
	// must go to the effect's pictures below, as the repeated copy is held apart from the plain
	// one.
	const picture = repeat > 1 ? Pictures.repeated(file) : file;
	const plane = planes.add(
		new EffectPlane("hvCylinder", file ? pictures.get(picture) : null, "free", wall(sides, repeat)),
	);
	blend(plane, row);
	const turn = turnOf(row, point, options);
	plane.rotation.set(radians(numberOf(row.angleX)), turn, radians(numberOf(row.angleZ)));

	const top = drawn(row.topSize, 1);
	const bottom = drawn(row.bottomSize, 1);
	const height = numberOf(row.height, 1);
	// Keeps walls that pulse at the same time out of step.
	const phase = Math.random() * 10;
	const shape = shapeNamed(row.shape);
	const growth = GROWTH[Number(row.animation)];
	const pulses = row.type === "PROPERTY";
	const spin = shape?.degreesASecond ?? (row.rotate ? 180 : 0);
	const opacity = opacityOf(row, index);
	// In a row y leads away over the ground and z leads up; in the world it is the other way
	// round.
	const [right, away, up] = [numberOf(row.posX) * HALF, numberOf(row.posY) * HALF, numberOf(row.posZ) * HALF];
	const size: WallSize = { top, bottom, height };
	let still = false;

	const effect = begin(scene, point, shown, {
		meshes: [plane],
		pictures: [picture],
		draw(t, now) {
			const passed = passedOf(shown, t);
			if (!still) {
				// Growth and pulse multiply in place, so without this reset they would pile up
				// from frame to frame.
				size.top = top;
				size.bottom = bottom;
				size.height = height;
				// Growing takes a second, or the whole pass if that is shorter.
				growth?.(size, passed, Math.min(1, t / Math.min(shown.period, 1000)));
				if (pulses) {
					// The lower limit holds the wall at half its width for two thirds of each
					// wave.
					const pulse = Math.max(0.5, Math.sin(now / (360 * Math.PI) + phase));
					size.top *= pulse;
					size.bottom *= pulse;
				}
				shape?.size(size, t * FRAMES_A_MS, index);
				shapeWall(plane.corners, total, size.top, size.bottom, size.height, shape ? 0.3 * size.height : 0, t);
				// With nothing that changes its size, the corners are written in the first frame
				// only.
				still = !growth && !pulses && !shape;
			}
			plane.isShown = true;
			plane.position.set(effect.point.x + right, effect.point.y + up, effect.point.z + away);
			// Duplicates stand a quarter turn apart: at 180 degrees a second, number 1 is at 90 +
			// 90 = 180 after half a second. Without spin the rotation is left alone, so what
			// quadHorn sets afterwards stays.
			if (spin) plane.rotation.y = radians((spin * t) / 1000 + index * 90) + turn;
			plane.opacity = opacity(passed) * (shape?.seen(t) ?? 1);
		},
	});
	return effect;
}

/** A wall that pulses and turns, in the colour of somebody's element. */
export const property = (scene: Scene, row: EffectRecipeRow, point: Point, options?: ShowingOptions): EffectInstance =>
	cylinder(scene, { ...row, rotate: true, alphaMax: 0.6, blendMode: 8 }, point, options);

/**
 * Four sides that meet almost in a point. The height has to go through drawn here, because
 * cylinder reads it with numberOf alone.
 */
const horn = (row: EffectRecipeRow): EffectRecipeRow => ({
	...row,
	topSize: 0.001,
	bottomSize: drawn(row.bottomSize, 1),
	height: drawn(row.height, 1),
	totalCircleSides: 4,
	circleSides: 4,
});

export function quadHorn(scene: Scene, row: EffectRecipeRow, point: Point, options?: ShowingOptions): EffectInstance {
	const color = Array.isArray(row.color) ? row.color : [];
	// Parts that the colour lacks count as 1.
	const [red, green, blue, alphaMax] = [0, 1, 2, 3].map((at) => numberOf(color[at], 1));
	const origin = {
		x: point.x + numberOf(row.originX) * HALF,
		y: point.y,
		z: point.z + numberOf(row.originZ) * HALF,
	};
	const effect = cylinder(scene, { ...horn(row), red, green, blue, alphaMax }, origin, options);
	const [plane] = effect.meshes;
	// Takes the place of the turn that cylinder worked out from the row's angles.
	plane!.rotation.set(radians(drawn(row.rotateX)), radians(drawn(row.rotateY)), radians(drawn(row.rotateZ)));
	// The effect has its own copy of the point, so moving it leaves the caller's alone. Here too
	// the row's z leads up.
	effect.point.x += drawn(row.offsetX) * HALF;
	effect.point.y += drawn(row.offsetZ) * HALF;
	effect.point.z += drawn(row.offsetY) * HALF;
	return effect;
}

const HORN_MS = 670;
const TRAIL_FADES_MS = 800;
/**
 * Also keeps the step above zero; otherwise the loop that places the horns would not end.
 */
const CLOSEST_HORNS = 0.25;

/** Horns that break out of the ground one after the other, from the other party on toward the point. */
export function trail(
	scene: Scene,
	row: EffectRecipeRow,
	point: Point,
	options: ShowingOptions = {},
): EffectInstance | undefined {
	const { other, terrain } = options;
	if (!isPresent(other)) return undefined;
	const from = feetOf(other);
	const spawned = Array.isArray(row.spawn) ? (row.spawn as EffectRecipeRow[]) : [];
	// Units a millisecond: the usual 24 gives 0.012, and an interval of 50 ms then sets horns 0.6
	// apart.
	const speed = numberOf(row.speed, 24) / 2000;
	const step = Math.max(CLOSEST_HORNS, numberOf(row.interval, 50) * speed);
	let next = 0;
	let finished = false;
	const children: EffectInstance[] = [];
	const effect = begin(scene, point, showing(row, options), {
		children,
		pictures: spawned.map(({ texture }) => String(texture)),
		draw(t, now) {
			const { x, y, z } = effect.point;
			// Never zero, since places are found by dividing by it, even if both stand on one
			// spot.
			const length = Math.max(0.1, Math.hypot(x - from.x, z - from.z));
			const end = length + numberOf(row.overshoot) * HALF;
			const reach = Math.min(end, t * speed);
			// Catches up on all horns due since the last frame, so a slow frame leaves no gap. At
			// 110 ms the reach is 1.32, and horns stand at 0, 0.6 and 1.2.
			for (; next <= reach; next += step) {
				const place = { x: from.x + ((x - from.x) * next) / length, y, z: from.z + ((z - from.z) * next) / length };
				place.y = terrain?.(place.x, place.z) ?? y;
				for (const one of spawned) {
					const duration = numberOf(one.duration, HORN_MS);
					children.push(cylinder(scene, horn(one), place, { start: now, duration, period: duration }));
				}
			}
			if (finished || reach < end) return;
			finished = true;
			// Counted from the last horn, and longer than the usual 670 ms of one, so that it can
			// play to its end.
			effect.duration = t + TRAIL_FADES_MS;
		},
	});
	return effect;
}

const SEGMENTS = 16;
/**
 * How far the tail lags behind the head, as a share of the pass.
 */
const TAIL = 0.24;

function strip(): Outline {
	const sections = SEGMENTS + 1;
	const uvs = new Float32Array(sections * 4);
	for (let k = 0; k < sections; k++) uvs.set([k / SEGMENTS, 0, k / SEGMENTS, 1], k * 4);
	return {
		corners: new Float32Array(sections * 6),
		uvs,
		quads: joined(SEGMENTS),
	};
}

/** Winds up around the point, or hops away from it. */
export function ribbon(scene: Scene, row: EffectRecipeRow, point: Point, options: ShowingOptions = {}): EffectInstance {
	const shown = showing(row, options);
	const { pictures, planes } = resources(scene);
	const file = row.texture ? String(row.texture) : undefined;
	const plane = planes.add(new EffectPlane("hvRibbon", file ? pictures.get(file) : null, "free", strip()));
	// Two values for each section, in the order of its corners; painting multiplies them by the
	// plane's opacity.
	const seen = new Float32Array(2 * (SEGMENTS + 1));
	plane.seen = seen;
	blend(plane, row);
	const direction = Math.random() * 2 * Math.PI;
	const radius = numberOf(row.radius, 1);
	const height = numberOf(row.height, 1);
	const width = numberOf(row.width, 0.12);
	const winds = row.law === "helix";
	const opacity = opacityOf(row, shown.index);
	const effect = begin(scene, point, shown, {
		meshes: [plane],
		pictures: file ? [file] : [],
		draw(t) {
			const passed = passedOf(shown, t);
			const { corners } = plane;
			for (let k = 0; k <= SEGMENTS; k++) {
				const behind = k / SEGMENTS;
				// Halfway through, the head is at 0.5 and the tail's end at 0.26. At the beginning
				// the sections lie together at 0 and unroll from there.
				const at = Math.max(0, passed - TAIL * behind);
				// Four turns a pass; a second duplicate winds on the opposite side.
				const angle = direction + 8 * Math.PI * at + shown.index * Math.PI;
				const travel = 3 * radius * at;
				const x = winds ? Math.cos(angle) * radius : Math.cos(direction) * travel;
				// Three hops, each lower than the one before: their peaks are near 5/6, 1/2 and
				// 1/6 of the height, always 0.2 above the point.
				const y = winds ? height * (0.1 + 0.9 * at) : Math.abs(Math.sin(3 * Math.PI * at)) * height * (1 - at) + 0.2;
				const z = winds ? Math.sin(angle) * radius : Math.sin(direction) * travel;
				// Shifts in x and z to either side of the middle line, so the strip is twice this
				// width and its edges are level.
				const across = Math.cos(angle + Math.PI / 2) * width;
				const along = Math.sin(angle + Math.PI / 2) * width;
				const corner = k * 6;
				corners[corner] = x - across;
				corners[corner + 1] = corners[corner + 4] = y;
				corners[corner + 2] = z - along;
				corners[corner + 3] = x + across;
				corners[corner + 5] = z + along;
				// Fades toward the tail, and hides sections that have barely left the start.
				seen[k * 2] = seen[k * 2 + 1] = (1 - behind) * Math.min(1, 10 * at);
			}
			plane.isShown = true;
			plane.position.set(effect.point.x, effect.point.y, effect.point.z);
			plane.opacity = opacity(passed) * (1 - passed);
		},
	});
	return effect;
}
