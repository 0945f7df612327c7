// The lists of the shop's window: things to deal in, with their pages.

import { conditionOf, isSpecial, kindName, pieceName } from "../../data/item-words";
import { itemDatabase } from "../../data/items";
import type { Container } from "../../engine/gui";
import type { Gameplay } from "../../game/gameplay";
import type { Sized } from "../../kit/buttons";
import type { WindowShape } from "../../kit/frames";
import { COUNTER, FAINT, PAPER } from "../../kit/hud-style";
import type { Place } from "../../kit/window-kit";
import { Furniture, type Item } from "../../panels/furniture";
import { HEADING } from "../../panels/layout";
import type { RowInks, RowTexts } from "../../panels/panel-button";
import { list } from "../../panels/parts";
import { listItems } from "../../panels/shelf";
import type { List, Row } from "./lists";

export const ROWS = 5;
const PAGER = 70;

/** Where things stand: lists side by side, or one below the other on a phone held upright. */
interface Shape extends WindowShape {
	/** A list by itself, or the first and the second of two. */
	alone: Place;
	sides: readonly [Place, Place];
	row: { width: number; height: number; gap: number };
	/** The two buttons of the choice. */
	choices: readonly [Sized, Sized];
	close: Sized;
	/** How high it is without a second list, where that would take the whole screen. */
	short?: number;
}
const CHOICE = { width: 520, height: 220 };
export const WIDE: Shape = {
	width: 1320,
	height: 820,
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
	width: 660,
	height: 1445,
	upright: 1.6,
	short: 810,
	alone: { top: 70 },
	sides: [{ top: 70 }, { top: 695 }],
	row: { width: 610, height: 88, gap: 8 },
	choices: [
		{ ...CHOICE, top: 120 },
		{ ...CHOICE, top: 390 },
	],
	close: { bottom: 20, width: 610, height: 86 },
};

const INKS: RowInks = [PAPER, FAINT];
const SHELF = { fill: "#130e1f8c", border: "#6d5a7e", line: 1, round: 8, inks: INKS };
const { ink, ...till } = COUNTER;
const TILL = { ...till, inks: [ink, ink] as const };

/** The lists of the window: as many as it shows now. */
export const shelvesIn = (body: Container, { bindTouchButton: bind }: Gameplay): Furniture =>
	new Furniture(body, {
		bind(box, meant) {
			const press = (): void => {
				if (box.enabled) meant()();
			};
			bind(box, press, () => box.about);
		},
		rows: { on: SHELF, off: SHELF, chosen: SHELF },
		buttons: { on: TILL, off: { ...TILL, fill: "#41404a", inks: [FAINT, FAINT] }, chosen: TILL },
	});

export function shelf(
	name: string,
	{ title, deal, rows }: List,
	{ width: room, row }: Shape,
	{ top = 0, x = 0 }: Place,
	{ page, turned, take }: { page: number; turned(page: number): void; take(item: Row): void },
): Item[] {
	const { width, height, gap } = row;
	const at = { left: (room - width) / 2 + x, top, width, height: HEADING + ROWS * (height + gap) + PAGER };
	const told = rows.map((item) => ({
		key: `${deal}:${item.index}:${item.itemId}`,
		...textsOf(item),
		act: () => take(item),
	}));
	const part = list(name, told, { heading: title, page, turned, counted: true });
	return listItems(part, { at, rows: ROWS, step: height + gap }, new Map(), { button: PAGER, between: gap });
}

/** What somebody has worked on says so: it isn't to be sold for any other of its kind. */
function textsOf(row: Row): RowTexts {
	const { itemId, amount, price } = row;
	const { icon } = itemDatabase.get(itemId) ?? {};
	const stock = price === undefined ? `${amount} unit` : `${price} Zeny / unit`;
	return {
		name: isSpecial(row) ? pieceName(row) : kindName(itemId),
		note: [stock, ...conditionOf(row)].join(" · "),
		picture: icon ? `app:///assets/hv/items/${icon}` : "",
	};
}
