// npm run content [-- NAME…]: writes the assets that are missing or out of date.

import { readyPackages, runProgram } from "./ready.mjs";

await readyPackages(true);
const failed = await runProgram("content/make.ts", process.argv.slice(2));
if (!failed) console.log("Everything is up to date.");
process.exit(failed);
