/*
 * Runs the buff icons on a real scene and canvas, with a quiet world in place of the server. One
 * world is built for all the tests, and before each the page, the selection and the server's
 * records are emptied. The tests send statuses through `serverStatusEffect`, move time by handing
 * `now` to the drawing, and read the slots as short strings. One test needs no screen and checks
 * the reckoning of time alone.
 */
import { afterAll, beforeAll, beforeEach, expect, test } from "vitest";
import { fontAdvances } from "../../data/font-advances";
import { FreeCamera, Scene, Vector3 } from "../../engine/core";
import { Container, type Control } from "../../engine/gui";
import { createScreen } from "../../engine/screen";
import { createEngine } from "../../engine/start";
import type { Gameplay } from "../../game/gameplay";
import { quietWorld } from "../../game/quiet-world.fixture";
import { HV_TCP_DATA } from "../../net/tables";
import { clock } from "../../shell/clock";
import { installTouch } from "../touch";
import { clockText, expiryOf, secondsLeft } from "./buffs";
import { installBuffHud } from "./install";

const OWN = 7;
let game: Gameplay;
let scene: Scene;

beforeAll(() => {
	globalThis.HV_FONT_ADVANCES = fontAdvances;
	const canvas = document.createElement("canvas");
	document.body.append(canvas);
	scene = new Scene(createEngine());
	scene.activeCamera = new FreeCamera("camera", new Vector3(0, 0, -10), scene);
	game = quietWorld(installTouch, (world) => {
		Object.assign(world, {
			scene,
			charAccountId: OWN,
			serverOnline: true,
			serverStatusEffects: new Map(),
			serverSelfState: {},
			// `installBuffHud` extends these methods, so they have to stand on the world before it
			// is called.
			syncServerOptionEffects: () => {},
			clearServerActorEffects: () => {},
			clearServerSkillVisuals: () => {},
			// Plays the part of a frame, so that a test can choose the time the features are told.
			updateMonsters: (frameMs: number, now: number) => {
				for (const feature of world.features) feature.everyFrame?.(frameMs, now);
			},
			serverStatusEffect: (event: { id: number; status: number; active: boolean }) => {
				const own = world.serverStatusEffects.get(event.id)!;
				// The event itself becomes the record, so a new event for the same status brings
				// one without `hudExpiresAt`.
				if (event.active) own.set(event.status, event as never);
				else own.delete(event.status);
			},
		});
		installBuffHud(world);
	});
	game.hudAdt = createScreen("hud", scene);
	game.mainHudGroup = new Container("mainHudGroup");
	game.hudAdt.addControl(game.mainHudGroup);
	// `build` hangs its parts on `mainHudGroup` and follows the size of `hudAdt`, so both must be
	// there first.
	for (const feature of game.features) feature.hudBuilt?.();
});
afterAll(() => scene.getEngine().dispose());

beforeEach(() => {
	game.clearBuffHUD();
	game.serverStatusEffects = new Map([[OWN, new Map()]]);
	game.serverSelfState = {};
});

const status = (number: number, duration?: number, active = true): void =>
	game.serverStatusEffect({ type: "statusEffect", id: OWN, status: number, active, duration } as never);
/**
 * The trim takes off the space left by an icon that has no text, as with a status without end.
 */
const icons = (): string[] =>
	game.buffSlots.filter(({ box }) => box.isVisible).map(({ key, text }) => `${key} ${text.text}`.trim());
const tap = (control: Control): void => void control.onPointerClickObservable.notifyObservers({} as never);

test("what the server says of the time is taken at its word", () => {
	const [now, before] = [1000, 5000];
	// NaN fails each comparison in `expiryOf` and so counts as having no end, while undefined
	// keeps what was known before.
	const said = [90_000, 0, 9999, 2147483647, Number.NaN, undefined];
	expect(said.map((duration) => expiryOf(duration, before, now))).toEqual([91_000, null, null, null, null, before]);
	expect([null, 0, 59, 60, 61, 125].map(clockText)).toEqual(["", "0s", "59s", "1m", "1m", "2m"]);
	expect([secondsLeft(1001, 1000), secondsLeft(900, 1000), secondsLeft(undefined, 0)]).toEqual([1, 0, null]);
});

test("an icon counts down, stays at nothing until the server ends it, and then goes", () => {
	status(10, 90_000);
	const start = clock();
	status(46, 5000);
	status(HV_TCP_DATA.limits.mailDailyStatus, 9999);
	// Status 46 and the count of the day's letters were sent too, but neither may have an icon.
	expect(icons()).toEqual(["efst:10 1m"]);
	// Half a second after a forced draw is too early for the next, so this one changes nothing.
	game.renderBuffHUD(false, start + 500);
	// Some 58.5 seconds are left of the 90, and they are rounded up to 59.
	game.updateMonsters(16, start + 31_500);
	expect(icons()).toEqual(["efst:10 59s"]);
	tap(game.buffSlots[0]!.box);
	expect(game.buffDetails!.text).toMatch(/^Blessing\nBaki (89|90) saat\.$/);
	game.updateMonsters(16, start + 200_000);
	expect(icons()).toEqual(["efst:10 0s"]);
	expect(game.buffDetails!.text).toBe("Blessing\nMenunggu pengesahan tamat daripada server.");
	status(10, undefined, false);
	expect([icons(), game.buffHud!.isVisible, game.buffTooltip!.isVisible]).toEqual([[], false, false]);
});

test("icons tell the states that the body shows", () => {
	// Poison has two bits set here and must still give one icon. Body state 6 is shown as Stone
	// Curse, as 1 is.
	game.serverSelfState = { effectState: 1 | 8192, healthState: 1 | 128 | 4 | 16 | 2, bodyState: 6, spiritBalls: 3 };
	game.syncServerOptionEffects(OWN, {});
	const harmful = ["body", "poison", "silence", "blind", "curse"];
	expect(icons()).toEqual(["sight", "ruwach", "spirits 3", ...harmful]);
	tap(game.buffSlots[2]!.box);
	expect(game.buffDetails!.text).toBe("Spirit Spheres x3\nAktif; tempoh mengikut server.");
	// The three helpful icons come first, so the first harmful border is at index 3.
	expect(game.buffSlots.map(({ box }) => box.color === "#f3a3a3").indexOf(true)).toBe(3);
	game.clearServerActorEffects(OWN);
	expect([game.buffHud!.isVisible, game.buffTooltip!.isVisible]).toEqual([false, false]);
});

test("the thirteenth icon stands on a page of its own; alone there are none", () => {
	for (let one = 0; one < 13; one++) status(one, 9999);
	expect([icons().length, game.buffPageText!.text]).toEqual([12, "Buff 1 / 2 >"]);
	tap(game.buffSlots[0]!.box);
	tap(game.buffPageButton!);
	expect([icons(), game.buffTooltip!.isVisible]).toEqual([["efst:12"], false]);
	// The page goes from 1 to 2, and 2 % 2 is 0: the first page again.
	tap(game.buffPageButton!);
	expect(icons()).toHaveLength(12);
	game.serverOnline = false;
	game.renderBuffHUD(true);
	expect(game.buffHud!.isVisible).toBe(false);
	// The world is shared, so the next test would otherwise find it offline.
	game.serverOnline = true;
});
