// Builds one packet of the client from its handler's name and a list of values.

import { entryOf } from "../shell/entry-of";
import { HV_TCP_DATA, type Layout, layoutOf } from "./tables";
import { number, u16, utf8 } from "./wire";

const RANGES: Record<string, [width: number, low: number, high: number]> = {
	B: [1, 0, 255],
	H: [2, 0, 65535],
	I: [4, 0, 4294967295],
	i: [4, -2147483648, 2147483647],
};

const NOTHING = new Uint8Array();

/**
 * The format names the values in order: B, H, I for unsigned numbers of 1, 2 and 4 bytes, i for a signed one, s for a
 * text, each with a count before it ("4H", "24s"). A packet of variable length gets its length as the first value.
 */
export function packet(
	handler: string,
	format = "",
	given: readonly unknown[] = [],
	payload: ArrayLike<number> = NOTHING,
	variant?: number,
): Uint8Array {
	const key = `parse_${handler}`;
	const { commandPackets, commandVariants } = HV_TCP_DATA;
	const row = variant === undefined ? entryOf(commandPackets, key) : entryOf(entryOf(commandVariants, key), variant);
	if (!row) throw new Error("Arahan HV tidak disokong.");
	const bytes = [row.id & 255, row.id >> 8];
	let next = 0;
	for (const [, digits, letter] of format.matchAll(/(\d*)([BHIis])/g)) {
		const count = digits ? Number(digits) : 1;
		if (letter === "s") {
			const written = utf8(next < given.length ? given[next] : "");
			next += 1;
			if (written.length > count) throw new Error("Nama map terlalu panjang.");
			for (let at = 0; at < count; at++) bytes.push(written[at] ?? 0);
		} else {
			const [width, low, high] = RANGES[letter!]!;
			for (let left = count; left > 0; left--) {
				const value = number(given[next++], low, high);
				for (let at = 0; at < width; at++) bytes.push((value >> (8 * at)) & 255);
			}
		}
	}
	const built = new Uint8Array(bytes.length + payload.length);
	built.set(bytes);
	built.set(payload, bytes.length);
	const fits = row.length < 0 ? built.length >= 4 && u16(built, 2) === built.length : built.length === row.length;
	if (next !== given.length || !fits) throw wrongLength(handler);
	return built;
}

const wrongLength = (handler: string) => new Error(`Panjang packet ${handler} tidak sepadan map-server.`);

type Values = Readonly<Record<string, number | string>>;

/** Fields go where the server's own structure has them; a text leaves room for the zero that ends it. */
function fill(bytes: Uint8Array, { fields }: Layout, values: Values, from = 0): void {
	for (const [name, value] of Object.entries(values)) {
		const [offset, width] = fields[name]!;
		if (typeof value === "string") {
			const written = utf8(value);
			if (written.length >= width) throw new Error("Tajuk kedai terlalu panjang.");
			bytes.set(written, from + offset);
		} else for (let at = 0; at < width; at++) bytes[from + offset + at] = (value >>> (8 * at)) & 255;
	}
}

/** A packet whose structures the server's definitions name: a head that counts its own length, and rows. */
export function structured(handler: string, head: string, values: Values, row: string, rows: readonly Values[]) {
	const [{ size }, { size: width }] = [layoutOf(head), layoutOf(row)];
	const bytes = packet(handler, "H", [size + rows.length * width], new Uint8Array(size - 4 + rows.length * width));
	fill(bytes, layoutOf(head), values);
	for (const [place, one] of rows.entries()) fill(bytes, layoutOf(row), one, size + place * width);
	return bytes;
}
