// Small buttons under a large finger, in a real browser: a canvas of 400 by 400 points, one for each pixel.

import { afterAll, beforeAll, beforeEach, expect, test } from "vitest";
import { FreeCamera, PointerEventTypes, Scene, Vector3 } from "./core";
import { type AdvancedDynamicTexture, type Container, Control, Rectangle } from "./gui";
import { createScreen } from "./screen";
import { createEngine } from "./start";

const canvas = document.createElement("canvas");
let scene: Scene;
let screen: AdvancedDynamicTexture;
let tapped: string[];

beforeAll(() => {
	canvas.style.cssText = "position:fixed;left:0;top:0;width:400px;height:400px";
	document.body.append(canvas);
	scene = new Scene(createEngine());
	scene.activeCamera = new FreeCamera("camera", Vector3.Zero(), scene);
	scene.attachControl();
	screen = createScreen("fingers", scene);
	// A press that a control blocks doesn't come this far, so "world" stands for a touch that went
	// through the GUI.
	scene.onPointerObservable.add(() => tapped.push("world"), PointerEventTypes.POINTERDOWN);

	/** Places are in points, from the parent's corner. */
	const box = (name: string, [x, y, width, height]: number[], into: Container, isButton = true): Rectangle => {
		const made = new Rectangle(name);
		// The GUI multiplies pixel lengths by this ratio; dividing by it first makes a box of 16
		// come out 16 points wide.
		const unit = screen.idealRatio;
		made.horizontalAlignment = Control.HORIZONTAL_ALIGNMENT_LEFT;
		made.verticalAlignment = Control.VERTICAL_ALIGNMENT_TOP;
		Object.assign(made, {
			left: `${x! / unit}px`,
			top: `${y! / unit}px`,
			width: `${width! / unit}px`,
			height: `${height! / unit}px`,
		});
		made.thickness = 0;
		made.isPointerBlocker = true;
		// The pointer cursor is the mark by which a nearby touch finds a button; a box without it
		// has to be hit directly.
		if (isButton) made.hoverCursor = "pointer";
		made.onPointerClickObservable.add(() => tapped.push(name));
		into.addControl(made);
		return made;
	};
	const { rootContainer } = screen;
	box("left", [100, 100, 16, 16], rootContainer);
	box("right", [140, 100, 16, 16], rootContainer);
	const row = box("row", [100, 200, 200, 60], rootContainer);
	box("plus", [160, 20, 20, 20], row);
	box("hidden", [310, 30, 16, 16], rootContainer);
	const window = box("window", [300, 20, 80, 80], rootContainer, false);
	box("close", [60, 2, 16, 16], window);
	box("edge", [40, 18, 40, 4], window, false).hoverCursor = "ns-resize";
	// Hits are tested against measures that the layout fills in, so a frame has to be drawn before
	// the first touch.
	scene.render();
});
afterAll(() => scene.getEngine().dispose());
beforeEach(() => {
	tapped = [];
});

function point(type: string, x: number, y: number, pointerType = "touch"): void {
	const init = { pointerId: 5, pointerType, clientX: x, clientY: y, bubbles: true, buttons: type === "up" ? 0 : 1 };
	// In the Pointer Events standard a move has button -1, as no button changed, while buttons
	// stays 1 for a finger still down.
	canvas.dispatchEvent(new PointerEvent(`pointer${type}`, { ...init, button: type === "move" ? -1 : 0 }));
}

// Half a fingertip of 44 is 22, counted from a button's middle. "left" spans 100 to 116, its
// middle at 108: x = 94 is 14 away and reaches it, 85 is 23 away and falls through to the world.
// At 131 "left" is 23 away and "right" 17.
test.each([
	["a touch beside a small button", 94, 108, "touch", ["left"]],
	["a touch between two, nearer to the second", 131, 108, "touch", ["right"]],
	["a touch on the one, within the finger's reach of the other", 115, 108, "touch", ["left"]],
	["a touch farther away than half a fingertip", 85, 108, "touch", ["world"]],
	["a touch on an edge to be dragged, beside a small button", 366, 40, "touch", ["edge"]],
	["a mouse beside a small button", 94, 108, "mouse", ["world"]],
	["a touch beside the button within a row", 284, 230, "touch", ["plus"]],
	["a touch on the rest of the row", 180, 230, "touch", ["row"]],
	["a touch on a window, above a button that it covers", 318, 38, "touch", ["window"]],
	["a touch beside the way out of a window", 355, 45, "touch", ["close"]],
])("%s", (_, x, y, pointerType, reached) => {
	for (const type of ["down", "up"]) point(type, x, y, pointerType);
	expect(tapped).toEqual(reached);
});

// Up to 8 points count as trembling: from (94, 108) to (91, 110) is about 3.6, so the lift lands
// where the press was aimed. The slides cover 62 and 40, so the lift goes to the finger's real
// place and makes no click.
test.each([
	["trembles beside a small button", [94, 108], [91, 110], ["left"]],
	["slides off a button at one stroke", [108, 108], [108, 170], []],
	["slides from one button to another", [108, 108], [148, 108], []],
])("a finger that %s", (_, [x, y], [endX, endY], reached) => {
	// Where the last one was lifted makes no difference.
	point("down", endX!, 390);
	point("up", endX!, 390);
	tapped = [];
	point("down", x!, y!);
	point("move", endX!, endY!);
	point("up", endX!, endY!);
	expect(tapped).toEqual(reached);
	// A plain tap afterwards must still reach "left": no press or shift may linger from the finger
	// before.
	point("down", x!, y!);
	point("up", x!, y!);
	expect(tapped).toEqual([...reached, "left"]);
});
