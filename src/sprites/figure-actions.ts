// What a character can be seen doing, and which frames of its body and hair show it.

import type { ActFile, ActFrame } from "./actions";
import { COLUMNS, DIRECTIONS, type FigureFrames, type FigureParts, placeFigure } from "./figure-sheet";
import type { FigureTiming } from "./figure-texture";

/** Each action's first number in the sprite files. */
export const ACTION_BASES = {
	idle: 0,
	walk: 8,
	sit: 16,
	pickup: 24,
	attack: 40,
	hurt: 48,
	die: 64,
	attack2: 80,
	attack3: 88,
	cast: 96,
} as const;

export type FigureAction = keyof typeof ACTION_BASES;

export const ATTACKS = ["attack", "attack2", "attack3"] as const satisfies FigureAction[];

export const actionOfBase = (base: number): FigureAction =>
	(Object.keys(ACTION_BASES) as FigureAction[]).find((name) => ACTION_BASES[name] === base) ?? "attack";

const USUAL_DELAY = 100;

interface Shown extends FigureTiming {
	frames: FigureFrames;
}

/** The same pair of frames is the same list of images, so that it is drawn once. */
function pairing(parts: FigureParts): (body?: ActFrame, hair?: ActFrame) => FigureFrames[number] {
	const known = new Map<ActFrame, Map<ActFrame, NonNullable<FigureFrames[number]>>>();
	return (body, hair) => {
		if (!body || !hair) return undefined;
		const pairs = known.get(body) ?? new Map();
		known.set(body, pairs);
		const placed = pairs.get(hair) ?? placeFigure(parts, body, hair);
		pairs.set(hair, placed);
		return placed;
	};
}

const delays = (act: ActFile, base: number): number[] =>
	act.slice(base, base + DIRECTIONS).map((action) => action.delay || USUAL_DELAY);

/** Walking, fighting and the like: up to eight frames. Standing shows only the first, the others turn the head. */
function moving(parts: FigureParts, name: FigureAction): Shown {
	const base = ACTION_BASES[name];
	const pair = pairing(parts);
	const frames: FigureFrames = new Array(DIRECTIONS * COLUMNS);
	const counts: number[] = [];
	for (let d = 0; d < DIRECTIONS; d++) {
		const body = parts.bodyAct[base + d];
		const hair = parts.hairAct[base + d] ?? parts.hairAct[d];
		if (!body?.length || !hair?.length) throw new Error(`Character ACT action is unavailable: ${name}`);
		const count = name === "idle" ? 1 : Math.min(COLUMNS, body.length);
		for (let f = 0; f < count; f++) frames[d * COLUMNS + f] = pair(body[f], hair[Math.min(f, hair.length - 1)]);
		counts.push(count);
	}
	return {
		frames,
		hvActionFrames: counts,
		hvActionDelays: delays(parts.bodyAct, base),
		hvActionBase: base,
	};
}

/** Sitting and lying: one pose, which fills the whole row. */
function resting(parts: FigureParts, name: "sit" | "die"): Shown {
	const base = ACTION_BASES[name];
	const pair = pairing(parts);
	const frames: FigureFrames = new Array(DIRECTIONS * COLUMNS);
	const standing = parts.hairAct[0]?.[0];
	for (let d = 0; d < DIRECTIONS; d++) {
		const body = parts.bodyAct[base + d] ?? [];
		const hair = parts.hairAct[base + d];
		for (let column = 0; column < COLUMNS; column++) {
			const f = name === "sit" ? column % (body.length || 1) : 0;
			frames[d * COLUMNS + column] = pair(body[f], hair?.[f] ?? hair?.[0] ?? standing);
		}
	}
	return {
		frames,
		hvActionFrames: new Array(DIRECTIONS).fill(1),
		hvActionDelays: delays(parts.bodyAct, base),
		hvActionBase: base,
	};
}

export const showAction = (parts: FigureParts, name: FigureAction): Shown =>
	name === "sit" || name === "die" ? resting(parts, name) : moving(parts, name);

/** Which frame of an action is shown after a time. A duration stretches the frames over it. */
export function characterFrame(
	texture: Partial<FigureTiming> | null | undefined,
	direction: number | undefined,
	elapsed: number | undefined,
	duration?: number | null,
	loop?: boolean,
	fallbackCount?: number,
): number {
	const d = turned(direction);
	const frames = texture?.hvActionFrames ? texture.hvActionFrames[d] || 1 : fallbackCount || 1;
	const count = Math.min(COLUMNS, Math.max(1, frames));
	const delay =
		typeof duration === "number" && Number.isFinite(duration)
			? duration / count
			: texture?.hvActionDelays?.[d] || USUAL_DELAY;
	const frame = Math.floor(Math.max(0, elapsed || 0) / Math.max(1, delay));
	return loop ? frame % count : Math.min(count - 1, frame);
}

/** Milliseconds that an action takes at its own pace. */
export function characterActionDuration(
	texture: Partial<FigureTiming> | null | undefined,
	direction: number | undefined,
): number {
	const d = turned(direction);
	const count = texture?.hvActionFrames ? texture.hvActionFrames[d] || 1 : 3;
	return count * (texture?.hvActionDelays?.[d] || USUAL_DELAY);
}

const turned = (direction: number | undefined): number => (((direction || 0) % DIRECTIONS) + DIRECTIONS) % DIRECTIONS;
