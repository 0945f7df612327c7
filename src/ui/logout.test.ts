/*
 * Logout blocks the game frame at once but puts the world away in a later timer. Fake timers hold
 * that timer back, so the test sees just the frames in between.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { installFrame } from "../game/frame";
import { quietWorld, standing } from "../game/quiet-world.fixture";
import { installWorld } from "../game/scenery";
import { installWalking } from "../game/walking";
import { installLogout } from "./logout";

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

it("nobody can be struck any more on the frames between leaving and the list of characters", () => {
	const game = quietWorld(installWorld, installWalking, installFrame, installLogout);
	Object.assign(game, { isLoaded: true, playerMesh: standing(), lastTime: 0, stopAutoSave() {}, forgetPointers() {} });
	game.updateSkillCasting = () => {
		throw new Error("The world goes on.");
	};
	// Shows that the frame reaches the throwing stub; otherwise the last expectation would prove
	// nothing.
	expect(game.updateGameplayFrame).toThrow();
	game.executeLogout();
	expect(game.updateGameplayFrame).not.toThrow();
});
