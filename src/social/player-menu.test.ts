/*
 * Tests the menu on another player and the press that leads to it. `finger` plays the world's part
 * by keeping `activePointers` and calling the press methods, and `pass` lets time go by. A tap
 * shows as a call of `handleMonsterTap`, a long press as a `playerMenu` that is set. Each test
 * starts in a fresh world with one player, Budi, and two deeds besides the menu's own.
 */
import { beforeEach, expect, it, vi } from "vitest";
import type { Gameplay } from "../game/gameplay";
import { quietWorld, standing } from "../game/quiet-world.fixture";
import { press, says, sheet } from "../panels/window.fixture";
import { clock, runClock } from "../shell/clock";
import { installPlayerMenu } from "./player-menu";

vi.mock("../panels/window", () => import("../panels/window.fixture"));

let game: Gameplay;
let now: number;
let budi: never;
let mayGreet: boolean;
const greets = vi.fn();

/**
 * The game's clock and the fake timers are separate, so both have to move by the same amount: a
 * press works out its delay from one and waits on the other.
 */
const pass = (ms: number): void => {
	now += ms;
	vi.advanceTimersByTime(ms);
};
function finger(type: "down" | "up", id = 1, x = 0, time = clock()): void {
	if (type === "up") {
		// As in the world: by the time anybody hears of it, the finger has gone.
		game.activePointers.delete(id);
		game.endPlayerPress!(id, { x, y: 0, time });
	} else {
		// The pointer has to be down before the hold runs out, or `playerPressValid` takes the
		// finger for gone.
		game.activePointers.set(id, { x, y: 0 });
		game.beginPlayerPress!(budi, id, game.scene!, { x, y: 0, time });
	}
}
const taps = (): number => vi.mocked(game.handleMonsterTap).mock.calls.length;

beforeEach(() => {
	vi.useFakeTimers();
	now = 1000;
	runClock(() => now);
	mayGreet = true;
	// This mock outlives a test, so the calls of the one before have to go.
	greets.mockClear();
	vi.stubGlobal("HV_TCP", { active: () => true });
	vi.stubGlobal("HV_GameNetwork", { recovering: false });
	game = quietWorld((session) => {
		Object.assign(session, { activePointers: new Map(), isPinching: false, skillCast: null, pendingSkillTarget: null });
		Object.assign(session, {
			handleMonsterTap: vi.fn(),
			cancelServerWalkRoute: vi.fn(),
			// A stamp that holds for good: here no press is lost to a change of map.
			stampServerMap: () => () => true,
		});
		session.addFeature({
			forPlayer: [
				{ id: "wave", label: "Lambai", does: greets },
				{ id: "party", label: "Invite Party", mayDo: () => mayGreet, does: greets },
			],
		});
	}, installPlayerMenu);
	budi = { serverId: 8, serverKind: 0, serverClass: 7, guildId: 3, name: "Budi", mesh: standing() } as never;
	// A player can be met only if this very object is in `monsters`.
	game.monsters = [budi];
	Object.assign(game, { serverOnline: true, isLoaded: true, scene: { pointerX: 0, pointerY: 0 } });
});

it("a short press is a tap, a long one opens the menu under the finger", () => {
	finger("down");
	// One millisecond short of the limit is still a tap; at 500 the menu opens while the finger is
	// still down.
	pass(499);
	finger("up");
	expect([taps(), game.playerMenu]).toEqual([1, null]);
	finger("down");
	pass(500);
	expect([taps(), sheet().title]).toEqual([1, "PEMAIN: Budi"]);
	// The hold has already used up the press, so lifting the finger adds no tap.
	finger("up");
	expect([taps(), Boolean(game.playerMenu)]).toEqual([1, true]);
});

it("the menu closes when anybody leaves", () => {
	game.showPlayerMenu(budi);
	// Unit 9 isn't Budi, who is 8; the menu closes all the same.
	for (const { unitGone } of game.features) unitGone?.({ serverId: 9 } as never);
	expect(game.playerMenu).toBeNull();
});

it("time counts from when the finger came down, not from when the world heard of it", () => {
	game.activePointers.set(1, { x: 0, y: 0 });
	// 150 ms have gone already, so the timer has 350 left of its 500.
	game.beginPlayerPress!(budi, 1, game.scene!, { x: 0, y: 0, time: now - 150 });
	pass(350);
	expect(game.playerMenu).not.toBeNull();
});

it("a tap stays one when a slow frame keeps the game from hearing of it", () => {
	const tapped = now;
	// Only the clock jumps, not the timers, so the hold is overdue but hasn't run when the finger
	// goes up. By its own times the press lasted 30 ms.
	now += 700;
	finger("down", 1, 0, tapped);
	finger("up", 1, 0, tapped + 30);
	expect([taps(), game.playerMenu]).toEqual([1, null]);
});

it.each<[string, () => void]>([
	["moves away", () => game.movePlayerPress!(1, 15, 0)],
	["is joined by a second one", () => game.activePointers.set(2, { x: 9, y: 9 })],
	["waits for a skill's target", () => Object.assign(game, { pendingSkillTarget: {} })],
	["is on somebody who falls", () => Object.assign(budi, { isDead: true })],
])("a finger that %s neither taps nor opens anything", (_, happens) => {
	finger("down");
	happens();
	pass(100);
	finger("up");
	// The same again as a long press, since a tap and a hold are checked on different paths.
	finger("down");
	happens();
	pass(1000);
	expect([taps(), game.playerMenu]).toEqual([0, null]);
});

it("trembles a little without harm", () => {
	finger("down");
	// A distance of exactly 14 is still allowed; the 15 in the case above isn't.
	game.movePlayerPress!(1, 14, 0);
	finger("up", 1, 14);
	expect(taps()).toBe(1);
});

it("lists what features bring, in the order that players know, and does it once", () => {
	game.showPlayerMenu(budi);
	expect(sheet().parts.map((one) => one && "text" in one && one.text)).toEqual([
		"Invite Party",
		"Info pemain",
		"Lambai",
	]);
	// `act` doesn't ask `mayDo` again, so the refusal rests on the button, whose state is worked
	// out each time the sheet is built.
	mayGreet = false;
	press("playerMenu_party");
	expect(greets).not.toHaveBeenCalled();
	press("playerMenu_wave");
	expect([greets.mock.calls, game.playerMenu]).toEqual([[[budi]], null]);
	game.showPlayerMenu(budi);
	press("playerMenu_info");
	expect(game.spawnNotificationPopup).toHaveBeenCalledWith("Budi · Job #7 · Guild ID 3", "#ffffff");
	expect(() => says("playerMenu_info")).toThrow();
});
