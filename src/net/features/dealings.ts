// What a player may be in the middle of, as plain facts. Which of them is in the way, each feature says for itself.

import type { MapSession } from "../map-session";
import { keepsStore } from "./buying-stores/state";
import { choosingCard } from "./cards";
import { writesLetter } from "./mail/state";

export const dealings = (session: MapSession) => ({
	/** From the first question until it is over. */
	trade: session.trade !== null,
	/** An own stall, open or being prepared. */
	stall: session.stalls.own !== null || session.stalls.slots > 0,
	/** A store that buys: an own one, or a sale to another's. */
	buyingStore: keepsStore(session.buying),
	storage: session.storageActive,
	skillMenu: session.menu !== null,
	/** A letter being written, or about to be. */
	letter: writesLetter(session.mail),
	/** A card being put into something. */
	card: choosingCard(session),
	/** A skill that an item gives waits to be aimed. */
	itemSkill: session.itemSkill !== null,
});
