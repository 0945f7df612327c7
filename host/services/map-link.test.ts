/*
 * Drives the map link against a real TCP server on this machine, and the packet cutter on its own.
 * Before each test the link has connected and its pass has arrived; `player` is the server's end
 * of the latest connection, `heard` what came in there, `replies` what the page would be told.
 * Only intervals are faked, so ticks pass when a test advances them, while sockets, `setTimeout`
 * and `setImmediate` run in real time. Batches are acknowledged here as a page would do it;
 * otherwise a living link would hand over one and then hold back the rest.
 */
import { type AddressInfo, createServer, type Server, type Socket } from "node:net";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { packetCutter } from "../packet-cutter";
import type { Service } from "../service";
import { mapLink, TICK_MS } from "./map-link";

/**
 * A length of -1 marks a packet that tells its own, in the two bytes after its id.
 */
const LENGTHS = { 128: 7, 141: -1 };
const TICK = 2394;

const vanish = (id: number): Buffer => {
	const packet = Buffer.alloc(7);
	packet.writeUInt16LE(128);
	packet.writeUInt32LE(id, 2);
	return packet;
};
/**
 * The told length counts the four bytes of header too: "Selamat petang" makes 18, an empty text 4.
 */
const chat = (text: string): Buffer => {
	const packet = Buffer.concat([Buffer.alloc(4), Buffer.from(text)]);
	packet.writeUInt16LE(141);
	packet.writeUInt16LE(packet.length, 2);
	return packet;
};

test("cuts whole packets from a stream, wherever it is broken", () => {
	const packets = [vanish(1), chat("Selamat petang"), vanish(2), chat("")];
	const stream = Buffer.concat(packets);
	// The stream has 7 + 18 + 7 + 4 = 36 bytes. Pieces of 1 split even the ids and length fields,
	// a piece of 36 brings all packets at once. Each size needs its own cutter, since a cutter
	// remembers what is left over.
	for (let size = 1; size <= stream.length; size++) {
		const cut = packetCutter(new Map(Object.entries(LENGTHS).map(([id, length]) => [Number(id), length])));
		const got: Buffer[] = [];
		for (let at = 0; at < stream.length; at += size) got.push(...cut(stream.subarray(at, at + size)));
		expect(got, `pieces of ${size}`).toEqual(packets);
	}
});

interface Reply {
	type: string;
	packets?: string[];
	batch?: number;
	message?: string;
}

let server: Server;
let player: Socket;
let heard: Buffer;
let replies: Reply[];
let link: Service;

const say = (action: string, fields: object = {}): void => link.take(JSON.stringify({ id: 4, action, ...fields }));
const got = (): Buffer[] =>
	replies.flatMap(({ packets = [] }) => packets.map((packet) => Buffer.from(packet, "base64")));
const last = (): Reply | undefined => replies.at(-1);
/**
 * The fifth tick raises the count of unanswered ones above the four allowed, and the link ends.
 */
const fallSilent = (): void => void vi.advanceTimersByTime(5 * TICK_MS);

beforeEach(async () => {
	// The link's ticks pass when a test says so. On a busy machine a server would else be taken for gone before it is asked.
	vi.useFakeTimers({ toFake: ["setInterval", "clearInterval"] });
	replies = [];
	heard = Buffer.alloc(0);
	server = createServer((socket) => {
		player = socket;
		socket.on("error", () => {});
		socket.on("data", (piece) => {
			heard = Buffer.concat([heard, piece]);
		});
	});
	await new Promise<void>((done) => server.listen(0, "127.0.0.1", done));
	const { port } = server.address() as AddressInfo;
	link = mapLink({ host: "127.0.0.1", port }, (_, reply) => {
		replies.push(reply as Reply);
		const { batch } = reply as Reply;
		// Put off to a later turn, because an acknowledgement inside the reply would start the
		// next delivery from within the current one.
		if (batch) setImmediate(() => say("ack", { batch }));
	});
	say("connect", { handoffId: "pass-1", lengths: LENGTHS, tickId: TICK });
	// From here on `player` is set and the socket no longer connecting, so no tick is skipped.
	await vi.waitFor(() => expect(heard.includes("pass-1")).toBe(true));
});
afterEach(() => {
	link.close?.();
	player.destroy();
	server.close();
	vi.useRealTimers();
});

test("greets, ticks, carries both ways, and closes when told", async () => {
	say("send", { data: vanish(9).toString("base64") });
	await vi.waitFor(() => expect(heard.includes(vanish(9))).toBe(true));
	// Unanswered, fewer ticks would do for the server to be taken for gone.
	for (let ticks = 1; ticks <= 6; ticks++) {
		heard = Buffer.alloc(0);
		vi.advanceTimersByTime(TICK_MS);
		// The id goes out low byte first: 2394 is 90 and 9.
		await vi.waitFor(() => expect(heard.includes(Buffer.from([TICK & 255, TICK >> 8]))).toBe(true));
		player.write(Buffer.concat([vanish(ticks), vanish(9)]));
		await vi.waitFor(() => expect(got().slice(-2)).toEqual([vanish(ticks), vanish(9)]));
	}
	const ended = new Promise((done) => player.once("end", done));
	say("close");
	await ended;
	// A link closed by the client is over before its socket closes, so that event tells the page
	// nothing.
	expect(replies.some(({ type }) => type === "closed")).toBe(false);
});

test("takes megabytes at once, in order, without outrunning the client", async () => {
	const count = 150_000;
	player.write(Buffer.concat(Array.from({ length: count }, (_, id) => vanish(id))));
	await vi.waitFor(() => expect(got().length).toBe(count));
	expect(got().every((packet, id) => packet.readUInt32LE(2) === id)).toBe(true);
	// A batch is full at 262,144 bytes, which 37,450 packets of 7 bytes just pass. That is below
	// 150,000 / 4 = 37,500, so sending everything at once would fail here.
	expect(Math.max(...replies.map(({ packets = [] }) => packets.length))).toBeLessThan(count / 4);
});

// Each row gives what happens, the message that the page is told, if any, and the whole packets
// that must still arrive before the end.
test.each([
	[
		"the server hangs up",
		() => player.end(Buffer.concat([vanish(1), vanish(2).subarray(0, 3)])),
		undefined,
		[vanish(1)],
	],
	[
		"a packet has no length",
		() => player.write(Buffer.concat([vanish(1), Buffer.from([9, 9, 9, 9])])),
		/tidak sah/,
		[vanish(1)],
	],
	["a length is shorter than its own field", () => player.write(Buffer.from([141, 0, 3, 0])), /tidak sah/, []],
	[
		"a length promises what never comes",
		async () => {
			player.write(Buffer.concat([vanish(1), Buffer.from([141, 0, 255, 255, 1])]));
			// The five ticks pass in one go, without a turn in which the socket could be read, so
			// the packet has to be here first.
			await vi.waitFor(() => expect(got()).toEqual([vanish(1)]));
			fallSilent();
		},
		/tidak menjawab/,
		[vanish(1)],
	],
	["the server falls silent", fallSilent, /tidak menjawab/, []],
])("ends once when %s", async (_, happens, message, before) => {
	await happens();
	await vi.waitFor(() => expect(last()?.type).toBe("closed"));
	if (message) expect(last()!.message).toMatch(message);
	else expect(last()!.message).toBeUndefined();
	expect(got()).toEqual(before);
	fallSilent();
	// Gives late events of the socket the time to show up as a second `closed`.
	await new Promise((done) => setTimeout(done, 60));
	expect(replies.filter(({ type }) => type === "closed")).toHaveLength(1);
});

test("a server that isn't there can't be reached; one that drops the line before its first word was", async () => {
	// The connection stood already, so its end carries no message, though the server never sent a
	// packet.
	player.resetAndDestroy();
	await vi.waitFor(() => expect(last()).toEqual({ id: 4, type: "closed" }));
	// Once this is done nothing listens on the port, and the next connection is refused.
	await new Promise((done) => server.close(done));
	say("connect", { handoffId: "pass-2", lengths: LENGTHS, tickId: TICK });
	await vi.waitFor(() => expect(last()?.message).toMatch(/tidak dapat dihubungi/));
});
