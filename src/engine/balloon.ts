// Controls that go with somebody, as what is said over a head. On the screen itself every step would have all of it painted
// anew; here each has a surface of its own, below the screen's other controls, that is only moved and faded.

import type { AdvancedDynamicTexture } from "@babylonjs/gui/2D/advancedDynamicTexture";
import type { Control } from "@babylonjs/gui/2D/controls/control";
import { Floating } from "./floating";
import { spaceLetters } from "./gui";

/** For the border, which is drawn on the edge; in units of the GUI. */
const MARGIN = 2;

/** What hangs over somebody near the edge of the screen moves inwards, as far as it still hangs over them. */
function keepInSight(from: number, size: number, screen: number): number {
	const inwards = Math.max(0, Math.min(from, screen - size)) - from;
	return from + Math.max(-size / 2, Math.min(size / 2, inwards));
}

/** The control is laid out as ever: from the middle of the screen, by `left` and `top`. It needs a size in pixels. */
export function hangBalloon(screen: AdvancedDynamicTexture, control: Control): void {
	const scene = screen.getScene()!;
	const floating = new Floating(`${control.name}Balloon`, 1, control, scene, true);
	const { surface } = floating;
	surface.onBeginLayoutObservable.add(() => spaceLetters(surface.getContext(), surface.idealRatio));
	const at = { left: 0, top: 0, alpha: 1 };
	const units = (key: "left" | "top") => ({
		get: () => at[key] * screen.idealRatio,
		set: (value: number) => void (at[key] = value),
	});
	Object.defineProperties(control, {
		leftInPixels: units("left"),
		topInPixels: units("top"),
		alpha: { get: () => at.alpha, set: (value: number) => void (at.alpha = value) },
	});
	const hung = scene.onBeforeRenderObservable.add(() => {
		if (!control.isVisible || !at.alpha || !screen.rootContainer.isVisible) return floating.hide();
		const { width: across, height: down } = screen.getSize();
		const { idealRatio } = screen;
		const pixels = (inSurface: number): number =>
			2 * Math.ceil((inSurface / surface.idealRatio / 2 + MARGIN) * idealRatio);
		const width = pixels(control.widthInPixels);
		const height = pixels(control.heightInPixels);
		const left = keepInSight(Math.round(across / 2 + at.left * idealRatio - width / 2), width, across);
		const top = keepInSight(Math.round(down / 2 + at.top * idealRatio - height / 2), height, down);
		surface.idealWidth = width / idealRatio;
		floating.cover(left, top, width, height, at.alpha);
	});
	control.onDisposeObservable.addOnce(() => {
		hung.remove();
		floating.dispose();
	});
}
