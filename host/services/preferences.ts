// The client's small texts, kept from run to run. Hosts that run side by side share the file, so it is read anew for
// every change.

import { readKept, writeKept } from "../kept-file";
import { locked } from "../lock.mjs";
import type { Service } from "../service";

/** Pairs, not a record: the client chooses the names. */
type Pairs = [name: string, value: string][];

const AGAIN = 2000;

export const storedPreferences = (path: string): Record<string, string> =>
	Object.fromEntries(readKept<Pairs>(path) ?? []);

export function preferences(path: string): Service {
	/** What the file doesn't hold yet; nothing stands for a name that goes. */
	const changes = new Map<string, string | undefined>();
	let again: NodeJS.Timeout | undefined;

	function write(): void {
		locked(path, () => {
			const held = new Map(readKept<Pairs>(path));
			for (const [name, value] of changes) {
				if (value === undefined) held.delete(name);
				else held.set(name, value);
			}
			writeKept(path, [...held]);
		});
		changes.clear();
		clearTimeout(again);
		again = undefined;
	}
	function tryAgain(): void {
		try {
			write();
		} catch {
			again = setTimeout(tryAgain, AGAIN);
		}
	}

	return {
		kind: "__PREF__:",
		take(body) {
			const [, action, name, value = ""] = /^(SET|REMOVE):([^:]*)(?::(.*))?$/s.exec(body) ?? [];
			if (!name) return;
			changes.set(name, action === "SET" ? value : undefined);
			// What couldn't be written waits for its next turn, and this change with it.
			if (again) return;
			try {
				write();
			} catch (error) {
				again = setTimeout(tryAgain, AGAIN);
				throw error;
			}
		},
		close() {
			if (again) tryAgain();
			clearTimeout(again);
		},
	};
}
