/*
 * Drives the online session from log-in to disconnect against a host whose gateway replies the
 * tests write themselves. Each test calls the network, picks up the request it made with
 * `asked(path)`, answers it with a status and body, and moves the fake clock to let retries and
 * pauses run out. What callers are told collects in `heard`, and what reaches the game world in
 * `seen`; both are compared in order. Answers must be given in the order in which the requests go
 * out.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { hostOnTrial } from "./host.fixture";

beforeEach(() => {
	// Pauses and deadlines are counted in milliseconds below, so time may move only through
	// `advanceTimersByTime`.
	vi.useFakeTimers({ now: 1_000_000 });
	vi.spyOn(console, "log").mockImplementation(() => {});
});
afterEach(() => {
	vi.useRealTimers();
	vi.restoreAllMocks();
});

/**
 * The shape of a reply is checked only when its status is 2xx and `success` is set, so even the
 * malformed replies below carry this.
 */
const OK = { success: true };

/**
 * Stands on a map over the relay with one event poll open. Later tests count from these numbers:
 * commands get generation 2, events after 10 are new, and the first batch is 41, one above
 * `sequence`.
 */
function inRelayedMap() {
	const host = hostOnTrial();
	host.network.token = "s1";
	host.network.enter(
		5,
		() => {},
		() => {},
	);
	const reply = { ...OK, generation: 2, eventStart: 10, sequence: 40, character: { name: "Ayu", network: true } };
	host.asked("game/enter").answer(200, reply);
	host.network.startPolling();
	return host;
}

it("closes the last session before it logs in, and waits once for one that is still closing", () => {
	const { network, asked, requests } = hostOnTrial();
	const heard: unknown[] = [];
	network.token = "old";
	network.login(
		"ayu",
		"rahsia",
		(reply) => heard.push(reply.session),
		(message) => heard.push(message),
	);
	// The first log-in is still pending, so this one is dropped without a word to either callback.
	network.login("ayu", "rahsia", () => heard.push("twice"));
	expect(asked("game/close").headers["X-HV-Session"]).toBe("old");
	// The log-in goes on whether the close succeeds or fails.
	asked("game/close").answer(500);
	expect(asked("login").headers).not.toHaveProperty("X-HV-Session");
	// This refusal begins with the words that allow one retry, so the caller hears nothing until
	// the second attempt is answered.
	asked("login").answer(409, { message: "Sesi lama masih ditutup. Cuba lagi." });
	expect(heard).toEqual([]);
	vi.advanceTimersByTime(3000);
	asked("login").answer(200, { ...OK, session: "new" });
	expect(heard).toEqual(["new"]);
	network.login("ayu", "salah", undefined, (message) => heard.push(message));
	asked("game/close").answer(200, OK);
	// A 200 without a JSON record counts as a failure, and that starts the pause which turns away
	// the next log-in on the spot.
	asked("login").answer(200, "<html>");
	network.login("ayu", "salah", undefined, (message) => heard.push(message));
	expect(heard.slice(1)).toEqual(["Sambungan pelayan gagal (200).", "Tunggu sebentar sebelum login semula."]);
	// Close, log-in and its retry, then close and log-in again; the dropped and the paused log-in
	// sent nothing.
	expect(requests).toHaveLength(5);
});

it("gives up a request that nobody answers, and forgets those of before a stop", () => {
	const { network, asked } = hostOnTrial();
	const heard: unknown[] = [];
	const fail = (...given: unknown[]) => heard.push(given);
	const first = network.request("/api/a", {}, null, fail, 5000) as unknown as { aborted: boolean };
	// The watchdog fires 1000 ms after the request's own 5000, so nothing may be heard at 5999.
	vi.advanceTimersByTime(5999);
	expect(heard).toEqual([]);
	vi.advanceTimersByTime(1);
	expect(heard).toEqual([["Sambungan pelayan gagal (0).", 0]]);
	expect(first.aborted).toBe(true);
	network.request("/api/b", {}, fail, fail);
	const late = asked("b");
	// Stopping cancels the open request: neither its late answer nor its watchdog may reach
	// `fail`.
	network.stop();
	late.answer(200, OK);
	vi.advanceTimersByTime(60_000);
	expect(heard).toHaveLength(1);
});

it("tells of a request that the host can't even send", () => {
	const { network } = hostOnTrial();
	const heard: unknown[] = [];
	// Kept before the replacement below, which calls it; otherwise the new function would call
	// itself.
	const create = globalThis.HV_HTTP!.create;
	const send = (): void => {
		throw new Error("The host has no line.");
	};
	globalThis.HV_HTTP!.create = () => Object.assign(create(), { send });
	for (const password of ["rahsia", "salah"]) {
		network.login("ayu", password, undefined, (message) => heard.push(message));
		// The failure is delivered from a timer, and the 3000 ms pause starts only then. Once it
		// is over, the second log-in fails for its own reason instead of being told to wait.
		vi.advanceTimersByTime(3001);
	}
	expect(heard).toEqual(["Sambungan pelayan gagal (0).", "Sambungan pelayan gagal (0)."]);
});

it("keeps the session after a refused entry and drops it after a broken one", () => {
	const { network, asked } = hostOnTrial();
	network.token = "s1";
	const heard: unknown[] = [];
	const enter = () =>
		network.enter(
			5,
			() => {},
			(...given) => heard.push(given),
		);
	enter();
	asked("game/enter").answer(400, { message: "Watak sedang dipakai." });
	expect(network.token).toBe("s1");
	enter();
	// A status of 500 or more ends the whole session. The close must still carry the token, so it
	// is requested before the token is cleared.
	asked("game/enter").answer(502);
	expect(asked("game/close").headers["X-HV-Session"]).toBe("s1");
	expect(network.token).toBeNull();
	expect(heard).toEqual([
		["Watak sedang dipakai.", 400],
		["Sambungan pelayan gagal (502).", 502],
	]);
});

it("takes no reply of the wrong shape for an answer", () => {
	const { network, asked } = hostOnTrial();
	const heard: unknown[] = [];
	const fail = (...given: unknown[]) => heard.push(given);
	network.login("ayu", "rahsia", fail, fail);
	asked("login").answer(200, OK);
	vi.advanceTimersByTime(3000);
	network.login("ayu", "rahsia", undefined, fail);
	asked("login").answer(200, { ...OK, session: "s1" });
	const entry = { generation: 1, eventStart: 0, sequence: 0, character: { name: "Ayu" } };
	// An object in a field that should be text or a number can't be read as either; with
	// `toString` set to 1, converting it would even throw.
	const unreadable = ["location", "class"].map((name) => ({ character: { name: "Ayu", [name]: { toString: 1 } } }));
	for (const wrong of [
		{ character: undefined },
		{ character: [] },
		...unreadable,
		{ generation: "1" },
		{ eventStart: -1 },
	]) {
		// Status 200 is not among those that drop the token, so the same session can try all six
		// wrong replies in turn.
		network.enter(5, fail, fail);
		asked("game/enter").answer(200, { ...OK, ...entry, ...wrong });
	}
	expect(heard).toEqual([
		["Sambungan pelayan gagal (200)."],
		...Array(6).fill(["Sambungan pelayan gagal (200).", 200]),
	]);
	expect(network).toMatchObject({ token: "s1", mapActive: false });
	// Not a list, a member that is no record, and an event without a `seq`: each ends the map at
	// once instead of being retried.
	for (const events of [{}, [null], [{ type: "revive" }]]) {
		const { asked, seen } = inRelayedMap();
		asked("game/events").answer(200, { ...OK, stage: "map", events });
		expect(seen).toEqual([["disconnect", "Sambungan pelayan gagal (200)."]]);
	}
});

it("queues commands: only the newest step, and never too many", () => {
	const { network, seen } = inRelayedMap();
	network.send({ type: "move", x: 1, y: 1 });
	network.send({ type: "sit", sit: true, generation: 1 });
	network.send({ type: "move", x: 2, y: 2 });
	// The second step removed the first and went to the end. The sit keeps the generation it was
	// given, while the step got the current one.
	expect(network.queue).toEqual([
		{ type: "sit", sit: true, generation: 1 },
		{ type: "move", x: 2, y: 2, generation: 2 },
	]);
	expect(seen).toEqual([["route", undefined]]);
	// No time passes, so nothing is flushed and the queue fills until `send` refuses.
	while (network.send({ type: "emote", emotion: 1 }));
	expect(network.queue).toHaveLength(128);
	// The old step is removed before the length is checked, so a new one fits into a full queue.
	expect(network.send({ type: "move", x: 3, y: 3 })).toBe(true);
	network.stop();
	expect(network.send({ type: "ready" })).toBe(false);
});

it("relays batches one at a time and sends a lost one again under its number", () => {
	const { network, asked, requests, seen } = inRelayedMap();
	for (let at = 0; at < 70; at++) network.send({ type: "emote", emotion: at });
	vi.advanceTimersByTime(16);
	const numbers: unknown[] = [];
	const batch = () => {
		const { sequence, commands } = asked("game/commands").body;
		numbers.push([sequence, commands.length]);
		return asked("game/commands");
	};
	batch().answer(200, { ...OK, sequence: 41 });
	// The wait doubles from 400 up to a ceiling of 5000. One millisecond before each end, no batch
	// may be open.
	for (const pause of [400, 800, 1600, 3200, 5000, 5000]) {
		batch().answer(503);
		vi.advanceTimersByTime(pause - 1);
		expect(() => asked("game/commands")).toThrow();
		vi.advanceTimersByTime(1);
	}
	expect(seen).toEqual([["banner", true]]);
	expect(network.send({ type: "emote", emotion: 1 })).toBe(false);
	const late = batch();
	// The event poll confirms batch 42 while that batch's own answer is still out. The late 500
	// must then not send it again.
	asked("game/events").answer(200, { ...OK, stage: "map", events: [], commandSequence: 42 });
	late.answer(500);
	batch();
	// 70 commands make 32, 32 and 6; batch 42 went out seven times, always under the same number.
	expect(numbers).toEqual([[41, 32], ...Array(7).fill([42, 32]), [43, 6]]);
	expect(seen).toEqual([
		["banner", true],
		["banner", false],
	]);
	asked("game/commands").answer(200, { ...OK, sequence: 99 });
	expect(seen.at(-1)).toEqual(["disconnect", "Pengesahan arahan server tidak sah."]);
	expect(requests.filter(({ path }) => path === "/api/game/commands")).toHaveLength(9);
});

it("hands events over once and in order, and ends with the map", () => {
	const { network, asked, seen } = inRelayedMap();
	expect(asked("game/events").body).toEqual({ since: 10, commandsSince: 40 });
	const events = [{ seq: 10 }, { seq: 11 }, { seq: 12 }];
	// Event 10 was already covered by `eventStart`, so only 11 and 12 are handed over, and the
	// next poll asks from 12.
	asked("game/events").answer(200, { ...OK, stage: "map", events });
	vi.advanceTimersByTime(0);
	expect(asked("game/events").body.since).toBe(12);
	for (const pause of [500, 1000, 2000, 4000, 5000]) {
		asked("game/events").answer(0);
		vi.advanceTimersByTime(pause);
	}
	// The last event is still delivered before the change of stage ends the map.
	asked("game/events").answer(200, { ...OK, stage: "lobby", events: [{ seq: 13 }] });
	expect(seen).toEqual([
		["event", { seq: 11 }],
		["event", { seq: 12 }],
		["banner", true],
		["banner", false],
		["event", { seq: 13 }],
		["disconnect", "Sesi map terputus. Login semula."],
	]);
	// The map is no longer active, so a second failure adds nothing.
	network.fail("again");
	expect(seen).toHaveLength(6);
});

it("ends a relayed session whose connection does not come back", () => {
	const { asked, seen } = inRelayedMap();
	// Nineteen rounds make 95 seconds. Each wait covers the longest retry pause, so a poll is open
	// again in every round; the failure after the loop ends the session.
	for (let waited = 0; waited < 91_000; waited += 5000) {
		asked("game/events").answer(0);
		vi.advanceTimersByTime(5000);
	}
	asked("game/events").answer(0);
	expect(seen.at(-1)).toEqual(["disconnect", "Sambungan pelayan gagal (0)."]);
});

it("tells why a batch was refused, and ends the map when its ready was in it", () => {
	const { network, asked, seen } = inRelayedMap();
	const refuse = (command: Parameters<typeof network.send>[0]) => {
		network.send(command);
		vi.advanceTimersByTime(16);
		// A refused batch uses up no number: both refusals are for 41.
		expect(asked("game/commands").body.sequence).toBe(41);
		asked("game/commands").answer(400, { message: "Tidak boleh." });
	};
	refuse({ type: "emote", emotion: 3 });
	expect(seen).toEqual([["popup", "Tidak boleh."]]);
	refuse({ type: "ready" });
	expect(seen.at(-1)).toEqual(["disconnect", "Tidak boleh."]);
});

it("goes on after a refused logout: with the batch that was under way, and with the map's ready", () => {
	const { network, asked, seen } = inRelayedMap();
	network.send({ type: "emote", emotion: 3 });
	vi.advanceTimersByTime(16);
	network.send({ type: "emote", emotion: 4 });
	// `send` takes nothing for an inactive map, so the caller makes it active again before the
	// commands held back are sent.
	network.leave(undefined, () => {
		network.mapActive = true;
		network.startPolling();
	});
	// The map is loaded, something put away and a store waited for in vain, while the server still thinks about it.
	expect(network.send({ type: "ready" })).toBe(false);
	expect(network.send({ type: "storageClose" })).toBe(true);
	expect(network.send({ type: "buyingTimeout", ownerCharId: 7 })).toBe(true);
	asked("game/leave").answer(400, { message: "Tunggu." });
	// The interrupted batch comes first, under its old number, since its answer never came.
	expect(asked("game/commands").body).toMatchObject({ sequence: 41, commands: [{ emotion: 3 }] });
	asked("game/commands").answer(200, { ...OK, sequence: 41 });
	const commands = [{ type: "ready" }, { type: "storageClose" }, { type: "buyingTimeout" }];
	expect(asked("game/commands").body).toMatchObject({ sequence: 42, commands });
	// The emote that was still queued is handed back instead of being sent late.
	expect(seen).toEqual([["rejected", { type: "emote", emotion: 4, generation: 2 }]]);
});
