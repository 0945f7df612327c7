// What the log-in screen and the character screens have in common.

import type { AdvancedDynamicTexture, Control, TextBlock } from "../engine/gui";
import { button, type Dress, type Sized, type TextButton } from "../kit/buttons";
import { INK, SMALLEST_TEXT } from "../kit/text-layout";
import { centre, centredLine, pressable } from "../kit/window-kit";
import { BUTTON } from "./look";

const CLICK = "click.mp3";

/**
 * Controls made here reach `bindResponsiveButton` in one way only: `button` hands it to the kit as
 * the binder, and a subclass may also call it directly for a control of its own, as the character
 * list does for its cards.
 */
export class AccountScreen {
	/** Where all account screens are drawn; absent until the first `init`. */
	adt?: AdvancedDynamicTexture;

	/** `air` is what a centred text has above and below it, together. */
	constructor(private readonly air: number) {}

	playSound(name: string = CLICK): void {
		if (globalThis.HV_AudioManager) {
			globalThis.HV_AudioManager.playSound(name);
			return;
		}
		// The native call is guarded because `bindResponsiveButton` plays the sound before it runs
		// the action: a throw from here would keep the press from doing anything.
		try {
			globalThis.NativeAudio?.play?.(name);
		} catch (error) {
			console.error("[AUDIO] Error playing sound:", error);
		}
	}

	createCenteredText(
		name: string,
		text: string,
		width: number,
		size: number,
		color?: string,
		top?: number | string,
		verticalAlignment?: number,
		height?: number | string,
	): TextBlock {
		const made = centredLine(name, text, width, size, color);
		// A height that is left out, 0 or empty falls back to the text's own size plus `air`. With
		// `air` 14 and size 28 that is 42px, as long as `SMALLEST_TEXT` is not above 28.
		made.height = height ? inPixels(height) : `${Math.max(SMALLEST_TEXT, size) + this.air}px`;
		if (top !== undefined) made.top = inPixels(top);
		if (verticalAlignment !== undefined) made.verticalAlignment = verticalAlignment;
		return made;
	}

	updateCenteredPadding(block: TextBlock, text: string, width: number, size: number): void {
		centre(block, text, width, size);
	}

	button(name: string, text: string, at: Sized, size: number, action: () => void, look: Dress = BUTTON): TextButton {
		const bind = (control: Control, act: () => void): void => this.bindResponsiveButton(control, act);
		// Later spreads win: `look` overrides `INK`, and `INK` overrides an ink in `BUTTON`. A
		// caller can therefore pass only a fill and a border and still get the rest.
		return button(bind, name, text, at, action, { ...BUTTON, ink: INK, ...look }, size);
	}

	bindResponsiveButton(control: Control, action: () => void): void {
		pressable(control, () => {
			this.playSound();
			action();
		});
	}
}

const inPixels = (value: number | string): string => (typeof value === "number" ? `${value}px` : value);
