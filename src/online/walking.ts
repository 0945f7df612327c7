// Walking by the server's leave. A tap becomes a route, and the route goes out in segments that the server accepts at
// once; the character moves when the server says so.

import type { Gameplay } from "../game/gameplay";
import { type Cell, centreOfCell } from "../game/place";
import { REFERENCE_FRAME } from "../game/walking";
import { send } from "../net/network";
import { clock } from "../shell/clock";
import type { Stamp } from "../shell/era";
import { acceptApproach, installApproach, replanApproach } from "./approach";
import {
	ANSWER_TIME,
	firstSegment,
	hasArrived,
	isNear,
	isRecovering,
	leadsTo,
	paceOf,
	SEGMENT,
	type Segment,
} from "./segments";

interface Route extends Segment {
	/** The middle of the tapped cell. */
	x: number;
	z: number;
	counts: Stamp;
}

declare module "../game/gameplay" {
	interface Gameplay {
		/** Milliseconds from cell to cell, once the server has told. */
		serverSpeed?: number;
		_serverWalkRoute: Route | null;
		requestServerWalk(x: number, z: number, forPickup?: boolean): void;
		cancelServerWalkRoute(): void;
		updateServerWalkRoute(now: number): void;
		/** A cast or an unanswered skill holds the character where it is. */
		isHeldBySkill(): boolean;
	}
}

export function installServerWalking(game: Gameplay): void {
	game._serverWalkRoute = null;
	installApproach(game);

	game.isHeldBySkill = () => Boolean(game.skillCast || game._serverCastRequest);

	game.requestServerWalk = (x, z, forPickup = false) => {
		if (game.serverSkillMenu) return;
		if (!forPickup) game.pendingServerPickup = null;
		const grid = game.gat;
		if (!grid || !game.serverOnline || !game.isLoaded || game.isGameplayLoading || game.isPlayerDead) return;
		const cell = game.serverCell(x, z);
		if (!grid.isCellWalkable(cell.x, cell.y)) return;
		const cast = game.skillCast;
		// Nobody walks out of a cast that the server runs.
		if (cast?.skillId !== undefined && clock() < cast.start + cast.profile.castMs) return;
		if (game.isHeldBySkill()) game.cancelSkillCast("", true);
		game.cancelServerApproach("walk");
		const goal = centreOfCell(cell, grid);
		game._serverWalkRoute = { ...goal, counts: game.stampServerMap(), segment: null, accepted: false, expires: 0 };
		sendSegment(game);
	};

	game.cancelServerWalkRoute = () => {
		game._serverWalkRoute = null;
	};

	game.updateServerWalkRoute = (now) => {
		const route = game._serverWalkRoute;
		if (!route) return;
		const over = game.isPlayerDead || game.isGameplayLoading || game.isHeldBySkill() || game.attackIntentTarget;
		if (over || !route.counts() || now > route.expires) {
			game._serverWalkRoute = null;
			return;
		}
		if (!route.accepted || isRecovering()) return;
		// The next segment is asked for in the last steps of this one, so that the character walks on without a stop.
		if (hasArrived(game, route.segment!)) sendSegment(game);
		else if (!game.isWalking) game._serverWalkRoute = null;
	};

	game.addFeature({
		enter: () => {
			game.cancelServerWalkRoute();
			game.cancelServerApproach();
		},
		hears: {
			warp: () => game.cancelServerWalkRoute(),
			move({ id, toX, toY }) {
				if (id === game.charAccountId) walk(game, { x: toX, y: toY });
			},
			position({ id, x, y }) {
				if (id !== game.charAccountId) return;
				game.cancelServerWalkRoute();
				replanApproach(game);
				game.serverPosition = { x, y };
				game.stopWalking();
				if (!game.isGameplayLoading) game.positionPlayerAtCell(x, y);
			},
		},
	});
}

/** Asks for the route's next segment; there is none once it has come to its end. */
function sendSegment(game: Gameplay): void {
	const route = game._serverWalkRoute;
	const grid = game.gat;
	if (!route || !grid || !game.playerMesh) return;
	// The last segment counts from its end: the character is just about to reach it.
	const from = route.segment ? centreOfCell(route.segment, grid) : game.playerMesh.position;
	const path = isNear(from, route) ? null : grid.findPath(from.x, from.z, route.x, route.z);
	if (!path?.length) {
		game._serverWalkRoute = null;
		return;
	}
	const cell = firstSegment(game, path);
	Object.assign(route, { segment: cell, accepted: false, expires: clock() + ANSWER_TIME });
	if (!send({ type: "move", ...cell })) game._serverWalkRoute = null;
}

/** The server has set the character walking. */
function walk(game: Gameplay, to: Cell): void {
	const grid = game.gat;
	if (!grid || !game.playerMesh || game.isGameplayLoading || game.isHeldBySkill()) return;
	if (game.characterActionMotion?.state === "pickup") game.characterActionMotion = null;
	game.isSitting = false;
	const now = clock();
	const pace = paceOf(game);
	const route = game._serverWalkRoute;
	if (route && leadsTo(route, to)) {
		route.accepted = true;
		route.expires = now + Math.max(ANSWER_TIME, SEGMENT * pace + 5000);
	} else if (route?.accepted) game._serverWalkRoute = null;

	const { position } = game.playerMesh;
	const goal = centreOfCell(to, grid);
	const path = grid.findPath(position.x, position.z, goal.x, goal.z) ?? [];
	acceptApproach(game, to, path.length, now);
	game.moveSpeed = REFERENCE_FRAME / Math.max(50, pace);
	if (path.length) game.walkAlong(path);
	else game.stopWalking();
}
