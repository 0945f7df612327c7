// Leather and metal that many people wear.

import { material } from "../../drawing/materials";

/**
 * Single shared objects: outfits list and draw with these very ones. A dye makes a changed copy of
 * a material and leaves the original alone.
 */
export const steel = material("steel", "#a9b7c6", 1);
export const gold = material("gold", "#e0ad45", 0.8);
export const leather = material("leather", "#8a5636", 0.15);
export const darkLeather = material("dark leather", "#5d4038", 0.15);
export const linen = material("linen", "#efe3c8");
export const white = material("white linen", "#f7f2e6");
