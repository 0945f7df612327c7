// From one place of a map to any other, and where that is forbidden.

import type { World } from "./living-world";
import type { Player } from "./units";

export const RANDOM = "Random";

/** Why a map forbids something, by the client's numbers. */
export const BARRED_INDOORS = { teleport: 0, memo: 1, gate: 2, firework: 3 };

/** Some things are not done within four walls; the player hears why. */
export function isBarred({ place, tell }: Player, deed: keyof typeof BARRED_INDOORS): boolean {
	const indoors = place.about.kind === "indoor";
	if (indoors) tell("mapRestriction", { reason: BARRED_INDOORS[deed] });
	return indoors;
}

export function carryOff(world: World, player: Player): void {
	const { map, ground } = player.place;
	const anywhere = (size: number): number => Math.floor(world.setting.chance() * size);
	world.send(player, { map, x: anywhere(ground.width), y: anywhere(ground.height) });
}
