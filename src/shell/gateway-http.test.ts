/*
 * Drives the gateway's request object without a host: outgoing messages are collected in an array
 * by a fake speak, and replies are handed to onNative by hand. The tests check which addresses
 * open, how the time-out is bounded, the order of events and the release of reply files. Ids count
 * on from test to test, so expectations take them from the request.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { readBytes } from "../engine/files";
import { GatewayRequest, gatewayHttp, type HttpNativeReply } from "./gateway-http";
import { publish } from "./globals";

// Vitest lifts this above the imports, so the module under test gets the fake readBytes too.
vi.mock("../engine/files", () => ({ readBytes: vi.fn() }));

const said: string[] = [];
const API = "https://gateway.test";

beforeEach(() => {
	said.length = 0;
	publish("HV_SERVER_CONFIG", { host: "gateway.test", api: API, assets: API, tcpPort: 6511, packetVersion: 20160302 });
	// Makes create return a GatewayRequest instead of an XMLHttpRequest.
	publish("_hvHttpAvailable", true);
	publish("NativeAudio", { speak: (text: string) => said.push(text) } as unknown as NativeAudio);
});

const sent = (): Record<string, unknown>[] => said.map((text) => JSON.parse(text.replace("__HTTP__:", "")));

/**
 * Listens before open, so the first readystatechange is caught. Each entry notes state and status
 * as they stood when the event fired.
 */
function watched(): { request: GatewayRequest; events: string[] } {
	const request = gatewayHttp.create() as unknown as GatewayRequest;
	const events: string[] = [];
	for (const type of ["readystatechange", "load", "error", "abort", "loadend"] as const)
		request.addEventListener(type, () => events.push(`${type} ${request.readyState} ${request.status}`));
	return { request, events };
}

test("only the gateway's own addresses are opened, and a request goes out once", () => {
	const request = new GatewayRequest();
	// Refused in turn: a lower-case method, one that is neither GET nor POST, a host name that
	// merely begins with the gateway's, and the bare address with no slash after it.
	for (const [method, url] of [
		["get", `${API}/a`],
		["PUT", `${API}/a`],
		["GET", `${API}.evil.test/a`],
		["GET", API],
	])
		expect(() => request.open(method!, url!)).toThrow("Alamat gateway tidak sah.");
	expect(() => request.send()).toThrow("Permintaan gateway tidak sah.");
	request.open("GET", `${API}/a`);
	request.send();
	expect(() => request.send()).toThrow("Permintaan gateway tidak sah.");
	expect(said).toHaveLength(1);
});

// Zero counts as unset and takes the default; 500 is raised to the floor and 120,000 cut to the
// ceiling.
test.each([
	[0, 30_000],
	[500, 1000],
	[120_000, 90_000],
	[5000, 5000],
])("a time-out of %i ms reaches the host as %i", (timeout, handed) => {
	const { request } = watched();
	request.timeout = timeout;
	request.open("POST", `${API}/api/x`);
	request.setRequestHeader("X-Test", "1");
	request.send("{}");
	expect(said[0]).toBe(
		`__HTTP__:{"id":${request.id},"method":"POST","url":"${API}/api/x","headers":{"X-Test":"1"},"body":"{}","binary":false,"timeout":${handed}}`,
	);
});

test.each<[Partial<HttpNativeReply>, string[]]>([
	[{ status: 200, body: "ok", headers: { "x-a": "1" } }, ["readystatechange 4 200", "load 4 200", "loadend 4 200"]],
	[{ status: 404 }, ["readystatechange 4 404", "load 4 404", "loadend 4 404"]],
	[{}, ["readystatechange 4 0", "error 4 0", "loadend 4 0"]],
])("the reply %o ends the request in the platform's order of events", (reply, expected) => {
	const { request, events } = watched();
	request.open("GET", `${API}/a`);
	request.send();
	gatewayHttp.onNative({ id: request.id, ...reply });
	// The request is no longer pending, so this second reply must add no events.
	gatewayHttp.onNative({ id: request.id, status: 200 });
	expect(events).toEqual(["readystatechange 1 0", ...expected]);
	expect(request.getResponseHeader("X-A")).toBe(reply.headers?.["x-a"] ?? null);
});

test("a request given up while its reply file is read stays given up, and every file is released once", async () => {
	let finish = (_bytes: ArrayBuffer): void => {};
	vi.mocked(readBytes).mockImplementation(() => new Promise((done) => (finish = done)));
	const { request, events } = watched();
	request.responseType = "arraybuffer";
	request.open("GET", `${API}/a`);
	request.send();
	gatewayHttp.onNative({ id: request.id, status: 200, file: "file:///a" });
	// Comes while readBytes is still waiting, so the bytes handed over next may lead to a release
	// but not to a load.
	request.abort();
	finish(new ArrayBuffer(1));
	// Lets the code after the awaited read run before the second reply arrives.
	await Promise.resolve();
	await Promise.resolve();
	gatewayHttp.onNative({ id: request.id, status: 200, file: "file:///b" });
	expect(events).toEqual(["readystatechange 1 0", "abort 0 0", "loadend 0 0"]);
	expect(sent().slice(1)).toEqual([
		{ id: request.id, cancel: true },
		{ id: request.id, release: true },
		{ id: request.id, release: true },
	]);
	request.abort();
	// Request, cancel and two releases make four; the second abort must say nothing.
	expect(said).toHaveLength(4);
});

test("a binary reply comes as bytes, and as no answer when its file can't be read", async () => {
	const bytes = new ArrayBuffer(3);
	vi.mocked(readBytes).mockResolvedValueOnce(bytes).mockRejectedValueOnce(new Error("gone"));
	// The first read succeeds and the second is rejected, hence the status 0 although the host
	// said 200.
	for (const status of [200, 0]) {
		const { request } = watched();
		request.open("GET", `${API}/a`);
		request.send();
		gatewayHttp.onNative({ id: request.id, status: 200, file: "file:///a" });
		await new Promise((done) => setTimeout(done));
		expect(request.status).toBe(status);
		if (status) expect(request.response).toBe(bytes);
	}
});
