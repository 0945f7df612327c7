// Whom the player is after: choosing a creature, going up to it, and staying at it.

import type { Actor } from "../../game/actors";
import type { Gameplay } from "../../game/gameplay";
import { DOUBLE_TAP } from "../../game/input";
import { turnTo } from "../../game/walking";
import { clock } from "../../shell/clock";
import { GREY, YELLOW } from "../../shell/colors";

const AT_ONCE = 2.2;
const REACH = 2.5;
const LOOK_AROUND = 16;
const TRY_AGAIN = 1000;

const isAlive = (monster: Actor | null): monster is Actor =>
	Boolean(monster && !monster.isDead && monster.mesh?.isEnabled());

function distanceTo(game: Gameplay, monster: Actor): number {
	const { x, z } = game.playerMesh!.position;
	return Math.hypot(monster.mesh.position.x - x, monster.mesh.position.z - z);
}

export const isInReach = (game: Gameplay, monster: Actor | null): monster is Actor =>
	isAlive(monster) && distanceTo(game, monster) <= REACH;

/** A tap chooses, a second one attacks. */
export function choose(game: Gameplay, monster: Actor, tapTime: number): void {
	if (!isAlive(monster) || game.isPlayerDead || !game.isLoaded || game.isGameplayLoading) return;
	if (game.pendingSkillTarget) {
		game.aimSkillAt(monster);
		return;
	}
	if (game.skillCast) {
		game.targetMonster = monster;
		return;
	}
	const last = game.lastMonsterTap;
	const since = last?.monster === monster ? tapTime - last.time : -1;
	game.cancelAutoAttack();
	game.targetMonster = monster;
	game.stopWalking();
	if (since >= 0 && since <= DOUBLE_TAP) game.executeAutoAttack();
	else game.lastMonsterTap = { monster, time: tapTime };
}

/** Whoever is chosen, or else stands nearest. */
export function attack(game: Gameplay): void {
	if (!game.playerMesh || game.isPlayerDead || !game.isLoaded || game.isGameplayLoading) return;
	let target = game.targetMonster;
	if (!isAlive(target)) {
		target = game.findNearestMonster(LOOK_AROUND);
		if (!target) {
			game.spawnNotificationPopup("No monster nearby!", GREY);
			return;
		}
		game.targetMonster = target;
		game.spawnNotificationPopup(`Target: ${target.name}`, YELLOW);
	}
	game.attackIntentTarget = target;
	if (distanceTo(game, target) <= AT_ONCE) game.startAttack(target, game.getAttackDelay());
	else game.walkToMonster(target);
}

export function walkUp(game: Gameplay, monster: Actor): void {
	if (!monster || monster.isDead || !game.playerMesh || game.isPlayerDead) return;
	if (game.isSitting) game.toggleSitStand();
	game.targetMonster = monster;
	game.stopWalking();
	if (distanceTo(game, monster) <= REACH) return;
	const from = game.playerMesh.position;
	const { x, z } = monster.mesh.position;
	const route = game.gat?.findPath(from.x, from.z, x, z);
	const end = route?.at(-1);
	// To a place that can't be reached a route leads as near as one can get; whoever stands there already stays.
	const isOnWay = end && Math.hypot(end.x - from.x, end.z - from.z) >= 1;
	game.hopelessWalk = isOnWay ? null : { monster, x, z, again: clock() + TRY_AGAIN };
	if (!isOnWay) return;
	game.walkPath = route!;
	game.isWalking = true;
}

/** No route led there a moment ago, and the creature has hardly moved since. */
function isHopeless(game: Gameplay, monster: Actor, now: number): boolean {
	const tried = game.hopelessWalk;
	if (tried?.monster !== monster || now >= tried.again) return false;
	const { x, z } = monster.mesh.position;
	return Math.hypot(x - tried.x, z - tried.z) < 1;
}

/** True once the player stands before whom they are after, and may strike. */
export function keepAt(game: Gameplay, now: number): boolean {
	const target = game.attackIntentTarget;
	if (!target || target !== game.targetMonster || target.isDead || !game.playerMesh || game.isPlayerDead) return false;
	if (distanceTo(game, target) > REACH) {
		if (!game.isWalking && !isHopeless(game, target, now)) game.walkToMonster(target);
		return false;
	}
	game.stopWalking();
	turnTo(game, target.mesh.position);
	return true;
}
