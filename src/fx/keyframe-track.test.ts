import { expect, test } from "vitest";
import { type StrKey, type StrLayer, sample } from "./keyframe-track";

const key = (frame: number, type: number, more: Partial<StrKey> = {}): StrKey => ({
	frame,
	type,
	pos: [0, 0],
	xy: [0, 0, 0, 0, 0, 0, 0, 0],
	image: 0,
	imageType: 0,
	delay: 0,
	angle: 0,
	color: [1, 1, 1, 1],
	src: 5,
	dst: 6,
	...more,
});
const layer = (...keys: StrKey[]): StrLayer => ({ textures: ["a", "b", "c", "d"], keys });
const seenAt = (shown: StrLayer, frames: number[]): (number | undefined)[] =>
	frames.map((frame) => sample(shown, frame)?.pos[0]);

test("a layer moves only where a change begins with its state", () => {
	const moving = layer(key(10, 0, { pos: [100, 0] }), key(10, 1, { pos: [4, 0], angle: 2 }), key(30, 0));
	expect(seenAt(moving, [9, 10, 12.5, 29.5, 30, 31])).toEqual([undefined, 100, 110, 178, 0, undefined]);
	expect(sample(moving, 12.5)!.angle).toBe(5);

	const still = layer(key(0, 0, { pos: [1, 0] }), key(20, 0, { pos: [2, 0] }));
	expect(seenAt(still, [0, 19.99, 20, 20.1])).toEqual([1, 1, 2, undefined]);

	const late = layer(
		key(0, 0, { pos: [1, 0] }),
		key(5, 1, { pos: [9, 0] }),
		key(20, 0, { pos: [2, 0] }),
		key(25, 1, { pos: [9, 0] }),
	);
	expect(seenAt(late, [6, 21, 26])).toEqual([1, 2, undefined]);

	// After the last state its change goes on for as long as the effect runs.
	const endless = layer(key(0, 0), key(0, 1, { pos: [1, 0] }));
	expect(seenAt(endless, [500])).toEqual([500]);
});

test.each([
	[2, [0, 1, 2, 3, 3]],
	[3, [0, 1, 2, 3, 0]],
	[4, [0, 3, 2, 1, 0]],
	[0, [0, 0, 0, 0, 0]],
])("pictures that follow each other in the way %i", (imageType, images) => {
	const changing = layer(key(0, 0), key(0, 1, { imageType, delay: 0.5 }));
	expect([0, 2, 4, 6, 8].map((frame) => sample(changing, frame)!.image)).toEqual(images);
});
