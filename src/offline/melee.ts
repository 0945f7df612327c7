// The player's blows against the creatures of a world without a server: choosing one, walking up to it, and striking
// until one of the two has had enough.

import type { Actor } from "../game/actors";
import type { Gameplay } from "../game/gameplay";
import { DOUBLE_TAP } from "../game/input";
import { turnTo } from "../game/walking";
import { clock } from "../shell/clock";
import { GREY, YELLOW } from "../shell/colors";
import type { LocalMonster } from "./monsters";

/**
 * Drives the player's melee through state on the game object. A double tap or executeAutoAttack
 * sets attackIntentTarget, and engageTarget then walks the player up, turns them and starts a
 * swing once the cooldown is over. updateAttack advances that swing frame by frame, lands one or
 * two hits and begins the next while the creature is alive and within reach. The intent, the
 * selected creature and the creature being struck have to stay the same one, or the attack is
 * called off.
 */
declare module "../game/gameplay" {
	interface Gameplay {
		isAttacking: boolean;
		attackTimer: number;
		attackDuration: number;
		attackHitFired: boolean;
		attackHitFired2: boolean;
		hasDoubleAttackThisSwing: boolean;
		/** No new swing before this time. */
		attackCooldownTimer: number;
		lastMonsterTap: { monster: Actor; time: number } | null;
		/** The walk to a creature that no route led to, so that it isn't looked for again on every frame. */
		hopelessWalk: { monster: Actor; x: number; z: number; again: number } | null;

		getAttackDelay(): number;
		handleMonsterTap(monster: Actor, tapTime?: number): void;
		/** A single blow can be had only where a map server decides. */
		executeAutoAttack(continuous?: boolean): void;
		walkToMonster(monster: Actor): void;
		startAttack(monster: Actor, duration: number): void;
		updateAttack(frameMs: number, now: number): void;
		executeHitDamage(monster: Actor, hit: 1 | 2): void;
		dealDamageToMonster(monster: Actor, damage: number, isCrit?: boolean, color?: string): void;
		cancelAutoAttack(): void;
		/** Keeps the player at the creature that is to be attacked. */
		engageTarget(now: number): void;
	}
}

/**
 * Smaller than REACH, so an attack begins at once only well within reach. Between 2.2 and 2.5
 * walkToMonster merely stops the player, and engageTarget starts the swing.
 */
const AT_ONCE = 2.2;
const REACH = 2.5;
const LOOK_AROUND = 16;
const FIRST_HIT = 2;
const SECOND_HIT = 3;
const TRY_AGAIN = 1000;

/**
 * A speed of 150 gives (200 - 150) * 20 = 1000 ms. From 193 upwards the delay stays at 140, which
 * also keeps it from reaching zero.
 */
const attackDelay = (attackSpeed: number): number => Math.max(140, (200 - attackSpeed) * 20);

/** The frames of a swing at which it hits. A short swing hits at its end. */
export const hitFrames = (frames: number): [first: number, second: number] => [
	Math.min(FIRST_HIT, frames - 1),
	Math.min(SECOND_HIT, frames - 1),
];

export interface Blow {
	damage: number;
	isCrit: boolean;
}

/** What a hit does; chance is drawn from 0 to 1. */
export function blow(attack: number, hit: 1 | 2, chance: () => number): Blow {
	// Spreads the attack by -2 to +2 but never below 1: an attack of 100 gives 98 to 102, and an
	// attack of 1 with the lowest draw gives 1 instead of -1.
	const base = Math.max(1, attack + Math.floor(chance() * 5) - 2);
	// The second hit can't be critical and draws no further chance. A base of 100 becomes 85.
	if (hit === 2) return { damage: Math.max(1, Math.round(base * 0.85)), isCrit: false };
	// This is the second draw, after the one for the spread; a fixed sequence passed as chance has
	// to keep that order. A critical base of 102 becomes 153.
	const isCrit = chance() < 0.15;
	return { damage: isCrit ? Math.round(base * 1.5) : base, isCrit };
}

/**
 * A creature whose mesh is disabled counts as gone, even if it isn't marked dead.
 */
const isAlive = (monster: Actor | null): monster is Actor =>
	Boolean(monster && !monster.isDead && monster.mesh?.isEnabled());

/**
 * Measured on the ground, without height. Callers must have made sure that playerMesh exists.
 */
function distanceTo(game: Gameplay, monster: Actor): number {
	const { x, z } = game.playerMesh!.position;
	return Math.hypot(monster.mesh.position.x - x, monster.mesh.position.z - z);
}

/**
 * Covers both a spell being cast and one still waiting for its target; no swing starts during
 * either.
 */
const isBusy = (game: Gameplay): boolean => Boolean(game.skillCast || game.pendingSkillTarget);

function wieldsKatar(game: Gameplay): boolean {
	const weapon = game.equippedItems?.weapon;
	return Boolean(weapon && (/katar/i.test(weapon.weaponType ?? "") || /jur|katar/i.test(weapon.name ?? "")));
}

export function installMelee(game: Gameplay): void {
	game.isAttacking = false;
	game.attackTimer = 0;
	game.attackDuration = 500;
	game.attackHitFired = false;
	game.attackHitFired2 = false;
	game.hasDoubleAttackThisSwing = false;
	game.attackCooldownTimer = 0;
	game.lastMonsterTap = null;
	game.hopelessWalk = null;
	game.addFeature({
		enter: () => {
			// Clears creatures remembered from before, and the next line lets the first swing
			// start without an old cooldown.
			game.cancelAutoAttack();
			game.attackCooldownTimer = 0;
		},
	});

	game.getAttackDelay = () => attackDelay(game.getASPD());

	game.handleMonsterTap = (monster, tapTime = clock()) => {
		if (!isAlive(monster) || game.isPlayerDead || !game.isLoaded || game.isGameplayLoading) return;
		// A spell waiting for its target takes the tap, so the tap neither selects nor counts
		// towards a double tap.
		if (game.pendingSkillTarget) return game.aimSkillAt(monster);
		if (game.skillCast) {
			game.targetMonster = monster;
			return;
		}
		// Has to be read before cancelAutoAttack, which clears it. That clearing also means a
		// third quick tap starts a new pair instead of attacking again.
		const last = game.lastMonsterTap;
		// The -1 stands for a tap on another creature and fails the test below, so two quick taps
		// on different creatures don't attack.
		const since = last?.monster === monster ? tapTime - last.time : -1;
		game.cancelAutoAttack();
		game.targetMonster = monster;
		game.stopWalking();
		if (since >= 0 && since <= DOUBLE_TAP) game.executeAutoAttack();
		else game.lastMonsterTap = { monster, time: tapTime };
	};

	game.executeAutoAttack = () => {
		if (isBusy(game) || !game.playerMesh || game.isPlayerDead || !game.isLoaded || game.isGameplayLoading) return;
		let target = game.targetMonster;
		if (!isAlive(target)) {
			target = game.findNearestMonster(LOOK_AROUND);
			if (!target) return game.spawnNotificationPopup("No monster nearby!", GREY);
			game.targetMonster = target;
			game.spawnNotificationPopup(`Target: ${target.name}`, YELLOW);
		}
		// Must be set before startAttack, which refuses any creature other than the intended one.
		game.attackIntentTarget = target;
		if (distanceTo(game, target) <= AT_ONCE) game.startAttack(target, game.getAttackDelay());
		else game.walkToMonster(target);
	};

	// Selects the creature but sets no intent. Unless the caller has set attackIntentTarget, the
	// player walks there and engageTarget starts no blows.
	game.walkToMonster = (monster) => {
		if (!monster || monster.isDead || !game.playerMesh || game.isPlayerDead) return;
		if (game.isSitting) game.toggleSitStand();
		game.targetMonster = monster;
		game.stopWalking();
		if (distanceTo(game, monster) <= REACH) return;
		const from = game.playerMesh.position;
		const { x, z } = monster.mesh.position;
		// The route leads to where the creature stands now and isn't adjusted on the way;
		// engageTarget asks for a new one when the walk has ended out of reach.
		const route = game.gat?.findPath(from.x, from.z, x, z);
		const end = route?.at(-1);
		// To a place that can't be reached a route leads as near as one can get; whoever stands there already stays.
		const isOnWay = end && Math.hypot(end.x - from.x, end.z - from.z) >= 1;
		// Remembers where the creature stood and when another try is allowed, 1000 ms from now. A
		// route worth walking clears the memory.
		game.hopelessWalk = isOnWay ? null : { monster, x, z, again: clock() + TRY_AGAIN };
		if (!isOnWay) return;
		game.walkPath = route!;
		game.isWalking = true;
	};

	game.startAttack = (monster, duration) => {
		if (isBusy(game) || !monster || monster.isDead || game.isPlayerDead) return;
		if (monster !== game.attackIntentTarget) return;
		if (game.isSitting) game.toggleSitStand();
		game.isAttacking = true;
		game.attackTimer = 0;
		game.attackDuration = duration;
		// Both marks are reset with each swing, since they are what keeps a hit from landing
		// twice.
		game.attackHitFired = false;
		game.attackHitFired2 = false;
		// A katar always gives the second hit; otherwise the chance is 35 in 100, drawn anew for
		// each swing.
		game.hasDoubleAttackThisSwing = wieldsKatar(game) || Math.random() < 0.35;
		game.currentCombatTarget = monster;
		game.showFigure(game.charAttackTexture, 0);
		game.playEffectSound("novice_attack.mp3", 0.2, 70);
	};

	game.updateAttack = (frameMs, now) => {
		if (!game.isAttacking) return;
		const monster = game.currentCombatTarget;
		// Selecting another creature in mid-swing ends the attack altogether; it isn't passed on
		// to the new one.
		if (game.isPlayerDead || !monster || game.attackIntentTarget !== monster || game.targetMonster !== monster) {
			return game.cancelAutoAttack();
		}
		game.attackTimer += frameMs;
		const sheet = game.charAttackTexture;
		// The count is kept between 1 and 8, and is 5 when the sheet has none for this direction.
		const frames = Math.min(8, Math.max(1, sheet?.hvActionFrames?.[game.direction % 8] ?? 5));
		// With 5 frames in 1000 ms each lasts 200 ms, so 430 ms falls on frame 2. The upper limit
		// holds the last frame when the timer runs past the end.
		const frame = Math.min(frames - 1, Math.floor(game.attackTimer / (game.attackDuration / frames)));
		game.showFigure(sheet, frame);
		const [first, second] = hitFrames(frames);
		// Compared with >= because a long step may jump over the frame of the hit; the mark then
		// stops it from repeating.
		if (frame >= first && !game.attackHitFired) {
			game.attackHitFired = true;
			if (!monster.isDead) game.executeHitDamage(monster, 1);
		}
		if (game.hasDoubleAttackThisSwing && frame >= second && !game.attackHitFired2) {
			game.attackHitFired2 = true;
			// In a short swing both hits can fall into the same call, and the first may already
			// have killed the creature.
			if (!monster.isDead) game.executeHitDamage(monster, 2);
		}
		// Checked after the hits, so a step that runs past the end still lands those that are due.
		if (game.attackTimer < game.attackDuration) return;
		if (isAlive(game.targetMonster) && distanceTo(game, game.targetMonster) <= REACH) {
			swing(game, game.targetMonster, now);
		} else {
			game.isAttacking = false;
			game.currentCombatTarget = null;
			game.showFigure(game.charTexture, 0);
		}
	};

	game.executeHitDamage = (target, hit) => {
		const monster = target as LocalMonster;
		if (!monster || monster.isDead) return;
		monster.targetPlayer = true;
		monster.isMoving = false;
		// Being struck breaks off the creature's own attack.
		monster.isAttackingPlayer = false;
		monster.material.emissiveColor.set(1, 0.25, 0.25);
		flinch(monster);
		game.playEffectSound("swordman_hit.mp3", 0.2, 45);
		const { damage, isCrit } = blow(game.getTotalAtk().total, hit, Math.random);
		const { x, y, z } = monster.mesh.position;
		// The two hits get different offsets so that their numbers don't cover each other.
		const [right, up] = hit === 1 ? [-0.2, 0.6] : [0.35, 0.85];
		game.spawnDamagePopup(x + right, y + up, z, damage, isCrit);
		wound(game, monster, damage);
	};

	// Takes the damage as given, without spread or a critical draw of its own; isCrit only affects
	// the popup.
	game.dealDamageToMonster = (target, damage, isCrit = false, color) => {
		const monster = target as LocalMonster;
		if (!monster?.mesh || monster.isDead) return;
		const { x, y, z } = monster.mesh.position;
		game.spawnDamagePopup(x, y + 0.8, z, String(damage), isCrit, false, color ?? (isCrit ? YELLOW : "#ffffff"));
		monster.targetPlayer = true;
		flinch(monster);
		wound(game, monster, damage);
	};

	game.cancelAutoAttack = () => {
		game.attackIntentTarget = null;
		game.lastMonsterTap = null;
		game.isAttacking = false;
		game.currentCombatTarget = null;
		game.showFigure(game.charTexture, 0);
	};

	game.engageTarget = (now) => {
		const target = game.attackIntentTarget;
		// Someone who is merely selected isn't attacked: the intent must name the same creature.
		if (!target || target !== game.targetMonster || target.isDead || !game.playerMesh || game.isPlayerDead) return;
		if (distanceTo(game, target) > REACH) {
			// A walk under way is left alone, which avoids looking for a route on each call.
			if (!game.isWalking && !isHopeless(game, target, now)) game.walkToMonster(target);
			return;
		}
		game.stopWalking();
		turnTo(game, target.mesh.position);
		if (!game.isAttacking && now >= game.attackCooldownTimer) swing(game, target, now);
	};
}

/** No route led there a moment ago, and the creature has hardly moved since. */
function isHopeless(game: Gameplay, monster: Actor, now: number): boolean {
	const tried = game.hopelessWalk;
	// The time to try again was taken from clock(), so now must come from the same clock.
	if (tried?.monster !== monster || now >= tried.again) return false;
	const { x, z } = monster.mesh.position;
	// A creature that has moved by 1 or more is worth a new search before the time is up.
	return Math.hypot(x - tried.x, z - tried.z) < 1;
}

function swing(game: Gameplay, monster: Actor, now: number): void {
	const delay = game.getAttackDelay();
	// Cooldown and swing get the same length, so the next swing is due just as this one ends.
	game.attackCooldownTimer = now + delay;
	game.startAttack(monster, delay);
}

function flinch(monster: LocalMonster): void {
	monster.hitFlashTimer = monster.hurtDuration || 160;
	monster.actKey = null;
}

function wound(game: Gameplay, monster: LocalMonster, damage: number): void {
	// Callers must have turned away the dead. With 30 HP left, a damage of 45 leaves 0, not -15,
	// and the death is handled once.
	monster.hp = Math.max(0, monster.hp - damage);
	if (!monster.hp) game.handleMonsterDeath(monster);
}
