// Where the parts of a panel stand: below each other and beside each other, on a desktop, on a phone held across, and on
// one held upright, where lists show as many rows as there is room for.

import { SLIM_WIDTH, THUMB } from "../kit/slim";
import { SMALLEST_TEXT, textWidth, wrapText } from "../kit/text-layout";
import type { Beside, Button, List, Own, Part, Words } from "./parts";

/** The screen's three shapes. */
export type Shape = "desk" | "across" | "upright";

/** From the upper left corner of what it stands in. */
export interface Spot {
	left: number;
	top: number;
	width: number;
	height: number;
}

export type Leaf = Words | Button | List | Own;

export interface Placed {
	part: Leaf;
	at: Spot;
	/** How many rows a list shows. */
	rows: number;
}

interface Sizes {
	button: number;
	/** From one row of a list to the next. */
	step: number;
	gap: number;
	widestButton: number;
	mostRows: number;
}

const LINE = SMALLEST_TEXT + 8;
export const ROW = THUMB;
const DESK: Sizes = { button: 66, step: 96, gap: 14, widestButton: 460, mostRows: 0 };
export const SIZES: Record<Shape, Sizes> = {
	desk: DESK,
	across: DESK,
	upright: { button: THUMB, step: 93, gap: 5, widestButton: SLIM_WIDTH, mostRows: 12 },
};
export const HEADING = 40;
/** A list that is narrower says nothing. */
const NARROWEST_LIST = 440;
const NARROWEST_WORDS = 200;

export const pagerHeight = (shape: Shape): number => SIZES[shape].button;

function widthNeeded(part: Part): number {
	if (part.kind === "list") return NARROWEST_LIST;
	if (part.kind === "words") return Math.min(NARROWEST_WORDS, textWidth(part.text, SMALLEST_TEXT) + 8);
	if (part.kind === "beside") return Math.max(...part.parts.map(widthNeeded));
	return part.kind === "own" ? part.width : textWidth(part.text, SMALLEST_TEXT) + 24;
}

class Stack {
	readonly placed: Placed[] = [];

	constructor(
		private readonly shape: Shape,
		private readonly rows: number,
	) {}

	/** Puts parts below each other and tells how high they are together. */
	stack(parts: readonly Part[], left: number, top: number, width: number): number {
		const { gap } = SIZES[this.shape];
		let end = top;
		let next = top;
		for (const part of parts) {
			if (part.kind !== "beside" && part.at && this.shape === "desk") continue;
			end = next + this.put(part, left, next, width);
			// A text keeps its distance from buttons, whatever they keep from each other.
			next = end + (part.kind === "words" ? Math.max(gap, 14) : gap);
		}
		return end - top;
	}

	private put(part: Part, left: number, top: number, width: number): number {
		switch (part.kind) {
			case "words": {
				const lines = Math.min(part.most, wrapText(part.text, width - 4, SMALLEST_TEXT).length);
				return this.place(part, { left, top, width, height: lines * LINE });
			}
			case "button": {
				const { button, widestButton } = SIZES[this.shape];
				const across = part.wide ? width : Math.min(width, widestButton);
				return this.place(part, { left: left + (width - across) / 2, top, width: across, height: button });
			}
			case "own":
				return this.place(part, { ...part, left: left + (width - part.width) / 2, top });
			case "list":
				return this.list(part, left, top, width);
			case "beside":
				return this.beside(part, left, top, width);
		}
	}

	private place(part: Leaf, { left, top, width, height }: Spot, rows = 0): number {
		this.placed.push({ part, at: { left, top, width, height }, rows });
		return height;
	}

	private list(part: List, left: number, top: number, width: number): number {
		const { step, mostRows } = SIZES[this.shape];
		const most = Math.min(this.rows, mostRows || part.perPage);
		// On a phone the window is as high as what it shows; elsewhere the list keeps its room.
		const rows = this.shape === "upright" ? Math.max(1, Math.min(most, part.rows.length)) : most;
		const paged = this.shape !== "upright" || part.rows.length > rows;
		const height = (part.heading ? HEADING : 0) + rows * step + (paged ? pagerHeight(this.shape) : ROW - step);
		return this.place(part, { left, top, width, height }, rows);
	}

	private beside({ parts }: Beside, left: number, top: number, width: number): number {
		const { gap, widestButton } = SIZES[this.shape];
		const apart = Math.max(gap, 12);
		const cell = (count: number): number => (width - (count - 1) * apart) / count;
		const needed = Math.max(0, ...parts.map(widthNeeded));
		let lines = 1;
		while (lines < parts.length && cell(Math.ceil(parts.length / lines)) < needed) lines += 1;
		const perLine = Math.ceil(parts.length / lines);
		let y = top;
		for (let first = 0; first < parts.length; first += perLine) {
			const line = parts.slice(first, first + perLine);
			const buttons = line.every(({ kind }) => kind === "button");
			const across = buttons ? Math.min(widestButton, cell(line.length)) : cell(line.length);
			const from = left + (width - line.length * across - (line.length - 1) * apart) / 2;
			const heights = line.map((part, index) => this.put(part, from + index * (across + apart), y, across));
			y += Math.max(...heights) + gap;
		}
		return Math.max(0, y - top - gap);
	}
}

/** Lays parts out in a room; lists get as many rows as make everything fit, and at least one. */
export function layOut(
	parts: readonly Part[],
	shape: Shape,
	width: number,
	height: number,
): { placed: Placed[]; height: number } {
	const lists = (all: readonly Part[]): List[] =>
		all.flatMap((part) => (part.kind === "beside" ? lists(part.parts) : part.kind === "list" ? [part] : []));
	const most = Math.max(1, ...lists(parts).map(({ perPage }) => SIZES[shape].mostRows || perPage));
	for (let rows = most; ; rows--) {
		const stack = new Stack(shape, rows);
		const needed = stack.stack(parts, 0, 0, width);
		if (needed <= height || rows === 1) return { placed: stack.placed, height: needed };
	}
}
