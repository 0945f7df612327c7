// Maps that are built while the player still looks at the list of characters.

import { NullEngine } from "@babylonjs/core/Engines/nullEngine";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { Scene } from "../engine/core";
import type { MapLoadResult } from "../maps/map";
import { mapLoader } from "../maps/map-loader";
import { installForesight } from "./foresight";
import type { Gameplay } from "./gameplay";
import { loadedMap, quietWorld } from "./quiet-world.fixture";
import { installWorld } from "./scenery";

let game: Gameplay;
let read: string[];
const brought = new Map<string, MapLoadResult>();

beforeEach(() => {
	vi.useFakeTimers();
	vi.stubGlobal("hvScene", new Scene(new NullEngine()));
	read = [];
	// An attempt is noted in `read` before it can fail, so a failed one counts too. prt_fild08
	// fails just as the very first read of a test; as the second it arrives.
	vi.spyOn(mapLoader, "loadMap").mockImplementation(async (_, map) => {
		read.push(map);
		if (read.length === 1 && map === "prt_fild08") throw new Error("damaged");
		brought.set(map, loadedMap());
		return brought.get(map)!;
	});
	game = quietWorld(installWorld, installForesight);
	game.isLoaded = false;
});
afterEach(() => {
	globalThis.hvScene.getEngine().dispose();
	vi.restoreAllMocks();
	vi.unstubAllGlobals();
	vi.useRealTimers();
});

async function lookAt(...maps: string[]): Promise<void> {
	// The looks follow one another with no time between them, so a later one clears the timer of
	// the one before and the last map is begun. The 1000 ms outlast the 250 ms that a look must
	// last.
	for (const location of maps) game.expectCharacter({ char_id: 1, name: "Seri", location });
	await vi.advanceTimersByTimeAsync(1000);
}
const isReleased = (map: string): boolean => vi.mocked(brought.get(map)!.terrainMesh!.dispose).mock.calls.length > 0;

it("has the map of the character that was looked at last, once, for whoever comes for it", async () => {
	await lookAt("prt_fild08", "dovezave.gat");
	await lookAt("dovezave");
	expect(read).toEqual(["dovezave"]);
	expect(game.takeExpected("prt_fild08")).toBeUndefined();
	expect(await game.takeExpected("dovezave")).toBe(brought.get("dovezave"));
	expect(game.takeExpected("dovezave")).toBeUndefined();
	// Taking the map has handed it over, so nothing is left here to dispose of. Disposal hangs on
	// a promise; the step of 0 ms lets it run before the check.
	game.forgetExpected();
	await vi.advanceTimersByTimeAsync(0);
	expect(isReleased("dovezave")).toBe(false);
});

it("releases what another choice, or a world that is live, has no use for", async () => {
	await lookAt("dovezave");
	await lookAt("prt_fild08");
	expect([read, isReleased("dovezave")]).toEqual([["dovezave", "prt_fild08"], true]);
	game.forgetExpected();
	await vi.advanceTimersByTimeAsync(0);
	expect(isReleased("prt_fild08")).toBe(true);
});

it("reads a map again that could not be had the first time", async () => {
	await lookAt("prt_fild08");
	// The first read failed before anybody came for it; takeExpected catches that and calls
	// loadMap a second time.
	expect(await game.takeExpected("prt_fild08")).toBe(brought.get("prt_fild08"));
	expect(read).toEqual(["prt_fild08", "prt_fild08"]);
});

it("fetches nothing from elsewhere, and nothing that stands already", async () => {
	game.loadedMap = "dovezave";
	await lookAt("payon");
	await lookAt("dovezave");
	expect(read).toEqual([]);
});

it("builds bit by bit what every character needs, until one enters", async () => {
	let bits = 0;
	// Bits come 20 ms apart from 250 ms on, so about 38 are built in the first 1000 ms. A count
	// below 100 proves that the loading flag ended the work, not a lack of bits.
	game.buildNext = () => ++bits < 100;
	await lookAt("dovezave");
	expect(bits).toBeGreaterThan(1);
	game.isGameplayLoading = true;
	const built = bits;
	await vi.advanceTimersByTimeAsync(1000);
	expect([built < 100, bits]).toEqual([true, built]);
});
