// What is said near them, and what they say to it.

import { distance } from "../../world/place";
import { EARSHOT } from "../../world/speech";
import type { Player } from "../../world/units";
import { whoAnswers } from "../manners";
import { NEIGHBOURS } from "../neighbours";
import type { Habit } from "./all";

export const talk: Habit = {
	senses: {
		chat(home, resident, { source, text }) {
			const speaker = home.guest(Number(source));
			if (!speaker) return;
			const hears = (player: Player): boolean =>
				player !== speaker && player.place === speaker.place && distance(player, speaker) <= EARSHOT;
			const listeners = home.residents
				.filter(({ player }) => hears(player))
				.sort((one, other) => distance(one.player, speaker) - distance(other.player, speaker))
				.map(({ who }) => who);
			const said = String(text).slice(`${speaker.character.name} : `.length);
			if (whoAnswers(said, NEIGHBOURS, listeners, home.guests.some(hears)).includes(resident.who))
				home.happen(resident, speaker, "told", { text: said, channel: "near" });
		},
	},
	says: {
		near: (home, resident, _, text) => home.ask(resident, "GlobalMessage", { text: `${resident.who.name} : ${text}` }),
	},
};
