// npm run bench [-- --json] [NAME…]: measures the client, and prints each result beside its reference.

import { join } from "node:path";
import { ROOT } from "./programs.mjs";
import { readyBrowser, readyPackages, runNode, runProgram } from "./ready.mjs";

await readyPackages();
await readyBrowser();
const made = await runProgram("content/make.ts", [], { QUIET: "1" });
// It finds the measurements itself, as they are written.
const measure = ["--import", "tsx", join(ROOT, "commands/bench.ts"), ...process.argv.slice(2)];
process.exit(made || (await runNode(measure)));
