import { spawn } from "node:child_process";
import { mkdirSync, mkdtempSync, readdirSync, rmSync, statSync, utimesSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { fileURLToPath } from "node:url";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { keptFile, readKept } from "./kept-file";
import { locked } from "./lock.mjs";
import { preferences, storedPreferences } from "./services/preferences";

let folder: string;
let file: string;
beforeEach(() => {
	folder = mkdtempSync(join(tmpdir(), "kept-"));
	file = join(folder, "kept.json");
});
afterEach(() => rmSync(folder, { recursive: true }));

/** Stands where the file belongs, so that nothing can be written there. */
const block = (): string | undefined => mkdirSync(join(file, "in the way"), { recursive: true });
const unblock = (): void => rmSync(file, { recursive: true });

test("programs side by side lose none of each other's settings", async () => {
	const program = `
		import { preferences } from ${JSON.stringify(fileURLToPath(new URL("./services/preferences.ts", import.meta.url)))};
		const [, , path, name] = process.argv;
		const service = preferences(path);
		for (let at = 0; at < 40; at++) service.take("SET:" + name + at + ":x");
	`;
	const script = join(folder, "writer.mts");
	writeFileSync(script, program);
	const run = (name: string): Promise<unknown> =>
		new Promise((done) => spawn(process.execPath, ["--import", "tsx", script, file, name]).on("close", done));
	expect(await Promise.all(["a", "b", "c"].map(run))).toEqual([0, 0, 0]);
	expect(Object.keys(storedPreferences(file))).toHaveLength(120);
	expect(readdirSync(folder).sort()).toEqual(["kept.json", "writer.mts"]);
});

test("a lock that a crashed program left behind is taken over", () => {
	const lock = `${file}.lock`;
	writeFileSync(lock, "");
	// An hour ahead: the clock has been set back since.
	const then = new Date(Date.now() + 3600_000);
	utimesSync(lock, then, then);
	expect(locked(file, () => "done")).toBe("done");
	expect(readdirSync(folder)).toEqual([]);
});

test("what can't be written is said, kept in mind, and written as soon as it can be", () => {
	const complaints = vi.spyOn(console, "error").mockImplementation(() => {});
	vi.useFakeTimers();
	const kept = keptFile(file, () => ({ exp: 0 }));
	block();
	kept.value.exp = 5;
	expect(() => kept.commit()).toThrow("kept.json can't be written");
	kept.save();
	vi.advanceTimersByTime(10_000);
	expect(complaints).toHaveBeenCalledOnce();
	unblock();
	vi.advanceTimersByTime(3000);
	expect(readKept(file)).toEqual({ exp: 5 });
	expect(statSync(file).mode & 0o77).toBe(0);

	vi.useRealTimers();
});

test("settings that found no room are written with the next ones", () => {
	vi.useFakeTimers();
	block();
	const settings = preferences(file);
	expect(() => settings.take("SET:a:1")).toThrow();
	settings.take("SET:b:2");
	unblock();
	vi.advanceTimersByTime(3000);
	expect(storedPreferences(file)).toEqual({ a: "1", b: "2" });
	vi.useRealTimers();
});
