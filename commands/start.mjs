// npm start: plays the game on this machine.

import { readyPackages, runProgram } from "./ready.mjs";

await readyPackages();
const settings = process.argv.slice(2);
const made =
	(await runProgram("content/make.ts")) ||
	(settings.includes("--packs") && (await runProgram("content/make.ts", ["packs"])));
process.exit(made || (await runProgram("host/start.ts", settings)));
