// Reading JSON from outside.

/**
 * The value of a JSON text. The script engine's own error quotes the text it failed on, which may hold a session token
 * and would end up in an error report; this one says only what the caller gives it.
 */
export function parseJson<T = unknown>(text: string, complaint = "Balasan pelayan tidak sah."): T {
	try {
		return JSON.parse(text) as T;
	} catch {
		throw new Error(complaint);
	}
}

/** The value of a JSON text, or nothing where it isn't one. */
export function jsonOrNothing<T = unknown>(text: string): T | undefined {
	try {
		return JSON.parse(text) as T;
	} catch {
		return undefined;
	}
}
