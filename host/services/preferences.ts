// The client's small texts, kept from run to run. Hosts that run side by side share the file, so it is read anew for
// every change.

import { readKept, writeKept } from "../kept-file";
import type { Service } from "../service";

/** Pairs, not a record: the client chooses the names. */
type Pairs = [name: string, value: string][];

export const storedPreferences = (path: string): Record<string, string> =>
	Object.fromEntries(readKept<Pairs>(path) ?? []);

export function preferences(path: string): Service {
	return {
		kind: "__PREF__:",
		take(body) {
			const [, action, name, value = ""] = /^(SET|REMOVE):([^:]*)(?::(.*))?$/s.exec(body) ?? [];
			if (!name) return;
			const held = new Map(readKept<Pairs>(path));
			if (action === "SET") held.set(name, value);
			else if (!held.delete(name)) return;
			writeKept(path, [...held]);
		},
	};
}
