// What stands in a panel, described: texts, buttons, what stands beside each other, and lists. `layout.ts` finds their
// places on every screen.

import type { Control } from "../engine/gui";
import type { RowLook } from "./panel-button";

/** Where something stands on a desktop, from the panel's middle to its own; elsewhere it takes its turn. */
export interface Fixed {
	left?: number;
	top: number;
	width: number;
	height: number;
}

interface Named {
	/** Its control is called so. The same name in the next description is the same thing. */
	name: string;
	at?: Fixed;
	/** At most so wide on a desktop, in the middle of its place. */
	widest?: number;
}

export interface Words extends Named {
	kind: "words";
	text: string;
	/** At most so many lines; the rest ends in "...". */
	most: number;
	/** The text ends with this, and what is before it is cut where there is no room for all. */
	last?: string;
	/** Buttons come in its place: it takes their room, so that nothing above it moves then. */
	forButtons?: boolean;
}

/** A thing with pages. */
interface Paged extends Named {
	/** The page to show, and who keeps it; without these the window does. */
	page?: number;
	turned?(page: number): void;
	/** From the last page on to the first. */
	round?: boolean;
	/** Its buttons are never dimmed; beyond the first and the last page they lead nowhere. */
	lit?: boolean;
	/**
	 * There is more than is held here: the last page has a way on, too. Called when that page or the one behind it is turned
	 * to, which shows as soon as its rows have come.
	 */
	more?(): void;
	/** An answer is on its way: no page is turned now, and one that is still to come has no rows yet. */
	waits?: boolean;
	/** A page is told by its number alone: how many there are isn't known from the beginning. */
	numbered?: boolean;
	/** What the buttons say that turn it. */
	steps?: readonly [back: string, next: string];
	/** A single page has its number, too, unless the phone is held upright. */
	counted?: boolean;
}

/** A text to read, as long as it is. */
export interface Prose extends Paged {
	kind: "prose";
	text: string;
	/** So many lines on a page, where there is room. */
	perPage: number;
	/** False for lines in the middle. */
	plain: boolean;
}

export interface Button extends Named {
	kind: "button";
	text: string;
	act(): void;
	enabled: boolean;
	chosen?: boolean;
	/** As wide as the window. */
	wide?: boolean;
	/** Where it is higher than a usual button. */
	height?: number;
}

export interface Row extends RowLook {
	/** What can be done with this one, as buttons at its right end. Their controls are called after the row and these names. */
	deeds?: readonly { name: string; text: string; act(): void; enabled?: boolean }[];
}

export interface List extends Paged {
	kind: "list";
	heading?: string;
	rows: readonly Row[];
	/** So many on a page of a desktop; a phone shows as many as it has room for. */
	perPage: number;
	/** What stands there instead of no rows. */
	nothing?: string;
	/** So far from one row to the next on a desktop, where there is room. */
	step?: number;
}

/** Anything else: made once, and there as long as it is described. */
export interface Own extends Named {
	kind: "own";
	width: number;
	height: number;
	make(): Control;
	/** Called at every redraw. */
	show?(control: Control): void;
}

export interface Beside {
	kind: "beside";
	parts: readonly Part[];
	/** On a desktop each of them is so wide, and all together stand in the middle. */
	each?: number;
}

/** Parts below each other that stand beside something as one. */
interface Column {
	kind: "column";
	parts: readonly Part[];
}

export type Part = Words | Prose | Button | List | Own | Beside | Column;
/** Whatever is false is left out. */
export type Parts = readonly (Part | false | null | undefined)[];

/** What isn't left out. */
export const there = (parts: Parts): Part[] => parts.filter((part): part is Part => Boolean(part));

export const words = (name: string, text: string, more: Partial<Words> = {}): Words => ({
	kind: "words",
	name,
	text,
	most: 12,
	...more,
});

export const button = (
	name: string,
	text: string,
	act: () => void,
	enabled = true,
	more: Partial<Button> = {},
): Button => ({ kind: "button", name, text, act, enabled, ...more });

export const prose = (name: string, text: string, more: Partial<Prose> = {}): Prose => ({
	kind: "prose",
	name,
	text,
	perPage: 12,
	plain: true,
	...more,
});

/** Side by side, as many as have room for their words. What has a width of its own keeps it; the others share the rest. */
export const beside = (...parts: Parts): Beside => ({ kind: "beside", parts: there(parts) });

/** The same, each so wide on a desktop. */
export const inRow = (each: number, ...parts: Parts): Beside => ({ ...beside(...parts), each });

export const column = (...parts: Parts): Column => ({ kind: "column", parts: there(parts) });

export const list = (name: string, rows: readonly Row[], more: Partial<List> = {}): List => ({
	kind: "list",
	name,
	rows,
	perPage: 5,
	...more,
});

/** A row of buttons of which one is always chosen. */
export const tabs = <Key extends string>(
	name: string,
	labels: readonly (readonly [Key, string])[],
	chosen: Key,
	choose: (key: Key) => void,
): Beside =>
	beside(
		...labels.map(([key, label]) =>
			button(`${name}-${key}`, label, () => choose(key), true, { chosen: key === chosen }),
		),
	);

export const own = (
	name: string,
	width: number,
	height: number,
	make: () => Control,
	show?: (control: Control) => void,
): Own => ({ kind: "own", name, width, height, make, show });
