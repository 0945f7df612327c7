// What the client knows of everybody whom the map server names.

import type { Words } from "../../engine/world-text";
import type { Actor } from "../../game/actors";
import type { ServerEvent } from "../../net/events";
import type { PeerSpriteState } from "../../sprites/actor";
import type { ActorState } from "../../sprites/actor-motion";

/** The server's last word about a unit, with everything that it has told since. */
export type Entity = ServerEvent<"entity"> & { spiritBalls?: number };

/** One who is drawn. */
export interface ServerActor extends Actor, PeerSpriteState {
	serverId: number;
	serverKind: number;
	serverClass: number;
	serverCharId: number;
	name: string;
	/** The sprite that it is drawn with; null for players, and for whom the client has none. */
	type: string | null;
	hp: number;
	maxHp: number;
	/** Milliseconds from cell to cell. */
	speed: number;
	/** From the ground to the middle of its mesh. */
	offsetY: number;
	/** Milliseconds since its picture was last looked after. */
	sinceTurn: number;
	/** The middle of the cell that it walks to. */
	serverMove: { x: number; z: number } | null;
	/** Whom it hits. */
	serverAttackTarget?: number;
	healthState?: number;
	virtue?: number;
	spiritBalls?: number;
	/** Nothing colours it. */
	isPlain?: boolean;
	guildId: number;
	guildEmblemVersion: number;
	nameLabel: Words | null;
	/** What is left of its dying, in ms. */
	deathTimer?: number;
	/** What a pet wears, 0 for nothing; the trick that it is asked for; and the one that it performs. */
	petAccessoryView?: number;
	petPerformanceValue?: number;
	petPerformance?: { state: ActorState; until: number } | null;
}

/** Anyone whom an effect, a blow or a look can find: the player's own character too. */
export type EffectActor = Pick<ServerActor, "mesh" | "offsetY" | "serverId" | "speed"> & Partial<ServerActor>;
