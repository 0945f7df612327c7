// What is said aloud, and who hears it.

import type { Feature } from "./features";
import { distance } from "./place";

const EARSHOT = 12;

export const speech: Feature = {
	answers: {
		GlobalMessage(world, player, { text }) {
			// The client puts the speaker's name in front; nobody speaks for somebody else.
			const name = `${player.character.name} : `;
			if (!text.startsWith(name) || text.length <= name.length) return;
			player.tell("ownChat", { text });
			for (const watcher of world.watchers(player))
				if (distance(watcher, player) <= EARSHOT) watcher.tell("chat", { source: player.id, text });
		},
		SolveCharName: (world, player, { charId }) =>
			player.tell("characterName", { gid: charId, name: world.someone(charId)?.character.name ?? "" }),
	},
};
