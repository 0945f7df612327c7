// Pictures that were drawn here, on the graphics card.

import { afterAll, expect, test } from "vitest";
import { Scene } from "./core";
import { uploadPixels } from "./drawn-again";
import { createEngine } from "./start";

/**
 * Runs the upload of a picture with numbered pixels to its end, then reads the texture back and
 * compares.
 */
const canvas = document.createElement("canvas");
document.body.append(canvas);
const engine = createEngine();
const scene = new Scene(engine);
afterAll(() => engine.dispose());

test("a large picture arrives whole, a strip at a time", async () => {
	// At 4000 bytes a row, a strip of 1 << 20 bytes holds 262 rows, so 701 rows go in three: 262,
	// 262 and 177.
	const [width, height] = [1000, 701];
	const again = (): Uint32Array => Uint32Array.from({ length: width * height }, (_, place) => 0xff000000 + place);
	const steps = uploadPixels(scene, again(), { width, height, again });
	let pauses = 0;
	let step = steps.next();
	for (; !step.done; step = steps.next()) pauses++;
	expect(pauses).toBeGreaterThan(1);
	const seen = await engine._readTexturePixels(step.value, width, height);
	// Drawn afresh, since uploadPixels hands the first array's memory to reuse.
	expect(new Uint32Array(seen.buffer)).toEqual(again());
});
