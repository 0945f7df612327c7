/*
 * Checks how packs are asked of the host, how its replies are taken in, and how a map's pack is
 * found at the gateway. The host is a stub: what it is told lands in `said`, and its answers are
 * given by hand through `onNative`. An install that the host has accepted therefore stays open
 * until a test answers it with "done" or "error".
 */
import { beforeEach, expect, test, vi } from "vitest";
import type { ContentPack } from "./content-pack";
import { ContentPacks, installedCopy } from "./content-packs";

const said: string[] = [];
beforeEach(() => {
	// Emptied in place, because the stubs and the tests hold on to this one array.
	said.length = 0;
	vi.stubGlobal("NativeAudio", { speak: (text: string) => said.push(text) });
	vi.stubGlobal("HV_SERVER_CONFIG", { api: "https://play.test", assets: "https://play.test" });
	vi.stubGlobal("_hvContentRoot", "file:///content/");
});

const JUNO: ContentPack = { id: "juno", title: "Juno", path: "/content/juno.zip", bytes: 5, sha256: "new" };

// Click and reference sounds have no installed copy although "assets/audio/" has a root, since
// they are always packaged with the app.
test.each([
	["app:///assets/hv/maps/juno/juno.gat", "ROOT/maps/juno/juno.gat"],
	["assets/audio/03.mp3", "AUDIO/03.mp3"],
	["app:///assets/audio/click.mp3", undefined],
	["app:///assets/audio/skills/reference/ice.wav", undefined],
	["app:///assets/fonts/tahoma.ttf", undefined],
	["file:///assets/hv/maps/juno/juno.gat", undefined],
])("the installed copy of %s is %s", (path, copy) => {
	// Two prefixes fit the path of juno, and the expected copy comes from the one that stands
	// first, not from the longer one.
	const roots = new Map([
		["assets/hv/", "ROOT/"],
		["assets/hv/maps/", "LONGER/"],
		["assets/audio/", "AUDIO/"],
	]);
	expect(installedCopy(path, roots)).toBe(copy);
});

test("a pack is asked for once, and counts as installed when the host says so", async () => {
	// The receipt is the digest of an earlier archive. It differs from the pack's "new", so the
	// pack doesn't count as installed.
	vi.stubGlobal("_hvInstalledPacks", { juno: "old" });
	vi.stubGlobal("_hvAssetRoots", { "assets/audio/": "file:///old/" });
	const packs = new ContentPacks();
	expect(packs.isInstalled(JUNO)).toBe(false);
	// The second call comes while the first is still open and must join it: the host hears one
	// message, and both promises end with the one reply.
	const both = Promise.all([packs.install(JUNO), packs.install(JUNO)]);
	expect(said).toEqual([`__PACK__:${JSON.stringify({ ...JUNO, url: "https://play.test/content/juno.zip" })}`]);
	// A reply about a pack that nobody asked for here changes neither the progress nor the known
	// maps.
	packs.onNative({ id: "other", phase: "done", maps: ["geffen"] });
	expect([packs.progress!.phase, packs.hasMap("geffen")]).toEqual(["queued", false]);
	const assetRoots = { "assets/audio/": "file:///new/" };
	packs.onNative({ id: "juno", phase: "done", maps: ["juno"], audio: ["70.mp3"], assetRoots });
	await both;
	expect([packs.isInstalled(JUNO), packs.hasMap("juno"), packs.pending.size]).toEqual([true, true, 0]);
	// A track named in the reply is found under the content root, while a packaged path goes
	// through the asset roots, where the new root has replaced the old one for the same prefix.
	expect(packs.audioPath("70.mp3")).toBe("file:///content/audio/70.mp3");
	expect(packs.assetPath("app:///assets/audio/01.mp3")).toBe("file:///new/01.mp3");
});

test("an install that fails says why, and can be tried again", async () => {
	const packs = new ContentPacks();
	const first = packs.install(JUNO);
	packs.onNative({ id: "juno", phase: "error", message: "Ruang penuh." });
	await expect(first).rejects.toThrow("Ruang penuh.");
	// The failed install is no longer pending, so this call speaks to the host again. Nobody
	// answers it, hence the `void`.
	void packs.install(JUNO);
	expect(said).toHaveLength(2);
	vi.stubGlobal("_hvContentRoot", "");
	await expect(packs.install(JUNO)).rejects.toThrow("Pemasang pek tidak tersedia.");
});

test("an install that the host didn't take can be tried again", async () => {
	// Throws on the first call only; the second goes to the stub from `beforeEach` again.
	const speak = vi.spyOn(globalThis.NativeAudio!, "speak").mockImplementationOnce(() => {
		throw new Error("host");
	});
	const packs = new ContentPacks();
	await expect(packs.install(JUNO)).rejects.toThrow("Muat turun tidak dapat disambungkan. Cuba semula.");
	const again = packs.install(JUNO);
	expect(speak).toHaveBeenCalledTimes(2);
	packs.onNative({ id: "juno", phase: "done" });
	await again;
});

// The gateway's own message is passed on when it gives one. A pack with nothing but an id, a page
// instead of JSON and a broken connection all end in the general complaint.
test.each([
	[200, { success: true, pack: JUNO }, undefined],
	[200, { success: false, message: "Tiada pek." }, "Tiada pek."],
	[200, { success: true, pack: { id: "juno" } }, "Muat turun tidak dapat disambungkan. Cuba semula."],
	[500, "<html>", "Muat turun tidak dapat disambungkan. Cuba semula."],
	[0, "", "Muat turun tidak dapat disambungkan. Cuba semula."],
])("a map's pack is looked up at the gateway, which answers %s %o", async (status, body, trouble) => {
	const asked: string[] = [];
	const listeners = new Map<string, () => void>();
	const request = { readyState: 0, status, responseText: typeof body === "string" ? body : JSON.stringify(body) };
	const create = () =>
		Object.assign(request, {
			addEventListener: (type: string, listener: () => void) => listeners.set(type, listener),
			open: (method: string, url: string) => asked.push(`${method} ${url}`),
			// Answers at once, within `send`. Status 0 stands for a connection that failed, so
			// "error" is fired in place of "load".
			send: () => {
				request.readyState = 4;
				for (const type of ["readystatechange", status ? "load" : "error", "loadend"]) listeners.get(type)?.();
			},
		});
	vi.stubGlobal("HV_HTTP", { create });
	const packs = new ContentPacks();
	const ensured = packs.ensureMap("juno x");
	if (trouble) await expect(ensured).rejects.toThrow(trouble);
	else {
		// The host is spoken to only after the gateway's answer has been worked through. A "done"
		// given before that would find no install waiting for it.
		await vi.waitFor(() => expect(said).toHaveLength(1));
		packs.onNative({ id: "juno", phase: "done", maps: ["juno x"] });
		await ensured;
	}
	// The space in the name is escaped in the address, and the request is let go of after failures
	// too.
	expect([asked, packs.requests.size]).toEqual([["GET https://play.test/api/content/map?name=juno%20x"], 0]);
});
