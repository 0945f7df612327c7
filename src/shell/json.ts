// Reading JSON from outside.

/**
 * The value of a JSON text, or nothing where it isn't one. The script engine's own error quotes the text it failed on,
 * which may hold a session token and would end up in an error report.
 */
export function jsonOrNothing<T = unknown>(text: string): T | undefined {
	try {
		return JSON.parse(text) as T;
	} catch {
		return undefined;
	}
}
