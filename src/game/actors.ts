// Everyone in the world besides the player: creatures, townspeople, other players. One list for all of them.

import { MONSTER } from "../net/unit-kinds";
import type { ActActor } from "../sprites/actor";
import type { Gameplay } from "./gameplay";

export interface Actor extends ActActor {
	name?: string;
	isDead?: boolean;
	/** What the map server says it is. Absent in local play, where all are monsters. */
	serverKind?: number;
}

declare module "./gameplay" {
	interface Gameplay {
		monsters: Actor[];
		/** The selected one, the one the player asked to attack, and the one being struck. */
		targetMonster: Actor | null;
		attackIntentTarget: Actor | null;
		currentCombatTarget: Actor | null;
		/** The nearest living monster within so many world units. */
		findNearestMonster(range: number): Actor | null;
	}
}

const ABOVE_GROUND = 0.08;
const TURN = 0.04;

/** The disc under the selected one; once a frame. */
export function placeReticle(game: Gameplay): void {
	const disc = game.targetReticle;
	if (!disc) return;
	const target = game.targetMonster;
	disc.isVisible = Boolean(target && !target.isDead && target.mesh?.isEnabled());
	if (!disc.isVisible) return;
	const { x, z } = target!.mesh.position;
	disc.position.set(x, groundAt(game, x, z) + ABOVE_GROUND, z);
	disc.rotation.y += TURN;
}

/** The ground where no grid tells its height. */
const UNKNOWN_GROUND = 0.4;

export const groundAt = (game: Gameplay, x: number, z: number): number =>
	game.gat ? game.gat.getAltitude(x, z) : UNKNOWN_GROUND;

export function installActors(game: Gameplay): void {
	game.monsters = [];
	game.targetMonster = null;
	game.attackIntentTarget = null;
	game.currentCombatTarget = null;

	game.findNearestMonster = (range) => {
		const player = game.playerMesh?.position;
		if (!player) return null;
		let nearest: Actor | null = null;
		let least = range ** 2;
		for (const actor of game.monsters) {
			if (actor.isDead || !actor.mesh?.isEnabled() || (actor.serverKind ?? MONSTER) !== MONSTER) continue;
			const { x, y, z } = actor.mesh.position;
			const away = (x - player.x) ** 2 + (y - player.y) ** 2 + (z - player.z) ** 2;
			if (away > least || (nearest && away === least)) continue;
			least = away;
			nearest = actor;
		}
		return nearest;
	};
}
