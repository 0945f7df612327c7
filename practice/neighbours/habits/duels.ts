// A duel in the arena: they wait there, give back one blow for each, and stop before anybody falls.

import { ARENA } from "../../world/arena";
import { isFoe } from "../../world/fighting";
import { note } from "../../world/speech";
import { reachOf } from "../../world/stats";
import type { Habit } from "./all";
import { hardestBlow } from "./fights";

/** How long they wait there. */
const PATIENCE = 5 * 60_000;
/** Not where the guest arrives: each would hide the other. */
const CORNER = { x: ARENA.x + 3, y: ARENA.y };

export const duels: Habit = {
	senses: {
		ZC_NOTIFY_ACT(home, resident, { srcID, targetID }) {
			const { player } = resident;
			const guest = home.guest(Number(srcID));
			if (!guest || player?.id !== targetID || !isFoe(player, guest)) return;
			const [left, own] = [guest, player].map(({ character, maxHp }) => character.hp / maxHp) as [number, number];
			home.happen(resident, guest, "challenged", { foe: guest.id, left, own });
		},
	},
	matters: {
		duel: {
			ask(home, resident, guest) {
				resident.occupied = home.world.now + PATIENCE;
				home.approach(resident, ARENA.map, CORNER);
				note(
					guest,
					`${resident.who.name} menunggu di gelanggang. Minta Gate Keeper di The Copper Kettle bukakan pintu.`,
				);
			},
		},
	},
	does: {
		strike(home, resident, guest, { foe, until }) {
			const { player } = resident;
			if (foe !== guest.id || !isFoe(player, guest)) return;
			if (guest.character.hp - hardestBlow(resident) < until * guest.maxHp) return;
			if (home.approach(resident, guest.place.map, guest, reachOf(player)))
				player.aim = { target: foe, lasting: false };
		},
		stop(_, { player }) {
			player.aim = undefined;
		},
	},
};
