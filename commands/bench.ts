// Runs the measurements that stand beside the code as *.bench.ts, those of *.page.bench.ts in Chromium, and prints each
// result with its reference: `npm run bench [-- --json] [PART OF A FILE NAME…]`.

import { readdirSync } from "node:fs";
import { join } from "node:path";
import { fileURLToPath, pathToFileURL } from "node:url";
import { parseArgs } from "node:util";
import { measureInPage } from "./measure-page";
import type { Measured } from "./measured";

const ROOT = fileURLToPath(new URL("..", import.meta.url));
const PAGE = ".page.bench.ts";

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
	return measure.default();
}

const rounded = (value: number): number => Number(value.toPrecision(4));

function print({ name, value, unit, reference }: Measured, json: boolean): void {
	const ratio = rounded(value / reference);
	if (json) console.log(JSON.stringify({ name, value: rounded(value), unit, reference: rounded(reference), ratio }));
	else {
		const cells = [rounded(value), rounded(reference), ratio].map((cell) => String(cell).padStart(10));
		console.log(`${name.padEnd(64)}${cells.join("")}  ${unit}`);
	}
}

const { values, positionals } = parseArgs({ options: { json: { type: "boolean" } }, allowPositionals: true });
const json = values.json ?? false;
if (!json) console.log(`${"".padEnd(64)}${["ours", "reference", "ratio"].map((cell) => cell.padStart(10)).join("")}`);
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
