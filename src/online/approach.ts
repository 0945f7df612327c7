// The way up to a target that is out of reach, segment by segment. Once it is in reach, what the player wanted is done.

import type { Gameplay } from "../game/gameplay";
import { type Cell, centreOfCell } from "../game/place";
import type { SpellProfile } from "../game/spell-profile";
import { clock } from "../shell/clock";
import { GREY } from "../shell/colors";
import type { Stamp } from "../shell/era";
import type { ServerActor } from "./actors/units";
import {
	ANSWER_TIME,
	askFor,
	firstSegment,
	hasArrived,
	isIgnored,
	isRecovering,
	leadsTo,
	NOT_ASKED,
	paceOf,
	type Segment,
} from "./segments";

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
	/** Ends what else the player wanted by it. */
	giveUp?(): void;
	/** Where the server saw the two, when it has just found the target out of reach. */
	startCell?: Cell | undefined;
	targetCell?: Cell | undefined;
	/** The skill that is cast from there. */
	profile?: SpellProfile;
}

interface RunningApproach extends Segment, Approach {
	counts: Stamp;
	/** When the character should have arrived. */
	readyAt: number;
	until: number;
}

declare module "../game/gameplay" {
	interface Gameplay {
		_serverApproach: RunningApproach | null;
		/** False when it failed at once. */
		startServerApproach(approach: Approach): boolean;
		cancelServerApproach(reason?: string): void;
		updateServerApproach(now: number): void;
		/** A unit has gone: nobody walks up to it any more. */
		targetGone(id: number): void;
	}
}

const LONGEST = 90_000;
const UNSEEN = { startCell: undefined, targetCell: undefined };
const UNPLANNED = { segment: null, ...UNSEEN };

const TOO_LONG = "Sasaran belum dapat dicapai. Pilih semula.";
const NO_ANSWER = "Gerakan belum mendapat jawapan server. Cuba semula.";
const STOPPED = "Laluan ke sasaran terhenti. Pilih semula.";
const NO_WAY = "Tiada laluan yang membolehkan sasaran dicapai.";
const NOT_SENT = "Gerakan belum dapat dihantar. Cuba semula.";

function record(event: string, { kind: type, targetId: target, profile }: Approach, route?: string): void {
	const more = route ? { route } : { skill: profile?.skill.dbId ?? 0 };
	globalThis.HV_Diagnostics?.record({ event, type, target, ...more });
}

export function installApproach(game: Gameplay): void {
	game._serverApproach = null;

	game.startServerApproach = (wanted) => {
		game.cancelServerApproach("replace");
		game.cancelServerWalkRoute();
		game.pendingServerPickup = null;
		game.pendingSkillTarget = null;
		const approach: RunningApproach = {
			...wanted,
			...NOT_ASKED,
			counts: game.stampServerMap(),
			until: clock() + LONGEST,
			readyAt: 0,
		};
		game._serverApproach = approach;
		if (approach.profile) game.showCastHud(`${approach.profile.name} - Mendekati sasaran`, 0);
		record("target-approach-start", approach);
		return advance(game, approach, clock()) || game._serverApproach === approach;
	};

	game.cancelServerApproach = (reason = "cancel") => {
		const approach = game._serverApproach;
		game._serverApproach = null;
		if (!approach) return;
		if (approach.profile && !game.skillCast) game.hideCastHud();
		record("target-approach-cancel", approach, reason);
	};

	game.targetGone = (id) => {
		if (game._serverApproach?.targetId === id) game.cancelServerApproach("target-gone");
	};

	game.updateServerApproach = (now) => {
		if (game._serverApproach) advance(game, game._serverApproach, now);
	};
}

/** The server has set the character walking, so many steps far. */
export function acceptApproach(game: Gameplay, to: Cell, steps: number, now: number): void {
	const approach = game._serverApproach;
	if (!approach || !leadsTo(approach, to)) return;
	approach.accepted = true;
	approach.readyAt = now + steps * paceOf(game) + 50;
	approach.expires = approach.readyAt + ANSWER_TIME;
}

/** The character has been put elsewhere: the way is planned anew from there. */
export function replanApproach({ _serverApproach: approach }: Gameplay): void {
	if (approach) Object.assign(approach, UNPLANNED);
}

/** Takes the approach one frame on. True when the target was in reach and what was wanted has been sent. */
function advance(game: Gameplay, approach: RunningApproach, now: number): boolean {
	const giveUp = (reason: string): false => {
		approach.giveUp?.();
		if (game._serverApproach === approach) game.cancelServerApproach(reason);
		return false;
	};
	const fail = (text: string): false => {
		game.spawnNotificationPopup(text, GREY);
		return giveUp("blocked");
	};
	const busy = game.isPlayerDead || game.isHeldBySkill() || game.serverSkillMenu || isRecovering();
	const ready = game.isLoaded && !game.isGameplayLoading && game.gat && game.playerMesh;
	if (busy || !ready || !approach.counts()) return giveUp("state");
	const target = approach.target();
	if (!target) return giveUp("target-gone");
	if (now > approach.until) return fail(TOO_LONG);
	if (approach.segment) {
		if (now > approach.expires) return fail(NO_ANSWER);
		if (isIgnored(game, approach, now)) Object.assign(approach, UNSEEN);
		else if (!approach.accepted || game.isWalking || now < approach.readyAt) return false;
		else if (!hasArrived(game, approach.segment)) return fail(STOPPED);
		else Object.assign(approach, UNPLANNED);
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
	const from = approach.startCell ? centreOfCell(start, grid) : position;
	const to = centreOfCell(goal, grid);
	const path = grid.findPath(from.x, from.z, to.x, to.z, range);
	if (!path?.length) return fail(NO_WAY);
	return askFor(approach, firstSegment(game, path), now) ? false : fail(NOT_SENT);
}
