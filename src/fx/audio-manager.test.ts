/*
 * Checks the audio manager against a fake host and against file reads that finish only on command,
 * then checks MP3 lengths on hand-built bytes. The host notes its calls in `asked`, and each
 * pending read waits in `reads` until a test lets it arrive. A test can thus interleave loads,
 * stops and new requests, and compare the exact host calls.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { readBytes } from "../engine/files";
import { publish } from "../shell/globals";
import { AudioManager } from "./audio-manager";
import { getMp3DurationMs } from "./mp3-duration";

vi.mock("../engine/files", () => ({ readBytes: vi.fn() }));

const asked: string[] = [];
const reads: { path: string; arrive(): void }[] = [];
let audio: AudioManager;

beforeEach(() => {
	vi.spyOn(console, "log").mockImplementation(() => {});
	vi.useFakeTimers({ now: 1000 });
	asked.length = reads.length = 0;
	audio = new AudioManager();
	publish("HV_SERVER_CONFIG", { assets: "https://gateway.test" } as typeof globalThis.HV_SERVER_CONFIG);
	publish("NativeAudio", {
		speak() {},
		loadSound: (id) => void asked.push(`load ${id}`),
		play: (id, volume, loop) => void asked.push(`play ${id} ${volume}${loop ? " loop" : ""}`),
		// Stops leave no entry, so the expected lists hold only loads, plays and unloads.
		stop() {},
		unloadSound: (id) => void asked.push(`unload ${id}`),
	});
	vi.mocked(readBytes).mockImplementation(
		(path) => new Promise((done) => reads.push({ path, arrive: () => done(new ArrayBuffer(8)) })),
	);
});

/**
 * The read must already be pending. Advancing by zero runs the promise callbacks behind it, so its
 * host calls are noted on return.
 */
async function arrive(path: string): Promise<void> {
	reads.find((read) => read.path === path)!.arrive();
	await vi.advanceTimersByTimeAsync(0);
}

test("an effect overlaps itself, but doesn't pile up within a moment", () => {
	audio.registerVoicePool("hit", new ArrayBuffer(1));
	asked.length = 0;
	// The calls fall at 0, 10, 45, 95 and 145 ms. The one at 10 is dropped without restarting the
	// 40 ms pause, so 45 still plays; the fourth play wraps round to `_v0`.
	for (const wait of [0, 10, 35, 50, 50]) {
		vi.advanceTimersByTime(wait);
		audio.playSFX("hit");
	}
	expect(asked).toEqual(["hit_v0", "hit_v1", "hit_v2", "hit_v0"].map((voice) => `play ${voice} 0.2`));
	asked.length = 0;
	for (const volume of [0.5, -1, 0.1]) audio.playSFX("hit", volume, 0);
	expect(asked.map((one) => one.split(" ")[2])).toEqual(["0.2", "0", "0.1"]);
});

test("only the track that was asked for last plays, once, and the others are let go", async () => {
	audio.playBGM("08.mp3");
	// Both names resolve to the same track, so this call returns early and adds no read.
	audio.playBGM("dovezave_bgm.mp3");
	audio.playBGM("14.mp3");
	expect(reads.map((read) => read.path)).toEqual([
		"app:///assets/audio/dovezave_bgm.mp3",
		"https://gateway.test/hv_bgm/14.mp3",
	]);
	// The late track still reaches the host, and is unloaded once its callback sees that another
	// is current.
	await arrive("app:///assets/audio/dovezave_bgm.mp3");
	await arrive("https://gateway.test/hv_bgm/14.mp3");
	expect(asked).toEqual(["load dovezave_bgm.mp3", "unload dovezave_bgm.mp3", "load 14.mp3", "play 14.mp3 0.2 loop"]);
	audio.stopBGM();
	expect(asked.at(-1)).toBe("unload 14.mp3");
});

test("a track that is asked for twice while it loads starts once, and one that failed is read for the next map", async () => {
	audio.playBGM("14.mp3");
	audio.stopBGM();
	// Joins the pending load. Both callbacks run, but only the newest request number plays.
	audio.playBGM("14.mp3");
	await arrive("https://gateway.test/hv_bgm/14.mp3");
	expect(asked).toEqual(["load 14.mp3", "play 14.mp3 0.2 loop"]);

	vi.spyOn(console, "error").mockImplementation(() => {});
	// The rejection bypasses the recording mock, so this attempt never enters `reads`.
	vi.mocked(readBytes).mockRejectedValueOnce(new Error("no line"));
	audio.playBGM("15.mp3");
	await vi.advanceTimersByTimeAsync(0);
	// The host may have it by itself.
	expect(asked.at(-1)).toBe("play 15.mp3 0.2 loop");
	audio.playBGM("15.mp3");
	expect(reads).toHaveLength(1);
	audio.stopBGM();
	audio.playBGM("15.mp3");
	await arrive("https://gateway.test/hv_bgm/15.mp3");
	expect(asked.slice(-2)).toEqual(["load 15.mp3", "play 15.mp3 0.2 loop"]);
});

test("the title music that arrives after a map's track stays silent", async () => {
	audio.playTitleBGM();
	audio.playBGM("08.mp3");
	await arrive("app:///assets/audio/hv_title.mp3");
	expect(asked).toEqual(["load hv_title.mp3"]);
	audio.playTitleBGM();
	expect(asked.at(-1)).toBe("play hv_title.mp3 0.2 loop");
});

test("a sound that the host was never given is not unloaded there", () => {
	audio.unloadSound("stranger.mp3");
	expect(asked).toEqual([]);
});

function mp3(length: number, at: number, tag?: { frames: number; mono: boolean }): Uint8Array {
	const bytes = new Uint8Array(length);
	bytes.set([0xff, 0xfb, 0x90, tag?.mono ? 0xc0 : 0], at);
	if (tag) {
		// The tag follows the 4-byte header and the side information, which is shorter for mono.
		const info = at + 4 + (tag.mono ? 17 : 32);
		bytes.set([...new TextEncoder().encode("Info"), 0, 0, 0, 1, 0, 0, tag.frames >> 8, tag.frames & 255], info);
	}
	return bytes;
}

test("an MP3's length comes from its frame count, else from its rate", () => {
	expect(getMp3DurationMs(mp3(31, 0))).toBe(0);
	expect(getMp3DurationMs(mp3(16_000, 0))).toBe(1000);
	// 383 frames of 1152 samples at 44,100 Hz last 10,005 ms.
	expect(getMp3DurationMs(mp3(16_000, 0, { frames: 383, mono: true }))).toBe(10_005);
	expect(getMp3DurationMs(mp3(16_000, 0, { frames: 383, mono: false }))).toBe(10_005);
	const tagged = mp3(16_000 + 210, 210);
	// Size bytes carry seven bits each: 1 * 128 + 72 = 200, plus the 10-byte tag header, puts the
	// first frame at 210.
	tagged.set([0x49, 0x44, 0x33, 4, 0, 0, 0, 0, 1, 72]);
	expect(getMp3DurationMs(tagged)).toBe(1000);
});
