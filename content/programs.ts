// Turns the workshop's programs into plain JavaScript before they run. Dozens of them start, and each would otherwise
// spend half a second on translating itself.

import { readFileSync, rmSync } from "node:fs";
import { dirname, join } from "node:path";
import { pathToFileURL } from "node:url";
import { build, type Plugin } from "esbuild";
import { READY, SOURCES } from "./workers";

/** Files that a program reads beside its source are found from there. */
const ownPlaces: Plugin = {
	name: "own-places",
	setup(bundle) {
		bundle.onLoad({ filter: /[\\/]content[\\/].*\.ts$/ }, ({ path }) => {
			const source = readFileSync(path, "utf8");
			if (!source.includes("import.meta")) return undefined;
			const contents = source
				.replaceAll("import.meta.url", JSON.stringify(pathToFileURL(path).href))
				.replaceAll("import.meta.dirname", JSON.stringify(dirname(path)));
			return { contents, loader: "ts" };
		});
	},
};

/** Each is named as its source is in content/, without the ending. */
export async function readyPrograms(programs: readonly string[]): Promise<void> {
	rmSync(READY, { recursive: true, force: true });
	await build({
		entryPoints: programs.map((program) => join(SOURCES, `${program}.ts`)),
		outbase: SOURCES,
		outdir: READY,
		outExtension: { ".js": ".mjs" },
		bundle: true,
		splitting: true,
		packages: "external",
		platform: "node",
		format: "esm",
		sourcemap: true,
		plugins: [ownPlaces],
		logLevel: "error",
	});
}
