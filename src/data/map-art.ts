// The server's arenas are places of their own rules that reuse another map's art. This table leads from a server's map to
// the map whose files show it.

import arenaCollision from "./made/arena-collision";

/** The eight arenas of a family are numbered from 1; the number of their art follows. */
const FAMILIES: Record<string, readonly string[]> = {
	pvp_y: ["dovezave", "izlude", "payon", "alberta", "morocc"],
	pvp_n: ["prt_maze02", "job_hunter", "job_wizard", "job_priest", "job_knight"],
};

const arenas = Object.entries(FAMILIES).flatMap(([family, arts]) =>
	arts.flatMap((art, index) =>
		Array.from({ length: 8 }, (_, arena) => [`${family}_${arena + 1}-${index + 1}`, art] as const),
	),
);

export const mapArt: Readonly<Record<string, string>> = {
	...Object.fromEntries(arenas),
	pvp_n_room: "pvp_room",
	pvp_y_room: "pvp_room",
	pvp_room: "pvp_room",
	pvp_2vs2: "pvp_2vs2",
};

/** Where players may strike each other. */
export const isArena = (map: string): boolean => /^pvp_(?:[yn]_[1-8]-[1-5]|2vs2)$/.test(map);

/** The server's own cell types where they differ from the art's: patch ids by map, and the patches. */
export interface CollisionPatches {
	maps: Readonly<Record<string, string>>;
	patches: Readonly<Record<string, CollisionPatch>>;
}

interface CollisionPatch {
	width: number;
	height: number;
	/** First cell, number of cells, their type. */
	runs: readonly (readonly number[])[];
}

export const serverCollision: CollisionPatches = arenaCollision;
