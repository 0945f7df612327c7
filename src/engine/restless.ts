// Small parts of a screen that change all the time. Any change has a whole screen painted anew, so these are painted on a
// surface of their own, as long as nothing lies before them.

import type { AdvancedDynamicTexture } from "@babylonjs/gui/2D/advancedDynamicTexture";
import type { Container } from "@babylonjs/gui/2D/controls/container";
import { Control } from "@babylonjs/gui/2D/controls/control";
import { areaOf, overlap } from "./area";
import { Floating } from "./floating";

/** How far parts may reach over the edge of the square that holds them, as a share of its side. */
const MARGIN = 0.05;

/** Paints controls that belong to another surface. */
class Pane extends Control {
	/** Where its corner lies on that surface. */
	readonly corner = { left: 0, top: 0 };

	constructor(private readonly parts: readonly Control[]) {
		super("pane");
	}

	override _draw(context: Parameters<Control["_draw"]>[0]): void {
		context.translate(-this.corner.left, -this.corner.top);
		for (const part of this.parts) {
			part._layout(part._cachedParentMeasure, context);
			part._render(context);
		}
	}
}

function isFree(screen: AdvancedDynamicTexture, home: Container): boolean {
	for (let one: Container | null = home; one; one = one.parent) if (!one.isVisible) return false;
	const area = areaOf(home);
	return !screen.rootContainer.children.some(
		(other) => other.isVisible && !home.isAscendant(other) && overlap(areaOf(other), area) > 0,
	);
}

/** The parts stay where they are in the square `home`, which is on the screen already, and are seen before all else in it. */
export function paintApart(screen: AdvancedDynamicTexture, home: Container, parts: readonly Control[]): void {
	const pane = new Pane(parts);
	const floating = new Floating("restless", 1, pane, screen.getScene()!);
	let isApart = false;
	// To the parts it's the screen, except that it hears of their changes only while it paints them itself.
	const host: AdvancedDynamicTexture = Object.create(screen, {
		markAsDirty: { value: () => (isApart ? floating.refresh() : screen.markAsDirty()) },
	});
	for (const part of parts) part._link(host);

	const leaveOut = (isLeftOut: boolean): void => {
		for (const part of parts) part.notRenderable = isLeftOut;
	};
	screen.onEndLayoutObservable.add(() => {
		isApart = isFree(screen, home);
		leaveOut(isApart);
		if (!isApart) return floating.hide();
		const { left, top, width } = home._currentMeasure;
		const margin = Math.ceil(width * MARGIN);
		pane.corner.left = left - margin;
		pane.corner.top = top - margin;
		floating.cover(pane.corner.left, pane.corner.top, width + 2 * margin);
	});
	screen.onEndRenderObservable.add(() => leaveOut(false));
}
