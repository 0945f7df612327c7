// The server takes a walk in segments. Each is asked for, accepted, and walked.

import type { Gameplay } from "../game/gameplay";
import { type Cell, centreOfCell } from "../game/place";
import type { Waypoint } from "../maps/map";
import { gameNetwork, send } from "../net/network";
import { WALKING_PACE } from "./server-mode";

export interface Segment {
	/** The cell that the server was asked for; null while none is. */
	segment: Cell | null;
	/** The server's walk goes there. */
	accepted: boolean;
	/** When it was asked last. */
	asked: number;
	/** When to stop waiting: for the answer, then for the arrival. */
	expires: number;
}

/** In steps; the server takes 14 around obstacles at a time. */
export const SEGMENT = 12;
/** In ms. */
export const ANSWER_TIME = 8000;
const ASK_AGAIN = 1500;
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

export const NOT_ASKED: Segment = { segment: null, accepted: false, asked: 0, expires: 0 };

/** Asks for a walk to there. What is asked again has no more time for its answer. */
export function askFor(walk: Segment, cell: Cell, now: number): boolean {
	const expires = walk.segment && !walk.accepted ? walk.expires : now + ANSWER_TIME;
	Object.assign(walk, { segment: cell, accepted: false, asked: now, expires });
	return send({ type: "move", ...cell });
}

/**
 * The server says nothing to someone who stands where they ask to go, and it may be ahead of what is drawn. Then the way
 * has to be planned anew from where the character has come to a halt.
 */
export const isIgnored = (game: Gameplay, { segment, accepted, asked }: Segment, now: number): boolean =>
	segment !== null && !accepted && !game.isWalking && now > asked + ASK_AGAIN;

/** The player's milliseconds from cell to cell. */
export const paceOf = (game: Gameplay): number => game.serverSpeed || WALKING_PACE;

/** The link is being mended: what the server knows of the walk is uncertain. */
export const isRecovering = (): boolean => Boolean(gameNetwork()?.recovering);
