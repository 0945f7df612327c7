// Walking by the server's leave. A tap becomes a route, and the route goes out in segments, each when the last one has been
// walked; the character moves when the server says so.

import type { Gameplay } from "../game/gameplay";
import { type Cell, centreOfCell } from "../game/place";
import { REFERENCE_FRAME } from "../game/walking";
import { clock } from "../shell/clock";
import type { Stamp } from "../shell/era";
import { acceptApproach, installApproach, replanApproach } from "./approach";
import {
	ANSWER_TIME,
	askFor,
	firstSegment,
	hasArrived,
	isNear,
	isRecovering,
	leadsTo,
	NOT_ASKED,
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
		/** Where the server has the character walk to; null once it stands there, or elsewhere. */
		serverGoal: Cell | null;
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
	game.serverGoal = null;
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
		game._serverWalkRoute = { ...goal, ...NOT_ASKED, counts: game.stampServerMap() };
		sendServerWalkSegment(game);
	};

	game.cancelServerWalkRoute = () => {
		game._serverWalkRoute = null;
	};

	game.updateServerWalkRoute = (now) => {
		catchUp(game);
		const route = game._serverWalkRoute;
		if (!route) return;
		const over = game.isPlayerDead || game.isGameplayLoading || game.isHeldBySkill() || game.attackIntentTarget;
		if (over || game.pendingSkillTarget || !route.counts() || now > route.expires) {
			game._serverWalkRoute = null;
			return;
		}
		if (!route.accepted || game.isWalking || isRecovering()) return;
		if (hasArrived(game, route.segment!)) sendServerWalkSegment(game);
		else game._serverWalkRoute = null;
	};

	game.addFeature({
		enter: () => {
			game.serverGoal = null;
			game.cancelServerWalkRoute();
			game.cancelServerApproach();
		},
		hears: {
			warp() {
				game.serverGoal = null;
				game.cancelServerWalkRoute();
			},
			move({ id, toX, toY }) {
				if (id === game.charAccountId) serverWalk(game, { x: toX, y: toY });
			},
			position({ id, x, y }) {
				if (id !== game.charAccountId) return;
				game.cancelServerWalkRoute();
				replanApproach(game);
				game.serverPosition = { x, y };
				game.serverGoal = null;
				game.stopWalking();
				if (!game.isGameplayLoading) game.positionPlayerAtCell(x, y);
			},
		},
	});
}

/**
 * Choosing a target, or a skill that is then refused, holds the character up on this side alone: the server has it walk on,
 * and says so when it has not. A cast may also begin before the last step is drawn.
 */
function catchUp(game: Gameplay): void {
	const { serverGoal: goal, gat: grid, playerMesh } = game;
	if (!goal || game.isWalking || game.isHeldBySkill()) return;
	const { x, z } = centreOfCell(goal, grid!);
	const hasCome = hasArrived(game, goal);
	// Nobody sits down or falls on the way without a word about where: whoever did has arrived.
	const isOver = game.isPlayerDead || game.isSitting;
	if (isOver && !hasCome) game.positionPlayerAtCell(goal.x, goal.y);
	const path = isOver || hasCome ? null : grid!.findPath(playerMesh!.position.x, playerMesh!.position.z, x, z);
	if (path?.length) game.walkAlong(path);
	else game.serverGoal = null;
}

/** Asks for the route's next segment; there is none once it has come to its end. */
function sendServerWalkSegment(game: Gameplay): void {
	const route = game._serverWalkRoute;
	const grid = game.gat;
	if (!route || !grid || !game.playerMesh) return;
	const { position } = game.playerMesh;
	const path = isNear(position, route) ? null : grid.findPath(position.x, position.z, route.x, route.z);
	if (!path?.length) {
		game._serverWalkRoute = null;
		return;
	}
	if (!askFor(route, firstSegment(game, path), clock())) game._serverWalkRoute = null;
}

/** The server has set the character walking. */
function serverWalk(game: Gameplay, to: Cell): void {
	const grid = game.gat;
	if (!grid || !game.playerMesh || game.isGameplayLoading) return;
	game.serverGoal = to;
	if (game.isHeldBySkill()) return;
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
