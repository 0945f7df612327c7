// The server takes a walk in segments. Each is asked for, accepted, and walked.

import type { Gameplay } from "../game/gameplay";
import { type Cell, centreOfCell } from "../game/place";
import type { Waypoint } from "../maps/map";
import { gameNetwork } from "../net/network";
import { WALKING_PACE } from "./server-mode";

export interface Segment {
	/** The cell that the server was asked for; null while none is. */
	segment: Cell | null;
	/** The server's walk goes there. */
	accepted: boolean;
	/** When to stop waiting: for the answer, then for the arrival. */
	expires: number;
}

/** In steps; the server takes 14 around obstacles at a time. */
export const SEGMENT = 12;
/** In ms. */
export const ANSWER_TIME = 8000;
const ARRIVED = 0.6;

export const leadsTo = ({ segment }: Segment, to: Cell): boolean => segment?.x === to.x && segment.y === to.y;

/** Where the first segment of a way ends. */
export function firstSegment(game: Gameplay, path: readonly Waypoint[]): Cell {
	const { x, z } = path[Math.min(SEGMENT, path.length) - 1]!;
	return game.serverCell(x, z);
}

export const isNear = (from: { x: number; z: number }, to: { x: number; z: number }): boolean =>
	Math.hypot(from.x - to.x, from.z - to.z) <= ARRIVED;

export const hasArrived = (game: Gameplay, cell: Cell): boolean =>
	isNear(game.playerMesh!.position, centreOfCell(cell, game.gat!));

/** The player's milliseconds from cell to cell. */
export const paceOf = (game: Gameplay): number => game.serverSpeed || WALKING_PACE;

/** The link is being mended: what the server knows of the walk is uncertain. */
export const isRecovering = (): boolean => Boolean(gameNetwork()?.recovering);
