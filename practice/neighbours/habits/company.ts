// Walking up to somebody, going along with them, and waiting for whoever doesn't stir any more.

import { sit } from "../../world/walking";
import { QUIET } from "../manners";
import type { Habit } from "./all";

declare module "../household" {
	interface Resident {
		/** How many times ten minutes went by in which whom they go with did nothing. */
		silences?: number;
	}
}

/** How near they come. */
export const ARM = 2;

export const company: Habit = {
	lives(home, resident) {
		const { with: guest, silences = 0 } = resident;
		if (!guest) return;
		resident.silences = Math.floor((home.world.now - guest.lastDeed) / QUIET);
		if (resident.silences > silences) home.happen(resident, guest, "silence", {});
	},
	does: {
		come(home, resident, guest) {
			home.rise(resident);
			home.approach(resident, guest.place.map, guest, ARM);
		},
		"go along"(_, resident, guest) {
			resident.with = guest;
			resident.silences = 0;
		},
		"go home"(_, resident) {
			resident.with = undefined;
		},
		sit: (home, { player }) => sit(home.world, player),
	},
};
