/*
 * Checks the direct TCP way to the map server from entry to logout, with a trial host in place of
 * the native socket, the gateway and the world. Each test pushes native messages or gateway
 * answers in and compares what comes out: `messages` go to the socket, `seen` is what the game was
 * told, and `heard` collects the callbacks of entering and leaving. Nearly all tests start from
 * one of two states, a link that is still connecting or a map that is loaded. Time is faked, so
 * timeouts, retries and the sending of queued commands happen only when a test advances the clock.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { serverPacket } from "../../practice/packets";
import { toBase64 } from "../shell/base64";
import { hostOnTrial } from "./host.fixture";
import { HV_TCP_DATA } from "./tables";

beforeEach(() => {
	vi.useFakeTimers({ now: 1_000_000 });
	vi.spyOn(console, "log").mockImplementation(() => {});
});
afterEach(() => {
	vi.useRealTimers();
	vi.restoreAllMocks();
});

/**
 * The account number is text on purpose: the session turns it into 7, which is also the own unit's
 * number in the packets below.
 */
const OK = { success: true };
const tcp = { port: 6511, packetVersion: 20160302, handoffId: "h1" };
const character = { account_id: "7", char_id: 150000, name: "Ayu", class: 13, skills: [] };
const accepted = serverPacket("ZC_ACCEPT_ENTER", { posDir: { x: 3, y: 4 }, sex: 1 });

function entering() {
	const host = hostOnTrial({ tcp: true });
	const heard: unknown[] = [];
	host.network.token = "s1";
	host.network.enter(
		150000,
		(entered) => heard.push(entered),
		(...given) => heard.push(given),
	);
	host.asked("game/enter-tcp").answer(200, { ...OK, tcp, character, generation: 5 });
	// Many packets travel as one native message; 1 is the connection's number, and batch 8 is what
	// the acknowledgement must name.
	const hear = (...packets: Uint8Array[]) =>
		host.link.onNative({ id: 1, type: "packets", packets: packets.map(toBase64), batch: 8 });
	return { ...host, heard, hear, actions: () => host.messages.map(({ action }) => action) };
}

function inMap() {
	const host = entering();
	host.hear(accepted);
	// The order counts: the session gives null for other commands until "ready" went out, and that
	// leaves the queue only after 16 ms. The lists are emptied afterwards, but the event numbering
	// goes on from the 1 of the accepted position.
	host.network.startPolling();
	host.network.send({ type: "ready" });
	vi.advanceTimersByTime(16);
	host.seen.length = 0;
	host.messages.length = 0;
	return host;
}

it("enters when the map server accepts, and keeps events until the world is there", () => {
	const { link, network, heard, hear, messages, seen } = entering();
	expect(messages).toEqual([{ id: 1, action: "connect", handoffId: "h1", lengths: HV_TCP_DATA.lengths, tickId: 2394 }]);
	// Starting before the server accepted hands out nothing; the three events wait and reach the
	// world, numbered 1 to 3, only with `startPolling`.
	link.start();
	link.onNative({ id: 1, type: "connected" });
	hear(accepted, serverPacket("revive", { id: 9 }), accepted);
	expect(heard).toEqual([{ ...character, lastX: 3, lastY: 4, sex: 1, network: true }]);
	expect(network).toMatchObject({ generation: 5, mapActive: true, sequence: 0 });
	expect(seen).toEqual([]);
	network.startPolling();
	expect(seen.map(([, event]) => (event as { type: string }).type)).toEqual(["position", "revive", "position"]);
	expect(network.sequence).toBe(3);
	expect(messages.at(-1)).toEqual({ id: 1, action: "ack", batch: 8 });
	// A message with another connection's number is dropped unread: its text is not even valid
	// base64, yet nothing fails and no second "ack" follows.
	link.onNative({ id: 0, type: "packets", packets: ["?"], batch: 9 });
	expect(messages).toHaveLength(2);
});

// Each case spoils one thing: a port given as text, a version one too high, an empty handoff, no
// TCP data at all. Entry then fails before any "connect" goes out.
it.each([[{ ...tcp, port: "6511" }], [{ ...tcp, packetVersion: 20160303 }], [{ ...tcp, handoffId: "" }], [undefined]])(
	"refuses a map server that does not fit: %j",
	(other) => {
		const { network, asked, messages } = hostOnTrial({ tcp: true });
		const heard: unknown[] = [];
		network.enter(
			1,
			() => {},
			(...given) => heard.push(given),
		);
		asked("game/enter-tcp").answer(200, { ...OK, tcp: other, character, generation: 5 });
		expect(heard).toEqual([["Konfigurasi map TCP tidak sepadan APK.", 503]]);
		expect(messages).toEqual([]);
	},
);

it("fails the entry, not the game, while nothing was accepted", () => {
	const silent = entering();
	vi.advanceTimersByTime(25_000);
	expect(silent.heard).toEqual([["Map-server TCP tidak membalas. Login semula.", 503]]);
	expect(silent.asked("game/close")).toBeDefined();
	const closed = entering();
	closed.link.onNative({ id: 1, type: "closed" });
	expect(closed.heard).toEqual([["Sambungan TCP terputus.", 503]]);
	expect(closed.actions()).toEqual(["connect", "close"]);
	const flooded = entering();
	// The accepted position and 4096 revives make 4097 waiting events, because polling never
	// started. Entry had already succeeded, so this shows as a disconnect and not as a failed
	// entry.
	flooded.hear(accepted, ...Array(4096).fill(serverPacket("revive", { id: 9 })));
	expect(flooded.seen).toEqual([["disconnect", "Paket map gagal diproses: Event map menunggu terlalu lama."]]);
});

it("ends the game at the first packet that makes no sense", () => {
	const { hear, seen, actions, link } = inMap();
	// The three bytes read as packet number 0x0201 and fail the session's length check. The revive
	// before them is still delivered, the one after them is not, and the batch is acknowledged
	// even though the link has closed.
	hear(serverPacket("revive", { id: 9 }), Uint8Array.of(1, 2, 3), serverPacket("revive", { id: 10 }));
	expect(seen).toMatchObject([
		["event", { id: 9 }],
		["disconnect", "Paket map gagal diproses: Panjang paket server tidak sah."],
	]);
	expect(actions()).toEqual(["close", "ack"]);
	expect(link.active()).toBe(false);
});

it("sends a batch in one message and tells what could not be sent", () => {
	const { network, messages, seen } = inMap();
	network.send({ type: "emote", emotion: 3 });
	// 300 does not fit the emote's single byte, so the player gets a popup. The next command names
	// generation 4 while the map has 5; the session answers null, and it is rejected without a
	// popup. The two good commands share one message: bf 00 03, then 18 01.
	network.send({ type: "emote", emotion: 300 });
	network.send({ type: "emote", emotion: 4, generation: 4 });
	network.send({ type: "stopAttack" });
	vi.advanceTimersByTime(16);
	expect(messages).toEqual([{ id: 1, action: "send", data: toBase64(Uint8Array.of(0xbf, 0, 3, 0x18, 1)) }]);
	expect(seen).toMatchObject([
		["rejected", { emotion: 300 }],
		["popup", "Nilai arahan HV tidak sah."],
		["rejected", { emotion: 4 }],
	]);
	// One round takes 32 commands, so 8 of the 40 stay queued until the next 16 ms. With the
	// message from before that makes three.
	for (let at = 0; at < 40; at++) network.send({ type: "emote", emotion: at });
	vi.advanceTimersByTime(16);
	expect(network.queue).toHaveLength(8);
	vi.advanceTimersByTime(16);
	expect(messages).toHaveLength(3);
});

it("keeps the gateway's session alive, and forgives it minutes of silence", () => {
	const { asked, seen } = inMap();
	for (let minute = 1; minute <= 4; minute++) {
		vi.advanceTimersByTime(60_000);
		// Status 0 means no answer. Four of these are tolerated, and silence alone ends nothing
		// even after 300,001 ms; the failed answer that follows does. A 401 ends the game at the
		// first try.
		asked("game/tcp-session").answer(0);
	}
	vi.advanceTimersByTime(60_001);
	expect(seen).toEqual([]);
	asked("game/tcp-session").answer(500, { message: "Gateway hilang." });
	expect(seen).toEqual([["disconnect", "Gateway hilang."]]);
	const refused = inMap();
	vi.advanceTimersByTime(60_000);
	refused.asked("game/tcp-session").answer(401, { message: "Login di tempat lain." });
	expect(refused.seen).toEqual([["disconnect", "Login di tempat lain."]]);
});

it("fetches the skills of a new class, and says so when they cannot be had", () => {
	const { hear, asked, seen, link, requests } = inMap();
	// Unit 7 is the player, so this changes the own class: raw class 21 needs the catalog of class
	// 14. Asking again while that request is open adds no second one.
	hear(serverPacket("look", { id: 7, value: 21 }));
	expect(link.refreshCatalog()).toBe(true);
	expect(requests.filter(({ path }) => path.endsWith("catalog"))).toHaveLength(1);
	expect(asked("game/catalog").body).toEqual({ class: 14 });
	seen.length = 0;
	asked("game/catalog").answer(200, { ...OK, catalog: [{ id: "kn_pierce" }], progression: 2, skillAllocation: 3 });
	const catalog = { look: 0, value: 21, catalog: [{ id: "kn_pierce" }], progression: 2, skillAllocation: 3 };
	expect(seen).toMatchObject([["event", catalog]]);
	link.refreshCatalog();
	// Two failures are each followed by a new try within 2000 ms, and the third gives up with a
	// message. Its `seq` is 4 after the position, the look and the catalog.
	for (const pause of [2000, 2000, 0]) {
		asked("game/catalog").answer(500);
		vi.advanceTimersByTime(pause);
	}
	expect(seen.at(-1)).toMatchObject(["event", { type: "message", seq: 4 }]);
});

it("leaves when the map server agrees", () => {
	const { network, asked, messages, hear, heard } = inMap();
	heard.length = 0;
	hear(serverPacket("arrowMenu"));
	network.leave(
		() => heard.push("left"),
		(...given) => heard.push(given),
	);
	// A second call while the first is pending does nothing: one logout packet, b2 00 01, goes out
	// and "twice" is never heard. Before it the open arrow menu is answered with zero, ae 01 00
	// 00.
	network.leave(() => heard.push("twice"));
	expect(messages.map(({ data }) => data).filter(Boolean)).toEqual(["rgEAAA==", "sgAB"]);
	hear(serverPacket("restartAnswer", { type: 1 }));
	asked("game/leave-tcp").answer(200, OK);
	expect(heard).toEqual(["left"]);
	const silent = inMap();
	silent.network.leave(undefined, (...given) => silent.heard.push(given));
	vi.advanceTimersByTime(10_000);
	expect(silent.heard.at(-1)).toEqual(["Server tidak mengesahkan logout. Login semula.", 503]);
	expect(silent.link.active()).toBe(false);
});

it("sends the map's ready after a refused logout that had swallowed it", () => {
	const { network, messages, hear, heard, seen } = entering();
	hear(accepted);
	network.startPolling();
	network.send({ type: "ready" });
	// Leaving comes before the 16 ms are over, so "ready" is still unsent. After the refusal it
	// goes out as 7d 00, while the emote given during the logout is rejected.
	network.leave(undefined, (...given) => heard.push(given));
	network.send({ type: "emote", emotion: 3 });
	vi.advanceTimersByTime(16);
	seen.length = 0;
	messages.length = 0;
	hear(serverPacket("quitAnswer"));
	vi.advanceTimersByTime(16);
	expect(heard.at(-1)).toEqual(["Logout ditolak server. Tunggu selepas bertarung.", 400]);
	expect(seen).toMatchObject([["rejected", { type: "emote" }]]);
	expect(messages).toMatchObject([{ action: "ack" }, { action: "send", data: "fQA=" }]);
});

it("ends after a refused logout what the player has ended meanwhile, and does nothing else so late", () => {
	const { network, messages, hear, seen } = inMap();
	network.send({ type: "ready" });
	vi.advanceTimersByTime(16);
	network.leave();
	// Both commands arrive while the logout is undecided. After the refusal only the closing of
	// the storage is sent, as 93 01; the emote is not made up for.
	for (const command of [{ type: "storageClose" }, { type: "emote", emotion: 3 }] as const) network.send(command);
	vi.advanceTimersByTime(16);
	seen.length = messages.length = 0;
	hear(serverPacket("quitAnswer"));
	vi.advanceTimersByTime(16);
	expect(seen).not.toContainEqual(["rejected", expect.objectContaining({ type: "storageClose" })]);
	expect(messages).toMatchObject([{ action: "ack" }, { action: "send", data: "kwE=" }]);
});
