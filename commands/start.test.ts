/*
 * Runs the start command in a temporary copy that has no packages installed, so its answers to
 * wrong settings must come from Node's own library alone. The cleaning of server addresses is
 * tested by direct calls.
 */
import { spawnSync } from "node:child_process";
import { cpSync, mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterAll, beforeAll, expect, test } from "vitest";
import { serverName } from "./settings.mjs";

let folder: string;
beforeAll(() => {
	folder = mkdtempSync(join(tmpdir(), "start-"));
	// The lock comes along because ready.mjs imports it, and start.mjs loads that before it reads
	// any setting.
	for (const part of ["commands", "host/lock.mjs"]) cpSync(part, join(folder, part), { recursive: true });
});
afterAll(() => rmSync(folder, { recursive: true }));

test.each([
	["--help", 0, "npm start -- [SETTINGS]\n"],
	["--prot", 1, "Unknown option '--prot'.\n"],
	["play.example.org", 1, "Unexpected argument 'play.example.org'.\n"],
	["--port=home", 1, '"home" is not a port.\n'],
])("%s is answered before anything is installed", (setting, code, words) => {
	const { status, stdout, stderr } = spawnSync(process.execPath, [join(folder, "commands/run.cjs"), "start", setting], {
		encoding: "utf8",
	});
	// Help goes to stdout with code 0, complaints to stderr with code 1.
	expect(stdout + stderr).toContain(words);
	expect(status).toBe(code);
});

test.each(["play.example.org", "http://play.example.org", "https://play.example.org/login?from=home"])(
	"a server is found by %s",
	(address) => expect(serverName(address)).toBe("play.example.org"),
);
