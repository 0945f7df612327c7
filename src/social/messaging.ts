// What everybody needs who wants to reach others by their names.

import { friendName } from "../net/player-words";
import { messageOf } from "../shell/error-text";

/** What the player reads as long as nobody can be reached. */
export const NOT_READY = "Tunggu sambungan game sedia.";

/** Why nobody can be called that. */
export function nameProblem(name: string): string | undefined {
	try {
		friendName(name);
	} catch (error) {
		return messageOf(error);
	}
	return undefined;
}
