// Bytes of the map server's protocol into numbers, texts and places, and back. Every number is little-endian.

import { type Fields, HV_TCP_DATA, type Layout, layoutOf, type Place } from "./tables";

export interface Position {
	x: number;
	y: number;
	dir: number;
}

export interface Movement {
	x: number;
	y: number;
	toX: number;
	toY: number;
}

export interface RandomOption {
	id: number;
	value: number;
	param: number;
}

const HIGH_HALF = 4294967296;
const REPLACEMENT = 0xfffd;

export const u16 = (bytes: Uint8Array, at = 0): number => bytes[at]! | (bytes[at + 1]! << 8);
export const i16 = (bytes: Uint8Array, at = 0): number => (u16(bytes, at) << 16) >> 16;
export const i32 = (bytes: Uint8Array, at = 0): number =>
	bytes[at]! | (bytes[at + 1]! << 8) | (bytes[at + 2]! << 16) | (bytes[at + 3]! << 24);
export const u32 = (bytes: Uint8Array, at = 0): number => i32(bytes, at) >>> 0;

/** The number at a place of the structure that begins at `from`. */
export function numberAt(bytes: Uint8Array, place: Place | undefined, from = 0): number {
	if (!place) throw new Error("Field HV tiada dalam jadual paket.");
	const at = from + place[0];
	const width = place[1];
	if (at + width > bytes.length) throw new Error("Panjang field HV tidak sah.");
	if (width === 4) return u32(bytes, at);
	if (width === 2) return u16(bytes, at);
	if (width === 1) return bytes[at]!;
	if (width === 8) return u32(bytes, at) + u32(bytes, at + 4) * HIGH_HALF;
	throw new Error("Saiz field HV tidak disokong.");
}

export function signedAt(bytes: Uint8Array, place: Place | undefined): number {
	const value = numberAt(bytes, place);
	const [at, width] = place!;
	if (width === 8) return u32(bytes, at) + i32(bytes, at + 4) * HIGH_HALF;
	const unused = 32 - width * 8;
	return (value << unused) >> unused;
}

/** A member's bytes, cut short where the input ends. */
function bytesAt(bytes: Uint8Array, place: Place | undefined): Uint8Array {
	if (!place) throw new Error("Field HV tiada dalam jadual paket.");
	return bytes.subarray(place[0], place[0] + place[1]);
}

export function textAt(bytes: Uint8Array, place: Place | undefined, from = 0): string {
	if (!place) throw new Error("Field HV tiada dalam jadual paket.");
	return textBetween(bytes, from + place[0], from + place[0] + place[1]);
}

export const field = (bytes: Uint8Array, structure: string, member: string, signed = false): number =>
	(signed ? signedAt : numberAt)(bytes, layoutOf(structure).fields[member]);

/** The rows of a list that begin after so many bytes. One that was cut short is the server's fault and ends the link. */
export function rowsFrom<Row>(
	bytes: Uint8Array,
	first: number,
	{ size, fields }: Layout,
	refusal: string,
	read: (bytes: Uint8Array, fields: Fields, from: number) => Row,
	most = Number.POSITIVE_INFINITY,
): Row[] {
	const count = (bytes.length - first) / size;
	if (!Number.isInteger(count) || count < 0 || count > most) throw new Error(refusal);
	return Array.from({ length: count }, (_, at) => read(bytes, fields, first + at * size));
}

export const bytesField = (bytes: Uint8Array, structure: string, member: string): Uint8Array =>
	bytesAt(bytes, layoutOf(structure).fields[member]);

/** The four cards of an item: 16 bits each, or 32 where the server's item numbers are longer. */
export function cardsAt(bytes: Uint8Array, place: Place | undefined, from = 0): number[] {
	if (!place) throw new Error("Field HV tiada dalam jadual paket.");
	const at = from + place[0];
	if (at + place[1] > bytes.length) throw new Error("Panjang field HV tidak sah.");
	return place[1] === 8
		? [u16(bytes, at), u16(bytes, at + 2), u16(bytes, at + 4), u16(bytes, at + 6)]
		: [u32(bytes, at), u32(bytes, at + 4), u32(bytes, at + 8), u32(bytes, at + 12)];
}

export const pos = (bytes: Uint8Array, at = 0): Position => ({
	x: bytes[at]! * 4 + (bytes[at + 1]! >> 6),
	y: (bytes[at + 1]! & 63) * 16 + (bytes[at + 2]! >> 4),
	dir: bytes[at + 2]! & 15,
});

export const movement = (bytes: Uint8Array, at = 0): Movement => ({
	x: bytes[at]! * 4 + (bytes[at + 1]! >> 6),
	y: (bytes[at + 1]! & 63) * 16 + (bytes[at + 2]! >> 4),
	toX: (bytes[at + 2]! & 15) * 64 + (bytes[at + 3]! >> 2),
	toY: (bytes[at + 3]! & 3) * 256 + bytes[at + 4]!,
});

/** A cell as the walk commands carry it, facing south. */
export const packedCell = (x: number, y: number): Uint8Array =>
	Uint8Array.of(x >> 2, ((x & 3) << 6) | (y >> 4), (y & 15) << 4);

/** What breaks a line, steers a screen, or turns the order of reading round. */
// biome-ignore lint/suspicious/noControlCharactersInRegex: they are what is looked for.
const CONTROLS = /[\0-\x1f\x7f-\x9f\u2028-\u202e\u2066-\u2069]/g;

/**
 * Names and words come from anybody. Whatever could make one line look like two, the second of them somebody else's, is
 * a blank.
 */
export const oneLine = (written: string): string => written.replace(CONTROLS, " ");

/** The text up to the first zero byte, in one line. What is no UTF-8 reads as the replacement sign, never as an error. */
export const text = (bytes: Uint8Array): string => textBetween(bytes, 0, bytes.length);

export const textBetween = (bytes: Uint8Array, start: number, end: number): string =>
	oneLine(writtenBetween(bytes, start, end));

export const textFrom = (bytes: Uint8Array, start: number): string => textBetween(bytes, start, bytes.length);

/** Nothing is left of a text that was no UTF-8: part of a name or a sign would mislead. */
export const ifWhole = (written: string): string =>
	written.includes(String.fromCodePoint(REPLACEMENT)) ? "" : written;

/** For what has a panel of its own, such as a talk or a letter: its line breaks stay. */
export const linesFrom = (bytes: Uint8Array, start: number, end = bytes.length): string =>
	writtenBetween(bytes, start, end).split(/\r?\n/).map(oneLine).join("\n");

function writtenBetween(bytes: Uint8Array, start: number, end: number): string {
	const last = Math.min(end, bytes.length);
	let written = "";
	let at = start;
	while (at < last) {
		const lead = bytes[at++]!;
		if (!lead) break;
		if (lead < 128) {
			written += String.fromCharCode(lead);
			continue;
		}
		const more = lead < 194 ? 0 : lead < 224 ? 1 : lead < 240 ? 2 : lead < 245 ? 3 : 0;
		let code = lead & (63 >> more);
		let taken = 0;
		while (taken < more && at < last && (bytes[at]! & 192) === 128) {
			code = (code << 6) | (bytes[at++]! & 63);
			taken += 1;
		}
		const tooLong = code < (more === 3 ? 65536 : more === 2 ? 2048 : 128);
		const valid = more && taken === more && !tooLong && code <= 0x10ffff && (code < 0xd800 || code > 0xdfff);
		written += String.fromCodePoint(valid ? code : REPLACEMENT);
	}
	return written;
}

export const withoutGat = (map: string): string => map.replace(/\.gat$/i, "");

/** The text as UTF-8; half a surrogate pair goes out as the replacement sign. */
export function utf8(value: unknown): Uint8Array {
	const characters = String(value);
	const bytes = new Uint8Array(characters.length * 3);
	let at = 0;
	for (const character of characters) {
		let code = character.codePointAt(0)!;
		if (code >= 0xd800 && code <= 0xdfff) code = REPLACEMENT;
		if (code < 128) bytes[at++] = code;
		else {
			const more = code < 2048 ? 1 : code < 65536 ? 2 : 3;
			bytes[at++] = (0xf00 >> (more + 1)) | (code >> (6 * more));
			for (let left = more - 1; left >= 0; left--) bytes[at++] = 128 | ((code >> (6 * left)) & 63);
		}
	}
	return bytes.slice(0, at);
}

/** Passes a whole number of the range through; whatever else a command brings is refused. */
export function number(value: unknown, low: number, high: number, refusal = "Nilai arahan HV tidak sah."): number {
	if (!Number.isInteger(value) || (value as number) < low || (value as number) > high) throw new Error(refusal);
	return value as number;
}

/** A name has room for so many bytes, the last of them zero. */
export const NAME_BYTES = 24;
export const ID = 4294967295;
export const LAST_CELL = 1023;
export const LAST_INDEX = HV_TCP_DATA.limits.inventory + 1;
/** No more of a thing lies, or changes hands, at once. */
export const STACK = 30_000;

export const unitNumber = (value: unknown): number => number(value, 1, ID);
export const cellNumber = (value: unknown): number => number(value, 0, LAST_CELL);
export const bagIndex = (value: unknown): number => number(value, 2, LAST_INDEX);
export const stackSize = (value: unknown): number => number(value, 1, STACK);

/** The random options of an item, the empty ones left out. A structure without the member has none. */
export function optionsAt(bytes: Uint8Array, place: Place | undefined, from = 0): RandomOption[] {
	const options: RandomOption[] = [];
	if (!place) return options;
	const start = from + place[0];
	const end = start + place[1];
	if (end > bytes.length) throw new Error("Option item tidak lengkap.");
	for (let at = start; at + 5 <= end; at += 5) {
		const id = u16(bytes, at);
		if (id) options.push({ id, value: i16(bytes, at + 2), param: bytes[at + 4]! });
	}
	return options;
}
