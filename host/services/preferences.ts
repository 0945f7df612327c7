// The client's small texts, kept from run to run. Hosts that run side by side share the file, so it is read anew for
// every change.

import { readKept, tidy, Writer, writeKept } from "../kept-file";
import { locked } from "../lock.mjs";
import type { Service } from "../service";

/** Pairs, not a record: the client chooses the names. */
type Pairs = [name: string, value: string][];

const arePairs = (held: unknown): held is Pairs =>
	Array.isArray(held) && held.every((pair) => Array.isArray(pair) && pair.every((text) => typeof text === "string"));

interface Preferences {
	all(): Record<string, string>;
	/** Each page has its own line to them. */
	service: Service;
	/** Over once everything is on the disk. */
	close(): Promise<void>;
}

export function preferences(path: string): Preferences {
	tidy(path);
	/** What the file doesn't hold yet; nothing stands for a name that goes. */
	const changes = new Map<string, string | undefined>();

	function held(): Map<string, string> {
		const pairs = new Map(readKept(path, arePairs));
		for (const [name, value] of changes) {
			if (value === undefined) pairs.delete(name);
			else pairs.set(name, value);
		}
		return pairs;
	}
	const writer = new Writer(() => {
		locked(path, () => writeKept(path, [...held()]));
		changes.clear();
	});

	return {
		all: () => Object.fromEntries(held()),
		service: {
			kind: "__PREF__:",
			take(body) {
				const [, action, name, value = ""] = /^(SET|REMOVE):([^:]*)(?::(.*))?$/s.exec(body) ?? [];
				if (!name) return;
				changes.set(name, action === "SET" ? value : undefined);
				writer.attempt();
			},
		},
		close: () => writer.end(),
	};
}
