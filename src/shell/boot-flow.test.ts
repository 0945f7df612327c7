/*
 * Runs the whole boot flow with the host and the game's modules replaced by stubs, several of
 * which fail, and checks that the log-in screen still opens. Console lines and the opening itself
 * go into one list, so their order can be compared.
 */
import { afterEach, expect, test, vi } from "vitest";
import { readBytes } from "../engine/files";
import { runBootFlow } from "./boot-flow";
import { publish } from "./globals";

vi.mock("../engine/files", () => ({ readBytes: vi.fn() }));

afterEach(() => vi.unstubAllGlobals());

test("the log-in screen opens though a font, the data and the music are missing", async () => {
	const registered: string[] = [];
	const happened: string[] = [];
	vi.mocked(readBytes).mockImplementation(async (path) => {
		// One of the four typefaces can't be read, so the other three must still be registered, in
		// their order.
		if (path.includes("rajdhani")) throw new Error("missing");
		return new ArrayBuffer(1);
	});
	for (const level of ["log", "error", "warn"] as const)
		vi.spyOn(console, level).mockImplementation((...said) => void happened.push(said.join(" ")));
	vi.stubGlobal("_native", { Canvas: { loadTTFAsync: async (name: string) => void registered.push(name) } });
	vi.stubGlobal("hvScene", {});
	vi.stubGlobal("HV_EquipmentSprites", { loadData: () => Promise.reject(new Error("no manifest")) });
	// Rejects with a bare string, not an `Error`, which the flow has to bear as well.
	vi.stubGlobal("HV_AudioManager", { preloadCoreBgm: () => Promise.reject("mute") });
	publish("HV_LoginUI", { init: () => happened.push("opened") } as unknown as typeof globalThis.HV_LoginUI & object);
	await runBootFlow();
	expect(registered).toEqual(["TahomaBold", "Tahoma", "ShareTechMono"]);
	// The lines about loaded fonts come earlier and are cut off. No `HV_SkillEffects` is set here,
	// so the call on it throws; the engine words that message, and only its prefix is compared.
	expect(happened.slice(-5)).toEqual([
		expect.stringMatching(/^\[HV_EFFECT\] /),
		"[HV_EQUIPMENT] no manifest",
		"[HV_AUDIO] Error initializing title audio: mute",
		"[GAME] Starting Standalone Halvane Online (HV_LoginUI)...",
		"opened",
	]);
	expect(globalThis.hvScene.clearColor.asArray()).toEqual([0.05, 0.08, 0.14, 1]);
});
