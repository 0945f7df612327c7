// Faces and gestures: they answer what is shown to them, and throw a hand when somebody wants to play.

import type { Habit } from "./all";
import { whoIsMeant } from "./talk";

export const emotes: Habit = {
	senses: {
		ZC_EMOTION(home, resident, { GID, type }) {
			const guest = home.guest(Number(GID));
			if (guest && whoIsMeant(home, guest, "").includes(resident.who))
				home.happen(resident, guest, "shown", { emotion: Number(type) });
		},
	},
	does: {
		show: (home, resident, _, { emotion }) => home.ask(resident, "Emotion", { emotion }),
	},
};
