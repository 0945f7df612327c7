// What an outfit is, and what several of them share.

import { type Material, ramp } from "../../../drawing/materials";
import type { Sculpture } from "../../../drawing/solids";
import * as wear from "../garments";
import { SKIN } from "../person";
import type { Bones } from "../pose";

export interface Outfit {
	/** Name of the sprite files. */
	key: string;
	/** Dyes replace the colours of `cloth`; the rest of the list keeps its own. */
	cloth: Material;
	materials: readonly Material[];
	dress(s: Sculpture, b: Bones, woman: boolean): void;
	/** Its third attack draws a bow; others thrust. */
	shoots?: boolean;
	/** It sits on the mount that `dress` draws. */
	rides?: boolean;
}

type Girth = readonly [number, number, number, number];
export const girth = (woman: boolean, more = 0): Girth =>
	woman ? [6.8 + more, 5 + more, 6.4 + more, 5.8 + more] : [6.8 + more, 6 + more, 7.4 + more, 6.8 + more];

export function bareArms(s: Sculpture, b: Bones, r = 2.3): void {
	for (const arm of wear.arms(b)) {
		wear.sleeve(s, arm, SKIN, 1, [r, r]);
		wear.hand(s, arm, SKIN);
	}
}

const DYES = ["#a8434f", "#3f7f78", "#4f5f9f", "#c9a24a"] as const;

/** The outfit's colours in dye 1 to 4; 0 is its own. */
export const dyed = (outfit: Outfit, dye: number): Material[] =>
	outfit.materials.map((m) => (dye && m === outfit.cloth ? { ...m, tones: ramp(DYES[dye - 1]) } : m));
