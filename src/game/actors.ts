// Everyone in the world besides the player: creatures, townspeople, other players. One list for all of them.

import type { ActActor } from "../sprites/actor";
import type { Gameplay } from "./gameplay";

export interface Actor extends ActActor {
	name?: string;
	isDead?: boolean;
	/** What the map server says it is: 0 another player, 5 a monster. Absent in local play. */
	serverKind?: number;
}

declare module "./gameplay" {
	interface Gameplay {
		monsters: Actor[];
		/** The selected one, the one the player asked to attack, and the one being struck. */
		targetMonster: Actor | null;
		attackIntentTarget: Actor | null;
		currentCombatTarget: Actor | null;
	}
}

export function installActors(game: Gameplay): void {
	game.monsters = [];
	game.targetMonster = null;
	game.attackIntentTarget = null;
	game.currentCombatTarget = null;
}
