/*
 * Fires the pointer events of a bound control by hand and checks that its action runs only when
 * `means` answers the same at the click as it did when the finger came down.
 */
import { expect, it, vi } from "vitest";
import { Control } from "../engine/gui";
import { quietWorld } from "../game/quiet-world.fixture";
import { installTouch } from "./touch";

it("a press means what was there when the finger came down, or nothing", () => {
	const game = quietWorld(installTouch);
	const row = new Control("row");
	let there = "Sword";
	const taken = vi.fn();
	game.bindTouchButton(
		row,
		() => taken(there),
		() => there,
	);
	const finger = (does: "Down" | "Click"): void => void row[`onPointer${does}Observable`].notifyObservers({} as never);
	finger("Down");
	there = "Potion";
	finger("Click");
	expect(taken).not.toHaveBeenCalled();
	// This press reads "Potion" at both ends, so the action goes through.
	finger("Down");
	finger("Click");
	expect(taken).toHaveBeenCalledExactlyOnceWith("Potion");
});
