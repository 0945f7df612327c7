// Builds the client's bundle and the page that carries it. Both go to dist/.

import { readFile } from "node:fs/promises";
import { join } from "node:path";
import { fileURLToPath } from "node:url";
import { build, type Plugin } from "esbuild";
import type { PackedContent } from "../src/shell/content-pack";

export const ROOT = fileURLToPath(new URL("..", import.meta.url));
export const DIST = join(ROOT, "dist");

/** The gateway that the bundle speaks to where its host names no other. */
const GATEWAY = process.env.GATEWAY_HOST ?? "localhost";
/** The phone app's two package names, with a comma between them, where it was published under others than ours. */
const PACKAGES = process.env.HOST_PACKAGES?.split(",");

/**
 * The engine brings every shader in two languages, and nothing that we draw with speaks the second. Of the first, these
 * are functions for cast shadows, glowing surfaces and mirrors, a fifth of its text. This world has none of them; a
 * material that wanted one wouldn't compile, which players' tests report.
 */
const UNUSED_FUNCTIONS = /[\\/]ShadersInclude[\\/](shadowsFragment|ltcHelper|reflection)Functions?\.js$/;

const fewerShaders: Plugin = {
	name: "fewer-shaders",
	setup(bundle) {
		bundle.onLoad({ filter: /[\\/]ShadersWGSL[\\/]/ }, () => ({ contents: "export {};" }));
		bundle.onLoad({ filter: UNUSED_FUNCTIONS }, async ({ path }) => ({
			// The engine would look for an empty text on the network.
			contents: (await readFile(path, "utf8")).replace(/`[^`]*`/, '" "'),
		}));
	},
};

/** `packed` tells what the app brings, where that isn't everything. */
export async function buildClient(packed?: PackedContent): Promise<void> {
	await build({
		absWorkingDir: ROOT,
		entryPoints: { duskmere: "src/shell/index.ts", page: "host/page/page.ts" },
		outdir: DIST,
		bundle: true,
		minify: true,
		format: "iife",
		target: "es2022",
		define: {
			GATEWAY_HOST: JSON.stringify(GATEWAY),
			...(packed ? { PACKED_CONTENT: JSON.stringify(packed) } : {}),
			...(PACKAGES ? { HOST_PACKAGES: JSON.stringify(PACKAGES) } : {}),
		},
		plugins: [fewerShaders],
		logLevel: "error",
	});
}
