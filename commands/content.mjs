// npm run content [-- NAME…]: writes the assets that are missing or out of date.

import { readyPackages, runProgram } from "./ready.mjs";

readyPackages();
process.exit(await runProgram("content/make.ts", process.argv.slice(2)));
