// Walking by the server's leave. A tap becomes a route, and the route goes out in segments that the server accepts at
// once; the character moves when the server says so. The way up to a target that is out of reach works the same.

import type { Gameplay } from "../game/gameplay";
import type { Cell } from "../game/place";
import { centreOfCell } from "../game/place";
import { REFERENCE_FRAME } from "../game/walking";
import type { Waypoint } from "../maps/map";
import { gameNetwork, send } from "../net/network";
import { clock } from "../shell/clock";
import { GREY } from "../shell/colors";
import type { Stamp } from "../shell/era";
import type { ServerActor } from "./actors";
import { WALKING_PACE } from "./server-mode";

interface Segment {
	/** The cell that the server was asked for; null while none is. */
	segment: Cell | null;
	/** The server's walk goes there. */
	accepted: boolean;
	/** When to stop waiting: for the answer, then for the arrival. */
	expires: number;
}

interface Route extends Segment {
	/** The middle of the tapped cell. */
	x: number;
	z: number;
	counts: Stamp;
}

/** What is to be done once the target is in reach. */
interface Approach {
	kind: "attack" | "skill";
	/** The unit, or the skill unit of a trap. */
	targetId: number;
	/** In cells. */
	range(): number;
	/** The target as it stands now; nothing once it can't be aimed at any more. */
	target(): { cell: Cell; actor?: ServerActor } | undefined;
	/** In reach: does what the player wanted. */
	reached(actor: ServerActor | undefined): boolean;
	/** Ends what the player wanted. */
	giveUp(): void;
	/** Where the server saw the two, when it has just found the target out of reach. */
	startCell?: Cell | undefined;
	targetCell?: Cell | undefined;
	skill?: number;
}

interface RunningApproach extends Segment, Approach {
	counts: Stamp;
	/** When the character should have arrived. */
	readyAt: number;
	until: number;
}

declare module "../game/gameplay" {
	interface Gameplay {
		/** Milliseconds from cell to cell, once the server has told. */
		serverSpeed?: number;
		_serverWalkRoute: Route | null;
		_serverApproach: RunningApproach | null;
		requestServerWalk(x: number, z: number, forPickup?: boolean): void;
		cancelServerWalkRoute(): void;
		updateServerWalkRoute(now: number): void;
		/** False when it failed at once. */
		startServerApproach(approach: Approach): boolean;
		cancelServerApproach(reason?: string): void;
		updateServerApproach(now: number): void;
		/** A unit has gone: nobody walks up to it any more. */
		targetGone(id: number): void;
		/** A cast or an unanswered skill holds the character where it is. */
		isHeldBySkill(): boolean;
	}
}

/** The server takes 14 steps around obstacles at a time. */
const SEGMENT = 12;
const ANSWER_MS = 8000;
const APPROACH_MS = 90_000;
const ARRIVED = 0.6;

const TOO_LONG = "Sasaran belum dapat dicapai. Pilih semula.";
const NO_ANSWER = "Gerakan belum mendapat jawapan server. Cuba semula.";
const STOPPED = "Laluan ke sasaran terhenti. Pilih semula.";
const NO_WAY = "Tiada laluan yang membolehkan sasaran dicapai.";
const NOT_SENT = "Gerakan belum dapat dihantar. Cuba semula.";

export function installServerWalking(game: Gameplay): void {
	game._serverWalkRoute = null;
	game._serverApproach = null;

	const pace = (): number => game.serverSpeed || WALKING_PACE;
	const centre = (cell: Cell): { x: number; z: number } => centreOfCell(cell, game.gat!);
	const awayFrom = ({ x, z }: { x: number; z: number }): number => {
		const { position } = game.playerMesh!;
		return Math.hypot(position.x - x, position.z - z);
	};
	const cellAtStep = (path: readonly Waypoint[]): Cell => {
		const { x, z } = path[Math.min(SEGMENT, path.length) - 1]!;
		return game.serverCell(x, z);
	};
	const isRecovering = (): boolean => Boolean(gameNetwork()?.recovering);

	game.isHeldBySkill = () => Boolean(game.skillCast || game._serverCastRequest);

	function sendSegment(): void {
		const route = game._serverWalkRoute;
		const grid = game.gat;
		if (!route || !grid || !game.playerMesh) return;
		// The last segment counts from its end: the character is just about to reach it.
		const from = route.segment ? centre(route.segment) : game.playerMesh.position;
		const there = Math.hypot(from.x - route.x, from.z - route.z) <= ARRIVED;
		const path = there ? null : grid.findPath(from.x, from.z, route.x, route.z);
		if (!path?.length) {
			game._serverWalkRoute = null;
			return;
		}
		const cell = cellAtStep(path);
		Object.assign(route, { segment: cell, accepted: false, expires: clock() + ANSWER_MS });
		if (!send({ type: "move", ...cell })) game._serverWalkRoute = null;
	}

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
		const goal = centre(cell);
		game._serverWalkRoute = { ...goal, counts: game.stampServerMap(), segment: null, accepted: false, expires: 0 };
		sendSegment();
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
		if (awayFrom(centre(route.segment!)) <= ARRIVED) sendSegment();
		else if (!game.isWalking) game._serverWalkRoute = null;
	};

	/** The server has set the character walking. */
	function walk(to: Cell): void {
		const grid = game.gat;
		if (!grid || !game.playerMesh || game.isGameplayLoading || game.isHeldBySkill()) return;
		if (game.characterActionMotion?.state === "pickup") game.characterActionMotion = null;
		game.isSitting = false;
		const now = clock();
		const leadsTo = (step: Segment): boolean => step.segment?.x === to.x && step.segment.y === to.y;

		const route = game._serverWalkRoute;
		if (route && leadsTo(route)) {
			route.accepted = true;
			route.expires = now + Math.max(ANSWER_MS, SEGMENT * pace() + 5000);
		} else if (route?.accepted) game._serverWalkRoute = null;

		const { position } = game.playerMesh;
		const goal = centre(to);
		const path = grid.findPath(position.x, position.z, goal.x, goal.z) ?? [];
		const approach = game._serverApproach;
		if (approach && leadsTo(approach)) {
			approach.accepted = true;
			approach.readyAt = now + path.length * pace() + 50;
			approach.expires = approach.readyAt + ANSWER_MS;
		}
		game.moveSpeed = REFERENCE_FRAME / Math.max(50, pace());
		if (path.length) game.walkAlong(path);
		else game.stopWalking();
	}

	game.startServerApproach = (wanted) => {
		game.cancelServerApproach("replace");
		game.cancelServerWalkRoute();
		game.pendingServerPickup = null;
		game.pendingSkillTarget = null;
		const approach: RunningApproach = {
			...wanted,
			counts: game.stampServerMap(),
			until: clock() + APPROACH_MS,
			segment: null,
			accepted: false,
			expires: 0,
			readyAt: 0,
		};
		game._serverApproach = approach;
		record("target-approach-start", approach);
		return advance(approach, clock()) || game._serverApproach === approach;
	};

	game.cancelServerApproach = (reason = "cancel") => {
		const approach = game._serverApproach;
		game._serverApproach = null;
		if (approach) record("target-approach-cancel", approach, reason);
	};

	game.targetGone = (id) => {
		if (game._serverApproach?.targetId === id) game.cancelServerApproach("target-gone");
	};

	game.updateServerApproach = (now) => {
		if (game._serverApproach) advance(game._serverApproach, now);
	};

	/** Takes the approach one frame on. True when the target was in reach and what was wanted has been sent. */
	function advance(approach: RunningApproach, now: number): boolean {
		const giveUp = (): false => {
			approach.giveUp();
			if (game._serverApproach === approach) game.cancelServerApproach("state");
			return false;
		};
		const fail = (text: string): false => {
			game.spawnNotificationPopup(text, GREY);
			return giveUp();
		};
		const busy = game.isPlayerDead || game.isHeldBySkill() || game.serverSkillMenu || isRecovering();
		const ready = game.isLoaded && !game.isGameplayLoading && game.gat && game.playerMesh;
		const target = approach.counts() && !busy && ready ? approach.target() : undefined;
		if (!target) return giveUp();
		if (now > approach.until) return fail(TOO_LONG);
		if (approach.segment) {
			if (now > approach.expires) return fail(NO_ANSWER);
			if (!approach.accepted || game.isWalking || now < approach.readyAt) return false;
			if (awayFrom(centre(approach.segment)) > ARRIVED) return fail(STOPPED);
			approach.segment = null;
			approach.startCell = undefined;
			approach.targetCell = undefined;
		}
		const grid = game.gat!;
		const { position } = game.playerMesh!;
		const start = approach.startCell ?? game.serverCell(position.x, position.z);
		const goal = approach.targetCell ?? target.cell;
		const range = approach.range();
		// The server has just said that the target can't be reached from the cell that it named.
		if (!approach.startCell && grid.canTargetCell(start.x, start.y, goal.x, goal.y, range)) {
			game.cancelServerApproach("ready");
			record("target-approach-ready", approach);
			return approach.reached(target.actor);
		}
		const from = approach.startCell ? centre(start) : position;
		const to = centre(goal);
		const path = grid.findPath(from.x, from.z, to.x, to.z, range);
		if (!path?.length) return fail(NO_WAY);
		const cell = cellAtStep(path);
		Object.assign(approach, { segment: cell, accepted: false, readyAt: 0, expires: now + ANSWER_MS });
		return send({ type: "move", ...cell }) ? false : fail(NOT_SENT);
	}

	function record(event: string, { kind: type, targetId: target, skill = 0 }: Approach, route?: string): void {
		globalThis.HV_Diagnostics?.record({ event, type, target, ...(route ? { route } : { skill }) });
	}

	game.addFeature({
		enter: () => {
			game.cancelServerWalkRoute();
			game.cancelServerApproach();
		},
		hears: {
			warp: () => game.cancelServerWalkRoute(),
			move({ id, toX, toY }) {
				if (id === game.charAccountId) walk({ x: toX, y: toY });
			},
			position({ id, x, y }) {
				if (id !== game.charAccountId) return;
				game.cancelServerWalkRoute();
				// It plans anew from where the character has been put.
				const approach = game._serverApproach;
				if (approach) Object.assign(approach, { segment: null, startCell: undefined, targetCell: undefined });
				game.serverPosition = { x, y };
				game.stopWalking();
				if (!game.isGameplayLoading) game.positionPlayerAtCell(x, y);
			},
		},
	});
}
