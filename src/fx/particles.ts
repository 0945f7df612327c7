// Rows of one picture, or of one sprite, that floats, flies, circles or lies on the ground.

import { type EffectRecipeRow, type EffectSprite, effectRecipes, type SpriteLayer } from "../data/effect-recipes";
import { type Scene, Vector3 } from "../engine/core";
import { entryOf } from "../shell/entry-of";
import { type EffectInstance, feetOf, isPresent, type Point } from "./effect";
import { EffectPlane } from "./planes";
import { begin, blend, passedOf, type Showing, type ShowingOptions, showing } from "./recipe-row";
import {
	axisOf,
	type Change,
	clamp,
	drawn,
	eased,
	HALF,
	numberOf,
	opacityOf,
	PIXELS_A_UNIT,
	pick,
	radians,
	sizeOf,
} from "./recipe-values";
import { resources } from "./stage";

/** Where a particle is at a moment, how large, and how far turned. */
interface Pose {
	x: number;
	y: number;
	z: number;
	wide: number;
	high: number;
	/** Radians against the clock. */
	turn: number;
}

/** A full turn of the recipes. */
const TURN = 350;
const QUARTER = 90;
const HEAD = -100;
const ABOVE_FEET_2D = 1.2;
const NORMAL_SIZE = 100;

const way = new Vector3();
const seen = new Vector3();

/** The way from one place to another as the camera sees it, as an angle on the screen. */
function angleOnScreen(scene: Scene, x: number, y: number, z: number): number {
	way.set(x, y, z);
	const view = scene.activeCamera?.getViewMatrix();
	if (view) Vector3.TransformNormalToRef(way, view, seen);
	else seen.copyFrom(way);
	return Math.atan2(seen.y, seen.x);
}

/** Everything about a row's motion is read and drawn by lot once; the result only reckons. */
function motionOf(
	scene: Scene,
	row: EffectRecipeRow,
	point: Point,
	shown: Showing,
): (pose: Pose, passed: number, t: number) => void {
	const { index, other } = shown;
	let xs = axisOf(row, "posx");
	let zs = axisOf(row, "posy");
	const ys = axisOf(row, "posz");
	const widths = sizeOf(row, "X", index);
	const heights = sizeOf(row, "Y", index);
	const built = radians(row.angleRand === undefined ? drawn(row.angle) : drawn(row.angleRand));
	if (row.circlePattern) {
		const inner = numberOf(row.circleInnerSize);
		const outer = drawn(row.circleOuterSizeRand);
		const outward = (share: number): Change => [share * inner, share * outer];
		xs = outward(Math.sin(built));
		zs = outward(Math.cos(built));
	}
	const [smoothX, smoothZ, smoothY] = [!!row.posxSmooth, !!row.posySmooth, !!row.poszSmooth];
	const drift = numberOf(row.driftY) / 1000;

	const across = row.rotatePosX === undefined ? undefined : numberOf(row.rotatePosX) * HALF;
	const along = row.rotatePosY === undefined ? undefined : numberOf(row.rotatePosY) * HALF;
	const circling = radians(TURN * numberOf(row.nbOfRotation, 1));
	const late = radians((numberOf(row.rotateLate) + index * numberOf(row.rotateLateDelta)) * QUARTER);
	const side = row.rotationClockwise ? -1 : 1;

	const from = (row.toSrc || row.fromSrc) && isPresent(other) ? feetOf(other) : undefined;
	const outbound = !!row.fromSrc;
	const [retreat, arc] = [numberOf(row.retreat) * HALF, numberOf(row.arc) * HALF];
	const lift = numberOf(row.zOffset, 1) * HALF;
	const lifts: Change = [numberOf(row.zOffsetStart) * HALF, numberOf(row.zOffsetEnd) * HALF];

	const spin = radians(numberOf(row.spinDegrees));
	const hovers = row.type === "HOVER";
	const hoverSize = numberOf(row.size, 0.7);
	const hoverHeight = numberOf(row.height, 0.5);

	return (pose, passed, t) => {
		pose.x = eased(xs, passed, smoothX) * HALF;
		pose.z = eased(zs, passed, smoothZ) * HALF;
		pose.y = eased(ys, passed, smoothY) * HALF + drift * t;
		const angle = passed * circling - late;
		if (across !== undefined) pose.x = Math.cos(angle) * across * side;
		if (along !== undefined) pose.z = Math.sin(angle) * along;
		pose.turn = built + spin * passed;
		if (from) {
			const travel = outbound ? passed : 1 - passed;
			const bend = Math.sin(Math.PI * passed);
			const dx = from.x - point.x;
			const dz = from.z - point.z;
			const distance = Math.max(0.01, Math.hypot(dx, dz));
			pose.x += dx * travel - (dx / distance) * retreat * bend;
			pose.z += dz * travel - (dz / distance) * retreat * bend;
			pose.y += (from.y - point.y) * travel + arc * bend + lift + eased(lifts, passed, false);
			if (row.rotateToTarget) {
				const ahead = outbound ? 1 : -1;
				pose.turn = built + angleOnScreen(scene, dx * ahead, (from.y - point.y) * ahead, dz * ahead);
			}
		}
		pose.wide = eased(widths, passed, !!row.sizeSmooth) / PIXELS_A_UNIT;
		pose.high = eased(heights, passed, !!row.sizeSmooth) / PIXELS_A_UNIT;
		if (hovers) {
			pose.wide = pose.high = hoverSize;
			pose.y = hoverHeight + 0.15 * Math.sin(0.002 * t);
		}
		if (row.type === "2D") pose.y += ABOVE_FEET_2D;
	};
}

const spot: Point = { x: 0, y: 0, z: 0 };

function placeOf({ x, y, z }: Pose, at: Point): Point {
	spot.x = at.x + x;
	spot.y = at.y + y;
	spot.z = at.z + z;
	return spot;
}

const PLAIN: SpriteLayer = {
	spr: 0,
	sprType: 0,
	x: 0,
	y: 0,
	sx: 1,
	sy: 1,
	mirror: false,
	angle: 0,
	color: [1, 1, 1, 1],
};
const PLAIN_FRAME = { layers: [PLAIN] };

/** Draws a pose on the planes of a particle. */
type Painter = (pose: Pose, t: number, opacity: number, at: Point) => void;

interface Painting {
	planes: EffectPlane[];
	pictures: readonly string[];
	paint: Painter;
}

const listed = (value: unknown): string[] => (Array.isArray(value) ? value.map(String) : []);

function pictured(scene: Scene, row: EffectRecipeRow, { level }: Showing): Painting | undefined {
	const { pictures, planes } = resources(scene);
	const cycle = listed(row.textures);
	const byLevel = listed(row.levelTextures);
	const first =
		byLevel[clamp((level || 1) - 1, 0, byLevel.length - 1)] ?? (row.texture ? String(row.texture) : pick(cycle));
	if (!first) return undefined;
	const changes = cycle.length > 1 && !row.randomTexture;
	const files = changes ? [first, ...cycle] : [first];
	pictures.prepare(files);
	const delay = numberOf(row.frameDelay, 50);
	const isFlat = row.type === "TILE_TEXTURE" || row.type === "TILE";
	const plane = planes.add(new EffectPlane("hvParticle", pictures.get(first), isFlat ? "flat" : "facing"));
	blend(plane, row);
	return {
		planes: [plane],
		pictures: files,
		paint(pose, t, opacity, at) {
			plane.lay(placeOf(pose, at), pose.wide, pose.high, pose.turn);
			if (changes) plane.picture = pictures.get(cycle[Math.floor(t / delay) % cycle.length]!);
			plane.opacity = opacity;
		},
	};
}

/** Shows the image of a page on the quad, turned over where the layer says so. */
function cutOut(plane: EffectPlane, image: EffectSprite["frames"][number], { mirror, sx, sy }: SpriteLayer): void {
	const { x, y, w, h, sw, sh } = image;
	const sides = [x / sw, (x + w) / sw];
	const edges = [1 - y / sh, 1 - (y + h) / sh];
	if (mirror !== sx < 0) sides.reverse();
	if (sy < 0) edges.reverse();
	const [left, right] = sides as [number, number];
	const [top, bottom] = edges as [number, number];
	plane.uvs = new Float32Array([left, top, right, top, right, bottom, left, bottom]);
}

function spriteDrawn(
	scene: Scene,
	row: EffectRecipeRow,
	shown: Showing,
	sprite: EffectSprite,
	chosenAction: (() => number) | undefined,
): Painting | undefined {
	const [firstImage] = sprite.frames;
	if (!firstImage) return undefined;
	const { pictures, planes } = resources(scene);
	const files = [...new Set(sprite.frames.map(({ file }) => file))];
	pictures.prepare(files);
	const { actions } = sprite;
	const plays = row.type === "SPR";
	const own = actions[numberOf(row.frame)] ?? actions[0];
	const most = Math.max(1, ...(own?.frames ?? []).map(({ layers }) => layers.length));
	const layers = Array.from({ length: most }, () => {
		const plane = planes.add(new EffectPlane("hvSprite", pictures.get(firstImage.file)));
		blend(plane, row);
		return plane;
	});

	const frameAt = (t: number): { readonly layers: readonly SpriteLayer[] } | undefined => {
		const action = plays ? ((chosenAction && actions[chosenAction()]) ?? own) : actions[0];
		if (!action) return PLAIN_FRAME;
		const count = action.frames.length;
		if (!count) return plays ? undefined : PLAIN_FRAME;
		if (!plays) return action.frames[row.playSprite ? Math.floor(t / Math.max(1, action.delay)) % count : 0];
		const delay = Math.max(1, numberOf(row.delayFrame, action.delay));
		const step = Math.floor(Math.max(0, t - numberOf(row.animationDelay)) / delay);
		return action.frames[shown.loop || row.repeat ? step % count : Math.min(count - 1, step)];
	};

	const scale = numberOf(row.spriteScale, 1);
	const anchor = numberOf(row.yOffset, row.head ? HEAD : 0);
	const beside = numberOf(row.xOffset);
	const tint = [numberOf(row.red, 1), numberOf(row.green, 1), numberOf(row.blue, 1)] as const;
	const cuts: (SpriteLayer | undefined)[] = [];
	return {
		planes: layers,
		pictures: files,
		paint(pose, t, opacity, at) {
			const frame = frameAt(t);
			layers.forEach((plane, number) => {
				const layer = frame?.layers[number];
				const image =
					layer && layer.spr >= 0 ? sprite.frames[layer.spr + (layer.sprType === 1 ? sprite.indexed : 0)] : undefined;
				if (!layer || !image) {
					plane.isShown = false;
					return;
				}
				if (cuts[number] !== layer) {
					cuts[number] = layer;
					cutOut(plane, image, layer);
					plane.picture = pictures.get(image.file);
				}
				const [widen, heighten] = plays
					? [scale, scale]
					: [(pose.wide * PIXELS_A_UNIT) / NORMAL_SIZE, (pose.high * PIXELS_A_UNIT) / NORMAL_SIZE];
				plane.lay(
					placeOf(pose, at),
					(image.w / PIXELS_A_UNIT) * Math.abs(layer.sx) * widen,
					(image.h / PIXELS_A_UNIT) * Math.abs(layer.sy) * heighten,
					pose.turn - radians(layer.angle),
					((layer.x + beside) * scale) / PIXELS_A_UNIT,
					(-(layer.y + anchor) * scale) / PIXELS_A_UNIT,
				);
				const [red, green, blue, alpha] = layer.color as [number, number, number, number];
				plane.tint.set(tint[0] * red, tint[1] * green, tint[2] * blue);
				plane.opacity = opacity * alpha;
			});
		},
	};
}

/** With `action`, a sprite shows the action that this tells at any moment. */
export function particle(
	scene: Scene,
	row: EffectRecipeRow,
	point: Point,
	options: ShowingOptions & { action?: () => number } = {},
): EffectInstance | undefined {
	const shown = showing(row, options);
	let painting: Painting | undefined;
	if (row.sprite) {
		const sprite = entryOf(effectRecipes.sprites, String(row.sprite));
		painting = sprite && spriteDrawn(scene, row, shown, sprite, options.action);
	} else painting = pictured(scene, row, shown);
	if (!painting) return undefined;

	const { planes, pictures, paint } = painting;
	const opacity = opacityOf(row, shown.index);
	const pose: Pose = { x: 0, y: 0, z: 0, wide: 0, high: 0, turn: 0 };
	const effect = begin(scene, point, shown, {
		meshes: planes,
		pictures,
		draw(t) {
			const passed = passedOf(shown, t);
			move(pose, passed, t);
			paint(pose, t, opacity(passed), effect.point);
		},
	});
	const move = motionOf(scene, row, effect.point, shown);
	return effect;
}

const TILE_SIZE = 35;

/** A flat square in one colour. */
export function tile(
	scene: Scene,
	row: EffectRecipeRow,
	point: Point,
	options?: ShowingOptions,
): EffectInstance | undefined {
	const color = row.color as { r: number; g: number; b: number; a: number } | undefined;
	if (!color) return undefined;
	const { r: red, g: green, b: blue, a: alphaMax } = color;
	const texture = effectRecipes.textures.white;
	return particle(scene, { size: TILE_SIZE, ...row, texture, red, green, blue, alphaMax }, point, options);
}
