/*
 * Installs packs from an HTTP server on this machine, whose answers each test sets through
 * `serve`, into a temporary folder. `packOf` builds an archive together with the order that
 * announces its size and hash; `install` hands the order to a store and gathers the replies up to
 * the first `done` or `error`. A new `packStore` over the same folder plays the restarted host, so
 * whatever it knows must have come from the disk. Failures are told as replies and not thrown,
 * which is why the tests look at the last one.
 */
import { createHash } from "node:crypto";
import { existsSync, mkdtempSync, readdirSync, readFileSync, rmSync, statSync, symlinkSync } from "node:fs";
import { createServer, type RequestListener, type Server } from "node:http";
import type { AddressInfo } from "node:net";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { strToU8, type Zippable, zipSync } from "fflate";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import type { PackNativeReply } from "../../src/shell/content-pack";
import { packStore } from "./packs";

let folder: string;
let server: Server;
let serve: RequestListener;
/**
 * The orders name this host; the port is filled in once the system has given the server a free
 * one.
 */
const gateway = { name: "play.test", port: 0 };

beforeEach(async () => {
	folder = mkdtempSync(join(tmpdir(), "packs-"));
	// `serve` is looked up at each request, so a test can change it between two installs.
	server = createServer((request, response) => serve(request, response));
	await new Promise<void>((done) => server.listen(0, "127.0.0.1", done));
	gateway.port = (server.address() as AddressInfo).port;
});
afterEach(() => {
	server.closeAllConnections();
	server.close();
	rmSync(folder, { recursive: true });
});

/**
 * The same bytes on every run, so hashes stay the same too. Values beyond 255 wrap: at 10 it is
 * 3110 >> 3 = 388, kept as 132.
 */
const noise = (length: number): Uint8Array => Uint8Array.from({ length }, (_, at) => (at * at * 31 + at) >> 3);
const juno = { "maps/juno/juno.gat": noise(300_000), "audio/70.mp3": strToU8("song") };

function packOf(files: Zippable, fields: object = {}) {
	// Stored without compression, the archive is slightly larger than its 300,004 bytes of files.
	// An entry can still bring a level of its own.
	const archive = zipSync(files, { level: 0 });
	const sha256 = createHash("sha256").update(archive).digest("hex");
	const pack = { id: "juno", title: "Juno", maps: ["juno"], audio: ["70.mp3"], bytes: archive.length, sha256 };
	// `fields` comes last and can replace anything in the order, while size and hash are taken
	// from the real archive.
	return { archive, pack: { ...pack, url: "https://play.test/content/juno.zip", ...fields } };
}

/** Asks as the page does, and gives all that it hears until the end. */
const install = (pack: object, store = packStore(folder, gateway)): Promise<PackNativeReply[]> =>
	new Promise((done) => {
		const heard: PackNativeReply[] = [];
		const service = store.service((_, reply) => {
			const news = reply as PackNativeReply;
			heard.push(news);
			if (news.phase === "done" || news.phase === "error") done(heard);
		});
		service.take(JSON.stringify(pack));
	});

test("a download that was cut goes on where it ended, and the pack is there after a restart", async () => {
	const { archive, pack } = packOf(juno);
	// The name holds the hash, so the part of one version is not continued with the bytes of
	// another.
	const half = join(folder, "downloads", `juno.${pack.sha256}.zip`);
	const ranges: (string | undefined)[] = [];
	serve = ({ headers }, response) => {
		ranges.push(headers.range);
		// Without a range the answer starts at 0 and is cut; "bytes=100000-" gets the remainder as
		// a 206.
		const start = Number(/\d+/.exec(headers.range ?? "0")![0]);
		const part = { "content-range": `bytes ${start}-${archive.length - 1}/${archive.length}` };
		response.writeHead(start ? 206 : 200, start ? part : {});
		if (start) response.end(archive.subarray(start));
		else {
			response.write(archive.subarray(0, 100_000));
			// The line is cut only when the piece has reached the disk, or the next try might find
			// nothing to continue.
			void vi.waitFor(() => expect(statSync(half).size).toBe(100_000)).then(() => response.destroy());
		}
	};
	expect((await install(pack)).at(-1)).toMatchObject({ phase: "error", message: expect.stringContaining("terputus") });
	expect(packStore(folder, gateway).installed()._hvInstalledMaps).toEqual([]);

	const store = packStore(folder, gateway);
	// Two windows want it at once.
	const [heard, other] = await Promise.all([install(pack, store), install(pack, store)]);
	// Three installs, but two requests: the cut one, and a single continuation that both windows
	// share. The pattern rules out a restart from byte 0.
	expect(ranges).toEqual([undefined, expect.stringMatching(/^bytes=[1-9]\d+-$/)]);
	expect([...new Set(heard.map(({ phase }) => phase))]).toEqual(["download", "verify", "install", "done"]);
	// About a third of the archive is there already, so the first news can't be 0.
	expect(heard[0]!.percent).toBeGreaterThan(0);
	expect(other.at(-1)).toMatchObject({ id: "juno", phase: "done", maps: ["juno"], audio: ["70.mp3"] });

	const next = packStore(folder, gateway);
	expect(next.installed()).toMatchObject({ _hvInstalledMaps: ["juno"], _hvInstalledPacks: { juno: pack.sha256 } });
	expect(new Uint8Array(readFileSync(next.find("maps/juno/juno.gat")!))).toEqual(juno["maps/juno/juno.gat"]);
	expect(readFileSync(next.find("audio/70.mp3")!, "utf8")).toBe("song");
	// Paths that climb out, plainly or with escaped slashes, find nothing, and neither do a map
	// and a song that the pack didn't bring.
	for (const path of ["maps/juno/../../../x", "maps/geffen/a", "packs/../x", "packs/juno/..%2f..%2fx", "audio/71.mp3"])
		expect(next.find(path), path).toBeUndefined();
});

test("a damaged archive is told of, and fetched anew by the next try", async () => {
	const { archive, pack } = packOf(juno);
	// A copy, as the second answer has to be the whole archive.
	const damaged = archive.slice();
	// One flipped bit leaves the size as announced, so counting bytes can't reveal it.
	damaged[1000]! ^= 1;
	const answers = [damaged, archive];
	serve = (_, response) => response.end(answers.shift());
	expect((await install(pack)).at(-1)).toMatchObject({ phase: "error", message: expect.stringContaining("rosak") });
	expect((await install(pack)).at(-1)).toMatchObject({ phase: "done" });
});

// Three bytes may come along with the last expected piece; 300,000 go on arriving after the
// announced size is passed.
test.each([3, 300_000])("an archive %i bytes longer than announced is told of like any damaged one", async (more) => {
	const { archive, pack } = packOf(juno);
	serve = (_, response) => response.end(Buffer.concat([archive, new Uint8Array(more)]));
	expect((await install(pack)).at(-1)).toMatchObject({ phase: "error", message: expect.stringContaining("rosak") });
	serve = (_, response) => response.end(archive);
	expect((await install(pack)).at(-1)).toMatchObject({ phase: "done" });
});

test("a pack for which there is no room takes none", async () => {
	const { archive, pack } = packOf(juno);
	const full = { phase: "error", message: expect.stringContaining("penuh") };
	const downloads = join(folder, "downloads");
	serve = (_, response) => response.end(archive);
	// 2 ** 50 bytes are a pebibyte, more than the disk under the test is expected to have free.
	// The empty folder shows that nothing of the download was left.
	expect((await install({ ...pack, unpackedBytes: 2 ** 50 })).at(-1)).toMatchObject(full);
	expect(readdirSync(downloads)).toEqual([]);
	// On Linux, writing to this device fails as on a full disk. Linked under the download's name,
	// it lets the room run out midway; on systems without it the test ends here.
	if (!existsSync("/dev/full")) return;
	// Another program takes the room while it comes.
	symlinkSync("/dev/full", join(downloads, `juno.${pack.sha256}.zip`));
	expect((await install(pack)).at(-1)).toMatchObject(full);
	expect(readdirSync(downloads)).toEqual([]);
});

test("a cut download makes way for the pack's next version", async () => {
	serve = (_, response) => response.write(noise(1000), () => setTimeout(() => response.destroy(), 20));
	// Other music gives another hash under the same id, so the part left behind belongs to a
	// different version.
	expect((await install(packOf({ ...juno, "audio/70.mp3": noise(9) }).pack)).at(-1)).toMatchObject({ phase: "error" });
	const { archive, pack } = packOf(juno);
	serve = (_, response) => response.end(archive);
	expect((await install(pack)).at(-1)).toMatchObject({ phase: "done" });
	// Neither the old version's part nor the finished download may remain.
	expect(readdirSync(join(folder, "downloads"))).toEqual([]);
});

test("a starter pack brings whole folders of the app", async () => {
	const { archive, pack } = packOf(
		{ "assets/hv/maps/juno/분수대.gat": strToU8("x") },
		{ maps: [], audio: undefined, prefixes: ["assets/hv/maps/"] },
	);
	serve = (_, response) => response.end(archive);
	const roots = (await install(pack)).at(-1)!.assetRoots!;
	// The reply gives the folder's new address as the page uses it; without the front part it is a
	// path that `find` takes.
	const address = roots["assets/hv/maps/"]!.replace("app:///content/", "");
	// `find` is asked with the escaped name, as a request would bring it, and has to reach the
	// file with the Korean one.
	expect(existsSync(packStore(folder, gateway).find(`${address}juno/${encodeURI("분수대.gat")}`)!)).toBe(true);
});

test("an order that isn't one is refused and nothing more", async () => {
	const answer = vi.fn();
	// "null" is valid JSON, so parsing alone doesn't catch it; it has no fields to read.
	packStore(folder, gateway).service(answer).take("null");
	await vi.waitFor(() => expect(answer).toHaveBeenCalled());
	expect(answer.mock.lastCall![1]).toMatchObject({ phase: "error", message: expect.stringContaining("tidak sah") });
});

// Each row adds files to the good pack or changes its order. The hash is taken after the files are
// added, so these are refused as invalid and not as damaged. 300,000 announced bytes are four too
// few for 300,004, and 9 << 20 zeros shrink to a tiny archive.
test.each([
	["an id that leads out", {}, { id: "../juno" }],
	["a map that leads out", {}, { maps: ["../.."] }],
	["music that leads out", {}, { audio: ["../../a.mp3"] }],
	["a folder that leads out", {}, { prefixes: ["assets/../../"] }],
	["another server's archive", {}, { url: "https://elsewhere.test/juno.zip" }],
	["an entry that leads out", { "maps/juno/../../../evil": noise(3) }, {}],
	["an entry that leads out elsewhere", { "maps/juno/..\\..\\evil": noise(3) }, {}],
	["an entry of another map", { "maps/geffen/geffen.gat": noise(3) }, {}],
	["an entry that stands for the receipt", { "receipt.json": strToU8("{}") }, {}],
	["more than it announced", {}, { unpackedBytes: 300_000 }],
	["a little that unpacks to very much", { "maps/juno/juno.gat": [new Uint8Array(9 << 20), { level: 6 }] }, {}],
] as [string, Zippable, object][])("refuses %s", async (_, files, fields) => {
	const { archive, pack } = packOf({ ...juno, ...files }, fields);
	serve = (_, response) => response.end(archive);
	expect((await install(pack)).at(-1)).toMatchObject({ phase: "error", message: expect.stringContaining("tidak sah") });
	expect(packStore(folder, gateway).installed()._hvInstalledPacks).toEqual({});
	// The half-unpacked folder may go only after the reply, so its end is waited for.
	await vi.waitFor(() => expect(existsSync(join(folder, "unpacking", "juno"))).toBe(false));
});
