// Controls that go with somebody, as what is said over a head. On the screen itself every step would have all of it painted
// anew; here each has a surface of its own, that is only moved and faded. It lies above what always stands on the screen, and
// below its windows.

import type { AdvancedDynamicTexture } from "@babylonjs/gui/2D/advancedDynamicTexture";
import type { Control } from "@babylonjs/gui/2D/controls/control";
import { type Area, areaOf, overlap } from "./area";
import { Floating } from "./floating";
import { spaceLetters } from "./gui";

/** The layer of the screen in which they would lie. */
const LAYER = 50;

/** For the border, which is drawn on the edge; in units of the GUI. */
const MARGIN = 2;

/** What hangs over somebody near the edge of the screen moves inwards, as far as it still hangs over them. */
function keepInSight(from: number, size: number, screen: number): number {
	const inwards = Math.max(0, Math.min(from, screen - size)) - from;
	return from + Math.max(-size / 2, Math.min(size / 2, inwards));
}

interface Balloon {
	control: Control;
	floating: Floating;
	/** From the middle of the screen, in units of the GUI. */
	left: number;
	top: number;
	alpha: number;
	isSaid: boolean;
	/** Where it is seen, in the renderer's pixels; nowhere without a width. */
	readonly seen: { left: number; top: number; width: number; height: number };
}

/** Each screen's, the newest last. */
const hung = new WeakMap<AdvancedDynamicTexture, Balloon[]>();

/**
 * The control is laid out as ever: from the middle of the screen, by `left` and `top`. It needs a size in pixels. What
 * `isSaid` makes room for what is said after it, as two who talk stand close to each other; the function that comes back
 * tells that something new is said in it.
 */
export function hangBalloon(screen: AdvancedDynamicTexture, control: Control, isSaid = false): () => void {
	const scene = screen.getScene()!;
	const floating = new Floating(`${control.name}Balloon`, 1, control, scene);
	const { surface } = floating;
	surface.onBeginLayoutObservable.add(() => spaceLetters(surface.getContext(), surface.idealRatio));
	const seen = { left: 0, top: 0, width: 0, height: 0 };
	const balloon: Balloon = { control, floating, left: 0, top: 0, alpha: 1, isSaid, seen };
	const units = (key: "left" | "top") => ({
		get: () => balloon[key] * screen.idealRatio,
		set: (value: number) => void (balloon[key] = value),
	});
	Object.defineProperties(control, {
		leftInPixels: units("left"),
		topInPixels: units("top"),
		alpha: { get: () => balloon.alpha, set: (value: number) => void (balloon.alpha = value) },
	});
	let all = hung.get(screen);
	if (!all) {
		const others: Balloon[] = (all = []);
		hung.set(screen, others);
		const drawn = scene.onBeforeRenderObservable.add(() => {
			for (let at = others.length - 1; at >= 0; at--) show(screen, others, at);
		});
		screen.onDisposeObservable.addOnce(() => drawn.remove());
	}
	const balloons = all;
	const take = (): void => void balloons.splice(balloons.indexOf(balloon), 1);
	balloons.push(balloon);
	control.onDisposeObservable.addOnce(() => {
		take();
		floating.dispose();
	});
	return () => {
		take();
		balloons.push(balloon);
		// What the HUD paints apart was built after the player's own bubble.
		floating.raise();
	};
}

/** Whether anybody's words are seen in this part of the screen. */
export const isSpokenOver = (screen: AdvancedDynamicTexture, part: Area): boolean =>
	Boolean(hung.get(screen)?.some(({ isSaid, seen }) => isSaid && overlap(seen, part) > 0));

function show(screen: AdvancedDynamicTexture, all: readonly Balloon[], at: number): void {
	const { control, floating, left, top, alpha, isSaid, seen } = all[at]!;
	seen.width = 0;
	if (!control.isVisible || !alpha || !screen.rootContainer.isVisible) {
		floating.hide();
		return;
	}
	const { width: across, height: down } = screen.getSize();
	const { idealRatio } = screen;
	const { surface } = floating;
	const pixels = (inSurface: number): number =>
		2 * Math.ceil((inSurface / surface.idealRatio / 2 + MARGIN) * idealRatio);
	seen.width = pixels(control.widthInPixels);
	seen.height = pixels(control.heightInPixels);
	seen.left = keepInSight(Math.round(across / 2 + left * idealRatio - seen.width / 2), seen.width, across);
	seen.top = keepInSight(Math.round(down / 2 + top * idealRatio - seen.height / 2), seen.height, down);
	if (isSaid) makeRoom(all, at);
	surface.idealWidth = seen.width / idealRatio;
	floating.lay(isHidden(screen, seen));
	floating.cover(seen.left, seen.top, seen.width, seen.height, alpha);
}

/** Nobody's words cover what is read in a window, whatever its layer. */
function isHidden({ rootContainer }: AdvancedDynamicTexture, seen: Area): boolean {
	for (const one of rootContainer.children)
		if (one.isVisible && (one.zIndex > LAYER || one.isPointerBlocker) && overlap(areaOf(one), seen) > 0) return true;
	return false;
}

/** Upwards, as in a chat; what is said last stays where its speaker is. */
function makeRoom(all: readonly Balloon[], at: number): void {
	const { seen } = all[at]!;
	for (let newer = all.length - 1; newer > at && seen.top > 0; newer--) {
		const { isSaid, seen: other } = all[newer]!;
		if (!isSaid || !overlap(seen, other)) continue;
		seen.top = Math.max(0, other.top - seen.height);
		// Up there it may have come upon one that was out of its way before.
		newer = all.length;
	}
}
