// Writes the client for the phone app, and says where it lies: npm run build.

import { relative } from "node:path";
import { buildClient, GATEWAY, packedContent, ROOT } from "./build";

const folder = await buildClient(process.argv.includes("packs") ? packedContent() : undefined, true);
console.log(`The client for ${GATEWAY} is ready: ${relative(ROOT, folder)}/duskmere.js`);
