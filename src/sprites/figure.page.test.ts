// A figure on the screen: the trimmed frames of its sheet, back on their place, pixel for pixel.

import { afterAll, beforeAll, expect, test } from "vitest";
import { Camera, Color4, FreeCamera, Mesh, Scene, StandardMaterial, Vector3 } from "../engine/core";
import { joinCrowd } from "../engine/crowd";
import { CreatePlane } from "../engine/shapes";
import { createEngine } from "../engine/start";
import { parseACT } from "./actions";
import { ActorRenderer } from "./actor-renderer";
import { showAction } from "./figure-actions";
import { CELL, drawFigure, FEET } from "./figure-sheet";
import { parseSPR } from "./images";
import { SpriteParser, spriteParser } from "./sprite-parser";
import { actFile, PALETTE, sprFile } from "./written-sprites.fixture";

const canvas = document.createElement("canvas");
let scene: Scene;

/**
 * Every fifth pixel has index 0 and stays clear, the others run from 1 to 255: pixel 254 gets 254
 * % 255 + 1 = 255, pixel 256 starts over with 2. The sizes differ, so a wrong frame shows.
 */
const SPRITE = sprFile(
	[
		[30, 50],
		[21, 33],
		[44, 17],
	].map(([width, height]) => ({
		width: width!,
		height: height!,
		pixels: Array.from({ length: width! * height! }, (_, i) => (i % 5 ? (i % 255) + 1 : 0)),
	})),
);
/**
 * The place shifts with frame and action, so a neighbouring column or direction gives other
 * pixels: action 10, frame 2 has x = 2 * 4 - 10 % 9 = 7. Frames 0 and 3 share an image but lie 12
 * apart.
 */
const ACTIONS = actFile(
	Array.from({ length: 104 }, (_, action) =>
		[0, 1, 2, 0].map((spr, f) => ({ spr, x: f * 4 - (action % 9), y: -30 - action / 8, joint: [f, -40] as const })),
	),
);

beforeAll(() => {
	canvas.style.cssText = `width:${CELL}px;height:${CELL}px`;
	document.body.append(canvas);
	scene = new Scene(createEngine());
	scene.clearColor = new Color4(0, 0, 0, 1);
	// Looks level along the ground's edge, one screen pixel a sprite pixel.
	const camera = new FreeCamera("camera", new Vector3(0, 1.6, -10), scene);
	camera.mode = Camera.ORTHOGRAPHIC_CAMERA;
	// With the camera at height 1.6 the view takes in heights 0 to 3.2, just what the plane of the
	// first test covers. Change one and the other has to follow.
	camera.orthoLeft = camera.orthoBottom = -1.6;
	camera.orthoRight = camera.orthoTop = 1.6;
});
afterAll(() => scene.getEngine().dispose());

/** As a phone does while the game is in the background. Whoever was seen is seen again, though nothing was copied. */
async function startRendererAnew(): Promise<void> {
	const engine = scene.getEngine();
	const seen = async (): Promise<string> => {
		scene.render();
		return String(await engine.readPixels(0, 0, CELL, CELL));
	};
	const before = await seen();
	// No texture may hold on to its bytes here, so whatever shows again after the loss can't come
	// from a kept copy.
	expect(engine.getLoadedTexturesCache().filter(({ _bufferView }) => _bufferView)).toEqual([]);
	const renderer = canvas.getContext("webgl2")!.getExtension("WEBGL_lose_context")!;
	// Both listeners are in place before the context is lost; an event missed would leave its
	// promise waiting forever.
	const lost = new Promise((done) => canvas.addEventListener("webglcontextlost", done, { once: true }));
	const restored = new Promise((done) => engine.onContextRestoredObservable.addOnce(done));
	renderer.loseContext();
	await lost;
	// It can't be had back before everybody has heard that it is gone.
	setTimeout(() => renderer.restoreContext());
	await restored;
	await expect.poll(async () => (await seen()) === before).toBe(true);
}

test("every cell that the offsets pick is the one that was drawn, with its feet on the ground", async () => {
	const sprites = new SpriteParser();
	sprites.loadFile = async (path) =>
		(path.endsWith("act") ? ACTIONS : path.endsWith("pal") ? PALETTE : SPRITE).buffer as ArrayBuffer;
	sprites.acquirePeerBuild("m", 1, 0, "Knight");
	const sheet = await sprites.loadCharacterTexture("walk", scene, "m", 1, 0, "Knight");

	const plane = CreatePlane("body", { size: 3.2 }, scene);
	plane.position.y = 1.6;
	const skin = new StandardMaterial("skin", scene);
	skin.disableLighting = true;
	skin.emissiveColor.set(1, 1, 1);
	skin.diffuseTexture = sprites.createCharacterTextureView(sheet, scene);
	skin.useAlphaFromDiffuseTexture = true;
	plane.material = skin;
	joinCrowd(plane);
	await scene.whenReadyAsync();

	const sprite = parseSPR(SPRITE);
	const act = parseACT(ACTIONS);
	const { frames } = showAction({ bodySpr: sprite, bodyAct: act, hairSpr: sprite, hairAct: act }, "walk");
	const sunk = CELL - FEET.y;
	for (const [direction, column] of [
		[0, 0],
		[3, 1],
		[6, 2],
		[7, 3],
		[2, 5],
	] as const) {
		const view = skin.diffuseTexture as typeof sheet;
		view.uOffset = column / 8;
		// Sheet rows count from the top but v from the bottom: direction 6, column 2 gives u = 2/8
		// and v = 1/8, and is cell 6 * 8 + 2 = 50 in frames.
		view.vOffset = (7 - direction) / 8;
		scene.render();
		const seen = new Uint32Array((await scene.getEngine().readPixels(0, 0, CELL, CELL)).buffer);
		const cell = new Uint32Array(CELL * CELL).fill(0xff000000);
		const placed = frames[direction * 8 + column] ?? [];
		// Read back from the bottom row up.
		drawFigure(placed, { pixels: cell, start: (CELL - 1) * CELL, step: -CELL, width: CELL, height: CELL }, 0, -sunk);
		const wrong = cell.findIndex((pixel, i) => pixel !== seen[i]);
		expect([direction, column, wrong]).toEqual([direction, column, -1]);
	}
	// The plane must still be there, or only the empty background would be compared. It goes
	// afterwards, so that the next test doesn't find it in the scene.
	await startRendererAnew();
	plane.dispose();
});

test("a finger meets a figure exactly where it is seen", async () => {
	// The scene and camera are shared and not put back, so this test has to come after the one
	// above, which needs the orthographic view.
	const camera = scene.activeCamera as FreeCamera;
	camera.mode = Camera.PERSPECTIVE_CAMERA;
	camera.position.set(0.7, 6, -5);
	camera.setTarget(new Vector3(0, 1, 0));
	// Object.assign returns its first argument, so this is the shared parser itself with the
	// fields of a fresh one, and the loadFile set next applies wherever spriteParser is used.
	const sprites = Object.assign(spriteParser, new SpriteParser());
	sprites.loadFile = async (path) => (path.endsWith("act") ? ACTIONS : SPRITE).buffer as ArrayBuffer;
	const mesh = CreatePlane("mob_1", { size: 1.8 }, scene);
	mesh.position.set(0.2, 0.9, 0.3);
	mesh.billboardMode = Mesh.BILLBOARDMODE_Y;
	const material = new StandardMaterial("mob_1", scene);
	material.emissiveColor.set(1, 1, 1);
	const renderer = new ActorRenderer();
	const mob = { id: "mob_1", mesh, material };
	renderer.attach(mob, (await renderer.prepareActor("golem", scene))!);
	await scene.whenReadyAsync();
	scene.render();
	const seen = new Uint8Array((await scene.getEngine().readPixels(0, 0, CELL, CELL)).buffer);
	let shown = 0;
	for (let y = 0; y < CELL; y += 2) {
		for (let x = 0; x < CELL; x += 2) {
			const at = ((CELL - 1 - y) * CELL + x) * 4;
			// The background is black, so a sum under 60 counts as nothing seen; very dark pixels
			// of the figure are passed over too.
			if (seen[at]! + seen[at + 1]! + seen[at + 2]! < 60) continue;
			shown++;
			expect(scene.pick(x, y)?.pickedMesh?.metadata?.monster, `${x}, ${y}`).toBe(mob);
		}
	}
	// Without this the loop would also succeed on a black picture, where it skips every pixel.
	expect(shown).toBeGreaterThan(50);
	await startRendererAnew();
});
