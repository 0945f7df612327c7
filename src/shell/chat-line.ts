// What a player may say in one line. The client asks before it sends, and the practice server before it passes on.

interface MessageCheck {
	/** The text as it would be sent. */
	value: string;
	count: number;
	/** Its length in UTF-8. */
	bytes: number;
	valid: boolean;
}

// biome-ignore lint/suspicious/noControlCharactersInRegex: these are what must not reach the map server.
const CONTROL_SIGNS = /[\0-\x1f\x7f]/g;
const LINE_SIGNS = 200;
export const LINE_BYTES = 254;

/** Whether the map server takes a player's text. */
export function checkMessage(text: string | null | undefined): MessageCheck {
	const value = String(text ?? "")
		.replace(CONTROL_SIGNS, " ")
		.trim();
	let count = 0;
	let bytes = 0;
	for (const sign of value) {
		const code = sign.codePointAt(0)!;
		count += 1;
		bytes += code < 0x80 ? 1 : code < 0x800 ? 2 : code < 0x10000 ? 3 : 4;
	}
	return { value, count, bytes, valid: count <= LINE_SIGNS && bytes <= LINE_BYTES };
}
