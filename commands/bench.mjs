// npm run bench [-- --json] [NAME…]: measures our figures beside their references.

import { readyBrowser, readyPackages, runProgram } from "./ready.mjs";

await readyPackages();
await readyBrowser();
const made = await runProgram("content/make.ts", [], { QUIET: "1" });
process.exit(made || (await runProgram("commands/bench.ts", process.argv.slice(2))));
