// Cells and world points. One world unit is one cell; a map is centred on the world's origin.

import type { CollisionGrid } from "../maps/map";

/** Half a map's size while its grid is unknown: one pair for all maps, so that a saved cell comes back as itself. */
const UNKNOWN = { halfW: 156, halfH: 196 };

export const DEFAULT_MAP = "dovezave";

export interface Cell {
	x: number;
	y: number;
}

type Halves = Pick<CollisionGrid, "halfW" | "halfH">;

export const halvesOf = (grid: Halves | null): Halves => (grid?.halfW && grid.halfH ? grid : UNKNOWN);

export const cellAt = (worldX: number, worldZ: number, { halfW, halfH }: Halves): Cell => ({
	x: Math.floor(worldX + halfW),
	y: Math.floor(worldZ + halfH),
});

export const centreOfCell = (cell: Cell, { halfW, halfH }: Halves): { x: number; z: number } => ({
	x: cell.x + 0.5 - halfW,
	z: cell.y + 0.5 - halfH,
});

/** Where one arrives on a map when nothing says otherwise. */
export const arrivalCell = (map: string): Cell => (map === "prt_fild08" ? { x: 170, y: 366 } : { x: 156, y: 191 });

const MAP_NAME = /^[a-z0-9_-]{1,32}$/;

export const isMapName = (name: unknown): name is string => typeof name === "string" && MAP_NAME.test(name);

/** A map's name from a file name or a saved value of any letter case; the capital where it is none. */
export function mapNamed(value: unknown): string {
	const name = String(value ?? "")
		.trim()
		.replace(/\.(gat|rsw)$/i, "")
		.trim()
		.toLowerCase();
	return isMapName(name) ? name : DEFAULT_MAP;
}
