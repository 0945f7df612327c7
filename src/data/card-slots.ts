// Which card goes into which piece of gear. The player is offered, and the practice server allows, the same.

import { hasMark } from "./crafted-items";

interface Slotted {
	/** The places on the body where it is worn, as the map protocol's bits. */
	location?: number;
	slots?: number;
	cards?: readonly number[];
}

export const cardCount = ({ slots = 0, cards = [] }: Slotted): number =>
	hasMark(cards) ? 0 : cards.slice(0, slots).filter(Boolean).length;

const SHIELD = 32;

/** A weapon for both hands takes the shield's place, but not its cards. */
export function takesCard(piece: Slotted, isWeapon: boolean, cardLocation = 0): boolean {
	const { location = 0, slots = 0, cards = [] } = piece;
	const isFree = !hasMark(cards) && cardCount(piece) < slots;
	return isFree && (location & cardLocation) !== 0 && !(isWeapon && cardLocation === SHIELD);
}
