// What hangs over a point of the world stays there in a window of any size, and what the fingers do to the world's map.

import { afterAll, beforeAll, expect, test, vi } from "vitest";
import { hangBalloon } from "../engine/balloon";
import { FreeCamera, Scene, Vector3 } from "../engine/core";
import { type Control, Rectangle } from "../engine/gui";
import { pixelsPerUnit } from "../engine/projection";
import { createScreen } from "../engine/screen";
import { createEngine } from "../engine/start";
import type { Gameplay } from "../game/gameplay";
import { quietWorld } from "../game/quiet-world.fixture";
import { nameSize } from "../kit/slim";
import { textWidth } from "../kit/text-layout";
import { installSigns } from "../online/signs";
import { clock } from "../shell/clock";
import type { PeerActor } from "../sprites/actor";
import { otherPlayers } from "../sprites/other-players";
import { installNumbers } from "./numbers";
import { installSpeech } from "./speech";
import { installToasts } from "./toasts";
import { installTouch } from "./touch";
import { installWorldMap } from "./world-map";

/**
 * One canvas, scene and game serve all the tests below, so each test puts back what it moved: the
 * speaker's place, the bubbles it hung, the actors it listed. A bubble left behind would push
 * those of the next test upwards.
 */
const canvas = document.createElement("canvas");
let game: Gameplay;
let scene: Scene;

/** A window 2160 high: two of its pixels to each unit of the GUI. */
beforeAll(() => {
	canvas.style.cssText = "position:fixed;left:0;top:0;width:2400px;height:2160px";
	document.body.append(canvas);
	scene = new Scene(createEngine());
	// Things at z = 0 are then 10 units away, the distance that the sum in gui() counts with.
	const camera = new FreeCamera("camera", new Vector3(0, 0, -10), scene);
	camera.setTarget(Vector3.Zero());
	scene.attachControl();
	game = quietWorld(installTouch, installToasts, installNumbers, installSpeech, installWorldMap, installSigns);
	game.scene = scene;
	game.hudAdt = createScreen("hud", scene);
	game.playerMesh = { position: { x: 1, y: 0.65, z: 0 }, scaling: { y: 1 } } as never;
	scene.render();
});
afterAll(() => scene.getEngine().dispose());

/** The height of the view, 10 units away from the camera, is 1080 units of the GUI. */
const gui = (units: number): number => Math.round((units * 1080) / (20 * Math.tan(scene.activeCamera!.fov / 2)));

/** The engine tells where a control is in pixels of the window. */
const middle = (control: Control): number[] => [control.leftInPixels / 2, control.topInPixels / 2];

// The player stands at x = 1, so the bubble is gui(1) right of the middle; upwards is negative. It
// lives for 5000 ms: with 300 of them left it is half clear, and a new speech makes the same
// bubble solid again.
test("a bubble hangs over the head, fades and is gone", () => {
	game.showSpeechBubble("  Hai  ");
	const bubble = game.speechBubbleGui!;
	expect(middle(bubble)).toEqual([gui(1), -gui(2) - 32]);
	expect(game.speechBubbleTxt!.text).toBe("Hai");
	game.updateSpeechBubble(4700);
	expect(bubble.alpha).toBe(0.5);
	game.showSpeechBubble("Lagi");
	expect(bubble.alpha).toBe(1);
	game.updateSpeechBubble(5000);
	expect(bubble.isVisible).toBe(false);
});

// At x = 4 a bubble this wide would run over the right edge. A layer's offset is its centre and
// its scale half its size, on a screen that reaches from -1 to 1, so a sum of 1 means that the
// bubble ends exactly at the edge.
test("a long speech has one bubble, which stays whole at the edge of the screen", () => {
	const player = game.playerMesh!.position;
	player.x = 4;
	game.showSpeechBubble("Ada sesiapa mahu ke gua di bawah bukit malam ini? Saya ada ramuan merah lebih.");
	scene.render();
	const { offset, scale } = scene.layers.find(({ name }) => name === "playerSpeechBubbleBalloon")!;
	expect(offset.x + scale.x).toBeCloseTo(1);
	player.x = 1;
	// Were the speech cut into parts, another one would be showing after 4000 ms. It still begins
	// with its first word, and the whole is gone at 5000 ms.
	game.updateSpeechBubble(4000);
	expect(game.speechBubbleTxt!.text).toMatch(/^Ada/);
	game.updateSpeechBubble(1000);
	expect(game.speechBubbleGui!.isVisible).toBe(false);
});

test("what was said before moves up for what is said beside it, whoever speaks", () => {
	const answer = new Rectangle("answer");
	answer.widthInPixels = 300;
	answer.heightInPixels = 100;
	game.showSpeechBubble("Petang, Budi!");
	hangBalloon(game.hudAdt!, answer, true);
	[answer.leftInPixels, answer.topInPixels] = middle(game.speechBubbleGui!) as [number, number];
	// Draws a frame, since the balloons are laid out while rendering, and names the lower of the
	// two. On the way it checks that they don't overlap: their centres must be at least half of
	// each height apart, with 1e-6 left for rounding.
	const lowest = (): string => {
		scene.render();
		const shown = scene.layers.filter(({ name, isEnabled }) => isEnabled && name.endsWith("Balloon"));
		const [one, other] = shown.sort((a, b) => a.offset.y - b.offset.y);
		expect(other!.offset.y - one!.offset.y).toBeGreaterThanOrEqual(one!.scale.y + other!.scale.y - 1e-6);
		return one!.name;
	};
	// The answer was hung later and at the same place, so it keeps the place and the player's
	// words move up. When the player speaks again, the order turns round.
	expect(lowest()).toBe("answerBalloon");
	game.showSpeechBubble("Jom!");
	expect(lowest()).toBe("playerSpeechBubbleBalloon");
	answer.dispose();
	game.updateSpeechBubble(5000);
});

test("what was said first finds room above all that came after it", () => {
	// Each bubble is 100 high. The second reaches from -50 to 50 and the third from -160 to -60,
	// so those two fit as they are. The first wants the place of the second; moved up by one
	// height only, it would land on the third, so it has to go above both.
	const said = [0, 0, -110].map((top, at) => {
		const bubble = new Rectangle(`said${at}`);
		bubble.widthInPixels = 300;
		bubble.heightInPixels = 100;
		hangBalloon(game.hudAdt!, bubble, true);
		bubble.topInPixels = top;
		return bubble;
	});
	scene.render();
	const heights = said.map(({ name }) => scene.layers.find((layer) => layer.name === `${name}Balloon`)!.offset.y);
	const { scale } = scene.layers.find(({ name }) => name === "said0Balloon")!;
	// All three are of one size, so twice the half height is the least distance between two
	// centres.
	expect(heights[0]! - heights[2]!).toBeGreaterThanOrEqual(2 * scale.y - 1e-6);
	for (const bubble of said) bubble.dispose();
});

test("what another player says is one bubble, which fades after five seconds", () => {
	// No sprites are fetched: the test is about the bubble alone.
	const load = vi.spyOn(otherPlayers, "load").mockReturnValue(undefined as never);
	const actor = {
		id: "budi",
		peerGame: game,
		peerBuild: {},
		peerViews: {},
		peerLoads: {},
		mesh: game.playerMesh,
	} as unknown as PeerActor;
	// The head is at x = 2, right of the middle, so a bubble that has been placed has a left above
	// 0. One that waited for the next update to be placed would still be at 0.
	const head = { getAbsolutePosition: () => new Vector3(2, 0, 0), dispose() {} };
	Object.assign(actor, { peerHeadAnchor: head, peerSession: game._characterSession });
	actor.peerGeneration = game.serverGeneration;
	game.monsters = [actor as never];
	otherPlayers.speak(actor, "Tolong! ".repeat(20));
	const bubble = actor.peerBubble!;
	expect(bubble.leftInPixels, "it is over the speaker from its first frame").toBeGreaterThan(0);
	// Five seconds before peerBubbleUntil is the moment of speaking, so the numbers are ages of
	// the bubble in ms. The result is its alpha, or false once it is hidden or no longer the
	// actor's.
	const clearness = [0, 4300, 4700, 5000].map((after) => {
		otherPlayers.update(actor, 16, actor.peerBubbleUntil! - 5000 + after, false);
		return actor.peerBubble === bubble && bubble.isVisible && bubble.alpha;
	});
	expect(clearness).toEqual([1, 1, 0.5, false]);
	bubble.dispose();
	load.mockRestore();
	game.monsters = [];
});

test("one's own name stands in the middle below one's feet, whoever was played before", () => {
	game.setupCharacterNameHUD();
	const name = game.characterNameLabel!;
	name.text = "Melur";
	const letters = textWidth("Melur", nameSize(1200));
	// A precision of -1 lets the two sides differ by less than 5 units.
	expect(name.paddingLeftInPixels + letters).toBeCloseTo(name.widthInPixels / 2, -1);
});

test("one's own name makes way for what somebody says where it stands", () => {
	game.characterNameAnchor = { position: { y: -1.45 } } as never;
	game.placeCharacterName();
	const name = game.characterNameLabel!;
	const words = new Rectangle("words");
	words.widthInPixels = 300;
	words.heightInPixels = 100;
	hangBalloon(game.hudAdt!, words, true);
	// The words are put exactly where the name stands. The name gives way only when it is placed
	// again after a frame with the balloon in it, and comes back at the first placing after the
	// balloon is gone.
	[words.leftInPixels, words.topInPixels] = middle(name) as [number, number];
	scene.render();
	game.placeCharacterName();
	expect(name.notRenderable).toBe(true);
	words.dispose();
	game.placeCharacterName();
	expect(name.notRenderable).toBe(false);
});

test("numbers rise from where the blow fell and leave nothing behind", () => {
	// The three blows are more than one world unit apart in x, so makeRoom lifts none of them and
	// each starts at its own point.
	game.spawnDamagePopup(1, 2, 0, 35, false, true);
	game.spawnDamagePopup(-2, 0, 0, 120, true);
	game.spawnDamagePopup(-4, 0, 0, "BLOCKED", false, false, "#38bdf8");
	expect(game.damagePopups.map(({ txt }) => [txt.text, txt.colour])).toEqual([
		["-35", "#f87171"],
		["CRIT! 120", "#ef4444"],
		["BLOCKED", "#38bdf8"],
	]);
	// A frame of 0 ms draws the numbers without ageing them, which shows where they start.
	game.updateDamagePopups(0);
	const { txt } = game.damagePopups[0]!;
	expect(txt.seen).toEqual({ left: gui(1), top: -gui(2) });
	game.updateDamagePopups(400);
	// After 400 of 800 ms alpha is 0.5. offsetY is 400 × 0.045 = 18 pixels, and the point in the
	// world has risen by 18 × 0.02 = 0.36 as well: both movements add up.
	expect(txt).toMatchObject({ alpha: 0.5, seen: { left: gui(1), top: -gui(2 + 18 * 0.02) - 18 } });
	// This brings life to exactly 0, which already counts as over. With the last number gone the
	// mesh is switched off too.
	game.updateDamagePopups(400);
	expect(game.damagePopups).toEqual([]);
	expect(scene.getMeshByName("worldText")!.isEnabled()).toBe(false);
});

test("a board hangs over its keeper, is tapped there, and goes with them", () => {
	// Only id 7 has an actor here, and the map never counts as changed, so a board can fail only
	// for want of its keeper.
	const keeper = { serverId: 7, mesh: { position: { x: 1, y: 0, z: 0 } }, offsetY: 1.6, speed: 150 };
	const tapped = vi.fn();
	game.serverEffectActor = (id) => (id === 7 ? (keeper as never) : undefined);
	game.stampServerMap = () => () => true;
	const hang = (text: string): boolean =>
		game.hangSign(7, "board", { board: { text, fill: "#364344", border: "#d5b65a", tapped }, at: "head", up: 90 });
	const frame = (): void => {
		for (const feature of game.features) feature.everyFrame?.(16, clock());
	};
	// tapSign takes pixels of the window: the middle is at 1200, 1080, and each GUI unit has two
	// pixels. The 90 is the board's own "up".
	const tap = (): boolean => game.tapSign!(1200 + 2 * gui(1), 1080 - 2 * (gui(1.35) + 90));
	game.isLoaded = true;
	// A tap is answered at once with true or false, but the keeper's callback runs from a timer.
	// The fake clock lets the test step in between.
	vi.useFakeTimers();
	expect(hang("Apples")).toBe(true);
	frame();
	expect(tap()).toBe(true);
	expect(game.tapSign!(1200, 1080)).toBe(false);
	vi.runAllTimers();
	expect(tapped).toHaveBeenCalledOnce();
	// Whoever taps a stall that closes in the same moment doesn't reach it.
	tap();
	// The keeper goes after the tap and before its timer, so the callback must not run a second
	// time.
	for (const feature of game.features) feature.unitGone?.(keeper as never);
	vi.runAllTimers();
	vi.useRealTimers();
	expect(tapped).toHaveBeenCalledOnce();
	// With the keeper gone there is no board left to hit, and nothing can be hung over an id
	// without an actor.
	expect([tap(), game.hangSign(8, "board", {})]).toEqual([false, false]);
});

test("the world's map follows one finger and grows under two", () => {
	game.currentMap = "payon";
	game.setupWorldMapModal();
	game.showWorldMap();
	scene.render();
	const finger = (type: "down" | "move" | "up", id: number, x: number): void => {
		const init = { pointerId: id, pointerType: "touch", clientX: x, clientY: 400, bubbles: true, buttons: 1 };
		canvas.dispatchEvent(new PointerEvent(`pointer${type}`, init));
	};
	finger("down", 1, 300);
	finger("down", 2, 400);
	// The fingers were 100 pixels apart and are now 200, so the zoom doubles from 1 to 2.
	finger("move", 2, 500);
	expect(game.wmZoom).toBeCloseTo(2);
	finger("up", 2, 500);
	// The finger that is left over from a pinch doesn't move the map, or it would jump as the
	// other one lifts. Only a new touch does: 50 pixels are 25 units.
	finger("move", 1, 200);
	expect(game.wmPanX).toBe(0);
	finger("up", 1, 200);
	finger("down", 3, 300);
	finger("move", 3, 350);
	expect(game.wmPanX).toBe(25);
	finger("up", 3, 350);
	game.hideWorldMap();
	expect(game.worldMapModal!.isVisible).toBe(false);
});

test("a finger means the same place where each point has four pixels", () => {
	const engine = scene.getEngine();
	const plain = pixelsPerUnit(game.hudAdt!);
	// Half the scaling level gives twice the pixels to draw, so idealRatio goes from 2 to 4.
	// Fingers are told in points of the window, so pixelsPerUnit has to stay as it was.
	engine.setHardwareScalingLevel(0.5);
	expect(game.hudAdt!.idealRatio).toBe(4);
	expect(pixelsPerUnit(game.hudAdt!)).toBe(plain);
	engine.setHardwareScalingLevel(1);
});
