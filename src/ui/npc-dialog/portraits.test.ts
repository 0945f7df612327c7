// Large pictures fit the screen, and nothing is cast in a costume.

import { expect, it, vi } from "vitest";
import { quietWorld } from "../../game/quiet-world.fixture";
import { installCostumes } from "../../online/skills/costumes";
import { keptOnScreen, portraitSize, scaleAboveWords } from "./portraits";

it("are drawn half as large again, unless that is too high", () => {
	// The smaller of 1.5 and 920 / 482 (about 1.9) wins, so 323 becomes 484.5, which rounds up to
	// 485.
	expect(portraitSize({ width: 323, height: 482 })).toEqual({ width: 485, height: 723 });
	// Half as large again would be 1500 high. The limit of 920 makes the scale 0.92, and the width
	// shrinks with it.
	expect(portraitSize({ width: 500, height: 1000 })).toEqual({ width: 460, height: 920 });
});

it("stand above the words on a phone held upright, beside the player, or aren't seen at all", () => {
	const size = { width: 400, height: 800 };
	// Room 900 is capped by the width, 310 / 400 = 0.775. Room 400 gives 400 / 800. Room 200 gives
	// 0.25, below the least scale of 0.3, hence 0.
	expect([900, 400, 200].map((room) => scaleAboveWords(size, room))).toEqual([0.775, 0.5, 0]);
});

it("stay on the screen wherever they are moved", () => {
	const size = { width: 480, height: 768 };
	// Half of what the screen has over: (1728 - 480) / 2 = 624 and (1080 - 768) / 2 = 156.
	expect(keptOnScreen({ x: 999, y: -999 }, size, { width: 1728, height: 1080 })).toEqual({ x: 624, y: -156 });
	// A picture wider than the screen can't move sideways at all.
	expect(keptOnScreen({ x: 50, y: 3.6 }, size, { width: 400, height: 1080 })).toEqual({ x: 0, y: 4 });
});

it("a costume keeps its wearer from casting, and says so only where something could be cast", () => {
	const cast = vi.fn();
	const game = quietWorld((session) => {
		Object.assign(session, { castSkill: cast, beginSkillCast: () => true });
		Object.assign(session, { serverOnline: true, isLoaded: true, serverSelfState: { effectState: 1 << 12 } });
	}, installCostumes);
	game.castSkill("al_heal");
	expect([game.beginSkillCast({} as never, {} as never), cast.mock.calls]).toEqual([false, []]);
	expect(game.spawnNotificationPopup).toHaveBeenCalledTimes(2);
	game.isPlayerDead = true;
	game.castSkill("al_heal");
	// For a dead player the call passes through to the stub, and the count of notices stays at
	// two.
	expect(cast).toHaveBeenCalledWith("al_heal");
	expect(game.spawnNotificationPopup).toHaveBeenCalledTimes(2);
});
