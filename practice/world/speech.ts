// What is said aloud, and who hears it.

import { checkMessage } from "../../src/shell/chat-line";
import type { Feature } from "./features";
import type { Player } from "./units";

/**
 * A line as others may hear it. The client puts the speaker's name in front: who speaks for somebody else, too long or not
 * at all isn't heard.
 */
export function spokenBy({ character }: Player, text: string): string | undefined {
	const name = `${character.name} : `;
	const { value: words, valid } = checkMessage(text.slice(name.length));
	return text.startsWith(name) && words && valid ? name + words : undefined;
}

/** A line in the player's own chat, for what one would miss otherwise. */
export const note = (player: Player, text: string): void => player.tell("ownChat", { text });

export const speech: Feature = {
	answers: {
		GlobalMessage(world, player, { text: given }) {
			const text = spokenBy(player, given);
			if (!text) return;
			player.tell("ownChat", { text });
			for (const watcher of world.watchers(player)) watcher.tell("chat", { source: player.id, text });
		},
		SolveCharName: (world, player, { charId }) =>
			player.tell("characterName", { gid: charId, name: world.someone(charId)?.character.name ?? "" }),
	},
};
