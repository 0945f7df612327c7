// Writes everything under assets/, and the data tables that name it. A part runs only when something it reads has
// changed since it last finished, or something that it wrote is damaged.

import { spawn } from "node:child_process";
import { createHash } from "node:crypto";
import { existsSync, readdirSync, readFileSync, statSync } from "node:fs";
import { join } from "node:path";
import { readyProgram, readyPrograms } from "../commands/programs.mjs";
import { isLocked, lockedAsync } from "../host/lock.mjs";
import { Notes } from "./notes";
import { BEING_MADE, NOTES, ROOT } from "./output";
import { tied } from "./workers";

interface Part {
	/** The folder in content/ whose make.ts writes this part. */
	name: string;
	/** Files and folders besides its own whose change makes it run again. */
	reads: string[];
	/** Parts whose output it reads. */
	after: string[];
	/** Made only when somebody asks for it. */
	onRequest?: true;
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
	{ name: "map-music", reads: ["content/sound/shipped.ts", "content/world/places.ts"], after: [] },
	{ name: "packets", reads: [], after: [] },
	{ name: "words", reads: ["content/items", "content/world/places.ts"], after: [] },
	{
		name: "items",
		reads: ["content/words/things.ts", "content/figures/people/headgear", "content/figures/tables/weapon-types.ts"],
		after: [],
	},
	{
		name: "pictures",
		reads: [
			"src/data/status-effects.ts",
			"content/items",
			"content/drawing",
			"content/figures/drawing",
			"content/figures/people",
			"content/figures/tables/weapon-types.ts",
			...["binary-reader", "ground-file", "ground-shape"].map((name) => `src/maps/${name}.ts`),
			...["arenas.ts", "files", "kit", "paint", "places.ts", "plan", "random.ts", "spawn-points.ts"].map(
				(name) => `content/world/${name}`,
			),
		],
		after: [],
	},
	{
		name: "effects",
		reads: [
			"src/data/skill-timing.ts",
			"content/drawing",
			"content/packets",
			"content/world/random.ts",
			...["drawing", "files.ts", "items", "signs"].map((name) => `content/pictures/${name}`),
			...["effects", "files", "mix", "score"].map((name) => `content/sound/${name}`),
		],
		after: [],
	},
	{
		name: "packs",
		reads: ["package-lock.json", "content/sound/shipped.ts"],
		after: ["world", "figures", "sound", "effects"],
		onRequest: true,
	},
];

/** Programs that parts start besides their own. */
const WORKERS = ["sound/record.ts", "effects/make-sounds.ts", "effects/drawing/draw-share.ts"].map(
	(name) => `content/${name}`,
);
const programOf = ({ name }: Part): string => `content/${name}/make.ts`;

const say = (line: string): void => {
	if (!process.env.QUIET) console.log(line);
};

function addToHash(hash: ReturnType<typeof createHash>, path: string): void {
	if (!existsSync(path)) return;
	if (statSync(path).isDirectory()) {
		for (const name of readdirSync(path).sort()) addToHash(hash, join(path, name));
	} else if (!/\.(test\.ts|md)$/.test(path))
		hash.update(path.slice(ROOT.length)).update("\0").update(readFileSync(path));
}

function inputHash(part: Part, ofOthers: (name: string) => string): string {
	const hash = createHash("sha256");
	for (const path of [join("content", part.name), "content/output.ts", ...part.reads])
		addToHash(hash, join(ROOT, path));
	for (const name of part.after) hash.update(ofOthers(name));
	return hash.digest("hex");
}

/** Solids are built from millions of short-lived points. With room for more of them (in MB) a sixth of the time is saved. */
const ROOM_FOR_POINTS = "--max-semi-space-size=32";

/**
 * Drawing and recording take and leave much memory. Where Linux hands it out in large pages, and programs keep what they
 * have had, a tenth of the time is saved.
 */
const ROOM_FOR_PICTURES = {
	GLIBC_TUNABLES: ["hugetlb=1", "mmap_threshold=33554432", "trim_threshold=2000000000"]
		.map((tunable) => `glibc.malloc.${tunable}`)
		.join(":"),
};

/** `playable` is called when the rest of the part's work can go on beside the game; it does so when that is kept. */
function run(part: Part, list: string, playable: () => Promise<void>): Promise<void> {
	return new Promise((done, failed) => {
		const program = readyProgram(programOf(part));
		const child = tied(
			spawn(process.execPath, [ROOM_FOR_POINTS, "--enable-source-maps", program], {
				cwd: ROOT,
				stdio: ["ignore", "pipe", "pipe", "ipc"],
				env: {
					...process.env,
					...ROOM_FOR_PICTURES,
					LIST_OF_FILES: list,
					...(process.connected ? { SOMEBODY_WAITS: "yes" } : {}),
				},
			}),
		);
		let said = "";
		child.stdout!.on("data", (text) => (said += text));
		child.stderr!.on("data", (text) => (said += text));
		child.on("message", async () => {
			await playable();
			if (child.connected) child.send("go on");
		});
		child.on("close", (code) => (code !== 0 ? failed(new Error(`content/${part.name} failed:\n${said}`)) : done()));
	});
}

async function make(only: string[]): Promise<void> {
	const known = new Map(PARTS.map((part) => [part.name, part]));
	for (const name of only)
		if (!known.has(name)) throw new Error(`No part is called ${name}. There are ${[...known.keys()].join(", ")}.`);
	const notes = new Notes(NOTES, ROOT);

	const hashes = new Map<string, string>();
	const hashOf = (name: string): string => {
		const hash = hashes.get(name) ?? inputHash(known.get(name)!, hashOf);
		hashes.set(name, hash);
		return hash;
	};
	const isWanted = ({ name, onRequest }: Part): boolean =>
		(!only.length && !onRequest) ||
		only.includes(name) ||
		PARTS.some((other) => other.after.includes(name) && isWanted(other));
	const stale = PARTS.filter(isWanted).filter(({ name }) => !notes.isDone(name, hashOf(name)));
	if (!stale.length) return;
	const patience = stale.length > 3 ? " (this takes a minute or two)" : "";
	await readyPrograms(...stale.map(programOf), ...WORKERS);
	say(`Making ${stale.map(({ name }) => name).join(", ")} …${patience}`);

	// Where nothing old is in the way of what is still to come, one can play meanwhile: the host waits for files on their way.
	const isAllFresh = stale.every(({ name }) => notes.isFresh(name, hashOf(name)));
	const notPlayable = new Set(stale);
	let open = (): void => {};
	const opened = new Promise<void>((done) => (open = done));
	if (!process.connected || !isAllFresh) open();
	const playable = (part: Part): Promise<void> => {
		if (notPlayable.delete(part) && !notPlayable.size && isAllFresh) {
			process.send?.("playable");
			open();
		}
		return opened;
	};
	notes.rememberFiles();
	const running = new Map<Part, Promise<void>>();
	const start = (part: Part): Promise<void> => {
		const work =
			running.get(part) ??
			(async () => {
				await Promise.all(stale.filter(({ name }) => part.after.includes(name)).map(start));
				const { name } = part;
				notes.begin(name, hashOf(name));
				const started = performance.now();
				await run(part, notes.listOf(name), () => playable(part));
				void playable(part);
				notes.finish(name, hashOf(name));
				const seconds = ((performance.now() - started) / 1000).toFixed(0);
				say(`  ${name.padEnd(10)}${seconds.padStart(4)} s`);
			})();
		running.set(part, work);
		return work;
	};
	await Promise.all(stale.map(start));
	notes.clearAway([...known.keys()]);
}

try {
	if (isLocked(BEING_MADE)) say("Waiting for another program that is making pictures and sounds …");
	await lockedAsync(BEING_MADE, () => make(process.argv.slice(2)));
} catch (error) {
	const reason = error instanceof Error ? error.message : String(error);
	const isFull = /ENOSPC|EDQUOT/.test(reason);
	console.error(isFull ? "The disk is full. Make room, and start again." : reason);
	process.exit(1);
}
