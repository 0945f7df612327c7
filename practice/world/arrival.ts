// A client comes to a map, stays in touch, and leaves the game.

import { HAND, SHIELD } from "../rules/items";
import type { Feature } from "./features";
import { wakeUp } from "./fighting";
import type { World } from "./living-world";
import { tellStates } from "./states";
import { STAT } from "./stats";
import type { Player } from "./units";

const [RESPAWN, LOG_OUT] = [0, 1];

function logOut(world: World, player: Player): void {
	// The client takes 1 for a yes. Whoever is in the middle of a fight has to stay.
	const busy = [...player.place.units.values()].some((unit) => "foe" in unit && unit.foe === player);
	if (busy && !player.fallen) player.tell("quitAnswer", { result: 1 });
	else {
		world.leave(player);
		player.tell("restartAnswer", { type: 1 });
		player.hangUp();
	}
}

export const arrival: Feature = {
	answers: {
		LoadEndAck: (world, player) => world.arrive(player),
		TickSend: (world, player) => player.tell("tickAnswer", { time: world.now >>> 0 }),
		Restart(world, player, { type }) {
			if (type === RESPAWN) wakeUp(world, player);
			if (type === LOG_OUT) logOut(world, player);
		},
	},
	arrives(world, player) {
		const { id, tell } = player;
		tell(...player.figure());
		tell("look", { id, look: 2, value: player.view(HAND), shield: player.view(SHIELD) });
		tell("stat", { stat: STAT.speed, value: player.speed });
		tellStates(player, player, world.now);
		tell("unitState", { id, ...player.condition });
	},
};
