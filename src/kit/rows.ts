// The places of a page: rows, cells or cards that are built once and filled anew for whatever stands on it. Opening a
// window or turning a page then costs a few texts, not a hundred controls.

import type { Container, Control, Image } from "../engine/gui";

export interface Slot<T> {
	readonly control: Control;
	/** Nothing: the place is empty. */
	show(thing: T | undefined, index: number): void;
}

export class Slots<T> {
	readonly slots: readonly Slot<T>[];
	/** What stands in the places now. */
	things: readonly T[] = [];

	constructor(into: Container, count: number, make: (index: number) => Slot<T>) {
		this.slots = Array.from({ length: count }, (_, index) => {
			const slot = make(index);
			into.addControl(slot.control);
			return slot;
		});
	}

	show(things: readonly T[]): void {
		this.things = things;
		for (const [index, slot] of this.slots.entries()) slot.show(things[index], index);
	}
}

/** The picture of a thing; an empty address shows none. Asking for the one it has costs nothing. */
export function showPicture(image: Image, address: string | null | undefined): void {
	image.isVisible = Boolean(address);
	if (address && image.source !== address) image.source = address;
}
