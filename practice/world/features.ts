// What players can do in the world besides standing, walking and fighting: one record each says what it answers and what
// it does when somebody comes, is seen, and goes.

import type { ClientPacket } from "../packets";
import type { World } from "./living-world";
import { stalls } from "./stall";
import type { Player, Unit } from "./units";

export type Answer = (world: World, player: Player, values: ClientPacket["values"]) => void;

export interface Feature {
	/** By the names of the client's packets. */
	answers?: Readonly<Record<string, Answer>>;
	/** A player stands on the map, and is to know what it has. */
	arrives?(world: World, player: Player): void;
	/** A player leaves the map, or the world. */
	leaves?(world: World, player: Player): void;
	/** Somebody comes into a player's sight. */
	seen?(watcher: Player, unit: Unit): void;
	/** Once a beat for every player on a map. */
	beat?(world: World, player: Player, now: number): void;
	/** The player is busy with it, and neither walks nor fights. */
	holds?(player: Player): boolean;
}

export const features: readonly Feature[] = [stalls];

export const isHeldUp = (player: Player): boolean => features.some(({ holds }) => holds?.(player));
