// Private words, and friendship.

import type { Household, Resident } from "../household";
import type { Habit } from "./all";

declare module "../household" {
	interface Resident {
		/** Whom they have asked to be their friend, by name. */
		befriending?: string | undefined;
	}
}

const NOW_FRIENDS = 0;

const answer =
	(accept: number) =>
	(home: Household, resident: Resident): void => {
		// The standing request holds both ids the reply needs. Without one there is nothing to
		// answer, and nothing is sent.
		const from = resident.player.friendRequest;
		if (from) home.ask(resident, "FriendsListReply", { accountId: from.id, charId: from.character.id, accept });
	};

export const messages: Habit = {
	senses: {
		ZC_WHISPER(home, resident, { sender, text }) {
			// Looked up by name here and by account number in friendRequest; whispers from anybody
			// who isn't a guest are ignored.
			const guest = home.guest(String(sender));
			if (guest) home.happen(resident, guest, "told", { text: String(text), channel: "whisper" });
		},
		friendRequest(home, resident, { accountId }) {
			const guest = home.guest(Number(accountId));
			if (guest) home.happen(resident, guest, "asked", { for: "friend" });
		},
		friendAnswer(home, resident, { name, result }) {
			const guest = home.guest(String(name));
			// An answer from somebody other than the one last asked changes nothing, so the wait
			// for the right one goes on.
			if (!guest || resident.befriending !== name) return;
			// Cleared whatever the answer was, so the same answer coming twice counts once.
			resident.befriending = undefined;
			if (result === NOW_FRIENDS) home.happen(resident, guest, "agreed", { to: "friend" });
		},
	},
	says: {
		whisper: (home, resident, { character }, text) => home.ask(resident, "WisMessage", { name: character.name, text }),
	},
	matters: {
		friend: {
			accept: answer(1),
			refuse: answer(0),
			ask(home, resident, { character }) {
				// Set before asking, since friendAnswer compares against it. Asking somebody else
				// replaces the earlier name.
				resident.befriending = character.name;
				home.ask(resident, "FriendsListAdd", { name: character.name });
			},
		},
	},
};
