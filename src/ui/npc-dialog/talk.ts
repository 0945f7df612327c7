// The rules of a talk with a person of the map server, whose script leads it: what it waits for, what answers it, and
// what the player gets to read.

import { withoutColours, wrapText } from "../../kit/text-layout";

/** What the script waits for; in "text" it hasn't said so yet, in "pending" the client has answered. */
type Mode = "text" | "menu" | "next" | "close" | "input" | "pending";
export type Answer = "npcNext" | "npcMenu" | "npcNumber" | "npcString";

export interface DialogState {
	readonly npc: number;
	/** The character's stay and the server's map generation that it belongs to. */
	readonly session: number;
	readonly generation: number;
	/** Rises with every change, so that a late tap or timer never acts on a newer state. */
	revision: number;
	mode: Mode;
	/** The last answer, while the script's next word is awaited. */
	awaiting: Answer | null;
	/** The player has left, but the talk couldn't be ended at that moment. */
	cancelling: boolean;
}

/** The choice that ends a menu without choosing. */
export const NO_CHOICE = 255;

interface Wait {
	next: boolean;
	/** Nothing has been said since the last answer, which was this one. */
	textless: boolean;
	after: Answer | null;
	cancelling: boolean;
	/** Somebody else goes through the pages for the player. */
	automatic: boolean;
}

/** A page on which nothing stands isn't shown to be turned. */
export const answersItself = ({ next, textless, after, cancelling, automatic }: Wait): boolean =>
	cancelling || (next ? automatic || (textless && after !== null) : textless);

export const choicesOf = (menu: string): string[] => withoutColours(menu).split(":");

interface Room {
	width: number;
	rows: number;
}

/** Cuts talks into pages. Of one that grows only what is new is cut, however long it was before. */
export function pageCutter(): (lines: readonly string[], room: Room) => string[] {
	let cut: { of: readonly string[]; room: Room; lines: number; rows: number; pages: string[] } | undefined;
	return (lines, room) => {
		const { width, rows } = room;
		if (cut?.of !== lines || cut.room.width !== width || cut.room.rows !== rows)
			cut = { of: lines, room, lines: 0, rows: 0, pages: [""] };
		for (; cut.lines < lines.length; cut.lines++)
			for (const row of wrapText(lines[cut.lines], width, 27)) {
				if (cut.rows % rows === 0) cut.pages[cut.rows / rows] = row;
				else cut.pages[cut.pages.length - 1] += `\n${row}`;
				cut.rows += 1;
			}
		return cut.pages;
	};
}

export const pagesOf = (lines: readonly string[], room: Room): string[] => pageCutter()(lines, room);

/** How much stands on some pages, however their lines are broken. */
export const lettersOn = (pages: readonly string[]): number => pages.join("").replace(/\s/g, "").length;

/** The page on which a talk goes on after so many letters. */
export function pageAfter(pages: readonly string[], letters: number): number {
	let read = 0;
	const next = pages.findIndex((page) => {
		read += lettersOn([page]);
		return read > letters;
	});
	return Math.max(0, next);
}

const LOWEST = -2147483648;
const HIGHEST = 2147483647;

/** The number that an answer names, or nothing where it names none that the server takes. */
export function numberIn(answer: string): number | undefined {
	const value = /^-?\d+$/.test(answer) ? Number(answer) : Number.NaN;
	return value >= LOWEST && value <= HIGHEST ? value : undefined;
}

export interface Choice {
	text: string;
	/** Its place in the whole menu, from 1. */
	choice: number;
}

/** How a menu of the Beta Helper is laid out: as shelves, or as things with what else one can do below them. */
export interface Catalogue {
	shelves: boolean;
	things: Choice[];
	others: Choice[];
}

const SHELVES = [
	["[Beta Helper - Senjata]", "Fist / Knuckle"],
	["[Beta Helper - Kad]", "Kad senjata"],
] as const;
const THING = /\[\d+\]$/;

export function catalogueIn(context: string, choices: readonly string[]): Catalogue | undefined {
	const all = choices.map((text, index) => ({ text, choice: index + 1 }));
	if (SHELVES.some(([heading, first]) => context.includes(heading) && choices[0] === first))
		return { shelves: true, things: all, others: [] };
	const isThing = ({ text }: Choice): boolean => THING.test(text);
	if (!context.includes("[Beta Helper - Katalog]") || !all.some(isThing)) return undefined;
	return { shelves: false, things: all.filter(isThing), others: all.filter((choice) => !isThing(choice)) };
}
