// One finger on something that can be held: how long it rests, and where it goes, decides what it means.

import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { Control } from "../engine/gui";
import type { Gameplay } from "../game/gameplay";
import { quietWorld } from "../game/quiet-world.fixture";
import { clock } from "../shell/clock";
import { installDrag } from "./drag";

let game: Gameplay;
let control: Control;
let happened: string[];
const scene = { pointerX: 100, pointerY: 100 };

beforeEach(() => {
	vi.useFakeTimers();
	Object.assign(scene, { pointerX: 100, pointerY: 100 });
	game = quietWorld(installDrag);
	happened = [];
	// Calling it twice is intended: the outer call names the event, and the inner function writes
	// that name down when the game or the control calls it.
	const note = (what: string) => () => void happened.push(what);
	Object.assign(game, {
		scene,
		isAssignable: () => true,
		showTooltipCard: note("tells"),
		startDragUniversal: note("picks up"),
		endDragUniversal: note("drops"),
	});
	control = new Control("thing");
	game.bindTouchHoldable(control, { type: "action", actionId: "sit" }, note("taps"));
});
afterEach(() => void vi.useRealTimers());

/**
 * The event carries its own time, since the gesture measures a touch by when it happened and not
 * by when it was heard of.
 */
const finger = (does: "Down" | "Move" | "Up", timeStamp = clock()): void => {
	const at = { x: scene.pointerX, y: scene.pointerY } as never;
	control[`onPointer${does}Observable`].notifyObservers(at, -1, undefined, undefined, { event: { timeStamp } });
};

// The limits are 500 and 2000 ms and 25 pixels. 25 still counts as holding still, so the touch
// taps, while 26 stops both timers and takes the tap away too. At 600 the card has been shown, so
// lifting the finger no longer taps.
it.each<[string, number, number, string[]]>([
	["a short touch", 400, 0, ["taps"]],
	["half a second", 600, 0, ["tells"]],
	["two seconds", 2100, 0, ["tells", "picks up", "drops"]],
	["a finger that strays a little", 400, 25, ["taps"]],
	["a finger that slides away", 2100, 26, []],
])("%s", (_, rests, strays, meant) => {
	finger("Down");
	scene.pointerX += strays;
	finger("Move");
	vi.advanceTimersByTime(rests);
	finger("Up");
	expect(happened).toEqual(meant);
});

// The record is asked for on the way down and kept until the way up, so the change to "attack" in
// between must not reach the tap.
it("a tap is about what was there when the finger came down", () => {
	const cell = new Control("cell");
	let there = "sit";
	const tapped = vi.fn();
	game.bindTouchHoldable(cell, () => ({ type: "action", actionId: there }), tapped);
	cell.onPointerDownObservable.notifyObservers({} as never);
	there = "attack";
	cell.onPointerUpObservable.notifyObservers({} as never);
	expect(tapped).toHaveBeenCalledExactlyOnceWith({ type: "action", actionId: "sit" });
});

// 700 ms of timers let the card come up first, but the release is stamped 90 ms after the touch.
// So the card is put away and the tap still counts, which is why only the last entry is looked at.
it("a short touch stays one when a slow frame keeps the game from hearing of its end", () => {
	const touched = clock();
	finger("Down");
	vi.advanceTimersByTime(700);
	finger("Up", touched + 90);
	expect(happened.at(-1)).toBe("taps");
});

// Both timers run out here. Each asks again whether the control can be seen before it acts.
it("a thing whose window closes under the finger stays where it is", () => {
	finger("Down");
	control.isVisible = false;
	vi.advanceTimersByTime(3000);
	expect(happened).toEqual([]);
});

// A plain object will do for the card, for hiding it only sets `isVisible`.
it("what is told of a thing makes way for whoever speaks", () => {
	game.tooltipCard = { isVisible: true } as never;
	game.receiveServerEvent({ type: "dialog", seq: 1, generation: 1, npc: 5, text: "Hai." } as never);
	expect(game.tooltipCard).toEqual({ isVisible: false });
});
