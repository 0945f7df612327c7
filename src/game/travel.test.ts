/*
 * Plays journeys between maps, and entering again with a character, on a quiet world whose map
 * loads are held open until a test settles them. A test starts a journey, finds its load in
 * `loads` by map name, delivers or refuses it, and then checks which map the world shows. The fake
 * clock and `loads` are set up anew before each test.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import type { MapLoadResult } from "../maps/map";
import { mapLoader } from "../maps/map-loader";
import { installCamera } from "./camera";
import type { Gameplay } from "./gameplay";
import { installLoadGate } from "./load-gate";
import { installPortals } from "./portals";
import { loadedMap, meadow, quietWorld, standing } from "./quiet-world.fixture";
import { installWorld } from "./scenery";
import { installStart } from "./start";
import { installTravel } from "./travel";
import { installVisibility } from "./visibility";
import { installWalking } from "./walking";

let game: Gameplay;
/** Maps being loaded, each to be delivered or refused by the test. */
const loads = new Map<string, { done(result: MapLoadResult): void; failed(reason: Error): void }>();

beforeEach(() => {
	// The fake clock lets a test jump over the ten minutes that `loadInTime` waits; it also runs
	// on by itself, so awaiting something that hangs on a timer doesn't stall.
	vi.useFakeTimers({ shouldAdvanceTime: true });
	for (const channel of ["log", "warn", "error"] as const) vi.spyOn(console, channel).mockImplementation(() => {});
	loads.clear();
	// `switchMap` awaits nothing before it asks for the map, so the entry is there as soon as the
	// call returns. Another load of the same map replaces it.
	vi.spyOn(mapLoader, "loadMap").mockImplementation(
		(_, map) => new Promise((done, failed) => loads.set(map, { done, failed })),
	);
	game = quietWorld(
		installWorld,
		installCamera,
		installWalking,
		installPortals,
		installLoadGate,
		installTravel,
		installVisibility,
		installStart,
	);
	game.scene = { meshes: [] } as never;
	game.playerMesh = standing();
	// Creatures come at once.
	game.spawnMonstersForMap = async (map) => {
		game.completeGameplayLoadPart("mobs", map ?? null, game.loadingGeneration);
	};
});

afterEach(() => {
	vi.restoreAllMocks();
	vi.unstubAllGlobals();
	vi.useRealTimers();
});

/**
 * For journeys whose promise the test doesn't hold, such as those begun by a portal or by `init`.
 */
const settle = (): Promise<unknown> => vi.advanceTimersByTimeAsync(0);

async function standOn(map: string): Promise<void> {
	const arrival = game.switchMap(map, 10, 10);
	// Delivered before the await, or the arrival would hang until the time limit.
	loads.get(map)!.done(loadedMap());
	expect(await arrival).toBe(true);
	expect(game).toMatchObject({ currentMap: map, loadedMap: map, isLoaded: true, isWarping: false });
}

describe("going from map to map", () => {
	// The first case is refused by the loader and the last by the timer at exactly 600,000 ms. The
	// two between load well but fail in `landingCell`, before `installMap` touches the old world.
	it.each<[string, () => void]>([
		["can't be read", () => loads.get("izlude")!.failed(new Error("404"))],
		["has no ground", () => loads.get("izlude")!.done({ gat: meadow() })],
		["has nowhere to stand", () => loads.get("izlude")!.done(loadedMap(meadow(() => false)))],
		["never comes", () => vi.advanceTimersByTime(600_000)],
	])("keeps the old world when the new map %s", async (_, happens) => {
		await standOn("dovezave");
		const ground = game.groundMeshes;
		const arrival = game.switchMap("izlude");
		expect(game.isLoaded).toBe(false);
		happens();
		expect(await arrival).toBe(false);
		expect(game).toMatchObject({ currentMap: "dovezave", groundMeshes: ground, isLoaded: true, isWarping: false });
		expect(game.spawnNotificationPopup).toHaveBeenCalledWith(
			"Map izlude belum tersedia. Kekal di dovezave.",
			"#facc15",
		);
	});

	it("lets the later of two journeys win, and releases what the earlier one brings", async () => {
		await standOn("dovezave");
		const first = game.switchMap("izlude");
		const second = game.switchMap("payon");
		const late = loadedMap();
		loads.get("payon")!.done(loadedMap());
		expect(await second).toBe(true);
		// By now the earlier journey's stamp no longer holds: `loadInTime` releases the result and
		// rejects, and `switchMap` skips `stayOn`, which would have put the world back on the old
		// map.
		loads.get("izlude")!.done(late);
		expect(await first).toBe(false);
		expect(game).toMatchObject({ currentMap: "payon", isLoaded: true });
		expect(late.terrainMesh!.dispose).toHaveBeenCalled();
	});

	it("does not get stuck in a portal that leads nowhere", async () => {
		await standOn("dovezave");
		game.handleWarpPortal({ targetMap: "No.Such" } as never);
		expect(game.isWarping).toBe(false);
		game.handleWarpPortal({ targetMap: "payon", targetX: 1, targetY: 1 } as never);
		expect(game.isWarping).toBe(true);
		loads.get("payon")!.done(loadedMap());
		await settle();
		expect(game.currentMap).toBe("payon");
	});
});

describe("entering again", () => {
	// The place 30, 40 differs from the 10, 10 of `standOn`, so a check can tell whose place was
	// used.
	const enter = (location: string, network = false): void =>
		game.init({} as never, {} as never, { char_id: 7, name: "Mira", location, lastX: 30, lastY: 40, network });

	beforeEach(() => {
		game.recalculateStats = () => {};
		game.defaultHotkeys = () => [];
	});

	it("reads nothing when the character's map still stands", async () => {
		await standOn("payon");
		loads.clear();
		// Blanks, capitals and the ending must not make the same map look like another one.
		enter(" PAYON.gat ");
		await settle();
		expect(loads.size).toBe(0);
		expect(game).toMatchObject({ isLoaded: true, charLastX: 30, charLastY: 40 });
	});

	it("loads a map whose first load failed, instead of showing what isn't there", async () => {
		game.currentMap = "payon";
		enter("payon");
		loads.get("payon")!.failed(new Error("cut off"));
		await settle();
		// `isLoaded` is true even after the failure, so only `loadedMap` tells that the map really
		// stands.
		expect(game).toMatchObject({ loadedMap: null, isLoaded: true });
		enter("payon");
		loads.get("payon")!.done(loadedMap());
		await settle();
		expect(game).toMatchObject({ loadedMap: "payon", isLoaded: true });
	});

	it("loads a map again whose models were still being placed when the last character left", async () => {
		await standOn("dovezave");
		// Models that never arrive hold `furnishMap` before it sets `loadedMap`, though
		// `currentMap` is already the new map. The `rsw` below is needed to get that far.
		vi.spyOn(mapLoader, "spawnPlazaObjects").mockReturnValue(new Promise(() => {}));
		void game.switchMap("payon", 1, 1);
		loads.get("payon")!.done({ ...loadedMap(), rsw: {} as never });
		await settle();
		expect(game.currentMap).toBe("payon");
		game.stay.begin();
		loads.clear();
		enter("payon");
		expect([...loads.keys()]).toEqual(["payon"]);
	});

	it("ends the session when a map server drives the world and its map can't be had", async () => {
		await standOn("dovezave");
		const fail = vi.fn();
		vi.stubGlobal("HV_GameNetwork", { mapActive: true, fail });
		game.followsMapServer = true;
		enter("payon", true);
		loads.get("payon")!.failed(new Error("gone"));
		await settle();
		expect(fail).toHaveBeenCalledExactlyOnceWith("Peta gagal dimuatkan: payon");
	});

	it("saves the character's own place as long as only another map can be shown", async () => {
		await standOn("dovezave");
		enter("payon");
		// Saving dovezave here would lose the character's real place while payon is still loading.
		expect(game.placeToSave()).toEqual({ map: "payon", x: 30, y: 40 });
		loads.get("payon")!.failed(new Error("gone"));
		await settle();
		expect(game).toMatchObject({ currentMap: "dovezave", isLoaded: true });
		expect(game.placeToSave()).toEqual({ map: "payon", x: 30, y: 40 });
		// A completed journey clears `unreachedPlace`, so from here on the cell stood on is saved.
		await standOn("izlude");
		expect(game.placeToSave()).toEqual({ map: "izlude", x: 10, y: 10 });
	});
});
