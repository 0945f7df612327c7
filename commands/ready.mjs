// Makes a machine ready before anything else runs, so it is plain JavaScript on Node's own library.

import { spawn, spawnSync } from "node:child_process";
import { createHash } from "node:crypto";
import { accessSync, constants, existsSync, readFileSync, writeFileSync } from "node:fs";
import { delimiter, join } from "node:path";
import { fileURLToPath } from "node:url";

export const ROOT = fileURLToPath(new URL("..", import.meta.url));
const UNREACHABLE = [
	"ECONNREFUSED",
	"ECONNRESET",
	"ENETUNREACH",
	"ENOTFOUND",
	"EAI_AGAIN",
	"ETIMEDOUT",
	"EIDLETIMEOUT",
];
const BROWSERS = ["chromium", "chromium-browser", "google-chrome", "google-chrome-stable"];

/** Ends the program with one clear sentence for the person at the keyboard. */
export function giveUp(sentence) {
	console.error(sentence);
	process.exit(1);
}

/** Installs the packages of the lock file, unless exactly these are installed already. */
export function readyPackages() {
	const [major] = process.versions.node.split(".").map(Number);
	if (major < 20) giveUp(`Duskmere needs Node 20 or newer; this is ${process.versions.node}.`);
	const stamp = join(ROOT, "node_modules", ".duskmere-lock");
	const wanted = createHash("sha256")
		.update(readFileSync(join(ROOT, "package-lock.json")))
		.digest("hex");
	if (existsSync(stamp) && readFileSync(stamp, "utf8") === wanted) return;
	console.error("Installing packages …");
	// A missing network is known after seconds, not after npm's usual minute.
	const patience = ["--fetch-retries=2", "--fetch-retry-mintimeout=1000", "--fetch-retry-maxtimeout=5000"];
	const done = spawnSync("npm", ["ci", "--no-audit", "--no-fund", "--loglevel=error", ...patience], {
		cwd: ROOT,
		encoding: "utf8",
		shell: process.platform === "win32",
	});
	if (done.error) giveUp("The packages could not be installed: there is no npm here. It comes with Node.");
	if (done.status !== 0) giveUp(`The packages could not be installed: ${complaint(done.stderr)}`);
	writeFileSync(stamp, wanted);
}

/** What npm's report comes down to. */
function complaint(report) {
	const [, code] = /^npm \S+ code (\S+)/m.exec(report) ?? [];
	if (UNREACHABLE.includes(code)) return "the package registry can't be reached. Is there a network?";
	const lines = report.split("\n").map((line) => line.replace(/^npm \S+ ?/, "").trim());
	return lines.find((line) => line && !line.startsWith("code ")) ?? "npm gives no reason.";
}

/** The browser for tests and measurements: a setting, or the first on PATH. */
export function findBrowser() {
	const named = process.env.CHROMIUM;
	if (named && !existsSync(named)) giveUp(`The setting CHROMIUM names no program: ${named}`);
	if (named) return named;
	for (const name of BROWSERS) {
		for (const folder of (process.env.PATH ?? "").split(delimiter)) {
			const path = join(folder, name);
			try {
				accessSync(path, constants.X_OK);
				return path;
			} catch {}
		}
	}
	return undefined;
}

/** Finds Chromium, or installs it where Debian's package manager may be used. */
export function readyBrowser() {
	let path = findBrowser();
	if (!path && process.getuid?.() === 0 && existsSync("/usr/bin/apt-get")) {
		console.error("Installing Chromium …");
		const env = { ...process.env, DEBIAN_FRONTEND: "noninteractive" };
		spawnSync("apt-get", ["update"], { env });
		spawnSync("apt-get", ["install", "-y", "chromium"], { env });
		path = findBrowser();
		if (!path) giveUp("Chromium could not be installed. Is there a network?");
	}
	if (!path) giveUp("No Chromium found. Install it, or name it in the setting CHROMIUM.");
	process.env.CHROMIUM = path;
	return path;
}

/** Runs a TypeScript program of this repository and gives its exit code. */
export function runProgram(file, args = [], environment = {}) {
	return runNode(["--import", "tsx", join(ROOT, file), ...args], environment);
}

export function runNode(args, environment = {}) {
	return new Promise((resolve) => {
		const child = spawn(process.execPath, args, {
			cwd: ROOT,
			stdio: "inherit",
			env: { ...process.env, ...environment },
		});
		// The child sees the same signal from the terminal; this process waits for its clean end.
		for (const signal of ["SIGINT", "SIGTERM"]) process.on(signal, () => signal === "SIGTERM" && child.kill(signal));
		child.on("exit", (code) => resolve(code ?? 1));
	});
}
