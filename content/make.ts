// Writes everything under assets/, and the data tables that name it. A part runs only when something it reads has
// changed since it last finished.

import { spawn } from "node:child_process";
import { createHash } from "node:crypto";
import { existsSync, mkdirSync, readdirSync, readFileSync, rmSync, statSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { ASSETS, ROOT, TABLES } from "./output";

interface Part {
	/** The folder in content/ whose make.ts writes this part. */
	name: string;
	/** Files and folders besides its own whose change makes it run again. */
	reads: string[];
	/** Parts whose output it reads. */
	after: string[];
}

const PARTS: Part[] = [
	{ name: "world", reads: [], after: [] },
	{
		name: "figures",
		reads: ["content/drawing", "content/sound/effects", "content/sound/mix", "content/sound/files"],
		after: [],
	},
	{ name: "font", reads: ["package-lock.json"], after: [] },
	{ name: "sound", reads: [], after: [] },
	{ name: "map-music", reads: ["content/sound/shipped.ts", "content/world/world.ts"], after: [] },
	{ name: "packets", reads: [], after: [] },
	{
		name: "pictures",
		reads: [
			"content/items",
			"content/drawing",
			"content/figures/drawing",
			"content/figures/people",
			"content/figures/tables/weapon-types.ts",
			...["files", "kit", "paint", "plan", "random.ts", "show"].map((name) => `content/world/${name}`),
		],
		after: [],
	},
];

const STAMPS = join(ASSETS, ".made");
const quiet = Boolean(process.env.QUIET);

function addToHash(hash: ReturnType<typeof createHash>, path: string): void {
	if (!existsSync(path)) return;
	if (statSync(path).isDirectory()) {
		for (const name of readdirSync(path).sort()) addToHash(hash, join(path, name));
	} else if (!path.endsWith(".test.ts")) hash.update(path.slice(ROOT.length)).update("\0").update(readFileSync(path));
}

function inputHash(part: Part, ofOthers: (name: string) => string): string {
	const hash = createHash("sha256");
	for (const path of [join("content", part.name), "content/output.ts", ...part.reads])
		addToHash(hash, join(ROOT, path));
	for (const name of part.after) hash.update(ofOthers(name));
	return hash.digest("hex");
}

function run(part: Part): Promise<void> {
	return new Promise((done, failed) => {
		const program = join(ROOT, "content", part.name, "make.ts");
		const child = spawn(process.execPath, ["--import", "tsx", program], {
			cwd: ROOT,
			stdio: ["ignore", "pipe", "pipe"],
		});
		let said = "";
		child.stdout.on("data", (text) => (said += text));
		child.stderr.on("data", (text) => (said += text));
		child.on("exit", (code) => (code ? failed(new Error(`content/${part.name} failed:\n${said}`)) : done()));
	});
}

async function make(only: string[]): Promise<void> {
	mkdirSync(STAMPS, { recursive: true });
	mkdirSync(TABLES, { recursive: true });
	const hashes = new Map<string, string>();
	const hashOf = (name: string): string => {
		const part = PARTS.find((one) => one.name === name);
		if (!part) throw new Error(`No part of the content is called ${name}.`);
		const known = hashes.get(name) ?? inputHash(part, hashOf);
		hashes.set(name, known);
		return known;
	};
	const running = new Map<string, Promise<void>>();
	const start = (part: Part): Promise<void> => {
		const known = running.get(part.name);
		if (known) return known;
		const work = (async () => {
			await Promise.all(part.after.map((name) => start(PARTS.find((one) => one.name === name)!)));
			const stamp = join(STAMPS, part.name);
			const hash = hashOf(part.name);
			if (existsSync(stamp) && readFileSync(stamp, "utf8") === hash) return;
			rmSync(stamp, { force: true });
			const started = performance.now();
			if (!quiet) console.log(`Making ${part.name} …`);
			await run(part);
			writeFileSync(stamp, hash);
			if (!quiet) console.log(`${part.name} made in ${((performance.now() - started) / 1000).toFixed(1)} s.`);
		})();
		running.set(part.name, work);
		return work;
	};
	await Promise.all(PARTS.filter((part) => !only.length || only.includes(part.name)).map(start));
}

try {
	await make(process.argv.slice(2));
} catch (error) {
	console.error(error instanceof Error ? error.message : error);
	process.exit(1);
}
