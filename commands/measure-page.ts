// Measures in a browser that nobody watches: the page is served from here, runs its measurement and posts the results
// back. A driver's debugging line would copy every file that the page reads, and be measured with it.

import { spawn } from "node:child_process";
import { createReadStream, mkdtempSync, statSync } from "node:fs";
import { rm } from "node:fs/promises";
import { createServer, type IncomingMessage, type ServerResponse } from "node:http";
import type { AddressInfo } from "node:net";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { fileURLToPath } from "node:url";
import { build } from "esbuild";
import { buildClient } from "../host/build";
import { BROWSER } from "./browser";
import type { Measured } from "./measured";

const ROOT = fileURLToPath(new URL("..", import.meta.url));
const SCRIPT = "/measured.js";
const POST = "/results";
const PAGE = `<!doctype html><meta charset="utf-8"><body style="margin:0">
<canvas style="width:1280px;height:720px"></canvas><script src="${SCRIPT}"></script>`;
const LONGEST = 15 * 60_000;
/** As shells count a program that was stopped from the keyboard. */
const STOPPED = 130;
const FLAGS = [
	...BROWSER,
	"--headless=new",
	"--no-sandbox",
	"--no-first-run",
	"--mute-audio",
	"--window-size=1280,720",
	// Nobody looks at the window; it must run on all the same.
	"--disable-background-timer-throttling",
	"--disable-backgrounding-occluded-windows",
	"--disable-renderer-backgrounding",
];

interface Told {
	results?: Measured[];
	failed?: string;
}

const bundle = async (file: string): Promise<Uint8Array> => {
	const contents = `
		import "./host/page/app-files";
		import measure from "./${file}";
		import { pace } from "./commands/pace";
		const tell = (told) => fetch("${POST}", { method: "POST", body: JSON.stringify(told) });
		const fail = (error) => tell({ failed: String(error?.stack ?? error) });
		addEventListener("error", ({ error, message }) => fail(error ?? message));
		addEventListener("unhandledrejection", ({ reason }) => fail(reason));
		const before = pace();
		const withPace = (result) => ({ pace: (before + pace()) / 2, ...result });
		measure().then((results) => tell({ results: results.map(withPace) }), fail);`;
	const { outputFiles } = await build({
		stdin: { contents, resolveDir: ROOT },
		bundle: true,
		minify: true,
		format: "iife",
		target: "es2022",
		write: false,
		logLevel: "error",
	});
	return outputFiles[0]!.contents;
};

/** What the game's own page asks for by names of its host. */
const OF_THE_GAME: Record<string, string> = {
	"/page.css": "host/page/page.css",
	"/page.js": "dist/page.js",
	"/duskmere.js": "dist/duskmere.js",
};
let built: Promise<unknown> | undefined;

/** Only this machine's own browser asks, and only for files of this folder: an address can't name one outside it. */
async function sendFile(address: string, response: ServerResponse): Promise<void> {
	const name = decodeURIComponent(new URL(address, "http://localhost").pathname);
	const path = join(ROOT, OF_THE_GAME[name] ?? name);
	if (name in OF_THE_GAME) await (built ??= buildClient());
	const size = path.startsWith(ROOT) ? statSync(path, { throwIfNoEntry: false }) : undefined;
	if (!size?.isFile()) response.writeHead(404).end();
	else {
		response.writeHead(200, { "content-length": size.size });
		createReadStream(path).pipe(response);
	}
}

async function read(request: IncomingMessage): Promise<string> {
	let text = "";
	for await (const part of request) text += part;
	return text;
}

export async function measureInPage(file: string): Promise<Measured[]> {
	const script = await bundle(file);
	const kept = mkdtempSync(join(tmpdir(), "duskmere-bench-"));
	let told: (what: Told) => void = () => {};
	const answer = new Promise<Told>((done) => {
		told = done;
	});
	const server = createServer((request, response) => {
		if (request.method === "POST") {
			response.end();
			void read(request).then((text) => told(JSON.parse(text)));
		} else if (request.url === "/") response.setHeader("content-type", "text/html").end(PAGE);
		else if (request.url === SCRIPT) response.setHeader("content-type", "text/javascript").end(script);
		else void sendFile(request.url!, response);
	});
	await new Promise<void>((done) => server.listen(0, "127.0.0.1", done));
	const address = `http://localhost:${(server.address() as AddressInfo).port}/`;
	const browser = spawn(process.env.CHROMIUM ?? "chromium", [...FLAGS, `--user-data-dir=${kept}`, address], {
		stdio: "ignore",
	});
	const closed = new Promise<void>((done) => {
		browser
			.once("close", () => done())
			.once("error", ({ message }) => {
				told({ failed: message });
				done();
			});
	});
	void closed.then(() => told({ failed: "the browser closed" }));
	// Whoever stops the measurement stops the browser too.
	const stop = (): never => {
		browser.kill();
		process.exit(STOPPED);
	};
	process.on("SIGINT", stop).on("SIGTERM", stop);
	const timer = setTimeout(() => told({ failed: "it took too long" }), LONGEST);
	try {
		const { results, failed } = await answer;
		if (!results) throw new Error(failed);
		return results;
	} finally {
		clearTimeout(timer);
		process.off("SIGINT", stop).off("SIGTERM", stop);
		browser.kill();
		await closed;
		server.closeAllConnections();
		server.close();
		// Its helpers write for a moment after the browser has closed.
		await rm(kept, { recursive: true, force: true, maxRetries: 20, retryDelay: 100 });
	}
}
