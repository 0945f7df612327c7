// Bytes as text: packets on the host's channel, and pictures in addresses.

const ALPHABET = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
const FILL = 61;
const WRONG = -1;

const codes = Uint8Array.from(ALPHABET, (sign) => sign.charCodeAt(0));
/** By character code; a negative value spoils every sum of bits it gets into. */
const values = new Int32Array(256).fill(WRONG);
for (let value = 0; value < codes.length; value++) values[codes[value]!] = value;

/** What `String.fromCharCode` takes at once without filling the stack. */
const CHUNK = 8192;

export function toBase64(bytes: Uint8Array): string {
	const signs = new Uint8Array(Math.ceil(bytes.length / 3) * 4);
	let to = 0;
	for (let at = 0; at < bytes.length; at += 3) {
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

export function fromBase64(written: string): Uint8Array {
	const { length } = written;
	if (length % 4) throw new Error("Paket TCP rosak.");
	const bytes = new Uint8Array((length / 4) * 3 - (written.endsWith("==") ? 2 : written.endsWith("=") ? 1 : 0));
	let to = 0;
	for (let at = 0; at < length; at += 4) {
		const first = written.charCodeAt(at);
		const second = written.charCodeAt(at + 1);
		const third = written.charCodeAt(at + 2);
		const fourth = written.charCodeAt(at + 3);
		const group =
			(values[first]! << 18) |
			(values[second]! << 12) |
			(third === FILL ? 0 : values[third]! << 6) |
			(fourth === FILL ? 0 : values[fourth]!);
		if (group < 0 || (first | second | third | fourth) > 255) throw new Error("Paket TCP rosak.");
		// Writing past the end is nothing, which is what the fill signs at the end ask for.
		bytes[to++] = group >> 16;
		bytes[to++] = group >> 8;
		bytes[to++] = group;
	}
	return bytes;
}
