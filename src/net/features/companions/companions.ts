// The player's own pet and homunculus, as the protocol knows them: what is told of them, and the orders they are given.

import type { ProtocolFeature } from "../../protocol";
import { companionReaders, concerns } from "./news";
import { companionWriters } from "./requests";
import { companionEvent, nobody } from "./state";

/** Asked before the bag, for the answer to what a pet is to wear. */
export const companions: ProtocolFeature = {
	begins(session) {
		session.companions = nobody();
		session.companionClasses = new Map();
		session.petDressing = null;
	},
	watches: (next) => (session, event) => {
		const reason = concerns(session, event);
		next(session, event);
		if (reason) companionEvent(session, reason);
	},
	reads: companionReaders,
	writes: companionWriters,
};
