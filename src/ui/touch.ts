// Buttons of the game's own windows. While one is pressed its finger is known to the world, which then ignores taps.

import { Control, eventOf, pointerIdOf, type TextBlock } from "../engine/gui";
import type { Gameplay } from "../game/gameplay";
import { DOUBLE_TAP } from "../game/input";
import { FACE, SMALLEST_TEXT } from "../kit/text-layout";
import { centre, place } from "../kit/window-kit";
import { happenedAt } from "../shell/clock";

declare module "../game/gameplay" {
	interface Gameplay {
		bindTouchButton(control: Control, action: () => void): void;
		/** Centres a text in a width by the client's own metrics. */
		applyDIYCenter(block: TextBlock, text: string, fontSize: number, containerWidth: number): void;
	}
}

declare global {
	/** Fingers that hold a control of the GUI. */
	var activeGUIPointers: Set<number> | undefined;
}

const PRESSED = 0.75;
/** In the scene's pixels. */
const SAME_SPOT = 30;

/** Dims a control while a finger holds it, and tells the world of that finger. */
export function feelPress(control: Control): void {
	globalThis.activeGUIPointers ??= new Set();
	const held = globalThis.activeGUIPointers;
	/** How visible it is at rest, and while a finger holds it. */
	let resting = 1;
	let pressed: number | undefined;
	const release = (pointer: number): void => {
		held.delete(pointer);
		// What the press brought about comes first, and may have dimmed the control.
		if (control.alpha === pressed) control.alpha = resting;
		pressed = undefined;
	};
	control.isPointerBlocker = true;
	control.hoverCursor = "pointer";
	control.onPointerDownObservable.add((_, state) => {
		held.add(pointerIdOf(state));
		if (pressed !== undefined) return;
		resting = control.alpha;
		control.alpha = pressed = resting * PRESSED;
	});
	control.onPointerUpObservable.add((_, state) => release(pointerIdOf(state)));
	control.onPointerOutObservable.add((_, state) => release(pointerIdOf(state)));
}

export function installTouch(game: Gameplay): void {
	/** Who taps a person twice doesn't mean the button that the first tap has brought under the finger. */
	const isMeantForTheWorld = (time: number): boolean => {
		const { scene, worldTap } = game;
		if (!scene || !worldTap || time - worldTap.time > DOUBLE_TAP) return false;
		return Math.hypot(scene.pointerX - worldTap.x, scene.pointerY - worldTap.y) < SAME_SPOT;
	};

	game.bindTouchButton = (control, action) => {
		feelPress(control);
		control.onPointerClickObservable.add((_, state) => {
			if (!isMeantForTheWorld(happenedAt(eventOf(state)))) action();
		});
	};

	game.applyDIYCenter = (block, text, fontSize, containerWidth) => {
		const size = Math.max(SMALLEST_TEXT, fontSize);
		place(block, { height: size + 12 });
		block.fontFamily = FACE;
		block.fontSize = size;
		block.textHorizontalAlignment = Control.HORIZONTAL_ALIGNMENT_LEFT;
		block.textVerticalAlignment = Control.VERTICAL_ALIGNMENT_CENTER;
		block.isHitTestVisible = false;
		centre(block, text, containerWidth, size);
	};
}
