// A player at a real browser: starts the practice gateway, the host and Chromium, and taps what the interface shows by
// its name. The road to the gateway can be made rough.

import { mkdtempSync, readdirSync, readFileSync, rmSync } from "node:fs";
import { request as ask, createServer, type IncomingMessage, type ServerResponse } from "node:http";
import { type AddressInfo, connect, createServer as createLine } from "node:net";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { type BrowserContextOptions, chromium, type Page } from "playwright";
import { BROWSER, BROWSER_FOR_TESTS } from "../commands/browser";
import { DIST } from "../host/build";
import { startHost } from "../host/server";
import { LINE_KEPT_MS } from "../practice/gateway/server";
import { type Practice, startPractice } from "../practice/start";
import type { Player as Figure } from "../practice/world/units";
import { leaveUnpainted } from "../src/engine/unpainted.fixture";

/** Stands between the host and both servers. */
export interface Road {
	/** A question to the gateway takes this much longer, and on a socket whatever either side says. */
	delayMs: number;
	/** Nothing gets through until this has come about. */
	barred: Promise<void> | undefined;
	/** Answers to the next request for a path that the gateway never hears of. */
	instead: Map<string, { status: number; body: string }>;
	/** What was asked, in order. */
	asked: string[];
}

interface Point {
	x: number;
	y?: number;
	z: number;
}

export interface Player {
	page: Page;
	/** The world, from behind the scenes. */
	practice: Practice;
	road: Road;
	/** What the page reported as uncaught. */
	errors: string[];
	tap(control: string): Promise<void>;
	/** Where on the page a point of the world is seen; on the ground, unless it has a height of its own. */
	seenAt(point: Point): Promise<{ x: number; y: number }>;
	/** Taps the ground, or who stands there. */
	tapWorld(point: Point): Promise<void>;
	/** Fights whatever is nearest, until this has come about. */
	fightUntil(over: (game: typeof globalThis.GameplayTest) => unknown): Promise<void>;
	/** Asks the gateway without the client. */
	ask(path: string, body: object, session?: string): Promise<Record<string, unknown>>;
	/** Makes an account with one character, logs in, and stands before the list of characters. */
	comeAs(character: { name: string; sex: "F" | "M"; hairStyle: number; hairColor: number }): Promise<void>;
	/** Taps a field and answers the dialog that it opens. */
	write(field: string, text: string): Promise<void>;
	/** Waits until a control is shown, with this in its text. */
	shows(control: string, text?: string): Promise<void>;
	/** Waits until a line of the chat has this in it. Begun before the words are said, it sees them whoever else speaks. */
	reads(words: string): Promise<unknown>;
	/** The text of a control, or nothing while it isn't shown. */
	read(control: string): Promise<string | undefined>;
	/** Everything that the host and the gateway have put on disk. */
	written(): string;
	/** Leaves a picture of the page in dist/pictures/, to see how it looked; none while everything is tested. */
	picture(name: string): Promise<void>;
	leave(): Promise<void>;
}

/** The part of the client that this file reads in the page. */
interface Shown {
	name: string;
	text?: string;
	isVisible: boolean;
	isEnabled: boolean;
	parent: Shown | null;
	children?: Shown[];
	centerX: number;
	centerY: number;
	_transformMatrix: { transformCoordinates(x: number, y: number, result: { x: number; y: number }): void };
}

/** Both windows are played in at once, each by a run of its own; this gives what belongs to this run. */
export const playedHere = <Look extends BrowserContextOptions>(windows: [name: string, look: Look][]) =>
	windows.filter(([, look]) => Boolean(look.hasTouch) === (process.env.PLAYED_ON === "mobile"));

/**
 * The weakest of creatures comes to stand beside somebody. One farther off might win; or it stands behind the chat or a
 * townsperson, and what a tap on those opens hides whatever comes next.
 */
export async function meetsPoring({ page, practice }: Player, { place, x, y }: Figure): Promise<void> {
	practice.world.spawn(place, { creature: "Poring", count: 1, at: [x + 1, y], stray: 0 });
	await page.waitForFunction(() => globalThis.GameplayTest.findNearestMonster(3));
}

/** Lets nothing through until the function that it gives is called. */
export function bar(road: Road): () => void {
	let open = (): void => {};
	road.barred = new Promise((done) => (open = done));
	return () => {
		road.barred = undefined;
		open();
	};
}

async function roughRoad(gatewayPort: number): Promise<{ road: Road; port: number; close(): void }> {
	const road: Road = { delayMs: 0, barred: undefined, instead: new Map(), asked: [] };
	const forward = (incoming: IncomingMessage, outgoing: ServerResponse): void => {
		const { method, url } = incoming;
		const headers = { ...incoming.headers, host: `127.0.0.1:${gatewayPort}` };
		const onward = ask({ port: gatewayPort, host: "127.0.0.1", path: url, method, headers }, (reply) => {
			outgoing.writeHead(reply.statusCode!, reply.headers);
			reply.pipe(outgoing);
		});
		onward.on("error", () => outgoing.destroy());
		incoming.pipe(onward);
	};
	const server = createServer({ keepAliveTimeout: LINE_KEPT_MS }, (incoming, outgoing) => {
		const path = incoming.url!.split("?")[0]!;
		road.asked.push(path);
		const instead = road.instead.get(path);
		road.instead.delete(path);
		const pass = async (): Promise<void> => {
			await new Promise((done) => setTimeout(done, road.delayMs));
			await road.barred;
			if (instead) outgoing.writeHead(instead.status, { "content-type": "application/json" }).end(instead.body);
			else forward(incoming, outgoing);
		};
		void pass();
	});
	await new Promise<void>((done) => server.listen(0, "127.0.0.1", done));
	return {
		road,
		port: (server.address() as AddressInfo).port,
		close() {
			server.closeAllConnections();
			server.close();
		},
	};
}

/** The road to the map server. What is said on it keeps its order, however the delay changes meanwhile. */
async function roughLine(road: Road, mapPort: number): Promise<{ port: number; close(): void }> {
	const server = createLine((near) => {
		const far = connect(mapPort, "127.0.0.1");
		for (const [from, to] of [
			[near, far],
			[far, near],
		] as const) {
			let before = Promise.resolve();
			const pass = (does: () => void): void => {
				const arrives = new Promise((done) => setTimeout(done, road.delayMs));
				before = Promise.all([before, arrives])
					.then(() => road.barred)
					.then(does);
			};
			from.on("data", (bytes) => pass(() => void to.write(bytes)));
			from.on("close", () => pass(() => to.end()));
			// It closes next, which is all that the other side hears of it.
			from.on("error", () => {});
		}
	});
	await new Promise<void>((done) => server.listen(0, "127.0.0.1", done));
	return { port: (server.address() as AddressInfo).port, close: () => server.close() };
}

const COARSE = 4;
const FRAME_MS = 30;

/** Left alone, a page draws a hundred frames a second, each with work that other players wait for. */
function drawRarely(least: number): void {
	const next = requestAnimationFrame.bind(globalThis);
	let shown = 0;
	globalThis.requestAnimationFrame = (draw) =>
		next((now) => {
			if (now !== shown && now - shown < least) return void requestAnimationFrame(draw);
			shown = now;
			draw(now);
		});
}

export interface Seat {
	/** A world that others play in, too; by default the player has one alone. */
	practice?: Practice;
	/** Reach the map server over a socket, not through the gateway. */
	socket?: boolean;
	/** Play without a server. */
	alone?: boolean;
}

export async function sitDown(
	look: BrowserContextOptions,
	{ practice: shared, socket, alone = false }: Seat = {},
): Promise<Player> {
	const kept = mkdtempSync(join(tmpdir(), "duskmere-player-"));
	const practice = shared ?? (await startPractice(join(kept, "people.json")));
	const { road, port, close } = await roughRoad(practice.gatewayPort);
	const gateway = { name: "localhost", port };
	const line = socket && (await roughLine(road, practice.mapPort));
	const mapServer = line && { mapServer: { host: "127.0.0.1", port: line.port } };
	const host = await startHost({ port: 0, gateway, kept, demo: alone, ...mapServer });
	const browser = await chromium.launch({
		...(process.env.CHROMIUM ? { executablePath: process.env.CHROMIUM } : {}),
		args: process.env.NO_PICTURES ? BROWSER_FOR_TESTS : BROWSER,
	});
	const page = await (await browser.newContext(look)).newPage();
	page.setDefaultTimeout(120_000);
	const errors: string[] = [];
	page.on("pageerror", (error) => errors.push(error.message));
	// A shader that doesn't compile leaves holes in the picture, which no test sees.
	page.on("console", (said) => {
		if (said.text().includes("Unable to compile effect")) errors.push(said.text());
	});
	// In a program that tsx runs, functions that are sent to the page ask for this helper.
	await page.addInitScript("globalThis.__name = (named) => named");
	await page.goto(host.address);
	/** Here the processor paints. Small pictures leave it time for the game; only what is looked at is painted whole. */
	const paint = (scale: number): Promise<unknown> =>
		page.evaluate(async (factor) => {
			const engine = globalThis.hvScene.getEngine();
			engine.setHardwareScalingLevel(engine.getHardwareScalingLevel() * factor);
			await new Promise((done) => requestAnimationFrame(() => requestAnimationFrame(done)));
		}, scale);
	await page.waitForFunction(() => globalThis.hvScene);
	await paint(COARSE);
	if (process.env.NO_PICTURES) {
		await page.evaluate(leaveUnpainted);
		await page.evaluate(drawRarely, FRAME_MS);
	}

	/** Where a control is on the page and what it says; nothing while it or what holds it is hidden, or takes no press yet. */
	const find = (name: string) =>
		page.evaluate((wanted) => {
			const surfaces = [globalThis.GameplayTest?.hudAdt, globalThis.HV_LoginUI?.adt];
			const surface = surfaces.find((one) => one?.rootContainer.isVisible);
			const control = surface?.getDescendants(false, (one) => one.name === wanted).at(-1) as unknown as Shown;
			if (!surface || !control) return undefined;
			for (let one: Shown | null = control; one; one = one.parent)
				if (!one.isVisible || (one !== control && !one.isEnabled)) return undefined;
			const at = { x: 0, y: 0 };
			control._transformMatrix.transformCoordinates(control.centerX, control.centerY, at);
			const { width, height } = surface.getSize();
			const text = control.text ?? control.children?.find((child) => child.text !== undefined)?.text ?? "";
			return { x: (at.x * innerWidth) / width, y: (at.y * innerHeight) / height, text };
		}, name);

	/** What is new, or was moved, has its place once a frame is drawn. */
	const frames = () =>
		page.evaluate(() => new Promise((done) => requestAnimationFrame(() => requestAnimationFrame(done))));

	let lastTap = { x: 0, y: 0 };
	const tapPage = ({ x, y }: { x: number; y: number }): Promise<void> => {
		lastTap = { x, y };
		return look.hasTouch ? page.touchscreen.tap(x, y) : page.mouse.click(x, y);
	};

	/** Whoever presses what has just come up under the finger looks at it first; faster, it would be a double tap. */
	const beholds = ({ x, y }: { x: number; y: number }) =>
		Math.hypot(x - lastTap.x, y - lastTap.y) < 40 &&
		page.waitForFunction(() => {
			const { controlTap, worldTap } = globalThis.GameplayTest;
			return performance.now() - Math.max(controlTap?.time ?? 0, worldTap?.time ?? 0) > 400;
		});

	const player: Player = {
		page,
		practice,
		road,
		errors,
		async tap(name) {
			// Until the first frame is drawn nothing has its place.
			await page.waitForFunction(() => globalThis.HV_LoginUI?.adt?.rootContainer.centerX);
			await frames();
			const at = await find(name);
			if (!at) throw new Error(`${name} isn't shown.`);
			await beholds(at);
			await tapPage(at);
			await frames();
		},
		async seenAt(point) {
			// Where the camera looks now shows in the next frame.
			await frames();
			return page.evaluate(({ x, y, z }) => {
				const { gat, scene } = globalThis.GameplayTest;
				const m = scene!.getTransformMatrix().m;
				const height = y ?? gat!.getAltitude(x, z);
				const seen = (column: number) =>
					x * m[column]! + height * m[4 + column]! + z * m[8 + column]! + m[12 + column]!;
				return { x: ((seen(0) / seen(3) + 1) * innerWidth) / 2, y: ((1 - seen(1) / seen(3)) * innerHeight) / 2 };
			}, point);
		},
		async tapWorld(point) {
			await tapPage(await player.seenAt(point));
		},
		async fightUntil(over) {
			// Whom one runs after may get away, as under any player.
			const fight = `(() => {
				const game = globalThis.GameplayTest;
				if (!game.attackIntentTarget) game.executeAutoAttack();
				return Boolean((${over})(game));
			})()`;
			await page.waitForFunction(fight, undefined, { polling: 200, timeout: 120_000 });
		},
		async ask(path, body, session) {
			const headers = { "content-type": "application/json", ...(session ? { "x-hv-session": session } : {}) };
			const reply = await fetch(`http://127.0.0.1:${practice.gatewayPort}${path}`, {
				method: "POST",
				headers,
				body: JSON.stringify(body),
			});
			return (await reply.json()) as Record<string, unknown>;
		},
		async comeAs(character) {
			const account = { username: character.name, password: "Senja2027" };
			await player.ask("/api/register", { ...account, email: `${character.name}@contoh.my`.toLowerCase() });
			const { session } = await player.ask("/api/login", account);
			const stats = { str: 5, agi: 5, vit: 5, int: 5, dex: 5, luk: 5 };
			const made = await player.ask("/api/create_char", { slot: 0, stats, ...character }, String(session));
			if (!made.success) throw new Error(`${character.name} can't be made: ${made.message}`);
			await player.ask("/api/game/close", {}, String(session));
			await player.shows("loginStatus");
			await player.write("userField", account.username);
			await player.write("passField", account.password);
			await player.tap("connectButton");
			await player.shows("statName", character.name);
		},
		async shows(control, text = "") {
			const until = performance.now() + 120_000;
			for (;;) {
				const read = await player.read(control);
				if (read?.includes(text)) return;
				if (performance.now() > until) throw new Error(`${control} shows ${read}, not ${text}.`);
				await new Promise((done) => setTimeout(done, 50));
			}
		},
		reads: (words) =>
			page.waitForFunction((wanted) => {
				const rows = globalThis.GameplayTest.chatContainer!.getDescendants(false, ({ name }) =>
					/^chatRow\d+$/.test(name!),
				);
				return (rows as unknown as Shown[]).some(({ isVisible, text }) => isVisible && text?.includes(wanted));
			}, words),
		async write(field, text) {
			await player.tap(field);
			await page.fill("dialog[open] input", text);
			await page.keyboard.press("Enter");
			await page.waitForSelector("dialog", { state: "detached" });
		},
		read: async (name) => (await find(name))?.text,
		written: () =>
			readdirSync(kept, { recursive: true, withFileTypes: true })
				.filter((entry) => entry.isFile())
				.map((entry) => readFileSync(join(entry.parentPath, entry.name), "utf8"))
				.join("\n"),
		async picture(name) {
			if (process.env.NO_PICTURES) return;
			const { width, height } = page.viewportSize()!;
			await paint(1 / COARSE);
			await page.screenshot({ path: join(DIST, "pictures", `${name}-${width}x${height}.png`) });
			await paint(COARSE);
		},
		async leave() {
			await browser.close();
			await host.close();
			close();
			if (line) line.close();
			if (!shared) await practice.close();
			rmSync(kept, { recursive: true, force: true });
		},
	};
	return player;
}
