// Plays the game on this machine: npm start [-- SETTINGS].

import { spawn } from "node:child_process";
import { join } from "node:path";
import { MAP_PORT, readSettings } from "../commands/settings.mjs";
import { joinPractice, type PracticeServer } from "../practice/join";
import { buildClient, packedContent, ROOT } from "./build";
import { type Host, startHost } from "./server";
import type { MapServer } from "./services/map-link";

/**
 * Milliseconds after which a slow end explains itself.
 */
const SLOW_END = 2000;

/**
 * The declared never tells the compiler that nothing runs after a call, so host counts as assigned
 * once the try block below is over.
 */
function giveUp(sentence: string): never {
	console.error(sentence);
	process.exit(1);
}

/** Opens the page where there is a display. */
function open(address: string): void {
	// On Windows, start is a command of cmd itself and no program, so it needs cmd /c before it.
	const [program, ...before] =
		process.platform === "darwin" ? ["open"] : process.platform === "win32" ? ["cmd", "/c", "start"] : ["xdg-open"];
	const display = process.platform !== "linux" || process.env.DISPLAY || process.env.WAYLAND_DISPLAY;
	if (!display) return;
	// Detached here and unreferenced below, the opener doesn't keep this process running.
	const child = spawn(program!, [...before, address], { stdio: "ignore", detached: true });
	const giveAddress = (): void => console.log("No browser could be opened here; open the address yourself.");
	child.on("error", giveAddress);
	child.on("exit", (code) => code && giveAddress());
	child.unref();
}

const settings = readSettings();
const { port } = settings;

/** Another folder keeps another player's preferences and another practice world. */
const kept = (room: string): string => join(process.env.DUSKMERE_KEPT ?? ROOT, room, "kept");

/**
 * A trailing colon with digits becomes the port: "there:7000" gives "there" and 7000, while
 * "there" alone gets MAP_PORT.
 */
function mapServerOf(address: string): MapServer {
	const [, name, givenPort] = /^(.*?)(?::(\d+))?$/.exec(address)!;
	return { host: name!, port: Number(givenPort ?? MAP_PORT) };
}

let host: Host;
let practice: PracticeServer | undefined;
try {
	const isOwnWorld = !settings.gateway;
	// Another server has packs of its own; what this app brings is all there then.
	const packed = settings.packs && isOwnWorld ? packedContent() : undefined;
	const joining = isOwnWorld ? joinPractice(join(kept("practice"), "people.json")) : undefined;
	// Both run at once, and a failure of either ends in the catch below. With a foreign gateway
	// joining is undefined, which Promise.all passes through.
	const [joined, client] = await Promise.all([joining, buildClient(packed)]);
	practice = joined;
	// The practice world's map server comes first, then the one from the settings, then the
	// gateway's host. The gateway's port is cut off, so that MAP_PORT applies instead.
	const mapServer = practice?.maps ?? mapServerOf(settings["map-server"] || settings.gateway.replace(/:\d+$/, ""));
	host = await startHost({
		client,
		port,
		gateway: practice?.gateway ?? { name: settings.gateway },
		mapServer: settings.relay ? undefined : mapServer,
		kept: kept("host"),
		demo: settings.demo,
		packs: settings.packs
			? { starterFolders: packed?.starter.flatMap((pack) => pack.prefixes ?? []) ?? [] }
			: undefined,
	});
} catch (error) {
	const { code, message } = error as NodeJS.ErrnoException;
	if (code === "EADDRINUSE") giveUp(`Port ${port} is in use. Choose another: npm start -- --port N`);
	if (code === "EACCES") giveUp(`Port ${port} may not be used by this account. Choose another: npm start -- --port N`);
	giveUp(message);
}

console.log(`Duskmere is ready: ${host.address}`);
if (!settings["no-open"]) open(host.address);

/**
 * Set by the first signal. From then on SIGTERM and SIGHUP do nothing, and SIGINT cuts the closing
 * short.
 */
let stopping = false;
for (const signal of ["SIGINT", "SIGTERM", "SIGHUP"] as const)
	process.on(signal, async () => {
		if (stopping) {
			// The programs that started this one hear a Ctrl-C, too, and then tell it to end: that isn't a second Ctrl-C.
			if (signal === "SIGINT") process.exit(1);
			return;
		}
		stopping = true;
		// A quick end says nothing, since process.exit doesn't wait for this timer.
		setTimeout(() => {
			console.error("The game ends as soon as everything is on the disk. Ctrl-C ends it now and loses the rest.");
		}, SLOW_END);
		try {
			// The host goes first, since it was started with the practice world's gateway and map
			// server.
			await host.close();
			await practice?.close();
		} catch (error) {
			giveUp((error as Error).message);
		}
		process.exit(0);
	});
