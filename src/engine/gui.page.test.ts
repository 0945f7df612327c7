// The changes we make to the engine's GUI layer, on a real canvas.

import { afterAll, afterEach, beforeAll, expect, test, vi } from "vitest";
import { FreeCamera, Scene, Vector3 } from "./core";
import { type AdvancedDynamicTexture, Control, Image, Rectangle } from "./gui";
import { installGuiClipGuard } from "./gui-clip";
import { installGuiImageCache } from "./gui-images";
import { createScreen } from "./screen";
import { createEngine } from "./start";

let scene: Scene;
let screen: AdvancedDynamicTexture;
const canvas = document.createElement("canvas");
/** Every image that the GUI asked the engine for: a stand-in whose load the test ends. */
const made: { src: string; width: number; height: number; onload?(): void; onerror?(): void }[] = [];

beforeAll(() => {
	installGuiClipGuard();
	installGuiImageCache();
	canvas.style.cssText = "width:400px;height:400px";
	document.body.append(canvas);
	const engine = createEngine();
	scene = new Scene(engine);
	new FreeCamera("camera", Vector3.Zero(), scene);
	screen = createScreen("test", scene);
	engine.createCanvasImage = () => {
		const image = { src: "", width: 0, height: 0 };
		made.push(image);
		return image as unknown as ReturnType<typeof engine.createCanvasImage>;
	};
});
afterEach(() => {
	made.length = 0;
	// Otherwise the next test would find an address of this one in the cache, start no load and
	// have no made[0].
	Image.SourceImgCache.clear();
});
afterAll(() => scene.getEngine().dispose());

/**
 * Ends a load, counted in the order of making. The size has to be there before onload, as a
 * picture without one isn't taken as loaded; 8 across is below the 250 from which unpacking delays
 * the outcome, so expectations can follow at once.
 */
function arrive(index: number): void {
	Object.assign(made[index]!, { width: 8, height: 8 });
	made[index]!.onload!();
}

test("controls that show one address share one load; one that moved on or is gone hears nothing", () => {
	const [first, second, moved, gone] = [1, 2, 3, 4].map((index) => new Image(`${index}`, "app:///a.png"));
	moved!.source = "app:///b.png";
	gone!.dispose();
	expect(made.map((image) => image.src)).toEqual(["app:///a.png", "app:///b.png"]);
	arrive(0);
	expect([first, second, moved, gone].map((image) => image!.isLoaded)).toEqual([true, true, false, false]);
	expect(new Image("later", "app:///a.png").isLoaded).toBe(true);
	expect(made).toHaveLength(2);
});

test("a failed skill icon becomes the basic one, once, and a failed address is read afresh", () => {
	const record = vi.fn();
	vi.stubGlobal("HV_Diagnostics", { record });
	const icon = new Image("icon", "app:///assets/hv/skills/mg_firebolt.png?v=2");
	made[0]!.onerror!();
	expect(icon.source).toBe("app:///assets/hv/skills/nv_basic.png");
	// The basic icon has no substitute: its failure changes no source and starts no load, so the
	// third image below comes from the new control alone.
	made[1]!.onerror!();
	expect(icon.source).toBe("app:///assets/hv/skills/nv_basic.png");
	new Image("again", "app:///assets/hv/skills/nv_basic.png");
	expect(made).toHaveLength(3);
	expect(record.mock.calls.map(([crumb]) => crumb)).toEqual([
		{ event: "image-error", route: "mg_firebolt.png" },
		{ event: "image-error", route: "nv_basic.png" },
	]);
	vi.unstubAllGlobals();
});

test("letting go of a failed image leaves the newer one of the same address in the cache", () => {
	const old = new Image("old", "app:///a.png");
	made[0]!.onerror!();
	const newer = new Image("newer", "app:///a.png");
	// The old control still holds the failed entry, while the address now leads to the newer one.
	// Releasing by address alone would drop that, and the third control would start another load.
	old.dispose();
	new Image("third", "app:///a.png");
	expect(made).toHaveLength(2);
	arrive(1);
	expect(newer.isLoaded).toBe(true);
});

test("a load that ends without pixels keeps its controls waiting", () => {
	const image = new Image("image", "app:///a.png");
	// Width and height are still 0, so the outcome isn't passed on and the handlers stay in place
	// for the second onload.
	made[0]!.onload!();
	expect(image.isLoaded).toBe(false);
	arrive(0);
	expect(image.isLoaded).toBe(true);
});

test("only a control that asks for it clips what reaches over its edge", () => {
	const inked = (clip: boolean): boolean => {
		const frame = new Rectangle("frame");
		frame.widthInPixels = frame.heightInPixels = 100;
		frame.thickness = 0;
		if (clip) frame.forceClip = true;
		const child = new Rectangle("child");
		child.widthInPixels = 300;
		child.heightInPixels = 20;
		child.background = "red";
		frame.addControl(child);
		screen.addControl(frame);
		scene.render();
		const { width, height } = screen.getSize();
		// Thirty pixels from the middle must lie outside the frame's half width of 50 and inside
		// the child's 150, both times the screen's ratio; that holds for a ratio between 0.2 and
		// 0.6.
		const pixel = screen.getContext().getImageData(width / 2 + 30, height / 2, 1, 1).data;
		frame.dispose();
		return pixel[3]! > 0;
	};
	expect([inked(false), inked(true)]).toEqual([true, false]);
});

test("the widest window fits a wide, a square and an upright screen", () => {
	const window = new Rectangle("window");
	window.width = "1140px";
	window.height = "760px";
	window.horizontalAlignment = Control.HORIZONTAL_ALIGNMENT_CENTER;
	screen.addControl(window);
	// On 844 by 390 the height is the tighter limit, allowing a ratio of at most 390 / 760, about
	// 0.51; on 390 by 844 it is the width, with 390 / 1140, about 0.34.
	for (const [width, height] of [
		[844, 390],
		[500, 500],
		[390, 844],
	]) {
		scene.getEngine().setSize(width!, height!);
		scene.render();
		expect(window.leftInPixels + window.widthInPixels).toBeLessThanOrEqual(width!);
		expect(window.heightInPixels).toBeLessThanOrEqual(height!);
		expect(window.widthInPixels / window.heightInPixels).toBeCloseTo(1.5, 1);
	}
});
