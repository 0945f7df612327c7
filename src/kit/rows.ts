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

/** The colours of what a row tells: its name, what stands below that, and the value. */
export type RowInks = readonly [name: string, note: string, value: string];
const INKS: RowInks = [PAPER, FAINT, LAMP];

/** What stands in a row, whatever the row is made of. */
export class RowFace {
	private readonly image: Image;
	private readonly texts: readonly [name: TextBlock, note: TextBlock, value: TextBlock];

	constructor(
		row: Rectangle,
		private readonly inks = INKS,
	) {
		const write = (part: string): TextBlock =>
			line(`${row.name}${part}`, "", { left: 0, height: 36 }, SMALLEST_TEXT, PAPER);
		this.texts = [write("Name"), write("Note"), write("Value")];
		this.image = picture(`${row.name}Picture`, null, { left: 12, width: PICTURE, height: PICTURE });
		this.image.stretch = Image.STRETCH_UNIFORM;
		for (const part of [this.image, ...this.texts]) row.addControl(part);
	}

	show({ name, note = "", value = "", picture: address }: RowTexts, width: number, inks = this.inks): void {
		showPicture(this.image, address);
		const left = address === undefined ? 16 : PICTURE + 28;
		const room = width - left - 16;
		const valueRoom = value ? textWidth(value, SMALLEST_TEXT) : 0;
		const high = note ? -18 : 0;
		const places = [
			[name, left, room - (value ? valueRoom + 20 : 0), high],
			[note, left, room, 18],
			[value, left + room - valueRoom, valueRoom, high],
		] as const;
		for (const [index, [text, from, wide, y]] of places.entries()) {
			const block = this.texts[index]!;
			block.text = fitText(text, wide, SMALLEST_TEXT);
			block.color = inks[index]!;
			block.width = `${wide}px`;
			block.leftInPixels = from;
			block.topInPixels = y;
		}
	}
}

class ListRow<T> implements Slot<T> {
	readonly control: Rectangle;
	private readonly face: RowFace;

	constructor(
		name: string,
		private readonly at: Place & { width: number; height: number },
		private readonly told: (thing: T) => RowTexts,
	) {
		this.control = panel(name, at, ROW);
		this.face = new RowFace(this.control);
	}

	show(thing: T | undefined): void {
		this.control.isVisible = thing !== undefined;
		if (thing === undefined) return;
		const texts = this.told(thing);
		dress(this.control, texts.chosen ? CHOSEN : ROW);
		this.control.alpha = texts.dim ? 0.5 : 1;
		this.face.show(texts, this.at.width);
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
