// What changes all the time is seen as if the screen had painted it, and costs the screen nothing.

import { afterAll, expect, test } from "vitest";
import { hangBalloon } from "./balloon";
import { Color3, Color4, FreeCamera, Scene, Vector3 } from "./core";
import { Rectangle, TextBlock } from "./gui";
import { paintApart } from "./restless";
import { createScreen } from "./screen";
import { createEngine } from "./start";

const canvas = document.createElement("canvas");
canvas.style.cssText = "width:301px;height:301px";
document.body.append(canvas);
const engine = createEngine();
const scene = new Scene(engine);
scene.clearColor = new Color4(0, 0, 0, 1);
new FreeCamera("camera", Vector3.Zero(), scene);
afterAll(() => engine.dispose());

/**
 * Of 301 pixels, number 150 is the middle one. The map below spans about 75 to 226 and its marker
 * 143 to 158, so 200 shows bare map until the marker moves there.
 */
const MIDDLE = 150;
const EAST = 200;

async function colourAt(x: number): Promise<string> {
	// Each call renders a frame of its own before it reads, so two looks are two frames.
	scene.render();
	const [red, green, blue] = new Uint8Array((await engine.readPixels(x, MIDDLE, 1, 1)).buffer);
	return new Color3(red! / 255, green! / 255, blue! / 255).toHexString();
}

function square(colour: string, side: string): Rectangle {
	const made = new Rectangle(colour);
	return Object.assign(made, { width: side, height: side, background: colour, thickness: 0 });
}

test("marker and screen are painted without each other, and the marker never shines through what lies over its map", async () => {
	const screen = createScreen("screen", scene);
	const group = square("#00000000", "100%");
	const map = square("#00FF00", "50%");
	const marker = square("#FF0000", "10%");
	map.addControl(marker);
	group.addControl(map);
	screen.addControl(group);
	// Comes after the controls are joined, since adding them to the screen later would link the
	// marker to it again and undo this.
	paintApart(screen, map, [marker]);
	let paints = 0;
	screen.onEndRenderObservable.add(() => paints++);
	await expect.poll(() => colourAt(MIDDLE)).toBe("#FF0000");
	expect(await colourAt(EAST)).toBe("#00FF00");

	const before = paints;
	// From screen pixels to layout units: a square screen of 301 is fitted to a width of 1180, so
	// the ratio is about 0.255 and 50 pixels are 196 units.
	marker.leftInPixels = (EAST - MIDDLE) / screen.idealRatio;
	expect([await colourAt(MIDDLE), await colourAt(EAST)]).toEqual(["#00FF00", "#FF0000"]);
	expect(paints).toBe(before);

	let markerPaints = 0;
	marker.onAfterDrawObservable.add(() => markerPaints++);
	// Two frames follow, but the screen paints only in the first, and skips the marker while that
	// is painted apart.
	screen.markAsDirty();
	expect([await colourAt(MIDDLE), await colourAt(EAST)]).toEqual(["#00FF00", "#FF0000"]);
	expect([paints, markerPaints]).toEqual([before + 1, 0]);

	// It spans about 120 to 180, over the map but not over 200. Overlapping the map is enough to
	// make the screen paint the marker itself.
	const window = square("#0000FF", "20%");
	screen.addControl(window);
	expect([await colourAt(MIDDLE), await colourAt(EAST)]).toEqual(["#0000FF", "#FF0000"]);
	marker.leftInPixels = 0;
	expect([await colourAt(MIDDLE), await colourAt(EAST)]).toEqual(["#0000FF", "#00FF00"]);
	window.isVisible = false;
	expect(await colourAt(MIDDLE)).toBe("#FF0000");
	// The marker must vanish with any container around its map, not just with the map.
	group.isVisible = false;
	expect(await colourAt(MIDDLE)).toBe("#000000");
	group.isVisible = true;
	expect(await colourAt(MIDDLE)).toBe("#FF0000");
	screen.dispose();
	expect(await colourAt(MIDDLE)).toBe("#000000");
});

test("a balloon is moved and faded, but painted only once, and lies above the HUD and below windows", async () => {
	const screen = createScreen("screen", scene);
	const balloon = square("#FF00FF", "40px");
	balloon.height = "40px";
	hangBalloon(screen, balloon);
	let paints = 0;
	balloon.onAfterDrawObservable.add(() => paints++);
	await expect.poll(() => colourAt(MIDDLE)).toBe("#FF00FF");
	// It takes its size in the first frame.
	scene.render();
	const before = paints;
	balloon.leftInPixels = (EAST - MIDDLE) / screen.idealRatio;
	expect([await colourAt(MIDDLE), await colourAt(EAST)]).toEqual(["#000000", "#FF00FF"]);
	balloon.alpha = 0.5;
	// Half of 255 is 127.5, which may be rounded either way.
	expect(await colourAt(EAST)).toMatch(/^#(7F|80)00(7F|80)$/);
	expect(paints).toBe(before);
	balloon.alpha = 1;
	// Unscaled it would be 30 pixels wide and end near 165, short of the balloon at 200.
	const window = square("#0000FF", "10%");
	// As windows are drawn larger on a screen held upright.
	window.scaleX = window.scaleY = 10;
	screen.addControl(window);
	expect(await colourAt(EAST)).toBe("#FF00FF");
	// Only this flag changes between the two looks, and it puts the window above the balloon.
	window.isPointerBlocker = true;
	expect(await colourAt(EAST)).toBe("#0000FF");
	balloon.dispose();
	screen.dispose();
});

test("what a balloon says grows and shrinks with the screen", async () => {
	const screen = createScreen("screen", scene);
	const balloon = square("#000000", "200px");
	const text = new TextBlock("said", "Halo");
	text.fontSize = 40;
	balloon.addControl(text);
	hangBalloon(screen, balloon);
	const share = (): number => {
		// A new size needs some frames to settle in both text and balloon.
		for (let frame = 0; frame < 3; frame++) scene.render();
		return text.lines[0]!.width / balloon.widthInPixels;
	};
	const before = share();
	// Four times the first size, then back, so growing and shrinking are both tried.
	for (const side of [1204, 301]) {
		canvas.style.width = canvas.style.height = `${side}px`;
		engine.resize();
		expect(share()).toBeCloseTo(before, 1);
	}
	screen.dispose();
});
