// Writes the client for the phone app, and says where it lies: npm run build.

import { relative } from "node:path";
import { buildClient, GATEWAY, packedContent, ROOT } from "./build";

const packed = process.argv.includes("packs") ? packedContent() : undefined;
const folder = await buildClient(packed, true);
const kind = packed ? "client with packs" : "client";
console.log(`The ${kind} for ${GATEWAY} is ready: ${relative(ROOT, folder)}/duskmere.js`);
