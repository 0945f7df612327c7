// What a store that buys may ask for, and what opens one.

import { companionItems, itemDatabase } from "./items";

/** Used up by whoever opens a store without the skill for it. */
const PERMIT = "Shabby Purchase Street Stall";

export const isPermit = (itemId: number): boolean => itemDatabase.get(itemId)?.name === PERMIT;

/** Things that are alike, so that nobody is sold a bad one. Eggs and the like are each their own. */
export function canBeWanted(itemId: number): boolean {
	const { type = "" } = itemDatabase.get(itemId) ?? {};
	return ["usable", "etc"].includes(type) && !(itemId in companionItems) && !isPermit(itemId);
}
