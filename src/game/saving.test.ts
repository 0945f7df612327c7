/*
 * Checks how a character's state reaches the gateway and what becomes of it when the gateway
 * refuses, fails or stays silent. A fake request stores each body in `saves` and waits until the
 * test answers it with a status, so the test decides the order of events. Time is faked too: after
 * an answer, `settle` lets the promise callbacks run before anything is expected. `finishSaving`
 * is tested as the step before a character enters again, giving back what could not be saved.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import type { Gameplay } from "./gameplay";
import { quietWorld, standing } from "./quiet-world.fixture";
import type { CharacterSavePayload } from "./saving";

/** What the gateway was asked to save, each with a way to answer. */
let saves: { payload: CharacterSavePayload; session: string | undefined; answer(status: number): void }[];
let game: Gameplay;

/**
 * Does only as much as saving needs. It never times out or fails by itself; without an `answer` it
 * stays open for good.
 */
class Request {
	readyState = 0;
	status = 0;
	timeout = 0;
	session: string | undefined;
	heard: (() => void)[] = [];
	addEventListener(_: string, listener: () => void): void {
		// The event's name is ignored, so each listener rings on any answer.
		this.heard.push(listener);
	}
	open(): void {}
	setRequestHeader(name: string, value: string): void {
		if (name === "X-HV-Session") this.session = value;
	}
	send(body: string): void {
		saves.push({
			payload: JSON.parse(body),
			session: this.session,
			answer: (status) => {
				// State and status are set before the listeners ring, because they read them.
				// Status 0 is what a real request shows when the network failed.
				Object.assign(this, { readyState: 4, status });
				for (const listener of this.heard) listener();
			},
		});
	}
}

beforeEach(async () => {
	vi.useFakeTimers();
	vi.spyOn(console, "log").mockImplementation(() => {});
	vi.spyOn(console, "warn").mockImplementation(() => {});
	saves = [];
	vi.stubGlobal("XMLHttpRequest", Request);
	vi.stubGlobal("HV_SERVER_CONFIG", { api: "https://gateway" });
	vi.stubGlobal("HV_GameNetwork", {
		token: "token",
		// Reads the token at the time of the call, so a test can log in anew by changing it.
		addSessionHeader: (request: Request) => request.setRequestHeader("X-HV-Session", globalThis.HV_GameNetwork!.token!),
	});
	// Imported after the globals are stubbed. Later tests get the same module back, so anything it
	// kept at its top level would last between them.
	const { installSaving } = await import("./saving");
	game = quietWorld(installSaving);
	game.charId = 7;
	game.playerMesh = standing();
	game.characterState = { persist: vi.fn() } as never;
});

afterEach(() => {
	vi.unstubAllGlobals();
	vi.useRealTimers();
});

const save = (zeny: number): void => {
	game.charZeny = zeny;
	game.saveCharacterProgress();
};
/**
 * Advancing by 0 ms runs waiting promise callbacks without bringing later timers closer.
 */
const settle = (): Promise<unknown> => vi.advanceTimersByTimeAsync(0);
const money = (): number[] => saves.map(({ payload }) => payload.zeny);

it("sends one state at a time, under the session, and of those that waited only the newest", async () => {
	for (const zeny of [1, 2, 3]) save(zeny);
	// The first save goes out within the call itself; 2 is then replaced by 3 while the answer is
	// awaited.
	expect(money()).toEqual([1]);
	expect(saves[0]!.session).toBe("token");
	saves[0]!.answer(200);
	await settle();
	expect(money()).toEqual([1, 3]);
});

it("keeps a state that could not be saved until the next try", async () => {
	save(1);
	saves[0]!.answer(0);
	await settle();
	// A failure brings no immediate second try; `finishSaving` makes it.
	expect(money()).toEqual([1]);
	const back = game.finishSaving(7);
	expect(money()).toEqual([1, 1]);
	saves[1]!.answer(200);
	expect(await back).toEqual({});
	await game.finishSaving(7);
	expect(saves).toHaveLength(2);
});

it("gives what the gateway would not take to the next entry, so that nothing is played twice", async () => {
	game.serverCharacter = true;
	save(9);
	saves[0]!.answer(500);
	await settle();
	const back = game.finishSaving(7);
	saves[1]!.answer(500);
	// The state comes back under the character record's names, such as `hp` and `str`.
	expect(await back).toMatchObject({ zeny: 9, hp: game.charHp, location: "dovezave", str: game.charStr });
});

it("gives nobody back the points of a stat whose raise could not be saved", async () => {
	Object.assign(game, { serverCharacter: true, charStr: 2, charStatusPoints: 8 });
	save(1);
	saves[0]!.answer(0);
	await settle();
	const back = game.finishSaving(7);
	saves[1]!.answer(0);
	// Stat and points come back as a pair; the raised stat with the old points would be a free
	// raise.
	expect(await back).toMatchObject({ str: 2, statusPoints: 8 });
});

it("is kept on this device at once, and ends with its log-in: the player reads it, and nothing more is saved", async () => {
	game.startAutoSave();
	const { persist } = game.characterState!;
	save(1);
	expect(persist).toHaveBeenCalledOnce();
	saves[0]!.answer(401);
	await settle();
	expect(game.handleServerDisconnect).toHaveBeenCalledExactlyOnceWith("Sambungan pelayan gagal (401).");
	save(2);
	// A minute passes so that the automatic saving would have had time to run.
	await vi.advanceTimersByTimeAsync(60_000);
	expect(saves).toHaveLength(1);
	expect(persist).toHaveBeenCalledOnce();
});

it("leaves what waits behind when the same account logs in anew", async () => {
	save(1);
	saves[0]!.answer(0);
	await settle();
	globalThis.HV_GameNetwork!.token = "later";
	// The state belonged to the old token, so it is neither sent under the new one nor given back.
	expect(await game.finishSaving(7)).toEqual({});
	expect(saves).toHaveLength(1);
	save(3);
	expect([saves[1]!.payload.zeny, saves[1]!.session]).toEqual([3, "later"]);
});

it("lets a character enter at last when the gateway never answers", async () => {
	save(1);
	let entered = false;
	void game.finishSaving(7).then(() => {
		entered = true;
	});
	// The wait ends at exactly 15 seconds, checked one millisecond before and at the limit.
	await vi.advanceTimersByTimeAsync(14_999);
	expect(entered).toBe(false);
	await vi.advanceTimersByTimeAsync(1);
	expect(entered).toBe(true);
});
