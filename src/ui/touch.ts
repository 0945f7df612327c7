// Buttons of the game's own windows. While one is pressed its finger is known to the world, which then ignores taps.

import { Container, Control, eventOf, pointerIdOf, type TextBlock } from "../engine/gui";
import type { Gameplay } from "../game/gameplay";
import { isSameTap } from "../game/input";
import { FACE, SMALLEST_TEXT } from "../kit/text-layout";
import { centre, place } from "../kit/window-kit";
import { happenedAt } from "../shell/clock";

declare module "../game/gameplay" {
	interface Gameplay {
		/** `means` tells what a press on it is about, where the same control comes to stand for something else. */
		bindTouchButton(control: Control, action: () => void, means?: () => unknown): void;
		/** Centres a text in a width by the client's own metrics. */
		applyDIYCenter(block: TextBlock, text: string, fontSize: number, containerWidth: number): void;
	}
}

declare global {
	/** Fingers that hold a control of the GUI. */
	var activeGUIPointers: Set<number> | undefined;
}

const PRESSED = 0.75;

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

const wordsOf = (control: Control): string =>
	control instanceof Container
		? control.children.map(wordsOf).join("\n")
		: ((control as Partial<TextBlock>).text ?? "");

export function installTouch(game: Gameplay): void {
	/** What was pressed last. */
	let last: { control?: Control; words?: string; meant?: unknown } = {};

	/** The same thing again, also when its window has been built anew since. */
	const isSame = (control: Control, meant: unknown): boolean =>
		last.control === control
			? last.meant === meant
			: last.control?.name === control.name && last.words === wordsOf(control);

	/** Who taps something twice doesn't mean what the first tap has brought under the finger. */
	function isLeftOver(control: Control, meant: unknown, time: number): boolean {
		const { scene, worldTap, controlTap } = game;
		if (!scene) return false;
		if (isSameTap(scene, worldTap, time)) return true;
		const leftOver = isSameTap(scene, controlTap, time) && !isSame(control, meant);
		game.controlTap = { x: scene.pointerX, y: scene.pointerY, time };
		if (!leftOver) last = { control, words: wordsOf(control), meant };
		return leftOver;
	}

	game.bindTouchButton = (control, action, means = () => undefined) => {
		feelPress(control);
		/** What the finger came down on. News may bring something else there before it is lifted. */
		let held: { meant: unknown } | undefined;
		control.onPointerDownObservable.add(() => {
			held = { meant: means() };
		});
		control.onPointerClickObservable.add((_, state) => {
			const now = means();
			const { meant } = held ?? { meant: now };
			held = undefined;
			const event = eventOf(state);
			if ((!event || !isLeftOver(control, meant, happenedAt(event))) && meant === now) action();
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
