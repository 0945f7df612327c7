// The places of a page: rows, cells or cards that are built once and filled anew for whatever stands on it. Opening a
// window or turning a page then costs a few texts, not a hundred controls.

import { type Container, type Control, Image, type Rectangle, type TextBlock } from "../engine/gui";
import type { Bind } from "./buttons";
import { FAINT, GOLD, LAMP, PAPER } from "./hud-style";
import { fitText, SMALLEST_TEXT, textWidth } from "./text-layout";
import { dress, type Look, line, type Place, panel, picture } from "./window-kit";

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

/** What a row of a list tells. */
export interface RowTexts {
	name: string;
	/** Below the name, in a quieter colour. */
	note?: string;
	/** At the right end: a price, an amount. */
	value?: string;
	picture?: string;
	/** Can't be had now. */
	dim?: boolean;
	chosen?: boolean;
}

const ROW: Look = { fill: "#130e1f8c", border: "#6d5a7e", line: 1, round: 8 };
const CHOSEN: Look = { fill: "#46345e", border: GOLD, line: 2 };
const PICTURE = 64;

class ListRow<T> implements Slot<T> {
	readonly control: Rectangle;
	private readonly image: Image;
	private readonly name: TextBlock;
	private readonly note: TextBlock;
	private readonly value: TextBlock;

	constructor(
		name: string,
		private readonly at: Place & { width: number; height: number },
		private readonly told: (thing: T) => RowTexts,
	) {
		this.control = panel(name, at, ROW);
		this.image = picture(`${name}Picture`, null, { left: 12, width: PICTURE, height: PICTURE });
		this.image.stretch = Image.STRETCH_UNIFORM;
		this.name = line(`${name}Name`, "", { left: 12, height: 36 }, SMALLEST_TEXT, PAPER);
		this.note = line(`${name}Note`, "", { left: 12, height: 36 }, SMALLEST_TEXT, FAINT);
		this.value = line(`${name}Value`, "", { right: 0, height: 36 }, SMALLEST_TEXT, LAMP);
		for (const part of [this.image, this.name, this.note, this.value]) this.control.addControl(part);
	}

	show(thing: T | undefined): void {
		this.control.isVisible = thing !== undefined;
		if (thing === undefined) return;
		const { name, note = "", value = "", picture: address, dim, chosen } = this.told(thing);
		dress(this.control, chosen ? CHOSEN : ROW);
		this.control.alpha = dim ? 0.5 : 1;
		showPicture(this.image, address);
		const left = address === undefined ? 16 : PICTURE + 28;
		const valueRoom = value ? textWidth(value, SMALLEST_TEXT) + 20 : 0;
		const room = this.at.width - left - 16;
		const write = (block: TextBlock, text: string, width: number, y: number): void => {
			block.text = fitText(text, width, SMALLEST_TEXT);
			block.width = `${width}px`;
			block.leftInPixels = left;
			block.topInPixels = y;
		};
		write(this.name, name, room - valueRoom, note ? -18 : 0);
		write(this.note, note, room, 18);
		this.value.text = value;
		this.value.width = `${valueRoom}px`;
		this.value.topInPixels = note ? -18 : 0;
	}
}

/** A list of rows below each other, each with a picture, a name, a note and a value; a tap chooses one. */
export function listRows<T>(
	bind: Bind,
	name: string,
	into: Container,
	{
		count,
		width,
		height,
		gap = 8,
		top = 0,
	}: { count: number; width: number; height: number; gap?: number; top?: number },
	told: (thing: T) => RowTexts,
	chosen: (thing: T) => void,
): Slots<T> {
	const rows: Slots<T> = new Slots(into, count, (index) => {
		const row = new ListRow(`${name}${index}`, { top: top + index * (height + gap), width, height }, told);
		bind(row.control, () => {
			const thing = rows.things[index];
			if (thing !== undefined) chosen(thing);
		});
		return row;
	});
	return rows;
}
