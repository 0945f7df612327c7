// The time between a yes to an invitation and the server's news of the new company. On a slow line it is long enough to
// press again, and nothing else may have come under the finger by then.

import type { Gameplay } from "../game/gameplay";

export interface Joining {
	readonly waits: boolean;
	begins(): void;
	ends(): void;
}

/** Whoever came too late hears nothing of it. */
const PATIENCE = 8000;
export const JOINING = "Menunggu pengesahan server...";

export function waitToJoin(game: Gameplay, redraw: () => void): Joining {
	let ticket = 0;
	let waits = false;
	return {
		get waits() {
			return waits;
		},
		begins() {
			waits = true;
			const mine = ++ticket;
			const giveUp = (): void => {
				if (mine !== ticket) return;
				waits = false;
				redraw();
			};
			game.scheduleGameplayTask(giveUp, PATIENCE, true);
		},
		ends() {
			waits = false;
			ticket += 1;
		},
	};
}
