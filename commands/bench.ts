// Runs the measurements that stand beside the code as *.bench.ts, those of *.page.bench.ts in Chromium, and prints each
// figure with its reference: `npm run bench [-- --json] [PART OF A FILE NAME…]`.

import { readdirSync, readFileSync } from "node:fs";
import { join, normalize } from "node:path";
import { fileURLToPath, pathToFileURL } from "node:url";
import { parseArgs } from "node:util";
import { build } from "esbuild";
import { chromium } from "playwright";
import type { Figure } from "./figure";

const ROOT = fileURLToPath(new URL("..", import.meta.url));
/** Measured pages are answered from this folder by the browser's driver; nothing listens. */
const ORIGIN = "http://duskmere.test";
const PAGE = ".page.bench.ts";

type Measure = () => Promise<Figure[]>;

function benches(wanted: string[]): string[] {
	return ["src", "host", "practice"]
		.flatMap((room) =>
			readdirSync(join(ROOT, room), { recursive: true, encoding: "utf8" }).map((file) => join(room, file)),
		)
		.filter((file) => file.endsWith(".bench.ts") && (!wanted.length || wanted.some((part) => file.includes(part))))
		.sort();
}

async function measureHere(file: string): Promise<Figure[]> {
	const measure: { default: Measure } = await import(pathToFileURL(join(ROOT, file)).href);
	return measure.default();
}

async function measureInPage(file: string): Promise<Figure[]> {
	const bundle = await build({
		stdin: {
			contents: `import "./host/page/app-files"; import measure from "./${file}"; globalThis.measure = measure;`,
			resolveDir: ROOT,
		},
		bundle: true,
		minify: true,
		format: "iife",
		target: "es2022",
		write: false,
		logLevel: "error",
	});
	const browser = await chromium.launch({
		executablePath: process.env.CHROMIUM,
		args: ["--use-angle=swiftshader", "--enable-unsafe-swiftshader", "--ignore-gpu-blocklist"],
	});
	try {
		const page = await browser.newPage({ viewport: { width: 1280, height: 720 } });
		await page.route(`${ORIGIN}/**`, (route) => {
			const path = decodeURIComponent(new URL(route.request().url()).pathname);
			if (path === "/") {
				const canvas = '<canvas style="width:1280px;height:720px"></canvas>';
				return route.fulfill({ contentType: "text/html", body: `<!doctype html><body style="margin:0">${canvas}` });
			}
			try {
				return route.fulfill({ body: readFileSync(join(ROOT, normalize(path))) });
			} catch {
				return route.fulfill({ status: 404 });
			}
		});
		page.on("pageerror", (error) => console.error(`${file}: ${error.message}`));
		await page.goto(ORIGIN);
		await page.addScriptTag({ content: bundle.outputFiles[0]!.text });
		return await page.evaluate(() => (globalThis as unknown as { measure: Measure }).measure());
	} finally {
		await browser.close();
	}
}

const rounded = (value: number): number => Number(value.toPrecision(4));

function print({ name, value, unit, reference }: Figure, json: boolean): void {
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
		for (const figure of await (file.endsWith(PAGE) ? measureInPage(file) : measureHere(file))) print(figure, json);
	} catch (error) {
		failed = true;
		console.error(`${file} could not be measured: ${error instanceof Error ? error.message : error}`);
	}
}
process.exit(failed ? 1 : 0);
