// How those whom the map server shows live from frame to frame: they walk, strike, flinch and die.

import type { Gameplay } from "../../game/gameplay";
import { PLAYER } from "../../net/unit-kinds";
import { nearness } from "../../shell/loudness";
import { type ActorState, directionOf } from "../../sprites/actor-motion";
import { actorRenderer } from "../../sprites/actor-renderer";
import { otherPlayers } from "../../sprites/other-players";
import type { ServerActor } from "./units";

const PICK_HEIGHT = 0.7;
const QUICKEST = 50;
const ARRIVED = 0.01;

/** One frame of a unit's life; between its turns it moves, but keeps its picture. False when it is over. */
export function advance(
	game: Gameplay,
	actor: ServerActor,
	frameMs: number,
	now: number,
	player: { x: number; z: number },
	isItsTurn: boolean,
): boolean {
	const isPlayer = actor.serverKind === PLAYER;
	if (actor.isDying) {
		if (isPlayer) {
			otherPlayers.update(actor, frameMs, now, false);
			return true;
		}
		actorRenderer.update(actor, frameMs, "die");
		actor.deathTimer = (actor.deathTimer ?? 0) - frameMs;
		return actor.deathTimer > 0;
	}
	const state = poseOf(actor, walkTowards(game, actor, frameMs), frameMs, now);
	const { position } = actor.mesh;
	const away = Math.sqrt((position.x - player.x) ** 2 + (position.z - player.z) ** 2);
	actor.soundDist = away;
	actor.soundVolume = nearness(away);
	const foe = actor.serverAttackTarget === undefined ? undefined : game.serverEffectActor(actor.serverAttackTarget);
	if (foe) actor.aimDirection = directionOf(foe.mesh.position.x - position.x, foe.mesh.position.z - position.z);
	else actor.aimDirection ??= actor.actDirection ?? 0;
	const sinceTurn = actor.sinceTurn + frameMs;
	actor.sinceTurn = isItsTurn ? 0 : sinceTurn;
	if (isItsTurn) {
		if (isPlayer) otherPlayers.update(actor, sinceTurn, now, actor.serverMove !== null);
		else if (actor.actAsset) actorRenderer.update(actor, sinceTurn, state);
	}
	actor.pickBody?.position.set(position.x, position.y - actor.offsetY + PICK_HEIGHT, position.z);
	return true;
}

/** A blow that it takes shows before one that it strikes, and both before its steps and tricks. */
function poseOf(actor: ServerActor, walks: boolean, frameMs: number, now: number): ActorState {
	let state: ActorState = walks ? "walk" : "idle";
	if ((actor.attackAnimTimer ?? 0) > 0) {
		actor.attackAnimTimer! -= frameMs;
		state = "attack";
	}
	if ((actor.hitFlashTimer ?? 0) > 0) {
		actor.hitFlashTimer! -= frameMs;
		state = "hurt";
	}
	if (actor.petPerformance && now >= actor.petPerformance.until) actor.petPerformance = null;
	return state === "idle" && actor.petPerformance ? actor.petPerformance.state : state;
}

/** Straight on, at the pace that the server names. True while it is on its way. */
function walkTowards(game: Gameplay, actor: ServerActor, frameMs: number): boolean {
	const goal = actor.serverMove;
	if (!goal) return false;
	const { position } = actor.mesh;
	const dx = goal.x - position.x;
	const dz = goal.z - position.z;
	const distance = Math.sqrt(dx * dx + dz * dz);
	if (distance <= ARRIVED) {
		arrive(game, actor);
		return false;
	}
	if (actor.serverKind === PLAYER) {
		otherPlayers.face(actor, goal);
		actor.peerSitting = false;
	}
	const part = Math.min(1, frameMs / Math.max(QUICKEST, actor.speed) / distance);
	position.x += dx * part;
	position.z += dz * part;
	position.y = game.gat!.getAltitude(position.x, position.z) + actor.offsetY;
	return true;
}

/** The walk is over for the record, too, or the next change of clothes would begin it again. */
function arrive(game: Gameplay, actor: ServerActor): void {
	actor.serverMove = null;
	const record = game.serverEntities.get(actor.serverId);
	if (record?.toX === undefined) return;
	record.x = record.toX;
	record.y = record.toY!;
	record.toX = undefined;
	record.toY = undefined;
	record.dir = actor.serverKind === PLAYER ? actor.peerDirection : actor.actDirection;
}
