// What every kind of row has in common when it is built: its time, whom it concerns, and how its planes blend.

import type { EffectRecipeRow } from "../data/effect-recipes";
import type { Scene } from "../engine/core";
import { clock } from "../shell/clock";
import type { EffectActor, EffectInstance, Point } from "./effect";
import { Blend, type EffectPlane } from "./planes";
import { clamp, numberOf } from "./recipe-values";
import { start } from "./stage";

export type GroundHeight = (x: number, z: number) => number;

/** One appearance of a row: the when and the who. */
export interface Showing {
	start: number;
	/** One pass of its motion. */
	period: number;
	duration: number;
	loop: boolean;
	/** Which of its duplicates it is. */
	index: number;
	level?: number | undefined;
	follow?: EffectActor | undefined;
	/** Whom it plays on, and the other party. */
	actor?: EffectActor | null | undefined;
	other?: EffectActor | null | undefined;
	terrain?: GroundHeight | undefined;
}

export type ShowingOptions = Partial<Showing>;

/** Makes what a row of one kind shows, or nothing where something that it needs is missing. */
export type RowBuilder = (
	scene: Scene,
	row: EffectRecipeRow,
	point: Point,
	options?: ShowingOptions,
) => EffectInstance | undefined;

const USUAL_PERIOD = 1000;

export function showing(row: EffectRecipeRow, options: ShowingOptions = {}): Showing {
	const period = Math.max(1, options.period ?? numberOf(row.duration, USUAL_PERIOD));
	return { start: clock(), duration: period, loop: false, index: 0, ...options, period };
}

/** How much of a pass is over. */
export const passedOf = ({ loop, period }: Showing, t: number): number => clamp((loop ? t % period : t) / period);

export function begin(
	scene: Scene,
	point: Point,
	{ start: from, duration, follow }: Showing,
	rest: Partial<EffectInstance>,
): EffectInstance {
	return start(scene, { start: from, duration, follow, point: { ...point }, meshes: [], ...rest });
}

const ADDED = 2;

/** Nothing of it is seen before its first frame. */
export function blend(plane: EffectPlane, row: EffectRecipeRow): void {
	plane.blend = row.blendMode === ADDED ? Blend.Light : Blend.Over;
	plane.order = numberOf(row.zIndex);
	plane.tint.set(numberOf(row.red, 1), numberOf(row.green, 1), numberOf(row.blue, 1));
	plane.opacity = clamp(numberOf(row.alphaMax, 1));
	plane.isShown = false;
}
