// npm start: plays the game on this machine.

import { readyPackages, runProgram } from "./ready.mjs";

await readyPackages();
const made = await runProgram("content/make.ts");
process.exit(made || (await runProgram("host/start.ts", process.argv.slice(2))));
