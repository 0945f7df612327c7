// npm test: checks formatting, types and behaviour. Arguments go to the test runner, so a file name runs only that one.

import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { ROOT } from "./programs.mjs";
import { readyBrowser, readyPackages, runNode, runProgram } from "./ready.mjs";

await readyPackages();
await readyBrowser();
const bin = (path) => join(ROOT, "node_modules", path);
const only = process.argv.slice(2);
const made = await runProgram("content/make.ts");
if (made) process.exit(made);
if (!only.length) {
	const checks = await Promise.all([
		runNode([bin("@biomejs/biome/bin/biome"), "check", "."]),
		...["tsconfig.json", "src", "content"].map((project) => runNode([bin("typescript/bin/tsc"), "-p", project])),
	]);
	if (checks.some((code) => code)) process.exit(1);
}
// Browsers and players that are stopped in the middle leave their folders behind.
const scratch = mkdtempSync(join(tmpdir(), "duskmere-tests-"));
process.on("exit", () => rmSync(scratch, { recursive: true, force: true, maxRetries: 9 }));
// Painting whole pictures takes players two fifths of their time. Who asks for their tests gets them.
const pictures = only.length ? {} : { NO_PICTURES: "yes" };
process.exit(await runNode([bin("vitest/vitest.mjs"), "run", ...only], { TMPDIR: scratch, ...pictures }));
