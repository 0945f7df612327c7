// A small JSON file that survives a crash at any moment: it is written beside its place and then moved there.

import { mkdirSync, readFileSync, renameSync, writeFileSync } from "node:fs";
import { dirname } from "node:path";

/** Gives nothing where there is no such file yet. */
export function readKept<T>(path: string): T | undefined {
	let text: string;
	try {
		text = readFileSync(path, "utf8");
	} catch (error) {
		if ((error as NodeJS.ErrnoException).code === "ENOENT") return undefined;
		throw error;
	}
	try {
		return JSON.parse(text);
	} catch {
		throw new Error(`${path} is damaged. Mend it, or move it away to start afresh.`);
	}
}

export function writeKept(path: string, value: unknown): void {
	mkdirSync(dirname(path), { recursive: true });
	writeFileSync(`${path}.new`, JSON.stringify(value, null, "\t"), { flush: true });
	renameSync(`${path}.new`, path);
}

export interface KeptFile<T> {
	readonly value: T;
	/** Writes soon; changes made together are written together. */
	save(): void;
	/** Writes now what still waits. */
	flush(): void;
}

const SOON = 100;

export function keptFile<T>(path: string, first: () => T): KeptFile<T> {
	const value = readKept<T>(path) ?? first();
	let timer: NodeJS.Timeout | undefined;

	function flush(): void {
		if (!timer) return;
		clearTimeout(timer);
		timer = undefined;
		writeKept(path, value);
	}
	return {
		value,
		save() {
			timer ??= setTimeout(flush, SOON);
		},
		flush,
	};
}
