// npm start: plays the game on this machine. The first time it can be played while the last of it is still being drawn.

import { readyPackages, runProgram } from "./ready.mjs";
import { readSettings } from "./settings.mjs";

const { packs: needsAll } = readSettings();
await readyPackages(true);
const failed = await new Promise((goOn) => {
	void runProgram("content/make.ts", [], {}, () => !needsAll && goOn(0)).then(goOn);
});
const unpacked = failed || (needsAll && (await runProgram("content/make.ts", ["packs"])));
process.exit(unpacked || (await runProgram("host/start.ts", process.argv.slice(2))));
