// The player's blows against the creatures of a world without a server: choosing one, walking up to it, and striking
// until one of the two has had enough.

import type { Actor } from "../../game/actors";
import type { Gameplay } from "../../game/gameplay";
import { clock } from "../../shell/clock";
import type { LocalMonster } from "../monsters";
import { attack, choose, keepAt, walkUp } from "./pursuit";
import { attackDelay } from "./rules";
import { goOn, hit, hurt, start, swing } from "./swing";

declare module "../../game/gameplay" {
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

export function installMelee(game: Gameplay): void {
	Object.assign(game, {
		isAttacking: false,
		attackTimer: 0,
		attackDuration: 500,
		attackHitFired: false,
		attackHitFired2: false,
		hasDoubleAttackThisSwing: false,
		attackCooldownTimer: 0,
		lastMonsterTap: null,
		hopelessWalk: null,
	} satisfies Partial<Gameplay>);
	const isCasting = (): boolean => Boolean(game.skillCast || game.pendingSkillTarget);

	game.getAttackDelay = () => attackDelay(game.getASPD());
	game.handleMonsterTap = (monster, tapTime = clock()) => choose(game, monster, tapTime);
	game.executeAutoAttack = () => {
		if (!isCasting()) attack(game);
	};
	game.walkToMonster = (monster) => walkUp(game, monster);
	game.startAttack = (monster, duration) => {
		if (!isCasting()) start(game, monster, duration);
	};
	game.updateAttack = (frameMs, now) => goOn(game, frameMs, now);
	game.executeHitDamage = (monster, which) => hit(game, monster as LocalMonster, which);
	game.dealDamageToMonster = (monster, damage, isCrit = false, color) =>
		hurt(game, monster as LocalMonster, damage, isCrit, color);
	game.engageTarget = (now) => {
		const mayStrike = keepAt(game, now) && !game.isAttacking && now >= game.attackCooldownTimer;
		if (mayStrike) swing(game, game.attackIntentTarget!, now);
	};

	game.cancelAutoAttack = () => {
		game.attackIntentTarget = null;
		game.lastMonsterTap = null;
		game.isAttacking = false;
		game.currentCombatTarget = null;
		game.showFigure(game.charTexture, 0);
	};

	game.addFeature({
		enter() {
			game.cancelAutoAttack();
			game.attackCooldownTimer = 0;
		},
	});
}
