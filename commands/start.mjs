// npm start: plays the game on this machine. The first time it can be played while the last of it is still being drawn.

import { readyPackages, runProgram } from "./ready.mjs";

await readyPackages(true);
const settings = process.argv.slice(2);
const needsAll = settings.includes("--packs");
const failed = await new Promise((goOn) => {
	void runProgram("content/make.ts", [], {}, () => !needsAll && goOn(0)).then(goOn);
});
const unpacked = failed || (needsAll && (await runProgram("content/make.ts", ["packs"])));
process.exit(unpacked || (await runProgram("host/start.ts", settings)));
