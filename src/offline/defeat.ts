// Who falls in a world without a server, and what comes of it: rewards for a creature slain; for the player, a short
// while on the ground and a new start in the capital.

import type { Actor } from "../game/actors";
import type { Gameplay } from "../game/gameplay";
import { clock } from "../shell/clock";
import { BLUE, GREEN, YELLOW } from "../shell/colors";
import { actorRenderer } from "../sprites/actor-renderer";
import { between, type LocalMonster, localMonsters } from "./monsters";

declare module "../game/gameplay" {
	interface Gameplay {
		/** Blows that the wall of a spell still holds off, where it stands, and until when. */
		safetyWallCharges: number;
		safetyWallPoint: { x: number; y: number; z: number } | null;
		safetyWallExpires: number;
		energyCoatActive: boolean;
		handleMonsterDeath(monster: Actor): void;
		executeMonsterAttackPlayer(monster: Actor): void;
		handlePlayerDefeat(): void;
	}
}

const JOB_EXP_SHARE = 0.7;
const RESPAWN = 12_000;
const REVIVAL = 2500;
const HURT = 160;
export const SAVE_POINT = { map: "dovezave", x: 158, y: 200 };

/**
 * A base of 12 gives 8.4 and so 8; even a base of 0 still gives 1.
 */
const jobExpFor = (baseExp: number): number => Math.max(1, Math.round(baseExp * JOB_EXP_SHARE));

/** What gets through of a creature's blow. */
export const damageTaken = (raw: number, defence: number, coated: boolean): number => {
	// A blow of 10 against a defence of 10 loses 7 and leaves 3, and the coat makes 2 of that.
	// Both steps keep at least 1.
	const through = Math.max(1, raw - Math.floor(defence * 0.7));
	return coated ? Math.max(1, Math.round(through * 0.7)) : through;
};

export function installDefeat(game: Gameplay): void {
	game.safetyWallCharges = 0;
	game.safetyWallPoint = null;
	game.safetyWallExpires = 0;
	game.energyCoatActive = false;

	game.handleMonsterDeath = (slain) => {
		const monster = slain as LocalMonster;
		// A second deadly blow on the same creature ends here, so the reward is paid once per
		// life.
		if (!monster || monster.isDead) return;
		monster.isDead = true;
		monster.isDying = true;
		monster.targetPlayer = false;
		monster.isAttackingPlayer = false;
		// Counted down by updateMonsters, which hides the body when it reaches 0.
		monster.deathTimer = actorRenderer.duration(monster, "die");
		monster.actKey = null;
		// The player's fight stops only when the fallen creature was its target; another one's
		// death leaves it running.
		if (monster === game.targetMonster || monster === game.currentCombatTarget) {
			game.cancelAutoAttack();
			game.targetMonster = null;
			if (game.targetReticle) game.targetReticle.isVisible = false;
		}
		actorRenderer.update(monster, 0, "die");
		game.addExp(monster.exp, jobExpFor(monster.exp));
		for (const drop of monster.drops) {
			// Each drop is rolled on its own, so one creature may leave several or none. A chance
			// of 1 hits every time, since the roll stays below 1.
			if (Math.random() >= drop.chance) continue;
			game.characterState?.addLocal(drop, 1);
			game.playEffectSound("ef_coin1.mp3", 0.2, 60);
			game.spawnNotificationPopup(`Obtained: ${drop.name}!`, YELLOW);
			game.refreshInventoryState();
		}
		// This starts to run only when the dying is over, so a death of 300 ms brings the creature
		// back after about 12.3 seconds.
		monster.respawnTimer = RESPAWN;
		game.persistLocalState();
	};

	game.executeMonsterAttackPlayer = (attacker) => {
		const monster = attacker as LocalMonster;
		// Several creatures may strike within one frame, so the blow that comes after the player's
		// fall has to be dropped here.
		if (game.isTrickDead || !monster || monster.isDead || game.isPlayerDead || !game.playerMesh) return;
		if (game.isSitting) game.toggleSitStand();
		const { x, y, z } = game.playerMesh.position;
		// A blocked blow costs one charge and nothing else: no health, no spell points, and a cast
		// goes on.
		if (isWalledOff(game, x, z)) {
			game.safetyWallCharges -= 1;
			game.spawnNotificationPopup(`Safety Wall blocked attack! (${game.safetyWallCharges} left)`, BLUE);
			game.spawnDamagePopup(x, y + 0.9, z, "BLOCKED", false, false, BLUE);
			return;
		}
		// Both ends are included: with 10 to 12 the factor is 3, and the result 10, 11 or 12.
		const raw = monster.minAtk + Math.floor(Math.random() * (monster.maxAtk - monster.minAtk + 1));
		const damage = damageTaken(raw, game.getTotalDef().total, game.energyCoatActive);
		// The price is reckoned from the damage already lessened by the coat: 20 damage cost 4
		// points, and any blow at least 1.
		if (game.energyCoatActive) game.charSp = Math.max(0, game.charSp - Math.max(1, Math.floor(damage * 0.2)));
		game.cancelSkillCast("Casting dibatalkan: terkena hit.");
		// Held at 0, so that the test for defeat below can't miss a value that went under it.
		game.charHp = Math.max(0, game.charHp - damage);
		game.updateHUDStats();
		game.playerHitFlashTimer = HURT;
		game.playEffectSound("swordman_hit.mp3", 0.2, 60);
		game.spawnDamagePopup(x + between(-0.1, 0.1), y + 0.9, z, damage, false, true);
		if (!game.charHp) game.handlePlayerDefeat();
	};

	game.handlePlayerDefeat = () => {
		// Keeps a second call from scheduling a second revival.
		if (game.isPlayerDead) return;
		game.cancelSkillCast("Casting dibatalkan: mati.");
		game.clearSkillTraces();
		game.cancelAutoAttack();
		game.isPlayerDead = true;
		game.isSitting = false;
		game.targetMonster = null;
		game.stopWalking();
		game.showFigure(game.charDieTexture ?? game.charTexture, 0);
		game.playerMaterial?.emissiveColor.set(0.6, 0.1, 0.1);
		// Without this they would take up the hunt again as soon as the player has risen.
		for (const monster of localMonsters(game)) {
			monster.targetPlayer = false;
			monster.isMoving = false;
			monster.isAttackingPlayer = false;
		}
		if (game.targetReticle) game.targetReticle.isVisible = false;
		game.spawnNotificationPopup("You have been defeated! Reviving...", "#ef4444");
		// The character rises wherever it has come to meanwhile.
		game.scheduleGameplayTask(() => revive(game), REVIVAL, true);
	};
}

/**
 * With charges left but no point set, the wall holds everywhere and without a time limit. With a
 * point it covers a square reaching 0.7 units to each side, edges included, until it expires.
 */
function isWalledOff(game: Gameplay, x: number, z: number): boolean {
	if (game.safetyWallCharges <= 0) return false;
	const wall = game.safetyWallPoint;
	if (!wall) return true;
	return clock() < game.safetyWallExpires && Math.abs(wall.x - x) <= 0.7 && Math.abs(wall.z - z) <= 0.7;
}

function revive(game: Gameplay): void {
	game.charHp = game.charMaxHp;
	game.charSp = game.charMaxSp;
	game.updateHUDStats();
	game.isPlayerDead = false;
	game.isSitting = false;
	game.showFigure(game.charWalkTexture ?? game.charTexture, 0);
	game.playerMaterial?.emissiveColor.set(0, 0, 0);
	game.playerMesh?.scaling.setAll(1);
	const { map, x, y } = SAVE_POINT;
	// While a map is loading, the name alone doesn't show that its cells are ready, so that case
	// goes through switchMap as well.
	const there = game.currentMap === map && !game.isGameplayLoading;
	if (there) game.positionPlayerAtCell(x, y);
	else void game.switchMap(map, x, y);
	game.spawnNotificationPopup("Revived at Dovezave Save Point!", GREEN);
}
