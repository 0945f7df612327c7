/*
 * Checks when an unasked invitation opens its window and when it only leaves a notice and a chat
 * line. Each test sets the player's state, lets one invitation arrive through openUnasked and
 * counts calls of open, toasts and chat lines. Time is the variable now, read through runClock, so
 * a test moves the clock by changing it before the next arrival.
 */
import { beforeEach, expect, test, vi } from "vitest";
import type { Gameplay } from "../game/gameplay";
import { quietWorld } from "../game/quiet-world.fixture";
import { runClock } from "../shell/clock";
import { installInvitations } from "./invitations";

let game: Gameplay;
let now: number;
const open = vi.fn();
const toasts = () => vi.mocked(game.spawnNotificationPopup).mock.calls.map(([text]) => text);
const chat = () => vi.mocked(game.appendChatMessage).mock.calls.map(([{ text }]) => text);
const WORD = "Jemputan daripada Budi. Buka Action Status.";
const arrives = (): void => game.openUnasked("statusWindow", open, { kept: "Jemputan disimpan.", word: WORD });

beforeEach(() => {
	now = 10_000;
	runClock(() => now);
	open.mockClear();
	game = quietWorld(installInvitations);
	// Account 7 is the player, so the blows below count as their own fight whether 7 is source or
	// target.
	Object.assign(game, { pendingSkillTarget: null, skillCast: null, charAccountId: 7 });
});

test("whoever stands about sees at once what has come", () => {
	arrives();
	expect([open.mock.calls.length, toasts()]).toEqual([1, []]);
});

test("a tap on its way to the ground answers nothing that comes up there", () => {
	vi.useFakeTimers();
	const panel = { isVisible: false, isEnabled: true };
	// The panel appears only once open runs, as openUnasked looks it up after opening. The tap 700
	// ms ago is within the 1500 ms that count as walking, so the panel starts disabled.
	open.mockImplementationOnce(() => Object.assign(game, { statusWindow: panel }));
	game.worldTap = { x: 0, y: 0, time: now - 700 };
	arrives();
	expect(panel.isEnabled).toBe(false);
	vi.runAllTimers();
	expect(panel.isEnabled).toBe(true);
	vi.useRealTimers();
});

test.each<[string, () => void, string]>([
	["types", () => game.addFeature({ isBusy: () => true }), "Tutup panel semasa dahulu. Jemputan disimpan."],
	["aims", () => Object.assign(game, { pendingSkillTarget: {} }), "Jemputan disimpan."],
	["fights", () => Object.assign(game, { attackIntentTarget: {} }), "Jemputan disimpan."],
	[
		"has just been hit",
		() => game.receiveServerEvent({ type: "action", source: 3, target: 7, damage: 5 } as never),
		"Jemputan disimpan.",
	],
])("whoever %s is only told of it, and can read it later", (_, begins, words) => {
	begins();
	arrives();
	expect([open.mock.calls.length, toasts(), chat()]).toEqual([0, [words], [WORD]]);
});

test("a fight is over some seconds after the last blow, and an open window shows what has come", () => {
	game.receiveServerEvent({ type: "action", source: 7, target: 3, damage: 5 } as never);
	// The blow fell at 10,000 and it is now 15,001: 5001 ms is just more than the 5000 that must
	// pass. At exactly 5000 the fight would still be on.
	now += 5001;
	arrives();
	// The player is busy again, but a window that is already open is shown anew before idleness is
	// asked about, hence two opens and no toast.
	game.addFeature({ isBusy: () => true });
	Object.assign(game, { statusWindow: { isVisible: true } });
	arrives();
	expect([open.mock.calls.length, toasts()]).toEqual([2, []]);
});
