// Walking along a route, step by step, and where one looks while doing it.

import { STANDING_HEIGHT } from "../engine/standing";
import type { Waypoint } from "../maps/map";
import { directionOf } from "../sprites/actor-motion";
import type { Gameplay } from "./gameplay";

declare module "./gameplay" {
	interface Gameplay {
		walkPath: Waypoint[];
		pathIndex: number;
		isWalking: boolean;
		/** World units in one reference frame. */
		moveSpeed: number;
		/** 0 to 7: south, south-west, west, north-west, north, north-east, east, south-east. */
		direction: number;
		walkTimer: number;
		walkFrameIndex: number;
		/** Where the last walk of one's own leads. */
		targetPos: Waypoint | null;
		/** Ends the walk, and takes the mark off the ground. */
		stopWalking(): void;
		/** Sets out along a route and marks its end on the ground. */
		walkAlong(route: Waypoint[]): void;
		getDirectionName(direction: number): string;
	}
}

const DIRECTION_NAMES = [
	"South",
	"South-West",
	"West",
	"North-West",
	"North",
	"North-East",
	"East",
	"South-East",
] as const;

/** The length of a frame at full speed, in ms. */
export const REFERENCE_FRAME = 16.666;
const ARRIVED = 0.28;
const SLOWEST_STEP = 0.2;
const FASTEST_STEP = 2.5;
const HEIGHT_EASING = 0.28;
const QUICKENED = 1.25;

/** How far one walks in a frame of this length; very short and very long frames are held within bounds. */
function stepLength(frameMs: number, speed: number, quickened: boolean): number {
	const frames = Math.min(FASTEST_STEP, Math.max(SLOWEST_STEP, frameMs / REFERENCE_FRAME));
	return speed * (quickened ? QUICKENED : 1) * frames;
}

/** Moves the player one frame on. False when the route has just ended or there is none. */
export function walkOn(game: Gameplay, frameMs: number): boolean {
	const player = game.playerMesh;
	if (!player) return false;
	const { position } = player;
	// A map server's clock goes on during a long frame, and so does its character.
	let left = game.serverOnline
		? (game.moveSpeed * frameMs) / REFERENCE_FRAME
		: stepLength(frameMs, game.moveSpeed, game.agiBuffActive);
	let ground = position.y - STANDING_HEIGHT;
	while (game.pathIndex < game.walkPath.length) {
		const next = game.walkPath[game.pathIndex]!;
		const dx = next.x - position.x;
		const dz = next.z - position.z;
		const distance = Math.hypot(dx, dz);
		if (distance < ARRIVED) {
			game.pathIndex += 1;
			continue;
		}
		if (left <= 0) break;
		const step = Math.min(distance, left);
		left -= step;
		position.x += (dx / distance) * step;
		position.z += (dz / distance) * step;
		ground = next.y;
		game.direction = directionOf(dx, dz);
	}
	if (game.gat) ground = game.gat.getAltitude(position.x, position.z);
	position.y += (ground + STANDING_HEIGHT - position.y) * HEIGHT_EASING;
	return game.pathIndex < game.walkPath.length;
}

/** Turns the player's own character to whoever or whatever a deed is meant for. */
export function turnTo(game: Gameplay, to: { x: number; z: number }): void {
	const { x, z } = game.playerMesh!.position;
	if (to.x !== x || to.z !== z) game.direction = directionOf(to.x - x, to.z - z);
}

export function installWalking(game: Gameplay): void {
	game.walkPath = [];
	game.pathIndex = 0;
	game.isWalking = false;
	game.moveSpeed = 0.18;
	game.direction = 0;
	game.walkTimer = 0;
	game.walkFrameIndex = 0;
	game.targetPos = null;
	game.addFeature({
		enter: () => {
			game.stopWalking();
			game.walkFrameIndex = 0;
			game.walkTimer = 0;
		},
	});

	game.stopWalking = () => {
		game.walkPath = [];
		game.pathIndex = 0;
		game.isWalking = false;
		if (game.clickCursor) game.clickCursor.isVisible = false;
	};

	game.walkAlong = (route) => {
		const end = route.at(-1)!;
		game.walkPath = route;
		game.pathIndex = 0;
		game.isWalking = true;
		game.targetPos = { x: end.x, y: end.y + STANDING_HEIGHT, z: end.z };
		if (!game.clickCursor) return;
		game.clickCursor.position.set(end.x, end.y + 0.08, end.z);
		game.clickCursor.scaling.setAll(1.2);
		game.clickCursor.isVisible = true;
	};

	game.getDirectionName = (direction) => DIRECTION_NAMES[direction % 8] ?? "South";
}
