// The lie of the land: what the maps are called, and where one leads into the other.

import mapNames from "./made/map-names";
import warps from "./made/warps";
import { isArena, mapArt } from "./map-art";

/** One way from map to map; positions are cells. */
export interface Warp {
	name: string;
	x: number;
	y: number;
	spanX: number;
	spanY: number;
	targetMap: string;
	targetX: number;
	targetY: number;
}

export const worldWarps: Readonly<Record<string, readonly Warp[]>> = warps;
/** What the player reads for a map's name. */
export const worldNames: Readonly<Record<string, string>> = {
	...mapNames,
	...Object.fromEntries(
		Object.keys(mapArt)
			.filter(isArena)
			.map((map) => [map, "Gelanggang"]),
	),
};
