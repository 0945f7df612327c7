// A window that is only described stands well on every screen, and changes no more than what its author describes anew.

import { afterAll, afterEach, beforeAll, beforeEach, expect, test, vi } from "vitest";
import { fontAdvances } from "../data/font-advances";
import { areaOf, overlap } from "../engine/area";
import { Color4, FreeCamera, Scene, Vector3 } from "../engine/core";
import { readBytes } from "../engine/files";
import type { Control, Rectangle } from "../engine/gui";
import { createScreen } from "../engine/screen";
import { createEngine } from "../engine/start";
import type { Gameplay } from "../game/gameplay";
import { quietWorld } from "../game/quiet-world.fixture";
import { SLIM_WIDTH } from "../kit/slim";
import { FACE } from "../kit/text-layout";
import { box } from "../kit/window-kit";
import { installTouch } from "../ui/touch";
import { installPanelKit } from "./kit";
import { beside, button, column, list, own, type Row, words } from "./parts";
import { type Sheet, type SocialWindow, socialWindow } from "./window";

/**
 * Declaration merging gives Gameplay a property under this test's window key; opening and closing
 * the window writes the panel or null there.
 */
declare module "../game/gameplay" {
	interface Gameplay {
		crewWindow: Rectangle | null;
	}
}

let scene: Scene;
let game: Gameplay;
let window: SocialWindow;
let crew: { name: string; hp: number }[];
let question: string;
let asked: { prompt: string; answer(text?: string): void }[];
/**
 * The actions the description offers all end here, so the recorded calls tell which presses and
 * answers got through, and in what order.
 */
const did = vi.fn();
const describes = vi.fn<() => Sheet>();

// Engine and scene are made once for all tests, so a size set by one test is still there in the
// next. A test whose result depends on the size sets it itself.
beforeAll(async () => {
	globalThis.HV_FONT_ADVANCES = fontAdvances;
	const canvas = document.createElement("canvas");
	canvas.style.cssText = "position:fixed;left:0;top:0;width:1280px;height:800px";
	document.body.append(canvas);
	document.fonts.add(await new FontFace(FACE, await readBytes("app:///assets/fonts/tahomabd.ttf")).load());
	scene = new Scene(createEngine());
	scene.clearColor = new Color4(0.35, 0.45, 0.25, 1);
	new FreeCamera("camera", Vector3.Zero(), scene);
});
afterAll(() => scene.getEngine().dispose());

// Timers are faked before the world and the window exist, so what these schedule waits until a
// test advances the time.
beforeEach(() => {
	vi.useFakeTimers();
	did.mockClear();
	asked = [];
	question = "";
	crew = Array.from({ length: 12 }, (_, at) => ({ name: `Mate ${at}`, hp: 100 }));
	// The keyboard only keeps the question. A test answers it later, in whatever order it likes,
	// by its index in `asked`.
	globalThis._nativeKeyboard = { requestTextInput: (prompt, answer) => void asked.push({ prompt, answer }) };
	globalThis.HV_GameNetwork = { recovering: false } as never;
	globalThis.HV_TCP = { active: () => true } as never;
	game = quietWorld(installTouch, installPanelKit);
	Object.assign(game, { serverOnline: true, isLoaded: true, serverGeneration: 1 });
	// It has to stand before a window opens, because building one listens to the size of this
	// screen.
	game.hudAdt = createScreen("hud", scene, SLIM_WIDTH);
	const row = ({ name, hp }: (typeof crew)[0]): Row => ({
		key: name,
		name,
		note: `HP ${hp} / 100`,
		// The name is bound when the row is described. A press on a row that is already drawn
		// therefore reports who stood there then, even if `crew` has changed since.
		act: () => did(name),
		deeds: [
			{ name: "Wave", text: "Wave", act: () => did(`wave ${name}`) },
			{ name: "Kick", text: "Kick", act: () => did(`kick ${name}`), enabled: false },
		],
	});
	// `question` and `crew` are read anew at each call, so a test changes them and asks for a
	// redraw. The two descriptions share no part names: setting a question replaces the whole
	// content. Setting the implementation here also undoes a fixed return value from an earlier
	// test.
	describes.mockImplementation(() =>
		question
			? {
					title: "CREW",
					parts: [
						words("crewQuestion", question),
						beside(
							button("crewNo", "Batal", () => did("no")),
							button("crewYes", "SAHKAN", () => did("yes"), false),
						),
					],
				}
			: {
					title: "CREW: The Lantern Carriers",
					parts: [
						list("crewMate", crew.map(row), { round: true }),
						beside(
							button("crewExp", "EXP: Individual", () => did("exp")),
							button("crewPickup", "Pickup: Party", () => did("pickup")),
							button("crewLoot", "Loot: Share", () => did("loot"), false),
						),
						beside(
							button("crewAsk", "Invite", () => window.ask("Nama watak:", did)),
							button("crewChat", "Chat party", () => did("chat")),
							button("crewLeave", "Leave party", () => did("leave")),
						),
					],
				},
	);
	window = socialWindow(game, "crewWindow", describes);
});
afterEach(() => {
	game.hudAdt!.dispose();
	vi.useRealTimers();
});

/**
 * Looks the control up afresh at each call and takes the last one found; undefined means that
 * nothing of that name is drawn.
 */
const find = (name: string): Control | undefined =>
	game.hudAdt!.getDescendants(false, (control) => control.name === name).at(-1);

/**
 * Notifies the click observers directly, without asking what lies under a pointer. A disabled
 * button is reached, too, and has to refuse by itself. What a press does comes later, so timers
 * must run before its effect can be seen.
 */
const tap = (name: string): boolean => find(name)!.onPointerClickObservable.notifyObservers({} as never);
const readName = (): string => (find("crewMate0Name") as unknown as { text: string }).text;
const read = (name: string): string => (find(`${name}Text`) as unknown as { text: string }).text;

const PARTS = [
	"crewWindowTitle",
	"crewMate0",
	"crewMate0Wave",
	"crewMate0Kick",
	"crewMate1",
	"crewMatePagerNext",
	"crewExp",
	"crewLoot",
	"crewAsk",
];

test.each([
	["a desktop window", 1280, 800],
	["a phone held across", 1600, 720],
	["a phone held upright", 780, 1688],
])("on %s everything lies apart and inside", (_, width, height) => {
	scene.getEngine().setSize(width, height);
	window.open();
	// Areas can be measured only after the GUI has laid itself out in a render.
	for (let frame = 0; frame < 3; frame++) scene.render();
	const places = [...PARTS, "crewWindowClose"].map((name) => areaOf(find(name)!));
	for (const [index, one] of places.entries()) {
		// A part lies inside if its overlap with the window is as large as the part itself. The
		// precision of -1 allows a difference of less than 5: a part of 200 by 50 must share more
		// than 9995 of its 10000.
		expect(overlap(one, areaOf(find("crewWindow")!))).toBeCloseTo(one.width * one.height, -1);
		// Comparing only with the later places checks each pair once, which makes 45 pairs for ten
		// places.
		for (const other of places.slice(index + 1)) expect(overlap(one, other)).toBe(0);
	}
});

test("news change what they are about, once, and nothing else", () => {
	window.open();
	const [mate, ask] = [find("crewMate1")!, find("crewAsk")!];
	// Forgets the call that came from opening, so that only redraws are counted below.
	describes.mockClear();
	// The first redraw schedules a task and the other two return early, as one is pending. The
	// task describes the window when it runs, and so finds 70.
	for (const hp of [90, 80, 70]) {
		crew[1]!.hp = hp;
		window.redraw();
	}
	vi.runAllTimers();
	expect(describes).toHaveBeenCalledOnce();
	expect([find("crewMate1"), find("crewAsk")]).toEqual([mate, ask]);
	expect((find("crewMate1Note") as unknown as { text: string }).text).toBe("HP 70 / 100");
	question = "Pergi?";
	window.redraw();
	vi.runAllTimers();
	expect([find("crewMate1"), read("crewYes")]).toEqual([undefined, "SAHKAN"]);
});

test("nothing changes under a finger, and a press means what was there", () => {
	window.open();
	const mate = find("crewMate0")!;
	// While the finger is down the redraw puts itself off by 50 ms again and again, so the old
	// name still stands after a second.
	mate.onPointerDownObservable.notifyObservers({} as never, 1, mate, mate, { event: {} });
	crew.shift();
	window.redraw();
	vi.advanceTimersByTime(1000);
	expect(readName()).toBe("Mate 0");
	mate.onPointerUpObservable.notifyObservers({} as never, 1, mate, mate, { event: {} });
	// Two taps before the timers run count as one. The row still shows Mate 0, though the crew now
	// begins with Mate 1, and that is who gets reported.
	tap("crewMate0");
	tap("crewMate0");
	vi.runAllTimers();
	expect(did.mock.calls).toEqual([["Mate 0"]]);
	expect(readName()).toBe("Mate 1");
	tap("crewMate0Kick");
	tap("crewMate0Wave");
	vi.runAllTimers();
	expect(did.mock.calls.slice(1)).toEqual([["wave Mate 1"]]);
});

test("no press reaches a window that is closed or another map, and none a disabled button", () => {
	window.open();
	tap("crewLoot");
	tap("crewExp");
	// The map changes between the press and its effect, which drops the press. Below, closing and
	// reopening does the same to another one.
	game.serverGeneration = 2;
	vi.runAllTimers();
	game.serverGeneration = 1;
	tap("crewExp");
	window.close();
	window.open();
	vi.runAllTimers();
	expect(did).not.toHaveBeenCalled();
	// A press in the reopened window does arrive, so the silence before came from the checks and
	// not from a dead button.
	tap("crewExp");
	vi.runAllTimers();
	expect(did).toHaveBeenCalledOnce();
});

test("whoever plays without a server can leave a window, too", () => {
	game.serverOnline = false;
	window.open();
	tap("crewWindowClose");
	vi.runAllTimers();
	expect(window.isOpen).toBe(false);
});

test("a typed text counts for the newest question of an open window, once", () => {
	window.open();
	const ask = (): void => {
		tap("crewAsk");
		vi.runAllTimers();
	};
	ask();
	ask();
	// The second question has raised the ticket, so the first answer no longer matches. The second
	// is trimmed to "Seri" and ends the asking, which leaves "again" without effect.
	asked[0]!.answer("older");
	asked[1]!.answer(" Seri ");
	asked[1]!.answer("again");
	ask();
	asked[2]!.answer(undefined);
	ask();
	// Blanks are trimmed to an empty text, which counts as an answer only where `empty` is set.
	asked[3]!.answer("  ");
	ask();
	const takenBack = vi.fn();
	globalThis._nativeKeyboard!.cancelTextInput = takenBack;
	// Closing with a question open takes the host's dialog back and raises the ticket. The late
	// answer to `asked[4]` is therefore ignored, although the window is open again.
	window.close();
	expect(takenBack).toHaveBeenCalledOnce();
	window.open();
	asked[4]!.answer("closed meanwhile");
	expect(did.mock.calls).toEqual([["Seri"]]);
	globalThis._nativeKeyboard = undefined;
	ask();
	expect(game.spawnNotificationPopup).toHaveBeenCalledWith("Keyboard tidak tersedia.", "#facc15");
});

test("another window waits until what one types has been said", () => {
	window.open();
	tap("crewAsk");
	vi.runAllTimers();
	const show = vi.fn();
	// While a question is open the window reports its place as "stays", so the other one is
	// refused. The answer ends that, and the same call succeeds.
	expect(game.openInPlace("statusWindow", show)).toBe(false);
	asked[0]!.answer("Seri");
	expect([game.openInPlace("statusWindow", show), did.mock.calls]).toEqual([true, [["Seri"]]]);
});

test("what has come unasked can be pressed once it has been seen", () => {
	window.openUnasked();
	expect(find("crewWindow")!.isEnabled).toBe(false);
	vi.advanceTimersByTime(400);
	expect(find("crewWindow")!.isEnabled).toBe(true);
	// Also where it takes the place of what the player was about to press.
	window.openUnasked();
	// The pending redraw runs within this millisecond and sets the time from which presses count
	// to 400 ms after it. The first tap comes too soon; the second, after 1 + 399 ms, is just late
	// enough.
	vi.advanceTimersByTime(1);
	tap("crewExp");
	vi.advanceTimersByTime(399);
	expect(did).not.toHaveBeenCalled();
	tap("crewExp");
	vi.advanceTimersByTime(1);
	expect(did).toHaveBeenCalledWith("exp");
});

test("what has come unasked while a map loads can be pressed once that has been left behind", () => {
	game.isGameplayLoading = true;
	window.openUnasked();
	// The waking task starts over every 400 ms if the map was loading when the last wait began.
	// The wait begun at 4000 still saw it loading, so at 4400 another one follows, and the window
	// wakes at 4800.
	vi.advanceTimersByTime(4000);
	game.isGameplayLoading = false;
	vi.advanceTimersByTime(400);
	expect(find("crewWindow")!.isEnabled).toBe(false);
	vi.advanceTimersByTime(400);
	expect(find("crewWindow")!.isEnabled).toBe(true);
});

test("pages turn, and the last one leads to the first where that is wished", () => {
	scene.getEngine().setSize(1280, 800);
	window.open();
	// Twelve mates fill three pages at this size. From the last page, index 2, the next one is (3
	// + 3) % 3 = 0, because the list is round.
	for (const page of ["2 / 3", "3 / 3", "1 / 3"]) {
		tap("crewMatePagerNext");
		vi.runAllTimers();
		expect((find("crewMatePagerText") as unknown as { text: string }).text).toBe(page);
	}
});

test("single pieces keep to the same rules", () => {
	const panel = game.socialPanel("crewWindow", "CREW")!;
	game.socialButton("crewWindow", panel, "crewOne", "One", 200, 0, 0, did);
	game.socialButton("crewWindow", panel, "crewTwo", "Two", 200, 80, 0, did, false);
	for (const name of ["crewOne", "crewOne", "crewTwo"]) tap(name);
	game.socialInput("crewWindow", "Nama:", did);
	asked[0]!.answer("  ");
	asked[0]!.answer("again");
	vi.runAllTimers();
	// The input passes its blank answer on at once as an empty text, while the button's call waits
	// for the timers. That is why it comes second, though it was tapped first; the disabled button
	// adds nothing.
	expect(did.mock.calls).toEqual([[""], []]);
	game.crewWindow = null;
	panel.dispose();
});

test("what has a width of its own keeps it, and what stands beside it shares the rest", () => {
	scene.getEngine().setSize(1600, 720);
	const board = own("crewBoard", 500, 500, () => box("crewBoard", {}));
	const parts = [beside(board, column(words("crewHint", "Lukis"), button("crewSave", "Simpan", did)))];
	// Registers a second window under the same key, with a description of its own; the one from
	// the setup is never opened here.
	window = socialWindow(game, "crewWindow", () => ({ title: "CREW", parts }));
	window.open();
	for (let frame = 0; frame < 3; frame++) scene.render();
	const [drawn, save, panel] = ["crewBoard", "crewSave", "crewWindow"].map((name) => areaOf(find(name)!));
	expect(drawn!.width).toBeCloseTo(drawn!.height);
	expect(overlap(drawn!, save!)).toBe(0);
	expect(overlap(save!, panel!)).toBeCloseTo(save!.width * save!.height, -1);
});

test("a word too long for its button is cut, not left out", () => {
	scene.getEngine().setSize(1280, 800);
	const parts = [button("crewName", `Nama: ${"W".repeat(90)}`, did)];
	window = socialWindow(game, "crewWindow", () => ({ title: "CREW", parts }));
	window.open();
	expect(read("crewName")).toMatch(/^Nama: W+\.\.\.$/);
});

test("of a text that is too long the end is kept that matters, also when the phone is turned", () => {
	const last = " | Zeny: 2000000000";
	const title = `${"Murah ".repeat(14)}sekali`;
	describes.mockReturnValue({ title: "KEDAI", parts: [words("crewTitle", title + last, { most: 2, last })] });
	scene.getEngine().setSize(1600, 720);
	window.open();
	// Joins the two lines again by turning the break into a blank, so that the text can be
	// compared with what was described.
	const told = (): string => {
		for (let frame = 0; frame < 3; frame++) scene.render();
		return (find("crewTitle") as unknown as { text: string }).text.replace("\n", " ");
	};
	expect(told()).toBe(title + last);
	scene.getEngine().setSize(780, 1688);
	// On the narrow screen the cut falls before `last`, which stays whole behind the dots. Nothing
	// calls for a redraw here: the change of size alone draws the window anew.
	expect(told()).toMatch(/^Murah .*Murah\.\.\. \| Zeny: 2000000000$/);
});
