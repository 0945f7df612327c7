// One program at a time: whoever makes the lock file holds it. A holder that has crashed holds it no longer than a few
// seconds.

import { mkdirSync, rmSync, statSync, utimesSync, writeFileSync } from "node:fs";
import { dirname } from "node:path";
import { cannotWrite } from "./kept-file";

/** Milliseconds after which a lock that nobody has touched is a dead program's. */
const FORGOTTEN = 4000;
const TOUCH = 1000;
const PAUSE = 15;

function take(lock: string): boolean {
	try {
		mkdirSync(dirname(lock), { recursive: true });
		writeFileSync(lock, "", { flag: "wx" });
		return true;
	} catch (error) {
		if ((error as NodeJS.ErrnoException).code !== "EEXIST") throw cannotWrite(lock, error);
	}
	const touched = statSync(lock, { throwIfNoEntry: false })?.mtimeMs;
	// After the clock was set back, an old lock lies in the future.
	if (touched !== undefined && Math.abs(Date.now() - touched) > FORGOTTEN) rmSync(lock, { force: true });
	return false;
}

const sleeper = new Int32Array(new SharedArrayBuffer(4));

/** For work that is done in a moment; the program stands still while it waits its turn. */
export function locked<T>(path: string, work: () => T): T {
	const lock = `${path}.lock`;
	while (!take(lock)) Atomics.wait(sleeper, 0, 0, PAUSE);
	try {
		return work();
	} finally {
		rmSync(lock, { force: true });
	}
}

/** For work that takes its time. */
export async function lockedAsync<T>(path: string, work: () => Promise<T>): Promise<T> {
	const lock = `${path}.lock`;
	while (!take(lock)) await new Promise((done) => setTimeout(done, PAUSE));
	const touch = setInterval(() => {
		const now = new Date();
		try {
			utimesSync(lock, now, now);
		} catch {}
	}, TOUCH);
	try {
		return await work();
	} finally {
		clearInterval(touch);
		rmSync(lock, { force: true });
	}
}
