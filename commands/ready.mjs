// Makes a machine ready before anything else runs, so it is plain JavaScript on Node's own library.

import { spawn } from "node:child_process";
import { createHash } from "node:crypto";
import { accessSync, constants, existsSync, mkdirSync, readFileSync, writeFileSync } from "node:fs";
import { delimiter, join } from "node:path";
import { lockedAsync } from "../host/lock.mjs";
import { ROOT, readyProgram, readyPrograms } from "./programs.mjs";

const BROWSERS = ["chromium", "chromium-browser", "google-chrome", "google-chrome-stable"];
/** As shells count a program that was stopped from the keyboard. */
const STOPPED = 130;

// Told to end, npm ends its shell and leaves alone what that has started.
const shell = process.ppid;
if (process.env.npm_lifecycle_event)
	setInterval(() => process.ppid !== shell && process.kill(process.pid, "SIGTERM"), 300).unref();

/** Ends the program with one clear sentence for the person at the keyboard. */
function giveUp(sentence) {
	console.error(sentence);
	process.exit(1);
}

/** Runs a program to its end. Whoever stops this process stops that one too, and nothing after it is begun. */
function run(program, args, options, hear) {
	return new Promise((resolve) => {
		const child = spawn(program, args, { cwd: ROOT, ...options });
		if (hear) child.on("message", hear);
		let said = "";
		for (const stream of [child.stdout, child.stderr])
			stream?.on("data", (text) => {
				said += text;
			});
		let stopped = false;
		const stop = (signal) => {
			stopped = true;
			// Windows ends programs only in the hard way, and its terminal always tells them all.
			if (signal === "SIGINT" && process.platform === "win32") return;
			// A terminal sends its signal to the child as well, which then needs a moment for a clean end, not a second signal.
			setTimeout(() => child.kill("SIGTERM"), signal === "SIGINT" ? 1000 : 0).unref();
		};
		process.on("SIGINT", stop).on("SIGTERM", stop);
		const end = (code, reason) => {
			process.off("SIGINT", stop).off("SIGTERM", stop);
			if (stopped) process.exit(STOPPED);
			resolve({ code: code ?? 1, said: reason ?? said.trim() });
		};
		child.on("error", (error) => end(1, error.message));
		child.on("close", (code) => end(code));
	});
}

/** Half of the packages are for tests and checks alone; whoever only plays does without them. */
const SOME = "to play";
const ALL = "to work";

/** Installs the packages of the lock file, unless exactly these are installed already. */
export async function readyPackages(isOnlyToPlay = false) {
	const stamp = join(ROOT, "node_modules", ".duskmere-lock");
	const hash = createHash("sha256")
		.update(readFileSync(join(ROOT, "package-lock.json")))
		.digest("hex");
	const installed = () => (existsSync(stamp) ? readFileSync(stamp, "utf8") : "");
	const areReady = () => installed() === `${hash} ${ALL}` || (isOnlyToPlay && installed() === `${hash} ${SOME}`);
	if (areReady()) return;
	// Who starts at the same moment waits, for an installation begins by clearing the folder.
	await lockedAsync(join(ROOT, "dist", "packages"), async () => {
		if (areReady()) return;
		// Whoever works here also plays now and then.
		const purpose = isOnlyToPlay && (!installed() || installed().endsWith(SOME)) ? SOME : ALL;
		await installPackages(purpose);
		writeFileSync(stamp, `${hash} ${purpose}`);
	});
}

/** npm keeps what it fetches in the home folder. Where that can't be written, it does so here. */
function ownCache() {
	const cache = process.env.npm_config_cache ?? "";
	try {
		mkdirSync(cache, { recursive: true });
		accessSync(cache, constants.W_OK);
		return [];
	} catch {
		return ["--cache=dist/npm"];
	}
}

async function installPackages(purpose) {
	console.log("Installing packages … (on a slow line this takes minutes)");
	// Said in full, for the account's or the machine's own settings may leave some out.
	const kinds = [purpose === SOME ? "--omit=dev" : "--include=dev", "--include=optional"];
	const manners = ["--prefer-offline", "--no-audit", "--no-fund", "--loglevel=error"];
	// Left alone, npm takes more than a minute to find out that there is no network.
	const patience = ["--fetch-retries=3", "--fetch-retry-mintimeout=1000", "--fetch-retry-factor=3"];
	const args = ["ci", ...kinds, ...manners, ...patience, ...ownCache()];
	const { code, said } = await run("npm", args, { shell: process.platform === "win32" });
	if (code !== 0) {
		if (/ENOSPC|EDQUOT/.test(said)) giveUp("The packages could not be installed: the disk is full.");
		if (/code (ENOTFOUND|EAI_AGAIN|ENET|EHOST|ECONN|ETIMEDOUT|ERR_SOCKET_TIMEOUT)/.test(said))
			giveUp("The packages could not be installed: the package registry can't be reached. Is there a network?");
		giveUp(`The packages could not be installed. npm says:\n${said}`);
	}
}

/** The browser for tests and measurements: a setting, or the first on PATH. */
function findBrowser() {
	if (process.env.CHROMIUM) return process.env.CHROMIUM;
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
export async function readyBrowser() {
	let path = findBrowser();
	if (!path && process.getuid?.() === 0 && existsSync("/usr/bin/apt-get")) {
		console.log("Installing Chromium …");
		const env = { ...process.env, DEBIAN_FRONTEND: "noninteractive" };
		await run("apt-get", ["update"], { env });
		await run("apt-get", ["install", "-y", "--no-install-recommends", "chromium"], { env });
		path = findBrowser();
	}
	if (!path)
		giveUp("The tests need Chromium, and none was found. Install it, or name its program in the setting CHROMIUM.");
	if (!existsSync(path)) giveUp(`The setting CHROMIUM names ${path}, which doesn't exist.`);
	process.env.CHROMIUM = path;
}

/** Runs a TypeScript program of this repository and gives its exit code. `hear` gets what it tells on the way. */
export async function runProgram(file, args = [], environment = {}, hear = undefined) {
	await readyPrograms(file);
	return runNode(["--enable-source-maps", readyProgram(file), ...args], environment, hear);
}

export async function runNode(args, environment = {}, hear = undefined) {
	const stdio = ["inherit", "inherit", "inherit", ...(hear ? ["ipc"] : [])];
	const { code } = await run(process.execPath, args, { stdio, env: { ...process.env, ...environment } }, hear);
	return code;
}
