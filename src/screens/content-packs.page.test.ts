// The splash that waits for the starter packs, and the panel of further regions, with a host that answers as told.

import { afterAll, beforeAll, beforeEach, expect, test, vi } from "vitest";
import { fontAdvances } from "../data/font-advances";
import { FreeCamera, Scene, Vector3 } from "../engine/core";
import { type AdvancedDynamicTexture, type Control, Rectangle } from "../engine/gui";
import { createScreen } from "../engine/screen";
import { createEngine } from "../engine/start";
import type { ContentPack } from "../shell/content-pack";
import { publish } from "../shell/globals";
import { installContentPacks } from "./content-packs";
import type { LoginScreen } from "./login";

const canvas = document.createElement("canvas");
let scene: Scene;
/**
 * The ids of the packs requested from the host, in order. Repeats are kept, since a retry shows up
 * as a second entry.
 */
const asked: string[] = [];

beforeAll(() => {
	canvas.style.cssText = "width:1280px;height:800px";
	document.body.append(canvas);
	scene = new Scene(createEngine());
	// A Babylon scene cannot render without a camera; nothing here looks through it otherwise.
	new FreeCamera("camera", Vector3.Zero(), scene);
});
beforeEach(() => {
	// Emptied in place, as the tests and the fake host share this one array.
	asked.length = 0;
	globalThis._hvContentRoot = "app:///content/";
	// A request reaches the host as spoken text: a "__PACK__:" prefix followed by JSON. The fake
	// records the id and answers nothing, so each test plays the host's replies itself through
	// `onNative`.
	const speak = (text: string): void => void asked.push(JSON.parse(text.replace("__PACK__:", "")).id);
	publish("NativeAudio", { speak } as unknown as NativeAudio);
	publish("HV_FONT_ADVANCES", fontAdvances);
	publish("HV_SERVER_CONFIG", { api: "https://play.test", assets: "https://play.test" } as never);
	installContentPacks();
});
afterAll(() => scene.getEngine().dispose());

/**
 * The default size is expected to read "17 MB", which holds for megabytes of a million bytes:
 * 16.97 rounds to 17, whereas units of 1,048,576 would give 16. The hash is the id with "!" added,
 * so a receipt is easy to write by hand.
 */
const pack = (id: string, bytes = 16_969_285): ContentPack => ({ id, title: id, path: "/x", bytes, sha256: `${id}!` });
const packs = () => globalThis.HV_ContentPacks!;
/**
 * Sends both halves of a press, because the handler bound in the panel test listens for the
 * release.
 */
const press = (control: Control): void => {
	control.onPointerDownObservable.notifyObservers({} as never);
	control.onPointerUpObservable.notifyObservers({} as never);
};

test("the splash stands until every starter pack is there, and a failed one can be tried again", async () => {
	globalThis.HV_STARTER_MANIFEST = [pack("maps"), pack("audio")];
	// This receipt equals the hash that `pack("maps")` carries, so the pack counts as installed.
	// Hence only "audio" is requested below.
	packs().receipts.set("maps", "maps!");
	const since = performance.now();
	// Not awaited, since it settles only after the host's "done" further down. The splash is
	// looked up on the next line, so it has to exist as soon as the call returns.
	const started = packs().ensureStarter(scene);
	const splash = scene.textures.find(({ name }) => name === "STARTER_PACKS_UI") as AdvancedDynamicTexture;
	const retry = splash.getControlByName("starterRetry")!;
	const says = (): string | undefined => packs().bootstrapStatus?.text;
	packs().onNative({ id: "audio", phase: "download", percent: 40 });
	expect(says()).toBe("audio\nDownload 40%\nDownload boleh disambung jika terputus.");
	expect(retry.isVisible).toBe(false);
	packs().onNative({ id: "audio", phase: "error", message: "Terputus." });
	await vi.waitFor(() => expect(retry.isVisible).toBe(true));
	expect(says()).toBe("Terputus.\nTekan sambung untuk cuba lagi.");
	press(retry);
	// The second "audio" is the retry. Waiting for it matters: "done" must answer the new request,
	// not the one that failed.
	await vi.waitFor(() => expect(asked).toEqual(["audio", "audio"]));
	packs().onNative({ id: "audio", phase: "done" });
	await started;
	// The host answers at once here, yet the splash is expected to stay for about a second.
	expect(performance.now() - since).toBeGreaterThan(990);
	expect(scene.textures).not.toContain(splash);
	expect(says()).toBeUndefined();
});

test("the panel pages through the regions, and fetches one at a time", async () => {
	// Six packs against five rows, the smallest number that needs a second page.
	const catalog = { success: true, packs: ["a", "b", "c", "d", "e", "f"].map((id) => pack(id)) };
	vi.spyOn(packs(), "get").mockResolvedValue(catalog);
	const bindResponsiveButton = (control: Control, action: () => void): void => {
		control.onPointerUpObservable.add(action);
	};
	packs().buildUI({ adt: createScreen("login", scene), bindResponsiveButton } as unknown as LoginScreen);
	// Hidden rows are left out, so the length is the number of regions on the current page.
	const rows = () => packs().rows!.flatMap(({ button, label }) => (button.isVisible ? label.text : []));
	const pager = packs().pagerText!;
	await vi.waitFor(() => expect(rows()).toHaveLength(5));
	expect([rows()[0], pager.text]).toEqual(["a\nDownload 17 MB", "Pek 1 / 2  (Next)"]);
	press(pager.parent!);
	expect([rows(), pager.text]).toEqual([["f\nDownload 17 MB"], "Pek 2 / 2  (Next)"]);
	press(packs().rows![0]!.button);
	// Wraps from page 2 back to page 1, where the second row is "b". Pressing that row while "f"
	// is still being fetched must request nothing, so `asked` stays at "f".
	press(pager.parent!);
	press(packs().rows![1]!.button);
	expect(asked).toEqual(["f"]);
	packs().onNative({ id: "f", phase: "error", message: "Ruang storan penuh." });
	await vi.waitFor(() => expect(packs().status!.text).toBe("Ruang storan penuh."));
	// The same press that was ignored before now goes through, because the error has ended the
	// fetch of "f".
	press(packs().rows![1]!.button);
	packs().onNative({ id: "b", phase: "done", percent: 100 });
	expect([asked, rows()[1], packs().status!.text]).toEqual([
		["f", "b"],
		"b\nSudah dipasang",
		"Pek siap dipasang\n100%",
	]);
	// "b" is installed by now, so this press must not add a third request; the length of 2 below
	// checks it.
	press(packs().rows![1]!.button);
	// Shortens the very array the panel was given, while `packPage` still points at the second
	// page. Rendering has to fall back to the one page left instead of showing empty rows.
	catalog.packs.length = 2;
	packs().packPage = 1;
	packs().render();
	expect([asked.length, rows().length, pager.text]).toEqual([2, 2, "Pek 1 / 1  (Next)"]);
});

test("the log-in window makes room for the panel, and takes its place again when the phone is held upright", () => {
	const turn = (width: number, height: number): void => {
		canvas.style.cssText = `width:${width}px;height:${height}px`;
		// Changing the canvas style alone does not tell the engine; `resize` makes it take up the
		// new size, on which the arrangement depends.
		scene.getEngine().resize();
	};
	vi.spyOn(packs(), "get").mockResolvedValue({ packs: [pack("a")] });
	const loginContainer = new Rectangle();
	turn(844, 390);
	packs().buildUI({ adt: createScreen("login", scene), loginContainer, bindResponsiveButton() {} } as never);
	expect(loginContainer.leftInPixels).toBeLessThan(-200);
	turn(390, 844);
	expect(loginContainer.leftInPixels).toBe(0);
	// A tablet, whose screen counts as 1180 wide.
	turn(768, 1024);
	// The left edge of a centred window 1140 wide: half the screen, plus its shift, less half its
	// scaled width. Unshifted at full scale that is 590 - 570 = 20. A result above 0 means the
	// window does not run off the left side.
	expect(1180 / 2 + loginContainer.leftInPixels - (1140 * loginContainer.scaleX) / 2).toBeGreaterThan(0);
	// Puts the shared canvas back to the size `beforeAll` gave it.
	turn(1280, 800);
});
