// A table of the client as the bundle carries it: a quarter of its size, and read in a few milliseconds.

import { inflateSync } from "fflate";
import { fromBase64 } from "../src/shell/base64";

/** What `String.fromCharCode` takes at once without filling the stack. */
const CHUNK = 8192;

/** Gives back what was packed as JSON of plain letters. */
export function unpackTable(packed: string): unknown {
	const bytes = inflateSync(fromBase64(packed));
	let text = "";
	for (let at = 0; at < bytes.length; at += CHUNK)
		text += String.fromCharCode.apply(null, bytes.subarray(at, at + CHUNK) as unknown as number[]);
	return JSON.parse(text);
}
