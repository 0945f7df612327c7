// Programs of this repository are written in TypeScript. They run as plain JavaScript, each in one file: that starts in a
// third of the time, and the first start begins dozens of them. Plain JavaScript itself, for nothing else could run it.

import { existsSync, mkdirSync, readdirSync, readFileSync, renameSync, rmSync, writeFileSync } from "node:fs";
import { dirname, join } from "node:path";
import { fileURLToPath, pathToFileURL } from "node:url";

export const ROOT = fileURLToPath(new URL("..", import.meta.url));
const READY = join(ROOT, "dist/programs");
/** What several programs share. */
const SHARED = join(READY, "shared");

export const readyProgram = (source) => join(READY, source.replace(/\.ts$/, ".mjs"));

export const isReadyProgram = (file) => file.startsWith(READY);

/** Of an older version, whose sources are gone. */
function clearAway() {
	for (const file of existsSync(READY) ? readdirSync(READY, { recursive: true }) : []) {
		const source = /^(.+)\.mjs(\.map)?$/.exec(file)?.[1];
		if (source && !existsSync(join(ROOT, `${source}.ts`))) rmSync(join(READY, file));
	}
}

/** Files that a program reads beside its source are found from there. */
const ownPlaces = {
	name: "own-places",
	setup(bundle) {
		bundle.onLoad({ filter: /\.m?ts$|\.mjs$/ }, ({ path }) => {
			const source = readFileSync(path, "utf8");
			if (!/import\.meta/.test(source)) return undefined;
			const contents = source
				.replace(/import\.meta\.url/g, JSON.stringify(pathToFileURL(path).href))
				.replace(/import\.meta\.dirname/g, JSON.stringify(dirname(path)));
			return { contents, loader: path.endsWith("ts") ? "ts" : "js" };
		});
	},
};

/**
 * Makes programs ready; they are named by their sources, from the root on. Of those that share code, only one set can be
 * ready at a time.
 */
export async function readyPrograms(...sources) {
	const areMany = sources.length > 1;
	if (areMany) {
		rmSync(SHARED, { recursive: true, force: true });
		clearAway();
	}
	// The packages may have come a moment ago.
	const { build } = await import("esbuild");
	const { outputFiles } = await build({
		absWorkingDir: ROOT,
		entryPoints: sources,
		outbase: ROOT,
		outdir: READY,
		outExtension: { ".js": ".mjs" },
		chunkNames: "shared/[name]-[hash]",
		bundle: true,
		splitting: areMany,
		packages: "external",
		platform: "node",
		format: "esm",
		sourcemap: true,
		plugins: [ownPlaces],
		logLevel: "error",
		write: false,
	});
	for (const { path, contents } of outputFiles) {
		mkdirSync(dirname(path), { recursive: true });
		// Somebody else may be starting the same program.
		writeFileSync(`${path}.${process.pid}`, contents);
		renameSync(`${path}.${process.pid}`, path);
	}
}
