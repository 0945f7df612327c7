/*
 * Draws the bag on a canvas in the page and taps it with real pointer events, to see that quick
 * taps on its opener leave it open. The world and its scene are made once beforehand, with touch,
 * drag and bag at work and the inventory request replaced by a mock.
 */
import { afterAll, beforeAll, expect, test, vi } from "vitest";
import { fontAdvances } from "../../data/font-advances";
import { FreeCamera, Scene, Vector3 } from "../../engine/core";
import { createScreen } from "../../engine/screen";
import { createEngine } from "../../engine/start";
import type { Gameplay } from "../../game/gameplay";
import { quietWorld } from "../../game/quiet-world.fixture";
import { panel } from "../../kit/window-kit";
import { installDerivedValues } from "../../offline/derived-values";
import { installDrag } from "../drag";
import { installTouch } from "../touch";
import { installBag } from "./bag";

const canvas = document.createElement("canvas");
let scene: Scene;
let game: Gameplay;

beforeAll(() => {
	globalThis.HV_FONT_ADVANCES = fontAdvances;
	canvas.style.cssText = "position:fixed;left:0;top:0;width:1280px;height:600px";
	document.body.append(canvas);
	scene = new Scene(createEngine());
	new FreeCamera("camera", Vector3.Zero(), scene);
	scene.attachControl();
	game = quietWorld(installTouch, installDrag, installDerivedValues, installBag);
	Object.assign(game, { scene, hudAdt: createScreen("hud", scene), fetchInventory: vi.fn(), getIconSource: () => "" });
});
afterAll(() => scene.getEngine().dispose());

test("a double tap on what opens the bag doesn't close it again beside its frame", () => {
	// Lies at the right edge, where the open bag has only its backdrop, and a tap on that closes
	// the bag.
	const opener = panel("opener", { right: 0, top: 400, width: 100, height: 100 });
	game.bindTouchButton(opener, () => game.toggleInventory());
	game.hudAdt!.addControl(opener);
	// As fast as a finger, however long it takes to draw the bag.
	const taps = [1, 2, 3].map((pointerId) =>
		["pointerdown", "pointerup"].map((type) => {
			const at = { pointerId, pointerType: "touch", clientX: 1265, clientY: 250, bubbles: true, buttons: 1 };
			return new PointerEvent(type, at);
		}),
	);
	const tap = (): boolean => {
		// Controls get their places when drawn, so each tap needs a frame before it to hit
		// anything.
		scene.render();
		for (const event of taps.shift()!) canvas.dispatchEvent(event);
		return game.unifiedBagModal!.isVisible;
	};
	expect([tap(), tap()]).toEqual([true, true]);
	// With the last tap forgotten, the third counts as a new one and closes the bag.
	game.controlTap = undefined;
	expect(tap()).toBe(false);
});
