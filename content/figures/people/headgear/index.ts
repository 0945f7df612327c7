// Headgear. Each piece is a sprite of its own, laid over the hair, so it is made a little wider than the widest hair.

import { HATS } from "./hats";
import { MASKS } from "./masks";
import type { Worn } from "./shapes";

export const HEADGEAR: readonly Worn[] = [...HATS, ...MASKS];

/** A piece's view number is the first item that shows it. */
export const viewOf = ([items]: Worn): number => items[0];

/** View number by item, for the item table. */
export const headgearViews = (): Record<number, number> =>
	Object.fromEntries(HEADGEAR.flatMap((worn) => worn[0].map((item) => [item, viewOf(worn)])));
