// Whichever way the screen is held, everything on it can be seen and reached, and the world between it too.

import { afterAll, beforeAll, expect, test, vi } from "vitest";
import { fontAdvances } from "../data/font-advances";
import { type Area, areaOf, overlap } from "../engine/area";
import { FreeCamera, Scene, Vector3 } from "../engine/core";
import type { TextBlock } from "../engine/gui";
import { createEngine } from "../engine/start";
import type { Gameplay } from "../game/gameplay";
import { quietWorld } from "../game/quiet-world.fixture";
import { SLIM } from "../kit/slim";
import { installQuestJournal } from "../quests/journal";
import { installCastPanel } from "./cast-panel";
import { installChatWindow } from "./chat/chat";
import { installDrag } from "./drag";
import { installExpBars } from "./exp-bars";
import { installFastSlots } from "./fast-slots";
import { installHud } from "./hud";
import { installToasts } from "./toasts";
import { installTouch } from "./touch";

let scene: Scene;
let game: Gameplay;

beforeAll(() => {
	globalThis.HV_FONT_ADVANCES = fontAdvances;
	const canvas = document.createElement("canvas");
	canvas.style.cssText = "position:fixed;left:0;top:0;width:1280px;height:800px";
	document.body.append(canvas);
	scene = new Scene(createEngine());
	// Babylon can't render a scene that has no camera, and lookAt renders. The first camera made
	// becomes the active one.
	new FreeCamera("camera", Vector3.Zero(), scene);
	game = quietWorld(
		...[installTouch, installDrag, installFastSlots, installChatWindow, installExpBars, installHud],
		installCastPanel,
		installQuestJournal,
	);
	// setupUpgradedHUD calls these six setups, and no installer above brings them, so they are
	// stubbed by name. A further setup call in the HUD needs its stub or its installer here too.
	const elsewhere = ["CharacterNameHUD", "SpeechBubbleHUD", "UnifiedBagUI", "KafraDialog", "WorldMapModal"];
	for (const part of [...elsewhere, "LogoutConfirmModal"]) Object.assign(game, { [`setup${part}`]: vi.fn() });
	Object.assign(game, {
		scene,
		isLoaded: true,
		belowBuffs: () => SLIM.belowBox,
		npcCutinGroup: null,
		updateAvatarImage: vi.fn(),
		getIconSource: () => "",
		getBaseNextExp: () => 9,
		getJobNextExp: () => 9,
		charBaseExp: 0,
		charJobExp: 0,
		charJobLevel: 1,
		charLastX: 0,
		charLastY: 0,
		chatWidth: 0,
		chatHeight: 0,
		chatTextWidth: 0,
	});
	// This must follow the assignment above, because it returns at once while game.scene is
	// missing. The tests below then share this one HUD, so whatever a test changes it has to put
	// back.
	game.setupUpgradedHUD();
	followQuest();
});
afterAll(() => scene.getEngine().dispose());

/** As many lines as there can be. */
function followQuest(): void {
	const named = (name: string) => ({ name, huntId: 0, type: 0, mobId: 0, minLevel: 0, maxLevel: 0 });
	const objectives = ["Poring", "Lunatic", "Corporal Brand"].map((name) => ({ ...named(name), current: 0, total: 9 }));
	const quest = { id: 101, state: 1, startTime: 0, token: 1, expireTime: 4_000_000_000, objectives };
	// The journal gets its entry before the pin is set, since the pin names the quest by its id
	// alone.
	Object.assign(game, { serverOnline: true, questJournal: { ready: true, entries: [quest] } });
	game.setQuestPin(quest.id);
}

/**
 * These are names of controls, looked up in what lookAt returns. A part that is hidden or renamed
 * isn't in there, and reading its width then throws, so the test fails instead of passing over it.
 */
const PARTS = [
	"questTracker",
	"playerBox",
	"minimapBox",
	"topRightMenu",
	"fastSlotsLeft",
	"fastSlotsRight",
	"chat",
	"expDock",
];

/**
 * Resizes the engine, renders, and returns the areas of the visible controls by name. The filter
 * asks for a control's own isVisible, and of two controls with the same name the later one wins.
 * Areas are read after rendering because Babylon's GUI measures its controls while it draws.
 */
function lookAt(width: number, height: number): Record<string, Area> {
	scene.getEngine().setSize(width, height);
	for (let frame = 0; frame < 3; frame++) scene.render();
	const controls = game.hudAdt!.getDescendants(false, ({ isVisible }) => isVisible);
	return Object.fromEntries(controls.map((control) => [control.name, areaOf(control)]));
}

test.each([
	["a desktop window", 1280, 800, 0],
	["a tablet", 768, 1024, 0],
	["a phone", 390, 844, 44],
	["a phone held across", 844, 390, 0],
	["a small phone", 360, 640, 40],
])("on %s nothing of the HUD lies over something else or over the character", (_, width, height, thumb) => {
	const at = lookAt(width, height);
	// The character is taken to stand in the middle, from 36% to 48% of the height. On 390 by 844
	// that is 165 to 225 across and about 304 to 405 down.
	const character = { left: width / 2 - 30, top: height * 0.36, width: 60, height: height * 0.12 };
	const all = [...PARTS.map((name) => at[name]!), character];
	const screen = { left: 0, top: 0, width, height };
	for (const [index, one] of all.entries()) {
		// A precision of -1 allows a difference of less than 5 square pixels, so a part counts as
		// wholly on the screen despite rounding. The pairs below are compared once, as slice
		// leaves out those already done.
		expect(overlap(one, screen)).toBeCloseTo(one.width * one.height, -1);
		for (const other of all.slice(index + 1)) expect(overlap(one, other)).toBeLessThan(1);
	}
	// The shorter side counts, with half a pixel for rounding. Where thumb is 0 this demands
	// nothing.
	for (const name of ["bagBtn", "hudStBtn", "fastSlot1", "fastSlot16"])
		expect(Math.min(at[name]!.width, at[name]!.height)).toBeGreaterThanOrEqual(thumb - 0.5);
});

test("on a phone held upright the words below the small map can be seen, and hide nothing of it", () => {
	const { minimapImg, minimapTapBar, minimapBox } = lookAt(390, 844);
	expect(overlap(minimapImg!, minimapTapBar!)).toBe(0);
	expect(overlap(minimapBox!, minimapTapBar!)).toBeCloseTo(minimapTapBar!.width * minimapTapBar!.height, 0);
});

test("on a phone held upright the followed quest stands below the states, and makes way for a portrait", () => {
	const free = lookAt(390, 844).questTracker!;
	// Pretends that the states reach 164 further down. The pin is set again so that the tracker is
	// laid out with the new value.
	game.belowBuffs = () => SLIM.belowBox + 164;
	game.setQuestPin(101);
	const below = lookAt(390, 844).questTracker!;
	// Places are given in the screen's own units, areas in pixels. Two boxes of 476 and 260 units
	// stand side by side on 390 pixels, so a unit is less than 0.53 pixels and the 164 come to
	// less than 87. Hence 70 is asked for.
	expect([below.top > free.top + 70, below.height < free.height]).toEqual([true, true]);
	// The portrait comes first and goes second, so the group is null again for the tests that
	// follow. The features' everyFrame is called by hand to let them notice the change.
	for (const shown of [true, false]) {
		game.npcCutinGroup = shown ? ({} as never) : null;
		for (const { everyFrame } of game.features) everyFrame?.(16, 0);
		expect(Boolean(lookAt(390, 844).questTracker)).toBe(!shown);
	}
	game.belowBuffs = () => SLIM.belowBox;
	game.setQuestPin(101);
});

test.each([
	[360, 640],
	[390, 844],
	[844, 390],
])("on a phone of %i to %i whoever is asked for a target sees who is near", (width, height) => {
	game.showCastHud("Mammonite - Tap monster", 0);
	// The ground around the character: on 360 by 640 it runs from 36 to 324 across and from 224 to
	// 352 down.
	const near = { left: width * 0.1, top: height * 0.35, width: width * 0.8, height: height * 0.2 };
	expect(overlap(lookAt(width, height).hvCastHud!, near)).toBeLessThan(1);
	game.hideCastHud();
});

test("a phone that was turned looks as if it never had been", () => {
	const before = lookAt(844, 390);
	lookAt(390, 844);
	// Compares the exact areas of the visible controls, without tolerance. That also catches a
	// control which was hung on another parent while upright and didn't come back to its old
	// place.
	expect(lookAt(844, 390)).toEqual(before);
});

test("what is told of a thing can be read beside the way out", () => {
	const item = { name: "Red Potion", type: "usable", amount: 20 };
	game.showTooltipCard({ type: "item", item } as never);
	for (const [width, height] of [
		[360, 640],
		[844, 390],
	] as const) {
		const { tooltipClose, tooltipName, tooltipKind, tooltipDesc } = lookAt(width, height);
		for (const words of [tooltipName, tooltipKind, tooltipDesc]) {
			expect(overlap(words!, tooltipClose!)).toBeLessThan(1);
		}
	}
	game.hideTooltipCard();
});

test("on a phone held upright a long notice has room for all its words", () => {
	// The clock is faked before the toasts are installed and shown, so the timers they start can
	// be run to their end below and none outlives the test.
	vi.useFakeTimers();
	installToasts(game);
	lookAt(390, 844);
	const told = "Permintaan beli dihantar. Item/zeny dikemaskini oleh server.";
	game.spawnNotificationPopup(told);
	const lines = game.hudAdt!.getDescendants(false, ({ name }) => name === "toastText") as TextBlock[];
	// Joined with single spaces, the lines must give the whole sentence again. A shortened text or
	// a word broken in two would show up here.
	expect(lines.map(({ text }) => text).join(" ")).toBe(told);
	vi.runAllTimers();
	vi.useRealTimers();
});
