// The parts of the engine's 2D GUI layer that the client uses.

import type { EventState } from "@babylonjs/core/Misc/observable";

export { AdvancedDynamicTexture } from "@babylonjs/gui/2D/advancedDynamicTexture";
export { Container } from "@babylonjs/gui/2D/controls/container";
export { Control } from "@babylonjs/gui/2D/controls/control";
export { Ellipse } from "@babylonjs/gui/2D/controls/ellipse";
export { Image } from "@babylonjs/gui/2D/controls/image";
export { Rectangle } from "@babylonjs/gui/2D/controls/rectangle";
export { TextBlock } from "@babylonjs/gui/2D/controls/textBlock";
export type { Measure } from "@babylonjs/gui/2D/measure";

/** What follows each letter, in pixels of a screen 1080 high; texts are measured and drawn with it. */
export const LETTER_AIR = 1;

/** A canvas that can't do this draws texts a little shorter than they are measured. */
export function spaceLetters(context: object, pixelsPerUnit: number): void {
	(context as { letterSpacing?: string }).letterSpacing = `${LETTER_AIR * pixelsPerUnit}px`;
}

/** The platform's own event behind one of the GUI. */
export const eventOf = (state: EventState): Partial<PointerEvent> | undefined =>
	(state.userInfo as { event?: Partial<PointerEvent> } | undefined)?.event;

/** Which finger or mouse a GUI event came from; 0 where the platform doesn't say. */
export const pointerIdOf = (state: EventState): number => eventOf(state)?.pointerId ?? 0;
