// The client's own network, the desktop host's services and the practice server, with a bad line between the last two.

import { mkdtempSync, rmSync } from "node:fs";
import { type AddressInfo, connect, createServer, type Server, type Socket } from "node:net";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterAll, afterEach, beforeAll, beforeEach, describe, expect, test, vi } from "vitest";
import { packetCutter } from "../host/packet-cutter";
import type { Answer, Service } from "../host/service";
import { mapLink, TICK_MS } from "../host/services/map-link";
import { gatewayRequests } from "../host/services/requests";
import type { ServerEvent } from "../src/net/events";
import type { GameNetwork } from "../src/net/game-network";
import { HV_TCP_DATA } from "../src/net/tables";
import { serverPacket } from "./packets";
import { type Practice, startPractice } from "./start";
import { openField } from "./world/place";

const NAME = "melati";
const PASSWORD = "Senja2027";

let folder: string;
let practice: Practice;
/**
 * A relay: the host's map link connects here, and each connection opens one of its own to the
 * practice map server.
 */
let line: Server;
let charId: number;

/** What the line does with a piece from the server: passes on what it gives. */
let disturb: (piece: Buffer, player: Socket) => Buffer;
/**
 * Kept between tests so that `startHost` can close the old ones before it replaces them.
 * `NativeAudio.speak` looks in here at each message, so the new ones are in use at once.
 */
let services: Service[] = [];
let events: ServerEvent[];
let ended: string[];
const network = (): GameNetwork => globalThis.HV_GameNetwork!;

/** A host like the desktop one, but in this process. */
function startHost(withLink: boolean): void {
	for (const service of services) service.close?.();
	// Replies come in a later turn of the event loop, so no caller gets one before its own call
	// has returned. `setImmediate` stays real under the fake timers of `beforeEach`.
	const answer: Answer = (owner, reply) => {
		setImmediate(() =>
			(globalThis as unknown as Record<string, { onNative(reply: object): void }>)[owner]!.onNative(reply),
		);
	};
	// The link gets the port of the line, not the map server's own. The gateway is reached
	// directly, so `disturb` has no effect on it.
	const port = (line.address() as AddressInfo).port;
	services = [
		gatewayRequests({ name: "practice.test", port: practice.gatewayPort }, folder, answer),
		mapLink({ host: "127.0.0.1", port }, answer),
	];
	globalThis._hvTcpAvailable = withLink;
}

async function post(path: string, body: object, token = "") {
	const reply = await fetch(`http://127.0.0.1:${practice.gatewayPort}${path}`, {
		method: "POST",
		headers: { "X-HV-Session": token },
		body: JSON.stringify(body),
	});
	return reply.json();
}

beforeAll(async () => {
	folder = mkdtempSync(join(tmpdir(), "practice-"));
	practice = await startPractice(join(folder, "people.json"), { ground: () => openField(400, 400) });
	await post("/api/register", { username: NAME, password: PASSWORD, email: "melati@duskmere.test" });
	// Creating a character takes the session from this log-in, which in turn needs the account
	// registered above.
	const { session } = await post("/api/login", { username: NAME, password: PASSWORD });
	const stats = { str: 5, int: 5, agi: 5, luk: 5, vit: 5, dex: 5 };
	const wish = { slot: 0, name: "Melati", hairStyle: 1, hairColor: 0, sex: "F", stats };
	charId = (await post("/api/create_char", wish, session)).char.char_id;

	line = createServer((player) => {
		const server = connect(practice.mapPort, "127.0.0.1");
		for (const [one, other] of [
			[player, server],
			[server, player],
		] as const) {
			// Node throws an `error` event that has no listener. The `close` that follows it does
			// the clearing up.
			one.on("error", () => {});
			one.on("close", () => other.destroy());
		}
		// What the client sends passes untouched. `disturb` is looked up for each piece from the
		// server, so a test can change it while the connection stands.
		player.pipe(server);
		server.on("data", (piece) => player.write(disturb(piece, player)));
	});
	// Port 0 lets the system choose a free one, which `startHost` can read only once the line is
	// listening.
	await new Promise<void>((done) => line.listen(0, "127.0.0.1", done));

	globalThis.NativeAudio = {
		speak(message: string) {
			const service = services.find(({ kind }) => message.startsWith(kind));
			service?.take(message.slice(service.kind.length));
		},
	} as unknown as NativeAudio;
	globalThis._hvHttpAvailable = true;
	globalThis._hvGatewayHost = "practice.test";
	const { publish } = await import("../src/shell/globals");
	publish("HV_SERVER_CONFIG", (await import("../src/shell/server-config")).serverConfig());
	(await import("../src/shell/gateway-http")).installGatewayHttp();
});

beforeEach(async () => {
	// The link's ticks pass when a test says so. On a busy machine the server would else be taken for gone now and then.
	vi.useFakeTimers({ toFake: ["setInterval", "clearInterval"] });
	vi.spyOn(console, "log").mockImplementation(() => {});
	vi.spyOn(console, "error").mockImplementation(() => {});
	disturb = (piece) => piece;
	events = [];
	ended = [];
	Object.assign(globalThis, {
		GameplayTest: {
			receiveServerEvent: (event: ServerEvent & { message?: string }) => {
				events.push(event);
				if ((event.type as string) === "disconnect") network().fail(event.message!);
			},
			handleServerDisconnect: (message: string) => ended.push(message),
		},
	});
	(await import("../src/net/game-network")).installGameNetwork();
	startHost(true);
});
afterEach(() => {
	// Stopped while the fake timers are still in place, so that an interval is cleared by the same
	// clock that set it.
	network().stop();
	vi.restoreAllMocks();
	vi.useRealTimers();
});
afterAll(async () => {
	for (const service of services) service.close?.();
	line.close();
	await practice.close();
	rmSync(folder, { recursive: true });
});

/**
 * A failure resolves as well, with its message, so that a test can compare either outcome with one
 * `toBe`.
 */
const logIn = () => new Promise<string>((done) => network().login(NAME, PASSWORD, () => done("in"), done));
const enter = () =>
	new Promise<string>((done) =>
		network().enter(
			charId,
			() => done("on the map"),
			(message) => done(message),
		),
	);
const seen = (type: string): ServerEvent | undefined => events.find((event) => event.type === type);

async function play(): Promise<void> {
	expect(await logIn()).toBe("in");
	expect(await enter()).toBe("on the map");
	network().startPolling();
	network().send({ type: "ready" });
	await vi.waitFor(() => expect(seen("skills")).toBeDefined());
}

/** After a failure the client waits three seconds by itself before it lets anyone try again. */
async function playAgain(): Promise<void> {
	disturb = (piece) => piece;
	Object.assign(network(), { loginRetryAt: 0 });
	// An old `skills` event would let `play` finish before the new entry is done. `ended` is left
	// alone, so that a caller can check that nothing was added to it.
	events = [];
	await play();
}

const CUT = "Sambungan TCP terputus.";
const SILENT = "Pelayan map tidak menjawab. Login semula.";
/** What the map server says to a log-out. */
const LEAVE_ANSWER = 0xb3;
/**
 * Counts within a single piece: 3 lets bytes 0 to 2 through and then ends the client's side, and
 * the line's `close` handler drops the server's. 0 ends it without a byte. The empty buffer is
 * there because the line writes whatever it is given back.
 */
const cutAfter =
	(bytes: number): typeof disturb =>
	(piece, player) => {
		player.end(piece.subarray(0, bytes));
		return Buffer.alloc(0);
	};

test("a link that is cut while the character enters fails the entry, at whatever byte", async () => {
	const acceptance = serverPacket("ZC_ACCEPT_ENTER").length;
	// Stops one byte short of the packet's length, so that the acceptance is never complete.
	for (let whole = 0; whole < acceptance; whole++) {
		Object.assign(network(), { loginRetryAt: 0 });
		// The log-in goes to the gateway and not over the line, so it still succeeds and the cut
		// strikes the entry.
		disturb = cutAfter(whole);
		expect(await logIn()).toBe("in");
		expect(await enter(), `cut after ${whole}`).toBe(CUT);
	}
	await playAgain();
});

describe("on the map", () => {
	// Puts the same bytes in place of each piece from the server; an empty list makes the server
	// seem silent.
	const strike = (bytes: number[]) => () => {
		disturb = () => Buffer.from(bytes);
	};
	// Bytes 0 and 1 are the packet's number and 2 and 3 its length, low byte first. So 254, 255 is
	// number 65534; 141, 0, 2, 0 claims 2 bytes, fewer than the 4 that number and length take;
	// 255, 255 claims 65535, which four bytes a piece don't fill in time; and 15, 1, 5, 0, 1 is
	// complete with 5 bytes, but holds a single byte of its row.
	test.each<[string, () => void, string]>([
		[
			"a cut in the middle of a packet",
			() => {
				disturb = cutAfter(3);
			},
			CUT,
		],
		["a packet of unknown number", strike([254, 255, 0, 0]), "Data pelayan map tidak sah. Login semula."],
		["a length below its own size", strike([141, 0, 2, 0]), "Data pelayan map tidak sah. Login semula."],
		["a length that never comes true", strike([141, 0, 255, 255]), SILENT],
		["a server that stops answering", strike([]), SILENT],
		["a list that ends inside a row", strike([15, 1, 5, 0, 1]), "Paket map gagal diproses: Senarai skill tidak sah."],
	])("%s ends the session once, and the player can come back", async (_, happens, message) => {
		await play();
		happens();
		// The mock tells when a piece has been struck. The tick below gives the server something
		// to answer, so that there is a piece to strike.
		const struck = vi.fn(disturb);
		disturb = struck;
		vi.advanceTimersByTime(TICK_MS);
		await vi.waitFor(() => expect(struck).toHaveBeenCalled());
		// Silence shows only as time passes, and the link's clock stands still unless it is moved.
		// The other cases end by the bytes or the cut alone.
		if (message === SILENT) vi.advanceTimersByTime(5 * TICK_MS);
		await vi.waitFor(() => expect(ended).toEqual([message]));
		await playAgain();
		expect(ended).toEqual([message]);
	});

	test("a second log-in of the account sends the first one home", async () => {
		await play();
		const { success } = await post("/api/login", { username: NAME, password: PASSWORD });
		expect(success).toBe(true);
		// The 2 is `LOGGED_IN_ELSEWHERE`, which `takeOut` in `map-server.ts` tells the player
		// before it hangs up.
		await vi.waitFor(() => expect(ended).toEqual(["Paket map gagal diproses: Sambungan map ditolak map-server (2)."]));
		await playAgain();
	});

	/** Ends the line when it has let through so many of the server's next packets; tells how many there were. */
	function cutAfterPackets(whole: number, isCounted = (_packet: Buffer): boolean => true): () => number {
		const cut = packetCutter(new Map(Object.entries(HV_TCP_DATA.lengths).map(([id, length]) => [Number(id), length!])));
		// Includes the packet at which the line is cut. With `whole` 2, the third packet raises
		// this to 3 and is held back; if only two come, it stays 2 and the line stays up. A result
		// above `whole` therefore means that the cut took place.
		let passed = 0;
		disturb = (piece, player) => {
			const through: Buffer[] = [];
			for (const packet of cut(piece)) {
				// A packet that isn't counted goes through without raising `passed`, so the cut
				// can only fall on a counted one.
				if (isCounted(packet) && ++passed > whole) {
					player.end(Buffer.concat(through));
					return Buffer.alloc(0);
				}
				through.push(packet);
			}
			return Buffer.concat(through);
		};
		return () => passed;
	}

	/** The same session may enter again: the gateway's has not ended with the line. */
	async function enterAgain(): Promise<void> {
		disturb = (piece) => piece;
		events = [];
		ended = [];
		expect(await enter()).toBe("on the map");
		network().startPolling();
		network().send({ type: "ready" });
		await vi.waitFor(() => expect(seen("skills")).toBeDefined());
	}

	test("a line that is cut at any packet of a warp ends the session once", async () => {
		await play();
		// How many packets a warp takes isn't fixed here: each round lets one more through, until
		// a warp is finished before its cut is reached.
		for (let whole = 0; ; whole++) {
			// Looked up in each round, because entering again after a cut makes a new player.
			const me = [...practice.world.players.values()][0]!;
			events = [];
			const passed = cutAfterPackets(whole);
			practice.world.send(me, { map: me.place.map, x: me.x + 1, y: me.y });
			// Plays the game's part in a warp: takes over the new generation and reports `ready`.
			// `waitFor` calls this repeatedly, and the comparison keeps it from reporting twice
			// for the same warp.
			const arrived = (): boolean => {
				const warp = seen("warp");
				if (warp && network().generation !== warp.generation) {
					network().generation = warp.generation;
					network().send({ type: "ready" });
				}
				return seen("skills") !== undefined;
			};
			await vi.waitFor(() => expect(arrived() || ended.length).toBeTruthy());
			if (passed() <= whole) break;
			await vi.waitFor(() => expect(ended, `cut after ${whole}`).toEqual([CUT]));
			expect(network().mapActive).toBe(false);
			await enterAgain();
		}
		expect(seen("skills")).toBeDefined();
	});

	test("a line that is cut while one leaves gives one answer", async () => {
		await play();
		// With 0 the answer to the log-out is itself held back, which gives 503; with 1 it
		// arrives, and the log-out counts as done.
		for (const whole of [0, 1]) {
			// Whatever else happens on the map may come first.
			cutAfterPackets(whole, (packet) => packet.readUInt16LE() === LEAVE_ANSWER);
			const answers: unknown[] = [];
			network().leave(
				() => answers.push("out"),
				(_message, status) => answers.push(status),
			);
			await vi.waitFor(() => expect(answers).toEqual([whole ? "out" : 503]));
			// A cut during a log-out is told to the callbacks of `leave` alone, not as a lost
			// session too.
			expect(ended).toEqual([]);
			await enterAgain();
			// Checked again after a whole new entry, by when a late second answer would have
			// shown.
			expect(answers).toHaveLength(1);
		}
	});

	test("a logout is confirmed, and the character can enter again", async () => {
		await play();
		expect(await new Promise((done) => network().leave(() => done("out"), done))).toBe("out");
		expect(practice.world.players.size).toBe(0);
		expect(await enter()).toBe("on the map");
		expect(ended).toEqual([]);
	});
});

test("without a socket the same play goes through the gateway", async () => {
	startHost(false);
	await play();
	const { id, x, y } = [...practice.world.players.values()][0]!;
	network().send({ type: "move", x: x + 3, y });
	network().send({ type: "chat", text: "Hai" });
	await vi.waitFor(() => expect(seen("move")).toMatchObject({ toX: x + 3, toY: y }));
	await vi.waitFor(() => expect(seen("chat")).toMatchObject({ text: "Melati : Hai", source: id }));
	// The numbers run from 1 without a gap or a repeat: the event at index 0 has `seq` 1, the next
	// one 2.
	expect(events.map(({ seq }) => seq)).toEqual(events.map((_, at) => at + 1));
	await post("/api/login", { username: NAME, password: PASSWORD });
	await vi.waitFor(() => expect(ended).toHaveLength(1));
	await playAgain();
	expect(await new Promise((done) => network().leave(() => done("out"), done))).toBe("out");
});
