// One swing after the other, and what it does to the creature.

import type { Actor } from "../../game/actors";
import type { Gameplay } from "../../game/gameplay";
import { YELLOW } from "../../shell/colors";
import type { LocalMonster } from "../monsters";
import { isInReach } from "./pursuit";
import { blow, FIRST_HIT, SECOND_HIT } from "./rules";

/**
 * Carries a swing from its start to the damage it does. swing sets the cooldown and goes through
 * game.startAttack, which turns it down during a cast and otherwise leads to start. goOn then
 * moves the timer on, calls game.executeHitDamage at the frames that hit, and either begins the
 * next swing or puts the player back to rest. Blows and skills meet in wound, the one place here
 * that lowers a creature's HP.
 */
const TWO_HITS = 0.35;

function wieldsKatar(game: Gameplay): boolean {
	const weapon = game.equippedItems?.weapon;
	return Boolean(weapon && (/katar/i.test(weapon.weaponType ?? "") || /jur|katar/i.test(weapon.name ?? "")));
}

/** Lifts the arm; the next swing has to wait until this one is over. */
export function swing(game: Gameplay, monster: Actor, now: number): void {
	// Asked anew for each swing, so a change in attack speed counts from the next swing and leaves
	// the running one as it is.
	const delay = game.getAttackDelay();
	game.attackCooldownTimer = now + delay;
	game.startAttack(monster, delay);
}

export function start(game: Gameplay, monster: Actor, duration: number): void {
	// attackIntentTarget has to be set beforehand, or nothing starts.
	if (!monster || monster.isDead || game.isPlayerDead || monster !== game.attackIntentTarget) return;
	if (game.isSitting) game.toggleSitStand();
	game.isAttacking = true;
	game.attackTimer = 0;
	game.attackDuration = duration;
	game.attackHitFired = false;
	game.attackHitFired2 = false;
	game.hasDoubleAttackThisSwing = wieldsKatar(game) || Math.random() < TWO_HITS;
	game.currentCombatTarget = monster;
	game.showFigure(game.charAttackTexture, 0);
	game.playEffectSound("novice_attack.mp3", 0.2, 70);
}

export function goOn(game: Gameplay, frameMs: number, now: number): void {
	if (!game.isAttacking) return;
	const monster = game.currentCombatTarget;
	// All three references must agree. Cancelling clears the intent too, so a newly selected
	// creature isn't attacked by itself.
	if (game.isPlayerDead || !monster || game.attackIntentTarget !== monster || game.targetMonster !== monster) {
		game.cancelAutoAttack();
		return;
	}
	game.attackTimer += frameMs;
	const sheet = game.charAttackTexture;
	const frames = Math.min(8, Math.max(1, sheet?.hvActionFrames?.[game.direction % 8] ?? 5));
	// Six frames in 900 ms last 150 each: at 320 ms the figure shows frame 2, and the first hit is
	// due.
	const frame = Math.min(frames - 1, Math.floor(game.attackTimer / (game.attackDuration / frames)));
	game.showFigure(sheet, frame);
	if (frame >= FIRST_HIT && !game.attackHitFired) {
		// Marked before the damage is dealt, so that the hit lands once per swing however many
		// calls follow.
		game.attackHitFired = true;
		if (!monster.isDead) game.executeHitDamage(monster, 1);
	}
	if (game.hasDoubleAttackThisSwing && frame >= SECOND_HIT && !game.attackHitFired2) {
		game.attackHitFired2 = true;
		if (!monster.isDead) game.executeHitDamage(monster, 2);
	}
	if (game.attackTimer < game.attackDuration) return;
	// What the timer ran over is dropped: a swing of 1000 ms that ends at 1016 is followed by one
	// starting at 0.
	if (isInReach(game, game.targetMonster)) swing(game, game.targetMonster, now);
	else {
		game.isAttacking = false;
		game.currentCombatTarget = null;
		game.showFigure(game.charTexture, 0);
	}
}

export function hit(game: Gameplay, monster: LocalMonster, which: 1 | 2): void {
	if (!monster || monster.isDead) return;
	monster.isMoving = false;
	monster.isAttackingPlayer = false;
	monster.material.emissiveColor.set(1, 0.25, 0.25);
	game.playEffectSound("swordman_hit.mp3", 0.2, 45);
	const { damage, isCrit } = blow(game.getTotalAtk().total, which, Math.random);
	// The place is read before wound, which may hand the creature over to its death.
	const { x, y, z } = monster.mesh.position;
	const [right, up] = which === 1 ? [-0.2, 0.6] : [0.35, 0.85];
	game.spawnDamagePopup(x + right, y + up, z, damage, isCrit);
	wound(game, monster, damage);
}

/** By a skill. */
export function hurt(game: Gameplay, monster: LocalMonster, damage: number, isCrit: boolean, color?: string): void {
	// Repeated strikes of a spell may arrive after the creature has died; they then show no number
	// and do nothing.
	if (!monster?.mesh || monster.isDead) return;
	const { x, y, z } = monster.mesh.position;
	game.spawnDamagePopup(x, y + 0.8, z, String(damage), isCrit, false, color ?? (isCrit ? YELLOW : "#ffffff"));
	wound(game, monster, damage);
}

/** It flinches, and is after whoever did it. */
function wound(game: Gameplay, monster: LocalMonster, damage: number): void {
	// Set for any damage, so a spell from afar also brings the creature after the player.
	monster.targetPlayer = true;
	monster.hitFlashTimer = monster.hurtDuration || 160;
	monster.actKey = null;
	monster.hp = Math.max(0, monster.hp - damage);
	// Reached once per life, because hit and hurt both turn away creatures already marked dead.
	if (!monster.hp) game.handleMonsterDeath(monster);
}
