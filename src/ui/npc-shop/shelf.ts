// The lists of the shop's window: things to deal in, with their pages.

import { conditionOf, pieceName } from "../../data/item-words";
import { itemDatabase } from "../../data/items";
import { Container, type TextBlock } from "../../engine/gui";
import type { Bind, Sized } from "../../kit/buttons";
import type { WindowShape } from "../../kit/frames";
import { COUNTER, PAPER } from "../../kit/hud-style";
import { Pager, pageOf } from "../../kit/pager";
import { listRows, type RowTexts, type Slots } from "../../kit/rows";
import { centre, centredLine, type Place, place } from "../../kit/window-kit";
import type { List, Row } from "./lists";

const ROWS = 5;

/** Where things stand: lists side by side, or one below the other on a phone held upright. */
export interface Shape extends WindowShape {
	/** A list by itself, or the first and the second of two. */
	alone: Place;
	sides: readonly [Place, Place];
	row: { width: number; height: number; gap: number };
	/** The two buttons of the choice. */
	choices: readonly [Sized, Sized];
	close: Sized;
}
const CHOICE = { width: 520, height: 220 };
export const WIDE: Shape = {
	...{ width: 1320, height: 820, across: 1.3 },
	alone: { top: 70 },
	sides: [
		{ top: 70, x: -320 },
		{ top: 70, x: 320 },
	],
	row: { width: 610, height: 86, gap: 10 },
	choices: [
		{ ...CHOICE, x: -300 },
		{ ...CHOICE, x: 300 },
	],
	close: { bottom: 20, width: 300, height: 70 },
};
export const UPRIGHT: Shape = {
	...{ width: 660, height: 1445, upright: 1.6 },
	// In the thumb's reach, where the choice before it stood.
	alone: { top: 400 },
	sides: [{ top: 70 }, { top: 695 }],
	row: { width: 610, height: 88, gap: 8 },
	choices: [
		{ ...CHOICE, y: -150 },
		{ ...CHOICE, y: 150 },
	],
	close: { bottom: 20, width: 610, height: 86 },
};

/** One list with its heading and its pages. */
export class Shelf {
	readonly box: Container;
	private readonly title: TextBlock;
	private readonly rows: Slots<Row>;
	private readonly pager: Pager;
	private readonly width: number;

	constructor(name: string, { row }: Shape, bind: Bind, turn: (by: number) => void, take: (item: Row) => void) {
		const { width, height, gap } = row;
		const top = 44;
		this.box = new Container(name);
		this.width = width;
		this.title = centredLine(`${name}Title`, "", width, 27, PAPER, { top: 0, width });
		this.rows = listRows(bind, name, this.box, { count: ROWS, width, height, gap, top }, textsOf, take);
		const at = { top: top + ROWS * (height + gap), width: 380, height: 70 };
		this.pager = new Pager(bind, `${name}Pager`, at, turn, { width: 110, look: COUNTER });
		this.box.addControl(this.title);
		this.box.addControl(this.pager);
	}

	show({ title, rows }: List, wanted: number, at: Place): number {
		const { page, pages, things } = pageOf(rows, wanted, ROWS);
		const { width } = this;
		centre(this.title, title, width, 27);
		this.rows.show(things);
		this.pager.show(page, pages);
		place(this.box, { ...at, width, height: 630 });
		return page;
	}
}

function textsOf(row: Row): RowTexts {
	const { itemId, amount, price } = row;
	const { icon } = itemDatabase.get(itemId) ?? {};
	const condition = conditionOf(row);
	const stock = price === undefined ? `${amount} unit` : `${price} Zeny${condition.length ? "" : " / unit"}`;
	return {
		name: pieceName(row),
		note: [stock, ...condition].join(" · "),
		picture: icon ? `app:///assets/hv/items/${icon}` : "",
	};
}
