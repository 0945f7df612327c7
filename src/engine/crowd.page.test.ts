// Who covers whom in a crowd, and how few draws it takes.

import { afterAll, beforeEach, expect, test } from "vitest";
import { Color3, Color4, FreeCamera, type Mesh, Scene, StandardMaterial, Vector3 } from "./core";
import { joinCrowd } from "./crowd";
import { uploadPixels } from "./drawn-again";
import { PixelArtTexture } from "./pixel-art";
import { CreatePlane } from "./shapes";
import { createEngine } from "./start";

const canvas = document.createElement("canvas");
canvas.style.cssText = "width:64px;height:64px";
document.body.append(canvas);
const engine = createEngine();
let scene: Scene;

// The engine serves all tests, but the crowd is kept per scene, so each test starts with nobody in
// it.
beforeEach(() => {
	scene?.dispose();
	scene = new Scene(engine);
	scene.clearColor = new Color4(0, 0, 0, 1);
	// At the height of the figures' middles and looking along z, so the middle pixel meets whoever
	// stands at x = 0, and a smaller z is nearer.
	new FreeCamera("camera", new Vector3(0, 0.5, -10), scene);
});
afterAll(() => engine.dispose());

/**
 * A plane of size 1 whose middle is at y = 0.5 thus stands on ground at y = 0.
 */
const STANCE = { middle: 0.5, feet: 0, shade: 0 };

function paint(mesh: Mesh, colour: string): StandardMaterial {
	const material = new StandardMaterial(mesh.name, scene);
	// Unlit, a figure shows its glow alone, so the pixel read back is exactly the colour given.
	material.disableLighting = true;
	material.emissiveColor = Color3.FromHexString(colour);
	mesh.material = material;
	return material;
}

function stand(colour: string, z: number, wears?: { mesh: Mesh; order: number }): Mesh {
	const mesh = CreatePlane(colour, { size: 1, updatable: true }, scene);
	// Must come before joining: the crowd takes the parent at that moment as the figure that the
	// plane belongs to. `z` then counts for nothing.
	if (wears) mesh.parent = wears.mesh;
	else mesh.position.set(0, 0.5, z);
	const square = (): Uint32Array => new Uint32Array(16).fill(0xffffffff);
	const white = uploadPixels(scene, square(), { width: 4, height: 4, again: square }).next().value;
	paint(mesh, colour).diffuseTexture = new PixelArtTexture(scene, white!, STANCE);
	joinCrowd(mesh, wears?.order);
	return mesh;
}

/** The colour in the middle of the picture. */
async function seen(): Promise<string> {
	await scene.whenReadyAsync();
	scene.render();
	const [red, green, blue] = new Uint8Array((await engine.readPixels(32, 32, 1, 1)).buffer);
	return new Color3(red! / 255, green! / 255, blue! / 255).toHexString();
}

test("whoever stands nearer covers the others, also after changing places", async () => {
	const red = stand("#FF0000", 1);
	const green = stand("#00FF00", 0);
	expect(await seen()).toBe("#00FF00");
	green.position.z = 2;
	expect(await seen()).toBe("#FF0000");
	// Who is disabled stays in the crowd but is passed over in each frame; disposing takes them
	// out.
	red.setEnabled(false);
	expect(await seen()).toBe("#00FF00");
	green.dispose();
	expect(await seen()).toBe("#000000");
});

test("what is worn lies over or under the body, but never over someone who stands before it", async () => {
	const body = stand("#FF0000", 1);
	// Joined after the body, whose order is 0, yet painted before it.
	stand("#0000FF", 0, { mesh: body, order: -2 });
	expect(await seen()).toBe("#FF0000");
	stand("#FFFF00", 0, { mesh: body, order: 3 });
	expect(await seen()).toBe("#FFFF00");
	// Nearer than the body at 1, so painted after all its planes, even the one of order 3.
	stand("#00FF00", 0.5);
	expect(await seen()).toBe("#00FF00");
});

test("glass between two figures covers the one behind it alone", async () => {
	stand("#FF0000", 2);
	const glass = CreatePlane("glass", { size: 3 }, scene);
	glass.position.z = 1;
	// Just below 1, so that it is sorted among what is transparent and parts the crowd in two
	// draws; 0.999 * 255 still rounds to 255.
	paint(glass, "#0000FF").alpha = 0.999;
	expect(await seen()).toBe("#0000FF");
	stand("#00FF00", 0);
	expect(await seen()).toBe("#00FF00");
});

test("forty figures that share their textures are one draw", async () => {
	const first = stand("#FF0000", 0);
	for (let i = 1; i < 40; i++) {
		const next = CreatePlane("next", { size: 1, updatable: true }, scene);
		next.position.set(i / 40, 0.5, i);
		// One material means one texture, which takes a single place among those of the draw.
		next.material = first.material;
		joinCrowd(next);
	}
	// A frame beforehand, so that only a settled one is counted.
	await seen();
	let draws = 0;
	const draw = engine.drawElementsType.bind(engine);
	engine.drawElementsType = (...given) => {
		draws++;
		draw(...given);
	};
	await seen();
	expect(draws).toBe(1);
});
