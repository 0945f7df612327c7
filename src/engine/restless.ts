// Small parts of a screen that change all the time. Any change has a whole screen painted anew, so these are painted on a
// surface of their own, as long as nothing lies before them.

import type { AdvancedDynamicTexture } from "@babylonjs/gui/2D/advancedDynamicTexture";
import type { Container } from "@babylonjs/gui/2D/controls/container";
import { Control } from "@babylonjs/gui/2D/controls/control";
import { areaOf, overlap } from "./area";
import { Floating } from "./floating";
import { spaceLetters } from "./gui";

/** How far parts may reach over the edge of what holds them, in pixels of the layout. */
const MARGIN = 16;

/** Paints controls that belong to another surface. */
class Pane extends Control {
	/** Where its corner lies on that surface. */
	readonly corner = { left: 0, top: 0 };
	/** False while the other surface paints the parts itself. */
	isApart = false;
	private isPainting = false;

	constructor(
		private readonly screen: AdvancedDynamicTexture,
		private readonly parts: readonly Control[],
	) {
		super("pane");
		for (const part of parts) {
			const render = part._render;
			// To hide it would mark it as changed, and have it painted anew whenever the screen is.
			part._render = (...given) => this.isApart === this.isPainting && render.apply(part, given);
		}
	}

	override _draw(context: Parameters<Control["_draw"]>[0]): void {
		spaceLetters(context, this.screen.idealRatio);
		context.translate(-this.corner.left, -this.corner.top);
		this.isPainting = true;
		for (const part of this.parts) {
			part._layout(part._cachedParentMeasure, context);
			part._render(context);
		}
		this.isPainting = false;
	}
}

function isFree(screen: AdvancedDynamicTexture, home: Container): boolean {
	const { children } = screen.rootContainer;
	let place = -1;
	for (let one: Container | null = home; one; one = one.parent) {
		if (!one.isVisible || one.notRenderable || one.scaleX !== 1 || one.scaleY !== 1) return false;
		if (one.parent === screen.rootContainer) place = children.indexOf(one);
	}
	const area = areaOf(home);
	for (let before = place + 1; before < children.length; before++)
		if (children[before]!.isVisible && overlap(areaOf(children[before]!), area) > 0) return false;
	return true;
}

/**
 * The parts stay where they are in `home`, which is on the screen already, and are seen before all else in it. None of them
 * may answer a finger.
 */
export function paintApart(screen: AdvancedDynamicTexture, home: Container, parts: readonly Control[]): void {
	const pane = new Pane(screen, parts);
	const floating = new Floating("restless", 1, pane, screen.getScene()!);
	// To the parts it's the screen, except that it hears of their changes only while it paints them itself.
	const host: AdvancedDynamicTexture = Object.create(screen, {
		markAsDirty: { value: () => (pane.isApart ? floating.refresh() : screen.markAsDirty()) },
	});
	for (const part of parts) part._link(host);
	screen.onDisposeObservable.addOnce(() => floating.dispose());

	screen.onEndLayoutObservable.add(() => {
		const wasApart = pane.isApart;
		pane.isApart = isFree(screen, home);
		if (!pane.isApart) return floating.hide();
		if (!wasApart) floating.refresh();
		const { left, top, width, height } = home._currentMeasure;
		const margin = Math.ceil(MARGIN * screen.idealRatio);
		pane.corner.left = Math.floor(left) - margin;
		pane.corner.top = Math.floor(top) - margin;
		floating.cover(pane.corner.left, pane.corner.top, Math.ceil(width) + 2 * margin, Math.ceil(height) + 2 * margin);
	});
}
