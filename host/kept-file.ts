// A small JSON file that survives a crash at any moment: it is written beside its place and then moved there. Programs
// that run side by side may share it. Only the owner of the machine's account can read it.

import {
	chmodSync,
	existsSync,
	mkdirSync,
	readdirSync,
	readFileSync,
	renameSync,
	rmSync,
	writeFileSync,
} from "node:fs";
import { basename, dirname } from "node:path";
import { isRunning } from "./lock.mjs";

const OWNER_ONLY = 0o600;

/** Whether a file holds what it should, as far as its reader goes. */
type Fits<T> = (held: unknown) => held is T;

/** Gives nothing where there is no such file yet. */
export function readKept<T>(path: string, fits: Fits<T> = (_): _ is T => true): T | undefined {
	let text: string;
	try {
		text = readFileSync(path, "utf8");
	} catch (error) {
		if ((error as NodeJS.ErrnoException).code === "ENOENT") return undefined;
		throw error;
	}
	try {
		const held: unknown = JSON.parse(text);
		if (fits(held)) return held;
	} catch {}
	throw new Error(`${path} is damaged. Mend it, or move it away to start afresh.`);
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

const besideOf = (path: string, program: number): string => `${path}.${program}.new`;

/** Whoever is killed while they write leave half a file behind, with everything that was in it. */
export function tidy(path: string): void {
	if (!existsSync(dirname(path))) return;
	for (const name of readdirSync(dirname(path))) {
		const program = Number(/\.(\d+)\.new$/.exec(name)?.[1]);
		const half = besideOf(path, program);
		if (name === basename(half) && !isRunning(program)) rmSync(half, { force: true });
	}
}

/** Either the whole value is on the disk afterwards, or the file is as it was. */
export function writeKept(path: string, value: unknown): void {
	const beside = besideOf(path, process.pid);
	try {
		mkdirSync(dirname(path), { recursive: true });
		writeFileSync(beside, JSON.stringify(value, null, "\t"), { flush: true, mode: OWNER_ONLY });
		renameSync(beside, path);
	} catch (error) {
		try {
			rmSync(beside, { force: true });
		} catch {
			// The first reason is the one to tell.
		}
		throw cannotWrite(path, error);
	}
}

const SOON = 100;
const AGAIN = 2000;

/** Whether it can be written, whenever that changes. */
export type Told = (works: boolean) => void;

/** Between two times passes so many times as long as writing takes, however often something changes. */
const EASE = 10;

/** Writes what has changed, and where that can't be done, again and again until it can. */
export class Writer {
	private timer: NodeJS.Timeout | undefined;
	private pause = SOON;
	private fails = false;

	constructor(
		private readonly write: () => void,
		private readonly told: Told = () => {},
	) {}

	/** Changes made together are written together. */
	soon(): void {
		this.timer ??= setTimeout(() => this.attempt(), this.pause);
	}

	/** Throws where it can't be done, and then goes on trying. */
	now(): void {
		clearTimeout(this.timer);
		this.timer = setTimeout(() => this.attempt(), AGAIN);
		const began = performance.now();
		this.write();
		this.pause = Math.max(SOON, EASE * (performance.now() - began));
		clearTimeout(this.timer);
		this.timer = undefined;
		if (this.fails) this.told(true);
		this.fails = false;
	}

	/** A failure is said once. */
	attempt(): void {
		try {
			this.now();
		} catch (error) {
			if (this.fails) return;
			this.fails = true;
			console.error(`${(error as Error).message} It is tried again until it works.`);
			this.told(false);
		}
	}

	/** Over once nothing waits to be written, however long that takes. */
	async end(): Promise<void> {
		while (this.timer) {
			this.attempt();
			if (this.timer) await new Promise((done) => setTimeout(done, AGAIN));
		}
	}
}

export interface KeptFile<T> {
	readonly value: T;
	/** Writes soon. */
	save(): void;
	/** Writes now. Throws where that can't be done, and then goes on trying. */
	commit(): void;
	/** Writes what still waits, as soon as there is room. From then on the file is somebody else's. */
	close(): Promise<void>;
}

export function keptFile<T>(path: string, first: () => T, told?: Told, fits?: Fits<T>): KeptFile<T> {
	tidy(path);
	const kept = readKept(path, fits);
	if (kept) chmodSync(path, OWNER_ONLY);
	const value = kept ?? first();
	const writer = new Writer(() => writeKept(path, value), told);
	let closed = false;
	return {
		value,
		save() {
			if (!closed) writer.soon();
		},
		commit() {
			if (closed) throw new Error(`${path} isn't ours any more.`);
			writer.now();
		},
		async close() {
			await writer.end();
			closed = true;
		},
	};
}
