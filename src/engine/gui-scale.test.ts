/*
 * Asks for 200px, then 100px, at a ratio of 0.5: the old height comes to 100 on this screen, yet
 * the new one must still count as a change.
 */
import { Rectangle } from "@babylonjs/gui/2D/controls/rectangle";
import { expect, it } from "vitest";
import { installGuiScale } from "./gui-scale";

it("gives a control its new size, whatever the old one comes to on this screen", () => {
	installGuiScale();
	const box = new Rectangle();
	const screen = { idealHeight: 1080, idealRatio: 0.5, getSize: () => ({ width: 960, height: 540 }), markAsDirty() {} };
	Object.assign(box, { _host: screen });
	box.height = "200px";
	box.height = "100px";
	expect(box.heightInPixels).toBe(50);
});
