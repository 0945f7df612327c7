// What the player writes to others, checked before it goes out: names, short texts, and lines of talk.

import { checkMessage, LINE_BYTES } from "../shell/chat-line";
import { packet } from "./client-packet";
import type { MapSession } from "./map-session";
import { NAME_BYTES, utf8 } from "./wire";

/** A text for a field of so many bytes, the last of them zero. It goes out as it was written. */
export function writtenText(value: unknown, width: number, mayBeEmpty = false): string {
	const fits = typeof value === "string" && !value.includes("\0") && utf8(value).length < width;
	if (!fits || !(mayBeEmpty || value.trim())) throw new Error(`Teks maksimum ${width - 1} bait.`);
	return value;
}

// biome-ignore lint/suspicious/noControlCharactersInRegex: they are what is looked for.
const CONTROLS = /[\0-\x1f\x7f]/;

/** Something to read, in one line. */
export const isOneLine = (value: unknown): value is string =>
	typeof value === "string" && value.trim() !== "" && !CONTROLS.test(value);

export const isName = (value: unknown): value is string => isOneLine(value) && utf8(value).length < NAME_BYTES;

const nameOr =
	(refusal: string) =>
	(name: unknown): string => {
		if (!isName(name)) throw new Error(refusal);
		return name;
	};

/** Somebody's name as it may be sent, for windows that ask before they send. */
export const friendName = nameOr("Nama watak maksimum23bait.");
/** The same for one's pet or homunculus. */
export const companionName = nameOr("Nama companion maksimum23bait.");

/** The server cuts long names anywhere, and half a sign reads as a longer one: what goes back to it is cut to fit. */
export function cutToFit(name: string, width: number): string {
	let fitting = name;
	while (utf8(fitting).length > width) fitting = fitting.slice(0, -1);
	return fitting;
}

/** A line of talk without the blanks around it; the refusal is for one that is empty or too long. */
export function spokenLine(text: unknown, refusal: string): string {
	const { value, valid } = checkMessage(typeof text === "string" ? text : "");
	if (!value || !valid || String(text).includes("\0")) throw new Error(refusal);
	return value;
}

/** What is said to one's party or guild begins with one's name. */
export function socialChat({ name }: MapSession, handler: string, text: unknown): Uint8Array {
	const refusal = "Mesej sosial terlalu panjang.";
	const line = utf8(`${name} : ${spokenLine(text, refusal)}\0`);
	if (line.length > LINE_BYTES) throw new Error(refusal);
	return packet(handler, "H", [4 + line.length], line);
}
