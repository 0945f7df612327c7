// What stands in the first card slot of a thing that has no slots: it was made by somebody, or something hatches from it.

interface CraftedMark {
	/** A smith's weapon, with an element and star crumbs; otherwise another item that names its maker. */
	forged: boolean;
	creatorId: number;
	element: number;
	stars: number;
}

const CREATED = 254;
const FORGED = 255;
export const EGG = 256;

export const hasMark = (cards: readonly number[] = []): boolean => [CREATED, FORGED, EGG].includes(cards[0]!);
export const isEgg = (cards: readonly number[] = []): boolean => cards[0] === EGG;

/** A crafted item carries its maker's mark in place of cards. */
export function craftedItem(item: { cards?: readonly number[] } | null | undefined): CraftedMark | undefined {
	const marks = item?.cards;
	if (!Array.isArray(marks) || marks.length !== 4) return undefined;
	const [kind, work, low, high] = marks as [number, number, number, number];
	if (kind !== CREATED && kind !== FORGED) return undefined;
	return { forged: kind === FORGED, creatorId: low + high * 65536, element: work & 255, stars: (work >>> 8) / 5 };
}
