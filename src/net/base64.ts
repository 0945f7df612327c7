// Packets travel over the host's text channel in base64.

const ALPHABET = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
const FILL = 61;
const WRONG = 255;

const codes = Uint8Array.from(ALPHABET, (sign) => sign.charCodeAt(0));
/**
 * Maps a character code back to its six bits. Codes outside the alphabet keep 255, which no real
 * value (0 to 63) can equal. The fill sign is one of them, so it is refused in the first two
 * places of a group.
 */
const values = new Uint8Array(128).fill(WRONG);
for (let value = 0; value < codes.length; value++) values[codes[value]!] = value;

/** What `String.fromCharCode` takes at once without filling the stack. */
const CHUNK = 8192;

export function toBase64(bytes: Uint8Array): string {
	// Each begun group of three bytes takes four signs, so 4 bytes give 8.
	const signs = new Uint8Array(Math.ceil(bytes.length / 3) * 4);
	let to = 0;
	for (let at = 0; at < bytes.length; at += 3) {
		// Bytes past the end read as undefined and count as 0. A lone 255 makes 0xFF0000, whose
		// signs are 63 and 48, then two fills: "/w==".
		const group = (bytes[at]! << 16) | ((bytes[at + 1] ?? 0) << 8) | (bytes[at + 2] ?? 0);
		signs[to++] = codes[group >> 18]!;
		signs[to++] = codes[(group >> 12) & 63]!;
		signs[to++] = at + 1 < bytes.length ? codes[(group >> 6) & 63]! : FILL;
		signs[to++] = at + 2 < bytes.length ? codes[group & 63]! : FILL;
	}
	let written = "";
	for (let at = 0; at < signs.length; at += CHUNK)
		written += String.fromCharCode.apply(null, signs.subarray(at, at + CHUNK) as unknown as number[]);
	return written;
}

function signValue(written: string, at: number): number {
	const code = written.charCodeAt(at);
	// Codes from 128 up lie outside the table, so they are wrong without a lookup.
	const value = code < 128 ? values[code]! : WRONG;
	if (value === WRONG) throw new Error("Paket TCP rosak.");
	return value;
}

export function fromBase64(written: string): Uint8Array {
	const { length } = written;
	if (length % 4) throw new Error("Paket TCP rosak.");
	const bytes = new Uint8Array((length / 4) * 3 - (written.endsWith("==") ? 2 : written.endsWith("=") ? 1 : 0));
	let to = 0;
	for (let at = 0; at < length; at += 4) {
		const group =
			(signValue(written, at) << 18) |
			(signValue(written, at + 1) << 12) |
			(written.charCodeAt(at + 2) === FILL ? 0 : signValue(written, at + 2) << 6) |
			(written.charCodeAt(at + 3) === FILL ? 0 : signValue(written, at + 3));
		// Writing past the end is nothing, which is what the fill signs at the end ask for.
		bytes[to++] = group >> 16;
		// A Uint8Array keeps the low eight bits of what it is given, so no mask is needed.
		bytes[to++] = group >> 8;
		bytes[to++] = group;
	}
	return bytes;
}
