// What is said near them, and what they say to it.

import { distance } from "../../world/place";
import type { Player } from "../../world/units";
import type { Household } from "../household";
import { whoAnswers } from "../manners";
import { NEIGHBOURS, type Neighbour } from "../neighbours";
import type { Habit } from "./all";

/** Of those near a guest who says or shows something to everybody. */
export function whoIsMeant(home: Household, guest: Player, text: string): readonly Neighbour[] {
	// Hearing goes by what a player sees, not by a fixed distance.
	const hears = (player: Player): boolean => player.seen.has(guest.id);
	// The nearest come first in the list given to whoAnswers. The filter has made a new array, so
	// sorting leaves home.residents in its order.
	const listeners = home.residents
		.filter(({ player }) => hears(player))
		.sort((one, other) => distance(one.player, guest) - distance(other.player, guest))
		.map(({ who }) => who);
	return whoAnswers(text, NEIGHBOURS, listeners, home.guests.some(hears));
}

export const talk: Habit = {
	senses: {
		chat(home, resident, { source, text }) {
			const speaker = home.guest(Number(source));
			if (!speaker) return;
			// Cuts off the speaker's name and the " : " after it, which near puts in front when a
			// resident speaks.
			const said = String(text).slice(`${speaker.character.name} : `.length);
			// Every resident who hears the line works out the same list, and those not on it keep
			// silent, so a greeting isn't met by a whole chorus.
			if (whoIsMeant(home, speaker, said).includes(resident.who))
				home.happen(resident, speaker, "told", { text: said, channel: "near" });
		},
	},
	says: {
		near: (home, resident, _, text) => home.ask(resident, "GlobalMessage", { text: `${resident.who.name} : ${text}` }),
	},
};
