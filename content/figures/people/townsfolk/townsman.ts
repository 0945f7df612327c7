// People and man-shaped monsters that are one sprite each: face, hair, hat and clothes together.

import { type Material, ramp } from "../../../drawing/materials";
import type { Sculpture } from "../../../drawing/solids";
import type { Dab } from "../../drawing/raster";
import { type Action, actorActions } from "../actions";
import { EYES, HAIR, RIBBON } from "../hair";
import { type Bones, type Build, type Pose, pose } from "../pose";

export interface Townsman {
	key: string;
	build: Build;
	/** The list gives each material its place in the palette, `colours` what is seen there. */
	materials: readonly Material[];
	colours: readonly Material[];
	actions: readonly Action[];
	dress(s: Sculpture, b: Bones, direction: number): Dab[];
}

export const hairOf = (hair: string, ribbon: string): Material[] => [
	{ ...HAIR, tones: ramp(hair) },
	{ ...RIBBON, tones: ramp(ribbon) },
	EYES,
];

/** The usual actions with the voice given, but standing with the hands elsewhere. */
export const standing = (stance: Partial<Pose>, voice: string): Action[] =>
	actorActions(voice).map((a) =>
		a.name === "stand" ? { ...a, frames: a.frames.map((p) => pose({ ...stance, hips: p.hips, wind: p.wind })) } : a,
	);
