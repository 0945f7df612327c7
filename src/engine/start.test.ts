import { NullEngine } from "@babylonjs/core/Engines/nullEngine";
import { expect, test, vi } from "vitest";
import { keepDrawing } from "./start";

test("a frame that throws reaches whoever watches, and the next one is drawn all the same", () => {
	vi.spyOn(console, "log").mockImplementation(() => {});
	const asked: ((time: number) => void)[] = [];
	const engine = new NullEngine();
	engine.customAnimationFrameRequester = {
		requestAnimationFrame: (draw: (time: number) => void) => asked.push(draw),
	};
	const drawn: string[] = [];
	keepDrawing(engine, () => {
		drawn.push("frame");
		if (drawn.length === 2) throw new Error("broken frame");
	});
	const next = (): void => asked.shift()!(performance.now());
	next();
	expect(next).toThrow("broken frame");
	next();
	next();
	expect([drawn.length, asked.length]).toEqual([4, 1]);
	engine.dispose();
});
