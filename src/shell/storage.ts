// The player's small settings. The host keeps them from run to run; a copy in memory answers every read at once.

import { publish } from "./globals";
import { tellHost } from "./host-channel";

export interface KeyValueStore {
	getItem(key: string): string | null;
	setItem(key: string, value: string | number | null): void;
	removeItem(key: string): void;
	clear(): void;
}

export function createStorage(kept?: Record<string, string> | null): KeyValueStore {
	const values = new Map(Object.entries(kept ?? {}));
	const send = (operation: string, message: string): void => {
		try {
			tellHost(message);
		} catch (error) {
			console.error(`[HV_Storage] Failed to send ${operation} to NativeAudio:`, error);
		}
	};
	const store: KeyValueStore = {
		getItem: (key) => values.get(String(key)) ?? null,
		setItem(key, value) {
			values.set(String(key), String(value));
			send("setItem", `__PREF__:SET:${key}:${value}`);
		},
		removeItem(key) {
			values.delete(String(key));
			send("removeItem", `__PREF__:REMOVE:${key}`);
		},
		clear() {
			for (const key of [...values.keys()]) store.removeItem(key);
		},
	};
	console.log(`✅ [HV_Storage] Storage bridge initialized with ${values.size} keys.`);
	return store;
}

function platformHasStore(): boolean {
	try {
		return Boolean(globalThis.localStorage);
	} catch {
		// A page may have a store that it is not allowed to touch.
		return true;
	}
}

export function installStorageBridge(): void {
	const store = createStorage(globalThis._androidPrefs);
	publish("HV_Storage", store);
	if (platformHasStore()) return;
	// A platform that refuses its store may still own the name, with nobody behind it who would take a value.
	Object.defineProperty(globalThis, "localStorage", { value: store, configurable: true, writable: true });
}
