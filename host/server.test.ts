/*
 * Starts a real host before each test and talks to it over HTTP and its WebSocket channel, as a
 * page would. What it keeps lies in a fresh temporary folder, which a restart within a test reads
 * again. Tests that need a gateway run a small local server, close the first host and start
 * another that points at it. The shared variable must hold the running host by the end of a test,
 * because the clean-up closes it.
 */
import { createHash } from "node:crypto";
import { mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { createServer, request } from "node:http";
import { type AddressInfo, connect } from "node:net";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { strToU8, zipSync } from "fflate";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { WebSocket } from "ws";
import { type Host, startHost } from "./server";

let kept: string;
let host: Host;

const start = async (): Promise<void> => {
	// Port 0 lets the system choose a free one, so tests read the real one from host.address.
	// Nothing is expected to listen at the gateway's port 1.
	host = await startHost({ port: 0, kept, gateway: { name: "play.test", port: 1 } });
};
beforeEach(async () => {
	kept = mkdtempSync(join(tmpdir(), "host-"));
	await start();
});
afterEach(async () => {
	await host.close();
	rmSync(kept, { recursive: true });
});

/** Sends the path as it is; a browser's own request would tidy it up first. */
const get = (path: string, headers: Record<string, string> = {}) =>
	new Promise<{ status: number; body: string }>((done, failed) => {
		const { hostname, port } = new URL(host.address);
		request({ hostname, port, path, headers }, async (response) => {
			let body = "";
			for await (const part of response) body += part;
			done({ status: response.statusCode!, body });
		})
			.on("error", failed)
			.end();
	});

// The first two are refused for a foreign host or origin, the rest for their path. %2e, %2f and
// %5c are an encoded dot, slash and backslash, %zz is no valid encoding, and constructor is a name
// that plain objects inherit.
test.each([
	["/", { host: "duskmere.example" }, 403],
	["/", { origin: "https://duskmere.example" }, 403],
	["/assets/../package.json", {}, 404],
	["/assets/%2e%2e/package.json", {}, 404],
	["/assets/..%2fpackage.json", {}, 404],
	["/replies/..%5c..%2f..%2fetc%2fpasswd", {}, 404],
	["/assets/%00", {}, 404],
	["/assets/%zz", {}, 404],
	["/constructor/name", {}, 404],
	["/../host/kept/preferences.json", {}, 404],
] as const)("gives nothing away for %s %o", async (path, headers, status) => {
	expect((await get(path, headers)).status).toBe(status);
});

const channel = (origin: string) => new WebSocket(`${host.address.replace("http", "ws")}channel`, { origin });

test("speaks with its own page only", async () => {
	// Browsers send the word null as the origin of pages that have none of their own, such as
	// sandboxed frames.
	for (const origin of ["https://duskmere.example", "null"]) {
		const foreign = channel(origin);
		await expect(new Promise((done, failed) => foreign.on("open", done).on("error", failed))).rejects.toThrow("403");
	}
});

test("lives on when foreign pages hang up before they are refused", async () => {
	const { hostname, port } = new URL(host.address);
	const lines = Array.from({ length: 300 }, () => {
		const line = connect(Number(port), hostname, () => {
			line.write(`GET /channel HTTP/1.1\r\nhost: x\r\nupgrade: websocket\r\nconnection: upgrade\r\n\r\n`);
			// A reset instead of an orderly end, so the host may find the line dead while it is
			// still writing its refusal.
			line.resetAndDestroy();
		});
		return new Promise((done) => line.on("close", done));
	});
	await Promise.all(lines);
	expect((await get("/")).status).toBe(200);
});

test("leads the page to the gateway's pictures, and to nothing else there", async () => {
	const asked: string[] = [];
	const gateway = createServer((request, response) => {
		asked.push(`${request.method} ${request.url}`);
		response.writeHead(200, { "content-type": "text/html" }).end("picture");
	});
	await new Promise<void>((done) => gateway.listen(0, "127.0.0.1", done));
	await host.close();
	const { port } = gateway.address() as AddressInfo;
	host = await startHost({ port: 0, kept, gateway: { name: "play.test", port } });
	const picture = await fetch(`${host.address}gateway/hv_maps/juno/juno_atlas.webp`);
	// The gateway calls its answer text/html, yet the page must receive it as image/webp.
	expect([picture.headers.get("content-type"), await picture.text()]).toEqual(["image/webp", "picture"]);
	expect((await fetch(`${host.address}gateway/a.png`, { method: "POST" })).status).toBe(405);
	expect((await get("/gateway/api/game/close")).status).toBe(404);
	expect((await get("/gateway/hv_maps/page.html")).status).toBe(404);
	// The POST, the api path and the .html page never got as far as the gateway: the host refused
	// them itself.
	expect(asked).toEqual(["GET /hv_maps/juno/juno_atlas.webp"]);
	gateway.close();
});

test("serves what it installed from packs, and none of the folders that come in packs", async () => {
	const archive = zipSync({ "maps/juno/juno.gat": strToU8("grid") });
	const gateway = createServer((_, response) => response.end(archive));
	await new Promise<void>((done) => gateway.listen(0, "127.0.0.1", done));
	await host.close();
	const { port } = gateway.address() as AddressInfo;
	const settings = { port: 0, kept, gateway: { name: "play.test", port } };
	host = await startHost({ ...settings, packs: { starterFolders: ["assets/audio/"] } });
	// Both names lie in the starter folder, but only click.mp3 is served from it here.
	expect((await get("/assets/audio/error.mp3")).status).toBe(404);
	expect((await get("/assets/audio/click.mp3")).status).toBe(200);

	// Length and hash are taken from the very archive the gateway sends, so the pack's description
	// matches its bytes.
	const sha256 = createHash("sha256").update(archive).digest("hex");
	const pack = { id: "juno", maps: ["juno"], bytes: archive.length, sha256, url: "https://play.test/juno.zip" };
	const page = channel(new URL(host.address).origin);
	await new Promise((done) => page.on("open", done));
	// Listens before the pack is asked for, so that the reply cannot slip by. Other messages may
	// come first; the one with the phase done counts.
	const installed = new Promise((done) =>
		page.on("message", (data) => {
			const { owner, reply } = JSON.parse(String(data));
			if (owner === "HV_ContentPacks" && reply.phase === "done") done(reply.maps);
		}),
	);
	page.send(`__PACK__:${JSON.stringify(pack)}`);
	expect(await installed).toEqual(["juno"]);
	expect((await get("/content/maps/juno/juno.gat")).body).toBe("grid");
	expect((await get("/")).body).toContain(`"_hvInstalledPacks":{"juno":"${sha256}"}`);
	gateway.closeAllConnections();
	gateway.close();
});

test("keeps what the client stores, and hands it to the next page as it was", async () => {
	// Holds what could break on the way: a closing script tag, the colon that also separates the
	// parts of a message, quotes and a letter beyond ASCII.
	const value = '{"text":"</script><b>: é"}';
	const page = channel(new URL(host.address).origin);
	await new Promise((done) => page.on("open", done));
	// The second SET of hv_chat_size must win and gone must vanish. Assigned to a plain object,
	// __proto__ would not become an entry, yet it has to come back as one.
	for (const message of [
		"SET:hv_chat_size:1",
		"SET:gone:1",
		`SET:hv_chat_size:${value}`,
		"SET:__proto__:x",
		"REMOVE:gone",
	])
		page.send(`__PREF__:${message}`);
	const injected = async () => {
		const { body } = await get("/");
		// The match ends at the first closing script tag, so a tag left as it is within the value
		// would cut the JSON short and fail the parse.
		const state = /id="host-state">(.*?)<\/script>/s.exec(body)![1]!;
		return Object.entries(JSON.parse(state)._androidPrefs);
	};
	const expected = [
		["hv_chat_size", value],
		["__proto__", "x"],
	];
	// The test awaits no reply to a stored preference, so it asks for the page until both entries
	// are there. After the restart one look must do.
	await vi.waitFor(async () => expect(await injected()).toEqual(expected));
	await host.close();
	await start();
	expect(await injected()).toEqual(expected);
});

// The first is no JSON at all; the others parse, but are an object and a list whose entry is no
// pair.
test.each(["[[", '{"hv_name":"Seri"}', "[1]"])(
	"says at its start that the kept settings are damaged: %s",
	async (held) => {
		await host.close();
		writeFileSync(join(kept, "preferences.json"), held);
		await expect(start()).rejects.toThrow("preferences.json is damaged");
		rmSync(join(kept, "preferences.json"));
		// The clean-up closes the host, so one must be running again.
		await start();
	},
);

test("answers every request, also when the gateway is not there", async () => {
	const page = channel(new URL(host.address).origin);
	await new Promise((done) => page.on("open", done));
	const answer = new Promise((done) => page.on("message", (data) => done(JSON.parse(String(data)))));
	// The first message to arrive is taken as the answer, so the unreadable request must neither
	// be answered before the good one nor end the connection.
	page.send("__HTTP__:{ not json");
	page.send(`__HTTP__:${JSON.stringify({ id: 3, method: "GET", url: "https://play.test/api", headers: {} })}`);
	expect(await answer).toMatchObject({ owner: "HV_HTTP", reply: { id: 3, status: 0 } });
});
