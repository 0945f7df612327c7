// One program at a time: whoever makes the lock file holds it, and stands in it by name. Of a holder that was killed on
// this machine it is taken over at once, of any other after a few seconds. Plain JavaScript, because the first program that
// needs a lock is the one that installs everything else.

import { mkdirSync, readFileSync, rmSync, statSync, utimesSync, writeFileSync } from "node:fs";
import { hostname } from "node:os";
import { dirname } from "node:path";

const nameOf = (program) => `${hostname()} ${program}`;

export function isRunning(program) {
	try {
		return process.kill(program, 0);
	} catch (error) {
		return error.code !== "ESRCH";
	}
}

/** Milliseconds after which a lock that nobody has touched is a dead program's. */
const FORGOTTEN = 10_000;
const TOUCH = 1000;
const PAUSE = 15;

const lockOf = (path) => `${path}.lock`;
const release = (path) => rmSync(lockOf(path), { force: true });

const lastTouch = (path) => statSync(lockOf(path), { throwIfNoEntry: false })?.mtimeMs;
/** After the clock was set back, an old lock lies in the future. */
const isForgotten = (touched) => Math.abs(Date.now() - touched) >= FORGOTTEN;

function isKilled(path) {
	try {
		const holder = readFileSync(lockOf(path), "utf8");
		const program = Number(holder.split(" ").at(-1));
		return holder === nameOf(program) && !isRunning(program);
	} catch {
		return false;
	}
}

export function isLocked(path) {
	const touched = lastTouch(path);
	return touched !== undefined && !isForgotten(touched) && !isKilled(path);
}

function take(path) {
	try {
		mkdirSync(dirname(path), { recursive: true });
		writeFileSync(lockOf(path), nameOf(process.pid), { flag: "wx" });
		return true;
	} catch (error) {
		if (error.code !== "EEXIST") {
			// Made, but without room for the name: nobody holds it.
			release(path);
			throw error;
		}
	}
	// One that has just been released is left alone: the next holder may be making it anew at this moment.
	const touched = lastTouch(path);
	if (touched !== undefined && (isForgotten(touched) || isKilled(path))) release(path);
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
