// Fingers and the wheel on the world and on the windows before it, in a real browser.

import { afterAll, beforeAll, beforeEach, expect, test, vi } from "vitest";
import { FreeCamera, Scene, Vector3 } from "../engine/core";
import type { Control, Rectangle } from "../engine/gui";
import { createScreen } from "../engine/screen";
import { CreateGround, CreatePlane } from "../engine/shapes";
import { createEngine } from "../engine/start";
import { panel } from "../kit/window-kit";
import { installTouch } from "../ui/touch";
import type { Actor } from "./actors";
import { installCamera } from "./camera";
import type { Gameplay } from "./gameplay";
import { actorsUnder, installInput } from "./input";
import { meadow, quietWorld, standing } from "./quiet-world.fixture";

const canvas = document.createElement("canvas");
let game: Gameplay;
let scene: Scene;
let button: Rectangle;
const pressed = vi.fn();

beforeAll(() => {
	// Fixed in the corner at 400 by 400, so that the client coordinates of an event are the
	// canvas's own pixels.
	canvas.style.cssText = "position:fixed;left:0;top:0;width:400px;height:400px";
	document.body.append(canvas);
	scene = new Scene(createEngine());
	const camera = new FreeCamera("camera", new Vector3(0, 18, -20), scene);
	camera.setTarget(Vector3.Zero());
	scene.attachControl();
	game = quietWorld(installCamera, installTouch, installInput);
	game.scene = scene;
	// The ground answers with the same point for whatever ray, so a tap on the world has somewhere
	// to go wherever the finger is.
	game.gat = Object.assign(meadow(), { raycast: () => ({ x: 1, y: 0, z: 2 }) });
	game.handleSkillWorldPointer = () => false;
	game.setupTouchAndPointerListeners(scene, camera);
	game.hudAdt = createScreen("hud", scene);
});
afterAll(() => scene.getEngine().dispose());

beforeEach(() => {
	Object.assign(game, { isLoaded: true, playerMesh: standing(), pinchCooldownTimer: 0, targetZoomFactor: 0.8 });
	// Tests follow each other within milliseconds. A tap remembered from the last one would make
	// the first tap of the next look like the second half of a double tap.
	Object.assign(game, { worldTap: undefined, controlTap: undefined });
	vi.mocked(game.walkAlong).mockClear();
	pressed.mockClear();
	// Built anew each time, because tests dispose of it or change its alpha. Its 540 units are 200
	// pixels here: a finger at 100, 100 is on it, one at 300, 300 is not.
	button?.dispose();
	button = panel("button", { left: 0, top: 0, width: 540, height: 540 });
	game.bindTouchButton(button, pressed);
	game.hudAdt!.addControl(button);
	// Controls get their place on the screen when a frame is drawn; before that a finger wouldn't
	// find the button.
	scene.render();
});

type Doing = "down" | "move" | "up" | "cancel";

/** Fingers on a canvas of 400 by 400: the button takes its upper left quarter. */
function touch(type: Doing, id: number, x: number, y: number): PointerEvent {
	const init = { pointerId: id, pointerType: "touch", clientX: x, clientY: y, bubbles: true, buttons: 1 };
	return new PointerEvent(`pointer${type}`, init);
}
const finger = (...doing: Parameters<typeof touch>): boolean => canvas.dispatchEvent(touch(...doing));
const tapWorld = (id: number): void => {
	finger("down", id, 300, 300);
	finger("up", id, 300, 300);
};
const walks = (): number => vi.mocked(game.walkAlong).mock.calls.length;

test("a press on a button is none on the world, and one on the world walks", () => {
	// Finger 10 still holds the button while finger 11 taps the world, and that tap must not walk.
	// Once both are lifted, tap 12 does.
	finger("down", 10, 100, 100);
	finger("down", 11, 300, 300);
	finger("up", 11, 300, 300);
	expect(walks()).toBe(0);
	finger("up", 10, 100, 100);
	expect(pressed).toHaveBeenCalledOnce();
	tapWorld(12);
	expect(walks()).toBe(1);
});

test("a tap finds its way without the triangles of the ground", () => {
	const ground = CreateGround("ground", { width: 200, height: 200 }, scene);
	// Picking with a ray asks a mesh through `intersects`, so a call here would mean that the
	// ground's triangles were searched. The way has to come from the grid's raycast.
	const searched = vi.spyOn(ground, "intersects");
	tapWorld(13);
	expect(walks()).toBe(1);
	expect(searched).not.toHaveBeenCalled();
	ground.dispose();
});

test("the second half of a double tap doesn't press what the first has opened under it", () => {
	tapWorld(15);
	const opened = panel("opened", { width: 1080, height: 1080 });
	game.bindTouchButton(opened, pressed);
	game.hudAdt!.addControl(opened);
	scene.render();
	tapWorld(15);
	expect(pressed).not.toHaveBeenCalled();
	// This tap is 100 pixels away from the first, so it can't be the other half of a double tap
	// and presses at once.
	finger("down", 16, 200, 300);
	finger("up", 16, 200, 300);
	expect(pressed).toHaveBeenCalledOnce();
	opened.dispose();
});

test("the second half of a double tap doesn't press what the first has left there", () => {
	const under = vi.fn();
	const behind = panel("behind", { left: 540, top: 540, width: 540, height: 540 });
	// Added last, it lies over `behind` in the same quarter and takes tap 50, which removes it.
	// Tap 51 then finds `behind` at that spot, and tap 52 finds the bare world; neither may count.
	const before = panel("before", { left: 540, top: 540, width: 540, height: 540 });
	game.bindTouchButton(behind, under);
	game.bindTouchButton(before, () => before.dispose());
	for (const part of [behind, before]) game.hudAdt!.addControl(part);
	scene.render();
	tapWorld(50);
	scene.render();
	tapWorld(51);
	expect(under).not.toHaveBeenCalled();
	behind.dispose();
	scene.render();
	tapWorld(52);
	expect(walks()).toBe(0);
	// The same button can be pressed as fast as one likes.
	for (const id of [53, 54]) {
		finger("down", id, 100, 100);
		finger("up", id, 100, 100);
	}
	expect(pressed).toHaveBeenCalledTimes(2);
});

test("the second half of a double tap doesn't agree to what the first has only shown", () => {
	let means = "look it through";
	const agree = panel("agree", { width: 1080, height: 1080 });
	const press = vi.fn(() => (means = "yes"));
	// The third argument tells what a press would mean at the moment. The first tap turns it from
	// "look it through" into "yes", so the second would agree to something that the player hasn't
	// read, although the button is the same.
	game.bindTouchButton(agree, press, () => means);
	game.hudAdt!.addControl(agree);
	scene.render();
	tapWorld(60);
	tapWorld(61);
	expect(press).toHaveBeenCalledOnce();
	agree.dispose();
});

test("two taps are as far apart as the finger made them, also when a slow frame lies between", () => {
	game.monsters = [{ mesh: standing(1, 0, 2) } as never];
	game.handleMonsterTap = vi.fn();
	// All four events are made at once and so carry nearly the same time stamps. The loop below
	// holds back the second "down" by 400 ms, as a slow frame would. Times taken on arrival would
	// lie at least 400 ms apart; those of the events stay below 200.
	const taps = [17, 18].flatMap((id) => [touch("down", id, 300, 300), touch("up", id, 300, 300)]);
	for (const [index, event] of taps.entries()) {
		for (const end = performance.now() + (index === 2 ? 400 : 0); performance.now() < end; );
		canvas.dispatchEvent(event);
	}
	game.monsters = [];
	const [first, second] = vi.mocked(game.handleMonsterTap).mock.calls.map(([, time]) => time!);
	expect(second! - first!).toBeLessThan(200);
});

test("a tap means whoever stands there, not a picture or a sign beside them that reaches that far", () => {
	const { tapSign } = game;
	// A sign that claims a tap when asked loosely but not when asked closely: whoever really
	// stands under the finger has to come before it.
	game.tapSign = (_x, _y, closely) => !closely;
	const [CLERK, PLAYER] = [1, 0];
	game.monsters = [
		{ serverKind: CLERK, size: 1.8, x: 0 },
		{ serverKind: PLAYER, size: 3.2, x: 1 },
	].map(({ serverKind, size, x }) => {
		const mesh = CreatePlane(`mob_${serverKind}`, { size }, scene);
		// The player's plane is 3.2 wide around x = 1, so it reaches from -0.6 to 2.6, and at z =
		// -1 it is nearer to the camera than the clerk's.
		mesh.position.set(x, size / 2, -x);
		return { serverKind, mesh } as never;
	});
	game.handleMonsterTap = vi.fn();
	scene.render();
	// The first point is 0.2 from the clerk's middle but also behind the player's plane: the clerk
	// is meant. The second is the player's middle. The third is still on his plane, yet 1.3 beside
	// him, so nobody is met, and the sign keeps the tap from becoming a walk.
	const met = [new Vector3(-0.2, 0.8, 0), new Vector3(1, 0.8, -1), new Vector3(2.3, 0.8, -1)].map((point, id) => {
		const seen = Vector3.TransformCoordinates(point, scene.getTransformMatrix());
		// Projected coordinates run from -1 to 1 with y upwards, pixels from 0 to 400 with y
		// downwards: 0, 0 becomes 200, 200.
		const at = [200 + 200 * seen.x, 200 - 200 * seen.y] as const;
		vi.mocked(game.handleMonsterTap).mockClear();
		finger("down", 70 + id, ...at);
		finger("up", 70 + id, ...at);
		return vi.mocked(game.handleMonsterTap).mock.lastCall?.[0].serverKind;
	});
	// Tidied up before the check, so that a failure leaves no actors or sign to the tests after
	// it.
	for (const { mesh } of game.monsters) mesh.dispose();
	Object.assign(game, { monsters: [], tapSign });
	expect([met, walks()]).toEqual([[CLERK, PLAYER, undefined], 0]);
});

test("a spell for a friend doesn't meet the player, who stands before them", () => {
	const [own, friend] = [0, 1].map((z) => {
		const mesh = CreatePlane(`mob_${z}`, { size: 3.2 }, scene);
		// The camera is at z = -20, so `own` at 0 stands before the friend at 1. Sorted by
		// nearness alone, `own` would come first; it has to come last.
		mesh.position.set(0, 1.6, z);
		return { serverKind: 0, mesh } as Actor;
	});
	game.monsters = [friend!];
	scene.render();
	const chest = Vector3.TransformCoordinates(new Vector3(0, 1, 1), scene.getTransformMatrix());
	scene.pointerX = 200 + 200 * chest.x;
	scene.pointerY = 200 - 200 * chest.y;
	expect(actorsUnder(game, scene, own)).toEqual([friend, own]);
	// The friend stays in `game.monsters`, but without a mesh he can't be met any more. The player
	// is then the one left, also 22 pixels to the side.
	friend!.mesh.dispose();
	scene.pointerX += 22;
	expect(actorsUnder(game, scene, own)).toEqual([own]);
	own!.mesh.dispose();
	game.monsters = [];
});

test("a button that is dimmed stays so, and one that a press dims too", () => {
	button.alpha = 0.4;
	finger("down", 13, 100, 100);
	expect(button.alpha).toBeCloseTo(0.3);
	finger("up", 13, 100, 100);
	expect(button.alpha).toBe(0.4);
	button.alpha = 1;
	// The press itself dims the button while the finger is being lifted. Putting back the alpha of
	// 1 from before the touch would undo that.
	pressed.mockImplementationOnce(() => {
		button.alpha = 0.4;
	});
	finger("down", 14, 100, 100);
	finger("up", 14, 100, 100);
	expect(button.alpha).toBe(0.4);
});

test.each<[string, () => void]>([
	[
		"a button whose window was rebuilt meanwhile",
		() => {
			finger("down", 20, 100, 100);
			// The control that took the "down" is gone when the "up" comes, so forgetting the
			// finger can't be left to it.
			button.dispose();
			finger("up", 20, 100, 100);
		},
	],
	[
		"a button, when the system takes it away",
		() => {
			finger("down", 21, 100, 100);
			finger("cancel", 21, 100, 100);
		},
	],
	[
		"the world, and is lifted over a button",
		() => {
			finger("down", 22, 300, 300);
			finger("move", 22, 100, 100);
			finger("up", 22, 100, 100);
		},
	],
	[
		"the world, when the system takes it away",
		() => {
			finger("down", 23, 300, 300);
			finger("cancel", 23, 300, 300);
		},
	],
])("a finger that was on %s holds up no later tap", (_, happens) => {
	happens();
	// What happened before may have walked by itself; just the tap that follows is counted.
	vi.mocked(game.walkAlong).mockClear();
	tapWorld(30);
	// A number left in either set would pass for a finger that still rests on the screen, and as
	// with the held button, later taps would go nowhere.
	expect([walks(), game.activePointers.size, globalThis.activeGUIPointers?.size]).toEqual([1, 0, 0]);
});

test("two fingers zoom and send nobody anywhere, and no tap counts right after them", () => {
	finger("down", 40, 250, 300);
	finger("down", 41, 300, 300);
	finger("move", 41, 350, 300);
	// The fingers go from 50 to 100 pixels apart. Those 50 more, at 0.0022 each, take 0.11 off the
	// factor: 0.8 becomes 0.69.
	expect(game.targetZoomFactor).toBeCloseTo(0.8 - 50 * 0.0022);
	finger("up", 41, 350, 300);
	finger("up", 40, 250, 300);
	tapWorld(42);
	expect(walks()).toBe(0);
});

test("the wheel zooms within the limits, but not under an open window", () => {
	const turn = (deltaY: number): void => {
		canvas.dispatchEvent(new WheelEvent("wheel", { deltaY, clientX: 300, clientY: 300, bubbles: true }));
	};
	turn(-100);
	expect(game.targetZoomFactor).toBeCloseTo(0.7);
	// 100 of the wheel are 0.1 of the factor, so 900 would lead from 0.7 to 1.6; it stops at the
	// limit of 1.
	turn(900);
	expect(game.targetZoomFactor).toBe(1);
	// A window holds the wheel back when a feature names its field and the control there is
	// visible. Otherwise the last turn would lead to 0.9.
	game.addFeature({ windows: { statusWindow: {} } });
	game.statusWindow = { isVisible: true } as Control as Rectangle;
	turn(-100);
	game.statusWindow = null;
	expect(game.targetZoomFactor).toBe(1);
});
