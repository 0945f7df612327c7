// The map server's end of the wire: its packets are written, and the client's read, by the same definitions as the
// client's own tables. A value that is not given goes out as zero.

import made from "../src/data/made/server-packets";
import type { RandomOption } from "../src/net/wire";

/**
 * A type is a string such as "u16" or "text24". One that widthOf gives 0 for is open: it runs to
 * the end of the packet.
 */
type Field = [name: string, type: string];
interface Structure {
	/**
	 * Bytes of the fixed part. In a packet this counts the two bytes of its number, in a row there
	 * are none to count.
	 */
	size: number;
	fields: Field[];
}
interface Packet extends Structure {
	name: string;
	ids: number[];
	length: number;
}
const { structs, server, client, limits, version } = made as {
	version: number;
	limits: Record<string, number>;
	structs: Record<string, Structure>;
	server: Packet[];
	client: Packet[];
};

interface Cell {
	x: number;
	y: number;
	dir?: number;
}
interface Way {
	x: number;
	y: number;
	toX: number;
	toY: number;
}
type Value = number | boolean | string | Uint8Array | Cell | Way | number[] | RandomOption[] | Values[];
export interface Values {
	[field: string]: Value | undefined;
}

export { limits, version };

/** The numbers and whole lengths (-1: in bytes 2 and 3) by which the client's byte stream is cut into packets. */
export const clientLengths = new Map(client.flatMap(({ ids, length }) => ids.map((id) => [id, length] as const)));

const serverPackets = new Map(server.map((packet) => [packet.name, packet]));
/**
 * A packet with several numbers is entered once under each, so any of them finds it.
 */
const clientPackets = new Map(client.flatMap((packet) => packet.ids.map((id) => [id, packet] as const)));
const utf8 = new TextEncoder();
const fromUtf8 = new TextDecoder();

/**
 * Named types come from the table, others from the digits at their end: "text24" is 24 wide. Plain
 * "text", "bytes" and row lists like "name[]" end in no digit and give 0, the sign of an open
 * field.
 */
const widthOf = (type: string): number =>
	({ u8: 1, i8: 1, u16: 2, i16: 2, size: 2, u32: 4, i32: 4, u64: 8, cell: 3, walk: 6, cards: 8, options: 25 })[type] ??
	Number(/\d+$/.exec(type)?.[0] ?? 0);

/** One whole packet of the server, ready for the socket. */
export function serverPacket(name: string, values: Values = {}): Uint8Array {
	const packet = serverPackets.get(name);
	if (!packet) throw new Error(`The server has no packet "${name}".`);
	return write(packet, values, packet.ids[0]!);
}

/** One row as bytes, for the lists whose rows have no fixed width. */
export function rowBytes(name: string, values: Values): Uint8Array {
	const row = structs[name];
	if (!row) throw new Error(`No row is called "${name}".`);
	return write(row, values);
}

function write({ size, fields }: Structure, values: Values, id?: number): Uint8Array {
	// A misspelt field would otherwise go out unnoticed as zero.
	for (const name of Object.keys(values))
		if (!fields.some((field) => field[0] === name)) throw new Error(`No field is called "${name}".`);
	const [openName, openType = ""] = fields.at(-1) ?? [];
	// The tail is built before the packet, because both the buffer and any "size" field need the
	// full length. Only the last field may be open.
	const tail = openName && !widthOf(openType) ? openBytes(openType, values[openName]) : new Uint8Array();
	const bytes = new Uint8Array(size + tail.length);
	const view = new DataView(bytes.buffer);
	let at = 0;
	if (id !== undefined) {
		view.setUint16(0, id, true);
		at = 2;
	}
	for (const [name, type] of fields) {
		// The length is filled in here from the finished buffer; a value given for it is ignored.
		if (type === "size") view.setUint16(at, bytes.length, true);
		else if (widthOf(type)) writeField(view, at, type, values[name]);
		at += widthOf(type);
	}
	bytes.set(tail, size);
	return bytes;
}

/**
 * Takes ready bytes, a string or rows. Rows of varying width can be joined beforehand with
 * rowBytes and handed in as bytes. No value makes an empty tail.
 */
function openBytes(type: string, value: Value | undefined): Uint8Array {
	if (value instanceof Uint8Array) return value;
	if (typeof value === "string") return utf8.encode(value);
	const rows = ((value ?? []) as Values[]).map((row) => rowBytes(type.slice(0, -2), row));
	const bytes = new Uint8Array(rows.reduce((sum, row) => sum + row.length, 0));
	let at = 0;
	for (const row of rows) {
		bytes.set(row, at);
		at += row.length;
	}
	return bytes;
}

/**
 * Signed numbers share the unsigned setters, which keep the low bits: -1 in an i16 goes out as
 * FFFF and getInt16 reads it as -1 again.
 */
function writeField(view: DataView, at: number, type: string, value: Value | undefined): void {
	// The buffer starts out zeroed, so leaving is enough.
	if (value === undefined) return;
	const number = Number(value);
	if (type.startsWith("text") || type.startsWith("bytes")) {
		const bytes = typeof value === "string" ? utf8.encode(value) : (value as Uint8Array);
		// Longer text is cut to the width; text that fills it has no closing zero. The offset
		// counts from the buffer's start, which holds because write makes the view over a whole
		// buffer.
		new Uint8Array(view.buffer).set(bytes.subarray(0, widthOf(type)), at);
	} else if (type === "cell") {
		const { x, y, dir = 0 } = value as Cell;
		// Ten bits x, ten bits y, four bits dir, high byte first unlike the plain numbers. x 150,
		// y 200, dir 4 become 25 8C 84. Coordinates must stay within 0 to 1023, or y spills into
		// x.
		view.setUint16(at, (x << 6) | (y >> 4));
		view.setUint8(at + 2, ((y & 15) << 4) | dir);
	} else if (type === "walk") {
		const { x, y, toX, toY } = value as Way;
		view.setUint16(at, (x << 6) | (y >> 4));
		view.setUint8(at + 2, ((y & 15) << 4) | (toX >> 6));
		// Four times ten bits fill five bytes; the sixth stays zero. toX is split: 150 puts 2 in
		// the byte before, and the 16-bit write drops those upper bits here, keeping 22 above toY.
		view.setUint16(at + 3, (toX << 10) | toY);
	} else if (type === "cards")
		(value as number[]).forEach((card, slot) => {
			view.setUint16(at + slot * 2, card, true);
		});
	else if (type === "options")
		(value as RandomOption[]).forEach((option, slot) => {
			// Five bytes an option, so the width of 25 holds five; unused slots stay zero.
			view.setUint16(at + slot * 5, option.id, true);
			view.setInt16(at + slot * 5 + 2, option.value, true);
			view.setUint8(at + slot * 5 + 4, option.param);
		});
	else if (type === "u64") view.setBigUint64(at, BigInt(number), true);
	else if (widthOf(type) === 4) view.setUint32(at, number, true);
	else if (widthOf(type) === 2) view.setUint16(at, number, true);
	else view.setUint8(at, number);
}

export interface ClientPacket {
	/** The packet's name in the definitions, "WalkToXY" say. */
	name: string;
	/** Which of the packet's numbers the client used; a few mean different things under each. */
	id: number;
	// biome-ignore lint/suspicious/noExplicitAny: the fields are those of the definitions, known to who reads the name.
	values: any;
}

/** Reads one whole packet of the client; throws on an unknown number and on a length that does not fit. */
export function readClientPacket(bytes: Uint8Array): ClientPacket {
	// The bytes may be a slice of a larger buffer, so their offset has to go along.
	const view = new DataView(bytes.buffer, bytes.byteOffset, bytes.length);
	// Too short to hold a number: -1 leads to the error below instead of a failed read.
	const id = bytes.length < 2 ? -1 : view.getUint16(0, true);
	const packet = clientPackets.get(id);
	if (!packet) throw new Error(`The client sent an unknown packet, 0x${id.toString(16)}.`);
	// A packet of variable length must at least hold its fixed part.
	const fits = packet.length < 0 ? bytes.length >= packet.size : bytes.length === packet.length;
	if (!fits) throw new Error(`The client's ${packet.name} has ${bytes.length} bytes.`);
	return { name: packet.name, id, values: read(packet, view, 2) };
}

function read({ fields }: Structure, view: DataView, start: number): Record<string, unknown> {
	const values: Record<string, unknown> = {};
	let at = start;
	for (const [name, type] of fields) {
		values[name] = widthOf(type) ? readField(view, at, type) : readOpen(view, at, type);
		at += widthOf(type);
	}
	return values;
}

/**
 * A view on the same memory, not a copy: it changes if the buffer is reused.
 */
const bytesOf = (view: DataView, at: number, width: number) => new Uint8Array(view.buffer, view.byteOffset + at, width);

function textOf(bytes: Uint8Array): string {
	const end = bytes.indexOf(0);
	return fromUtf8.decode(end < 0 ? bytes : bytes.subarray(0, end));
}

function readOpen(view: DataView, at: number, type: string): unknown {
	const rest = bytesOf(view, at, view.byteLength - at);
	if (type === "bytes") return rest;
	if (type === "text") return textOf(rest);
	const row = structs[type.slice(0, -2)]!;
	const rows: unknown[] = [];
	// Leftover bytes too few for a whole row are dropped: ten bytes with rows of four give two
	// rows.
	for (let start = at; start + row.size <= view.byteLength; start += row.size) rows.push(read(row, view, start));
	return rows;
}

function readField(view: DataView, at: number, type: string): unknown {
	if (type.startsWith("text")) return textOf(bytesOf(view, at, widthOf(type)));
	if (type.startsWith("bytes")) return bytesOf(view, at, widthOf(type));
	switch (type) {
		case "u8":
			return view.getUint8(at);
		case "i8":
			return view.getInt8(at);
		case "i16":
			return view.getInt16(at, true);
		case "u32":
			return view.getUint32(at, true);
		case "i32":
			return view.getInt32(at, true);
		case "u64":
			// Exact only up to 2^53, beyond which a number rounds.
			return Number(view.getBigUint64(at, true));
		case "cell": {
			const packed = (view.getUint16(at) << 8) | view.getUint8(at + 2);
			// Undoes the packing in writeField: 258C84 gives back x 150, y 200, dir 4.
			return { x: packed >> 14, y: (packed >> 4) & 1023, dir: packed & 15 };
		}
		case "cards":
			return [0, 2, 4, 6].map((slot) => view.getUint16(at + slot, true));
		// Both "u16" and "size" are read here.
		default:
			return view.getUint16(at, true);
	}
}
