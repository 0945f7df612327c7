// Answers of the gateway that come late, twice or not at all.

import { beforeEach, expect, test, vi } from "vitest";
import { publish } from "../shell/globals";
import { installAccountScreens } from "./install";

/**
 * One request that was sent. The test calls answer itself, and so decides when and in which order
 * the replies arrive.
 */
interface Asked {
	path: string;
	body: Record<string, unknown>;
	answer(status: number, body: unknown): void;
}
/**
 * In the order of sending: asked[0] is the oldest request and asked.at(-1) the newest.
 */
const asked: Asked[] = [];

/** As the platform's request object, it tells of one answer twice. */
class Request {
	readyState = 1;
	status = 0;
	responseText = "";
	private readonly heard: (() => void)[] = [];
	private path = "";
	/**
	 * The event type is ignored, so code that listens for two events is called twice for one
	 * answer.
	 */
	addEventListener(_type: string, listener: () => void): void {
		this.heard.push(listener);
	}
	open(_method: string, url: string): void {
		this.path = url.replace("https://gateway.test", "");
	}
	setRequestHeader(): void {}
	send(body?: string): void {
		asked.push({
			path: this.path,
			body: JSON.parse(body ?? "{}"),
			answer: (status, reply) => {
				// The state is set before any listener runs, as they read it from the request. A
				// reply of undefined turns into an empty text, which stands for an answer without
				// a body.
				Object.assign(this, { readyState: 4, status, responseText: JSON.stringify(reply) ?? "" });
				for (const listener of this.heard) listener();
			},
		});
	}
}

/**
 * The latest attempt to enter the world. It is not cleared between tests, so the test that expects
 * it to be undefined has to run before any other that enters.
 */
let entry: { id: number; success(character: object): void; failure(message: string, status: number): void };

beforeEach(() => {
	// Emptied in place, because the requests push into this same array.
	asked.length = 0;
	vi.spyOn(console, "log").mockImplementation(() => {});
	vi.spyOn(console, "error").mockImplementation(() => {});
	publish("HV_SERVER_CONFIG", {
		host: "gateway.test",
		api: "https://gateway.test",
	} as typeof globalThis.HV_SERVER_CONFIG);
	vi.stubGlobal("HV_HTTP", { create: () => new Request() });
	vi.stubGlobal("HV_GameNetwork", {
		addSessionHeader() {},
		enter: (id: number, success: () => void, failure: () => void) => (entry = { id, success, failure }),
	});
	// Comes after the globals are in place, and gives each test newly installed screens.
	installAccountScreens();
});

const characters = () => globalThis.HV_CharSelectUI!;
/**
 * Ids count from 1 by position, and null leaves a slot empty: list("New", null, "Third") holds the
 * ids 1 and 3 with a gap between them.
 */
const list = (...names: (string | null)[]) => ({
	success: true,
	characters: names.map((name, index) => name && { char_id: index + 1, name }),
});

test("only the newest list counts, and it chooses a character where none is", () => {
	characters().showScreen("charSelect", "seri", 7);
	characters().showScreen("charSelect");
	// Slot 1 is the empty one in the newest list, so the choice has to move to slot 0 when that
	// list arrives.
	characters().selectedCharIndex = 1;
	asked[1]!.answer(200, list("New", null, "Third"));
	// The older request is answered last, and its list must not replace the newer one.
	asked[0]!.answer(200, list("Old"));
	expect(characters().characters.map((one) => one?.name)).toEqual(["New", undefined, "Third"]);
	expect([characters().selectedCharIndex, characters().isLoading]).toEqual([0, false]);
	expect(asked[0]!.body).toEqual({ account_id: 7, username: "seri" });
});

// The refusals are a failed status without a body, a refusal with its own message, a body that is
// no object, and two whose account_id has a toString that can't be called. Turning such an id into
// text or a number throws, and that must end in the same message instead of an uncaught error.
test.each([
	[500, undefined, "Sambungan pelayan gagal (500)."],
	[200, { success: false, message: "Sesi tamat." }, "Sesi tamat."],
	[200, "no record", "Sambungan pelayan gagal (200)."],
	[
		200,
		{ success: true, characters: [{ name: "Seri", account_id: { toString: 1 } }] },
		"Sambungan pelayan gagal (200).",
	],
	[200, { ...list("Seri"), account_id: { toString: 1 } }, "Sambungan pelayan gagal (200)."],
])("a list that fails with %i %o keeps the characters and is told of", (status, reply, told) => {
	characters().showScreen("charSelect", "seri", 7);
	asked[0]!.answer(status, reply);
	expect(characters().listFailure).toBe(told);
	// A good list clears the failure text; the same failure once more must then leave the loaded
	// character selected.
	characters().fetchCharacters();
	asked[1]!.answer(200, list("A"));
	expect([characters().listFailure, characters().selected?.name]).toEqual(["", "A"]);
	characters().fetchCharacters();
	asked[2]!.answer(status, reply);
	expect(characters().selected?.name).toBe("A");
});

test("a refusal that comes late doesn't stand in the next question, and a deletion ends it", () => {
	const onResizeObservable = { add() {}, remove() {} };
	// Holds just enough of a screen for the window to be built and arranged without an engine.
	const screen = { getSize: () => ({ width: 1920, height: 1080 }), idealRatio: 1, addControl() {} };
	const scene = { getEngine: () => ({ onResizeObservable }) };
	characters().adt = { ...screen, getScene: () => scene, onDisposeObservable: { addOnce() {} } } as never;
	characters().buildDeleteConfirmModal();
	const modal = characters().deleteConfirmModal!;
	const press = (name: string): void => {
		const [button] = modal.getDescendants(false, (one) => one.name === name);
		// A tap is told as down and then up, so the test doesn't depend on which of the two the
		// button acts on.
		for (const does of ["Down", "Up"] as const) button![`onPointer${does}Observable`].notifyObservers({} as never);
	};
	characters().showScreen("charSelect", "seri", 7);
	asked[0]!.answer(200, list("A", "B", "C"));
	// Confirms a deletion, turns away before it is answered and opens the question for C. What it
	// returns is the deletion's request, still unanswered.
	const deleteAndTurnAway = (slot: number, name: string): Asked => {
		characters().showDeleteConfirmation(slot, name);
		press("YES, DELETEButton");
		press("CANCELButton");
		characters().selectSlot(2);
		characters().showDeleteConfirmation(2, "C");
		return asked.at(-1)!;
	};
	// Slots count from 0 in the code and from 1 for the player, so slot 2 reads as Slot 3.
	const question = "Padam watak 'C' daripada Slot 3?";
	deleteAndTurnAway(0, "A").answer(200, { success: false, message: "Gagal." });
	expect(characters().delPromptTxt!.text).toBe(question);
	// The deletion of B succeeds while the question for C stands open: the question closes, the
	// choice goes to A, and B leaves a gap so that C keeps its slot.
	deleteAndTurnAway(1, "B").answer(200, { success: true });
	expect([modal.isVisible, characters().selected?.name]).toEqual([false, "A"]);
	expect(characters().characters.map((one) => one?.name)).toEqual(["A", undefined, "C"]);
});

test("a character enters once; a refusal lets the player try again, a lost session leads to the log-in", async () => {
	const shown: string[] = [];
	// The login screen's methods are replaced by ones that only note what they were given, in
	// order.
	Object.assign(globalThis.HV_LoginUI!, {
		showScreen: (name: string) => shown.push(name),
		setLoginStatus: (text: string) => shown.push(text),
	});
	characters().showScreen("charSelect", "seri", 7);
	// No list has arrived yet, so there is no character to enter with and the network isn't asked.
	characters().enterSelectedCharacter();
	expect(entry).toBeUndefined();
	asked[0]!.answer(200, list("A", "B"));
	characters().selectSlot(1);
	let saved = (): void => {};
	// The promise stays open until saved() is called, which lets the test look at the moment when
	// entering still waits for the saving.
	vi.stubGlobal("GameplayTest", { finishSaving: () => new Promise<void>((done) => (saved = done)) });
	const entering = characters().enterSelectedCharacter();
	await Promise.resolve();
	expect(entry).toBeUndefined();
	saved();
	await entering;
	vi.stubGlobal("GameplayTest", undefined);
	const first = entry;
	expect(first.id).toBe(2);
	characters().selectSlot(0);
	// The first attempt hasn't been answered, so choosing another slot and entering again must not
	// start a second one.
	characters().enterSelectedCharacter();
	expect(entry).toBe(first);
	// A refusal with 400 only frees the player to try again, and the login screen hears nothing.
	// The 401 further down also sends the player there.
	first.failure("Penuh.", 400);
	expect([characters().isEnteringGame, shown]).toEqual([false, []]);
	await characters().enterSelectedCharacter();
	expect(entry.id).toBe(1);
	entry.failure("Sesi tamat.", 401);
	expect(shown).toEqual(["login", "Sesi tamat. Login semula selepas beberapa saat."]);
});

test("who turns to another character while the first is still being saved enters with that one", async () => {
	characters().showScreen("charSelect", "seri", 7);
	asked[0]!.answer(200, list("A", "B"));
	let saved = (): void => {};
	// Only the character with id 1 has to wait; for others there is nothing to wait for.
	const finishSaving = (id: number) => (id === 1 ? new Promise<void>((done) => (saved = done)) : undefined);
	vi.stubGlobal("GameplayTest", { finishSaving });
	const first = characters().enterSelectedCharacter();
	characters().showScreen("charSelect");
	asked[1]!.answer(200, list("A", "B"));
	characters().selectSlot(1);
	await characters().enterSelectedCharacter();
	// The first attempt wakes up after the second has already entered. It must notice that it is
	// out of date, or entry would end with id 1.
	saved();
	await first;
	expect(entry.id).toBe(2);
	vi.stubGlobal("GameplayTest", undefined);
});

// Each row gives the moment at which the login screen appears, if it does, and how often init and
// leave must then have been called.
test.each([
	["comes into the world", undefined, [1, 0]],
	["is let go when its player has gone back meanwhile", "before", [0, 1]],
	["stays outside when the map server's first words have ended the session", "after", [0, 0]],
])("a character that is let in %s", async (_, logIn, [enters, leaves]) => {
	vi.useFakeTimers();
	const init = vi.fn();
	const leave = vi.fn();
	vi.stubGlobal("GameplayTest", { init, finishSaving() {} });
	Object.assign(globalThis.HV_GameNetwork!, { leave, mapActive: true });
	Object.assign(characters(), { charSelectContainer: { isVisible: true } });
	characters().showScreen("charSelect", "seri", 7);
	asked[0]!.answer(200, list("A"));
	await characters().enterSelectedCharacter();
	// Going back before the network lets the character in: the late success must call leave, so
	// that the character doesn't stay in the world without a player.
	if (logIn === "before") globalThis.HV_LoginUI!.showScreen("login");
	entry.success({ name: "A" });
	if (logIn === "after") {
		// Here the session has already ended by itself, with mapActive false, so neither init nor
		// leave is due.
		Object.assign(globalThis.HV_GameNetwork!, { mapActive: false });
		globalThis.HV_LoginUI!.showScreen("login");
	}
	// What follows the success may wait on timers; the calls are counted only after these have
	// run.
	vi.runAllTimers();
	expect([init.mock.calls.length, leave.mock.calls.length]).toEqual([enters, leaves]);
	vi.useRealTimers();
	vi.stubGlobal("GameplayTest", undefined);
});

// Each row holds the name typed while the log-in is under way, the requests that must follow and
// the last status shown.
test.each([
	["melati", [["/api/chars", { account_id: 9, username: "seri" }]], "Log masuk berjaya!"],
	["", [], "Sila masukkan akaun dahulu!"],
])("whoever logged in as seri and changed the name to '%s' meanwhile", (typed, questions, told) => {
	const login = globalThis.HV_LoginUI!;
	let succeed = (_reply: object): void => {};
	Object.assign(globalThis.HV_GameNetwork!, {
		// Keeps the success callback, so that the name can be changed between connect() and the
		// answer.
		login: (_name: string, _password: string, success: typeof succeed) => (succeed = success),
	});
	Object.assign(login.loginData, { username: "seri", password: "Rahsia123" });
	const says = vi.spyOn(login, "setLoginStatus");
	login.connect();
	login.loginData.username = typed;
	succeed({ account_id: 9 });
	// The list is asked for under seri, the name that logged in, and not under the one typed
	// since. An emptied name asks for nothing.
	expect(asked.map(({ path, body }) => [path, body])).toEqual(questions);
	expect(says.mock.lastCall![0]).toBe(told);
});

test("an application that was given up or changed is answered no more", () => {
	const login = globalThis.HV_LoginUI!;
	const popup = vi.fn();
	login.showRegisterSuccessPopup = popup;
	const apply = (username: string): Asked => {
		Object.assign(login.regData, { username, password: "Rahsia123", email: "a@b.my" });
		login.handleApplyWorkflow();
		return asked.at(-1)!;
	};
	const first = apply("seri_1");
	// A second tap with unchanged values sends no further request.
	login.handleApplyWorkflow();
	expect(asked).toHaveLength(1);
	const second = apply("seri_2");
	// seri_1 was replaced by seri_2, so its good answer must not start a registration.
	first.answer(200, { available: true });
	expect(asked).toHaveLength(2);
	second.answer(200, { available: true });
	expect(asked.at(-1)!.path).toBe("/api/register");
	// Opening the form anew gives up the registration already sent; its success must not bring up
	// the popup.
	login.openRegisterModal();
	asked.at(-1)!.answer(200, { success: true });
	expect(popup).not.toHaveBeenCalled();
	apply("seri_3").answer(200, { available: true });
	// Changed while the registration is on its way. The answer, a 201 without a body, still counts
	// as success and puts the registered name back into the form.
	login.regData.username = "typed_since";
	asked.at(-1)!.answer(201, undefined);
	expect(login.regData.username).toBe("seri_3");
	expect(popup).toHaveBeenCalledExactlyOnceWith("seri_3", "a@b.my");
});
