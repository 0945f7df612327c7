// npm run build [-- --packs]: writes the client for the phone app.

import { parseArgs } from "node:util";
import { readyPackages, runProgram } from "./ready.mjs";

let packs;
try {
	({ packs } = parseArgs({ options: { packs: { type: "boolean" } } }).values);
} catch (error) {
	console.error(`${error.message.split(/\.\s/)[0]}.\n\nnpm run build [-- --packs]`);
	process.exit(1);
}
await readyPackages(true);
/**
 * The packs are drawn in a second run, begun only after the first ended with 0. A code such as 1
 * from either skips the bundling below and becomes the exit code.
 */
const failed = (await runProgram("content/make.ts")) || (packs && (await runProgram("content/make.ts", ["packs"])));
process.exit(failed || (await runProgram("host/bundle.ts", packs ? ["packs"] : [])));
