// One program at a time: whoever makes the lock file holds it. A holder that has crashed holds it no longer than a few
// seconds. Plain JavaScript, because the first program that needs a lock is the one that installs everything else.

import { mkdirSync, rmSync, statSync, utimesSync, writeFileSync } from "node:fs";
import { dirname } from "node:path";

/** Milliseconds after which a lock that nobody has touched is a dead program's. */
const FORGOTTEN = 10_000;
const TOUCH = 1000;
const PAUSE = 15;

const lockOf = (path) => `${path}.lock`;
const release = (path) => rmSync(lockOf(path), { force: true });

const lastTouch = (path) => statSync(lockOf(path), { throwIfNoEntry: false })?.mtimeMs;
/** After the clock was set back, an old lock lies in the future. */
const isForgotten = (touched) => Math.abs(Date.now() - touched) >= FORGOTTEN;

export function isLocked(path) {
	const touched = lastTouch(path);
	return touched !== undefined && !isForgotten(touched);
}

function take(path) {
	try {
		mkdirSync(dirname(path), { recursive: true });
		writeFileSync(lockOf(path), "", { flag: "wx" });
		return true;
	} catch (error) {
		if (error.code !== "EEXIST") throw error;
	}
	// One that has just been released is left alone: the next holder may be making it anew at this moment.
	const touched = lastTouch(path);
	if (touched !== undefined && isForgotten(touched)) release(path);
	return false;
}

const sleeper = new Int32Array(new SharedArrayBuffer(4));

export function locked(path, work) {
	while (!take(path)) Atomics.wait(sleeper, 0, 0, PAUSE);
	try {
		return work();
	} finally {
		release(path);
	}
}

export async function lockedAsync(path, work) {
	while (!take(path)) await new Promise((done) => setTimeout(done, PAUSE));
	const touch = setInterval(() => {
		const now = new Date();
		try {
			utimesSync(lockOf(path), now, now);
		} catch {}
	}, TOUCH);
	try {
		return await work();
	} finally {
		clearInterval(touch);
		release(path);
	}
}
