// Where the parts of a panel stand: below each other and beside each other, on a flat screen, and on a phone held upright,
// where lists show as many rows as there is room for.

import { SLIM_WIDTH, THUMB } from "../kit/slim";
import { LINE, SMALLEST_TEXT, textWidth, wrapText } from "../kit/text-layout";
import type { Beside, Button, List, Own, Part, Prose, Words } from "./parts";

/** Wider than high, as a desktop is and a phone held across; or a phone held upright. */
export type Shape = "desk" | "upright";

/** From the upper left corner of what it stands in. */
export interface Spot {
	left: number;
	top: number;
	width: number;
	height: number;
}

type Leaf = Words | Prose | Button | List | Own;

export interface Placed {
	part: Leaf;
	at: Spot;
	/** How many rows a list shows, or a text lines; and how far it is from one row to the next. */
	rows: number;
	step: number;
}

interface Sizes {
	button: number;
	/** From one row of a list to the next; closer, where that saves a row. */
	steps: readonly number[];
	/** Between two rows, and between other things. */
	between: number;
	gap: number;
	widestButton: number;
	mostRows: number;
}

export const SIZES: Record<Shape, Sizes> = {
	desk: { button: 66, steps: [96, 88, 80], between: 8, gap: 14, widestButton: 460, mostRows: 0 },
	upright: { button: THUMB, steps: [THUMB + 5], between: 5, gap: 5, widestButton: SLIM_WIDTH, mostRows: 12 },
};
export const HEADING = 40;
/** A list that is narrower says nothing. */
const NARROWEST_LIST = 440;
const NARROWEST_WORDS = 200;

/** Between what stands side by side. */
const APART = 12;

const pagerHeight = (shape: Shape): number => SIZES[shape].button;

/** Whether a part can be read in so much width; words of a button may take the lines that it has room for. */
function fits(part: Part, width: number, shape: Shape): boolean {
	if (part.kind === "beside" || part.kind === "column") return part.parts.every((one) => fits(one, width, shape));
	if (part.kind === "own") return part.width <= width;
	if (part.kind === "list" || part.kind === "prose") return NARROWEST_LIST <= width;
	const room = width - 24;
	if (part.kind === "words") return Math.min(NARROWEST_WORDS, textWidth(part.text, SMALLEST_TEXT)) <= room;
	const words = part.text.split(/\s+/);
	const lines = Math.floor((SIZES[shape].button - 8) / LINE);
	return (
		words.every((word) => textWidth(word, SMALLEST_TEXT) <= room) &&
		wrapText(part.text, room, SMALLEST_TEXT).length <= lines
	);
}

/** A line of text is that much lower than a row of a list. */
const LINES_A_ROW = 2;

const widthOf = ({ widest = Number.POSITIVE_INFINITY }: Leaf, shape: Shape, width: number): number =>
	shape === "desk" ? Math.min(width, widest) : width;

export const linesOf = ({ text }: Prose, width: number): string[] => wrapText(text, width - 4, SMALLEST_TEXT);

class Stack {
	readonly placed: Placed[] = [];
	/** Buttons beside each other share the whole width. */
	private isBeside = false;

	constructor(
		private readonly shape: Shape,
		private readonly rows: number,
		private readonly step: number,
	) {}

	/** Puts parts below each other and tells how high they are together. */
	stack(parts: readonly Part[], left: number, top: number, width: number): number {
		const { gap } = SIZES[this.shape];
		let end = top;
		let next = top;
		for (const part of parts) {
			if (this.shape === "desk" && isFixed(part)) continue;
			end = next + this.put(part, left, next, width);
			// A text keeps its distance, whatever buttons keep from each other; so do rows, lest the next button look like one.
			const isRead = part.kind === "words" ? part.text : part.kind === "prose" || part.kind === "list";
			next = end + (isRead ? Math.max(gap, 14) : gap);
		}
		return end - top;
	}

	private put(part: Part, left: number, top: number, width: number): number {
		if (part.kind !== "beside" && part.kind !== "column") {
			const own = widthOf(part, this.shape, width);
			left += (width - own) / 2;
			width = own;
		}
		switch (part.kind) {
			case "words": {
				const lines = Math.min(part.most, wrapText(part.text, width - 4, SMALLEST_TEXT).length);
				const height = lines * LINE;
				const room = Math.max(height, part.forButtons ? SIZES[this.shape].button : 0);
				this.place(part, { left, top: top + (room - height) / 2, width, height });
				return room;
			}
			case "prose": {
				const lines = linesOf(part, width);
				const rows = Math.min(part.perPage, lines.length, this.rows * LINES_A_ROW);
				const isPaged = lines.length > rows || (part.counted && this.shape !== "upright");
				const pager = isPaged ? SIZES[this.shape].gap + pagerHeight(this.shape) : 0;
				return this.place(part, { left, top, width, height: rows * LINE + pager }, rows);
			}
			case "button": {
				const { button, widestButton } = SIZES[this.shape];
				const across = part.wide || this.isBeside ? width : Math.min(width, widestButton);
				const height = Math.max(button, part.height ?? 0);
				return this.place(part, { left: left + (width - across) / 2, top, width: across, height });
			}
			case "own":
				return this.place(part, { ...part, left: left + (width - part.width) / 2, top });
			case "list":
				return this.list(part, left, top, width);
			case "beside":
				return this.beside(part, left, top, width);
			case "column":
				return this.stack(part.parts, left, top, width);
		}
	}

	private place(part: Leaf, { left, top, width, height }: Spot, rows = 0): number {
		this.placed.push({ part, at: { left, top, width, height }, rows, step: this.step });
		return height;
	}

	private list(part: List, left: number, top: number, width: number): number {
		const { mostRows, between } = SIZES[this.shape];
		// Who fetches page by page gets no larger ones.
		const most = Math.min(this.rows, (!part.more && mostRows) || part.perPage);
		// On a phone the window is as high as what it shows; elsewhere the list keeps its room.
		const rows = this.shape === "upright" ? Math.max(1, Math.min(most, part.rows.length)) : most;
		const paged = this.shape !== "upright" || part.rows.length > rows || part.more !== undefined;
		const height = (part.heading ? HEADING : 0) + rows * this.step + (paged ? pagerHeight(this.shape) : -between);
		return this.place(part, { left, top, width, height }, rows);
	}

	private beside({ parts: all, each }: Beside, from: number, top: number, most: number): number {
		const { gap, button } = SIZES[this.shape];
		// On a phone what has no words yet leaves its width to the others, but keeps the line as high as it will be.
		const parts = this.shape === "upright" ? all.filter((part) => part.kind !== "words" || part.text) : all;
		const least = all.some((part) => part.kind === "words" && part.forButtons) ? button : 0;
		const width = each && this.shape === "desk" ? parts.length * (each + APART) - APART : most;
		const left = from + (most - width) / 2;
		const linesOf = (count: number): (readonly Part[])[] => {
			const perLine = Math.ceil(parts.length / count);
			return Array.from({ length: Math.ceil(parts.length / perLine) }, (_, at) =>
				parts.slice(at * perLine, (at + 1) * perLine),
			);
		};
		const haveRoom = (line: readonly Part[]): boolean => {
			const widths = sharedOut(line, width);
			return line.every((part, at) => fits(part, widths[at]!, this.shape));
		};
		let count = 1;
		while (count < parts.length && !linesOf(count).every(haveRoom)) count += 1;
		const { isBeside } = this;
		let y = top;
		for (const line of linesOf(count)) {
			const widths = sharedOut(line, width);
			let x = left;
			this.isBeside = isBeside || line.length > 1;
			const put = line.map((part, at) => {
				const first = this.placed.length;
				const high = this.put(part, x, y, widths[at]!);
				x += widths[at]! + APART;
				return { high, text: part.kind === "words" ? this.placed[first] : undefined };
			});
			this.isBeside = isBeside;
			const tallest = Math.max(least, ...put.map(({ high }) => high));
			// A text stands in the middle of what is beside it.
			for (const { high, text } of put) if (text) text.at.top += (tallest - high) / 2;
			y += tallest + gap;
		}
		return Math.max(0, y - top - gap);
	}
}

/** How much room each part of a line has. What some leave that have a width of their own is for the others. */
function sharedOut(line: readonly Part[], width: number): number[] {
	const own = line.map((part) => (part.kind === "own" ? part.width : 0));
	const others = own.filter((wide) => !wide).length;
	const free = width - (line.length - 1) * APART;
	const spare = free - own.reduce((sum, wide) => sum + wide, 0);
	return own.map((wide) => (others ? wide || spare / others : wide + spare / line.length));
}

/** Has a place of its own on a desktop, and so has everything in it. */
const isFixed = (part: Part): boolean =>
	part.kind === "beside" || part.kind === "column" ? part.parts.every(isFixed) : part.at !== undefined;

export const everyLeaf = (parts: readonly Part[]): Leaf[] =>
	parts.flatMap((part) => (part.kind === "beside" || part.kind === "column" ? everyLeaf(part.parts) : [part]));

/** The rows that a part would like to have. */
function wished(part: Leaf, shape: Shape, width: number): number {
	if (part.kind === "list") return SIZES[shape].mostRows || part.perPage;
	if (part.kind !== "prose") return 1;
	return Math.ceil(Math.min(part.perPage, linesOf(part, widthOf(part, shape, width)).length) / LINES_A_ROW);
}

/** Lays parts out in a room; lists and long texts get as many rows as make everything fit, and at least one. */
export function layOut(
	parts: readonly Part[],
	shape: Shape,
	width: number,
	height: number,
): { placed: Placed[]; height: number } {
	const leaves = everyLeaf(parts);
	const most = Math.max(1, ...leaves.map((part) => wished(part, shape, width)));
	const wide = leaves.flatMap((part) => (shape === "desk" && part.kind === "list" && part.step) || []);
	const steps = [...wide, ...SIZES[shape].steps];
	for (let rows = most; ; rows--) {
		for (const step of steps) {
			const stack = new Stack(shape, rows, step);
			const needed = stack.stack(parts, 0, 0, width);
			if (needed <= height || (rows === 1 && step === steps.at(-1))) return { placed: stack.placed, height: needed };
		}
	}
}
