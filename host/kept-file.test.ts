/*
 * Tries kept files, locks and preferences on a real disk, in a folder that is made anew for each
 * test. Races and sudden deaths are played out by child processes that run small scripts written
 * into that folder. Failing writes are brought about by a directory that stands where the new file
 * should go, while a false clock drives the repeated tries. Several tests compare the folder's
 * whole contents, so any file left lying about makes them fail.
 */
import { spawn } from "node:child_process";
import { mkdirSync, mkdtempSync, readdirSync, rmSync, statSync, utimesSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { fileURLToPath } from "node:url";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { keptFile, readKept } from "./kept-file";
import { isLocked, locked } from "./lock.mjs";
import { preferences } from "./services/preferences";

let folder: string;
let file: string;
// Only the folder is made. The file is missing at first, so a test starts from empty settings or
// from its own first value.
beforeEach(() => {
	folder = mkdtempSync(join(tmpdir(), "kept-"));
	file = join(folder, "kept.json");
});
afterEach(() => rmSync(folder, { recursive: true }));

/** Stands where the new file is written, so that the old one can only be read. */
const inTheWay = (): string => `${file}.${process.pid}.new`;
/**
 * Writing to a directory fails, and writeKept's own clearing up doesn't remove one, so the
 * obstacle stays until `unblock`.
 */
const block = (): string | undefined => mkdirSync(join(inTheWay(), "x"), { recursive: true });
const unblock = (): void => rmSync(inTheWay(), { recursive: true });

test("programs side by side lose none of each other's settings", async () => {
	const program = `
		import { preferences } from ${JSON.stringify(fileURLToPath(new URL("./services/preferences.ts", import.meta.url)))};
		const [, , path, name] = process.argv;
		const { service } = preferences(path);
		for (let at = 0; at < 40; at++) service.take("SET:" + name + at + ":x");
	`;
	const script = join(folder, "writer.mts");
	writeFileSync(script, program);
	// Gives the exit code, or null where a signal ended the program.
	const run = (name: string): Promise<unknown> =>
		new Promise((done) => spawn(process.execPath, ["--import", "tsx", script, file, name]).on("close", done));
	expect(await Promise.all(["a", "b", "c"].map(run))).toEqual([0, 0, 0]);
	// Three programs with 40 names each make 120. One that wrote back an outdated copy would wipe
	// out names of the others.
	expect(Object.keys(preferences(file).all())).toHaveLength(120);
	expect(readdirSync(folder).sort()).toEqual(["kept.json", "writer.mts"]);
});

test("a lock that a crashed program left behind is taken over", () => {
	const lock = `${file}.lock`;
	writeFileSync(lock, "");
	// An hour ahead: the clock has been set back since.
	const then = new Date(Date.now() + 3600_000);
	// Measured by the clock, the lock's age is now less than nothing, so waiting for it to grow
	// old would take over an hour.
	utimesSync(lock, then, then);
	expect(locked(file, () => "done")).toBe("done");
	expect(readdirSync(folder)).toEqual([]);
});

test("a program that was killed leaves no lock, and no half of a file", async () => {
	const script = join(folder, "killed.mts");
	const here = (name: string): string => JSON.stringify(fileURLToPath(new URL(name, import.meta.url)));
	// SIGKILL leaves the program no chance to clear up, and the endless loop keeps it from leaving
	// the lock before the signal strikes.
	const program = `
		import { writeFileSync } from "node:fs";
		import { locked } from ${here("./lock.mjs")};
		const file = ${JSON.stringify(file)};
		locked(file, () => {
			writeFileSync(file + "." + process.pid + ".new", "{");
			process.kill(process.pid, "SIGKILL");
			for (;;);
		});
	`;
	writeFileSync(script, program);
	await new Promise((done) => spawn(process.execPath, ["--import", "tsx", script]).on("close", done));
	// The script, the lock and the half-written file.
	expect(readdirSync(folder)).toHaveLength(3);
	expect([isLocked(file), locked(file, () => "done")]).toEqual([false, "done"]);
	// Opening is enough to clear the half file away, as the program named in it no longer runs.
	// Nothing is written yet, so only the script remains.
	keptFile(file, () => ({}));
	expect(readdirSync(folder)).toEqual(["killed.mts"]);
});

test("what can't be written is said, kept in mind, and written as soon as it can be", () => {
	const complaints = vi.spyOn(console, "error").mockImplementation(() => {});
	vi.useFakeTimers();
	const told = vi.fn();
	const kept = keptFile(file, () => ({ exp: 0 }), told);
	block();
	kept.value.exp = 5;
	expect(() => kept.commit()).toThrow("kept.json can't be written");
	// Adds no second timer, as the failed commit has already set one for 2 seconds later.
	kept.save();
	vi.advanceTimersByTime(10_000);
	// In 10 seconds it is tried five times, but only the first of these failures is reported.
	expect(complaints).toHaveBeenCalledOnce();
	expect(told.mock.calls).toEqual([[false]]);
	unblock();
	vi.advanceTimersByTime(3000);
	expect(readKept(file)).toEqual({ exp: 5 });
	expect(told.mock.lastCall).toEqual([true]);
	// Neither the group nor others have any right to the file.
	expect(statSync(file).mode & 0o77).toBe(0);
	vi.useRealTimers();
});

test("settings that found no room count at once, and the program doesn't end before they are written", async () => {
	vi.spyOn(console, "error").mockImplementation(() => {});
	vi.useFakeTimers();
	const settings = preferences(file);
	block();
	settings.service.take("SET:a:1");
	settings.service.take("SET:b:2");
	expect(settings.all()).toEqual({ a: "1", b: "2" });
	const end = vi.fn();
	// Not awaited, for it can't end before `unblock` and the test would hang.
	void settings.close().then(end);
	// The async form also lets promises settle between timers, which closing depends on.
	await vi.advanceTimersByTimeAsync(10_000);
	expect(end).not.toHaveBeenCalled();
	unblock();
	await vi.advanceTimersByTimeAsync(3000);
	expect(end).toHaveBeenCalled();
	// Opened afresh, so this comes from the disk and not from the memory of `settings`.
	expect(preferences(file).all()).toEqual({ a: "1", b: "2" });
	vi.useRealTimers();
});
