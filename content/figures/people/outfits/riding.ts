// The same outfits in the saddle.

import { material } from "../../../drawing/materials";
import { mount, type Tack } from "../mount";
import { gold, leather } from "../stuffs";
import { crusader } from "./crusader";
import { knight } from "./knight";
import type { Outfit } from "./outfit";

function mounted(rider: Outfit, tack: Omit<Tack, "cloth" | "trim">): Outfit {
	// The tack's values are its materials. The Set below drops repeats by identity, so gold that
	// the rider already lists is not listed twice.
	const own = Object.values(tack);
	return {
		key: `${rider.key}_riding`,
		cloth: rider.cloth,
		rides: true,
		materials: [...new Set([...rider.materials, ...own, gold])],
		// The mount's cloth is the rider's own cloth object, so one dye serves both. The rider's
		// `dress` runs unchanged, then the mount is added.
		dress(s, b, woman) {
			rider.dress(s, b, woman);
			mount(s, b, { ...tack, cloth: rider.cloth, trim: gold });
		},
	};
}

export const knightRiding = (): Outfit =>
	mounted(knight(), {
		wool: material("fleece", "#8d6a52"),
		hide: leather,
		horn: material("horn", "#e9d6ac", 0.4),
	});

export const crusaderRiding = (): Outfit =>
	mounted(crusader(), {
		wool: material("fleece", "#f2ead9"),
		hide: material("dark hide", "#54465a"),
		horn: material("horn", "#d8a95a", 0.4),
	});
