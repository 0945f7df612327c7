// Runs the measurements that stand beside the code as *.bench.ts, those of *.page.bench.ts in Chromium, and prints each
// result with its reference: `npm run bench [-- --json] [PART OF A FILE NAME…]`. The last column tells what a time would be
// on a machine as fast as usual. It is the one to compare with that of another run.

import { readdirSync } from "node:fs";
import { join } from "node:path";
import { fileURLToPath, pathToFileURL } from "node:url";
import { parseArgs } from "node:util";
import { measureInPage } from "./measure-page";
import type { Measured } from "./measured";
import { pace } from "./pace";

const ROOT = fileURLToPath(new URL("..", import.meta.url));
const PAGE = ".page.bench.ts";
const TIMES = new Set(["ms", "ns"]);

type Measure = () => Promise<Measured[]>;

function benches(wanted: string[]): string[] {
	return ["src", "host", "practice"]
		.flatMap((room) =>
			readdirSync(join(ROOT, room), { recursive: true, encoding: "utf8" }).map((file) => join(room, file)),
		)
		.filter((file) => file.endsWith(".bench.ts") && (!wanted.length || wanted.some((part) => file.includes(part))))
		.sort();
}

async function measureHere(file: string): Promise<Measured[]> {
	const measure: { default: Measure } = await import(pathToFileURL(join(ROOT, file)).href);
	const before = pace();
	const results = await measure.default();
	const beside = (before + pace()) / 2;
	return results.map((result) => ({ pace: beside, ...result }));
}

const rounded = (value: number): number => Number(value.toPrecision(4));

const row = (name: string, cells: unknown[], unit = ""): string =>
	`${name.padEnd(64)}${cells.map((cell) => String(cell).padStart(10)).join("")}  ${unit}`;

function print({ name, value, unit, reference, pace: beside = 1 }: Measured, json: boolean): void {
	const [ours, theirs, ratio] = [value, reference, value / reference].map(rounded);
	const steady = TIMES.has(unit) ? rounded(value / beside) : undefined;
	if (json) console.log(JSON.stringify({ name, value: ours, unit, reference: theirs, ratio, steady }));
	else console.log(row(name, [ours, theirs, ratio, steady ?? ""], unit));
}

const { values, positionals } = parseArgs({ options: { json: { type: "boolean" } }, allowPositionals: true });
const json = values.json ?? false;
if (!json) console.log(row("", ["ours", "reference", "ratio", "steady"]));
let failed = false;
// One after the other: a measurement wants the machine for itself.
for (const file of benches(positionals)) {
	try {
		for (const result of await (file.endsWith(PAGE) ? measureInPage(file) : measureHere(file))) print(result, json);
	} catch (error) {
		failed = true;
		console.error(`${file} could not be measured: ${error instanceof Error ? error.message : error}`);
	}
}
process.exit(failed ? 1 : 0);
