// Words between players, and the server's notices.

import type { Gameplay } from "../game/gameplay";
import { send } from "../net/network";
import { PLAYER } from "../net/unit-kinds";
import { timeOfDay } from "../shell/clock";
import { otherPlayers } from "../sprites/other-players";

/** The server sends a speaker's name ahead of the words. */
const SPEAKER = /^[^:]+ : /;

/**
 * Online, a typed line counts as handled even when nothing is left of it to send.
 */
export function installServerTalk(game: Gameplay): void {
	game.addFeature({
		words(line) {
			if (!game.serverOnline) return false;
			const text = game.prepareChatMessage(line);
			if (text) send({ type: "chat", text });
			return true;
		},
		commands: {
			"/memo"(rest) {
				if (!game.serverOnline || rest) return false;
				if (game.serverSkillMenu) return "Tutup menu skill sebelum /memo.";
				send({ type: "memo" });
				return true;
			},
		},
		hears: {
			message: ({ message }) => game.warn(message),
			chat({ source, system, text }) {
				// The sender stays empty because the text already begins with the speaker's name.
				// A system line ends here and gets no bubble.
				game.appendChatMessage({ time: timeOfDay(), sender: "", text });
				if (system) return;
				// For a charName of "Budi", "Budi : halo" puts "halo" in the bubble. Cutting by
				// the prefix's own length, not by SPEAKER, also works for a name with a colon in
				// it.
				const own = `${game.charName} : `;
				const actor = game.serverEntity(source);
				if (source === game.charAccountId && text.startsWith(own)) game.showSpeechBubble(text.slice(own.length));
				else if (actor?.serverKind === PLAYER) otherPlayers.speak(actor, text.replace(SPEAKER, ""));
			},
		},
	});
}
