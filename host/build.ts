// Builds the client's bundle and the page that carries it.

import { readFileSync } from "node:fs";
import { mkdir, readFile, rename, writeFile } from "node:fs/promises";
import { join } from "node:path";
import { fileURLToPath } from "node:url";
import { deflateRawSync } from "node:zlib";
import { type BuildOptions, build, type OutputFile, type Plugin, transform } from "esbuild";
import { serverName } from "../commands/settings.mjs";
import type { PackedContent } from "../src/shell/content-pack";
import { undecorated, withoutUnused } from "./lean";
import { withoutEffects } from "./shaders";

export const ROOT = fileURLToPath(new URL("..", import.meta.url));
export const DIST = join(ROOT, "dist");

/** The gateway that the bundle speaks to where its host names no other. */
export const GATEWAY = serverName(process.env.GATEWAY_HOST || "localhost");
/** The phone app's two package names, with a comma between them, where it was published under others than ours. */
const PACKAGES = process.env.HOST_PACKAGES?.match(/[^\s,]+/g);

/**
 * The engine brings every shader in two languages, and nothing that we draw with speaks the second. Of the first, these
 * are functions for cast shadows, glowing surfaces and mirrors, a fifth of its text. This world has none of them; a
 * material that wanted one wouldn't compile, which players' tests report.
 */
const UNUSED_FUNCTIONS = /[\\/]ShadersInclude[\\/](shadowsFragment|ltcHelper|reflection)Functions?\.js$/;

const lessEngine: Plugin = {
	name: "less-engine",
	setup(bundle) {
		bundle.onLoad({ filter: /[\\/]ShadersWGSL[\\/]/ }, () => ({ contents: "export {};" }));
		bundle.onLoad({ filter: /[\\/]@babylonjs[\\/].*[\\/]Shaders[\\/].*\.js$/ }, async ({ path }) => ({
			contents: (await readFile(path, "utf8")).replace(/`([^`]+)`/, (_, shader: string) => {
				// The engine would look for an empty text on the network.
				const used = UNUSED_FUNCTIONS.test(path) ? " " : withoutEffects(shader) || " ";
				return JSON.stringify(used);
			}),
		}));
		bundle.onLoad({ filter: /[\\/]@babylonjs[\\/].*\.js$/ }, async ({ path }) => ({
			contents: undecorated(await readFile(path, "utf8")),
		}));
	},
};

/** Smaller tables would hardly shrink. */
const WORTH_PACKING = 2000;

const packedTables: Plugin = {
	name: "packed-tables",
	setup(bundle) {
		bundle.onLoad({ filter: /[\\/]src[\\/]data[\\/]made[\\/][^\\/]+\.ts$/ }, async ({ path }) => {
			const contents = await readFile(path, "utf8");
			const literal = /^export default JSON\.parse\((".*")\);\s*$/.exec(contents)?.[1];
			if (!literal || literal.length < WORTH_PACKING) return { contents, loader: "ts" };
			const json = (JSON.parse(literal) as string).replace(
				/[\u007f-\uffff]/g,
				(sign) => `\\u${sign.charCodeAt(0).toString(16).padStart(4, "0")}`,
			);
			const packed = deflateRawSync(json, { level: 9 }).toString("base64");
			const unpack = JSON.stringify(join(ROOT, "host/packed-table"));
			return { contents: `import { unpackTable } from ${unpack}; export default unpackTable("${packed}");` };
		});
	},
};

/** What there is to fetch, where the app doesn't bring everything. */
export const packedContent = (): PackedContent =>
	JSON.parse(readFileSync(join(ROOT, "assets/packs/packs.json"), "utf8"));

/**
 * Gives the folder in which they lie: dist/, or one in it where the app brings only what is `packed`. What is published
 * has a folder of its own, for each start and test builds the others anew for this machine.
 */
export async function buildClient(packed?: PackedContent, isPublished = false): Promise<string> {
	const folder = isPublished ? join(DIST, "app") : packed ? join(DIST, "packs") : DIST;
	const options = {
		absWorkingDir: ROOT,
		outdir: folder,
		bundle: true,
		format: "iife",
		target: "es2022",
		define: {
			GATEWAY_HOST: JSON.stringify(GATEWAY),
			...(packed ? { PACKED_CONTENT: JSON.stringify(packed) } : {}),
			...(PACKAGES ? { HOST_PACKAGES: JSON.stringify(PACKAGES) } : {}),
		},
		logLevel: "error",
		write: false,
	} as const satisfies BuildOptions;
	const [client, page] = await Promise.all([
		build({
			...options,
			entryPoints: { duskmere: "src/index.ts" },
			minifySyntax: true,
			plugins: [lessEngine, packedTables],
		}),
		isPublished ? undefined : build({ ...options, entryPoints: { page: "host/page/page.ts" }, minify: true }),
	]);
	const [{ path, text }] = client.outputFiles as [OutputFile];
	const { code } = await transform(withoutUnused(text), { minify: true, target: options.target });
	await mkdir(folder, { recursive: true });
	for (const file of [{ path, text: code }, ...(page?.outputFiles ?? [])]) {
		// Somebody may be loading it, or building it as well.
		const beside = `${file.path}.${process.pid}`;
		await writeFile(beside, file.text);
		await rename(beside, file.path);
	}
	return folder;
}
