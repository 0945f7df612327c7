// A small JSON file that survives a crash at any moment: it is written beside its place and then moved there. Programs
// that run side by side may share it. Only the owner of the machine's account can read it.

import { chmodSync, mkdirSync, readFileSync, renameSync, rmSync, writeFileSync } from "node:fs";
import { dirname } from "node:path";

const OWNER_ONLY = 0o600;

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

/** Whether it failed because the disk is full. */
export function isFull(error: unknown): boolean {
	const { code, cause } = error as NodeJS.ErrnoException;
	return code === "ENOSPC" || code === "EDQUOT" || (cause !== undefined && isFull(cause));
}

/** What the player reads where something can't be kept. */
function cannotWrite(path: string, error: unknown): Error {
	const reason = isFull(error)
		? `There is no room on the disk for ${path}.`
		: `${path} can't be written: ${(error as Error).message}.`;
	return new Error(reason, { cause: error });
}

/** Either the whole value is on the disk afterwards, or the file is as it was. */
export function writeKept(path: string, value: unknown): void {
	const beside = `${path}.${process.pid}.new`;
	try {
		mkdirSync(dirname(path), { recursive: true });
		writeFileSync(beside, JSON.stringify(value, null, "\t"), { flush: true, mode: OWNER_ONLY });
		renameSync(beside, path);
	} catch (error) {
		rmSync(beside, { force: true });
		throw cannotWrite(path, error);
	}
}

export interface KeptFile<T> {
	readonly value: T;
	/** Writes soon; changes made together are written together. Where that fails it is said once, and tried again. */
	save(): void;
	/** Writes now. Throws where that can't be done, and then goes on trying. */
	commit(): void;
	/** Writes what still waits. From then on the file is somebody else's. */
	close(): void;
}

const SOON = 100;
const AGAIN = 2000;

export function keptFile<T>(path: string, first: () => T): KeptFile<T> {
	const kept = readKept<T>(path);
	if (kept) chmodSync(path, OWNER_ONLY);
	const value = kept ?? first();
	let timer: NodeJS.Timeout | undefined;
	let complained = false;
	let closed = false;

	function commit(): void {
		if (closed) throw new Error(`${path} isn't ours any more.`);
		clearTimeout(timer);
		timer = setTimeout(writeSoon, AGAIN);
		writeKept(path, value);
		clearTimeout(timer);
		timer = undefined;
		complained = false;
	}
	function writeSoon(): void {
		try {
			commit();
		} catch (error) {
			if (!complained) console.error(`${(error as Error).message} It is tried again until it works.`);
			complained = true;
		}
	}
	return {
		value,
		save() {
			if (!closed) timer ??= setTimeout(writeSoon, SOON);
		},
		commit,
		close() {
			try {
				if (timer) commit();
			} finally {
				closed = true;
				clearTimeout(timer);
			}
		},
	};
}
