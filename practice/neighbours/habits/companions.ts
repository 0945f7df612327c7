// Who walks with them. A pet comes along by itself; a homunculus waits until it is called, as every client does for it.

import { distance } from "../../world/place";
import type { Habit } from "./all";

/** Cells. */
const FAR = 5;

export const companions: Habit = {
	lives(home, resident) {
		const { homunculus } = resident.player;
		if (homunculus && distance(homunculus, resident.player) > FAR)
			home.ask(resident, "HomMoveToMaster", { id: homunculus.id });
	},
};
