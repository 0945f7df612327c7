import { expect, it, vi } from "vitest";
import { fontAdvances } from "../data/font-advances";
import { Control } from "../engine/gui";
import { quietWorld } from "../game/quiet-world.fixture";
import { installToasts } from "./toasts";

it("a notice stays whole when the phone is turned under it, and leaves nothing behind", () => {
	vi.useFakeTimers();
	vi.stubGlobal("HV_FONT_ADVANCES", fontAdvances);
	const game = quietWorld(installToasts);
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
	const seen = (): number => notice.widthInPixels * notice.scaleX;
	const before = seen();
	Object.assign(size, { width: 820, height: 1774 });
	onResizeObservable.notifyObservers(new Control("turned"));
	expect([before > 820, seen() <= 820]).toEqual([true, true]);
	vi.runAllTimers();
	vi.useRealTimers();
	expect([onDisposeObservable.hasObservers(), onResizeObservable.hasObservers()]).toEqual([false, false]);
});
