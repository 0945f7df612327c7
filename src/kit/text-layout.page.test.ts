// What the table of widths says of a text must hold for the text that is drawn.

import { expect, test } from "vitest";
import { fontAdvances } from "../data/font-advances";
import { FreeCamera, Scene, Vector3 } from "../engine/core";
import { readBytes } from "../engine/files";
import { createScreen } from "../engine/screen";
import { createEngine } from "../engine/start";
import { publish } from "../shell/globals";
import { FACE, textLabel } from "./text-layout";

test("a centred text stands in the middle of its place", async () => {
	const canvas = document.createElement("canvas");
	canvas.style.cssText = "width:1280px;height:800px";
	document.body.append(canvas);
	const scene = new Scene(createEngine());
	new FreeCamera("camera", Vector3.Zero(), scene);
	// The label draws in FACE, so the font has to be loaded under that name before the render, or
	// another face would be measured.
	document.fonts.add(await new FontFace(FACE, await readBytes("app:///assets/fonts/tahomabd.ttf")).load());
	// Without this table textWidth would count 1500 for every sign, and the indent would come out
	// wrong.
	publish("HV_FONT_ADVANCES", fontAdvances);

	const screen = createScreen("test", scene);
	const label = textLabel("note", 1060, 35, 27, "#ffffff", true);
	label.text = "Sedia untuk login atau tekan [+ REGISTER ACCOUNT] untuk akaun baru.";
	screen.addControl(label);
	scene.render();

	const { width, height } = screen.getSize();
	const { data } = screen.getContext().getImageData(0, 0, width, height);
	let [left, right] = [width, 0];
	for (let pixel = 0; pixel < width * height; pixel++) {
		// The fourth byte of a pixel is its alpha; whatever is fully transparent isn't text.
		if (!data[4 * pixel + 3]) continue;
		left = Math.min(left, pixel % width);
		right = Math.max(right, pixel % width);
	}
	// If nothing were drawn, left would stay at width and right at 0, and the comparison below
	// would still pass with a difference of 1.
	expect(right - left).toBeGreaterThan(width / 2);
	expect(Math.abs(left - (width - 1 - right))).toBeLessThan(6);
	scene.getEngine().dispose();
});
