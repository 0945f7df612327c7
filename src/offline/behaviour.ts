// What the creatures of a world without a server do from frame to frame.

import { groundAt, placeReticle } from "../game/actors";
import type { Gameplay } from "../game/gameplay";
import { cellAt } from "../game/place";
import { nearness } from "../shell/loudness";
import { directionOf } from "../sprites/actor-motion";
import { actorRenderer } from "../sprites/actor-renderer";
import { BODY_HEIGHT, between, type LocalMonster, localMonsters } from "./monsters";

/**
 * Both arguments are in milliseconds, but they serve differently: frameMs is subtracted from
 * timers such as deathTimer and wanderTimer, while now is compared with deadlines such as
 * attackCooldown, frozenUntil and slowUntil. The two have to come from the same running clock.
 */
declare module "../game/gameplay" {
	interface Gameplay {
		updateMonsters(frameMs: number, now: number): void;
	}
}

/** Farther away than this the player is forgotten. */
const LEASH = 16;
/** World units in a step of 16 ms. */
const CHASE = 0.035;
const WANDER = 0.025;
const STEP = 16;
/**
 * Side of the square around the spawn point, so a goal lies at most 6 units away from it along
 * each axis.
 */
const WANDER_AREA = 12;

/** A jump within a cycle: from `start` to `end` of it, this high. */
function arc(progress: number, start: number, end: number, height: number): number {
	if (progress < start || progress >= end) return 0;
	return height * Math.sin(((progress - start) / (end - start)) * Math.PI);
}

export function installMonsterBehaviour(game: Gameplay): void {
	// The renderer gets this and calls it when the attack animation reaches its blow, so damage
	// follows the picture and not the start of the attack.
	const strikePlayer = (monster: unknown): void => game.executeMonsterAttackPlayer(monster as LocalMonster);

	game.updateMonsters = (frameMs, now) => {
		if (!game.monsters.length) return;
		placeReticle(game);
		const player = game.playerMesh?.position;
		// A player who only plays dead is not hunted either, yet targetPlayer stays set, so the
		// chase can go on afterwards.
		const hunted = Boolean(player) && !game.isPlayerDead && !game.isTrickDead;
		for (const monster of localMonsters(game)) {
			let distance = 0;
			if (player) {
				const dx = player.x - monster.mesh.position.x;
				const dz = player.z - monster.mesh.position.z;
				distance = Math.hypot(dx, dz);
				monster.soundDist = distance;
				monster.soundVolume = nearness(distance);
				monster.aimDirection = directionOf(dx, dz);
			}
			// A slain creature has both flags set, so isDying must be tested first. The other way
			// round its death would not be played, and the respawn time would start too early.
			if (monster.isDying) die(monster, frameMs);
			else if (monster.isDead) awaitRespawn(game, monster, frameMs);
			else if (!spellbound(monster, now)) {
				const flinching = fadeFlash(monster, frameMs);
				if (monster.targetPlayer && hunted) hunt(game, monster, distance, flinching, frameMs, now);
				else wander(game, monster, flinching, frameMs, now);
				actorRenderer.update(monster, frameMs, undefined, strikePlayer);
				// Only now: where frames are long, the blow lies in the attack's last one.
				if (monster.isAttackingPlayer && monster.attackAnimTimer <= 0) monster.isAttackingPlayer = false;
			}
		}
		game.engageTarget(now);
	};
}

/**
 * Hides the mesh when the time set by handleMonsterDeath is up, but doesn't dispose of it:
 * awaitRespawn brings the same one back. Since isDead stays true, the next frame goes there.
 */
function die(monster: LocalMonster, frameMs: number): void {
	actorRenderer.update(monster, frameMs, "die");
	monster.deathTimer -= frameMs;
	if (monster.deathTimer > 0) return;
	monster.mesh.setEnabled(false);
	monster.isDying = false;
}

function awaitRespawn(game: Gameplay, monster: LocalMonster, frameMs: number): void {
	monster.respawnTimer -= frameMs;
	if (monster.respawnTimer > 0) return;
	const { mesh, spawnX, spawnZ } = monster;
	Object.assign(monster, {
		isDead: false,
		isDying: false,
		frozenUntil: 0,
		stoneUntil: 0,
		_spellStatusVisual: false,
		targetPlayer: false,
		isAttackingPlayer: false,
		attackHitDealt: false,
		hitFlashTimer: 0,
		hp: monster.maxHp,
		actKey: null,
	});
	mesh.position.set(spawnX, groundAt(game, spawnX, spawnZ) + BODY_HEIGHT, spawnZ);
	mesh.setEnabled(true);
	monster.material.emissiveColor.set(0, 0, 0);
}

/** Frozen or turned to stone, it stands as it stood, and forgets the player. */
function spellbound(monster: LocalMonster, now: number): boolean {
	// A missing deadline counts as long past. When both spells run at once, the frozen colour
	// wins.
	const frozen = (monster.frozenUntil ?? 0) > now;
	if (frozen || (monster.stoneUntil ?? 0) > now) {
		monster.isAttackingPlayer = false;
		monster.targetPlayer = false;
		monster.material.emissiveColor.set(0.1, 0.2, frozen ? 0.4 : 0.1);
		// Held still, it isn't drawn anew of itself; its colour has to be shown once.
		if (!monster._spellStatusVisual) actorRenderer.repaint(monster);
		monster._spellStatusVisual = true;
		return true;
	}
	// Done once, on the first frame after the spell. Resetting the colour on every frame would be
	// wasted work.
	if (monster._spellStatusVisual) {
		monster.material.emissiveColor.set(0, 0, 0);
		monster._spellStatusVisual = false;
	}
	return false;
}

/** True while it flinches from a blow. */
function fadeFlash(monster: LocalMonster, frameMs: number): boolean {
	if (monster.hitFlashTimer <= 0) return false;
	monster.hitFlashTimer -= frameMs;
	// With 100 of 200 ms left this is 0.5, which gives the colour 0.5, 0.125, 0.125. The lower
	// bound of 0 makes the last step end in plain black.
	const left = Math.max(0, monster.hitFlashTimer / (monster.hurtDuration || 160));
	monster.material.emissiveColor.set(left, 0.25 * left, 0.25 * left);
	return monster.hitFlashTimer > 0;
}

/**
 * The order of the cases matters. The leash breaks off even a running attack; a running attack
 * goes on through flinching and when the player steps out of reach; only then do flinching,
 * approaching, striking and waiting get their turn.
 */
function hunt(
	game: Gameplay,
	monster: LocalMonster,
	distance: number,
	flinching: boolean,
	frameMs: number,
	now: number,
): void {
	const { position } = monster.mesh;
	if (distance > LEASH) {
		monster.targetPlayer = false;
		monster.isMoving = false;
		monster.isAttackingPlayer = false;
	} else if (monster.isAttackingPlayer) {
		monster.attackAnimTimer -= frameMs;
		const progress = 1 - Math.max(0, monster.attackAnimTimer / (monster.attackDuration || 350));
		position.y = groundAt(game, position.x, position.z) + BODY_HEIGHT + arc(progress, 0.25, 0.7, 0.25);
	} else if (flinching) return;
	else if (distance > monster.attackRange) {
		const player = game.playerMesh!.position;
		// The extra 0.1 carries it slightly inside its range. Aiming for the exact edge, rounding
		// could leave it just outside, creeping on without striking.
		const pace = Math.min(distance - monster.attackRange + 0.1, stepOf(monster, CHASE, frameMs, now));
		hopTowards(game, monster, player.x, player.z, distance, pace, frameMs);
	} else if (now >= monster.attackCooldown) {
		monster.isAttackingPlayer = true;
		monster.attackAnimTimer = monster.attackDuration || 350;
		monster.attackHitDealt = false;
		// Counted from the start of the attack, so the delay includes the animation.
		monster.attackCooldown = now + monster.attackDelay;
		monster.actKey = null;
	} else bob(game, monster, frameMs);
}

/**
 * The timer runs on while it walks or flinches, so a new goal may replace one not yet reached. A
 * goal on a cell that can't be walked on is dropped, and the next try comes with the next timer.
 */
function wander(game: Gameplay, monster: LocalMonster, flinching: boolean, frameMs: number, now: number): void {
	monster.wanderTimer -= frameMs;
	if (monster.wanderTimer <= 0) {
		monster.wanderTimer = between(4000, 9000);
		const x = monster.spawnX + (Math.random() - 0.5) * WANDER_AREA;
		const z = monster.spawnZ + (Math.random() - 0.5) * WANDER_AREA;
		const grid = game.gat;
		const cell = grid && cellAt(x, z, grid);
		if (!cell || grid.isCellWalkable(cell.x, cell.y)) {
			monster.targetX = x;
			monster.targetZ = z;
			monster.isMoving = true;
			monster.hopTimer = 0;
		}
	}
	if (flinching) return;
	if (!monster.isMoving) {
		bob(game, monster, frameMs);
		return;
	}
	const { position } = monster.mesh;
	const distance = Math.hypot(monster.targetX - position.x, monster.targetZ - position.z);
	// Near enough counts as arrived, which also keeps hopTowards from dividing by a distance of 0.
	if (distance < 0.2) {
		monster.isMoving = false;
		monster.hopTimer = 0;
		position.y = groundAt(game, position.x, position.z) + BODY_HEIGHT;
	} else {
		const pace = Math.min(distance, stepOf(monster, WANDER, frameMs, now));
		hopTowards(game, monster, monster.targetX, monster.targetZ, distance, pace, frameMs);
	}
}

/**
 * A chasing creature that is slowed covers 0.035 * 0.5 * 20 / 16, about 0.022 units, in a frame of
 * 20 ms.
 */
const stepOf = (monster: LocalMonster, speed: number, frameMs: number, now: number): number =>
	(speed * ((monster.slowUntil ?? 0) > now ? 0.5 : 1) * frameMs) / STEP;

/**
 * The distance must be the present one to x and z, and above 0; pace / distance is the share of
 * the way covered now. The height comes last because it needs the ground under the new place.
 */
function hopTowards(
	game: Gameplay,
	monster: LocalMonster,
	x: number,
	z: number,
	distance: number,
	pace: number,
	frameMs: number,
): void {
	const { position } = monster.mesh;
	position.x += ((x - position.x) / distance) * pace;
	position.z += ((z - position.z) / distance) * pace;
	monster.hopTimer += frameMs;
	// Of each 450 ms it is in the air from 90 to about 337 ms.
	const hop = arc((monster.hopTimer % 450) / 450, 0.2, 0.75, 0.35);
	position.y = groundAt(game, position.x, position.z) + BODY_HEIGHT + hop;
}

function bob(game: Gameplay, monster: LocalMonster, frameMs: number): void {
	monster.animTimer += 0.003 * frameMs;
	const { position } = monster.mesh;
	position.y = groundAt(game, position.x, position.z) + BODY_HEIGHT + 0.03 * Math.sin(2.2 * monster.animTimer);
}
