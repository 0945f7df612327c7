// What has been written between the player and others: one thread for everybody, the last one begun first.

import type { Gameplay } from "../../game/gameplay";
import { SMALLEST_TEXT, wrapText } from "../../kit/text-layout";
import type { Desk } from "./window";

interface Message {
	outgoing: boolean;
	text: string;
	/** Finds the own message again that couldn't be sent. */
	token?: number;
	failed?: true;
}

export interface Thread {
	/** The other's, letter for letter. */
	readonly name: string;
	/** Oldest first. */
	messages: Message[];
	/** How many rows below the last one shown. */
	offset: number;
	unread: number;
}

const MOST_THREADS = 8;
const MOST_MESSAGES = 50;
const MOST_UNREAD = 99;

export const threadOf = ({ privateThreads }: Gameplay, name: string): Thread | undefined =>
	privateThreads.find((thread) => thread.name === name);

export const isShown = ({ window, target }: Desk, name: string): boolean => window.isOpen && target === name;

/** The one with this player, begun if there is none. The oldest makes room for it, but not under one's eyes. */
export function privateThread(desk: Desk, name: string): Thread {
	const { privateThreads } = desk.game;
	const known = threadOf(desk.game, name);
	if (known) return known;
	const thread: Thread = { name, messages: [], offset: 0, unread: 0 };
	privateThreads.unshift(thread);
	const oldest = isShown(desk, privateThreads.at(-1)!.name) ? -2 : -1;
	if (privateThreads.length > MOST_THREADS) privateThreads.splice(oldest, 1);
	return thread;
}

function privateMessageLine(name: string, { outgoing, text, failed }: Message): string {
	if (failed) return `Belum dihantar: ${text}`;
	return `${outgoing ? "Aku" : name}: ${text}`;
}

/** The message as the window has room for it. */
export const rowsOf = ({ width }: Desk, name: string, message: Message): string[] =>
	wrapText(privateMessageLine(name, message), width, SMALLEST_TEXT);

export function appendPrivateMessage(desk: Desk, name: string, message: Message): void {
	const thread = privateThread(desk, name);
	// Nothing moves under one's eyes.
	if (thread.offset) thread.offset += rowsOf(desk, name, message).length;
	thread.messages = [...thread.messages, message].slice(-MOST_MESSAGES);
	if (!message.outgoing && !isShown(desk, name)) thread.unread = Math.min(MOST_UNREAD, thread.unread + 1);
	desk.window.redraw();
}
