// The client's small texts, kept from run to run.

import { type KeptFile, keptFile } from "../kept-file";
import type { Service } from "../service";

/** Pairs, not a record: the client chooses the names. */
export type Preferences = KeptFile<[name: string, value: string][]>;

export const openPreferences = (path: string): Preferences => keptFile(path, () => []);

export function preferences(kept: Preferences): Service {
	return {
		kind: "__PREF__:",
		take(body) {
			const [, action, name, value] = /^(SET|REMOVE):([^:]*)(?::(.*))?$/s.exec(body) ?? [];
			if (!name) return;
			const at = kept.value.findIndex(([held]) => held === name);
			if (action === "REMOVE") {
				if (at >= 0) kept.value.splice(at, 1);
			} else if (value !== undefined) kept.value[at < 0 ? kept.value.length : at] = [name, value];
			kept.save();
		},
	};
}
