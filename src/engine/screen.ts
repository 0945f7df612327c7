// The full-screen surface that every window is drawn on.

import type { Scene } from "@babylonjs/core/scene";
import { AdvancedDynamicTexture } from "@babylonjs/gui/2D/advancedDynamicTexture";
import type { Control } from "@babylonjs/gui/2D/controls/control";
import { hangBeforeCurtain } from "./curtain";
import { spaceLetters } from "./gui";
import { aimFingers } from "./gui-fingers";

/** Windows are laid out for a screen this high, whatever its real size. */
const SCREEN_HEIGHT = 1080;
/** The widest windows are 1140 px; this leaves them a margin. */
const NARROWEST = 1180;
/** Width by height: phones held upright are slimmer than this, tablets aren't. */
const SLIM = 0.6;

/** While the control is shown, nothing else of its screen is painted, and what hangs behind the screen is seen around it. */
export function coverScreen(screen: AdvancedDynamicTexture, control: Control): void {
	const root = screen.rootContainer;
	const draw = root._draw;
	root._draw = (context, area) => {
		if (control.isVisible) control._render(context, area);
		else draw.call(root, context, area);
	};
}

/**
 * Sizes are given in pixels of a screen 1080 high. One too narrow for the windows shrinks them to its width instead. A
 * screen that is laid out anew for a phone held upright says how few pixels it wants across there, to be seen larger.
 */
export function createScreen(name: string, scene: Scene, slimWidth = NARROWEST): AdvancedDynamicTexture {
	const screen = AdvancedDynamicTexture.CreateFullscreenUI(name, true, scene);
	// Drawing only what changed needs clip regions, which the GUI does without.
	screen.useInvalidateRectOptimization = false;
	aimFingers(screen);
	hangBeforeCurtain(screen.layer!, scene);
	const fitWindows = (): void => {
		const { width, height } = screen.getSize();
		const narrowest = width < SLIM * height ? slimWidth : NARROWEST;
		const tooNarrow = width * SCREEN_HEIGHT < narrowest * height;
		screen.idealHeight = tooNarrow ? 0 : SCREEN_HEIGHT;
		screen.idealWidth = tooNarrow ? narrowest : 0;
	};
	fitWindows();
	screen.onBeginLayoutObservable.add(() => spaceLetters(screen.getContext(), screen.idealRatio));
	const engine = scene.getEngine();
	const resized = engine.onResizeObservable.add(fitWindows);
	// A browser may keep the picture of a canvas that was cleared and not drawn on again.
	const drawn = scene.onBeforeRenderObservable.add(() => {
		screen.layer!.isEnabled = screen.rootContainer.isVisible;
	});
	screen.onDisposeObservable.addOnce(() => {
		engine.onResizeObservable.remove(resized);
		drawn.remove();
	});
	return screen;
}
