/*
 * Shows a notice on a wide screen, turns that screen upright and checks that the notice still fits
 * and that its listeners go with it.
 */
import { expect, it, vi } from "vitest";
import { fontAdvances } from "../data/font-advances";
import { Control } from "../engine/gui";
import { quietWorld } from "../game/quiet-world.fixture";
import { installToasts } from "./toasts";

it.each([
	["phone", 780, 1688],
	["tablet", 1180, 1573],
])("a notice stays whole when the %s is turned under it, and leaves nothing behind", (_, width, height) => {
	vi.useFakeTimers();
	vi.stubGlobal("HV_FONT_ADVANCES", fontAdvances);
	const game = quietWorld(installToasts);
	// A control lends its observables to the false screen and engine, so that the test can ask at
	// the end who still listens.
	const { onDisposeObservable, onDirtyObservable: onResizeObservable } = new Control("screen");
	const size = { width: 2337, height: 1080 };
	let notice = new Control("none");
	game.hudAdt = {
		idealRatio: 1,
		getSize: () => size,
		getScene: () => ({ getEngine: () => ({ onResizeObservable }) }),
		onDisposeObservable,
		addControl: (control: Control) => (notice = control),
	} as never;
	game.spawnNotificationPopup("Permintaan beli dihantar. Item/zeny dikemaskini oleh server.");
	// `getSize` hands out this same object, so it is changed in place.
	Object.assign(size, { width, height });
	onResizeObservable.notifyObservers(new Control("turned"));
	const half = (notice.widthInPixels * notice.scaleX) / 2;
	const middle = width / 2 + notice.leftInPixels;
	expect([middle - half >= 0, middle + half <= width]).toEqual([true, true]);
	// This runs the notice's life to its end, where it is disposed of.
	vi.runAllTimers();
	vi.useRealTimers();
	expect([onDisposeObservable.hasObservers(), onResizeObservable.hasObservers()]).toEqual([false, false]);
});
