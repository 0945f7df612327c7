/*
 * Presses a stat's raiser three times and expects the second press to do nothing while the stat
 * and points are unchanged, and the third to count once they have changed.
 */
import { expect, it, vi } from "vitest";
import { quietWorld } from "../game/quiet-world.fixture";
import { raiserOf } from "./status-window";

it("a stat isn't raised twice for who presses again before the server has answered", () => {
	const game = quietWorld((session) => Object.assign(session, { raiseStat: vi.fn(), serverOnline: true }));
	Object.assign(game, { charStr: 9, charStatusPoints: 20 });
	const press = raiserOf(game, "str");
	press();
	press();
	expect(game.raiseStat).toHaveBeenCalledExactlyOnceWith("str");
	Object.assign(game, { charStr: 10, charStatusPoints: 18 });
	press();
	expect(game.raiseStat).toHaveBeenCalledTimes(2);
});
