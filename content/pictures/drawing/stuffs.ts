// What things are made of. Every colour is a short ramp of tones, so a thing keeps its form in any colour.

import { inks, type Material, material } from "../../drawing/materials";
import type { Burning } from "./scan";

/**
 * Materials are compared by identity when outlines and lone pixels are settled, so the same kind
 * and colour must give the same object. The key takes the hex text literally: another spelling of
 * one colour makes a second material.
 */
const made = new Map<string, Material>();

const once = (key: string, make: () => Material): Material => {
	let m = made.get(key);
	if (!m) {
		m = make();
		made.set(key, m);
	}
	return m;
};

export const cloth = (hex: string): Material => once(`cloth ${hex}`, () => material("cloth", hex, 0));
export const metal = (hex: string): Material => once(`metal ${hex}`, () => material("metal", hex, 1));
export const glass = (hex: string): Material => once(`glass ${hex}`, () => material("glass", hex, 0.9, 1, 0.9));
export const satin = (hex: string): Material => once(`satin ${hex}`, () => material("satin", hex, 0.35));

/** One colour whatever the light: eyes, letters, marks. */
export const ink = (hex: string): Material => once(`ink ${hex}`, () => inks("ink", hex, hex, hex, hex, hex, hex));

/**
 * The burns key makes the scan take light from how far a surface turns towards us. These are not
 * kept in the map, so each call gives a distinct material.
 */
const burning = (name: string, ...tones: string[]): Burning => ({ ...inks(name, ...tones), burns: true });

/**
 * Tones run from brightest to darkest, the sixth being for outlines. Without lift or shadow, a
 * surface facing us squarely has light 0.98 and gets the first tone in pixel art; one seen edge-on
 * has 0.18 and gets the fifth.
 */
export const fire = burning("fire", "#fff6c9", "#ffe067", "#ffab35", "#ee6a2c", "#b93a2a", "#5a1c24");
export const frost = burning("frost", "#ffffff", "#d8f7ff", "#9be0f7", "#5fb3e6", "#3a7cc4", "#1e3260");
export const spark = burning("spark", "#ffffff", "#fffbc4", "#ffe75a", "#f0b92e", "#b9802a", "#4a3020");
export const holy = burning("holy", "#ffffff", "#fff8dc", "#ffeaa0", "#f2c860", "#c9913f", "#5c3a2a");
export const soul = burning("soul", "#ffffff", "#f4e2ff", "#d3aef5", "#a577dd", "#7449ad", "#2f1f52");
export const venom = burning("venom", "#f6ffc9", "#d2f070", "#9ccb45", "#659a3c", "#41703b", "#1d3327");
export const wind = burning("wind", "#ffffff", "#e2fff0", "#a6ecc9", "#64c7a4", "#3c937f", "#17423f");
export const shadow = burning("shadow", "#e9c7f2", "#b78ad0", "#7f55a0", "#573777", "#3a2455", "#1a1030");

export const iron = metal("#a9b7c6");
export const steel = metal("#c3cfdc");
export const gold = metal("#e0ad45");
export const copper = metal("#c97b4a");
export const wood = cloth("#9a6a3c");
export const leather = satin("#8a5636");
export const linen = cloth("#efe3c8");
export const bone = cloth("#efe6cd");
export const skin = cloth("#f2c39b");
export const stone = cloth("#a39b94");
export const parchment = cloth("#ecd8a8");
export const leaf = cloth("#6aa84a");
/**
 * The painters look for the name "ink": such a material casts no shadow and draws no line over a
 * neighbouring solid.
 */
export const dark = ink("#2b1d2c");
export const pale = ink("#fffaf2");
