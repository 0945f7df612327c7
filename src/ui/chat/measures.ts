// How large the chat may be, and what of its log it shows.

import { isSlim, SLIM } from "../../kit/slim";
import { SMALLEST_TEXT, wrapText } from "../../kit/text-layout";

export interface ChatMessage {
	/** "HH:MM", or the kind of a line that nobody wrote. */
	time?: string;
	sender?: string;
	text: string;
}

export interface ChatSize {
	width: number;
	height: number;
}

const USUAL: ChatSize = { width: 700, height: 320 };
/** On a phone held upright: three rows, for the world needs the rest. */
const USUAL_SLIM = 212;
export const ROWS = 6;
const ROW_STEP = 38;
/** What the rest of the HUD needs beside the chat. */
const BESIDE = 445;
/** Borders, the input bar, and the buttons at the side. */
const AROUND_LOG = 82;
const AROUND_TEXT = 88;

/** How much higher the input bar is for a thumb. */
export const barGrowth = (screenWidth: number): number => (isSlim(screenWidth) ? 14 : 0);

const between = (least: number, most: number, wanted: number, usual: number): number =>
	Math.round(Math.max(least, Math.min(most, wanted || usual)));

/** The nearest size that the screen has room for; a phone held upright gives the chat its whole width. */
export function chatSize({ width, height }: Partial<ChatSize>, screenWidth: number): ChatSize {
	if (isSlim(screenWidth)) return { width: SLIM.width, height: between(136, 334, Number(height), USUAL_SLIM) };
	const widest = Math.max(260, Math.min(1200, screenWidth - BESIDE));
	return {
		width: between(Math.min(420, widest), widest, Number(width), USUAL.width),
		height: between(120, 320, Number(height), USUAL.height),
	};
}

export const textWidthOf = (width: number): number => width - AROUND_TEXT;
export const visibleRows = (height: number): number => Math.max(1, Math.floor((height - AROUND_LOG) / ROW_STEP));
export const rowsDragged = (distance: number): number => Math.round(distance / ROW_STEP);

export const chatLine = ({ time = "", sender, text }: ChatMessage): string =>
	`[${time}] ${sender ? `${sender}: ` : ""}${text}`;

export const chatRows = (message: ChatMessage, width: number): string[] =>
	wrapText(chatLine(message), width, SMALLEST_TEXT);

interface View {
	/** How many rows lie below the last one shown. */
	offset: number;
	farthest: number;
	rows: string[];
}

export function chatView(rows: readonly string[], wanted: number, visible: number): View {
	const farthest = Math.max(0, rows.length - visible);
	const offset = Math.min(farthest, Math.max(0, wanted));
	const end = rows.length - offset;
	return { offset, farthest, rows: rows.slice(Math.max(0, end - visible), end) };
}
