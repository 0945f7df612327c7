/*
 * Runs the frame loop, the buffer memory and the size watch on an engine that shows nothing. The
 * engine's requests for a frame land in a queue, and a test takes the oldest out and runs it, so
 * no frame comes unless it is called for. Every test gets an empty queue and an engine of its own.
 */
import { Buffer } from "@babylonjs/core/Buffers/buffer";
import { NullEngine } from "@babylonjs/core/Engines/nullEngine";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { FreeCamera, Scene, Vector3 } from "./core";
import { CreatePlane } from "./shapes";
import { keepDrawing, noticeTurns, rememberBuffers } from "./start";

let engine: NullEngine;
const asked: ((time: number) => void)[] = [];
const next = (): void => asked.shift()!(performance.now());
beforeEach(() => {
	vi.spyOn(console, "log").mockImplementation(() => {});
	asked.length = 0;
	engine = new NullEngine();
	engine.customAnimationFrameRequester = {
		requestAnimationFrame: (draw: (time: number) => void) => asked.push(draw),
	};
});
afterEach(() => engine.dispose());

test("a frame that throws reaches whoever watches, and the next one is drawn all the same", () => {
	const drawn: string[] = [];
	keepDrawing(engine, () => {
		drawn.push("frame");
		if (drawn.length === 2) throw new Error("broken frame");
	});
	next();
	expect(next).toThrow("broken frame");
	next();
	next();
	// The broken frame counts among the four. One request is left: none would mean that the loop
	// had stopped, two that it ran double.
	expect([drawn.length, asked.length]).toEqual([4, 1]);
});

test("copies of a model are still drawn after a frame that broke off", () => {
	const scene = new Scene(engine);
	new FreeCamera("camera", new Vector3(0, 0, -5), scene);
	const model = CreatePlane("model", { size: 1 }, scene);
	// Hidden itself, the model is drawn only for its copy.
	model.isVisible = false;
	model.createInstance("copy");
	let draws = 0;
	model.onBeforeRenderObservable.add(() => draws++);
	keepDrawing(engine, () => scene.render());
	next();
	// Breaks off once, after the meshes are chosen and before they are drawn. So the first and
	// third frames count, which makes two.
	scene.onAfterActiveMeshesEvaluationObservable.addOnce(() => {
		throw new Error("broken frame");
	});
	expect(next).toThrow("broken frame");
	next();
	expect(draws).toBe(2);
});

test("what is laid out anew for every frame can still be drawn when a phone's renderer has started anew", () => {
	rememberBuffers();
	const corners = new Float32Array(12);
	const buffer = new Buffer(engine, corners, true, 3);
	// Phones don't tell how large one is.
	buffer.getBuffer()!.capacity = 0;
	// Hands over two of the four corners, starting at the first.
	buffer.updateDirectly(corners, 0, 2);
	buffer._rebuild();
	expect(buffer.getBuffer()).toBeTruthy();
});

test("a phone that is turned has its screens laid out anew, once", () => {
	noticeTurns(engine);
	const told = vi.fn();
	engine.onResizeObservable.add(told);
	keepDrawing(engine, () => {});
	next();
	// The size was noted when the watch began, so an unchanged first frame tells nothing.
	expect(told).not.toHaveBeenCalled();
	vi.spyOn(engine, "getRenderWidth").mockReturnValue(256);
	next();
	next();
	expect(told).toHaveBeenCalledOnce();
});
